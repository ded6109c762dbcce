/*
 * Checks conversions of positions between geodetic, cartesian and grid form, with datum, local,
 * geoid and correction models, against known coordinates and error codes. Most tests take a ready
 * system, change one part of it and give it to a converter, which changes a position in place;
 * many then convert the result back. A converter made without a system uses the active one, which
 * is shared by the whole process, so a guard object sets it and clears it again. Tests with grid
 * files copy or write them into a temporary folder first.
 */
#include "CVT_Converter.h"

#include "ABL_GridConverter.h"
#include "CVT_TestSystems.h"
#include "GMP_SpatialReference.h"
#include "GMP_Undefined.h"
#include "TST_TempFolder.h"

#include <gtest/gtest.h>
#include <algorithm>
#include <array>
#include <bit>
#include <chrono>
#include <cmath>
#include <filesystem>
#include <fstream>

using namespace TestSystems;
using SDI::CrsC;

namespace {

// In metres.
constexpr double TENTH_OF_MILLIMETRE = 1e-4;
// In radians: 1.5e-11 times an earth radius of 6.4 million metres is about 0.0001 m on the ground.
constexpr double TENTH_OF_MILLIMETRE_ANGLE = 1.5e-11;

/// Error code of a conversion to the grid; 0 when it succeeds, -1 when it answers false.
int GetFailure(const CVT::ConverterC& converter, SDI::PositionC position, const CrsC& target = GRID)
{
    // The position comes by value, so callers can pass the same one to many checks; this copy is
    // what the outcome is compared with.
    const SDI::PositionC before = position;
    try {
        return converter.Convert(position, target) ? 0 : -1;
    } catch (const CVT::ErrorC& error) {
        // A conversion that throws must leave coordinates and system kind as they were, so that
        // the caller still holds a valid position.
        EXPECT_TRUE(position == before && position.GetCRS().GetSystemKind() == before.GetCRS().GetSystemKind());
        EXPECT_STRNE(error.what(), "");
        return error.GetCode();
    }
}

// The three values are only slots: northing, easting, height for a grid, latitude, longitude,
// height for geodetic and X, Y, Z for cartesian positions. The tolerance applies to the first two,
// which may be radians; the third is in metres in each form and has its own.
void ExpectCoordinates(const SDI::PositionC& position, double first, double second, double third, double tolerance)
{
    EXPECT_NEAR(position.GetNorthing(), first, tolerance);
    EXPECT_NEAR(position.GetEasting(), second, tolerance);
    EXPECT_NEAR(position.GetHeight(), third, TENTH_OF_MILLIMETRE);
}

/// The active system, put back at the end.
class ActiveSystemC {
public:
    explicit ActiveSystemC(const CVT::CoordinateSystemC& system) { CVT::SetActiveSystem(&system); }
    // Leaves no system active, whatever was active before. After a guard inside the scope of
    // another one the outer system has to be set again.
    ~ActiveSystemC() { CVT::SetActiveSystem(nullptr); }
};

/// Geoid and correction files lie in the user's folders, whose names hold what they like.
class GridFilesT : public testing::Test {
protected:
    // The source must exist under /usr/share/proj. copy_file throws when it does not, and also
    // when the same file is copied twice in one test, because it does not overwrite.
    StringC Copy(const char* file)
    {
        // Blanks, a comma, a plus sign and a letter outside ASCII: such a path cannot stand in a
        // definition text, so the file has to be found under a name of its own.
        const auto folder = m_folder.GetPath() / "Geoid, Länder + Zonen";
        std::filesystem::create_directory(folder);
        std::filesystem::copy_file(std::filesystem::path("/usr/share/proj") / file, folder / file);
        return (folder / file).string().c_str();
    }

    TST::TempFolderC m_folder;
};

}  // namespace

// All numbers from the command-line tools of the projection library.
TEST(Converter, AllFormsOfOnePoint)
{
    const CVT::ConverterC converter(MakeGaussKrueger());
    struct FormT {
        CrsC m_crs;
        double m_dFirst, m_dSecond, m_dThird, m_dTolerance;
    };
    // One point in five forms. The datums differ in height as well: 500 m above the WGS84
    // ellipsoid are 447.72354 m above the local one. Geodetic rows take the tolerance in radians,
    // the others in metres.
    const FormT forms[] = {
        {WGS84, 48.5 * DEGREE, 9.25 * DEGREE, 500.0, TENTH_OF_MILLIMETRE_ANGLE},
        {WGS84_CARTESIAN, 4179505.45069, 680675.68621, 4754272.10465, TENTH_OF_MILLIMETRE},
        {LOCAL, 48.50097465253 * DEGREE, 9.25106312499 * DEGREE, 447.72354, TENTH_OF_MILLIMETRE_ANGLE},
        {LOCAL_CARTESIAN, 4178870.20902, 680651.82645, 4753822.29620, TENTH_OF_MILLIMETRE},
        {{CrsC::CS_Grid, CrsC::GD_Local, CrsC::HK_Ellipsoidal},
         5373615.37307,
         3518551.29963,
         447.72354,
         TENTH_OF_MILLIMETRE},
    };
    // Gives 25 pairs, among them each form to itself, so every direct way is checked along with
    // its reverse.
    for (const FormT& from : forms) {
        for (const FormT& to : forms) {
            SCOPED_TRACE(testing::Message() << from.m_crs.GetSystemKind() << from.m_crs.GetDatumKind() << " to "
                                            << to.m_crs.GetSystemKind() << to.m_crs.GetDatumKind());
            SDI::PositionC position = MakePosition(from.m_crs, from.m_dFirst, from.m_dSecond, from.m_dThird);
            ASSERT_TRUE(converter.Convert(position, to.m_crs));
            ExpectCoordinates(position, to.m_dFirst, to.m_dSecond, to.m_dThird, to.m_dTolerance);
            EXPECT_EQ(position.GetCRS().GetSystemKind(), to.m_crs.GetSystemKind());
            EXPECT_EQ(position.GetCRS().GetDatumKind(), to.m_crs.GetDatumKind());
            EXPECT_EQ(position.GetCRS().GetHeightKind(), CrsC::HK_Ellipsoidal);
        }
    }
}

// EPSG's worked examples of the two models, the second with the signs of a position vector.
TEST(Converter, DatumTransformations)
{
    CVT::TransformationC bursaWolf;
    bursaWolf.kind = CVT::TransformationC::TK_Helmert3D;
    bursaWolf.shift = {0.0, 0.0, 4.5};
    // A positive angle about the third axis adds to the second value: 0.554 seconds are 2.686e-6
    // rad, which times 3657660.66 m makes 9.82 m. With 0.06 m from the scale, 255768.55 becomes
    // 255778.43.
    bursaWolf.rotation = {0.0, 0.0, 0.554 * SECOND};
    // The scale is the whole factor, not the deviation from one.
    bursaWolf.scale = 1.0 + 0.219e-6;

    CVT::TransformationC molodensky;
    molodensky.kind = CVT::TransformationC::TK_Helmert3D;
    molodensky.model = CVT::TransformationC::TM_Molodensky;
    molodensky.shift = {-270.933, 115.599, -360.226};
    molodensky.rotation = {5.266 * SECOND, 1.238 * SECOND, -2.381 * SECOND};
    molodensky.scale = 1.0 - 5.109e-6;
    // Rotation and scale act on the distance from this origin, here 86, 34 and 80 km, and not on
    // the distance from the earth's centre. They add only 0.43 m to the first value: 2550408.96 −
    // 270.933 + 0.43 = 2550138.46.
    molodensky.origin = {2464351.59, -5783466.61, 974809.81};

    CVT::CoordinateSystemC system = MakeUtm32();
    system.SetDatumTransformation(bursaWolf);
    SDI::PositionC position = MakePosition(WGS84_CARTESIAN, 3657660.66, 255768.55, 5201382.11);
    ASSERT_TRUE(CVT::ConverterC(system).Convert(position, LOCAL_CARTESIAN));
    EXPECT_NEAR(position.GetNorthing(), 3657660.78, 0.01);
    EXPECT_NEAR(position.GetEasting(), 255778.43, 0.01);
    EXPECT_NEAR(position.GetHeight(), 5201387.75, 0.01);

    system.SetDatumTransformation(molodensky);
    position = MakePosition(WGS84_CARTESIAN, 2550408.96, -5749912.26, 1054891.11);
    ASSERT_TRUE(CVT::ConverterC(system).Convert(position, LOCAL_CARTESIAN));
    EXPECT_NEAR(position.GetNorthing(), 2550138.46, 0.01);
    EXPECT_NEAR(position.GetEasting(), -5749799.87, 0.01);
    EXPECT_NEAR(position.GetHeight(), 1054530.82, 0.01);
}

TEST(Converter, GridPositionsPassBitForBit)
{
    // Digits that would not survive a calculation: 0.1 + 0.2 differs from 0.3 in its last bits, so
    // a detour through latitude and longitude would show in the exact comparison.
    const SDI::PositionC stored = MakePosition(GRID, 5812398.7654321987, 434512.34567891234, 0.1 + 0.2);
    const auto expectSame = [&stored](const CVT::ConverterC& converter) {
        SDI::PositionC position = stored;
        EXPECT_TRUE(converter.Convert(position));
        EXPECT_TRUE(position == stored);
        EXPECT_EQ(position.GetCRS().GetHeightKind(), CrsC::HK_Orthometric);
    };
    // A grid position needs no system to become a grid position. The first and the third converter
    // refuse a WGS84 position with codes 10 and 11 in EachFailureHasItsCode, yet pass this one.
    expectSame(CVT::ConverterC());
    expectSame(CVT::ConverterC(MakeGaussKrueger()));
    expectSame(CVT::ConverterC(CVT::CoordinateSystemC(8)));
}

TEST(Converter, PositionsWithoutPlanOrHeight)
{
    const CVT::ConverterC converter(MakeGaussKrueger());
    // An undefined height is no failure: the plan is converted and the result has two dimensions,
    // with NaN as its height.
    SDI::PositionC plan = MakeWgs84(48.5, 9.25, GMP::UNDEFINED);
    ASSERT_TRUE(converter.Convert(plan));
    EXPECT_EQ(plan.GetNumOfDimensions(), 2);
    EXPECT_TRUE(GMP::IsNAN(plan.GetHeight()));

    const auto height = [](int kind) {
        return MakePosition(CrsC(CrsC::CS_Vertical, CrsC::GD_Local, kind), GMP::UNDEFINED, GMP::UNDEFINED, 12.5);
    };
    // The grid takes orthometric heights, so such a height fits without a place. An ellipsoidal
    // one would need the geoid separation at an unknown place, and an empty position has nothing
    // to convert; both answer false and do not throw.
    EXPECT_EQ(GetFailure(converter, height(CrsC::HK_Orthometric)), 0);
    EXPECT_EQ(GetFailure(converter, height(CrsC::HK_Ellipsoidal)), -1);
    EXPECT_EQ(GetFailure(converter, SDI::PositionC()), -1);

    // A height alone also satisfies a vertical target, but geodetic and cartesian targets need the
    // plan and get false.
    SDI::PositionC levelled = height(CrsC::HK_Orthometric);
    EXPECT_TRUE(converter.Convert(levelled, CrsC(CrsC::CS_Vertical, CrsC::GD_Local, CrsC::HK_Orthometric)));
    EXPECT_FALSE(converter.Convert(levelled, CrsC(CrsC::CS_Geodetic, CrsC::GD_WGS84, CrsC::HK_Orthometric)));
    EXPECT_FALSE(converter.Convert(levelled, CrsC(CrsC::CS_Cartesian, CrsC::GD_WGS84)));
}

TEST_F(GridFilesT, EachFailureHasItsCode)
{
    const SDI::PositionC position = MakeWgs84(48.5, 9.25, 500.0);
    // Starts from a system that converts this position and makes one change, so the code that
    // follows can only come from that change.
    const auto changed = [](auto change) {
        CVT::CoordinateSystemC system = MakeGaussKrueger();
        change(system);
        return CVT::ConverterC(system);
    };
    // Changes a copy of the projection and sets it again, which keeps its other parameters.
    const auto withProjection = [&changed](auto change) {
        return changed([&change](CVT::CoordinateSystemC& system) {
            CVT::ProjectionC projection = *system.GetProjection();
            change(projection);
            system.SetProjection(projection);
        });
    };
    const auto withLocal = [&changed](int kind, double scale) {
        return changed([kind, scale](CVT::CoordinateSystemC& system) {
            CVT::TransformationC local;
            local.kind = kind;
            local.scale = scale;
            system.SetLocalTransformation(local);
        });
    };
    const auto withDatum = [&changed](int kind, double scale) {
        return changed([kind, scale](CVT::CoordinateSystemC& system) {
            CVT::TransformationC datum;
            datum.kind = kind;
            datum.scale = scale;
            system.SetDatumTransformation(datum);
        });
    };
    // This file exists but holds no grid, unlike the path under /nowhere used below; the two cases
    // have different codes.
    const StringC text = (m_folder.GetPath() / "text.gtx").string().c_str();
    std::ofstream(m_folder.GetPath() / "text.gtx") << "no grid";
    const auto withGeoid = [&changed](const StringC& path) {
        return changed([&path](CVT::CoordinateSystemC& system) { system.SetGeoidModel(L"G", L"g", 2, 0, path); });
    };

    // Code 10 means that there is no system at all, 11 that it has no projection, whether none was
    // set or its kind is PK_None.
    EXPECT_EQ(GetFailure(CVT::ConverterC(), position), 10);
    EXPECT_EQ(GetFailure(CVT::ConverterC(CVT::CoordinateSystemC(8)), position), 11);
    EXPECT_EQ(GetFailure(withProjection([](auto& p) { p.kind = CVT::ProjectionC::PK_None; }), position), 11);
    // The system is complete here and only the point is unsuitable: 99.5 degrees lie 90.5 degrees
    // from the central meridian of zone 32, which is 9 degrees east.
    EXPECT_EQ(GetFailure(CVT::ConverterC(MakeUtm32()), MakeWgs84(1.0, 99.5, 500.0)), 12);  // a quarter turn away
    // A plane transformation cannot change a datum, and an undefined scale makes even the right
    // kind unusable; both give 21.
    EXPECT_EQ(GetFailure(withDatum(CVT::TransformationC::TK_Affine2D, 1.0), position), 21);
    EXPECT_EQ(GetFailure(withDatum(CVT::TransformationC::TK_Helmert3D, GMP::UNDEFINED), position), 21);
    EXPECT_EQ(GetFailure(withProjection([](auto& p) {
                             p.kind = CVT::ProjectionC::PK_Customized;
                             p.customKind = 9;
                         }),
                         position),
              30);
    // UTM zones run from 1 to 60, so 61 is the first number beyond them.
    EXPECT_EQ(GetFailure(withProjection([](auto& p) {
                             p.kind = CVT::ProjectionC::PK_Utm;
                             p.zoneNumber = 61;
                         }),
                         position),
              40);
    // Both an unsupported kind and a scale of zero give 50; zero would draw all points together
    // and leave no way back.
    EXPECT_EQ(GetFailure(withLocal(CVT::TransformationC::TK_Collocation, 1.0), position), 50);
    EXPECT_EQ(GetFailure(withLocal(CVT::TransformationC::TK_Helmert2D, 0.0), position), 50);
    // A file that is not a grid gives 60, a path without a file 61.
    EXPECT_EQ(GetFailure(withGeoid(text), position), 60);
    EXPECT_EQ(GetFailure(withGeoid(L"/nowhere/g.gtx"), position), 61);
    EXPECT_EQ(GetFailure(changed([&text](auto& system) { system.SetCscsModel(L"C", L"c", 3, text); }), position), 70);
    // A readable grid of a region far from the point, so the failure is one of coverage (71) and
    // not of reading (70). A geoid model that does not reach the point behaves differently: there
    // the conversion succeeds without a height.
    const StringC newZealand = Copy("nzgd2kgrid0005.gsb");
    EXPECT_EQ(GetFailure(changed([&](auto& system) { system.SetCscsModel(L"C", L"c", 3, newZealand); }), position), 71);
}

TEST_F(GridFilesT, HeightsThroughTheGeoid)
{
    const StringC path = Copy("egm96_15.gtx");
    struct CaseT {
        int m_iDatumKind;
        double m_dHeight, m_dSeparation;  ///< in the grid
    };
    // The datum of the model decides which ellipsoidal height its value is taken from. On WGS84
    // the height is 500 − 48.48662 = 451.51338, and the separation in the grid is 447.72354 −
    // 451.51338 = −3.78984. On the local datum it is 447.72354 − 48.48508 = 399.23846, and the
    // separation is the model's own value.
    for (const CaseT& c : {CaseT{CrsC::GD_WGS84, 500.0 - 48.48662, 447.72354 - 500.0 + 48.48662},
                           CaseT{CrsC::GD_Local, 447.72354 - 48.48508, 48.48508}}) {
        SCOPED_TRACE(c.m_iDatumKind);
        CVT::CoordinateSystemC system = MakeGaussKrueger();
        system.SetGeoidModel(L"EGM96", L"egm96_15.gtx", 2, c.m_iDatumKind, path);
        const CVT::ConverterC converter(system);

        SDI::PositionC position = MakeWgs84(48.5, 9.25, 500.0);
        ASSERT_TRUE(converter.Convert(position));
        ExpectCoordinates(position, 5373615.37307, 3518551.29963, c.m_dHeight, TENTH_OF_MILLIMETRE);
        EXPECT_EQ(position.GetCRS().GetHeightKind(), CrsC::HK_Orthometric);

        double separation = 0.0;
        ASSERT_TRUE(converter.GetGeoidSeparation(position, separation));
        EXPECT_NEAR(separation, c.m_dSeparation, TENTH_OF_MILLIMETRE);
        // The position stays on the local datum, so the ellipsoidal height is 447.72354 in both
        // cases, whichever datum the model belongs to.
        ASSERT_TRUE(converter.ToEllipsoidal(position));
        EXPECT_NEAR(position.GetHeight(), 447.72354, TENTH_OF_MILLIMETRE);
        ASSERT_TRUE(converter.ToOrthometric(position));
        EXPECT_NEAR(position.GetHeight(), c.m_dHeight, TENTH_OF_MILLIMETRE);

        // The way back must end at exactly the starting point, with the height kind changed from
        // orthometric to ellipsoidal again.
        ASSERT_TRUE(converter.Convert(position, WGS84));
        ExpectCoordinates(position, 48.5 * DEGREE, 9.25 * DEGREE, 500.0, TENTH_OF_MILLIMETRE_ANGLE);
        EXPECT_EQ(position.GetCRS().GetHeightKind(), CrsC::HK_Ellipsoidal);
    }
}

TEST_F(GridFilesT, BeyondTheGeoidModelThereIsNoHeight)
{
    // 48 m everywhere between 48 and 49 degrees north, 9 and 10 degrees east.
    const auto path = m_folder.GetPath() / "small.gtx";
    std::ofstream file(path, std::ios::binary);
    // The format puts the most significant byte first, so the bytes are reversed, which supposes a
    // little-endian machine. The type of the argument sets the width: eight bytes for a double,
    // four for an int or a float.
    const auto write = [&file](auto value) {
        auto bytes = std::bit_cast<std::array<char, sizeof value>>(value);
        std::ranges::reverse(bytes);
        file.write(bytes.data(), bytes.size());
    };
    // South edge, west edge, then the steps in latitude and longitude, all in degrees.
    for (const double edge : {48.0, 9.0, 1.0, 1.0}) {
        write(edge);
    }
    // Rows and columns: two by two nodes, one degree apart, make a single cell.
    write(2);
    write(2);
    for (int corner = 0; corner < 4; ++corner) {
        write(48.0F);
    }
    // The values may still be in the stream's buffer; closing writes them out before the library
    // opens the file.
    file.close();
    CVT::CoordinateSystemC system = MakeGaussKrueger();
    system.SetGeoidModel(L"Small", L"small.gtx", 2, CrsC::GD_WGS84, StringC(path.string()));
    const CVT::ConverterC converter(system);
    // The second longitude lies a quarter degree east of the cell. The conversion still succeeds,
    // but the height is dropped, because an ellipsoidal height must not pass for an orthometric
    // one.
    for (const double longitude : {9.25, 10.25}) {
        SDI::PositionC position = MakeWgs84(48.5, longitude, 500.0);
        ASSERT_TRUE(converter.Convert(position));
        EXPECT_EQ(position.GetNumOfDimensions(), longitude < 10.0 ? 3 : 2);
    }
}

TEST(Converter, HeightsWithoutGeoidKeepTheirKind)
{
    const CVT::ConverterC converter(MakeGaussKrueger());
    SDI::PositionC typedIn = MakePosition(GRID, 5373615.37307, 3518551.29963, 400.0);
    ASSERT_TRUE(converter.Convert(typedIn, WGS84));
    // Compared exactly, because the height is passed on and not calculated. It keeps its
    // orthometric kind, although WGS84 asks for an ellipsoidal one.
    EXPECT_EQ(typedIn.GetHeight(), 400.0);
    EXPECT_EQ(typedIn.GetCRS().GetHeightKind(), CrsC::HK_Orthometric);
    // The height is orthometric already, so nothing is needed here, while the opposite direction
    // needs the missing geoid.
    EXPECT_TRUE(converter.ToOrthometric(typedIn));
    EXPECT_FALSE(converter.ToEllipsoidal(typedIn));
    // X, Y and Z cannot be calculated without an ellipsoidal height, and no kind label could
    // excuse a wrong one, so this throws.
    EXPECT_EQ(GetFailure(converter, typedIn, WGS84_CARTESIAN), 20);
    double separation = 0.0;
    EXPECT_FALSE(converter.GetGeoidSeparation(typedIn, separation));
}

TEST_F(GridFilesT, CorrectionModelMovesTheGrid)
{
    CVT::CoordinateSystemC system = MakeGaussKrueger();
    system.SetCscsModel(L"BETA", L"BETA2007.gsb", 3, Copy("BETA2007.gsb"));
    const CVT::ConverterC converter(system);
    SDI::PositionC position = MakePosition(LOCAL, 48.5 * DEGREE, 9.25 * DEGREE, GMP::UNDEFINED);
    // The correction is applied to latitude and longitude before they are projected. The way back
    // has to undo the projection first and then the correction, or the latitude would not return
    // to 48.5 degrees.
    ASSERT_TRUE(converter.Convert(position));
    EXPECT_NEAR(position.GetEasting(), 3518395.47317, TENTH_OF_MILLIMETRE);
    EXPECT_NEAR(position.GetNorthing(), 5373397.77869, TENTH_OF_MILLIMETRE);
    ASSERT_TRUE(converter.Convert(position, LOCAL));
    EXPECT_NEAR(position.GetNorthing(), 48.5 * DEGREE, TENTH_OF_MILLIMETRE_ANGLE);
}

TEST(Converter, GroundSystemScalesAndShifts)
{
    CVT::TransformationC ground;
    ground.kind = CVT::TransformationC::TK_Hybrid;
    ground.scale = 1.0002;
    // The scale acts before the shift, and the northing comes first: 5317388.79888 × 1.0002 − 1000
    // = 5317452.27664, and 611891.93495 × 1.0002 + 250 = 612264.31334.
    ground.shift = {-1000.0, 250.0, 0.0};
    CVT::CoordinateSystemC system = MakeUtm32();
    system.SetLocalTransformation(ground);

    SDI::PositionC position = MakeWgs84(48.0, 10.5, 700.0);
    ASSERT_TRUE(CVT::ConverterC(system).Convert(position));
    // 5317388.79888 and 611891.93495 in the plain grid
    ExpectCoordinates(position, 5317452.27664, 612264.31334, 700.0, TENTH_OF_MILLIMETRE);
    ASSERT_TRUE(CVT::ConverterC(system).Convert(position, WGS84));
    ExpectCoordinates(position, 48.0 * DEGREE, 10.5 * DEGREE, 700.0, TENTH_OF_MILLIMETRE_ANGLE);

    double scale = 0.0;
    double convergence = 0.0;
    // Takes ground coordinates, not those of the plain grid. The result is the scale of the
    // projection times that of the ground system, about 0.99995379.
    ASSERT_TRUE(CVT::ConverterC(system).GetPointFactors(5317452.27664, 612264.31334, scale, convergence));
    EXPECT_NEAR(scale, 0.99975384 * 1.0002, 1e-8);
}

TEST(Converter, TurnedGridWithHeightPlane)
{
    CVT::TransformationC site;
    site.kind = CVT::TransformationC::TK_Hybrid;
    site.angle = std::numbers::pi / 2.0;
    site.origin = {5317388.79888, 611891.93495, 0.0};
    site.shift = {-5317288.79888, -611791.93495, 0.0};  // the origin becomes 100, 100
    // The plane is added to the height and rises along the first coordinate of the turned grid,
    // counted from x0: 700 − 690 + 0.01 × (100 − 50) = 10.5.
    site.a = -690.0;
    site.b = 0.01;
    site.x0 = 50.0;
    CVT::CoordinateSystemC system = MakeUtm32();
    system.SetLocalTransformation(site);
    const CVT::ConverterC converter(system);

    SDI::PositionC position = MakeWgs84(48.0, 10.5, 700.0);
    ASSERT_TRUE(converter.Convert(position));
    ExpectCoordinates(position, 100.0, 100.0, 10.5, TENTH_OF_MILLIMETRE);
    // After the quarter turn the second axis of the site points to the north of the UTM grid. The
    // first coordinate is unchanged, so the height plane gives the same 10.5 for 700 m.
    SDI::PositionC northOfIt =
        MakePosition(CrsC(CrsC::CS_Grid, CrsC::GD_Local, CrsC::HK_Ellipsoidal), 100.0, 110.0, 10.5);
    ASSERT_TRUE(converter.Convert(northOfIt, WGS84));
    // ten metres of grid north: 10 · cos 1.1148° / 0.99975 of true north
    EXPECT_NEAR(northOfIt.GetNorthing() - 48.0 * DEGREE, 10.0 * 0.999811 / 0.999754 / 6370740.0, 1e-9);
    EXPECT_NEAR(northOfIt.GetHeight(), 700.0, TENTH_OF_MILLIMETRE);

    double scale = 0.0;
    double convergence = 0.0;
    ASSERT_TRUE(converter.GetPointFactors(100.0, 100.0, scale, convergence));
    // The quarter turn lets the first axis of the site point west in the UTM grid, so its azimuth
    // is 90 degrees less than the convergence there: about −88.885 degrees.
    EXPECT_NEAR(convergence, (1.11483230 - 90.0) * DEGREE, 1e-8);
}

TEST(Converter, QualityTurnsWithTheAxes)
{
    const CVT::ConverterC converter(MakeUtm32());
    // A packed triangle with the variances at 0, 2 and 5: north 4e-4, east 1e-4, height 9e-4. The
    // covariance of north and east is at 1.
    const double covariance[6] = {4e-4, 0.0, 1e-4, 0.0, 0.0, 9e-4};
    SDI::PositionC position = MakeWgs84(48.0, 10.5, 700.0);
    position.SetQuality(SDI::QualityC(covariance, 1.0, 7));
    ASSERT_TRUE(converter.Convert(position));

    // Turned by the convergence of 1.1148°: 4 cos² + sin², (1 − 4) sin cos, 4 sin² + cos².
    EXPECT_NEAR(position.GetQuality().GetVariance(0), 3.998864e-4, 1e-9);
    EXPECT_NEAR(position.GetQuality().GetVariance(1), -0.058358e-4, 1e-9);
    EXPECT_NEAR(position.GetQuality().GetVariance(2), 1.001136e-4, 1e-9);
    // The turn is about the vertical, so the height variance stays exactly the same; the flags are
    // passed on as well.
    EXPECT_EQ(position.GetQuality().GetVariance(5), 9e-4);
    EXPECT_EQ(position.GetQuality().GetFlags(), 7u);

    ASSERT_TRUE(converter.Convert(position, WGS84_CARTESIAN));  // eastern value first
    // The turn by the convergence is undone, which restores the first variances with east and
    // north exchanged. They still refer to the directions east and north at the point, not to X
    // and Y.
    EXPECT_NEAR(position.GetQuality().GetVariance(0), 1e-4, 1e-10);
    EXPECT_NEAR(position.GetQuality().GetVariance(2), 4e-4, 1e-10);
}

TEST(Converter, ActiveSystemServesAllThatNameNone)
{
    SDI::PositionC position = MakeWgs84(48.0, 10.5, 700.0);
    ABL::GridConverterC kept;
    // Nothing is active yet, so this converter cannot be initialised; the same object is tried
    // again once a system is set.
    EXPECT_FALSE(kept.Initialise(position));
    const auto before = GMP::SpatialReferenceC::GetActive();
    {
        const ActiveSystemC active(MakeUtm32());
        EXPECT_EQ(CVT::GetActiveSystem()->GetName(), StringC(L"Test system"));
        EXPECT_FALSE(GMP::SpatialReferenceC::GetActive() == before);
        EXPECT_TRUE(kept.Initialise(position));
        ASSERT_TRUE(kept.ToLocalGrid(position));
        EXPECT_NEAR(position.GetEasting(), 611891.93495, TENTH_OF_MILLIMETRE);
        EXPECT_EQ(CVT::ConverterC().GetPartName(2), StringC(L"UTM 32"));
        EXPECT_TRUE(CVT::ConverterC().GetPartName(3).IsEmpty());
        EXPECT_TRUE(CVT::ConverterC().CanConvert(0, 2, 1, 3));

        // An export sets the systems of other jobs meanwhile.
        const CVT::CoordinateSystemC* own = CVT::GetActiveSystem();
        // Each guard sets another system and leaves none behind. The pointer taken before must
        // still be valid after all ten of them, as it is used to set the system again.
        for (int kind = 10; kind < 20; ++kind) {
            const ActiveSystemC other{CVT::CoordinateSystemC(kind)};
        }
        CVT::SetActiveSystem(own);
        EXPECT_EQ(CVT::ConverterC().GetPartName(2), StringC(L"UTM 32"));
    }
    EXPECT_EQ(CVT::GetActiveSystem(), nullptr);
    EXPECT_FALSE(CVT::ConverterC().CanConvert(0, 2, 1, 3));
    // Being initialised says nothing about a system being active now: the conversion is refused
    // and leaves the position untouched.
    EXPECT_TRUE(kept.IsInitialised());
    SDI::PositionC geodetic = MakeWgs84(48.0, 10.5, 700.0);
    EXPECT_FALSE(kept.ToLocalGrid(geodetic));
    EXPECT_TRUE(geodetic == MakeWgs84(48.0, 10.5, 700.0));
}

// Reports and zone files make a converter for each of their points.
TEST(Converter, OneConverterForEachPointIsCheap)
{
    const CVT::CoordinateSystemC system = MakeGaussKrueger();
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < 10000; ++i) {
        // The latitude runs from 48.0 to 48.09999 degrees, so no point occurs twice and only the
        // preparation of the system can be shared.
        SDI::PositionC position = MakeWgs84(48.0 + i * 1e-5, 9.0, 500.0);
        ASSERT_TRUE(CVT::ConverterC(system).Convert(position));
    }
    const std::chrono::duration<double, std::milli> taken = std::chrono::steady_clock::now() - start;
    std::printf("10,000 converters: %.0f ms\n", taken.count());
    // A wide limit of 0.5 ms for each converter with its point. Library objects take as long to
    // make as hundreds of conversions, so making them anew each time is what it guards against.
    EXPECT_LT(taken.count(), 5000.0);
}
