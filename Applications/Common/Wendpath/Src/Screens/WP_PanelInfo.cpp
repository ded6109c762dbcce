/*
 * Finds the title of a dialog from its panel id and the state of the active configuration.
 * GetDialogTitleStr asks the active configuration for its panel info object, whose GetTitle loads
 * the text for the token that GetTitleToken picks. Titles that depend on the setout type, the
 * application or a check being active are decided in a switch, and the fixed ones come from a
 * table of id ranges. The view and edit texts for stringlines and chainage stand apart from this
 * lookup.
 */
#include "WP_PanelInfo.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "RCL_Layer.h"
#include "WP_Config.h"
#include "WP_ConfigContainer.h"
#include "WP_SetoutType.h"
#include "WP_Tokens.h"

#include <algorithm>

namespace WP {

namespace {

/// Titles for what is staked or checked.
struct TaskTitlesT {
    // A token of NO_TOKEN means that the task has no title for that panel, as with the select
    // title of layers and DTMs.
    int m_iStakeType, m_iCheckType;
    int m_iStake, m_iCheck;
    int m_iExtras, m_iDefine, m_iSelect;
};
// Searched from the top by either setout type, so a type must not turn up in two rows or the later
// row is never reached. A new setout type needs a row here, otherwise its panels fall back to
// s_noTask.
constexpr TaskTitlesT s_tasks[] = {
    {SO_StakeStringline, SO_CheckStringline, T_WP_STAKE_STRINGLINE_TOK, T_WP_CHECK_STRINGLINE_TOK,
     T_WP_EXTRA_STRINGLINE_TOK, T_WP_DEFINE_STRINGLINE_TASK_TOK, T_WP_SELECT_STRINGLINE_TOK},
    {SO_StakeSlope, SO_CheckSlope, T_WP_STAKE_SLOPE_TOK, T_WP_CHECK_SLOPE_TOK, T_WP_EXTRA_SLOPE_TOK,
     T_WP_DEFINE_SLOPE_TASK_TOK, T_WP_SELECT_SLOPE_TOK},
    {SO_StakeXSlope, SO_CheckXSlope, T_WP_STAKE_X_SLOPE_TOK, T_WP_CHECK_X_SLOPE_TOK, T_WP_EXTRA_XSLOPE_TOK,
     T_WP_DEFINE_X_SLOPE_TASK_TOK, T_WP_SELECT_X_SLOPE_TOK},
    {SO_StakeManualSlope, SO_CheckManualSlope, T_WP_STAKE_MANUAL_SLOPE_TOK, T_WP_CHECK_MANUAL_SLOPE_TOK,
     T_WP_EXTRA_SLOPE_TOK, T_WP_DEFINE_MANUAL_SLOPE_TASK_TOK, T_WP_SELECT_REFERENCE_LINE_TOK},
    {SO_StakeCrown, SO_CheckCrown, T_WP_STAKE_CROWN_TOK, T_WP_CHECK_CROWN_TOK, T_WP_EXTRA_CROWN_TOK,
     T_WP_DEFINE_CROWN_TASK_TOK, T_WP_SELECT_CROWN_LINE_TOK},
    {SO_StakeLayer, SO_CheckLayer, T_WP_STAKE_LAYER_TOK, T_WP_CHECK_LAYER_TOK, T_WP_EXTRA_LAYER_TOK,
     T_WP_DEFINE_LAYER_TASK_TOK, NO_TOKEN},
    {SO_CheckDtm, SO_CheckDtm, T_WP_CHECK_DTM_TOK, T_WP_CHECK_DTM_TOK, T_WP_EXTRA_DTM_TOK, T_WP_DEFINE_DTM_TASK_TOK,
     NO_TOKEN},
    {SO_StakeIndividualStringline, SO_CheckIndividualStringline, T_WP_STAKE_INDV_STRINGLINE_TOK,
     T_WP_CHECK_INDV_STRINGLINE_TOK, T_WP_EXTRA_INDV_STRINGLINE_TOK, T_WP_DEFINE_INDV_STRINGLINE_TASK_TOK,
     T_WP_SELECT_LOCAL_LINE_TOK},
    {SO_StakeIndividualSlope, SO_CheckIndividualSlope, T_WP_STAKE_INDIV_MANUAL_SLOPE_TOK,
     T_WP_CHECK_INDIV_MANUAL_SLOPE_TOK, T_WP_EXTRA_SLOPE_TOK, T_WP_INDV_MANUAL_SLOPE_TASK_TOK,
     T_WP_SELECT_REFERENCE_LINE_TOK},
};
// Stands in when the active setout type has no row: only the define panel keeps a title, a general
// one.
constexpr TaskTitlesT s_noTask{0, 0, NO_TOKEN, NO_TOKEN, NO_TOKEN, T_WP_DEFINE_TOK, NO_TOKEN};

// Both ends of the range belong to it: {45, 48} covers the panels 45, 46, 47 and 48.
struct PanelT {
    int m_iFirst, m_iLast;
    int m_iTitle;
};
// The ids handled by the switch in GetTitleToken must stay out of this table, since the switch
// returns first and a row for them would have no effect.
constexpr PanelT s_panels[] = {
    {1, 9, T_WP_ROAD_CONFIG_TOK},
    {11, 11, HT_SettingsTitle},
    {12, 12, T_WP_DEFINE_INFO_DISPLAY_TOK},
    {14, 14, T_WP_DTM_HEIGHTS_TOK},
    {15, 15, T_WP_ROAD_OBJECT_WIZARD_SELECT_TOK},
    {16, 16, HT_SettingsTitle},
    {17, 17, T_WP_ROAD_MULTIPLE_STATION_TOK},
    {18, 18, T_WP_MANUAL_SLOPE_TOK},
    {19, 19, T_WP_DEF_SURF_REFERENCE_PEG_TOK},
    {25, 25, T_WP_2ND_DTM_TOK},
    {26, 26, T_WP_REF_SHF_TOK},
    {27, 27, T_WP_BOX_SETOUT_TOK},
    {28, 28, T_WP_LOAD_DEFINED_TASK_TOK},
    {29, 29, T_WP_ADDITIONAL_LAYER_INFO_TOK},
    {30, 30, T_WP_REF_SHF_TOK},
    {31, 31, T_WP_MODES_AND_METHODS_TOK},
    {45, 48, T_WP_ROAD_JOBS_TOK},
    {49, 49, T_WP_SELECT_TNG_DIRECTION_TOK},
    {51, 51, T_WP_ED_EDIT_TOK},
    {52, 52, T_WP_DEFINE_WORK_TO_BE_DONE_TOK},
    {54, 54, T_WP_SLOPE_STAKEOUT_SETTINGS_TOK},
    {55, 55, T_WP_SLOPE_STAKEOUT_TYPES_TOK},
    {56, 56, T_WP_SHIFT_SETTINGS_TOK},
    {59, 59, T_WP_SAVE_TASK_TOK},
    {60, 60, T_WP_EDIT_TASK_TOK},
    {61, 61, T_WP_SELECT_INTERSECT_POINT_TOK},
    {63, 63, T_WP_COGO_CHOOSE_JOB_TOK},
    {70, 70, T_WP_COGO_DEFINE_LINE_SEGMENT_TOK},
    {73, 73, T_WP_ROAD_CONFIG_TOK},
};

// Gives NO_TOKEN for an id that neither the switch nor s_panels knows, for instance 53.
int GetTitleToken(int panelId)
{
    const ConfigContainerC& container = *ConfigContainerC::Instance();
    const ConfigI* config = container.GetActiveConfig();
    // Without an active configuration the COGO titles are those for roads.
    const bool isRail = config != nullptr && config->GetApplicationId() == RAIL_APPLICATION;
    const int type = container.GetActiveSetoutType();
    const auto found = std::ranges::find_if(
        s_tasks, [type](const TaskTitlesT& t) { return t.m_iStakeType == type || t.m_iCheckType == type; });
    // Both candidates are constants with static lifetime, so the reference stays good and no row
    // is copied.
    const TaskTitlesT& task = found != std::end(s_tasks) ? *found : s_noTask;
    switch (panelId) {
        case 10:
        case 20:
        case 21:
        case 22:
        case 23:
        case 24:
            // For s_noTask both titles are NO_TOKEN, and the DTM row holds the same title twice,
            // so there it makes no difference which side is taken.
            return type == task.m_iStakeType ? task.m_iStake : task.m_iCheck;
        case 13:
            return task.m_iExtras;
        case 32:
            return task.m_iDefine;
        case 33:
        case 34:
        case 35:
        case 36:
        case 37:
            return task.m_iSelect;
        case 50:
            return container.IsCheckSetoutActive() ? T_WP_CHECK_JOB_SELECTION_TOK : T_WP_STAKE_JOB_SELECTION_TOK;
        case 62:
            return isRail ? T_WP_COGO_RAIL_TOK : T_WP_COGO_ROAD_TOK;
        case 71:
            return isRail ? T_WP_DLS_COGO_RAIL_STORE_RESULTS_TOK : T_WP_DLS_COGO_ROAD_STORE_RESULTS_TOK;
        default:
            break;
    }
    const auto panel = std::ranges::find_if(
        s_panels, [panelId](const PanelT& p) { return panelId >= p.m_iFirst && panelId <= p.m_iLast; });
    return panel != std::end(s_panels) ? panel->m_iTitle : NO_TOKEN;
}

}  // namespace

// The reference is to a member that the next call overwrites; a caller that needs two titles at
// once has to copy the first.
const StringC& PanelInfoC::GetTitle(int panelId)
{
    // Emptied first, so that the text of the previous panel is not what remains if loading fails.
    m_strTitle = StringC();
    VERIFY(m_strTitle.LoadTxt(TEXTS, GetTitleToken(panelId)));
    return m_strTitle;
}

StringC PanelInfoViewEditC::GetNumStringlineStr() const
{
    return StringC(TEXTS, P_WP_VED_NUM_STRLINES_TOK);
}

// A missing layer counts as one without stringlines, so callers need no check of their own.
unsigned PanelInfoViewEditC::GetNumStringlines(const GMP::RefCountPtrC<RCL::LayerC>& layer) const
{
    return layer.IsNull() ? 0 : layer->GetStringlineCount(true);
}

// The layer is not looked at here: the prompt is the centre line text whatever is passed in.
StringC PanelInfoViewEditC::GetChainagePromptStr(const GMP::RefCountPtrC<RCL::LayerC>&) const
{
    return StringC(TEXTS, P_WP_ED_CENTRE_LINE_TOK);
}

StringC PanelInfoViewEditC::GetChainagePageStr(const GMP::RefCountPtrC<RCL::LayerC>&) const
{
    return StringC(TEXTS, TT_WP_ED_CENTRELINE_TOK);
}

// Returns a copy, which a later GetTitle cannot change. It is an empty string while there is no
// active configuration or the configuration has no panel info.
StringC GetDialogTitleStr(int dialogId)
{
    ConfigI* config = ConfigContainerC::Instance()->GetActiveConfig();
    PanelInfoC* panels = config == nullptr ? nullptr : config->GetPanelInfo();
    return panels == nullptr ? StringC() : panels->GetTitle(dialogId);
}

}  // namespace WP
