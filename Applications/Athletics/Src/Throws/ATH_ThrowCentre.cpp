/*
 * Lets the user measure the centre of a throwing circle or arc directly, compare it with a point
 * of the edge, and judge a centre that was computed from edge points. One controller drives a
 * dialog of two pages and directs a completed measurement by the page in front: into the model's
 * current position for a new centre, into m_edge for a check. F3 stores a new centre in the
 * set-ups, and logs a centre or a check. The check page reads radius and mark from the model at
 * each refresh, so the controller has to bring the model up to date before it.
 */
#include "ATH_ThrowCentre.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "ATH_MeasurePoints.h"
#include "ATH_Throw.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_Message.h"
#include "GUI_TabbedDialog.h"
#include "GUI_TextCtrl.h"

#include <cmath>

namespace ATH {
namespace {

// Used for truncating as well as for showing, so that a line shows just the digits that were kept.
constexpr int RADIUS_DECIMALS = 4;

GUI::ComboLineCtrlC* MakeRadiusLine(int id, int label)
{
    auto* line = new GUI::ComboLineCtrlC(id, Text(label), GUI::IC_Distance);
    line->GetDistanceInputCtrl()->SetDecimalPlaces(RADIUS_DECIMALS);
    line->SetCtrlState(GUI::CS_ReadOnly);
    return line;
}

class ThrowCentreCheckPageC : public GUI::StandardDialogC {
public:
    explicit ThrowCentreCheckPageC(const ThrowModelC& model) : m_model(model) {}

    void OnInitDialog() override
    {
        using ScreenT = ThrowCentreControllerC;
        const bool isArc = m_model.GetEventNumber() == AE_Javelin;
        AddCtrl(new GUI::TextCtrlC(Text(isArc ? L_ATH_THR_CHECK_ARC : L_ATH_THR_CHECK)));
        AddCtrl(MakeRadiusLine(ScreenT::LN_StoredRadius, P_ATH_THR_R_STORED));
        m_pMeasured = MakeRadiusLine(ScreenT::LN_MeasuredRadius, P_ATH_THR_R_MEAS);
        m_pMeasured->SetAnswer();
        AddCtrl(m_pMeasured);
        StandardDialogC::OnInitDialog();
    }

    void RefreshControls() override
    {
        // ShowCheck refreshes this page even while the other one is in front, so the call can come
        // before OnInitDialog has made the lines.
        if (m_pMeasured == nullptr) {
            return;
        }
        static_cast<GUI::ComboLineCtrlC*>(GetCtrl(ThrowCentreControllerC::LN_StoredRadius))
            ->SetValue(m_model.GetRadius());
        const double mark = m_model.GetMarkTruncated(RADIUS_DECIMALS);
        if (IsNone(mark)) {
            m_pMeasured->SetEmpty();
        } else {
            // The mark counts from the edge, so adding the stored radius gives back the distance
            // from the centre: with 1.0675 stored and a point 1.07 away, 0.0025 + 1.0675 = 1.0700.
            // A point inside the circle has a negative mark, and the sum still holds.
            m_pMeasured->SetValue(std::abs(mark + m_model.GetRadius()));
        }
        StandardDialogC::RefreshControls();
    }

private:
    const ThrowModelC& m_model;  ///< held by the controller
    GUI::ComboLineCtrlC* m_pMeasured = nullptr;
};

}  // namespace

class ThrowCentreControllerC::ThrowCentreDialogC : public GUI::TabbedDialogC {
public:
    explicit ThrowCentreDialogC(ThrowCentreControllerC& controller) : m_controller(controller)
    {
        SetTitle(Text(T_ATH_THR_MEASURE_CENTRE_POINT));
        auto* measure = new MeasurePointsDialogC(*controller.GetSurveyModel());
        measure->SetInfoText(Text(L_ATH_THR_AIN_CENTRE));
        // The order of the two AddPage calls has to match PageT: measuring is 0, the check is 1.
        VERIFY(AddPage(measure, Text(TT_ATH_THR_CENTRE_MEAS)));
        VERIFY(AddPage(new ThrowCentreCheckPageC(controller.GetThrowModel()), Text(TT_ATH_THR_CENTRE_CHECK)));
    }

    bool CanChangeTab(int entered, int left) override
    {
        constexpr unsigned noCentre = 8604;
        // Tested first, so that nobody has to decide about an unsaved centre for a page that stays
        // shut anyway.
        if (entered == PG_Check && !m_controller.GetThrowModel().IsFoulMeasured()) {
            GUI::Tell(noCentre, Text(M_ATH_CHECK_ERR), GUI::MessageDialogC::MT_Error);
            return false;
        }
        return m_controller.MayDropCentre() && TabbedDialogC::CanChangeTab(entered, left);
    }

    void OnTabChange(int entered, int left) override
    {
        m_controller.FinishMeasurement();  // what was measured for one page says nothing on the other
        // m_edge outlives the change of page, so the radius can be worked out again when the check
        // comes back to the front.
        m_controller.ShowCheck();
        TabbedDialogC::OnTabChange(entered, left);
    }

private:
    ThrowCentreControllerC& m_controller;  ///< holds the dialog
};

ThrowCentreControllerC::ThrowCentreControllerC(ThrowModelC* model) : MeasuringControllerC(model)
{
    GetSurveyModel()->SetPointId(Text(L_ATH_PID_CENTRE));
}

ThrowModelC& ThrowCentreControllerC::GetThrowModel() const
{
    return static_cast<ThrowModelC&>(GetAppModel());
}

void ThrowCentreControllerC::OnInitController()
{
    m_pDialog = new ThrowCentreDialogC(*this);
    VERIFY(AddDialog(1, m_pDialog, true));
    // F4 gets no label yet: OnF3Pressed gives it one when a centre has been stored.
    SetKey(F2, Text(K_ATH_DIST));
    SetKey(F3, Text(K_ATH_STORE));
    SetConfigKey();
    MeasuringControllerC::OnInitController();
}

void ThrowCentreControllerC::OnControllerActivated()
{
    MeasuringControllerC::OnControllerActivated();
    // A first entry starts without a former measurement. On return, from the settings for example,
    // the model is kept, and a check is worked out again with the radius as it is now.
    if (!IsReturning()) {
        GetAppModel().Reset();
    } else if (IsCheck()) {
        ShowCheck();
    }
}

bool ThrowCentreControllerC::IsCheck() const
{
    return m_pDialog->GetActivePage() == PG_Check;
}

void ThrowCentreControllerC::OnF2Pressed()
{
    Measure();
}

void ThrowCentreControllerC::OnMeasurementEvent(int event, int state)
{
    MeasuringControllerC::OnMeasurementEvent(event, state);
    const bool isCompleted = event == TBL::ME_Completed;
    if (IsCheck() && (isCompleted || event == TBL::ME_Started)) {
        m_edge = isCompleted ? GetMeasuredPoint() : GMP::Point3DC();  // should it fail, the one before is not stored
        ShowCheck();
    } else if (isCompleted) {
        GetAppModel().SetCurrentPosition(GetMeasuredPoint());
        // Raised here for a centre but not for a check, which may be left without a question.
        m_bUnsaved = !GetAppModel().GetCurrentPosition().IsEmpty();
    }
}

void ThrowCentreControllerC::ShowCheck()
{
    // Emptied before m_edge is tested, so that no mark of an earlier point stays when there is
    // none. If the radius is changed from 1.0675 to 1.2, a point 1.07 away gets the mark -0.13,
    // and the page still shows 1.07.
    GetAppModel().ClearEvent();
    if (IsCheck() && !m_edge.IsEmpty()) {
        GetThrowModel().ComputeMark(m_edge);  // anew: the radius in the settings may have been put right
    }
    m_pDialog->GetPage(PG_Check)->RefreshControls();
}

void ThrowCentreControllerC::OnF3Pressed()
{
    const bool isCheck = IsCheck();
    // HasMeasurement isn't asked for a check: m_edge may come from before a change of page, which
    // finishes the measurement. The test of the position below still applies to both pages.
    if (IsTooEarly() || (!isCheck && !HasMeasurement())) {
        return;
    }
    if (GetAppModel().GetCurrentPosition().IsEmpty()) {
        GUI::ShowHostMessage(HT_NoMeasurement);
        return;
    }
    if (!isCheck) {
        AppConfigModelC& config = AppModelC::GetConfigModel();
        AppModelC::GetSetups().m_throws.SetCentre(GetAppModel().GetEventNumber(), GetAppModel().GetCurrentPosition());
        config.Save();
        GetThrowModel().SetFoulMeasured();
        SetKey(F4, Text(K_ATH_DONE));
        RefreshKeys();
    }
    // Has to come before ShowCheck, which clears the model's event data that the log entry is made
    // from.
    const bool isLogged = GetAppModel().WriteSetupToLog(isCheck ? AppModelC::SK_CentreCheck : AppModelC::SK_Centre);
    FinishMeasurement();
    // Without m_edge ShowCheck leaves the measured radius empty, so a second F3 doesn't log the
    // same check again.
    m_edge.Clear();
    ShowCheck();
    if (isCheck) {
        TellLogged(isLogged);
    } else {
        GUI::ShowInfoText(Text(I_ATH_CENTRE_TAKEN));
        TellUnlessLogged(isLogged);
    }
}

/// One that was measured again and not stored.
bool ThrowCentreControllerC::MayDropCentre()
{
    // Named with its class, so that an override further down isn't run instead.
    return BaseCONFControllerC::ConfirmClose(true);
}

void ThrowCentreControllerC::OnF4Pressed()
{
    if (MayDropCentre()) {
        Close(EC_KEY_CONT);
    }
}

void ThrowCircleResultDialogC::OnInitDialog()
{
    SetTitle(Text(GetEventInfo(m_model.GetEventNumber()).m_eTitle));
    auto* point = new GUI::ComboLineCtrlC(LN_Point, StringC(0, HT_Point), GUI::IC_String);
    point->SetText(Text(L_ATH_PID_CENTRE));
    point->SetCtrlState(GUI::CS_ReadOnly);
    AddCtrl(point);
    AddCtrl(MakeRadiusLine(LN_StoredRadius, P_ATH_THR_R_STORED));
    if (m_model.GetEventNumber() == AE_Javelin) {  // two ends agree with any radius
        AddCtrl(new GUI::TextCtrlC(Text(L_ATH_THR_STORE_ARC)));
    } else {
        auto* measured = MakeRadiusLine(LN_MeasuredRadius, P_ATH_THR_R_MEAS);
        // No radius is added as on the check page: here the size of the mark is itself the radius
        // found from the edge, and its sign is dropped.
        measured->SetValue(std::abs(m_model.GetMarkTruncated(RADIUS_DECIMALS)));
        measured->SetAnswer();
        AddCtrl(measured);
        AddCtrl(new GUI::TextCtrlC(Text(L_ATH_THR_STORE_INFO)));
    }
    SetKey(SHIFT_F5, Text(K_ATH_STAKE));
    SetupResultDialogC::OnInitDialog();
}

void ThrowCircleResultDialogC::RefreshControls()
{
    // Read anew because the radius can be changed in the settings while this result is open. The
    // measured radius is set once in OnInitDialog, as it doesn't depend on them.
    static_cast<GUI::ComboLineCtrlC*>(GetCtrl(LN_StoredRadius))->SetValue(m_model.GetRadius());
    StandardDialogC::RefreshControls();
}

}  // namespace ATH
