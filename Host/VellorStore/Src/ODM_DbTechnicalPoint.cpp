#include "ODM_DbTechnicalPoint.h"

#include "GMAT_DateTime.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbData.h"
#include "ODM_DbFieldSet.h"
#include "ODM_DbOPTMeasurement.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbQuery.h"
#include "ODM_DbRecord.h"
#include "ODM_DbTechPointClassFilter.h"
#include "ODM_DbTechPointPurposeFilter.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "ODM_LevelledStation.h"
#include "ODM_PointInfo.h"
#include "SDI_GpsMeasData.h"
#include "SDI_Position.h"

#include <algorithm>
#include <cmath>

namespace ODM {
namespace {

constexpr char GNSS_DATA[] = ".GnssData";
constexpr char POINT_INFO[] = ".PointInfo";

/// Enters the point into the index by place, which needs plan coordinates.
void WriteRegion(DbStoreC& store, unsigned id, const SDI::PositionC& position)
{
    const double north = position.GetNorthing();
    const double east = position.GetEasting();
    if (std::isfinite(north) && std::isfinite(east)) {
        // The system gets a width, or all boxes would have no volume and the tree could not tell good ones from bad.
        store.Write("INSERT OR REPLACE INTO region VALUES(?1, ?2, ?2 + 0.5, ?3, ?3, ?4, ?4)", id,
                    position.GetCRS().GetSystemKind(), north, east);
    } else {
        store.Write("DELETE FROM region WHERE id = ?", id);
    }
}

void DeleteUnusedPointId(DbStoreC& store, unsigned id)
{
    store.Write("DELETE FROM object WHERE id = ?1 AND NOT EXISTS(SELECT 1 FROM technical_point WHERE point = ?1)", id);
}

}  // namespace

DbTechnicalPointRefC DbTechnicalPointC::Create(DbDatabaseC* job, const DbAbstractPointC& point,
                                               const SDI::PositionC& position, const DbApplicationC& application)
{
    if (point.IsNull() || point.GetDatabase() != job) {
        throw DbErrorC(DbErrorC::DE_General, "a point needs a point id of its job");
    }
    DbStepC step;
    const unsigned id = InsertRecord(job, DK_TechnicalPoint, std::nullopt, DbObjectC(), PackData(position));
    DbStoreC& store = job->GetStore();
    store.Write("INSERT INTO technical_point VALUES(?, ?, ?, ?, ?, 0, 0)", id, point.GetUniqueId(),
                position.GetCoordinateClass(), GMAT::Now(), ToId(application, job));
    WriteRegion(store, id, position);
    step.Commit();
    return {job, id};
}

DbTechnicalPointRefC DbTechnicalPointC::Find(DbDatabaseC* job, const StringC& pointId, unsigned classes, int)
{
    const DbAbstractPointRefC point = DbAbstractPointC::Find(job, pointId);
    if (point.IsNull()) {
        return {};
    }
    DbQueryC query(DK_TechnicalPoint, DbExtentC::ES_Point, point.GetUniqueId());
    DbTechPointClassFilterC(classes).Restrict(query);
    DbQueryC visible = query;
    DbTechPointStatusFilterC(0, TS_LogDeleted).Restrict(visible);
    if (classes == 0 || (classes & SDI::PositionC::CCF_Control) != 0) {  // what was typed later stands behind
        DbQueryC known = visible;
        DbTechPointPurposeFilterC({PU_Known}).Restrict(known);
        if (const unsigned typed = known.GetFirst(job->GetStore()); typed != 0) {
            return {job, typed};
        }
    }
    const unsigned found = visible.GetFirst(job->GetStore());
    return found != 0 ? DbTechnicalPointRefC(job, found) : DbTechnicalPointRefC();
}

std::vector<unsigned> DbTechnicalPointC::FindAnyCase(DbDatabaseC* job, const StringC& pointId, bool onlyBeginning)
{
    DbStatementC points(
        job->GetStore(),
        "SELECT t.id FROM object p INDEXED BY object_name CROSS JOIN technical_point t ON t.point = p.id "
        "WHERE p.kind = 1 AND p.name NOT NULL AND same_letters(p.name, ?, ?)",
        pointId, onlyBeginning ? 1 : 0);
    std::vector<unsigned> ids;
    while (points.Step()) {
        ids.push_back(points.GetId());
    }
    std::ranges::sort(ids);  // for a million rounds, SQLite takes five times as long
    return ids;
}

unsigned DbTechnicalPointC::GetClassMask(int coordinateClass)
{
    constexpr int first = SDI::PositionC::CC_Control;
    constexpr int last = SDI::PositionC::CC_None;
    constexpr int step = 5;

    const bool known = coordinateClass >= first && coordinateClass <= last && (coordinateClass - first) % step == 0;
    return known ? 2U << ((coordinateClass - first) / step) : 0;
}

StringC DbTechnicalPointC::GetName() const
{
    return GetAbstractPoint().GetName();
}

void DbTechnicalPointC::SetName(const StringC& name)
{
    GetAbstractPoint().SetName(name);
}

DbAbstractPointRefC DbTechnicalPointC::GetAbstractPoint() const
{
    return {GetDatabase(), ReadId(*this, "SELECT point FROM technical_point WHERE id = ?")};
}

void DbTechnicalPointC::SetAbstractPoint(const DbAbstractPointC& point)
{
    if (point.IsNull() || point.GetDatabase() != GetDatabase()) {
        throw DbErrorC(DbErrorC::DE_General, "a point needs a point id of its job");
    }
    const DbAbstractPointRefC before = GetAbstractPoint();
    if (before == point) {
        return;
    }
    DbStepC step;
    DbStoreC& store = GetDatabase()->GetStore();
    WriteRecord(*this, "UPDATE technical_point SET point = ? WHERE id = ?", point.GetUniqueId());
    if (before->GetTechnicalPoints().IsEmpty()) {
        // The last point takes its code along.
        store.Write(
            "UPDATE object SET owner = ?1 WHERE owner = ?2 AND NOT EXISTS(SELECT 1 FROM object WHERE owner = ?1)",
            point.GetUniqueId(), before.GetUniqueId());
        DeleteUnusedPointId(store, before.GetUniqueId());
    }
    step.Commit();
}

DbApplicationRefC DbTechnicalPointC::GetApplication() const
{
    return {GetDatabase(), ReadId(*this,
                                  "SELECT o.id FROM technical_point t JOIN object o ON o.id = t.application "
                                  "WHERE t.id = ?")};
}

void DbTechnicalPointC::SetApplication(const DbApplicationC& application)
{
    WriteRecord(*this, "UPDATE technical_point SET application = ? WHERE id = ?", ToId(application, GetDatabase()));
}

double DbTechnicalPointC::GetTimeStamp() const
{
    return ReadReal(*this, "SELECT time FROM technical_point WHERE id = ?");
}

void DbTechnicalPointC::SetTimeStamp(double time)
{
    WriteRecord(*this, "UPDATE technical_point SET time = ? WHERE id = ?", time);
}

void DbTechnicalPointC::ForEach(DbDatabaseC* job, const VisitorT& visit)
{
    DbStatementC points(job->GetStore(),
                        "SELECT t.id, p.name, o.data, t.status, t.class FROM technical_point t "
                        "JOIN object o ON o.id = t.id JOIN object p ON p.id = t.point WHERE (t.status & ?) = 0",
                        static_cast<int>(TS_LogDeleted));
    while (points.Step()) {
        if (!IsLevelledStation(points.GetId(3), static_cast<int>(points.GetInteger(4)))) {
            visit(points.GetId(0), points.GetText(1), UnpackData<SDI::PositionC>(points.GetBytes(2)));
        }
    }
}

void DbTechnicalPointC::ForEachListed(DbDatabaseC* job, unsigned classes,
                                      const std::function<void(const ListedT&)>& visit)
{
    static const std::string sql =
        "SELECT t.id, p.name, t.class, t.time, (SELECT name FROM object WHERE id = " + DbQueryC::GetCode() +
        "), (SELECT value FROM field WHERE object = t.id AND key = '_an2'), " + DbQueryC::GetPurpose(true) +
        " FROM technical_point t JOIN object p ON p.id = t.point WHERE (t.status & ?) = 0 ORDER BY t.id";
    DbStatementC points(job->GetStore(), sql, static_cast<int>(TS_LogDeleted));
    while (points.Step()) {
        const int coordinateClass = static_cast<int>(points.GetInteger(2));
        const auto purpose = static_cast<PurposeT>(points.GetInteger(6));
        const StringC annotation = points.GetText(5);
        if ((GetClassMask(coordinateClass) & classes) != 0 &&
            (purpose != PU_Series || annotation.BeginsWith(DbApplicationC::ITEM_ID_MARK))) {
            visit({points.GetId(0), points.GetText(1), coordinateClass, points.GetReal(3), points.GetText(4),
                   annotation, purpose});
        }
    }
}

SDI::PositionC DbTechnicalPointC::GetPosition() const
{
    return UnpackData<SDI::PositionC>(ReadData(*this));
}

void DbTechnicalPointC::SetPosition(const SDI::PositionC& position)
{
    DbStepC step;
    WriteData(*this, PackData(position));
    WriteRegion(GetDatabase()->GetStore(), GetUniqueId(), position);
    if (position.GetCoordinateClass() != 0) {
        SetCoordinateClass(position.GetCoordinateClass());
    }
    step.Commit();
}

int DbTechnicalPointC::GetCoordinateClass() const
{
    return static_cast<int>(ReadNumber(*this, "SELECT class FROM technical_point WHERE id = ?"));
}

void DbTechnicalPointC::SetCoordinateClass(int coordinateClass)
{
    WriteRecord(*this, "UPDATE technical_point SET class = ? WHERE id = ?", coordinateClass);
}

unsigned DbTechnicalPointC::GetStatus() const
{
    return ReadId(*this, "SELECT status FROM technical_point WHERE id = ?");
}

void DbTechnicalPointC::SetStatus(unsigned set, unsigned clear)
{
    WriteRecord(*this, "UPDATE technical_point SET status = (status & ~?) | ? WHERE id = ?", clear, set);
}

DbTechnicalPointC::PurposeT DbTechnicalPointC::GetPurpose() const
{
    static const std::string sql = "SELECT " + DbQueryC::GetPurpose(false) + " FROM technical_point t WHERE t.id = ?";
    return static_cast<PurposeT>(ReadNumber(*this, sql));
}

DbCodeInstanceExtentC DbTechnicalPointC::GetCodeInstances() const
{
    return {GetDatabase(), DbExtentC::ES_Owner, FindCodeOwner(*this)};
}

void DbTechnicalPointC::KeepCode()
{
    if ((GetStatus() & TS_OwnCode) != 0) {
        return;
    }
    DbStepC step;
    const auto shared = GetCodeInstances().Query();
    SetStatus(TS_OwnCode, 0);
    if (!shared.IsAtEnd()) {
        shared.Get()->CopyTo(*this);
    }
    step.Commit();
}

DbPointResultExtentC DbTechnicalPointC::GetPointResults() const
{
    return {GetDatabase(), DbExtentC::ES_Owner, GetUniqueId()};
}

DbOPTMeasurementRefC DbTechnicalPointC::GetMeasurement() const
{
    return {GetDatabase(), ReadId(*this, "SELECT min(id) FROM object WHERE owner = ? AND kind = 5")};
}

bool DbTechnicalPointC::HasGnssData() const
{
    return !GetValue(GNSS_DATA).IsNull();
}

bool DbTechnicalPointC::GetGnssData(SDI::GpsMeasDataC& data) const
{
    const DbVariantC bytes = GetValue(GNSS_DATA);
    if (bytes.IsNull()) {
        return false;
    }
    data = UnpackData<SDI::GpsMeasDataC>(DbFieldSetC::GetBytes(bytes));
    return true;
}

void DbTechnicalPointC::SetGnssData(const SDI::GpsMeasDataC& data)
{
    SetValue(GNSS_DATA, DbFieldSetC::MakeBytes(PackData(data)));
}

PointInfoC DbTechnicalPointC::GetPointInfo() const
{
    PointInfoC info;
    info.SetText(GetTextValue(POINT_INFO));
    return info;
}

void DbTechnicalPointC::SetPointInfo(const PointInfoC& info)
{
    SetValue(POINT_INFO, info.GetText());
}

void DbTechnicalPointC::Delete()
{
    DbStepC step;
    const unsigned point = GetAbstractPoint().GetUniqueId();
    DbObjectC::Delete();
    DeleteUnusedPointId(GetDatabase()->GetStore(), point);
    step.Commit();
}

}  // namespace ODM
