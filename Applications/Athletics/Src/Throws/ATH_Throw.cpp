/*
 * Sets up the centre of a throwing circle or javelin arc and computes marks from it. The centre is
 * kept per event in the set-ups, where ComputeMark(), the log and the stake-out read it. When it
 * is found from the edge, the path runs from MeasurePoints() through OnActiveControllerClosed()
 * and ShowCircle() to the result dialog, and only acceptance there leads to TakeCircle(), which
 * stores it. Points lie in the plane while the radius of the settings is a true length, so the
 * model converts with GetPlanScale() on the way in and out.
 */
#include "ATH_Throw.h"

#include "ABL_Business.h"
#include "ABL_CreateController.h"
#include "ABL_DataExchange.h"
#include "ABL_OptSensorHelper.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "ATH_Measure.h"
#include "ATH_ThrowCentre.h"
#include "GUI_Message.h"
#include "SDI_Position.h"
#include "TBL_SurveyModel.h"

namespace ATH {

double ThrowModelC::ComputeMark(const GMP::Point3DC& landing)
{
    const GMP::Point3DC centre = GetSetups().m_throws.GetCentre(GetEventNumber());
    const double scale = GetPlanScale();
    // The radius goes into the plane scale and the result comes back out of it: at a scale of
    // 0.9996 a radius of 8 m is used as 7.9968, and a plane result of 59.976 becomes 60.0. Without
    // a centre there is nothing to measure from, and the mark is NO_MARK.
    const double mark = centre.IsEmpty() ? NO_MARK : ComputeThrow(landing, centre, GetRadius() * scale) / scale;
    SetCurrentPosition(landing);
    SetCurrentMark(mark);
    return mark;
}

std::optional<CircleT> ThrowModelC::ComputeCircle() const
{
    const double scale = GetPlanScale();
    auto circle = FindCircle(m_points, GetRadius() * scale);
    if (circle) {
        // Back to a true length, like the radius in the settings; the centre stays in plane
        // coordinates, as ComputeMark() needs it.
        circle->m_dRadius /= scale;
    }
    if (circle && GetEventNumber() == AE_Javelin) {  // its radius is the one of the settings, wherever the centre lies
        int number = 0;
        for (const GMP::Point3DC& point : m_points) {
            API::Log(nullptr, 6, "  Point %d: X= %f Y=%f", number++, point.GetX(), point.GetY());
        }
        API::Log(nullptr, 6, "  Centre : X= %f Y=%f", circle->m_centre.GetX(), circle->m_centre.GetY());
    }
    return circle;
}

bool ThrowModelC::WriteSetupToLog(int kind) const
{
    // With the log switched off nothing is left undone, so this counts as success and the surveyor
    // is not told of a failure.
    if (!GetConfigModel().m_bWriteLog) {
        return true;
    }
    const GMP::Point3DC centre = GetSetups().m_throws.GetCentre(GetEventNumber());
    StringC block;
    if (kind == SK_Centre) {
        block.Format(L"\n\n%s foul line measurement (%s): \n  Centre Point: \t X = %f \t Y = %f \n", GetEventName(),
                     GetNowText(), centre.GetX(), centre.GetY());
    } else if (kind == SK_CentreCheck) {
        constexpr int decimals = 4;
        // The current mark counts from the stored radius, so adding it gives the measured one:
        // 1.25 and a mark of -0.002 give 1.248.
        block.Format(
            L"%s foul line measurement Check( %s ):\n Stored circle radius: \t %f \n"
            L" Measured circle radius: \t %f \n Circle Centre Co-ordinates: \t X = %f \t Y = %f \n"
            L" Check Points Co-ordinates: \t X = %f \t Y = %f \n",
            GetEventName(), GetNowText(), GetRadius(), GetRadius() + GetMarkTruncated(decimals), centre.GetX(),
            centre.GetY(), GetCurrentPosition().GetX(), GetCurrentPosition().GetY());
    } else if (kind == SK_Circle) {
        block.Format(L"%s circle centre calculation ( %s ):\n", GetEventName(), GetNowText());
        int number = 0;
        for (const GMP::Point3DC& point : m_points) {
            StringC line;
            line.Format(L" Point %u Co-ordinates: \t X = %f \t Y = %f \n", ++number, point.GetX(), point.GetY());
            block += line;
        }
        StringC line;
        line.Format(L" Circle Centre Co-ordinates: \t X = %f \t Y = %f \n", centre.GetX(), centre.GetY());
        block += line;
    } else {
        return false;
    }
    return AppendToLog(block);
}

std::vector<MenuControllerC::ItemT> ThrowControllerC::GetItems() const
{
    const bool isJavelin = GetEventNumber() == AE_Javelin;
    return {
        {MI_MeasCentre, L_ATH_EVENT_MEAS_CENTRE,
         isJavelin ? "Javelin/MeasureCentrePointJavelin" : "DiscussHammerShotPutt/MeasureCentrePoint"},
        {MI_MeasCircle, L_ATH_EVENT_MEAS_CIRCLE,
         isJavelin ? "Javelin/MeasureFoulLineJavelin" : "DiscussHammerShotPutt/MeasureFoulLineCircle"},
        {MI_MeasEvent, L_ATH_EVENT_MEAS_EVENT,
         isJavelin ? "Javelin/MeasureThrowJavelin" : "DiscussHammerShotPutt/MeasureThrowCircle"},
    };
}

void ThrowControllerC::OnF4Pressed()
{
    if (IsSetUp()) {
        // Going on with the stored centre counts as having measured it; the flag is set before the
        // base class selects the attempts.
        GetThrowModel().SetFoulMeasured();
    }
    MenuControllerC::OnF4Pressed();
}

void ThrowControllerC::OnMenuNotification(int item)
{
    if (item == MI_MeasCentre) {
        Open<ThrowCentreControllerC>(CID_MeasCentreCtrl, &GetThrowModel());
    } else if (item == MI_MeasCircle) {
        // Two points are enough for an arc, whose radius the settings give; a full circle is
        // measured with three.
        const bool isArc = GetEventNumber() == AE_Javelin;
        MeasurePoints(CID_MeasCircleCtrl, isArc ? 2 : 3, T_ATH_THR_FOULLINE_TITLE,
                      isArc ? L_ATH_HZJ_AIN_FOUL : L_ATH_THR_AIN_CIRCLE);
    } else if (VERIFY(item == MI_MeasEvent)) {
        Open<MeasureControllerC>(CID_MeasCtrl, &GetAppModel());
    }
}

void ThrowControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    // EC_KEY_CONT means that the last point was stored. Leaving with F6 at point 1 gives
    // EC_KEY_ESC, and no circle is computed.
    const bool hasCircle = id == CID_MeasCircleCtrl && exitCode == EC_KEY_CONT;
    MenuControllerC::OnActiveControllerClosed(id, exitCode);
    if (hasCircle) {
        ShowCircle();
    } else if (id == CID_MeasCentreCtrl && GetThrowModel().IsFoulMeasured()) {
        Select(MI_MeasEvent);
    }
}

/// None, after telling the surveyor, when the measured edge doesn't fit the radius in the settings.
std::optional<CircleT> ThrowControllerC::FindMeasuredCircle()
{
    auto circle = GetThrowModel().ComputeCircle();
    if (!circle) {
        constexpr unsigned noCircle = 8607;
        GUI::Tell(noCircle, Text(M_ATH_UNABLE_CALC_CIRCLE), GUI::MessageDialogC::MT_Error);
    }
    return circle;
}

void ThrowControllerC::ShowCircle()
{
    const auto circle = FindMeasuredCircle();
    if (!circle) {
        return;
    }
    // The result dialog gets only the model, so the radius found is passed on as the current mark.
    GetAppModel().SetCurrentMark(circle->m_dRadius);
    ShowResult(new ThrowCircleResultDialogC(GetThrowModel()));
}

void ThrowControllerC::TakeCircle(bool isStaked)
{
    const auto circle = FindMeasuredCircle();  // anew: the centre of an arc goes by the radius, which may be put right
    if (!circle) {
        return;
    }
    // Set before the log is written, since WriteSetupToLog() reads the centre from the set-ups.
    // When no circle is found, the return above leaves the stored centre as it was.
    AppModelC::GetSetups().m_throws.SetCentre(GetEventNumber(), circle->m_centre);
    AppModelC::GetConfigModel().Save();
    GetThrowModel().SetFoulMeasured();
    const bool isLogged = GetAppModel().WriteSetupToLog(AppModelC::SK_Circle);
    Select(MI_MeasEvent);
    TellUnlessLogged(isLogged);
    if (isStaked) {
        StakeCentre();
    }
}

void ThrowControllerC::OnActiveDialogClosed(int id, int exitCode)
{
    const bool isStaked = exitCode == ThrowCircleResultDialogC::EC_Stake;
    // Both ways of accepting store the circle, and EC_Stake also opens the stake-out; EC_Again
    // starts the edge points anew, just as the menu item does.
    if (id == DID_Result && (exitCode == EC_KEY_CONT || isStaked)) {
        TakeCircle(isStaked);
    } else if (id == DID_Result && exitCode == ThrowCircleResultDialogC::EC_Again) {
        OnMenuNotification(MI_MeasCircle);
    }
    MenuControllerC::OnActiveDialogClosed(id, exitCode);
}

void ThrowControllerC::StakeCentre()
{
    constexpr int stakeout = 1002;
    constexpr int sensorHelper = 6;
    std::unique_ptr<GUI::ControllerC> controller(ABL::CreateController(stakeout));
    if (controller == nullptr) {
        GUI::ShowHostMessage(HT_NotAvailable);
        return;
    }
    // Fetched before the controller is moved away; the pointer stays usable because the controller
    // is then held under CID_Stakeout.
    auto* const items = dynamic_cast<ABL::DataExchangeC*>(controller->GetModel());
    if (!VERIFY(items != nullptr) || !VERIFY(AddController(CID_Stakeout, std::move(controller)))) {
        return;
    }
    if (auto* const survey = dynamic_cast<TBL::SurveyModelC*>(items)) {
        survey->SetTarget(TBL::SurveyModelC::TG_Prism);
    }
    // The items are filled in before SetActiveController(), so that the stake-out finds them when
    // it starts.
    items->SetItem("ManStake", true);
    items->SetItem("ManStore", false);
    items->SetItem("StoreClose", true);
    items->SetItem("MainTitle", Text(T_ATH_STAKE));
    const GMP::Point3DC centre = AppModelC::GetSetups().m_throws.GetCentre(GetEventNumber());
    items->SetItem("StkPos", true);
    // X is the easting and Y the northing, the same order in which GetMeasuredPoint() fills a
    // point.
    items->SetItem("StkPosE", centre.GetX());
    items->SetItem("StkPosN", centre.GetY());
    items->SetItem("StkPosH", centre.GetZ());
    items->SetItem("StkPosSysK", int{SDI::CrsC::CS_Grid});
    items->SetItem("StkPosDatK", int{SDI::CrsC::GD_Local});
    items->SetItem("StkPosHtK", int{SDI::CrsC::HK_Orthometric});
    const auto sensor = std::dynamic_pointer_cast<ABL::OptSensorHelperI>(ABL::CreateBusiness(sensorHelper));
    SDI::PositionC station;
    // Without the helper or a station position these items are left out, and the stake-out still
    // opens.
    if (sensor != nullptr && sensor->GetStationPosition(station)) {
        items->SetItem("StnPos", true);
        items->SetItem("StnPosE", station.GetEasting());
        items->SetItem("StnPosN", station.GetNorthing());
        items->SetItem("StnPosH", station.GetHeight());
    }
    items->SetItem("HideFK5", true);
    items->SetItem("HideSHFK3", true);
    items->SetItem("DtmUse", 0);
    VERIFY(SetActiveController(CID_Stakeout, true));
}

}  // namespace ATH
