#include "ODM_DbTechPointClassFilter.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "ODM_DbTechnicalPointFilterList.h"
#include "ODM_JobTest.h"
#include "ODM_ManyPoints.h"
#include "OS_EventLoop.h"

#include <functional>
#include <random>

#include <sqlite3.h>

namespace {

TEST(PointRows, HoldWhatAListHolds)
{
    std::mt19937 random(1);
    const auto choose = [&random](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    ODM::PointRowsC rows;
    std::vector<unsigned> ids;
    unsigned last = 1000;
    for (int step = 0; step < 5000; ++step) {
        last += choose(10) == 0 ? 1 + static_cast<unsigned>(choose(5)) : 2;
        const int place = choose(static_cast<int>(ids.size()) + 1);
        switch (choose(20)) {
            case 0:
                rows.Insert(place, last);
                ids.insert(ids.begin() + place, last);
                break;
            case 1:
                if (place < static_cast<int>(ids.size())) {
                    rows.Erase(place);
                    ids.erase(ids.begin() + place);
                }
                break;
            case 2:
                if (choose(10) == 0) {
                    rows.Reverse();
                    std::ranges::reverse(ids);
                }
                break;
            default:
                rows.Append(last);
                ids.push_back(last);
                break;
        }
        ASSERT_EQ(rows.GetCount(), static_cast<int>(ids.size()));
        if (place < rows.GetCount()) {
            ASSERT_EQ(rows[place], ids[static_cast<std::size_t>(place)]);
            ASSERT_EQ(rows.Find(rows[place]), place);
        }
    }
    EXPECT_EQ(rows.Find(1), -1);
    for (int row = 0; row < rows.GetCount(); ++row) {
        ASSERT_EQ(rows[row], ids[static_cast<std::size_t>(row)]);
    }
}

class Listing : public JobTestC {
protected:
    /// Goes on with another block of record ids, so that all before are packed.
    void BeginBlock() const { Ask("UPDATE sqlite_sequence SET seq = (seq / 32768 + 1) * 32768 WHERE name = 'object'"); }

    int Ask(const char* sql) const
    {
        sqlite3* file = nullptr;
        sqlite3_stmt* statement = nullptr;
        sqlite3_open(m_pJob->GetPath().ToUtf8().c_str(), &file);
        sqlite3_prepare_v2(file, sql, -1, &statement, nullptr);
        const int answer = sqlite3_step(statement) == SQLITE_ROW ? sqlite3_column_int(statement, 0) : 0;
        sqlite3_finalize(statement);
        sqlite3_close(file);
        return answer;
    }

    void WaitForBlocks(int count) const
    {
        constexpr int patience = 10'000;
        bool isOver = false;
        const auto isPacked = [&] { return Ask("SELECT count(*) FROM listing") == count; };
        const int timer = OS::EventLoopC::Get().StartTimer(patience, 0, [&isOver] { isOver = true; });
        OS::EventLoopC::Get().RunUntil([&] { return isOver || isPacked(); });
        OS::EventLoopC::Get().StopTimer(timer);
        EXPECT_TRUE(isPacked());
    }

    std::string List(bool isDescending = false) const
    {
        const ODM::DbTechPointStatusFilterC visible(0, ODM::DbTechnicalPointC::TS_LogDeleted);
        const ODM::DbTechPointClassFilterC withCoordinates(254);
        ODM::DbTechnicalPointFilterListC filters;
        filters.Add(&visible);
        filters.Add(&withCoordinates);
        const auto rows =
            ODM::ReadPointRows(m_pJob.get(), filters, {isDescending ? 1 : 0, ODM::DbSortCriterionC::SC_Time});
        std::string names;
        for (int row = 0; row < rows.GetCount(); ++row) {
            names += ODM::DbTechnicalPointC(m_pJob.get(), rows[row]).GetName().ToUtf8();
        }
        return names;
    }

    ODM::DbTechnicalPointRefC StoreAt(const char* id, double time, int coordinateClass = SDI::PositionC::CC_Measured)
    {
        const auto point = Store(id, MakePosition(1, 1, 1, coordinateClass));
        point->SetTimeStamp(time);
        return point;
    }
};

/// What was stored long ago is read as it was packed.
TEST_F(Listing, FollowsEachChangeOfOldPoints)
{
    using PointT = ODM::DbTechnicalPointC;
    const auto a = StoreAt("A", 10);
    const auto b = StoreAt("B", 20);
    const auto c = StoreAt("C", 30);
    BeginBlock();
    const auto d = StoreAt("D", 40);
    const auto e = StoreAt("E", 50);
    BeginBlock();
    StoreAt("F", 60);

    const struct {
        const char* m_szWhat;
        std::function<void()> m_change;
        const char* m_szList;
    } cases[] = {
        {"nothing", [] {}, "ABCDEF"},
        {"hidden", [&] { b->SetStatus(PointT::TS_LogDeleted, 0); }, "ACDEF"},
        {"seen again", [&] { b->SetStatus(0, PointT::TS_LogDeleted); }, "ABCDEF"},
        {"without coordinates", [&] { a->SetCoordinateClass(SDI::PositionC::CC_None); }, "BCDEF"},
        {"measured earlier than those before", [&] { e->SetTimeStamp(25); }, "BECDF"},
        {"deleted", [&] { c->Delete(); }, "BEDF"},
        {"copied from an older job", [&] { StoreAt("G", 5); }, "GBEDF"},
        {"with a clock that is ahead", [&] { b->SetTimeStamp(100); }, "GEDFB"},
        {"levelled, of which the last counts",
         [&] {
             StoreAt("D", 70)->SetStatus(2, 0);
             d->SetStatus(2, 0);
         },
         "GEFDB"},
    };
    for (const auto& [what, change, list] : cases) {
        SCOPED_TRACE(what);
        change();
        EXPECT_EQ(List(), list);
        WaitForBlocks(2);
        EXPECT_EQ(List(), list) << "packed";
        std::string newestFirst = list;
        std::ranges::reverse(newestFirst);
        EXPECT_EQ(List(true), newestFirst);
    }
    EXPECT_EQ(Ask("SELECT count(*) FROM listing WHERE count NOT NULL"), 1);
}

TEST_F(Listing, NobodyHearsOfPacking)
{
    StoreAt("A", 10);
    BeginBlock();
    StoreAt("B", 20);
    const unsigned revision = m_pJob->GetRevision();
    List();
    WaitForBlocks(1);
    EXPECT_EQ(m_pJob->GetRevision(), revision);
}

}  // namespace
