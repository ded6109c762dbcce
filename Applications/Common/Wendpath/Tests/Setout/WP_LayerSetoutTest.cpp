/*
 * Measures points on and beside road layers and checks the offsets, heights and differences that
 * the setout methods write into the model. The main fixture loads the sample road, selects its
 * surface and activates a method for staking layers. A test then puts a point or a defined
 * chainage into the model, lets the method calculate and compares the model's items with values
 * from a formula for the first straight. Shifts, extensions, manual heights, the plot and the
 * stored records build on the same path. The last test uses a layer with kerbs and a method that
 * measures square to the surface.
 */
#include "GMAT_Constants.h"
#include "ODM_DbApplication.h"
#include "ODM_DbFeature.h"
#include "ODM_DbLayerLink.h"
#include "ODM_DbPointResult.h"
#include "WP_ACS_DbLayerHeaderAccessor.h"
#include "WP_ACS_DbLayerPointsAccessor.h"
#include "WP_CrossSection.h"
#include "WP_LayerSetoutMethod.h"
#include "WP_SetoutTest.h"
#include "WP_TessellonSetoutMethod.h"

#include <cmath>
#include <limits>

namespace WP {
namespace {

// In an expected value it means that the item has to be undefined.
constexpr double NOTHING = std::numeric_limits<double>::quiet_NaN();

// Supplies the configuration of the info page that the method needs for staking layers; its
// calculations are those of the base class.
class StakeLayerC : public LayerSetoutMethodC {
public:
    StakeLayerC() { SetInfoPageConfig(new InfoPageConfigC(SO_StakeLayer, NO_TOKEN)); }
};

/// On the surface of the sample road: straight at a bearing of 40°, rising by 2.5 % from 420 m at chainage 1000, and
/// falling by 2.5 % to both sides; lines at 3.5 m and 4.5 m.
class LayerSetoutTest : public SetoutTestC {
protected:
    LayerSetoutTest()
    {
        // The order counts: the road has to be there before one of its layers can be selected, and
        // the method has to be added before it can be activated and initialised.
        UseSampleRoad();
        SelectLayer(L"Road surface");
        EXPECT_TRUE(m_pConfig->m_methods.AddSetoutMethod(m_pMethod));
        EXPECT_TRUE(m_pConfig->m_methods.SetActiveSetoutMethod(SO_StakeLayer));
        m_pMethod->Init();
        m_pModel->InitSetoutData(0);
    }

    void SelectLayer(const wchar_t* name)
    {
        for (unsigned i = 0; i < m_pWizard->GetLayerCount(); ++i) {
            // An unknown name leaves the selection as it was, without a failure.
            if (m_pWizard->GetLayer(i)->GetName() == name) {
                m_pWizard->SetSelectedLayer(i);
            }
        }
    }

    static GMP::Point3DC GetPlace(double distance, double offset, double above)
    {
        const double bearing = 40.0 * GMAT::PI / 180.0;
        // Holds on the first straight, where the grade is constant. For 100 m, 2 m and 0.1 m the
        // height is 420 + 0.025 * 98 + 0.1 = 422.55. The crossfall goes on beyond the lines at 4.5
        // m, which suits the tests of extended slopes.
        return {600000.0 + distance * std::sin(bearing) + offset * std::cos(bearing),
                5200000.0 + distance * std::cos(bearing) - offset * std::sin(bearing),
                420.0 + 0.025 * (distance - std::abs(offset)) + above};
    }

    void MeasureAt(double distance, double offset, double above)
    {
        // Written straight into the model, so the chainage and everything else has to come from
        // the calculation that follows.
        m_pModel->SetPt3D(MVI_ActPnt, GetPlace(distance, offset, above));
        m_pMethod->CalculateAll();
    }

    void Expect(std::initializer_list<std::pair<int, double>> values) const
    {
        for (const auto& [id, value] : values) {
            const RCL::DoubleC found = m_pModel->GetDouble(id);
            // NaN is equal to nothing, not even itself, so it needs a branch of its own.
            if (std::isnan(value)) {
                EXPECT_FALSE(found.IsValid()) << "item " << id << ": " << found.GetDbl();
            } else {
                EXPECT_NEAR(found.GetDbl(), value, 1e-4) << "item " << id;
            }
        }
    }

    void DefinePoint(double chainage, double offset)
    {
        // Sets the wish only; the place and height follow with the next calculation. The values
        // stay in the model for later measurements of the same test.
        m_pModel->SetChainage(MVI_DefSta, chainage);
        m_pModel->SetDouble(MVI_DefOff, offset);
        m_pModel->SetBool(MVI_ApplyDefOff, true);
        m_pModel->SetBool(MVI_UseDefOff, true);
    }

    StakeLayerC* m_pMethod = new StakeLayerC;  ///< the road library's
    // Taken from the method, which therefore has to be declared first.
    SetoutModelC* m_pModel = m_pMethod->GetSetoutModel();
};

TEST_F(LayerSetoutTest, TellsWhereThePointLies)
{
    MeasureAt(100.0, 2.0, 0.1);
    const double slope = std::atan(0.025);
    // The point lies between the axis and the line at 3.5 m. It is 422.55 - 422.5 = 0.05 m above
    // the left one and 422.55 - 422.4125 = 0.1375 m above the right one. Differences to stake are
    // design minus measured, hence -0.1. Without a defined offset there is no sideways difference.
    Expect({{MVI_ActVosPntLay, 0.1},
            {MVI_ActVosPntXsl, -0.1},
            {MVI_ActSosPnt, -0.1 * std::cos(slope)},
            {MVI_ActHosPntStlLft, 2.0},
            {MVI_ActVosPntStlLft, 0.05},
            {MVI_ActHosPntStlRht, -1.5},
            {MVI_ActVosPntStlRht, 0.1375},
            {MVI_WidXsl, 3.5},
            {MVI_DesHgt, 422.45},
            {MVI_StkOff, 2.0},
            {MVI_DelHosPntStk, NOTHING},
            {MVI_DesHgtStk, 422.45},
            {MVI_DelVosPntStk, -0.1}});

    // Now between the lines at -4.5 and -3.5 m, half a metre from each.
    MeasureAt(100.0, -4.0, -0.2);
    Expect(
        {{MVI_ActVosPntLay, -0.2}, {MVI_ActHosPntStlLft, 0.5}, {MVI_ActHosPntStlRht, -0.5}, {MVI_DelVosPntStk, 0.2}});
}

TEST_F(LayerSetoutTest, GoesOnBesideTheLayerOnlyWhenWanted)
{
    MeasureAt(100.0, 6.0, 0.1);
    // 1.5 m beside the outer line the slope goes on: 420 + 0.025 * 94 = 422.35.
    Expect({{MVI_ActVosPntLay, 0.1}, {MVI_DesHgt, 422.35}});
    m_pWizard->SetExpandEndSlope(false);
    MeasureAt(100.0, 6.0, 0.1);
    Expect({{MVI_ActVosPntLay, NOTHING}, {MVI_DesHgt, NOTHING}});
    DefinePoint(1100.0, 6.0);
    // The place in plan does not need a surface, so the point counts as done although its height
    // is undefined.
    EXPECT_EQ(m_pMethod->CalculateDefinedPoint(true), LayerSetoutMethodC::DP_Done);
    Expect({{MVI_DefHgt, NOTHING}});
}

TEST_F(LayerSetoutTest, TheUserDecidesWhetherTheOuterSlopesGoOn)
{
    const auto choose = [this](short extension) {
        EXPECT_TRUE(m_pSettings->SetItemVal(RoadConfigModelC::MI_nExtendSlopesType, extension));
        // Takes away what has come up so far, so that the next check sees the messages of this
        // choice only.
        TakeMessages();
    };
    choose(SLOPEEXP_Yes_Warning);
    // One warning is enough: none follows further out, back on the layer or on the other side.
    for (const auto& [offset, messageCount] : {std::pair{6.0, 1U}, {7.0, 0U}, {2.0, 0U}, {-6.0, 0U}}) {
        MeasureAt(100.0, offset, 0.1);
        Expect({{MVI_ActVosPntLay, 0.1}});
        EXPECT_EQ(TakeMessages().size(), messageCount) << "offset " << offset;
    }
    choose(SLOPEEXP_Yes);
    MeasureAt(100.0, 2.0, 0.1);
    MeasureAt(100.0, 6.0, 0.1);
    Expect({{MVI_ActVosPntLay, 0.1}});
    choose(SLOPEEXP_No);
    MeasureAt(100.0, 6.0, 0.1);
    Expect({{MVI_ActVosPntLay, NOTHING}, {MVI_DelVosPntStk, NOTHING}});
    MeasureAt(100.0, 2.0, 0.1);
    Expect({{MVI_ActVosPntLay, 0.1}});
    // Covers the measurements since the last choice: leaving the slope out is not announced.
    EXPECT_TRUE(TakeMessages().empty());
}

TEST_F(LayerSetoutTest, GoesOnBeyondItsEndWhenTheUserWantsIt)
{
    constexpr int both = 1 << 1;
    constexpr int no = 1 << 3;
    for (const int answer : {no, both}) {
        SCOPED_TRACE(answer);
        // Without this the answer of the first round would still hold in the second.
        m_pWizard->SetLinesExpanded(true);  // the question comes anew
        DefinePoint(1000.0, 2.0);
        GUI::ScreenC::Instance()->AnswerNext(answer);
        // 5 m before the start of the road.
        MeasureAt(-5.0, 2.0, 0.1);
        EXPECT_EQ(TakeMessages(), std::vector<unsigned>{6601});
        Expect(
            {{MVI_ActVosPntLay, answer == both ? 0.1 : NOTHING}, {MVI_DelVosPntStk, answer == both ? -0.1 : NOTHING}});
        // Whatever the answer was, points on the road are not affected by it.
        MeasureAt(5.0, 2.0, 0.1);
        Expect({{MVI_ActVosPntLay, 0.1}});
    }
}

TEST_F(LayerSetoutTest, DefinesNoHeightWhereALineIsMissing)
{
    // Crowned; the left line has a gap from 40 to 60 m.
    ODM::DbDatabaseC* const job = GetJob(ABL::AppSystemInfoC::JM_RoadJob);
    const auto layer = ODM::DbFeatureC::Create(job, "Crowned", {});
    const auto add = [&](const std::vector<std::vector<GMP::Point3DC>>& paths) {
        // Each line is made with id 1, but just its polyline goes into the job, where it becomes a
        // feature of its own.
        return ODM::DbLayerLinkC::Create(layer,
                                         ODM::DbFeatureC::Create(job, "Line", MakeRoadLine(1, paths)->GetPolyline()));
    };
    add({{{0, 0, 10}, {0, 100, 10}}}).SetFlags(ODM::DbLayerLinkC::LLF_Centreline);
    add({{{-4, 0, 9.9}, {-4, 40, 9.9}}, {{-4, 60, 9.9}, {-4, 100, 9.9}}});
    add({{{4, 0, 9.9}, {4, 100, 9.9}}});
    // SelectLayer searches the wizard's layers, so the new one has to be read in first.
    m_pWizard->ReloadLayer();
    SelectLayer(L"Crowned");
    for (const double chainage : {30.0, 50.0, 70.0}) {
        SCOPED_TRACE(chainage);
        const bool isThere = chainage != 50.0;
        DefinePoint(chainage, -4.0);
        // At 50 m the left line has no node, so neither place nor height can be taken from it. The
        // right side of the same section is complete and still gives 9.9.
        EXPECT_EQ(m_pMethod->CalculateDefinedPoint(true),
                  isThere ? LayerSetoutMethodC::DP_Done : LayerSetoutMethodC::DP_NoNode);
        Expect({{MVI_DefHgt, isThere ? 9.9 : NOTHING}});
        DefinePoint(chainage, 4.0);
        EXPECT_EQ(m_pMethod->CalculateDefinedPoint(true), LayerSetoutMethodC::DP_Done);
        Expect({{MVI_DefHgt, 9.9}});
    }
}

TEST_F(LayerSetoutTest, ComparesWithTheShiftedLayer)
{
    m_pWizard->SetApplyShiftVert(true);
    m_pWizard->SetChainageBeginVert(1050.0);
    m_pWizard->SetChainageEndVert(1150.0);
    m_pWizard->SetShiftBeginVert(0.2);
    const double slope = GMAT::PI / 2.0 + std::atan(0.025);
    MeasureAt(100.0, 2.0, 0.1);
    // 422.45 + 0.2 = 422.65, so a point 0.1 m above the design is now 0.1 m below it. The shift at
    // the end was not set, and half way along the range the full 0.2 still applies.
    Expect({{MVI_ActVosPntLay, -0.1}, {MVI_DesHgt, 422.65}, {MVI_HgtStlLftCtl, 0.0}, {MVI_ActRatXsl, slope}});
    // Chainage 1200 lies behind the shifted range: there is no height to compare with, while the
    // crossfall remains.
    MeasureAt(200.0, 2.0, 0.1);
    Expect({{MVI_ActVosPntLay, NOTHING}, {MVI_ActRatXsl, slope}});
}

TEST_F(LayerSetoutTest, APegOfALayerThatWasMovedAsideIsRight)
{
    m_pWizard->SetApplyShiftHoriz(true);
    m_pWizard->SetChainageBeginHoriz(1000.0);
    m_pWizard->SetChainageEndHoriz(1200.0);
    m_pWizard->SetShiftBeginHoriz(0.5);
    m_pWizard->SetShiftEndHoriz(0.5);
    // The surface at 2.5 m is now the one that was at 2.0 m, which is 0.5 * 0.025 = 0.0125 m
    // higher than GetPlace gives for 2.5 m.
    const double moved = 0.5 * 0.025;  // the surface is that much higher here than it was
    // First without a defined point, as its values would remain in the model.
    for (const bool isDefined : {false, true}) {
        SCOPED_TRACE(isDefined);
        if (isDefined) {
            DefinePoint(1100.0, 2.0);
        }
        MeasureAt(100.0, 2.5, moved);
        Expect({{MVI_ActVosPntLay, 0.0}, {MVI_DelVosPntStk, 0.0}, {MVI_ActHosPntStlLft, 2.0}});
    }
}

TEST_F(LayerSetoutTest, PlacesTheDefinedPoint)
{
    DefinePoint(1050.0, -3.0);
    EXPECT_EQ(m_pMethod->CalculateDefinedPoint(true), LayerSetoutMethodC::DP_Done);
    const GMP::Point3DC point = GetPlace(50.0, -3.0, 0.0);
    Expect({{MVI_DefEst, point.GetX()}, {MVI_DefNor, point.GetY()}, {MVI_DefHgt, point.GetZ()}});

    MeasureAt(50.0, -2.0, 0.1);
    // From -2 to -3 is -1. In height it is 421.175 - 421.3 = -0.125: 0.1 m for the raised point
    // and 0.025 m for the crossfall.
    Expect({{MVI_StkOff, -3.0},
            {MVI_DelHosPntStk, -1.0},
            {MVI_DesHgtStk, point.GetZ()},
            {MVI_DelVosPntStk, point.GetZ() - GetPlace(50.0, -2.0, 0.1).GetZ()}});

    EXPECT_TRUE(m_pSettings->SetItemVal(RoadConfigModelC::MI_dWorkingCorridor, 1.0));
    DefinePoint(1060.0, -3.0);
    EXPECT_EQ(m_pMethod->CalculateDefinedPoint(true), LayerSetoutMethodC::DP_Done);
    Expect({{MVI_DefEst, GetPlace(60.0, -3.0, 0.0).GetX()}, {MVI_DefHgt, NOTHING}});  // no surface that narrow

    // Far behind the end of the road.
    DefinePoint(9000.0, -3.0);
    EXPECT_NE(m_pMethod->CalculateDefinedPoint(true), LayerSetoutMethodC::DP_Done);
}

TEST_F(LayerSetoutTest, PlacesDefinedPointsInCurvesAndBehindChainageEquations)
{
    struct CaseT {
        const char* m_szName;
        double m_dChainage, m_dOffset, m_dShift;
        GMP::Point3DC m_point;
    };
    // The axis lies at 431.25 m, where the curve falls by 5 % to its inside, and at 415.85 m.
    const CaseT cases[] = {
        {"right curve, inside", 1500.0, 3.0, 0.0, {600350.16798, 5200347.09398, 431.1}},
        {"moved there by the shift", 1500.0, 2.5, 0.5, {600350.16798, 5200347.09398, 431.125}},
        {"left of the last straight", 2850.0, -2.0, 0.0, {601411.20481, 5200935.91269, 415.8}},
    };
    m_pWizard->SetApplyShiftHoriz(true);
    m_pWizard->SetChainageBeginHoriz(1400.0);
    m_pWizard->SetChainageEndHoriz(2900.0);
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        m_pWizard->SetShiftBeginHoriz(c.m_dShift);
        DefinePoint(c.m_dChainage, c.m_dOffset);
        EXPECT_EQ(m_pMethod->CalculateDefinedPoint(true), LayerSetoutMethodC::DP_Done);
        Expect({{MVI_DefEst, c.m_point.GetX()}, {MVI_DefNor, c.m_point.GetY()}, {MVI_DefHgt, c.m_point.GetZ()}});

        // The way back: a rod on the calculated place must have nothing left to stake.
        m_pModel->SetPt3D(MVI_ActPnt, c.m_point);
        m_pMethod->CalculateAll();
        Expect({{MVI_DelSta, 0.0}, {MVI_DelHosPntStk, 0.0}, {MVI_DelVosPntStk, 0.0}});
    }
}

TEST_F(LayerSetoutTest, StakesAtTheMeasuredOffsetWithoutOneOfItsOwn)
{
    m_pModel->SetChainage(MVI_DefSta, 1050.0);
    EXPECT_EQ(m_pMethod->CalculateDefinedPoint(true), LayerSetoutMethodC::DP_Done);
    // The defined point is worked out again here: it keeps its chainage of 1050 and takes the 2 m
    // of the rod.
    MeasureAt(60.0, 2.0, 0.1);
    const GMP::Point3DC point = GetPlace(50.0, 2.0, 0.0);
    Expect({{MVI_DefEst, point.GetX()}, {MVI_DefNor, point.GetY()}});
}

TEST_F(LayerSetoutTest, TakesTheHeightThatTheUserTypes)
{
    EXPECT_TRUE(m_pSettings->SetItemVal(RoadConfigModelC::MI_bUseManualHeight, true));
    m_pModel->SetChainage(MVI_DefSta, 1050.0);
    m_pWizard->SetApplyShiftVert(true);
    m_pWizard->SetChainageBeginVert(1050.0);
    m_pWizard->SetChainageEndVert(1150.0);
    m_pWizard->SetShiftBeginVert(0.2);
    MeasureAt(100.0, 2.0, 0.1);
    // That of the design, which has the shift already, wherever the rod is.
    Expect({{MVI_ManHgt, NOTHING}, {MVI_DefHgt, 422.65}, {MVI_DesHgtStk, 422.65}, {MVI_DelVosPntStk, 0.1}});
    // Design and rod both fall by 0.025 m, so the difference stays.
    MeasureAt(100.0, 3.0, 0.1);
    Expect({{MVI_DelVosPntStk, 0.1}});

    m_pModel->SetDouble(MVI_ManHgt, 423.0);
    m_pModel->SetBool(MVI_ApplyDefOff, true);
    m_pModel->SetDouble(MVI_DefHgtDif, 0.5);
    // The model does not tell the method about a new manual height, so the test has to call this
    // itself.
    m_pMethod->OnManualHeightChanged();
    MeasureAt(100.0, 2.0, 0.1);
    // 423 + 0.5 = 423.5 to stake, and 423.5 - 422.55 = 0.95 m up to it.
    Expect({{MVI_DefHgt, 423.5}, {MVI_DesHgt, 423.0}, {MVI_DelVosPntStk, 0.95}, {MVI_BulVt, 0.95}});
    for (const bool hasOffset : {false, true}) {
        m_pModel->SetBool(MVI_UseDefOff, hasOffset);
        EXPECT_EQ(m_pMethod->CalculateDefinedPoint(false), LayerSetoutMethodC::DP_Done);
        // Without an offset in use the defined point has no height of its own, even though one was
        // typed.
        Expect({{MVI_DefHgt, hasOffset ? 423.5 : NOTHING}});
    }
    m_pModel->SetBool(MVI_UseDefOff, false);
    m_pModel->InitValue(MVI_ManHgt);
    m_pMethod->OnManualHeightChanged();
    Expect({{MVI_DefHgt, NOTHING}});
}

TEST_F(LayerSetoutTest, DrawsTheEdgeThatCounts)
{
    MeasureAt(100.0, 2.0, 0.1);
    const auto section = m_pModel->GetSection();
    // Clears what is there, so that the count shows the edges which ModifyPlot adds.
    section->RemoveAdditionalEdges();
    m_pMethod->ModifyPlot();
    EXPECT_EQ(section->GetAdditionalEdgeCount(), 1U);
    MeasureAt(100.0, 6.0, 0.1);
    m_pModel->GetSection()->RemoveAdditionalEdges();
    m_pMethod->ModifyPlot();
    EXPECT_EQ(m_pModel->GetSection()->GetAdditionalEdgeCount(), 2U) << "and its extension to the point";
}

TEST_F(LayerSetoutTest, KeepsTheResultsInTheJob)
{
    MeasureAt(100.0, 2.0, 0.1);
    const auto application = ODM::DbApplicationC::Create(GetJob(), "Road", 0, ODM::DbApplicationC::AT_Wendpath);
    const auto result = ODM::DbPointResultC::Create(GetJob(), "WPLayerPoints", *application, *StorePoint("P1"));
    ASSERT_TRUE(m_pModel->StorePointResult(result));
    ACS::DbLayerPointsAccessorC record;
    // Attached to the same result that the model has filled, so the record is read back as it was
    // stored.
    record.Attach(*result);
    EXPECT_NEAR(record.GetLayerHeightDiff(), 0.1, 1e-4);
    EXPECT_NEAR(record.GetOffsetRightStringline(), -1.5, 1e-4);
    EXPECT_EQ(StringC(record.GetRightStringlineName()), StringC("Road surface 3.5"));
    EXPECT_NEAR(record.GetCurrentChainage(), 1100.0, 1e-4);

    EXPECT_FALSE(m_pModel->StoreApplSettings()) << "without an application";
    m_pModel->SetDbApplication(application);
    ACS::DbLayerHeaderAccessorC header;
    header.Attach(*application);
    // The second round has to overwrite the first: an empty name must not leave the old one in the
    // record.
    for (const char* task : {"Night shift", ""}) {
        m_pWizard->SetTaskName(task);
        ASSERT_TRUE(m_pModel->StoreApplSettings());
        EXPECT_EQ(StringC(header.GetLayerTask()), StringC(task));
    }
    EXPECT_STREQ(header.GetSetoutType(), "Stake Layer");
    EXPECT_EQ(StringC(header.GetLayerName()), StringC("Road surface"));
    EXPECT_EQ(StringC(header.GetRoadJobName()), StringC("Site"));
}

// Gives the test a suite of its own, without the sample road of the fixture above.
class CompareWithLayerTest : public SetoutTestC {};

TEST_F(CompareWithLayerTest, MeasuresSquareToKerbs)
{
    // Northwards and level, 7 m wide between kerbs of 15 cm.
    const auto makeLine = [](unsigned id, double offset, double height) {
        return MakeRoadLine(id, {{{offset, 0, height}, {offset, 100, height}}});
    };
    UseRoad(makeLine(1, 0.0, 10.0));
    const auto layer = m_pWizard->GetSelectedLayer();
    unsigned id = 1;
    // From left to right, with ids 2 to 7. Two lines at the same offset but at 10.0 and 10.15 m
    // make the upright face of a kerb.
    for (const auto& [offset, height] :
         {std::pair(-5.0, 10.15), {-3.5, 10.15}, {-3.5, 10.0}, {3.5, 10.0}, {3.5, 10.15}, {5.0, 10.15}}) {
        layer->AddStringline(makeLine(++id, offset, height));
    }
    auto* const method = new TessellonSetoutMethod;
    ASSERT_TRUE(m_pConfig->m_methods.AddSetoutMethod(method));
    ASSERT_TRUE(m_pConfig->m_methods.SetActiveSetoutMethod(SO_CheckLayer));
    method->SetPerpendicular(true);

    struct CaseT {
        const char* m_szName;
        double m_dOffset, m_dHeight;
        double m_dDistance;  ///< from faces positive to their left
        double m_dFootOffset, m_dFootHeight;
    };
    // The nearest face decides. At 3.45 m the kerb is 0.05 m away and the road 0.075 m. Above the
    // edge the distance goes to the corner: 0.03 m across and 0.04 m up make 0.05 m. Beside the
    // layer its outer slope goes on level.
    const CaseT cases[] = {
        {"before the right kerb", 3.45, 10.075, 0.05, 3.5, 10.075},
        {"behind its face", 3.53, 10.075, -0.03, 3.5, 10.075},
        {"before the left kerb", -3.45, 10.075, -0.05, -3.5, 10.075},
        {"behind its face", -3.53, 10.075, 0.03, -3.5, 10.075},
        {"above the road", 3.3, 10.02, 0.02, 3.3, 10.0},
        {"below the road", -3.3, 9.98, -0.02, -3.3, 10.0},
        {"above a kerb's edge", 3.47, 10.19, 0.05, 3.5, 10.15},
        {"beside the layer", 5.5, 10.25, 0.1, 5.5, 10.15},
        {"beside the layer, left", -5.5, 10.05, -0.1, -5.5, 10.15},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        SetoutModelC& model = *method->GetSetoutModel();
        model.SetPt3D(MVI_ActPnt, {c.m_dOffset, 50.0, c.m_dHeight});
        method->CalculateAll();
        EXPECT_NEAR(model.GetDouble(MVI_ActSosPnt).GetDbl(), c.m_dDistance, 1e-9);
        // The road runs north from 0 m east, so the easting of the foot is its offset.
        EXPECT_NEAR(model.GetDouble(MVI_DesEst).GetDbl(), c.m_dFootOffset, 1e-9);
        EXPECT_NEAR(model.GetDouble(MVI_DesHgt).GetDbl(), c.m_dFootHeight, 1e-9);
    }
}

}  // namespace
}  // namespace WP
