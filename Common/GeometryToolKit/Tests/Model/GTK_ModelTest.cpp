/*
 * Checks how a stored line of a job becomes the model's reference geometry, and how that geometry
 * goes back into the job. The tests store curves in the design job, select one through the list,
 * and let the model create its reference from the selection. The outcome is read from the return
 * value, the message numbers and the geometry that the model then holds. Model, job, messages and
 * prepared answers come from the base class, so an answer has to be prepared before the call that
 * asks for it.
 */
#include "GMP_CircularArc.h"
#include "GMP_Line.h"
#include "GMP_Polycurve.h"
#include "GMP_TransitionCurve.h"
#include "GTK_FeatureAccessor.h"
#include "GTK_Reference3D.h"
#include "GTK_ReferencesList.h"
#include "GTK_SampleTest.h"
#include "ODM_DbFeature.h"

namespace {

using GTK::GtkModelC;

constexpr int YES = GUI::MessageDialogC::MBR_Yes;
constexpr int NO = GUI::MessageDialogC::MBR_No;

class ReferenceModel : public GTK::SampleTestC {
protected:
    ReferenceModel()
    {
        GetModel().SetDatabase(GetDesign());
        GetModel().SetPolylinesOnly(false);
        // The model gets its database first, because the list is built on the model and refreshed
        // at once.
        m_pList = std::make_unique<GTK::GtkReferencesListIteratorC>(&GetModel());
        m_pList->Refresh(true);
    }

    bool Build(const wchar_t* name)
    {
        // Tests store lines after the constructor has filled the list, so it is refreshed before
        // the search. A failed search is reported but does not end the call: the creation still
        // runs.
        m_pList->Refresh(false);
        EXPECT_TRUE(m_pList->Search(name));
        return GetModel().CreateReferenceGeometry(true);
    }

    // Four sides of 10 at height 5 make a perimeter of 40. The gap shifts only the last end: with
    // 0.01 the ring ends at 0.01/0 instead of its start 0/0.
    static ODM::DbFeatureRefC StoreSquare(const wchar_t* name, GMP::PolycurveC* curve, double gap = 0.0)
    {
        const double corners[][2] = {{0, 0}, {0, 10}, {10, 10}, {10, 0}, {gap, 0}};
        for (int i = 0; i < 4; ++i) {
            curve->AddSegment(
                GMP::LineC({corners[i][0], corners[i][1], 5.0}, {corners[i + 1][0], corners[i + 1][1], 5.0}));
        }
        return ODM::DbFeatureC::Create(GetDesign(), name, curve);
    }

    std::unique_ptr<GTK::GtkReferencesListIteratorC> m_pList;
};

TEST_F(ReferenceModel, RefusesWhatCannotServe)
{
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    StoreSquare(L"Open area", new GMP::Area2DC, 0.01);
    StoreSquare(L"Area", new GMP::Area2DC);
    const auto inSpace = StoreSquare(L"Area in space", new GMP::Polyline3DC);
    GTK::GtkFeatureAccessorC record;
    record.Attach(*inSpace);
    // The curve is a plain Polyline3DC, so it is this mark in the record that goes with the type
    // RT_Area3D expected below.
    record.SetArea3D(true);
    EXPECT_FALSE(Build(L"Open area"));
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8131});
    EXPECT_EQ(GetModel().GetReferenceGeometry(), nullptr);
    EXPECT_TRUE(Build(L"Area"));
    EXPECT_EQ(GetModel().GetReferenceGeometry()->GetGeometryType(), unsigned{GTK::RT_Area2D});
    EXPECT_TRUE(Build(L"Area in space"));
    EXPECT_EQ(GetModel().GetReferenceGeometry()->GetGeometryType(), unsigned{GTK::RT_Area3D});
    EXPECT_EQ(record.GetLength(), 40.0);
    // The revision is read between two builds of the same line, so a second build that wrote to
    // the job would show.
    const unsigned revision = GetDesign()->GetRevision();
    EXPECT_TRUE(Build(L"Area in space"));
    EXPECT_EQ(GetDesign()->GetRevision(), revision) << "nothing new to write";

    GMP::RefCountPtrC<GMP::Polyline2DC> spiral(new GMP::Polyline2DC);
    GMP::TransitionCurveC curve;
    // The end offset is close to 10² / (6 * 300) = 0.0556, that of a transition curve 10 long
    // which reaches a radius of 300.
    ASSERT_EQ(curve.Create({0, 0, 0}, {10, 0.0555417, 0}, GMP::UNDEFINED, 300.0, 10.0, false), S_OK);
    spiral->AddSegment(curve);
    ODM::DbFeatureC::Create(GetDesign(), L"Spiral", spiral);
    EXPECT_FALSE(Build(L"Spiral"));
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8132});
    // The stored spiral stays the same; this setting alone turns the refusal with 8132 into a
    // success.
    GetModel().SetLinesAndArcsOnly(false);
    EXPECT_TRUE(Build(L"Spiral"));
}

TEST_F(ReferenceModel, GivesParallels)
{
    m_pList->Search(L"Pipeline");
    ASSERT_TRUE(GetModel().CreateOffsetReferenceGeometry(2.0));
    const auto* reference = GetModel().GetReferenceGeometry();
    EXPECT_EQ(reference->GetGeometryType(), unsigned{GTK::RT_Line2D});
    // 13.5 * pi is a quarter circle of radius 27, which fits a radius of 25 moved outwards by 2.
    EXPECT_NEAR(reference->GetLength(), 80.0 + 13.5 * M_PI + 57.0, 1e-6);
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    // An offset of -26 is larger than such a radius of 25, so no parallel is left. The failure
    // also drops the parallel made before, as the null pointer below shows.
    EXPECT_FALSE(GetModel().CreateOffsetReferenceGeometry(-26.0));
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8057});
    EXPECT_EQ(GetModel().GetReferenceGeometry(), nullptr);
}

TEST_F(ReferenceModel, StoresUnderFreeNamesAndAsksBeforeItOverwrites)
{
    GtkModelC& model = GetModel();
    std::vector<int> overwritten;
    // The callback writes to the vector by reference, so the vector is declared first and outlives
    // the observer.
    OBS::ObserverC observer([&](int event, int id) {
        EXPECT_EQ(event, int{GtkModelC::EV_FeatureOverwritten});
        overwritten.push_back(id);
    });
    observer.Attach(model.GetModelSubject());
    StoreSquare(L"Pipeline", new GMP::Area2DC);  // other kinds of lines may share the name
    const auto pipeline = ODM::DbFeatureC::Find(GetDesign(), L"Pipeline");
    m_pList->Refresh(true);
    // Two features now bear this name, so the selection goes by the unique id.
    m_pList->SelectFeature(GetDesign(), pipeline->GetUniqueId());
    ASSERT_TRUE(model.CreateReferenceGeometry(true));
    EXPECT_EQ(model.StoreReferenceGeometry(GetDesign(), true, false), pipeline) << "nothing has changed";

    // A new start chainage makes the reference differ from the stored line; without a change the
    // call above returned the feature at once. NO has to give a null result and no event, YES the
    // same feature and one event with its id.
    model.GetReferenceGeometry()->SetStartChainage(100.0);
    Answer({NO});
    EXPECT_TRUE(model.StoreReferenceGeometry(GetDesign(), true, false).IsNull());
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8091});
    EXPECT_TRUE(overwritten.empty());
    Answer({YES});
    EXPECT_EQ(model.StoreReferenceGeometry(GetDesign(), true, false), pipeline);
    EXPECT_EQ(overwritten, std::vector<int>{static_cast<int>(pipeline.GetUniqueId())});
    GTK::GtkFeatureAccessorC record;
    record.Attach(*pipeline);
    EXPECT_EQ(record.GetStartChainage(), 100.0);

    ASSERT_TRUE(model.CreateOffsetReferenceGeometry(2.0));
    model.GetReferenceGeometry()->SetName(L"Pipeline");
    const auto parallel = model.StoreReferenceGeometry(GetDesign(), true, true);
    // The suffix here is _001, whereas CheckAndCreateFeatureId turns the same name into
    // Pipeline_2.
    EXPECT_EQ(parallel->GetName(), StringC("Pipeline_001"));
    const auto curve = parallel->GetGeometry().Cast<GMP::PolycurveC>();
    EXPECT_NEAR(curve->GetFromPoint()->GetY(), 1060.0, 1e-9) << "stored in the other direction";
}

TEST_F(ReferenceModel, FollowsItsJobPoints)
{
    const auto point = ODM::DbTechnicalPointC::Find(GetDesign(), L"T1");
    GMP::Point3DC tied(1.0, 2.0, 3.0);
    // The vertex id ties the vertex to T1. Its own coordinates 1/2/3 are wrong on purpose: with
    // them the line would be about 1520 long, and only the position of T1 gives the 100 expected
    // below.
    tied.SetVertexId(point->GetUniqueId());
    GMP::RefCountPtrC<GMP::Polyline2DC> curve(new GMP::Polyline2DC);
    curve->AddSegment(GMP::LineC(tied, {1040.0, 1112.0, GMP::UNDEFINED}));
    ODM::DbFeatureC::Create(GetDesign(), L"Tied", curve);
    ASSERT_TRUE(Build(L"Tied"));
    const auto* reference = GetModel().GetReferenceGeometry();
    EXPECT_TRUE(reference->IsBuiltFromTechPoints());
    EXPECT_FALSE(reference->Is3DPoints()) << "one vertex has no height";
    EXPECT_NEAR(reference->GetLength(), 100.0, 1e-9);
}

TEST_F(ReferenceModel, KeepsItsShapeWhenAPointMoves)
{
    // Three quarters of a circle, to the right; its first point has moved by 0.1 m since.
    const auto point = ODM::DbTechnicalPointC::Find(GetDesign(), L"T1");
    const double x = point->GetPosition().GetEasting();
    const double y = point->GetPosition().GetNorthing();
    GMP::Point3DC tied(x, y + 0.1, 100.0);
    tied.SetVertexId(point->GetUniqueId());
    GMP::CircularArcC arc;
    // The third point is the centre, 10 from both ends. Going clockwise from west to south covers
    // 270 degrees, so the arc is 15 * pi = 47.12 long.
    ASSERT_EQ(arc.Create(tied, {x + 10.0, y - 9.9, 100.0}, {x + 10.0, y + 0.1, GMP::UNDEFINED}, true), S_OK);
    GMP::RefCountPtrC<GMP::Polyline3DC> curve(new GMP::Polyline3DC);
    curve->AddSegment(arc);
    curve->GetProfile()->AddSegment(GMP::LineC({0.0, 100.0, GMP::UNDEFINED}, {arc.GetLength(), 102.0, GMP::UNDEFINED}));
    const auto feature = ODM::DbFeatureC::Create(GetDesign(), L"Ramp", curve);
    ASSERT_TRUE(Build(L"Ramp"));

    // The radius stays 10 while the start returns to T1, so the chord becomes hypot(10, 9.9) =
    // 14.07. The short arc over it is 20 * asin(14.07 / 20) = 15.61, and the full circle of 62.83
    // less that leaves 47.22.
    const double length = 20.0 * (M_PI - std::asin(std::hypot(10.0, 9.9) / 20.0));
    const auto stored = feature->GetGeometry().Cast<GMP::Polyline3DC>();
    EXPECT_NEAR(stored->GetLength(), length, 1e-9);
    EXPECT_EQ(stored->GetProfile()->GetSegmentCount(), 1U);
    const auto* ramp = dynamic_cast<const GTK::GtkReference3DC*>(GetModel().GetReferenceGeometry());
    ASSERT_NE(ramp, nullptr);
    EXPECT_NEAR(ramp->GetLength(), length, 1e-9);
    double height = 0.0;
    // Half the old length still has to give 101. Had the profile been stretched to the new length,
    // the height there would be about 100.998, far outside the tolerance.
    EXPECT_TRUE(ramp->GetHeightAtChainage(0.0, arc.GetLength() / 2.0, height));
    EXPECT_NEAR(height, 101.0, 1e-9);
}

TEST_F(ReferenceModel, FindsFreeNames)
{
    // A free name stays, a taken one gets a suffix from _2, an empty one becomes _1, and a long
    // one is cut to 16 characters.
    const std::pair<const char*, const char*> cases[] = {
        {"Pipeline", "Pipeline_2"}, {"New", "New"}, {"", "_1"}, {"A name that is too long", "A name that is t"}};
    for (const auto& [name, expected] : cases) {
        StringC id(name);
        EXPECT_TRUE(GtkModelC::CheckAndCreateFeatureId(id, GetDesign()));
        EXPECT_EQ(id, StringC(expected));
    }
    ODM::DbFeatureC::Create(GetDesign(), L"A name that is t",
                            ODM::DbFeatureC::Find(GetDesign(), L"Kerb")->GetGeometry());
    // With the cut name taken as well, the suffix has to fit into the 16 characters: 14 of the
    // name and 2 for _2.
    StringC id("A name that is too long");
    GtkModelC::CheckAndCreateFeatureId(id, GetDesign());
    EXPECT_EQ(id, StringC("A name that is_2"));
    // No plain shift gives both values: 17 yields 1 << 16, but 7 yields 1 << 5 where the same rule
    // would give 0x40.
    EXPECT_EQ(GtkModelC::GetGeometryTypeFilter(7), 0x20U);
    EXPECT_EQ(GtkModelC::GetGeometryTypeFilter(17), 0x10000U);
}

}  // namespace
