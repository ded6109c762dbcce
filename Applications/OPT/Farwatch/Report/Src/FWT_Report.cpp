#include "FWT_Report.h"

#include "ABL_AppConfigModel.h"
#include "ABL_AppSystemInfo.h"
#include "ABL_Version.h"
#include "API_Assert.h"
#include "API_Log.h"
#include "FWT_Accessors.h"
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
#include "OS_Apart.h"
#include "SDI_Position.h"

#include <filesystem>

namespace FWT {
namespace {

/// One document.
class ReportWriterC final : public JvqToXml {
public:
    ReportWriterC(const std::vector<std::shared_ptr<MonitoringSet>>& sets, ResultsModel* model,
                  GUIEx::ProgressI& progress, unsigned long long measurements, bool readings)
        : m_sets(sets), m_pModel(model), m_progress(progress), m_counter(&progress), m_bReadings(readings)
    {
        constexpr int passes = 4;  // results, points in search of their readings, points, readings
        m_counter.SetMaximum(passes * measurements);
    }

    /// False when cancelled.
    bool Write(const StringC& path);

private:
    bool Advance() override
    {
        m_bCancelled = m_bCancelled || !m_counter.Step();
        return !m_bCancelled;
    }
    void WriteSections();
    void WriteSets();
    void WriteResults();
    void WriteResults(ResultsModel& model, const MonitoringSet& set);
    void WritePosition(ResultsModel& model, const MonitoringSet& set, const PositionResults& result);
    void WriteMeasurement(const PositionResults& result, const MonitoringSet& set,
                          const ODM::DbTechnicalPointRefC& point);
    void WriteCoordinates(const char* element, const Point& point);
    void AddStations();

    const std::vector<std::shared_ptr<MonitoringSet>>& m_sets;
    ResultsModel* m_pModel;
    GUIEx::ProgressI& m_progress;
    GUIEx::ProgressManager m_counter;
    bool m_bReadings;
    bool m_bCancelled = false;
    TimeRange m_range{GMAT::MinOleDateTimeAsMjd(), GMAT::MaxOleDateTimeAsMjd()};
};

bool ReportWriterC::Write(const StringC& path)
{
    ABL::VersionC version;
    VERIFY(ABL::AppConfigModelC::ReadAppVersion(AT_AppId, version));
    if (m_pModel != nullptr) {
        m_range = m_pModel->GetDateTimeRange();
    }
    IO::XmlStreamWriterC writer(path);
    Begin(ABL::GetMeasurementJob(), writer);
    writer.WriteDeclaration();
    writer.StartElement("OptMonitoring")
        .WriteAttribute("xmlns", "urn:OptMonitoring-1.00")
        .WriteAttribute("xmlVersion", REPORT_VERSION)
        .WriteAttribute("appVersion", version.GetText().c_str());
    WriteSections();
    writer.Close();
    return !m_bCancelled;
}

void ReportWriterC::WriteSections()
{
    const std::pair<const char*, std::function<void()>> sections[] = {
        {"WriteJobInfo", [this] { WriteJobInfo(); }},
        {"WriteUnitConfig", [this] { WriteUnitConfig(); }},
        {"WriteSets", [this] { WriteSets(); }},
        {"WriteResults", [this] { WriteResults(); }},
        {"WriteDbApps",
         [this] {
             AddStations();
             WriteApplicationsUsed();
         }},
        {"WriteTechnicalPointsUsed", [this] { WriteTechnicalPointsUsed(); }},
        {"WriteInstrumentSetupsUsed", [this] { WriteInstrumentSetupsUsed(); }},
        {"WritePointResultsUsed", [this] { WritePointResultsUsed(); }},
        {"WriteOptMeasurementsUsed",
         [this] {
             if (m_bReadings) {
                 WriteOptMeasurementsUsed();
             }
         }},
        {"WriteOptCorrectionsUsed", [this] { WriteOptCorrectionsUsed(); }},
        {"WriteInstrumentsInfo", [this] { WriteInstrumentsInfo(); }},
        {"WriteOptCalibrations", [this] { WriteOptCalibrations(); }},
    };
    for (const auto& [name, write] : sections) {
        m_bCancelled = m_bCancelled || m_progress.IsCanceled();
        if (m_bCancelled) {
            return;
        }
        API::Log(LOG, 3, "R.%s", name);
        write();
    }
}

void ReportWriterC::WriteSets()
{
    for (const auto& set : m_sets) {
        m_pWriter->StartElement("MonitoringSet");
        WriteApplicationIdAttribute(*set->m_refApplication);
        m_pWriter->StartElement("SetPnts");
        for (const PositionPtrT& position : *set->GetCollection()) {
            m_pWriter->StartElement("SetPt");
            if (!position->m_refPR.IsNull()) {
                WritePointResultIdAttribute(*position->m_refPR);
            }
            m_pWriter->EndElement();
        }
        m_pWriter->EndElement();
        m_pWriter->EndElement();
    }
}

void ReportWriterC::WriteResults()
{
    for (const auto& set : m_sets) {
        if (m_pModel != nullptr) {
            WriteResults(*m_pModel, *set);
            continue;
        }
        ResultsModel model;
        model.SetSet(set);
        const ResultsModel::Error result = model.Calculate(m_progress);
        m_bCancelled = m_bCancelled || result == ResultsModel::Aborted;
        if (m_bCancelled) {
            return;
        }
        if (result == ResultsModel::DbError) {
            throw ODM::DbErrorC(ODM::DbErrorC::DE_General, "the results of a set could not be read");
        }
        WriteResults(model, *set);
    }
}

void ReportWriterC::WriteResults(ResultsModel& model, const MonitoringSet& set)
{
    m_pWriter->StartElement("MonitoringResults")
        .WriteAttribute("setName", set.GetName().c_str())
        .WriteAttribute("appId", set.m_refApplication.GetUniqueId());
    WriteTime("startTime", m_range.m_dStart);
    WriteTime("endTime", m_range.m_dEnd);
    m_pWriter->WriteAttribute("setCount", model.GetSetCount());
    // The screens go on with the measurement that they show.
    DbPositionMeasureListIterator& measurements = *model.GetMeasListIterator();
    const PositionPtrT shown = measurements.GetPosition();
    const StringC time = measurements.GetUniqueStr();
    for (const PositionResults& result : model.Results()) {
        if (model.GetResultsListIterator()->IsMarked(result)) {
            WritePosition(model, set, result);
        }
        if (m_bCancelled) {
            break;
        }
    }
    measurements.SetPosition(shown);
    if (!time.IsEmpty()) {
        measurements.SearchUnique(time);
    }
    m_pWriter->EndElement();
}

void ReportWriterC::WriteCoordinates(const char* element, const Point& point)
{
    m_pWriter->StartElement(element);
    WriteReal("e", point.GetX());
    WriteReal("n", point.GetY());
    WriteReal("h", point.GetZ());
    m_pWriter->EndElement();
}

void ReportWriterC::WritePosition(ResultsModel& model, const MonitoringSet& set, const PositionResults& result)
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
    m_pWriter->StartElement("DataSet");
    DbPositionMeasureListIterator& measurements = *model.GetMeasListIterator();
    measurements.SetPosition(result.DesignPos);
    for (bool isThere = !measurements.IsEmpty(); isThere; isThere = Advance() && measurements.Advance()) {
        WriteMeasurement(result, set, measurements.GetCurrentItem());
    }
    m_pWriter->EndElement();
    m_pWriter->EndElement();
}

void ReportWriterC::WriteMeasurement(const PositionResults& result, const MonitoringSet& set,
                                     const ODM::DbTechnicalPointRefC& point)
{
    constexpr int angle = 11;
    const Point nominal = result.DesignPos->GetCoordinates();
    const Point measured = point->GetPosition().GetCoordinates();
    m_pWriter->StartElement("M");
    WritePointIdAttribute(point.GetUniqueId());
    AddUsedApplication(point->GetApplication());
    if (const Displacements moved = Calcs::AlignmentDisplacement(result, set, measured); !moved.IsEmpty()) {
        m_pWriter->WriteAttribute("along", moved.GetAlong()).WriteAttribute("offset", moved.GetOffset());
    }
    WriteReal("vecL2D", nominal.Distance2DTo(measured));
    WriteReal("vecL3D", nominal.Distance3DTo(measured));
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
    const auto use = [this](const ODM::DbTechnicalPointRefC& station) {
        if (!station.IsNull()) {
            AddUsedPoint(station.GetUniqueId());
            AddUsedApplication(station->GetApplication());
        }
    };
    ODM::DbTechnicalPointRefC inForce;
    auto found = ODM::DbTechnicalPointExtentC(m_pDatabase).Query(&filters, {0, ODM::DbSortCriterionC::SC_Time});
    for (; !found.IsAtEnd(); found.Next()) {
        const ODM::DbTechnicalPointRefC station = found.Get();
        const double time = station->GetTimeStamp();
        if (time > m_range.m_dEnd) {
            break;
        }
        if (station->GetApplication().IsNull()) {
            continue;
        }
        if (time <= m_range.m_dStart) {
            inForce = station;
        } else {
            use(station);
        }
    }
    use(inForce);
}

}  // namespace

Report::Report(ResultsModel& model) : m_pModel(&model)
{
    if (VERIFY(model.GetMonitoringSet() != nullptr)) {
        m_sets.push_back(model.GetMonitoringSet());
    }
}

Report::Report(std::vector<std::shared_ptr<MonitoringSet>> sets) : m_sets(std::move(sets)) {}

unsigned long long Report::CountMeasurements() const
{
    unsigned long long count = 0;
    if (m_pModel != nullptr) {
        for (const PositionResults& result : m_pModel->Results()) {
            if (m_pModel->GetResultsListIterator()->IsMarked(result)) {
                count += static_cast<unsigned>(result.SetsCount);
            }
        }
        return count;
    }
    for (const auto& set : m_sets) {
        DbMonitoringMeasResultAccessor measured;
        measured.Attach(*set->m_refApplication);
        const int cycles = std::max(measured.GetSetCount(), 0);
        count += static_cast<unsigned long long>(cycles) * static_cast<unsigned>(set->GetCollection()->Count());
    }
    return count;
}

unsigned long long Report::EstimateSize() const
{
    constexpr unsigned long long perMeasurement = 600;
    constexpr unsigned long long rest = 512550;
    const unsigned long long size = perMeasurement * CountMeasurements() + rest;
    API::Log(LOG, 3, "Calculated size for report: %.2lf KiB", static_cast<double>(size) / 1024.0);
    return size;
}

unsigned long long Report::GetMostForStylesheet() const
{
    constexpr unsigned long long perMeasurement = 4200;
    constexpr unsigned long long perReading = 3800;
    return OS::GetRoomApart() / (perMeasurement + (m_bReadings ? perReading : 0));
}

bool Report::Write(const StringC& path, GUIEx::ProgressI& progress)
{
    const StringC partPath = path + ".part";
    bool isWritten = false;
    try {
        isWritten = ReportWriterC(m_sets, m_pModel, progress, CountMeasurements(), m_bReadings).Write(partPath);
    } catch (const ODM::DbErrorC& error) {
        API::Log(LOG, 6, "DbError: %d - %.240s", error.GetCode(), error.what());
    } catch (const IO::IOException& error) {
        API::Log(LOG, 6, "IO Exception: %.255s", error.m_strMessage);
    }
    std::error_code failure;
    if (isWritten) {
        std::filesystem::rename(IO::Path::ToFilesystemPath(partPath), IO::Path::ToFilesystemPath(path), failure);
    }
    if (!isWritten || failure) {
        IO::File::Delete(partPath);
        return false;
    }
    return true;
}

}  // namespace FWT
