/*
 * Streams a comparison into an XML file. Write sends the output through WriteFile and WriteContent
 * to a part file, which takes the final name when nothing is missing and the user hasn't
 * cancelled. The element methods share m_pWriter, which is set while the file is being written,
 * and report trouble through m_bComplete and m_bCancelled instead of stopping at once.
 * WriteContent has two shapes: cross sections, or statistics with histogram and point lists.
 * LeaveOutUnnamedPoints and IncludePictures change both the estimate and the output, so they
 * belong before CalculateSize and Write.
 */
#include "PCC_Report.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_Version.h"
#include "API_Assert.h"
#include "API_Log.h"
#include "GMATEx_Transformations.h"
#include "GMAT_DateTime.h"
#include "GMAT_Length.h"
#include "GUIEx_Text.h"
#include "IO_File.h"
#include "IO_IOException.h"
#include "IO_Path.h"
#include "IO_XmlStreamWriter.h"
#include "ODM_DbError.h"
#include "ODM_DbInstrument.h"
#include "ODM_DbTechnicalPoint.h"
#include "PCC_AppConfigModel.h"
#include "PCC_AppModel.h"
#include "PCC_Color.h"
#include "PCC_ColorScale.h"
#include "PCC_Deviations.h"
#include "PCC_PointCloud.h"
#include "PCC_Polyline3D.h"
#include "PCC_ReferenceComposite.h"
#include "PCC_SectionsModel.h"
#include "PCC_ShiftedDesign.h"
#include "PCC_Stylesheet.h"
#include "PCC_Tokens.h"
#include "SDI_ImgImage.h"
#include "SDI_Position.h"
#include "UTL_UtilitySettings.h"

#include <cmath>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <set>

namespace PCC {
namespace {

using P = ProjectionData;

/// Bytes of picture files inside a report. As text they take a third more, and stylesheets read 10 MB at most.
constexpr unsigned long long ROOM_FOR_PICTURES = 6000000;

// Codes 1 to 3 come out alike as "scan", so a reader of the report can't tell them apart. An
// unknown code, including the 0 that WritePointCloudInfo starts from, fails the check and gives an
// empty text.
const char* GetSource(int source)
{
    switch (source) {
        case 1:
        case 2:
        case 3:
            return "scan";
        case 4:
            return "survey";
        case 5:
            return "jvqPoints";
        case 6:
            return "devGrid";
        default:
            VERIFY(!"a source of points that reports know");
            return "";
    }
}

void WritePosition(IO::XmlStreamWriterC& writer, const Point& point)
{
    writer.WriteAttribute("x", point.x).WriteAttribute("y", point.y).WriteAttribute("z", point.z);
}

// The section's x becomes offsetX and its z becomes offsetY; its y is not written. WriteSection
// asks GetAxis for the same two components, so the axes Right and Up agree with these offsets.
void WriteOffsets(IO::XmlStreamWriterC& writer, const GMAT::Transformation4C& toSection, const Point& point)
{
    const Point offsets = GMATEx::TransformPoint(toSection, point);
    writer.WriteAttribute("offsetX", offsets.x).WriteAttribute("offsetY", offsets.z);
}

/// Of the drawing of a section, in job coordinates; so outlines can be drawn as well, which have no offsets.
Point GetAxis(const GMAT::Transformation4C& toSection, const Point& centre, double Point::*component)
{
    // Moving the centre by 1 along a job axis changes the section coordinate by that axis's share
    // in it. Taking off the value at the centre removes the shift of the transformation. If the
    // section's x runs along job y, the shares are 0, 1 and 0.
    const double origin = GMATEx::TransformPoint(toSection, centre).*component;
    const auto getShare = [&](const Point& unit) {
        return GMATEx::TransformPoint(toSection, centre.MoveAlong(unit, 1.0)).*component - origin;
    };
    return {getShare({1.0, 0.0, 0.0}), getShare({0.0, 1.0, 0.0}), getShare({0.0, 0.0, 1.0})};
}

/// The points whose deviations are worth a number in the drawing.
std::vector<bool> FindSectionPeaks(const VectorPointCloud& cloud)
{
    constexpr std::size_t mostPeaks = 8;
    constexpr double placesAcross = 15.0;
    std::vector<bool> isPeak(cloud.GetPointCount());
    std::vector<DeviationT> deviations;
    // Largest distance from the first point with a deviation to another one, as a rough extent of
    // the section.
    double size = 0.0;
    for (unsigned i = 0; i < cloud.GetPointCount(); ++i) {
        const double distance = cloud.GetScalar(P::S_Distance, i);
        if (!IsUndefined(distance)) {
            // The point goes into the list before front() is read, so the list is not empty there
            // and the first point yields a distance of 0.
            deviations.push_back({distance, cloud.GetPoint(i), &cloud, i});
            size = std::max(size, cloud.GetPoint(i).DistanceTo(deviations.front().m_point));
        }
    }
    SortLargestFirst(deviations);
    // The distance handed to FindPeaks is a fifteenth of the extent, but at least 0.01: an extent
    // of 3.0 gives 0.2, one of 0.06 gives 0.01 instead of 0.004. Sorting has changed the order of
    // the list, so a peak leads back to its point in the cloud through m_uIndex.
    for (const std::size_t peak : FindPeaks(deviations, std::max(size / placesAcross, 0.01), mostPeaks)) {
        isPeak[deviations[peak].m_uIndex] = true;
    }
    return isPeak;
}

const char* GetDateFormat(int format)
{
    return format == 0 ? "DD.MM.YY" : format == 1 ? "MM/DD/AA" : format == 2 ? "YY/MM/DD" : "";
}

/// Values of the stops between which the classes of the histogram lie; stops on one place count once.
std::vector<double> GetClassBounds(const ColorScale& scale)
{
    // Neighbouring stops no farther apart than this form no class. Stops at -0.01, 0, 0 and 0.01
    // give three bounds and so two classes, which is the count that WriteHistogram expects of the
    // histogram.
    constexpr double tolerance = 1e-5;
    std::vector<double> bounds;
    for (std::size_t i = 0; i < scale.m_Stops.size(); ++i) {
        if (i == 0 || std::abs(scale.m_Stops[i].m_dValue - scale.m_Stops[i - 1].m_dValue) > tolerance) {
            bounds.push_back(scale.m_Stops[i].m_dValue);
        }
    }
    return bounds;
}

}  // namespace

// The cast is unchecked: SetModel must have been given an AppModel before a method that comes here
// is called.
const AppModel& Report::GetAppModel() const
{
    return static_cast<const AppModel&>(*GetModel());
}

// Both limits belong to the window, so a deviation that equals one of them is still written and
// counted.
bool Report::IsInWindow(double distance) const
{
    const AppConfigModel& settings = *GetAppModel().GetConfigModel();
    return settings.GetCalcMinDist() <= distance && distance <= settings.GetCalcMaxDist();
}

// CalculateSize, WriteContent and WriteCloud all ask here, so that the estimate, the length of the
// progress and the output agree on which clouds are listed. The pointer may be null, which is why
// HasPoints comes before GetIdCount.
bool Report::IsWritten(const PointCloudI* cloud) const
{
    return HasPoints(cloud) && GetAppModel().GetConfigModel()->GetExportPoints() &&
           (!m_bOnlyNamedPoints || cloud->GetIdCount() > 0);
}

// Cancelling is final: once the flag is set, the progress is not asked again and further calls
// return false until Write resets it.
bool Report::Advance(unsigned points)
{
    m_bCancelled = m_bCancelled || !m_progress.Advance(points);
    return !m_bCancelled;
}

unsigned long long Report::CalculateSize() const
{
    // Bytes of a point, and of the values that only some have.
    constexpr unsigned long long point = 180, sectionPoint = 220, alongLine = 27, chainage = 67;
    constexpr unsigned long long picture = 500000;
    const AppModel& model = GetAppModel();
    unsigned long long size =
        4096 + 55ULL * static_cast<unsigned>(model.GetConfigModel()->m_ColorScale->StopCount() + 1);
    // The added 1 leaves room for the enclosing element, even of an empty cloud. A listed cloud of
    // 1000 points with deviations and chainages takes 180 * 1001 + 67 * 1000 = 247180 bytes.
    const auto add = [&size](const PointCloudI& cloud, unsigned long long bytesPerPoint) {
        size += bytesPerPoint * (1ULL + cloud.GetScalarCount(P::S_Distance)) +
                alongLine * cloud.GetScalarCount(P::S_DistAlongLine) + chainage * cloud.GetScalarCount(P::S_Chainage);
    };
    if (m_bWithPictures) {
        // The limit is the one WriteImages keeps to, so larger pictures don't inflate the
        // estimate. Base64 makes four characters of three bytes: 6000000 bytes become 8000000.
        size += std::min(ImageIterator(model.m_Images).CalculateSize(), ROOM_FOR_PICTURES) * 4 / 3;
    }
    if (model.m_sectionsModel != nullptr) {
        // Sections list their points whatever IsWritten says of the clouds, just as WriteSection
        // does.
        for (const auto& section : model.m_sectionsModel->m_Sections) {
            add(section->m_Points, sectionPoint);
        }
    } else {
        size += picture;
        for (const PointCloudI* cloud : {model.GetComparedCloud(), model.GetSurveyCloud()}) {
            if (IsWritten(cloud)) {
                add(*cloud, point);
            }
        }
    }
    API::Log("PCC_Tessellon", 3, "Calculated size for report: %.2lf KiB", static_cast<double>(size) / 1024.0);
    return size;
}

// The old file at the path is untouched until the last step. Incomplete and cancelled reports come
// back as false and leave the caller to tell them apart by asking the progress; errors of the file
// system come as exceptions. In these cases the part file is deleted.
bool Report::Write(const StringC& path, ProgressI& progress)
{
    const StringC partPath = path + ".part";
    // Both flags start afresh, so that a second Write doesn't inherit the outcome of the first.
    // Without a reference the report counts as incomplete from the start.
    m_bComplete = VERIFY(GetAppModel().GetReference() != nullptr);
    m_bCancelled = false;
    m_progress = ProgressCounter(&progress);
    try {
        WriteFile(partPath);
    } catch (const IO::IOException&) {
        IO::File::Delete(partPath);
        throw;
    }
    if (!m_bComplete || m_bCancelled) {
        IO::File::Delete(partPath);
        return false;
    }
    std::error_code failure;
    // The part file lies in the same folder as the target, so this is a change of name and not a
    // copy, and an existing report is replaced in one step. The error code is turned into the
    // IOException that callers expect.
    std::filesystem::rename(IO::Path::ToFilesystemPath(partPath), IO::Path::ToFilesystemPath(path), failure);
    if (failure) {
        IO::File::Delete(partPath);
        throw IO::IOException(path, "Report");
    }
    return true;
}

void Report::WriteFile(const StringC& path)
{
    ABL::VersionC version;
    VERIFY(ABL::AppConfigModelC::ReadAppVersion(AT_AppId, version));
    IO::XmlStreamWriterC writer(path);
    // The writer is a local of this method, so the element methods can be used from here until the
    // pointer is cleared below.
    m_pWriter = &writer;
    writer.WriteDeclaration();
    writer.StartElement("Tessellon")
        .WriteAttribute("xmlns", REPORT_NAMESPACE)
        .WriteAttribute("xmlVersion", REPORT_VERSION)
        .WriteAttribute("appVersion", StringC(version.GetText()).c_str());
    // Without a reference the root element stays empty. Write has already marked such a report as
    // incomplete and discards the file.
    if (GetAppModel().GetReference() != nullptr) {
        WriteContent();
    }
    m_pWriter = nullptr;
    writer.EndAllElements();
    writer.Close();
}

void Report::WriteContent()
{
    const AppModel& model = GetAppModel();
    unsigned long long total = 0;
    for (const PointCloudI* cloud : {model.GetComparedCloud(), model.GetSurveyCloud()}) {
        // A cloud counts once for the pass over its deviations and once more if WriteCloud lists
        // it. With 5000 listed points and 300 others the total is 10300.
        total += cloud != nullptr ? (IsWritten(cloud) ? 2ULL : 1ULL) * cloud->GetPointCount() : 0;
    }
    m_progress.Init(total);

    WriteInstrument();
    m_pWriter->StartElement("Job").WriteAttribute("name", model.m_JobHelper.GetJobName().c_str()).EndElement();
    WriteSettings();
    WriteReferenceInfo();
    if (model.GetAlignment() != nullptr) {
        model.GetAlignment()->WriteXml(*m_pWriter);
    }
    WritePointCloudInfo();
    // While sections are worked on they replace statistics, histogram, deviation map and point
    // lists, hence the early return.
    if (model.m_sectionsModel != nullptr) {
        WriteImages();
        WriteSections();
        return;
    }
    WriteStatistics();
    WriteHistogram();
    WriteDeviationMap();
    WriteImages();
    WriteCloud("SurveyCloud", model.GetSurveyCloud());
    WriteCloud("PointCloud", model.GetComparedCloud());
}

/// All that is compared. A job knows its total stations alone, and one of them may have measured something else.
bool Report::IsByReceiver() const
{
    bool isByReceiver = false;
    const ODM::DbTechnicalPointExtentC points(GetAppModel().m_JobHelper.GetDatabase());
    for (const PointCloudI* cloud : {GetAppModel().GetSurveyCloud(), GetAppModel().GetComparedCloud()}) {
        // One point without an id, without an entry in the job or measured by other means settles
        // the answer as false. So does having no points, because isByReceiver turns true with the
        // first match.
        for (unsigned i = 0; cloud != nullptr && i < cloud->GetPointCount(); ++i) {
            // The ids may be fewer than the points, so the index is checked first; a point beyond
            // them gets a null reference and fails the next test.
            const auto point = i < cloud->GetIdCount() ? points.Find(cloud->GetId(i)) : ODM::DbTechnicalPointRefC();
            if (point.IsNull() || point->GetPosition().GetInstrumentGroup() != SDI::PositionC::IG_GNSS) {
                return false;
            }
            isByReceiver = true;
        }
    }
    return isByReceiver;
}

void Report::WriteInstrument()
{
    IO::XmlStreamWriterC& writer = *m_pWriter;
    writer.StartElement("Instrument");
    try {
        ODM::DbDatabaseC* job = ABL::GetMeasurementJob();
        const auto instruments = ODM::DbInstrumentExtentC(job).Query(nullptr, ODM::NEWEST_FIRST);
        // The query is sorted, so the first entry is the newest instrument of the job.
        // IsByReceiver reads the database as well and has to stay inside the try. Points measured
        // by receiver leave the element without instrument attributes.
        if (!instruments.IsAtEnd() && !IsByReceiver()) {
            const auto instrument = instruments.Get();
            writer.WriteAttribute("name", instrument->GetName().c_str())
                .WriteAttribute("serial", instrument->GetSerialNumber().c_str())
                .WriteAttribute("family", instrument->GetFamily().c_str())
                .WriteAttribute("type", instrument->GetType().c_str());
        }
    } catch (const ODM::DbErrorC& error) {
        API::Log("PCC_Tessellon", 6, "DbError: %d - %.240s", error.GetCode(), error.what());
        // The element is still open and units and time follow as usual, so the XML stays well
        // formed. The flag makes Write discard the file at the end.
        m_bComplete = false;
    }
    const UTL::UtilitySettingsC& units = UTL::UtilitySettingsC::Get();
    writer.StartElement("Units")
        .WriteAttribute(
            "dist", GMAT::GetLengthUnitInfo(GMAT::GetUserLengthUnit(units.GetDistanceUnit()).m_eUnit).m_szReportName)
        .WriteAttribute("distDecimalPlaces", units.GetDistanceDecimals())
        .WriteAttribute("distFootInchFraction", units.GetFootInchFraction())
        .WriteAttribute("flipEasting", units.GetEastingFlipped())
        .WriteAttribute("flipNorthing", units.GetNorthingFlipped())
        .WriteAttribute("dateFormat", GetDateFormat(units.GetDateFormat()))
        .WriteAttribute("timeFormat", units.GetTimeFormat() == 0 ? "HH:mm:ss" : "hh:mm:ss a")
        .EndElement();
    writer.StartElement("DateTime")
        .WriteAttribute("timeStamp", GUIEx::DateTimeToString_ISO8601(GMAT::Now()).c_str())
        .EndElement();
    writer.EndElement();
}

void Report::WriteReferenceInfo()
{
    m_pWriter->StartElement("ReferenceInfo")
        .WriteAttribute("name", GetAppModel().GetItemWStr(AppModel::MI_ReferenceName).c_str());
    GetAppModel().GetReference()->WriteXml(*m_pWriter);
    m_pWriter->EndElement();
}

void Report::WritePointCloudInfo()
{
    const AppModel& model = GetAppModel();
    unsigned char source = 0;
    unsigned points = 0;
    bool hasOffset = false;
    double offset = 0.0;
    // The variables keep their starting values if the model has nothing to put into them, so they
    // must be set before these calls.
    model.GetItemVal(AppModel::MI_PointCloudSource, source);
    model.GetItemVal(AppModel::MI_ComparedTotalPoints, points);
    model.GetItemVal(AppModel::MI_UseProjectionOffset, hasOffset);
    model.GetItemVal(AppModel::MI_ProjectionOffset, offset);
    m_pWriter->StartElement("PointCloudInfo")
        .WriteAttribute("name", model.GetItemWStr(AppModel::MI_ComparedName).c_str())
        .WriteAttribute("source", GetSource(source))
        .WriteAttribute("pointCount", points);
    // Thinning and offset are optional attributes: a stylesheet has to take their absence as "not
    // thinned" and "no offset in use", not as an error.
    if (model.m_uThinnedFrom > 0) {
        m_pWriter->WriteAttribute("thinnedFrom", model.m_uThinnedFrom);
    }
    if (hasOffset) {
        m_pWriter->WriteAttribute("projectionOffset", offset);
    }
    m_pWriter->EndElement();
}

void Report::WriteStatistics()
{
    const AppModel& model = GetAppModel();
    const auto writeCount = [&](const char* name, int item) {
        unsigned value = 0;
        model.GetItemVal(item, value);
        m_pWriter->WriteAttribute(name, value);
    };
    const auto writeReal = [&](const char* name, int item) {
        double value = 0.0;
        model.GetItemVal(item, value);
        m_pWriter->WriteAttribute(name, value);
    };
    m_pWriter->StartElement("Statistics");
    writeCount("calculatedPointCount", AppModel::MI_CalculatedPointCount);
    writeCount("excludedPointCount", AppModel::MI_ExcludedPointCount);
    writeReal("errorMin", AppModel::MI_MinimumError);
    writeReal("errorMax", AppModel::MI_MaximumError);
    writeReal("standardDeviation", AppModel::MI_StdDeviation);
    // The two ends of the chainage are written together or not at all, so a reader that finds one
    // can count on the other.
    if (!model.IsItemEmpty(AppModel::MI_MinimumChainage) && !model.IsItemEmpty(AppModel::MI_MaximumChainage)) {
        writeReal("chainageMin", AppModel::MI_MinimumChainage);
        writeReal("chainageMax", AppModel::MI_MaximumChainage);
    }
    m_pWriter->EndElement();
}

void Report::WriteHistogram()
{
    constexpr int decimals = 4;
    const ColorScale& scale = *GetAppModel().GetConfigModel()->m_ColorScale;
    const HistogramT& histogram = GetAppModel().m_Histogram;
    const std::vector<double> bounds = GetClassBounds(scale);
    // Classes lie between bounds, so there is one bound more: 7 bounds belong to 6 classes. The
    // loop below checks both lengths again and doesn't run past the shorter one.
    VERIFY(histogram.empty() || histogram.size() + 1 == bounds.size());
    m_pWriter->StartElement("Histogram");
    if (bounds.size() > 1) {
        const auto deviations = GetAppModel().CreateScalarIterator(P::S_Distance);
        unsigned below = 0, above = 0;
        // The iterator already stands on its first value, which is why the loop reads before it
        // moves on and must not be entered with no values.
        if (deviations->GetTotalCount() > 0) {
            do {
                const double value = deviations->GetValue();
                // Counts deviations that the window admits but the scale doesn't reach. With a
                // window of -0.1 to 0.1 and bounds from -0.05 to 0.05, -0.07 counts as below,
                // while -0.2 lies outside the window and counts nowhere.
                below += IsInWindow(value) && value < bounds.front() ? 1 : 0;
                above += IsInWindow(value) && value > bounds.back() ? 1 : 0;
            } while (deviations->Next());
        }
        m_pWriter->WriteAttribute("below", below).WriteAttribute("above", above);
    }
    for (std::size_t i = 0; i < histogram.size() && i + 1 < bounds.size(); ++i) {
        // A class takes the colour in its middle, since at a bound two classes meet: from 0.01 to
        // 0.03 it is the colour at 0.02.
        m_pWriter->StartElement("Bin")
            .WriteAttribute("low", bounds[i], decimals)
            .WriteAttribute("high", bounds[i + 1], decimals)
            .WriteAttribute("count", histogram[i].Count)
            .WriteAttribute("color", ColorToRgbText(scale.GetColor((bounds[i] + bounds[i + 1]) / 2.0)).c_str())
            .EndElement();
    }
    m_pWriter->EndElement();
}

void Report::WriteImages()
{
    // A copy is moved along, so the place at which the iterator in the model stands does not
    // change. An image with an empty name marks the end; if the first is one, the whole element is
    // left out.
    ImageIterator images = GetAppModel().m_Images;
    auto image = images.First();
    if (image->GetName().IsEmpty()) {
        return;
    }
    // With no room, the test on the size below fails for each picture and the report holds their
    // names alone.
    unsigned long long room = m_bWithPictures ? ROOM_FOR_PICTURES : 0;
    m_pWriter->StartElement("Images");
    if (!GetAppModel().m_ReportImageFolder.IsEmpty()) {
        m_pWriter->WriteAttribute("folder", GetAppModel().m_ReportImageFolder.c_str());
    }
    for (; !image->GetName().IsEmpty(); image = images.Next()) {
        m_pWriter->StartElement("Image")
            .WriteAttribute("filename", images.GetFileName().c_str())
            .WriteAttribute("width", static_cast<int>(image->GetWidth()))
            .WriteAttribute("height", static_cast<int>(image->GetHeight()));
        if (!image->GetDescription().IsEmpty()) {
            m_pWriter->WriteAttribute("desc", image->GetDescription().c_str());
        }
        const std::filesystem::path path = IO::Path::ToFilesystemPath(images.GetFilePath());
        // Pictures are taken in order as long as they fit. With 6000000 bytes of room and files of
        // 4000000, 3000000 and 1000000, the first and third are embedded; the second keeps its
        // name and dimensions without data. An empty file gets no data either.
        if (const auto size = IO::File::GetSize(path); size > 0 && size <= room) {
            std::ifstream file(path, std::ios::binary);
            m_pWriter->WriteAttribute("data", ToBase64({std::istreambuf_iterator<char>(file), {}}).c_str());
            room -= size;
        }
        m_pWriter->EndElement();
    }
    m_pWriter->EndElement();
}

/// Of a job point; empty for one that is gone.
StringC Report::GetPointName(unsigned id)
{
    try {
        const auto point = ODM::DbTechnicalPointExtentC(GetAppModel().m_JobHelper.GetDatabase()).Find(id);
        return point.IsNull() ? StringC() : point->GetName();
    } catch (const ODM::DbErrorC& error) {
        API::Log("PCC_Tessellon", 6, "DbError: %d - %.240s", error.GetCode(), error.what());
        // The caller carries on with an empty name; the flag sees to it that the finished file is
        // discarded. This is why the method can't be const.
        m_bComplete = false;
        return StringC();
    }
}

void Report::WriteMeasuredPoint(const PointCloudI& cloud, unsigned index)
{
    if (cloud.GetIdCount() > index) {
        m_pWriter->WriteAttribute("name", GetPointName(cloud.GetId(index)).c_str());
    }
    WritePosition(*m_pWriter, cloud.GetPoint(index));
}

/// With chainage and offsets of the alignment when there is one.
ProjectionData Report::GetProjection(ReferenceI& reference, const PointCloudI& cloud, unsigned index) const
{
    ProjectionData projection = reference.GetProjection(cloud, index);
    if (ReferenceI* alignment = GetAppModel().GetAlignment()) {
        // Just three values are taken from the alignment. The distance, the projected point and
        // the rest still refer to the reference that was compared with.
        const ProjectionData onAlignment = alignment->GetProjection(cloud, index);
        projection.Chainage = onAlignment.Chainage;
        projection.OffsetHz = onAlignment.OffsetHz;
        projection.OffsetVt = onAlignment.OffsetVt;
    }
    return projection;
}

void Report::WriteCloud(const char* element, const PointCloudI* cloud)
{
    constexpr unsigned pointsPerReport = 2048;
    if (!IsWritten(cloud)) {
        return;
    }
    const bool hasNames = cloud->GetIdCount() != 0;
    // The arrays run parallel to the points: a deviation for every point, and ids for all of them
    // or for none. A cloud that breaks this is left out, and the report counts as incomplete.
    if (!VERIFY(cloud->GetScalarCount(P::S_Distance) == cloud->GetPointCount()) ||
        !VERIFY(!hasNames || cloud->GetIdCount() == cloud->GetPointCount())) {
        m_bComplete = false;
        return;
    }
    m_pWriter->StartElement(element).StartElement("Points");
    for (unsigned i = 0; i < cloud->GetPointCount(); ++i) {
        const ProjectionData projection = GetProjection(*GetAppModel().GetReference(), *cloud, i);
        // Points outside the window are missing from the list, but they still count towards the
        // progress below.
        if (IsInWindow(projection.Distance)) {
            m_pWriter->StartElement("Point");
            WriteMeasuredPoint(*cloud, i);
            WriteProjection(projection);
            m_pWriter->EndElement();
        }
        // Reports in blocks, after the indices 2047, 4095 and so on; of 5000 points the last 904
        // are not reported. Cancelling leaves the loop but not the method, so the open elements
        // are still closed before Write deletes the file.
        if (i % pointsPerReport == pointsPerReport - 1 && !Advance(pointsPerReport)) {
            break;
        }
    }
    m_pWriter->EndElement().EndElement();
}

void Report::WriteProjection(const ProjectionData& projection, const GMAT::Transformation4C* toSection)
{
    m_pWriter->StartElement("Projection");
    WritePosition(*m_pWriter, projection.GetProjectedPoint());
    m_pWriter->WriteAttribute("dist", projection.Distance)
        .WriteAttribute(
            "color",
            ColorToRgbText(GetAppModel().GetConfigModel()->m_ColorScale->GetColor(projection.Distance)).c_str());
    const std::pair<const char*, double> values[] = {{"distAlongLine", projection.DistAlongLine},
                                                     {"distA", projection.DistA},
                                                     {"distB", projection.DistB},
                                                     {"distC", projection.DistC},
                                                     {"chainage", projection.Chainage},
                                                     {"offsetHz", projection.OffsetHz},
                                                     {"offsetVt", projection.OffsetVt}};
    // An undefined value gives no attribute, so a stylesheet can test for its presence instead of
    // knowing a special number.
    for (const auto& [name, value] : values) {
        if (!IsUndefined(value)) {
            m_pWriter->WriteAttribute(name, value);
        }
    }
    // An id of -1 means that the reference has none, so it must not reach the report as a number.
    if (projection.GetReference() != nullptr && projection.GetReference()->GetId() != -1) {
        m_pWriter->WriteAttribute("refId", projection.GetReference()->GetId());
    }
    if (toSection != nullptr) {
        WriteOffsets(*m_pWriter, *toSection, projection.GetProjectedPoint());
    }
    m_pWriter->EndElement();
}

void Report::WriteSections()
{
    m_pWriter->StartElement("Sections");
    // Sets count a point once even if it lies in several sections or in both clouds. With 10
    // measured ids and two sections showing 3, 4 and 4, 5, three are shown and 7 lie in none.
    std::set<unsigned> measured, shown;  // one by one; two sections may share some
    const auto addIds = [](std::set<unsigned>& ids, const PointCloudI* cloud) {
        for (unsigned i = 0; cloud != nullptr && i < cloud->GetIdCount(); ++i) {
            ids.insert(cloud->GetId(i));
        }
    };
    addIds(measured, GetAppModel().GetComparedCloud());
    addIds(measured, GetAppModel().GetSurveyCloud());
    for (const auto& section : GetAppModel().m_sectionsModel->m_Sections) {
        addIds(shown, &section->m_Points);
    }
    // Clouds without ids can't be matched with the sections, so both figures are left out. The
    // subtraction is unsigned and relies on the shown ids being among the measured ones. The
    // attributes must come before the alignment, which is a child element.
    if (!measured.empty()) {
        m_pWriter->WriteAttribute("reach", GetAppModel().m_sectionsModel->GetReach(), 3)
            .WriteAttribute("pointsInNone", static_cast<unsigned>(measured.size() - shown.size()));
    }
    if (GetAppModel().GetAlignment() != nullptr) {
        GetAppModel().GetAlignment()->WriteXml(*m_pWriter);
    }
    for (const auto& section : GetAppModel().m_sectionsModel->m_Sections) {
        WriteSection(*section);
    }
    m_pWriter->EndElement();
}

void Report::WriteSection(const Section& section)
{
    IO::XmlStreamWriterC& writer = *m_pWriter;
    writer.StartElement("Section").WriteAttribute("chainage", section.m_Chainage);
    const GMAT::Transformation4C toSection = section.GetTransformation();
    // Right and Up are directions in job coordinates, taken from the transformation of the whole
    // section. With Center they let a stylesheet draw outlines in the same system as the point
    // offsets.
    const std::pair<const char*, Point> places[] = {{"Center", section.m_Center},
                                                    {"Normal", section.m_Normal},
                                                    {"Right", GetAxis(toSection, section.m_Center, &Point::x)},
                                                    {"Up", GetAxis(toSection, section.m_Center, &Point::z)}};
    for (const auto& [name, point] : places) {
        writer.StartElement(name);
        WritePosition(writer, point);
        writer.EndElement();
    }
    writer.StartElement("Profile");
    // The parts of a composite are written straight into Profile, without an element for the
    // composite itself, so a reader finds the same level of nesting for one line as for several.
    if (const auto* composite = dynamic_cast<const ReferenceComposite*>(section.m_Profile.get())) {
        for (const auto& child : composite->GetChildren()) {
            child->WriteXml(writer);
        }
    } else if (section.m_Profile != nullptr) {
        section.m_Profile->WriteXml(writer);
    }
    writer.EndElement();
    if (const auto shifted = GetShiftedDesign(static_cast<AppModel&>(*GetModel()), section); !shifted.empty()) {
        writer.StartElement("ShiftedProfile");
        for (const std::vector<Point>& line : shifted) {
            Polyline3D(line).WriteXml(writer);
        }
        writer.EndElement();
    }
    writer.StartElement("Points");
    // Found over the whole section before the loop, because a peak shows only in comparison with
    // the other points. The result has an entry for each point, so it shares the loop's index.
    const std::vector<bool> peaks = FindSectionPeaks(section.m_Points);
    // Without a profile there is nothing to project on: Points then stays empty, as Profile does.
    for (unsigned i = 0; section.m_Profile != nullptr && i < section.m_Points.GetPointCount(); ++i) {
        const Point& point = section.m_Points.GetPoint(i);
        // The transformation belongs to this one point and serves both the measured and the
        // projected position, so that the line between them is right in the drawing.
        const GMAT::Transformation4C toDrawing = section.GetTransformation(i);
        writer.StartElement("Point");
        WriteMeasuredPoint(section.m_Points, i);
        WriteOffsets(writer, toDrawing, point);
        if (peaks[i]) {
            writer.WriteAttribute("peak", true);
        }
        WriteProjection(GetProjection(*section.m_Profile, section.m_Points, i), &toDrawing);
        writer.EndElement();
    }
    writer.EndElement().EndElement();
}

}  // namespace PCC
