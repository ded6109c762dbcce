#pragma once

#include "GUI_GController.h"

namespace FWT {

class MeasModel;

/// Coordinates and polar values of the last measurement.
class MeasPage : public GUI::GControllerC {
public:
    explicit MeasPage(MeasModel* model);

    bool CanRun(WhereToRunFlagT) override { return true; }
};

/// How far the target just measured has moved.
class CalcsPage : public GUI::GControllerC {
public:
    explicit CalcsPage(MeasModel* model);

    bool CanRun(WhereToRunFlagT) override { return true; }
};

}  // namespace FWT
