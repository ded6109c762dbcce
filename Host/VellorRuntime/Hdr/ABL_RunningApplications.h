#pragma once

#include "API_Export.h"

#include <vector>

namespace ABL {

/// Reported by the application runner before OnInitApplication, after it, and after OnApplicationClosed; an application
/// that asks while it starts counts itself.
class VELLOR_EXPORT RunningApplicationsC {
public:
    static RunningApplicationsC& Get();

    void Add(int applicationId) { m_running.push_back({applicationId, false}); }
    void SetStarted(int applicationId);
    void Remove(int applicationId);

    int GetCount() const { return static_cast<int>(m_running.size()); }
    int GetCount(int firstId, int lastId) const;  ///< both included
    bool IsRunning(int applicationId) const;
    bool IsStarting(int applicationId) const;  ///< added, but not yet started
    /// Besides the one in front; above 0 the job cannot be changed. What runs without a number (the list of
    /// applications, single screens) takes the job anew each time and does not count.
    int GetJobUserCount() const;
    int GetGroupCount(int /*group*/) const { return 0; }
    int GetClass(int /*applicationId*/) const { return 0; }

private:
    struct EntryT {
        int m_iId;
        bool m_bStarted;
    };
    std::vector<EntryT> m_running;
};

}  // namespace ABL
