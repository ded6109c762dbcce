/*
 * Frames the stakeout screen as tabs: the stake page comes first, and beside it a page with the
 * lines of a display mask when one is configured. The stake page is built once, in OnInitDialog.
 * Title, mask page and tab bar are brought up to date at each activation, since the settings may
 * have changed in between.
 */
#include "STO_StakeoutDialog.h"

#include "ABL_DisplayMaskDialog.h"
#include "ABL_DisplayMasks.h"
#include "ABL_SurveyModel.h"
#include "API_Assert.h"
#include "GSV_GeospatialViewCtrl.h"
#include "STO_ConfigModel.h"
#include "STO_StakePageDialog.h"
#include "STO_StakeoutController.h"
#include "STO_StakeoutModel.h"
#include "STO_Texts.h"

namespace STO {

StakeoutDialogC::StakeoutDialogC(StakeoutControllerC* controller, StakeoutModelC* model, int stakeValue)
    : m_pController(controller), m_pModel(model), m_iStakeValue(stakeValue)
{
}

// Runs from OnInitDialog and not from the constructor, so that the override of a derived dialog is
// reached.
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

/// The settings, or the lines of the mask, may have changed.
void StakeoutDialogC::UpdateMaskPage()
{
    const ConfigModelC& config = *m_pModel->GetConfigModel();
    auto* const survey = dynamic_cast<ABL::SurveyModelC*>(m_pModel);
    const int key = survey != nullptr ? survey->GetDisplayMaskKey() : 0;
    // -1 stands for no mask page, as when the model is no survey model or the mask use is not 0.
    const int mask =
        survey != nullptr && config.GetMaskUse() == 0 ? ABL::DisplayMasksC::Find(config.GetDisplayMaskName(), key) : -1;
    const std::vector<int> lines = ABL::DisplayMasksC::GetLines(mask, key);
    // The lines are compared too: a mask may keep its number while its lines change, and then
    // needs a new page.
    if (mask == m_iMask && lines == m_maskLines) {
        return;
    }
    m_iMask = mask;
    m_maskLines = lines;
    if (const int old = FindPage(PG_Mask); old != -1) {
        VERIFY(RemovePage(old));
    }
    if (mask != -1) {
        auto* const page = new ABL::DisplayMaskDialogC(mask, 0, survey, key);
        page->SetId(PG_Mask);
        VERIFY(InsertPage(FindPage(PG_Stake) + 1, page, page->GetTitle(), page->GetIcon()));
    }
}

void StakeoutDialogC::OnDialogActivated()
{
    SetTitle();
    UpdateMaskPage();
    ShowTabs(GetPageCount() > 1);
    TabbedDialogC::OnDialogActivated();
}

}  // namespace STO
