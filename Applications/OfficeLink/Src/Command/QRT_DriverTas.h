#pragma once

#include "GUI_ProgressDialog.h"
#include "QRT_Driver.h"

#include <optional>

namespace GUI {
class BusyIndicatorC;
}

namespace QRT {

class QuarrantModelC;

/// The command channel: opens and closes the office program's project, and takes its points, set-ups and requests.
class DriverTasC : public DriverCommonC {
public:
    enum EventT {
        TE_Linked = 2,
        TE_SetupOutsideSurvey = 3001,
        TE_GnssWanted = 3002,
        TE_StoreRequested = 3003,  ///< with the place among the model's requests
        TE_StationRefused = 3005,
        TE_GnssRefused = 3006,
        TE_SetupInSurvey = 3008,
        TE_ShowPoint = 3010,
        TE_ChoosePoint = 3011,
        TE_AxisChanged = 3012,
    };
    enum OpenResultT { OR_Opened = 8001, OR_NotConfirmed = 8004, OR_NoProjectFile = 8005 };

    /// As long as one lives the user can give up waiting for the office program; a notice says so when it takes long.
    class PatienceC {
    public:
        explicit PatienceC(DriverTasC& office);
        ~PatienceC();
        PatienceC(const PatienceC&) = delete;
        PatienceC& operator=(const PatienceC&) = delete;

        bool IsGivenUp();

    private:
        DriverTasC& m_office;
        GUI::ProgressDialogC m_notice;
        unsigned m_uStart;
        bool m_bShown = false;
    };

    explicit DriverTasC(QuarrantModelC& model);

    bool ConnectToServer() override;
    /// Until the greeting is answered; false when it is not in time.
    bool WaitForGreeting(int milliseconds);
    /// Lets this much time pass for something that is about to begin; the user's input is refused.
    void Pause(int milliseconds);
    /// The user waits for it, or is asked something on the way.
    bool IsBeingReached() const { return m_pPatience != nullptr; }
    /// Someone waits for an answer, and everything else has to leave the channel alone.
    bool IsWaiting() const { return m_bWaiting; }

    OpenResultT OpenProject(GUI::BusyIndicatorC* busy);
    bool CloseProject();
    /// One was opened on this connection, and the job has heard of every change since. What the office program does to
    /// its file at other times is read when the project is next opened.
    bool HasProject() const;
    /// The same for the working job.
    bool IsProjectOpen() const;
    /// It may be connected and hang all the same.
    bool IsAnswering();
    bool IsQuarrBusy();
    void MinimizeQuarrant();
    void MaximizeQuarrant();
    bool NotifyPointSelected(const StringC& pointId);
    void QuitQuarrant();

    /// (event, 0) when the office program asks for the sensor that is not in use.
    OBS::SubjectC* GetSensorSubject() { return &m_sensorSubject; }
    /// (0, 0) after the office program has come or gone.
    OBS::SubjectC* GetConnectionSubject() { return &m_connectionSubject; }
    void TellConnection();

protected:
    void HandleLine(const std::string& line) override;

private:
    bool Send(const StringC& line);
    void Register();
    bool IsGivenUp() const;
    std::optional<std::string> Ask(const StringC& question, int milliseconds = 200);
    bool WaitForLine(int milliseconds);
    bool WaitForEither(const char* line, const char* other, int seconds);

    void TakeAnswer(const std::string& line);
    void HandleNotification(const std::string& name, const std::string& parameters);
    bool IsForProject(const std::string& name) const;
    void HandlePoint(const std::string& parameters);
    void HandleRenamed(const std::string& parameters);
    void HandleQuery(const std::string& pointId);
    void HandleProgram(const std::string& parameters);
    void HandleAxis(const std::string& parameters);

    QuarrantModelC& m_model;
    PatienceC* m_pPatience = nullptr;
    OBS::SubjectC m_sensorSubject;
    OBS::SubjectC m_connectionSubject;
    bool m_bConnectionTold = false;
    bool m_bRegistered = false;
    bool m_bProjectOpening = false;
    bool m_bProjectAway = false;  ///< closed by the office program, which may have another one open
    bool m_bWaiting = false;
    int m_iUnanswered = 0;  ///< lines that the office program still owes an answer
    unsigned m_uConnection = 0;
};

}  // namespace QRT
