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
    EXPECT_EQ(GridChainToGround(1100.0, 1000.0), 1050.0);
    EXPECT_EQ(GroundChainToGrid(1050.0, 1000.0), 1100.0);
    EXPECT_EQ(GetHzWorkingCorridor(), 40.0);
    m_pSettings->SetItemEmpty(C::MI_dWorkingCorridor);
    EXPECT_EQ(GetHzWorkingCorridor(), 10000.0);
}

}  // namespace
}  // namespace WP
