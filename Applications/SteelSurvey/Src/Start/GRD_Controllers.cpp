/*
 * Maps the controller ids of the tasks to functions that build their screens. HasTaskController
 * and CreateTaskController look the id up in the same table, so a task that is reported as present
 * also has a function to build it. The last two functions build screens for a given column and do
 * not use the table.
 */
#include "GRD_Controllers.h"

#include "GRD_BoltStakeoutController.h"
#include "GRD_ColumnAlignmentGenerallyController.h"
#include "GRD_ColumnAlignmentPerimeterController.h"
#include "GRD_ColumnCentreMeasController.h"
#include "GRD_ColumnInclinationController.h"
#include "GRD_ColumnLevelAtBaseController.h"
#include "GRD_ColumnMeasMenuController.h"
#include "GRD_ColumnPositionAtBaseController.h"
#include "GRD_ColumnSpacingController.h"
#include "GRD_DistToPlaneController.h"

#include <algorithm>

namespace GRD {
namespace {

struct TaskT {
    int m_iControllerId;
    GUI::ControllerC* (*m_pMake)(GUI::ApplicationC* application);
};

// For controllers whose constructor takes nothing; the parameter is there to fit m_pMake. Those
// that need an argument have a lambda without captures in the table, which converts to the same
// pointer type.
template <class ControllerT>
GUI::ControllerC* Make(GUI::ApplicationC*)
{
    return new ControllerT;
}

/// One row for each task of the menu.
constexpr TaskT TASKS[] = {
    {CTL_MeasureMenu, [](GUI::ApplicationC*) -> GUI::ControllerC* { return new MeasureMenuController(false); }},
    {CTL_ColumnPositionAtBase, &Make<ColumnPositionAtBaseController>},
    {CTL_ColumnLevelAtBase, &Make<ColumnLevelAtBaseController>},
    {CTL_ColumnSpacing, &Make<ColumnSpacingController>},
    {CTL_ColumnAlignmentGenerally, &Make<ColumnAlignmentGenerallyController>},
    {CTL_ColumnAlignmentPerimeter, &Make<ColumnAlignmentPerimeterController>},
    {CTL_ColumnBuildingLength, &Make<ColumnBuildingLengthController>},
    {CTL_ColumnInclinationGenerallyE, &Make<ColumnInclinationGenerallyEController>},
    {CTL_ColumnInclinationPortalFrame, &Make<ColumnInclinationPortalFrameController>},
    {CTL_BoltStakeout,
     [](GUI::ApplicationC* application) -> GUI::ControllerC* { return new BoltStakeoutController(application); }},
    {CTL_DistToPlane, &Make<DistToPlaneSelectController>},
};

const TaskT* FindTask(int controllerId)
{
    // The projection compares m_iControllerId alone. CTL_AppMenu, for one, has no row and gives
    // null.
    const auto found = std::ranges::find(TASKS, controllerId, &TaskT::m_iControllerId);
    return found != std::end(TASKS) ? found : nullptr;
}

}  // namespace

bool HasTaskController(int controllerId)
{
    return FindTask(controllerId) != nullptr;
}

std::unique_ptr<GUI::ControllerC> CreateTaskController(int controllerId, GUI::ApplicationC* application)
{
    const TaskT* const task = FindTask(controllerId);
    // m_pMake returns a bare pointer from new, so it is given an owner at once.
    return std::unique_ptr<GUI::ControllerC>(task != nullptr ? task->m_pMake(application) : nullptr);
}

std::unique_ptr<GUI::ControllerC> CreateMeasureMenu(const ColumnPtrT& chosen)
{
    // True here and false in the task table tell the two uses of the measure menu apart.
    return std::make_unique<MeasureMenuController>(true, chosen);
}

std::unique_ptr<GUI::ControllerC> CreateCentreMeasuring(const ColumnPtrT& column)
{
    return std::make_unique<ColumnCentreMeasController>(column);
}

}  // namespace GRD
