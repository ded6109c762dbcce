#pragma once

#include "GUI_GController.h"
#include "GUI_GModel.h"
#include "OBS_Command.h"
#include "OBS_Observer.h"
#include "TBL_MeasureAutoHeight.h"

namespace TBLEx {

/// Carried by the notification of an accepted height.
struct MeasureAutoHeightMsg {
    double m_dHeight = 0.0;
};

class MeasureAutoHeightModel : public GUI::GModelC {
public:
    enum ItemT { MI_PlummetIntensity = 1, MI_HeightMeasured = 2, MI_Offset = 3, MI_Height = 4 };
    static constexpr int LIGHT_INIT_VALUE = 4;

    MeasureAutoHeightModel();
};

/// The instrument measures its height above the ground mark; the user adds an offset and accepts the sum.
class MeasureAutoHeightController : public OBS::CommandC, public GUI::GControllerC {
public:
    MeasureAutoHeightController();

    /// (0, 0, MeasureAutoHeightMsg) for the accepted height.
    OBS::SubjectC* GetHeightSubject() { return &m_heightSubject; }

    void OnInitController() override;
    void OnUserEvent(int event, int ctrlId) override;
    void OnF1Pressed() override;
    void OnF2Pressed() override;
    void OnAutoHeightResult(int, int, const std::shared_ptr<BSS::TSK::MsgObjectI>& message);

private:
    MeasureAutoHeightModel& GetHeights() const;
    void UpdateHeight();

    TBL::MeasureAutoHeightC m_autoHt;
    OBS::ObserverC m_resultObserver;
    OBS::SubjectC m_heightSubject;
};

}  // namespace TBLEx
