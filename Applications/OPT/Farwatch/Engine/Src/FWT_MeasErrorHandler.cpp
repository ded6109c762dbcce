/*
 * Turns measuring errors into messages and the user's answers into decisions. HandleMeasError
 * notes the code, shows a message for the configured time and returns what the measuring layer is
 * to do. The wish to remeasure, the last code and the request for the level stay behind in
 * members, which the controller collects once the measurement has ended. Incline errors take a
 * path of their own, with a dialog that Disable can close.
 */
#include "FWT_MeasErrorHandler.h"

#include "ABL_CreateController.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "FWT_Texts.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "TPI_InstrumentInfo.h"
#include "TPI_MeasError.h"
#include "TPI_Sensor.h"

#include <algorithm>
#include <utility>

namespace FWT {
namespace {

using MessageT = GUI::MessageDialogC;

// Stands for a message without a time limit; ShowMsgIncline then sets no automatic close.
constexpr int WAIT_FOR_EVER = 65535;

struct ErrorMessageT {
    unsigned m_uCode;
    int m_iMessage;
};

// Searched before the switch in HandleMeasError, so a code entered here never reaches a case
// there. All entries are treated alike: message, distance reset, HK_ErrorMsgOk.
constexpr ErrorMessageT MESSAGES[] = {
    {TPI::ME_EDMGeneral, HT_NotMeasured},
    {TPI::ME_EDMDistRangeExceeded, HT_OutOfRange},
    {TPI::ME_EDMBoomerang, HT_Reflection},
    {TPI::ME_EDMMeasTimeExceeded, HT_MeasuringTimeOut},
    {TPI::ME_EDMSignalTooWeak, HT_SignalTooWeak},
    {TPI::ME_EDMMultiTarget, HT_SeveralTargets},
    {TPI::ME_EDMFluctuation, HT_SightDisturbed},
    {TPI::ME_EDMDistOutOfTol, HT_DistancesDiffer},
    {TPI::ME_EDMNoiseTooStrong, HT_BackgroundLight},
    {TPI::ME_EDMRatioSignalNoise, HT_SignalTooNoisy},
    {TPI::ME_EDMSignalTooStrong, HT_SignalTooStrong},
    {TPI::ME_EDMNoPreciseMeasPossible, HT_NoPreciseDistance},
    {TPI::ME_EDMDistNotAllowed, HT_DistanceNotPossible},
    {TPI::ME_EDMDistanceTooShort, HT_TargetTooClose},
    {TPI::ME_ATRAccuracyExceeded, HT_NotAimed},
    {TPI::ME_ATRBackgroundTooBright, HT_TooBrightForPrism},
};

/// What the host's measuring layer makes of the answer.
int GetSearchAnswer(int answer)
{
    // Retry gives 3 and Stop gives 6; every other answer, a time-out included, gives 2.
    return answer == MessageT::MBR_Retry ? 3 : answer == MessageT::MBR_Stop ? 6 : 2;
}

}  // namespace

short TimeOutToSeconds(MeasErrorHandler::TimeOut timeOut)
{
    switch (timeOut) {
        case MeasErrorHandler::TO_NoTimeOut:
            // Negative, because 0 already means that no message is to be shown.
            return -1;
        case MeasErrorHandler::TO_1sec:
            return 1;
        case MeasErrorHandler::TO_5sec:
            return 5;
        case MeasErrorHandler::TO_10sec:
            return 10;
        case MeasErrorHandler::TO_60sec:
            return 60;
    }
    VERIFY(!"time-out");
    return 0;
}

/// The office sends any number, and one that lies between must not become a wait for ever.
MeasErrorHandler::TimeOut SecondsToTimeOut(short seconds)
{
    // Rounds up to the next step: 3 becomes 5 seconds, 7 becomes 10, and 11 or 300 both become 60.
    // Only zero and negative numbers mean no time-out.
    return seconds <= 0    ? MeasErrorHandler::TO_NoTimeOut
           : seconds == 1  ? MeasErrorHandler::TO_1sec
           : seconds <= 5  ? MeasErrorHandler::TO_5sec
           : seconds <= 10 ? MeasErrorHandler::TO_10sec
                           : MeasErrorHandler::TO_60sec;
}

MeasErrorHandler::~MeasErrorHandler()
{
    MeasErrorHandler::Disable();
}

void MeasErrorHandler::Disable()
{
    // Closing ends the wait in ShowMsgIncline, which itself clears m_dlgErr afterwards.
    if (m_dlgErr != nullptr) {
        m_dlgErr->Close();
    }
    MeasErrorHandlerC::Disable();
}

int MeasErrorHandler::GetMessageSeconds() const
{
    // Hidden errors win over any time-out setting.
    if (m_bHideErrors) {
        return 0;
    }
    const short seconds = TimeOutToSeconds(m_timeOut);
    return seconds < 0 ? WAIT_FOR_EVER : seconds;
}

/// The host's message; its answer also says whether to try again.
int MeasErrorHandler::ShowMessage(int number, int seconds)
{
    // Messages can overlap, so they are counted; EndMessage reports only when the last one has
    // gone.
    ++m_iOpenMessages;
    const int answer = GUI::ShowHostMessage(number, {}, seconds, MessageT::MBR_TimeOut);
    EndMessage();
    // The answers are bits. A time-out counts as consent, so a station with nobody present tries
    // again by itself.
    m_bRemeasure = (answer & (MessageT::MBR_Ok | MessageT::MBR_Yes | MessageT::MBR_Retry | MessageT::MBR_TimeOut)) != 0;
    if (m_bRemeasure) {
        API::Log(LOG, 3, "Point should be remeasured");
    }
    return answer;
}

int MeasErrorHandler::HandleMeasError(unsigned code, unsigned kind, int)
{
    API::Log(LOG, 4, "HandleMeasError( %u, %u )", code, kind);
    // Returns before any member is touched, so the code and the wish of an earlier error survive.
    if (kind == TPI::MK_User) {
        return TBL::HK_ErrorIgnored;
    }
    // Cleared for each error, since not every path below shows a message and sets it again.
    m_bRemeasure = false;
    m_iLastError = static_cast<int>(code);
    const int seconds = GetMessageSeconds();

    const auto* const known = std::ranges::find(MESSAGES, code, &ErrorMessageT::m_uCode);
    if (known != std::end(MESSAGES)) {
        ShowMessage(known->m_iMessage, seconds);
        TPI::Sensor()->ResetDist();
        return TBL::HK_ErrorMsgOk;
    }
    switch (code) {
        case TPI::ME_ATRNoPrismFoundSmallRange: {
            TPI::InstrumentInfoC instrument;
            instrument.Get();
            // Only the wording depends on the instrument's search; the answer is treated the same.
            const bool isNarrow = (instrument.GetCapabilities() & TPI::InstrumentInfoC::DC_NarrowSearch) != 0;
            return GetSearchAnswer(ShowMessage(isNarrow ? HT_NoPrismNearby : HT_NoPrism, seconds));
        }
        case TPI::ME_AngleGeneral:
        case TPI::ME_InclineOutOfRange:
        case TPI::ME_InclineMeasFail:
            return HandleIncline(seconds);
        case TPI::ME_MOTPositNotAchieved:
            return ShowMessage(HT_NotTurned, seconds) == MessageT::MBR_Retry ? 3 : 2;
        case TPI::ME_MOTSideCoverError: {
            // Whoever opened the cover is there; but a faulty contact must not stop a station for good.
            constexpr int oneMinute = 60;
            // The configured time is not used here, so this message gets its minute even when
            // errors are hidden.
            ShowMessage(HT_SideCoverOpen, oneMinute);
            // ShowMessage has just set this for OK or a time-out, but an open cover must not lead
            // to a retry.
            m_bRemeasure = false;
            return TBL::HK_ErrorMsgOk;
        }
        default:
            return TBL::HK_NotTreated;
    }
}

int MeasErrorHandler::HandleIncline(int seconds)
{
    // A further incline error while the dialog is open must not open a second one over it.
    if (m_dlgErr != nullptr) {
        API::Log(LOG, 3, " return HK_ErrorInProcess");
        return TBL::HK_ErrorInProcess;
    }
    if (!m_bActive) {
        API::Log(LOG, 3, " return HK_ErrorIgnored");
        return TBL::HK_ErrorIgnored;
    }
    ShowMsgIncline(HT_NotLevel, seconds);
    API::Log(LOG, 3, "ShowMsgIncline res: %d", int{MessageT::MBR_Ok});
    API::Log(LOG, 3, "Point should be remeasured");
    // Set however the dialog ended, even if none was shown. A press of the level key still goes
    // first, because HandleFailure asks for the controller before it looks at this wish.
    m_bRemeasure = true;
    API::Log(LOG, 3, " return HK_ErrorMsgOk");
    return TBL::HK_ErrorMsgOk;
}

/// With a key of its own that leads to the level.
void MeasErrorHandler::ShowMsgIncline(int number, int seconds)
{
    API::Log(LOG, 3, "ShowMsgIncline: %d", seconds);
    // Cleared before the early return, so that a hidden message cannot leave an old request for
    // the level standing.
    m_bErrorController = false;
    if (seconds == 0) {
        return;
    }
    ++m_iOpenMessages;
    m_dlgErr = new MessageT(MessageT::MT_Error, static_cast<unsigned>(number), StringC(0, number), MessageT::MBR_Ok);
    m_dlgErr->SetKey(GUI::F1, StringC(0, HT_Level));
    if (seconds != WAIT_FOR_EVER) {
        m_dlgErr->SetAutoClose(seconds);
    }
    API::Log(LOG, 3, "Before Execute()");
    m_dlgErr->Show();
    API::Log(LOG, 3, "After Execute()");
    // The key has to be read before the pointer is dropped. The pointer is cleared before
    // EndMessage, as TakeErrorController insists that no dialog is open.
    m_bErrorController = m_dlgErr->GetKey() == GUI::F1;
    m_dlgErr = nullptr;
    EndMessage();
}

void MeasErrorHandler::EndMessage()
{
    if (--m_iOpenMessages == 0) {
        m_closedSubject.Post(0);
    }
}

int MeasErrorHandler::TakeLastError()
{
    // A second call without a new error gets NO_ERROR_PENDING.
    return std::exchange(m_iLastError, NO_ERROR_PENDING);
}

std::unique_ptr<GUI::ControllerC> MeasErrorHandler::TakeErrorController()
{
    // One press of the key yields one controller. While a dialog is still open the flag is not
    // touched.
    if (!VERIFY(m_dlgErr == nullptr) || !std::exchange(m_bErrorController, false)) {
        return nullptr;
    }
    return std::unique_ptr<GUI::ControllerC>(ABL::CreateController(ABL::HS_Level));
}

}  // namespace FWT
