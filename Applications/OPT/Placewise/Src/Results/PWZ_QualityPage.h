#pragma once

#include "GUI_GController.h"

namespace PWZ {

class AppModel;

/// Standard deviations of the station.
class QualityPage : public GUI::GControllerC {
public:
    explicit QualityPage(AppModel* model);
};

}  // namespace PWZ
