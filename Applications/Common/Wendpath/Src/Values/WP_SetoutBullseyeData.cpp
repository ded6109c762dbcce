/*
 * Holds the guidance numbers and the times of the actual and previous point. MVI_Bul12 carries two
 * values under one id, a text in the item table and a number in a member beside it.
 */
#include "WP_SetoutBullseyeData.h"

namespace WP {

SetoutBullseyeDataC::SetoutBullseyeDataC()
    : SetoutItemsC(SDT_Bullseye, {{MVI_Bul0, MVI_ActPntTime, RCL::DoubleC()},
                                  {MVI_Bul12, MVI_Bul12, StringC()},
                                  {MVI_PrvPntTime, MVI_PrvPntTime, RCL::DoubleC()}})
{
}

bool SetoutBullseyeDataC::GetDouble(int id, RCL::DoubleC& value) const
{
    if (id != MVI_Bul12) {
        return SetoutItemsC::GetDouble(id, value);
    }
    value = m_twelfth;
    return true;
}

bool SetoutBullseyeDataC::SetDouble(int id, const RCL::DoubleC& value)
{
    if (id != MVI_Bul12) {
        return SetoutItemsC::SetDouble(id, value);
    }
    m_twelfth = value;
    return true;
}

// For MVI_Bul12 this resets the number and leaves the text; the text is cleared together with the
// time of the point.
bool SetoutBullseyeDataC::InitValue(int id)
{
    if (id == MVI_Bul12) {
        m_twelfth.Reset();
        return true;
    }
    if (id == MVI_ActPntTime) {
        SetStr(MVI_Bul12, StringC());
    }
    return SetoutItemsC::InitValue(id);
}

void SetoutBullseyeDataC::Init()
{
    m_twelfth.Reset();
    SetoutItemsC::Init();
}

}  // namespace WP
