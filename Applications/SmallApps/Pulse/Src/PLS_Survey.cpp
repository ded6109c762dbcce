/*
 * Stores points on receiver events and on measurements made by hand, and opens a screen for each
 * so that it can get a code. An event writes its count and time into the model's annotations and
 * then takes the same way through Store and StorePoint as a manual point. StorePoint appends the
 * stored point to m_eventPoints, and ShowEvent takes points from the front, one screen at a time.
 * Closing a screen leads back to ShowEvent, which keeps the queue moving. The type name of the
 * model's result tells events from surveyed points, and Store sets it back after each attempt.
 */
#include "PLS_Survey.h"
#include "ODM_DbApplication.h"
#include "PLS_Texts.h"

#include "ABL_AppConfigModel.h"
#include "ABL_AppSystemInfo.h"
#include "ABL_CreateCtrl.h"
#include "ABL_DMPointEditController.h"
#include "ABL_DataManagementController.h"
#include "ABL_IdGenerator.h"
#include "ABL_JobHelperRef.h"
#include "ABL_PointCodeController.h"
#include "ABL_Version.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GMAT_DateTime.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_GeospatialViewDialog.h"
#include "GUI_BaseCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "ODM_DbDatabase.h"
#include "PLS_Event.h"
#include "PLS_EventTime.h"
#include "PLS_Model.h"
#include "SDI_Position.h"
#include "TBL_MeasResults.h"

namespace PLS {
namespace {

constexpr const char* SURVEY = "Survey";
constexpr const char* EVENT = "Event";

}  // namespace

// The model must not be null, as the initializer list dereferences it. It is held by reference and
// has to outlive the controller.
SurveyControllerC::SurveyControllerC(PulseModelC* model) : m_model(*model)
{
    VERIFY(SetModel(model));
    SetSurveyModel(model);
    VERIFY(AddGuardController(CTL_MeasStart, CreateMeasStartController(GBL::MSF_Null)));
    GetOption()->Reset();
    GetOption()->SetOn(true);
}

void SurveyControllerC::OnInitController()
{
    using enum ABL::SurveyMaskCtrlT;
    SetTitle(StringC(APP_ID, T_PLS_EVENTS));
    auto* survey = new GUI::StandardDialogC;
    survey->SetId(1);
    // The SMC value serves both as the kind of control to create and as its id in the dialog, so
    // GetCtrl and Group below can find the fields by it.
    for (const int line : {SMC_TYP_PointId, SMC_TYP_AntennaHeight, SMC_TYP_Position, SMC_TYP_Quality3D}) {
        VERIFY(survey->AddCtrl(ABL::CreateCtrl(line, &m_model), line));
    }
    survey->GetCtrl(SMC_TYP_Position)->SetLabel(StringC(APP_ID, P_PLS_POSITION));
    survey->GetCtrl(SMC_TYP_Quality3D)->SetAnswer();
    VERIFY(survey->Group(SMC_TYP_PointId, SMC_TYP_AntennaHeight));
    VERIFY(survey->Group(SMC_TYP_Position, SMC_TYP_Quality3D));
    VERIFY(AddPage(survey, StringC(APP_ID, TT_PLS_SURVEY)));

    auto* mapPage = new GSV::GeospatialViewDialogC;
    mapPage->SetId(2);
    // OnSHF2Pressed relies on this pointer, so the map page has to be made before a key can
    // arrive.
    m_pMap = mapPage->GetGsvCtrl();
    m_pMap->SetJob(ABL::JobHelperRefC());
    VERIFY(AddPage(mapPage, StringC(0, HT_MapPage)));

    ABL::VersionC version;
    ABL::AppConfigModelC::ReadAppVersion(APP_ID, version);
    GetMeasResults()->SetSource(SDI::PositionC::CSRC_Application);
    GetMeasResults()->SetApplication(
        GetApplicationRecord("Pulse", ODM::DbApplicationC::RK_Gnss, APP_ID, version.GetNumber()));
    // A result that the model already has is kept.
    if (m_model.GetResult() == nullptr) {
        m_model.SetResult(SURVEY, 2, 0);
    }
    TabbedControllerC::OnInitController();
}

void SurveyControllerC::OnControllerActivated()
{
    MeasurementC::Activate();
    UpdateDisplay(GetMeasState());
    TabbedControllerC::OnControllerActivated();
}

void SurveyControllerC::OnControllerClosed(int exitCode)
{
    MeasurementC::OnControllerClosed(exitCode);
    TabbedControllerC::OnControllerClosed(exitCode);
}

bool SurveyControllerC::ConfirmClose(bool leaving)
{
    // Leaving during a measurement ends the measurement and keeps the controller open by returning
    // false. The base class decides once the state is MS_Ready.
    if (leaving && GetMeasState() != MS_Ready) {
        AbortOccupation();
        Reset();
        return false;
    }
    return TabbedControllerC::ConfirmClose(leaving);
}

void SurveyControllerC::UpdateDisplay(int)
{
    SetKey(F1, GetGoOnText());
    SetKey(SHIFT_F2, StringC(0, HT_View));
    // The label follows the id mode, which is why OnSHF5Pressed calls this method again after a
    // successful toggle.
    SetKey(SHIFT_F5, StringC(0, m_model.GetPointIdMode() == 1 ? HT_RunningId : HT_SingleId));
    RefreshKeys();
}

void SurveyControllerC::OnF1Pressed()
{
    GoOn();
}

void SurveyControllerC::OnSHF2Pressed()
{
    m_pMap->ZoomAll();
}

void SurveyControllerC::OnSHF3Pressed()
{
    GetOption()->SetOn(!GetOption()->IsOn());
}

void SurveyControllerC::OnSHF5Pressed()
{
    if (GetIdGenerator()->ToggleIndividual()) {
        UpdateDisplay(GetMeasState());
    }
}

void SurveyControllerC::OnF3Pressed()
{
    // The post-increment leaves m_iTestEvents one higher than this value. Starting from 0, the
    // first event has count 1 and 389122845 ms, the second count 2 and 389123045 ms. Both take the
    // path of a real event through input 1.
    const auto earlier = static_cast<unsigned>(m_iTestEvents++);
    m_model.GetEventInput(1) = {static_cast<std::uint16_t>(m_iTestEvents), 2011, 389122845 + 200 * earlier,
                                123270 + 1000 * earlier};
    OnReceiverEvent(1, 1);
}

void SurveyControllerC::OnReceiverEvent(int code, int input)
{
    MeasurementC::OnReceiverEvent(code, input);
    constexpr unsigned written = 9;
    const auto annotate = [this](int index, const StringC& text) {
        // Or-ing keeps the status bits that were set before.
        m_model.SetAnnotationStatus(index, m_model.GetAnnotationStatus(index) | written);
        m_model.SetAnnotation(index, text);
    };
    // The event comes once, while the surveyor drives, or is typing an id: it gets one that nobody has to be asked
    // about.
    GetIdGenerator()->AdvanceToFreeId();
    const GBL::EventInputT& event = m_model.GetEventInput(input);
    StringC count;
    count.Format(L"%u", static_cast<unsigned>(event.count));
    annotate(PulseModelC::AN_EventCount, count);
    // A count of 0 is still written as text, but such an event gets no time.
    if (event.count != 0) {
        ODM::DbDatabaseC* job = ABL::GetMeasurementJob();
        // Without a measurement job nothing is taken off, and the text shows GPS time instead of
        // UTC.
        const int leapSeconds = job != nullptr ? job->GetJob()->GetLeapSeconds() : 0;
        annotate(PulseModelC::AN_EventTime, FormatEventTime(event.week, event.ms, event.ns, leapSeconds));
    }
    if (ODM::DbGenericResultC* result = m_model.GetResult()) {
        // Holds for this one attempt: Store puts SURVEY back whether or not the point was stored.
        result->SetTypeName(EVENT);
    }
    // Asked before Store runs, so that the message below goes by the state in which the event
    // arrived.
    const bool hasPosition = !IsOnHold();
    // An event stands for one moment and must not be merged with other measurements of the same
    // point. Averaging is turned on again whatever Store returns.
    GetMeasResults()->SetAveraging(false);
    const bool isStored = Store();
    GetMeasResults()->SetAveraging(true);
    if (!isStored) {
        // Or the next point that is measured by hand would be taken for this event.
        m_model.SetAnnotation(PulseModelC::AN_EventCount, StringC());
        m_model.SetAnnotation(PulseModelC::AN_EventTime, StringC());
        // A failure for another reason clears the annotations too, but shows no text here.
        if (!hasPosition) {
            GUI::ShowInfoText(GUI::FormatText(APP_ID, I_PLS_EVENT_NOT_STORED, count));
        }
    }
}

bool SurveyControllerC::Store()
{
    // When PrepareStore fails, StorePoint is not called. When StorePoint succeeds it has appended
    // the new point, which is the one that back() names below.
    const bool isStored = PrepareStore() && StorePoint();
    if (ODM::DbGenericResultC* result = m_model.GetResult()) {
        result->SetTypeName(SURVEY);
    }
    // With an event screen open, the new point is just announced and waits in the queue. With the
    // point editor open it waits silently until OnActiveControllerClosed calls ShowEvent.
    // Otherwise its screen can open at once.
    if (isStored && GetController(CTL_Event) != nullptr) {
        GUI::ShowInfoText(GUI::FormatText(APP_ID, I_PLS_NEXT_SCREEN, m_eventPoints.back()->GetName()));
    } else if (isStored && GetActiveControllerID() != CTL_PointEdit) {
        ShowEvent();
    }
    return isStored;
}

bool SurveyControllerC::StorePoint()
{
    TBL::MeasResultsC& results = *GetMeasResults();
    results.SetTime(GMAT::Now());
    const bool isStored = results.StoreWith([&results](const ODM::DbTechnicalPointRefC&) {
        const auto pointResult = results.GetPointResultRef();
        DbPointResultAccessorC accessor;
        accessor.Attach(*pointResult);
        // The generic result takes the accessor's type name, while the role is read from the point
        // result and written to a field of its own.
        pointResult->GetGenericResult()->SetTypeName(accessor.GetAccessorName());
        accessor.SetValue("#ptResultRole", pointResult->GetRoleName());
        accessor.SetValue("#ptResultTP", pointResult->GetTechnicalPoint());
        return true;
    });
    if (isStored) {
        // Added at the back and taken from the front, so the screens come in the order of storing.
        m_eventPoints.push_back(results.GetStoredPoint());
        AfterStore();
    }
    return isStored;
}

/// A new screen for each point. It waits for the one before: something may be typed there.
void SurveyControllerC::ShowEvent()
{
    // The point of an open screen has already left the queue, so that screen is brought forward
    // and nothing is taken out.
    if (GetController(CTL_Event) != nullptr) {
        SetActiveController(CTL_Event, true);
    } else if (!m_eventPoints.empty()) {
        // One bit for each annotation index. With the count at 1 and the time at 2, as the tests
        // read them, the mask is 2 | 4 = 6.
        constexpr unsigned receivers = 1U << PulseModelC::AN_EventCount | 1U << PulseModelC::AN_EventTime;
        auto* dialog = new EventDialogC(m_eventPoints.front(), m_model.GetLastUsedPointCode());
        // Must follow the construction of the dialog, since front() refers to the element that
        // this destroys.
        m_eventPoints.pop_front();
        Open(CTL_Event, std::make_unique<ABL::PointCodeControllerC>(dialog, receivers));
    }
}

void SurveyControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    // The base class goes first, because ShowEvent opens a new screen only when no CTL_Event
    // controller is left.
    TabbedControllerC::OnActiveControllerClosed(id, exitCode);
    if (id == CTL_Event) {
        if (exitCode != EC_KEY_CONT && !m_eventPoints.empty()) {
            // Who leaves has had enough, maybe of hundreds of pictures.
            GUI::ShowInfoText(GUI::FormatText(APP_ID, I_PLS_WITHOUT_CODE, static_cast<int>(m_eventPoints.size())));
            // Empties just the list of waiting screens. The points were stored earlier and stay in
            // the job.
            m_eventPoints.clear();
        }
        ShowEvent();
    } else if (id == CTL_PointEdit) {
        ShowEvent();
    }
}

void SurveyControllerC::ReportAveraging()
{
    const TBL::MeasResultsC& results = *GetMeasResults();
    const int measured = results.GetAveragingCount(0);
    if (results.IsAveragingWanted()) {  // a mean takes what is far off with the rest
        GUI::ShowInfoText(StringC(0, measured == 2 ? HT_TwoDiffer : HT_ManyDiffer));
        const auto mean = results.GetAveragedPoint();
        // An editor that is already open is left alone, and the mean is then not checked either.
        if (GetController(CTL_PointEdit) == nullptr && VERIFY(!mean.IsNull())) {
            Open(CTL_PointEdit,
                 std::make_unique<ABL::DMPointEditControllerC>(new ABL::DMPointEditModelC(mean.GetDatabase(), mean)));
        }
    } else if (results.GetAveragingCount(1) > 1) {
        GUI::ShowInfoText(GUI::FormatText(0, measured == 2 ? HT_MeanOfTwo : HT_MeanOfMany, measured));
    }
}

}  // namespace PLS
