/*
 * Registers the names of the application's text tokens for as long as the module is loaded. One
 * static object does both halves: its constructor hands over the table, its destructor withdraws
 * it. The table, the range passed on and the check below it all hang on the last token.
 */
#include "PBR_Tokens.h"

#include "API_String.h"
#include "API_Text.h"

namespace PBR {
namespace {

// The position in this table is the token's number, so the order must be that of the token
// declarations.
const StringC NAMES[] = {
    L"EPHK_PBR_APP_NAME_LIST",
    L"EPMM_PBR_APP_NAME_MENU",
    L"T_PBR_VERTICAL_PLUMB",
    L"M_PBR_NO_ATR",
    L"L_PBR_AUTO_START",
    L"L_PBR_AUTO_STOP",
    L"P_PBR_SEND_MESSAGE",
    L"P_PBR_BEEP",
    L"P_PBR_BEEP_DISTANCE",
    L"P_PBR_INTERVAL",
    L"I_PBR_PRISM_ERROR",
    L"M_PBR_NO_FREE_SPACE",
    L"K_PBR_ZENITH",
    L"P_PBR_COORD_X",
    L"P_PBR_COORD_Y",
    L"P_PBR_COORD_Z",
    L"P_PBR_DELTA_X",
    L"P_PBR_DELTA_Y",
    L"P_PBR_DELTA_Z",
    L"M_PBR_USE_LATEST_REFERENCE",
    L"P_PBR_STORE_TO_JVQ",
    L"I_PBR_POINT_STORED",
    L"I_PBR_POINT_OUT_TOLERANCE",
    L"I_PBR_POINT_CALCULATED",
    L"K_PBR_AUTO",
    L"T_PBR_POSITION_MENU",
    L"L_PBR_DEFINE_POSITION",
    L"P_PBR_POSITION_CURRENT_SETUP",
    L"P_PBR_POSITION_PT_MEASJOB",
    L"P_PBR_POSITION_PT_DATAJOB",
    L"P_PBR_POSITION_REFERENCEPT",
    L"L_PBR_HLP_CQCFG",
    L"P_PBR_MEAS_TWO_FACES",
    L"MT_PBR_POSIT_ZENITH",
    L"MT_PBR_POSIT_REFERENCE",
    L"M_RESTORE_APP",
    L"P_PBR_MEAS_TIME",
    L"P_PBR_NEXT_MEAS_TIME",
    L"P_PBR_REFERENCE",
    L"P_PBR_REFERENCE_X",
    L"P_PBR_REFERENCE_Z",
    L"P_PBR_REFERENCE_Y",
    L"P_PBR_POSITION_PT_DATASETJOBS",
    L"TT_PBR_QUALITY",
    L"T_PBR_AUTO_ENABLED",
    L"P_PBR_AFFIX_TYPE",
    L"V_PBR_AFFIX_NONE",
    L"V_PBR_AFFIX_PREFIX",
    L"V_PBR_AFFIX_SUFFIX",
    L"P_PBR_AFFIX_NAME",
    L"M_PBR_POSITION_DIFF",
    L"I_PBR_MEASURE_FAILED",
    L"T_PBR_SECOND_FACE",
    L"I_PBR_SECOND_FACE",
    L"M_PBR_NO_TOTAL_STATION",
    L"M_PBR_NO_STATION",
    L"I_PBR_LOG_NOT_WRITTEN",
    L"I_PBR_STORED_ALREADY",
};
// Compares the number of entries only: a missing name stops the build, two swapped names do not.
static_assert(std::size(NAMES) == I_PBR_STORED_ALREADY + 1);

/// A text that a language file lacks shows its name in a readable form.
struct RegistrationT {
    RegistrationT() { API::RegisterTexts(AT_AppId, 0, I_PBR_STORED_ALREADY, NAMES); }
    ~RegistrationT() { API::WithdrawTexts(AT_AppId); }
};
// Must stay below NAMES: statics of one file are built from top to bottom and destroyed in
// reverse, so the table is ready at registration and still there at withdrawal.
const RegistrationT g_registration;

}  // namespace
}  // namespace PBR
