/*
 * Checks how tubes, circles and profiles are drawn as outlines in the cross section, and how the
 * drawer marks a composite at a measured point outside of that view. The fixture sets up a local
 * frame in CENTRE, so a point that At makes from along, right and up comes out with right as
 * easting, up as height and 0 as northing. The tests build references, pass them to the one
 * m_drawer and compare the items on the canvas or the projected segments. The drawer needs a
 * canvas with a selected layer and reports when there is none.
 */
#include "GMATEx_Transformations.h"
#include "GMP_CircularArc.h"
#include "GMP_Line.h"
#include "GMP_MultipointCurve.h"
#include "PCC_CanvasTest.h"
#include "PCC_Circle3D.h"
#include "PCC_HollowCylinder.h"
#include "PCC_Profiles.h"
#include "PCC_ReferenceComposite.h"
#include "PCC_ReferenceDrawerFactory.h"
#include "PCC_SectionOutlineDrawer.h"
#include "TST_ExpectedReport.h"

namespace {

using PCC::Point;

constexpr Point CENTRE{600000, 5200000, 400};
constexpr Point EAST{1, 0, 0};

// Looking east, right is south, hence the minus: At(0, 5, 0) has a y of 5199995.
Point At(double along, double right, double up)
{
    return {CENTRE.x + along, CENTRE.y - right, CENTRE.z + up};
}

/// A section across a tunnel that runs east, seen in that direction.
class SectionOutlineDrawerTest : public CanvasTestC {
protected:
    SectionOutlineDrawerTest()
    {
        m_canvas.AddLayer(PCC::CanvasLayer(m_map.GetAppDataManager(GSV::VT_CrossSection), "SecX_R", false));
        m_drawer.m_canvas = &m_canvas;
        // The frame has its origin in CENTRE and looks along EAST. Swapping Y and Z then makes up
        // the height and leaves the depth as northing, which is 0 in the plane of the section.
        m_drawer.m_transformation =
            GMATEx::Multiply(GMATEx::SwapYZ(), GMATEx::MakeLocalFrame(CENTRE, CENTRE.MoveAlong(EAST, 1), {0, 0, 1}));
    }

    ItemsT DrawOutline(PCC::ReferenceI& reference)
    {
        // Without this, items of an earlier call in the same test would be counted again.
        m_canvas.Clear();
        m_canvas.SelectLayer("SecX_R");
        m_drawer.DrawReference(&reference);
        EXPECT_EQ(GetItems(), ItemsT());
        return GetItems(GSV::VT_CrossSection);
    }
    // Takes the largest distance of a point from the origin, which is the radius for a circle
    // around CENTRE. An item without points gives 0.
    double GetWidth(unsigned item) const
    {
        const auto* items = m_map.GetAppDataManager(GSV::VT_CrossSection);
        double width = 0.0;
        for (const auto& point : GetItem(*items, items->GetItemIds().at(item)).points) {
            EXPECT_EQ(point.GetNorthing(), 0.0);
            width = std::max(width, std::hypot(point.GetEasting(), point.GetHeight()));
        }
        return width;
    }

    PCC::SectionOutlineDrawer m_drawer;
};

std::shared_ptr<PCC::HollowCylinder> MakeTube(const Point& from, const Point& to)
{
    auto tube = std::make_shared<PCC::HollowCylinder>();
    tube->SetRadius(3);
    tube->SetInnerRadius(2);
    tube->AddPoint(from, "");
    tube->AddPoint(to, "");
    EXPECT_TRUE(tube->Calculate());
    return tube;
}

std::shared_ptr<PCC::Profiles> MakeTriangle(double right)
{
    auto profiles = std::make_shared<PCC::Profiles>();
    // The first point is repeated at the end to close the outline.
    profiles->AddProfile({At(0, right, 0), At(0, right + 1, 0), At(0, right, 2), At(0, right, 0)});
    return profiles;
}

TEST_F(SectionOutlineDrawerTest, DrawsOutlinesInThePlaneOfTheSection)
{
    EXPECT_EQ(DrawOutline(*MakeTriangle(5)), ItemsT{"polyline 0 #f7931e: 5 0 0, 6 0 0, 5 0 2, 5 0 0"});

    const auto tube = MakeTube(At(0, 0, 0), At(10, 0, 0));
    // The outer circle comes first, then the inner one.
    EXPECT_EQ(DrawOutline(*tube).size(), 2U);
    EXPECT_NEAR(GetWidth(0), 3, 1e-6);
    EXPECT_NEAR(GetWidth(1), 2, 1e-6);

    // A plain cylinder yields no outline, even with the axis and radius of the tube.
    PCC::Cylinder cylinder;
    cylinder.SetAxisAndRadius(*tube, 3);
    EXPECT_EQ(DrawOutline(cylinder), ItemsT());

    PCC::ReferenceComposite composite;
    // The two points are the corners with the smallest and the largest coordinates. As At
    // subtracts right, the larger right belongs to the first.
    composite.AddReference(std::make_shared<PCC::Circle3D>(CENTRE, EAST, 1.5), At(0, 2, -2), At(0, -2, 2));
    composite.AddReference(MakeTriangle(7), At(0, 8, 0), At(0, 7, 2));
    const ItemsT both = DrawOutline(composite);
    ASSERT_EQ(both.size(), 2U);
    EXPECT_NEAR(GetWidth(0), 1.5, 1e-6);
    EXPECT_EQ(both[1], "polyline 0 #f7931e: 7 0 0, 8 0 0, 7 0 2, 7 0 0");
}

TEST_F(SectionOutlineDrawerTest, TakesLinesAndMultipointCurves)
{
    const auto at = [](double right, double up) { return At(0, right, up).ToGmpPoint(); };
    GMP::Polyline3DC outline;
    outline.AddSegment(GMP::LineC(at(0, 0), at(1, 0)));
    GMP::CircularArcC arc;
    ASSERT_EQ(arc.Create(at(1, 0), at(2, 0), 5.0, true), S_OK);
    outline.AddSegment(arc);
    GMP::MultipointCurveC curve;
    curve.Create(at(2, 0), at(4, 0));
    curve.AddPoint(at(3, 1));
    outline.AddSegment(curve);

    // The arc is left out with a report, so of three segments two remain and the curve moves up to
    // index 1.
    const TST::ExpectedReportC report("To implement");
    const auto projected = m_drawer.ProjectPolyline(outline);
    EXPECT_EQ(report.GetCount(), 1);
    ASSERT_EQ(projected->GetSegmentCount(), 2U);
    GMP::RefCountPtrC<GMP::SegmentC> last;
    projected->GetSegment(1, last);
    GMP::Point3DC middle;
    // Index 0 is the first point between the ends, (3, 1), not the start at (2, 0).
    ASSERT_EQ(last.Cast<GMP::MultipointCurveC>()->GetPoint(0, middle), S_OK);
    EXPECT_NEAR(middle.GetX(), 3, 1e-6);
    EXPECT_NEAR(middle.GetZ(), 1, 1e-6);
}

TEST_F(SectionOutlineDrawerTest, EachPartDrawsItsOwnProjectionOfThePoint)
{
    PCC::ReferenceComposite composite;
    composite.AddReference(MakeTube(At(0, 0, 0), At(10, 0, 0)), At(0, 3, -3), At(10, -3, 3));
    composite.AddReference(MakeTube(At(4, 20, 0), At(10, 20, 0)), At(4, 23, -3), At(10, 17, 3));
    PCC::AssignDrawer(&composite, PCC::ReferenceDrawerFactory());
    // This lies 6 m along the first tube but only 2 m along the second, which starts at 4.
    const Point measured = At(6, 4, 0);
    m_drawer.DrawWithDrawer(&composite, composite.Project(measured), measured);
    // Each tube gives two circles, here the inner before the outer: item 1 is the outer one of the
    // first tube, item 2 the inner one of the second.
    ASSERT_EQ(GetItems().size(), 4U);
    ExpectCircle(1, At(6, 0, 0), EAST, 3);
    ExpectCircle(2, At(6, 20, 0), EAST, 2);

    // Without a point the projection of the whole counts: 6 m along the second is its end.
    m_canvas.Clear();
    m_drawer.DrawWithDrawer(&composite, composite.Project(measured), {PCC::NOT_SET, PCC::NOT_SET, PCC::NOT_SET});
    ExpectCircle(3, At(10, 20, 0), EAST, 3);
}

TEST_F(SectionOutlineDrawerTest, NeedsALayer)
{
    PCC::Canvas canvas;
    m_drawer.m_canvas = &canvas;
    const TST::ExpectedReportC report("GetLayerSelected() != nullptr");
    // The temporary triangle lives until the end of the statement, so the raw pointer holds during
    // the call.
    m_drawer.DrawReference(MakeTriangle(0).get());
    m_drawer.DrawWithDrawer(MakeTriangle(0).get(), {}, {});
    EXPECT_EQ(report.GetCount(), 2);
}

}  // namespace
