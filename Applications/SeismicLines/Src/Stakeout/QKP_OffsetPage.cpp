#include "QKP_OffsetPage.h"

#include "ABL_DataManagementPointCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "ODM_DbTechPointPurposeFilter.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "ODM_DbTechnicalPointFilterList.h"
#include "QKP_ConfigModel.h"
#include "QKP_Seismic.h"
#include "QKP_Texts.h"
#include "STO_Grid.h"

#include <cmath>

namespace QKP {
namespace {

enum CtrlT { CT_Azimuth = 1, CT_Along, CT_Across, CT_Distance, CT_SlopeToPoint, CT_SlopeDistance };

void Show(GUI::ComboLineCtrlC& line, std::optional<double> value)
{
    if (value) {
        line.SetValue(*value);
    } else {
        line.SetEmpty();
    }
}

/// The newest of these; null without one.
ODM::DbTechnicalPointRefC FindLastPeg(const ODM::DbTechnicalPointExtentC& points)
{
    using PointT = ODM::DbTechnicalPointC;
    const ODM::DbTechPointStatusFilterC visible(0, PointT::TS_LogDeleted);
    const ODM::DbTechPointPurposeFilterC pegs({PointT::PU_Peg});
    ODM::DbTechnicalPointFilterListC filters;
    filters.Add(&visible);
    filters.Add(&pegs);
    const auto found = points.Query(&filters, ODM::NEWEST_FIRST);
    return found.IsAtEnd() ? ODM::DbTechnicalPointRefC() : found.Get();
}

}  // namespace

std::optional<OffsetsT> ComputeOffsets(const SDI::PositionC& place, const SDI::PositionC& target, double lineAzimuth)
{
    const double east = place.GetEasting() - target.GetEasting();
    const double north = place.GetNorthing() - target.GetNorthing();
    if (GMP::IsNAN(east) || GMP::IsNAN(north)) {
        return std::nullopt;
    }
    const double sine = std::sin(lineAzimuth), cosine = std::cos(lineAzimuth);
    return OffsetsT{east * sine + north * cosine, east * cosine - north * sine};
}

std::optional<double> ComputeSlopeDistance(const SDI::PositionC& from, const SDI::PositionC& to)
{
    const double distance = std::hypot(GetPlanDistance(from, to), to.GetHeight() - from.GetHeight());
    return GMP::IsNAN(distance) ? std::nullopt : std::optional(distance);
}

SeismicOffsetPageDialogC::SeismicOffsetPageDialogC(QuakepinControllerC* controller) : m_controller(*controller)
{
    SetHelpId(696);
    m_oMeasJob.Open(ABL::JobHelperC::JUT_MeasJob);
    m_pAzimuth = AddLine(CT_Azimuth, P_QKP_LINE_AZIMUTH, GUI::IC_Azimuth);
    m_pAlong = AddLine(CT_Along, P_QKP_ALONG, GUI::IC_Distance);
    m_pAcross = AddLine(CT_Across, P_QKP_ACROSS, GUI::IC_Distance);
    m_pDistance = AddLine(CT_Distance, P_QKP_DISTANCE, GUI::IC_Distance);
    m_pSlopeToPoint = new ABL::DataManagementPointCtrlC(m_oMeasJob.GetDatabase());
    m_pSlopeToPoint->SetLabel(Text(P_QKP_SLOPE_TO));
    AddCtrl(m_pSlopeToPoint, CT_SlopeToPoint);
    m_pSlopeDistance = AddLine(CT_SlopeDistance, P_QKP_SLOPE_DISTANCE, GUI::IC_Distance);
    for (GUI::ComboLineCtrlC* const line : {m_pAlong, m_pAcross, m_pDistance, m_pSlopeDistance}) {
        line->SetCtrlState(GUI::CS_ReadOnly);
    }
    m_pAlong->SetAnswer();
    m_pAcross->SetAnswer();
    m_oAzimuthCmd.Attach(m_pAzimuth->GetSubject());
    m_oSlopeToPointCmd.Attach(m_pSlopeToPoint->GetSubject());
}

GUI::ComboLineCtrlC* SeismicOffsetPageDialogC::AddLine(int id, int label, int kind)
{
    auto* const line = new GUI::ComboLineCtrlC(id, StringC(APP_ID, label), kind);
    AddCtrl(line);
    return line;
}

void SeismicOffsetPageDialogC::FollowLastPeg()
{
    const ODM::DbTechnicalPointRefC chosen = m_pSlopeToPoint->GetRow();
    if (!m_lastStaked || chosen.IsNull() || chosen.GetUniqueId() == *m_lastStaked) {
        SelectLastStakedPoint();
        return;
    }
    // The surveyor has chosen. His point may have been staked anew, and he may want one that was staked since, or the
    // one that the page had chosen before.
    m_lastStaked = 0;
    m_pSlopeToPoint->Configure(m_oMeasJob.GetDatabase(), ABL::DMSettingsC());
    if (!m_pSlopeToPoint->SelectPoint(chosen) && !m_pSlopeToPoint->SelectPoint(chosen->GetName())) {
        m_pSlopeToPoint->SetEmpty();
    }
    OnSlopeToPointChanged();
}

void SeismicOffsetPageDialogC::OnDialogActivated()
{
    FollowLastPeg();
    ShowAzimuth();
    StandardDialogC::OnDialogActivated();
}

void SeismicOffsetPageDialogC::ShowAzimuth()
{
    m_pAzimuth->SetValue(m_controller.GetSeismicModel().m_dLineAzimuth);
}

void SeismicOffsetPageDialogC::RefreshControls()
{
    StandardDialogC::RefreshControls();
    const QuakepinModelC& model = m_controller.GetSeismicModel();
    const ConfigModelC& settings = *model.GetConfigModel();
    m_pDistance->GetDistanceInputCtrl()->SetLimit(settings.GetPosCheckUse() == 0 ? settings.GetPosCheckLimit()
                                                                                 : GMP::UNDEFINED);
    const std::optional<OffsetsT>& offsets = model.m_offsets;
    Show(*m_pAlong, offsets ? std::optional(offsets->m_dAlong) : std::nullopt);
    Show(*m_pAcross, offsets ? std::optional(offsets->m_dAcross) : std::nullopt);
    Show(*m_pDistance, offsets ? std::optional(std::hypot(offsets->m_dAlong, offsets->m_dAcross)) : std::nullopt);
    Show(*m_pSlopeDistance, model.m_slopeDistance);
}

void SeismicOffsetPageDialogC::OnAzimuthEntered(int event)
{
    if (event != GUI::EV_Entered || m_pAzimuth->IsEmpty()) {
        return;
    }
    QuakepinModelC& model = m_controller.GetSeismicModel();
    model.m_dUncorrectedAzimuth = model.m_dLineAzimuth = m_pAzimuth->GetAngleInputCtrl()->GetValueStd();
    m_controller.Recalculate();
}

void SeismicOffsetPageDialogC::OnSlopeToPointChanged()
{
    // Where the design stands in the same job, the list answers with that: here the peg is meant.
    const ODM::DbTechnicalPointRefC point = m_pSlopeToPoint->GetRow();
    const bool isMeant = point.IsNull() || point->GetPurpose() == ODM::DbTechnicalPointC::PU_Peg;
    const auto peg = isMeant ? point : FindLastPeg(point->GetAbstractPoint()->GetTechnicalPoints());
    m_controller.GetSeismicModel().m_oSlopeToPointPos =
        point.IsNull() ? SDI::PositionC() : STO::ToGrid((peg.IsNull() ? point : peg)->GetPosition());
    m_controller.Recalculate();
}

void SeismicOffsetPageDialogC::SelectLastStakedPoint()
{
    ODM::DbDatabaseC* const job = m_oMeasJob.GetDatabase();
    const auto last = job != nullptr ? FindLastPeg(ODM::DbTechnicalPointExtentC(job)) : ODM::DbTechnicalPointRefC();
    m_pSlopeToPoint->Configure(job, ABL::DMSettingsC());  // it may have been staked since
    if (!m_pSlopeToPoint->SelectPoint(last)) {
        m_pSlopeToPoint->SetEmpty();
    }
    m_lastStaked = last.GetUniqueId();
    OnSlopeToPointChanged();
}

void SeismicOffsetPageDialogC::OnFocusedCtrlChanged(int ctrlId)
{
    StandardDialogC::OnFocusedCtrlChanged(ctrlId);
    if (m_pAzimuth->HasFocus()) {
        SetKey(F4, Text(K_QKP_CORRECT));
    } else if (m_pSlopeToPoint->HasFocus()) {
        SetKey(F4, Text(K_QKP_LAST));
    } else {
        RemoveKey(F4);
    }
    RefreshKeys();
}

void SeismicOffsetPageDialogC::OnF4Pressed()
{
    if (m_pAzimuth->HasFocus()) {
        m_controller.OpenAzimuthCorrection();
    } else if (m_pSlopeToPoint->HasFocus()) {
        SelectLastStakedPoint();
    }
}

}  // namespace QKP
