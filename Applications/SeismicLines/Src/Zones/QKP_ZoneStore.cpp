/*
 * Writes the zones of one source to a geometry file and builds a ZoneSetC from it again. Writing
 * starts with Create, goes on with the calls that store zones and ends with Complete or Discard;
 * until Complete the data lies under a separate name. A zone record holds the geometry first and
 * then fields of fixed layout, which LoaderC reads back in the same order, so writer and reader
 * have to change together. Long polygons are spread over several records and gathered in LoaderC
 * until the last piece arrives.
 */
#include "QKP_ZoneStore.h"

#include "API_File.h"
#include "GMP_CircularArc.h"
#include "GMP_Line.h"
#include "GMP_Polycurve.h"
#include "IO_File.h"

#include <cmath>

namespace QKP {
namespace {

// These numbers are written to the files, so changing one would make existing stores unreadable.
enum RecordT { RK_Info = 2, RK_Circle = 3, RK_Rectangle = 4, RK_PolygonPiece = 7 };

constexpr int TEXT_UNITS = 32;

StringC GetUnfinishedPath(const StringC& path)
{
    return path + L".part";
}

/// 64 bytes of UTF-16, of which the last two are zero.
void AppendText(std::string& fields, const StringC& text)
{
    for (int i = 0; i < TEXT_UNITS; ++i) {
        // Text beyond 31 characters is cut and shorter text filled up with zeros, which keeps the
        // field at the one size that ReadText relies on.
        const wchar_t character = i < std::min(text.GetLength(), TEXT_UNITS - 1) ? text.c_str()[i] : L'\0';
        // A character above 0xFFFF would need two units, so a question mark takes its place.
        const auto unit = static_cast<char16_t>(character > 0xFFFF ? L'?' : character);
        fields.append(reinterpret_cast<const char*>(&unit), sizeof unit);
    }
}

std::string MakeFields(const StringC& name, const StringC& description)
{
    std::string fields;
    AppendText(fields, name);
    AppendText(fields, description);
    return fields;
}

bool ReadText(GMP::GeometryRecordC& record, StringC& text)
{
    std::array<char16_t, TEXT_UNITS> units;
    if (!record.Read(units.data(), sizeof units)) {
        return false;
    }
    text = StringC(std::wstring(units.begin(), std::ranges::find(units, u'\0')));
    return true;
}

GMP::Point3DC ToPoint(VertexT vertex)
{
    return {vertex.m_dX, vertex.m_dY, 0.0};
}

/// The starts of all lines.
bool ReadCorners(const GMP::PolycurveC& curve, RingT& corners)
{
    // Corners are appended, which lets TakePiece collect several records in one ring. The end of
    // the last line is not taken: four lines give the four corners of a rectangle.
    for (unsigned i = 0; i < curve.GetSegmentCount(); ++i) {
        GMP::RefCountPtrC<GMP::SegmentC> segment;
        if (curve.GetSegment(i, segment) != S_OK || segment->GetFromPoint() == nullptr) {
            return false;
        }
        corners.push_back({segment->GetFromPoint()->GetX(), segment->GetFromPoint()->GetY()});
    }
    return true;
}

/// Puts the records together to zones.
class LoaderC {
public:
    LoaderC(bool keepOutline, bool hasHoles) : m_bKeepOutline(keepOutline), m_bHasHoles(hasHoles) {}

    bool Take(GMP::GeometryRecordC& record)
    {
        switch (record.GetKind()) {
            case RK_Info:
                return true;
            case RK_Circle:
                return TakeCircle(record);
            case RK_Rectangle:
                return TakeRectangle(record);
            case RK_PolygonPiece:
                return TakePiece(record);
            default:
                return false;
        }
    }

    /// Null when the last polygon lacks its end.
    std::shared_ptr<const ZoneSetC> Finish() { return m_ring.empty() ? std::move(m_pZones) : nullptr; }
    unsigned GetPointCount() const { return m_uPoints; }

private:
    bool TakeCircle(GMP::GeometryRecordC& record)
    {
        GMP::CircularArcC arc;
        if (arc.Load(record) != S_OK) {
            return false;
        }
        const GMP::Point3DC centre = arc.GetCenter();
        ++m_uPoints;
        // The radius loses its sign, because CircleZoneC::Contains would find nothing within a
        // negative one.
        return Add(record,
                   std::make_shared<CircleZoneC>(VertexT{centre.GetX(), centre.GetY()}, std::abs(arc.GetRadius())));
    }

    bool TakeRectangle(GMP::GeometryRecordC& record)
    {
        GMP::Area2DC area;
        RingT ring;
        std::array<VertexT, 4> corners;
        if (area.Load(record) != S_OK || !ReadCorners(area, ring) || ring.size() != corners.size()) {
            return false;
        }
        std::ranges::copy(ring, corners.begin());
        m_uPoints += 2;
        return Add(record, std::make_shared<RectangleZoneC>(corners));
    }

    bool TakePiece(GMP::GeometryRecordC& record)
    {
        GMP::Polyline2DC piece;
        const std::size_t before = m_ring.size();
        if (piece.Load(record) != S_OK || !ReadCorners(piece, m_ring)) {
            return false;
        }
        // Only the growth counts, as earlier pieces of the same polygon may be in the ring
        // already.
        m_uPoints += static_cast<unsigned>(m_ring.size() - before);

        StringC name, description;
        char isLast = 0;
        double buffer = 0.0;
        if (!ReadText(record, name) || !ReadText(record, description) || !record.ReadValue(isLast) ||
            !record.ReadValue(buffer)) {
            return false;
        }
        if (isLast != 0) {
            // The exchange empties m_ring for the next polygon; Finish takes corners left in it as
            // a polygon without its end.
            AddPolygon(name, description, std::exchange(m_ring, {}), buffer);
        }
        return true;
    }

    // Chooses the zone by the sign of the buffer: above 0 the ring is kept together with its
    // buffer, below 0 a moved ring is computed, and at 0, or when OffsetPolygon finds no ring, the
    // ring itself is the zone. In that last case no outline follows, since it would equal the
    // zone.
    void AddPolygon(const StringC& name, const StringC& description, RingT ring, double buffer)
    {
        if (buffer > 0.0) {
            Add(name, description, std::make_shared<BufferedZoneC>(ring, buffer));
        } else if (std::optional<RingT> inner = buffer < 0.0 ? OffsetPolygon(ring, buffer) : std::nullopt) {
            Add(name, description, std::make_shared<PolygonZoneC>(std::move(*inner)));
        } else {
            Add(name, description, std::make_shared<PolygonZoneC>(std::move(ring)));
            return;
        }
        if (m_bKeepOutline) {
            Add(name, description, std::make_shared<InnerPolygonZoneC>(std::move(ring)));
        }
    }

    bool Add(GMP::GeometryRecordC& record, std::shared_ptr<ExclusionZoneC> zone)
    {
        StringC name, description;
        // The texts follow the geometry in the record, so this works only after the geometry has
        // been loaded.
        return ReadText(record, name) && ReadText(record, description) &&
               (Add(name, description, std::move(zone)), true);
    }

    void Add(const StringC& name, const StringC& description, std::shared_ptr<ExclusionZoneC> zone)
    {
        zone->m_strName = name;
        zone->m_strDescription = description;
        if (m_bHasHoles && m_pZones->GetCount() > 0 && name.Find(L"_") >= 0) {
            zone->m_eRole = ExclusionZoneC::ZR_Inner;
            ExclusionZoneC& before = *m_pZones->GetZone(m_pZones->GetCount() - 1);
            // With holes enabled, the names A, A_1 and A_2 become parent, inner and inner: A_2
            // finds an inner zone before it and leaves that role alone. The first zone of a set is
            // never a hole.
            if (before.m_eRole == ExclusionZoneC::ZR_Ordinary) {
                before.m_eRole = ExclusionZoneC::ZR_Parent;
            }
        }
        m_pZones->Add(std::move(zone));
    }

    bool m_bKeepOutline;
    bool m_bHasHoles;
    std::shared_ptr<ZoneSetC> m_pZones = std::make_shared<ZoneSetC>();
    RingT m_ring;  ///< of the polygon whose pieces arrive
    unsigned m_uPoints = 0;
};

}  // namespace

bool ZoneStoreC::Create(const StringC& path, const std::string& info)
{
    IO::File::Delete(path);  // outdated, and in the way on a small card
    m_strPath = path;
    // The chain stops at the first step that fails, and any failure sets the flag.
    m_bFull = !(m_file.Open(GetUnfinishedPath(path)) && m_file.Clear() && m_file.Prepare() &&
                m_file.AddRecord(RK_Info, info.data(), static_cast<unsigned>(info.size())));
    return !m_bFull;
}

bool ZoneStoreC::Complete()
{
    m_file.Close();
    const StringC written = GetUnfinishedPath(m_strPath);
    FILE* const file = API::OpenFile(written, "r+b");
    // The final name is given only after CloseWritten has succeeded. On failure the unfinished
    // file is left for Discard to delete.
    m_bFull = file == nullptr || !API::CloseWritten(file) ||
              !API::PutInPlace(API::ToSystemPath(written), API::ToSystemPath(m_strPath));
    if (!m_bFull) {
        m_file.Open(m_strPath);  // from here on it is the one to load
        m_file.Close();
    }
    return !m_bFull;
}

void ZoneStoreC::Discard()
{
    m_file.Close();
    IO::File::Delete(GetUnfinishedPath(m_strPath));
}

std::string ZoneStoreC::Open(const StringC& path)
{
    GMP::GeometryRecordC record;
    const bool isWhole =
        m_file.Open(path) && m_file.OpenRecords() && m_file.GetNextRecord(record) && record.GetKind() == RK_Info;
    // A first record of another kind gives the same empty answer as a file that cannot be opened.
    return isWhole ? record.GetBytes() : std::string();
}

bool ZoneStoreC::Add(int kind, const GMP::GeometryBaseC& geometry, const std::string& fields)
{
    // The flag tells of the latest write alone, so a caller has to stop at the first false.
    m_bFull = !m_file.AddRecord(kind, geometry, fields.data(), static_cast<unsigned>(fields.size()));
    return !m_bFull;
}

bool ZoneStoreC::StoreCircleZone(const StringC& name, const StringC& description, VertexT centre, double radius)
{
    const GMP::Point3DC start = ToPoint({centre.m_dX + radius, centre.m_dY});
    const std::string fields = MakeFields(name, description);
    GMP::CircularArcC circle;
    return circle.Create(start, start, radius, true) == S_OK && Add(RK_Circle, circle, fields);
}

bool ZoneStoreC::AddRectangle(const StringC& name, const StringC& description, const std::array<VertexT, 4>& corners)
{
    const std::string fields = MakeFields(name, description);
    GMP::Area2DC area;
    for (std::size_t i = 0; i < corners.size(); ++i) {
        area.AddSegment(GMP::LineC(ToPoint(corners[i]), ToPoint(corners[(i + 1) % corners.size()])));
    }
    return Add(RK_Rectangle, area, fields);
}

bool ZoneStoreC::StorePolygonRing(const StringC& name, const StringC& description, const RingT& ring, double buffer)
{
    constexpr std::size_t longestPiece = 600;
    const std::string texts = MakeFields(name, description);
    // 1500 corners make pieces of 600, 600 and 300, of which the third carries the mark of the
    // last. An empty ring writes nothing and still returns true.
    for (std::size_t start = 0; start < ring.size(); start += longestPiece) {
        const std::size_t end = std::min(start + longestPiece, ring.size());
        GMP::Polyline2DC piece;
        for (std::size_t i = start; i < end; ++i) {
            // Each corner starts one line, and the last line of a piece runs to the first corner
            // of the next piece or of the ring. The starts alone thus give back every corner once.
            piece.AddSegment(GMP::LineC(ToPoint(ring[i]), ToPoint(ring[(i + 1) % ring.size()])));
        }
        std::string fields = texts + (end == ring.size() ? '\1' : '\0');
        fields.append(reinterpret_cast<const char*>(&buffer), sizeof buffer);
        if (!Add(RK_PolygonPiece, piece, fields)) {
            return false;
        }
    }
    return true;
}

// Stops at the first record that LoaderC refuses or when progress returns false; both give null,
// so a part of the zones is never handed out. The progress function must be set, as calling an
// empty one throws.
std::shared_ptr<const ZoneSetC> ZoneStoreC::Load(bool keepOutline, bool hasHoles, const ProgressT& progress)
{
    LoaderC loader(keepOutline, hasHoles);
    GMP::GeometryRecordC record;
    bool isRight = m_file.OpenRecords();
    while (isRight && m_file.GetNextRecord(record)) {
        isRight = loader.Take(record) && progress(loader.GetPointCount());
    }
    m_file.Close();
    return isRight ? loader.Finish() : nullptr;
}

}  // namespace QKP
