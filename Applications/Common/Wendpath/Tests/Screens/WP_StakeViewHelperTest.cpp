/*
 * Feeds a stake view with values in the setout model and reads back the directions to the target
 * and the results of the stake calculator. The view is attached to a map control and takes the
 * model's values when the model notifies its observers. It writes the way to go back into the
 * model, while tolerances and differences end up in the calculator. The settings for orientation
 * and limits are made before the view is initialised.
 */
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_NavigationViewManager.h"
#include "WP_SetoutTest.h"
#include "WP_StakeViewHelper.h"

namespace WP {
namespace {

class StakeViewC : public StakeViewHelperC {
public:
    using StakeViewHelperC::StakeViewHelperC;

private:
    void SupplyOrientationData() override {}
};

TEST_F(SetoutTestC, StakeViewFollowsTheSetout)
{
    using C = RoadConfigModelC;
    SetoutModelC& model = *Start(SO_StakeStringline).GetSetoutModel();
    m_pSettings->SetItemVal(C::MI_nOPTOrientateType, short{ORIENTATE_North});
    m_pSettings->SetItemVal(C::MI_nGPSOrientateType, short{ORIENTATE_North});
    m_pSettings->SetItemVal(C::MI_bQualityCheck, true);
    m_pSettings->SetItemVal(C::MI_nQualityCheckType, short{QUAL_ChOffHt});
    m_pSettings->SetItemVal(C::MI_dChainageLimit, 0.05);
    m_pSettings->SetItemVal(C::MI_dOffsetLimit, 0.05);
    m_pSettings->SetItemVal(C::MI_dHeightLimitUp, 0.02);
    m_pSettings->SetItemVal(C::MI_dHeightLimitDown, -0.05);

    GSV::GeospatialViewCtrlC map;
    StakeViewC view(&map);
    view.Init();
    MAT::StakeCalculatorC& calculator = *map.GetNavigationViewManager()->GetStakeCalculator();
    // Setting values is not enough: the view works out its results on this notification.
    const auto show = [&model] { model.GetSubject()->Notify(SetoutModelC::SM_AllChanged, 0); };

    model.SetPt3D(MVI_ActPnt, {1000.0, 2000.0, 100.0});
    model.SetChainage(MVI_DefSta, 1200.0);
    model.SetDouble(MVI_DefEst, 1003.0);
    model.SetDouble(MVI_DefNor, 2004.0);
    model.SetDouble(MVI_DelSta, 0.04);
    model.SetDouble(MVI_DelHosPntStk, -0.03);
    model.SetDouble(MVI_BulVt, 0.04);  // the point is too low, by less than the limit
    show();
    // The target lies 3 m east and 4 m north of the point. With north up that is 4 m ahead and 3 m
    // to the side, 5 m in all.
    EXPECT_NEAR(model.GetDouble(MVI_StkOutGoInOut).GetDbl(), 4.0, 1e-9);
    EXPECT_NEAR(model.GetDouble(MVI_StkOutGoLftRgt).GetDbl(), 3.0, 1e-9);
    EXPECT_NEAR(model.GetDouble(MVI_StkOutGoDist).GetDbl(), 5.0, 1e-9);
    EXPECT_TRUE(calculator.IsWithinHorizontalTolerance());
    EXPECT_TRUE(calculator.IsWithinVerticalTolerance());
    EXPECT_EQ(calculator.GetResult().chainageDifference.value, 0.04);

    // The limits differ by direction: 0.04 m too low is within 0.05, but 0.04 m too high exceeds
    // 0.02.
    model.SetDouble(MVI_BulVt, -0.04);  // as much too high is too much
    model.SetDouble(MVI_DefStaInc, -10.0);
    show();
    EXPECT_FALSE(calculator.IsWithinVerticalTolerance());
    // MVI_DelSta is still 0.04; the negative increment turns the sign.
    EXPECT_EQ(calculator.GetResult().chainageDifference.value, -0.04) << "the user walks back";
    EXPECT_EQ(calculator.GetResult().offsetDifference.value, 0.03);

    // Turning the view takes effect at once, without a notification.
    view.SetReverse(true);
    EXPECT_NEAR(model.GetDouble(MVI_StkOutGoInOut).GetDbl(), -4.0, 1e-9);

    model.InitValue(MVI_DefSta);
    show();
    EXPECT_FALSE(model.GetDouble(MVI_StkOutGoDist).IsValid()) << "nothing to stake";
    model.InitValue(MVI_ActPnt);
    show();
    EXPECT_FALSE(model.GetDouble(MVI_StkOutGoInOut).IsValid());
}

}  // namespace
}  // namespace WP
