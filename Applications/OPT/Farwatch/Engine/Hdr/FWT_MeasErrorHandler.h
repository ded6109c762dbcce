#pragma once

#include "GUI_Controller.h"
#include "OBS_Subject.h"
#include "TBL_MeasErrorHandler.h"

#include <memory>

namespace GUI {
class MessageDialogC;
}

namespace FWT {

/// Tells of failed measurements for as long as the set wants, and whether to try again. Nobody has to be there.
class MeasErrorHandler : public TBL::MeasErrorHandlerC {
public:
    enum TimeOut { TO_NoTimeOut = 0, TO_1sec = 1, TO_5sec = 2, TO_10sec = 3, TO_60sec = 4 };
    static constexpr int NO_ERROR_PENDING = 1;

    ~MeasErrorHandler() override;

    void SetTimeOut(TimeOut timeOut) { m_timeOut = timeOut; }
    void SetHideErrors(bool hide) { m_bHideErrors = hide; }
    /// Tilt matters only while the engine measures.
    void SetActive(bool active) { m_bActive = active; }

    int HandleMeasError(unsigned code, unsigned kind, int) override;
    void Disable() override;

    int TakeLastError();
    bool IsRemeasureWanted() const { return m_bRemeasure; }
    void ResetRemeasure() { m_bRemeasure = false; }
    /// Its code is on the stack then, and whoever owns this object has to wait.
    bool IsMessageOpen() const { return m_iOpenMessages > 0; }
    /// (0, 0) from the event loop, when the last one is answered.
    OBS::SubjectC* GetClosedSubject() { return &m_closedSubject; }
    /// The level, when the user asked for it in the last message.
    std::unique_ptr<GUI::ControllerC> TakeErrorController();

private:
    int GetMessageSeconds() const;
    int ShowMessage(int number, int seconds);
    int HandleIncline(int seconds);
    void ShowMsgIncline(int number, int seconds);
    void EndMessage();

    TimeOut m_timeOut = TO_NoTimeOut;
    bool m_bHideErrors = false;
    bool m_bRemeasure = false;
    bool m_bErrorController = false;
    GUI::MessageDialogC* m_dlgErr = nullptr;  ///< about the tilt, while it is open
    int m_iOpenMessages = 0;
    OBS::SubjectC m_closedSubject;
    int m_iLastError = NO_ERROR_PENDING;
    bool m_bActive = false;
};

// As a set stores it: -1 for none.
short TimeOutToSeconds(MeasErrorHandler::TimeOut timeOut);
MeasErrorHandler::TimeOut SecondsToTimeOut(short seconds);

}  // namespace FWT
