#pragma once

#include "GUI_GController.h"

namespace PWZ {

class AppModel;

/// Reflector and present measurement.
class MeasureDataPage : public GUI::GControllerC {
public:
    explicit MeasureDataPage(AppModel* model);

    /// What the user is to do now; empty for nothing special.
    void SetHint(const StringC& text);
};

}  // namespace PWZ
