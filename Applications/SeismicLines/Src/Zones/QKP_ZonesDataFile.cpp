/*
 * Turns exclusion zones from three kinds of source (zone files, shapefiles, closed lines of a job)
 * into one store in grid coordinates, from which a zone set is loaded. A scan looks through a
 * source and gives its bounds, counts and time. From these MakeInfo builds a block of bytes that
 * IsZoneCacheValid compares with the one in the store beside the source. Where they differ, Read
 * imports the source anew and, when there is no room beside it, does so once more into the common
 * folder. GetZones loads from the store only after one of these two has set m_bHasStore.
 */
#include "QKP_ZonesDataFile.h"

#include "API_File.h"
#include "CPI_Sensor.h"
#include "CVT_Converter.h"
#include "GMAT_Angle.h"
#include "GMP_CircularArc.h"
#include "GMP_Polycurve.h"
#include "GUI_Format.h"
#include "IO_File.h"
#include "IO_Path.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbFeature.h"
#include "ODM_DbJob.h"
#include "ODM_DbTransformationSet.h"
#include "QKP_Texts.h"
#include "QKP_ZoneFile.h"
#include "SHP_EsriShapefile.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <fstream>

namespace QKP {
namespace {

// Applied to coordinates as they stand at that moment. Zone files are therefore converted from
// degrees before their corners are compared: 0.001 degree of latitude is already about 111 metres.
constexpr double SAME_PLACE = 0.001;
// The four names end at 20 + 4 * 66 = 284; 288 is the next multiple of eight. The four corners of
// 16 bytes each then fill the block up to 352.
constexpr std::size_t CORNERS_AT = 288;  // in the information of a store

StringC Number(int number)
{
    return StringC(std::to_string(number));
}

double GetDistance(VertexT a, VertexT b)
{
    return std::hypot(b.m_dX - a.m_dX, b.m_dY - a.m_dY);
}

/// Files repeat the first corner at the end.
void RemoveRepeat(RingT& ring)
{
    // A loop, since the first corner may be there more than twice. The size check keeps one
    // corner, so front() and back() never meet an empty ring; a ring whose corners are all in one
    // place ends with a single one, and the callers drop it for having fewer than three.
    while (ring.size() > 1 && GetDistance(ring.front(), ring.back()) < SAME_PLACE) {
        ring.pop_back();
    }
}

StringC GetStorePath(const StringC& source)
{
    // Without the dot, which stays: "area.shp" becomes "area.xnz". The scan of a shapefile cuts
    // four characters instead, as it needs the bare name.
    constexpr int extension = 3;
    return source.Left(source.GetLength() - extension) + L"xnz";
}

/// For sources beside which nothing can be written: jobs, and files on a protected card.
StringC GetCommonStorePath()
{
    StringC folder;
    CPI::Sensor()->GetPath(CPI::SensorC::DE_System, CPI::SensorC::ftUserAscii, folder);
    // One fixed name for every source. IsZoneCacheValid looks only beside the source, so a store
    // in this place serves until the next check or read and is not found again later.
    return folder + L"JvqSeimicTmp.xnz";
}

/// Leaves the three newest stores of other sources in the folder, and none that a power cut left unfinished.
void PurgeZoneCaches(const StringC& store)
{
    constexpr std::size_t kept = 3;
    const std::filesystem::path own = IO::Path::ToFilesystemPath(store);
    std::vector<std::pair<double, std::filesystem::path>> others;
    std::error_code error;
    // The error code keeps the loop from throwing: a folder that can't be listed simply ends it. A
    // file that can't be removed doesn't, because increment() sets the code anew.
    for (std::filesystem::directory_iterator file(own.parent_path(), error), end; !error && file != end;
         file.increment(error)) {
        // Goes by the name alone, so an unfinished store of the present source is removed too.
        // Read therefore purges before it creates its own store.
        if (file->path().string().ends_with(".xnz.part")) {
            std::filesystem::remove(file->path(), error);
        } else if (StringC(file->path().extension().string()).CompareNoCase(L".xnz") == 0 &&
                   file->path().filename() != own.filename()) {
            others.emplace_back(IO::File::GetLastWriteTime(file->path()), file->path());
        }
    }
    // Newest first, so that everything from the fourth on is old enough to go. Of five other
    // stores the two oldest are removed; the present source's own store is not counted.
    std::ranges::sort(others, std::greater<>());
    for (std::size_t i = kept; i < others.size(); ++i) {
        std::filesystem::remove(others[i].second, error);
    }
}

/// As the set says itself, else by its bounds.
bool IsInDegrees(const StringC& projectionFile, const ZoneSourceT& source)
{
    std::string system;
    std::ifstream(API::ToSystemPath(projectionFile)) >> system;
    if (!system.empty()) {
        // Only the beginning tells: the text of a projected system starts with PROJCS but has a
        // GEOGCS within it, so a search through the whole text would take grids for degrees.
        return system.starts_with("GEOG") || system.starts_with("GEOD");
    }
    return source.m_lowest.m_dX >= -180.0 && source.m_highest.m_dX <= 180.0 && source.m_lowest.m_dY >= -90.0 &&
           source.m_highest.m_dY <= 90.0;
}

/// In the middle of the widest piece that the ring cuts out of a level line.
VertexT FindPlaceInside(const RingT& ring)
{
    // The ring must have corners. A flat one gives no crossings, and its first corner is returned.
    const auto [lowest, highest] = std::ranges::minmax(ring, {}, &VertexT::m_dY);
    // The next corner above the lowest ones: no corner lies on the line half way to it.
    double next = highest.m_dY;
    for (const VertexT& corner : ring) {
        next = corner.m_dY > lowest.m_dY ? std::min(next, corner.m_dY) : next;
    }
    const double level = (lowest.m_dY + next) / 2.0;
    std::vector<double> crossings;
    for (std::size_t i = 0, before = ring.size() - 1; i < ring.size(); before = i++) {
        const VertexT &a = ring[before], &b = ring[i];
        // One end above the level and the other not means that the heights differ, so the division
        // below can't be by zero.
        if ((a.m_dY > level) != (b.m_dY > level)) {
            crossings.push_back(a.m_dX + (b.m_dX - a.m_dX) * (level - a.m_dY) / (b.m_dY - a.m_dY));
        }
    }
    std::ranges::sort(crossings);
    VertexT place = ring.front();
    double widest = 0.0;
    // Sorted crossings enter and leave the ring in turn, so only the pieces between the first and
    // second, third and fourth and so on are inside. With crossings at 0, 2, 7 and 10 the widths
    // are 2 and 3; the gap from 2 to 7 is passed over and the place is at 10 - 1.5 = 8.5.
    for (std::size_t i = 1; i < crossings.size(); i += 2) {
        if (const double width = crossings[i] - crossings[i - 1]; width > widest) {
            widest = width;
            place = {crossings[i] - width / 2.0, level};
        }
    }
    return place;
}

/// Parcels side by side share corners, so these don't tell.
bool LiesIn(const RingT& ring, const RingT& around)
{
    // Sizes are compared without sign because holes and areas run in opposite directions. A ring
    // never lies in itself or in one of equal size. A single place inside is enough as long as the
    // borders don't cross.
    return std::abs(GetArea(ring)) < std::abs(GetArea(around)) && IsPointInPolygon(FindPlaceInside(ring), around);
}

/// The rings of a shape: areas clockwise, each followed by its holes. Of several areas around a hole the innermost
/// counts, an island in another hole.
std::vector<RingT> SortRings(std::vector<RingT> rings)
{
    // The first ring of each entry is the area, the others are its holes.
    std::vector<std::vector<RingT>> areas;
    std::vector<RingT> holes;
    for (RingT& ring : rings) {
        if (IsClockwise(ring)) {
            areas.push_back({std::move(ring)});
        } else {
            holes.push_back(std::move(ring));
        }
    }
    for (RingT& hole : holes) {
        std::vector<RingT>* innermost = nullptr;
        for (std::vector<RingT>& area : areas) {
            // Take a hole of size 50 on an island of 100, which stands in a hole of 400 in an area
            // of 1000. Both areas contain the small hole, but the island lies in the large area
            // and so wins. The hole of 400 is larger than the island and can only go to the large
            // area.
            if (LiesIn(hole, area.front()) && (innermost == nullptr || LiesIn(area.front(), innermost->front()))) {
                innermost = &area;
            }
        }
        if (innermost != nullptr) {
            innermost->push_back(std::move(hole));
        } else {
            // Not every program keeps to the direction, and nobody would watch a hole in nothing.
            std::ranges::reverse(hole);
            // From now on it is an area like the others, and holes that come later may be put into
            // it. Adding to the list may move its entries, which is harmless because the pointer
            // is looked up afresh for each hole.
            areas.push_back({std::move(hole)});
        }
    }
    std::vector<RingT> sorted;
    for (std::vector<RingT>& area : areas) {
        std::ranges::move(area, std::back_inserter(sorted));
    }
    return sorted;
}

/// A line of a job that can serve as a zone.
struct JobZoneT {
    RingT m_ring;  ///< empty for a circle
    VertexT m_centre{};
    // Zero until an arc was met; MakeJobZone tells lines from circles by it.
    double m_dRadius = 0.0;

    // Scan and import both count with this, so the progress of an import ends at the number that
    // the scan found.
    unsigned GetPointCount() const { return m_ring.empty() ? 1 : static_cast<unsigned>(m_ring.size()); }
};

/// Nothing for an open line, and for one with arcs that is no circle.
std::optional<JobZoneT> MakeJobZone(const GMP::PolycurveC& curve)
{
    const auto isSame = [](double a, double b) { return std::abs(a - b) <= SAME_PLACE; };
    JobZoneT zone;
    for (unsigned i = 0; i < curve.GetSegmentCount(); ++i) {
        GMP::RefCountPtrC<GMP::SegmentC> segment;
        if (curve.GetSegment(i, segment) != S_OK || segment->IsEmpty()) {
            continue;
        }
        const auto* const arc = dynamic_cast<const GMP::CircularArcC*>(segment.Get());
        if (arc != nullptr) {
            const VertexT centre{arc->GetCenter().GetX(), arc->GetCenter().GetY()};
            const double radius = std::abs(arc->GetRadius());
            // A circle may consist of several arcs, such as two halves, if centre and radius
            // agree. A straight piece before an arc is refused here, one after an arc by the
            // radius check of the next branch.
            if (!zone.m_ring.empty() ||
                (zone.m_dRadius > 0.0 && (!isSame(radius, zone.m_dRadius) || !isSame(centre.m_dX, zone.m_centre.m_dX) ||
                                          !isSame(centre.m_dY, zone.m_centre.m_dY)))) {
                return std::nullopt;
            }
            zone.m_centre = centre;
            zone.m_dRadius = radius;
        } else if (segment->GetGeometryType() == GMP::GeometryBaseC::GT_LineSegment && zone.m_dRadius == 0.0) {
            // Only the start of each piece is taken. As the line must be closed, the end of the
            // last piece is the first corner again: a square of four pieces gives four corners,
            // with no repeat to remove.
            zone.m_ring.push_back({segment->GetFromPoint()->GetX(), segment->GetFromPoint()->GetY()});
        } else {
            return std::nullopt;
        }
    }
    const bool isClosed =
        !curve.IsEmpty() && GMP::PlanDistance(*curve.GetFromPoint(), *curve.GetToPoint()) <= SAME_PLACE;
    // A line that goes to a place and straight back is closed as well, but has only two corners
    // and gives no zone.
    return isClosed && (zone.m_dRadius > 0.0 || zone.m_ring.size() >= 3) ? std::optional(zone) : std::nullopt;
}

/// All lines and areas of a job; the function gets nothing for those that give no zone.
void ForEachJobZone(
    ODM::DbDatabaseC& job,
    const std::function<bool(const ODM::DbFeatureC& feature, const std::optional<JobZoneT>& zone)>& take)
{
    for (auto feature = ODM::DbFeatureExtentC(&job).Query(); !feature.IsAtEnd(); feature.Next()) {
        const auto geometry = feature.Get()->GetGeometry();
        const auto* const curve = dynamic_cast<const GMP::PolycurveC*>(geometry.Get());
        // Lines that give no zone are passed on too, so that the scan can report them; other
        // geometries are left out without a word. The function ends the search by returning false.
        if (curve != nullptr && !take(*feature.Get(), MakeJobZone(*curve))) {
            return;
        }
    }
}

/// What the line stands for: its code, else its remark.
StringC GetFeatureText(const ODM::DbFeatureC& feature)
{
    const auto code = feature.GetCodeInstances().Query();
    return code.IsAtEnd() ? feature.GetText() : code.Get()->GetCode()->GetName();
}

}  // namespace

// Scans.

std::optional<ZoneSourceT> ZonesDataFileC::ScanZoneFile(const StringC& path)
{
    m_error.reset();
    ZoneFileC file;
    if (!file.Open(path)) {
        return std::nullopt;
    }
    ZoneSourceT source;
    source.m_eKind = ZoneSourceT::ZK_ZoneFile;
    source.m_strPath = path;
    source.m_strDescription = file.GetDescription();
    source.m_dTime = IO::File::GetLastWriteTime(IO::Path::ToFilesystemPath(path));
    source.m_lowest = {file.GetLowest().m_dLongitude, file.GetLowest().m_dLatitude};
    source.m_highest = {file.GetHighest().m_dLongitude, file.GetHighest().m_dLatitude};
    for (ZoneFileC::RecordT record; file.ReadRecord(record);) {
        source.m_iZoneCount += ZoneFileC::CountZones(record);
        source.m_uPointCount += static_cast<unsigned>(record.m_points.size());
    }
    // The loop ends whenever no further record comes, so damage has to be asked for afterwards.
    // The sums of a damaged file are thrown away.
    return file.IsDamaged() ? std::nullopt : std::optional(source);
}

std::optional<ZoneSourceT> ZonesDataFileC::ScanShapefile(const StringC& path)
{
    constexpr int extension = 4;
    m_error.reset();
    const StringC base = path.Left(path.GetLength() - extension);
    EsriShapefileC file;
    const EsriShapefileC::ErrorT error = file.Open(base);
    if (error != EsriShapefileC::SE_None) {
        // Indexed by the error value, so the order has to follow the values of ErrorT. The first
        // entry stands for no error and is not reached.
        const wchar_t* const extensions[] = {L"", L".shp", L".shp", L".shx", L".dbf", L".dbf", L".shx"};
        const bool isUnreadable = error == EsriShapefileC::SE_BadShp || error >= EsriShapefileC::SE_BadDbf;
        SetError(isUnreadable ? 8008 : 8007,
                 GUI::FormatText(APP_ID, isUnreadable ? M_QKP_FILE_UNREADABLE : M_QKP_FILE_MISSING,
                                 IO::Path::GetFileName(base + extensions[error])));
        return std::nullopt;
    }
    if (!file.HasPolygons()) {
        SetError(8006, Text(M_QKP_NO_AREAS));
        return std::nullopt;
    }
    ZoneSourceT source;
    source.m_eKind = ZoneSourceT::ZK_Shapefile;
    source.m_strPath = path;
    source.m_dTime = IO::File::GetLastWriteTime(IO::Path::ToFilesystemPath(path));
    // One for each record. An import can give more zones, as a record may hold several areas; the
    // information of a store has this number, not that of the import.
    source.m_iZoneCount = file.GetRecordCount();
    source.m_lowest = file.GetLowest();
    source.m_highest = file.GetHighest();
    // Needs the bounds set above, for files without a readable projection file.
    source.m_bDegrees = IsInDegrees(base + L".prj", source);
    for (int i = 0; i < file.GetRecordCount(); ++i) {
        unsigned points = 0;
        if (!file.CountPoints(i, points)) {
            SetError(8008, GUI::FormatText(APP_ID, M_QKP_FILE_UNREADABLE, IO::Path::GetFileName(path)));
            return std::nullopt;
        }
        // The first corner is repeated at the end: five points of a square count as four. The
        // check for zero keeps the unsigned number from wrapping round.
        source.m_uPointCount += points > 0 ? points - 1 : 0;
    }
    return source;
}

std::optional<ZoneSourceT> ZonesDataFileC::ScanJobZones(ODM::DbDatabaseC* job)
{
    m_error.reset();
    if (job == nullptr) {
        return std::nullopt;
    }
    ZoneSourceT source;
    source.m_eKind = ZoneSourceT::ZK_Job;
    try {
        source.m_strPath = job->GetJobName();
        source.m_strDescription = job->GetJob()->GetComment();
        ForEachJobZone(*job, [&source](const ODM::DbFeatureC&, const std::optional<JobZoneT>& zone) {
            source.m_iZoneCount += zone ? 1 : 0;
            source.m_uPointCount += zone ? zone->GetPointCount() : 0;
            source.m_bUnsupportedLines = source.m_bUnsupportedLines || !zone;
            return true;
        });
    } catch (const ODM::DbErrorC&) {
        return std::nullopt;
    }
    return source;
}

// The store.

std::optional<std::string> ZonesDataFileC::MakeInfo(const ZoneSourceT& source)
{
    // Part of the compared bytes, so a new number makes all present stores invalid and their
    // sources are read again. Raise it when the import or the layout changes.
    constexpr int version = 5;  // earlier ones may lack zones
    constexpr std::size_t size = 352, timeAt = 8, countAt = 16, namesAt = 20, nameSize = 66;
    constexpr int longestName = 32;

    // Zeros also fill the gaps and the ends of short names. Without them equal sources could
    // differ when compared byte by byte. A name has 66 bytes: 32 characters of two bytes and a
    // zero.
    std::string info(size, '\0');
    const auto put = [&info](std::size_t place, auto value) { std::memcpy(info.data() + place, &value, sizeof value); };
    put(0, version);
    put(timeAt, source.m_dTime);
    put(countAt, source.m_iZoneCount);
    const CVT::ConverterC converter;
    for (int part = 0; part < 4; ++part) {
        const StringC found = converter.GetPartName(part);
        const StringC name = found.IsEmpty() ? StringC(L"<None>") : found.Left(longestName);
        for (int i = 0; i < name.GetLength(); ++i) {
            // The cast fixes two bytes for each character, whatever the size of wchar_t.
            put(namesAt + nameSize * static_cast<std::size_t>(part) + 2 * static_cast<std::size_t>(i),
                static_cast<char16_t>(name.c_str()[i]));
        }
    }
    // IsZoneCacheValid never accepts a store for a job, so there is nothing to compare corners
    // with.
    if (source.m_eKind == ZoneSourceT::ZK_Job) {
        return info;
    }
    std::size_t place = CORNERS_AT;
    // Converted corners show a change of the coordinate system that leaves its names as they were,
    // and for shapefiles a change of the user's unit. The order is north-west, north-east,
    // south-west, south-east.
    for (const double y : {source.m_highest.m_dY, source.m_lowest.m_dY}) {
        for (const double x : {source.m_lowest.m_dX, source.m_highest.m_dX}) {
            VertexT corner{x, y};
            if (!ConvertZonePoint(converter, source.m_eKind, corner)) {
                return std::nullopt;
            }
            put(place, corner);
            place += sizeof corner;
        }
    }
    return info;
}

bool ZonesDataFileC::IsZoneCacheValid(const ZoneSourceT& source)
{
    m_error.reset();
    m_pZones.reset();
    const auto info = source.m_eKind != ZoneSourceT::ZK_Job ? MakeInfo(source) : std::nullopt;
    const StringC path = GetStorePath(source.m_strPath);
    const std::string stored = info && IO::File::Exists(path) ? m_store.Open(path) : std::string();
    m_bHasStore = info && stored == *info;
    m_bHasHoles = source.m_eKind == ZoneSourceT::ZK_Shapefile;
    // Everything before the corners agrees, so file and system are the same and only the unit of
    // distances can have moved them: a corner at 1000 lies at 1000 with a factor of 1, at 304.8
    // with 0.3048. Information always exists here, since converting a shapefile's corners can't
    // fail.
    m_bOtherUnit =
        m_bHasHoles && !m_bHasStore && !stored.empty() && stored.compare(0, CORNERS_AT, *info, 0, CORNERS_AT) == 0;
    m_store.Close();
    return m_bHasStore;
}

bool ZonesDataFileC::Read(const ZoneSourceT& source, ODM::DbDatabaseC* job, const ProgressT& progress)
{
    m_error.reset();
    // Cleared before anything can fail, so that zones of an earlier source don't remain in use
    // after a failed read.
    m_pZones.reset();
    m_bHasStore = false;
    m_bHasHoles = source.m_eKind == ZoneSourceT::ZK_Shapefile;
    const auto info = MakeInfo(source);
    if (!info) {
        return false;
    }
    const bool isJob = source.m_eKind == ZoneSourceT::ZK_Job;
    std::vector<StringC> places{GetCommonStorePath()};
    if (!isJob) {
        places.insert(places.begin(), GetStorePath(source.m_strPath));
        PurgeZoneCaches(places.front());
    }
    for (const StringC& place : places) {
        // The order counts: a store is completed only after the whole import succeeded, and
        // whatever fails leads to Discard.
        m_bHasStore = m_store.Create(place, *info) && Import(source, job, progress) && m_store.Complete();
        if (m_bHasStore) {
            return true;
        }
        m_store.Discard();
        // Only lack of room is worth another try elsewhere. An unreadable source or a stop by the
        // user would end the same way there. The second try imports from the beginning, so
        // progress starts again too.
        if (!m_store.IsFull()) {
            return false;
        }
    }
    SetError(8002, Text(M_QKP_NO_ROOM));
    return false;
}

bool ZonesDataFileC::Import(const ZoneSourceT& source, ODM::DbDatabaseC* job, const ProgressT& progress)
{
    switch (source.m_eKind) {
        case ZoneSourceT::ZK_Job:
            return job != nullptr && ImportJobZones(*job, progress);
        case ZoneSourceT::ZK_ZoneFile:
            return ReadZoneFile(source, progress);
        default:
            return ImportShapefileZones(source, progress);
    }
}

std::shared_ptr<const ZoneSetC> ZonesDataFileC::GetZones(bool keepOutline, const ProgressT& progress)
{
    // Loaded at the first request and kept until the outline is wanted differently. A load that
    // gave null is tried again next time. Callers that still hold an earlier set keep it, as it is
    // shared.
    if (m_bHasStore && (m_pZones == nullptr || m_bZonesKeepOutline != keepOutline)) {
        // Calling an empty std::function would throw.
        const ProgressT silent = [](unsigned) { return true; };
        m_pZones = m_store.Load(keepOutline, m_bHasHoles, progress ? progress : silent);
        m_bZonesKeepOutline = keepOutline;
    }
    return m_pZones;
}

// The sources.

bool ZonesDataFileC::ConvertZonePoint(const CVT::ConverterC& converter, ZoneSourceT::KindT kind, VertexT& point)
{
    // These coordinates are in the grid already and only change their unit. This can't fail, which
    // is why the import of shapefiles ignores the result.
    if (kind == ZoneSourceT::ZK_Shapefile) {
        point = {GUI::FromUserDistance(point.m_dX), GUI::FromUserDistance(point.m_dY)};
        return true;
    }
    SDI::PositionC position;
    position.SetCRS({SDI::CrsC::CS_Geodetic, SDI::CrsC::GD_WGS84, SDI::CrsC::HK_Ellipsoidal});
    // Latitude comes first here, while a point has the longitude as its x: (8.5, 47.4) is passed
    // as 47.4, 8.5. The point itself changes only when the conversion succeeds.
    position.SetCoordinates(
        {GMAT::ToRadians(point.m_dY, GMAT::AU_Degrees), GMAT::ToRadians(point.m_dX, GMAT::AU_Degrees), 0.0});
    try {
        if (converter.Convert(position)) {
            point = {position.GetEasting(), position.GetNorthing()};
            return true;
        }
    } catch (const CVT::ErrorC& error) {
        const int message = CVT::ErrorC::GetMessageNumber(error.GetCode());
        SetError(static_cast<unsigned>(message), StringC(0, message));
    }
    return false;
}

namespace {

/// Four corners around the way from one point to the next, half the width beyond its ends.
std::array<VertexT, 4> MakeRectangle(VertexT from, VertexT to, double halfWidth)
{
    const double length = GetDistance(from, to);
    // Two equal points have no direction; east is taken then, which gives a square around the
    // place and avoids a division by zero.
    const VertexT along =
        length > 0.0 ? VertexT{halfWidth * (to.m_dX - from.m_dX) / length, halfWidth * (to.m_dY - from.m_dY) / length}
                     : VertexT{halfWidth, 0.0};
    const VertexT left{-along.m_dY, along.m_dX};
    // Clockwise from the left of the start. From (0, 0) to (10, 0) with a half width of 2 the
    // corners are (-2, 2), (12, 2), (12, -2) and (-2, -2).
    return {VertexT{from.m_dX - along.m_dX + left.m_dX, from.m_dY - along.m_dY + left.m_dY},
            VertexT{to.m_dX + along.m_dX + left.m_dX, to.m_dY + along.m_dY + left.m_dY},
            VertexT{to.m_dX + along.m_dX - left.m_dX, to.m_dY + along.m_dY - left.m_dY},
            VertexT{from.m_dX - along.m_dX - left.m_dX, from.m_dY - along.m_dY - left.m_dY}};
}

}  // namespace

bool ZonesDataFileC::ReadZoneFile(const ZoneSourceT& source, const ProgressT& progress)
{
    ZoneFileC file;
    const CVT::ConverterC converter;
    int zones = 0;
    unsigned points = 0;
    if (!file.Open(source.m_strPath)) {
        return false;
    }
    for (ZoneFileC::RecordT record; file.ReadRecord(record);) {
        RingT places;
        for (const GeodeticPointT& point : record.m_points) {
            VertexT place{point.m_dLongitude, point.m_dLatitude};
            if (!ConvertZonePoint(converter, source.m_eKind, place)) {
                // One point that can't be converted gives up the whole file, as a zone must not go
                // missing unnoticed.
                return false;
            }
            places.push_back(place);
        }
        bool isStored = true;
        if (record.m_eKind == ZoneFileC::ZF_Polygon) {
            RemoveRepeat(places);
            // Smaller ones enclose nothing; they are left out and use up no number.
            if (places.size() >= 3) {
                isStored = m_store.StorePolygonRing(Number(zones++), record.m_strDescription, places, record.m_dSize);
            }
        } else if (record.m_eKind == ZoneFileC::ZF_Circles) {
            for (std::size_t i = 0; i < places.size() && isStored; ++i) {
                isStored = m_store.StoreCircleZone(Number(zones++), record.m_strDescription, places[i], record.m_dSize);
            }
        } else {
            // Each pair of neighbours gives a rectangle, so four points make three zones, and a
            // single point none.
            for (std::size_t i = 1; i < places.size() && isStored; ++i) {
                isStored = m_store.AddRectangle(Number(zones++), record.m_strDescription,
                                                MakeRectangle(places[i - 1], places[i], record.m_dSize));
            }
        }
        // Counts all points read, also those of polygons left out, just as the scan does.
        points += static_cast<unsigned>(record.m_points.size());
        if (!isStored || !progress(points)) {
            return false;
        }
    }
    return !file.IsDamaged() && zones > 0;
}

bool ZonesDataFileC::ImportShapefileZones(const ZoneSourceT& source, const ProgressT& progress)
{
    constexpr int extension = 4;
    EsriShapefileC file;
    if (file.Open(source.m_strPath.Left(source.m_strPath.GetLength() - extension)) != EsriShapefileC::SE_None) {
        return false;
    }
    const CVT::ConverterC converter;
    // The first area raises it to 0, and a value still below 0 at the end means that nothing was
    // stored.
    int zone = -1;
    unsigned points = 0;
    for (int shape = 0; shape < file.GetRecordCount(); ++shape) {
        std::vector<RingT> rings;
        if (!file.ReadShape(shape, rings)) {
            SetError(8008, GUI::FormatText(APP_ID, M_QKP_FILE_UNREADABLE, IO::Path::GetFileName(source.m_strPath)));
            return false;
        }
        for (RingT& ring : rings) {
            points += static_cast<unsigned>(ring.size());
            RemoveRepeat(ring);
            for (VertexT& vertex : ring) {
                ConvertZonePoint(converter, source.m_eKind, vertex);
            }
        }
        // Must come before SortRings, whose search for a place inside can't deal with an empty
        // ring.
        std::erase_if(rings, [](const RingT& ring) { return ring.size() < 3; });

        const StringC description = file.GetAttribute(shape, "Type");
        int hole = 0;
        for (const RingT& ring : SortRings(std::move(rings))) {
            const bool isArea = IsClockwise(ring);
            zone += isArea ? 1 : 0;
            hole = isArea ? 0 : hole + 1;
            // An area with two holes followed by another area gives the names 0, 0_1, 0_2 and 1.
            // SortRings puts an area first, so a hole always has a number to refer to.
            const StringC name = isArea ? Number(zone) : Number(zone) + L"_" + Number(hole);
            if (!m_store.StorePolygonRing(name, description, ring, 0.0)) {
                return false;
            }
        }
        if (!progress(points)) {
            return false;
        }
    }
    return zone >= 0;
}

bool ZonesDataFileC::ImportJobZones(ODM::DbDatabaseC& job, const ProgressT& progress)
{
    bool isStored = true;
    unsigned points = 0;
    try {
        ForEachJobZone(job, [&](const ODM::DbFeatureC& feature, const std::optional<JobZoneT>& zone) {
            if (zone) {
                points += zone->GetPointCount();
                const StringC text = GetFeatureText(feature);
                // Also becomes false when progress asks to stop, which ends the walk through the
                // job and makes the import fail. A job without any zones leaves it true, unlike
                // the imports from files.
                isStored = (zone->m_ring.empty()
                                ? m_store.StoreCircleZone(feature.GetName(), text, zone->m_centre, zone->m_dRadius)
                                : m_store.StorePolygonRing(feature.GetName(), text, zone->m_ring, 0.0)) &&
                           progress(points);
            }
            return isStored;
        });
    } catch (const ODM::DbErrorC&) {
        return false;
    }
    return isStored;
}

}  // namespace QKP
