/*
 * Lets the surveyor choose the target from a list of points and shows the way to it. A choice, a
 * successful step or a call from outside ends in OnTargetChanged, which hands the point to the
 * model and has the controller show it; the controller in turn calls RefreshControls for the
 * guide. The steps to a next point walk down the list row by row and turn to a query once many
 * rows didn't fit.
 */
#include "STO_StakePageDialog.h"

#include "ABL_DataManagementPointCtrl.h"
#include "ABL_PegTarget.h"
#include "STO_GuideCtrl.h"
#include "STO_NextPoint.h"
#include "STO_StakeoutController.h"
#include "STO_StakeoutModel.h"
#include "STO_Texts.h"

#include <algorithm>
#include <utility>

namespace STO {
namespace {

/// Those that stand behind this row of a list. Rounds of watched prisms stand between them: one after the other, those
/// of a year would take minutes.
std::vector<ODM::DbTechnicalPointRefC> ReadBehind(const NextPointsC& points, const ODM::DbTechnicalPointRefC& row)
{
    const auto inTime = [](const ODM::DbTechnicalPointRefC& point) {
        return std::pair(point->GetTimeStamp(), point.GetUniqueId());
    };
    // The row itself counts as before, and equal times are told apart by the id. The search by
    // halves needs the points from Read in this same order.
    const auto isBefore = [&inTime, last = inTime(row)](const auto& point) { return !(inTime(point) > last); };
    auto behind = points.Read();
    behind.erase(behind.begin(), std::ranges::partition_point(behind, isBefore));
    return behind;
}

}  // namespace

StakePageDialogC::StakePageDialogC(int, StakeoutControllerC* controller, int)
    : m_pController(controller),
      m_pPointCtrl(new ABL::DataManagementPointCtrlC(controller->GetStakeoutJob())),
      m_pGuide(new GuideCtrlC),
      m_choice(methodToParam(&StakePageDialogC::OnChoice), this)
{
    AddCtrl(m_pGuide);
    AddCtrl(m_pPointCtrl);
    m_choice.Attach(m_pPointCtrl->GetSubject());
}

void StakePageDialogC::OnInitDialog()
{
    StandardDialogC::OnInitDialog();
    FillPointList();
}

void StakePageDialogC::FillPointList()
{
    m_pPointCtrl->Configure(m_pController->GetStakeoutJob(), ABL::DMSettingsC());
    SelectFirstPoint();
}

void StakePageDialogC::SelectFirstPoint()
{
    const ODM::DbTechnicalPointRefC first = m_pPointCtrl->GetRow();
    // First pass: keep the row if it is still to be staked, else step to one that is. Second pass,
    // when that finds none: the same with staked points allowed.
    for (const bool onlyUnstaked : {true, false}) {
        const NextPointsC points(m_pController->GetStakeoutJob(), {}, onlyUnstaked);
        if (first.IsNull() || points.Contains(first)) {
            break;
        }
        if (StepTo(points)) {
            return;
        }
    }
    // Reached with a row that may stay, or with nothing found; the model learns of either.
    OnTargetChanged(1, 0);
}

void StakePageDialogC::OnChoice(int event, int value)
{
    if (event == 1) {
        OnTargetChanged(event, value);
    }
}

void StakePageDialogC::OnTargetChanged(int, int)
{
    const ODM::DbTechnicalPointRefC row = m_pPointCtrl->GetRow();
    const ODM::DbTechnicalPointRefC point = ABL::FindPointOfPeg(row);
    const bool isPeg = !(point == row);
    if (isPeg) {
        m_pPointCtrl->SelectPoint(point);  // the step to the next one goes on from there
    }
    m_pController->GetStakeoutModel()->SetTarget(isPeg ? point : m_pPointCtrl->GetSelectedPoint());
    m_pController->ShowTarget();
}

bool StakePageDialogC::StepToNextPoint()
{
    return StepTo(NextPointsC(m_pController->GetStakeoutJob(), m_pPointCtrl->GetSelectedPoint(), false));
}

bool StakePageDialogC::StepToUnstakedPoint()
{
    return StepTo(NextPointsC(m_pController->GetStakeoutJob(), m_pPointCtrl->GetSelectedPoint(), true));
}

bool StakePageDialogC::StepTo(const NextPointsC& points)
{
    constexpr int rowsLookedAt = 100;

    const StakeoutModelC& model = *m_pController->GetStakeoutModel();
    const auto isNext = [&model, &points](const ODM::DbTechnicalPointRefC& point) {
        return points.Contains(point) && !model.IsJustStaked(point->GetPosition());
    };
    // The search moves the row of the list, so a failed one has to put it back.
    const ODM::DbTechnicalPointRefC before = m_pPointCtrl->GetRow();
    for (int row = 0; m_pPointCtrl->Next(); ++row) {
        if (isNext(m_pPointCtrl->GetRow())) {
            OnTargetChanged(1, 0);
            return true;
        }
        // 101 rows have been tried by now. The points behind this row are read in one go instead,
        // and the loop ends whether or not one of them fits.
        if (row == rowsLookedAt) {
            const auto rest = ReadBehind(points, m_pPointCtrl->GetRow());
            const auto next = std::ranges::find_if(rest, isNext);
            if (next != rest.end() && SetPoint(*next)) {
                return true;
            }
            break;
        }
    }
    m_pPointCtrl->SelectPoint(before);
    return false;
}

bool StakePageDialogC::SetPoint(const ODM::DbTechnicalPointRefC& point)
{
    if (!m_pPointCtrl->SelectPoint(point)) {
        return false;
    }
    OnTargetChanged(1, 0);
    return true;
}

void StakePageDialogC::SetNoPoint()
{
    m_pPointCtrl->SetEmpty();
    OnTargetChanged(1, 0);
}

StringC StakePageDialogC::GetWaitingText() const
{
    // A fault of the grid explains why no way comes, so it goes before the plain wait for a
    // position.
    const int fault = m_pController->GetStakeoutModel()->FindGridFault();
    return fault != 0 ? StringC(0, fault) : GetText(L_STK_WAITING);
}

void StakePageDialogC::RefreshControls()
{
    StandardDialogC::RefreshControls();
    const StakeoutModelC& model = *m_pController->GetStakeoutModel();
    if (const auto& way = m_pController->GetStakeCalculator()->GetWay()) {
        m_pGuide->ShowWay(model.GetTargetId(), *way, *model.GetConfigModel(), m_pController->GetAheadText());
    } else {
        const bool hasTarget = !model.GetTargetPosition().GetCoordinates().IsEmpty();
        // A target with an id but no place in plan can't be staked, which is another hint than
        // having chosen none.
        const bool isUnusable = !hasTarget && !model.GetTargetId().IsEmpty();
        m_pGuide->ShowHint(hasTarget ? GetWaitingText() : GetText(isUnusable ? M_STK_NO_PLAN : L_STK_NO_POINT));
    }
}

}  // namespace STO
