/*
 * Checks the values behind setting out: how the model stores and derives them, the guides and
 * warnings computed from them, and what survives in the job and in the configuration records. Most
 * tests start a method, take its SetoutModelC, set inputs by their MVI_ number and read the
 * results back the same way. The wizard holds the task and its lines, and storing or loading a
 * task also carries values of the model. After the wizard is cleared, the layer is read from the
 * job before a task is loaded, since the task refers to lines of that layer.
 */
#include "CPI_ConfigSetArchive.h"
#include "TST_ManualClock.h"
#include "WP_SetoutSlopeData.h"
#include "WP_SetoutTest.h"
#include "WP_TimeOfDay.h"

#include <cmath>
#include <functional>
#include <numbers>

namespace WP {
namespace {

constexpr double PI = std::numbers::pi;

// Several items are views of one stored value: the northing is read from the measured point, and
// clearing the height leaves that point with an undefined Z.
TEST_F(SetoutTestC, ValuesKeepTheirOwnRules)
{
    SetoutModelC& model = *Start(SO_CheckStringline).GetSetoutModel();
    model.SetPt3D(MVI_ActPnt, {10.0, 20.0, 30.0});
    EXPECT_EQ(model.GetDouble(MVI_ActNor), 20.0);
    model.SetDouble(MVI_ActHgt, {});
    EXPECT_TRUE(GMP::IsNAN(model.GetPt3D(MVI_ActPnt).GetZ()));

    model.SetDouble(MVI_DefOff, 1.5);
    // An offset that isn't applied reads as 0, but 1.5 stays stored and comes back as soon as the
    // flag is set.
    EXPECT_EQ(model.GetDouble(MVI_DefOff), 0.0);
    model.SetBool(MVI_ApplyDefOff, true);
    EXPECT_EQ(model.GetDouble(MVI_DefOff), 1.5);

    // Only the low 16 bits of the id count: 65537 = 65536 + 1 reads as 1.
    model.SetLong(MVI_2ndDtmId, 65537);
    EXPECT_EQ(model.GetLong(MVI_2ndDtmId), 1);
    // The number and the text of this item are kept apart, so writing one leaves the other.
    // Clearing the item itself doesn't touch the text, which goes when MVI_ActPntTime is cleared.
    model.SetDouble(MVI_Bul12, 3.0);
    model.SetStr(MVI_Bul12, "P1");
    EXPECT_EQ(model.GetDouble(MVI_Bul12), 3.0);
    EXPECT_EQ(model.GetStr(MVI_Bul12), "P1");
    model.InitValue(MVI_Bul12);
    EXPECT_EQ(model.GetStr(MVI_Bul12), "P1");
    model.InitValue(MVI_ActPntTime);
    EXPECT_TRUE(model.GetStr(MVI_Bul12).IsEmpty());

    m_pWizard->SetTaskName("North");
    // The model was never given this name; it reads it from the wizard.
    EXPECT_EQ(model.GetStr(MVI_NamTskStl), "North");
    model.InitSetoutData(0);
    EXPECT_TRUE(model.GetPt3D(MVI_ActPnt).IsEmpty());
    // A reset gives this angle a right angle as its default, while the measured point becomes
    // empty.
    EXPECT_EQ(model.GetDouble(MVI_DefDirOffAng), PI / 2.0);
}

// Init clears a calculation but has to leave what the user typed. An empty hinge offset reads as a
// valid 0, so callers get a number either way.
TEST(SetoutSlopeDataTest, RatiosOfTheUserOutliveACalculation)
{
    SetoutSlopeDataC slopes;
    slopes.SetDouble(MVI_ManSlpCutRatio, 1.5);
    slopes.SetDouble(MVI_ManSlpHngOff, 2.0);
    slopes.Init();
    RCL::DoubleC value;
    EXPECT_TRUE(slopes.GetDouble(MVI_ManSlpCutRatio, value));
    EXPECT_EQ(value, 1.5);
    slopes.SetDouble(MVI_ManSlpHngOff, {});
    EXPECT_TRUE(slopes.GetDouble(MVI_ManSlpHngOff, value));
    EXPECT_EQ(value, 0.0);
}

// The target is 3 m east and 4 m north of the user, so it is 5 m away at the bearing atan2(3, 4) =
// 0.6435. MVI_Bul7 is the direction the user faces and MVI_Bul3 the turn from there to the target.
// MVI_Bul1 and MVI_BulHz split the 5 m into ahead and right, 5 cos and 5 sin of that turn.
TEST_F(SetoutTestC, GuidesInEachOrientation)
{
    SetoutModelC& model = *Start(SO_StakeStringline).GetSetoutModel();
    model.SetPt3D(MVI_ActPnt, {1000.0, 2000.0, 100.0});
    model.SetPt3D(MVI_PrvPnt, {999.0, 2000.0, 100.0});  // walking east
    model.SetDouble(MVI_PrvPntTime, 10.0);
    model.SetDouble(MVI_ActPntTime, 11.0);
    model.SetDouble(MVI_DefEst, 1003.0);
    model.SetDouble(MVI_DefNor, 2004.0);
    model.SetDouble(MVI_KnwEst, 1000.0);
    model.SetDouble(MVI_KnwNor, 1990.0);  // south of the user
    model.SetDouble(MVI_ActTngCtl, 1.0);
    // A negative increment means working against the chainage, which turns the alignment's
    // direction of 1.0 round by π.
    model.SetDouble(MVI_DefStaInc, -10.0);
    model.SetDouble(MVI_DelSta, 7.0);
    model.SetDouble(MVI_DelHosPntStk, 2.0);

    const double bearing = std::atan2(3.0, 4.0);
    struct CaseT {
        short m_iKind;
        double m_dOrientation, m_dTurn, m_dAhead, m_dRight, m_dAlong, m_dAcross;
    };
    // Facing east, the target is 3 m ahead and 4 m to the left, hence 3 and -4. Turns stay within
    // ±π: for the alignment 0.6435 - 1 - π = -3.498 becomes 2.785. In that row the last two values
    // are MVI_DelSta and MVI_DelHosPntStk with the sign reversed, not parts of the 5 m.
    const CaseT cases[] = {
        {ORIENTATE_North, 0.0, bearing, 4.0, 3.0, -4.0, -3.0},
        {ORIENTATE_Point, PI, bearing - PI, -4.0, -3.0, -4.0, -3.0},
        {ORIENTATE_Arrow, PI / 2.0, bearing - PI / 2.0, 3.0, -4.0, 3.0, -4.0},
        {ORIENTATE_Alignment, 1.0 + PI, bearing - 1.0 + PI, 5.0 * std::cos(bearing - 1.0 - PI),
         5.0 * std::sin(bearing - 1.0 - PI), -7.0, -2.0},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_iKind);
        m_pSettings->SetItemVal(RoadConfigModelC::MI_nOPTOrientateType, c.m_iKind);
        m_pSettings->SetItemVal(RoadConfigModelC::MI_nGPSOrientateType, c.m_iKind);
        model.CalcGuidanceValues();
        EXPECT_NEAR(model.GetDouble(MVI_ActDstPntDefPnt).GetDbl(), 5.0, 1e-9);
        EXPECT_NEAR(model.GetDouble(MVI_ActDirPntDefPnt).GetDbl(), bearing, 1e-9);
        EXPECT_NEAR(model.GetDouble(MVI_Bul7).GetDbl(), c.m_dOrientation, 1e-9);
        EXPECT_NEAR(model.GetDouble(MVI_Bul3).GetDbl(), c.m_dTurn, 1e-9);
        EXPECT_NEAR(model.GetDouble(MVI_Bul1).GetDbl(), c.m_dAhead, 1e-9);
        EXPECT_NEAR(model.GetDouble(MVI_BulHz).GetDbl(), c.m_dRight, 1e-9);
        EXPECT_NEAR(model.GetDouble(MVI_Bul10).GetDbl(), c.m_dAlong, 1e-9);
        EXPECT_NEAR(model.GetDouble(MVI_Bul9).GetDbl(), c.m_dAcross, 1e-9);
    }
    // Without an easting there is no target, and the guides must become undefined instead of
    // keeping the figures of the last round.
    model.InitValue(MVI_DefEst);
    model.CalcGuidanceValues();
    EXPECT_FALSE(model.GetDouble(MVI_Bul1).IsValid());
    EXPECT_FALSE(model.GetDouble(MVI_ActDstPntDefPnt).IsValid());
}

// The user faces the instrument along the line from the target, so the direction is bearing + π.
// The way to the target, 6 east and 2 south, splits on that direction into -3.6 + 1.6 = -2 ahead
// and -4.8 - 1.2 = -6 to the right. MVI_Bul4 is 0 because user and target are both 10 m from the
// station.
TEST_F(SetoutTestC, GuidesSeenFromTheStation)
{
    // 10 m north of the instrument stands the user; the defined point is as far, 6 m east and 8 m north of it.
    m_pRoadModel->m_station = {1000.0, 1990.0, 100.0};
    SetoutModelC& model = *Start(SO_StakeStringline).GetSetoutModel();
    m_pSettings->SetItemVal(RoadConfigModelC::MI_nOPTOrientateType, short{ORIENTATE_Station});
    model.SetPt3D(MVI_ActPnt, {1000.0, 2000.0, 100.0});
    model.SetDouble(MVI_DefEst, 1006.0);
    model.SetDouble(MVI_DefNor, 1998.0);
    const double bearing = std::atan2(6.0, 8.0);
    const std::pair<int, double> expected[] = {
        {MVI_Bul7, bearing + PI}, {MVI_Bul3, -bearing}, {MVI_Bul4, 0.0},   {MVI_Bul5, bearing},
        {MVI_Bul1, -2.0},         {MVI_BulHz, -6.0},    {MVI_Bul10, -2.0}, {MVI_Bul9, 6.0},
    };
    model.CalcGuidanceValues();
    for (const auto& [item, value] : expected) {
        EXPECT_NEAR(model.GetDouble(item).GetDbl(), value, 1e-9) << item;
    }
    model.SetOrientationReverse(true);
    model.CalcGuidanceValues();
    EXPECT_NEAR(model.GetDouble(MVI_Bul7).GetDbl(), bearing, 1e-9) << "the user looks the other way";
}

// The check type decides which values count, and the rows put 9 m into values their type has to
// ignore. The sign of the chainage difference doesn't matter: -0.06 exceeds 0.05. A negative
// MVI_BulVt means that the point is above the design. An undefined position gives no warning.
TEST_F(SetoutTestC, WarnsAboutExceededLimits)
{
    using C = RoadConfigModelC;
    constexpr unsigned warning = 6617;
    struct CaseT {
        short m_iType;
        double m_dChainage, m_dPosition, m_dFill;
        bool m_bWarns;
    };
    const CaseT cases[] = {
        {QUAL_ChOff, 0.05, 9.0, 9.0, false},  // the limit itself is within
        {QUAL_ChOff, -0.06, 0.0, 0.0, true},
        {QUAL_PosHt, 9.0, 0.01, 0.0, false},
        {QUAL_PosHt, 0.0, 0.01, -0.03, true},  // too high
        {QUAL_Ht, 0.0, 0.0, 0.03, true},       // too low
        {QUAL_Pos, 0.0, GMP::UNDEFINED, 9.0, false},
    };
    SetoutModelC& model = *Start(SO_StakeStringline).GetSetoutModel();
    m_pSettings->SetItemVal(C::MI_bQualityCheck, true);
    m_pSettings->SetItemVal(C::MI_dChainageLimit, 0.05);
    for (const CaseT& c : cases) {
        SCOPED_TRACE(testing::Message() << c.m_iType << " " << c.m_dChainage);
        m_pSettings->SetItemVal(C::MI_nQualityCheckType, c.m_iType);
        model.SetDouble(MVI_DelSta, c.m_dChainage);
        model.SetDouble(MVI_DelHosPntStk, 0.0);
        model.SetDouble(MVI_ActDstPntDefPnt, c.m_dPosition);
        model.SetDouble(MVI_BulVt, c.m_dFill);
        EXPECT_EQ(model.IsOutOfTolerance(), c.m_bWarns);  // tests refuse the point
        // TakeMessages also empties the list, so a warning can't be counted again in the next row.
        EXPECT_EQ(TakeMessages(), c.m_bWarns ? std::vector<unsigned>{warning} : std::vector<unsigned>());
    }
    m_pSettings->SetItemVal(C::MI_nQualityCheckType, short{QUAL_Ht});
    // An empty limit switches off its side of the check; it doesn't act as 0 and doesn't fall back
    // to a default. Otherwise a point 9 m too high would have to warn.
    m_pSettings->SetItemEmpty(C::MI_dHeightLimitUp);
    model.SetDouble(MVI_BulVt, -9.0);
    EXPECT_FALSE(model.IsOutOfTolerance()) << "the user has cleared the limit";
}

TEST_F(SetoutTestC, WarnsWithNumbersThatReadBeyondTheLimit)
{
    using C = RoadConfigModelC;
    const struct {
        double m_dUp, m_dDown, m_dHeight;
        const char* m_szText;
    } cases[] = {
        {0.02, -0.02, 0.035, "0.020 m: 0.035 m."},
        {0.02, -0.02, 0.02004, "0.02000 m: 0.02004 m."},
        {0.02, -0.02, -0.0203, "-0.0200 m: -0.0203 m."},
        {-0.01, -0.02, -0.00996, "-0.01000 m: -0.00996 m."},  // he wants it below the design
    };
    SetoutModelC& model = *Start(SO_StakeStringline).GetSetoutModel();
    m_pSettings->SetItemVal(C::MI_bQualityCheck, true);
    m_pSettings->SetItemVal(C::MI_nQualityCheckType, short{QUAL_Ht});
    for (const auto& c : cases) {
        m_pSettings->SetItemVal(C::MI_dHeightLimitUp, c.m_dUp);
        m_pSettings->SetItemVal(C::MI_dHeightLimitDown, c.m_dDown);
        // The model holds the height still to be filled, which is the height above the design with
        // its sign reversed.
        model.SetDouble(MVI_BulVt, -c.m_dHeight);
        model.IsOutOfTolerance();
        const auto messages = GUI::ScreenC::Instance()->TakeMessages();
        ASSERT_EQ(messages.size(), 1U);
        EXPECT_NE(messages.front().m_strText.ToUtf8().find(c.m_szText), std::string::npos)
            << messages.front().m_strText.ToUtf8();
    }
}

// Stores a task, clears the wizard and loads everything again. The chainage and its increment are
// stored by StoreSetoutData after the task itself, and they come back with LoadTask all the same.
TEST_F(SetoutTestC, TasksComeBackFromTheJob)
{
    SetoutModelC& model = *Start(SO_CheckStringline).GetSetoutModel();
    UseSampleRoad();
    const auto line = m_pWizard->GetLayer(0)->GetStringline(0);
    ASSERT_TRUE(m_pWizard->SetSelectedLine({line->GetUniqueId(), SD_RoadJob, nullptr}, LINE_Mid));
    EXPECT_EQ(m_pWizard->GetSetoutStringline(), line.Get());
    m_pWizard->SetTaskName("Kerb");
    m_pWizard->SetShiftBeginVert(0.25);
    m_pWizard->SetChainageEndVert({1500.0, 1});
    m_pWizard->SetSlopeMethod(SLM_None);
    ASSERT_TRUE(m_pWizard->StoreTask(false));
    const unsigned id = m_pWizard->GetCurrentTaskId();
    model.SetChainage(MVI_DefSta, {1200.0, 0});
    model.SetDouble(MVI_DefStaInc, 5.0);
    ASSERT_TRUE(m_pWizard->StoreSetoutData());

    // Clears the task in memory, so that what is found afterwards can only come from the job. The
    // layer has to be read again first, or the stored line couldn't be found.
    m_pWizard->Init(ObjectWizardModelC::WD_All);
    ASSERT_TRUE(m_pWizard->GetLayerFromDb());
    ASSERT_TRUE(m_pWizard->LoadAllTasks(true));
    ASSERT_EQ(m_pWizard->GetTaskCount(), 1);
    EXPECT_EQ(m_pWizard->GetTask(0, SO_Name)->GetName(), "Kerb");
    ASSERT_TRUE(m_pWizard->LoadTask(id));
    EXPECT_EQ(m_pWizard->GetShiftBeginVert(), 0.25);
    EXPECT_EQ(m_pWizard->GetChainageEndVert().GetScopeId(), 1);
    EXPECT_EQ(m_pWizard->GetSlopeMethod(), SLM_None);
    EXPECT_EQ(m_pWizard->GetSelectedLine(LINE_Mid)->GetUniqueId(), line->GetUniqueId());
    EXPECT_EQ(model.GetDouble(MVI_DefStaInc), 5.0);
    EXPECT_EQ(model.GetChainage(MVI_DefSta), RCL::ChainageC(1200.0));

    // Storing under another name adds a second task and leaves the loaded one alone. Once the
    // default name is in use and the tasks are read again, GetDefaultTaskName has to come up with
    // a free one.
    m_pWizard->SetTaskName(m_pWizard->GetDefaultTaskName());
    ASSERT_TRUE(m_pWizard->StoreTask(false));
    ASSERT_TRUE(m_pWizard->LoadAllTasks(true));
    EXPECT_EQ(m_pWizard->GetTaskCount(), 2);
    EXPECT_FALSE(m_pWizard->IsTaskNameExists(m_pWizard->GetDefaultTaskName()));
    EXPECT_TRUE(m_pWizard->DeleteTask(id));
    // The task is gone by now, so a second deletion reports failure and removes nothing else.
    EXPECT_FALSE(m_pWizard->DeleteTask(id));
    EXPECT_EQ(m_pWizard->GetTaskCount(), 1);
}

// Each setting gets a value of its own, so two that were swapped or stored in the same place would
// come back wrong. The tables pair the setter with the getter, and a failure prints the index of
// its row.
TEST_F(SetoutTestC, TasksKeepEachSettingApart)
{
    using W = ObjectWizardModelC;
    struct LengthT {
        void (W::*m_set)(double);
        double (W::*m_get)() const;
    };
    struct PlaceT {
        void (W::*m_set)(const RCL::ChainageC&);
        const RCL::ChainageC& (W::*m_get)() const;
    };
    const LengthT lengths[] = {
        {&W::SetShiftBeginHoriz, &W::GetShiftBeginHoriz},
        {&W::SetShiftEndHoriz, &W::GetShiftEndHoriz},
        {&W::SetShiftBeginVert, &W::GetShiftBeginVert},
        {&W::SetShiftEndVert, &W::GetShiftEndVert},
        {&W::SetRailOverBatterCut, &W::GetRailOverBatterCut},
        {&W::SetRailOverGroundCut, &W::GetRailOverGroundCut},
        {&W::SetRailOverBatterFill, &W::GetRailOverBatterFill},
        {&W::SetRailOverGroundFill, &W::GetRailOverGroundFill},
        {&W::SetRefOffset, &W::GetRefOffset},
        {&W::SetTravellerHeight, &W::GetTravellerHeight},
    };
    const PlaceT places[] = {
        {&W::SetChainageBeginHoriz, &W::GetChainageBeginHoriz},
        {&W::SetChainageEndHoriz, &W::GetChainageEndHoriz},
        {&W::SetChainageBeginVert, &W::GetChainageBeginVert},
        {&W::SetChainageEndVert, &W::GetChainageEndVert},
        {&W::SetPlotChainage, &W::GetPlotChainage},
    };
    Start(SO_StakeSlope);
    UseSampleRoad();
    for (std::size_t i = 0; i < std::size(lengths); ++i) {
        // Multiples of 0.125 are exact in binary, so the values can be compared for equality after
        // the round trip.
        std::invoke(lengths[i].m_set, m_pWizard, 0.125 * static_cast<double>(i + 1));
    }
    for (std::size_t i = 0; i < std::size(places); ++i) {
        std::invoke(places[i].m_set, m_pWizard, 1100.0 + static_cast<double>(i));
    }
    m_pWizard->SetShiftHoriz(SHF_Cubic);
    m_pWizard->SetShiftVert(SHF_ReverseArcs);
    m_pWizard->SetBeforeAfterHoriz(BA_Zero);
    m_pWizard->SetBeforeAfterVert(BA_Continue);
    // Only the horizontal flag is set, which shows a mix-up with the vertical one.
    m_pWizard->SetApplyShiftHoriz(true);
    // The reference hinge decides which slope line is set out: with the right one chosen, the line
    // of LINE_RgtSlope is the setout line and the left one becomes the second.
    m_pWizard->SetRefHingeLine(RHL_Right);
    const auto layer = m_pWizard->GetLayer(0);
    const unsigned left = layer->GetStringline(0)->GetUniqueId();
    const unsigned right = layer->GetStringline(1)->GetUniqueId();
    ASSERT_TRUE(m_pWizard->SetSelectedLine({left, SD_RoadJob, nullptr}, LINE_LftSlope));
    ASSERT_TRUE(m_pWizard->SetSelectedLine({right, SD_RoadJob, nullptr}, LINE_RgtSlope));
    ASSERT_TRUE(m_pWizard->StoreTask(false));
    const unsigned id = m_pWizard->GetCurrentTaskId();

    m_pWizard->Init(W::WD_All);
    ASSERT_TRUE(m_pWizard->GetLayerFromDb());
    ASSERT_TRUE(m_pWizard->LoadTask(id));
    for (std::size_t i = 0; i < std::size(lengths); ++i) {
        EXPECT_EQ(std::invoke(lengths[i].m_get, m_pWizard), 0.125 * static_cast<double>(i + 1)) << "length " << i;
    }
    for (std::size_t i = 0; i < std::size(places); ++i) {
        EXPECT_EQ(std::invoke(places[i].m_get, m_pWizard).GetDbl(), 1100.0 + static_cast<double>(i))
            << "chainage " << i;
    }
    EXPECT_EQ(m_pWizard->GetShiftHoriz(), SHF_Cubic);
    EXPECT_EQ(m_pWizard->GetShiftVert(), SHF_ReverseArcs);
    EXPECT_EQ(m_pWizard->GetBeforeAfterHoriz(), BA_Zero);
    EXPECT_EQ(m_pWizard->GetBeforeAfterVert(), BA_Continue);
    EXPECT_TRUE(m_pWizard->IsApplyShiftHoriz());
    EXPECT_FALSE(m_pWizard->IsApplyShiftVert());
    EXPECT_EQ(m_pWizard->GetSetoutStringline()->GetUniqueId(), right);
    EXPECT_EQ(m_pWizard->GetSecondStringline()->GetUniqueId(), left);
}

// The slope typed by the user lives in the model and not in the wizard, yet StoreTask and LoadTask
// have to carry it.
TEST_F(SetoutTestC, TasksKeepTheUsersSlope)
{
    SetoutModelC& model = *Start(SO_StakeManualSlope).GetSetoutModel();
    UseSampleRoad();
    const unsigned line = m_pWizard->GetLayer(0)->GetStringline(0)->GetUniqueId();
    ASSERT_TRUE(m_pWizard->SetSelectedLine({line, SD_RoadJob, nullptr}, LINE_Mid));
    model.SetDouble(MVI_ManSlpCutRatio, 0.8);
    model.SetLong(MVI_ManSlpHngType, SLH_HeightDifference);
    model.SetDouble(MVI_ManSlpHngOff, 2.0);
    model.SetDouble(MVI_ManSlpHngHgtDif, 0.5);
    ASSERT_TRUE(m_pWizard->StoreTask(false));
    // Changed after storing, so that the 0.8 found below must come from the job and not from
    // memory.
    model.SetDouble(MVI_ManSlpCutRatio, 1.2);
    ASSERT_TRUE(m_pWizard->LoadTask(m_pWizard->GetCurrentTaskId()));
    EXPECT_EQ(model.GetDouble(MVI_ManSlpCutRatio), 0.8);
    EXPECT_EQ(model.GetLong(MVI_ManSlpHngType), SLH_HeightDifference);
    EXPECT_EQ(model.GetDouble(MVI_ManSlpHngOff), 2.0);
    EXPECT_EQ(model.GetDouble(MVI_ManSlpHngHgtDif), 0.5);
}

// Writes the record by hand, field by field, instead of through the wizard. A change in the order
// or the types of the fields would otherwise go unnoticed, as writer and reader would change
// together.
TEST_F(SetoutTestC, TheRecordOfSlopesIsThatOfYesterday)
{
    constexpr int archiveId = 27;
    CPI::ConfigSetArchiveC stored(TEXTS, archiveId);
    stored.SetVersionNumber(1);
    stored.Write(true);
    stored.Write(short{2});
    // The first of the six distances is the batter rail in cut and the last the traveller height,
    // so checking these two shows a shift in the sequence.
    for (const double distance : {0.1, 0.2, 0.3, 0.4, 0.5, 1.6}) {
        stored.Write(distance);
    }
    stored.Write(short{1});
    ASSERT_TRUE(stored.Store());

    // The constructor reads the record, so it has to be stored before the wizard is made.
    ObjectWizardModelC wizard;
    EXPECT_TRUE(wizard.IsApplyAdvancedSlope());
    EXPECT_EQ(wizard.GetSlopeMethod(), SlopeMethodT(2));
    EXPECT_EQ(wizard.GetRailOverBatterCut(), 0.1);
    EXPECT_EQ(wizard.GetTravellerHeight(), 1.6);
    EXPECT_EQ(wizard.GetSlopeBatterRailMethod(), BatterRailT(1));

    wizard.SetSlopeMethod(SLM_None);
    EXPECT_TRUE(wizard.StoreSlopeStakeoutSettingsToConfigSet());
    CPI::ConfigSetArchiveC renewed(TEXTS, archiveId);
    bool isAdvanced = false;
    short method = 0;
    double distance = 0.0;
    EXPECT_TRUE(renewed.Load() && renewed.Read(isAdvanced) && renewed.Read(method) && renewed.Read(distance));
    // SLM_None is written as -1. The distance after it shows that the untouched fields are written
    // back unchanged.
    EXPECT_EQ(method, -1);
    EXPECT_EQ(distance, 0.1);
}

// The record consists of three flags in a fixed order, and a shorter one has to load too.
TEST_F(SetoutTestC, TheRecordOfOffsetsIsThatOfYesterday)
{
    constexpr int archiveId = 26;
    constexpr int items[] = {MVI_ApplyDefOff, MVI_UseDefDirOff, MVI_ApplyDefOff2ndLine};
    SetoutModelC& model = *Start(SO_StakeLayer).GetSetoutModel();
    // The order of the counts matters: the first round leaves all flags set, so in the second the
    // missing one has to be reset to false and not merely left alone.
    for (const std::size_t count : {3, 2}) {  // the second one is older than the last setting
        CPI::ConfigSetArchiveC stored(TEXTS, archiveId);
        stored.SetVersionNumber(1);
        for (std::size_t i = 0; i < count; ++i) {
            stored.Write(true);
        }
        ASSERT_TRUE(stored.Store());
        EXPECT_TRUE(model.LoadCfgSetData());
        for (std::size_t i = 0; i < std::size(items); ++i) {
            EXPECT_EQ(model.GetBool(items[i]), i < count) << i;
        }
    }

    model.SetBool(MVI_ApplyDefOff, false);
    EXPECT_TRUE(model.StoreCfgSetData());
    CPI::ConfigSetArchiveC renewed(TEXTS, archiveId);
    // Each variable starts with the opposite of what is expected, so a flag that isn't read can't
    // pass. IsAtEnd makes sure that nothing follows the third.
    bool isApplied = true, isAtAngle = false, isAppliedToSecond = true;
    EXPECT_TRUE(renewed.Load() && renewed.Read(isApplied) && renewed.Read(isAtAngle) &&
                renewed.Read(isAppliedToSecond) && renewed.IsAtEnd());
    EXPECT_TRUE(!isApplied && isAtAngle && !isAppliedToSecond);
}

// Stores one task before and one after the offsets are typed, then loads both in turn. Offsets
// that leaked from one task into the other, or were lost because they weren't applied, would show.
TEST_F(SetoutTestC, TasksKeepTheUsersOffsets)
{
    SetoutModelC& model = *Start(SO_StakeLayer).GetSetoutModel();
    EXPECT_FALSE(model.GetBool(MVI_UseDefOff)) << "as after a task was loaded";
    UseSampleRoad();
    ASSERT_TRUE(m_pWizard->StoreTask(false));
    const unsigned older = m_pWizard->GetCurrentTaskId();
    const std::pair<int, double> offsets[] = {{MVI_DefOff, 3.0},
                                              {MVI_DefHgtDif, 0.25},
                                              {MVI_DefDirOffAng, 1.0},
                                              {MVI_DefOff2ndLine, 0.5},
                                              {MVI_DefHgtDif2ndLine, -0.125}};
    for (const auto& [item, value] : offsets) {
        model.SetDouble(item, value);
    }
    model.SetBool(MVI_UseDefOff, true);
    model.SetBool(MVI_ApplyTogHos, true);
    // The offsets don't count just now, but stay typed.
    ASSERT_FALSE(model.GetBool(MVI_ApplyDefOff) || model.GetBool(MVI_ApplyDefOff2ndLine));
    ASSERT_TRUE(m_pWizard->StoreTask(false));
    ASSERT_TRUE(m_pWizard->StoreSetoutData());
    const unsigned id = m_pWizard->GetCurrentTaskId();

    // The older task has to bring back its own state, with the flags off and the angle at its
    // default, over what is in the model now.
    ASSERT_TRUE(m_pWizard->LoadTask(older));
    EXPECT_FALSE(model.GetBool(MVI_UseDefOff) || model.GetBool(MVI_ApplyTogHos));
    EXPECT_EQ(model.GetDouble(MVI_DefDirOffAng), PI / 2.0);
    ASSERT_TRUE(m_pWizard->LoadTask(id));
    EXPECT_TRUE(model.GetBool(MVI_UseDefOff) && model.GetBool(MVI_ApplyTogHos));
    // Without these flags an offset reads as 0, as MVI_DefOff does, and the comparison would say
    // nothing about what was stored.
    model.SetBool(MVI_ApplyDefOff, true);
    model.SetBool(MVI_ApplyDefOff2ndLine, true);
    for (const auto& [item, value] : offsets) {
        EXPECT_EQ(model.GetDouble(item), value) << item;
    }
}

// The configuration asks for the container in its destructor, during Cleanup. It has to reach the
// container that is ending, where the flag is still set; a fresh one would answer false.
TEST_F(SetoutTestC, ConfigurationsAskTheContainerWhileTheyEnd)
{
    class TunnelC : public TestRoadConfigC {
    public:
        // Holds only a reference, because the answer is written in the destructor and has to
        // outlive the object.
        explicit TunnelC(bool& answer) : m_answer(answer) {}
        ~TunnelC() override { m_answer = ConfigContainerC::Instance()->IsCheckSetoutActive(); }
        unsigned GetApplicationId() const override { return ODM::DbApplicationC::AT_Tunneling; }

    private:
        bool& m_answer;
    };
    bool answer = false;
    ConfigContainerC::Instance()->SetCheckSetoutActive(true);
    ASSERT_TRUE(ConfigContainerC::Instance()->AddConfig(new TunnelC(answer)));
    ConfigContainerC::Cleanup();
    EXPECT_TRUE(answer);
    EXPECT_FALSE(ConfigContainerC::Instance()->IsCheckSetoutActive());
}

// The limit is 250 ms: after 240 it is too early, after 10 more it is time. The 20 ms at the end
// of a round must not count in the next, where 20 + 240 = 260 would already pass;
// InitTimeSinceLastShot starts the count anew.
TEST_F(SetoutTestC, FourComputationsASecond)
{
    TST::ManualClockC clock;
    for (int i = 0; i < 20; ++i) {
        m_pRoadModel->InitTimeSinceLastShot();
        clock.Pass(240);
        EXPECT_FALSE(m_pRoadModel->Verify4HzUpdate());
        clock.Pass(10);
        EXPECT_TRUE(m_pRoadModel->Verify4HzUpdate()) << i;
        clock.Pass(20);
    }
}

// The time of day falls back to 0 at 86400 s. From 86399.5 to 0.5 it is 0.5 s before midnight and
// 0.5 s after it, where a plain difference would give -86399.
TEST(GeneralRoutinesTest, TimePassesMidnight)
{
    EXPECT_DOUBLE_EQ(DelayedForXSeconds(0.5, 86399.5), 1.0);
}

}  // namespace
}  // namespace WP
