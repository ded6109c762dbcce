#include "GRD_AppModel.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_DBCommonFunctions.h"
#include "ABL_PointPlace.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "API_Log.h"
#include "GMP_Point3D.h"
#include "GRD_AppDbResults.h"
#include "GRD_AppId.h"
#include "GRD_DbJobFilterSettings.h"
#include "GRD_Texts.h"
#include "GUIEx_GModelJvqPersistence.h"
#include "ODM_DbApplicationTypeFilter.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbTechPointCodeFilter.h"
#include "ODM_DbTechPointPurposeFilter.h"

#include <algorithm>
#include <unordered_set>

namespace GRD {
namespace {

constexpr const char* SETTINGS = "GirderonSettings";

using IdSetT = std::unordered_set<unsigned>;
using PointT = ODM::DbTechnicalPointC;

IdSetT FindPoints(ODM::DbDatabaseC* job, const ODM::DbFilterC& filter)
{
    IdSetT ids;
    for (auto point = ODM::DbTechnicalPointExtentC(job).Query(&filter); !point.IsAtEnd(); point.Next()) {
        ids.insert(point.Get().GetUniqueId());
    }
    return ids;
}

IdSetT FindGiven(ODM::DbDatabaseC* job)
{
    return FindPoints(job, ODM::DbTechPointPurposeFilterC(ABL::GetGivenPurposes(job)));
}

/// visit(id of a mean, ids of the measurements behind it)
template <class VisitT>
void ForEachMean(ODM::DbDatabaseC* job, VisitT visit)
{
    const ODM::DbTechPointPurposeFilterC isMean({PointT::PU_Mean}), isMeasured({PointT::PU_Point});
    for (auto mean = ODM::DbTechnicalPointExtentC(job).Query(&isMean); !mean.IsAtEnd(); mean.Next()) {
        const auto id = mean.Get()->GetAbstractPoint();
        std::vector<unsigned> measured;
        for (auto point = id->GetTechnicalPoints().Query(&isMeasured); !point.IsAtEnd(); point.Next()) {
            measured.push_back(point.Get().GetUniqueId());
        }
        visit(mean.Get().GetUniqueId(), measured);
    }
}

/// What was given or measured, without the measurements behind a mean. Rounds and sights say where a point was, and a
/// peg has the id of the point for which it stands: a line through two of them isn't that of the design.
IdSetT FindPlaces(ODM::DbDatabaseC* job)
{
    IdSetT places = FindPoints(job, ODM::DbTechPointPurposeFilterC(ABL::GetDesignPurposes()));
    ForEachMean(job, [&places](unsigned, const std::vector<unsigned>& measured) {
        std::ranges::for_each(measured, [&places](unsigned id) { places.erase(id); });
    });
    return places;
}

/// What only this application has measured, be it once or often.
IdSetT FindOwn(ODM::DbDatabaseC* job)
{
    IdSetT own = FindPoints(job, ODM::DbApplicationTypeFilterC(AT_AppId));
    ForEachMean(job, [&own](unsigned mean, const std::vector<unsigned>& measured) {
        if (!measured.empty() && std::ranges::all_of(measured, [&own](unsigned id) { return own.contains(id); })) {
            own.insert(mean);
        }
    });
    return own;
}

/// A column for each point with a place for which `isWanted` holds.
template <class WantT>
void ReadPoints(ODM::DbDatabaseC* job, Column::MeasureType type, const char* prefix, ColumnVecT& columns,
                WantT isWanted)
{
    ODM::DbTechnicalPointC::ForEach(job, [&](unsigned id, const StringC& name, const SDI::PositionC& position) {
        GMP::Point3DC place;
        if (isWanted(id) && ABL::DBCommonFunctionsC::MapPosition2GeoPoint(position, place)) {
            columns.push_back(
                Column::Create(type, StringC(prefix) + name, ODM::DbTechnicalPointRefC(job, id), Point(place)));
        }
    });
}

/// As two storeys of a column are, which may be designed some centimetres apart. A bolt is never that near to a centre.
bool AreAboveEachOther(const Point& a, const Point& b)
{
    constexpr double farthest = 0.05;
    constexpr double perMetre = 0.02;
    const double aside = a.Distance2DTo(b);
    return aside < farthest && aside < perMetre * std::abs(a.GetZ() - b.GetZ());
}

}  // namespace

ODM::DbDatabaseC* GetDesignJob()
{
    return ABL::AppSystemInfoC::Instance()->GetJobDatabase(ABL::AppSystemInfoC::JM_DataJob);
}

AppConfigModel::AppConfigModel()
{
    SetConfigurationId(1);
    SetVersion(1);
    SetTitle(StringC(AT_AppId, EPMM_GRD_APP_NAME_MENU));
    SetApplicationId(AT_AppId);
    VERIFY(AddItem(MI_UseCenterCode, VT_Boolean));
    VERIFY(AddItem(MI_CenterCode, VT_WString));
    SetDefaults();
}

void AppConfigModel::SetDefaults()
{
    VERIFY(SetItemVal(MI_UseCenterCode, false));
    VERIFY(SetItemEmpty(MI_CenterCode));
}

bool AppConfigModel::GetUseCenterCode() const
{
    bool use = false;
    VERIFY(GetItemVal(MI_UseCenterCode, use));
    return use;
}

AppModel::AppModel()
    : m_appSettings(std::make_unique<GUIEx::GModelJvqPersistence>(GUIEx::GModelJvqPersistence::PK_Settings)),
      m_dbJobFilter(std::make_unique<DbJobFilterSettings>())
{
    constexpr struct {
        int m_iId;
        ValueTypeT m_eType;
    } items[] = {{MI_Task, VT_ULong},          {MI_UseDesignLine, VT_Boolean},
                 {MI_LineName, VT_WString},    {MI_TaskDescription, VT_WString},
                 {MI_ColumnName1, VT_WString}, {MI_ColumnName2, VT_WString},
                 {MI_ColumnName3, VT_WString}, {MI_Easting, VT_Real},
                 {MI_Northing, VT_Real},       {MI_Height, VT_Real},
                 {MI_Delta1, VT_Real},         {MI_Delta2, VT_Real},
                 {MI_Delta3, VT_Real},         {MI_Delta4, VT_Real},
                 {MI_Tolerance1, VT_Real},     {MI_Tolerance2, VT_Real},
                 {MI_DesignHeight, VT_Real}};
    VERIFY(ModelHandlerC::SetModel(new AppConfigModel));
    for (const auto& item : items) {
        VERIFY(AddItem(item.m_iId, item.m_eType));
    }
    SetDefaults();
}

AppModel::~AppModel() = default;

AppConfigModel* AppModel::GetConfigModel() const
{
    return static_cast<AppConfigModel*>(GetModel());
}

void AppModel::OpenMeasurementJob()
{
    if (m_measJobHelper.Open(ABL::JobHelperC::JUT_MeasJob) != nullptr &&
        !m_appSettings->LoadDbApplication(AT_AppId, SETTINGS)) {
        VERIFY(!GUIEx::CreateDbApplication(AT_AppId, SETTINGS).IsNull() &&
               m_appSettings->LoadDbApplication(AT_AppId, SETTINGS));
    }
}

unsigned AppModel::GetTask() const
{
    unsigned task = 0;
    GetItemVal(MI_Task, task);
    return task;
}

void AppModel::SetDefaults()
{
    VERIFY(SetItemVal(MI_Task, static_cast<unsigned>(CM_ColumnPositionAtBase)));
    VERIFY(SetItemEmpty(MI_LineName));
    VERIFY(SetItemVal(MI_UseDesignLine, true));
    SetResultsEmpty();
}

void AppModel::BeginTask()
{
    for (const int item : {MI_ColumnName1, MI_ColumnName2, MI_ColumnName3}) {
        m_namesBefore[m_uTaskBefore][item] = GetItemWStr(item);
    }
    SetResultsEmpty();
    m_uTaskBefore = GetTask();
    const ColumnVecT& offered = *GetColumnList();
    for (const auto& [item, name] : m_namesBefore[m_uTaskBefore]) {
        if (std::ranges::find(offered, name, &Column::GetName) != offered.end()) {
            VERIFY(SetItemVal(item, name));
        }
    }
}

void AppModel::SetResultsEmpty()
{
    API::Log(LOG, 3, "SetResultsEmpty()");
    for (const int item : {MI_TaskDescription, MI_ColumnName1, MI_ColumnName2, MI_ColumnName3}) {
        VERIFY(SetItemEmpty(item));
    }
    SetResultsNumericEmpty();
}

void AppModel::SetResultsNumericEmpty()
{
    API::Log(LOG, 3, "SetResultsNumericEmpty()");
    for (const int item : {MI_Easting, MI_Northing, MI_Height, MI_Delta1, MI_Delta2, MI_Delta3, MI_Delta4,
                           MI_Tolerance1, MI_Tolerance2, MI_DesignHeight}) {
        VERIFY(SetItemEmpty(item));
    }
}

void AppModel::SetColumnNames(const ColumnVecT& columns)
{
    for (int i = 0; i < 3; ++i) {
        if (static_cast<std::size_t>(i) < columns.size()) {
            VERIFY(SetItemVal(MI_ColumnName1 + i, columns[static_cast<std::size_t>(i)]->GetName()));
        } else {
            VERIFY(SetItemEmpty(MI_ColumnName1 + i));
        }
    }
}

bool AppModel::IsLineUsed() const
{
    bool isUsed = false;
    VERIFY(GetItemVal(MI_UseDesignLine, isUsed));
    return isUsed;
}

double AppModel::GetNumber(int item) const
{
    double value = GMP::UNDEFINED;
    GetItemVal(item, value);
    return value;
}

void AppModel::SetNumber(int item, double value)
{
    VERIFY(GMP::IsNAN(value) ? SetItemEmpty(item) : SetItemVal(item, value));
}

// The jobs' columns.

void AppModel::ReloadColumns()
{
    OpenMeasurementJob();
    ApplyCodeFilter();
    LoadColsDesign();
    LoadColsMeasured();
}

void AppModel::LoadColsDesign()
{
    API::Log(LOG, 3, "LoadColsDesign");
    m_colsDesign.clear();
    m_designByEasting.clear();
    ODM::DbDatabaseC* const job = GetDesignJob();
    if (job == nullptr) {
        return;
    }
    IdSetT given;
    try {
        const IdSetT points = FindPlaces(job);
        given = FindGiven(job);
        const IdSetT own = FindOwn(job);
        const auto code = GetConfigModel()->GetUseCenterCode()
                              ? ODM::DbCodeDescriptorC::Find(job, GetConfigModel()->GetCenterCode())
                              : ODM::DbCodeDescriptorRefC();
        const IdSetT coded = code.IsNull() ? IdSetT() : FindPoints(job, ODM::DbTechPointCodeFilterC(code));
        ReadPoints(job, Column::MT_Design, "#", m_colsDesign, [&](unsigned id) {
            return points.contains(id) && !own.contains(id) && (code.IsNull() || coded.contains(id));
        });
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
    }
    for (const ColumnPtrT& column : m_colsDesign) {
        m_designByEasting.emplace_back(column->GetCenter().GetX(), column);
    }
    std::ranges::stable_sort(m_designByEasting, {}, &std::pair<double, ColumnPtrT>::first);
    // Lists have what was measured among the points, unless it is all that there is.
    const auto measured = std::ranges::stable_partition(m_colsDesign, [&given](const ColumnPtrT& column) {
        return given.contains(column->GetTechPoint().GetUniqueId());
    });
    if (measured.size() < m_colsDesign.size()) {
        m_colsDesign.erase(measured.begin(), measured.end());
    }
    API::Log(LOG, 3, " ... total count: %d", static_cast<int>(m_colsDesign.size()));
}

/// The nearest in plan, within a metre in each direction. Of several above each other the one at the nearest height. In
/// a job that is measured into, too, the peg lies beside its point, and a bolt as built beside the designed one: both
/// may be nearer to the column. What was measured is the design only where nothing is given, and only in the column's
/// own place: anything else may have been measured beside it.
ColumnPtrT AppModel::FindDesignColumn(const Point& place, const ODM::DbTechnicalPointRefC& except) const
{
    constexpr double reach = 1.0;
    constexpr double reachOfMeasured = 0.1;
    constexpr double reachInHeight = 100.0;
    ColumnPtrT nearest;
    bool isNearestGiven = false;
    double distance = 0.0;
    double height = 0.0;
    for (auto each = std::ranges::lower_bound(m_designByEasting, place.GetX() - reach, {},
                                              &std::pair<double, ColumnPtrT>::first);
         each != m_designByEasting.end() && each->first <= place.GetX() + reach; ++each) {
        const Point center = each->second->GetCenter();
        const double heightHere = std::abs(center.GetZ() - place.GetZ());
        if (std::abs(center.GetY() - place.GetY()) > reach || heightHere > reachInHeight ||
            each->second->GetCenterDesign() == except) {
            continue;
        }
        const double distanceHere = center.Distance2DTo(place);
        const ODM::DbTechnicalPointRefC record = each->second->GetCenterDesign();
        const bool isGiven = ABL::IsGiven(record);
        if (!isGiven && distanceHere > reachOfMeasured) {
            continue;
        }
        const bool isAbove = nearest != nullptr && AreAboveEachOther(center, nearest->GetCenter());
        const bool isNearer = nearest == nullptr || (isAbove ? heightHere < height : distanceHere < distance);
        if ((isGiven == isNearestGiven ? isNearer : isGiven) && ABL::FindPlace(record->GetAbstractPoint()) == record) {
            nearest = each->second;
            isNearestGiven = isGiven;
            distance = distanceHere;
            height = heightHere;
        }
    }
    return nearest;
}

void AppModel::LoadColsMeasured()
{
    API::Log(LOG, 3, "LoadColsMeasured");
    constexpr double samePlace = 0.0005;
    m_colsMeasured = AppDbResults().LoadColumns();
    for (const ColumnPtrT& column : m_colsMeasured) {
        column->SetCenterDesign(FindDesignPoint(*column));
        column->CalculateOrKeep();
        const auto center = column->GetCenterMeasured();
        const Line move(GetPlace(center), column->GetCenter());
        const bool hasNewHeight = move.GetStart().Is2D() && move.GetEnd().Is3D() && !move.IsEmpty();
        if (move.Length() > samePlace || hasNewHeight) {  // a corner was corrected since
            AppDbResults().StoreCentre(center->GetApplication(), *column);
        }
        const auto design = column->GetCenterDesign();
        API::Log(LOG, 4, "Column: %S DesignPt: %S", column->GetName(),
                 design.IsNull() ? StringC("----") : design->GetName());
    }
    API::Log(LOG, 3, " ... total count: %d", static_cast<int>(m_colsMeasured.size()));
    TellColumns();
}

void AppModel::TellColumns()
{
    FillSelection();
    m_columnsSubject.Notify(CE_Find);
    m_columnsSubject.Notify(CE_Tell);
}

void AppModel::AddMeasuredColumn(const ColumnPtrT& column)
{
    column->SetCenterDesign(FindDesignPoint(*column));  // its corners may have found another one near them
    const auto isSame = [&column](const ColumnPtrT& other) {
        return other->GetCenterMeasured() == column->GetCenterMeasured();
    };
    if (std::ranges::none_of(m_colsMeasured, isSame)) {
        m_colsMeasured.push_back(column);
    }
    // A task would go on with the place where the column stood before.
    std::ranges::replace_if(m_colsMeasured, isSame, column);
    TellColumns();
}

/// Once the centre is stored, it tells. Before that, the nearest to the last corner may be a bolt: one that stands
/// where the centre can be is the column's own; between the two corners first, for a design that has the column's
/// corners as well has one in each of those places.
ODM::DbTechnicalPointRefC AppModel::FindDesignPoint(const Column& column) const
{
    const bool isStored = !column.GetCenterMeasured().IsNull();
    const auto measured = column.GetMeasuredPoints();
    const auto point = isStored || measured.empty() ? column.GetCenterMeasured() : measured.back();
    try {
        const auto corners = isStored ? std::vector<Point>() : column.GetCorners()->GetPoints();
        for (const Point& center : GetPossibleCenters(corners)) {
            const ColumnPtrT design = FindDesignColumn(center, point);
            if (design != nullptr && IsOwnDesign(design->GetCenter(), center)) {
                return design->GetCenterDesign();
            }
        }
        const ColumnPtrT nearest = FindDesignColumn(GetPlace(point), point);
        return nearest != nullptr ? nearest->GetCenterDesign() : ODM::DbTechnicalPointRefC();
    } catch (const ODM::DbErrorC& error) {  // the card with the design is out, and the corner is stored all the same
        ABL::ReportDbError(error);
        return {};
    }
}

// What a task offers for choice.

void AppModel::Offer(OfferT offer)
{
    m_eOffer = offer;
    FillSelection();
}

ColumnVecT* AppModel::GetColumnList()
{
    return m_eOffer == OF_Measured ? &m_colsMeasured : m_eOffer == OF_Design ? &m_colsDesign : &m_colsSelection;
}

void AppModel::FillSelection()
{
    m_colsSelection.clear();
    if (m_eOffer == OF_Points) {
        LoadPointsAsColumns();
    }
    if (m_eOffer == OF_Points || m_eOffer == OF_Columns) {
        m_colsSelection.insert(m_colsSelection.end(), m_colsDesign.begin(), m_colsDesign.end());
        m_colsSelection.insert(m_colsSelection.end(), m_colsMeasured.begin(), m_colsMeasured.end());
    }
}

/// Those of the measurement job but for columns.
void AppModel::LoadPointsAsColumns()
{
    ODM::DbDatabaseC* const job = m_measJobHelper.GetDatabase();
    if (job == nullptr) {
        return;
    }
    try {
        // Columns have rows of their own, and so has the design, which doesn't stand there.
        IdSetT others = job == GetDesignJob() ? FindGiven(job) : IdSetT();
        for (const ColumnVecT* const columns : {&m_colsMeasured, &m_colsDesign}) {
            for (const ColumnPtrT& column : *columns) {
                if (const auto point = column->GetTechPoint(); point.GetDatabase() == job) {
                    others.insert(point.GetUniqueId());
                }
            }
        }
        const IdSetT points = FindPlaces(job);
        ReadPoints(job, Column::MT_Single, "", m_colsSelection,
                   [&](unsigned id) { return points.contains(id) && !others.contains(id); });
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
    }
}

ColumnPtrT AppModel::GetSelectedColumn(int number) const
{
    const auto index = static_cast<std::size_t>(number - 1);
    return index < m_colsTask.size() ? m_colsTask[index] : Column::Create();
}

// The lists of the design job.

void AppModel::ApplyCodeFilter()
{
    RestoreCodeFilter();
    const AppConfigModel& config = *GetConfigModel();
    ODM::DbDatabaseC* const job = GetDesignJob();
    if (job == nullptr || !config.GetUseCenterCode() || !m_dbJobFilter->Backup(ABL::AppSystemInfoC::JM_DataJob)) {
        return;
    }
    if (!DbJobFilterSettings::ShowOnly(job, config.GetCenterCode())) {
        RestoreCodeFilter();
    }
}

void AppModel::RestoreCodeFilter()
{
    if (m_dbJobFilter->IsHeld()) {
        m_dbJobFilter->Restore();
    }
}

}  // namespace GRD
