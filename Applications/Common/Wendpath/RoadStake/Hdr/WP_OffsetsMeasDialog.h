#pragma once

#include "OBS_Subject.h"
#include "WP_BaseMeasDialog.h"

namespace WP {

/// The user's own offsets from what is staked; those that don't count are hidden.
class OffsetsMeasDialogC : public BaseMeasDialogC {
public:
    /// Controls that derived pages can list.
    enum CtrlT {
        OC_ApplyOffsets = 3,
        OC_UseOffset = 4,
        OC_Offset = 5,
        OC_HeightDifference = 6,
        OC_BothSides = 7,
        OC_UseAngle = 8,
        OC_Angle = 9,
        OC_ApplySecondLine = 10,
        OC_SecondLineOffset = 11,
        OC_SecondLineHeightDifference = 12,
        OC_PointId = 14,
        OC_DefinedChainage = 15,
    };

    explicit OffsetsMeasDialogC(int helpId);

    /// (RoadComboLineC::ValueEntered, MVI_DefSta) when a chainage was typed.
    OBS::SubjectC* GetSubject() { return &m_subject; }
    void AddSubject(OBS::SubjectC* subject);
    void RemoveSubject(OBS::SubjectC* subject);

    /// Point id and chainage are there only when the settings say so.
    void UpdateDefinedControlStates();
    virtual void RefreshDefineChainageCtrl();

    void OnInitDialog() override;
    void RefreshControls() override;

protected:
    virtual void OnValueChanged(int code, int id);
    GUI::BaseCtrlC* CreateCtrl(int id) override;
    void OnRoadConfigChanged(int code, int) override;
    void OnSetoutModelChanged(int item, int) override;
    void UpdateControlStates() override;

private:
    OBS::ObserverC m_valueObserver;
    OBS::SubjectC m_subject;
};

}  // namespace WP
