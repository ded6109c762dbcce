#include "STO_StakePageDialog.h"

#include "ABL_DataManagementPointCtrl.h"
#include "ODM_DbTechPointPurposeFilter.h"
#include "ODM_ManyPoints.h"
#include "STO_ConfigModel.h"
#include "STO_GuideCtrl.h"
#include "STO_NextPoint.h"
#include "STO_StakeoutController.h"
#include "STO_StakeoutModel.h"
#include "STO_Texts.h"

#include <algorithm>
#include <utility>

namespace STO {
namespace {

/// What may be staked of all that the list has behind this row. Rounds of watched prisms stand between them: one after
/// the other, those of a year would take minutes.
std::vector<ODM::DbTechnicalPointRefC> FindPointsBehind(const ODM::DbTechnicalPointRefC& row,
                                                        const ODM::DbTechnicalPointRefC& target)
{
    const ODM::DbTechPointPurposeFilterC ofPoints(GetNextPurposes(row.GetDatabase(), target));
    const auto inTime = [](const ODM::DbTechnicalPointRefC& point) {
        return std::pair(point->GetTimeStamp(), point.GetUniqueId());
    };
    std::vector<ODM::DbTechnicalPointRefC> points;
    for (const unsigned id : ODM::ReadPointIds(row.GetDatabase(), ofPoints, {0, ODM::DbSortCriterionC::SC_Time})) {
        points.emplace_back(row.GetDatabase(), id);
    }
    const auto isBefore = [&inTime, last = inTime(row)](const auto& point) { return !(inTime(point) > last); };
    points.erase(points.begin(), std::ranges::partition_point(points, isBefore));
    return points;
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
    m_pController->GetStakeoutModel()->SetTarget(m_pPointCtrl->GetSelectedPoint());
    m_pController->ShowTarget();
}

bool StakePageDialogC::StepToNextPoint()
{
    constexpr int rowsLookedAt = 100;

    const StakeoutModelC& model = *m_pController->GetStakeoutModel();
    const ODM::DbTechnicalPointRefC before = m_pPointCtrl->GetSelectedPoint();
    const auto isNext = [&model, &before](const ODM::DbTechnicalPointRefC& point) {
        return IsNext(point, before) && !model.IsJustStaked(point->GetPosition());
    };
    for (int row = 0; m_pPointCtrl->Next(); ++row) {
        if (isNext(m_pPointCtrl->GetSelectedPoint())) {
            OnTargetChanged(1, 0);
            return true;
        }
        if (row == rowsLookedAt) {
            const auto rest = FindPointsBehind(m_pPointCtrl->GetSelectedPoint(), before);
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
        const bool isUnusable = !hasTarget && !model.GetTargetId().IsEmpty();
        m_pGuide->ShowHint(hasTarget ? GetWaitingText() : GetText(isUnusable ? M_STK_NO_PLAN : L_STK_NO_POINT));
    }
}

}  // namespace STO
