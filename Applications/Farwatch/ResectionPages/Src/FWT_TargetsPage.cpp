/*
 * Shows the targets of a resection in a list and lets the user change how each one is used or
 * delete it. Both keys act on the selected target, change the resection held by the shared results
 * model and then have that model compute again, so the results follow the edited targets. Without
 * a selection neither key does anything.
 */
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "FWT_ResectionResultsPages.h"
#include "GUI_Message.h"
#include "GUI_TableDialog.h"
#include "PWZ_Resection.h"
#include "PWZ_ResectionResultsModel.h"
#include "PWZ_TargetListCtrl.h"

namespace FWT {
namespace {

using ModelT = PWZ::ResectionResultsModel;
using TargetT = PWZ::ResectionTarget;

// Repeated calls walk a closed cycle: position and height, position only, height only, none, then
// position and height again. The default branch takes TU_None and would also bring an unknown
// value back into the cycle.
int GetNextUsage(int usage)
{
    switch (usage) {
        case TargetT::TU_PositionAndHeight:
            return TargetT::TU_Position;
        case TargetT::TU_Position:
            return TargetT::TU_Height;
        case TargetT::TU_Height:
            return TargetT::TU_None;
        default:
            return TargetT::TU_PositionAndHeight;
    }
}

}  // namespace

TargetsPage::TargetsPage(ModelT& results) : ResectionPage(results), m_pTargetList(new PWZ::TargetListCtrl(false))
{
    VERIFY(AddDialog(1, new GUI::TableDialogC(m_pTargetList), true));
}

void TargetsPage::OnInitController()
{
    FillTargetList();
    SetKey(F3, StringC(0, HT_KeyOnOff));
    SetKey(F4, StringC(0, HT_KeyRemove));
    m_resultsObserver.Attach(GetResults().GetItemSubject(ModelT::MI_Easting));  // set by each computation
    ResectionPage::OnInitController();
}

void TargetsPage::FillTargetList()
{
    m_pTargetList->Show(*GetResults().GetResection());
}

std::shared_ptr<TargetT> TargetsPage::GetSelectedTarget() const
{
    return m_pTargetList->GetSelectedTarget(*GetResults().GetResection()->Targets());
}

void TargetsPage::OnF3Pressed()
{
    if (const auto target = GetSelectedTarget()) {
        target->SetUsage(GetNextUsage(target->GetUsage()));
        GetResults().CalculateResults();
    }
}

void TargetsPage::OnF4Pressed()
{
    // The shared pointer keeps the target alive while the question is open and during removal. The
    // null test comes first, so nothing is asked without a selection.
    const auto target = GetSelectedTarget();
    if (target != nullptr && GUI::ShowHostMessage(HT_ConfirmDeleteTarget) == GUI::MessageDialogC::MBR_Yes) {
        GetResults().GetResection()->Targets()->Remove(target);
        GetResults().CalculateResults();
    }
}

}  // namespace FWT
