/*
 * Tests how a coordinate system with lengths on the ground is made from a job's grid, both through
 * the application's screens and through calls to the functions below them. The fixture gives the
 * job a UTM system named Grid, whose ellipsoid and projection records also serve as the base for
 * ground systems that tests write directly. Screen tests send key and entry events as JSON with
 * Act and read the lines back by number with GetText. Answers to message boxes are queued before
 * the Act that raises them. What was entered outlives the application, so several tests start it
 * twice in the same job.
 */
#include "ABL_JobSpaceController.h"
#include "ABL_PointMean.h"
#include "ABL_PointPlace.h"
#include "CVT_Converter.h"
#include "CVT_Projection.h"
#include "FSL_Application.h"
#include "FSL_GroundScale.h"
#include "FSL_GroundSystem.h"
#include "GUI_Format.h"
#include "GUI_MessageDialog.h"
#include "ODM_DbError.h"
#include "ODM_DbTransaction.h"
#include "TBL_StationSetup.h"
#include "TPI_InstrumentSetup.h"
#include "TST_FullCard.h"
#include "TST_Screen.h"

#include <cmath>
#include <numbers>

namespace FSL {
namespace {

TEST(FastsoilScaleTest, ReducesLengthsToTheEllipsoid)
{
    constexpr double a = 6378137.0;
    constexpr double f = 1.0 / 298.257223563;
    // The radius behind this is the geometric mean of the two principal radii of curvature, at the
    // equator a(1 - f) = 6356752.314 m: 6356752.314 / 6357752.314 = 0.9998427117. The semi-major
    // axis would give 0.9998432, far outside the limit.
    EXPECT_NEAR(GetElevationFactor(a, f, 0.0, 1000.0), 0.9998427117, 5e-11);
    // At 45 degrees the mean radius is about 6378101 m, so the factor is 6378101 / 6378601. The
    // screen test below builds its expected scale on this value.
    EXPECT_NEAR(GetElevationFactor(a, f, std::numbers::pi / 4.0, 500.0), 0.9999216129, 5e-11);
}

/// A job in UTM zone 32.
class FastsoilTest : public TST::ScreenTestC {
protected:
    FastsoilTest()
    {
        CVT::ProjectionC projection;
        projection.kind = CVT::ProjectionC::PK_Utm;
        projection.zoneNumber = 32;
        auto ellipsoid = ODM::DbEllipsoidC::Create(GetJob(), L"WGS84");
        ellipsoid->SetSemiMajorAxis(6378137.0);
        ellipsoid->SetFlattening(1.0 / 298.257223563);
        auto projectionRecord = ODM::DbProjectionC::Create(GetJob(), L"UTM32");
        projectionRecord->SetProjection(projection);
        // Grid has no local transformation: its coordinates are plain UTM. A ground system differs
        // from it by just the scale and the two shifts.
        m_system = ODM::DbTransformationSetC::Create(GetJob(), L"Grid");
        m_system->SetEllipsoid(ellipsoid);
        m_system->SetProjection(projectionRecord);
        GetJob()->GetJob()->SetCoordinateSystem(m_system);
        m_base.m_ellipsoid = ellipsoid;
        m_base.m_projection = projectionRecord;
    }

    // Static, as is Add, so that lambdas without a capture can start the application.
    static void Start() { ScreenTestC::Start(new FastsoilApplicationC, APP_ID); }
    // A second call with the same name adds another position to the same point, which is how tests
    // get points with several positions. The height is 500 m for every position. With m_wgs84,
    // north and east are latitude and longitude in radians: 0.79 and 0.157 are about 45.26 and
    // 9.00 degrees, close to the central meridian of zone 32.
    static ODM::DbTechnicalPointRefC Add(const char* name, const SDI::CrsC& system, double north, double east,
                                         int coordinateClass = SDI::PositionC::CC_Control)
    {
        auto id = ODM::DbAbstractPointC::Find(GetJob(), name);
        if (id.IsNull()) {
            id = ODM::DbAbstractPointC::Create(GetJob(), name);
        }
        SDI::PositionC position;
        position.SetCoordinateClass(coordinateClass);
        position.SetCRS(system);
        position.SetCoordinates(SDI::CoordinatePointC(north, east, 500.0));
        return ODM::DbTechnicalPointC::Create(GetJob(), id, position);
    }

    /// A road job in the same grid.
    void OpenRoad()
    {
        MakeJob("Road");
        // A failure here leaves only this helper; the calling test runs on.
        ASSERT_TRUE(Activate("Road", ABL::AppSystemInfoC::JM_RoadJob));
        ODM::DbDatabaseC* const road = GetJob(ABL::AppSystemInfoC::JM_RoadJob);
        // The road gets its own copy of Grid in its own database, so the two jobs fit together
        // until the first one changes its system.
        road->GetJob()->SetCoordinateSystem(ODM::DbTransformationSetC(road, road->Copy(m_system)));
    }

    const SDI::CrsC m_wgs84{SDI::CrsC::CS_Geodetic, SDI::CrsC::GD_WGS84, SDI::CrsC::HK_Ellipsoidal};
    const SDI::CrsC m_grid{SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric};

    ODM::DbTransformationSetRefC m_system;
    FastsoilModelC::BaseSystemT m_base;
};

TEST_F(FastsoilTest, MakesASystemWithLengthsOnTheGround)
{
    // On the central meridian at 45 degrees: the meridian is 4984944.378 m long up to there.
    constexpr double northing = 0.9996 * 4984944.378;
    // Grid lengths are ground lengths times the UTM scale on the central meridian and the
    // elevation factor for 500 m. The way back is the reciprocal, about 1.0004785847, so 1000 m in
    // the grid become 1000.4786 m.
    constexpr double scale = 1.0 / (0.9996 * 0.9999216129);
    Start();
    EXPECT_EQ(GetText(1), "Grid");
    Act(R"([["Key", 0]])");
    Act(R"([["Choose", 2, 2], ["Enter", 4, "500000"], ["Enter", 5, "4982950.400"], ["Enter", 8, "500"], ["Toggle", 20]])");
    EXPECT_EQ(GetText(10), GUI::FormatNumber(scale, 10).ToUtf8());
    Act(R"([["Choose", 3, 1]])");
    EXPECT_EQ(GetText(7), "45.00000000");  // degrees, though angles are in gon
    Act(R"([["Enter", 7, "45.5"]])");
    EXPECT_NE(GetText(10), GUI::FormatNumber(scale, 10).ToUtf8());
    Act(R"([["Enter", 7, "45"]])");
    EXPECT_EQ(GetText(10), GUI::FormatNumber(scale, 10).ToUtf8());
    Act(R"([["Toggle", 12], ["Enter", 13, "-400000"], ["Key", 0]])");
    Act(R"([["Enter", 15, "-----"], ["Key", 0]])");  // what lists call none
    EXPECT_EQ(GetScreen()["title"], "New coordinate system");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    // The blank at the end is cut off: the system is found as "Ground" below.
    Act(R"([["Enter", 15, "Ground "], ["Key", 0]])");
    EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr);

    ASSERT_EQ(GetJob()->GetJob()->GetCoordinateSystem()->GetName(), StringC("Ground"));
    // Takes a place in the old grid to latitude and longitude with Grid, then into the job's
    // present system, which is Ground by now. The position is converted in place, so each call
    // starts with a fresh one.
    const auto toGround = [](double dNorth, double dEast) {
        SDI::PositionC point;
        point.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Ellipsoidal));
        point.SetCoordinates(SDI::CoordinatePointC(northing + dNorth, 500000.0 + dEast, 500.0));
        const CVT::ConverterC grid(ODM::DbTransformationSetC::Find(GetJob(), L"Grid")->GetCoordinateSystem("", ""));
        const SDI::CrsC geodetic(SDI::CrsC::CS_Geodetic, SDI::CrsC::GD_Local, SDI::CrsC::HK_Ellipsoidal);
        EXPECT_TRUE(grid.Convert(point, geodetic));
        EXPECT_TRUE(CVT::ConverterC().Convert(point));
        return point;
    };
    // The entered place is the fixed point of the scaling: its northing stays, and its easting
    // moves by the shift alone, 500000 - 400000 = 100000.
    EXPECT_NEAR(toGround(0.0, 0.0).GetEasting(), 100000.0, 1e-3);
    EXPECT_NEAR(toGround(0.0, 0.0).GetNorthing(), northing, 1e-3);
    EXPECT_NEAR(toGround(0.0, 0.0).GetHeight(), 500.0, 1e-4);
    // Away from the fixed point the scale shows: 1000 m further north in the grid are 1000.4786 m
    // on the ground.
    EXPECT_NEAR(toGround(1000.0, 0.0).GetNorthing(), northing + 1000.0 * scale, 1e-3);

    // The next start begins with what was chosen.
    Start();
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetText(8), "500.000");
}

TEST_F(FastsoilTest, ShowsTheLinesThatCount)
{
    Start();
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetText(4), "hidden");
    EXPECT_EQ(GetText(10), "");
    Act(R"([["Enter", 10, "1.0004"], ["Toggle", 21], ["Enter", 23, "500000"]])");
    EXPECT_EQ(GetText(24), "");
    Act(R"([["Key", 0]])");  // the northing is missing
    EXPECT_EQ(GetText(23), "500000.000");
    Act(R"([["Key", 1]])");
    EXPECT_EQ(GetText(10), "hidden");
    // The same factor in parts per million: (1.0004 - 1) * 1e6 = 400.
    EXPECT_EQ(GetText(11), "400.0000");
    EXPECT_EQ(GetText(28), "hidden");
    Act(R"([["Key", 6], ["Toggle", 1], ["Key", 0]])");
    EXPECT_EQ(GetText(28), "-399.8401");
    Act(R"([["Enter", 28, "0"]])");
    EXPECT_EQ(GetText(11), "0.0000");
}

TEST_F(FastsoilTest, CoordinatesDontGoOverIntoAnotherGrid)
{
    // The new set shares both records with Grid, so its coordinates would be the same numbers.
    // They are dropped all the same, because they belong to the chosen system, not to its
    // contents.
    auto other = ODM::DbTransformationSetC::Create(GetJob(), L"Other");
    other->SetEllipsoid(m_base.m_ellipsoid);
    other->SetProjection(m_base.m_projection);
    Start();
    Act(R"([["Key", 0], ["Choose", 2, 2], ["Enter", 4, "500000"], ["Enter", 5, "4982950.4"], ["Enter", 8, "500"]])");
    Act(R"([["Escape"]])");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetText(4), "500000.000");
    Act(R"([["Escape"]])");
    Act(R"([["Choose", 1, "Other"], ["Key", 0]])");
    EXPECT_EQ(GetText(4), "");
    EXPECT_EQ(GetText(10), "");
    Act(R"([["Choose", 3, 1]])");
    EXPECT_EQ(GetText(7), "45.00000000") << "the place on earth is still the same";
    Act(R"([["Choose", 3, 0], ["Escape"], ["Choose", 1, "Grid"], ["Key", 0]])");
    EXPECT_EQ(GetText(4), "500000.000") << "the other one was chosen by mistake";
    EXPECT_EQ(GetText(5), "4982950.400");
}

TEST_F(FastsoilTest, SaysWhatToDoWithoutACoordinateSystem)
{
    Start();
    Act(R"([["Choose", 1, "-----"], ["Key", 0]])");
    EXPECT_NE(GetScreen()["info"], "");
}

TEST_F(FastsoilTest, AsksBeforeALocalTransformationIsLeftOut)
{
    // The three numbers are the scale, the shift north and the shift east.
    GetJob()->GetJob()->SetCoordinateSystem(WriteGroundSystem(GetJob(), "Ground", m_base, {1.0004, 10.0, 20.0}));
    Start();
    EXPECT_EQ(GetText(1), "Ground");
    // With No the start screen stays, and nothing is left out.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Ground coordinate system");
}

TEST_F(FastsoilTest, PointsAreChosenForACoordinateOnly)
{
    Start();
    Act(R"([["Key", 0], ["Enter", 10, "1.0004"], ["Toggle", 21], ["Focus", 23]])");
    EXPECT_FALSE(GetScreen()["keys"][3].is_null());
    Act(R"([["Toggle", 21]])");
    EXPECT_TRUE(GetScreen()["keys"][3].is_null());
    // With its coordinate lines switched off the key has no function, and pressing it must not
    // open the list of points.
    ActRefused(R"([["Key", 3]])");
    EXPECT_EQ(GetTitle(), "Ground scale factor");
}

TEST_F(FastsoilTest, APointOfAGroundSystemGoesBackIntoTheGridBelow)
{
    GetJob()->GetJob()->SetCoordinateSystem(WriteGroundSystem(GetJob(), "Ground", m_base, {1.0004, 10.0, 20.0}));
    // The stored coordinates are those of the ground system: 10 + 1.0004 * 4982950.4 = 4984953.580
    // north and 20 + 1.0004 * 500000 = 500220 east. Choosing the point has to undo both steps,
    // shift first, then scale.
    Add("B1", m_grid, 10.0 + 1.0004 * 4982950.4, 20.0 + 1.0004 * 500000.0);
    Start();
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);  // without the local transformation
    Act(R"([["Key", 0], ["Enter", 10, "1.0004"], ["Toggle", 21], ["Focus", 23], ["Key", 3]])");
    Act(R"([["Choose", "#0", 0], ["Key", 0]])");
    EXPECT_EQ(GetText(23) + " " + GetText(24), "500000.000 4982950.400");
}

TEST_F(FastsoilTest, ATypedNameIsNotThrownAwayUnasked)
{
    Start();
    Act(R"([["Key", 0], ["Enter", 10, "1.0004"], ["Key", 0], ["Enter", 15, "Ground"]])");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    ActRefused(R"([["Escape"]])");
    EXPECT_EQ(GetTitle() + ": " + GetText(15), "New coordinate system: Ground");
}

TEST_F(FastsoilTest, APointThatNobodyEnteredStaysEmpty)
{
    Start();
    Act(R"([["Key", 0], ["Enter", 10, "1.0004"], ["Key", 0]])");
    // End and Start show that the typed factor is kept beyond the run, while the place nobody
    // entered must come back empty, not as zeros from which a factor could be computed.
    End();
    Start();
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetText(10), "1.0004000000");
    Act(R"([["Choose", 2, 2]])");
    EXPECT_EQ(GetText(4), "");
    EXPECT_EQ(GetText(10), "");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetScreen()["title"], "Ground scale factor");
    Act(R"([["Choose", 2, 0]])");
    EXPECT_EQ(GetText(10), "1.0004000000");
}

TEST_F(FastsoilTest, ALookAtAnotherMethodKeepsTheTypedFactor)
{
    Start();
    Act(R"([["Key", 0], ["Choose", 2, 2], ["Enter", 4, "500000"], ["Enter", 5, "4982950.4"], ["Enter", 8, "500"]])");
    const std::string computed = GetText(10);
    Act(R"([["Choose", 2, 0]])");
    EXPECT_EQ(GetText(10), computed) << "to be rounded";
    // Two ways to look: changing the method and back, and leaving the screen in between. The typed
    // and the computed factor are kept apart in both.
    for (const char* look : {R"([["Choose", 2, 2]])", R"([["Choose", 2, 2], ["Escape"], ["Key", 0]])"}) {
        Act(R"([["Enter", 10, "1.0004"]])");
        Act(look);
        EXPECT_EQ(GetText(10), computed);
        Act(R"([["Choose", 2, 0]])");
        EXPECT_EQ(GetText(10), "1.0004000000");
    }
}

TEST_F(FastsoilTest, SaysWhatTheNewSystemCosts)
{
    // Answers No, so the job keeps Grid and the next question starts from the same state. Returns
    // the first message raised.
    const auto getQuestion = [](const char* system) {
        Start();
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
        Act(R"([["Key", 0], ["Enter", 10, "1.0004"], ["Key", 0], ["Enter", 15, ")" + std::string(system) +
            R"("], ["Key", 0]])");
        return GUI::ScreenC::Instance()->TakeMessages().at(0).m_strText.ToUtf8();
    };
    Add("G1", m_wgs84, 0.79, 0.157);
    EXPECT_EQ(getQuestion("One"), "Use One in the job Site from now on?");
    // Three positions but two points: the question counts U2 once. G1 is not counted, as WGS84
    // coordinates don't depend on the job's grid.
    for (const char* id : {"U1", "U2", "U2"}) {
        Add(id, m_grid, 4982950.4, 500000.0);
    }
    EXPECT_NE(getQuestion("Two").find(": 2. "), std::string::npos);

    TPI::InstrumentSetupC station;
    station.SetStationId("P1");
    station.SetSetupStatus(SDI::OPTSetupDataC::ISS_Set);
    station.PutInForce();
    OpenRoad();
    const std::string question = getQuestion("Three");
    EXPECT_NE(question.find("a new setup"), std::string::npos);
    EXPECT_NE(question.find("won't fit"), std::string::npos);
}

TEST_F(FastsoilTest, FactorOneLeadsBackToTheGridOfTheRoad)
{
    // Writes Ground anew each time and puts it in force. A scale or a shift alone is enough for a
    // misfit, but with neither the system fits although its name is another.
    const auto fits = [this](const GroundTransformationT& ground) {
        GetJob()->GetJob()->SetCoordinateSystem(WriteGroundSystem(GetJob(), "Ground", m_base, ground));
        return ABL::DoesJobFit(ABL::AppSystemInfoC::JM_RoadJob);
    };
    OpenRoad();
    EXPECT_FALSE(fits({1.0004, 0.0, 0.0}));
    EXPECT_FALSE(fits({1.0, 0.0, -400000.0}));
    EXPECT_TRUE(fits({1.0, 0.0, 0.0}));
}

TEST_F(FastsoilTest, WhatTheReceiverHasMeasuredTwiceFollowsTheSystem)
{
    ODM::DbTechnicalPointRefC measured;
    for (int i = 0; i < 2; ++i) {
        measured = Add("G1", m_wgs84, 0.79, 0.157, SDI::PositionC::CC_Measured);
        ABL::StorePointMean(measured);
    }
    const auto mean = ABL::FindMeanOrSelf(measured);
    // Without a mean, FindMeanOrSelf would give the measured point itself, and the comparison at
    // the end would prove nothing about means.
    ASSERT_EQ(mean->GetCoordinateClass(), SDI::PositionC::CC_Averaged);
    Start();
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Act(R"([["Key", 0], ["Enter", 10, "1.0004"], ["Toggle", 12], ["Enter", 13, "-400000"], ["Key", 0]])");
    Act(R"([["Enter", 15, "Ground"], ["Key", 0]])");
    ASSERT_EQ(GetJob()->GetJob()->GetCoordinateSystem()->GetName(), StringC("Ground"));
    SDI::PositionC place = measured->GetPosition();
    ASSERT_TRUE(CVT::ConverterC().Convert(place));
    // A mean left in the old grid would be about 400 km off, because of the shift.
    EXPECT_NEAR(mean->GetPosition().GetEasting(), place.GetEasting(), 1e-4);
}

TEST_F(FastsoilTest, TheSystemInUseIsNotReplacedUnused)
{
    // The answers are used up in the order of the questions, so the one under test, whether the
    // job shall use the system, comes last.
    const auto replace = [](int answer) {
        Start();
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);  // without the local transformation
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);  // replaced
        GUI::ScreenC::Instance()->AnswerNext(answer);
        Act(R"([["Key", 0], ["Enter", 10, "1.0005"], ["Key", 0], ["Enter", 15, "Ground"], ["Key", 0]])");
        return GetJob()->GetJob()->GetCoordinateSystem()->GetLocalTransformation()->GetTransformation().scale;
    };
    GetJob()->GetJob()->SetCoordinateSystem(WriteGroundSystem(GetJob(), "Ground", m_base, {1.0004, 0.0, 0.0}));
    // The old scale after a No shows that the record in use is not overwritten before the last
    // question is answered.
    EXPECT_EQ(replace(GUI::MessageDialogC::MBR_No), 1.0004);
    EXPECT_EQ(GetTitle(), "New coordinate system") << "for another name";
    End();
    EXPECT_EQ(replace(GUI::MessageDialogC::MBR_Yes), 1.0005);
}

TEST_F(FastsoilTest, OnAFullCardTheSystemStaysInForce)
{
    const auto getEasting = [this] {
        SDI::PositionC place = Add("G1", m_wgs84, 0.79, 0.157)->GetPosition();
        EXPECT_TRUE(CVT::ConverterC().Convert(place));
        return place.GetEasting();
    };
    const double before = getEasting();
    const auto other = ODM::DbTransformationSetC::Create(GetJob(), L"Other");
    {
        // The card is full only inside these braces. The getEasting call behind them stores a
        // point, which needs room again.
        const TST::FullCardC card(0);
        GUI::ScreenC::Instance()->SetAnswerAll(true);
        EXPECT_FALSE(TBL::UseCoordinateSystem(GetJob(), other));
    }
    EXPECT_EQ(getEasting(), before);
}

TEST_F(FastsoilTest, RefusesAScaleThatIsNotAboveZero)
{
    Start();
    Act(R"([["Key", 0]])");
    // The entries run one after the other on the same screen. The third first has 1.5 accepted and
    // then empties the line: the accepted value must not stand in for the missing one. In the
    // last, the height lies below the centre of the earth, 6378101 - 7000000 = -621899 m, so the
    // computed factor is negative.
    for (const char* entry : {R"([["Enter", 10, "0"], ["Key", 0]])", R"([["Enter", 10, "-1.0004"], ["Key", 0]])",
                              R"([["Enter", 10, "1.5"], ["Key", 0], ["Escape"], ["Enter", 10, ""], ["Key", 0]])",
                              R"([["Choose", 2, 2], ["Enter", 4, "500000"], ["Enter", 5, "4982950.4"],
                                  ["Enter", 8, "-7000000"], ["Key", 0]])"}) {
        // Drops what earlier entries left, so that the count below is for this entry alone.
        GUI::ScreenC::Instance()->TakeMessages();
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
        Act(entry);
        const auto messages = GUI::ScreenC::Instance()->TakeMessages();
        ASSERT_EQ(messages.size(), 1U) << entry;
        EXPECT_EQ(messages[0].m_uNumber, 9005U);
    }
}

TEST_F(FastsoilTest, KeepsWhatOtherSystemsUse)
{
    const GroundTransformationT ground{1.0004, 10.0, 20.0};
    ASSERT_FALSE(WriteGroundSystem(GetJob(), "G", m_base, ground).IsNull());
    // Replaced by itself, also when it was the base.
    auto system = WriteGroundSystem(GetJob(), "G", m_base, {1.0005, 0.0, 0.0});
    ASSERT_FALSE(system.IsNull());
    EXPECT_EQ(system->GetLocalTransformation()->GetTransformation().scale, 1.0005);
    // The records of the first G are gone, too; otherwise the count would be higher.
    EXPECT_EQ(ODM::DbTransformationExtentC(GetJob()).Count(), 4);  // three of its own, one for no datum

    auto other = ODM::DbTransformationSetC::Create(GetJob(), L"Other");
    // Now Other uses the local transformation of G. Replacing G would change Other unasked, so the
    // write gives null and the scale stays at 1.0005.
    other->SetLocalTransformation(system->GetLocalTransformation());
    EXPECT_TRUE(WriteGroundSystem(GetJob(), "G", m_base, ground).IsNull());
    EXPECT_EQ(other->GetLocalTransformation()->GetTransformation().scale, 1.0005);
    // A name that its own datum transformation has.
    EXPECT_TRUE(WriteGroundSystem(GetJob(), system->GetDatumTransformation()->GetName(), m_base, ground).IsNull());
}

}  // namespace
}  // namespace FSL
