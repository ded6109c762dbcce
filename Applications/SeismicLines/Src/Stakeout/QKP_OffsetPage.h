#pragma once

#include "ABL_JobHelperRef.h"
#include "GUI_StandardDialog.h"
#include "OBS_Observer.h"
#include "QKP_Model.h"

namespace ABL {
class DataManagementPointCtrlC;
}
namespace GUI {
class ComboLineCtrlC;
}

namespace QKP {

class QuakepinControllerC;

/// Nothing when one of the two has no plan coordinates.
std::optional<OffsetsT> ComputeOffsets(const SDI::PositionC& place, const SDI::PositionC& target, double lineAzimuth);
/// In space; nothing without coordinates and heights of both.
std::optional<double> ComputeSlopeDistance(const SDI::PositionC& from, const SDI::PositionC& to);

/// Where the surveyor stands along and across the line, and how far from a point of the job.
class SeismicOffsetPageDialogC : public GUI::StandardDialogC {
public:
    explicit SeismicOffsetPageDialogC(QuakepinControllerC* controller);

    void ShowAzimuth();
    /// Unless the surveyor has chosen another point for the slope distance.
    void FollowLastPeg();

    void OnDialogActivated() override;
    void RefreshControls() override;
    void OnFocusedCtrlChanged(int ctrlId) override;
    void OnF4Pressed() override;

private:
    GUI::ComboLineCtrlC* AddLine(int id, int label, int kind);
    void OnAzimuthEntered(int event);
    void OnSlopeToPointChanged();
    void SelectLastStakedPoint();

    QuakepinControllerC& m_controller;
    ABL::JobHelperRefC m_oMeasJob;         ///< with the staked points
    std::optional<unsigned> m_lastStaked;  ///< chosen by the page itself, and so exchanged for a newer one
    // Held by the page.
    GUI::ComboLineCtrlC* m_pAzimuth;
    GUI::ComboLineCtrlC* m_pAlong;
    GUI::ComboLineCtrlC* m_pAcross;
    GUI::ComboLineCtrlC* m_pDistance;
    ABL::DataManagementPointCtrlC* m_pSlopeToPoint;
    GUI::ComboLineCtrlC* m_pSlopeDistance;
    OBS::ObserverC m_oAzimuthCmd{[this](int event, int) { OnAzimuthEntered(event); }};
    OBS::ObserverC m_oSlopeToPointCmd{[this](int, int) { OnSlopeToPointChanged(); }};
};

}  // namespace QKP
