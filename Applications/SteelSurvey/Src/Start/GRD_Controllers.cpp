#include "GRD_Controllers.h"

#include "GUI_Controller.h"

#include <algorithm>

namespace GRD {
namespace {

struct TaskT {
    int m_iControllerId;
    GUI::ControllerC* (*m_pMake)(GUI::ApplicationC* application);
};

/// One row for each task of the menu.
const std::vector<TaskT> g_tasks = {};

const TaskT* FindTask(int controllerId)
{
    const auto found = std::ranges::find(g_tasks, controllerId, &TaskT::m_iControllerId);
    return found != g_tasks.end() ? &*found : nullptr;
}

}  // namespace

bool HasTaskController(int controllerId)
{
    return FindTask(controllerId) != nullptr;
}

std::unique_ptr<GUI::ControllerC> CreateTaskController(int controllerId, GUI::ApplicationC* application)
{
    const TaskT* const task = FindTask(controllerId);
    return std::unique_ptr<GUI::ControllerC>(task != nullptr ? task->m_pMake(application) : nullptr);
}

std::unique_ptr<GUI::ControllerC> CreateMeasureMenu()
{
    return nullptr;
}

std::unique_ptr<GUI::ControllerC> CreateCentreMeasuring(const ColumnPtrT&)
{
    return nullptr;
}

}  // namespace GRD
