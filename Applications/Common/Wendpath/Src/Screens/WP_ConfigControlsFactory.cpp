/*
 * Creates the input control that belongs to the id of a road setting. Points, the scale factor and
 * the info text have their own functions; all other ids are looked up in the tables for check
 * boxes, distances and choices, in that order. The tables supply labels, ranges and list entries,
 * while the id put on the control is that of the setting. Some results depend on the sensor and
 * the jobs present at the time of the call. Each control is newly allocated and passes to the
 * caller, who hands it to a dialog or deletes it.
 */
#include "WP_ConfigControlsFactory.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_DataManagementPointCtrl.h"
#include "API_Assert.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_TextCtrl.h"
#include "TPI_Sensor.h"
#include "WP_ConfigContainer.h"
#include "WP_RoadConfigModel.h"
#include "WP_Tokens.h"

#include <algorithm>
#include <vector>

namespace WP {

namespace {

using C = RoadConfigModelC;

// Ties a yes/no setting to its label. A new row in the table is enough for CreateCtrl to make the
// check box.
struct CheckT {
    int m_iItem;
    int m_iLabel;
};

constexpr CheckT s_checks[] = {
    {C::MI_bBullsEyeNearestHalfMeter, P_WP_SWITCH_TO_BULLS_EYE_TOK},
    {C::MI_bBeepFaster, P_WP_BEEP_FASTER_TOK},
    {C::MI_bShowTangentPoint, P_WP_SHOW_TANGENT_POINTS_TOK},
    {C::MI_bExtendLine, P_WP_EXTEND_LINES_TOK},
    {C::MI_bApplyScaleFactor, P_WP_USE_SCALE_FACTOR_TOK},
    {C::MI_bForceInitialIntersection, P_WP_INITIALIZE_STRINGLINES_INTERSECT_TOK},
    {C::MI_bCalcChainAlongChord, P_WP_CALC_CHAINAGE_ALONG_CHORD_TOK},
    {C::MI_ShowPointIdInOffsets, P_WP_SHOW_POINT_ID_TOK},
    {C::MI_ShowStakeChainageInOffsets, P_WP_SHOW_CHAINAGE_TOK},
    {C::MI_bQualityCheck, P_WP_CHECK_DELTAS_TOK},
    {C::MI_bUseManualHeight, P_WP_USE_MANUAL_HEIGHT_TOK},
    {C::MI_bUpdateOnlyIsDistance, P_WP_UPDATE_IS_DISTANCE_TOK},
};

// Describes a distance input by its setting, label and permitted range.
struct DistanceT {
    int m_iItem;
    int m_iLabel;
    double m_dMin, m_dMax;
    bool m_bMayBeEmpty = false;  ///< without a limit
};

// An id must not appear in the check table as well, because that one is searched first. The height
// limits reach from -100 to 100, so either may lie above or below the design, whereas the other
// tolerances start at 0.001 and exclude zero. Limits marked true may be left empty; the automatic
// positioning tolerances need a value.
constexpr DistanceT s_distances[] = {
    {C::MI_dBeepStartDistance, P_WP_BEEP_START_DIST_TOK, 0.001, 500.0},
    {C::MI_dWorkingCorridor, P_WP_WORKING_CORRIDOR_TOK, 0.0, 10000.0, true},
    {C::MI_dChainCalcChordLength, P_WP_CHORD_LENGTH_TOK, 0.01, 9999.0},
    {C::MI_dChainageLimit, P_WP_CHK_CHAIN_TOL_TOK, 0.001, 100.0, true},
    {C::MI_dOffsetLimit, P_WP_CHK_OFFSET_TOL_TOK, 0.001, 100.0, true},
    {C::MI_dPositionLimit, P_WP_CHK_POSITION_LIMIT_TOK, 0.001, 100.0, true},
    {C::MI_dHeightLimitUp, P_WP_CHK_HEIGHT_PLUS_TOL_TOK, -100.0, 100.0, true},
    {C::MI_dHeightLimitDown, P_WP_CHK_HEIGHT_MINUS_TOL_TOK, -100.0, 100.0, true},
    {C::MI_dAutoPositLimit, P_WP_POS_POSITION_TOL_TOK, 0.001, 10.0},
    {C::MI_dAutoPositHgtLimit, P_WP_POS_HEIGHT_TOL_TOK, 0.001, 10.0},
    {C::MI_dAutoPositChainLimit, P_WP_POS_CHAIN_TOL_TOK, 0.001, 10.0},
    {C::MI_dAutoPositOffsetLimit, P_WP_POS_OFFSET_TOL_TOK, 0.001, 10.0},
};

// Pairs the text shown in a list with the value the entry stands for.
struct ChoiceT {
    int m_iText;
    int m_iValue;
};
struct ChoicesT {
    int m_iItem;
    int m_iLabel;
    // The entries appear in this order. The lists differ in length and one depends on the sensor,
    // so they are built at run time, unlike the constant tables above.
    std::vector<ChoiceT> m_choices;
};

bool HasLaserPointer()
{
    constexpr int laserPointer = 6;
    return TPI::Sensor()->HasFeature(laserPointer);
}

// Off is there for each sensor, so the list is never empty. The point and search entries need a
// laser pointer; without one, a setting that holds either of them has no matching entry.
std::vector<ChoiceT> GetLaserChoices()
{
    std::vector<ChoiceT> choices{{V_WP_LIST_LASER_OFF_TOK, LASER_Off}};
    if (HasLaserPointer()) {
        choices.push_back({V_WP_LIST_LASER_POINT_TOK, LASER_OnPoint});
        choices.push_back({V_WP_LIST_LASER_SEARCH_TOK, LASER_Search});
    }
    return choices;
}

// Builds the lists anew on each call, so the laser entries follow the sensor in use. The two
// orientation settings share a label but not their entries: the OPT list has two station entries
// and no sun, the GPS list has the sun and no station. MI_nAutoPositLayerOn is the laser setting,
// whatever its name suggests.
std::vector<ChoicesT> GetChoices()
{
    return {
        {C::MI_nOPTOrientateType,
         P_WP_ORIENTATE_TOK,
         {{V_WP_LIST_ORIENTATE_ALIGNMENT_TOK, ORIENTATE_Alignment},
          {V_WP_LIST_ORIENTATE_AT_STATION_TOK, ORIENTATE_AtStation},
          {V_WP_LIST_ORIENTATE_TOSTATION_TOK, ORIENTATE_Station},
          {V_WP_LIST_ORIENTATE_LASTPOINT_TOK, ORIENTATE_LastPoint},
          {V_WP_LIST_ORIENTATE_KNOWNPOINT_TOK, ORIENTATE_DesignPoint},
          {V_WP_LIST_ORIENTATE_POINT_TOK, ORIENTATE_Point},
          {V_WP_LIST_ORIENTATE_NORTH_TOK, ORIENTATE_North},
          {V_WP_LIST_ORIENTATE_ARROW_TOK, ORIENTATE_Arrow}}},
        {C::MI_nGPSOrientateType,
         P_WP_ORIENTATE_TOK,
         {{V_WP_LIST_ORIENTATE_ALIGNMENT_TOK, ORIENTATE_Alignment},
          {V_WP_LIST_ORIENTATE_LASTPOINT_TOK, ORIENTATE_LastPoint},
          {V_WP_LIST_ORIENTATE_KNOWNPOINT_TOK, ORIENTATE_DesignPoint},
          {V_WP_LIST_ORIENTATE_POINT_TOK, ORIENTATE_Point},
          {V_WP_LIST_ORIENTATE_NORTH_TOK, ORIENTATE_North},
          {V_WP_LIST_ORIENTATE_SUN_TOK, ORIENTATE_Sun},
          {V_WP_LIST_ORIENTATE_ARROW_TOK, ORIENTATE_Arrow}}},
        {C::MI_nStakeModeType,
         P_WP_STAKE_MODE_TOK,
         {{V_WP_LIST_STAKE_POLAR_TOK, STAKE_Polar}, {V_WP_LIST_STAKE_ORTHOGONAL_TOK, STAKE_Orthogonal}}},
        {C::MI_nBeepFasterDistType,
         P_WP_DIST_TO_USE_TOK,
         {{V_WP_BEEP_HEIGHT_TOK, BEEPDISTANCE_1D},
          {V_WP_BEEP_2D_TOK, BEEPDISTANCE_2D},
          {V_WP_BEEP_3D_TOK, BEEPDISTANCE_3D}}},
        {C::MI_nTangentType,
         P_WP_SHOW_TANG_PT_TOK,
         {{V_WP_HZ_TANG_PT_TOK, TANGPNT_Hz},
          {V_WP_VT_TANG_PT_TOK, TANGPNT_Vt},
          {V_WP_HZ_VT_TANG_PT_TOK, TANGPNT_Hz_Vt}}},
        {C::MI_nSlopeSignsType,
         P_WP_SLOPE_SIGNS_TOK,
         {{V_WP_LIST_SLOPESIGN_MATH_TOK, SLOPESI_Math},
          {V_WP_LIST_SLOPESIGN_REL_TOK, SLOPESI_Rel},
          {V_WP_LIST_SLOPESIGN_REL_FROM_TOK, SLOPESI_RelFrom}}},
        {C::MI_nExtendSlopesType,
         P_WP_EXTEND_SLOPES_TOK,
         {{V_WP_ROAD_CFG_EXPAND_SLP_YES_WARNING_TOK, SLOPEEXP_Yes_Warning},
          {V_WP_ROAD_CFG_EXPAND_SLP_YES_TOK, SLOPEEXP_Yes},
          {V_WP_ROAD_CFG_EXPAND_SLP_NO_TOK, SLOPEEXP_No}}},
        {C::MI_nQualityCheckType,
         P_WP_QUALITY_CHECK_TOK,
         {{V_WP_LIST_QUAL_CHOFFHT_TOK, QUAL_ChOffHt},
          {V_WP_LIST_QUAL_CHOFF_TOK, QUAL_ChOff},
          {V_WP_LIST_QUAL_POSHT_TOK, QUAL_PosHt},
          {V_WP_LIST_QUAL_POS_TOK, QUAL_Pos},
          {V_WP_LIST_QUAL_HT_TOK, QUAL_Ht}}},
        {C::MI_nAutoPositionType,
         P_WP_AUTO_POSITION_ON_AIM_POINT_TOK,
         {{V_WP_LIST_AUTOPOS_2D_TOK, AUTOPOS_2D},
          {V_WP_LIST_AUTOPOS_3D_TOK, AUTOPOS_3D},
          {V_WP_LIST_AUTOPOS_2DMEAS_TOK, AUTOPOS_2DMeas},
          {V_WP_LIST_AUTOPOS_ADV_TOK, AUTOPOS_Advanced}}},
        {C::MI_nAutoPositLayerOn, P_WP_LASER_TOK, GetLaserChoices()},
        {C::MI_nAutoPositIterationsMax,
         P_WP_MAX_ITERATION_TOK,
         {{V_WP_LIST_MAXITER_TWO_TOK, MAXITE_Two},
          {V_WP_LIST_MAXITER_THREE_TOK, MAXITE_Three},
          {V_WP_LIST_MAXITER_FOUR_TOK, MAXITE_Four},
          {V_WP_LIST_MAXITER_FIVE_TOK, MAXITE_Five},
          {V_WP_LIST_MAXITER_SIX_TOK, MAXITE_Six},
          {V_WP_LIST_MAXITER_SEVEN_TOK, MAXITE_Seven},
          {V_WP_LIST_MAXITER_EIGHT_TOK, MAXITE_Eight},
          {V_WP_LIST_MAXITER_NINE_TOK, MAXITE_Nine},
          {V_WP_LIST_MAXITER_TEN_TOK, MAXITE_Ten}}},
    };
}

GUI::BaseCtrlC* MakeChoice(const ChoicesT& choices)
{
    auto* line = new GUI::ComboLineCtrlC(choices.m_iItem, StringC(TEXTS, choices.m_iLabel), GUI::IC_ComboBox);
    for (const ChoiceT& choice : choices.m_choices) {
        // The value doubles as the id of the entry, so a selected id can be used as the setting's
        // value directly. AddItem is called inside VERIFY, which therefore has to evaluate its
        // argument in all builds.
        VERIFY(line->GetComboBoxInputCtrl()->AddItem(StringC(TEXTS, choice.m_iText), choice.m_iValue) != -1);
    }
    return line;
}

GUI::BaseCtrlC* MakeDistance(const DistanceT& distance)
{
    auto* line = new GUI::ComboLineCtrlC(distance.m_iItem, StringC(TEXTS, distance.m_iLabel), GUI::IC_Distance);
    // Minimum and maximum come straight from the row: a chord length, for example, may go from
    // 0.01 to 9999.0.
    line->GetDistanceInputCtrl()->SetRangeStd(distance.m_dMin, distance.m_dMax);
    line->SetEmptyAllowed(distance.m_bMayBeEmpty);
    return line;
}

GUI::BaseCtrlC* MakeScaleFactor()
{
    constexpr int decimals = 9;
    auto* line = new GUI::ComboLineCtrlC(C::MI_dScaleFactor, StringC(TEXTS, P_WP_SCALE_FACTOR_TOK), GUI::IC_Float);
    line->GetFloatInputCtrl()->SetDecimalPlaces(decimals);
    // A factor such as 0.999600123 fits the range and keeps its nine decimals; 2.0 is outside.
    line->GetFloatInputCtrl()->SetRange(0.5, 1.999999);
    return line;
}

// Serves both point settings, which differ in where the points come from. The orientation point is
// taken from the measurement job, the design point from the control data set, the data job or the
// measurement job, whichever applies first.
GUI::BaseCtrlC* MakePoint(int item)
{
    using JobsT = ABL::AppSystemInfoC;
    const bool isDesignPoint = item == C::MI_strDesignPoint;
    JobsT& jobs = *JobsT::Instance();
    GUI::ComboLineCtrlC* line = nullptr;
    // With a control data set in use the design point is chosen through its own control, which
    // needs no single job database.
    if (isDesignPoint && ConfigContainerC::Instance()->ControlDataSetUsed()) {
        line = new ABL::CdatPointSelectionCtrlC;
    } else {
        // If no data job is available, the design point falls back to the measurement job. For the
        // orientation point this is false from the start.
        const bool inDataJob = isDesignPoint && jobs.IsJobAvailable(JobsT::JM_DataJob);
        line =
            new ABL::DataManagementPointCtrlC(jobs.GetJobDatabase(inDataJob ? JobsT::JM_DataJob : JobsT::JM_MeasJob));
    }
    // Set here for both kinds of control, as neither was given an id or a label when it was
    // created.
    line->SetId(item);
    line->SetLabel(StringC(TEXTS, P_WP_ORIENT_TO_POINT_TOK));
    line->SetEmptyAllowed(true);
    line->SetEmpty();  // no point is chosen until the user does it
    return line;
}

GUI::BaseCtrlC* MakeIntersectionText()
{
    auto* text = new GUI::TextCtrlC(StringC(TEXTS, L_WP_INIT_STGINLINES_INTERSECT_INFO_TOK));
    // This id comes from the factory and not from the settings, since the text has no value to
    // store.
    text->SetId(ConfigControlsFactoryC::INTERSECTION_TEXT);
    // Keeps the cursor from stopping at a line that can't be edited.
    text->SetCtrlState(GUI::CS_FocusUnable);
    return text;
}

}  // namespace

GUI::BaseCtrlC* ConfigControlsFactoryC::CreateCtrl(int id)
{
    switch (id) {
        case C::MI_strDesignPoint:
        case C::MI_strOrientatePoint:
            return MakePoint(id);
        case C::MI_dScaleFactor:
            return MakeScaleFactor();
        case INTERSECTION_TEXT:
            return MakeIntersectionText();
        // Not an error yet: the tables below are still to be searched.
        default:
            break;
    }
    // The projection lets the search compare the id with a member of each row, and the end of the
    // table means not found.
    const auto check = std::ranges::find(s_checks, id, &CheckT::m_iItem);
    if (check != std::end(s_checks)) {
        auto* box = new GUI::CheckBoxCtrlC(StringC(TEXTS, check->m_iLabel));
        box->SetId(id);
        return box;
    }
    const auto distance = std::ranges::find(s_distances, id, &DistanceT::m_iItem);
    if (distance != std::end(s_distances)) {
        return MakeDistance(*distance);
    }
    // Has to be a named variable: the iterator found below points into it, and MakeChoice still
    // reads the entries through that iterator.
    const auto lists = GetChoices();
    const auto choices = std::ranges::find(lists, id, &ChoicesT::m_iItem);
    // An id found nowhere trips VERIFY and gives a null pointer, so callers have to be ready for
    // one.
    return VERIFY(choices != lists.end()) ? MakeChoice(*choices) : nullptr;
}

}  // namespace WP
