/*
 * Checks which stored points a TechnicalPointSearcher assigns to the prisms that were sighted.
 * Store fills the job with points of one class, Search turns prism positions into angles and
 * distances from a made-up station, runs the searcher and folds its answer into one string. The
 * tests compare that string, so its format is part of what they expect. Points have to be stored
 * before Search runs, since both work on the job that GetJob returns.
 */
#include "GUIEx_ProgressDialog.h"
#include "ODM_DbApplication.h"
#include "PWZ_TechnicalPointSearcher.h"
#include "TST_Screen.h"

#include <algorithm>
#include <cmath>
#include <random>

namespace PWZ {
namespace {

using PointsT = std::vector<PointC>;

/// The job that is measured into lends the known points, too.
class TechnicalPointSearcherTest : public TST::ScreenTestC {
protected:
    /// As ids with a number behind them.
    static void Store(const std::string& id, int coordinateClass, const PointsT& points,
                      const ODM::DbApplicationC& application = ODM::DbApplicationC(),
                      int instruments = SDI::PositionC::IG_None)
    {
        SDI::PositionC position;
        position.SetInstrumentGroup(instruments);
        position.SetCoordinateClass(coordinateClass);
        position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric));
        for (std::size_t i = 0; i < points.size(); ++i) {
            // PointC keeps east in X and north in Y, but the position takes north first: {60, 15,
            // 103.2} goes in as 15, 60, 103.2.
            position.SetCoordinates({points[i].GetY(), points[i].GetX(), points[i].GetZ()});
            // Ids count from 1 while the vectors count from 0, so many[3] is expected back as M4.
            const auto name = ODM::DbAbstractPointC::Create(GetJob(), StringC(id + std::to_string(i + 1)));
            ODM::DbTechnicalPointC::Create(GetJob(), name, position, application);
        }
    }

    /// The ids on which these prisms stand, measured from 40, 33, 99; then those that fit as well.
    static std::string Search(const PointsT& prisms)
    {
        std::vector<TechnicalPointSearcher::TargetT> reflectors;
        for (const PointC& prism : prisms) {
            const double x = prism.GetX() - 40.0, y = prism.GetY() - 33.0, z = prism.GetZ() - 99.0;
            SDI::OPTMeasDataC measurement;
            // With east as the first argument the direction runs clockwise from north. The same
            // 0.7 rad on each sight acts as a circle that isn't oriented: differences between
            // prisms hold, the directions themselves don't.
            measurement.SetHz(std::atan2(x, y) + 0.7);
            // Counted from the zenith: a prism at the station's height of 99 gives pi/2, a higher
            // one less.
            measurement.SetV(std::atan2(std::hypot(x, y), z));
            measurement.SetSlopeDistance(std::hypot(x, y, z));
            reflectors.push_back(ResectionTarget::Create());
            // The position goes in empty, so the target gets only angles and distance to tell
            // where its prism stands.
            reflectors.back()->SetMeasurement(measurement, SDI::PositionC());
        }
        GUIEx::ProgressDialog progress;
        TechnicalPointSearcher searcher;
        searcher.Search(reflectors, GetJob(), progress);
        if (searcher.GetOutcome() == MatchingSearcherC::O_SeveralWays) {
            return "in several ways";
        }
        std::vector<std::string> found;
        for (const auto& target : searcher.GetTargets()) {
            found.push_back(target.m_pTarget->GetPointId().ToUtf8());
        }
        // Makes the result independent of the order of the targets. This is an order of text, in
        // which K10 would come before K2.
        std::ranges::sort(found);
        std::string ids;
        for (const std::string& id : found) {
            ids += (ids.empty() ? "" : " ") + id;
        }
        // Rivals follow a semicolon, and without them nothing is added. An empty string therefore
        // means neither a target nor a rival.
        return ids + (searcher.GetRivals() ? "; " + searcher.GetRivals()->m_strOthers.ToUtf8() : "");
    }
};

// Works on a copy, so the caller's points stay as they are. North is never changed.
PointsT Shift(PointsT points, double east, double up)
{
    for (PointC& point : points) {
        point = {point.GetX() + east, point.GetY(), point.GetZ() + up};
    }
    return points;
}

PointsT Scatter(int count)
{
    // The fixed seed repeats the same points in each run, so expected ids such as M4 stay valid.
    std::mt19937 random(7);
    std::uniform_real_distribution<double> east(0, 100), north(0, 80), height(99, 104);
    PointsT points;
    while (static_cast<int>(points.size()) < count) {
        points.push_back({east(random), north(random), height(random)});
    }
    return points;
}

TEST_F(TechnicalPointSearcherTest, TellsKnownPointsFromMeasuredOnes)
{
    const PointsT site = {{10, 10, 101}, {60, 15, 103.2}, {30, 70, 99.5}};
    // The targets below sit about 0.15 east of these and 1.5 above, but not evenly: the first is
    // 1.52 higher, the third 1.49. So prisms on them fit the columns only to about a centimetre or
    // two, and the measured targets exactly.
    const PointsT columns = {{12, 12, 100}, {18, 12, 100}, {25, 12, 100}, {25, 20, 100}};
    const PointsT targets = {
        {12.15, 12.004, 101.52}, {18.153, 12.02, 101.5}, {25.148, 11.987, 101.49}, {25.151, 20.015, 101.51}};
    // The site with errors of up to 5 mm in a coordinate, unlike the exact copies that the other
    // cases start from.
    const PointsT survey = {{10.004, 9.997, 101}, {59.997, 15.002, 103.203}, {30, 69.995, 99.498}};
    const PointsT again = Shift({site[0]}, 0.004, 0);
    const PointsT moved = Shift({site[0]}, 0.04, 0);
    const PointsT built = Shift({site[0], site[1]}, 0.025, 0);
    const PointsT many = Scatter(150);
    const PointsT level = {{10, 10, 101}, {60, 15, 101.15}};
    // Turned by half about 25, 20 this rectangle falls onto itself. The station at 40, 33 then
    // fits no better than one at 10, 7, and no answer can be preferred.
    const PointsT corners = {{10, 10, 100}, {40, 10, 100}, {40, 30, 100}, {10, 30, 100}};
    PointsT pegs;
    for (int i = 0; i < 24; ++i) {
        // Four rows of six, 5 m apart: i = 7 gives 5, 5. So regular a grid offers many similar
        // distances to confuse the search.
        pegs.push_back({5.0 * (i % 6), 5.0 * (i / 6), 100});
    }
    const struct {
        const char* m_szName;
        PointsT m_known;
        PointsT m_measured;
        PointsT m_prisms;
        // In "K1 K2; M1, K2" the search settled on K1 and K2, and M1 with K2 would fit as well.
        // There the first prism is 25 mm off K1; with a third point to compare and 4 cm, M1 itself
        // is chosen.
        const char* m_szFound;
    } cases[] = {
        {"two among many others", site, many, {site[0], site[1]}, "K1 K2"},
        {"and somebody's prism", site, many, {site[0], site[1], {52, 44, 100.7}}, "K1 K2"},
        {"one of them and two measured ones", site, many, {site[0], many[3], many[4]}, "K1 M4 M5"},
        {"the tripod had moved", site, Shift(site, 0.008, 0), site, "K1 K2 K3"},
        {"and known points have errors", survey, Shift(site, 0.015, 0), site, "K1 K2 K3; M1, M2, M3"},
        {"somebody had pushed it", site, Shift(site, 0.07, 0), site, "K1 K2 K3; M1, M2, M3"},
        {"the prism height was forgotten", site, Shift(site, 0.002, 1.3), site, "K1 K2 K3"},
        {"one of them was measured 4 mm off, as now", site, again, {again[0], site[1], site[2]}, "K1 K2 K3"},
        {"one of them has moved, and was measured since", site, moved, {moved[0], site[1], site[2]}, "K2 K3 M1"},
        {"two that were set beside their design", site, built, {built[0], built[1]}, "K1 K2; M1, M2"},
        {"one of two has moved, and was measured since", site, built, {built[0], site[1]}, "K1 K2; M1, K2"},
        {"two of nearly the same height that were measured again", level, Shift(level, 0.002, 0), level, "K1 K2"},
        {"two prisms on them, or on what is beside them alike", site, Shift(site, 0.15, 1.5), {site[0], site[1]}, ""},
        {"corners of a rectangle", corners, {}, corners, "in several ways"},
        {"measured ones beside typed pegs", pegs, many, {many[0], many[1], many[2]}, "M1 M2 M3"},
        {"targets on columns", columns, targets, targets, "M1 M2 M3 M4"},
        {"all of them beside their columns alike", columns, Shift(columns, 0.15, 1.5), Shift(columns, 0.15, 1.5), ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        MakeJob(c.m_szName);
        Activate(c.m_szName, ABL::AppSystemInfoC::JM_MeasJob);
        // K and M tell the classes apart in the result: known points against those measured
        // before.
        Store("K", SDI::PositionC::CC_Control, c.m_known);
        Store("M", SDI::PositionC::CC_Measured, c.m_measured);
        EXPECT_EQ(Search(c.m_prisms), c.m_szFound);
    }
}

TEST_F(TechnicalPointSearcherTest, ChecksWithTheReceiverAreNoRivals)
{
    const PointsT site = {{10, 10, 101}, {60, 15, 103.2}, {30, 70, 99.5}};
    Store("K", SDI::PositionC::CC_Control, site);
    // These lie 2 cm east of the known points and 1 cm higher, in the same class as the M points
    // of the cases above. The instrument group marks them as the receiver's, and no rivals may be
    // listed.
    Store("G", SDI::PositionC::CC_Measured, Shift(site, 0.02, 0.01), {}, SDI::PositionC::IG_GNSS);
    EXPECT_EQ(Search(site), "K1 K2 K3");
}

/// Its class is that of a known point.
TEST_F(TechnicalPointSearcherTest, NoPrismStandsInAColumn)
{
    using ApplicationT = ODM::DbApplicationC;
    const auto girderon = ApplicationT::Create(GetJob(), L"", ApplicationT::RK_TotalStation, ApplicationT::AT_Girderon);
    const PointsT centres = {{12, 12, 100}, {18, 12, 100}, {25, 12, 100}, {25, 20, 100}};
    const PointsT targets = Shift(centres, 0.15, 1.5);
    // The same places as the columns in the table above, where targets 0.15 beside and 1.5 above
    // them gave an empty result. Here the centres carry the Girderon record, and the measured
    // targets must win without rivals.
    Store("C", SDI::PositionC::CC_Control, centres, *girderon);
    Store("T", SDI::PositionC::CC_Measured, targets);
    EXPECT_EQ(Search(targets), "T1 T2 T3 T4");
}

}  // namespace
}  // namespace PWZ
