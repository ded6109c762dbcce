/*
 * Keeps the one active spatial reference, which is never null: a null argument installs a new
 * ProjectedCoordinateSystemC.
 */
#include "GMP_SpatialReference.h"

namespace GMP {
namespace {

RefCountPtrC<SpatialReferenceC>& Active()
{
    // Never deleted, so destructors of other static objects can still use it at exit.
    static auto& active = *new RefCountPtrC<SpatialReferenceC>(new ProjectedCoordinateSystemC);
    return active;
}

}  // namespace

HRESULT SpatialReferenceC::SetHeightKind(int kind)
{
    if (kind < HK_None || kind > HK_Orthometric) {
        return E_UNEXPECTED;
    }
    m_iHeightKind = kind;
    return S_OK;
}

RefCountPtrC<SpatialReferenceC> SpatialReferenceC::GetActive()
{
    return Active();
}

void SpatialReferenceC::SetActive(const RefCountPtrC<SpatialReferenceC>& reference)
{
    Active() = reference.IsNull() ? RefCountPtrC<SpatialReferenceC>(new ProjectedCoordinateSystemC) : reference;
}

}  // namespace GMP
