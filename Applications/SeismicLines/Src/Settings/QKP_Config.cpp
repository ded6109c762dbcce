/*
 * Builds the settings pages of the seismic application and moves their values between the controls
 * and the shared configuration model. Each page binds its controls to the model in its constructor
 * by a pair of functions, one to read and one to write. ShowValues and UpdateData add what does
 * not fit such a pair, and conditions enable or hide controls that depend on others. The
 * controller loads the stored configuration when the model has none yet, chooses the pages to suit
 * the device, and reports changed zones when it closes.
 */
#include "QKP_Config.h"

#include "ABL_AppConfigLogPage.h"
#include "ABL_DataManagementPointCtrl.h"
#include "ABL_DisplayMaskCtrl.h"
#include "ABL_JobHelperRef.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "CPI_Sensor.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboBoxDynCtrl.h"
#include "QKP_ConfigPage.h"
#include "STO_ManageReferenceCtrl.h"

namespace QKP {
namespace {

/// Such a controller has the settings of seismic lines alone.
bool IsReduced()
{
    return CPI::Sensor()->IsReducedDevice();
}

// Base of the pages here: it turns getters and setters of the model into the functions that
// ValuePageC binds to a control. Those functions hold a reference to the model, so the model must
// outlive the page.
class PageC : public ValuePageC {
protected:
    PageC(ConfigModelC& model, int helpId) : m_model(model) { SetHelpId(helpId); }

    /// One of the host's switches, which are 0 for on.
    GUI::CheckBoxCtrlC* AddSwitch(TextT label, short (ConfigModelC::*get)() const, void (ConfigModelC::*set)(short))
    {
        // Only 0 shows as ticked. The setter gets 0 or 1, so another number that meant off goes
        // back as 1.
        return AddCheckBox(
            label, [&model = m_model, get] { return (model.*get)() == 0; },
            [&model = m_model, set](bool on) { (model.*set)(on ? 0 : 1); });
    }
    // The limits are handed to the control in metres, like the value itself.
    GUI::ComboLineCtrlC* AddMetres(TextT label, double least, double most, double (ConfigModelC::*get)() const,
                                   void (ConfigModelC::*set)(double))
    {
        return AddDistance(
            label, least, most, [&model = m_model, get] { return (model.*get)(); },
            [&model = m_model, set](double metres) { (model.*set)(metres); });
    }
    // The id of the chosen entry is what is stored. It is cut to a short for the setter, so the
    // ids in choices must fit one.
    GUI::ComboLineCtrlC* AddNumber(TextT label, ChoicesT choices, short (ConfigModelC::*get)() const,
                                   void (ConfigModelC::*set)(short))
    {
        return AddChoice(
            label, choices, [&model = m_model, get] { return (model.*get)(); },
            [&model = m_model, set](int value) { (model.*set)(static_cast<short>(value)); });
    }

    ConfigModelC& m_model;
};

class GeneralPageDialogC : public PageC {
public:
    explicit GeneralPageDialogC(ConfigModelC& model) : PageC(model, 17)
    {
        // A reduced device gets only the choice of the point ID and its text, so m_pMask stays
        // null there.
        if (!IsReduced()) {
            AddSwitch(P_QKP_NEXT_POINT, &ConfigModelC::GetNextPointUse, &ConfigModelC::SetNextPointUse);
            auto* const useMask = AddSwitch(P_QKP_SHOW_PAGE, &ConfigModelC::GetMaskUse, &ConfigModelC::SetMaskUse);
            m_pMask = new ABL::DisplayMaskCtrlC(&model);
            AddCtrl(m_pMask);
            // The condition captures the pointer to the check box, not its state, so it follows
            // each tick before anything is stored.
            EnableWhile(m_pMask, [useMask] { return useMask->IsChecked(); });
        }
        auto* const method = AddNumber(P_QKP_STORE_ID,
                                       {{V_QKP_ID_OF_TARGET, ConfigModelC::SPM_Target},
                                        {V_QKP_ID_WITH_PREFIX, ConfigModelC::SPM_Prefix},
                                        {V_QKP_ID_WITH_SUFFIX, ConfigModelC::SPM_Suffix}},
                                       &ConfigModelC::GetStorePtIDMethod, &ConfigModelC::SetStorePtIDMethod);
        constexpr int longestPrefix = 4;
        auto* const prefix = AddText(
            P_QKP_PREFIX, longestPrefix, [this] { return m_model.GetPrefixorSuffixStr(); },
            [this](const StringC& text) { m_model.SetPrefixorSuffixStr(text); });
        // One text serves as prefix or suffix, so it is open for both and closed only when the ID
        // of the target is taken unchanged.
        EnableWhile(prefix,
                    [method] { return method->GetComboBoxInputCtrl()->GetSelectedId() != ConfigModelC::SPM_Target; });
    }

    void ShowValues() override
    {
        // The mask is not bound through a pair of functions like the other values, so this page
        // carries its name to the control here and back in UpdateData.
        if (m_pMask != nullptr) {
            m_pMask->SetSelection(m_model.GetDisplayMaskName());
        }
        PageC::ShowValues();
    }
    void UpdateData() override
    {
        // The bound values go to the model first, then the name of the mask, which is written even
        // while its switch is off.
        PageC::UpdateData();
        if (m_pMask != nullptr) {
            m_model.SetDisplayMaskName(m_pMask->GetSelection());
        }
    }

private:
    ABL::DisplayMaskCtrlC* m_pMask = nullptr;  ///< held by the page
};

/// What is watched of the exclusion zones.
class ParamDialogC : public PageC {
public:
    explicit ParamDialogC(ConfigModelC& model) : PageC(model, 694)
    {
        // Limits for the navigation radius, which stays open for input even when the navigation
        // check is off.
        constexpr double smallest = 10.0, largest = 20000.0;
        using ZonesT = ConfigModelC::ZoneSettingsT;
        // These flags are plain bools where true means on, unlike the switches of the other pages,
        // so they go through AddFlag and not AddSwitch.
        AddFlag(P_QKP_CONTROL_CHECK, &ZonesT::m_bZoneControlCheck);
        auto* const watch = AddFlag(P_QKP_NAVIGATION_CHECK, &ZonesT::m_bNavigationCheck);
        auto* const tell = AddFlag(P_QKP_INSIDE_MESSAGE, &ZonesT::m_bInsideMessage);
        // The message belongs to the navigation check and can be chosen only while that is ticked.
        EnableWhile(tell, [watch] { return watch->IsChecked(); });
        AddDistance(
            P_QKP_RADIUS, smallest, largest, [this] { return m_model.m_zones.m_dNavigationRadius; },
            [this](double radius) { m_model.m_zones.m_dNavigationRadius = radius; });
        AddFlag(P_QKP_KEEP_OUTLINE, &ZonesT::m_bKeepOutline);
    }

private:
    // Takes a pointer to the member, so one function serves each flag of the zones. It writes
    // straight into m_zones without an event; the controller finds the change by comparison when
    // it closes.
    GUI::CheckBoxCtrlC* AddFlag(TextT label, bool ConfigModelC::ZoneSettingsT::*flag)
    {
        return AddCheckBox(
            label, [this, flag] { return m_model.m_zones.*flag; },
            [this, flag](bool on) { m_model.m_zones.*flag = on; });
    }
};

// Two checks, in plan and in height, each with a switch and a tolerance of its own that is open
// only while the switch is on.
class ChecksPageDialogC : public PageC {
public:
    explicit ChecksPageDialogC(ConfigModelC& model) : PageC(model, 23)
    {
        constexpr double least = 0.001, most = 100.0;
        auto* const position =
            AddSwitch(P_QKP_POSITION_CHECK, &ConfigModelC::GetPosCheckUse, &ConfigModelC::SetPosCheckUse);
        auto* const inPlan =
            AddMetres(P_QKP_TOLERANCE, least, most, &ConfigModelC::GetPosCheckLimit, &ConfigModelC::SetPosCheckLimit);
        // Bound by hand because it is a field without getter and setter, but it keeps the same
        // rule: 0 is on, 1 is off.
        auto* const note = AddCheckBox(
            P_QKP_ASK_FOR_NOTE, [this] { return m_model.m_nOffsetCheck == 0; },
            [this](bool on) { m_model.m_nOffsetCheck = on ? 0 : 1; });
        auto* const height =
            AddSwitch(P_QKP_HEIGHT_CHECK, &ConfigModelC::GetHgtCheckUse, &ConfigModelC::SetHgtCheckUse);
        auto* const inHeight =
            AddMetres(P_QKP_TOLERANCE, least, most, &ConfigModelC::GetHgtCheckLimit, &ConfigModelC::SetHgtCheckLimit);
        EnableWhile(inPlan, [position] { return position->IsChecked(); });
        // The note hangs on the position check alone; the height check has no influence on it.
        EnableWhile(note, [position] { return position->IsChecked(); });
        EnableWhile(inHeight, [height] { return height->IsChecked(); });
    }
};

class HeightsPageDialogC : public PageC {
public:
    explicit HeightsPageDialogC(ConfigModelC& model) : PageC(model, 35)
    {
        constexpr double most = 100.0;
        AddSwitch(P_QKP_USE_HEIGHTS, &ConfigModelC::GetHeightUse, &ConfigModelC::SetHeightUse);
        auto* const useShift =
            AddSwitch(P_QKP_SHIFT_HEIGHTS, &ConfigModelC::GetHeightValueUse, &ConfigModelC::SetHeightValueUse);
        // The shift may go down as well as up, from -100 to 100, so the range starts at the
        // negative limit.
        auto* const shift =
            AddMetres(P_QKP_HEIGHT_SHIFT, -most, most, &ConfigModelC::GetHeightValue, &ConfigModelC::SetHeightValue);
        // Follows its own switch only, not the one for using heights at all.
        EnableWhile(shift, [useShift] { return useShift->IsChecked(); });
    }
};

/// What counts as ahead, and the signals on the way.
class VisualAudioPageDialogC : public PageC {
public:
    explicit VisualAudioPageDialogC(ConfigModelC& model) : PageC(model, 37)
    {
        m_pOrientation = AddNumber(P_QKP_AHEAD,
                                   {{V_QKP_AUTOMATIC, ConfigModelC::OT_Automatic},
                                    {V_QKP_WALKING, ConfigModelC::OT_Walking},
                                    {V_QKP_LAST_STAKED, ConfigModelC::OT_LastStaked},
                                    {V_QKP_NORTH, ConfigModelC::OT_North},
                                    {V_QKP_POINT, ConfigModelC::OT_Point},
                                    {V_QKP_MEASURED_POINT, ConfigModelC::OT_MeasPoint},
                                    {V_QKP_LINE, ConfigModelC::OT_Line},
                                    {V_QKP_MEASURED_LINE, ConfigModelC::OT_MeasLine}},
                                   &ConfigModelC::GetOrientation, &ConfigModelC::SetOrientation);
        // Without the controls below, m_references stays empty and m_pTrack null. The other
        // methods rely on this: their loops do nothing, and they test the track before using it.
        if (IsReduced()) {
            return;
        }
        AddReferences();
        AddNumber(
            P_QKP_STAKE_MODE,
            {{V_QKP_DIRECTION_DISTANCE, ConfigModelC::SM_Polar}, {V_QKP_FORWARD_RIGHT, ConfigModelC::SM_Orthogonal}},
            &ConfigModelC::GetStakeMode, &ConfigModelC::SetStakeMode);
        AddSwitch(P_QKP_GUIDE, &ConfigModelC::GetGuideUse, &ConfigModelC::SetGuideUse);
        constexpr double least = 0.01, most = 100.0;
        auto* const beep = AddSwitch(P_QKP_BEEP, &ConfigModelC::GetBeepUse, &ConfigModelC::SetBeepUse);
        auto* const type = AddNumber(P_QKP_BEEP_TYPE,
                                     {{V_QKP_IN_PLAN, ConfigModelC::DT_Plan},
                                      {V_QKP_IN_SPACE, ConfigModelC::DT_Space},
                                      {V_QKP_IN_HEIGHT, ConfigModelC::DT_Height}},
                                     &ConfigModelC::GetDistType, &ConfigModelC::SetDistType);
        auto* const distance =
            AddMetres(P_QKP_BEEP_DISTANCE, least, most, &ConfigModelC::GetBeepDistance, &ConfigModelC::SetBeepDistance);
        // Kind and distance of the beep mean nothing while it is off, so both follow its switch.
        EnableWhile(type, [beep] { return beep->IsChecked(); });
        EnableWhile(distance, [beep] { return beep->IsChecked(); });
    }

    void ShowValues() override
    {
        // Fills hidden controls too, so that the right reference already stands there when the
        // user switches to another orientation.
        for (const auto& [orientation, reference] : m_references) {
            reference->GetInputCtrl()->ShowText(m_model.GetOrientationReference(orientation));
        }
        if (m_pTrack != nullptr) {
            const StringC& track = m_model.m_lines.m_strTrack;
            // With a track called 7 the text is the label followed by "_7"; without a track it is
            // the label alone.
            m_pTrack->SetText(Text(V_QKP_TRACK) + (track.IsEmpty() ? StringC() : L"_" + track));
        }
        PageC::ShowValues();
    }

    void UpdateData() override
    {
        // Has to come first: it brings the chosen orientation into the model, and the next line
        // reads it from there.
        PageC::UpdateData();
        const int orientation = m_model.GetOrientation();
        for (const auto& [kind, reference] : m_references) {
            // Only the reference in use is stored. With the orientation to a line while tracks are
            // used, its control is hidden, and the reference stored earlier is left as it was.
            if (kind == orientation && !reference->IsHidden()) {
                const auto* const box = reference->GetComboBoxDynInputCtrl();
                m_model.SetOrientationReference(orientation, box->GetSelectedStr());
            }
        }
    }

private:
    /// One for each orientation that needs one; the others are hidden.
    void AddReferences()
    {
        // The jobs are members and not locals because the controls below are given their databases
        // and stay in use as long as the page.
        m_stakeoutJob.Open(ABL::JobHelperC::JUT_DataJob);
        m_measurementJob.Open(ABL::JobHelperC::JUT_MeasJob);
        ODM::DbDatabaseC* const stakeout = m_stakeoutJob.GetDatabase();
        ODM::DbDatabaseC* const measurement = m_measurementJob.GetDatabase();
        // The order of the pairs is the order of the controls on the page, as the loop below adds
        // them one by one.
        m_references = {{ConfigModelC::OT_Point, new ABL::DataManagementPointCtrlC(stakeout)},
                        {ConfigModelC::OT_MeasPoint, new ABL::DataManagementPointCtrlC(measurement)},
                        {ConfigModelC::OT_Line, new STO::ManageReferenceCtrlC(stakeout)},
                        {ConfigModelC::OT_MeasLine, new STO::ManageReferenceCtrlC(measurement)}};
        for (const auto& [orientation, reference] : m_references) {
            // Relies on the order of the enumerators: the two kinds of point must not lie above
            // OT_MeasPoint, and the two kinds of line must. A new orientation with a reference has
            // to respect that, or it gets the wrong label.
            const bool isPoint = orientation <= ConfigModelC::OT_MeasPoint;
            reference->SetLabel(Text(isPoint ? P_QKP_POINT : P_QKP_LINE));
            // An orientation may be chosen before its point or line is known.
            reference->SetEmptyAllowed(true);
            AddCtrl(reference);
        }
        m_pTrack = new GUI::ComboLineCtrlC(-1, Text(P_QKP_LINE), GUI::IC_String);
        // Only shows the track and takes no focus; ShowValues fills it, and UpdateData does not
        // read it back.
        m_pTrack->SetCtrlState(GUI::CS_FocusUnable);
        AddCtrl(m_pTrack);
    }

    void ApplyConditions() override
    {
        // Asks the control and not the model, since the choice on the page may not be stored yet.
        const int orientation = m_pOrientation->GetComboBoxInputCtrl()->GetSelectedId();
        const bool isTrack = orientation == ConfigModelC::OT_Line && m_model.m_lines.m_bUseTracks;
        for (const auto& [kind, reference] : m_references) {
            // At most one reference is visible. With OT_MeasLine it is the line from the
            // measurement job; with OT_North there is none; with OT_Line and tracks in use the
            // track takes its place.
            reference->Show(kind == orientation && !isTrack);
        }
        if (m_pTrack != nullptr) {
            m_pTrack->Show(isTrack);
        }
        PageC::ApplyConditions();
    }

    ABL::JobHelperRefC m_stakeoutJob;
    ABL::JobHelperRefC m_measurementJob;
    // Held by the page.
    GUI::ComboLineCtrlC* m_pOrientation;
    std::vector<std::pair<int, GUI::ComboLineCtrlC*>> m_references;
    GUI::ComboLineCtrlC* m_pTrack = nullptr;
};

}  // namespace

// The model comes before the loading, because UpdateModel puts what is read into the model that
// GetConfigModel returns. A model that is already loaded is left alone, so opening the settings
// again does not replace values changed since.
ConfigControllerC::ConfigControllerC(GUI::AppBaseC* owner, ConfigModelC* model) : AppConfigControllerC(owner)
{
    VERIFY(SetModel(model));
    if (!model->IsLoaded()) {
        VERIFY(LoadConfigData());
    }
}

ConfigModelC& ConfigControllerC::GetConfigModel() const
{
    // The cast holds because the constructor sets a ConfigModelC and takes no other type.
    return static_cast<ConfigModelC&>(*GetModel());
}

// Runs from the archive to the model; ReadModel goes the other way.
void ConfigControllerC::UpdateModel(unsigned, CPI::ArchiveC* archive)
{
    GetConfigModel().ReadSettings(archive);
}

void ConfigControllerC::ReadModel(unsigned, CPI::ArchiveC* archive)
{
    // Without an archive there is nowhere to write to, and the model is left untouched.
    if (archive != nullptr) {
        GetConfigModel().WriteSettings(*archive);
    }
}

// A reduced device gets three pages, general, zones, and visual and audio; others get checks,
// heights and the log as well. The pages are added before the base class starts the controller.
void ConfigControllerC::OnInitController()
{
    ConfigModelC& model = GetConfigModel();
    SetTitle(StringC(0, HT_Settings));
    AddPage(new GeneralPageDialogC(model), StringC(0, TT_GENERAL_TOK));
    AddPage(new ParamDialogC(model), Text(TT_QKP_ZONE_SETTINGS));
    if (!IsReduced()) {
        AddPage(new ChecksPageDialogC(model), Text(TT_QKP_CHECKS));
        AddPage(new HeightsPageDialogC(model), Text(TT_QKP_HEIGHTS));
    }
    AddPage(new VisualAudioPageDialogC(model), Text(TT_QKP_VISUAL_AUDIO));
    if (!IsReduced()) {
        AddPage(new ABL::AppConfigLogPageC(&model), StringC(0, TT_LOG_TOK));
    }
    AppConfigControllerC::OnInitController();
}

void ConfigControllerC::OnControllerActivated()
{
    // The copy is taken when the settings are opened, not on coming back from a screen called from
    // here. Otherwise changes made before that call would count as the old state, and closing
    // would not report them.
    if (!IsReturning()) {
        m_zonesBefore = GetConfigModel().m_zones;
    }
    AppConfigControllerC::OnControllerActivated();
}

void ConfigControllerC::OnControllerClosed(int exitCode)
{
    // Runs before the comparison, so that whatever closing still does to the model is taken into
    // account.
    AppConfigControllerC::OnControllerClosed(exitCode);
    ConfigModelC& model = GetConfigModel();
    // Compares values and not edits: a radius changed from 50 to 80 is reported, one changed and
    // set back to 50 is not.
    if (!(model.m_zones == m_zonesBefore)) {
        model.GetNotifier()->Notify(ConfigModelC::CE_ZonesChanged, 1);
    }
}

}  // namespace QKP
