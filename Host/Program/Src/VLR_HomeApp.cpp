#include "VLR_HomeApp.h"

#include "GUI_Controller.h"
#include "GUI_GraphMenuDialog.h"
#include "GUI_Message.h"
#include "VLR_Applications.h"

namespace VLR {
namespace {

class MenuC : public GUI::GraphMenuDialogC {
public:
    explicit MenuC(const ApplicationsC& applications) : m_applications(applications)
    {
        SetTitle(L"Applications");
        int id = 0;
        for (const InstalledT& application : applications.GetAll()) {
            AddItem(StringC(), StringC(), StringC(application.m_strName), StringC(application.m_strDescription), 0, id++);
        }
    }

    void OnItemChosen(int itemId) override
    {
        std::string error;
        if (!ApplicationsC::Start(m_applications.GetAll()[static_cast<std::size_t>(itemId)], error)) {
            GUI::ShowInfoText(StringC(error));
        }
    }

private:
    const ApplicationsC& m_applications;
};

class HomeControllerC : public GUI::ControllerC {
public:
    explicit HomeControllerC(const ApplicationsC& applications) { AddDialog(1, new MenuC(applications), true); }

    bool ConfirmClose(bool) override { return false; }
};

}  // namespace

void HomeAppC::OnInitApplication() { AddController(1, new HomeControllerC(m_applications), true); }

bool HomeAppC::ConfirmClose(int) { return false; }

}  // namespace VLR
