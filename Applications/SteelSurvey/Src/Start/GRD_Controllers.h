#pragma once

#include "GRD_Column.h"

#include <memory>

namespace GUI {
class ApplicationC;
class ControllerC;
}  // namespace GUI

namespace GRD {

/// Screens of the application.
enum ControllerIdT {
    CTL_AppConfig = 1,
    CTL_AppMenu = 2,
    CTL_JobSpace = 3,
    CTL_MeasureMenu = 4,
    CTL_ColumnPositionAtBase = 5,
    CTL_ColumnLevelAtBase = 6,
    CTL_ColumnSpacing = 7,
    CTL_ColumnAlignmentGenerally = 8,
    CTL_ColumnAlignmentPerimeter = 9,
    CTL_ColumnBuildingLength = 10,
    CTL_ColumnInclinationGenerallyE = 11,
    CTL_ColumnInclinationPortalFrame = 12,
    CTL_BoltStakeout = 13,
    CTL_DistToPlane = 14,
};

/// The screen of a task of the menu, AppModel::TaskT.
constexpr int GetControllerId(unsigned task)
{
    return static_cast<int>(task) + CTL_JobSpace;
}

/// A new screen for a task; null for a number that no task has.
std::unique_ptr<GUI::ControllerC> CreateTaskController(int controllerId, GUI::ApplicationC* application);
bool HasTaskController(int controllerId);

/// What the measure menu leaves to whoever opened it.
class MeasuredI {
public:
    virtual ~MeasuredI() = default;

    virtual const ColumnPtrT& GetColumn() const = 0;      ///< the column or point that was measured last
    virtual const StringC& GetLastObjectKey() const = 0;  ///< its unique text in column lists
};

// What the table of columns opens.
/// Closes with the first column or point that was measured; a MeasuredI.
/// @param chosen the column of the row or field that it is opened from; may be null
std::unique_ptr<GUI::ControllerC> CreateMeasureMenu(const ColumnPtrT& chosen);
std::unique_ptr<GUI::ControllerC> CreateCentreMeasuring(const ColumnPtrT& column);

}  // namespace GRD
