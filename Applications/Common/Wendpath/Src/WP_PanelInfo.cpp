/*
 * Finds the titles of the road panels and a few texts for the view and edit panels. A title is
 * looked up in two stages: panels that depend on the setout type, the check mode or the road or
 * rail application are handled first, the rest by a table of panel id ranges. Titles that follow
 * the setout type come from a second table with one row per type and one column per kind of title.
 * The token found is then loaded into a member string, to which the caller gets a reference.
 */
#include "WP_PanelInfo.h"

#include "API_Assert.h"
#include "RCL_Layer.h"
#include "WP_Config.h"
#include "WP_ConfigContainer.h"
#include "WP_Tokens.h"

namespace WP {

namespace {

/// Titles that depend on what is staked or, from 501, checked.
struct TypeTitlesT {
    int m_iSetoutType;
    int m_iTask;
    int m_iExtras;
    int m_iDefine;
    // NO_TOKEN in the layer and DTM rows, which have no title for selecting a line.
    int m_iSelect;
};
// Up to 506 a checking type is the staking type plus 500. Type 507 checks a DTM and has no staking
// row, which shifts the rest by one: 508 belongs to 7 and 509 to 8.
constexpr TypeTitlesT s_types[] = {
    {1, T_WP_STAKE_STRINGLINE_TOK, T_WP_EXTRA_STRINGLINE_TOK, T_WP_DEFINE_STRINGLINE_TASK_TOK,
     T_WP_SELECT_STRINGLINE_TOK},
    {2, T_WP_STAKE_SLOPE_TOK, T_WP_EXTRA_SLOPE_TOK, T_WP_DEFINE_SLOPE_TASK_TOK, T_WP_SELECT_SLOPE_TOK},
    {3, T_WP_STAKE_X_SLOPE_TOK, T_WP_EXTRA_XSLOPE_TOK, T_WP_DEFINE_X_SLOPE_TASK_TOK, T_WP_SELECT_X_SLOPE_TOK},
    {4, T_WP_STAKE_MANUAL_SLOPE_TOK, T_WP_EXTRA_SLOPE_TOK, T_WP_DEFINE_MANUAL_SLOPE_TASK_TOK,
     T_WP_SELECT_REFERENCE_LINE_TOK},
    {5, T_WP_STAKE_CROWN_TOK, T_WP_EXTRA_CROWN_TOK, T_WP_DEFINE_CROWN_TASK_TOK, T_WP_SELECT_CROWN_LINE_TOK},
    {6, T_WP_STAKE_LAYER_TOK, T_WP_EXTRA_LAYER_TOK, T_WP_DEFINE_LAYER_TASK_TOK, NO_TOKEN},
    {7, T_WP_STAKE_INDV_STRINGLINE_TOK, T_WP_EXTRA_INDV_STRINGLINE_TOK, T_WP_DEFINE_INDV_STRINGLINE_TASK_TOK,
     T_WP_SELECT_LOCAL_LINE_TOK},
    {8, T_WP_STAKE_INDIV_MANUAL_SLOPE_TOK, T_WP_EXTRA_SLOPE_TOK, T_WP_INDV_MANUAL_SLOPE_TASK_TOK,
     T_WP_SELECT_REFERENCE_LINE_TOK},
    {501, T_WP_CHECK_STRINGLINE_TOK, T_WP_EXTRA_STRINGLINE_TOK, T_WP_DEFINE_STRINGLINE_TASK_TOK,
     T_WP_SELECT_STRINGLINE_TOK},
    {502, T_WP_CHECK_SLOPE_TOK, T_WP_EXTRA_SLOPE_TOK, T_WP_DEFINE_SLOPE_TASK_TOK, T_WP_SELECT_SLOPE_TOK},
    {503, T_WP_CHECK_X_SLOPE_TOK, T_WP_EXTRA_XSLOPE_TOK, T_WP_DEFINE_X_SLOPE_TASK_TOK, T_WP_SELECT_X_SLOPE_TOK},
    {504, T_WP_CHECK_MANUAL_SLOPE_TOK, T_WP_EXTRA_SLOPE_TOK, T_WP_DEFINE_MANUAL_SLOPE_TASK_TOK,
     T_WP_SELECT_REFERENCE_LINE_TOK},
    {505, T_WP_CHECK_CROWN_TOK, T_WP_EXTRA_CROWN_TOK, T_WP_DEFINE_CROWN_TASK_TOK, T_WP_SELECT_CROWN_LINE_TOK},
    {506, T_WP_CHECK_LAYER_TOK, T_WP_EXTRA_LAYER_TOK, T_WP_DEFINE_LAYER_TASK_TOK, NO_TOKEN},
    {507, T_WP_CHECK_DTM_TOK, T_WP_EXTRA_DTM_TOK, T_WP_DEFINE_DTM_TASK_TOK, NO_TOKEN},
    {508, T_WP_CHECK_INDV_STRINGLINE_TOK, T_WP_EXTRA_INDV_STRINGLINE_TOK, T_WP_DEFINE_INDV_STRINGLINE_TASK_TOK,
     T_WP_SELECT_LOCAL_LINE_TOK},
    {509, T_WP_CHECK_INDIV_MANUAL_SLOPE_TOK, T_WP_EXTRA_SLOPE_TOK, T_WP_INDV_MANUAL_SLOPE_TASK_TOK,
     T_WP_SELECT_REFERENCE_LINE_TOK},
};

// The column is a pointer to member, so one search serves all four kinds of title. For example,
// m_iSelect with type 5 gives T_WP_SELECT_CROWN_LINE_TOK.
int GetTypeToken(int TypeTitlesT::*column, int setoutType)
{
    const auto row = std::ranges::find(s_types, setoutType, &TypeTitlesT::m_iSetoutType);
    if (row != std::end(s_types)) {
        return (*row).*column;
    }
    // The extras panel is expected to be asked for only with a type in the table. For an unlisted
    // type, the define title falls back to a general text and the others to NO_TOKEN.
    VERIFY(column != &TypeTitlesT::m_iExtras);
    return column == &TypeTitlesT::m_iDefine ? int(T_WP_DEFINE_TOK) : NO_TOKEN;
}

int GetTitleToken(int panelId)
{
    const ConfigContainerC& container = *ConfigContainerC::Instance();
    const int type = container.GetActiveSetoutType();
    const ConfigI* config = container.GetActiveConfig();
    // Without an active configuration the road titles are used.
    const bool rail = config != nullptr && config->GetApplicationId() == 12050;
    // Panels whose title depends on the current state return from this switch. An id handled here
    // never reaches the table below, so adding it there would have no effect.
    switch (panelId) {
        case 10:
        case 20:
        case 22:
        case 23:
        case 24:
            return GetTypeToken(&TypeTitlesT::m_iTask, type);
        case 13:
            return GetTypeToken(&TypeTitlesT::m_iExtras, type);
        case 32:
            return GetTypeToken(&TypeTitlesT::m_iDefine, type);
        case 50:
            return container.IsCheckSetoutActive() ? T_WP_CHECK_JOB_SELECTION_TOK : T_WP_STAKE_JOB_SELECTION_TOK;
        case 62:
            return rail ? T_WP_COGO_RAIL_TOK : T_WP_COGO_ROAD_TOK;
        case 71:
            return rail ? T_WP_DLS_COGO_RAIL_STORE_RESULTS_TOK : T_WP_DLS_COGO_ROAD_STORE_RESULTS_TOK;
        default:
            break;
    }
    struct PanelT {
        int m_iFirst;
        int m_iLast;
        int m_iToken;
    };
    // Marks table rows whose title depends on the setout type. It must differ from the token of
    // every other row, or that row would be resolved by type as well.
    static constexpr int SELECT = -1;
    // Both ends of a range are inclusive and the ranges don't overlap, so the order of the rows
    // doesn't affect the result.
    static constexpr PanelT panels[] = {
        {1, 9, T_WP_ROAD_CONFIG_TOK},
        {11, 11, 5829},
        {12, 12, T_WP_DEFINE_INFO_DISPLAY_TOK},
        {14, 14, T_WP_DTM_HEIGHTS_TOK},
        {15, 15, T_WP_ROAD_OBJECT_WIZARD_SELECT_TOK},
        {16, 16, 5829},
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
        {33, 37, SELECT},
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
    const auto panel = std::ranges::find_if(
        panels, [panelId](const PanelT& p) { return panelId >= p.m_iFirst && panelId <= p.m_iLast; });
    // Gaps between the ranges are allowed: panel 21, for instance, is in neither the switch nor
    // the table and gets NO_TOKEN.
    if (panel == std::end(panels)) {
        return NO_TOKEN;
    }
    // Panel 34 lies in 33 to 37 and so takes the select column: with type 2 that is
    // T_WP_SELECT_SLOPE_TOK.
    return panel->m_iToken == SELECT ? GetTypeToken(&TypeTitlesT::m_iSelect, type) : panel->m_iToken;
}

}  // namespace

// The reference returned is to a member that the next call overwrites, so a caller who needs two
// titles at once must copy the first.
const StringC& PanelInfoC::GetTitle(int panelId)
{
    m_strTitle = StringC();
    VERIFY(m_strTitle.LoadTxt(TEXTS, GetTitleToken(panelId)));
    return m_strTitle;
}

StringC PanelInfoViewEditC::GetNumStringlineStr() const
{
    return StringC(TEXTS, P_WP_VED_NUM_STRLINES_TOK);
}

unsigned PanelInfoViewEditC::GetNumStringlines(const GMP::RefCountPtrC<RCL::LayerC>& layer) const
{
    // A null layer counts as having no stringlines.
    return layer.IsNull() ? 0 : layer->GetStringlineCount(true);
}

// The layer isn't used: this prompt and the page name below are the same for every layer, and null
// is accepted.
StringC PanelInfoViewEditC::GetChainagePromptStr(const GMP::RefCountPtrC<RCL::LayerC>&) const
{
    return StringC(TEXTS, P_WP_ED_CENTRE_LINE_TOK);
}

StringC PanelInfoViewEditC::GetChainagePageStr(const GMP::RefCountPtrC<RCL::LayerC>&) const
{
    return StringC(TEXTS, TT_WP_ED_CENTRELINE_TOK);
}

}  // namespace WP
