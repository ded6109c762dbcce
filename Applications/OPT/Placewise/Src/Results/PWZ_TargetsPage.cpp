/*
 * Shows the resection's targets as a list and lets the user change or remove the selected one. The
 * list is filled at the start and again whenever the model writes a new easting, so the rows
 * follow each calculation without a direct call from the key handlers. Both handlers change the
 * target first and then go through Recalculate, which computes, publishes the results and brings
 * the keys of the surrounding controller up to date.
 */
#include "PWZ_TargetsPage.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "GUI_TableDialog.h"
#include "PWZ_AppModel.h"
#include "PWZ_ResectionResultsController.h"
#include "PWZ_TargetListCtrl.h"

#include <algorithm>
#include <vector>

namespace PWZ {

TargetsPage::TargetsPage(ResectionResultsController& results, AppModel* model)
    : m_results(results), m_pTargetList(new TargetListCtrl(true)), m_modelObserver([this](int item, int) {
          if (item == ResectionResultsModel::MI_Easting) {  // written at each result
              FillTargetList();
          }
      })
{
    m_pTargetList->SetId(1);
    VERIFY(AddDialog(1, new GUI::TableDialogC(m_pTargetList), true));
    VERIFY(SetModel(model));
    m_modelObserver.Attach(model->GetItemsSubject());
}

AppModel* TargetsPage::GetAppModel() const
{
    return static_cast<AppModel*>(GetModel());
}

void TargetsPage::OnInitController()
{
    FillTargetList();
    m_pTargetList->SetSelectedId(0);
    SetKey(F3, StringC(0, HT_KeyOnOff));
    SetKey(F4, StringC(0, HT_KeyRemove));
    ControllerC::OnInitController();
}

void TargetsPage::FillTargetList()
{
    m_pTargetList->Show(*GetAppModel()->GetResection());
}

std::shared_ptr<ResectionTarget> TargetsPage::GetSelectedTarget() const
{
    return m_pTargetList->GetSelectedTarget(*GetAppModel()->GetResection()->Targets());
}

void TargetsPage::Recalculate()
{
    // The order matters: UpdateResults passes on what Calculate has found, and its write of the
    // easting refills the list.
    GetAppModel()->GetResection()->Calculate();
    GetAppModel()->UpdateResults();
    m_results.UpdateKeys();
}

void TargetsPage::OnF3Pressed()
{
    const auto target = GetSelectedTarget();
    if (target == nullptr) {
        return;
    }
    using Target = ResectionTarget;
    // Without a height of its own, a target can serve for position or for nothing.
    const bool hasHeight = target->GetSourcePosition().GetNumOfDimensions() == 3;
    const std::vector<int> usages = hasHeight ? std::vector<int>{Target::TU_PositionAndHeight, Target::TU_Position,
                                                                 Target::TU_Height, Target::TU_None}
                                              : std::vector<int>{Target::TU_Position, Target::TU_None};
    const auto present = std::ranges::find(usages, target->GetUsage());
    // The last usage, or one that is not in the list, leads back to the first. A target with
    // height goes from position and height to position, height, none and round again; one without
    // height that stands at TU_Height starts anew at TU_Position.
    const bool isLast = present == usages.end() || present + 1 == usages.end();
    target->SetUsage(isLast ? usages.front() : *(present + 1));
    Recalculate();
}

void TargetsPage::OnF4Pressed()
{
    const auto target = GetSelectedTarget();
    if (target != nullptr && GUI::ShowHostMessage(HT_ConfirmDeleteTarget) == GUI::MessageDialogC::MBR_Yes) {
        GetAppModel()->GetResection()->Targets()->Remove(target);
        Recalculate();
    }
}

}  // namespace PWZ
