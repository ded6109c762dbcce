/*
 * Holds the state of a comparison: the reference, an alignment, the compared and the survey cloud,
 * and the items that show their names, totals and results. Distances and chainages live in the
 * clouds as scalar fields with a value per point, and a cloud with fewer values than points counts
 * as not yet calculated. Setters that replace a reference, alignment or cloud therefore also drop
 * the results and items that depended on it. UpdateStatistics and UpdateHistogram read both clouds
 * through one iterator and have to be called again after the values change. The settings come from
 * the AppConfigModel set in the constructor.
 */
#include "PCC_AppModel.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_DBCommonFunctions.h"
#include "API_Assert.h"
#include "API_Log.h"
#include "GMAT_DateTime.h"
#include "IO_File.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "IfcObject.h"
#include "ODM_DbTechnicalPoint.h"
#include "PCC_AppConfigModel.h"
#include "PCC_ColorScale.h"
#include "PCC_Deviations.h"
#include "PCC_IfcObject.h"
#include "PCC_JoinScalarIterator.h"
#include "PCC_Surface.h"
#include "PCC_SurfaceDrawer.h"

#include <cmath>
#include <utility>
#include <variant>

namespace PCC {

namespace {

constexpr const char* CHANNEL = "PCC_Tessellon";
constexpr unsigned char PCS_Scan = 1;
constexpr unsigned VERTICAL_PROJECTION = 1;

// Describes one item: its id, its type and what InitItems puts into it. The alternative in m_start
// has to suit m_type, as SetItemVal is chosen by it.
struct ItemStartT {
    AppModel::ItemT m_id;
    GUI::GModelC::ValueTypeT m_type;
    std::variant<std::monostate, unsigned char, unsigned, double, bool, const char*> m_start;  ///< first: empty
};

// Built anew at each call, as the default device is asked for at run time. The constructor takes
// ids and types from here, InitItems the start values, so a new item needs just one line.
std::vector<ItemStartT> GetItems()
{
    using enum GUI::GModelC::ValueTypeT;
    using M = AppModel;
    const unsigned device = ABL::AppSystemInfoC::GetDefaultDevice();
    // Enumerators are converted to unsigned or unsigned char so that they land in the alternative
    // that fits the item type. Empty braces select monostate and leave the item empty, which
    // differs from 0 or an empty text.
    return {
        {M::MI_ReferenceSource, VT_UChar, static_cast<unsigned char>(RS_Undefined)},
        {M::MI_PointCloudSource, VT_UChar, PCS_Scan},
        {M::MI_PrimitivePoint1, VT_ULong, {}},
        {M::MI_PrimitivePoint2, VT_ULong, {}},
        {M::MI_PrimitivePoint3, VT_ULong, {}},
        {M::MI_PrimitiveRadius, VT_Real, 1.0},
        {M::MI_ImpFileType, VT_ULong, unsigned{RS_FromDxf}},
        {M::MI_ImpUnits, VT_ULong, 0U},
        {M::MI_ImpDataType, VT_ULong, unsigned{RS_FromDxf3DFace}},
        {M::MI_ImpDevice, VT_ULong, device},
        {M::MI_ImpFile, VT_WString, ""},
        {M::MI_ImpPtsFileType, VT_ULong, unsigned{RS_FromPts}},
        {M::MI_ImpPtsUnits, VT_ULong, 0U},
        {M::MI_ImpPtsDevice, VT_ULong, device},
        {M::MI_ImpPtsFile, VT_WString, ""},
        {M::MI_UseDesign, VT_Boolean, true},
        {M::MI_DesignType, VT_ULong, 0U},
        {M::MI_DesignLayerName, VT_WString, ""},
        {M::MI_DesignDtmLayerName, VT_WString, ""},
        {M::MI_DesignProjectionType, VT_ULong, VERTICAL_PROJECTION},
        {M::MI_DistDiff, VT_Real, {}},
        {M::MI_PointName, VT_WString, {}},
        {M::MI_Easting, VT_Real, {}},
        {M::MI_Northing, VT_Real, {}},
        {M::MI_Height, VT_Real, {}},
        {M::MI_ProjectedEasting, VT_Real, {}},
        {M::MI_ProjectedNorthing, VT_Real, {}},
        {M::MI_ProjectedHeight, VT_Real, {}},
        {M::MI_Radius, VT_Real, {}},
        {M::MI_DistAlongLine, VT_Real, {}},
        {M::MI_DistA, VT_Real, {}},
        {M::MI_DistB, VT_Real, {}},
        {M::MI_DistC, VT_Real, {}},
        {M::MI_Chainage, VT_Real, {}},
        {M::MI_OffsetHz, VT_Real, {}},
        {M::MI_OffsetVt, VT_Real, {}},
        {M::MI_IfcName, VT_WString, {}},
        {M::MI_IfcClass, VT_WString, {}},
        {M::MI_Reference, VT_UChar, {}},
        {M::MI_ReferenceName, VT_WString, ""},
        {M::MI_UseProjectionOffset, VT_Boolean, false},
        {M::MI_ProjectionOffset, VT_Real, 0.05},
        {M::MI_ReferenceTotalPoints, VT_ULong, {}},
        {M::MI_ReferenceTotalTriangles, VT_ULong, {}},
        {M::MI_ReferenceRoadLayerId, VT_ULong, {}},
        {M::MI_ComparedName, VT_WString, ""},
        {M::MI_ComparedTotalPoints, VT_ULong, {}},
        {M::MI_CalculatedPointCount, VT_ULong, 0U},
        {M::MI_ExcludedPointCount, VT_ULong, 0U},
        {M::MI_MinimumError, VT_Real, {}},
        {M::MI_MaximumError, VT_Real, {}},
        {M::MI_StdDeviation, VT_Real, {}},
        {M::MI_MinimumChainage, VT_Real, {}},
        {M::MI_MaximumChainage, VT_Real, {}},
        {M::MI_Stylesheet, VT_WString, ""},
        {M::MI_ReportDevice, VT_ULong, device},
        {M::MI_ReportFolder, VT_ULong, unsigned{IO::F_Data}},
        {M::MI_ReportFilename, VT_WString, "Filename.xml"},
        {M::MI_Side, VT_WString, {}},
    };
}

bool CarriesField(const PointCloudI* cloud, int field)
{
    return cloud != nullptr && cloud->GetScalarCount(field) > 0;
}

/// Of the job, with the ids of their records.
using JobPointsT = std::vector<std::pair<Point, unsigned>>;

// Covers only as many points as the cloud has ids, with place and id taken from the same index. A
// null cloud, or one without ids, gives an empty list, and ReadPointsAgain then leaves it alone.
JobPointsT GetJobPoints(const PointCloudI* cloud)
{
    JobPointsT points;
    for (unsigned i = 0; cloud != nullptr && i < cloud->GetIdCount(); ++i) {
        points.emplace_back(cloud->GetPoint(i), cloud->GetId(i));
    }
    return points;
}

/// All have to be compared anew.
void SetJobPoints(PointCloudI& cloud, const JobPointsT& points)
{
    // Points and ids are added in pairs, because GetJobPoints relies on equal indices.
    cloud.Clear();
    for (const auto& [place, id] : points) {
        cloud.AddPoint(place);
        cloud.AddId(id);
    }
}

// A record that can't be found counts as deleted, just like one that carries the deletion flag
// among its status bits.
bool IsDeleted(const ODM::DbTechnicalPointRefC& record)
{
    return record.IsNull() || (record->GetStatus() & ODM::DbTechnicalPointC::TS_LogDeleted) != 0;
}

/// Where the record stands by now; false when it is still there. One that has lost its height keeps the place.
bool FollowRecord(const ODM::DbTechnicalPointRefC& record, Point& place)
{
    // A shift of 0.0003 in one coordinate is no move and leaves the place as it was. Since later
    // shifts are measured from that same place, a second 0.0003 in the same direction makes 0.0006
    // and is noticed.
    constexpr double visible = 0.0005;
    constexpr int withHeight = 1;

    GMP::Point3DC now;
    if (!ABL::DBCommonFunctionsC::GetPoint3dFromTechPointRef(record, now, 1, withHeight) ||
        place.IsEqual(Point::FromGmpPoint(now), visible)) {
        return false;
    }
    place = Point::FromGmpPoint(now);
    return true;
}

// Passes on the values of another iterator but gives NOT_SET for those outside the limits. Both
// limits belong to the window: with -0.5 and 0.5 the value 0.5 passes and 0.6 becomes NOT_SET.
// Count and order stay those of the inner iterator, which it owns.
class WindowIteratorC : public ScalarIteratorI {
public:
    WindowIteratorC(std::unique_ptr<ScalarIteratorI> values, double lower, double upper)
        : m_pValues(std::move(values)), m_dLower(lower), m_dUpper(upper)
    {
    }

    void Reset() override { m_pValues->Reset(); }
    unsigned GetTotalCount() const override { return m_pValues->GetTotalCount(); }
    bool Next() override { return m_pValues->Next(); }
    double GetValue() const override
    {
        const double value = m_pValues->GetValue();
        return m_dLower <= value && value <= m_dUpper ? value : NOT_SET;
    }

private:
    std::unique_ptr<ScalarIteratorI> m_pValues;
    double m_dLower;
    double m_dUpper;
};

// A cloud with 100 points and 80 values lacks some; a null cloud, or one with neither points nor
// values, lacks none.
bool LacksValues(const PointCloudI* cloud, int field)
{
    return cloud != nullptr && cloud->GetScalarCount(field) != cloud->GetPointCount();
}

}  // namespace

// Sources other than road, tunnel and terrain model need no design job and give JM_None.
ABL::AppSystemInfoC::JobModeT GetDesignJobMode(int source)
{
    using JobC = ABL::AppSystemInfoC;
    return source == RS_RoadLayer     ? JobC::JM_RoadJob
           : source == RS_TunnelLayer ? JobC::JM_TunnelJob
           : source == RS_Dtm         ? JobC::JM_DtmJob
                                      : JobC::JM_None;
}

// The configuration model is set first, since GetConfigModel looks it up there. All items have to
// be added before InitItems gives them values.
AppModel::AppModel()
{
    VERIFY(ModelHandlerC::SetModel(new AppConfigModel()));
    for (const ItemStartT& item : GetItems()) {
        VERIFY(AddItem(item.m_id, item.m_type));
    }
    InitItems();
}

AppModel::~AppModel()
{
    // Whoever sets m_sectionsModel has to reset it before this model goes.
    VERIFY(m_sectionsModel == 0);
}

// Puts the items back to their start values and reads the settings of the measurement job again.
// Reference, alignment and clouds are not touched here.
void AppModel::InitItems()
{
    for (const ItemStartT& item : GetItems()) {
        std::visit(
            [&](const auto& start) {
                if constexpr (std::is_same_v<std::decay_t<decltype(start)>, std::monostate>) {
                    // Items without a start value are emptied explicitly, so that a repeated call
                    // also removes what was in them.
                    VERIFY(SetItemEmpty(item.m_id));
                } else {
                    VERIFY(SetItemVal(item.m_id, start));
                }
            },
            item.m_start);
    }
    m_JobHelper.Close();
    VERIFY(0 != m_JobHelper.Open(ABL::JobHelperC::JUT_MeasJob));
    // A job named Site1 gives Site1.xml. If the job's name can't be used as a file name, the start
    // value from the table stays.
    const StringC reportName = m_JobHelper.GetJobName() + L".xml";
    if (m_JobHelper.IsOpen() && IO::Path::IsValidFileName(reportName)) {
        VERIFY(SetItemVal(MI_ReportFilename, reportName));
    }
    // The settings belong to a record of one job, so they begin afresh and look for the record of
    // the job opened above.
    m_Settings = {};
    m_Settings.Open();
}

// Callers use the result without testing it, so the handler has to hold an AppConfigModel for as
// long as this model is in use.
AppConfigModel* AppModel::GetConfigModel() const
{
    auto* pCfgModel = dynamic_cast<AppConfigModel*>(ModelHandlerC::GetModel());
    VERIFY(pCfgModel != 0);
    return pCfgModel;
}

// For counts and ids, where 0 means there is nothing to show.
void AppModel::SetOrEmpty(int id, unsigned value)
{
    VERIFY(value != 0 ? SetItemVal(id, value) : SetItemEmpty(id));
}

// Here 0.0 is a proper value and is kept; only an undefined number empties the item.
void AppModel::SetOrEmpty(int id, double value)
{
    VERIFY(IsUndefined(value) ? SetItemEmpty(id) : SetItemVal(id, value));
}

void AppModel::SetOrEmpty(int id, const StringC& value)
{
    VERIFY(value.IsEmpty() ? SetItemEmpty(id) : SetItemVal(id, value));
}

// Takes ownership of reference, which may be null to have none. The one before is put aside while
// it is still held; then its totals, scan ids and results go. Totals and scan ids of the new
// reference therefore have to be set after this call, as SetSurface does with the totals.
void AppModel::SetReference(ReferenceI* reference, const StringC& name)
{
    if (m_pReference) {
        PutReferenceAside();
        m_pReference.reset();
        SetReferenceTotalPoints(0);
        SetReferenceTotalTriangles(0);
        SetReferenceRoadLayerId(0);
        m_Settings.m_ReferenceScanIds.clear();
        ClearResults();
    }
    m_pReference.reset(reference);
    m_ReferencePoints.clear();
    if (reference != nullptr) {
        VERIFY(SetItemVal(MI_UseProjectionOffset, false));  // the shift was that of the reference before
        // With the current sign taken over here, ApplyProjectionSign finds no difference until the
        // user changes the setting.
        reference->SetSignInverted(GetConfigModel()->GetInvertProjectionSign());
    }
    SetReferenceName(name);
    VERIFY(reference != nullptr ? SetItemVal(MI_Reference, static_cast<unsigned char>(1)) : SetItemEmpty(MI_Reference));
}

// Needs a surface that isn't null. The mesh info is read first because SetReference takes the
// surface over, and the totals come last because SetReference empties those of the reference
// before.
void AppModel::SetSurface(std::unique_ptr<Surface> surface, const StringC& name)
{
    const MeshInfo info = surface->GetMeshInfo();
    surface->SetDrawer(std::make_shared<SurfaceDrawer>());
    SetReference(surface.release(), name);
    SetReferenceTotalPoints(info.VerticesCount);
    SetReferenceTotalTriangles(info.TrianglesCount);
}

// Called where the results change or a cloud is replaced, so that the start time of the images
// follows the present state.
void AppModel::BeginPictures()
{
    m_Images.SetStartTime(GMAT::Now());
}

// For changes that make distances invalid, such as another reference or offset. The clouds keep
// their points.
void AppModel::ClearResults()
{
    BeginPictures();
    for (const auto* cloud : {&m_pComparedCloud, &m_pSurveyCloud}) {
        if (*cloud) {
            (*cloud)->ClearScalars();
        }
    }
}

// Removes just the three fields that depend on the alignment; the distances to the reference
// remain valid.
void AppModel::ClearChainages()
{
    for (const auto* cloud : {&m_pComparedCloud, &m_pSurveyCloud}) {
        if (*cloud) {
            (*cloud)->RemoveScalarField(ProjectionData::S_Chainage);
            (*cloud)->RemoveScalarField(ProjectionData::S_OffsetHz);
            (*cloud)->RemoveScalarField(ProjectionData::S_OffsetVt);
        }
    }
}

void AppModel::SetReferenceName(const StringC& name)
{
    SetOrEmpty(MI_ReferenceName, name);
}

void AppModel::SetReferenceSource(unsigned char source)
{
    VERIFY(SetItemVal(MI_ReferenceSource, source));
}

unsigned char AppModel::GetReferenceSource() const
{
    unsigned char source = RS_Undefined;
    GetItemVal(MI_ReferenceSource, source);
    return source;
}

void AppModel::SetReferenceTotalPoints(unsigned count)
{
    SetOrEmpty(MI_ReferenceTotalPoints, count);
}

void AppModel::SetReferenceTotalTriangles(unsigned count)
{
    SetOrEmpty(MI_ReferenceTotalTriangles, count);
}

void AppModel::SetReferenceRoadLayerId(unsigned id)
{
    SetOrEmpty(MI_ReferenceRoadLayerId, id);
}

// Chainages measured along the former alignment mean nothing on another one, nor without any, so
// they go in both cases. With no alignment before there are none to remove.
void AppModel::SetAlignment(ReferenceI* alignment)
{
    if (m_pAlignment) {
        ClearChainages();
    }
    m_pAlignment.reset(alignment);
}

// The name and the scan ids describe the cloud held before. A caller sets those of the new cloud
// after this call, or they would be cleared again.
void AppModel::SetComparedCloud(PointCloudI* cloud)
{
    if (m_pComparedCloud) {
        SetComparedName({});
        m_Settings.m_CloudScanIds.clear();
    }
    m_uThinnedFrom = 0;
    ReplaceCloud(m_pComparedCloud, cloud);
}

void AppModel::SetSurveyCloud(PointCloudI* cloud)
{
    ReplaceCloud(m_pSurveyCloud, cloud);
}

// Common to both clouds: takes ownership of other, which may be null, and brings the total of
// points up to date.
void AppModel::ReplaceCloud(std::unique_ptr<PointCloudI>& cloud, PointCloudI* other)
{
    if (cloud != nullptr && m_CurrentPoint.m_pCloud == cloud.get()) {
        m_CurrentPoint = {};  // the other one may get the same address
    }
    // Replacing no cloud by no cloud changes nothing, so the images keep their start time.
    if (cloud.get() != other) {
        BeginPictures();
    }
    cloud.reset(other);
    CountComparedPoints();
}

// Brings both clouds in line with the job's records: points with deleted records drop out and
// moved ones get their new place. A cloud is refilled only if something in it changed; otherwise
// it keeps its results. With five points of which one was deleted, four are put back.
void AppModel::ReadPointsAgain()
{
    const ODM::DbTechnicalPointExtentC records(m_JobHelper.GetDatabase());
    for (PointCloudI* const cloud : {GetComparedCloud(), GetSurveyCloud()}) {
        const JobPointsT before = GetJobPoints(cloud);
        JobPointsT points;
        bool hasMoved = false;
        for (auto [place, id] : before) {
            const ODM::DbTechnicalPointRefC record = records.Find(id);
            if (!IsDeleted(record)) {
                // FollowRecord stands first because it also updates place; the other way round it
                // would be skipped after the first moved point.
                hasMoved = FollowRecord(record, place) || hasMoved;
                points.emplace_back(place, id);
            }
        }
        // Removing a point shifts the indices of those behind it, so a current point kept from
        // before could mean another one.
        if (points.size() < before.size()) {
            m_CurrentPoint = {};
        }
        // A null cloud can't get here: its list is empty before and after, and nothing has moved.
        if (hasMoved || points.size() < before.size()) {
            SetJobPoints(*cloud, points);
        }
    }
    CountComparedPoints();
}

void AppModel::CountComparedPoints()
{
    unsigned count = 0;
    for (const PointCloudI* const cloud : {GetComparedCloud(), GetSurveyCloud()}) {
        count += cloud != nullptr ? cloud->GetPointCount() : 0;
    }
    SetOrEmpty(MI_ComparedTotalPoints, count);
}

void AppModel::SetComparedName(const StringC& name)
{
    SetOrEmpty(MI_ComparedName, name);
}

void AppModel::SetPointCloudSource(unsigned char source)
{
    VERIFY(SetItemVal(MI_PointCloudSource, source));
}

// Shows one point with its projection. Values that are undefined empty their items, but side,
// radius and the names of a building element are only set, not emptied. ClearPointResult has to
// come first when the point changes, or those of the point before could stay.
void AppModel::SetPointResult(const Point& point, const ProjectionData& projection)
{
    const std::pair<ItemT, double> values[] = {
        {MI_DistDiff, projection.Distance},
        {MI_Easting, point.x},
        {MI_Northing, point.y},
        {MI_Height, point.z},
        {MI_ProjectedEasting, projection.ProjectionX},
        {MI_ProjectedNorthing, projection.ProjectionY},
        {MI_ProjectedHeight, projection.ProjectionZ},
        {MI_DistAlongLine, projection.DistAlongLine},
        {MI_DistA, projection.DistA},
        {MI_DistB, projection.DistB},
        {MI_DistC, projection.DistC},
        {MI_Chainage, projection.Chainage},
        {MI_OffsetHz, projection.OffsetHz},
        {MI_OffsetVt, projection.OffsetVt},
    };
    for (const auto& [id, value] : values) {
        SetOrEmpty(id, value);
    }

    // Without a valid projection there is neither a side nor a radius to give; the items set above
    // remain.
    if (!projection.IsValid()) {
        return;
    }
    constexpr double visible = 0.0005;
    const Point fromReference = point.Subtract(projection.GetProjectedPoint());
    // A point practically on the reference has no meaningful direction: with differences of
    // 0.0003, 0 and 0 the length is below 0.0005 and no side is set.
    if (std::hypot(fromReference.x, fromReference.y, fromReference.z) > visible) {
        VERIFY(SetItemVal(MI_Side, StringC(GetDirectionName(fromReference))));
    }
    const ReferenceI* reference = m_pReference.get();
    if (const auto* element = dynamic_cast<const IfcObject*>(projection.GetReference())) {
        IfcObjectApi* ifcApi = element->GetIfcObjectApi();
        if (!VERIFY(ifcApi != nullptr)) {
            return;
        }
        VERIFY(SetItemVal(MI_IfcName, ifcApi->GetName()));
        VERIFY(SetItemVal(MI_IfcClass, ifcApi->GetClassName()));
        // In a building model the radius is asked of the element that was hit and not of the whole
        // model.
        reference = element;
    }
    if (reference != nullptr) {
        SetOrEmpty(MI_Radius, reference->GetRadiusAt(point));
    }
}

void AppModel::ClearPointResult()
{
    // Goes by the numbers of the ids, so the ones from MI_PointName to MI_IfcClass must all be
    // items that may be emptied. An item with a number outside that range has to be emptied
    // separately, as MI_Side is.
    for (int id = MI_PointName; id <= MI_IfcClass; ++id) {
        VERIFY(SetItemEmpty(id));
    }
    VERIFY(SetItemEmpty(MI_Side));
}

// Returns nothing but renews m_CalculationRange from the settings, so that UpdateStatistics works
// with the present limits.
void AppModel::GetCalculationRange()
{
    const AppConfigModel* settings = GetConfigModel();
    m_CalculationRange = StatisticsCalculator(settings->GetCalcMinDist(), settings->GetCalcMaxDist());
}

// Empties the statistics first, so that items without a new value don't show an old one. Distances
// are then summed up within the calculation range, chainages without limits.
void AppModel::UpdateStatistics()
{
    CountComparedPoints();
    for (int id = MI_CalculatedPointCount; id <= MI_MaximumChainage; ++id) {
        VERIFY(SetItemEmpty(id));
    }
    const auto distances = CreateScalarIterator(ProjectionData::S_Distance);
    if (const unsigned total = distances->GetTotalCount(); total > 0) {
        GetCalculationRange();
        const StatisticsResult result = m_CalculationRange.CalculateStatistics(*distances);
        SetOrEmpty(MI_CalculatedPointCount, result.Count);
        // Of 1000 distances with 950 counted, 50 are excluded. If none is excluded, the item is
        // left empty rather than showing 0.
        SetOrEmpty(MI_ExcludedPointCount, total - result.Count);
        if (result.Count > 0) {
            VERIFY(SetItemVal(MI_MinimumError, result.ValueMin));
            VERIFY(SetItemVal(MI_MaximumError, result.ValueMax));
            VERIFY(SetItemVal(MI_StdDeviation, result.StdDeviation));
        }
    }
    const auto chainages = CreateScalarIterator(ProjectionData::S_Chainage);
    const StatisticsResult range = StatisticsCalculator().CalculateRange(*chainages);
    // Both items stay empty unless the minimum and the maximum form a proper range.
    if (range.ValueMin <= range.ValueMax) {
        VERIFY(SetItemVal(MI_MinimumChainage, range.ValueMin));
        VERIFY(SetItemVal(MI_MaximumChainage, range.ValueMax));
    }
}

// Counts the deviations in classes whose limits are the stops of the colour scale. A scale without
// stops leaves the histogram empty.
void AppModel::UpdateHistogram()
{
    constexpr double smallestClass = 1e-05;

    const std::shared_ptr<ColorScale> scale = GetConfigModel()->m_ColorScale;
    m_Histogram.clear();
    std::vector<double> limits;
    for (std::size_t i = 0; i < scale->m_Stops.size(); ++i) {
        const double value = scale->m_Stops[i].m_dValue;
        if (i > 0) {
            const double size = value - scale->m_Stops[i - 1].m_dValue;
            API::Log(CHANNEL, 3, "Class: %d - %.4f size: %f", i, value, size);
            // Skips a stop that practically coincides with the one before it, as it would make a
            // class without width: the stops -0.02, 0, 0 and 0.02 give the limits -0.02, 0 and
            // 0.02.
            if (std::abs(size) <= smallestClass) {
                continue;
            }
        }
        limits.push_back(value);
    }
    if (!limits.empty()) {
        StatisticsCalculator(limits.front(), limits.back())
            .CalculateHistogram(m_Histogram, limits, *CreateDeviationIterator());
    }
}

// Gives the values of both clouds as one sequence, the compared cloud first, or those of the only
// cloud that has the field. If neither has it, a plain ScalarIteratorI is returned, so callers
// needn't test for null.
std::unique_ptr<ScalarIteratorI> AppModel::CreateScalarIterator(int field) const
{
    const bool isInCompared = CarriesField(m_pComparedCloud.get(), field);
    const bool isInSurvey = CarriesField(m_pSurveyCloud.get(), field);
    if (isInCompared && isInSurvey) {
        return std::make_unique<JoinScalarIterator>(m_pComparedCloud->CreateScalarIterator(field),
                                                    m_pSurveyCloud->CreateScalarIterator(field));
    }
    return isInCompared ? m_pComparedCloud->CreateScalarIterator(field)
           : isInSurvey ? m_pSurveyCloud->CreateScalarIterator(field)
                        : std::make_unique<ScalarIteratorI>();
}

// Distances outside the calculation range come as NOT_SET, but keep their positions.
std::unique_ptr<ScalarIteratorI> AppModel::CreateDeviationIterator() const
{
    return std::make_unique<WindowIteratorC>(CreateScalarIterator(ProjectionData::S_Distance),
                                             GetConfigModel()->GetCalcMinDist(), GetConfigModel()->GetCalcMaxDist());
}

// 0 when the offset is switched off or its field is empty.
double AppModel::GetProjectionOffset() const
{
    bool isMoved = false;
    double offset = 0.0;
    GetItemVal(MI_UseProjectionOffset, isMoved);
    return isMoved && GetItemVal(MI_ProjectionOffset, offset) ? offset : 0.0;
}

void AppModel::ApplyProjectionOffset()
{
    constexpr double tolerance = 1e-5;
    const double offset = GetProjectionOffset();
    // exchange stores the new offset and returns the one before. Switching on 0.05 after 0 gives a
    // difference of 0.05, above the tolerance, and the results are dropped; a second call finds 0
    // and keeps them.
    if (std::abs(offset - std::exchange(m_dAppliedOffset, offset)) > tolerance) {
        ClearResults();
    }
}

// Carries a changed sign setting over to the reference; true if there was a change. Without an
// offset the distances only switch sign, 0.012 to -0.012, which saves a new calculation.
bool AppModel::ApplyProjectionSign()
{
    const bool isInverted = GetConfigModel()->GetInvertProjectionSign();
    if (m_pReference == nullptr || m_pReference->IsSignInverted() == isInverted) {
        return false;
    }
    m_pReference->SetSignInverted(isInverted);
    // Asks for the offset applied last, not the one in the item. The comparison with 0.0 can be
    // exact, because GetProjectionOffset returns just that when the offset is off.
    if (m_dAppliedOffset != 0.0) {  // to the other side now
        ClearResults();
        return true;
    }
    BeginPictures();
    for (const auto* cloud : {&m_pComparedCloud, &m_pSurveyCloud}) {
        if (*cloud) {
            (*cloud)->NegateScalarField(ProjectionData::S_Distance);
        }
    }
    return true;
}

// One cloud with points and a distance for each of them is enough, even if the other one is
// unfinished. NeedsCalculation is stricter and looks for gaps in both.
bool AppModel::HasCompleteResults() const
{
    const auto isComplete = [](const PointCloudI* cloud) {
        return HasPoints(cloud) && !LacksValues(cloud, ProjectionData::S_Distance);
    };
    return isComplete(m_pComparedCloud.get()) || isComplete(m_pSurveyCloud.get());
}

// Chainages are required only while there is an alignment. With no gap in the clouds, a surface
// without triangles still calls for a calculation, as its mesh has yet to be made.
bool AppModel::NeedsCalculation() const
{
    for (const PointCloudI* cloud : {m_pComparedCloud.get(), m_pSurveyCloud.get()}) {
        if (LacksValues(cloud, ProjectionData::S_Distance) ||
            (m_pAlignment && LacksValues(cloud, ProjectionData::S_Chainage))) {
            return true;
        }
    }
    auto* surface = dynamic_cast<Surface*>(m_pReference.get());
    return surface != nullptr && surface->GetMeshInfo().TrianglesCount == 0;
}

AppModel::ReportSettings& AppModel::GetReportSettings(ReportSettings& data) const
{
    VERIFY(GetItemVal(MI_ReportFolder, data.Folder));
    // Set beforehand, so that an empty field means no images.
    data.CopyImages = false;
    GetConfigModel()->GetItemVal(AppConfigModel::MI_CopyImages, data.CopyImages);
    return data;
}

// Tries numbers from 1 until a name is free: with 0001 and 0002 taken it gives
// QV_TempFile_0003.dxf. The file isn't created here, so another call before the caller writes it
// returns the same name. The beginning of the name has to fit the pattern by which AppConfigModel
// deletes these files.
StringC& AppModel::MakeTempDxfFileName(StringC& path)
{
    const StringC folder = IO::Utils::ComposePath(TEMP_DXF_DEVICE, IO::F_Root);
    int number = 0;
    do {
        StringC name;
        name.Format("QV_TempFile_%.4d.dxf", ++number);
        path = IO::Path::Combine(folder, name);
    } while (IO::File::Exists(path));
    return path;
}

}  // namespace PCC
