#pragma once

#include "GUI_GController.h"

namespace PCC {

class AppConfigModel;

/// Page with the values of the point that is selected in a cross section. Shows the sections model.
class InfoPage : public GUI::GControllerC {
public:
    explicit InfoPage(const AppConfigModel& settings);

    bool CanRun(WhereToRunFlagT where) override { return where == WTR_TabbedDialog; }
};

}  // namespace PCC
