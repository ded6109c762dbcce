/*
 * Lets the user change what a target serves for, or delete it, and computes the resection anew
 * after either. Both keys act on the target behind the selected row and do nothing without one.
 * That target is looked up in the resection at each key press, while Update refills the rows from
 * the same list.
 */
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_Message.h"
#include "GUI_TableDialog.h"
#include "PWZ_Resection.h"
#include "PWZ_ResectionResultsModel.h"
#include "PWZ_ResultsPages.h"
#include "PWZ_TargetListCtrl.h"

namespace PWZ {
namespace {

using ModelT = ResectionResultsModel;
using TargetT = ResectionTarget;

// A target with height goes round position and height, position, height, none. One with two
// coordinates only switches between position and none, since it has no height to give.
int GetNextUsage(const TargetT& target)
{
    constexpr int withHeight = 3;
    const bool hasHeight = target.GetSourcePosition().GetNumOfDimensions() == withHeight;
    switch (target.GetUsage()) {
        case TargetT::TU_PositionAndHeight:
            return TargetT::TU_Position;
        case TargetT::TU_Position:
            return hasHeight ? TargetT::TU_Height : TargetT::TU_None;
        case TargetT::TU_Height:
            return TargetT::TU_None;
        default:
            return hasHeight ? TargetT::TU_PositionAndHeight : TargetT::TU_Position;
    }
}

}  // namespace

TargetsPage::TargetsPage(ModelT& results)
    : ResectionPage(results),
      m_pTargetList(new TargetListCtrl(results.GetResection()->GetUser().m_bMarksHeightOutliers))
{
    VERIFY(AddDialog(1, new GUI::TableDialogC(m_pTargetList), true));
}

void TargetsPage::OnInitController()
{
    SetKey(F3, StringC(0, MD_STP_USE_TOK));  // like its column: each press is the next kind
    SetKey(F4, StringC(0, HT_KeyRemove));
    ResectionPage::OnInitController();
    m_pTargetList->SetSelectedId(0);
}

void TargetsPage::Update()
{
    m_pTargetList->FillTargetList(*GetResults().GetResection());
}

std::shared_ptr<TargetT> TargetsPage::GetSelectedTarget() const
{
    return m_pTargetList->GetSelectedTarget(*GetResults().GetResection()->Targets());
}

void TargetsPage::OnF3Pressed()
{
    if (const auto target = GetSelectedTarget()) {
        target->SetUsage(GetNextUsage(*target));
        GetResults().CalculateResults();
    }
}

void TargetsPage::OnF4Pressed()
{
    // Fetched before the question, so that the target asked about is the one removed; without a
    // selection the question is not asked.
    const auto target = GetSelectedTarget();
    if (target != nullptr && GUI::ShowHostMessage(HT_ConfirmDeleteTarget) == GUI::MessageDialogC::MBR_Yes) {
        GetResults().GetResection()->Targets()->Remove(target);
        GetResults().CalculateResults();
    }
}

}  // namespace PWZ
