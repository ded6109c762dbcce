#pragma once

#include "API_Export.h"
#include "GUI_Controller.h"

namespace ABL {

/// Whether an application has to begin with the choice of jobs. The answer stays the same as long as the application
/// runs, because escape from its first screen goes by it again.
class VELLOR_EXPORT JobSpaceCheckC {
public:
    JobSpaceCheckC();
    bool IsJobSpaceNeeded() const { return m_bNeeded; }

    /// The user's setting: always begin with the choice. Otherwise only without a measurement job.
    static void SetAlwaysAsk(bool on);

private:
    bool m_bNeeded;
};

/// The choice of jobs, first screen of most applications. Its pages are 0 measurement and data job, 1 DTM, 2 road,
/// 3 rail and 4 tunnel job; what an application removes or hides is neither asked nor checked.
///
/// Closes with EC_KEY_CONT when the chosen jobs are active in their modes.
class VELLOR_EXPORT JobSpaceControllerC : public GUI::ControllerC {
public:
    static constexpr int DLG_Tabs = 10;

    /// The structural steel application (10005) wants a data job; with 0 there is no page for tunnel jobs.
    explicit JobSpaceControllerC(int applicationId);

    void OnInitController() override;
    void OnF1Pressed() override;

private:
    bool ActivateJobs();

    bool m_bDataJobNeeded;
    bool m_bFilled = false;
};

}  // namespace ABL
