/*
 * Provides two applications, one that defines a scan and one that measures it, linked by a record
 * in the measurement job. The first stores the record as prepared under a name that is free. The
 * second picks up the last prepared record, takes the points from SIM::WorldC and writes them to a
 * file in the job's scan folder, bringing the record up to date after each block. Both controllers
 * close themselves, with EC_KEY_CONT when the work is done and EC_KEY_ESC when it cannot be. The
 * factories at the end offer them where the sensor can scan.
 */
#include "ABL_AppSystemInfo.h"
#include "ABL_ApplicationCommandFactory.h"
#include "ABL_DefaultExecuteTester.h"
#include "ABL_ReportDbError.h"
#include "API_File.h"
#include "API_HostTexts.h"
#include "CPI_Sensor.h"
#include "GMAT_DateTime.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Controller.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_ProgressDialog.h"
#include "GUI_SingleControllerApp.h"
#include "GUI_StandardDialog.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbScan.h"
#include "SDI_Scan.h"
#include "SIM_World.h"
#include "SIO_SdbReader.h"
#include "TBL_Instrument.h"
#include "TBL_StationSetup.h"
#include "TPI_Sensor.h"

#include <filesystem>
#include <set>

// A scan takes two screens: the first leaves its record in the job, the second measures it.

namespace TBL {
namespace {

enum ScanApplicationT { SA_Define = 650, SA_Measure = 652 };

constexpr int HT_IncompleteScan = 20118;  // %s (incomplete)

std::filesystem::path GetFolder(const ODM::DbDatabaseC& job)
{
    return job.GetJobFolder() / "Scans";
}

StringC GetFile(const ODM::DbDatabaseC& job, const StringC& name)
{
    return StringC((GetFolder(job) / (name.ToUtf8() + ".sdb")).string());
}

/// Names that differ in the case of letters alone would share a file.
bool IsTaken(ODM::DbDatabaseC& job, const StringC& name)
{
    for (auto scan = ODM::DbScanExtentC(&job).Query(); !scan.IsAtEnd(); scan.Next()) {
        if (scan.Get()->GetName().CompareNoCase(name) == 0) {
            return true;
        }
    }
    // A file without a record counts as well, so a new scan does not get the file of one whose
    // record is gone.
    return std::filesystem::exists(API::ToSystemPath(GetFile(job, name)));
}

StringC ProposeName(ODM::DbDatabaseC& job)
{
    std::set<StringC> names;
    for (auto scan = ODM::DbScanExtentC(&job).Query(); !scan.IsAtEnd(); scan.Next()) {
        names.insert(scan.Get()->GetName());
    }
    StringC name;
    // The set answers for exact names, so the costlier IsTaken runs just for names it does not
    // hold and catches other spellings and stray files. If HT_Scan reads "Scan" and the job has
    // "Scan 1" and "Scan 2", the loop formats 1, 2 and 3 and returns "Scan 3".
    for (int number = 1; name.IsEmpty() || names.contains(name) || IsTaken(job, name); ++number) {
        name.Format(L"%s %d", StringC(0, HT_Scan), number);
    }
    return name;
}

class ScanDefinitionControllerC : public GUI::ControllerC {
public:
    ScanDefinitionControllerC()
    {
        auto* const dialog = new GUI::StandardDialogC(StringC(0, HT_Scan));
        auto* const line = new GUI::ComboLineCtrlC(1, StringC(0, HT_Name), GUI::IC_String);
        m_pName = line->GetStringInputCtrl();
        // The name also becomes the name of the data file, so its characters are limited to those
        // a file name can have.
        m_pName->SetAllowedCharsDef(GUI::AC_FileName);
        dialog->AddCtrl(line);
        AddDialog(1, dialog, true);
        SetKey(F1, StringC(0, HT_Continue));
    }

    void OnControllerActivated() override
    {
        // Coming back from another screen must not replace the name that the user has typed.
        if (IsReturning()) {
            return;
        }
        ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
        if (job == nullptr) {
            GUI::ShowInfoText(StringC(0, HT_ChooseJob));
        }
        // The points are stored in the job's grid, which takes a station.
        if (job == nullptr || !CheckInstrument(true)) {
            Close(EC_KEY_ESC);
            return;
        }
        m_pName->SetString(ProposeName(*job));
    }

    void OnF1Pressed() override
    {
        StringC name = m_pName->GetString();
        // Trimmed before the tests, so blanks around a name neither pass for a name nor hide that
        // it is taken. The proposal was free, but the user may have changed it, so it is tested
        // again. After a refusal the screen stays open for another try.
        name.Trim();
        ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
        if (job == nullptr || SIM::WorldC::Get().IsRefused("ScanDefinition")) {
            GUI::ShowHostMessage(HT_NotAvailable);
        } else if (name.IsEmpty()) {
            GUI::ShowHostMessage(HT_InvalidName, {name});
        } else if (IsTaken(*job, name)) {
            GUI::ShowHostMessage(HT_AlreadyExists, {name});
        } else if (Store(job, name)) {
            Close(EC_KEY_CONT);
        }
    }

private:
    static bool Store(ODM::DbDatabaseC* job, const StringC& name)
    {
        SDI::ScanC scan;
        scan.SetName(name);
        // Kept apart from the scan's name, because WriteBlocks changes that for a while and the
        // file must still be found.
        scan.SetScanDataFileName(name);
        scan.SetTimeStamp(GMAT::Now());
        // FindPrepared looks for this state; it is what hands the scan over to the second screen.
        scan.SetState(SDI::ScanC::SS_Prepared);
        try {
            ODM::DbScanC::Create(job, scan);
            return true;
        } catch (const ODM::DbErrorC& error) {
            ABL::ReportDbError(error);
            return false;
        }
    }

    // Points into the line that the dialog holds and is not deleted here.
    GUI::EditStringCtrlC* m_pName;
};

/// Measures the scan that was defined last. F6 ends it early; what was measured until then stays.
class ScanMeasuringControllerC : public GUI::ControllerC {
public:
    ScanMeasuringControllerC() { AddDialog(1, new GUI::StandardDialogC(StringC(0, HT_Scan)), true); }

    void OnControllerActivated() override
    {
        if (IsReturning()) {
            return;
        }
        bool isMeasured = false;
        try {
            // The whole measurement runs within the activation, and the controller closes right
            // after it. A database error thrown on the way ends here and counts as not measured.
            isMeasured = Measure();
        } catch (const ODM::DbErrorC& error) {
            ABL::ReportDbError(error);
        }
        Close(isMeasured ? EC_KEY_CONT : EC_KEY_ESC);
    }

private:
    static ODM::DbScanRefC FindPrepared(ODM::DbDatabaseC* job)
    {
        ODM::DbScanRefC newest;
        for (auto scan = ODM::DbScanExtentC(job).Query(); !scan.IsAtEnd(); scan.Next()) {
            if (scan.Get()->GetScan().GetState() == SDI::ScanC::SS_Prepared) {
                // Each hit replaces the one before, so the last in the order of the query is
                // returned, or a null reference if there is none. The first block written sets
                // another state, so a scan that was begun is not found again.
                newest = scan.Get();
            }
        }
        return newest;
    }

    static bool Measure()
    {
        ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
        const ODM::DbScanRefC record = job != nullptr ? FindPrepared(job) : ODM::DbScanRefC();
        if (record.IsNull()) {
            GUI::ShowInfoText(StringC(0, HT_NotAvailable));
            return false;
        }
        if (!CheckInstrument(true) || !ConfirmStation()) {
            return false;
        }
        if (SIM::WorldC::Get().IsRefused("Scan")) {
            GUI::ShowHostMessage(HT_NotAvailable);
            return false;
        }
        return Write(*job, record, SIM::WorldC::Get().Scan());
    }

    /// The record follows the file block by block: an empty battery costs no more than the last one. Until the last one
    /// the scan's name says that it is not whole, wherever it is chosen or reported. False when the medium takes no
    /// more.
    static bool WriteBlocks(SIO::SdbWriterC& file, const std::vector<SIM::ScanPointT>& points, SDI::ScanC& scan,
                            ODM::DbScanRefC& record, GUI::ProgressDialogC& progress)
    {
        constexpr std::size_t blockSize = 10000;
        const StringC name = scan.GetName();
        const StringC incomplete = GUI::FormatText(0, HT_IncompleteScan, name);
        std::size_t measured = 0;
        std::vector<SIO::SdbPointC> block;
        // The body runs at least once, so a scan without points still writes an empty block and is
        // marked as measured. With 25000 points the blocks end at 10000, 20000 and 25000, and just
        // the last one gives the scan its plain name back.
        do {
            block.clear();
            for (; measured < points.size() && block.size() < blockSize; ++measured) {
                const SIM::ScanPointT& point = points[measured];
                block.push_back({point.x, point.y, point.z, point.intensity, {point.red, point.green, point.blue}});
            }
            // The file comes before the record. If writing fails, the record keeps the count and
            // the name of the block before, and does not claim points that the file refused.
            if (file.WritePoints(block.data(), static_cast<unsigned>(block.size())) != CPI::RC_OK) {
                return false;
            }
            scan.SetName(measured < points.size() ? incomplete : name);
            scan.SetPointCount(static_cast<unsigned>(measured));
            scan.SetState(SDI::ScanC::SS_Measured);
            record->SetScan(scan);
            // The added ones avoid a division by zero when there are no points, which then gives
            // 100. After 10000 of 25000 points it is 1000100 / 25001, that is 40.
            progress.SetProgress(static_cast<int>((measured + 1) * 100 / (points.size() + 1)));
        } while (measured < points.size() && !progress.IsCancelled());
        return true;
    }

    static bool Write(const ODM::DbDatabaseC& job, ODM::DbScanRefC record, const std::vector<SIM::ScanPointT>& points)
    {
        constexpr std::size_t bytesOfPoint = 32;

        // A copy that WriteBlocks changes along with the record. Its count and state tell below
        // how far the writing came.
        SDI::ScanC scan = record->GetScan();
        scan.SetTimeStamp(GMAT::Now());
        GUI::ProgressDialogC progress;
        progress.SetTitle(scan.GetName());
        progress.Show();

        std::error_code ignored;
        // A folder that exists already is no error, and any other trouble is left for Create to
        // run into.
        std::filesystem::create_directory(GetFolder(job), ignored);
        SIO::SdbWriterC file;
        if (file.Create(GetFile(job, scan.GetScanDataFileName())) != CPI::RC_OK ||
            !WriteBlocks(file, points, scan, record, progress)) {
            // Space for the points not yet recorded, in units of 1024 bytes and rounded up. With
            // 10000 of 25000 points recorded, 15000 * 32 / 1024 gives 468, plus 1 makes 469.
            const std::size_t missing = (points.size() - scan.GetPointCount()) * bytesOfPoint / 1024 + 1;
            progress.Close();
            GUI::ShowHostMessage(HT_NotEnoughSpace, {StringC(std::to_string(missing))});
        }
        // Decides by state, not by whether an error occurred. If the space ran out after the first
        // block, the scan is still reported with what it has. If nothing was recorded, it is still
        // prepared and can be measured later.
        if (scan.GetState() != SDI::ScanC::SS_Measured) {
            return false;
        }
        StringC report;
        report.Format(L"%s: %d %s", scan.GetName(), scan.GetPointCount(), StringC(0, HT_Points));
        GUI::ShowInfoText(report);
        return true;
    }
};

template <class ControllerT>
class ScanApplicationC : public GUI::SingleControllerAppC {
public:
    ScanApplicationC() { SetController(new ControllerT); }
};

bool HasScanner()
{
    constexpr int scans = 0x1000000;
    constexpr int scanning = 16;
    // The sensor is activated before it is asked what it can do; if that fails, there is no
    // scanner.
    return TPI::Sensor()->Activate() && TPI::Sensor()->IsDeviceAvailable(scans) && TPI::Sensor()->HasFeature(scanning);
}

class ScannerTesterC : public ABL::DefaultExecuteTesterC {
public:
    // The usual conditions are asked for after the scanner, and both must hold.
    bool CanExecute() const override { return HasScanner() && DefaultExecuteTesterC::CanExecute(); }
};

template <class ControllerT, int ID>
class ScanFactoryC
    : public ABL::ApplicationCommandFactoryC<ScanApplicationC<ControllerT>, ID, 0, 0, 0, ID, ScannerTesterC> {
public:
    bool IsAvailable() const override { return HasScanner(); }
    int GetTitleToken() const override { return HT_Scan; }
};

// Nothing here refers to these two by name; they take effect by being constructed.
const ScanFactoryC<ScanDefinitionControllerC, SA_Define> definition;
const ScanFactoryC<ScanMeasuringControllerC, SA_Measure> measuring;

}  // namespace
}  // namespace TBL
