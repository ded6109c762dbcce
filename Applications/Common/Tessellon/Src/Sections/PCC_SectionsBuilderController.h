#pragma once

#include "GUI_GController.h"

#include <memory>

namespace PCC {

class AppConfigController;
class AppModel;
class SectionsModel;

/// The screen of those settings that sections depend on.
std::unique_ptr<AppConfigController> MakeSectionsSettings(GUI::ControllerC* owner, const AppModel& model);

/// Takes over what was changed there: the design, and with it all distances. False when sections stay as they are.
bool ApplySectionsSettings(AppModel& model);

/// Where cross sections begin and end on the axis, and how far apart they are. Opens the sections once they are cut.
class SectionsBuilderController : public GUI::GControllerC {
public:
    enum ControllerT { CTL_AxisBuilder = 1, CTL_Results = 2, CTL_Config = 3 };

    /// The application model; the lines show its sections model.
    bool SetModel(GUI::ModelC* model) override;

    void OnInitController() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnF1Pressed() override;
    void OnSHF1Pressed() override;

private:
    enum { DLG_Interval = 1 };

    AppModel& GetAppModel() const;
    SectionsModel& GetSectionsModel() const;
    void CreateIntervalDialog();
    void SetFunctionKeys();
    void InitAxisFromReference();
    bool HasAxisOrAlignment() const;
    void SetRangeFromReference();
    bool CheckRange();
    void StoreRange();
    void StartResults();

    GUI::ModelHandlerC m_mh;               ///< the application model
    double m_dFirst = 0.0, m_dLast = 0.0;  ///< ends of the axis or the line
};

}  // namespace PCC
