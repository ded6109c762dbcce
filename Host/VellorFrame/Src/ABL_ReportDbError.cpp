#include "ABL_ReportDbError.h"

#include "API_Log.h"
#include "GUI_Message.h"
#include "ODM_DbError.h"

namespace ABL {
namespace {

const bool g_bInstalled = (ODM::DbErrorC::SetReporter(&ReportDbError), true);

}  // namespace

void ReportDbError(const ODM::DbErrorC& error, int kind, int number)
{
    API::Log(nullptr, 6, "Job database, error %d (%d): %s", error.GetCode(), number, error.what());
    if (kind != 0) {
        GUI::ShowInfoText(StringC(error.what()));
    }
}

}  // namespace ABL
