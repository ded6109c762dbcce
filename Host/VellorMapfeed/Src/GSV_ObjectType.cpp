/*
 * Packs types into the bits of one number: OT_Line and OT_Area give binary 110, and values outside
 * 0 to 14 set no bit.
 */
#include "GSV_ObjectType.h"

#include "API_Assert.h"

namespace GSV {

ObjectTypeSetC::ObjectTypeSetC(std::initializer_list<int> types)
{
    for (const int type : types) {
        VERIFY(type >= 0 && type <= OT_None);
        if (type >= 0 && type < OT_None) {
            m_uTypes |= 1U << type;
        }
    }
}

}  // namespace GSV
