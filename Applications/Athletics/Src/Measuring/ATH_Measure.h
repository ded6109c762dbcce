#pragma once

#include "ATH_MeasuringController.h"
#include "GUI_Timer.h"

namespace ATH {

class MeasureDialogC;

/// Measures the landing marks of throws and jumps, and declares them valid or foul.
class MeasureControllerC : public DeclaringControllerC {
public:
    enum { DID_MeasureDlg = 1, CID_Results = 0 };
    enum LineT {
        LN_AthleteId = CT_AthleteId,
        LN_Mark = 2,
        LN_Time = 3,
        LN_Status = 4,
        LN_Former = 5,
        LN_Map = 6,
    };

    explicit MeasureControllerC(AppModelC* model);

    void OnInitController() override;
    void OnControllerActivated() override;

    void OnF2Pressed() override;
    void OnF3Pressed() override;
    void OnF5Pressed() override;
    void OnSHF2Pressed() override;
    void OnSHF3Pressed() override;
    void OnSHF4Pressed() override;
    void OnSHF5Pressed() override;

    void OnMeasurementEvent(int event, int state) override;

private:
    void SetKeys();
    /// By the set-up and the settings as they are now.
    void TakeMark(const GMP::Point3DC& landing, double time);
    /// Only a recalled attempt has been sent already.
    bool MayDeclare() const;
    bool MayRecall() const;
    void Declare(const StringC& athleteId, int state);
    void SwitchFineDisplay(bool fine);

    MeasureDialogC* m_pDialog = nullptr;  ///< held by the controller
    bool m_bFine = false;
    GUI::TimerC m_fineTimer;
    OBS::ObserverC m_fineObserver{[this](int, int) { SwitchFineDisplay(false); }};
};

}  // namespace ATH
