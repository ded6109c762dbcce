/*
 * Feeds points and radii into the plane, cylinder and cone builders, from the list or by taps on
 * the map, and compares the resulting reference with distances worked out by hand. Page 0 of the
 * screen holds the inputs, where 2, 3 and 4 take points and 50 and 51 take radii; page 1 holds the
 * map. For planes, the source in the model is set before the controller is opened, as it decides
 * which kind is built. Inputs and the tab in front come back when a builder is opened again.
 */
#include "GMP_CircularArc.h"
#include "GMP_Polycurve.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_GeospatialViewDialog.h"
#include "GUI_TabbedController.h"
#include "ODM_DbFeature.h"
#include "PCC_ConeBuilderController.h"
#include "PCC_CylinderBuilderController.h"
#include "PCC_PlaneBuilderController.h"
#include "PCC_ReferenceScreenTest.h"

namespace {

class ShapeBuilderTest : public ReferenceScreenTest {
protected:
    // Asks page 1 for its dialog, whichever tab is in front. The result is null if the active
    // controller has no tabs or that page shows another dialog, so the menu helpers below need a
    // builder screen to be active.
    static const GSV::GeospatialViewDialogC* GetMap()
    {
        auto* screen = dynamic_cast<GUI::TabbedControllerC*>(GUI::ScreenC::Instance()->GetActiveController());
        return screen == nullptr
                   ? nullptr
                   : dynamic_cast<const GSV::GeospatialViewDialogC*>(screen->GetPage(1)->GetActiveDialog());
    }

    static void ChooseFromMenu(const StringC& text)
    {
        // Entries are chosen by position, so the text is first turned into an index. A refusal is
        // not checked here; callers look at the state that results.
        const auto menu = GetMap()->GetGsvCtrl()->OpenContextMenu(0, 0);
        const auto entry = std::ranges::find(menu, text, &GSV::MenuEntryC::text);
        std::string refusal;  // as for an arc that can't be used
        GUI::ScreenC::Instance()->Act(R"([["ChooseMenuEntry", "#0", )" + std::to_string(entry - menu.begin()) + "]]",
                                      refusal);
        OS::EventLoopC::Get().ProcessPending();
    }

    static bool OffersArcs()
    {
        const auto menu = GetMap()->GetGsvCtrl()->OpenContextMenu(0, 0);
        return std::ranges::count(menu, StringC("Use radius"), &GSV::MenuEntryC::text) == 1 &&
               std::ranges::count(menu, StringC("Use centre"), &GSV::MenuEntryC::text) == 1;
    }
};

constexpr const char* CONTINUE = R"([["Key", 0]])";

TEST_F(ShapeBuilderTest, PointsFromTheListGiveThePlane)
{
    struct CaseT {
        PCC::ReferenceSourceT m_source;
        const char* m_szInput;
        PCC::Point m_probe;
        double m_dDistance;
    };
    // C is at 105, so the probe at 107 gives 2. The probe for the vertical planes is 3 m north of
    // the line through A and B; swapping the two points turns the plane round and with it the
    // sign.
    const CaseT cases[] = {
        {PCC::RS_PlaneHz, R"([["Choose", 2, "C"]])", {600050, 5200050, 107}, 2.0},
        {PCC::RS_PlaneVt, R"([["Choose", 2, "A"], ["Choose", 3, "B"]])", {600005, 5200003, 50}, -3.0},
        {PCC::RS_PlaneVt, R"([["Choose", 2, "B"], ["Choose", 3, "A"]])", {600005, 5200003, 50}, 3.0},
        // The first three points stand there already. It rises 1 : 2 to the
        // north; the probe stands 1 m above it.
        {PCC::RS_Plane, "[]", {600005, 5200005, 103.5}, 2.0 / std::sqrt(5.0)},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_source);
        m_pModel->SetReferenceSource(static_cast<unsigned char>(c.m_source));
        Open<PCC::PlaneBuilderController>();
        Act(c.m_szInput);
        Act(CONTINUE);
        EXPECT_FALSE(IsOpen());
        // For the tilted plane the height 5 m north of A is 102.5, 1 m below the probe. Measured
        // square to the slope, that is 2 / sqrt(5), about 0.894.
        EXPECT_NEAR(Measure(c.m_probe), c.m_dDistance, 1e-9);
    }
}

TEST_F(ShapeBuilderTest, AxisAndRadiiGiveCylinderAndCone)
{
    const PCC::Point probe{600005, 5200003, 104};  // 5 m from the middle of the axis
    Open<PCC::CylinderBuilderController>();
    Act(R"([["Choose", 2, "A"], ["Choose", 3, "B"], ["Enter", 50, "2.5"], ["Key", 0]])");
    EXPECT_NEAR(Measure(probe), 2.5, 1e-9);

    Open<PCC::ConeBuilderController>();
    Act(R"([["Choose", 2, "A"], ["Enter", 50, "1"], ["Choose", 3, "B"], ["Enter", 51, "3"], ["Key", 0]])");
    // Radii of 1 at A and 3 at B make 2 halfway, and 5 - 2 = 3. The deviation is thus taken square
    // to the axis, not to the sloping surface.
    EXPECT_NEAR(Measure(probe), 3.0, 1e-9);
}

TEST_F(ShapeBuilderTest, StartsAsItWasLastUsedInTheJob)
{
    const PCC::Point probe{600000, 5200005, 106};
    Open<PCC::CylinderBuilderController>();
    Act(R"([["Choose", 2, "C"], ["Choose", 3, "A"], ["Enter", 50, "0.25"], ["Key", 0]])");
    const double distance = Measure(probe);
    // Without a reference Measure returns NOT_SET, so the second distance can't be left over from
    // the first cylinder.
    m_pModel->SetReference(nullptr, "");
    Open<PCC::CylinderBuilderController>();
    Act(CONTINUE);
    EXPECT_EQ(Measure(probe), distance);
}

TEST_F(ShapeBuilderTest, WhatGivesNoShapeKeepsTheScreenAndTheReference)
{
    m_pModel->SetReferenceSource(PCC::RS_PlaneHz);
    Open<PCC::PlaneBuilderController>();
    Act(R"([["Choose", 2, "A"], ["Key", 0]])");
    const PCC::ReferenceI* before = m_pModel->GetReference();

    // Two equal points give a vertical plane no direction, and A, B, A span no plane.
    const std::pair<PCC::ReferenceSourceT, const char*> cases[] = {
        {PCC::RS_PlaneVt, R"([["Choose", 2, "A"], ["Choose", 3, "A"]])"},
        {PCC::RS_Plane, R"([["Choose", 2, "A"], ["Choose", 3, "B"], ["Choose", 4, "A"]])"},
    };
    for (const auto& [source, input] : cases) {
        SCOPED_TRACE(input);
        m_pModel->SetReferenceSource(static_cast<unsigned char>(source));
        Open<PCC::PlaneBuilderController>();
        Act(input);
        Act(CONTINUE);
        EXPECT_EQ(TakeMessages(), std::vector{8008u});
        EXPECT_TRUE(IsOpen());
        EXPECT_EQ(m_pModel->GetReference(), before);
        Act(R"([["Escape"]])");
    }
    Open<PCC::CylinderBuilderController>();
    Act(R"([["Enter", 50, ""], ["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector{8008u});
}

TEST_F(ShapeBuilderTest, APointWithoutHeightLeavesTheOneBefore)
{
    StorePoint("Flat", {600020, 5200000, GMP::UNDEFINED});
    m_pModel->SetReferenceSource(PCC::RS_PlaneHz);
    for (const char* input : {R"([["Choose", 2, "C"], ["Choose", 2, "Flat"]])",
                              R"([["Choose", 2, "C"], ["Tab", 1], ["Tap", "#0", 600020, 5200000]])"}) {
        SCOPED_TRACE(input);
        Open<PCC::PlaneBuilderController>();
        // Brings the inputs to the front, whichever tab was used last, since both cases begin with
        // a choice from the list.
        Act(R"([["Tab", 0]])");
        Act(input);
        Act(CONTINUE);
        EXPECT_FALSE(IsOpen());
        EXPECT_NEAR(Measure({600050, 5200050, 107}), 2.0, 1e-9);
    }
}

TEST_F(ShapeBuilderTest, APointOfAPlanHasTheHeightThatWasMeasuredThere)
{
    const auto flat = StorePoint("Flat", {600020, 5200000, GMP::UNDEFINED});
    // D lies 3 mm east of Flat at height 103. Its position is stored once more under the abstract
    // point of Flat, as a measurement, so that point now has one position without height and one
    // with. The plane then lies at 103, and 107 - 103 = 4.
    SDI::PositionC measured = StorePoint("D", {600020.003, 5200000, 103})->GetPosition();
    measured.SetCoordinateClass(SDI::PositionC::CC_Measured);
    ODM::DbTechnicalPointC::Create(GetJob(), flat->GetAbstractPoint(), measured);
    m_pModel->SetReferenceSource(PCC::RS_PlaneHz);
    Open<PCC::PlaneBuilderController>();
    Act(R"([["Choose", 2, "Flat"]])");
    Act(CONTINUE);
    EXPECT_NEAR(Measure({600050, 5200050, 107}), 4.0, 1e-9);
}

TEST_F(ShapeBuilderTest, ACorrectedPointReachesTheShape)
{
    m_pModel->SetReferenceSource(PCC::RS_PlaneHz);
    Open<PCC::PlaneBuilderController>();
    Act(R"([["Choose", 2, "C"]])");
    const auto point = ODM::DbTechnicalPointC::Find(GetJob(), "C");
    SDI::PositionC position = point->GetPosition();
    // C rises from 105 to 115 after it was chosen but before the confirmation. A copy taken at the
    // choice would give 117 - 105 = 12 instead of 2.
    position.SetCoordinates(PCC::Point{600000, 5200010, 115}.ToSensorPoint());
    point->SetPosition(position);
    Act(CONTINUE);
    EXPECT_NEAR(Measure({600050, 5200050, 117}), 2.0, 1e-9);
}

TEST_F(ShapeBuilderTest, TheShapeStandsOnThePointWhateverIsMeasuredThere)
{
    const auto typed = ODM::DbTechnicalPointC::Find(GetJob(), "C");
    SDI::PositionC position = typed->GetPosition();
    position.SetCoordinates(PCC::Point{600000, 5200010, 105.04}.ToSensorPoint());
    position.SetCoordinateClass(SDI::PositionC::CC_Measured);
    ODM::DbTechnicalPointC::Create(GetJob(), typed->GetAbstractPoint(), position);
    m_pModel->SetReferenceSource(PCC::RS_PlaneHz);
    Open<PCC::PlaneBuilderController>();
    Act(R"([["Tab", 1], ["Tap", "#0", 600000, 5200010]])");
    Act(CONTINUE);
    EXPECT_NEAR(Measure({600050, 5200050, 107}), 2.0, 1e-9);

    // With the control position at 105 gone, the input falls back on the measured one of the same
    // abstract point: 107 - 105.04 = 1.96.
    typed->Delete();
    Open<PCC::PlaneBuilderController>();
    Act(CONTINUE);
    EXPECT_NEAR(Measure({600050, 5200050, 107}), 1.96, 1e-9) << "of another point";
}

TEST_F(ShapeBuilderTest, TapsOnTheMapFillOneInputAfterTheOther)
{
    const PCC::Point probe{600005, 5200003, 50};
    m_pModel->SetReferenceSource(PCC::RS_PlaneVt);
    Open<PCC::PlaneBuilderController>();
    Act(R"([["Tab", 1], ["Tap", "#0", 600010, 5200000], ["Tap", "#0", 600000, 5200000]])");
    Act(CONTINUE);
    // B was tapped first and A second, hence 3 and not the -3 of A to B.
    EXPECT_NEAR(Measure(probe), 3.0, 1e-9);

    // The map is in front again. The third tap is for the first input.
    Open<PCC::PlaneBuilderController>();
    Act(R"([["Tap", "#0", 600000, 5200000], ["Tap", "#0", 600010, 5200000], ["Tap", "#0", 600000, 5200010]])");
    Act(CONTINUE);
    // C has replaced A in the first input, and the line from C to B runs through the probe. Had
    // the third tap been ignored, the plane through A and B would be 5 m away.
    EXPECT_NEAR(Measure({600005, 5200005, 50}), 0.0, 1e-9);
}

TEST_F(ShapeBuilderTest, ARadiusTypedBetweenTheTapsChangesNothing)
{
    m_pModel->SetReferenceSource(PCC::RS_Cylinder);
    Open<PCC::CylinderBuilderController>();
    Act(R"([["Tab", 1], ["Tap", "#0", 600000, 5200010], ["Tab", 0], ["Enter", 50, "0.5"]])");
    Act(R"([["Tab", 1], ["Tap", "#0", 600000, 5200000], ["Tab", 0]])");
    // Typing a radius in between must neither advance nor reset the turn of the inputs, so the
    // second tap still lands in the second one.
    EXPECT_EQ(GetText(2), "C");
    EXPECT_EQ(GetText(3), "A");
}

TEST_F(ShapeBuilderTest, TheMapShowsTheShapeAndThePointOfTheSelectedInput)
{
    m_pModel->SetReferenceSource(PCC::RS_PlaneVt);
    Open<PCC::PlaneBuilderController>();
    const GSV::GeospatialViewDialogC* map = GetMap();
    ASSERT_NE(map, nullptr);
    const auto isMarked = [&](const char* id) {
        const unsigned point = ODM::DbTechnicalPointC::Find(GetJob(), id).GetUniqueId();
        return map->GetSelection()->IsSelected({GetJob(), GSV::OT_Point, point});
    };
    EXPECT_TRUE(isMarked("A"));
    // Selecting an input is enough to move the mark; its point doesn't have to change.
    Act(R"([["Focus", 3]])");
    EXPECT_TRUE(isMarked("B"));
    Act(R"([["Choose", 3, "C"]])");
    EXPECT_TRUE(isMarked("C"));
    EXPECT_FALSE(map->GetGsvCtrl()->GetAppDataManager()->GetItemIds().empty());
}

TEST_F(ShapeBuilderTest, TheMenuOfTheMapIsForTheTappedPoint)
{
    m_pModel->SetReferenceSource(PCC::RS_PlaneVt);
    Open<PCC::PlaneBuilderController>();
    Act(R"([["Tab", 1], ["Tap", "#0", 600000, 5200010]])");
    // The tap has put C into the first input and moved on to the second, which holds B. The menu
    // has to act on C all the same.
    ChooseFromMenu("Edit point");
    Act(R"([["Escape"]])");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    ChooseFromMenu("Delete point");
    EXPECT_TRUE(ODM::DbTechnicalPointC::Find(GetJob(), "C").IsNull());
    EXPECT_FALSE(ODM::DbTechnicalPointC::Find(GetJob(), "B").IsNull()) << "of the next input";
}

TEST_F(ShapeBuilderTest, ArcsAreOfferedWhereThereIsARadius)
{
    m_pModel->SetReferenceSource(PCC::RS_Plane);
    Open<PCC::PlaneBuilderController>();
    EXPECT_FALSE(OffersArcs());
    Open<PCC::ConeBuilderController>();
    EXPECT_TRUE(OffersArcs());
}

TEST_F(ShapeBuilderTest, TheInputNamesTheCentreThatWasTaken)
{
    const auto store = [](const char* name, double x, double height) {
        GMP::CircularArcC arc;
        // A quarter of a circle with radius 10 about (x, 5200050), from due east of the centre to
        // due north of it.
        arc.Create({x + 10, 5200050, height}, {x, 5200060, height}, 10.0, false);
        GMP::RefCountPtrC<GMP::Polyline2DC> line(new GMP::Polyline2DC);
        line->AddSegment(arc);
        ODM::DbFeatureC::Create(GetJob(), name, line);
    };
    store("Pipe", 600050, 105);
    store("Flat", 600150, GMP::UNDEFINED);
    m_pModel->SetReferenceSource(PCC::RS_Cylinder);
    const auto useCentre = [](double x) {
        // The middle of the arc is at 45 degrees, 10 * sqrt(0.5) = 7.071 m east and north of the
        // centre, so the tap meets the arc away from its ends.
        const double half = 10.0 * std::sqrt(0.5);
        Act(R"([["Tap", "#0", )" + std::to_string(x + half) + ", " + std::to_string(5200050 + half) + "]]");
        ChooseFromMenu("Use centre");
    };
    Open<PCC::CylinderBuilderController>();
    Act(R"([["Tab", 0], ["Choose", 2, "A"], ["Choose", 3, "B"], ["Focus", 3], ["Tab", 1]])");
    useCentre(600050);
    Act(R"([["Tab", 0]])");
    EXPECT_EQ(GetText(3), "Pipe_CT");
    // Input 3 is selected again, so that a centre taken from Flat would replace Pipe_CT there and
    // be noticed.
    Act(R"([["Focus", 3], ["Tab", 1]])");
    useCentre(600150);
    Act(R"([["Tab", 0]])");
    EXPECT_EQ(GetText(3), "Pipe_CT") << "an arc without heights has no centre to take";
    EXPECT_TRUE(ODM::DbTechnicalPointC::Find(GetJob(), "Flat_CT").IsNull());
}

}  // namespace
