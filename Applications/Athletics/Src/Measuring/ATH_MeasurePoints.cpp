/*
 * Leads the surveyor through a fixed number of points, one distance each, and leaves them in the
 * model's m_points for the controller that opened this one. F2 measures, F3 stores and moves on,
 * and F6 goes back one point, where storing again replaces the old value. The number moves forward
 * only after Store() has succeeded, so no point is skipped.
 */
#include "ATH_MeasurePoints.h"

#include "ABL_CreateCtrl.h"
#include "API_Assert.h"
#include "GUI_TextCtrl.h"

namespace ATH {

void MeasurePointsDialogC::OnInitDialog()
{
    const auto add = [this](int kind) { VERIFY(AddCtrl(ABL::CreateCtrl(kind, &m_surveyModel))); };
    AddCtrl(new GUI::TextCtrlC(m_strInfo));
    add(ABL::SMC_TYP_PointId);
    add(ABL::SMC_TYP_HzAngle);
    add(ABL::SMC_TYP_ZenithAngle);
    add(ABL::SMC_TYP_SlopeDistance);
    add(ABL::SMC_TYP_ReflectorHeight);
    StandardDialogC::OnInitDialog();
}

MeasurePointsControllerC::MeasurePointsControllerC(AppModelC* model, std::size_t points, int titleToken, int infoToken)
    : MeasuringControllerC(model), m_uPoints(points), m_iTitle(titleToken), m_iInfo(infoToken)
{
    if (model->GetEventNumber() == AE_PoleVault) {
        // Replaces the prism target that the base constructor has just set.
        GetSurveyModel()->SetTarget(TBL::SurveyModelC::TG_Rod);  // the ground counts, not the prism above it
    }
}

void MeasurePointsControllerC::OnInitController()
{
    auto* const dialog = new MeasurePointsDialogC(*GetSurveyModel());
    // The text has to be there before OnInitDialog() runs, which copies it into a control once.
    dialog->SetInfoText(Text(m_iInfo));
    VERIFY(AddDialog(1, dialog, true));
    SetKey(F2, Text(K_ATH_DIST));
    SetKey(F3, Text(K_ATH_STORE));
    SetKey(F6, Text(K_ATH_BACK));
    SetConfigKey();
    MeasuringControllerC::OnInitController();
}

void MeasurePointsControllerC::OnControllerActivated()
{
    MeasuringControllerC::OnControllerActivated();
    // On a return the number and the points stored so far stay as they are; otherwise the round
    // starts at point 1.
    if (!IsReturning()) {
        GetAppModel().Reset();
        GoTo(1);
    }
}

void MeasurePointsControllerC::GoTo(std::size_t point)
{
    const StringC number = std::to_string(point).c_str();
    m_uPoint = point;
    GetDialog(1)->SetTitle(Text(m_iTitle) + " " + Text(O_ATH_POINT) + " " + number);
    GetSurveyModel()->SetPointId(number);
}

void MeasurePointsControllerC::OnF2Pressed()
{
    Measure();
}

bool MeasurePointsControllerC::Store()
{
    if (IsTooEarly() || !HasMeasurement()) {
        return false;
    }
    const GMP::Point3DC point = GetMeasuredPoint();
    if (point.IsEmpty()) {
        return false;
    }
    PointsT& points = GetAppModel().m_points;
    // Numbers count from 1: with two points stored, storing as point 2 replaces points[1], and
    // storing as point 3 appends.
    if (m_uPoint <= points.size()) {
        points[m_uPoint - 1] = point;
    } else {
        points.push_back(point);
    }
    FinishMeasurement();  // the next point needs a distance of its own
    // Set after FinishMeasurement(), which clears the flag.
    m_bUnsaved = true;
    return true;
}

void MeasurePointsControllerC::OnF3Pressed()
{
    if (!Store()) {
        return;
    }
    if (m_uPoint < m_uPoints) {
        GoTo(m_uPoint + 1);
    } else {
        Close(EC_KEY_CONT);
    }
}

void MeasurePointsControllerC::OnF6Pressed()
{
    if (m_uPoint == 1) {
        Close(EC_KEY_ESC);
    } else {
        GoTo(m_uPoint - 1);
    }
}

}  // namespace ATH
