/*
 * Describes how values are labelled and formatted, and helps with showing slopes. One constant
 * table ties a value id to its text tokens and its input format, and FindValueLine is the way into
 * it from outside, handing out a pointer to the row or null. The two slope helpers do not use the
 * table: one tells slope items whose value is an angle from those whose value is not, the other
 * turns an angle from the vertical into a tangent. Nothing here changes after start, so the
 * functions depend on their arguments alone.
 */
#include "WP_ValueLines.h"

#include "API_HostTexts.h"
#include "GUI_ComboLineCtrl.h"
#include "WP_SetoutItem.h"
#include "WP_Tokens.h"

#include <algorithm>
#include <cmath>

namespace WP {

namespace {

// A row holds the value id, two text tokens and the format the value is shown with. The format
// must suit what the value holds: names need IC_String, chainages IC_Chainage, and slopes use
// IC_Slope, IC_Grade2 or IC_Float depending on the item. NO_TOKEN in the second column marks rows
// that have no token of the first kind, as with the items of the second line, so code using that
// column must allow for it. Two ids may share their tokens, as MVI_DefSta and MVI_DefStaShown do,
// so a token does not lead back to one id.
constexpr ValueLineT s_lines[] = {
    {MVI_NamTskDtm, V_WP_NAM_TSK_DTM_TOK, P_WP_NAM_TSK_DTM_TOK, GUI::IC_String},
    {MVI_NamSelDtm, V_WP_NAM_DTM_TOK, P_WP_NAM_DTM_TOK, GUI::IC_String},
    {MVI_ActHgtDtm, V_WP_ACT_HGT_DTM_TOK, P_WP_ACT_HGT_DTM_TOK, GUI::IC_Distance},
    {MVI_ActVosPntDtm, V_WP_ACT_VOS_PNT_DTM_TOK, P_WP_ACT_VOS_PNT_DTM_TOK, GUI::IC_Distance},
    {MVI_ActDirFlwDtm, V_WP_ACT_DIR_FLW_DTM_TOK, P_WP_ACT_DIR_FLW_DTM_TOK, GUI::IC_AngleHz},
    {MVI_ActRatFlwDtm, V_WP_ACT_RAT_FLW_DTM_TOK, P_WP_ACT_RAT_FLW_DTM_TOK, GUI::IC_Slope},
    {MVI_Nam2ndDtm, V_WP_NAM_2ND_DTM_TOK, P_WP_NAM_2ND_DTM_TOK, GUI::IC_String},
    {MVI_Hgt2ndDtm, V_WP_ACT_HGT_2ND_DTM_TOK, P_WP_ACT_HGT_2ND_DTM_TOK, GUI::IC_Distance},
    {MVI_DelHgt2ndDtm, V_WP_ACT_VOS_PNT_2ND_DTM_TOK, P_WP_ACT_VOS_PNT_2ND_DTM_TOK, GUI::IC_Distance},
    {MVI_ActDirFlw2ndDtm, V_WP_ACT_DIR_FLW_2ND_DTM_TOK, P_WP_ACT_DIR_FLW_2ND_DTM_TOK, GUI::IC_AngleHz},
    {MVI_ActRatFlw2ndDtm, V_WP_ACT_RAT_FLW_2ND_DTM_TOK, P_WP_ACT_RAT_FLW_2ND_DTM_TOK, GUI::IC_Slope},
    {MVI_DefSta, V_WP_DEF_STA_TOK, P_WP_DEF_STA_TOK, GUI::IC_Chainage},
    {MVI_DefStaShown, V_WP_DEF_STA_TOK, P_WP_DEF_STA_TOK, GUI::IC_Chainage},
    {MVI_ActSta, V_WP_ACT_STA_TOK, P_WP_ACT_STA_TOK, GUI::IC_Chainage},
    {MVI_DefStaInc, V_WP_DEF_STA_INC_TOK, P_WP_DEF_STA_INC_TOK, GUI::IC_Distance},
    {MVI_ActHosPntCtl, V_WP_ACT_HOS_PNT_CTL_TOK, P_WP_ACT_HOS_PNT_CTL_TOK, GUI::IC_Distance},
    {MVI_ActVosPntCtl, V_WP_ACT_VOS_PNT_CTL_TOK, P_WP_ACT_VOS_PNT_CTL_TOK, GUI::IC_Distance},
    {MVI_DelSta, V_WP_DEL_STA_TOK, P_WP_DEL_STA_TOK, GUI::IC_Distance},
    {MVI_ActTngCtl, V_WP_ACT_TNG_CTL_TOK, P_WP_ACT_TNG_CTL_TOK, GUI::IC_AngleHz},
    {MVI_ActHgtCtl, V_WP_ACT_HGT_CTL_TOK, P_WP_ACT_HGT_CTL_TOK, GUI::IC_Distance},
    {MVI_ActRadCtl, V_WP_ACT_RAD_CTL_TOK, P_WP_ACT_RAD_CTL_TOK, GUI::IC_Distance},
    {MVI_DelStaNeaHzTng, V_WP_DEL_STA_NEA_TNG_TOK, P_WP_DEL_STA_NEA_TNG_TOK, GUI::IC_Distance},
    {MVI_DelStaNeaVtTng, V_WP_DEL_STA_NEA_VT_TNG_TOK, P_WP_DEL_STA_NEA_VT_TNG_TOK, GUI::IC_Distance},
    {MVI_ActRatXslCtl, V_WP_ACT_RAT_XSL_CTL_TOK, P_WP_ACT_RAT_XSL_CTL_TOK, GUI::IC_Grade2},
    {MVI_ActTypCtl, V_WP_ACT_TYP_CTL_TOK, P_WP_ACT_TYP_CTL_TOK, GUI::IC_String},
    {MVI_ActSqrVosPntCtl, V_WP_ACT_SQR_VOS_PNT_CTL_TOK, P_WP_ACT_SQR_VOS_PNT_CTL_TOK, GUI::IC_Distance},
    {MVI_ActVtlLenPntCtl, V_WP_ACT_VTL_LEN_PNT_CTL_TOK, P_WP_ACT_VTL_LEN_PNT_CTL_TOK, GUI::IC_Distance},
    {MVI_HgtNeaVtTng, V_WP_ACT_HGT_END_VTL_PNT_TOK, P_WP_ACT_HGT_END_VTL_PNT_TOK, GUI::IC_Distance},
    {MVI_DelHgtNeaVtTng, V_WP_DEL_HGT_END_VTL_PNT_TOK, P_WP_DEL_HGT_END_VTL_PNT_TOK, GUI::IC_Distance},
    {MVI_ActVosPntCtlCF, V_WP_ACT_VOS_PNT_CTL_CF_TOK, P_WP_ACT_VOS_PNT_CTL_CF_TOK, GUI::IC_Distance},
    {MVI_DefEst, V_WP_DEF_EST_TOK, P_WP_DEF_EST_TOK, GUI::IC_Distance},
    {MVI_DefNor, V_WP_DEF_NOR_TOK, P_WP_DEF_NOR_TOK, GUI::IC_Distance},
    {MVI_DefHgt, V_WP_DEF_HGT_TOK, P_WP_DEF_HGT_TOK, GUI::IC_Distance},
    {MVI_ActDirPntDefPnt, V_WP_ACT_DIR_PNT_DEF_PNT_TOK, P_WP_ACT_DIR_PNT_DEF_PNT_TOK, GUI::IC_AngleHz},
    {MVI_ActDstPntDefPnt, V_WP_ACT_DST_PNT_DEF_PNT_TOK, P_WP_ACT_DST_PNT_DEF_PNT_TOK, GUI::IC_Distance},
    {MVI_DesEst, V_WP_DES_EST_TOK, P_WP_DES_EST_TOK, GUI::IC_Distance},
    {MVI_DesNor, V_WP_DES_NOR_TOK, P_WP_DES_NOR_TOK, GUI::IC_Distance},
    {MVI_DesHgt, V_WP_DES_HGT_TOK, P_WP_DES_HGT_TOK, GUI::IC_Distance},
    {MVI_ActEst, V_WP_ACT_EST_TOK, P_WP_ACT_EST_TOK, GUI::IC_Distance},
    {MVI_ActNor, V_WP_ACT_NOR_TOK, P_WP_ACT_NOR_TOK, GUI::IC_Distance},
    {MVI_ActHgt, V_WP_ACT_HGT_TOK, P_WP_ACT_HGT_TOK, GUI::IC_Distance},
    {MVI_NamTskCrn, V_WP_NAM_TSK_CRN_TOK, P_WP_NAM_TSK_CRN_TOK, GUI::IC_String},
    {MVI_ActLirPntCrn, V_WP_ACT_LIR_PNT_CRN_TOK, P_WP_ACT_LIR_PNT_CRN_TOK, GUI::IC_String},
    {MVI_NamCrnStlMid, V_WP_NAM_CRN_STL_MID_TOK, P_WP_NAM_CRN_STL_MID_TOK, GUI::IC_String},
    {MVI_ActRatXslCrnLft, V_WP_ACT_RAT_XSL_CRN_LFT_TOK, P_WP_ACT_RAT_XSL_CRN_LFT_TOK, GUI::IC_Grade2},
    {MVI_ActRatXslCrnRht, V_WP_ACT_RAT_XSL_CRN_RHT_TOK, P_WP_ACT_RAT_XSL_CRN_RHT_TOK, GUI::IC_Grade2},
    {MVI_ActRatXslCrn, V_WP_ACT_RAT_XSL_CRN_TOK, P_WP_ACT_RAT_XSL_CRN_TOK, GUI::IC_Grade2},
    {MVI_DelVosPntXslLft, V_WP_DEL_VOS_PNT_XSL_LFT_TOK, P_WP_DEL_VOS_PNT_XSL_LFT_TOK, GUI::IC_Distance},
    {MVI_DelVosPntXslRht, V_WP_DEL_VOS_PNT_XSL_RHT_TOK, P_WP_DEL_VOS_PNT_XSL_RHT_TOK, GUI::IC_Distance},
    {MVI_ActVosPntXslLft, V_WP_ACT_VOS_PNT_XSL_LFT_TOK, P_WP_ACT_VOS_PNT_XSL_LFT_TOK, GUI::IC_Distance},
    {MVI_ActVosPntXslRht, V_WP_ACT_VOS_PNT_XSL_RHT_TOK, P_WP_ACT_VOS_PNT_XSL_RHT_TOK, GUI::IC_Distance},
    {MVI_ActVosPntCrn, V_WP_ACT_VOS_PNT_CRN_TOK, P_WP_ACT_VOS_PNT_CRN_TOK, GUI::IC_Distance},
    {MVI_ActHosPntCrnStlMid, V_WP_ACT_HOS_PNT_CRN_STL_MID_TOK, P_WP_ACT_HOS_PNT_CRN_STL_MID_TOK, GUI::IC_Distance},
    {MVI_ActVosPntCrnStlMid, V_WP_ACT_VOS_PNT_CRN_STL_MID_TOK, P_WP_ACT_VOS_PNT_CRN_STL_MID_TOK, GUI::IC_Distance},
    {MVI_ActWidXslLft, V_WP_ACT_WID_XSL_LFT_TOK, P_WP_ACT_WID_XSL_LFT_TOK, GUI::IC_Distance},
    {MVI_ActWidXslRht, V_WP_ACT_WID_XSL_RHT_TOK, P_WP_ACT_WID_XSL_RHT_TOK, GUI::IC_Distance},
    {MVI_NamLay, V_WP_NAM_LAY_TOK, P_WP_NAM_LAY_TOK, GUI::IC_String},
    {MVI_NamTskLay, V_WP_NAM_TSK_LAY_TOK, P_WP_NAM_TSK_LAY_TOK, GUI::IC_String},
    {MVI_ActHosPntLay, V_WP_ACT_HOS_PNT_LAY_TOK, P_WP_ACT_HOS_PNT_LAY_TOK, GUI::IC_Distance},
    {MVI_ActVosPntLay, V_WP_ACT_VOS_PNT_LAY_TOK, P_WP_ACT_VOS_PNT_LAY_TOK, GUI::IC_Distance},
    {MVI_NamTskSlp, V_WP_NAM_TSK_SLP_TOK, P_WP_NAM_TSK_SLP_TOK, GUI::IC_String},
    {MVI_NamHng, V_WP_NAM_HNG_TOK, P_WP_NAM_HNG_TOK, GUI::IC_String},
    {MVI_Nam2nd, V_WP_NAM_2ND_TOK, P_WP_NAM_2ND_TOK, GUI::IC_String},
    {MVI_ActHosPntSlp, V_WP_ACT_HOS_PNT_SLP_TOK, P_WP_ACT_HOS_PNT_SLP_TOK, GUI::IC_Distance},
    {MVI_ActVosPntSlp, V_WP_ACT_VOS_PNT_SLP_TOK, P_WP_ACT_VOS_PNT_SLP_TOK, GUI::IC_Distance},
    {MVI_ActVosPntSlpRai, V_WP_ACT_VOS_PNT_SLP_RAI_TOK, P_WP_ACT_VOS_PNT_SLP_RAI_TOK, GUI::IC_Distance},
    {MVI_ActHosPntHng, V_WP_ACT_HOS_PNT_HNG_TOK, P_WP_ACT_HOS_PNT_HNG_TOK, GUI::IC_Distance},
    {MVI_ActVosPntHng, V_WP_ACT_VOS_PNT_HNG_TOK, P_WP_ACT_VOS_PNT_HNG_TOK, GUI::IC_Distance},
    {MVI_ActHosPnt2nd, V_WP_ACT_HOS_PNT_2ND_TOK, P_WP_ACT_HOS_PNT_2ND_TOK, GUI::IC_Distance},
    {MVI_ActVosPnt2nd, V_WP_ACT_VOS_PNT_2ND_TOK, P_WP_ACT_VOS_PNT_2ND_TOK, GUI::IC_Distance},
    {MVI_ActRatSlp, V_WP_ACT_RAT_SLP_TOK, P_WP_ACT_RAT_SLP_TOK, GUI::IC_Slope},
    {MVI_ActSlpDstPntHng, V_WP_ACT_SLP_DST_PNT_HNG_TOK, P_WP_ACT_SLP_DST_PNT_HNG_TOK, GUI::IC_Distance},
    {MVI_ActRatSlpGon, V_WP_ACT_RAT_SLP_GON_TOK, P_WP_ACT_RAT_SLP_GON_TOK, GUI::IC_Float},
    {MVI_ActRatSlpDeg, V_WP_ACT_RAT_SLP_DEG_TOK, P_WP_ACT_RAT_SLP_DEG_TOK, GUI::IC_Float},
    {MVI_ActRatSlpPct, V_WP_ACT_RAT_SLP_PCT_TOK, P_WP_ACT_RAT_SLP_PCT_TOK, GUI::IC_Float},
    {MVI_ActRatSlpPntHng, V_WP_ACT_RAT_SLP_PNT_HNG_TOK, P_WP_ACT_RAT_SLP_PNT_HNG_TOK, GUI::IC_Slope},
    {MVI_DefHgtTrv, V_WP_DEF_HGT_TRV_TOK, P_WP_DEF_HGT_TRV_TOK, GUI::IC_Distance},
    {MVI_DelHosPntStk, V_WP_DEL_HOS_PNT_STK_TOK, P_WP_DEL_HOS_PNT_STK_TOK, GUI::IC_Distance},
    {MVI_DelVosPntStk, V_WP_DEL_VOS_PNT_STK_TOK, P_WP_DEL_VOS_PNT_STK_TOK, GUI::IC_Distance},
    {MVI_StlActHosPntRef, V_WP_STL_ACT_HOS_PNT_REF_TOK, P_WP_STL_ACT_HOS_PNT_REF_TOK, GUI::IC_Distance},
    {MVI_StlActVosPntRef, V_WP_STL_ACT_VOS_PNT_REF_TOK, P_WP_STL_ACT_VOS_PNT_REF_TOK, GUI::IC_Distance},
    {MVI_DefOff, V_WP_DEF_HOS_STK_REF_TOK, P_WP_DEF_HOS_STK_REF_TOK, GUI::IC_Distance},
    {MVI_DefHgtDif, V_WP_DEF_VOS_STK_REF_TOK, P_WP_DEF_VOS_STK_REF_TOK, GUI::IC_Distance},
    {MVI_StlNamRef, V_WP_STL_NAM_REF_TOK, P_WP_STL_NAM_REF_TOK, GUI::IC_String},
    {MVI_NamTskStl, V_WP_NAM_TSK_STL_TOK, P_WP_NAM_TSK_STL_TOK, GUI::IC_String},
    {MVI_ActDirPntDefTng, V_WP_ACT_ANGLE_TO_ALGN_TOK, P_WP_ACT_ANGLE_TO_ALGN_TOK, GUI::IC_Angle},
    {MVI_StlActVosPntRefCF, V_WP_STL_ACT_VOS_PNT_REF_CF_TOK, P_WP_STL_ACT_VOS_PNT_REF_CF_TOK, GUI::IC_Distance},
    {MVI_NamTskXsl, V_WP_NAM_TSK_XSL_TOK, P_WP_NAM_TSK_XSL_TOK, GUI::IC_String},
    {MVI_NamStlLft, V_WP_NAM_STL_LFT_TOK, P_WP_NAM_STL_LFT_TOK, GUI::IC_String},
    {MVI_NamStlRht, V_WP_NAM_STL_RHT_TOK, P_WP_NAM_STL_RHT_TOK, GUI::IC_String},
    {MVI_ActRatXsl, V_WP_ACT_RAT_XSL_TOK, P_WP_ACT_RAT_XSL_TOK, GUI::IC_Grade2},
    {MVI_ActRefXsl, V_WP_ACT_REF_XSL_TOK, P_WP_ACT_REF_XSL_TOK, GUI::IC_String},
    {MVI_XslActHosPntRef, V_WP_XSL_ACT_HOS_PNT_REF_TOK, P_WP_XSL_ACT_HOS_PNT_REF_TOK, GUI::IC_Distance},
    {MVI_ActHosPntXsl, V_WP_XSL_ACT_HOS_PNT_XSL_TOK, P_WP_XSL_ACT_HOS_PNT_XSL_TOK, GUI::IC_Distance},
    {MVI_XslActVosPntRef, V_WP_XSL_ACT_VOS_PNT_REF_TOK, P_WP_XSL_ACT_VOS_PNT_REF_TOK, GUI::IC_Distance},
    {MVI_ActVosPntXsl, V_WP_XSL_ACT_VOS_PNT_XSL_TOK, P_WP_XSL_ACT_VOS_PNT_XSL_TOK, GUI::IC_Distance},
    {MVI_ActHosPntStlLft, V_WP_ACT_HOS_PNT_STL_LFT_TOK, P_WP_ACT_HOS_PNT_STL_LFT_TOK, GUI::IC_Distance},
    {MVI_ActHosPntStlRht, V_WP_ACT_HOS_PNT_STL_RHT_TOK, P_WP_ACT_HOS_PNT_STL_RHT_TOK, GUI::IC_Distance},
    {MVI_ActVosPntStlLft, V_WP_ACT_VOS_PNT_STL_LFT_TOK, P_WP_ACT_VOS_PNT_STL_LFT_TOK, GUI::IC_Distance},
    {MVI_ActVosPntStlRht, V_WP_ACT_VOS_PNT_STL_RHT_TOK, P_WP_ACT_VOS_PNT_STL_RHT_TOK, GUI::IC_Distance},
    {MVI_ActSosPnt, V_WP_ACT_SOS_PNT_TOK, P_WP_ACT_SOS_PNT_TOK, GUI::IC_Distance},
    {MVI_SquareSlopeDist, V_WP_SQUARE_SLOPE_DIST_TOK, P_WP_SQUARE_SLOPE_DIST_TOK, GUI::IC_Distance},
    {MVI_WidXsl, V_WP_ACT_WID_XSL_TOK, P_WP_ACT_WID_XSL_TOK, GUI::IC_Distance},
    {MVI_ActXslHgtDif, V_WP_ACT_XLS_HGT_DIF_TOK, P_WP_ACT_XLS_HGT_DIF_TOK, GUI::IC_Distance},
    {MVI_3DCoordQuality, V_WP_QUALITY_3D_TOK, HT_Quality3D, GUI::IC_String},
    {MVI_Nam2ndLine, NO_TOKEN, P_WP_2ND_LINE_TOK, GUI::IC_String},
    {MVI_ActSta2ndLine, NO_TOKEN, P_WP_2ND_LINE_CHAINAGE_TOK, GUI::IC_Chainage},
    {MVI_ActHosPnt2ndLine, NO_TOKEN, P_WP_2ND_LINE_HZ_OFFSET_TOK, GUI::IC_Distance},
    {MVI_ActVosPnt2ndLine, NO_TOKEN, P_WP_2ND_LINE_HGT_DIFFERENCE_TOK, GUI::IC_Distance},
};

}  // namespace

// Returns the row itself and not a copy. The table is static and constant, so the pointer stays
// valid for the whole run and must not be deleted. An id without a row gives null, which callers
// have to check before reading a token or format. MVI_DelSta, for example, leads to the row with
// V_WP_DEL_STA_TOK and IC_Distance, while MVI_ActRatFlwManDtm has no row and gives null.
const ValueLineT* FindValueLine(int item)
{
    // The rows are not sorted by id, so the search goes through them from the top and a new row
    // may be put anywhere. It stops at the first match: a second row with the same id would never
    // be found.
    const auto line = std::ranges::find(s_lines, item, &ValueLineT::m_iItem);
    // The search on a plain array yields a pointer, which is why it can be returned as it is. The
    // end pointer lies behind the last row and must not leave this function, so it is exchanged
    // for null.
    return line == std::end(s_lines) ? nullptr : line;
}

// Meant for items that hold a slope. It works by exclusion, so an id that has nothing to do with
// slopes also gives true, and the caller has to know beforehand that the item is one.
// MVI_ActRatSlp gives true, MVI_ActRatFlwDtm false, although both rows use IC_Slope: the format
// alone does not tell the two kinds apart.
bool IsSlopeAngle(int item)
{
    // A new slope item whose value is not an angle has to be added here, or it will be treated as
    // one.
    return item != MVI_ActRatFlwDtm && item != MVI_ActRatFlw2ndDtm && item != MVI_ActRatFlwManDtm;
}

// Expects a defined angle in radians, counted from the vertical, and returns rise over run. A
// level line, at half of pi, gives 0; a quarter of pi gives 1, and three quarters of pi, which
// points below the horizon, gives -1. An angle of about 1.107 leaves 0.464 above the horizon and
// so gives 0.5, a rise of one in two.
double GetSlopeTangent(double angleFromVertical)
{
    // The arc cosine of 0 is half of pi, the angle of a level line.
    const double level = std::acos(0.0);
    // Subtracting first turns the angle from the vertical into one from the horizon, positive
    // upwards. Close to the vertical the result grows without a useful bound: for an angle of 0 it
    // is a huge but finite number, since half of pi has no exact double.
    return std::tan(level - angleFromVertical);
}

}  // namespace WP
