#include "WP_ScaleFactor.h"
#include "WP_SetoutTest.h"
#include "WP_WorkingCorridor.h"

namespace WP {
namespace {

TEST_F(SetoutTestC, TheDesignIsOnTheGridTheUserOnTheGround)
{
    using C = RoadConfigModelC;
    m_pSettings->SetItemVal(C::MI_dWorkingCorridor, 20.0);
    m_pSettings->SetItemVal(C::MI_dScaleFactor, 0.5);
    m_pSettings->SetItemVal(C::MI_bApplyScaleFactor, false);
    EXPECT_EQ(GridDistToGround(100.0), 100.0);
    EXPECT_EQ(GetHzWorkingCorridor(), 20.0);

    m_pSettings->SetItemVal(C::MI_bApplyScaleFactor, true);
    EXPECT_EQ(GridDistToGround(100.0), 50.0);
    EXPECT_EQ(GroundDistToGrid(50.0), 100.0);
    const auto line = MakeRoadLine(1, {{{0, 0, 0}, {0, 500, 0}}});
    EXPECT_EQ(GridChainToGround(1100.0, line.Get()), 1050.0);
    EXPECT_EQ(GroundChainToGrid(1050.0, line.Get()).GetDbl(), 1100.0);
    EXPECT_EQ(GetHzWorkingCorridor(), 40.0);
    m_pSettings->SetItemEmpty(C::MI_dWorkingCorridor);
    EXPECT_EQ(GetHzWorkingCorridor(), 10000.0);
}

/// 1000 m from 0+000; 0+500 = 100+000.
class RenumberedRoadTest : public SetoutTestC {
protected:
    RenumberedRoadTest()
    {
        RCL::StringlineSourceC source;
        source.uniqueId = 1;
        source.equations = {{100000.0, 500.0}};
        source.polyline = MakeRoadLine(1, {{{0, 0, 100}, {0, 1000, 100}}})->GetPolyline();
        const GMP::RefCountPtrC<RoadStringlineC> line(new RoadStringlineC);
        line->Define(source);
        UseRoad(line);
        m_pSettings->SetItemVal(RoadConfigModelC::MI_dScaleFactor, 0.9996);
        m_pSettings->SetItemVal(RoadConfigModelC::MI_bApplyScaleFactor, true);
    }
};

TEST_F(RenumberedRoadTest, OnlyLengthsAreScaled)
{
    const auto line = m_pWizard->GetChainageStringline();
    struct CaseT {
        double m_dAlong;
        double m_dGround;
    };
    const CaseT cases[] = {{0, 0}, {100, 99.96}, {499, 498.8004}, {500, 100000}, {600, 100099.96}, {1000, 100499.8}};
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_dAlong);
        RCL::ChainageC chainage;
        ASSERT_TRUE(line->GetChainage(chainage, c.m_dAlong));
        EXPECT_NEAR(GridChainToGround(chainage, line.Get()).GetDbl(), c.m_dGround, 1e-6);
        const RCL::ChainageC typed(c.m_dGround, chainage.GetScopeId());
        EXPECT_NEAR(GroundChainToGrid(typed, line.Get()).GetDbl(), chainage.GetDbl(), 1e-6);
    }
}

}  // namespace
}  // namespace WP
