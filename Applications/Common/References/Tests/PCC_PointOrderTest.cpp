/*
 * Checks how points are ordered in a plane and along a line, the centroid, and the functions that
 * build axes, frames and polar points. The ordering functions and the completion of a basis change
 * the vector they are given, which is then compared as a whole by ExpectPoints(). x runs east, y
 * north and z up.
 */
#include "GMATEx_Transformations.h"
#include "PCC_ReferenceTest.h"
#include "TST_ExpectedReport.h"

#include <numbers>

namespace {

using PCC::Point;

void ExpectPoints(const std::vector<Point>& points, const std::vector<Point>& expected)
{
    // Ends this function on different sizes, so that the loop never reads beyond the shorter
    // vector.
    ASSERT_EQ(points.size(), expected.size());
    for (size_t i = 0; i < points.size(); ++i) {
        SCOPED_TRACE(i);
        ExpectPoint(points[i], expected[i]);
    }
}

TEST(PointOrder, GoesClockwiseAsSeenFromTheNormal)
{
    // A wall that runs east, seen from the south: east is to the right.
    const Point topRight{600004, 5200000, 403}, topLeft{600000, 5200000, 403};
    const Point lowRight{600004, 5200000, 400}, lowLeft{600000, 5200000, 400};
    // topRight is there twice and comes back once: five points in, four out. The order starts at
    // the top right.
    std::vector<Point> points{lowLeft, topRight, topLeft, lowRight, topRight};
    PCC::OrderPointsInPlane({0, -1, 0}, points);
    ExpectPoints(points, {topRight, lowRight, lowLeft, topLeft});

    PCC::OrderPointsInPlane({0, 1, 0}, points);
    ExpectPoints(points, {topLeft, lowLeft, lowRight, topRight});

    // A floor from above: north is at the top.
    std::vector<Point> floor{{0, 0, 5}, {10, 0, 5}, {0, 10, 5}, {10, 10, 5}};
    PCC::OrderPointsInPlane({0, 0, 1}, floor);
    ExpectPoints(floor, {{10, 10, 5}, {10, 0, 5}, {0, 0, 5}, {0, 10, 5}});

    std::vector<Point> none;
    PCC::OrderPointsInPlane({0, 0, 1}, none);
    EXPECT_TRUE(none.empty());
}

TEST(PointOrder, TakesLeftPointsBeforeRightOnesAlongALine)
{
    std::vector<Point> points{{103, 200, 1}, {99, 200, 9}, {100, 200, 5}, {95, 200, 2}};
    // Looking north, left is west: the offsets across the line are -5, -1, 0 and 3. Heights play
    // no part, and the direction needs no unit length.
    PCC::SortAlongLine(points, {100, 200, 0}, {0, 7, 0});  // north
    ExpectPoints(points, {{95, 200, 2}, {99, 200, 9}, {100, 200, 5}, {103, 200, 1}});

    const TST::ExpectedReportC report("Normalize(line) > 1e-6");
    // A vertical line has no left or right: its horizontal part has length 0.
    PCC::SortAlongLine(points, {100, 200, 0}, {0, 0, 7});
}

TEST(PointOrder, CentroidOfNothingIsNotSet)
{
    ExpectPoint(PCC::ComputeCentroid({{1, 2, 3}, {3, 6, 9}}), {2, 4, 6});
    EXPECT_TRUE(PCC::IsUndefined(PCC::ComputeCentroid({}).x));
    EXPECT_FALSE(PCC::IsSamePoint({0, 0, 0}, {0.001, 0, 0}));
}

TEST(Transformations, CompleteABasisAndTellHowSoundItWas)
{
    struct CaseT {
        std::vector<Point> m_basis, m_expected;
        double m_dQuality;
    };
    const CaseT cases[] = {
        {{{0, 0, 1}}, {{0, 0, 1}, {0, 1, 0}, {-1, 0, 0}}, 1},
        {{{1, 0, 0}}, {{1, 0, 0}, {0, 0, 1}, {0, -1, 0}}, 1},
        {{{0, 0, 0.0005}}, {{0, 0, 1}, {0, 1, 0}, {-1, 0, 0}}, 2.5e-7},
        {{{3, 0, 0}, {5, 4, 0}}, {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}, 3},
        {{}, {}, 0},
        {{{1, 0, 0}, {1, 1, 0}, {1, 1, 1}}, {{1, 0, 0}, {1, 1, 0}, {1, 1, 1}}, 0},
    };
    for (const auto& c : cases) {
        auto basis = c.m_basis;
        // One vector gives its squared length: 0.0005 gives 2.5e-7. Of (5, 4, 0) only the part
        // across (3, 0, 0) remains, and the third axis is the first cross the second. An empty
        // basis and a full one stay as they are and give 0.
        EXPECT_NEAR(GMATEx::ComputeOrthogonalComplement(basis), c.m_dQuality, 1e-15);
        ExpectPoints(basis, c.m_expected);
    }
    std::vector<Point> parallel{{1, 2, 3}, {2, 4, 6}};
    EXPECT_NEAR(GMATEx::ComputeOrthogonalComplement(parallel), 0, 1e-12);
}

TEST(Transformations, LookFromTheEyeToTheTarget)
{
    const auto frame = GMATEx::MakeLocalFrame({100, 200, 10}, {100, 201, 10}, {0, 0, 1});
    // The origin is the second point and z runs back to the first: the offset (3, -1, 2) is 3
    // right, 2 up and 1 back.
    ExpectPoint(GMATEx::TransformPoint(frame, {103, 200, 12}), {3, 2, 1});
    // The right factor acts first, so SwapYZ() turns (3, 2, 1) into (3, 1, 2).
    const auto swapped = GMATEx::Multiply(GMATEx::SwapYZ(), frame);
    ExpectPoint(GMATEx::TransformPoint(swapped, {103, 200, 12}), {3, 1, 2});

    const TST::ExpectedReportC report("Normalize(z) > 1e-6");
    GMATEx::MakeLocalFrame({1, 1, 1}, {1, 1, 1}, {0, 0, 1});
}

TEST(Transformations, BearingsRunClockwiseFromNorth)
{
    ExpectPoint(PCC::PolarPoint({100, 200, 5}, 10, std::numbers::pi / 2), {110, 200, 5});
    ExpectPoint(PCC::PolarPoint({100, 200, 5}, 10, 0), {100, 210, 5});
}

}  // namespace
