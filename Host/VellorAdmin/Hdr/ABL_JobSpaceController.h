#pragma once

#include "ABL_AppSystemInfo.h"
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

    /// With AT_StructuralSteel a data job is needed; AT_Heightrun takes heights alone from it, so it may lie in another
    /// grid; with 0 there is no page for tunnel jobs.
    explicit JobSpaceControllerC(int applicationId);

    void OnInitController() override;
    void OnUserEvent(int event, int ctrlId) override;
    void OnF1Pressed() override;

private:
    bool ActivateJobs();

    bool m_bDataJobNeeded;
    bool m_bOnlyHeights;
    bool m_bFilled = false;
};

/// Whether equal coordinates mean the same place in this job and in the one that is measured in; without one of them,
/// too.
VELLOR_EXPORT bool DoesJobFit(AppSystemInfoC::JobModeT mode);

/// The control job lends its points and lines, and it stays when another job is opened.
inline bool DoesControlJobFit()
{
    return DoesJobFit(AppSystemInfoC::JM_DataJob);
}

/// The same, and says it when it does not. For whoever takes places from the control job, before he begins.
VELLOR_EXPORT bool ConfirmControlJob();

/// The choice of the control job alone. Closes with EC_KEY_CONT when the chosen one, or none, is active.
class VELLOR_EXPORT ControlJobControllerC : public GUI::ControllerC {
public:
    /// @param reason why the user is asked, shown above the choice
    explicit ControlJobControllerC(const StringC& reason = StringC());

    void OnF1Pressed() override;

private:
    class PageC;
    PageC* m_pPage;  ///< held by the screen
};

/// For an application or screen whose control job doesn't do: opens the choice as its child of this id, which it hears
/// closing.
VELLOR_EXPORT void AskForControlJob(GUI::AppBaseC& parent, int id, const StringC& reason);

}  // namespace ABL
