/*
 * Stores lines, layers and terrain models as records that differ in their geometry. The geometry
 * lies as bytes in the record, its type in a field, and the kind of the record follows from the
 * type, so SetGeometry writes the three together and GetGeometry uses the type to know what to
 * load. Stations and station equations are kept in further fields as plain rows of 64-bit numbers.
 */
#include "ODM_DbFeature.h"

#include "GMAT_DateTime.h"
#include "GMP_GeometryRecord.h"
#include "GMP_Polycurve.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbFieldSet.h"
#include "ODM_DbLayerLink.h"
#include "ODM_DbRecord.h"

namespace ODM {
namespace {

// Stored data is found under these names, so renaming one hides the values written before.
constexpr char GEOMETRY_TYPE[] = ".GeometryType";
constexpr char START_STATION[] = ".StartStation";
constexpr char ELEMENT_STATIONS[] = ".ElementStations";
constexpr char STATION_EQUATIONS[] = ".StationEquations";

// Type 0 means no geometry and makes a layer. Types other than the terrain model become ordinary
// features.
int GetRecordKind(int geometryType)
{
    switch (geometryType) {
        case 0:
            return DK_Layer;
        case GMP::GeometryBaseC::GT_TerrainModel:
            return DK_Terrain;
        default:
            return DK_Feature;
    }
}

// Writes the numbers as they lie in memory, without a count; ToNumbers derives it from the length.
DbVariantC ToVariant(const std::vector<long long>& numbers)
{
    return DbFieldSetC::MakeBytes({reinterpret_cast<const char*>(numbers.data()), numbers.size() * sizeof(long long)});
}

std::vector<long long> ToNumbers(const DbVariantC& value)
{
    const std::string& bytes = DbFieldSetC::GetBytes(value);
    // Rounds down, so bytes that don't fill a number are dropped: 20 bytes give two numbers. A
    // missing value with no bytes gives an empty list.
    std::vector<long long> numbers(bytes.size() / sizeof(long long));
    std::copy_n(bytes.data(), numbers.size() * sizeof(long long), reinterpret_cast<char*>(numbers.data()));
    return numbers;
}

}  // namespace

DbFeatureRefC DbFeatureC::Create(DbDatabaseC* job, const StringC& name,
                                 const GMP::RefCountPtrC<GMP::GeometryBaseC>& geometry)
{
    DbStepC step;
    // Starts as a layer, since no geometry is stored yet. SetGeometry then sets the kind that
    // fits, within the same step.
    DbFeatureRefC feature(job, InsertRecord(job, DK_Layer, name));
    const double now = GMAT::Now();
    feature.SetGeometry(geometry);
    feature.SetCreationTime(now);
    feature.SetModificationTime(now);
    step.Commit();
    return feature;
}

DbFeatureRefC DbFeatureC::Find(DbDatabaseC* job, const StringC& name)
{
    return {job, FindRecord(job, DK_Feature, name)};
}

GMP::RefCountPtrC<GMP::GeometryBaseC> DbFeatureC::GetGeometry() const
{
    // Makes an empty object of the stored type, which Load then fills. A type without a class, as
    // for a layer, gives a null pointer and is no error.
    GMP::RefCountPtrC<GMP::GeometryBaseC> geometry(GMP::GeometryBaseC::Create(GetGeometryType()));
    if (!geometry.IsNull()) {
        GMP::GeometryRecordC record(0, ReadData(*this));
        if (geometry->Load(record) != 0) {
            throw DbErrorC(DbErrorC::DE_General, "the geometry of " + GetName().ToUtf8() + " can't be read");
        }
    }
    return geometry;
}

void DbFeatureC::SetGeometry(const GMP::RefCountPtrC<GMP::GeometryBaseC>& geometry)
{
    GMP::GeometryRecordC record;
    // Done before the step begins, so a geometry that can't be stored leaves the record as it was.
    if (!geometry.IsNull() && geometry->Store(record) != 0) {
        throw DbErrorC(DbErrorC::DE_General, "the geometry of " + GetName().ToUtf8() + " can't be stored");
    }
    const int type = geometry.IsNull() ? 0 : static_cast<int>(geometry->GetGeometryType());
    // Kind, bytes and type have to change together: bytes read with the type of another geometry
    // couldn't be loaded properly. A null geometry turns the record into a layer of type 0.
    DbStepC step;
    WriteRecord(*this, "UPDATE object SET kind = ?, data = ? WHERE id = ?", GetRecordKind(type),
                DbBytesT{record.GetBytes()});
    SetValue(GEOMETRY_TYPE, type);
    step.Commit();
}

int DbFeatureC::GetGeometryType() const
{
    return GetIntegerValue(GEOMETRY_TYPE);
}

bool DbFeatureC::IsClosed() const
{
    if (GetGeometryType() == GMP::GeometryBaseC::GT_Area2D) {
        return true;
    }
    // Geometry other than a polycurve gives null here and counts as open, as does a curve with
    // fewer than two segments.
    const auto curve = GetGeometry().Cast<GMP::PolycurveC>();
    const GMP::Point3DC* from = curve.IsNull() ? nullptr : curve->GetFromPoint();
    const GMP::Point3DC* to = curve.IsNull() ? nullptr : curve->GetToPoint();
    if (from == nullptr || to == nullptr || curve->GetSegmentCount() < 2) {
        return false;
    }
    // The ends meet if their coordinates are equal or if both are tied to the same vertex. Id 0
    // stands for no vertex, so ends of 7 and 7 close the curve, but 0 and 0 don't.
    return *from == *to || (from->GetVertexId() != 0 && from->GetVertexId() == to->GetVertexId());
}

DbCodeInstanceExtentC DbFeatureC::GetCodeInstances() const
{
    return {GetDatabase(), DbExtentC::ES_Owner, GetUniqueId()};
}

std::vector<DbLayerLinkRefC> DbFeatureC::GetLayerLinks() const
{
    std::vector<DbLayerLinkRefC> links;
    if (!IsNull()) {
        // A link is owned by one feature and names the other in its .Layer field. Looking for the
        // id in both places finds the links from either side.
        DbStatementC select(GetDatabase()->GetStore(),
                            "SELECT o.id FROM object o JOIN field f ON f.object = o.id AND f.key = '.Layer' "
                            "WHERE o.kind = 17 AND o.name NOT NULL AND ? IN (o.owner, f.value) ORDER BY o.id",
                            GetUniqueId());
        while (select.Step()) {
            links.emplace_back(GetDatabase(), select.GetId());
        }
    }
    return links;
}

bool DbFeatureC::GetStartStation(long long& station) const
{
    const auto stations = ToNumbers(GetValue(START_STATION));
    // Tells a missing station from a station of 0. The caller's variable isn't touched in that
    // case.
    if (stations.empty()) {
        return false;
    }
    station = stations.front();
    return true;
}

void DbFeatureC::SetStartStation(long long station)
{
    SetValue(START_STATION, ToVariant({station}));
}

std::vector<long long> DbFeatureC::GetElementStations() const
{
    return ToNumbers(GetValue(ELEMENT_STATIONS));
}

void DbFeatureC::SetElementStations(const std::vector<long long>& stations)
{
    SetValue(ELEMENT_STATIONS, ToVariant(stations));
}

std::vector<DbFeatureC::StationEquationT> DbFeatureC::GetStationEquations() const
{
    const auto numbers = ToNumbers(GetValue(STATION_EQUATIONS));
    std::vector<StationEquationT> equations;
    // Three numbers make an equation, and an incomplete rest is skipped: seven numbers give two
    // equations. Adding to i instead of subtracting from the size keeps the unsigned comparison
    // right for an empty list.
    for (std::size_t i = 0; i + 2 < numbers.size(); i += 3) {
        equations.push_back({numbers[i], numbers[i + 1], static_cast<unsigned short>(numbers[i + 2])});
    }
    return equations;
}

void DbFeatureC::SetStationEquations(const std::vector<StationEquationT>& equations)
{
    std::vector<long long> numbers;
    for (const StationEquationT& equation : equations) {
        // The order ahead, back, number is what GetStationEquations expects. The number is widened
        // to fit the row and narrowed again on reading.
        numbers.insert(numbers.end(), {equation.ahead, equation.back, equation.number});
    }
    SetValue(STATION_EQUATIONS, ToVariant(numbers));
}

}  // namespace ODM
