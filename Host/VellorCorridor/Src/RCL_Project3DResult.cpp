/*
 * Takes back one half, vertical or horizontal, of a projection result while the other half stays
 * valid.
 */
#include "RCL_Project3DResult.h"

namespace RCL {

void Project3DResultC::Invalidate(unsigned entry, AlignmentT alignment)
{
    // Every entry number other than 0 means the second entry. The shapes belong to entry 0, so
    // invalidating the second leaves them alone.
    EntryT& own = m_entries[entry != 0];
    if (alignment == ALN_Vertical) {
        own.m_point.SetZ(GMP::UNDEFINED);
    } else {
        own.m_point.SetX(GMP::UNDEFINED);
        own.m_point.SetY(GMP::UNDEFINED);
        own.m_distance.Reset();
    }
    if (entry == 0) {
        m_shapes[alignment == ALN_Vertical] = ShapeT();
        if (alignment == ALN_Vertical) {
            m_distVertical.Reset();
        } else {
            m_offsets[0].Reset();
        }
    } else if (alignment == ALN_Vertical) {
        m_offsets[1].Reset();
    }
}

}  // namespace RCL
