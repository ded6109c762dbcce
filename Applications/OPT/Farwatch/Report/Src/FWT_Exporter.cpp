/*
 * Writes job data into files: points through a format file, all monitoring sets through a
 * stylesheet, and a single set as a text table. The stylesheet way reads each set into a results
 * model, makes a report of the models and lets StyledReport transform it. The format way turns the
 * filter into a query and runs it under a progress dialog. Database errors are caught in both and
 * end as a failed result. The office stylesheet is read from the internal memory, where
 * CopyFormatFile has to have put it.
 */
#include "FWT_Exporter.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_DMPointFilterSetting.h"
#include "API_Assert.h"
#include "API_File.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "FMT_FormatExport.h"
#include "FWT_MonitoringModel.h"
#include "FWT_PositionSetDbListIterator.h"
#include "FWT_ResultsModel.h"
#include "FWT_ShowMessage.h"
#include "FWT_StyledReport.h"
#include "FWT_Texts.h"
#include "GMAT_DateTime.h"
#include "GUIEx_ProgressDialog.h"
#include "GUIEx_ProgressManager.h"
#include "GUIEx_Text.h"
#include "GUI_FileLength.h"
#include "GUI_Format.h"
#include "GUI_MessageDialog.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "ODM_DbAbortTester.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbJob.h"
#include "ODM_DbTechnicalPoint.h"
#include "ODM_DbTechnicalPointFilterList.h"
#include "TPI_InstrumentSetup.h"

#include <filesystem>

namespace FWT {
namespace {

constexpr const char* OFFICE_STYLESHEET = "OPT_MonitoringVigilo.xsl";
constexpr int INTERNAL_MEMORY = ABL::AppSystemInfoC::eInternalMemory;

StringC GetFormatPath(const char* name)
{
    return IO::Path::Combine(IO::Utils::ComposePath(INTERNAL_MEMORY, IO::F_Formats), name);
}

std::string MakeRow(const StringC& name, const SDI::CoordinatePointC& place, double time)
{
    StringC when = GUIEx::DateTimeToString_ISO8601(time);
    // Cuts the fraction of the second, then puts a space for the T: 2024-03-05T07:08:09.25 becomes
    // 2024-03-05 07:08:09.
    when = when.Left(when.Find("."));
    when.Replace(L'T', L' ');
    StringC row;
    // Names of up to 16 characters keep the columns aligned; longer ones shift the row and are cut
    // at 32.
    row.Format("%-16.32s,%15.15s,%15.15s,%12.12s,%31.31s", name, GUI::FormatFileLength(place.GetEasting()),
               GUI::FormatFileLength(place.GetNorthing()), GUI::FormatFileLength(place.GetHeight()), when);
    return row.ToUtf8();
}

std::vector<std::string> MakeLines(const PositionSet& set)
{
    const std::string rule(94, '=');
    const std::string unit = GUI::GetFileLengthUnit().ToUtf8();
    std::vector<std::string> lines = {
        rule,
        "                  All units according to the instrument's regional settings" +
            (unit == "m" ? "." : ", lengths in " + unit + "."),
        rule,
        "ID                       Easting        Northing       Height  Date/Time [yyyy-MM-dd HH:mm:ss]",
        "--                       -------        --------       ------  -------------------------------",
    };
    TPI::InstrumentSetupC setup;
    if (setup.Get() && !setup.GetStationId().IsEmpty()) {
        // What follows the last # is dropped, so S1#3 becomes S1. Without a #, or with the last
        // one in front, the name stays whole rather than becoming empty.
        const int number = setup.GetStationId().ReverseFind(L'#');
        const StringC station = number > 0 ? setup.GetStationId().Left(number) : setup.GetStationId();
        lines.push_back(MakeRow(station, setup.GetStationPosition().GetCoordinates(), setup.GetTime()));
    }
    for (const PositionPtrT& position : *set.GetCollection()) {
        // Positions without this mark get no row, so the table doesn't pass off an older value as
        // one of the last cycle.
        if (position->m_bLastMeasured) {
            lines.push_back(MakeRow(position->GetName(), position->GetLastMeasured(), position->m_dLastMeasTime));
        }
    }
    return lines;
}

/// All that was measured of all sets. Nothing when the job can't be read, or when cancelled.
std::vector<std::unique_ptr<ResultsModel>> ReadResults(GUIEx::ProgressI& progress)
{
    std::vector<std::unique_ptr<ResultsModel>> results;
    PositionSetDbListIterator stored;
    stored.Load(DB_APPL_MONITORING_SET, MonitoringModel().GetPositionRoleName());
    for (const ODM::DbApplicationRefC& entry : stored.GetEntries()) {
        MonitoringModel model;
        // After a cancel the remaining sets are no longer read but skipped with E_NO_SET. Models
        // made before it can still be returned, and ExportSetXml discards them by its own look at
        // IsCanceled.
        const int result = progress.IsCanceled() ? MonitoringModel::E_NO_SET : model.ReadSet(entry);
        // A set of another kind gives null here and is left out like an unreadable one, while the
        // rest go on.
        const auto set = std::dynamic_pointer_cast<MonitoringSet>(model.GetSet());
        if (result != MonitoringModel::E_OK || set == nullptr) {
            API::Log(LOG, 6, "Error when loading set: %d", result);
            continue;
        }
        results.push_back(std::make_unique<ResultsModel>());
        results.back()->SetSet(set);
        const ResultsModel::Error error = results.back()->Calculate(progress);
        // One set that breaks off in this way empties the whole result, so that no report is made
        // with a set missing its measurements. Other errors of Calculate keep the set.
        if (error == ResultsModel::Aborted || error == ResultsModel::DbError) {
            return {};
        }
    }
    return results;
}

/// Counting the measurements of years takes a while, too.
class UserMayCancelC : public ODM::DbAbortTesterI {
public:
    // Keeps a reference, so the progress has to outlive the count that it can stop.
    explicit UserMayCancelC(GUIEx::ProgressI& progress) : m_progress(progress) {}
    bool IsAborted() override { return m_progress.IsCanceled(); }

private:
    GUIEx::ProgressI& m_progress;
};

void ShowError(const StringC& text)
{
    constexpr unsigned number = 9001;
    ShowMessage(GUI::MessageDialogC::MT_Warning, number, text);
}

}  // namespace

StringC Exporter::MakeFileName()
{
    long year = 0, month = 0, day = 0, hour = 0, minute = 0;
    double second = 0.0;
    GMAT::SplitDateTime(GMAT::Now(), year, month, day, hour, minute, second);
    const StringC job = ABL::AppSystemInfoC::Instance()->GetJobName(ABL::AppSystemInfoC::JM_MeasJob);
    StringC name;
    // In job Dam, 5 March 2024 at 07:08 and 9.7 seconds gives 20240305_070809_Dam.txt: the second
    // is cut, not rounded. The job name is normalized because it may hold characters that a file
    // name can't.
    name.Format("%4d%02d%02d_%02d%02d%02d_%s.txt", year, month, day, hour, minute, static_cast<int>(second),
                IO::Path::NormalizeFileName(job));
    return name;
}

bool Exporter::CopyFormatFile()
{
    namespace fs = std::filesystem;
    const fs::path own = API::GetResourceFolder() / "resources" / std::to_string(AT_AppId) / "Formats";
    for (const char* name : {"OPT_Monitoring.frt", OFFICE_STYLESHEET, "OptMonitoringReport[EN].xsl"}) {
        const fs::path target = IO::Path::ToFilesystemPath(GetFormatPath(name));
        std::error_code failure;
        fs::create_directories(target.parent_path(), failure);
        // An existing file is skipped without an error, so a format that the user has changed
        // stays. copy_file sets the code anew, and it fails too when the folder couldn't be made.
        fs::copy_file(own / name, target, fs::copy_options::skip_existing, failure);
        VERIFY(!failure);
    }
    return true;
}

std::string Exporter::MakeSetText(const std::shared_ptr<PositionSet>& set)
{
    // The UTF-8 byte order mark tells programs that would otherwise guess the encoding how to read
    // names beyond ASCII.
    std::string text = "\xEF\xBB\xBF";
    for (const std::string& line : MakeLines(*set)) {
        text += line + "\r\n";
    }
    return text;
}

bool Exporter::ExportSetXml(const StringC& path, GUIEx::ProgressI& progress)
{
    // The stylesheet has to be in its folder before its info is read below.
    CopyFormatFile();
    std::vector<std::unique_ptr<ResultsModel>> results;
    try {
        results = ReadResults(progress);
    } catch (const ODM::DbErrorC& error) {
        // The assignment didn't take place, so results is still empty and the check below returns
        // false.
        API::Log(LOG, 6, "DbError: %d - %.240s", error.GetCode(), error.what());
    }
    if (results.empty() || progress.IsCanceled()) {
        return false;
    }
    // The report holds plain pointers to the models, and StyledReport a reference to the report,
    // so both have to live until Write returns.
    Report report(results);
    const StringC stylesheet = GetFormatPath(OFFICE_STYLESHEET);
    return StyledReport(report, stylesheet, IO::XslTransformer().ReadStylesheetInfo(stylesheet)).Write(path, progress);
}

std::optional<int> Exporter::Export(const StringC& formatPath, const StringC& path,
                                    const ABL::DMPointFilterSettingC& filter)
{
    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    if (!VERIFY(job != nullptr)) {
        return std::nullopt;
    }
    FMT::FormatExportC points;
    // This value stays when the database throws, so the branches at the end still tell the user.
    int result = FMT::PRF_Failed;
    try {
        std::shared_ptr<ODM::DbTechnicalPointFilterListC> filters;
        std::shared_ptr<ODM::DbTechnicalPointSortCriterionC> order;
        filter.GetQuery(job, filters, order);
        VERIFY(points.SetPointsFilter(filters) == FMT::PRF_OK);
        VERIFY(points.SetCoordSys(job->GetJob()->GetCoordinateSystem()) == FMT::PRF_OK);
        // counter and abort refer to progress and are declared after it, so they are destroyed
        // first. All three are gone at the end of the try block, before an error is shown.
        GUIEx::ProgressDialog progress;
        progress.SetTitle(StringC(0, HT_WritingFile));
        progress.Show();
        GUIEx::ProgressManager counter(&progress);
        UserMayCancelC abort(progress);
        // Counted with the same filter that the export uses, so the bar's end fits the points to
        // be written. abort brings the user's cancel into the count, before the first point is
        // exported.
        counter.SetMaximum(static_cast<unsigned>(ODM::DbTechnicalPointExtentC(job).Count(filters.get(), &abort)));
        result = points.Export(job, path, formatPath, order,
                               [&counter](int done) { return counter.SetPosition(static_cast<unsigned>(done)); });
    } catch (const ODM::DbErrorC& error) {
        API::Log(LOG, 6, "DbError: %d - %.240s", error.GetCode(), error.what());
    }
    if (result == FMT::PRF_OK) {
        API::Log(LOG, 4, "Exported points: %d", points.GetCount());
        // May be 0, which a caller has to tell apart from the empty optional of a failure.
        return points.GetCount();
    }
    if (result == FMT::PRF_NoMemory) {
        ShowError(GUI::FormatText(0, HT_NotWritten, IO::Path::GetFileName(path)));
    } else if (result != FMT::PRF_Cancelled) {
        // A cancel ends without a message, since the user asked for it. The exporter's own text
        // comes first, and a general one stands in when it has none.
        ShowError(points.GetError().IsEmpty() ? StringC(0, HT_ExportNotDone) : points.GetError());
    }
    return std::nullopt;
}

}  // namespace FWT
