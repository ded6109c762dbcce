#pragma once

#include "GUI_ComboLineCtrl.h"

namespace PCC {

class AppConfigModel;

/// A line with a deviation, which nobody types. Beyond the colours of the map it catches the eye.
class DeviationLine : public GUI::ComboLineCtrlC {
public:
    DeviationLine(int item, const StringC& label, const AppConfigModel& settings);

    void ShowItem(const GUI::GModelC& model, int itemId) override;

private:
    const AppConfigModel& m_settings;
};

}  // namespace PCC
