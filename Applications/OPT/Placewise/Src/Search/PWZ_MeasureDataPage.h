#pragma once

#include "GUI_GController.h"

namespace PWZ {

class AppModel;

/// Reflector and present measurement.
class MeasureDataPage : public GUI::GControllerC {
public:
    explicit MeasureDataPage(AppModel* model);
};

}  // namespace PWZ
