#pragma once

#include "API_String.h"
#include "C3D_ProgressState.h"
#include "PCC_ProgressDialog.h"

#include <memory>
#include <vector>

namespace C3D {
class CalculationI;
class CloudC;
}  // namespace C3D
namespace SUR {
class VellorTerrainBusinessC;
}

namespace PCC {

struct ProgressCounter;

/// The way to the host's 3D calculation.
class SurfaceBusiness {
public:
    SurfaceBusiness();

    /// Null when the host has none.
    SUR::VellorTerrainBusinessC* GetBusiness() const { return m_VellorTerrainBusiness.get(); }
    C3D::CalculationI* GetC3D() const;
    void LogMemory() const;

private:
    std::shared_ptr<SUR::VellorTerrainBusinessC> m_VellorTerrainBusiness;
};

/// Appends all points of a scan file in clouds of 580,000 points. False, and nothing appended, when it can't be read
/// whole or was cancelled.
bool ReadScanClouds(const StringC& path, std::vector<std::shared_ptr<C3D::CloudC>>& clouds,
                    ProgressCounter* progress = nullptr);

/// Progress dialog of a 3D calculation, shown while it exists. Cancelling ends the calculation.
class ProgressDialogC3D : public C3D::ProgressStateC, public ProgressDialog {
public:
    explicit ProgressDialogC3D(const StringC& title);

    void Progress(float fraction) override;
};

}  // namespace PCC
