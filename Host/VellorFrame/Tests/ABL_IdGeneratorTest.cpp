/*
 * Checks which ids are proposed for new points: counted up from an earlier one and moved past
 * those that are taken. Generator and survey model work as a pair: Start puts a proposal into the
 * model, the test stores a point under the model's id, and Advance moves the proposal on. The
 * stored points lie in the job of the test base, so what one step stores decides what the next one
 * proposes.
 */
#include "ABL_IdGenerator.h"

#include "ABL_SurveyModel.h"
#include "ODM_DbTransaction.h"
#include "TST_Job.h"

using ABL::PointIdModelC;

class PointIds : public TST::JobTestC {
protected:
    /// As a measuring screen does: the point gets the model's id.
    void Measure()
    {
        // Start comes first, as the point is stored under the id that it leaves in the model.
        m_generator.Start();
        m_model.SetStoredPoint(StorePoint(m_model.GetPointId()));
        m_generator.Advance();
    }

    ABL::SurveyModelC m_model;
    ABL::IdGeneratorC m_generator{PointIdModelC::IK_Measured, &m_model};
};

TEST_F(PointIds, CountUp)
{
    // Trailing digits count up and keep their leading zeros, a letter alone or behind a digit
    // moves on by one, and a word gets a 1. An empty result means that there is no next id: after
    // Z, after a sign as in "gate!", or where the id would grow past 16 characters, as with 999
    // turning into 1000 behind 13 letters.
    const struct {
        const char *m_szId, *m_szNext;
    } cases[] = {
        {"1", "2"},
        {"P009", "P010"},
        {"99", "100"},
        {"A", "B"},
        {"Bay 4c", "Bay 4d"},
        {"Z", ""},
        {"Zenith", "Zenith1"},
        {"T\u00fcr", "T\u00fcr1"},
        {"Bench mark north", ""},
        {"", ""},
        {"gate!", ""},
        {"ABCDEFGHIJKLM998", "ABCDEFGHIJKLM999"},
        {"ABCDEFGHIJKLM999", ""},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(m_generator.GetNext(c.m_szId), c.m_szNext) << c.m_szId;
    }
}

TEST_F(PointIds, GiveWayToThoseOfAnotherProgram)
{
    // The model isn't told of the point stored under its proposal 1, so only renewing finds that
    // the id is taken.
    m_generator.Start();
    StorePoint(m_model.GetPointId());
    m_model.RenewProposedId();
    EXPECT_EQ(m_model.GetPointId(), "2");
    Measure();
    m_model.RenewProposedId();
    EXPECT_EQ(m_model.GetPointId(), "3");

    m_model.SetPointId("1");
    m_model.RenewProposedId();
    EXPECT_EQ(m_model.GetPointId(), "1") << "the surveyor measures this one again";
}

TEST_F(PointIds, RunThroughASurvey)
{
    StorePoint("1", GetJob(), SDI::PositionC::CC_Control);
    m_generator.Start();
    EXPECT_EQ(m_model.GetPointId(), "2") << "1 is a control point";
    Measure();
    // Measure has advanced already; without another stored point this second call must change
    // nothing.
    m_generator.Advance();
    EXPECT_EQ(m_model.GetPointId(), "3") << "one step for each stored point";

    m_model.SetPointId("T07");
    Measure();
    EXPECT_EQ(m_model.GetPointId(), "T08") << "goes on from what the surveyor typed";

    m_model.SetPointId("T07");
    m_generator.Start();
    EXPECT_EQ(m_model.GetPointId(), "T07") << "measured once more";
    m_model.SetStoredPoint(ODM::DbTechnicalPointC::Find(GetJob(), "T07"));
    m_generator.Start();
    EXPECT_EQ(m_model.GetPointId(), "T08");

    // A fresh model remembers nothing, so T08 has to come from the points in the job.
    ABL::SurveyModelC tomorrow;
    ABL::IdGeneratorC generator(PointIdModelC::IK_Measured, &tomorrow);
    generator.Start();
    EXPECT_EQ(tomorrow.GetPointId(), "T08");
}

TEST_F(PointIds, AreFoundBehindLongRowsOfPoints)
{
    ODM::DbTransactionC transaction(GetJob());
    transaction.Begin();
    // Makes C01001 to C02100. C01000 is stored last, so counting begins there and has to pass 1100
    // taken ids.
    for (int i = 1; i <= 1100; ++i) {
        ODM::DbAbstractPointC::Create(GetJob(), StringC("C0" + std::to_string(1000 + i)));
    }
    transaction.Commit();
    StorePoint("C01000");
    m_generator.Start();
    EXPECT_EQ(m_model.GetPointId(), "C02101");
    m_model.SetPointId("ABCDEFGHIJKLMNOP07");
    EXPECT_EQ(m_model.GetPointId(), "ABCDEFGHIJKLMNOP07") << "programs name points as long as they like";
}

TEST_F(PointIds, EachKindCountsForItself)
{
    Measure();
    m_model.SetIdKind(PointIdModelC::IK_Other);
    m_model.SetPointId("H1");
    StorePoint("H1", GetJob(), SDI::PositionC::CC_Control);
    m_model.SetIdKind(PointIdModelC::IK_Measured);
    EXPECT_EQ(m_model.GetPointId(), "2");
    // The id is reported for the other kind while the model shows the measured one; it takes
    // effect in its own row.
    ABL::IdGeneratorC(PointIdModelC::IK_Other, &m_model).SetUsed("H1");
    m_model.SetIdKind(PointIdModelC::IK_Other);
    EXPECT_EQ(m_model.GetPointId(), "H2");
}

TEST_F(PointIds, GoOnInTheirOwnRowAfterNamesKnownPointsAndLevelling)
{
    constexpr unsigned levelled = 2;

    // Only P7 and HP1 carry their rows on. The points stored after each of them are passed over,
    // among them T3, which is a control point with a measured position added.
    StorePoint("P7");
    const auto known = StorePoint("T3", GetJob(), SDI::PositionC::CC_Control);
    SDI::PositionC sighted = known->GetPosition();
    sighted.SetCoordinateClass(SDI::PositionC::CC_Measured);
    ODM::DbTechnicalPointC::Create(GetJob(), *known->GetAbstractPoint(), sighted);
    StorePoint("S1PBR");
    StorePoint("V2")->SetStatus(ODM::DbTechnicalPointC::TS_SingleId, 0);
    StorePoint("HP1", GetJob(), SDI::PositionC::CC_Control);
    StorePoint("TP3")->SetStatus(levelled, 0);
    StorePoint("STN12", GetJob(), SDI::PositionC::CC_Adjusted)->SetStatus(levelled, 0);

    m_model.SetIdKind(PointIdModelC::IK_Other);
    EXPECT_EQ(m_model.GetPointId(), "HP2");
    m_model.SetIdKind(PointIdModelC::IK_Measured);
    EXPECT_EQ(m_model.GetPointId(), "P8");
}

TEST_F(PointIds, PassOverTheKnownPointsOfTheControlJob)
{
    MakeJob("Marks");
    Activate("Marks", ABL::AppSystemInfoC::JM_DataJob);
    for (const char* id : {"W1", "W2", "W4", "1", "2", "4"}) {
        StorePoint(id, GetJob(ABL::AppSystemInfoC::JM_DataJob), SDI::PositionC::CC_Control);
    }
    m_model.SetPointId("W1");
    Measure();
    EXPECT_EQ(m_model.GetPointId(), "W3") << "W1 was checked, and something else is measured now";
    Measure();
    EXPECT_EQ(m_model.GetPointId(), "W5");

    // W3 is passed because it was measured into this job, while W4, known only in the control job,
    // is proposed here.
    StorePoint("W2", GetJob(), SDI::PositionC::CC_Control);
    ABL::IdGeneratorC(PointIdModelC::IK_Other, &m_model).SetUsed("W2");
    m_model.SetIdKind(PointIdModelC::IK_Other);
    EXPECT_EQ(m_model.GetPointId(), "W4") << "columns are made in the order of the design";

    m_model.SetIdKind(PointIdModelC::IK_Measured);
    m_model.SetPointId("1");
    m_generator.Start();
    const auto own = StorePoint("1");
    // Shifted by 10 in easting, point 1 is another point than the 1 of the control job, whose 2
    // then no longer blocks the proposal.
    SDI::PositionC elsewhere = own->GetPosition();
    elsewhere.SetEasting(elsewhere.GetEasting() + 10.0);
    own->SetPosition(elsewhere);
    m_generator.Advance();
    EXPECT_EQ(m_model.GetPointId(), "2") << "this job counts from 1 on";
    for (const char* id : {"2", "3"}) {
        m_model.SetPointId(id);
        const auto own = StorePoint(id);
        own->SetPosition(elsewhere);
        m_generator.Advance();
    }
    EXPECT_EQ(m_model.GetPointId(), "4") << "also behind a gap of the control job";
}

TEST_F(PointIds, AnApplicationMayCountForItself)
{
    constexpr int steel = 10005;
    constexpr int lamps = 16020;

    const auto store = [](const char* id, int type) {
        StorePoint(id)->SetApplication(ODM::DbApplicationC::Create(GetJob(), "Run", 2, type));
    };
    const auto getFirst = [](int type) {
        ABL::SurveyModelC model;
        ABL::IdGeneratorC(PointIdModelC::IK_Measured, &model, type).Start();
        return model.GetPointId();
    };
    // With a type given, only points of such applications count, so I2 leaves steel at 1; type 0
    // goes on from the latest point of either.
    store("I2", lamps);
    EXPECT_EQ(getFirst(steel), "1");
    store("C4", steel);
    store("I3", lamps);
    EXPECT_EQ(getFirst(steel), "C5");
    EXPECT_EQ(getFirst(0), "I4");
}

TEST_F(PointIds, AnIndividualIdInBetween)
{
    // Hydrant is used for one point only; the row then goes on from 1 to 2.
    Measure();
    ASSERT_TRUE(m_generator.ToggleIndividual());
    EXPECT_TRUE(m_model.IsIndividualId());
    m_model.SetPointId("Hydrant");
    Measure();
    EXPECT_FALSE(m_model.IsIndividualId());
    EXPECT_EQ(m_model.GetPointId(), "2");
}
