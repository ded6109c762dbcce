/*
 * Runs the three station solvers, free station, Helmert and height transfer, on five common
 * targets and on made-up layouts, and checks place, orientation, quality, residuals and return
 * code. StationT holds the inputs and the result variables of a call; these are filled beforehand
 * with the old station, the old orientation and KEPT, so that a test can tell what a solver wrote
 * and what it left alone. Code 7 is success with one result and 8 with two places; after the
 * failure codes nothing may have been written.
 */
#include "MAT_StationSolver.h"

#include "GMAT_Constants.h"
#include "SDI_OPTCorrection.h"
#include "SDI_OPTMeasData.h"
#include "SDI_OPTSetupData.h"
#include "SDI_Position.h"

#include <gtest/gtest.h>
#include <cmath>
#include <vector>

// The expected values come from Reference/stations.py.
namespace {

using SDI::CrsC;

constexpr double TENTH_OF_MILLIMETRE = 1e-4;
// Solved orientations are this plus the turn that the targets ask for, so the expected turns below
// have to be added to it.
constexpr double OLD_ORIENTATION = 1.25;
constexpr double TOLERANCE = 0.005;
constexpr double KEPT = 4711.0;  ///< in all results before a computation

// One measurement together with the known coordinates of its target. The distance flag comes last
// and has a default, so rows that do have a distance can leave it out.
struct TargetT {
    double m_dHz, m_dV, m_dSlopeDistance, m_dReflectorHeight;
    double m_dEasting, m_dNorthing, m_dHeight;
    bool m_bDistance = true;
};

/// Five known points around a station near 434512.346, 5812398.765, 187.432; two measured in face 2.
const std::vector<TargetT> TARGETS = {
    {6.2722501, 1.5219723, 75.1108, 1.5, 434561.882, 5812455.107, 191.220},
    {4.2957487, 4.7035375, 185.2134, 1.5, 434688.410, 5812341.296, 185.917},
    {2.7734242, 1.5687054, 118.9126, 1.3, 434470.015, 5812287.644, 188.003},
    {1.3509114, 4.7661705, 139.2712, 0.0, 434391.127, 5812466.930, 196.541},
    {5.6548538, 1.5546356, 205.5870, 1.5, 434533.650, 5812603.218, 190.876},
};

// Copies targets by their index in TARGETS; an index may come twice. The second list also names
// indices in TARGETS, not places in the pick: Pick({2, 0}, {0}) has a distance to the first target
// and none to the second.
std::vector<TargetT> Pick(std::initializer_list<int> indices, std::initializer_list<int> withoutDistance = {})
{
    std::vector<TargetT> targets;
    for (const int i : indices) {
        targets.push_back(TARGETS[i]);
        targets.back().m_bDistance =
            std::find(withoutDistance.begin(), withoutDistance.end(), i) == withoutDistance.end();
    }
    return targets;
}

SDI::PositionC MakePosition(double easting, double northing, double height)
{
    SDI::PositionC position;
    position.SetCRS(CrsC(CrsC::CS_Grid, CrsC::GD_Local, CrsC::HK_Orthometric));
    position.SetCoordinates(SDI::CoordinatePointC(northing, easting, height));
    return position;
}

/// What an application hands to the solvers, and gets back.
struct StationT {
    explicit StationT(const std::vector<TargetT>& targets)
    {
        m_oldSetup.SetInstrumentHeight(1.623f);
        m_oldSetup.SetOrientation(OLD_ORIENTATION);
        m_setup1 = m_setup2 = m_oldSetup;
        for (const TargetT& target : targets) {
            SDI::OPTMeasDataC measurement;
            measurement.SetHz(target.m_dHz);
            measurement.SetV(target.m_dV);
            measurement.SetSlopeDistance(target.m_bDistance ? target.m_dSlopeDistance : 0.0);
            measurement.SetReflectorHeight(static_cast<float>(target.m_dReflectorHeight), 3);
            // Bits 1 and 2 stand for the two angles. Without a distance the value is 0.0 and the
            // other bits are left out.
            measurement.SetValidity(target.m_bDistance ? 1 | 2 | 4 | 8 : 1 | 2);
            m_measurements.push_back(measurement);
            m_known.push_back(MakePosition(target.m_dEasting, target.m_dNorthing, target.m_dHeight));
        }
        // Ten is the length of the result arrays and the most targets the plan solvers take:
        // eleven are refused below.
        for (int i = 0; i < 10; ++i) {
            m_direction[i].value = m_distance[i].value = m_height[i].value = KEPT;
            m_east[i] = m_east2[i] = m_north[i] = m_north2[i] = KEPT;
        }
    }

    // Bit 1 of the flags asks for the place, 2 for the orientation and 4 for the scale. The
    // default of 3 holds the scale at 1.
    int SolveFreeStation(int flags = 3, int robust = 0)
    {
        return MAT::SolveFreeStation(m_station1, m_station2, m_setup1, m_setup2, m_direction, m_distance, m_east,
                                     m_east2, m_north, m_north2, m_dScale, m_measurements.data(), m_known.data(),
                                     static_cast<int>(m_known.size()), m_correction, m_oldSetup, TOLERANCE, flags,
                                     robust);
    }
    // Takes one more flag, 8 for the height. There is no second station to fill, so this solver
    // gives one place at most.
    int SolveHelmert(int flags, int heightWeighting = 0)
    {
        return MAT::SolveHelmert(m_station1, m_setup1, m_direction, m_distance, m_height, m_east, m_north, m_dScale,
                                 m_measurements.data(), m_known.data(), static_cast<int>(m_known.size()), m_oldSetup,
                                 flags, heightWeighting);
    }
    int SolveHeightTransfer(int robust = 0)
    {
        return MAT::SolveHeightTransfer(m_station1, m_height, m_measurements.data(), m_known.data(),
                                        static_cast<unsigned short>(m_known.size()), m_correction, m_oldSetup,
                                        TOLERANCE, robust);
    }

    void ExpectUntouched() const
    {
        EXPECT_TRUE(m_station1 == OLD_STATION && m_station2 == OLD_STATION);
        EXPECT_EQ(m_setup1.GetOrientation(), OLD_ORIENTATION);
        EXPECT_EQ(m_dScale, KEPT);
        for (int i = 0; i < 10; ++i) {
            EXPECT_EQ(m_direction[i].value + m_distance[i].value + m_height[i].value, 3 * KEPT);
            EXPECT_EQ(m_east[i] + m_east2[i] + m_north[i] + m_north2[i], 4 * KEPT);
        }
    }

    /// Far off, as after the instrument was carried elsewhere.
    const SDI::PositionC OLD_STATION = MakePosition(1000.0, 2000.0, 50.0);

    std::vector<SDI::OPTMeasDataC> m_measurements;
    std::vector<SDI::PositionC> m_known;
    SDI::OPTSetupDataC m_oldSetup;
    SDI::OPTCorrectionC m_correction;

    // Initialised from OLD_STATION, which therefore has to stay declared above. When an
    // orientation alone is asked for, the first station is an input too.
    SDI::PositionC m_station1 = OLD_STATION;
    SDI::PositionC m_station2 = OLD_STATION;
    SDI::OPTSetupDataC m_setup1;
    SDI::OPTSetupDataC m_setup2;
    MAT::ResidualValue m_direction[10];
    MAT::ResidualValue m_distance[10];
    MAT::ResidualValue m_height[10];
    double m_east[10];
    double m_east2[10];
    double m_north[10];
    double m_north2[10];
    double m_dScale = KEPT;
};

void ExpectPlace(const SDI::PositionC& station, const SDI::OPTSetupDataC& setup, double easting, double northing,
                 double turn)
{
    constexpr double hundredthOfSecond = 5e-8;

    EXPECT_NEAR(station.GetEasting(), easting, TENTH_OF_MILLIMETRE / 5);
    EXPECT_NEAR(station.GetNorthing(), northing, TENTH_OF_MILLIMETRE / 5);
    // 2π is added first because fmod keeps the sign of a negative sum. For five targets 1.25 +
    // 0.73214674 gives 1.98214674.
    EXPECT_NEAR(setup.GetOrientation(), std::fmod(OLD_ORIENTATION + turn + 2.0 * GMAT::PI, 2.0 * GMAT::PI),
                hundredthOfSecond);
}

}  // namespace

// Three unknowns, two coordinates and the orientation, need three observations. Five targets bring
// ten, two targets four, and three directions alone just the three, which leaves nothing to even
// out. A scale adds a fourth unknown.
TEST(FreeStation, SolvesWhatTheTargetsAllow)
{
    struct CaseT {
        const char* m_szName;
        std::vector<TargetT> m_targets;
        int m_iFlags;
        double m_dEasting, m_dNorthing, m_dTurn, m_dScale;
        double m_dNN, m_dNE, m_dEE, m_dSigmaTurn;
    };
    const CaseT cases[] = {
        {"five targets", TARGETS, 3, 434512.34637, 5812398.76522, 0.73214674, 1.0, 2.54412e-07, 4.76726e-08,
         2.24933e-07, 2.86245e-06},
        {"with scale", TARGETS, 7, 434512.34639, 5812398.76525, 0.73214673, 0.99999762, 2.59658e-07, 5.06748e-08,
         2.26651e-07, 2.86248e-06},
        {"two targets", Pick({0, 1}), 3, 434512.34569, 5812398.76564, 0.73214926, 1.0, 3.11327e-06, 5.61785e-07,
         6.58073e-07, 1.15687e-05},
        {"one distance missing", Pick({0, 1, 2, 3, 4}, {3}), 3, 434512.34640, 5812398.76520, 0.73214669, 1.0,
         2.56946e-07, 4.24093e-08, 2.35865e-07, 2.86667e-06},
        {"three directions alone", Pick({0, 1, 2}, {0, 1, 2}), 3, 434512.34498, 5812398.76353, 0.73213743, 1.0,
         3.59673e-06, 2.32025e-06, 1.84705e-06, 8.51730e-06},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        StationT station(c.m_targets);
        ASSERT_EQ(station.SolveFreeStation(c.m_iFlags), 7);
        ExpectPlace(station.m_station1, station.m_setup1, c.m_dEasting, c.m_dNorthing, c.m_dTurn);
        EXPECT_NEAR(station.m_dScale, c.m_dScale, 1e-8);
        EXPECT_EQ(station.m_station1.GetHeight(), 50.0);

        const SDI::QualityC& quality = station.m_station1.GetQuality();
        // Variances come in the order northing, covariance, easting. The covariance is held to a
        // share of the northing variance, as its own value can be close to zero.
        EXPECT_NEAR(quality.GetVariance(0), c.m_dNN, c.m_dNN * 1e-3);
        EXPECT_NEAR(quality.GetVariance(1), c.m_dNE, c.m_dNN * 1e-3);
        EXPECT_NEAR(quality.GetVariance(2), c.m_dEE, c.m_dEE * 1e-3);
        EXPECT_EQ(quality.GetFlags(), 1u);
        EXPECT_NEAR(station.m_setup1.GetOrientationSigma(), c.m_dSigmaTurn, c.m_dSigmaTurn * 1e-3);

        EXPECT_TRUE(station.m_station2 == station.OLD_STATION);
        EXPECT_EQ(station.m_east2[0], KEPT);
        EXPECT_EQ(station.m_distance[c.m_targets.size()].value, KEPT);
    }
}

TEST(FreeStation, ResidualsBelongToTheirTargets)
{
    StationT withoutDistance(Pick({0, 1, 2, 3, 4}, {3}));
    ASSERT_EQ(withoutDistance.SolveFreeStation(), 7);
    // Residuals are stored under the index of the target, so the gap of target 3 stays open and
    // doesn't shift those behind it. The coordinate miss needs a distance as well.
    EXPECT_EQ(withoutDistance.m_distance[3].value, KEPT);
    EXPECT_EQ(withoutDistance.m_east[3], KEPT);

    StationT station(TARGETS);
    ASSERT_EQ(station.SolveFreeStation(), 7);
    const double directions[] = {8.3494e-06, -1.6699e-06, 3.4568e-06, 4.6435e-06, -8.4088e-06};
    const double distances[] = {1.2532e-04, 5.4556e-04, 1.1587e-03, -5.5633e-04, 4.6454e-04};
    for (int i = 0; i < 5; ++i) {
        EXPECT_NEAR(station.m_direction[i].value, directions[i], 1e-8);
        EXPECT_NEAR(station.m_distance[i].value, distances[i], 1e-6);
        EXPECT_EQ(station.m_direction[i].outlier + station.m_distance[i].outlier, 0);
        // The miss of a point is that of its distance and its direction together.
        const double across = directions[i] * TARGETS[i].m_dSlopeDistance;
        EXPECT_NEAR(std::hypot(station.m_east[i], station.m_north[i]), std::hypot(distances[i], across), 1e-5);
    }
}

TEST(FreeStation, BlunderIsNamed)
{
    std::vector<TargetT> targets = TARGETS;
    // 50 mm at 185 m, where GetDistanceSigma expects 1.8 mm: some 28 times as much, for which
    // GetRobustWeight gives 0.05, far below REJECTED_WEIGHT.
    targets[1].m_dSlopeDistance += 0.050;

    StationT plain(targets);
    ASSERT_EQ(plain.SolveFreeStation(), 7);
    // The plain solution names the blunder but is still pulled by it, 3 mm to the west, and its
    // northing variance is some hundred times that without it. The robust one below stays within
    // 0.2 mm.
    ExpectPlace(plain.m_station1, plain.m_setup1, 434512.34322, 5812398.76575, 0.73215091);
    EXPECT_NEAR(plain.m_station1.GetQuality().GetVariance(0), 2.77356e-05, 3e-8);
    EXPECT_EQ(plain.m_distance[1].outlier, 1);

    StationT robust(targets);
    ASSERT_EQ(robust.SolveFreeStation(3, 1), 7);
    ExpectPlace(robust.m_station1, robust.m_setup1, 434512.34620, 5812398.76523, 0.73214673);
    for (int i = 0; i < 5; ++i) {
        EXPECT_EQ(robust.m_distance[i].outlier, i == 1 ? 1 : 0) << i;
        EXPECT_EQ(robust.m_direction[i].outlier, 0) << i;
    }
}

// Known points are never right to the 0.025 mm to which a direction is measured over 5 m.
TEST(FreeStation, NearPrismsDoNotDecideAlone)
{
    const double east = 1.5;
    const double north = 10.0;
    struct PrismT {
        double m_dEast, m_dNorth, m_dEastError, m_dNorthError;
    };
    std::vector<TargetT> targets;
    for (const PrismT& p : {PrismT{0, 2, -0.002, 0.002}, PrismT{3, 14, 0.002, -0.002}, PrismT{0, 30, -0.002, -0.002},
                            PrismT{3, 58, -0.002, -0.002}}) {
        // Measured from the true station to the true prism, so the errors are in the known points
        // alone and no turn is expected.
        const double bearing = std::atan2(p.m_dEast - east, p.m_dNorth - north);
        targets.push_back({std::fmod(bearing + 2.0 * GMAT::PI, 2.0 * GMAT::PI), GMAT::PI / 2.0,
                           std::hypot(p.m_dEast - east, p.m_dNorth - north), 1.5, p.m_dEast + p.m_dEastError,
                           p.m_dNorth + p.m_dNorthError, 100.0});
    }
    for (const int robust : {0, 1}) {
        StationT station(targets);
        ASSERT_EQ(station.SolveFreeStation(3, robust), 7);
        // The nearest prism is 4.3 m away. There GetDirectionSigma gives 1.2e-4 radians in place
        // of the bare 5e-6, which lets the farther prisms have their say.
        EXPECT_LT(std::hypot(station.m_station1.GetEasting() - east, station.m_station1.GetNorthing() - north), 0.004);
    }
}

TEST(FreeStation, OneDistanceForTwoTargets)
{
    // Nearer to the first target than the second is: one place.
    StationT one(Pick({2, 0}, {0}));
    ASSERT_EQ(one.SolveFreeStation(), 7);
    ExpectPlace(one.m_station1, one.m_setup1, 434512.34680, 5812398.76629, 0.73214349);

    // The station is 205.6 m from the first target, farther than the 150.8 m between the two, so
    // two places see them under the same angle. Above it was 118.9 m against 191.0 m.
    StationT two(Pick({4, 0}, {0}));
    ASSERT_EQ(two.SolveFreeStation(), 8);
    // The order of the two places is open. Their eastings are 434512 and 434330, so 434400 parts
    // them.
    const bool isNearFirst = two.m_station1.GetEasting() > 434400.0;
    ExpectPlace(isNearFirst ? two.m_station1 : two.m_station2, isNearFirst ? two.m_setup1 : two.m_setup2, 434512.34295,
                5812398.76510, 0.73217163);
    ExpectPlace(isNearFirst ? two.m_station2 : two.m_station1, isNearFirst ? two.m_setup2 : two.m_setup1, 434330.23352,
                5812573.60867, 2.05458286);
    EXPECT_NEAR(two.m_east[0], 0.0, TENTH_OF_MILLIMETRE);
    EXPECT_NEAR(two.m_east2[0], 0.0, TENTH_OF_MILLIMETRE);

    // 100 m to the first target and 60 degrees between them: the second may be 51 m away or 49 m.
    const double bearing = GMAT::PI / 3.0;
    const SDI::PositionC second = MakePosition(434500.0 + 51.0 * std::sin(bearing), 5812400.0 + 25.5, 100.0);
    StationT close({{0.0, GMAT::PI / 2.0, 100.0, 1.5, 434500.0, 5812500.0, 100.0},
                    {bearing, GMAT::PI / 2.0, 0.0, 1.5, second.GetEasting(), second.GetNorthing(), 100.0, false}});
    // The squared spacing of the targets is 7501, and d² - 100 d + 10000 = 7501 holds for d = 51
    // and d = 49. The two places are about 2.3 m apart and must not be merged into one.
    ASSERT_EQ(close.SolveFreeStation(), 8);
    double distances[2];
    for (int i = 0; i < 2; ++i) {
        const SDI::PositionC& station = i == 0 ? close.m_station1 : close.m_station2;
        distances[i] =
            std::hypot(station.GetEasting() - second.GetEasting(), station.GetNorthing() - second.GetNorthing());
    }
    EXPECT_NEAR(std::min(distances[0], distances[1]), 49.0, TENTH_OF_MILLIMETRE);
    EXPECT_NEAR(std::max(distances[0], distances[1]), 51.0, TENTH_OF_MILLIMETRE);
}

TEST(FreeStation, TargetsOnOneLine)
{
    // Points every 50 m along an easting axis, seen from beside it and from upon it.
    for (const double aside : {30.0, 0.0}) {
        SCOPED_TRACE(aside);
        std::vector<TargetT> targets;
        for (const double along : {-50.0, 50.0, 100.0}) {
            // With aside at 0 the bearings are -π/2 and π/2: the distances fix the place along the
            // line and the directions across it. At 30 the distances would fit a place on the
            // other side too, and the directions decide.
            const double bearing = std::atan2(along, aside);
            targets.push_back({std::fmod(bearing - 0.5 + 2.0 * GMAT::PI, 2.0 * GMAT::PI), GMAT::PI / 2.0,
                               std::hypot(along, aside), 1.5, 434500.0 + along, 5812400.0 + aside, 100.0});
        }
        StationT station(targets);
        ASSERT_EQ(station.SolveFreeStation(), 7);
        ExpectPlace(station.m_station1, station.m_setup1, 434500.0, 5812400.0, 0.5);
    }
}

TEST(FreeStation, OrientationAlone)
{
    StationT station(Pick({0}));
    station.m_station1 = MakePosition(434512.3456, 5812398.7654, 187.4);
    ASSERT_EQ(station.SolveFreeStation(2), 7);
    EXPECT_TRUE(station.m_station1 == MakePosition(434512.3456, 5812398.7654, 187.4));
    EXPECT_EQ(station.m_station1.GetQuality().GetFlags(), 0u);
    const double bearing = std::atan2(434561.882 - 434512.3456, 5812455.107 - 5812398.7654);
    // 1.25 + 0.72121 - 6.27225 + 6.28319 = 1.98215. This is one direction for one unknown, so its
    // residual is zero.
    EXPECT_NEAR(station.m_setup1.GetOrientation(), OLD_ORIENTATION + bearing - 6.2722501 + 2.0 * GMAT::PI, 1e-9);
    EXPECT_NEAR(station.m_direction[0].value, 0.0, 1e-9);
}

TEST(StationSolvers, EachFailureHasItsAnswerAndWritesNothing)
{
    struct CaseT {
        const char* m_szName;
        int m_iCode;
        std::vector<TargetT> m_targets;
        void (*m_change)(StationT&);
        int m_iFlags = 3;
    };
    const auto nothing = [](StationT&) {};
    // Code 1 means that the targets don't fix a place, 2 that the input is incomplete or too
    // large, 17 that a position isn't in the grid. Validity 6 lacks bit 1, the direction.
    const CaseT cases[] = {
        {"no target", 2, {}, nothing},
        {"eleven targets", 2, std::vector<TargetT>(11, TARGETS[0]), nothing},
        {"one target", 1, Pick({0}), nothing},
        {"both targets are one point", 1, Pick({0, 0}), nothing},
        {"target not matched", 2, TARGETS, [](StationT& s) { s.m_known[2] = SDI::PositionC(); }},
        {"target without direction", 2, TARGETS, [](StationT& s) { s.m_measurements[2].SetValidity(6); }},
        {"target on the globe", 17, TARGETS,
         [](StationT& s) { s.m_known[2].SetCRS(CrsC(CrsC::CS_Geodetic, CrsC::GD_WGS84, CrsC::HK_Ellipsoidal)); }},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        StationT station(c.m_targets);
        c.m_change(station);
        // Both solvers get the same object one after the other, so the second check also rests on
        // the first call having written nothing.
        EXPECT_EQ(station.SolveFreeStation(), c.m_iCode);
        station.ExpectUntouched();
        EXPECT_EQ(station.SolveHelmert(3), c.m_iCode);
        station.ExpectUntouched();
    }

    StationT twoDirections(Pick({0, 1}, {0, 1}));
    // Two directions can't fix three unknowns. To SolveHelmert the lacking distances are
    // incomplete input, hence another code.
    EXPECT_EQ(twoDirections.SolveFreeStation(), 1);
    EXPECT_EQ(twoDirections.SolveHelmert(3), 2);
    StationT scaleWithoutDistance(Pick({0, 1, 2, 3}, {0, 1, 2, 3}));
    // The scale acts on distances, so directions alone say nothing about it.
    EXPECT_EQ(scaleWithoutDistance.SolveFreeStation(7), 1);
    twoDirections.ExpectUntouched();
    scaleWithoutDistance.ExpectUntouched();

    // Nothing tells the orientation when the instrument stands on its target.
    StationT onTarget(Pick({0}));
    onTarget.m_station1 = onTarget.m_known[0];
    EXPECT_EQ(onTarget.SolveFreeStation(2), 1);
    EXPECT_EQ(onTarget.m_setup1.GetOrientation(), OLD_ORIENTATION);
}

// Station and targets on one circle: every place on it sees them under the same angles.
TEST(FreeStation, DangerousCircle)
{
    std::vector<TargetT> targets;
    for (const double angle : {0.4, 1.5, 2.6}) {
        // The circle has its centre 100 m north of the station and a radius of 100 m, so it runs
        // through the station itself. Moving along it leaves the angles between the targets as
        // they are.
        const double x = 100.0 * std::cos(angle);
        const double y = 100.0 * std::sin(angle) + 100.0;
        targets.push_back({std::fmod(std::atan2(x, y) + 2.0 * GMAT::PI, 2.0 * GMAT::PI), GMAT::PI / 2.0, 0.0, 1.5,
                           434500.0 + x, 5812400.0 + y, 100.0, false});
    }
    StationT station(targets);
    const int code = station.SolveFreeStation();
    EXPECT_TRUE(code == 1 || code == 5) << code;
    station.ExpectUntouched();
}

TEST(HeightTransfer, WeightedMeanAtThePlaceOfTheOldStation)
{
    StationT station(TARGETS);
    ASSERT_EQ(station.SolveHeightTransfer(), 7);
    EXPECT_NEAR(station.m_station1.GetHeight(), 187.431432, 1e-6);
    EXPECT_EQ(station.m_station1.GetEasting(), 1000.0);
    EXPECT_NEAR(station.m_station1.GetQuality().GetVariance(5), 3.56964e-07, 1e-11);
    EXPECT_EQ(station.m_station1.GetQuality().GetFlags(), 4u);
    // Mean minus the height from the single target: the second one alone gives 187.433391 below,
    // and 187.431432 - 187.433391 = -0.001959.
    const double residuals[] = {0.000187, -0.001959, 0.000069, 0.000038, 0.000723};
    for (int i = 0; i < 5; ++i) {
        EXPECT_NEAR(station.m_height[i].value, residuals[i], 1e-6);
        EXPECT_EQ(station.m_height[i].outlier, 0);
    }

    StationT one(Pick({1}));
    one.m_measurements[0].ScaleDistance(0.9996);  // into the grid, which heights don't follow
    ASSERT_EQ(one.SolveHeightTransfer(), 7);
    // 185.917 + 1.5 + 1.6394 - 1.623 = 187.4334. The 1.6394 m are the drop along the full slope
    // distance; scaled by 0.9996 they would be 0.7 mm short.
    EXPECT_NEAR(one.m_station1.GetHeight(), 187.433391, 1e-6);
    EXPECT_NEAR(one.m_station1.GetQuality().GetVariance(5), 1e-6, 1e-12);
}

TEST(HeightTransfer, BlunderIsNamed)
{
    std::vector<TargetT> targets = TARGETS;
    targets[0].m_dHeight += 0.1;  // the nearest, so the heaviest
    StationT station(targets);
    ASSERT_EQ(station.SolveHeightTransfer(1), 7);
    EXPECT_NEAR(station.m_station1.GetHeight(), 187.4325, 0.002);
    EXPECT_NEAR(station.m_height[0].value, -0.1, 0.002);
    for (int i = 0; i < 5; ++i) {
        EXPECT_EQ(station.m_height[i].outlier, i == 0 ? 1 : 0) << i;
    }
}

TEST(HeightTransfer, ARejectedHeightDoesNotCount)
{
    const auto getHeight = [](std::initializer_list<std::pair<double, double>> distancesAndErrors) {
        std::vector<TargetT> targets;
        for (const auto& [distance, error] : distancesAndErrors) {
            // A level sight to a reflector as high as the instrument: the target's known height is
            // the station's, so the error comes through unchanged.
            targets.push_back({0.0, GMAT::PI / 2.0, distance, 1.623, 434500.0 + distance, 5812400.0, 100.0 + error});
        }
        StationT station(targets);
        EXPECT_EQ(station.SolveHeightTransfer(1), 7);
        return station.m_station1.GetHeight();
    };
    // The 50 mm of the nearest target must have no weight at all: a small rest of it would move
    // the mean by more than 1e-6.
    EXPECT_NEAR(getHeight({{6, 0.050}, {30, 0}, {40, 0}, {50, 0}, {60, 0}, {70, 0}}), 100.0, 1e-6);
    // Two against two: nobody knows which are wrong.
    EXPECT_NEAR(getHeight({{50, 0.050}, {50, 0.050}, {50, 0}, {50, 0}}), 100.025, 1e-6);
}

TEST(HeightTransfer, MissingDataAreNotMadeUp)
{
    StationT noDistance(Pick({0, 1}, {1}));
    // One target could still give a height, but a gap in the other stops the whole computation.
    EXPECT_EQ(noDistance.SolveHeightTransfer(), 2);
    noDistance.ExpectUntouched();

    StationT noHeight(Pick({0, 1}));
    noHeight.m_known[1] = MakePosition(434688.410, 5812341.296, GMP::UNDEFINED);
    EXPECT_EQ(noHeight.SolveHeightTransfer(), 2);
    noHeight.ExpectUntouched();
}

TEST(Helmert, PlanSimilarity)
{
    StationT scaled(TARGETS);
    ASSERT_EQ(scaled.SolveHelmert(7), 7);
    ExpectPlace(scaled.m_station1, scaled.m_setup1, 434512.34645, 5812398.76537, 0.73214870);
    EXPECT_NEAR(scaled.m_dScale, 0.99999742, 1e-8);
    EXPECT_NEAR(scaled.m_station1.GetQuality().GetVariance(0), 8.47892e-07, 1e-10);
    // The east residuals add up to 0.00001 and the north ones to 0, as in a fit with equal weights
    // and a free shift.
    const double residuals[][2] = {
        {0.00062, -0.00041}, {0.00013, 0.00008}, {-0.00083, -0.00041}, {0.00133, 0.00051}, {-0.00124, 0.00023}};
    for (int i = 0; i < 5; ++i) {
        EXPECT_NEAR(scaled.m_east[i], residuals[i][0], 1e-5);
        EXPECT_NEAR(scaled.m_north[i], residuals[i][1], 1e-5);
        EXPECT_EQ(scaled.m_height[i].value, KEPT);
    }

    StationT plain(TARGETS);
    ASSERT_EQ(plain.SolveHelmert(3), 7);
    ExpectPlace(plain.m_station1, plain.m_setup1, 434512.34640, 5812398.76529, 0.73214870);
    // Written as 1 although no scale was asked for, not left at KEPT.
    EXPECT_EQ(plain.m_dScale, 1.0);
    EXPECT_NEAR(plain.m_station1.GetQuality().GetVariance(1), -1.95976e-08, 1e-11);
    EXPECT_NEAR(plain.m_setup1.GetOrientationSigma(), 6.05416e-06, 1e-9);
}

TEST(Helmert, HeightAlone)
{
    StationT station(TARGETS);
    // Flag 8 by itself computes the height and leaves plan, orientation and scale as they were.
    ASSERT_EQ(station.SolveHelmert(8, 0), 7);
    EXPECT_NEAR(station.m_station1.GetHeight(), 187.431527, 1e-6);
    EXPECT_NEAR(station.m_station1.GetQuality().GetVariance(5), 2.43993e-07, 1e-11);
    EXPECT_EQ(station.m_station1.GetEasting(), 1000.0);
    EXPECT_EQ(station.m_setup1.GetOrientation(), OLD_ORIENTATION);
    EXPECT_EQ(station.m_dScale, KEPT);
    EXPECT_EQ(station.m_east[0], KEPT);
    ASSERT_EQ(station.SolveHelmert(8, 1), 7);
    // The other weighting moves the height by 0.1 mm, to the value SolveHeightTransfer finds.
    EXPECT_NEAR(station.m_station1.GetHeight(), 187.431432, 1e-6);
}
