/*
 * Writes monitoring results as an XML document, whole or as one part of a longer series of
 * measurements, and estimates its size beforehand. Report holds the models and the time span and
 * starts a ReportWriterC, which writes the sets and results first and thereby collects the points
 * and applications that the later sections of its base class describe. A running number over the
 * measurements of all models decides what belongs to the part. A cancel is kept in one flag that
 * ends the loops and sections. The document grows under a temporary name and gets its final one
 * only when complete.
 */
#include "FWT_Report.h"

#include "ABL_AppConfigModel.h"
#include "ABL_AppSystemInfo.h"
#include "ABL_Version.h"
#include "API_Assert.h"
#include "API_Log.h"
#include "FWT_Calcs.h"
#include "FWT_DbPositionMeasureListIterator.h"
#include "FWT_JvqToXml.h"
#include "FWT_PositionResultsListIterator.h"
#include "FWT_ResultsModel.h"
#include "FWT_Texts.h"
#include "GMAT_DateTime.h"
#include "GUIEx_Progress.h"
#include "GUIEx_ProgressManager.h"
#include "IO_File.h"
#include "IO_IOException.h"
#include "IO_Path.h"
#include "IO_XmlStreamWriter.h"
#include "ODM_DbError.h"
#include "ODM_DbTechPointClassFilter.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "ODM_DbTechnicalPointFilterList.h"
#include "SDI_Position.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <filesystem>

namespace FWT {
namespace {

/// One document.
class ReportWriterC final : public JvqToXml {
public:
    // Models, extent and progress are kept by reference and have to outlive the writer.
    ReportWriterC(const std::vector<ResultsModel*>& models, const TimeRange& range, const ReportExtentT& extent,
                  GUIEx::ProgressI& progress, unsigned long long measurements)
        : m_models(models), m_range(range), m_extent(extent), m_progress(progress), m_counter(&progress)
    {
        constexpr int passes = 4;  // results, points in search of their readings, points, readings
        // The bar covers all parts together. With 1000 measurements the maximum is 4000, and a
        // part that begins at measurement 250 starts at 1000.
        m_counter.SetMaximum(passes * measurements);
        m_counter.SetPosition(passes * extent.m_uFirst);
    }

    /// False when cancelled.
    bool Write(const StringC& path);

private:
    bool Advance() override;
    void WriteSections();
    void WriteSets();
    void WriteResults(ResultsModel& model);
    void WritePosition(ResultsModel& model, const PositionResults& result);
    void WriteMeasurements(ResultsModel& model, const PositionResults& result);
    int PassAll(DbPositionMeasureListIterator& measurements, const Point& nominal);
    void WriteMeasurement(const PositionResults& result, const MonitoringSet& set,
                          const ODM::DbTechnicalPointRefC& point);
    void WriteCoordinates(const char* element, const Point& point);
    void AddStations();

    const std::vector<ResultsModel*>& m_models;
    const TimeRange m_range;
    const ReportExtentT& m_extent;
    GUIEx::ProgressI& m_progress;
    GUIEx::ProgressManager m_counter;
    std::chrono::steady_clock::time_point m_lastAsked;
    unsigned long long m_uPassed = 0;  ///< measurements
    bool m_bCancelled = false;
};

// Counts one step and tells whether to go on. A cancel is final: once the flag is set, neither the
// counter nor the progress is asked again.
bool ReportWriterC::Advance()
{
    // Limits how often the progress is asked. If a record takes 10 ms, every fourth call asks,
    // because the time must be more than 30 ms past the last one.
    constexpr std::chrono::milliseconds pause(30);
    const auto now = std::chrono::steady_clock::now();
    m_bCancelled = m_bCancelled || !m_counter.Step();
    // The counter asks once in a percent, and keys wait meanwhile.
    if (now > m_lastAsked + pause) {
        m_lastAsked = now;
        m_bCancelled = m_bCancelled || m_progress.IsCanceled();
    }
    return !m_bCancelled;
}

bool ReportWriterC::Write(const StringC& path)
{
    ABL::VersionC version;
    VERIFY(ABL::AppConfigModelC::ReadAppVersion(AT_AppId, version));
    // The base class keeps the address of this local object, so no section may be written after
    // this method has returned.
    IO::XmlStreamWriterC writer(path);
    Begin(ABL::GetMeasurementJob(), writer);
    writer.WriteDeclaration();
    writer.StartElement("OptMonitoring")
        .WriteAttribute("xmlns", "urn:OptMonitoring-1.00")
        .WriteAttribute("xmlVersion", REPORT_VERSION)
        .WriteAttribute("appVersion", version.GetText().c_str());
    // Marks a part that does not start with the first measurement.
    if (m_extent.m_uFirst > 0) {
        writer.WriteAttribute("continued", true);
    }
    WriteSections();
    // The file has to be finished before the caller renames it. A cancelled document is closed
    // too, and the caller then deletes it.
    writer.Close();
    return !m_bCancelled;
}

void ReportWriterC::WriteSections()
{
    // The order is that of the document, and it is binding. Sets and results note points and
    // applications, applications note setups and more points, the points section gathers results
    // and measurements, and measurements note corrections. A section moved ahead of its sources
    // would lack records.
    const std::pair<const char*, std::function<void()>> sections[] = {
        {"WriteJobInfo", [this] { WriteJobInfo(); }},
        {"WriteUnitConfig", [this] { WriteUnitConfig(); }},
        {"WriteSets", [this] { WriteSets(); }},
        {"WriteResults", [this] { std::ranges::for_each(m_models, [this](auto* model) { WriteResults(*model); }); }},
        {"WriteDbApps",
         [this] {
             // Stations add applications as well as points, so they have to be noted before the
             // applications are written.
             AddStations();
             WriteApplicationsUsed();
         }},
        {"WriteTechnicalPointsUsed", [this] { WriteTechnicalPointsUsed(); }},
        {"WriteInstrumentSetupsUsed", [this] { WriteInstrumentSetupsUsed(); }},
        {"WritePointResultsUsed", [this] { WritePointResultsUsed(); }},
        {"WriteOptMeasurementsUsed",
         [this] {
             // Without the readings no correction is noted either, and the Corrections section
             // stays empty. The setups are still complete, since the points section gathers them.
             if (m_extent.m_bReadings) {
                 WriteOptMeasurementsUsed();
             }
         }},
        {"WriteOptCorrectionsUsed", [this] { WriteOptCorrectionsUsed(); }},
        {"WriteInstrumentsInfo", [this] { WriteInstrumentsInfo(); }},
        {"WriteOptCalibrations", [this] { WriteOptCalibrations(); }},
    };
    for (const auto& [name, write] : sections) {
        // Some sections never call Advance, so a cancel during them is noticed here.
        m_bCancelled = m_bCancelled || m_progress.IsCanceled();
        if (m_bCancelled) {
            return;
        }
        API::Log(LOG, 3, "R.%s", name);
        write();
    }
}

// Lists each position of a set, marked or not. This also notes the application of the set and the
// points of the design results, to which the later sections owe their elements.
void ReportWriterC::WriteSets()
{
    for (const ResultsModel* model : m_models) {
        const MonitoringSet& set = *model->GetMonitoringSet();
        m_pWriter->StartElement("MonitoringSet");
        WriteApplicationIdAttribute(*set.m_refApplication);
        m_pWriter->StartElement("SetPnts");
        for (const PositionPtrT& position : *set.GetCollection()) {
            m_pWriter->StartElement("SetPt");
            // A position without a stored result still gets its SetPt, but an empty one.
            if (!position->m_refPR.IsNull()) {
                WritePointResultIdAttribute(*position->m_refPR);
            }
            m_pWriter->EndElement();
        }
        m_pWriter->EndElement();
        m_pWriter->EndElement();
    }
}

void ReportWriterC::WriteResults(ResultsModel& model)
{
    const MonitoringSet& set = *model.GetMonitoringSet();
    // The application is not noted here, because WriteSets has already done so for the same
    // models.
    m_pWriter->StartElement("MonitoringResults")
        .WriteAttribute("setName", set.GetName().c_str())
        .WriteAttribute("appId", set.m_refApplication.GetUniqueId());
    WriteTime("startTime", m_range.m_dStart);
    WriteTime("endTime", m_range.m_dEnd);
    m_pWriter->WriteAttribute("setCount", model.GetSetCount());
    // The screens go on with the measurement that they show.
    DbPositionMeasureListIterator& measurements = *model.GetMeasListIterator();
    // The iterator belongs to the model and is moved by the loop below, so its position and its
    // current measurement are remembered first.
    const PositionPtrT shown = measurements.GetPosition();
    const StringC time = measurements.GetUniqueStr();
    for (const PositionResults& result : model.Results()) {
        // CountMeasurements uses the same condition; if the two differed, the progress and the
        // size estimate would no longer fit the document.
        if (model.GetResultsListIterator()->IsMarked(result)) {
            WritePosition(model, result);
        }
        if (m_bCancelled) {
            break;
        }
    }
    // The position goes first, as it selects the measurements among which SearchUnique then looks.
    // An empty text means there was no current measurement to return to.
    measurements.SetPosition(shown);
    if (!time.IsEmpty()) {
        measurements.SearchUnique(time);
    }
    m_pWriter->EndElement();
}

// An undefined coordinate is left out, but the element itself is there in any case.
void ReportWriterC::WriteCoordinates(const char* element, const Point& point)
{
    m_pWriter->StartElement(element);
    WriteReal("e", point.GetX());
    WriteReal("n", point.GetY());
    WriteReal("h", point.GetZ());
    m_pWriter->EndElement();
}

void ReportWriterC::WritePosition(ResultsModel& model, const PositionResults& result)
{
    m_pWriter->StartElement("MonPt");
    if (!result.DesignPos->m_refPR.IsNull()) {
        WritePointResultIdAttribute(*result.DesignPos->m_refPR);
    }
    m_pWriter->WriteAttribute("name", result.DesignPos->GetName().c_str()).WriteAttribute("setCount", result.SetsCount);
    WriteCoordinates("Mean", result.AvgCoords);
    WriteCoordinates("Std", result.StdCoords);
    if (!result.DisplaceAlg.IsEmpty()) {
        m_pWriter->StartElement("DisplAlg")
            .WriteAttribute("along", result.DisplaceAlg.GetAlong())
            .WriteAttribute("offset", result.DisplaceAlg.GetOffset())
            .EndElement();
    }
    // DataSet is opened before the call because WriteMeasurements may add the step attribute to
    // it. It remains empty when none of the position's measurements belong to this part.
    m_pWriter->StartElement("DataSet");
    WriteMeasurements(model, result);
    m_pWriter->EndElement();
    m_pWriter->EndElement();
}

void ReportWriterC::WriteMeasurements(ResultsModel& model, const PositionResults& result)
{
    DbPositionMeasureListIterator& measurements = *model.GetMeasListIterator();
    measurements.SetPosition(result.DesignPos);
    const int count = measurements.IsEmpty() ? 0 : measurements.GetItemCount();
    // m_uPassed must grow even for a position that is skipped, as it numbers the measurements of
    // all positions. After a first position with 100 and a second with 50, the second has the
    // numbers 100 to 149. A part from 120 up to but not including 140 skips the first and takes
    // rows 20 to 39 of the second.
    const unsigned long long before = std::exchange(m_uPassed, m_uPassed + static_cast<unsigned>(count));
    if (m_uPassed <= m_extent.m_uFirst || m_extent.m_uEnd <= before) {
        return;
    }
    int step = 1;
    int furthest = 0;
    if (m_extent.m_iMost > 0) {
        // Rounded up, so that the regular rows do not exceed the limit: 1000 measurements with at
        // most 300 give a step of 4, hence 250 rows. A count of 0 gives step 0, which does no harm
        // because the loop with the modulo is then not entered.
        step = (count + m_extent.m_iMost - 1) / m_extent.m_iMost;
        m_pWriter->WriteAttribute("step", step);
    }
    // When each row is a candidate, WriteMeasurement notes the points itself. Only when rows are
    // dropped do the others have to be noted in a pass of their own.
    if (step > 1) {
        furthest = PassAll(measurements, result.DesignPos->GetCoordinates());
    }
    for (int row = 0; row < count && !m_bCancelled; ++row, measurements.Advance()) {
        // With step 4 these are rows 3, 7, 11 and so on, together with the first, the last and the
        // furthest, so that neither the ends nor the peak of a curve are lost.
        const bool isListed = (row + 1) % step == 0 || row == 0 || row == count - 1 || row == furthest;
        const unsigned long long number = before + static_cast<unsigned>(row);
        if (isListed && m_extent.m_uFirst <= number && number < m_extent.m_uEnd) {
            WriteMeasurement(result, *model.GetMonitoringSet(), measurements.GetCurrentItem());
            // The result is not needed, as a cancel sets the flag that the loop tests.
            Advance();
        }
    }
}

/// For what the document says of all measurements, though it lists only some. Gives the row of the one that lies
/// furthest from this place, and stands on the first one again.
int ReportWriterC::PassAll(DbPositionMeasureListIterator& measurements, const Point& nominal)
{
    constexpr double decimals = 1e6;  // of equal ones in the document the first counts
    int furthest = 0;
    double longest = 0.0;
    // The body runs before any test, so there must be a measurement. The caller ensures it: a step
    // above 1 needs more measurements than the limit.
    do {
        const ODM::DbTechnicalPointRefC point = measurements.GetCurrentItem();
        AddUnlistedPoint(point.GetUniqueId());
        AddUsedApplication(point->GetApplication());
        // Distances are compared as whole millionths, the precision of vecL3D. 0.0120001 and
        // 0.0120004 both become 12000, so the earlier row stays. A NaN is never greater and cannot
        // become the furthest.
        const double length = std::round(decimals * nominal.Distance3DTo(point->GetPosition().GetCoordinates()));
        if (length > longest) {
            longest = length;
            furthest = measurements.GetCurrentIndex();
        }
    } while (Advance() && measurements.Advance());
    // The caller counts its rows from 0 and needs the iterator there too.
    measurements.Reset();
    return furthest;
}

void ReportWriterC::WriteMeasurement(const PositionResults& result, const MonitoringSet& set,
                                     const ODM::DbTechnicalPointRefC& point)
{
    constexpr int angle = 11;
    const Point nominal = result.DesignPos->GetCoordinates();
    const Point measured = point->GetPosition().GetCoordinates();
    m_pWriter->StartElement("M");
    // Noting the point here brings its Pt element and, through CollectMeasurements, its readings
    // into the document.
    WritePointIdAttribute(point.GetUniqueId());
    AddUsedApplication(point->GetApplication());
    // Along and offset are missing when no displacement along an alignment can be given; the
    // vector below does not depend on one.
    if (const Displacements moved = Calcs::AlignmentDisplacement(result, set, measured); !moved.IsEmpty()) {
        m_pWriter->WriteAttribute("along", moved.GetAlong()).WriteAttribute("offset", moved.GetOffset());
    }
    WriteReal("vecL2D", nominal.Distance2DTo(measured));
    WriteReal("vecL3D", nominal.Distance3DTo(measured));
    // Both angles are taken from the design position towards the measured one, so they give the
    // direction of the movement.
    WriteReal("vecAz", nominal.AzimuthTo(measured), angle);
    WriteReal("vecVt", nominal.ElevationAngleTo(measured), angle);
    m_pWriter->EndElement();
}

/// Those set up within the time, and the one that was in force when it began.
void ReportWriterC::AddStations()
{
    API::Log(LOG, 3, "DbApps with setups");
    const ODM::DbTechPointStatusFilterC status(0, ODM::DbTechnicalPointC::TS_LogDeleted);
    const ODM::DbTechPointClassFilterC stations(SDI::PositionC::CCF_Reference);
    ODM::DbTechnicalPointFilterListC filters;
    filters.Add(&status);
    filters.Add(&stations);
    // Accepts null because inForce may still be null at the end, when no station precedes the time
    // span.
    const auto use = [this](const ODM::DbTechnicalPointRefC& station) {
        if (!station.IsNull()) {
            AddUsedPoint(station.GetUniqueId());
            AddUsedApplication(station->GetApplication());
        }
    };
    // The query is sorted by name, not by time, so the latest station before the start is known
    // only after the last one has been seen.
    ODM::DbTechnicalPointRefC inForce;
    // By name, an index finds them among the measurements of years.
    auto found = ODM::DbTechnicalPointExtentC(m_pDatabase).Query(&filters, {0, ODM::DbSortCriterionC::SC_Name});
    for (; !found.IsAtEnd() && Advance(); found.Next()) {
        const ODM::DbTechnicalPointRefC station = found.Get();
        const double time = station->GetTimeStamp();
        if (time > m_range.m_dEnd || station->GetApplication().IsNull()) {
            continue;
        }
        // For a span from 100 to 200, a station at 150 is used at once and one at 250 was skipped
        // above. Of those at 50 and 80 the later remains in force. One at exactly 100 is a
        // candidate for that as well.
        if (time > m_range.m_dStart) {
            use(station);
        } else if (inForce.IsNull() || time >= inForce->GetTimeStamp()) {
            inForce = station;
        }
    }
    use(inForce);
}

}  // namespace

// A model without a set is not taken, since the writer dereferences the set; the report then has
// no models.
Report::Report(ResultsModel& model) : m_bWholeTime(false)
{
    if (VERIFY(model.GetMonitoringSet() != nullptr)) {
        m_models.push_back(&model);
    }
}

// Keeps plain pointers, so the caller's models have to outlive this report.
Report::Report(const std::vector<std::unique_ptr<ResultsModel>>& models) : m_bWholeTime(true)
{
    std::ranges::transform(models, std::back_inserter(m_models), &std::unique_ptr<ResultsModel>::get);
}

unsigned long long Report::CountMeasurements(const ReportExtentT& extent) const
{
    // For the first, the last and the furthest row, which may be listed in addition to the regular
    // ones.
    constexpr int besides = 3;
    // The result is an upper bound per position: with a limit of 300, a position with 1000
    // measurements counts as 303. Without a limit, SetsCount is taken as it is.
    const int most = extent.m_iMost > 0 ? extent.m_iMost + besides : std::numeric_limits<int>::max();
    unsigned long long count = 0;
    for (const ResultsModel* model : m_models) {
        for (const PositionResults& result : model->Results()) {
            if (model->GetResultsListIterator()->IsMarked(result)) {
                count += static_cast<unsigned>(std::min(result.SetsCount, most));
            }
        }
    }
    // Cuts the total to the part: of 150 measurements, a part from 120 to 140 has 140 - 120 = 20.
    // A part that begins beyond the total gives 0 instead of wrapping around.
    return std::min(count, extent.m_uEnd) - std::min(count, extent.m_uFirst);
}

// In bytes, from fixed averages: 1000 measurements give 600 * 1000 + 512550 = 1112550, logged as
// 1086.47 KiB.
unsigned long long Report::EstimateSize(const ReportExtentT& extent) const
{
    constexpr unsigned long long perMeasurement = 600;
    constexpr unsigned long long rest = 512550;
    const unsigned long long size = perMeasurement * CountMeasurements(extent) + rest;
    API::Log(LOG, 3, "Calculated size for report: %.2lf KiB", static_cast<double>(size) / 1024.0);
    return size;
}

// Returns true only when the complete document stands under its final name. Errors of the database
// and of input and output are logged and become false; other exceptions pass to the caller.
bool Report::Write(const StringC& path, GUIEx::ProgressI& progress, const ReportExtentT& extent)
{
    // In the same folder as the target, so the rename stays on one volume. A report already at the
    // path is untouched until then.
    const StringC partPath = path + ".part";
    // An empty list also takes the whole time, which keeps front() from being called on it.
    const TimeRange range = m_bWholeTime || m_models.empty()
                                ? TimeRange{GMAT::MinOleDateTimeAsMjd(), GMAT::MaxOleDateTimeAsMjd()}
                                : m_models.front()->GetDateTimeRange();
    bool isWritten = false;
    try {
        // The count is that of all measurements and not of the extent, since the progress covers
        // all parts.
        isWritten = ReportWriterC(m_models, range, extent, progress, CountMeasurements()).Write(partPath);
    } catch (const ODM::DbErrorC& error) {
        API::Log(LOG, 6, "DbError: %d - %.240s", error.GetCode(), error.what());
    } catch (const IO::IOException& error) {
        API::Log(LOG, 6, "IO Exception: %.255s", error.m_strMessage);
    }
    std::error_code failure;
    if (isWritten) {
        // This overload reports a failure through the error code instead of an exception, so it
        // ends in the same clean-up as a cancel.
        std::filesystem::rename(IO::Path::ToFilesystemPath(partPath), IO::Path::ToFilesystemPath(path), failure);
    }
    if (!isWritten || failure) {
        IO::File::Delete(partPath);
        return false;
    }
    return true;
}

}  // namespace FWT
