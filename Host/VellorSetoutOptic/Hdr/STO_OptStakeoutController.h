#pragma once

#include "API_Export.h"
#include "OBS_Observer.h"
#include "SDI_Position.h"
#include "STO_StakeoutController.h"
#include "TBL_Measurement.h"
#include "TPI_Borrowed.h"
#include "TPI_RunningAngles.h"

#include <optional>

namespace MAT {
class InverseC;
}

namespace STO::OPT {

class OptConfigModelC;
class OptStakeoutModelC;

/// Complete as it is, and offered to every application as controller 1002. Items of the model set it up, and are read
/// at every activation:
///
/// "MainTitle" text; "AutoPosUse" bool, true when not set: the instrument turns to each new target; "StkPos" true: the
/// one position "StkPosE", "StkPosN", "StkPosH" in place of points of a job, "StkPosSysK", "StkPosDatK", "StkPosHtK"
/// are its system, datum and height kinds; "StoreClose" true: closes with EC_KEY_CONT after a store; "HideFK5" true: no
/// F5.
class VELLOR_EXPORT OptStakeoutControllerC : public StakeoutControllerC, public TBL::MeasurementC {
public:
    explicit OptStakeoutControllerC(GUI::ApplicationC* application = nullptr, OptConfigModelC* config = nullptr,
                                    OptStakeoutModelC* model = nullptr, int ownDialog = 1, int = 0);
    ~OptStakeoutControllerC() override;

    /// Before the first measurement of each activation: names the record under which points are stored. Base:
    /// "Stakeout". Overrides do all of it.
    virtual void NameMeasResults();

    /// Sets the function keys; overrides call it first and then remove keys.
    void UpdateDisplay(int state) override;
    bool Store() override;
    void OnTargetPointMeasFinished(int result) override;

    bool SelectNextPoint() override;

    /// The one that the items name; none for points of a job.
    std::optional<SDI::PositionC> GetGivenPosition() const;

    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void OnF1Pressed() override;
    void OnF3Pressed() override;

protected:
    void OnTargetShown() override;
    double GetSensorAhead(const SDI::PositionC& position) const override;

private:
    static bool HasStation();  ///< one that the surveyor wants in this job
    void Guide();
    void BorrowDistanceMode(int mode);  ///< until the screen closes
    void TurnToTarget();
    void FollowTelescope();
    void FollowPrismHeight();
    MAT::InverseC GetWayToTarget(float prismHeight) const;

    TPI::BorrowedC m_modeBefore{TPI::BorrowedC::BS_DistanceMode};  ///< while this screen tracks
    bool m_bStored = false;                                        ///< by the program that runs
    bool m_bGuideLater = false;                                    ///< asked for while the telescope turned
    bool m_bStoreLater = false;                                    ///< and so was storing
    float m_fPrismHeight = 0.0F;                                   ///< the last one seen here
    TPI::RunningAnglesC m_running;                                 ///< what m_angles hears of
    OBS::ObserverC m_angles;
    OBS::ObserverC m_prism;
};

}  // namespace STO::OPT
