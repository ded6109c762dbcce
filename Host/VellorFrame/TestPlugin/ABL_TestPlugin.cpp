// What an application's library registers while it loads.

#include "ABL_ApplicationCommandFactory.h"
#include "ABL_BusinessFactory.h"
#include "ABL_ControllerFactory.h"
#include "ABL_DefaultExecuteTester.h"
#include "GUI_Application.h"
#include "GUI_StandardDialog.h"

namespace {

// The business, the controller and the command are registered under this one number.
constexpr int ID = 15990;

class BusinessC : public ABL::BusinessI {};

class ApplicationC : public GUI::ApplicationC {
public:
    void OnInitApplication() override { AddDialog(1, new GUI::StandardDialogC(StringC("From a plug-in")), true); }
};

// These objects stand at namespace scope, so their constructors run as the library is loaded and
// nobody has to call a function in it.
const ABL::BusinessFactoryC<BusinessC, ID> g_business;
const ABL::ControllerFactoryC<GUI::ControllerC, ID, 0> g_controller;
const ABL::ApplicationCommandFactoryC<ApplicationC, ID, 2, 0, 1, ID, ABL::DefaultExecuteTesterC> g_command;

}  // namespace
