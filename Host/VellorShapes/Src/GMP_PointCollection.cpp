/*
 * Gives access by index to collected points and their distances along two curves; an index past
 * the end returns false and writes to none of the outputs.
 */
#include "GMP_PointCollection.h"

namespace GMP {

HRESULT PointCollectionC::Clear()
{
    m_items.clear();
    return S_OK;
}

bool PointCollectionC::GetItem(unsigned index, Point3DC& point, double* along, double* alongOther) const
{
    if (index >= m_items.size()) {
        return false;
    }
    const ItemT& item = m_items[index];
    point = item.m_point;
    if (along != nullptr) {
        *along = item.m_dAlong;
    }
    if (alongOther != nullptr) {
        *alongOther = item.m_dAlongOther;
    }
    return true;
}

}  // namespace GMP
