#pragma once

#include "ABL_Business.h"
#include "API_Export.h"

#include <memory>

namespace C3D {
class CalculationI;
class SurfaceC;
}  // namespace C3D

namespace SUR {

/// The way from an application to the 3D calculation, business 30. There is one for all.
class VELLOR_EXPORT VellorTerrainBusinessC : public ABL::BusinessI {
public:
    static constexpr unsigned ID = 30;

    VellorTerrainBusinessC();
    ~VellorTerrainBusinessC() override;

    C3D::CalculationI* GetC3D() const { return m_pCalculation.get(); }

    /// What the mesh export writes when the reference in use is no surface; null for none.
    std::shared_ptr<C3D::SurfaceC> GetCurrentSurface() const { return m_pCurrent; }
    void SetCurrentSurface(const std::shared_ptr<C3D::SurfaceC>& surface) { m_pCurrent = surface; }

private:
    std::unique_ptr<C3D::CalculationI> m_pCalculation;
    std::shared_ptr<C3D::SurfaceC> m_pCurrent;
};

}  // namespace SUR
