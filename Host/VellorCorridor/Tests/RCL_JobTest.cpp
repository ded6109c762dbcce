// Designs in a real job: the samples, written and read again, and what users change in them.

#include "GMP_TerrainModel.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbLayerLink.h"
#include "ODM_DbRoadSuperElevation.h"
#include "RCL_DesignCheck.h"
#include "RCL_Loader.h"
#include "RCL_ProfileRotation.h"
#include "RCL_SampleDesign.h"
#include "RCL_TestDesign.h"
#include "TST_TempFolder.h"

#include <gtest/gtest.h>

namespace {

using namespace RCL;

// Fixture that gives each test a new job in its own temporary folder. A test writes a design,
// usually keeps just its id, and then reads the design back through Load, with Reopen in between
// when the data has to come from the folder and not from the job that wrote it.
class DesignJobTestC : public testing::Test {
protected:
    void Reopen()
    {
        // The info is copied first because m_pJob is null after the reset. The old job is let go
        // before Open, so that the same folder is not held by two job objects of this fixture.
        const ODM::DbDatabaseInfoC info = m_pJob->GetInfo();
        m_pJob.reset();
        m_pJob = ODM::DbDatabaseC::Open(m_strFolder, info);
    }
    GMP::RefCountPtrC<LayerC> Load(unsigned id) const
    {
        // Works on whichever job m_pJob holds at the moment, so a call after Reopen reads from the
        // reopened one.
        return LoaderC().LoadLayer(m_pJob.get(), ODM::DbLayerExtentC(m_pJob.get()).Find(id), "", true);
    }

    // These three members depend on their order: the path comes from the folder and the job is
    // created at the path. Destruction runs backwards, so the job is let go before its folder.
    TST::TempFolderC m_folder;
    StringC m_strFolder{m_folder.GetPath().string()};
    std::shared_ptr<ODM::DbDatabaseC> m_pJob =
        ODM::DbDatabaseC::Create(m_strFolder, ODM::DbDatabaseInfoC("Bypass north"));
};

TEST_F(DesignJobTestC, SampleRoad)
{
    // Just the id is carried over Reopen; the object that CreateSampleRoad returns belongs to the
    // job that is about to be closed.
    const unsigned surfaceId = CreateSampleRoad(m_pJob.get()).GetUniqueId();
    Reopen();

    CollectionC<GMP::RefCountPtrC<LayerC>> layers;
    ASSERT_TRUE(LoaderC().LoadLayers(m_pJob.get(), "", layers, true));
    ASSERT_EQ(layers.GetItemCount(), 3U);
    GMP::RefCountPtrC<LayerC> surface, base;
    layers.GetItem(0, surface);
    layers.GetItem(1, base);
    EXPECT_EQ(surface->GetUniqueId(), surfaceId);
    EXPECT_EQ(surface->GetName(), "Road surface");
    EXPECT_EQ(base->GetStringlineCount(true), 4U);
    EXPECT_EQ(base->GetStringlineCount(false), 3U);

    // Design heights are the centreline height plus cross fall. At 1340 the centreline is at
    // 428.5: 3 m to the right, 428.5 - 3 * 0.0375 = 428.3875, and 2 m to the left, 428.5 + 2 *
    // 0.0125 = 428.525. The left lane is there half way from falling 2.5 % outwards to rising 5 %.
    struct CaseT {
        const char* m_szName;
        double m_dEast, m_dNorth;
        ChainageC m_chainage;
        double m_dOffset, m_dDesignHeight;
    };
    // Positions: headings integrated in half-millimetre steps. Heights: by hand.
    const CaseT cases[] = {
        {"first straight, right", 600066.57689, 5200074.67608, {1100, 0}, 3, 422.425},
        {"first straight, left", 600062.74667, 5200077.89002, {1100, 0}, -2, 422.45},
        {"middle of a clothoid, falls 3.75 % to the right", 600221.11796, 5200258.16216, {1340, 0}, 3, 428.3875},
        {"same place, rises 1.25 % to the left", 600217.39697, 5200261.50197, {1340, 0}, -2, 428.525},
        {"top of the crest, right curve", 600350.16798, 5200347.09398, {1500, 0}, 3, 431.1},
        {"into the left curve", 600819.29982, 5200292.64344, {1980, 0}, -2, 418.565},
        {"left curve, outside is higher", 600937.97745, 5200296.83620, {2100, 0}, 3, 415.23},
        {"behind the equation", 601190.09695, 5200602.54155, {2450, 1}, 3, 411.775},
        {"last straight", 601411.20481, 5200935.91269, {2850, 1}, -2, 415.8},
    };
    const DesignCheckC surfaceCheck(*surface), baseCheck(*base);
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        // Each point is put 3 cm above the design, so one expected deviation serves all rows.
        const GMP::Point3DC point(c.m_dEast, c.m_dNorth, c.m_dDesignHeight + 0.03);
        const DesignCheckResultT result = surfaceCheck.Check(point);
        EXPECT_EQ(result.m_state, DesignCheckResultT::DC_Done);
        EXPECT_NEAR(result.m_chainage.GetDbl(), c.m_chainage.GetDbl(), 1e-4);
        // The number alone does not identify a place behind an equation that sets the chainage
        // back, so the scope is compared as well.
        EXPECT_EQ(result.m_chainage.GetScopeId(), c.m_chainage.GetScopeId());
        EXPECT_NEAR(result.m_offset.GetDbl(), c.m_dOffset, 1e-4);
        EXPECT_NEAR(result.m_deviation.GetDbl(), 0.03, 1e-3);
        // The base lies 0.25 m under the surface: 0.03 + 0.25 = 0.28.
        EXPECT_NEAR(baseCheck.Check(point).m_deviation.GetDbl(), 0.28, 1e-3);
    }
}

TEST_F(DesignJobTestC, SampleTunnel)
{
    const unsigned id = CreateSampleTunnel(m_pJob.get()).GetUniqueId();
    Reopen();
    const auto tunnel = Load(id);
    ASSERT_TRUE(tunnel);
    // Profiles by their index, the axis last.
    ASSERT_EQ(tunnel->GetStringlineCount(), 5U);
    EXPECT_TRUE(tunnel->GetStringline(0)->GetProfile());
    EXPECT_EQ(tunnel->GetStringline(4), tunnel->GetCentreline());
    ChainageInfoC info;
    ASSERT_TRUE(tunnel->GetStringline(2)->GetChainageInfo(info));
    EXPECT_EQ(info.start.GetDbl(), 260.0);

    struct CaseT {
        const char* m_szName;
        GMP::Point3DC m_point;
        double m_dChainage, m_dOffset, m_dOverbreak;
    };
    // Wall positions follow from offset and overbreak: 4.5 m from the axis at 100 and 6 m in the
    // lay-by. At 230, half way between the profiles at 200 and 260, the wall is at 5.25 m, so an
    // offset of -4 gives -1.25.
    const CaseT cases[] = {
        {"left wall", {601095.33734, 5200969.55676, 379.5}, 100, -4, -0.5},
        {"right wall", {601092.25916, 5200961.09952, 379.5}, 100, 5, 0.5},
        {"top", {601093.96926, 5200965.79799, 378.5 + 6.5}, 100, 0, 0.2},
        {"half way to the lay-by, left", {601216.82722, 5200922.33935, 377.55}, 230, -4, -1.25},
        {"half way to the lay-by, top", {601215.09072, 5200918.73594, 376.55 + 6.75}, 230, 0, -0.3},
        {"lay-by, nearest to the floor", {601355.71514, 5200823.38175, 374.0}, 400, -4, -1.2},
        {"lay-by, right wall", {601349.32788, 5200817.04117, 375.0}, 400, 5, -1},
    };
    const DesignCheckC check(*tunnel);
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        const DesignCheckResultT result = check.Check(c.m_point);
        EXPECT_EQ(result.m_state, DesignCheckResultT::DC_Done);
        EXPECT_NEAR(result.m_chainage.GetDbl(), c.m_dChainage, 1e-4);
        EXPECT_NEAR(result.m_offset.GetDbl(), c.m_dOffset, 1e-4);
        EXPECT_NEAR(result.m_deviation.GetDbl(), c.m_dOverbreak, 1e-4);
    }
}

TEST_F(DesignJobTestC, ChainageShiftStaysWithTheLine)
{
    const unsigned id = CreateSampleRoad(m_pJob.get()).GetUniqueId();
    // The line has a reference of its own and lives on after the layer that Load returned is gone.
    const auto line = Load(id)->GetCentreline();
    line->SetChainageShift(500.0);
    EXPECT_TRUE(line->StoreChainageShift());
    Reopen();
    ChainageInfoC info;
    ASSERT_TRUE(Load(id)->GetCentreline()->GetChainageInfo(info));
    EXPECT_EQ(info.start.GetDbl(), 1500.0);
    // 1400 m from 1000, less 50 at the equation, 600 m more, and the shift of 500 make 3450. The
    // shift moves both ends and leaves the equation's step as it is.
    EXPECT_NEAR(info.end.GetDbl(), 1000 + 1400 - 50 + 600 + 500, 1e-4);
}

TEST_F(DesignJobTestC, TunnelProfilesStayInPlaceWhenChainagesAreShifted)
{
    const unsigned id = CreateSampleTunnel(m_pJob.get()).GetUniqueId();
    const auto tunnel = Load(id);
    tunnel->GetCentreline()->SetChainageShift(50.0);
    EXPECT_TRUE(tunnel->GetCentreline()->StoreChainageShift());
    // The first layer had its shift set in memory, the second is read after the shift was stored.
    // Both have to give the same answers.
    for (const auto& layer : {tunnel, Load(id)}) {
        const DesignCheckResultT result = DesignCheckC(*layer).Check({601216.82722, 5200922.33935, 377.55});
        EXPECT_NEAR(result.m_chainage.GetDbl(), 280, 1e-4);
        // The profiles must move along with the axis, here from 200 to 250. If they kept their old
        // chainages, 280 would lie beyond the profile at 260 and the tunnel would be too wide at
        // this place.
        EXPECT_NEAR(result.m_deviation.GetDbl(), -1.25, 1e-4);
        ChainageInfoC info;
        ASSERT_TRUE(layer->GetStringline(1)->GetChainageInfo(info));
        EXPECT_EQ(info.start.GetDbl(), 250);
    }
}

TEST_F(DesignJobTestC, ProfilesTurnWithTheCrossFall)
{
    const auto layer = Load(CreateSampleRoad(m_pJob.get()).GetUniqueId());
    const auto records = ODM::DbRoadSuperElevationC::GetAll(m_pJob.get());
    std::vector<const ODM::DbRoadSuperElevationC*> pointers;
    for (const auto& record : records) {
        // The pointers lead into records, which therefore has to stay unchanged and alive as long
        // as they are used.
        pointers.push_back(&record);
    }
    struct CaseT {
        double m_dChainage, m_dFall;
    };
    DoubleC angle;
    GMP::Point3DC pivot;
    // A positive fall goes down to the right. 1340 is half way from 0.025 to 0.05, hence 0.0375;
    // at 2100 the right side is the higher one.
    for (const CaseT& c : {CaseT{1000, 0.025}, {1340, 0.0375}, {1500, 0.05}, {2100, -0.06}, {2900, 0.025}}) {
        EXPECT_TRUE(CalcProfileRotation(c.m_dChainage, layer->GetCentreline(), pointers, angle, pivot));
        EXPECT_NEAR(std::tan(angle.GetDbl()), c.m_dFall, 1e-9) << c.m_dChainage;
    }
    // Without records the call fails and also clears angle and pivot, which still hold the values
    // of the last round of the loop.
    EXPECT_FALSE(CalcProfileRotation(1500.0, layer->GetCentreline(), {}, angle, pivot));
    EXPECT_FALSE(angle.IsValid());
    EXPECT_TRUE(pivot.IsEmpty());
}

TEST_F(DesignJobTestC, WhatCannotBeReadIsLeftOut)
{
    const auto layer = ODM::DbFeatureC::Create(m_pJob.get(), "Ditch", {});
    auto good = ODM::DbFeatureC::Create(m_pJob.get(), "Bottom", MakeOutline({{0, 0, 1}, {0, 50, 1}}));
    const auto empty = ODM::DbFeatureC::Create(m_pJob.get(), "Empty", new GMP::Polyline3DC);
    const auto point = ODM::DbFeatureC::Create(m_pJob.get(), "Not a line", new GMP::Point3DC(1, 2, 3));
    auto gone = ODM::DbFeatureC::Create(m_pJob.get(), "Deleted", MakeOutline({{5, 0, 1}, {5, 50, 1}}));
    // The empty line is linked before the good one, so finding "Bottom" at index 0 shows that what
    // is left out leaves no gap in the numbering.
    for (const auto& line : {empty, good, point, gone}) {
        ODM::DbLayerLinkC::Create(layer, line);
    }
    // Deleted after it was linked, so that the layer has a link whose line is gone.
    gone.Delete();
    const auto loaded = Load(layer.GetUniqueId());
    ASSERT_TRUE(loaded);
    ASSERT_EQ(loaded->GetStringlineCount(), 1U);
    EXPECT_EQ(loaded->GetStringline(0)->GetName(), "Bottom");
    EXPECT_TRUE(loaded->GetCentreline().IsNull());
    ChainageC chainage;
    // A line stored without a chainage starts at 0, so 20 m along it is chainage 20.
    EXPECT_TRUE(loaded->GetStringline(0)->GetChainage(chainage, 20.0));
    EXPECT_EQ(chainage.GetDbl(), 20.0);
    EXPECT_TRUE(LoaderC().LoadStringline(m_pJob.get(), "", {}, 8).IsNull());
    EXPECT_TRUE(LoaderC().LoadStringline(nullptr, "", good, 8).IsNull());
}

TEST_F(DesignJobTestC, TerrainModel)
{
    // Falls by 1 : 4 to the east, a hole beside it.
    ODM::DbFeatureC::Create(
        m_pJob.get(), "Terrain",
        new GMP::TerrainModelC({0, 0, 100, 10, 0, 97.5, 10, 10, 97.5, 0, 10, 100}, {0, 1, 2, 0, 2, 3}));
    CollectionC<GMP::RefCountPtrC<DtmC>> models;
    ASSERT_TRUE(LoaderC().LoadDtms(m_pJob.get(), models));
    GMP::RefCountPtrC<DtmC> model;
    ASSERT_TRUE(models.GetItem(0, model));
    EXPECT_EQ(model->GetDtmName(), "Terrain");
    DropResultC drop;
    // The plan position alone counts, the height of 0 is ignored. (4, 7) lies in the second
    // triangle, where the height is 100 - 4 / 4 = 99.
    ASSERT_TRUE(model->Drop({4, 7, 0}, drop));
    EXPECT_NEAR(drop.height.GetDbl(), 99.0, 1e-12);
    EXPECT_NEAR(drop.fallRatio.GetDbl(), 0.25, 1e-12);
    // Counted clockwise from north, so east is a quarter turn. Directions of stringlines count
    // from east instead.
    EXPECT_NEAR(drop.fallDirection.GetDbl(), M_PI / 2, 1e-12);
    EXPECT_TRUE(model->GetCurrentTriangle().IsValid());
    // 1 m beyond the eastern edge. The failed call has to clear the height and the triangle that
    // the successful one left behind.
    EXPECT_FALSE(model->Drop({11, 7, 0}, drop));
    EXPECT_FALSE(drop.height.IsValid());
    EXPECT_FALSE(model->GetCurrentTriangle().IsValid());
}

}  // namespace
