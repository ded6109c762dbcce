/*
 * Frames the stake pages and sends each key either to the quick codes or to the usual dialog
 * handling. Activating the dialog or changing the tab also decides whether the auto survey page
 * counts as active. F6 and F5 step forward and back through the visible pages. F5 may first run a
 * timing test, which feeds made-up positions to the setout method, shows the rate and puts the
 * measured values back.
 */
#include "WP_RoadTabbedDialog.h"

#include "ABL_SystemState.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_Message.h"
#include "GUI_Resource.h"
#include "ODM_DbApplication.h"
#include "WP_ConfigContainer.h"
#include "WP_ModelManager.h"
#include "WP_RoadConfigModel.h"
#include "WP_RoadModel.h"
#include "WP_SetoutMethod.h"
#include "WP_SetoutModel.h"
#include "WP_TimeOfDay.h"

#include <chrono>
#include <cmath>
#include <numbers>

namespace WP {

namespace {

constexpr int TITLE_Stake = 10;

/// Gives the seconds that one position takes.
double MeasureComputation(SetoutMethodI& method, SetoutModelC& model, const GMP::Point3DC& station)
{
    constexpr int count = 100;
    constexpr double distance = 10.0;

    // There are 101 rounds, but the clock starts with the second, so the time covers 100 and is
    // divided by 100.
    std::chrono::steady_clock::time_point start;
    for (int i = 0; i <= count; ++i) {
        if (i == 1) {
            start = std::chrono::steady_clock::now();  // the first one also reads what the others find
        }
        // The positions lie on a circle of radius 10 around the station, 3.6 degrees apart. Round
        // 25 has a bearing of 90 degrees: X grows by 10 and Y stays.
        const double bearing = 2.0 * std::numbers::pi * i / count;
        // The current point and time become the previous ones before they are overwritten, as with
        // real measurements in a row.
        model.SetPt3D(MVI_PrvPnt, model.GetPt3D(MVI_ActPnt));
        model.SetDouble(MVI_PrvPntTime, model.GetDouble(MVI_ActPntTime));
        model.SetPt3D(MVI_ActPnt, {station.GetX() + distance * std::sin(bearing),
                                   station.GetY() + distance * std::cos(bearing), station.GetZ()});
        model.SetDouble(MVI_ActPntTime, GetLocalTimeInSeconds());
        method.OnRoadModelChanged(SetoutMethodI::RM_Recalculate, 0);
    }
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count() / count;
}

/// Tells how many positions a second the instrument manages. The setout is as before afterwards.
void RunTimingTest()
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    SetoutMethodI* const method = configs.GetActiveSetoutMethod();
    SetoutModelC* const model = configs.GetActiveSetoutModel();
    const auto* const roadModel = dynamic_cast<const RoadModelC*>(ModelManagerC::Instance()->GetModel(MODEL_Road));
    GMP::Point3DC station;
    // Needs a setout and a station to put the circle around; without them it ends silently.
    if (method == nullptr || model == nullptr || roadModel == nullptr || !roadModel->GetStationPoint(station)) {
        return;
    }
    // These four values are overwritten by the test and have to be saved before it starts.
    const GMP::Point3DC point = model->GetPt3D(MVI_ActPnt);
    const GMP::Point3DC previous = model->GetPt3D(MVI_PrvPnt);
    const RCL::DoubleC time = model->GetDouble(MVI_ActPntTime);
    const RCL::DoubleC previousTime = model->GetDouble(MVI_PrvPntTime);
    const bool isIgnoring = method->IsIgnoreMessages();
    method->IgnoreMessages(true);
    const double seconds = MeasureComputation(*method, *model, station);
    // Goes back to the state found, not simply to false, since messages may have been ignored
    // before.
    method->IgnoreMessages(isIgnoring);
    model->SetPt3D(MVI_ActPnt, point);
    model->SetPt3D(MVI_PrvPnt, previous);
    model->SetDouble(MVI_ActPntTime, time);
    model->SetDouble(MVI_PrvPntTime, previousTime);
    // Results still stem from the last made-up position. They are computed again from the restored
    // point, or reset when nothing had been measured.
    method->OnRoadModelChanged(point.IsEmpty() ? SetoutMethodI::RM_ResetAll : SetoutMethodI::RM_Recalculate, 0);

    // Guards the division below. For 0.002 seconds the text gives 0.2 for 100 positions and 500
    // Hz.
    if (seconds > 0.0) {
        StringC text;
        text.Format("100 positions processed in\n %f[sec]\n\n=>1 position processed in\n %f[sec]\n\n=> %f[Hz]",
                    100.0 * seconds, seconds, 1.0 / seconds);
        GUI::Tell(0, text, GUI::MessageDialogC::MT_Information);
    }
}

}  // namespace

StringC GetRoadIcon(const char* name)
{
    return GUI::GetAppResourceUrl(ODM::DbApplicationC::AT_Wendpath, name);
}

RoadTabbedDialogC::RoadTabbedDialogC(ABL::SurveyModelC* surveyModel)
    : m_quickCodes(surveyModel, this),
      m_tilebay(surveyModel, this, TILEBAY_TAB, GetRoadIcon("TabIcons/AutoSurveyPausePage_$SCALEFACTOR$.png"),
                GetRoadIcon("TabIcons/AutoSurveyRunPage_$SCALEFACTOR$.png"))
{
    VERIFY(surveyModel != nullptr);
    SetId(TITLE_Stake);
    SetKey(F6, StringC(0, HT_Page));
}

void RoadTabbedDialogC::SetTilebayPageIcon(const StringC& icon)
{
    VERIFY(SetTabIcon(TILEBAY_TAB, icon));
}

void RoadTabbedDialogC::OnDialogActivated()
{
    TabbedDialogC::OnDialogActivated();
    m_quickCodes.Activate();
    UpdateAutoSurvey();
}

void RoadTabbedDialogC::OnTabChange(int entered, int left)
{
    TabbedDialogC::OnTabChange(entered, left);
    UpdateAutoSurvey();
}

void RoadTabbedDialogC::UpdateAutoSurvey()
{
    // Both must hold, so leaving the page ends its active state even while auto survey stays on.
    m_tilebay.SetTabActive(m_tilebay.IsAutoSurveyOn() && GetActivePage() == TILEBAY_TAB);
}

bool RoadTabbedDialogC::OnKeyDown(int code)
{
    // Without quick codes, or while key input is blocked, the key takes the normal way.
    if (!m_quickCodes.IsActive() || ABL_SystemState()->IsKeyInputBlocked()) {
        return TabbedDialogC::OnKeyDown(code);
    }
    bool passOn = true;
    // A completed code is announced to the observers and the key ends here. Otherwise passOn,
    // which HandleKey may set to false, tells whether the dialog sees the key too.
    if (m_quickCodes.HandleKey(code, passOn)) {
        m_quickCodeSubject.Notify(0, 0);
        return false;
    }
    return passOn && TabbedDialogC::OnKeyDown(code);
}

/// Over the ends, and over pages that are hidden now.
void RoadTabbedDialogC::StepPage(int step)
{
    const int count = GetPageCount();
    int page = GetActivePage();
    do {
        // Adding count keeps the remainder from going negative: from page 0 of 4 a step of -1
        // gives (0 - 1 + 4) % 4 = 3. Hidden pages are skipped, and coming round to the active page
        // ends the loop.
        page = (page + step + count) % count;
    } while (!IsTabVisible(page) && page != GetActivePage());
    SetActivePage(page);
}

void RoadTabbedDialogC::OnF6Pressed()
{
    StepPage(1);
}

void RoadTabbedDialogC::OnF5Pressed()
{
    // The test runs just without an active GPS sensor; the page steps back in either case.
    if (!IsGpsSensorActive()) {
        RunTimingTest();
    }
    StepPage(-1);
}

}  // namespace WP
