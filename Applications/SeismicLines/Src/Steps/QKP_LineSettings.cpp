/*
 * Lets the user choose the track to stake and the reminder for the line width, and fills the model
 * with the track's points. The page ties its inputs to the settings, while the controller handles
 * the keys. Continuing checks the inputs, loads the tracks, stores the values and renews the
 * target's zones, in that order, and closes only when all of it succeeds. If there is a receiver,
 * its latest position is kept for F3, which finds the nearest point and opens a screen whose track
 * comes back into the input.
 */
#include "QKP_LineSettings.h"

#include "ABL_Business.h"
#include "ABL_GpsPositionHelper.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GMAT_DateTime.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_CheckInputs.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Message.h"
#include "ODM_DbError.h"
#include "QKP_ConfigModel.h"
#include "QKP_ConfigPage.h"
#include "QKP_Messages.h"
#include "QKP_Model.h"
#include "QKP_NearestTrack.h"
#include "STO_Grid.h"

#include <cmath>

namespace QKP {

// Most inputs carry a pair of functions that read and write their setting; the number of points
// for the reminder is the exception and is handled in ShowValues and UpdateData.
class LineSettingsDialogC : public ValuePageC {
public:
    explicit LineSettingsDialogC(QuakepinModelC& model, GUI::FunctionKeyEventI& keys) : m_model(model), m_keys(keys)
    {
        constexpr int longestTrack = 8, mostPoints = 20;
        constexpr double nearest = 1.0, furthest = 1000.0;
        // The functions below capture the settings object by reference and are used long after the
        // constructor, so the configuration must outlive the page.
        auto& lines = model.GetConfigModel()->m_lines;
        SetTitle(Text(T_QKP_LINE));
        SetText(Text(L_QKP_TRACK));
        SetHelpId(693);

        m_pUseTracks = AddCheckBox(
            P_QKP_USE_TRACKS, [&lines] { return lines.m_bUseTracks; }, [&lines](bool on) { lines.m_bUseTracks = on; });
        m_pTrack = AddText(
            P_QKP_TRACK, longestTrack, [&lines] { return lines.m_strTrack; },
            [&lines](const StringC& track) { lines.m_strTrack = track; });
        // Created without choices, because these two texts come from the host and are added below.
        // The ids matter: CheckAndLoadTracks takes 1 as descending.
        m_pDirection = AddChoice(
            P_QKP_DIRECTION, {}, [&lines] { return lines.m_nTrackDirection; },
            [&lines](int direction) { lines.m_nTrackDirection = direction; });
        m_pDirection->GetComboBoxInputCtrl()->AddItem(StringC(0, HT_Ascending), 0);
        m_pDirection->GetComboBoxInputCtrl()->AddItem(StringC(0, HT_Descending), 1);

        auto* const remind = AddCheckBox(
            P_QKP_WIDTH_REMINDER, [&lines] { return lines.m_bLineWidthReminder; },
            [&lines](bool on) { lines.m_bLineWidthReminder = on; });
        m_pReminderMode = AddChoice(
            P_QKP_REMINDER_MODE, {{V_QKP_AFTER_POINTS, 0}, {V_QKP_AFTER_DISTANCE, 1}},
            [&lines] { return lines.m_nReminderMode; }, [&lines](int mode) { lines.m_nReminderMode = mode; });
        m_pReminderPoints = new GUI::ComboLineCtrlC(-1, Text(P_QKP_REMINDER_POINTS), GUI::IC_Int);
        // The upper limit also keeps the value within the unsigned short that UpdateData casts it
        // to.
        m_pReminderPoints->GetIntInputCtrl()->SetRange(1, mostPoints);
        AddCtrl(m_pReminderPoints);
        m_pReminderDistance = AddDistance(
            P_QKP_REMINDER_DISTANCE, nearest, furthest, [&lines] { return lines.m_dReminderDistance; },
            [&lines](double metres) { lines.m_dReminderDistance = metres; });

        for (GUI::ComboLineCtrlC* const line : {m_pTrack, m_pDirection}) {
            EnableWhile(line, [this] { return m_pUseTracks->IsChecked(); });
        }
        for (GUI::ComboLineCtrlC* const line : {m_pReminderMode, m_pReminderPoints, m_pReminderDistance}) {
            // Captures the pointer itself by value, since the local variable is gone when the
            // condition is asked.
            EnableWhile(line, [remind] { return remind->IsChecked(); });
        }
    }

    void ShowValues() override
    {
        m_pReminderPoints->SetValue(m_model.GetConfigModel()->m_lines.m_nReminderPoints);
        ValuePageC::ShowValues();
    }

    void UpdateData() override
    {
        ValuePageC::UpdateData();
        m_model.GetConfigModel()->m_lines.m_nReminderPoints =
            static_cast<unsigned short>(m_pReminderPoints->GetIntInputCtrl()->GetValueStd());
    }

    StringC GetTrack() const { return m_pTrack->GetStringInputCtrl()->GetString(); }

    void RefreshTrackNumber(const StringC& track)
    {
        // The focus goes back too, which also brings up the F3 key again through
        // OnFocusedCtrlChanged.
        m_pTrack->SetText(track);
        m_pTrack->SetFocus();
    }

    /// Reads the points of the track and of those beside it; false after telling what is missing.
    bool CheckAndLoadTracks()
    {
        constexpr unsigned noPoints = 8012;
        // Emptied first, so that neither switching tracks off nor a failed read leaves the points
        // of an earlier track behind.
        m_model.m_tracks = TracksT();
        if (!m_pUseTracks->IsChecked()) {
            return true;
        }
        // The trimmed text serves the test for an empty input and a second try; the text as typed
        // is searched first.
        StringC trimmed = GetTrack();
        trimmed.Trim();
        if (trimmed.IsEmpty()) {
            GUI::ShowInfoText(Text(M_QKP_ENTER_TRACK));
            m_pTrack->SetFocus();
            return false;
        }
        try {
            const TrackPointsT points = ReadTrackPoints(m_model.m_oControlJob.GetDatabase());
            // Read from the input and not from the settings, which UpdateData fills only after
            // this check has passed.
            const bool isDescending = m_pDirection->GetComboBoxInputCtrl()->GetSelectedId() == 1;
            m_model.m_tracks = FindTracks(points, GetTrack(), isDescending);
            // A blank at the end keeps "L1 5" apart from "L10 5", or is one that the keyboard has added.
            if (m_model.m_tracks.m_points.empty() && GetTrack() != trimmed) {
                // The input is changed as well, so that the settings later get the name that was
                // searched for. If "L7 " finds nothing, both the input and the search go on with
                // "L7".
                m_pTrack->SetText(trimmed);
                m_model.m_tracks = FindTracks(points, trimmed, isDescending);
            }
        } catch (const ODM::DbErrorC& error) {
            ABL::ReportDbError(error);
            return false;
        }
        if (m_model.m_tracks.m_points.empty()) {
            GUI::Tell(noPoints, Text(M_QKP_NO_TRACK_POINTS));
            m_pTrack->SetFocus();
            return false;
        }
        return true;
    }

    /// The nearest track is looked for while the cursor stands in the track's number.
    void OnFocusedCtrlChanged(int ctrlId) override
    {
        ValuePageC::OnFocusedCtrlChanged(ctrlId);
        m_keys.ShowKey(F3, m_pTrack->HasFocus());
        m_keys.RefreshKeys();
    }

private:
    void ApplyConditions() override
    {
        // Mode 1 counts by distance, the other by points, and just the input that belongs to the
        // mode is visible.
        const bool isDistance = m_pReminderMode->GetComboBoxInputCtrl()->GetSelectedId() == 1;
        m_pReminderDistance->Show(isDistance);
        m_pReminderPoints->Show(!isDistance);
        ValuePageC::ApplyConditions();
    }

    QuakepinModelC& m_model;
    // This is the controller, which holds the page and therefore outlives it.
    GUI::FunctionKeyEventI& m_keys;
    // Held by the page.
    GUI::CheckBoxCtrlC* m_pUseTracks;
    GUI::ComboLineCtrlC* m_pTrack;
    GUI::ComboLineCtrlC* m_pDirection;
    GUI::ComboLineCtrlC* m_pReminderMode;
    GUI::ComboLineCtrlC* m_pReminderPoints;
    GUI::ComboLineCtrlC* m_pReminderDistance;
};

LineSettingsControllerC::LineSettingsControllerC(QuakepinModelC* model)
    : m_oPositionCmd([this](int a, int b) { OnPositionChanged(a, b); })
{
    constexpr int lineSettingsDialog = 1;
    SetApplicationId(APP_ID);
    SetModel(model);
    m_pLineSettingsDialog = new LineSettingsDialogC(*model, *this);
    AddDialog(lineSettingsDialog, m_pLineSettingsDialog, true);
    // The cast gives null when the object created offers no position interface; the F3 key and the
    // observer are then never set up.
    m_poGpsPosHelper = std::dynamic_pointer_cast<ABL::GpsPositionHelperI>(ABL::CreateBusiness(0));
}

LineSettingsControllerC::~LineSettingsControllerC()
{
    // Ends what OnInitController started. The destructor's body runs before the members go, so the
    // observer still exists while the receiver is stopped.
    if (m_poGpsPosHelper != nullptr) {
        m_poGpsPosHelper->Stop();
    }
}

QuakepinModelC& LineSettingsControllerC::GetSeismicModel() const
{
    return static_cast<QuakepinModelC&>(*GetModel());
}

void LineSettingsControllerC::OnInitController()
{
    SetKey(F1, StringC(0, HT_Continue));
    if (m_poGpsPosHelper != nullptr) {
        SetKey(F3, Text(K_QKP_NEAREST));
        // Hidden at first; the page shows it while the cursor is in the track's number.
        ShowKey(F3, false);
        // Attached before the start, so that the first position isn't missed.
        m_oPositionCmd.Attach(m_poGpsPosHelper->GetSubject());
        m_poGpsPosHelper->Start();
    }
    ControllerC::OnInitController();
}

void LineSettingsControllerC::OnPositionChanged(int a, int b)
{
    // The time belongs to the last good position. A failed read empties the position but leaves
    // the time, so both have to be tested before use.
    if (m_poGpsPosHelper->GetPosition(a, b, m_oPosition)) {
        m_dPositionTime = GMAT::Now();
    } else {
        m_oPosition = {};
    }
}

void LineSettingsControllerC::OnF1Pressed()
{
    // The order matters: invalid inputs stop before the job is read, and loading may still trim
    // the track's text, which UpdateData then stores.
    if (!GUI::CheckInputs(*m_pLineSettingsDialog) || !m_pLineSettingsDialog->CheckAndLoadTracks()) {
        return;
    }
    GetSeismicModel().m_nLineCounter = 0;
    m_pLineSettingsDialog->UpdateData();
    // Comes after the tracks and settings are in the model. On failure the page stays open with
    // the values already stored, and F1 can be pressed again.
    if (GetSeismicModel().UpdateControlTestZones(true)) {
        Close(EC_KEY_CONT);
    } else {
        ShowZonesUnreadable();
    }
}

void LineSettingsControllerC::OnF3Pressed()
{
    NearestTrackSearch();
}

void LineSettingsControllerC::NearestTrackSearch()
{
    constexpr unsigned nothingNear = 8018;
    constexpr double oneDay = 1.0;
    QuakepinModelC& model = GetSeismicModel();
    // Cleared at once, so that after an early return no result of an earlier search is left.
    model.m_strNearestPoint = StringC();
    const SDI::PositionC place = STO::ToGrid(m_oPosition);
    // Times count in days here: a position from 100.25 is still used at 101.20 but refused at
    // 101.25. The absolute value also refuses one that lies a day ahead, as after the clock was
    // set back.
    if (m_oPosition.IsEmpty() || std::abs(GMAT::Now() - m_dPositionTime) >= oneDay) {
        GUI::ShowInfoText(Text(M_QKP_NO_POSITION));
        return;
    }
    // There is a position, but it has no grid coordinates, so distances to the points can't be
    // compared.
    if (place.GetCoordinates().IsEmpty()) {
        GUI::ShowHostMessage(HT_NotConverted);
        return;
    }
    try {
        const TrackPointsT points = ReadTrackPoints(model.m_oControlJob.GetDatabase());
        // The pointer leads into the local list, so the name is copied out before the list goes.
        if (const TrackPointT* const nearest = FindNearest(points, {place.GetEasting(), place.GetNorthing()})) {
            model.m_strNearestPoint = nearest->m_strName;
        }
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
        return;
    }
    // Covers a search without a result as well as a nearest point that has no name.
    if (model.m_strNearestPoint.IsEmpty()) {
        GUI::Tell(nothingNear, Text(M_QKP_NOTHING_NEAR));
        return;
    }
    Open(CTL_NearestTrack, std::make_unique<NearestTrackControllerC>(&model, m_pLineSettingsDialog->GetTrack()));
}

void LineSettingsControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    if (id == CTL_NearestTrack) {
        const auto* const nearest = static_cast<const NearestTrackControllerC*>(GetController(CTL_NearestTrack));
        // Without a confirmed choice the input gets its own text again, which just returns the
        // focus to it.
        m_pLineSettingsDialog->RefreshTrackNumber(exitCode == EC_KEY_CONT ? nearest->GetTrack()
                                                                          : m_pLineSettingsDialog->GetTrack());
    }
    // Called last, because the result is still read from the closed controller above.
    ControllerC::OnActiveControllerClosed(id, exitCode);
}

}  // namespace QKP
