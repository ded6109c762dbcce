/*
 * Turns a message number into the type, text and buttons of a message box. The constructor
 * searches a constant table for the number and formats the token's text with two arguments; Show
 * later hands the stored values to the GUI without another lookup.
 */
#include "WPT_MsgDef.h"

#include "API_Assert.h"
#include "GUI_Message.h"
#include "WP_Tokens.h"

#include <algorithm>

namespace WPT {
namespace {

using namespace WP;
using enum GUI::MessageDialogC::MessageTypeT;
using enum GUI::MessageDialogC::MessageBoxResultT;

struct MessageT {
    int m_iMessage;
    int m_iType;
    int m_iToken;
    // Entries that give no fourth value get a single OK button; those with ASK get Yes and No.
    int m_iButtons = MBR_Ok;
};
constexpr int ASK = MBR_Yes | MBR_No;

// The search goes by number from the top, so entries may stand in any order, but of two with the
// same number the later one would never be found.
constexpr MessageT s_messages[] = {
    {6715, MT_Information, M_WPT_MESSAGE_6715_TOK},
    {7000, MT_Warning, M_WPT_STOP_SCAN_MEASUREMENT_TOK, ASK},
    {7001, MT_Error, M_WPT_CHAINAGE_INVALID_TOK},
    {7002, MT_Error, M_WPT_CHAIN_PROFILE_INVALID_TOK},
    {7003, MT_Warning, M_WPT_MEASURE_IN_FWD_DIRECTION_TOK},
    {7004, MT_Warning, M_WPT_MEASURE_IN_BACK_DIRECTION_TOK},
    {7005, MT_Information, M_WPT_MEASUREMENT_FINISHED_TOK},
    {7006, MT_Warning, M_WPT_MEASUREMENT_FINISHED_2_TOK},
    {7009, MT_Warning, M_WPT_BAD_ELEMENT_NUMBER_TOK},
    {7010, MT_Warning, M_WPT_PROFILE_NOT_DEFINED_TOK},
    {7011, MT_Error, M_WPT_NUMER_ELEMENTS_DIFFER_TOK},
    {7012, MT_Error, M_WPT_COMPUTE_ON_PROFILE_FAILED_TOK},
    {7013, MT_Warning, M_WPT_DELETE_ANGULAR_LIMIT_TOK, ASK},
    {7014, MT_Error, M_WPT_SETUP_OUT_OF_LIMITS_TOK},
    {7015, MT_Warning, M_WPT_ADD_POINT_TO_PROFILE_TOK, ASK},
    {7016, MT_Information, M_WPT_2D_ALIGM_STATION_CHAINAGE_TOK},
    {7017, MT_Error, M_WPT_UNABLE_COMPUTE_TOP_POSITION_TOK},
    {7018, MT_Error, M_WPT_DEF_DISTFROMTOP_OUT_RANGE_TOK},
    {7019, MT_Error, M_WPT_JUMBO_TOLERANCE_EXCEED_TOK},
    {7021, MT_Warning, M_WPT_SCAN_CHAIN_MIN_INVALID_TOK},
    {7022, MT_Warning, M_WPT_SCAN_CHAIN_MAX_INVALID_TOK},
};

}  // namespace

MsgDefC::MsgDefC(int message, int applicationId, const StringC& first, const StringC& second) : m_iMessage(message)
{
    const auto* found = std::ranges::find(s_messages, message, &MessageT::m_iMessage);
    // An unknown number trips the assertion and leaves type, buttons and text as they were
    // initialised.
    if (VERIFY(found != std::end(s_messages))) {
        m_iType = found->m_iType;
        m_iButtons = found->m_iButtons;
        m_strText.Format(StringC(applicationId, found->m_iToken), first, second);
    }
}

void MsgDefC::Show(const MsgDefC& message)
{
    GUI::ShowMessageBox(message.m_iType, static_cast<unsigned>(message.m_iMessage), message.m_strText,
                        message.m_iButtons);
}

}  // namespace WPT
