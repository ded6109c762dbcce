#pragma once

#include "WP_GeneralMeasDialog.h"
#include "WP_OffsetsMeasDialog.h"

namespace WP {

class InfoPageConfigC;

class RoadGeneralMeasDialogC : public GeneralMeasDialogC {
public:
    RoadGeneralMeasDialogC() : GeneralMeasDialogC(500) {}

protected:
    int GetCtrlId(unsigned short position, int& groupCounterpart) const override;
};

class RoadOffsetsMeasDialogC : public OffsetsMeasDialogC {
public:
    RoadOffsetsMeasDialogC() : OffsetsMeasDialogC(501) {}

protected:
    int GetCtrlId(unsigned short position, int& groupCounterpart) const override;
};

/// The values that the user has chosen for this kind of setout.
class RoadInfoMeasDialogC : public BaseMeasDialogC {
public:
    RoadInfoMeasDialogC();

    /// All lines anew.
    bool BuildDisplay();
    // Those of the second terrain model, behind the others.
    bool AddSecondDtm();
    bool RemoveSecondDtm();

    void OnDialogActivated() override;
    void OnDialogClosed(int exitCode) override;

protected:
    int GetCtrlId(unsigned short, int&) const override { return 0; }
    GUI::BaseCtrlC* CreateCtrl(int id) override;

private:
    /// Controls that become one block.
    class BlockC;

    void OnInfoPageConfigChanged(int code, int isOn);
    void AddSecondLineCtrls();
    void AddInfoLine(int lineId, unsigned applicationId, BlockC& block);
    GUI::BaseCtrlC* CreateInfoLine(int lineId, unsigned applicationId) const;

    unsigned short m_nLastCtrlId = 0;  ///< those of the second terrain model follow it
    bool m_bSecondDtm = false;
    OBS::ObserverC m_infoPageObserver;
};

}  // namespace WP
