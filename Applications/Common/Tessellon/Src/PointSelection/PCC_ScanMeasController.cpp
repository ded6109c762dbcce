/*
 * Runs two host applications one after the other and gathers the scans that come of them.
 * Activation starts the defining step. When that closes, the scans newer than m_dStartTime are
 * collected, and if the last of them is prepared the measuring step starts, whose end decides the
 * exit code. m_selection is rebuilt at each collection.
 */
#include "PCC_ScanMeasController.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_ApplicationManager.h"
#include "ABL_CommandRegistry.h"
#include "ABL_ReportDbError.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GMAT_DateTime.h"
#include "GUI_Message.h"
#include "ODM_DbError.h"
#include "ODM_StoreWhole.h"
#include "TBL_Instrument.h"

#include <utility>

namespace PCC {

namespace {

constexpr const char* CHANNEL = "PCC_Tessellon";

enum HostApplicationT { HA_DefineScan = 650, HA_MeasureScan = 652 };

}  // namespace

void ScanMeasController::OnControllerActivated()
{
    // The host's applications cover this screen, which comes up again after each.
    if (IsReturning()) {
        return;
    }
    m_startedObserver.Attach(ABL::ApplicationManagerC::Instance()->GetStartedSubject());
    m_closedObserver.Attach(ABL::ApplicationManagerC::Instance()->GetClosedSubject());
    // Taken before the first application starts, since CollectNewScans accepts only scans with a
    // later time stamp.
    m_dStartTime = GMAT::Now();
    Start(HA_DefineScan);
}

void ScanMeasController::OnControllerClosed(int)
{
    m_startedObserver.Detach();
    m_closedObserver.Detach();
}

void ScanMeasController::Start(int applicationId)
{
    if (ABL::CommandRegistryC::Instance()->Execute(applicationId)) {
        return;
    }
    // When the measuring step can't start, this removes the scan defined just before. On the first
    // start m_selection is still empty and nothing is deleted.
    DeleteUnmeasuredScans();
    Close(EC_KEY_ESC, false);
    if (TBL::CheckInstrument(true)) {  // else it has said what is missing
        GUI::ShowInfoText(StringC(0, HT_NotAvailable));
    }
}

void ScanMeasController::OnApplicationStartedEvent(int applicationId, int b)
{
    API::Log(CHANNEL, 3, "OnApplicationStartedEvent(%d,%d)\n", applicationId, b);
}

void ScanMeasController::OnApplicationClosedEvent(int applicationId, int b)
{
    API::Log(CHANNEL, 3, "OnApplicationClosedEvent(%d,%d)\n", applicationId, b);
    if (applicationId == HA_DefineScan) {
        if (CollectNewScans() == SDI::ScanC::SS_Prepared) {
            Start(HA_MeasureScan);
        } else {
            Close(EC_KEY_ESC, false);
        }
    } else if (applicationId == HA_MeasureScan) {
        const bool isMeasured = CollectNewScans() == SDI::ScanC::SS_Measured;
        if (!isMeasured) {
            DeleteUnmeasuredScans();
        }
        Close(isMeasured ? EC_KEY_CONT : EC_KEY_ESC, false);
    }
}

/// The scanner has refused them, and lists of scans would offer them for good.
void ScanMeasController::DeleteUnmeasuredScans()
{
    // The exchange empties the selection, so GetScanSelection no longer offers records that are
    // deleted below.
    const std::vector<unsigned> ids = std::exchange(m_selection, {}).UniqueIds;
    ODM::DbDatabaseC* job = ABL::GetMeasurementJob();
    ODM::StoreWhole(job, [&] {
        for (const unsigned id : ids) {
            const ODM::DbScanRefC scan = ODM::DbScanExtentC(job).Find(id);
            // The state is read afresh from the record: a scan that is no longer merely prepared
            // stays.
            if (!scan.IsNull() && scan->GetScan().GetState() == SDI::ScanC::SS_Prepared) {
                scan->Delete();
            }
        }
    });
}

int ScanMeasController::CollectNewScans()
{
    constexpr auto jobKind = ABL::AppSystemInfoC::JM_MeasJob;

    m_selection = {};
    ODM::DbDatabaseC* job = ABL::AppSystemInfoC::Instance()->GetJobDatabase(jobKind);
    try {
        for (auto place = ODM::DbScanExtentC(job).Query(); !place.IsAtEnd(); place.Next()) {
            const ODM::DbScanRefC scan = place.Get();
            if (scan->GetScan().GetTimeStamp() > m_dStartTime) {
                m_selection.Add(scan);
                // Add joins the names with commas; this replaces them by the name of the latest
                // scan added.
                m_selection.Name = scan->GetName();
            }
        }
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error, 0);
    }
    return m_selection.Scans.empty() ? SDI::ScanC::SS_None : m_selection.Scans.back()->GetState();
}

}  // namespace PCC
