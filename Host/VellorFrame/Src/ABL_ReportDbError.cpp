/*
 * Logs errors of the job database and, if asked to, shows the user a plain message chosen by error
 * code or wording. It installs itself as the database's reporter.
 */
#include "ABL_ReportDbError.h"

#include "API_HostTexts.h"
#include "API_Log.h"
#include "GUI_Message.h"
#include "ODM_DbError.h"

#include <string_view>

namespace ABL {
namespace {

/// The database speaks of constraints and disks.
int GetTextFor(const ODM::DbErrorC& error)
{
    const std::string_view reason = error.what();
    if (error.GetCode() == ODM::DbErrorC::DE_PointIdExists) {
        return HT_PointIdExists;
    }
    if (error.GetCode() == ODM::DbErrorC::DE_FileGone) {
        return HT_JobFileGone;
    }
    // A full disk is recognised only by the words of the message, so this depends on their exact
    // spelling.
    return reason.find("is full") != std::string_view::npos ? HT_MemoryFull : HT_JobNotWritten;
}

// Exists for its side effect: initialising it registers the reporter.
const bool g_bInstalled = (ODM::DbErrorC::SetReporter(&ReportDbError), true);

}  // namespace

void ReportDbError(const ODM::DbErrorC& error, int kind, int number)
{
    API::Log(nullptr, 6, "Job database, error %d (%d): %s", error.GetCode(), number, error.what());
    if (kind != 0) {
        GUI::ShowInfoText(StringC(0, GetTextFor(error)));
    }
}

}  // namespace ABL
