#pragma once

#include "GUI_ComboLineCtrl.h"

namespace PCC {

class AppConfigModel;

/// A line with a deviation, which nobody types. It catches the eye where the map has its last colour.
class DeviationLine : public GUI::ComboLineCtrlC {
public:
    DeviationLine(int item, const StringC& label, const AppConfigModel& settings);

    void ShowItem(const GUI::GModelC& model, int itemId) override;

private:
    const AppConfigModel& m_settings;
};

}  // namespace PCC
