#pragma once

#include "OBS_Observer.h"
#include "PWZ_PrismSearchProcedure.h"
#include "TBL_TelescopeControllers.h"

namespace PWZ {

/// Where the telescope points to now, in face I; nothing without an instrument.
std::optional<TelescopeAngles> GetTelescopeAngles();

/// One run round the horizon, which the procedure keeps account of.
class PrismSearchController : public TBL::PrismSearchControllerC {
public:
    /// @param measured prisms, to be shown
    PrismSearchController(PrismSearchProcedure& procedure, int searchKind, int measured);

    void OnInitController() override;
    void OnControllerClosed(int exitCode) override;
    void OnSearchOperation(int operation, int detail) override;
    void OnF6Pressed() override;  ///< stop

private:
    void OnMeasUpdated(int handle, int detail);
    void EndObservingPosition();

    PrismSearchProcedure& m_procedure;
    OBS::ObserverC m_angleObserver;
    bool m_bObserving = false;
};

}  // namespace PWZ
