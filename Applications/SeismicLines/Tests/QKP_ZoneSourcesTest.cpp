/*
 * Checks how zones are taken from shapefiles, from binary zone files and from the lines of a job.
 * A scan describes a source, Read takes that description and loads the zones, and the tests then
 * ask which zones hold a place. The answer comes back as text with names and descriptions, so a
 * missing, extra or misnumbered zone shows at once. Damaged files, a lack of room and the state of
 * the cache halfway through a reading are tried as well.
 */
#include "CVT_Converter.h"
#include "GMP_CircularArc.h"
#include "GMP_Line.h"
#include "GMP_Polycurve.h"
#include "ODM_DbFeature.h"
#include "QKP_TestSite.h"
#include "QKP_ZonesDataFile.h"
#include "TST_Damage.h"
#include "TST_FullCard.h"
#include "UTL_UtilitySettings.h"

#include <cmath>
#include <fstream>
#include <random>

using namespace QKP;

namespace {

std::string ReadBytes(const std::string& path)
{
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

void WriteBytes(const std::string& path, const std::string& bytes)
{
    std::ofstream(path, std::ios::binary) << bytes;
}

class ZoneSourcesTest : public TST::JobTestC {
protected:
    std::string GetPath(const std::string& name) const { return (m_folder.GetPath() / name).string(); }

    /// The names and descriptions of the zones around a place, "-" when the source can't be read.
    std::string ReadAt(const std::optional<ZoneSourceT>& source, VertexT place, ODM::DbDatabaseC* job = nullptr)
    {
        const auto goOn = [](unsigned) { return true; };
        // An empty scan, a failed reading and absent zones all give "-". An empty text therefore
        // means that the zones were read and none of them holds the place.
        if (!source || !m_file.Read(*source, job, goOn) || m_file.GetZones(false) == nullptr) {
            return "-";
        }
        std::string texts;
        const auto zones = m_file.GetZones(false);
        for (const int index : zones->FindInside(place)) {
            texts += zones->GetZone(index)->GetText().ToUtf8() + " ";
        }
        return texts;
    }

    // Shared by the steps of a test: the error of the last scan or reading and the loaded zones
    // are asked of this object.
    ZonesDataFileC m_file;
};

// Shapefiles.

RingT MakeSquare(double from, double to, bool isHole = false)
{
    // Up, right, down and back: clockwise, as shapefiles want outer rings. Reversed, the ring runs
    // the way of a hole.
    RingT ring{{from, from}, {from, to}, {to, to}, {to, from}, {from, from}};
    if (isHole) {
        std::ranges::reverse(ring);
    }
    return ring;
}

TEST_F(ZoneSourcesTest, ReadsShapefilesWithHolesAndIslands)
{
    // The hole of the first area stands behind the second one.
    WriteShapefile(GetPath("Site"),
                   {{MakeSquare(0, 100), MakeSquare(200, 300), MakeSquare(10, 50, true)}, {}, {MakeSquare(400, 500)}},
                   {"Gew\xC3\xA4sser", "", "Wood"});
    const auto source = m_file.ScanShapefile(StringC(GetPath("Site.shp")));
    ASSERT_TRUE(source);
    // Zones are numbered by area, not by shape: the first shape gives 0 and 1, the empty one gives
    // none, and the wood in the third shape becomes 2.
    EXPECT_EQ(source->m_iZoneCount, 3);
    EXPECT_EQ(ReadAt(source, {5, 5}), "0_Gewässer ");
    EXPECT_EQ(ReadAt(source, {20, 20}), "");
    EXPECT_EQ(ReadAt(source, {250, 250}), "1_Gewässer ");
    EXPECT_EQ(ReadAt(source, {450, 450}), "2_Wood ");

    EXPECT_TRUE(m_file.IsZoneCacheValid(*source));
    EXPECT_EQ(m_file.GetZones(false)->FindInside({450, 450}).size(), 1U);
    // Read as feet, the zones lie elsewhere.
    UTL::UtilitySettingsC::Get().SetDistanceUnit(1);
    EXPECT_FALSE(m_file.IsZoneCacheValid(*source));
    // 450 feet are 137.16 m, so the wood is now found there.
    EXPECT_EQ(ReadAt(source, {450 * 0.3048, 450 * 0.3048}), "2_Wood ");
    // The settings are reached through a common Get(), so the unit has to go back before other
    // tests read zones.
    UTL::UtilitySettingsC::Get().SetDistanceUnit(0);
}

TEST_F(ZoneSourcesTest, AnIslandInALakeMayHaveALakeItself)
{
    WriteShapefile(GetPath("Site"),
                   {{MakeSquare(0, 100), MakeSquare(10, 90, true), MakeSquare(20, 80), MakeSquare(30, 70, true)}},
                   {"Wood"});
    const auto source = m_file.ScanShapefile(StringC(GetPath("Site.shp")));
    // The rings lie in one another, and area and hole take turns: 5 is on the outer area, 15 in
    // its lake, 25 on the island and 50 in the island's own lake. The island counts as a zone of
    // its own, number 1.
    EXPECT_EQ(ReadAt(source, {5, 5}), "0_Wood ");
    EXPECT_EQ(ReadAt(source, {15, 15}), "");
    EXPECT_EQ(ReadAt(source, {25, 25}), "1_Wood ");
    EXPECT_EQ(ReadAt(source, {50, 50}), "");
}

TEST_F(ZoneSourcesTest, AreasThatRunTheWrongWayAreWatchedToo)
{
    // All three rings run like holes. The first two lie in no other ring and must still become
    // zones, while the third lies within the second and stays a hole, so 225 is in no zone.
    WriteShapefile(GetPath("Site"),
                   {{MakeSquare(0, 100, true), MakeSquare(200, 300, true), MakeSquare(220, 230, true)}}, {"Wood"});
    const auto source = m_file.ScanShapefile(StringC(GetPath("Site.shp")));
    EXPECT_EQ(ReadAt(source, {50, 50}), "0_Wood ");
    EXPECT_EQ(ReadAt(source, {250, 250}), "1_Wood ");
    EXPECT_EQ(ReadAt(source, {225, 225}), "");
}

TEST_F(ZoneSourcesTest, ParcelsSideBySideAreWatchedWhateverTheirDirection)
{
    // The eastern one first, both against the clock, with a common border or a common corner.
    for (const double up : {0.0, 100.0}) {
        // At 0 the parcels share the border x = 100, at 100 only the corner (100, 100). Touching
        // must not make one parcel pass for a hole in the other.
        SCOPED_TRACE(up);
        const RingT west{{0, up}, {100, up}, {100, up + 100}, {0, up + 100}, {0, up}};
        WriteShapefile(GetPath("Site"), {{{{100, 0}, {200, 0}, {200, 100}, {100, 100}, {100, 0}}, west}}, {"Mines"});
        const auto source = m_file.ScanShapefile(StringC(GetPath("Site.shp")));
        EXPECT_EQ(ReadAt(source, {150, 50}), "0_Mines ");
        EXPECT_EQ(ReadAt(source, {50, up + 50}), "1_Mines ");
    }
}

TEST_F(ZoneSourcesTest, SaysWhatIsWrongWithAShapefile)
{
    const std::string path = GetPath("Site.shp");
    const auto getError = [&] {
        // The scan itself has to fail; the text is fetched afterwards from the same object.
        EXPECT_FALSE(m_file.ScanShapefile(StringC(path)));
        return m_file.GetError() ? m_file.GetError()->m_strText.ToUtf8() : "";
    };
    WriteShapefile(GetPath("Site"), {{MakeSquare(0, 100)}}, {"Wood"});
    std::filesystem::remove(GetPath("Site.dbf"));
    EXPECT_EQ(getError(), "Site.dbf is missing. Copy it beside the other files of the set.");

    WriteShapefile(GetPath("Site"), {{MakeSquare(0, 100)}}, {"Wood"});
    // The whole file has 236 bytes: 100 of header, 8 of record header and 128 for a square of five
    // points. At 150 the cut goes through the only record.
    WriteBytes(path, ReadBytes(path).substr(0, 150));
    EXPECT_EQ(getError(), "Site.shp cannot be read. Copy the file again.");

    // This index still belongs to the set with one square, as only the .shp was shortened. Put
    // beside the two squares written next, it knows nothing of the second.
    const std::string oldIndex = ReadBytes(GetPath("Site.shx"));
    WriteShapefile(GetPath("Site"), {{MakeSquare(0, 100)}, {MakeSquare(200, 300)}}, {"Wood", "Nest"});
    WriteBytes(GetPath("Site.shx"), oldIndex);
    EXPECT_EQ(getError(), "Site.shx cannot be read. Copy the file again.") << "nobody would watch the nest";

    // This replaces the .shp and .shx with an empty set of lines. The .dbf of the step before
    // stays, so the kind of shape is the only thing left to complain about.
    SHPClose(SHPCreate(GetPath("Site").c_str(), SHPT_ARC));
    EXPECT_EQ(getError(), "These shapefiles hold no areas. Choose files with polygons.");
}

TEST_F(ZoneSourcesTest, APartOfTheZonesNeverPassesAsAll)
{
    WriteShapefile(GetPath("Site"), {{MakeSquare(0, 100)}, {MakeSquare(200, 300)}, {MakeSquare(400, 500)}},
                   {"Pond", "Wood", "Well"});
    const auto source = m_file.ScanShapefile(StringC(GetPath("Site.shp")));
    int looks = 0;
    const auto restart = [&](unsigned) {
        ++looks;
        // A fresh object has not followed the reading, so it stands for a program started again at
        // this moment. The cache must not count as valid until the last of the three zones is in.
        EXPECT_FALSE(ZonesDataFileC().IsZoneCacheValid(*source)) << "the battery fell out here";
        return true;
    };
    EXPECT_TRUE(m_file.Read(*source, nullptr, restart));
    EXPECT_EQ(looks, 3);
    EXPECT_TRUE(ZonesDataFileC().IsZoneCacheValid(*source));
}

TEST_F(ZoneSourcesTest, AFullCardDoesNotKeepZonesFromBeingRead)
{
    WriteShapefile(GetPath("Site"), {{MakeSquare(0, 100)}}, {"Pond"});
    const auto source = m_file.ScanShapefile(StringC(GetPath("Site.shp")));
    // Each write to /dev/full fails for want of space, so whatever is written under this name
    // cannot be stored.
    std::filesystem::create_symlink("/dev/full", GetPath("Site.xnz.part"));
    EXPECT_EQ(ReadAt(source, {5, 5}), "0_Pond ") << "there is the controller's memory";

    const TST::FullCardC full(500);
    // With no room at all the reading does fail, and the error has to speak of the room instead of
    // blaming the file.
    EXPECT_EQ(ReadAt(source, {5, 5}), "-");
    ASSERT_TRUE(m_file.GetError());
    EXPECT_TRUE(m_file.GetError()->m_strText.ToUtf8().starts_with("There is no room")) << "the file is sound";
}

TEST_F(ZoneSourcesTest, SeesWhetherAShapefileIsInDegrees)
{
    const auto isInDegrees = [this](double from, double to, const char* system) {
        WriteShapefile(GetPath("Site"), {{MakeSquare(from, to)}}, {"Pond"});
        // WriteShapefile makes no .prj, so one left by the call before would decide this case too.
        // Removing a file that isn't there does no harm.
        std::filesystem::remove(GetPath("Site.prj"));
        if (*system != '\0') {
            WriteBytes(GetPath("Site.prj"), system);
        }
        return m_file.ScanShapefile(StringC(GetPath("Site.shp")))->m_bDegrees;
    };
    EXPECT_TRUE(isInDegrees(46.9, 47.1, ""));
    // Without a .prj the coordinates decide: 46.9 to 47.1 can be degrees, 1000 to 1100 cannot.
    EXPECT_FALSE(isInDegrees(1000, 1100, ""));
    EXPECT_TRUE(isInDegrees(46.9, 47.1, "GEOGCS[\"GCS_WGS_1984\",DATUM[]]"));
    // Here 10 to 60 could be degrees, but the projected system outweighs both the numbers and the
    // GEOGCS nested in it.
    EXPECT_FALSE(isInDegrees(10, 60, "PROJCS[\"Site\",GEOGCS[\"GCS_WGS_1984\"]]"));
}

/// The sanitizers watch.
void ReadDamaged(const std::string& path, const std::function<void()>& read)
{
    constexpr int copies = 500;
    const std::string whole = ReadBytes(path);
    // The fixed seed gives the same sequence in each run, so a failure can be repeated.
    std::mt19937 random(1);
    for (int i = 0; i < copies; ++i) {
        WriteBytes(path, TST::Damage(whole, random));
        read();
    }
    // The sound file goes back, so that a caller can damage the next file of the set alone or go
    // on reading this one.
    WriteBytes(path, whole);
}

TEST_F(ZoneSourcesTest, SurvivesDamagedShapefiles)
{
    WriteShapefile(GetPath("Site"), {{MakeSquare(0, 100), MakeSquare(10, 50, true)}, {MakeSquare(400, 500)}},
                   {"Pond", "Wood"});
    for (const char* const extension : {".shp", ".shx", ".dbf"}) {
        ReadDamaged(GetPath("Site") + extension, [this] {
            ReadAt(m_file.ScanShapefile(StringC(GetPath("Site.shp"))), {5, 5});
        });
    }
    // After all the damage, the sound set must read as before, with nothing kept from a broken
    // copy.
    EXPECT_EQ(ReadAt(m_file.ScanShapefile(StringC(GetPath("Site.shp"))), {5, 5}), "0_Pond ");
}

// Zone files.

class ZoneFileWriterC {
public:
    ZoneFileWriterC()
    {
        m_strBytes = "QWMB" + Fill("North field", 38);
        for (const double bound : {46.9, 7.4, 47.1, 7.6}) {
            Put(bound);
        }
    }
    void Add(const char* kind, const char* description, double size,
             const std::vector<std::pair<double, double>>& points)
    {
        // The kind goes in without padding, so it must have exactly four characters, or the fields
        // behind it shift.
        m_strBytes += std::string(kind) + "WG84" + Fill(description, 40);
        Put(size);
        Put(static_cast<short>(points.size()));
        for (const auto& [latitude, longitude] : points) {
            Put(latitude);
            Put(longitude);
        }
    }
    std::string m_strBytes;

private:
    static std::string Fill(std::string text, std::size_t size)
    {
        // Pads with zeros, and cuts a longer text to the width of its field.
        text.resize(size, '\0');
        return text;
    }
    template <class T>
    void Put(T value)
    {
        m_strBytes.append(reinterpret_cast<const char*>(&value), sizeof value);
    }
};

class ZoneFileTest : public ZoneSourcesTest {
protected:
    /// By the converter itself: the file's geometry is on trial here, not the projection.
    static std::pair<double, double> ToDegrees(double east, double north)
    {
        SDI::PositionC position;
        position.SetCRS({SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric});
        position.SetCoordinates({NORTH + north, EAST + east, 0.0});
        EXPECT_TRUE(CVT::ConverterC().Convert(
            position, {SDI::CrsC::CS_Geodetic, SDI::CrsC::GD_WGS84, SDI::CrsC::HK_Ellipsoidal}));
        // The same getters now give latitude and longitude in radians. Latitude comes first, as in
        // the points that Add writes.
        return {position.GetNorthing() * 180.0 / M_PI, position.GetEasting() * 180.0 / M_PI};
    }

    // Hides the inherited ReadAt, which is why that one is called by its full name. The file is
    // scanned anew at each call, so a test may rewrite it in between. Places are metres from EAST
    // and NORTH, as in ToDegrees.
    std::string ReadAt(VertexT place)
    {
        return ZoneSourcesTest::ReadAt(m_file.ScanZoneFile(StringC(GetPath("Field.qwm"))),
                                       {EAST + place.m_dX, NORTH + place.m_dY});
    }

    // ToDegrees needs the active grid. As a member, the system is set before the test body runs
    // and taken back after it.
    UtmC m_system;
};

TEST_F(ZoneFileTest, ReadsEachKindWithItsSize)
{
    ZoneFileWriterC file;
    file.Add("CIRC", "Well", 20, {ToDegrees(1000, 1000), ToDegrees(1100, 1000)});
    file.Add("RECT", "Pipe", 5, {ToDegrees(2000, 1000), ToDegrees(2100, 1000), ToDegrees(2100, 1100)});
    file.Add("POLY", "Nest", 10,
             {ToDegrees(3000, 1000), ToDegrees(3100, 1000), ToDegrees(3100, 1100), ToDegrees(3000, 1100),
              ToDegrees(3000, 1000)});
    file.Add("POLY", "Open", 0, {ToDegrees(4000, 1000), ToDegrees(4100, 1000), ToDegrees(4000, 1100)});
    WriteBytes(GetPath("Field.qwm"), file.m_strBytes);

    const auto source = m_file.ScanZoneFile(StringC(GetPath("Field.qwm")));
    ASSERT_TRUE(source);
    EXPECT_EQ(source->m_strDescription, StringC("North field"));
    // Each centre of a CIRC is a zone, each leg of a RECT is one, and a POLY is one as a whole: 2
    // + 2 + 1 + 1 = 6. The points are 2 + 3 + 5 + 3 = 13.
    EXPECT_EQ(source->m_iZoneCount, 6);
    EXPECT_EQ(source->m_uPointCount, 13U);
    // The places lie just within or beyond the sizes: 19 and 21 m from a well of 20, 4 and 6 m
    // before the start of a pipe of 5. At the bend both legs hold the place, since each reaches
    // past its end. The nest grows outwards by 10 m, and the open polygon is closed by the reader.
    const struct {
        VertexT m_place;
        const char* m_szZones;
    } cases[] = {
        {{1019, 1000}, "0_Well "},
        {{1021, 1000}, ""},
        {{1100, 1015}, "1_Well "},
        {{1996, 1000}, "2_Pipe "},
        {{1994, 1000}, ""},
        {{2050, 1004}, "2_Pipe "},
        {{2102, 1002}, "2_Pipe 3_Pipe "},
        {{2100, 1104}, "3_Pipe "},
        {{2994, 994}, "4_Nest "},
        {{2989, 1050}, ""},
        {{4030, 1030}, "5_Open "},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(ReadAt(c.m_place), c.m_szZones) << c.m_place.m_dX << " " << c.m_place.m_dY;
    }
}

TEST_F(ZoneFileTest, TakesNoPartOfADamagedFile)
{
    ZoneFileWriterC file;
    file.Add("CIRC", "Well", 20, {ToDegrees(1000, 1000)});
    // With one point the first record ends at 74 + 58 + 16 = 148 bytes.
    const std::size_t first = file.m_strBytes.size();
    file.Add("POLY", "Nest", 0,
             {ToDegrees(3000, 1000), ToDegrees(3100, 1000), ToDegrees(3100, 1100), ToDegrees(3000, 1000)});
    for (std::size_t length = 0; length < file.m_strBytes.size(); ++length) {
        WriteBytes(GetPath("Field.qwm"), file.m_strBytes.substr(0, length));
        // The header holds no count of records, so a file cut exactly behind the first one looks
        // complete and gives the well. At any other length nothing may be read, not even from the
        // bare header.
        EXPECT_EQ(ReadAt({1000, 1000}), length == first ? "0_Well " : "-") << length;
    }
    WriteBytes(GetPath("Field.qwm"), file.m_strBytes);
    ReadDamaged(GetPath("Field.qwm"), [this] { ReadAt({1000, 1000}); });
}

// Jobs.

TEST_F(ZoneSourcesTest, TakesClosedLinesAndCirclesOfAJob)
{
    const auto add = [](const wchar_t* name, const std::vector<GMP::Point3DC>& vertices) {
        GMP::RefCountPtrC<GMP::GeometryBaseC> line(new GMP::Polyline2DC);
        for (std::size_t i = 1; i < vertices.size(); ++i) {
            // Only neighbouring vertices are joined, so a line is closed when its last vertex
            // repeats the first.
            static_cast<GMP::Polyline2DC*>(line.Get())->AddSegment(GMP::LineC(vertices[i - 1], vertices[i]));
        }
        ODM::DbFeatureC::Create(GetJob(), name, line)->SetText(L"Water");
    };
    const auto addArcs = [](const wchar_t* name, double secondRadius) {
        const GMP::Point3DC west(190, 200, 0), east(210, 200, 0);
        GMP::CircularArcC there, back;
        // The ends are 20 m apart, so a radius of 10 makes a half circle around (200, 200). With
        // 10 for the way back as well, the two arcs form a full circle; with 12 they don't.
        there.Create(west, east, 10, true);
        back.Create(east, west, secondRadius, true);
        GMP::RefCountPtrC<GMP::GeometryBaseC> line(new GMP::Polyline2DC);
        static_cast<GMP::Polyline2DC*>(line.Get())->AddSegment(there);
        static_cast<GMP::Polyline2DC*>(line.Get())->AddSegment(back);
        ODM::DbFeatureC::Create(GetJob(), name, line);
    };
    add(L"Pond", {{0, 0, 0}, {100, 0, 0}, {100, 100, 0}, {0, 100, 0}, {0, 0, 0}});
    addArcs(L"Mast", 10);
    // Asked before the open fence and the egg are added, so that the flag can be seen to change
    // because of them.
    EXPECT_FALSE(m_file.ScanJobZones(GetJob())->m_bUnsupportedLines);
    add(L"Fence", {{0, 0, 0}, {100, 0, 0}, {100, 100, 0}});
    addArcs(L"Egg", 12);
    const auto source = m_file.ScanJobZones(GetJob());
    EXPECT_TRUE(source->m_bUnsupportedLines);
    // The fence and the egg set the flag but don't become zones.
    EXPECT_EQ(source->m_iZoneCount, 2);
    EXPECT_EQ(ReadAt(source, {50, 99}, GetJob()), "Pond_Water ");
    EXPECT_EQ(ReadAt(source, {200, 209}, GetJob()), "Mast ");
    // This place is 11.3 m from the centre: outside the circle, though within the square around
    // it.
    EXPECT_EQ(ReadAt(source, {208, 208}, GetJob()), "");
}

}  // namespace
