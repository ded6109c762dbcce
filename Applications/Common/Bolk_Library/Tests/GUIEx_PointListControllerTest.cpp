/*
 * Tests a list of points in which the user marks some and hands them over, and the reading of
 * typed dates and times. The list is driven by key numbers and row indices, then checked through
 * the screen's rows, the marked points and the iterator behind them. Points come from the job,
 * from typed coordinates or from a simulated measurement.
 */
#include "ABL_PointMean.h"
#include "GMAT_DateTime.h"
#include "GUIEx_PointListController.h"
#include "GUIEx_Text.h"
#include "SDI_Position.h"
#include "TST_Screen.h"

namespace {

class PointList : public TST::ScreenTestC {
protected:
    static std::string GetMarked(const GUIEx::PointListController& screen)
    {
        std::string ids;
        const auto points = screen.GetMarkedPoints();
        points->Reset();
        for (bool more = !points->IsEmpty(); more; more = points->Advance()) {
            ids += StringC(points->GetElementStr()).ToUtf8() + " ";
        }
        return ids;
    }
};

TEST_F(PointList, HandsOverWhatTheUserMarks)
{
    auto* screen = Run(new GUIEx::PointListController);
    EXPECT_EQ(GetKeys(), "Continue New Measure Mark All None");
    Act(R"([["Key", 3]])");
    EXPECT_EQ(GetMarked(*screen), "") << "there is nothing to mark";

    for (const char* id : {"A", "B", "C"}) {
        StorePoint(id);
    }
    // The points were stored after the list was opened, so it has to read the job again before a
    // row can be chosen.
    screen->GetIterator()->Reload();
    Act(R"([["Choose", "#0", 1], ["Key", 3]])");
    EXPECT_EQ(GetMarked(*screen), "B ");
    Act(R"([["Key", 9]])");
    EXPECT_EQ(GetMarked(*screen), "A B C ");
    EXPECT_EQ(screen->GetIterator()->GetElementStr(), StringC("B")) << "still the chosen one";
    // The same key takes the mark off again, here from B, which is still the chosen row.
    Act(R"([["Key", 3]])");
    EXPECT_EQ(GetMarked(*screen), "A C ");
    Act(R"([["Key", 10]])");
    EXPECT_EQ(GetMarked(*screen), "");
}

TEST_F(PointList, MarksANewPointAtOnce)
{
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    StorePoint("A");
    auto* screen = Run(new GUIEx::PointListController);
    // Key 1 opens the entry of a new point, and key 0 stores it and returns to the list. Only the
    // new point is marked, not A, which was there before.
    Act(R"([["Key", 1], ["Enter", 5480, "N1"], ["Enter", 5114, "600010"], ["Enter", 5113, "5200020"], ["Key", 0]])");
    EXPECT_EQ(GetRows(), "A N1");
    EXPECT_EQ(GetMarked(*screen), "N1 ");
    EXPECT_EQ(screen->GetIterator()->GetElementStr(), StringC("N1"));

    Act(R"([["Key", 1], ["Escape"]])");
    EXPECT_EQ(GetMarked(*screen), "N1 ") << "nothing was stored";

    // The instrument must be set up and aimed at the prism before key 2 can measure a point.
    m_world.PlaceStation(1000, 1000, 100, 1.5, 0.7);
    m_world.SetUpStation("S1");
    m_world.PlacePrism("T1", 1000, 1050, 101.5);
    m_world.AimAt("T1");
    Act(R"([["Key", 2], ["Key", 0]])");
    m_clock.Pass(5000);
    EXPECT_EQ(GetKeyLabel(GUI::F1), "Continue") << "back in the list after one measurement";
    // The marks are N1 and the measured point, as returning to the list keeps the earlier mark.
    EXPECT_EQ(screen->GetIterator()->GetMarks().size(), 2U);
    EXPECT_TRUE(screen->GetIterator()->IsMarked());
}

TEST_F(PointList, OffersEachPointOnceWhereItIs)
{
    // Stores one more record for the same point, optionally as part of an application run.
    const auto again = [](const ODM::DbTechnicalPointRefC& point, const ODM::DbApplicationRefC& run = {}) {
        return ODM::DbTechnicalPointC::Create(GetJob(), point->GetAbstractPoint(), point->GetPosition(), run);
    };
    const auto typed = StorePoint("T1", GetJob(), SDI::PositionC::CC_Control);
    const auto measured = StorePoint("K1");
    // K1 now has two measurements and a mean, yet is listed once, by the record of the mean. W1
    // and the third K1 belong to the run created below and must not appear.
    const auto mean = ABL::StorePointMean(again(measured)).m_record;
    const auto rounds = ODM::DbApplicationC::Create(GetJob(), "TM_Results", 2, ODM::DbApplicationC::AT_Farwatch);
    StorePoint("W1")->SetApplication(rounds);
    again(measured, rounds);
    auto* screen = Run(new GUIEx::PointListController);
    EXPECT_EQ(GetRows(), "T1 K1");
    EXPECT_EQ(screen->GetIterator()->GetIds(), (std::vector<unsigned>{typed.GetUniqueId(), mean.GetUniqueId()}));
}

TEST(TypedText, BecomesADateOrTime)
{
    const double day = GMAT::ComposeDateTime(2014, 12, 24, 0, 0, 0);
    EXPECT_EQ(GUIEx::TextToDate("24.12.2014", 0), day);
    EXPECT_EQ(GUIEx::TextToDate("12/24/2014", 1), day);
    EXPECT_EQ(GUIEx::TextToDate("2014/12/24", 2), day);
    // Without a year the date falls in 1858.
    EXPECT_EQ(GUIEx::TextToDate("24.12", 0), GMAT::ComposeDateTime(1858, 12, 24, 0, 0, 0));

    // The result is a fraction of a day, hence the factor 86400 below. 07:08:09.75 gives 25689
    // seconds, as the part of a second is dropped; 12:30:15 am is 1815 and 12:00:00 pm is 43200.
    const std::tuple<const char*, int, int> cases[] = {
        {"07:08:09.75", 0, 7 * 3600 + 8 * 60 + 9},
        {"12:30:15 am", 1, 30 * 60 + 15},
        {"1:05:00 pm", 1, 13 * 3600 + 300},
        {"12:00:00 pm", 1, 12 * 3600},
        {"", 0, 0},
    };
    for (const auto& [text, format, seconds] : cases) {
        EXPECT_NEAR(GUIEx::TextToTime(text, format) * 86400, seconds, 1e-4) << text;
    }
}

}  // namespace
