/*
 * Centres the current view on a place: with its middle at 100, a radius of 20 gives edges 80 and
 * 120.
 */
#include "GSV_ViewCtrlImpl.h"

namespace GSV {

void GeospatialViewCtrlC::ShowPlace(const CoordPntC& place, double radius)
{
    const PlaneT middle = m_pImpl->Place(place);
    if (!middle.IsEmpty() && radius > 0.0) {
        m_pImpl->m_windows[m_pImpl->m_view] = {middle.h - radius, middle.v - radius, middle.h + radius,
                                               middle.v + radius};
        ++m_pImpl->m_uRevision;
    }
}

}  // namespace GSV
