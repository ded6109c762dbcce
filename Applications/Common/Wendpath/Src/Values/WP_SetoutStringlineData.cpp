/*
 * Keeps the setout values of the stringline task in SetoutItemsC and adds rules for the offset and
 * height difference. Both read as zero while MVI_ApplyDefOff is off, though the stored numbers
 * stay. MVI_UseDefOff follows the active setout type until it is set explicitly;
 * m_bUseDefOffChosen records that, and initialising the value clears it again.
 */
#include "WP_SetoutStringlineData.h"

#include "WP_ConfigContainer.h"

#include <numbers>

namespace WP {

SetoutStringlineDataC::SetoutStringlineDataC()
    : SetoutItemsC(SDT_Stringline, {{MVI_DesOffShf, MVI_ShiftVert, RCL::DoubleC()},
                                    {MVI_DefDirOffAng, MVI_DefDirOffAng, RCL::DoubleC(std::numbers::pi / 2.0)},
                                    {MVI_ActDirPntDefTng, MVI_ActDirPntDefTng, RCL::DoubleC()},
                                    {MVI_ApplyDefOff, MVI_ApplyTogHos, false},
                                    {MVI_Int3DColl, MVI_Int3DColl, IntersectionsT()},
                                    {MVI_Stl197, MVI_Stl197, 0},
                                    {MVI_StlActVosPntRefCF, MVI_StlActVosPntRefCF, RCL::DoubleC()}})
{
    // While the base constructor runs, virtual calls cannot reach this class, so its own starting
    // values have to be set here.
    SetoutStringlineDataC::Init();
}

bool SetoutStringlineDataC::GetDouble(int id, RCL::DoubleC& value) const
{
    bool apply = true;
    if (id == MVI_DefOff || id == MVI_DefHgtDif) {
        GetBool(MVI_ApplyDefOff, apply);
    }
    if (!apply) {
        value = 0.0;
        return true;
    }
    return SetoutItemsC::GetDouble(id, value);
}

bool SetoutStringlineDataC::GetBool(int id, bool& value) const
{
    if (id != MVI_UseDefOff || m_bUseDefOffChosen) {
        return SetoutItemsC::GetBool(id, value);
    }
    const int type = ConfigContainerC::Instance()->GetActiveSetoutType();
    value = type != SO_CheckLayer && type != SO_StakeLayer;
    return true;
}

bool SetoutStringlineDataC::SetBool(int id, bool value)
{
    // Once set, the flag survives writes to other ids. Without it GetBool would go on answering
    // from the setout type and ignore the stored choice.
    m_bUseDefOffChosen |= id == MVI_UseDefOff;
    return SetoutItemsC::SetBool(id, value);
}

bool SetoutStringlineDataC::InitValue(int id)
{
    if (id == MVI_UseDefOff) {
        m_bUseDefOffChosen = false;
    }
    if (id == MVI_DefOff || id == MVI_DefHgtDif) {
        return SetDouble(id, 0.0);  // none
    }
    return SetoutItemsC::InitValue(id);
}

void SetoutStringlineDataC::Init()
{
    SetoutItemsC::Init();
    for (const int id : {MVI_DefOff, MVI_DefHgtDif, MVI_UseDefOff}) {
        InitValue(id);
    }
}

}  // namespace WP
