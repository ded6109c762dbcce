#include "GUI_Application.h"

#include "GUI_Controller.h"
#include "GUI_SingleControllerApp.h"
#include "GUI_Stage.h"

namespace GUI {

ApplicationC::ApplicationC(int applicationId) : m_iApplicationId(applicationId) {}

ApplicationC::~ApplicationC() = default;

bool ApplicationC::Close(int exitCode, bool)
{
    return StageC::Get().CloseApplication(*this, exitCode);
}

void ApplicationC::RunController(int id)
{
    if (GetController(id) == nullptr) {
        Open(id, CreateController(id));
    } else {
        SetActiveController(id, true);
    }
}

std::unique_ptr<ControllerC> ApplicationC::CreateController(int)
{
    return nullptr;
}

bool ApplicationC::ConfirmClose(int)
{
    return true;
}

void ApplicationC::OnApplicationClosed(int) {}

void SingleControllerAppC::SetController(ControllerC* controller)
{
    AddController(0, controller, true);
}

void SingleControllerAppC::OnActiveControllerClosed(int, int exitCode)
{
    Close(exitCode);
}

}  // namespace GUI
