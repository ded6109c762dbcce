/*
 * Checks the figures behind the results screens without a screen: measurements go straight into
 * the job, and ResultsModel evaluates them. The usual order is to store the set, start a run,
 * measure in it, give the set to the model and call Calculate. A narrower time has to be set after
 * SetSet, which resets it to all that the set has. The offsets given to Measure are millimetres.
 */
#include "FWT_MeasuredSet.h"
#include "FWT_TimeRangeFilterController.h"

namespace {

using M = FWT::ResultsModel;

class FarwatchResults : public MeasuredSet {};

TEST_F(FarwatchResults, MeanSpreadAndMovementOfWhatWasMeasuredInTheTime)
{
    // Azimuths are radians from north. P10 has none of its own and takes this one of the set; P2
    // goes by its own.
    m_set->SetAlignmentAz(std::numbers::pi / 2.0);  // east
    Find("P2")->m_alignmentAzimuth = 0.0;           // north
    Store(m_dNoon - 1.0);
    const auto earlier = StartRun(*m_set, m_dNoon - 0.5);
    // The large values 500, 900 and 700 must all stay out: too early, deleted, and of another set.
    // One that slipped in would shift a mean far beyond the tolerance.
    Measure(earlier, "P10", m_dNoon - 0.5, 500.0);
    const auto run = StartRun(*m_set, m_dNoon);
    Measure(run, "P10", m_dNoon + 1 * MINUTE, 2.0, 1.0, -3.0);
    Measure(run, "P10", m_dNoon + 11 * MINUTE, 4.0, 1.0, -3.0);
    Measure(run, "P10", m_dNoon + 21 * MINUTE, 6.0, 1.0, -6.0);
    Measure(run, "P10", m_dNoon + 15 * MINUTE, 900.0)->SetStatus(ODM::DbTechnicalPointC::TS_LogDeleted, 0);
    Measure(run, "P2", m_dNoon + 2 * MINUTE, 5.0, 7.0);
    // Another set has a target of the same name.
    const auto other = FWT::MonitoringSet::Create();
    other->SetName("Wall");
    FWT::MonitoringModel().SaveSet(other, FWT::DB_APPL_MONITORING_SET);
    Measure(StartRun(*other, m_dNoon), "P2", m_dNoon + 3 * MINUTE, 700.0);

    m_model->SetSet(m_set);
    SetRange(m_dNoon, m_dNoon + 30 * MINUTE);
    ASSERT_EQ(m_model->Calculate(m_progress), M::NoError);
    EXPECT_EQ(GetNames(), "P10 P2 ") << "P3 was not measured";
    EXPECT_EQ(m_model->GetSetCount(), 3);

    struct CaseT {
        int m_iItem;
        double m_dMillimetres;
    };
    // To the east the mean is (2 + 4 + 6) / 3 = 4 and the spread the root of (4 + 0 + 4) / 2,
    // which is 2. In height the deviations 1, 1 and -2 give the root of 3. Right of east is south,
    // so 1 to the north counts as an offset of -1.
    const CaseT ofP10[] = {
        {M::MI_PosDeltaX, 4.0},     {M::MI_PosDeltaY, 1.0},     {M::MI_PosDeltaZ, -4.0},      {M::MI_PosStdX, 2.0},
        {M::MI_PosStdZ, 1.7320508}, {M::MI_PosDeltaAlong, 4.0}, {M::MI_PosDeltaOffset, -1.0},
    };
    for (const CaseT& c : ofP10) {
        EXPECT_NEAR(1000.0 * GetValue(c.m_iItem), c.m_dMillimetres, 1e-6) << c.m_iItem;
    }
    // On to P2, which looks north: 7 to the north is along, and 5 to the east is to the right.
    m_model->NextPosition();
    EXPECT_NEAR(1000.0 * GetValue(M::MI_PosDeltaAlong), 7.0, 1e-6);
    EXPECT_NEAR(1000.0 * GetValue(M::MI_PosDeltaOffset), 5.0, 1e-6);
    // One measurement has no spread, and the result is zero instead of a division by zero.
    EXPECT_EQ(GetValue(M::MI_PosStdX), 0.0);
}

TEST_F(FarwatchResults, ARunUnderWayCountsBeforeItsFirstRoundIsComplete)
{
    Store(m_dNoon);
    const auto run = StartRun(*m_set, m_dNoon);
    Measure(run, "P2", m_dNoon + 20 * MINUTE, 3.0);
    // The stamp now lies before the range and the measurement within it, so the run would be
    // missed if its stamp alone decided.
    run->SetTimeStamp(m_dNoon);  // of the last complete round
    m_model->SetSet(m_set);
    SetRange(m_dNoon + 10 * MINUTE, m_dNoon + 30 * MINUTE);
    EXPECT_EQ(m_model->Calculate(m_progress), M::NoError);
    EXPECT_EQ(GetNames(), "P2 ");
    // This is 0.7 of a second. An end without fractions may lie just before the measurement from
    // which it was read, and still has to include it.
    const double ofSecond = 0.7 * MINUTE / 60.0;
    SetRange(m_dNoon + 10 * MINUTE, m_dNoon + 20 * MINUTE - ofSecond);
    EXPECT_EQ(m_model->Calculate(m_progress), M::NoError) << "the end was typed as it is shown";
    SetRange(m_dNoon + 30 * MINUTE, m_dNoon + 60 * MINUTE);
    EXPECT_EQ(m_model->Calculate(m_progress), M::NoMeasures);
    SetRange(m_dNoon - 60 * MINUTE, m_dNoon - MINUTE);
    EXPECT_EQ(m_model->Calculate(m_progress), M::NoMeasures);
}

TEST_F(FarwatchResults, StepsFromPointToPointStayAtTheSameTime)
{
    Store(m_dNoon);
    const auto run = StartRun(*m_set, m_dNoon);
    // P10 is measured at 0, 10 and so on up to 90 minutes, P2 one minute later but only up to 41.
    // The millimetres tell the round.
    for (int round = 0; round < 10; ++round) {
        Measure(run, "P10", m_dNoon + 10 * round * MINUTE, round);
        if (round < 5) {
            Measure(run, "P2", m_dNoon + (10 * round + 1) * MINUTE, 100.0 + round);
        }
    }
    m_model->SetSet(m_set);
    ASSERT_EQ(m_model->Calculate(m_progress), M::NoError);
    // Calculate selects a position but fills no item of a single measurement.
    EXPECT_TRUE(m_model->IsItemEmpty(M::MI_PosMeasTime));
    m_model->SelectPosition(Find("P10"));
    // Moving the list changes no item by itself; UpdateMeasuresResults has to follow.
    const auto show = [this](int index) {
        m_model->GetMeasListIterator()->Reset();
        while (m_model->GetMeasListIterator()->GetCurrentIndex() < index) {
            m_model->GetMeasListIterator()->Advance();
        }
        m_model->UpdateMeasuresResults();
    };
    show(3);
    EXPECT_EQ(m_model->GetItemWStr(M::MI_PosMeasCounter), "(4 / 10)");
    // P10 stands at 30 minutes. P2 has 21 and 31 around it, so the one at 31 with 103 mm is shown.
    m_model->NextPosition();
    EXPECT_NEAR(1000.0 * GetValue(M::MI_PosMeasDeltaX), 103.0, 1e-6);
    m_model->PrevPosition();
    // Row 8 is at 80 minutes, long after the last measurement of P2 at 41.
    show(8);
    m_model->NextPosition();
    EXPECT_NEAR(1000.0 * GetValue(M::MI_PosMeasDeltaX), 104.0, 1e-6) << "the last one is nearest";
    EXPECT_TRUE(m_model->IsPositionAtEnd());
    // A step beyond the last position leaves the selection as it is.
    m_model->NextPosition();
    EXPECT_EQ(m_model->GetItemWStr(M::MI_PosName), "P2");

    FWT::DbPositionMeasureListIterator& list = *m_model->GetMeasListIterator();
    EXPECT_TRUE(list.Search("04.05.2026 12:21:00"));
    EXPECT_EQ(list.GetCurrentIndex(), 2);
    EXPECT_FALSE(list.Search("04.05.2026 12:22:00"));
    // For Search, nearest means the first one not before the time: 12:31 is found, although 12:21
    // is closer.
    EXPECT_TRUE(list.Search("04.05.2026 12:22", true));
    EXPECT_EQ(list.GetCurrentIndex(), 3);
}

TEST_F(FarwatchResults, CancelledNothingIsLeft)
{
    Store(m_dNoon);
    const auto run = StartRun(*m_set, m_dNoon);
    for (const char* name : {"P10", "P2", "P3"}) {
        Measure(run, name, m_dNoon + MINUTE, 1.0);
    }
    m_model->SetSet(m_set);
    // Each pass lets the calculation get a little further before it is cancelled, until one goes
    // through, so that a cancel is tried at every stage. The limit of 100 ends the loop if none
    // succeeds.
    for (int patience = 0;; ++patience) {
        ASSERT_LT(patience, 100);
        m_progress.m_iPatience = patience;
        const M::Error result = m_model->Calculate(m_progress);
        if (result == M::NoError) {
            EXPECT_EQ(m_model->Results().size(), 3U);
            break;
        }
        ASSERT_EQ(result, M::Aborted) << patience;
        ASSERT_TRUE(m_model->Results().empty()) << patience;
    }
}

TEST_F(FarwatchResults, AnUnmarkedPointStaysUnmarkedInAnotherTime)
{
    Store(m_dNoon);
    const auto run = StartRun(*m_set, m_dNoon);
    Measure(run, "P10", m_dNoon + MINUTE, 1.0);
    Measure(run, "P2", m_dNoon + 2 * MINUTE, 1.0);
    Measure(run, "P3", m_dNoon + 2 * MINUTE, 1.0);
    m_model->SetSet(m_set);
    m_model->Calculate(m_progress);
    FWT::PositionResultsListIterator& list = *m_model->GetResultsListIterator();
    ASSERT_TRUE(list.Search("P2"));
    list.SetMarked(false);
    EXPECT_EQ(list.GetSelectedCount(), 2);
    // P10, at one minute, falls out. The list stands on its first result again, P2, whose mark is
    // kept by name and so outlives the old results.
    SetRange(m_dNoon + 1.5 * MINUTE, m_dNoon + 3 * MINUTE);
    m_model->Calculate(m_progress);
    EXPECT_EQ(GetNames(), "P2 P3 ");
    EXPECT_FALSE(list.IsMarked());
    EXPECT_EQ(list.GetSelectedCount(), 1);
}

TEST_F(FarwatchResults, NamesOfStoredMeansKeepTheirEnd)
{
    struct CaseT {
        short m_nType;
        const char* m_szAffix;  // null: never set
        const char* m_szName;
        const char* m_szExpected;
    };
    // Type 1 puts the affix in front, type 2 behind. The whole is held to 16 characters by cutting
    // the start of the name: 2026 leaves room for 12, which are "rth crest 17".
    const CaseT cases[] = {
        {1, nullptr, "a name of 20 letters", "a name of 20 letters"},
        {1, "M_", "P10", "M_P10"},
        {2, "_M", "P10", "P10_M"},
        {1, "2026", "wall north crest 17", "2026rth crest 17"},
        {2, "", "wall north crest 17", "l north crest 17"},
    };
    for (const CaseT& c : cases) {
        M model;
        model.SetItemVal(M::MI_StoreAffixType, c.m_nType);
        if (c.m_szAffix != nullptr) {
            model.SetItemVal(M::MI_StoreAffixText, c.m_szAffix);
        }
        EXPECT_EQ(model.GetStorePointName(c.m_szName), c.m_szExpected) << c.m_szName;
    }
}

TEST_F(FarwatchResults, SpansOfMonthsKeepTheDay)
{
    const auto at = [](long year, long month, long day, long hour) {
        return GMAT::ComposeDateTime(year, month, day, hour, 34, 56.0);
    };
    struct CaseT {
        unsigned m_uCode;
        double m_dEnd;
        double m_dStart;
    };
    // Months go by the calendar and keep the day where it exists: one month before 31 March 2026
    // is 28 February. Spans up to a week are plain differences.
    const CaseT cases[] = {
        {0, at(2026, 5, 4, 12), at(2026, 5, 4, 12)},
        {1, at(2026, 5, 4, 12), at(2026, 5, 4, 12) - MINUTE},
        {31, at(2026, 5, 4, 12), at(2026, 5, 4, 12) - 30 * MINUTE},
        {62, at(2026, 5, 4, 12), at(2026, 5, 4, 11)},
        {73, at(2026, 5, 4, 12), at(2026, 5, 4, 0)},
        {92, at(2026, 5, 4, 12), at(2026, 4, 27, 12)},
        {117, at(2026, 1, 15, 12), at(2025, 12, 15, 12)},
        {118, at(2026, 3, 15, 12), at(2026, 1, 15, 12)},
        {117, at(2026, 3, 31, 12), at(2026, 2, 28, 12)},
        {122, at(2026, 6, 1, 12), at(2025, 12, 1, 12)},
        {129, at(2028, 2, 29, 12), at(2027, 2, 28, 12)},
    };
    for (const CaseT& c : cases) {
        // In days, so the tolerance is about 0.09 milliseconds.
        EXPECT_NEAR(FWT::TimeRangeFilterController::GetStart(c.m_dEnd, c.m_uCode), c.m_dStart, 1e-9) << c.m_uCode;
    }
}

}  // namespace
