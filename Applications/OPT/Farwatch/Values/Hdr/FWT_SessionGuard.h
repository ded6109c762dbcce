#pragma once

#include "API_String.h"
#include "OBS_Subject.h"

#include <optional>

namespace GUI {
class ControllerC;
}

namespace FWT {

/// Remembers what the station is doing, after every change and on the medium, so that it goes on by itself when the
/// power was gone. Every part of the application tells it; who leads the application back listens to its subject.
class SessionGuard {
public:
    /// As the office knows it, and 0 for none.
    enum MeasuringStateT { MS_None = 0, MS_Stopped = 1, MS_Measuring = 2, MS_Paused = 3 };
    enum NoticeT { NT_Attached = 2, NT_RemoteController = 3, NT_MonitoringController = 4 };

    static SessionGuard* Instance();

    /// Work that was interrupted in another job waits until that one is in use again, or other work begins.
    void Load();
    /// False while the memory is full: after a restart nothing would go on.
    bool IsKept() const { return m_bKept; }
    /// An interrupted session is being taken up; nothing is written until its end.
    bool IsRestoring() const { return m_bIsRestoring; }
    /// Everything is there that a restored session needs.
    void Attach() { m_subject.Notify(NT_Attached); }
    /// Saves what has changed meanwhile.
    void EndRestoring();
    /// The user, or a station without its set, does not go on.
    void Decline();
    /// A clean end: the next start has nothing to take up. Writes nothing before Load.
    void CloseSession();

    int GetAppState() const { return m_values.m_uAppState; }  ///< AppStateT
    void SetAppState(int state);
    int GetMeasuringState() const { return m_values.m_uMeasuringState; }
    void SetMeasuringState(int state);
    /// At once: the power may go between two.
    void SetMeasuringState(int state, double wakeUp);
    const StringC& GetActiveSet() const { return m_values.m_strActiveSet; }
    void SetActiveSet(const StringC& name);
    // Date-times; 0 for none.
    double GetMonitoringWakeUp() const { return m_values.m_dMonitoringWakeUp; }
    double GetResectionWakeUp() const { return m_values.m_dResectionWakeUp; }
    void SetResectionWakeUp(double dateTime);
    /// The last station setup of the run: movements still count from the station before it.
    bool HasSetupFailed() const { return m_values.m_bSetupFailed; }
    void SetSetupFailed(bool failed);

    /// Of the request with which the office started measuring.
    unsigned short GetStartTransaction() const { return m_values.m_uStartTransaction; }
    void SetStartTransaction(unsigned short id);
    /// The log of what was sent to the office. Another one begins at its start.
    const StringC& GetBackupPath() const { return m_values.m_strBackupPath; }
    void SetBackupPath(const StringC& path);
    /// Up to here the office has it.
    long long GetLastMessage() const { return m_values.m_iLastMessage; }
    void SetLastMessage(long long position);

    // Only while restoring: the screens that it waits for are up.
    void SetRemoteController(GUI::ControllerC* controller);
    void SetMonitoringMeasController(GUI::ControllerC* controller);
    GUI::ControllerC* GetRestoredController() const { return m_pController; }
    OBS::SubjectC* GetSubject() { return &m_subject; }

private:
    struct ValuesT {
        bool m_bRunning = false;
        unsigned short m_uAppState = 0;
        unsigned short m_uStartTransaction = 0;
        StringC m_strActiveSet;
        unsigned short m_uMeasuringState = MS_None;
        StringC m_strBackupPath;
        long long m_iLastMessage = 0;
        double m_dResectionWakeUp = 0.0;
        double m_dMonitoringWakeUp = 0.0;
        StringC m_strJob;
        bool m_bSetupFailed = false;

        template <class VisitT>
        bool Visit(VisitT visit);
        bool IsRunUnderWay() const;
        bool IsWorkUnderWay() const;
    };
    SessionGuard() = default;
    void Save();

    bool m_bIsRestoring = false;
    bool m_bLoaded = false;
    bool m_bKept = true;
    ValuesT m_values;
    std::optional<ValuesT> m_ofOtherJob;
    GUI::ControllerC* m_pController = nullptr;
    OBS::SubjectC m_subject;
};

/// "2026-12-24T01:30:00.00", for the log.
StringC FormatLogTime(double dateTime);

}  // namespace FWT
