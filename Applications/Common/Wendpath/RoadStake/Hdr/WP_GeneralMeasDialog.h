#pragma once

#include "OBS_Subject.h"
#include "WP_BaseMeasDialog.h"

namespace WP {

/// Point id, the chainage to stake, and the height to stake.
class GeneralMeasDialogC : public BaseMeasDialogC {
public:
    /// Controls that derived pages can list.
    enum CtrlT {
        GC_PointId = 3,
        GC_TargetHeight = 4,
        GC_DefinedChainage = 5,
        GC_ChainageIncrement = 6,
        GC_DesignHeight = 7,
        GC_ManualHeight = 8,
        GC_PointCode = 9,
        GC_CatchPointHeight = 10,
    };

    explicit GeneralMeasDialogC(int helpId);

    /// (RoadComboLineC::ValueEntered, MVI_DefSta) when a chainage was typed.
    OBS::SubjectC* GetSubject() { return &m_subject; }
    void AddSubject(OBS::SubjectC* subject);
    void RemoveSubject(OBS::SubjectC* subject);

    /// False without a chainage on the page.
    bool GreyOutDefinedChainage(bool grey);
    // A peg beside a catch point: its place is given.
    void EnterStakeCatchPointOffsetMode() { SetOffsetMode(true); }
    void ExitStakeCatchPointOffsetMode() { SetOffsetMode(false); }

    virtual void RefreshDefineChainageCtrl();

    void OnInitDialog() override;
    void RefreshControls() override;
    void OnFocusGot() override;
    void OnFocusLost() override;

protected:
    virtual void OnValueChanged(int code, int id);
    GUI::BaseCtrlC* CreateCtrl(int id) override;
    void OnRoadConfigChanged(int code, int) override;
    void UpdateControlStates() override;

private:
    void SetOffsetMode(bool on);

    OBS::ObserverC m_valueObserver;
    OBS::SubjectC m_subject;
    int m_iLastFocused = 0;
    bool m_bOffsetMode = false;
    bool m_bChainageGreyed = false;
};

}  // namespace WP
