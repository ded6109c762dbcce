/*
 * Checks the command that takes the radius or the centre of an arc selected on the map into the
 * items of a primitive builder. The tests store lines in the job, select them and call Run(),
 * which executes the command only if it says that it can; false may therefore come from either
 * step. The expected values follow from the arc that StoreArc() builds.
 */
#include "GMP_CircularArc.h"
#include "GMP_Line.h"
#include "GMP_Polycurve.h"
#include "GSV_GeospatialViewCtrl.h"
#include "ODM_DbFeature.h"
#include "PCC_CircleFromArcCommand.h"
#include "PCC_PrimitiveBuilderModel.h"
#include "PCC_ReferenceScreenTest.h"

namespace {

/// A builder's model as for a cone, and a map.
class CircleFromArcTest : public ReferenceScreenTest {
protected:
    CircleFromArcTest()
    {
        m_holder.SetModel(m_pBuilder);
        m_pBuilder->SetJob(m_pModel->m_JobHelper);
        // The tests address the three points as items 2 to 4 and the two distances as items 50 and
        // 51.
        for (int i = 0; i < 3; ++i) {
            m_pBuilder->AddPointItem("");
        }
        m_pBuilder->AddDistanceItem();
        m_pBuilder->AddDistanceItem();
        m_pBuilder->SetSelectedItemId(2);
    }

    /// A quarter circle to the left around a place 5 m above its start and below its end.
    static ODM::DbFeatureRefC StoreArc(const StringC& name, double x, double y, double radius)
    {
        GMP::CircularArcC arc;
        // The centre is given no height. The tests expect the mean of both ends for it, (100 +
        // 110) / 2 = 105.
        arc.Create({x + radius, y, 100}, {x, y + radius, 110}, {x, y, GMP::UNDEFINED}, false);
        return StoreLine(name, arc);
    }
    static ODM::DbFeatureRefC StoreLine(const StringC& name, const GMP::SegmentC& segment)
    {
        GMP::RefCountPtrC<GMP::Polyline2DC> line(new GMP::Polyline2DC);
        line->AddSegment(segment);
        return ODM::DbFeatureC::Create(GetJob(), name, line);
    }

    void Select(GSV::ObjectTypeT type, unsigned id) { m_map.GetSelection()->Select({GetJob(), type, id}); }

    bool Run(bool useRadius)
    {
        PCC::CircleFromArcCommand command(useRadius);
        command.SetModel(m_pBuilder);
        command.SetGsvCtrl(&m_map);
        return command.CanExecute() && command.Execute();
    }

    PCC::PrimitiveBuilderModel* m_pBuilder = new PCC::PrimitiveBuilderModel;
    GUI::ModelHandlerC m_holder;
    GSV::GeospatialViewCtrlC m_map;
};

TEST_F(CircleFromArcTest, TheRadiusGoesToTheSelectedEnd)
{
    const auto arc = StoreArc("Pipe", 600100, 5200100, 7.5);
    // The selected item, then the index of the distance that should get the radius: point 3 leads
    // to the second distance, points 2 and 4 to the first, and a distance to itself.
    const std::pair<int, int> cases[] = {{2, 0}, {3, 1}, {4, 0}, {50, 0}, {51, 1}};
    for (const auto& [selected, target] : cases) {
        SCOPED_TRACE(selected);
        // Both are set back in each round, so that the distance not meant can be seen to keep its
        // 1.0.
        m_pBuilder->SetItemDistance(50, 1.0);
        m_pBuilder->SetItemDistance(51, 1.0);
        m_pBuilder->SetSelectedItemId(selected);
        Select(GSV::OT_Line, arc.GetUniqueId());
        EXPECT_TRUE(Run(true));
        EXPECT_NEAR(m_pBuilder->GetDistance(target), 7.5, 1e-9);
        EXPECT_EQ(m_pBuilder->GetDistance(1 - target), 1.0);
    }
}

TEST_F(CircleFromArcTest, TheCentreBecomesAJobPoint)
{
    const auto first = StoreArc("AXIS_TUNNEL_01", 600100, 5200100, 10);
    const auto second = StoreArc("AXIS_TUNNEL_02", 600200, 5200100, 10);
    const auto points = ODM::DbTechnicalPointExtentC(GetJob());
    const int before = points.Count();
    // The first arc comes again at the end: its centre must be found and used again, so three runs
    // add two points.
    for (const auto& arc : {first, second, first}) {
        Select(GSV::OT_Line, arc.GetUniqueId());
        EXPECT_TRUE(Run(false));
    }
    EXPECT_EQ(points.Count(), before + 2);
    // Names end at 16 characters. AXIS_TUNNEL_01 with _CT would have 17, so it loses its last
    // digit; AXIS_TUNNEL_02 would then get the same name, and one more character makes way for the
    // 2.
    const struct {
        const char* m_szName;
        double x;
    } expected[] = {{"AXIS_TUNNEL_0_CT", 600100}, {"AXIS_TUNNEL__CT2", 600200}, {"AXIS_TUNNEL_0_CT", 600100}};
    for (int i = 0; i < 3; ++i) {
        // The items are filled one after the other from item 2, although the test selects none in
        // between: the command moves the selection on.
        const PCC::ItemPoint& item = m_pBuilder->GetItemPoint(2 + i);
        EXPECT_EQ(item.name, StringC(expected[i].m_szName));
        EXPECT_NEAR(item.point->GetX(), expected[i].x, 1e-6);
        EXPECT_NEAR(item.point->GetY(), 5200100, 1e-6);
        EXPECT_NEAR(item.point->GetZ(), 105, 1e-6);
    }
}

TEST_F(CircleFromArcTest, OnlyOneLineThatBeginsWithAnArcWillDo)
{
    const auto arc = StoreArc("A", 600100, 5200100, 10);  // as a point is called
    const auto straight = StoreLine("Wall", GMP::LineC({600000, 5200000, 0}, {600010, 5200000, 0}));
    EXPECT_FALSE(Run(true));
    Select(GSV::OT_Line, straight.GetUniqueId());
    EXPECT_FALSE(Run(true));
    // The point shares its name with the arc, so the command has to tell them apart by the type
    // selected.
    Select(GSV::OT_Point, ODM::DbTechnicalPointC::Find(GetJob(), "A").GetUniqueId());
    EXPECT_FALSE(Run(true));
    // The point stays selected and the arc joins it: an arc that would do alone is refused as one
    // of two.
    m_map.GetSelection()->SetMultiSelectionMode(true);
    Select(GSV::OT_Line, arc.GetUniqueId());
    EXPECT_FALSE(Run(true));
}

}  // namespace
