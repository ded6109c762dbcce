/*
 * Stores projections of points as results in the job and reads their fields back as text. The
 * container is passed by reference: the first StoreResultRecord creates it, and a later call with
 * the same reference adds to it, so both points end up under one container.
 */
#include "PCC_DbPointResultAccessor.h"

#include "ODM_DbPointResult.h"
#include "PCC_ProjectionData.h"
#include "SDI_Position.h"
#include "TST_ExpectedReport.h"
#include "TST_Job.h"

#include <limits>

namespace {

class PointResultTest : public TST::JobTestC {
protected:
    static ODM::DbTechnicalPointRefC StorePoint(const StringC& id)
    {
        return ODM::DbTechnicalPointC::Create(GetJob(), ODM::DbAbstractPointC::Create(GetJob(), id), SDI::PositionC());
    }

    static std::string GetFields(const ODM::DbPointResultRefC& result)
    {
        std::string fields;
        std::string key;
        ODM::DbVariantC value;
        // GetField returns false past the last field, which ends the loop. Each field leaves a
        // trailing space, which the expected texts have too.
        for (int i = 0; result->GetGenericResult()->GetField(i, key, value); ++i) {
            fields += key + "=" + value.GetStringVal() + " ";
        }
        return fields;
    }
};

PCC::ProjectionData MakeProjection()
{
    PCC::ProjectionData projection;
    projection.Distance = -0.25;
    projection.ProjectionX = 1.5;
    projection.ProjectionY = 2.5;
    projection.ProjectionZ = 3.5;
    return projection;
}

TEST_F(PointResultTest, StoresWhatIsSetUnderOneContainer)
{
    ODM::DbApplicationRefC container;
    PCC::StoreResultRecord(container, MakeProjection(), StorePoint("1"));
    ASSERT_TRUE(container.IsInDB());
    EXPECT_EQ(container->GetName(), StringC("TessellonResults"));
    EXPECT_EQ(container->GetApplType(), 15035);
    EXPECT_EQ(container->GetKind(), 1);

    auto onRoad = MakeProjection();
    onRoad.Chainage = 120.5;
    onRoad.OffsetHz = -4.0;
    // A NaN counts as not set, so OffsetVt gets no field, just like the chainage and offsets of
    // the first point, which were never assigned.
    onRoad.OffsetVt = std::numeric_limits<double>::quiet_NaN();
    const auto second = StorePoint("2");
    PCC::StoreResultRecord(container, onRoad, second);

    EXPECT_EQ(ODM::DbApplicationExtentC(GetJob()).Count(), 1);
    auto results = container->GetPointResults().Query();
    EXPECT_EQ(GetFields(results.Get()), "Distance=-0.25 ProjectionX=1.5 ProjectionY=2.5 ProjectionZ=3.5 ");
    results.Next();
    EXPECT_EQ(GetFields(results.Get()),
              "Distance=-0.25 ProjectionX=1.5 ProjectionY=2.5 ProjectionZ=3.5 Chainage=120.5 OffsetHz=-4 ");
    EXPECT_STREQ(results.Get()->GetRoleName(), "Projection");
    EXPECT_STREQ(results.Get()->GetGenericResult()->GetTypeName(), "PointResult");
    EXPECT_TRUE(results.Get()->GetTechnicalPoint() == second);
}

TEST_F(PointResultTest, WritesNoFieldWithoutADistance)
{
    const TST::ExpectedReportC report("projection.IsValid()");
    auto projection = MakeProjection();
    // Without a distance the projection is invalid: the report is raised, and the result record is
    // still created, but without fields.
    projection.Distance = PCC::NOT_SET;
    ODM::DbApplicationRefC container;
    PCC::StoreResultRecord(container, projection, StorePoint("1"));
    EXPECT_EQ(GetFields(container->GetPointResults().Query().Get()), "");
}

}  // namespace
