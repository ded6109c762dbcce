/*
 * Shows live the height at which the telescope points on the crossbar and declares it for an
 * athlete. A timer asks the pole model for the sight, cuts the height and puts it into the model
 * as the current mark, from which the dialog and the map take what they show. Storing reads the
 * sight once more, fills the event, logs it and sends it. The dialog writes the entered bar offset
 * straight into the model, so the next tick already counts with it. Dialog and controller share
 * one model, and the dialog must exist before the timer runs.
 */
#include "ATH_PoleMeas.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "ATH_Map.h"
#include "ATH_MarkCtrl.h"
#include "ATH_MeasureDialog.h"
#include "ATH_Pole.h"
#include "GMAT_DateTime.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_Message.h"
#include "MAT_Inverse.h"
#include "TBL_TelescopeControllers.h"

#include <utility>

namespace ATH {

// Displays the sight and takes the bar offset. It computes nothing itself: the height comes from
// the model's current mark, which must be set before ShowSight is called.
class PoleMeasDialogC : public GUI::StandardDialogC {
public:
    PoleMeasDialogC(PoleModelC& model, TBL::SurveyModelC& surveyModel)
        : StandardDialogC(Text(T_ATH_VLT_MEAS)), m_model(model), m_surveyModel(surveyModel)
    {
    }

    void OnInitDialog() override
    {
        using ScreenT = PoleMeasControllerC;
        AddCtrl(MakeAthleteLine(m_surveyModel), ScreenT::LN_AthleteId);
        m_pHeight = new MarkCtrlC(P_ATH_VLT_MEAS_HEIGHT);
        AddCtrl(m_pHeight, ScreenT::LN_Height);
        m_pHorizontalOffset =
            new GUI::ComboLineCtrlC(ScreenT::LN_HorizontalOffset, Text(P_ATH_VLT_MEAS_HZOFFSET), GUI::IC_Distance);
        m_pHorizontalOffset->SetCtrlState(GUI::CS_ReadOnly);
        AddCtrl(m_pHorizontalOffset);
        m_pOffset = new GUI::ComboLineCtrlC(ScreenT::LN_Offset, Text(P_ATH_VLT_MEAS_OFFSET), GUI::IC_Distance);
        m_pOffset->SetValue(m_model.m_dOffset);
        AddCtrl(m_pOffset);
        m_offsetObserver.Attach(m_pOffset->GetSubject());
        AddCtrl(new GUI::TextCtrlC(Text(L_ATH_VLT_AINCROSSBAR)));
        AddCtrl(new GsvCtrlC(m_model), ScreenT::LN_Map);
        StandardDialogC::OnInitDialog();
    }

    void ShowSight(const std::optional<PoleModelC::SightT>& sight)
    {
        if (!IsInitialised()) {
            return;  // the telescope still turns
        }
        m_pHeight->SetMark(m_model.ShowMark(m_model.GetCurrentMark()));
        if (sight) {
            m_pHorizontalOffset->SetValue(sight->m_dHorizontalOffset);
        } else {
            // Without a sight the field is emptied, as a 0 would claim that the telescope points
            // at the middle of the bar.
            m_pHorizontalOffset->SetEmpty();
        }
    }

private:
    PoleModelC& m_model;  ///< held by the controller, as the next one
    TBL::SurveyModelC& m_surveyModel;
    // Held by the dialog.
    MarkCtrlC* m_pHeight = nullptr;
    GUI::ComboLineCtrlC* m_pHorizontalOffset = nullptr;
    GUI::ComboLineCtrlC* m_pOffset = nullptr;
    OBS::ObserverC m_offsetObserver{[this](int event, int) {
        // Reacts to a finished entry only, so half-typed numbers don't move the bar. An emptied
        // field means that the bar lies on the line of its stands.
        if (event == GUI::EV_Entered) {
            m_model.m_dOffset = m_pOffset->IsEmpty() ? 0.0 : m_pOffset->GetDistanceInputCtrl()->GetValueStd();
        }
    }};
};

PoleMeasControllerC::PoleMeasControllerC(PoleModelC* model) : DeclaringControllerC(model)
{
    m_timerObserver.Attach(m_timer.GetSubject());
}

PoleModelC& PoleMeasControllerC::GetPoleModel() const
{
    return static_cast<PoleModelC&>(GetAppModel());
}

void PoleMeasControllerC::OnInitController()
{
    GetAppModel().Reset();
    GetAppModel().ReadLog();
    m_pDialog = new PoleMeasDialogC(GetPoleModel(), *GetSurveyModel());
    VERIFY(AddDialog(DID_MeasureDlg, m_pDialog, true));
    TurnToBar();
    m_bUnsaved = true;  // the bar is in sight, and who leaves now has not stored it
    DeclaringControllerC::OnInitController();
}

void PoleMeasControllerC::OnControllerActivated()
{
    constexpr unsigned period = 250;
    DeclaringControllerC::OnControllerActivated();
    SetKeys();
    // Fills the screen at once; the first tick comes only after a period has passed.
    OnHeightTimer();
    m_timer.Start(period);
}

void PoleMeasControllerC::SetKeys()
{
    SetKey(F3, Text(K_ATH_STORE));
    SetKey(F5, Text(K_ATH_POSIT));
    // Runs on each activation, because the log setting may have changed while another screen was
    // open.
    if (AppModelC::GetConfigModel().m_bWriteLog) {
        SetKey(SHIFT_F5, Text(K_ATH_RESULTS));
    } else {
        RemoveKey(SHIFT_F5);
    }
    SetConfigKey();
}

/// Only sideways: the height of the bar is what the judge looks for.
void PoleMeasControllerC::TurnToBar()
{
    const auto crossbar = GetPoleModel().GetCrossbar();
    TPI::InstrumentSetupC setup;
    if (!setup.Get()) {
        GUI::ShowInfoText(StringC(0, HT_NoStation));
    }
    if (!crossbar) {
        return;
    }
    const GMP::Point3DC& middle = crossbar->GetMiddle();
    SDI::PositionC target = setup.GetStationPosition();
    // X holds the easting in the points, but the position takes the northing first: a point with X
    // 500 and Y 200 goes in as 200, 500.
    target.SetCoordinates({middle.GetY(), middle.GetX(), middle.GetZ()});
    MAT::InverseC direction;
    if (MAT::Inverse(direction, setup.GetStationPosition(), target, setup.GetDeltaAzimuthCorrection()) !=
        MAT::MAT_3DSolution) {
        return;
    }
    API::Log(nullptr, 6, " Point Measures  Az=%f Vt=%f HzDist=%f", direction.hz, direction.v,
             direction.horizontalDistance);
    // Each turn uses the same id, so the controller of the turn before has to go first.
    RemoveController(CID_PositCtrl);
    auto turn = std::make_unique<TBL::PositTelescopeControllerC>();
    turn->SetDirection(direction.hz);
    AddController(CID_PositCtrl, std::move(turn));
    SetActiveController(CID_PositCtrl, IsActive());
}

void PoleMeasControllerC::OnHeightTimer()
{
    constexpr int decimals = 4;  // then the screen, the message and the log cut the same number
    AppModelC& model = GetAppModel();
    const auto sight = GetPoleModel().ComputeBarHeight();
    // Cuts instead of rounding: 5.12349 becomes 5.1234, so no bar is shown higher than it was
    // measured.
    const double height = sight ? TruncateDecimals(sight->m_dHeight, decimals) : NO_MARK;
    model.SetCurrentMark(height);
    m_pDialog->ShowSight(sight);
    // While the height stays the same no state is set, so the status of a sent height remains on
    // the map until the telescope is moved.
    if (std::exchange(m_dShownHeight, height) != height) {  // or the map would be drawn four times a second
        model.SetState(sight ? AppModelC::AS_Measured : AppModelC::AS_NoMark);
    }
}

void PoleMeasControllerC::OnF3Pressed()
{
    constexpr int sentDecimals = 2;
    if (IsTooEarly()) {
        return;
    }
    OnHeightTimer();  // what the telescope points at now
    AppModelC& model = GetAppModel();
    const double height = model.GetCurrentMark();
    // Written as a negation so that a NaN is refused as well. A height of 0.0, which also stands
    // for sights below the ground, can't be stored.
    if (!(height > 0.0)) {
        GUI::ShowHostMessage(HT_NoMeasurement);
        return;
    }
    const AppModelC::MarkData unsent = model.GetEvent();
    // Compares what is shown, not the raw numbers: two heights that both read 5.12 count as the
    // same bar, even if the sight trembled in a later decimal.
    const bool isSameHeight = !unsent.IsEmpty() && model.ShowMark(unsent.m_dMark) == model.ShowMark(height);
    if (m_bIdUsed && !isSameHeight) {
        GetSurveyModel()->SetPointId(StringC());  // or this bar could count for the athlete before
    }
    const StringC id = TakeAthleteId();
    if (id.IsEmpty()) {
        return;
    }
    // Sent again because the scoreboard did not take it, it stays one attempt.
    if (!isSameHeight || unsent.m_strAthleteId != id) {
        model.SetAthleteId(id);
        model.SetTimeAndMark(GMAT::Now(), height);
    }
    model.SetState(AppModelC::AS_Valid);
    // Logs before sending, so the attempt is on record even if the scoreboard can't be reached.
    const bool isLogged = model.WriteMarkToLog();
    // Sends the mark of the event, not the live one, cut to centimetres: 5.1278 goes out as 5.12.
    if (Send(true, TruncateDecimals(model.GetEvent().m_dMark, sentDecimals))) {
        Finish(isLogged, I_ATH_MEASURE_SEND_OK);
    } else {
        // The event is kept after a failed sending, so pressing the key again with the same height
        // and athlete repeats it with its first time and mark.
        TellUnlessLogged(isLogged);
    }
}

void PoleMeasControllerC::OnF5Pressed()
{
    TurnToBar();
}

void PoleMeasControllerC::OnSHF5Pressed()
{
    // Asks again, although the key is removed when the log is off.
    if (AppModelC::GetConfigModel().m_bWriteLog) {
        OpenResults(CID_Results);
    }
}

}  // namespace ATH
