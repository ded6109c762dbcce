/*
 * Turns the error codes of a failed measurement into texts for the user and settles who shows
 * them. Handle is the way in: it passes the error to the handler that was enabled last, or to a
 * temporary default one when none is enabled. Enable, Disable and the destructor keep a shared
 * list of plain pointers, which own nothing, so a handler has to be off the list before its memory
 * goes. An answer of HK_NotTreated sends the error back to Handle, which then logs it and shows a
 * short text itself.
 */
#include "TBL_MeasErrorHandler.h"

#include "API_HostTexts.h"
#include "API_Log.h"
#include "GUI_Message.h"
#include "TBL_SurveyModel.h"
#include "TPI_MeasError.h"
#include "TPI_Sensor.h"

#include <algorithm>
#include <vector>

namespace TBL {
namespace {

std::vector<MeasErrorHandlerC*>& Enabled()
{
    // Allocated once and not deleted, so that a handler destroyed late, while the program ends,
    // still finds a list to take itself from.
    static auto& handlers = *new std::vector<MeasErrorHandlerC*>;
    return handlers;
}

/// Host message of an error.
int GetMessage(unsigned code)
{
    switch (code) {
        case TPI::ME_EDMDistRangeExceeded:
            return HT_OutOfRange;
        case TPI::ME_EDMBoomerang:
            return HT_Reflection;
        case TPI::ME_EDMMeasTimeExceeded:
            return HT_MeasuringTimeOut;
        case TPI::ME_EDMSignalTooWeak:
            // The same weak signal has two explanations: without a reflector chosen in the
            // configuration the user is told that no prism is chosen, otherwise that the signal is
            // too weak.
            return TPI::Sensor()->GetConfig().IsReflectorless() ? HT_NoPrismChosen : HT_SignalTooWeak;
        case TPI::ME_EDMMultiTarget:
            return HT_SeveralTargets;
        case TPI::ME_EDMFluctuation:
            return HT_SightDisturbed;
        case TPI::ME_EDMDistOutOfTol:
            return HT_DistancesDiffer;
        case TPI::ME_EDMNoiseTooStrong:
            return HT_BackgroundLight;
        case TPI::ME_EDMRatioSignalNoise:
            return HT_SignalTooNoisy;
        case TPI::ME_EDMSignalTooStrong:
            return HT_SignalTooStrong;
        case TPI::ME_EDMNoPreciseMeasPossible:
            return HT_NoPreciseDistance;
        case TPI::ME_EDMDistNotAllowed:
            return HT_DistanceNotPossible;
        case TPI::ME_EDMDistanceTooShort:
            return HT_TargetTooClose;
        case TPI::ME_AngleGeneral:
        case TPI::ME_InclineOutOfRange:
        case TPI::ME_InclineMeasFail:
            return HT_NotLevel;
        case TPI::ME_MOTSideCoverError:
            return HT_SideCoverOpen;
        case TPI::ME_MOTPositGeneral:
        case TPI::ME_MOTPositNotAchieved:
        case TPI::ME_MOTDetendReached:
            return HT_NotTurned;
        case TPI::ME_ATRNoPrismFoundSmallRange:
        case TPI::ME_LossOfLock:
            return HT_NoPrismNearby;
        case TPI::ME_ATRGeneral:
        case TPI::ME_ATRNoPrismFoundWideRange:
            return HT_NoPrism;
        case TPI::ME_ATRAccuracyExceeded:
            return HT_NotAimed;
        case TPI::ME_ATRBackgroundTooBright:
            return HT_TooBrightForPrism;
        // A code without a case of its own gets the general text, so a new error is still reported
        // before it has one.
        default:
            return HT_NotMeasured;
    }
}

bool IsGoodNews(unsigned code)
{
    return code == TPI::ME_LockedInAfterLossOfLock || code == TPI::ME_LockingIn;
}

/// Who aims at a wall with a prism chosen looks for the fault in the wall. Who tracks has a prism in his hand.
StringC GetMessageText(unsigned code, int target)
{
    const StringC text(0, GetMessage(code));
    const TPI::MeasDataC config = TPI::Sensor()->GetConfig();
    // ME_LossOfLock has the same host message as ME_ATRNoPrismFoundSmallRange but is left out
    // here, so it does not get the hint about the wall.
    const bool isNothingThere = code == TPI::ME_EDMSignalTooWeak || code == TPI::ME_ATRNoPrismFoundSmallRange;
    const bool mayBeWall = target == SurveyModelC::TG_Chosen && !config.IsReflectorless() &&
                           config.GetEDMMode() != SDI::OPTMeasDataC::EM_Tracking;
    // With TG_Chosen, a prism configured and no tracking, ME_EDMSignalTooWeak gives
    // HT_SignalTooWeak, a blank and HT_MeasureWall. If the configuration is reflectorless, the
    // same code gives HT_NoPrismChosen alone.
    return isNothingThere && mayBeWall ? text + L" " + StringC(0, HT_MeasureWall) : text;
}

int ShowMeasError(unsigned code, unsigned kind, int target, int seconds)
{
    // Who stopped it himself knows.
    if (kind != TPI::MK_User && !IsGoodNews(code)) {
        // Only to be read: the measurement has ended, and the user's key for the next one is the way to try again.
        using MessageT = GUI::MessageDialogC;
        GUI::ShowMessageBox(MessageT::MT_Warning, static_cast<unsigned>(GetMessage(code)), GetMessageText(code, target),
                            MessageT::MBR_Ok, seconds);
    }
    // Also the answer when no box was shown, so that Handle takes a user's own stop as treated and
    // does not report it after all.
    return HK_ErrorMsgOk;
}

}  // namespace

MeasErrorHandlerC::~MeasErrorHandlerC()
{
    std::erase(Enabled(), this);
}

int MeasErrorHandlerC::HandleMeasError(unsigned code, unsigned kind, int target)
{
    return ShowMeasError(code, kind, target, m_iMessageSeconds);
}

void MeasErrorHandlerC::Enable()
{
    // Taken out first, so that a handler stands in the list at most once and enabling it again
    // moves it to the end, where Handle looks.
    std::erase(Enabled(), this);
    Enabled().push_back(this);
}

void MeasErrorHandlerC::Disable()
{
    std::erase(Enabled(), this);
}

int MeasErrorHandlerC::Handle(unsigned code, unsigned kind, int target)
{
    const int answer = Enabled().empty() ? MeasErrorHandlerC().HandleMeasError(code, kind, target)
                                         : Enabled().back()->HandleMeasError(code, kind, target);
    // Good news is logged here as well, but it does not reach the screen, because GetMessage has
    // only the general failure text for it.
    if (answer == HK_NotTreated) {
        API::Log(nullptr, 4, "Measurement failed: %s", TPI::GetMeasErrorName(code));
        if (!IsGoodNews(code)) {
            GUI::ShowInfoText(StringC(0, GetMessage(code)));
        }
    }
    return answer;
}

}  // namespace TBL
