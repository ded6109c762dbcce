/*
 * Runs the shapefile export as a user would, with keys and answers on a simulated screen, and
 * reads the written layers back with shapelib. A test stores points or features in the job, calls
 * Export, and compares tables as joined text and shapes as vertices. Some tests call the
 * converter, the folder swap or the settings directly instead. A distance unit or active
 * coordinate system that a test sets is put back before an ASSERT could leave the test. The
 * program's own rename lets the swap be broken off at a chosen step.
 */
#include "ABL_PointMean.h"
#include "API_Export.h"
#include "CPI_TemporaryArchive.h"
#include "CVT_CoordinateSystem.h"
#include "GMP_CircularArc.h"
#include "GMP_Line.h"
#include "GMP_Polycurve.h"
#include "GUI_MessageDialog.h"
#include "ODM_DbCodeAttributeDescriptor.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbCodeGroup.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbFeature.h"
#include "ODM_DbImgImage.h"
#include "ODM_DbImgImageInstance.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "ODM_DbTransaction.h"
#include "SDI_ImgImage.h"
#include "SHP_Application.h"
#include "SHP_ConfigModel.h"
#include "SHP_Converter.h"
#include "SHP_FolderSwap.h"
#include "TST_FullCard.h"
#include "TST_Screen.h"
#include "TST_Utm32.h"
#include "UTL_UtilitySettings.h"

#include <dlfcn.h>
#include <shapefil.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>
#include <fstream>
#include <numbers>
#include <set>

namespace {

// Counts down with each rename: at 2, two are done and the third ends the process. A negative
// number just goes on falling, so nothing is stopped.
int g_iRenamesToBatteryEnd = -1;  ///< none

}  // namespace

/// In place of the system's, for all that this program renames.
extern "C" VELLOR_EXPORT int rename(const char* from, const char* to)
{
    // Finds the library's function behind this one; a call by name would come back here.
    static const auto real = reinterpret_cast<decltype(&rename)>(dlsym(RTLD_NEXT, "rename"));
    if (g_iRenamesToBatteryEnd == 0) {
        // Ends at once, without destructors or flushing, as a power cut would. Status 0 tells the
        // waiting parent that the swap was broken off.
        _exit(0);
    }
    --g_iRenamesToBatteryEnd;
    return real(from, to);
}

namespace {

// The readers take file names relative to m_target. ListTarget starts one level higher, so it also
// shows what is left beside that folder.
class ShapefileExport : public TST::ScreenTestC {
protected:
    ShapefileExport()
    {
        CPI::Sensor()->GetPath(1, CPI::SensorC::ftUserAscii, m_strData);
        m_target = std::filesystem::path(m_strData.ToUtf8()) / "Site";
    }

    // An id that the job knows gets one more technical point under the same abstract point, which
    // is how tests measure a point twice. East comes first here, but north does in
    // CoordinatePointC. GMP::UNDEFINED leaves a coordinate out.
    static ODM::DbTechnicalPointRefC StoreAt(const StringC& id, double east, double north, double height)
    {
        SDI::PositionC position;
        position.SetCoordinateClass(SDI::PositionC::CC_Measured);
        position.SetInstrumentGroup(SDI::PositionC::IG_OPT);
        position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, 1, 2));
        position.SetCoordinates(SDI::CoordinatePointC(north, east, height));
        const auto known = ODM::DbAbstractPointC::Find(GetJob(), id);
        return ODM::DbTechnicalPointC::Create(
            GetJob(), known.IsNull() ? ODM::DbAbstractPointC::Create(GetJob(), id) : known, position);
    }

    static ODM::DbCodeDescriptorRefC MakeCode(const StringC& name, int kind = ODM::DbCodeDescriptorC::CK_Point)
    {
        return ODM::DbCodeDescriptorC::Create(GetJob(), name, ODM::DbCodeGroupC(), kind);
    }

    // The answers must be queued in the order of the dialogs, before the key that brings them up.
    // OK alone does for a new folder; replacing one takes a Yes first.
    static void Export(const std::vector<int>& answers = {GUI::MessageDialogC::MBR_Ok})
    {
        for (const int answer : answers) {
            GUI::ScreenC::Instance()->AnswerNext(answer);
        }
        Start(new SHP::ApplicationC);
        Act(R"([["Key", 0]])");
    }

    /// The cells of a row with "|" between them; the first row has the names and widths.
    std::vector<std::string> ReadTable(const std::string& name) const
    {
        DBFHandle table = DBFOpen((m_target / name).c_str(), "rb");
        if (table == nullptr) {
            return {"missing"};
        }
        std::vector<std::string> rows(1);
        for (int column = 0; column < DBFGetFieldCount(table); ++column) {
            char title[12];
            int width = 0;
            DBFGetFieldInfo(table, column, title, &width, nullptr);
            rows[0] += std::string(title) + ":" + std::to_string(width) + "|";
        }
        for (int row = 0; row < DBFGetRecordCount(table); ++row) {
            rows.emplace_back();
            for (int column = 0; column < DBFGetFieldCount(table); ++column) {
                // The string is in a buffer of the table that the next read may overwrite, so it
                // is copied.
                rows.back() += std::string(DBFReadStringAttribute(table, row, column)) + "|";
            }
        }
        DBFClose(table);
        return rows;
    }

    // An absent file, an index past the last shape and a shape without vertices all give an empty
    // list, on which at(0) fails the test.
    std::vector<GMP::Point3DC> ReadShape(const std::string& name, int shape = 0) const
    {
        std::vector<GMP::Point3DC> vertices;
        if (SHPHandle file = SHPOpen((m_target / name).c_str(), "rb")) {
            SHPObject* object = SHPReadObject(file, shape);
            for (int i = 0; object != nullptr && i < object->nVertices; ++i) {
                vertices.emplace_back(object->padfX[i], object->padfY[i], object->padfZ[i]);
            }
            SHPDestroyObject(object);
            SHPClose(file);
        }
        return vertices;
    }

    // The set sorts the names, because a directory iterator promises no order. Folders are listed
    // too, and a blank follows each name, even the last.
    std::string ListTarget() const
    {
        std::set<std::string> names;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(m_target.parent_path())) {
            names.insert(entry.path().lexically_relative(m_target.parent_path()).string());
        }
        std::string list;
        for (const std::string& name : names) {
            list += name + " ";
        }
        return list;
    }

    StringC m_strData;
    std::filesystem::path m_target;
};

// S1 and S2 share the layer of their code; X1 has none and goes to Site_Point. Letters outside
// ASCII must survive in the file name, the code and a free text.
TEST_F(ShapefileExport, PointsWithTheAttributesOfTheirCode)
{
    const auto code = MakeCode(L"Sch\u00E4chte");
    const auto depth = ODM::DbCodeAttributeDescriptorC::Create(code, L"depth", 8);
    const auto number = ODM::DbCodeAttributeDescriptorC::Create(code, L"number", 5);
    const auto year = ODM::DbCodeAttributeDescriptorC::Create(code, L"Construction year", 9);
    const auto first = ODM::DbCodeInstanceC::Create(code, StoreAt("S1", 600000.25, 5200000.5, 412.125));
    first->CreateAttributeInstance(depth, 2.5);
    first->CreateAttributeInstance(number, 7);
    const auto second = ODM::DbCodeInstanceC::Create(code, StoreAt("S2", 600010.0, 5200000.0, GMP::UNDEFINED));
    second->CreateAttributeInstance(depth, 123456789012345.0);
    second->CreateAttributeInstance(number, 2000000000);
    second->CreateAttributeInstance(year, L"um 1900, \u0141\u00F3d\u017A");
    StoreAt("X1", 600020.0, 5200020.0, 400.0);
    Export();

    const auto rows = ReadTable("Site_Point_Sch\u00E4chte.dbf");
    ASSERT_EQ(rows.size(), 3U);
    // The numeric columns have room for the longest values: 123456789012345.0000 alone takes 20
    // characters.
    EXPECT_TRUE(
        rows[0].starts_with("Point Id:254|Date/Time:254|Point Role:254|Code:254|depth:20|number:11|"
                            "Easting:15|Northing:15|Height:15|"))
        << rows[0];
    // A DBF field name has at most 10 characters, so a longer title is cut and numbered.
    EXPECT_TRUE(rows[0].ends_with("Construc~3:254|")) << rows[0];
    EXPECT_NE(rows[1].find("|OPT Measured|Sch\u00E4chte|2.5000|7|600000.2500|5200000.5000|412.1250|"), rows[1].npos)
        << rows[1];
    EXPECT_NE(rows[2].find("|123456789012345.0000|2000000000|600010.0000|5200000.0000||"), rows[2].npos) << rows[2];
    EXPECT_TRUE(rows[2].ends_with("um 1900, \u0141\u00F3d\u017A|")) << rows[2];
    EXPECT_EQ(ReadShape("Site_Point_Sch\u00E4chte.shp").at(0), GMP::Point3DC(600000.25, 5200000.5, 412.125));
    // The undefined height is a blank cell in the table, but 0.0 in the shape.
    EXPECT_EQ(ReadShape("Site_Point_Sch\u00E4chte.shp", 1).at(0), GMP::Point3DC(600010.0, 5200000.0, 0.0));
    EXPECT_EQ(ReadShape("Site_Point.shp").at(0), GMP::Point3DC(600020.0, 5200020.0, 400.0));
}

TEST_F(ShapefileExport, LengthsAmongTheAttributesAreInTheUnitOfTheCoordinates)
{
    const auto joint = MakeCode("Joint");
    const auto length = ODM::DbCodeAttributeDescriptorC::Create(joint, L"Length", 8);
    ODM::DbCodeInstanceC::Create(joint, StoreAt("K5", 20.0, 30.0, 40.0))
        ->CreateAttributeInstance(length, ODM::DbVariantC(10.0, ODM::DbVariantC::VU_Length));
    UTL::UtilitySettingsC::Get().SetDistanceUnit(1);
    Export();
    // Set back before the ASSERT, which could leave the test with feet still on.
    UTL::UtilitySettingsC::Get().SetDistanceUnit(0);
    const auto rows = ReadTable("Site_Point_Joint.dbf");
    ASSERT_EQ(rows.size(), 2U);
    EXPECT_NE(rows[1].find("|Joint|32.8084|65.6168|"), rows[1].npos) << rows[1];
}

// One row holds both codes, Valve with 80 and Cover with 100. The second Code and Diameter get the
// suffix _1, so that no two columns share a name.
TEST_F(ShapefileExport, APointWithTwoCodesHasTheValuesOfBoth)
{
    const auto point = StoreAt("S1", 1.0, 2.0, 3.0);
    for (const int diameter : {80, 100}) {
        const auto code = MakeCode(diameter == 80 ? "Valve" : "Cover");
        const auto attribute = ODM::DbCodeAttributeDescriptorC::Create(code, L"Diameter", 5);
        ODM::DbCodeInstanceC::Create(code, point)->CreateAttributeInstance(attribute, diameter);
    }
    Export();
    const auto rows = ReadTable("Site_Point_Cover.dbf");
    ASSERT_EQ(rows.size(), 2U);
    EXPECT_NE(rows[0].find("|Code:254|Diameter:8|Code_1:254|Diameter_1:8|"), rows[0].npos) << rows[0];
    EXPECT_NE(rows[1].find("|Valve|80|Cover|100|"), rows[1].npos) << rows[1];
}

// One Diameter is a number, the other a text, and the names differ only in case. No column may be
// called plain diameter beside the other, yet 80 and DN 100 must both arrive whole.
TEST_F(ShapefileExport, ATextFindsRoomWhereNumbersStood)
{
    const auto valve = MakeCode("Valve");
    const auto cover = MakeCode("Cover");
    const auto inMillimetres = ODM::DbCodeAttributeDescriptorC::Create(valve, L"Diameter", 5);
    const auto asOrdered = ODM::DbCodeAttributeDescriptorC::Create(cover, L"diameter", 9);
    const auto both = StoreAt("S1", 1.0, 2.0, 3.0);
    ODM::DbCodeInstanceC::Create(valve, both)->CreateAttributeInstance(inMillimetres, 80);
    // Has no value for its attribute: S1 brings only the number, S2 only the text.
    ODM::DbCodeInstanceC::Create(cover, both);
    ODM::DbCodeInstanceC::Create(cover, StoreAt("S2", 1.0, 2.0, 3.0))->CreateAttributeInstance(asOrdered, L"DN 100");
    Export();
    const auto rows = ReadTable("Site_Point_Cover.dbf");
    ASSERT_EQ(rows.size(), 3U);
    EXPECT_EQ(rows[0].find("|diameter:"), rows[0].npos) << rows[0];
    EXPECT_NE(rows[1].find("|80|"), rows[1].npos) << rows[1];
    EXPECT_NE(rows[2].find("|DN 100|"), rows[2].npos) << rows[2];
}

// The attribute and the coordinate both want the name Height. The coordinate keeps it and the
// attribute becomes Height_1, though it stands further left. T2 has no value there, and its cell
// stays blank instead of showing the elevation 413.
TEST_F(ShapefileExport, AColumnMeansOneThingInAllRows)
{
    const auto tree = MakeCode("Tree");
    const auto height = ODM::DbCodeAttributeDescriptorC::Create(tree, L"Height", 8);
    const auto plant = [&](const char* id, double elevation) {
        return ODM::DbCodeInstanceC::Create(tree, StoreAt(id, 1.0, 2.0, elevation));
    };
    plant("T1", 412)->CreateAttributeInstance(height, 12.5);
    plant("T2", 413);
    plant("T3", 414)->CreateAttributeInstance(height, 9.0);
    Export();
    const auto rows = ReadTable("Site_Point_Tree.dbf");
    ASSERT_EQ(rows.size(), 4U);
    EXPECT_NE(rows[0].find("|Height_1:15|Easting:15|Northing:15|Height:15|"), rows[0].npos) << rows[0];
    EXPECT_NE(rows[1].find("|12.5000|1.0000|2.0000|412.0000|"), rows[1].npos) << rows[1];
    EXPECT_NE(rows[2].find("||1.0000|2.0000|413.0000|"), rows[2].npos) << rows[2];
    EXPECT_NE(rows[3].find("|9.0000|1.0000|2.0000|414.0000|"), rows[3].npos) << rows[3];
}

/// A filter outlives the application, whatever else was looked at.
TEST_F(ShapefileExport, WhoExportsIsToldOfAFilter)
{
    StoreAt("A1", 1.0, 2.0, 3.0);
    StoreAt("B1", 1.0, 2.0, 3.0);
    Start(new SHP::ApplicationC);
    EXPECT_EQ(GetScreen()["text"], "");
    // Key 9 opens the filter, where field 3 takes the point id. Back on the first page, a text has
    // to tell of it.
    Act(R"([["Key", 9], ["Enter", 3, "B"], ["Key", 0]])");
    EXPECT_NE(GetScreen()["text"], "");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(ReadTable("Site_Point.dbf").size(), 2U);
    // Doing nothing, leaving the settings by Escape and leaving them by Key 0 must neither bring
    // back a deleted filter nor lose a new one. Each pass begins with the filter B that was set
    // before it.
    for (const char* look : {"[]", R"([["Key", 6], ["Escape"]])", R"([["Key", 6], ["Key", 0]])"}) {
        SCOPED_TRACE(look);
        Start(new SHP::ApplicationC);
        EXPECT_NE(GetScreen()["text"], "");
        Act(R"([["Key", 9], ["Enter", 3, ""], ["Key", 0]])");
        Act(look);
        EXPECT_EQ(GetScreen()["text"], "");
        End();
        Start(new SHP::ApplicationC);
        EXPECT_EQ(GetScreen()["text"], "");
        Act(R"([["Key", 9], ["Enter", 3, "B"], ["Key", 0]])");
        Act(look);
        End();
    }
}

// Control 1 chooses the job, control 3 holds the folder name. The name follows the job to Dam, but
// once Week 30 is typed, choosing Site leaves it alone.
TEST_F(ShapefileExport, TheFolderIsNamedAfterItsJobUntilTheUserNamesIt)
{
    MakeJob("Dam");
    Start(new SHP::ApplicationC);
    Act(R"([["Choose", 1, "Dam"]])");
    EXPECT_EQ(GetText(3), "Dam");
    Act(R"([["Enter", 3, "Week 30"], ["Choose", 1, "Site"]])");
    EXPECT_EQ(GetText(3), "Week 30");
}

TEST_F(ShapefileExport, AnArcStaysWithinFiveMillimetres)
{
    // A straight 10 m, then a quarter circle of radius 10 about (10, 10). The arc is 15.708 long
    // and the step 0.632, so 24 vertices fall between its ends; both ends and the start of the
    // line make 27.
    const GMP::Point3DC from(0.0, 0.0, 100.0);
    const GMP::Point3DC start(10.0, 0.0, 100.0);
    const GMP::Point3DC end(20.0, 10.0, 101.0);
    GMP::RefCountPtrC<GMP::PolycurveC> line(new GMP::Polyline3DC);
    GMP::LineC straight;
    straight.Create(from, start);
    GMP::CircularArcC arc;
    arc.Create(start, end, GMP::Point3DC(10.0, 10.0, GMP::UNDEFINED), false);
    line->AddSegment(straight);
    line->AddSegment(arc);
    ODM::DbFeatureC::Create(GetJob(), "Kerb", GMP::RefCountPtrC<GMP::GeometryBaseC>(line.Get()));
    Export();

    const auto vertices = ReadShape("Site_Line.shp");
    ASSERT_EQ(vertices.size(), 27U);  // 24 on the arc
    EXPECT_EQ(vertices.front(), from);
    EXPECT_NEAR(vertices.back().GetZ(), 101.0, 1e-9);
    // Begins at 2, since vertices 0 and 1 bound the straight part. A chord is furthest from its
    // arc in the middle, and the limits there are 9.99495 and 10.00005: up to 5 mm inside the
    // circle, with a little for rounding.
    for (std::size_t i = 2; i < vertices.size(); ++i) {
        const double x = (vertices[i].GetX() + vertices[i - 1].GetX()) / 2.0 - 10.0;
        const double y = (vertices[i].GetY() + vertices[i - 1].GetY()) / 2.0 - 10.0;
        EXPECT_NEAR(std::hypot(x, y), 10.0 - 0.0025, 0.00255) << i;
    }
}

TEST_F(ShapefileExport, AnAreaInFeetWithItsPicture)
{
    // The square is drawn counterclockwise and closes on its first corner. Its outline of 40 m is
    // 131.2336 ft and its area of 100 square metres 1076.3910 square feet.
    GMP::RefCountPtrC<GMP::PolycurveC> ring(new GMP::Area2DC);
    const GMP::Point3DC corners[] = {{0, 0, 1}, {10, 0, 1}, {10, 10, 1}, {0, 10, 1}, {0, 0, 1}};
    for (std::size_t i = 1; i < std::size(corners); ++i) {
        GMP::LineC side;
        side.Create(corners[i - 1], corners[i]);
        ring->AddSegment(side);
    }
    const auto pond = ODM::DbFeatureC::Create(GetJob(), "Pond", GMP::RefCountPtrC<GMP::GeometryBaseC>(ring.Get()));
    SDI::ImgImageC picture;
    picture.SetName("Ducks");
    picture.SetExtension("jpg");
    ODM::DbImgImageInstanceC::Create(ODM::DbImgImageC::Create(GetJob(), picture), pond);
    const auto images = std::filesystem::path(GetJob()->GetPath().ToUtf8()).parent_path() / "Images";
    std::filesystem::create_directories(images);
    // The temporary stream closes with this statement, so the 5 bytes are written before the
    // export copies them.
    std::ofstream(images / "Ducks.jpg") << "quack";
    UTL::UtilitySettingsC::Get().SetDistanceUnit(1);
    Export();
    UTL::UtilitySettingsC::Get().SetDistanceUnit(0);

    const std::string page = "F_Pond_" + std::to_string(pond->GetUniqueId()) + ".html";
    const auto rows = ReadTable("Site_Area.dbf");
    ASSERT_EQ(rows.size(), 2U);
    EXPECT_TRUE(rows[1].starts_with("4|131.2336|1076.3910|Pond|")) << rows[1];
    // The cell has a backslash, as in a Windows path, whatever the system of the test uses.
    EXPECT_TRUE(rows[1].ends_with("|Img\\" + page + "|")) << rows[1];
    EXPECT_TRUE(std::filesystem::exists(m_target / "Img" / page));
    EXPECT_EQ(std::filesystem::file_size(m_target / "Img/Ducks.jpg"), 5U);
    // Clockwise, or it would be a hole.
    const auto vertices = ReadShape("Site_Area.shp");
    ASSERT_EQ(vertices.size(), 5U);
    // Turned round, the ring goes to (0, 10) first, and 10 m are 32.8084 ft. As drawn, its second
    // corner would have y = 0.
    EXPECT_NEAR(vertices[1].GetY(), 32.8084, 1e-4);
}

TEST_F(ShapefileExport, AFullCardLeavesTheOldLayerWhole)
{
    const std::vector<int> yesAndOk{GUI::MessageDialogC::MBR_Yes, GUI::MessageDialogC::MBR_Ok};
    StoreAt("A", 1.0, 2.0, 3.0);
    Export();
    std::ofstream(m_target / "Mine.txt") << "notes";
    // Named like a line layer of the export, so it goes with the old files. Site_Pipes begins with
    // Site_ too, but stays.
    std::ofstream(m_target / "Site_Line_Gone.shp") << "old";
    // An index describes the old records and would mislead a reader of the new ones, so these go,
    // while the .prj stays.
    for (const char* index : {"Site_Point.qix", "Site_Point.sbn", "Site_Point.sbx", "Site_Point.CODE.atx"}) {
        std::ofstream(m_target / index) << "an index of the old layer";
    }
    std::ofstream(m_target / "Site_Pipes.shp") << "the office drew it";
    std::ofstream(m_target / "Site_Point.prj") << "the office added it";
    const std::string before = ListTarget();
    const auto table = ReadTable("Site_Point.dbf");
    StoreAt("B", 1.0, 2.0, 3.0);
    // Empties the list, so that the last message below comes from the failed export.
    TakeMessages();

    {
        // Lasts for this block only, so the second export has room again.
        const TST::FullCardC card(1000);
        Export(yesAndOk);
    }
    EXPECT_EQ(TakeMessages().back(), 8003U);
    EXPECT_EQ(ListTarget(), before);
    EXPECT_EQ(ReadTable("Site_Point.dbf"), table);

    End();
    Export(yesAndOk);
    EXPECT_EQ(ReadTable("Site_Point.dbf").size(), 3U);
    EXPECT_EQ(ListTarget(),
              "Site Site/Mine.txt Site/Site_Pipes.shp Site/Site_Point.cpg Site/Site_Point.dbf Site/Site_Point.prj "
              "Site/Site_Point.shp Site/Site_Point.shx ");
}

/// At every moment of the exchange: the next start has either export whole, and the office's files in any case.
TEST_F(ShapefileExport, ABatteryThatFallsOutWhileAnExportIsReplaced)
{
    const auto write = [](const std::filesystem::path& folder, const std::vector<std::string>& names,
                          const char* content) {
        std::filesystem::create_directories(folder / "Img");
        for (const std::string& name : names) {
            std::ofstream(folder / name) << content;
        }
    };
    // The new export stands whole in this folder before the swap begins, so a start after a broken
    // swap can go either back or on.
    const auto newFolder = SHP::GetUnfinishedFolder(m_target);
    bool isOver = false;
    int undone = 0, finished = 0;
    // Pass n lets n renames through and stops the next one. The first pass in which SwapFolder
    // returns is the last; 20 is the bound in case none does.
    for (int renames = 0; !isOver; ++renames) {
        SCOPED_TRACE(renames);
        ASSERT_LT(renames, 20);
        write(m_target, {"Site_Point.shp", "Site_Point.dbf", "Site_Line.shp", "Img/P.html"}, "old");
        write(m_target, {"Site_Point.prj"}, "office");
        write(newFolder, {"Site_Point.shp", "Site_Point.dbf", "Site_Area.shp", "Img/P.html"}, "new");
        // The child has its own copy of the counter, so the parent's renames at the next start
        // aren't stopped.
        const pid_t child = fork();
        if (child == 0) {
            g_iRenamesToBatteryEnd = renames;
            // With _exit the child leaves without running the remaining tests. 1 and 2 both say
            // that the swap returned, unlike the 0 from rename.
            _exit(SHP::SwapFolder(newFolder, m_target, "Site") ? 1 : 2);
        }
        int status = 0;
        waitpid(child, &status, 0);
        isOver = WEXITSTATUS(status) != 0;
        Start(new SHP::ApplicationC);
        End();

        std::string content;
        std::getline(std::ifstream(m_target / "Site_Point.shp"), content);
        const bool isNew = content == "new";
        ++(isNew ? finished : undone);
        // Site_Line.shp is only in the old export and Site_Area.shp only in the new, so a mixture
        // would show. The office's .prj is in either list, and the unfinished folder must be gone.
        EXPECT_EQ(ListTarget(), std::string("Site Site/Img Site/Img/P.html ") +
                                    (isNew ? "Site/Site_Area.shp " : "Site/Site_Line.shp ") +
                                    "Site/Site_Point.dbf Site/Site_Point.prj Site/Site_Point.shp ");
        for (const char* name : {"Site_Point.dbf", "Img/P.html"}) {
            std::getline(std::ifstream(m_target / name), content);
            EXPECT_EQ(content, isNew ? "new" : "old") << name;
        }
        // Otherwise files of this pass, such as Site_Area.shp, would turn up in the next one.
        std::filesystem::remove_all(m_target);
    }
    // The last pass, which isn't broken off, should count as finished too. More than one therefore
    // means that at least one broken swap was carried on to its end.
    EXPECT_GT(undone, 0);
    EXPECT_GT(finished, 1);
}

TEST_F(ShapefileExport, ALevelledStationHasNoPlaceInTheGrid)
{
    // The station has an east, a north and a height, but with an adjusted position and the status
    // levelled it is left out, and only the bench mark is written.
    constexpr unsigned levelled = 2;
    StoreAt(L"Bench mark", 1000.0, 1040.0, 101.25);
    const auto station = StoreAt(L"STN1", 40.0, 0.0, 101.55);
    SDI::PositionC position = station->GetPosition();
    position.SetCoordinateClass(SDI::PositionC::CC_Adjusted);
    station->SetPosition(position);
    station->SetStatus(levelled, 0);
    Export();
    const auto rows = ReadTable("Site_Point.dbf");
    ASSERT_EQ(rows.size(), 2U);
    EXPECT_TRUE(rows[1].starts_with("Bench mark|")) << rows[1];
}

/// Measured again, typed later: one point, with all that was noted for it. What only has the same number stays.
TEST_F(ShapefileExport, APointIsWrittenOnce)
{
    // Adds a record under the same abstract point, stamped later than the first, so the order in
    // time doesn't rest on the clock.
    const auto storeAgain = [](const ODM::DbTechnicalPointRefC& first, double east, int coordinateClass) {
        SDI::PositionC position = first->GetPosition();
        position.SetCoordinates(SDI::CoordinatePointC(2.0, east, 3.0));
        position.SetCoordinateClass(coordinateClass);
        const auto record = ODM::DbTechnicalPointC::Create(GetJob(), first->GetAbstractPoint(), position);
        record->SetTimeStamp(first->GetTimeStamp() + 1.0);
        return record;
    };
    const auto item = StoreAt("L1", 10.0, 2.0, 3.0);
    ODM::DbTechnicalPointGenResultAccessorC(*item).SetPointAnnotation(2, L"@TLY@LAMP 7");
    // The later typed place, 10.5, is written, with the note LAMP 7 from the first record. Point 1
    // was typed first and measured 1 cm off, so it stays at 20.0. Point 2 was measured 31 m off,
    // and both records are written.
    storeAgain(item, 10.5, SDI::PositionC::CC_Control);
    const auto known = StoreAt("1", 20.0, 2.0, 3.0);
    known->SetCoordinateClass(SDI::PositionC::CC_Control);
    storeAgain(known, 20.01, SDI::PositionC::CC_Measured);
    const auto other = StoreAt("2", 30.0, 2.0, 3.0);
    other->SetCoordinateClass(SDI::PositionC::CC_Control);
    storeAgain(other, 61.0, SDI::PositionC::CC_Measured);
    Export();
    std::vector<double> eastings;
    // Four points are expected. The fifth read finds no shape and gives 0.0, which shows that
    // there isn't another.
    for (int i = 0; i < 5; ++i) {
        const auto place = ReadShape("Site_Point.shp", i);
        eastings.push_back(place.empty() ? 0.0 : place.front().GetX());
    }
    EXPECT_EQ(eastings, std::vector<double>({10.5, 20.0, 30.0, 61.0, 0.0}));
    EXPECT_NE(ReadTable("Site_Point.dbf").at(1).find("|LAMP 7|"), std::string::npos);
}

/// Whatever is plumbed from a point has one id.
TEST_F(ShapefileExport, EachFloorOfAPlumbLineIsAPoint)
{
    using UserT = ODM::DbApplicationC;
    using PlacesT = std::multiset<std::pair<double, double>>;  // east and height
    // The order in m_measured is the order of storing. m_written is a multiset, so that a point
    // written twice is noticed.
    struct CaseT {
        const char* m_szId;
        UserT::ApplTypeT m_user;
        std::vector<std::pair<double, double>> m_measured;
        PlacesT m_written;
    };
    // Heights 3 m apart are floors of their own, while a record within a few centimetres replaces
    // the earlier one: Each minute keeps only 103.02, and Twice keeps the later record of each
    // floor. 6 cm sideways are too far for that. Watched has the heights of Floors but another
    // application, so only its last record stays.
    const CaseT cases[] = {
        {"Floors", UserT::AT_Plumbright, {{10, 103}, {10, 106}, {10, 109}}, {{10, 103}, {10, 106}, {10, 109}}},
        {"Each minute", UserT::AT_Plumbright, {{10, 103}, {10.03, 103.01}, {10.01, 103.02}}, {{10.01, 103.02}}},
        {"Twice",
         UserT::AT_Plumbright,
         {{10, 103}, {10, 106}, {10.02, 106}, {10.01, 103}},
         {{10.01, 103}, {10.02, 106}}},
        {"Off the line", UserT::AT_Plumbright, {{10, 103}, {10.06, 103}}, {{10, 103}, {10.06, 103}}},
        {"Foot", UserT::AT_Plumbright, {{10, 100.01}, {10, 103}, {10.01, 103}}, {{10, 100}, {10.01, 103}}},
        {"Watched", UserT::AT_Farwatch, {{10, 103}, {10, 106}, {10, 109}}, {{10, 109}}},
    };
    // This record has just the height 100, the next one the place with a height of 100.2. Together
    // they are written as (10, 100), and the plumbed 100.01 doesn't make another point.
    StoreAt("Foot", GMP::UNDEFINED, GMP::UNDEFINED, 100.0)->SetCoordinateClass(SDI::PositionC::CC_Control);
    StoreAt("Foot", 10.0, 2.0, 100.2);  // its height is the typed one
    for (const CaseT& c : cases) {
        const auto run = UserT::Create(GetJob(), "Run", UserT::RK_TotalStation, c.m_user);
        for (const auto& [east, height] : c.m_measured) {
            StoreAt(c.m_szId, east, 2.0, height)->SetApplication(run);
        }
    }
    Export();
    std::map<std::string, PlacesT> written;
    const auto rows = ReadTable("Site_Point.dbf");
    for (std::size_t row = 1; row < rows.size(); ++row) {
        // Row 0 holds the names, so the shape of a row has an index one lower.
        const auto place = ReadShape("Site_Point.shp", static_cast<int>(row) - 1).at(0);
        written[rows[row].substr(0, rows[row].find('|'))].emplace(place.GetX(), place.GetZ());
    }
    for (const CaseT& c : cases) {
        EXPECT_EQ(written[c.m_szId], c.m_written) << c.m_szId;
    }
}

/// Typed before: what is measured there is the same thing, unless it has another code or stands elsewhere. An item of
/// an inventory has its own code.
TEST_F(ShapefileExport, ATypedPointHasTheAttributesThatItWasMeasuredWith)
{
    // The typed record comes first; the measured one is stamped later and lies east of it by the
    // given metres. An empty typedCode leaves the typed point without a code.
    const auto measure = [](const char* name, const char* typedCode, const char* measuredCode, double beside) {
        const auto typed = StoreAt(name, 10.0, 2.0, 3.0);
        typed->SetCoordinateClass(SDI::PositionC::CC_Control);
        if (*typedCode != 0) {
            ODM::DbCodeInstanceC::Create(
                ODM::DbCodeDescriptorC::FindOrCreate(GetJob(), typedCode, ODM::DbCodeDescriptorC::CK_Point, false),
                typed);
        }
        typed->KeepCode();
        SDI::PositionC position = typed->GetPosition();
        position.SetCoordinates({2.0, 10.0 + beside, 3.0});
        position.SetCoordinateClass(SDI::PositionC::CC_Measured);
        const auto measured = ODM::DbTechnicalPointC::Create(GetJob(), typed->GetAbstractPoint(), position);
        measured->SetTimeStamp(typed->GetTimeStamp() + 1.0);
        const auto code =
            ODM::DbCodeDescriptorC::FindOrCreate(GetJob(), measuredCode, ODM::DbCodeDescriptorC::CK_Point, false);
        // The new record may have a code instance already. That one is then changed, as a second
        // would give the point two codes.
        const auto given = measured->GetCodeInstances().Query();
        const auto item = given.IsAtEnd() ? ODM::DbCodeInstanceC::Create(code, measured) : given.Get();
        item->SetCode(code);
        item->CreateAttributeInstance(ODM::DbCodeAttributeDescriptorC::Create(code, L"Pole", 9), L"Steel");
    };
    // K1 has no typed code and K2 the same one, so the typed point gets the measured attribute.
    // CORNER is only 4 mm from TARGET, and the typed code wins. K4 is 15 cm off and appears in
    // both layers. K5 gets the note L2 below, and its measured POST counts instead of PLAN.
    measure("K1", "", "LAMP", 0.004);
    measure("K2", "TREE", "TREE", 0.004);
    measure("K3", "TARGET", "CORNER", 0.004);
    measure("K4", "STATION", "SIGN", 0.15);
    measure("K5", "PLAN", "POST", 0.004);
    ODM::DbTechnicalPointGenResultAccessorC(ODM::DbTechnicalPointC::Find(GetJob(), L"K5", SDI::PositionC::CCF_Measured))
        .SetPointAnnotation(2, L"@TLY@L2");
    Export();
    // The easting shows whose place was taken: 10.0000 is the typed one, 10.0040 would be the
    // measured one.
    const std::pair<const char*, std::vector<const char*>> tables[] = {
        {"LAMP", {"K1", "Steel|10.0000|"}},    {"TREE", {"K2", "Steel|10.0000|"}},
        {"TARGET", {"K3", "TARGET|10.0000|"}}, {"STATION", {"K4", "STATION|10.0000|"}},
        {"SIGN", {"K4", "Steel|10.1500|"}},    {"POST", {"K5", "Steel|L2|10.0000|"}},
    };
    for (const auto& [code, cells] : tables) {
        SCOPED_TRACE(code);
        const auto rows = ReadTable("Site_Point_" + std::string(code) + ".dbf");
        ASSERT_EQ(rows.size(), 2U);
        for (const char* cell : cells) {
            EXPECT_NE(rows[1].find(cell), std::string::npos) << rows[1];
        }
    }
    EXPECT_EQ(ReadTable("Site_Point_CORNER.dbf"), std::vector<std::string>{"missing"});
    EXPECT_EQ(ReadTable("Site_Point.dbf"), std::vector<std::string>{"missing"});

    // Who wants the corners alone has each once, however often it was measured, and where it is without a filter.
    SDI::PositionC again = ODM::DbTechnicalPointC::Find(GetJob(), L"K3", SDI::PositionC::CCF_Measured)->GetPosition();
    // The measured eastings 10.004 and 10.008 have the mean 10.006, yet the layer below must show
    // the typed 10.0000.
    again.SetEasting(10.008);
    ODM::DbTransactionC storing;
    storing.Begin();
    ABL::StorePointMean(ODM::DbTechnicalPointC::Create(GetJob(), ODM::DbAbstractPointC::Find(GetJob(), L"K3"), again));
    storing.Commit();
    Start(new SHP::ApplicationC);
    // Field 5 of the filter takes the code. CORNER now gets a layer of its own, with its Steel,
    // though it had none without the filter.
    Act(R"([["Key", 9], ["Enter", 5, "CORNER"], ["Key", 0]])");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Key", 0]])");
    const auto corners = ReadTable("Site_Point_CORNER.dbf");
    ASSERT_EQ(corners.size(), 2U);
    EXPECT_NE(corners[1].find("Steel|10.0000|"), std::string::npos) << corners[1];
}

TEST_F(ShapefileExport, AColumnThatComesLaterIsBlankBefore)
{
    StoreAt(L"Known", 1000.0, 1000.0, 100.0);
    const auto measured = StoreAt(L"Measured", 1010.0, 1000.0, 100.0);
    SDI::PositionC position = measured->GetPosition();
    // The table shows the square root of the variance: 0.002 for 4e-6. Only this second point has
    // one, so the column isn't needed until after the row of Known.
    position.GetQuality().SetVariance(5, 4e-6);
    position.GetQuality().SetFlags(SDI::QualityC::QF_Height);
    measured->SetPosition(position);
    Export();
    const auto rows = ReadTable("Site_Point.dbf");
    ASSERT_EQ(rows.size(), 3U);
    // Shapelib marks an empty number with asterisks; here the cell has to be blank.
    EXPECT_EQ(rows[1].find('*'), std::string::npos) << rows[1];
    EXPECT_NE(rows[2].find("0.0020|"), std::string::npos) << rows[2];
}

TEST_F(ShapefileExport, ColumnsThatNobodyWants)
{
    StoreAt("A", 1.0, 2.0, 3.0);
    Start(new SHP::ApplicationC);
    // Key 10 on page 2 turns all the columns off. A single column NULL of width 1 then stands in,
    // and the point still has a record, though blank, beside its shape.
    Act(R"([["Key", 6], ["Tab", 2], ["Key", 10], ["Key", 0]])");
    End();
    Export();  // the settings outlive the application
    EXPECT_EQ(ReadTable("Site_Point.dbf"), (std::vector<std::string>{"NULL:1|", "|"}));
    EXPECT_EQ(ReadShape("Site_Point.shp").at(0), GMP::Point3DC(1.0, 2.0, 3.0));
}

TEST_F(ShapefileExport, TheChosenColumnStaysChosenWhileAnotherPageIsLookedAt)
{
    const auto getRow = [](int index) { return GetScreen()["ctrls"][0]["rows"][index]; };
    Start(new SHP::ApplicationC);
    Act(R"([["Key", 6], ["Tab", 2]])");
    // Chooses the third row by the id that the screen gave it, looks at page 0, comes back and
    // switches with Key 3. Had the choice fallen back to the first row, that one would now say No.
    Act(R"([["Choose", "#0", )" + getRow(2)["row"].dump() + R"(], ["Tab", 0], ["Tab", 2], ["Key", 3]])");
    EXPECT_EQ(getRow(0)["cells"][2], "Yes");
    EXPECT_EQ(getRow(2)["cells"][2], "No");
}

TEST_F(ShapefileExport, SettingsOfOlderVersions)
{
    // The same settings under three version numbers. From version 4 only the filter is taken: Read
    // returns false and the Code column is on again. Version 5 brings the columns too, and version
    // 6 the dimensions, which are otherwise 1.
    for (const unsigned version : {4U, 5U, 6U}) {
        SCOPED_TRACE(version);
        SHP::ShpConfigModelC stored;
        stored.GetPointFilterSetting().SetValue15("kept");
        stored.GetField(SHP::FieldConfig::FI_Code)->m_bOn = false;
        stored.SetDimensions(0);
        CPI::TemporaryArchiveC archive(SHP::AT_ExportShp, static_cast<int>(version));
        archive.SetVersionNumber(version);
        stored.Write(archive);
        ASSERT_TRUE(archive.Store());
        ASSERT_TRUE(archive.Load());
        SHP::ShpConfigModelC loaded;
        EXPECT_EQ(loaded.Read(archive), version > 4);
        EXPECT_EQ(loaded.GetPointFilterSetting().GetValue15(), "kept");
        EXPECT_EQ(loaded.GetField(SHP::FieldConfig::FI_Code)->m_bOn, version == 4);
        EXPECT_EQ(loaded.GetDimensions(), version == 6 ? 0 : 1) << "came with version 6";
    }
}

TEST_F(ShapefileExport, SettingsThatComeLaterLeaveTheOthersAlone)
{
    SHP::ShpConfigModelC stored;
    stored.SetOutputFolderType(EXP::BaseConfigModelC::ED_Job);
    CPI::TemporaryArchiveC archive(SHP::AT_ExportShp, 1);
    archive.SetVersionNumber(stored.GetVersion());
    // Naming the base class passes over the override, so the archive ends one value after the base
    // settings. Read has to succeed all the same and leave the dimensions at their default of 1.
    stored.EXP::BaseConfigModelC::Write(archive);
    archive.Write(false);
    ASSERT_TRUE(archive.Store());
    ASSERT_TRUE(archive.Load());
    SHP::ShpConfigModelC loaded;
    EXPECT_TRUE(loaded.Read(archive));
    EXPECT_EQ(loaded.GetOutputFolderType(), EXP::BaseConfigModelC::ED_Job);
    EXPECT_FALSE(loaded.IsEncodeFieldOn());
    EXPECT_EQ(loaded.GetDimensions(), 1);
}

TEST_F(ShapefileExport, MoreCodesThanFilesAreOpenAtFirst)
{
    // 400 layers of .shp, .shx and .dbf make 1200 files, more than the 1024 that may be open at
    // once. The last code is checked, as it would be among those that found no room.
    constexpr int codes = 400;
    rlimit limit{};
    getrlimit(RLIMIT_NOFILE, &limit);
    limit.rlim_cur = 1024;
    setrlimit(RLIMIT_NOFILE, &limit);
    ODM::DbTransactionC storing;
    storing.Begin();
    for (int i = 0; i < codes; ++i) {
        const StringC name(std::to_string(i));
        ODM::DbCodeInstanceC::Create(MakeCode(L"C" + name), StoreAt(L"P" + name, i, 2.0, 3.0));
    }
    storing.Commit();
    Export();
    EXPECT_EQ(ReadShape("Site_Point_C399.shp").size(), 1U);
}

/// The office's job has a system of its own, which the surveyor must not get.
TEST_F(ShapefileExport, SatellitePointsComeInTheGridOfTheirJob)
{
    TST::SetUtm32(GetJob(), "UTM 32");
    SDI::PositionC position;
    position.SetCoordinateClass(SDI::PositionC::CC_Measured);
    position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Geodetic, SDI::CrsC::GD_WGS84, SDI::CrsC::HK_Ellipsoidal));
    constexpr double degree = std::numbers::pi / 180.0;
    // Latitude comes first here, in radians; Point3DC below takes longitude first.
    position.SetCoordinates(SDI::CoordinatePointC(46.945988325 * degree, 10.314030877 * degree, 460.0));
    const auto first =
        ODM::DbTechnicalPointC::Create(GetJob(), ODM::DbAbstractPointC::Create(GetJob(), "G1"), position);
    const auto second = StoreAt("T1", 600100.0, 5200000.0, 412.0);
    GMP::LineC between;
    // The longitudes differ by 0.00127 degrees, about 96 m at this latitude, but T1 stands 100 m
    // east. The expected 600100.0 thus has to come from T1 through the vertex id, not from
    // converting this point.
    GMP::Point3DC from(10.314030877 * degree, 46.945988325 * degree, 460.0),
        to(10.3153 * degree, 46.946 * degree, 460.0);
    from.SetVertexId(first->GetUniqueId());
    to.SetVertexId(second->GetUniqueId());
    between.Create(from, to);
    GMP::RefCountPtrC<GMP::PolycurveC> line(new GMP::Polyline3DC);
    line->AddSegment(between);
    line->SetSpatialReference(GMP::RefCountPtrC<GMP::SpatialReferenceC>(new GMP::GeographicCoordinateSystemC));
    ODM::DbFeatureC::Create(GetJob(), "Baseline", GMP::RefCountPtrC<GMP::GeometryBaseC>(line.Get()));

    CVT::CoordinateSystemC surveyors(1);
    surveyors.SetName("Surveyor's");
    // The export must work in the system of the job and put this one back afterwards.
    CVT::SetActiveSystem(&surveyors);
    Export();
    EXPECT_EQ(*CVT::GetActiveSystem(), surveyors);
    // The active system points to a local object, so it is reset before the test can end.
    CVT::SetActiveSystem(nullptr);

    const auto place = ReadShape("Site_Point.shp");
    ASSERT_EQ(place.size(), 1U);
    EXPECT_NEAR(place[0].GetX(), 600000.0, 0.001);
    EXPECT_NEAR(place[0].GetY(), 5200000.0, 0.001);
    const auto baseline = ReadShape("Site_Line.shp");
    ASSERT_EQ(baseline.size(), 2U);
    EXPECT_EQ(baseline[0], place[0]);
    EXPECT_NEAR(baseline[1].GetX(), 600100.0, 0.001);
}

TEST_F(ShapefileExport, PointsWithoutAPlaceInTheGridAreCounted)
{
    StoreAt("T1", 1.0, 2.0, 3.0);
    // G1 has latitude and longitude, and nothing here gives the job a system that would bring them
    // into its grid. That is no failure: Convert returns RC_Ok, counts T1 as a point and G1 apart.
    SDI::PositionC position;
    position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Geodetic, SDI::CrsC::GD_WGS84, SDI::CrsC::HK_Ellipsoidal));
    position.SetCoordinates(SDI::CoordinatePointC(0.8, 0.2, 460.0));
    ODM::DbTechnicalPointC::Create(GetJob(), ODM::DbAbstractPointC::Create(GetJob(), "G1"), position);
    const SHP::ShpConfigModelC settings;
    SHP::ShpConverterC converter(
        {.m_pJob = GetJob(), .m_outputPath = m_target.parent_path(), .m_strOutputName = "Site"}, settings);
    EXPECT_EQ(converter.Convert(), EXP::RC_Ok);
    EXPECT_EQ(converter.GetDataInfo().m_iPoints, 1);
    EXPECT_EQ(converter.GetDataInfo().m_iPointsWithoutPlace, 1);
}

TEST_F(ShapefileExport, ACancelledOneLeavesNothing)
{
    // Cancels at the first question and at each one after it.
    struct : EXP::ProgressI {
        void ShowProgress(int, StageT) override {}
        bool IsCancelled() override { return true; }
    } impatient;
    StoreAt("A", 1.0, 2.0, 3.0);
    // Left by an export of another name. It must go as well, since the list below has to be empty.
    std::filesystem::create_directories(m_target.parent_path() / ".Yesterday.shapefiles-new");  // the battery fell out
    const SHP::ShpConfigModelC settings;
    SHP::ShpConverterC converter(
        {.m_pJob = GetJob(), .m_outputPath = m_target.parent_path(), .m_strOutputName = "Site"}, settings);
    converter.SetProgress(&impatient);
    EXPECT_EQ(converter.Convert(), EXP::RC_Cancelled);
    EXPECT_EQ(ListTarget(), "");
    // Without the folder, RC_NotWritten has to win, although the same progress would still cancel.
    std::filesystem::remove_all(m_target.parent_path());
    EXPECT_EQ(converter.Convert(), EXP::RC_NotWritten) << "the card is out: it isn't full";
}

}  // namespace
