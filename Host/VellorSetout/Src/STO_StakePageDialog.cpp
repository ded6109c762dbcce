#include "STO_StakePageDialog.h"

#include "ABL_DataManagementPointCtrl.h"
#include "STO_ConfigModel.h"
#include "STO_GuideCtrl.h"
#include "STO_NextPoint.h"
#include "STO_StakeoutController.h"
#include "STO_StakeoutModel.h"
#include "STO_Texts.h"

namespace STO {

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
    const StakeoutModelC& model = *m_pController->GetStakeoutModel();
    const ODM::DbTechnicalPointRefC before = m_pPointCtrl->GetSelectedPoint();
    while (m_pPointCtrl->Next()) {
        const SDI::PositionC position = m_pPointCtrl->GetSelectedPoint()->GetPosition();
        if (IsGiven(m_pPointCtrl->GetSelectedPoint()) && !model.IsJustStaked(position)) {
            OnTargetChanged(1, 0);
            return true;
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
