/*
 * Starts applications on the screen and clears up after them. RunApplication files each run under
 * a new number, and the screen calls End with that number when the application closes. Until then
 * the run owns the application and its tester; functions left with CallWhenClosed are called after
 * both are gone.
 */
#include "ABL_RunApplication.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_ApplicationManager.h"
#include "ABL_ApplicationRuns.h"
#include "ABL_DefaultExecuteTester.h"
#include "ABL_ReportDbError.h"
#include "ABL_RunningApplications.h"
#include "API_HostTexts.h"
#include "GUI_Application.h"
#include "GUI_Message.h"
#include "GUI_Screen.h"
#include "ODM_DbError.h"

#include <malloc.h>

namespace ABL {
namespace {

struct RunT {
    int m_iApplicationId = 0;
    std::unique_ptr<UTL::ExecuteTesterI> m_pTester;
    std::unique_ptr<GUI::ApplicationC> m_pApplication;  ///< goes first
    std::vector<std::function<void()>> m_whenClosed;
};

std::map<unsigned, RunT>& Runs()
{
    // Never destroyed, so applications still open when the program exits are not torn down along
    // with static objects.
    static auto& runs = *new std::map<unsigned, RunT>;
    return runs;
}

unsigned g_uLastRun = 0;

void End(unsigned number)
{
    const auto found = Runs().find(number);
    const int id = found->second.m_iApplicationId;
    RunningApplicationsC::Get().Remove(id);
    // The application goes before its tester, in the same order as when a RunT is destroyed.
    found->second.m_pApplication.reset();
    found->second.m_pTester.reset();
    // Taken out before the entry is erased, since the functions are called only afterwards. By
    // then the run is off the map, and they may start another application.
    const auto whenClosed = std::move(found->second.m_whenClosed);
    Runs().erase(found);

    ApplicationManagerC::Instance()->GetClosedSubject()->Notify(id, 0);
    ApplicationManagerC::Instance()->GetSubject()->Notify(ApplicationManagerC::AE_JobDataChanged, 0);
    for (const auto& function : whenClosed) {
        function();
    }
    malloc_trim(0);  // what an application took, the library would keep for the program
}

/// Nearly always its job is damaged further on than where it is opened.
void TellFailure(const std::exception& failure)
{
    // Only database errors have a message of their own; other failures get the general one.
    if (const auto* const error = dynamic_cast<const ODM::DbErrorC*>(&failure)) {
        ReportDbError(*error);
    } else {
        GUI::ShowInfoText(StringC(0, HT_NotAvailable));
    }
}

}  // namespace

unsigned GetLastRun()
{
    return g_uLastRun;
}

void CallWhenClosed(unsigned run, std::function<void()> function)
{
    // Throws std::out_of_range for a run that has ended or never began.
    Runs().at(run).m_whenClosed.push_back(std::move(function));
}

int RunApplication(GUI::ApplicationC* application, UTL::ExecuteTesterI* tester, int applicationId, int, int)
{
    // Takes ownership before anything can fail, so the early return deletes application and tester
    // as well. Callers must not use either after a result of 0.
    RunT run{applicationId,
             std::unique_ptr<UTL::ExecuteTesterI>(tester),
             std::unique_ptr<GUI::ApplicationC>(application),
             {}};

    auto* defaultTester = dynamic_cast<DefaultExecuteTesterC*>(tester);
    if (defaultTester != nullptr && defaultTester->GetId() == 0) {
        // A default tester without an id gets that of the application, which has to happen before
        // CanExecute is asked.
        defaultTester->SetId(applicationId);
    }
    if (application == nullptr || (tester != nullptr && !tester->CanExecute())) {
        return 0;
    }

    // Opening the measurement job puts its coordinate system in force, which applications use without the job.
    GetMeasurementJob();

    application->SetApplicationId(applicationId);
    RunningApplicationsC::Get().Add(applicationId);
    // Numbers are not reused: a start that the screen refuses uses one up, too, and GetLastRun
    // then returns it.
    const unsigned number = ++g_uLastRun;
    // Filed before the screen runs it, because End expects to find the entry. The plain
    // application pointer stays valid, as only its ownership moves.
    Runs().emplace(number, std::move(run));
    if (!GUI::ScreenC::Instance()->Run(
            application, [number] { End(number); }, &TellFailure)) {
        // Undoes the registration by hand, without End, so nobody is told of the closing of an
        // application that never started.
        RunningApplicationsC::Get().Remove(applicationId);
        Runs().erase(number);
        return 0;
    }
    RunningApplicationsC::Get().SetStarted(applicationId);
    ApplicationManagerC::Instance()->GetStartedSubject()->Notify(applicationId, 0);
    return 1;
}

}  // namespace ABL
