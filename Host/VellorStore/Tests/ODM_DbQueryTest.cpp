/*
 * Checks what queries on a job find and in which order. Query::List joins the names of the hits
 * into one string and compares their number with Count, so each expectation tests both the reading
 * and the counting of a filter. Further tests cover the walk through hits while records come and
 * go, the abort of a count, the results of applications, and the readers for points with very many
 * records. The last one holds the purpose that a single record reports against the filter that
 * selects by purpose.
 */
#include "ODM_DbAbortTester.h"
#include "ODM_DbApplicationTypeFilter.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbPointResRolenameFilter.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTechPointAnnotationFilter.h"
#include "ODM_DbTechPointClassFilter.h"
#include "ODM_DbTechPointCodeFilter.h"
#include "ODM_DbTechPointIdFilter.h"
#include "ODM_DbTechPointIdRangeFilter.h"
#include "ODM_DbTechPointPositionFilter.h"
#include "ODM_DbTechPointPurposeFilter.h"
#include "ODM_DbTechPointRegionFilter.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "ODM_DbTechPointTimeRangeFilter.h"
#include "ODM_DbTechnicalPointFilterList.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "ODM_DbTransaction.h"
#include "ODM_JobTest.h"
#include "ODM_ManyPoints.h"

#include <random>
#include <set>

namespace {

using OrderC = ODM::DbSortCriterionC;

class Query : public JobTestC {
protected:
    /// Names of the hits, each followed by a blank.
    std::string List(const ODM::DbFilterC* filter = nullptr, const OrderC& order = OrderC()) const
    {
        std::string names;
        for (auto point = m_points.Query(filter, order); !point.IsAtEnd(); point.Next()) {
            names += point.Get()->GetName().ToUtf8() + " ";
        }
        // Each name ends with one blank, so the blanks count the hits. A name that holds one
        // itself would upset this.
        EXPECT_EQ(m_points.Count(filter), std::ranges::count(names, ' '));
        return names;
    }

    // Built from the m_pJob of the base class when the fixture is made. It doesn't follow that
    // pointer if a test changes it.
    ODM::DbTechnicalPointExtentC m_points{m_pJob.get()};
};

TEST_F(Query, FiltersAndOrders)
{
    // The times below differ from the order of storing, and A occurs twice, once as control and
    // once measured, so that orders and filters can be told apart by their lists.
    const auto c = Store("C", MakePosition(0, 10));
    const auto a = Store("A", MakePosition(0, 30, GMP::UNDEFINED, SDI::PositionC::CC_Control));
    const auto b = Store("B", MakePosition(0, 20, 500.0));
    const auto a2 = Store("A", MakePosition(0, 5));
    SDI::PositionC satellite = MakePosition(0.8, 0.1);
    satellite.SetCRS(SDI::CrsC(SDI::CrsC::CS_Geodetic, 0, 1));
    const auto g = Store("G", satellite);
    const auto n = Store("N", SDI::PositionC());

    const double times[] = {50.0, 40.0, 30.0, 20.0, 10.0, 60.0};
    const ODM::DbTechnicalPointRefC stored[] = {c, a, b, a2, g, n};
    for (std::size_t i = 0; i < std::size(stored); ++i) {
        stored[i]->SetTimeStamp(times[i]);
    }
    b->SetStatus(ODM::DbTechnicalPointC::TS_LogDeleted, 0);
    const auto tree = ODM::DbCodeDescriptorC::Create(m_pJob.get(), "Tree", ODM::DbCodeGroupC());
    const auto house = ODM::DbCodeDescriptorC::Create(m_pJob.get(), "House", ODM::DbCodeGroupC());
    ODM::DbCodeInstanceC::Create(tree, a);
    ODM::DbCodeInstanceC::Create(house, a);
    ODM::DbCodeInstanceC::Create(house, b);
    house->SetFlags(ODM::DbCodeDescriptorC::CF_Disabled);
    ODM::DbTechnicalPointGenResultAccessorC(b).SetPointAnnotation(2, L"item 7");

    // Without an order the hits come as they were stored.
    EXPECT_EQ(List(), "C A B A G N ");
    EXPECT_EQ(List(nullptr, OrderC(1)), "N G A B A C ");
    EXPECT_EQ(List(nullptr, OrderC(0, OrderC::SC_Name)), "A A B C G N ");
    EXPECT_EQ(List(nullptr, OrderC(1, OrderC::SC_Name)), "N G C B A A ");
    EXPECT_EQ(m_points.Query(nullptr, OrderC(1, OrderC::SC_Name)).Get(), n);
    EXPECT_EQ(List(nullptr, OrderC(0, OrderC::SC_Time)), "G A B A C N ");
    // Codes sort downwards here: A has "Tree", B has "House", and the others have none and come
    // last.
    EXPECT_EQ(List(nullptr, OrderC(1, OrderC::SC_Code)), "A A B C G N ");

    const ODM::DbTechPointStatusFilterC visible(0, ODM::DbTechnicalPointC::TS_LogDeleted);
    EXPECT_EQ(List(&visible), "C A A G N ");
    const ODM::DbTechPointStatusFilterC deleted(1, 0);
    EXPECT_EQ(List(&deleted), "B ");
    const ODM::DbTechPointClassFilterC control(SDI::PositionC::CCF_Control);
    EXPECT_EQ(List(&control), "A ");
    const ODM::DbTechPointClassFilterC measured(SDI::PositionC::CCF_Measured | SDI::PositionC::CCF_None);
    EXPECT_EQ(List(&measured), "C B A G ");
    ODM::DbTechPointIdFilterC id;
    id.Set("A");
    EXPECT_EQ(List(&id), "A A ");
    // This filter heeds capitals, unlike FindAnyCase.
    id.Set("a");
    EXPECT_EQ(List(&id), "");
    const ODM::DbTechPointIdRangeFilterC fromB("B", "G");
    // Both ends belong to the range, as B and G are listed.
    EXPECT_EQ(List(&fromB), "C B G ");
    const ODM::DbTechPointIdRangeFilterC upToB("", "B");
    EXPECT_EQ(List(&upToB), "A B A ");
    ODM::DbTechPointTimeRangeFilterC time;
    time.Set(20.0, 40.0);
    // The ends 20 and 40 count too, and the hits stay in the order of storing, not of time.
    EXPECT_EQ(List(&time), "A B A ");
    const ODM::DbTechPointAnnotationFilterC item(2, "item 7");
    EXPECT_EQ(List(&item), "B ");
    for (const auto& [text, match] : {std::pair("ITEM 7", ODM::DbTechPointAnnotationFilterC::AM_AnyCase),
                                      std::pair("M 7", ODM::DbTechPointAnnotationFilterC::AM_End)}) {
        const ODM::DbTechPointAnnotationFilterC anyCase(2, text, match);
        EXPECT_EQ(List(&anyCase), "B ") << text;
    }
    const ODM::DbTechPointAnnotationFilterC items(2, "item", ODM::DbTechPointAnnotationFilterC::AM_Beginning);
    EXPECT_EQ(List(&items), "B ");
    const ODM::DbTechPointCodeFilterC withTree(tree);
    // The code was given to one record of A, yet both match: codes belong to the point.
    EXPECT_EQ(List(&withTree), "A A ");
    const ODM::DbTechPointCodeFilterC enabled{ODM::DbCodeDescriptorRefC()};
    // B drops out because its only code is disabled. A stays for its "Tree", and points without a
    // code stay too.
    EXPECT_EQ(List(&enabled), "C A A G N ");

    // Border inside, points without height pass, those of other systems don't.
    const ODM::DbTechPointRegionFilterC region(SDI::CoordinatePointC(0, 10, 50), SDI::CoordinatePointC(0, 30, 200));
    // C and A lie on the border at 10 and 30. B falls out with its height of 500 above 200, and
    // the other A with its 5.
    EXPECT_EQ(List(&region), "C A ");

    ODM::DbTechnicalPointFilterListC list;
    // There are two ways to add: a pointer to a filter that the test keeps, and one that the list
    // takes over. A record has to pass them all.
    list.Add(&visible);
    list.Add(std::make_unique<ODM::DbTechPointClassFilterC>(SDI::PositionC::CCF_Measured));
    EXPECT_EQ(List(&list), "C A G ");
    const ODM::DbTechPointPositionFilterC place(MakePosition(0, 18));
    list.Add(&place);
    // G is in another system and has no distance from the place, so it falls out.
    EXPECT_EQ(List(&list), "C A ");
    // From 18, B is 2 away, C 8, and the two A 12 and 13.
    EXPECT_EQ(List(&place, OrderC(0, OrderC::SC_Distance)), "B C A A ");
    EXPECT_EQ(List(&list, OrderC(0, OrderC::SC_Distance)), "C A ");
    EXPECT_EQ(List(&list, OrderC(1, OrderC::SC_Distance)), "A C ");
    EXPECT_FALSE(ODM::DbTechPointPositionFilterC(SDI::PositionC()).IsValid());

    EXPECT_EQ(ODM::DbTechnicalPointC::Find(m_pJob.get(), "A"), a);
    EXPECT_EQ(ODM::DbTechnicalPointC::Find(m_pJob.get(), "A", SDI::PositionC::CCF_Measured), a2);
    EXPECT_TRUE(ODM::DbTechnicalPointC::Find(m_pJob.get(), "B", SDI::PositionC::CCF_Control).IsNull());
    // The id of a point is taken as well as that of a record. Ids of other kinds and 0 find
    // nothing.
    EXPECT_EQ(m_points.Find(a->GetAbstractPoint().GetUniqueId()), a);
    EXPECT_EQ(m_points.Find(a2.GetUniqueId()), a2);
    EXPECT_TRUE(m_points.Find(tree.GetUniqueId()).IsNull());
    EXPECT_TRUE(m_points.Find(0).IsNull());
}

TEST_F(Query, FindsIdsWhateverTheCaseOfTheirLetters)
{
    for (const char* id : {"P1", "p1", "P10", "Ö1", "ö10", "X"}) {
        Store(id, MakePosition(1, 1));
    }
    // SQLite by itself folds only the letters A to Z, so the umlauts show that the search does
    // more. Ö is not taken for o, and a text longer than the id finds nothing.
    const struct {
        const char* m_szText;
        bool m_bOnlyBeginning;
        const char* m_szFound;
    } cases[] = {{"p1", false, "P1 p1 "}, {"P1", true, "P1 p1 P10 "}, {"ö1", false, "Ö1 "}, {"Ö1", true, "Ö1 ö10 "},
                 {"P100", false, ""},     {"o1", true, ""},           {"Ö1x", false, ""}};
    for (const auto& [text, onlyBeginning, expected] : cases) {
        SCOPED_TRACE(text);
        std::string found;
        for (const unsigned id : ODM::DbTechnicalPointC::FindAnyCase(m_pJob.get(), text, onlyBeginning)) {
            found += m_points.Find(id)->GetName().ToUtf8() + " ";
        }
        EXPECT_EQ(found, expected);
    }
}

TEST_F(Query, NearestFirstAmongMany)
{
    // Seven-digit coordinates, where the index by place is half a metre coarse, and one point far away.
    std::mt19937 random(5);
    std::uniform_real_distribution<double> metres(0.0, 300.0);
    const double north = 5'200'150.0;
    const double east = 600'150.0;
    // Sorts the ids by their computed distance, as the answer to compare with.
    std::multimap<double, unsigned> expected;
    ODM::DbTransactionC transaction;
    transaction.Begin();
    for (int i = 0; i < 2000; ++i) {
        // The first point lies more than 5,000 km away and has to come last.
        const double n = i == 0 ? 0.0 : 5'200'000 + metres(random);
        const double e = i == 0 ? 0.0 : 600'000 + metres(random);
        expected.emplace(std::hypot(n - north, e - east), Store("P", MakePosition(n, e)).GetUniqueId());
    }
    transaction.Commit();
    const ODM::DbTechPointPositionFilterC place(MakePosition(north, east));
    auto point = m_points.Query(&place, OrderC(0, OrderC::SC_Distance));
    for (const auto& [distance, id] : expected) {
        ASSERT_EQ(point.Get().GetUniqueId(), id) << distance;
        point.Next();
    }
    EXPECT_TRUE(point.IsAtEnd());
}

TEST_F(Query, IteratorWalksOnWhateverHappens)
{
    for (int i = 0; i < 10; ++i) {
        Store(StringC(std::to_string(i)), MakePosition(i, i));
    }
    auto point = m_points.Query();
    int visited = 0;
    for (; !point.IsAtEnd(); point.Next(), ++visited) {
        ASSERT_EQ(point.Get()->GetName(), StringC(std::to_string(visited)));
        ODM::DbTransactionC transaction;
        transaction.Begin();
        // What is stored on the way does not belong to the hits, or this would never end.
        Store("new", MakePosition(1, 1));
        // Rounds 0, 3, 6 and 9 delete, even rounds commit, and odd ones are undone at the end of
        // the loop body.
        if (visited % 3 == 0) {
            point.Get()->Delete();
        }
        if (visited % 2 == 0) {
            transaction.Commit();
        }
    }
    EXPECT_EQ(visited, 10);
    // Undone with their transactions: the new points of odd rounds, and the deletions of 3 and 9.
    EXPECT_EQ(CountPoints(), 10 - 2 + 5);

    // From the end, one step back leads to the last hit.
    point.Previous();
    EXPECT_EQ(point.Get()->GetName(), "9");
    point.SetIndex(1);
    EXPECT_EQ(point.Get()->GetName(), "1");
    // Takes the hit out of the list, so the next one moves to index 1 and nine remain, the last at
    // index 8. Hits whose records were deleted on the way still count.
    point.Remove();
    EXPECT_EQ(point.Get()->GetName(), "2");
    auto copy = point;
    copy.Last();
    EXPECT_EQ(copy.GetIndex(), 8);
    EXPECT_EQ(point.GetIndex(), 1);
    point.Previous();
    EXPECT_FALSE(point.IsAtEnd());
    // A step back from the first hit also counts as the end.
    point.Previous();
    EXPECT_TRUE(point.IsAtEnd());
    EXPECT_TRUE(ODM::DbTechnicalPointIteratorC().IsAtEnd());
}

TEST_F(Query, RecordsDeletedAheadReadAsGone)
{
    const auto first = Store("1", MakePosition(1, 1));
    const auto second = Store("2", MakePosition(2, 2));
    auto point = m_points.Query();
    EXPECT_EQ(point.Get(), first);
    second->Delete();
    point.Next();
    // Whether the list reads ahead is left open: either it ends, or it hands out a reference that
    // knows its record is gone.
    EXPECT_TRUE(point.IsAtEnd() || !point.Get().IsInDB());
}

struct AbortAtOnceC : ODM::DbAbortTesterI {
    // Says yes at the first call and counts the calls, so the test can see that it isn't asked
    // again.
    bool IsAborted() override { return ++m_iCalls != 0; }
    int m_iCalls = 0;
};

TEST_F(Query, CanBeAborted)
{
    ODM::DbTransactionC transaction;
    // Never committed, so the 10,000 records are undone when the test ends. Counting within the
    // transaction sees them.
    transaction.Begin();
    const auto pointId = ODM::DbAbstractPointC::Create(m_pJob.get(), "P");
    for (int i = 0; i < 10'000; ++i) {
        ODM::DbTechnicalPointC::Create(m_pJob.get(), pointId, MakePosition(i, i));
    }
    AbortAtOnceC abort;
    EXPECT_LT(m_points.Count(nullptr, &abort), 10'000);
    EXPECT_EQ(abort.m_iCalls, 1);
    // The abort ends with its count and doesn't linger for the next.
    EXPECT_EQ(m_points.Count(), 10'000);
}

TEST_F(Query, ResultsOfAnApplication)
{
    const auto monitoring = ODM::DbApplicationC::Create(m_pJob.get(), "Run", 2, 15030);
    const auto other = ODM::DbApplicationC::Create(m_pJob.get(), "Run", 1, 10040);
    const auto point = Store("A", MakePosition(1, 1));
    ODM::DbPointResultC::Create(m_pJob.get(), "Second", monitoring, point);
    // A result may come without a point. It then fails the filter on the point's status, so 2 of
    // the 3 results count as deleted below.
    ODM::DbPointResultC::Create(m_pJob.get(), "Task", other, ODM::DbTechnicalPointC());
    ODM::DbPointResultC::Create(m_pJob.get(), "First", monitoring, point);

    EXPECT_EQ(ODM::DbApplicationC::Find(m_pJob.get(), "Run"), monitoring);
    EXPECT_EQ(ODM::DbApplicationC::Find(m_pJob.get(), "Run", 10040), other);
    const ODM::DbApplicationTypeFilterC type(10040);
    const ODM::DbApplicationExtentC applications(m_pJob.get());
    EXPECT_EQ(applications.Query(&type).Get(), other);
    EXPECT_EQ(applications.Count(&type), 1);

    const ODM::DbPointResultExtentC all(m_pJob.get());
    EXPECT_EQ(all.Count(), 3);
    // The filter for the type of an application also works on results, through the application
    // each belongs to: only "Task" has 10040.
    EXPECT_EQ(all.Count(&type), 1);
    const ODM::DbPointResRolenameFilterC role("First");
    EXPECT_STREQ(all.Query(&role).Get()->GetRoleName(), "First");
    const auto results = monitoring->GetPointResults();
    EXPECT_STREQ(results.Query().Get()->GetRoleName(), "Second");
    EXPECT_STREQ(results.Query(nullptr, OrderC(0, OrderC::SC_Name)).Get()->GetRoleName(), "First");
    EXPECT_EQ(point->GetPointResults().Count(&role), 1);
    EXPECT_EQ(other->GetPointResults().Count(&role), 0);
    const unsigned first = all.Query(&role).Get().GetUniqueId();
    EXPECT_EQ(results.Find(first).GetUniqueId(), first);
    // The id exists, but not among the results of this application.
    EXPECT_TRUE(other->GetPointResults().Find(first).IsNull());
    const ODM::DbTechPointStatusFilterC deleted(1, 0);
    EXPECT_EQ(all.Count(&deleted), 0);
    point->SetStatus(1, 0);
    EXPECT_EQ(all.Count(&deleted), 2);
    EXPECT_FALSE(applications.IsEmpty());
}

TEST_F(Query, ReadsMonitoredJobsAtOnce)
{
    // More than the 1000 from which records are thinned out. The map gets the typed record, the 50
    // newest measured ones and P1: 52 in all.
    constexpr int rounds = 1100;
    const auto typed = Store("T1", MakePosition(1, 1, 1, SDI::PositionC::CC_Control));
    const auto other = Store("P1", MakePosition(2, 2, 2, SDI::PositionC::CC_Measured));
    typed->SetTimeStamp(10.0);
    other->SetTimeStamp(5.0);
    ODM::DbTechnicalPointRefC last;
    ODM::DbTransactionC transaction;
    transaction.Begin();
    for (int i = 0; i < rounds; ++i) {
        last = ODM::DbTechnicalPointC::Create(m_pJob.get(), typed->GetAbstractPoint(),
                                              MakePosition(1, 1, 1, SDI::PositionC::CC_Measured));
        last->SetTimeStamp(20.0 + i);
    }
    transaction.Commit();

    std::set<unsigned> onMap;
    ODM::ForEachOnMap(m_pJob.get(), [&onMap](unsigned id, const StringC&, const SDI::PositionC&) { onMap.insert(id); });
    EXPECT_LT(onMap.size(), 100U);
    for (const auto& seen : {typed, other, last}) {
        EXPECT_TRUE(onMap.contains(seen.GetUniqueId()));
    }

    const ODM::DbTechPointStatusFilterC visible(0, ODM::DbTechnicalPointC::TS_LogDeleted);
    // The first two records weren't stored in the order of time, so the ids have to be sorted
    // after reading.
    const auto byTime = ODM::ReadPointIds(m_pJob.get(), visible, {0, ODM::DbSortCriterionC::SC_Time});
    ASSERT_EQ(byTime.size(), rounds + 2U);
    EXPECT_EQ(byTime[0], other.GetUniqueId()) << "stored later, measured before";
    EXPECT_EQ(byTime[1], typed.GetUniqueId());
    EXPECT_EQ(ODM::ReadPointIds(m_pJob.get(), visible, {1, ODM::DbSortCriterionC::SC_Time}).front(),
              last.GetUniqueId());
}

TEST_F(Query, WhatAPointWasStoredFor)
{
    using PointT = ODM::DbTechnicalPointC;
    using UserT = ODM::DbApplicationC;
    using PositionT = SDI::PositionC;
    constexpr unsigned levelled = 2;
    struct CaseT {
        const char* m_szId;
        int m_iClass;
        int m_iUser;  ///< 0: the surveyor himself
        int m_iKind;
        unsigned m_uStatus;
        const char* m_szResult;
        PointT::PurposeT m_purpose;
    };
    // The id also names the application, and "Target" and "TM_Results" differ in nothing else.
    // "Receiver" and "Office" differ besides their names only in the kind, 3 or 2.
    const CaseT cases[] = {
        {"Typed", PositionT::CC_Control, 0, 0, 0, nullptr, PointT::PU_Known},
        {"Imported", PositionT::CC_Estimated, 0, 0, 0, nullptr, PointT::PU_Known},
        {"BenchMark", PositionT::CC_Control, 16007, 1, levelled, nullptr, PointT::PU_Known},
        {"Target", PositionT::CC_Control, UserT::AT_Farwatch, 2, 0, nullptr, PointT::PU_Series},
        {"TM_Results", PositionT::CC_Control, UserT::AT_Farwatch, 2, 0, nullptr, PointT::PU_Known},
        {"Station", PositionT::CC_Reference, UserT::AT_Farwatch, 2, 0, nullptr, PointT::PU_Station},
        {"Mean", PositionT::CC_Averaged, 0, 0, 0, nullptr, PointT::PU_Mean},
        {"Item", PositionT::CC_Measured, UserT::AT_Inventory, 2, 0, "Item", PointT::PU_Point},
        {"Receiver", PositionT::CC_Measured, UserT::AT_Quarrant, 3, 0, nullptr, PointT::PU_Point},
        {"Peg", PositionT::CC_Measured, 16998, 2, 0, "Stakeout", PointT::PU_Peg},
        {"Office", PositionT::CC_Measured, UserT::AT_Quarrant, 2, 0, nullptr, PointT::PU_Office},
        {"Round", PositionT::CC_Measured, UserT::AT_Farwatch, 2, 0, "Position", PointT::PU_Series},
        {"Plumbed", PositionT::CC_Measured, UserT::AT_Plumbright, 2, 0, nullptr, PointT::PU_Series},
        {"Sight", PositionT::CC_Measured, UserT::AT_FreeStation, 2, 0, nullptr, PointT::PU_Series},
        {"HelmertSight", PositionT::CC_Measured, UserT::AT_Helmert, 2, 0, nullptr, PointT::PU_Series},
        {"Levelled", PositionT::CC_Measured, 16007, 1, levelled, "Foresight", PointT::PU_Series},
        {"NoPlace", PositionT::CC_None, 0, 0, 0, nullptr, PointT::PU_Series},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szId);
        const auto point = Store(c.m_szId, MakePosition(1, 1, 1, c.m_iClass));
        point->SetStatus(c.m_uStatus, 0);
        if (c.m_iUser != 0) {
            const auto user = UserT::Create(m_pJob.get(), c.m_szId, c.m_iKind, c.m_iUser);
            point->SetApplication(user);
            if (c.m_szResult != nullptr) {
                ODM::DbPointResultC::Create(m_pJob.get(), c.m_szResult, user, point);
            }
        }
        EXPECT_EQ(point->GetPurpose(), c.m_purpose);
    }
    // Takes each purpose alone and each pair. The filter must list the same records as the table,
    // in the order of storing: for Mean and Peg that is "Mean Peg ". This ties the query to
    // GetPurpose, which was checked record by record above.
    for (int one = PointT::PU_Known; one <= PointT::PU_Series; ++one) {
        for (int other = one; other <= PointT::PU_Series; ++other) {
            std::string expected;
            for (const CaseT& c : cases) {
                expected += c.m_purpose == one || c.m_purpose == other ? std::string(c.m_szId) + " " : "";
            }
            const ODM::DbTechPointPurposeFilterC both(
                {static_cast<PointT::PurposeT>(one), static_cast<PointT::PurposeT>(other)});
            EXPECT_EQ(List(&both), expected) << one << " and " << other;
        }
    }
}

}  // namespace
