#pragma once

#include "ATH_AppModel.h"
#include "GSV_GeospatialViewCtrl.h"
#include "OBS_Observer.h"

namespace ATH {

/// How the attempt was sent that reached the scoreboard last: another one may have been declared since.
StringC GetStatusText(const AppModelC& model);
/// Address of the picture beside that text.
StringC GetStatusPicture(const AppModelC& model);

/// The set-up of the event, and from there to the landing mark what is measured.
class GsvCtrlC : public GSV::GeospatialViewCtrlC {
public:
    explicit GsvCtrlC(AppModelC& model);

private:
    void OnModelChanged(int state);
    void DrawSetup();
    void DrawAttempt(const char* colour, const StringC& label);
    void ClearAttempt();
    void AddLine(const GMP::Point3DC& from, const GMP::Point3DC& to, const char* colour, const StringC& label);
    void ShowStatus(bool show);

    AppModelC& m_model;  ///< held by the controller
    std::vector<int> m_attempt;
    OBS::ObserverC m_observer{[this](int state, int) { OnModelChanged(state); }};
};

}  // namespace ATH
