#include "STO_StakeoutDialog.h"

#include "API_Assert.h"
#include "GSV_GeospatialViewCtrl.h"
#include "STO_StakePageDialog.h"
#include "STO_StakeoutController.h"
#include "STO_StakeoutModel.h"
#include "STO_Texts.h"

namespace STO {

StakeoutDialogC::StakeoutDialogC(StakeoutControllerC* controller, StakeoutModelC* model, int stakeValue)
    : m_pController(controller), m_pModel(model), m_iStakeValue(stakeValue)
{
}

GUI::StandardDialogC* StakeoutDialogC::CreateStakePage()
{
    return new StakePageDialogC(RESOURCES, m_pController, m_iStakeValue);
}

void StakeoutDialogC::SetTitle()
{
    StringC title;
    SetTitle(m_pModel->GetItem("MainTitle", title) ? title : GetText(T_STK_TITLE));
}

void StakeoutDialogC::OnInitDialog()
{
    AddCtrl(m_pController->GetGsvCtrl());
    GUI::StandardDialogC* const page = CreateStakePage();
    if (VERIFY(page != nullptr)) {
        page->SetId(PG_Stake);
        InsertPage(0, page, page->GetTitle().IsEmpty() ? GetText(T_STK_TITLE) : page->GetTitle());
        SetActivePage(0);
    }
    TabbedDialogC::OnInitDialog();
}

void StakeoutDialogC::OnDialogActivated()
{
    SetTitle();
    ShowTabs(GetPageCount() > 1);
    TabbedDialogC::OnDialogActivated();
}

}  // namespace STO
