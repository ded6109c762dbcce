/*
 * Fills in the parts of a coordinate system and sets the program-wide active system, which is kept
 * as a PreparedSystemC made from the one passed in.
 */
#include "CVT_CoordinateSystem.h"

#include "CVT_PreparedSystem.h"
#include "GMP_SpatialReference.h"

namespace CVT {

CoordinateSystemC::CoordinateSystemC(int kind) : m_iKind(kind) {}

void CoordinateSystemC::SetEllipsoid(const StringC& name, double semiMajorAxis, double flattening)
{
    m_ellipsoid = EllipsoidT{name, semiMajorAxis, flattening};
}

void CoordinateSystemC::SetGeoidModel(const StringC& name, const StringC& fileName, int type, int datumKind,
                                      const StringC& path)
{
    m_geoidModel = GridModelT{name, fileName, type, datumKind, path};
}

void CoordinateSystemC::SetCscsModel(const StringC& name, const StringC& fileName, int kind, const StringC& path)
{
    // This model has no datum kind of its own; PreparedSystemC applies it to places in the local
    // datum only.
    m_cscsModel = GridModelT{name, fileName, kind, 0, path};
}

void SetActiveSystem(const CoordinateSystemC* system)
{
    // Null clears both the prepared system and the spatial reference, so the two agree.
    PreparedSystemC::SetActive(system != nullptr ? PreparedSystemC::Get(*system) : nullptr);

    GMP::RefCountPtrC<GMP::SpatialReferenceC> reference;
    if (system != nullptr) {
        reference = new GMP::ProjectedCoordinateSystemC;
    }
    GMP::SpatialReferenceC::SetActive(reference);
}

const CoordinateSystemC* GetActiveSystem()
{
    const auto& active = PreparedSystemC::GetActive();
    // The pointer outlives a later change, because PreparedSystemC::SetActive keeps every system
    // that was ever active.
    return active ? &active->GetSystem() : nullptr;
}

}  // namespace CVT
