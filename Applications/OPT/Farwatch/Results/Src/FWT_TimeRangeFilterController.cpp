/*
 * Lets the user pick a time range and writes it into the date and time items of a ResultsModel.
 * Choosing a span or pressing F1 leads to ApplyChoice, which computes the range from the code with
 * GetStart or puts back the range the user typed. That typed range lives in m_userStart and
 * m_userEnd, so it outlasts a change to a span and back. Only the code is stored for the next
 * time, and only after Validate has accepted the range.
 */
#include "FWT_TimeRangeFilterController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "FWT_ResultsModel.h"
#include "FWT_ShowMessage.h"
#include "FWT_Texts.h"
#include "GMAT_DateTime.h"
#include "GUIEx_GModelPersistence.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_MessageDialog.h"
#include "GUI_StandardDialog.h"

#include <cmath>

namespace FWT {
namespace {

constexpr int USER_RANGE = 0;
constexpr int DLG_Main = 1;

// Codes of one unit; the next ones are two, three and so on.
constexpr unsigned MINUTE = 1;
// The bases leave room for 59 minutes, 23 hours, 30 days and 11 months. Changing one would give
// choices that are already stored another meaning.
constexpr unsigned HOUR = 61;
constexpr unsigned DAY = 85;
constexpr unsigned MONTH = 116;
constexpr unsigned YEAR = 128;

GUIEx::GModelPersistence MakePersistence()
{
    constexpr int archive = 54;
    GUIEx::GModelPersistence persistence(AT_AppId, archive, GUIEx::GModelPersistence::AK_ConfigSet);
    persistence.AddItems({ResultsModel::MI_TimeRange});
    return persistence;
}
constexpr int STORED_VERSION = 1;

void AddSpans(GUI::ComboBoxCtrlC& list)
{
    struct SpansT {
        int m_iOneText;
        int m_iManyText;
        unsigned m_uBase;
        unsigned m_uUnits;  ///< of the base in one that is shown
        std::vector<unsigned> m_counts;
    };
    // Weeks have no codes of their own: 3 weeks become 85 + 3 * 7 = 106, which GetStart reads as
    // 21 days.
    const SpansT spans[] = {
        {V_FWT_ONE_MINUTE, V_FWT_X_MINUTES, MINUTE, 1, {1, 5, 10, 20, 30}},
        {V_FWT_ONE_HOUR, V_FWT_X_HOURS, HOUR, 1, {1, 2, 3, 4, 5, 6, 12}},
        {V_FWT_ONE_DAY, V_FWT_X_DAYS, DAY, 1, {1, 2, 3, 4, 5, 6}},
        {V_FWT_ONE_WEEK, V_FWT_X_WEEKS, DAY, 7, {1, 2, 3}},
        {V_FWT_ONE_MONTH, V_FWT_X_MONTHS, MONTH, 1, {1, 2, 3, 4, 5, 6}},
        {V_FWT_ONE_YEAR, V_FWT_ONE_YEAR, YEAR, 1, {1}},
    };
    list.AddItem(StringC(AT_AppId, V_FWT_TR_START_END), USER_RANGE);
    for (const SpansT& span : spans) {
        for (const unsigned count : span.m_counts) {
            // The one minute has always had the code of the base itself.
            const unsigned code = span.m_uBase == MINUTE && count == 1 ? MINUTE : span.m_uBase + count * span.m_uUnits;
            list.AddItem(
                count == 1 ? StringC(AT_AppId, span.m_iOneText) : GUI::FormatText(AT_AppId, span.m_iManyText, count),
                static_cast<int>(code));
        }
    }
}

}  // namespace

double TimeRangeFilterController::GetStart(double end, unsigned code)
{
    constexpr double minutesADay = 1440.0;
    constexpr double hoursADay = 24.0;
    // The limit of 1 makes the code of a base mean one unit: 1 is one minute, 6 is five, 62 is one
    // hour. The comparisons below run upwards, so code is never below the base it is used with and
    // the difference can't wrap.
    const auto count = [code](unsigned base) { return std::max(code - base, 1U); };
    if (code == USER_RANGE) {
        return end;
    }
    if (code < HOUR) {
        return end - count(MINUTE) / minutesADay;
    }
    if (code < DAY) {
        return end - count(HOUR) / hoursADay;
    }
    if (code < MONTH) {
        return end - count(DAY);
    }
    constexpr long monthsAYear = 12;
    long year = 0, month = 0, day = 0, hour = 0, minute = 0;
    double second = 0.0;
    GMAT::SplitDateTime(end, year, month, day, hour, minute, second);
    const long back = code < YEAR ? count(MONTH) : monthsAYear * count(YEAR);
    // Months are counted from 0 across the years, so borrowing from the year comes by itself.
    // March less 6 months is 12 * year + 2 - 6, which is month index 8 of the year before, and + 1
    // makes it September.
    const long months = monthsAYear * year + month - 1 - back;
    return GMAT::ComposeDateTime(months / monthsAYear, months % monthsAYear + 1, day, hour, minute, second);
}

bool TimeRangeFilterController::SetModel(GUI::ModelC* model)
{
    // GetResultsModel casts without a check, which holds only because other models are refused
    // here.
    return VERIFY(dynamic_cast<ResultsModel*>(model) != nullptr) && GControllerC::SetModel(model);
}

ResultsModel& TimeRangeFilterController::GetResultsModel() const
{
    return static_cast<ResultsModel&>(*GetModel());
}

void TimeRangeFilterController::OnInitController()
{
    SetTitle(StringC(AT_AppId, T_FWT_SELECT_TIME_RANGE));
    SetUserEventHandler(new GUI::UserEventHandlerC);
    MakePersistence().Load(&GetResultsModel(), STORED_VERSION);
    BuildDialog();
    SetKey(F1, StringC(0, HT_Continue));
    GControllerC::OnInitController();
    // Read before ApplyChoice, because a stored span overwrites these items. ApplyChoice in turn
    // needs the controls that BuildDialog made.
    const TimeRange range = GetResultsModel().GetDateTimeRange();
    m_userStart = range.m_dStart;
    m_userEnd = range.m_dEnd;
    ApplyChoice();
}

void TimeRangeFilterController::BuildDialog()
{
    auto* const dialog = new GUI::StandardDialogC;
    dialog->SetText(StringC(AT_AppId, L_FWT_SELECT_TIMERANGE_HELP));
    // The ids of the controls are those of the model items, so OnUserEvent and ApplyChoice can use
    // one for the other.
    auto* const spans =
        new GUI::ComboLineCtrlC(ResultsModel::MI_TimeRange, StringC(AT_AppId, P_FWT_TIMERANGE), GUI::IC_ComboBox);
    AddSpans(*spans->GetComboBoxInputCtrl());
    dialog->AddCtrl(spans);
    dialog->AddCtrl(new GUI::ComboLineCtrlC(ResultsModel::MI_StartDate, StringC(0, HT_StartDate), GUI::IC_Date));
    dialog->AddCtrl(new GUI::ComboLineCtrlC(ResultsModel::MI_StartTime, StringC(0, HT_StartTime), GUI::IC_Time));
    dialog->AddCtrl(new GUI::ComboLineCtrlC(ResultsModel::MI_EndDate, StringC(0, HT_EndDate), GUI::IC_Date));
    dialog->AddCtrl(new GUI::ComboLineCtrlC(ResultsModel::MI_EndTime, StringC(0, HT_EndTime), GUI::IC_Time));
    VERIFY(dialog->Group(ResultsModel::MI_StartDate, ResultsModel::MI_StartTime));
    VERIFY(dialog->Group(ResultsModel::MI_EndDate, ResultsModel::MI_EndTime));
    VERIFY(AddDialog(DLG_Main, dialog, true));
}

void TimeRangeFilterController::OnUserEvent(int event, int ctrlId)
{
    GControllerC::OnUserEvent(event, ctrlId);
    if (ctrlId == ResultsModel::MI_TimeRange && event == EV_Chosen) {
        ApplyChoice();
    } else if (ctrlId >= ResultsModel::MI_StartDate && ctrlId <= ResultsModel::MI_EndTime && event == EV_Entered) {
        // Both ends are read again whichever item was entered, so the remembered range matches the
        // model.
        const TimeRange range = GetResultsModel().GetDateTimeRange();
        m_userStart = range.m_dStart;
        m_userEnd = range.m_dEnd;
    }
}

void TimeRangeFilterController::ApplyChoice()
{
    int code = USER_RANGE;
    GetResultsModel().GetItemVal(ResultsModel::MI_TimeRange, code);
    for (int id = ResultsModel::MI_StartDate; id <= ResultsModel::MI_EndTime; ++id) {
        // The dates of a span are computed, so they can be entered only with the free choice.
        GetComboLine(id)->SetCtrlState(code == USER_RANGE ? GUI::CS_ReadWrite : GUI::CS_FocusUnable);
    }
    if (code == USER_RANGE) {
        SetRange(m_userStart, m_userEnd);
    } else {
        // Taken once, so that start and end come from the same moment.
        const double now = GMAT::Now();
        SetRange(GetStart(now, static_cast<unsigned>(code)), now);
    }
}

void TimeRangeFilterController::SetRange(double start, double end)
{
    ResultsModel& model = GetResultsModel();
    model.SetItemVal(ResultsModel::MI_StartDate, start);
    model.SetItemVal(ResultsModel::MI_StartTime, start);
    model.SetItemVal(ResultsModel::MI_EndDate, end);
    model.SetItemVal(ResultsModel::MI_EndTime, end);
}

bool TimeRangeFilterController::Validate() const
{
    constexpr double oneSecond = 1.0 / 86400.0;
    // About 0.09 milliseconds in days; it keeps a range of exactly one second from failing through
    // the inexact difference of two large numbers.
    constexpr double rounding = 1e-9;
    const TimeRange range = GetResultsModel().GetDateTimeRange();
    // Whole parts are days, so dates are compared first and the message can tell a wrong date from
    // a wrong time. From 5.9 to 6.1 is 1 day and passes; from 5.9 to 5.1 is 0 days with a negative
    // length, so the times are wrong.
    const double days = std::floor(range.m_dEnd) - std::floor(range.m_dStart);
    const double length = range.m_dEnd - range.m_dStart;
    int text = 0;
    if (days < 0.0) {
        text = M_FWT_DATES_WRONG;
    } else if (length < 0.0) {
        text = M_FWT_TIMES_WRONG;
    } else if (days == 0.0 && length < oneSecond - rounding) {
        text = M_FWT_TIME_INVALID;
    } else {
        return true;
    }
    constexpr unsigned number = 999;
    ShowMessage(GUI::MessageDialogC::MT_Error, number, StringC(AT_AppId, text));
    return false;
}

void TimeRangeFilterController::OnF1Pressed()
{
    ApplyChoice();  // a span ends now, not when it was chosen
    // If the range is refused, the dialog stays open and nothing is stored.
    if (Validate()) {
        VERIFY(MakePersistence().Save(&GetResultsModel(), STORED_VERSION));
        Close(EC_KEY_CONT);
    }
}

}  // namespace FWT
