/*
 * Cuts road layers square to their centreline and compares the nodes and edges of the
 * cross-section with heights worked out by hand. Layers come either from a sample road in the job,
 * through the loader, or from lines that a test puts together itself to get gaps, kerbs or many
 * lines. The same section object is often passed to one cut after another, so the tests also show
 * what a cut has to replace in it. The rest deals with single lines, whose values off their ends
 * depend on what the user accepted, and with layers made of lines from other jobs.
 */
#include "GMAT_Constants.h"
#include "RCL_Section.h"
#include "WP_CrossSection.h"
#include "WP_CrossSectionNode.h"
#include "WP_SetoutTest.h"

namespace WP {
namespace {

using OffsetsT = std::vector<double>;

/// Square to the centreline, to the right.
GMP::LineC MakeCut(const RoadLayerC& layer, double distance)
{
    // The distance counts from the start of the line: on the sample road 100 is chainage 1100. The
    // start of the cut is where offsets are zero. Its length does not limit it, as nodes are found
    // on both sides of it.
    const auto place = layer.GetCentreline()->ComputePoint(distance);
    GMP::LineC line;
    line.Create(place->GetPoint(), place->GetDirection(RCL::ALN_Horizontal).GetDbl() - GMAT::PI / 2.0, 10.0);
    return line;
}

struct PlaceT {
    double m_dOffset;
    double m_dHeight;
};

/// Nodes of the layer's surface.
void ExpectSurface(const CrossSectionC& section, const std::vector<PlaceT>& expected)
{
    CrossSectionC::NodeT node;
    std::size_t found = 0;
    for (unsigned i = 0; section.GetNode(i, node); ++i) {
        if (node->IsInLayerSurface()) {
            // Guards the access to expected below. A failure leaves this helper, but the calling
            // test goes on.
            ASSERT_LT(found, expected.size());
            EXPECT_NEAR(node->GetOffset().GetDbl(), expected[found].m_dOffset, 1e-3);
            EXPECT_NEAR(node->GetHeight().GetDbl(), expected[found].m_dHeight, 1e-3);
            ++found;
        }
    }
    EXPECT_EQ(found, expected.size());
    // Neighbouring nodes are joined by one edge each, so five nodes need four edges. At least one
    // place has to be expected, since the unsigned size would wrap around at zero.
    EXPECT_EQ(section.GetEdgeCount(), expected.size() - 1);
}

class RoadLayerTest : public SetoutTestC {
protected:
    GMP::RefCountPtrC<RoadLayerC> Load(const char* name)
    {
        ODM::DbDatabaseC* job = GetJob();
        // The sample road is created by the first call in a test. Later calls find its centreline
        // and load the layer anew from the same job, with the settings that are valid by then.
        if (ODM::DbFeatureC::Find(job, "Centreline").IsNull()) {
            RCL::CreateSampleRoad(job);
        }
        for (auto hit = ODM::DbLayerExtentC(job).Query(); !hit.IsAtEnd(); hit.Next()) {
            if (hit.Get().GetName() == name) {
                return RoadLoaderC().LoadLayer(job, hit.Get(), "", true).Cast<RoadLayerC>();
            }
        }
        // A name that no layer has gives a null pointer, which callers have to check.
        return {};
    }
};

TEST_F(RoadLayerTest, CutsTheSampleRoad)
{
    const auto surface = Load("Road surface");
    const auto base = Load("Base course");
    const auto subgrade = Load("Subgrade");
    ASSERT_TRUE(surface && base && subgrade);
    EXPECT_EQ(surface->GetChainageStringline(), surface->GetCentreline());

    // One section for all, as a computation does that goes from point to point and from layer to layer. On the first
    // straight the centreline rises by 2.5 % from 420 m. At 500 m it is 100 m into a crest of 4000 m radius, and the
    // road falls by 5 % to the right.
    CrossSectionC section;
    surface->CutLayer(MakeCut(*surface, 100.0), {}, section);
    // 420 + 0.025 * 100 = 422.5 on the axis. The crossfall of 2.5 % takes 0.0875 m away at 3.5 m
    // and 0.1125 m at 4.5 m.
    ExpectSurface(section, {{-4.5, 422.3875}, {-3.5, 422.4125}, {0, 422.5}, {3.5, 422.4125}, {4.5, 422.3875}});
    surface->CutLayer(MakeCut(*surface, 500.0), {}, section);
    // The straight grade would reach 432.5 m; the crest takes 100² / (2 * 4000) = 1.25 m away.
    // With 5 % the edge at 4.5 m lies 0.225 m above the axis on the left and as much below it on
    // the right.
    ExpectSurface(section, {{-4.5, 431.475}, {-3.5, 431.425}, {0, 431.25}, {3.5, 431.075}, {4.5, 431.025}});
    base->CutLayer(MakeCut(*base, 100.0), {}, section);
    // Fewer nodes than the surface had: those of the cut before must be gone from the section.
    ExpectSurface(section, {{-5, 422.125}, {0, 422.25}, {5, 422.125}});
    subgrade->CutLayer(MakeCut(*subgrade, 100.0), {}, section);
    ExpectSurface(section, {{-6, 421.75}, {0, 421.9}, {6, 421.75}});

    // 5 m before the start and 5 m behind the end of the 2 km.
    for (const double outside : {-5.0, 2005.0}) {
        subgrade->CutLayer(MakeCut(*subgrade, outside), {}, section);
        EXPECT_EQ(section.GetEdgeCount(), 0U) << outside;
    }
    // A cut without a direction has to empty the section as well.
    subgrade->CutLayer(GMP::LineC(), {}, section);
    EXPECT_TRUE(section.IsEmpty());
}

/// Northwards, rising by 1 %, between 0 and 100 m and between 110 and 200 m.
GMP::RefCountPtrC<RoadStringlineC> MakeLineWithGap(unsigned id, double offset)
{
    // Two paths make the gap. Their heights fit 50 + 0.01 * north on both sides of it, so one
    // formula serves for every place on the line.
    return MakeRoadLine(id, {{{offset, 0, 50}, {offset, 100, 51}}, {{offset, 110, 51.1}, {offset, 200, 52}}});
}

TEST_F(RoadLayerTest, HasNoSurfaceInGaps)
{
    RoadLayerC layer;
    for (const unsigned id : {1U, 2U, 3U}) {
        layer.AddStringline(MakeLineWithGap(id, 3.0 * id - 6.0));
    }
    layer.SetCentrelineId(2);
    // It has the id of a line of the layer but comes from another job. Id, source and job together
    // tell lines apart, so it is accepted once and refused the second time.
    const auto additional = MakeLineWithGap(1, 8.0);
    additional->SetSourceData(SD_MeasJob, GetJob());
    EXPECT_TRUE(layer.AddStringlineAdditional(additional));
    EXPECT_FALSE(layer.AddStringlineAdditional(additional));

    CrossSectionC section;
    struct CaseT {
        double m_dNorth;
        unsigned m_uEdges;
    };
    for (const auto& [north, edges] : {CaseT{50, 2}, {105, 0}, {150, 2}, {-1, 0}, {99, 2}, {201, 0}}) {
        SCOPED_TRACE(north);
        layer.CutLayer(GMP::LineC({0, north, 0}, {1, north, 0}), {}, section);
        EXPECT_EQ(section.GetEdgeCount(), edges);
        // Three lines of the layer and the additional one. Each has a node even in the gap and off
        // the ends, where it is marked as unused. The additional line takes no part in the
        // surface, hence two edges and not three.
        ASSERT_EQ(section.GetNodeCount(), 4U);
        for (unsigned i = 0; i < 4; ++i) {
            CrossSectionC::NodeT node;
            section.GetNode(i, node);
            const auto usage = dynamic_cast<CrossSectionNodeC&>(*node).GetUsageType();
            EXPECT_EQ(usage, edges == 0 ? CrossSectionNodeC::UT_None : CrossSectionNodeC::UT_Normal);
            if (edges != 0) {
                EXPECT_NEAR(node->GetHeight().GetDbl(), 50.0 + 0.01 * north, 1e-9);
            }
        }
    }
    // The id alone does not find the line; source and job have to match too.
    EXPECT_FALSE(layer.RemoveStringlineAdditional({1, SD_RoadJob, nullptr}));
    EXPECT_TRUE(layer.RemoveStringlineAdditional({1, SD_MeasJob, GetJob()}));
}

TEST_F(RoadLayerTest, KerbsStandUpright)
{
    // At a bearing of 40°; foot and top of the kerb are the same line in plan, with vertices of their own.
    const double bearing = 40.0 * GMAT::PI / 180.0;
    // An offset to the right of the bearing adds to the east by its cosine and takes from the
    // north by its sine. With northings above five million a double resolves about 1e-9 m, so two
    // lines with the same offset but different vertices can come out in either order by rounding.
    const auto makeLine = [bearing](unsigned id, double offset, double height, const std::vector<double>& distances) {
        std::vector<GMP::Point3DC> path;
        for (const double distance : distances) {
            path.emplace_back(600000.0 + distance * std::sin(bearing) + offset * std::cos(bearing),
                              5200000.0 + distance * std::cos(bearing) - offset * std::sin(bearing), height);
        }
        return MakeRoadLine(id, {path});
    };
    RoadLayerC layer;
    layer.AddStringline(makeLine(1, 0.0, 10.0, {0, 200}));
    // Foot and top share the offset of 3.5 m. The order of their nodes decides whether the first
    // edge runs along the road to the foot or straight up to the top of the kerb.
    layer.AddStringline(makeLine(2, 3.5, 10.0, {0, 61.3, 144.7, 200}));
    layer.AddStringline(makeLine(3, 3.5, 10.15, {0, 37.9, 81.1, 200}));
    layer.AddStringline(makeLine(4, 5.0, 10.15, {0, 200}));
    layer.SetCentrelineId(1);
    CrossSectionC section;
    // 200 cuts from 0.5 to 199.5 m, since a wrong order may show at some places and not at others.
    for (double distance = 0.5; distance < 200.0; distance += 1.0) {
        layer.CutLayer(MakeCut(layer, distance), {}, section);
        CrossSectionC::EdgeT edge;
        ASSERT_TRUE(section.GetEdge(0, edge));
        ASSERT_EQ(edge->GetSecondNode()->GetStringlineId(), 2U) << "foot first, at " << distance;
    }
}

TEST_F(RoadLayerTest, RenewsLargeLayersInTurn)
{
    constexpr unsigned lines = 30;
    RoadLayerC layer;
    for (unsigned id = 1; id <= lines; ++id) {
        layer.AddStringline(MakeLineWithGap(id, id));
    }
    layer.SetCentrelineId(1);
    CrossSectionC section;
    // Counts the nodes that belong to this very cut. A node left from a cut 1 m away is wrong by
    // 0.01 m, far more than the tolerance, so it is not counted.
    const auto cutAndCount = [&](double north) {
        layer.CutLayer(GMP::LineC({1, north, 0}, {2, north, 0}), {}, section);
        unsigned count = 0;
        CrossSectionC::NodeT node;
        for (unsigned i = 0; section.GetNode(i, node); ++i) {
            count += std::abs(node->GetHeight().GetDbl() - 50.0 - 0.01 * north) < 1e-9;
        }
        return count;
    };
    EXPECT_EQ(cutAndCount(10.0), lines);
    EXPECT_EQ(cutAndCount(20.0), lines) << "as long as the instrument is fast enough";
    // From here on a cut may leave some nodes as they were. The order of the calls below matters,
    // because each one goes on from the state that the last one left in the section.
    m_pRoadModel->SetPerformance(0.5);
    for (const double north : {30.0, 40.0, 50.0}) {
        EXPECT_GE(cutAndCount(north), 20U);
        // The first cut at a new place is incomplete, and a second one at the same place brings
        // the remaining lines up to date.
        EXPECT_LT(cutAndCount(north + 1.0), lines);
        EXPECT_EQ(cutAndCount(north + 1.0), lines);
    }
}

TEST_F(RoadLayerTest, ChoosesTheNearestCrossing)
{
    // There and back again.
    const auto line = MakeRoadLine(1, {{{0, 0, 5}, {0, 100, 5}, {50, 100, 5}, {50, 0, 5}}});
    // The line runs north at 0 m east and comes back south at 50 m east, so a cut meets it twice.
    // From 2 m east the crossings are at -2 and +48, from 45 m east at -45 and +5; the one with
    // the smaller distance counts.
    struct CaseT {
        const char* m_szName;
        double m_dEast, m_dNorth;
        double m_dOffset;
        bool m_bOnLine;
    };
    const CaseT cases[] = {
        {"way there", 2, 50, -2, true},
        {"way back", 45, 50, 5, true},
        {"before the start", 2, -10, -2, false},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        GMP::RefCountPtrC<RCL::SectionNodeC> node;
        line->CutStringline(GMP::LineC({c.m_dEast, c.m_dNorth, 0}, {c.m_dEast + 1, c.m_dNorth, 0}), node, true);
        ASSERT_TRUE(node);
        EXPECT_NEAR(node->GetOffset().GetDbl(), c.m_dOffset, 1e-9);
        // Before the start there is still a node, on the line extended backwards, and its status
        // tells that it is not on the line itself.
        EXPECT_EQ(node->GetExtStatus(RCL::ALN_Horizontal) == RCL::EXT_None, c.m_bOnLine);
    }
}

TEST_F(RoadLayerTest, ValuesOffTheLineAreUndefined)
{
    const auto line = MakeLineWithGap(1, 0.0);
    struct CaseT {
        const char* m_szName;
        double m_dNorth;
        bool m_bAccepted;
        bool m_bPlan, m_bHeight;
    };
    // The order matters: what is accepted stays with the line, so the cases without it have to
    // come first.
    const CaseT cases[] = {
        {"on the line", 50, false, true, true},
        {"before the start", -10, false, false, false},
        {"gap", 105, false, false, false},
        {"beyond the end, after a gap", 210, false, false, false},
        {"beyond the end, accepted", 210, true, true, true},
        {"gap, although the line is extended", 105, true, false, false},
    };
    m_pRoadModel->SetContinuous(true);
    const auto project = [](RoadStringlineC& own, double north) {
        RCL::CollectionC<GMP::RefCountPtrC<RCL::Polyline3DInfoI>> infos;
        RCL::CollectionC<GMP::RefCountPtrC<RCL::Project3DResultC>> results;
        GMP::RefCountPtrC<RCL::Project3DResultC> result;
        own.Project({3, north, 60}, infos, results);
        results.GetItem(0, result);
        // The projection alone also gives values beyond the line. This call takes away those that
        // the user has not accepted, and reports it.
        own.HandleProjPtExtStatus(result);
        return result;
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        if (c.m_bAccepted) {
            line->ExtendLine(RCL::EXT_BeyondEnd, RCL::EXT_BeyondEnd);
        }
        const auto result = project(*line, c.m_dNorth);
        ASSERT_TRUE(result);
        EXPECT_EQ(result->GetOffset(0).IsValid(), c.m_bPlan);
        EXPECT_EQ(result->GetDistance2D().IsValid(), c.m_bPlan);
        EXPECT_EQ(!GMP::IsNAN(result->GetPoint().GetZ()), c.m_bHeight);
    }
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{6611}) << "measuring goes on: one message is enough";
    // A new line has a message of its own to give, although the first one has used up its own.
    const auto extended = MakeLineWithGap(2, 0.0);
    extended->ExtendLine(RCL::EXT_InGap, RCL::EXT_InGap);
    project(*extended, 105);
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{6611}) << "the user extended the ends, not the gap";

    EXPECT_TRUE(line->HasHorizExtensionQuestionBeenAsked(RCL::EXT_None));
    // Asking changes the state: the first call for a status answers false and notes it, the second
    // one answers true. For a point on the line there is nothing to ask, so it is true at once.
    EXPECT_FALSE(line->HasHorizExtensionQuestionBeenAsked(RCL::EXT_BeyondEnd));
    EXPECT_TRUE(line->HasHorizExtensionQuestionBeenAsked(RCL::EXT_BeyondEnd));
    // A copy does not take over what was noted and would ask again.
    EXPECT_FALSE(RoadStringlineC(*line).HasHorizExtensionQuestionBeenAsked(RCL::EXT_BeyondEnd));
}

TEST_F(RoadLayerTest, LoadsWithTheUsersSettings)
{
    const auto getEnd = [](const RoadLayerC& layer) {
        RCL::ChainageInfoC info;
        EXPECT_TRUE(layer.GetChainageStringline()->GetChainageInfo(info));
        return info.end.GetDbl();
    };
    // 2 km from chainage 1000, of which the equation takes 50 m away.
    auto layer = Load("Road surface");
    // 1000 + 2000 - 50 = 2950.
    EXPECT_NEAR(getEnd(*layer), 2950.0, 1e-4);
    EXPECT_TRUE(layer->GetCentreline()->AreExtensionsUsed());

    m_pSettings->SetItemVal(RoadConfigModelC::MI_bExtendLine, false);
    m_pSettings->SetItemVal(RoadConfigModelC::MI_bCalcChainAlongChord, true);
    m_pSettings->SetItemVal(RoadConfigModelC::MI_dChainCalcChordLength, 30.0);
    // The settings take effect while a layer is loaded, so it has to be loaded again.
    layer = Load("Road surface");
    EXPECT_LT(getEnd(*layer), 2949.9) << "chords are shorter than their arcs";
    EXPECT_FALSE(layer->GetCentreline()->AreExtensionsUsed());
}

TEST_F(RoadLayerTest, TakesLinesOfOtherJobs)
{
    // Kept before other jobs become active, as GetJob() gives a different one further down.
    ODM::DbDatabaseC* road = GetJob();
    EXPECT_EQ(RoadLoaderC().CreateAditionalLayer().Cast<RoadLayerC>()->GetStringlineAdditionalsCount(), 0U)
        << "only for lines of the user's own";

    MakeJob("Control");
    ASSERT_TRUE(Activate("Control", ABL::AppSystemInfoC::JM_DataJob));
    ODM::DbDatabaseC* control = GetJob(ABL::AppSystemInfoC::JM_DataJob);
    RCL::CreateSampleRoad(control);
    const unsigned id = ODM::DbFeatureC::Find(control, "Centreline").GetUniqueId();
    Start(SO_StakeIndividualStringline);
    const auto selection = std::make_shared<ABL::SelectionItemsC>();
    ConfigContainerC::Instance()->SetSelectionItems(selection);

    selection->GetItems() = {{id, control}};
    const auto layer = RoadLoaderC().CreateAditionalLayer().Cast<RoadLayerC>();
    ASSERT_EQ(layer->GetStringlineAdditionalsCount(), 1U);
    const ElementIdentityC identity(id, SD_DataJob, control);
    EXPECT_EQ(layer->GetChainageStringlineId(), identity);
    // The added line is also the centreline of a layer that has no other; without it MakeCut would
    // have no line to start from.
    ASSERT_EQ(layer->GetCentreline(), layer->GetStringlineAdditionalByIndex(0));
    CrossSectionC section;
    layer->CutLayer(MakeCut(*layer, 100.0), {}, section);
    RCL::CollectionC<CrossSectionC::NodeT> nodes;
    EXPECT_EQ(section.GetNodeCollect(identity, nodes), 1U);

    selection->GetItems() = {{id, road}};
    EXPECT_EQ(RoadLoaderC().CreateAditionalLayer().Cast<RoadLayerC>()->GetStringlineAdditionalsCount(), 0U)
        << "a line of the road itself";
    MakeJob("Measured");
    ASSERT_TRUE(Activate("Measured", ABL::AppSystemInfoC::JM_MeasJob));
    RCL::CreateSampleRoad(GetJob());
    selection->GetItems() = {{ODM::DbFeatureC::Find(GetJob(), "Centreline").GetUniqueId(), GetJob()}};
    const auto measured = RoadLoaderC().CreateAditionalLayer().Cast<RoadLayerC>();
    ASSERT_EQ(measured->GetStringlineAdditionalsCount(), 1U);
    EXPECT_EQ(measured->GetCentreline(), measured->GetStringlineAdditionalByIndex(0));

    // Nothing is selected: the first line of several jobs with control data.
    selection->GetItems().clear();
    ABL::AppSystemInfoC::Instance()->SetControlDataSet({{"Control", ABL::AppSystemInfoC::eInternalMemory}});
    const auto controlled = RoadLoaderC().CreateAditionalLayer().Cast<RoadLayerC>();
    EXPECT_EQ(controlled->GetStringlineAdditionalsCount(), 1U);
    // The set belongs to an object that outlives the test, so it is emptied again. After that, a
    // line without a job and an id that does not exist both have to give null.
    ABL::AppSystemInfoC::Instance()->SetControlDataSet({});
    EXPECT_TRUE(RoadLoaderC().LoadStringlineFromJob({id, SD_DataJob, nullptr}).IsNull());
    EXPECT_TRUE(RoadLoaderC().LoadStringlineFromJob({999999, SD_DataJob, control}).IsNull());
}

}  // namespace
}  // namespace WP
