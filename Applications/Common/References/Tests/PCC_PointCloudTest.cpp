/*
 * Exercises points, the cloud that holds points, ids and scalar fields, and the iterators that
 * read one field. MakeCloud() builds a cloud in which a point may lack the field, and ReadAll()
 * empties an iterator into a vector, so that whole sequences can be compared. A value can be
 * missing in two ways that are kept apart here: the point does not carry the field, or it carries
 * PCC::NOT_SET.
 */
#include "GMAT_Vector.h"
#include "PCC_JoinScalarIterator.h"
#include "PCC_VectorPointCloud.h"
#include "TST_ExpectedReport.h"

#include <gtest/gtest.h>
#include <limits>

namespace {

constexpr int FIELD = 0;
constexpr int OTHER_FIELD = 8;

/// One point for each value; those without a value don't carry the field.
PCC::VectorPointCloud MakeCloud(const std::vector<std::optional<double>>& values)
{
    PCC::VectorPointCloud cloud;
    for (unsigned i = 0; i < values.size(); ++i) {
        // x repeats the index, so that x tells which point an iterator stands on.
        cloud.AddPoint({1.0 * i, 2.0, 3.0});
        if (values[i]) {
            cloud.AddScalar(i, {FIELD, *values[i]});
        }
    }
    return cloud;
}

std::vector<double> ReadAll(PCC::ScalarIteratorI& iterator)
{
    std::vector<double> values;
    // An iterator stands on its first value from the start, so the value is read before Next() is
    // called. Without values there is nothing to stand on, hence the count first.
    if (iterator.GetTotalCount() > 0) {
        do {
            values.push_back(iterator.GetValue());
        } while (iterator.Next());
    }
    return values;
}

TEST(Point, NormalizesAndKeepsTheDirectionOfNothingApart)
{
    PCC::Point vector{3, 0, 4};
    EXPECT_DOUBLE_EQ(vector.Normalize(), 5);
    EXPECT_TRUE(vector.IsEqual({0.6, 0, 0.8}, 1e-15));

    PCC::Point nothing;
    EXPECT_EQ(nothing.Normalize(), 0);
    // A length of 0 leaves no direction. EXPECT_EQ would fail on the NaN that 0/0 gives.
    EXPECT_EQ(nothing.y, GMAT::NULL_VECTOR3.GetY());
}

TEST(Point, SensorsHoldTheNorthingFirst)
{
    const PCC::Point point{600000.25, 5200000.5, 412.75};
    EXPECT_EQ(point.ToSensorPoint().GetNorthing(), 5200000.5);
    EXPECT_TRUE(PCC::Point::FromSensorPoint(point.ToSensorPoint()).IsEqual(point, 1e-12));
}

TEST(Point, KnowsWhatIsNotSet)
{
    EXPECT_TRUE(PCC::IsUndefined(std::numeric_limits<double>::max()));
    EXPECT_TRUE(PCC::IsUndefined(std::numeric_limits<double>::quiet_NaN()));
    EXPECT_FALSE(PCC::IsUndefined(-std::numeric_limits<double>::max()));
    // Size alone does not make a value undefined: 1e308 is close to the largest double and still
    // counts.
    EXPECT_FALSE(PCC::IsUndefined(1e308));
}

TEST(VectorPointCloud, GivesTheValuesOfPointsThatCarryAField)
{
    const struct {
        const char* m_szName;
        std::vector<std::optional<double>> m_values;
        std::vector<double> m_expected;
    } cases[] = {
        {"all", {1.0, 2.0}, {1.0, 2.0}},
        {"not the second and third", {1.0, {}, {}, 4.0, 5.0}, {1.0, 4.0, 5.0}},
        {"neither first nor last", {{}, 2.0, {}}, {2.0}},
        {"none", {{}, {}}, {}},
        {"no points", {}, {}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        const auto cloud = MakeCloud(c.m_values);
        const auto iterator = cloud.CreateScalarIterator(FIELD);
        EXPECT_EQ(ReadAll(*iterator), c.m_expected);
        // At the end Next() keeps answering false; a second run needs Reset().
        EXPECT_FALSE(iterator->Next());
        iterator->Reset();
        EXPECT_EQ(ReadAll(*iterator), c.m_expected);
        EXPECT_EQ(cloud.GetScalarCount(FIELD), c.m_expected.size());
        EXPECT_EQ(cloud.HasScalarField(FIELD), !c.m_expected.empty());
    }
}

TEST(VectorPointCloud, WorksOnTheFirstOfTwoEqualFields)
{
    auto cloud = MakeCloud({1.0});
    cloud.AddScalar(0, {OTHER_FIELD, 7.0});
    cloud.AddScalar(0, {FIELD, 2.0});
    // Point 0 was given FIELD twice, as 1.0 and 2.0. Writing and reading must meet at the same
    // entry, and the point counts once.
    cloud.SetScalar(FIELD, 0, 3.0);
    EXPECT_EQ(cloud.GetScalar(FIELD, 0), 3.0);
    EXPECT_EQ(cloud.GetScalarCount(FIELD), 1U);

    cloud.RemoveScalarField(FIELD);
    // Were one of the two entries left, the field would still be found.
    EXPECT_FALSE(cloud.HasScalarField(FIELD));
    EXPECT_EQ(cloud.GetScalar(OTHER_FIELD, 0), 7.0);
}

TEST(VectorPointCloud, NeverTakesAMissingDistanceForOne)
{
    auto cloud = MakeCloud({1.0, PCC::NOT_SET, {}, -4.0});
    cloud.NegateScalarField(FIELD);
    cloud.OffsetScalarField(FIELD, 0.5);
    // 1.0 becomes -1.0 + 0.5 = -0.5 and -4.0 becomes 4.5. NOT_SET comes through both steps as it
    // was.
    EXPECT_EQ(ReadAll(*cloud.CreateScalarIterator(FIELD)), (std::vector<double>{-0.5, PCC::NOT_SET, 4.5}));
}

TEST(VectorPointCloud, KeepsPointsAndIdsWithoutTheirResults)
{
    auto cloud = MakeCloud({1.0, 2.0});
    cloud.AddId(17);
    cloud.AddId(18);
    cloud.AddId(18);
    cloud.ClearScalars();
    EXPECT_EQ(cloud.GetScalarCount(FIELD), 0U);
    EXPECT_EQ(cloud.GetPointCount(), 2U);
    // 18 was added at 1 and again at 2; the first place counts.
    EXPECT_EQ(cloud.FindId(18), 1);
    EXPECT_EQ(cloud.FindId(19), -1);

    const auto iterator = cloud.CreatePointIterator();
    EXPECT_EQ(iterator->GetCurrent().x, 0.0);
    ASSERT_TRUE(iterator->Next());
    EXPECT_EQ(iterator->GetCurrent().x, 1.0);
    EXPECT_FALSE(iterator->Next());

    cloud.Clear();
    EXPECT_EQ(cloud.GetPointCount() + cloud.GetIdCount(), 0U);
}

TEST(VectorPointCloud, RefusesValuesOfNoPoint)
{
    auto cloud = MakeCloud({1.0});
    const TST::ExpectedReportC report("pointIndex < m_scalars.size()");
    cloud.AddScalar(static_cast<unsigned>(-1), {FIELD, 1.0});
    EXPECT_TRUE(PCC::IsUndefined(cloud.GetScalar(FIELD, 1)));
}

TEST(JoinScalarIterator, RunsThroughTwoCloudsAsOftenAsAsked)
{
    const auto first = MakeCloud({1.0, 2.0});
    const auto second = MakeCloud({{}, 3.0, 4.0});
    PCC::JoinScalarIterator iterator(first.CreateScalarIterator(FIELD), second.CreateScalarIterator(FIELD));
    const std::vector<double> expected{1, 2, 3, 4};
    EXPECT_EQ(iterator.GetTotalCount(), 4U);
    EXPECT_EQ(ReadAll(iterator), expected);
    // Both inner iterators have to go back, or the second run would miss values.
    iterator.Reset();
    EXPECT_EQ(ReadAll(iterator), expected);
}

}  // namespace
