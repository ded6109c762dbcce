#pragma once

#include "PCC_Point.h"
#include "PCC_PrimitiveBuilderController.h"

namespace PCC {

class AppModel;

/// Asks for the two points of the axis along which cross sections are cut.
class AxisBuilderController : public PrimitiveBuilderController {
public:
    void OnInitController() override;
    bool DrawPrimitive() override;
    bool BuildReference() override;
    void LoadSettings() override;
    void SaveSettings() override;

private:
    AppModel& GetAppModel() const;
    /// False while one is missing.
    bool GetPoints(Point& a, Point& b) const;
};

}  // namespace PCC
