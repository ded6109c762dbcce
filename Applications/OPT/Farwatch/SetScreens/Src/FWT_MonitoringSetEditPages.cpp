/*
 * Fills three pages that edit one shared MonitoringSet: general settings, aiming and distance
 * measurement. Each page builds its controls in OnInitDialog, shows the set through ShowSet on its
 * first refresh, and writes its controls back in UpdateData. The pages affect each other through
 * the set: a mode written by the distance page can turn tracking on, and the other two then show
 * sleep and two faces as off at their next refresh. While that lasts they leave those two settings
 * of the set alone, so a return to another mode brings them back.
 */
#include "FWT_MonitoringSetEditPages.h"

#include "API_HostTexts.h"
#include "FWT_MeasErrorHandler.h"
#include "FWT_ReflectorLine.h"
#include "FWT_Texts.h"
#include "FWT_TimeSpanLine.h"
#include "GUIEx_CheckBoxContainerCtrl.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_EditValueCtrl.h"

#include <algorithm>
#include <cmath>

namespace FWT {
namespace {

// Also the least that ShowSet displays: a stored time of 0 appears as 10.
constexpr int SLEEP_MIN_SECONDS = 10;
constexpr int SLEEP_MAX_SECONDS = 356400;  // 99 hours

StringC Text(int token)
{
    return {AT_AppId, token};
}

/// One that a target followed without a pause leaves no room for. The set keeps its own until tracking is stored.
void ShowUnlessTracking(GUI::CheckBoxCtrlC& box, const MonitoringSet& set, bool value)
{
    const auto state = set.IsTracking() ? GUI::CS_Disabled : GUI::CS_ReadWrite;
    // Acts only when the state changes, so repeated refreshes keep a tick that was typed in the
    // meantime. With sleep on in the set, a switch to tracking disables the box and clears it; a
    // switch back enables it and shows the value of the set again.
    if (box.GetCtrlState() != state) {
        // The changes below are not the user's typing, so the changed mark is put back to what it
        // was before them.
        const bool isTyped = box.IsInputChanged();
        box.SetCtrlState(state);
        box.SetValue(!set.IsTracking() && value);
        box.SetInputChanged(isTyped);
    }
}

}  // namespace

// General.

void MonitoringSetEditGeneralDialog::OnInitDialog()
{
    enum IdT { Name = 1, ShowMeasErrors, MeasErrorTimeout, Sleep, SleepTime, UseAlgAz, AlgAz };
    constexpr int nameLength = 32;

    m_pclName = new GUI::ComboLineCtrlC(Name, Text(P_FWT_SET_ID), GUI::IC_String);
    m_pclName->GetStringInputCtrl()->SetCharsCountMax(nameLength);
    m_pclName->SetEmptyAllowed(true);  // storing objects
    m_pclMeasErrorTimeout = new GUI::ComboLineCtrlC(MeasErrorTimeout, Text(P_FWT_MEASERROR_TIMEOUT), GUI::IC_ComboBox);
    constexpr std::pair<int, int> timeOuts[] = {
        {V_FWT_TIMEOUT_NO, MeasErrorHandler::TO_NoTimeOut}, {V_FWT_TIMEOUT_1SEC, MeasErrorHandler::TO_1sec},
        {V_FWT_TIMEOUT_5SEC, MeasErrorHandler::TO_5sec},    {V_FWT_TIMEOUT_10SEC, MeasErrorHandler::TO_10sec},
        {V_FWT_TIMEOUT_60SEC, MeasErrorHandler::TO_60sec},
    };
    // The ids of the items are TimeOut values, while the set keeps seconds; ShowSet and UpdateData
    // convert between the two.
    for (const auto& [text, timeOut] : timeOuts) {
        m_pclMeasErrorTimeout->GetComboBoxInputCtrl()->AddItem(Text(text), timeOut);
    }
    // A container takes lines that already exist, so each line is made before its box. The inner
    // lines are not passed to AddCtrl; they come in with AddToDialog of their container.
    m_pclShowMeasErrors =
        new GUIEx::CheckBoxContainerCtrl(ShowMeasErrors, Text(P_FWT_SHOW_MEAS_ERRORS), {m_pclMeasErrorTimeout});
    m_pclSleepTime = CreateTimeSpanLine(SleepTime, Text(P_FWT_SET_SLEEP_TIME), SLEEP_MIN_SECONDS, SLEEP_MAX_SECONDS);
    m_pclSleep = new GUIEx::CheckBoxContainerCtrl(Sleep, Text(P_FWT_SET_SLEEP), {m_pclSleepTime});
    m_pclAlgAz = new GUI::ComboLineCtrlC(AlgAz, StringC(0, HT_Azimuth), GUI::IC_Azimuth);
    m_pclUseAlgAz = new GUIEx::CheckBoxContainerCtrl(UseAlgAz, Text(P_FWT_DEFINE_AZ), {m_pclAlgAz});

    AddCtrl(m_pclName);
    m_pclSleep->AddToDialog(this, true);
    m_pclShowMeasErrors->AddToDialog(this, true);
    m_pclUseAlgAz->AddToDialog(this, true);
}

void MonitoringSetEditGeneralDialog::RefreshControls()
{
    // The base comes first: on the first refresh it calls ShowSet, which ticks the box from the
    // set even while tracking, and the next line then clears and disables it. The other way round,
    // the disabled box would show the tick.
    SetEditPage::RefreshControls();
    ShowUnlessTracking(*m_pclSleep, *m_spSet, m_spSet->GetSleepOn());
}

void MonitoringSetEditGeneralDialog::ShowSet()
{
    m_pclName->SetText(m_spSet->GetName());
    m_pclShowMeasErrors->SetValue(m_spSet->GetShowMeasErrors());
    m_pclMeasErrorTimeout->GetComboBoxInputCtrl()->SetSelectedId(SecondsToTimeOut(m_spSet->GetMeasErrorTimeout()));
    m_pclSleep->SetValue(m_spSet->GetSleepOn());
    ShowTimeSpan(*m_pclSleepTime, std::max(m_spSet->GetSleepSeconds(), SLEEP_MIN_SECONDS));
    m_pclUseAlgAz->SetValue(m_spSet->GetAlignmentAz().IsActive());
    m_pclAlgAz->SetValue(m_spSet->GetAlignmentAz().GetAzimuth());
}

void MonitoringSetEditGeneralDialog::UpdateData()
{
    StringC name = m_pclName->GetStringInputCtrl()->GetString();
    name.Trim();
    m_spSet->SetName(name);
    m_spSet->SetShowMeasErrors(m_pclShowMeasErrors->IsChecked());
    m_spSet->SetMeasErrorTimeout(TimeOutToSeconds(
        static_cast<MeasErrorHandler::TimeOut>(m_pclMeasErrorTimeout->GetComboBoxInputCtrl()->GetSelectedId())));
    // A box shown as off because of tracking says nothing about the set. Without this test a set
    // with sleep on would lose it as soon as tracking was tried out.
    if (!m_spSet->IsTracking()) {
        m_spSet->SetSleepOn(m_pclSleep->IsChecked());
    }
    // The set's own time is handed over as the value for an empty line, so clearing the line does
    // not change it.
    m_spSet->SetSleepSeconds(GetTimeSpan(*m_pclSleepTime, m_spSet->GetSleepSeconds()));
    // Starts from the azimuth of the set, so an empty line keeps its value and changes just the
    // active mark.
    AlignmentAzimuth azimuth = m_spSet->GetAlignmentAz();
    if (!m_pclAlgAz->IsEmpty()) {  // cleared, then switched off
        azimuth = std::abs(m_pclAlgAz->GetAngleInputCtrl()->GetValueStd());
    }
    // Comes after the value, so that the box decides, whatever the assignment above does to the
    // mark.
    azimuth.SetActive(m_pclUseAlgAz->IsChecked());
    m_spSet->SetAlignmentAz(azimuth);
}

// Aiming.

void MonitoringSetEditPositDialog::OnInitDialog()
{
    enum IdT { TwoFaces = 1, UseLatestPositions, AsSolid, UseBlender, BlenderDist };
    constexpr double shortest = 0.001;
    constexpr double longest = 100.0;

    m_pclTwoFaces = new GUI::CheckBoxCtrlC(Text(P_FWT_SET_USE_2FACES));
    m_pclAsSolid = new GUI::CheckBoxCtrlC(Text(P_FWT_SET_IS_SOLID));
    // This box goes to its container and not through AddCtrl, which gives m_pclTwoFaces its id
    // below, so its id is set here.
    m_pclAsSolid->SetId(AsSolid);
    m_pclUseLatestPositions =
        new GUIEx::CheckBoxContainerCtrl(UseLatestPositions, Text(P_FWT_SET_USE_LAST_PTS), {m_pclAsSolid});
    m_pclBlenderDist = new GUI::ComboLineCtrlC(BlenderDist, Text(P_FWT_SET_BLANDER_DIST), GUI::IC_Distance);
    // The limits are in the same standard unit in which UpdateData reads the value back through
    // GetValueStd.
    m_pclBlenderDist->GetDistanceInputCtrl()->SetRangeStd(shortest, longest);
    m_pclUseBlender = new GUIEx::CheckBoxContainerCtrl(UseBlender, Text(P_FWT_SET_USE_BLANDER), {m_pclBlenderDist});

    AddCtrl(m_pclTwoFaces, TwoFaces);
    m_pclUseLatestPositions->AddToDialog(this, true);
    m_pclUseBlender->AddToDialog(this, true);
}

void MonitoringSetEditPositDialog::RefreshControls()
{
    // ShowSet has to run before the box is overridden for tracking, as on the general page.
    SetEditPage::RefreshControls();
    ShowUnlessTracking(*m_pclTwoFaces, *m_spSet, m_spSet->GetUseTwoFaces());
}

void MonitoringSetEditPositDialog::ShowSet()
{
    m_pclTwoFaces->SetValue(m_spSet->GetUseTwoFaces());
    m_pclUseLatestPositions->SetValue(m_spSet->GetPositToLast());
    m_pclAsSolid->SetValue(m_spSet->GetAsSolid());
    m_pclUseBlender->SetValue(m_spSet->GetUseBlander());
    m_pclBlenderDist->SetValue(m_spSet->GetBlander());
}

void MonitoringSetEditPositDialog::UpdateData()
{
    // The set keeps its own choice through tracking: with two faces on, switching to tracking and
    // back leaves them on, unless CheckSet of the editor has cleared them in between.
    if (!m_spSet->IsTracking()) {
        m_spSet->SetUseTwoFaces(m_pclTwoFaces->IsChecked());
    }
    m_spSet->SetPositToLast(m_pclUseLatestPositions->IsChecked());
    m_spSet->SetAsSolid(m_pclAsSolid->IsChecked());
    m_spSet->SetUseBlander(m_pclUseBlender->IsChecked());
    if (!m_pclBlenderDist->IsEmpty()) {  // cleared, then switched off
        m_spSet->SetBlander(static_cast<float>(m_pclBlenderDist->GetDistanceInputCtrl()->GetValueStd()));
    }
}

// Distance.

void MonitoringSetEditEdmDialog::OnInitDialog()
{
    enum IdT { MeasureMode = 1, DefaultReflector, TargetAiming, Visibility };

    m_pclDefaultReflector = CreateReflectorLine(DefaultReflector, Text(P_FWT_DEFAULT_TARGET));
    // Shown for information: the text is fixed and the line cannot take the focus, so no member
    // keeps it and neither ShowSet nor UpdateData touches it.
    auto* const aiming = new GUI::ComboLineCtrlC(TargetAiming, StringC(0, HT_Aiming), GUI::IC_String);
    aiming->SetCtrlState(GUI::CS_FocusUnable);
    aiming->SetText(StringC(0, V_AUTOMATIC_TOK));
    m_pclMeasureMode = new GUI::ComboLineCtrlC(MeasureMode, StringC(0, HT_DistanceMode), GUI::IC_ComboBox);
    GUI::ComboBoxCtrlC& modes = *m_pclMeasureMode->GetComboBoxInputCtrl();
    // The ids are the modes of the set itself, so ShowSet and UpdateData pass them on without
    // conversion.
    modes.AddItem(StringC(0, HT_StandardDistance), MonitoringSet::MM_Standard);
    modes.AddItem(StringC(0, HT_FastDistance), MonitoringSet::MM_Fast);
    modes.AddItem(StringC(0, HT_Tracking), MonitoringSet::MM_SynchroTrack);
    m_pclVisibility = new GUI::ComboLineCtrlC(Visibility, StringC(0, HT_Visibility), GUI::IC_ComboBox);
    // The instrument has no mode 2.
    constexpr std::pair<int, int> visibilities[] = {
        {HT_VisibilityGood, 0}, {HT_VisibilityRain, 1}, {HT_VisibilitySun, 3}};
    for (const auto& [text, mode] : visibilities) {
        m_pclVisibility->GetComboBoxInputCtrl()->AddItem(StringC(0, text), mode);
    }

    AddCtrl(m_pclDefaultReflector);
    AddCtrl(aiming);
    AddCtrl(m_pclMeasureMode);
    AddCtrl(m_pclVisibility);
    Group(aiming, m_pclVisibility);
}

void MonitoringSetEditEdmDialog::ShowSet()
{
    ShowReflector(*m_pclDefaultReflector, m_spSet->GetDefaultReflector());
    m_pclMeasureMode->GetComboBoxInputCtrl()->SetSelectedId(m_spSet->GetMeasureMode());
    m_pclVisibility->GetComboBoxInputCtrl()->SetSelectedId(m_spSet->GetLowVisMode());
}

void MonitoringSetEditEdmDialog::UpdateData()
{
    m_spSet->SetDefaultReflector(GetReflector(*m_pclDefaultReflector));
    m_spSet->SetMeasureMode(m_pclMeasureMode->GetComboBoxInputCtrl()->GetSelectedId());
    m_spSet->SetLowVisMode(m_pclVisibility->GetComboBoxInputCtrl()->GetSelectedId());
}

}  // namespace FWT
