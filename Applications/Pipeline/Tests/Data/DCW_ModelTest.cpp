/*
 * Tests the model without the item screens: how roles are mapped to codes, which height counts as
 * the ground over the pipe, what is known of a point from its measurement records, and whether two
 * jobs share a grid. Most tests store points through the fixture, let the model read or renew what
 * it derives from them, and compare the result. Where ground points are looked up by place, Read
 * has to come after they were stored, while the fixed point is looked up without it. Many tests
 * walk through a table of cases on one job, so a case either restores what it changed or builds on
 * the one before.
 */
#include "ABL_AppSystemInfo.h"
#include "ABL_PointMean.h"
#include "DCW_CodeMapping.h"
#include "DCW_ConfigModel.h"
#include "DCW_JobSystems.h"
#include "DCW_KnownItem.h"
#include "DCW_PipelineTest.h"
#include "GMP_TerrainModel.h"
#include "ODM_DbFeature.h"
#include "TLY_SamePlace.h"
#include "TST_Utm32.h"

#include <sqlite3.h>

namespace DCW {
namespace {

using SDI::PositionC;

using ModelTestC = PipelineTestC;

TEST_F(ModelTestC, RolesHaveToFitTheCodesOfTheJob)
{
    // Each case maps one role anew and leaves the others as the fixture set them. The message
    // number tells which rule was broken; WELD for the joint, for example, gives 8531, because the
    // weld role has that code already.
    const struct {
        const char* m_szName;
        RoleT m_role;
        const wchar_t* m_szCode;
        unsigned m_uMessage;  ///< 0: they fit
    } cases[] = {
        {"as they are", CMI_JOINT, L"JOINT", 0},
        {"no such code", CMI_JOINT, L"PIPE", 8501},
        {"one code for two roles", CMI_JOINT, L"WELD", 8531},
        {"both bends may share one", CMI_FIELD_BEND, L"MADE BEND", 0},
        {"a text for a length", CMI_JOINT_LENGTH, L"Heat number", 8532},
        {"an attribute of another code", CMI_WELD_JOINT_AHEAD, L"Length", 8531},
        {"one attribute for both joints", CMI_WELD_JOINT_AHEAD, L"Joint behind", 8503},
        {"attributes of a code that isn't chosen", CMI_WELD, L"", 0},
    };
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        // Kept so that the role can be set back below; otherwise the next case would fail for the
        // fault of this one.
        const StringC before = m_model.GetRoleName(c.m_role);
        m_model.GetCodeMapping()->SetCodelistName(c.m_role, c.m_szCode);
        // Drops what came before, so that the comparison below sees the messages of this
        // validation alone.
        TakeMessages();
        EXPECT_EQ(m_model.ValidateCodeMapping(), c.m_uMessage == 0);
        EXPECT_EQ(TakeMessages(), c.m_uMessage == 0 ? std::vector<unsigned>() : std::vector{c.m_uMessage});
        m_model.GetCodeMapping()->SetCodelistName(c.m_role, before);
    }
}

/// With the arrow keys a surveyor comes by all codes of the job.
TEST_F(ModelTestC, AttributesOfACodeComeBackWithIt)
{
    Run(new CodeMappingControllerC(&m_model));
    // Fields 2 and 11 are the roles of the weld and the loose end, as in the list of the fixture.
    // WELD is left for no code and for JOINT, which has no such attributes, and then chosen again:
    // the names of its attributes must have survived both steps.
    Act(R"([["Choose", 2, "-----"], ["Choose", 2, "JOINT"], ["Choose", 2, "WELD"],
            ["Choose", 11, "-----"], ["Key", 0]])");
    EXPECT_EQ(m_model.GetRoleName(CMI_WELD_LOCATION), StringC("Location"));
    EXPECT_EQ(m_model.GetRoleName(CMI_WELD_JOINT_AHEAD), StringC("Joint ahead"));
    EXPECT_EQ(m_model.GetRoleName(CMI_WELD_DEPTH_OF_COVER), StringC("Cover"));
    // Without its code the role counts as not chosen, although the name of its attribute is kept.
    EXPECT_FALSE(m_model.HasRole(CMI_LOOSE_END));
    EXPECT_EQ(m_model.GetRoleName(CMI_LOOSE_END_JOINT_ID), StringC("Joint")) << "for the next time";
}

TEST_F(ModelTestC, FindsTheGroundOverThePipe)
{
    StoreItem("G1", 1000.0, "", "GROUND");
    StoreItem("G2", 1010.0, "", "GROUND");
    // The test keeps the pointer to change the settings between the cases; Find has to follow them
    // without another Read.
    ConfigModelC* config = new ConfigModelC;
    m_model.SetConfigModel(config);
    m_model.m_oCoverReference.Read(m_model);
    // G2 at 1010 is the newest. From 1008 it is 2 m away and is taken; from 1001 it is 9 m away,
    // so the newest gives none, while the nearest gives G1 at 1 m. At 1015 even G2 is 5 m off. The
    // fixed point G1 is found from 1000 m away.
    const struct {
        const char* m_szName;
        int m_eReference;
        double m_dEast;
        const char* m_szGround;  ///< empty for none
    } cases[] = {
        {"beside the newest", CR_NewestGroundPoint, 1008.0, "G2"},
        {"the newest is far, an older one near", CR_NewestGroundPoint, 1001.0, ""},
        {"which is what the nearest is for", CR_NearestGroundPoint, 1001.0, "G1"},
        {"none within 5 m", CR_NearestGroundPoint, 1015.0, ""},
        {"the fixed point counts everywhere", CR_FixedPoint, 2000.0, "G1"},
        {"no terrain model", CR_TerrainModel, 1000.0, ""},
    };
    config->m_settings.m_strFixedHeightPoint = L"G1";
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        config->m_settings.m_eCoverReference = c.m_eReference;
        // Here east comes first, unlike in the positions that StoreItem sets.
        const auto ground = m_model.m_oCoverReference.Find(m_model, {c.m_dEast, 978.0, 97.0});
        EXPECT_EQ(ground ? ground->m_point->GetName() : StringC(), StringC(c.m_szGround));
    }
    // G2 now has a measured height of 98.5 and a typed one of 99.0. The typed one has to win once
    // the points are read again.
    Type("G2", 1010.0, 99.0);
    m_model.m_oCoverReference.Read(m_model);
    config->m_settings.m_eCoverReference = CR_NewestGroundPoint;
    EXPECT_EQ(m_model.m_oCoverReference.Find(m_model, {1010.0, 978.0, 97.0})->m_dHeight, 99.0);
}

/// The rod was longer, which is found out at the next one.
TEST_F(ModelTestC, ACorrectedGroundPointIsNotTheLastOneForThat)
{
    const auto corrected = StoreItem("G1", 1000.0, "", "GROUND");
    // G1 gets a second measurement and a mean, still before G2 is stored.
    ABL::StorePointMean(
        ODM::DbTechnicalPointC::Create(GetJob(), corrected->GetAbstractPoint(), corrected->GetPosition()));
    m_clock.Pass(1000);
    StoreItem("G2", 1002.0, "", "GROUND");
    m_clock.Pass(1000);
    // The mean of G1 is now younger than G2. Whoever went by the time of the mean would take G1
    // for the newest point.
    ABL::RenewPointMean(corrected->GetAbstractPoint());
    m_model.m_oCoverReference.Read(m_model);
    // 1001 is 1 m from G1 at 1000 and from G2 at 1002, so distance can't decide between them.
    const auto ground = m_model.m_oCoverReference.Find(m_model, {1001.0, 978.0, 97.0});
    ASSERT_TRUE(ground);
    EXPECT_EQ(ground->m_point->GetName(), StringC("G2"));
}

TEST_F(ModelTestC, TheTerrainIsTheGroundOnlyWhereItReaches)
{
    // The site job serves as the terrain job as well, so the model below is stored where it is
    // looked for.
    ASSERT_TRUE(Activate("Site", ABL::AppSystemInfoC::JM_DtmJob));
    // Rises by 0.25 m each metre to the east and by 0.1 m to the north.
    ODM::DbFeatureC::Create(GetJob(), "Ground",
                            new GMP::TerrainModelC({1000, 970, 100, 1010, 970, 102.5, 1010, 990, 104.5, 1000, 990, 102},
                                                   {0, 1, 2, 0, 2, 3}));
    auto* config = new ConfigModelC;
    config->m_settings.m_eCoverReference = CR_TerrainModel;
    m_model.SetConfigModel(config);
    m_model.m_oCoverReference.Read(m_model);
    const auto ground = m_model.m_oCoverReference.Find(m_model, {1004.0, 978.0, 97.0});
    ASSERT_TRUE(ground);
    // 4 m east and 8 m north of the corner with height 100: 100 + 4 * 0.25 + 8 * 0.1 = 101.8.
    EXPECT_NEAR(ground->m_dHeight, 101.8, 1e-9);
    // The height is interpolated in a triangle, so there is no point to name as its source.
    EXPECT_TRUE(ground->m_point.IsNull());
    // The terrain ends at 1010 in the east. Half a metre beyond, its plane must not be extended.
    EXPECT_FALSE(m_model.m_oCoverReference.Find(m_model, {1010.5, 978.0, 97.0})) << "beside the terrain";
}

TEST_F(ModelTestC, TheFixedPointIsTheOneThatTheJobHasNow)
{
    auto* config = new ConfigModelC;
    config->m_settings.m_eCoverReference = CR_FixedPoint;
    config->m_settings.m_strFixedHeightPoint = L"BM7";
    m_model.SetConfigModel(config);
    EXPECT_EQ(m_model.GetCoverReference(), StringC("a fixed point"));
    // Gives 0.0 for no ground. Read isn't called in this test: each Find has to look at the job as
    // it is then.
    const auto getHeight = [this] {
        const auto ground = m_model.m_oCoverReference.Find(m_model, {1000.0, 978.0, 97.0});
        return ground ? ground->m_dHeight : 0.0;
    };
    EXPECT_EQ(getHeight(), 0.0);
    const auto point = StoreItem("BM7", 1000.0, "", "GROUND");
    EXPECT_EQ(getHeight(), 98.5) << "measured meanwhile";
    SDI::PositionC position = point->GetPosition();
    position.SetHeight(99.0);
    point->SetPosition(position);
    EXPECT_EQ(getHeight(), 99.0) << "corrected";
    // A levelled point has a height but no north and east. It must be found all the same, as the
    // fixed point is chosen by its name and not by distance.
    position.SetCoordinates({GMP::UNDEFINED, GMP::UNDEFINED, 99.2});
    position.SetCoordinateClass(PositionC::CC_Control);
    ODM::DbTechnicalPointC::Create(GetJob(), point->GetAbstractPoint(), position);
    EXPECT_EQ(getHeight(), 99.2) << "levelled, and typed without a place";
    // There is no point 7. Neither the height found before nor BM7, whose name ends with 7, may be
    // given for it.
    config->m_settings.m_strFixedHeightPoint = L"7";
    EXPECT_EQ(getHeight(), 0.0) << "another one chosen";
}

/// A point that was measured again has a record for each time, a mean none, and an item at the place of another point
/// none either.
TEST_F(ModelTestC, WhatWasMeasuredHoldsForThePointOfTheItem)
{
    // The first call with an id makes the point; a later one adds another measurement to the same
    // point id. Each measurement gets its own record, and without a depth the record has line
    // results but no cover.
    const auto measure = [](const StringC& pointId, std::optional<double> depth, double chainage) {
        const auto known = ODM::DbAbstractPointC::Find(GetJob(), pointId);
        const auto point = known.IsNull()
                               ? StorePoint(pointId)
                               : ODM::DbTechnicalPointC::Create(
                                     GetJob(), known, known->GetTechnicalPoints().Query().Get()->GetPosition());
        auto record = AddRecord(point);
        record.SetLineResults(
            {.m_chainage = chainage, .m_offset = 0.1, .m_designHeight = {}, .m_heightDifference = {}});
        if (depth) {
            record.SetCover(100.0, *depth, {});
        }
        return point;
    };
    const auto first = measure("1", 1.4, 12.0);
    const auto second = measure("1", std::nullopt, 12.1);
    auto position = first->GetPosition();
    position.SetCoordinateClass(SDI::PositionC::CC_Averaged);
    // A third position under the same id, marked as averaged and without a record, so its values
    // have to come from the two measurements.
    const auto mean = ODM::DbTechnicalPointC::Create(GetJob(), first->GetAbstractPoint(), position);
    const auto weld = measure("2", 1.6, 24.0);
    const auto joint = TLY::CreateBatchPoint(weld, "3");
    // The mean has the chainage (12.0 + 12.1) / 2 = 12.05. Its depth is empty, because the last
    // measurement had no cover, and the 1.4 of the first must not stand in. Points 3 and 4 have no
    // record either and get that of the weld, point 4 by way of point 3.
    const struct {
        const char* m_szName;
        ODM::DbTechnicalPointRefC m_point;
        std::optional<double> m_depth;
        std::optional<double> m_chainage;
    } cases[] = {
        {"its own", first, 1.4, 12.0},
        {"no ground was near the second time", second, std::nullopt, 12.1},
        {"the cover measured last, and the mean of the places", mean, std::nullopt, 12.05},
        {"a joint at the place of its weld", joint, 1.6, 24.0},
        {"a pup at the place of that joint", TLY::CreateBatchPoint(joint, "4"), 1.6, 24.0},
        {"never measured by the pipeline", StorePoint("5"), std::nullopt, std::nullopt},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        EXPECT_EQ(m_model.GetDepthOfCover(c.m_point), c.m_depth);
        EXPECT_EQ(ReadLineResults(c.m_point).m_chainage, c.m_chainage);
    }
}

TEST_F(ModelTestC, TheDepthOfCoverFollowsHeightsThatAreCorrected)
{
    const auto move = [](const ODM::DbTechnicalPointRefC& point, double up) {
        SDI::PositionC position = point->GetPosition();
        position.SetHeight(position.GetHeight() + up);
        point->SetPosition(position);
    };
    const auto ground = StoreItem("G", 1000.0, "", "GROUND");
    // The ground is now at 98.5 + 1.5 = 100.0, which is the height given to SetCover below, and
    // the weld at 98.5 lies 1.5 m under it.
    move(ground, 1.5);
    // With the weld 0.5 m lower, the cover is 100.0 - 98.0 = 2.0; with the ground 0.2 m lower as
    // well, 99.8 - 98.0 = 1.8. In the last case the stored 1.4 differs from the recorded 1.5,
    // which marks it as typed, so it stays.
    const struct {
        const char* m_szName;
        double m_dStored, m_dWeldUp, m_dGroundUp;
        const char* m_szCover;
    } cases[] = {
        {"as measured", 1.5, 0.0, 0.0, "1.5"},
        {"the rod was longer", 1.5, -0.5, 0.0, "2.0"},
        {"so was that at the ground", 1.5, -0.5, -0.2, "1.8"},
        {"typed", 1.4, -0.5, 0.0, "1.4"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        const auto weld = StoreItem(c.m_szName, 1001.0, "W", "WELD", {{}, {}, {}, ToAttribute(c.m_dStored)});
        AddRecord(weld).SetCover(100.0, 1.5, ground);
        move(weld, c.m_dWeldUp);
        move(ground, c.m_dGroundUp);
        // The second round has to leave the value alone: a cover that was renewed once must
        // neither move again nor be taken for a typed one.
        for (int i = 0; i < 2; ++i) {
            RenewCovers(m_model);
            EXPECT_EQ(ReadItemOfPoint(weld).GetValue("Cover").ToUtf8(), c.m_szCover);
        }
        // Brings the ground back to 100.0, and the weld goes, so that the next case starts from
        // the same heights.
        move(ground, -c.m_dGroundUp);
        weld->Delete();
    }
}

TEST_F(ModelTestC, TheDepthOfCoverFollowsOnceTheJobCanBeWritten)
{
    const auto weld = StoreItem("1", 1001.0, "W1", "WELD", {{}, {}, {}, ToAttribute(1.4)});
    // The stored cover equals the recorded one, so it counts as calculated. From the heights it
    // would be 100.0 - 98.5 = 1.5, so there is something to renew.
    AddRecord(weld).SetCover(100.0, 1.4, {});
    sqlite3* file = nullptr;
    ASSERT_EQ(sqlite3_open(GetJob()->GetPath().ToUtf8().c_str(), &file), SQLITE_OK);
    const auto run = [&file](const char* sql) {
        EXPECT_EQ(sqlite3_exec(file, sql, nullptr, nullptr, nullptr), SQLITE_OK);
    };
    // A trigger belongs to the database and not to the connection that made it, so it also stops
    // what the job itself writes to this table.
    run("CREATE TRIGGER refuse BEFORE INSERT ON field BEGIN SELECT RAISE(ABORT, 'refused'); END");
    RenewCovers(m_model);
    run("DROP TRIGGER refuse");
    sqlite3_close(file);
    EXPECT_EQ(ReadItemOfPoint(weld).GetValue("Cover").ToUtf8(), "1.4");
    // The refused attempt must not have marked the cover as renewed, or it would stay at 1.4 for
    // good.
    RenewCovers(m_model);
    EXPECT_EQ(ReadItemOfPoint(weld).GetValue("Cover").ToUtf8(), "1.5");
}

TEST_F(ModelTestC, AWeldStaysTheSameWhenSomebodyMeasuresAtItsPeg)
{
    const auto weld = StoreItem("1", 1000.0, "W1", "WELD");
    // A second measurement under the same point id, without a code of its own. The weld must still
    // be found once, under the id of the point that has the code.
    ODM::DbTechnicalPointC::Create(GetJob(), weld->GetAbstractPoint(), weld->GetPosition());
    const auto welds = FindPointsOfCodes(GetJob(), {"WELD"});
    ASSERT_EQ(welds.size(), 1U);
    EXPECT_EQ(welds.front().m_uId, weld.GetUniqueId());
}

/// Whatever their systems are called.
TEST_F(ModelTestC, JobsHaveToLieInOneGrid)
{
    MakeJob("Design");
    ASSERT_TRUE(Activate("Design", ABL::AppSystemInfoC::JM_DataJob));
    ODM::DbDatabaseC* const design = GetJob(ABL::AppSystemInfoC::JM_DataJob);
    EXPECT_EQ(CompareSystems(*GetJob(), *design, false), SystemsT::Fit) << "total station alone";
    TST::SetUtm32(GetJob(), "Site grid");
    EXPECT_EQ(CompareSystems(*GetJob(), *design, false), SystemsT::Fit);
    // One job has a system and the other has none. That will do for a total station, but not when
    // the last argument asks for GNSS.
    EXPECT_EQ(CompareSystems(*GetJob(), *design, true), SystemsT::UnusableForGnss);
    TST::SetUtm32(design, "Harbour");
    // Both are UTM zone 32 now, under different names.
    EXPECT_EQ(CompareSystems(*GetJob(), *design, true), SystemsT::Fit);
    const auto system = design->GetJob()->GetCoordinateSystem();
    system->SetName("Site grid");
    CVT::ProjectionC next;
    next.kind = CVT::ProjectionC::PK_Utm;
    next.zoneNumber = 33;
    system->GetProjection()->SetProjection(next);
    // The names are equal now, but the zones are 32 and 33, so it is the projection that decides.
    EXPECT_EQ(CompareSystems(*GetJob(), *design, true), SystemsT::Differ);
}

}  // namespace
}  // namespace DCW
