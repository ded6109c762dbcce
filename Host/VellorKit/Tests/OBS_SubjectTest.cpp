/*
 * Checks who is called when links between subjects and observers change, also in the middle of a
 * notification. ReceiverC appends its letter to a shared string, so one comparison shows who was
 * called, how often and in which order; its action then changes the subject or the observers from
 * inside the call. PageC and DerivedPageC stand for classes with bound methods. Posted
 * notifications wait until the test runs the event loop with ProcessPending.
 */
#include "OBS_Command.h"
#include "OBS_Observer.h"
#include "OBS_Subject.h"
#include "OS_EventLoop.h"

#include <gtest/gtest.h>

namespace {

/// Writes down who was called; the action runs inside the call.
struct ReceiverC {
    ReceiverC(std::string& calls, char name, std::function<void()> action = {})
        : m_pObserver(new OBS::ObserverC([&calls, name, action](int, int) {
              calls += name;
              if (action) {
                  action();
              }
          }))
    {
    }

    // Held by pointer so that an action can delete the observer during its own call.
    std::unique_ptr<OBS::ObserverC> m_pObserver;
};

// Comes first in PageC, so the CommandC part lies at another address than the page, and a bound
// method must still find the right object.
struct OtherBaseC {
    virtual ~OtherBaseC() = default;
    int m_iOther = 1;
};

class PageC : public OtherBaseC, public OBS::CommandC {
public:
    explicit PageC(OBS::SubjectC& subject)
        : m_plain(methodToParam(&PageC::OnChanged), this, 0), m_withMessage(methodToParamSp(&PageC::OnMessage), this)
    {
        m_plain.Attach(&subject);
        m_withMessage.Attach(&subject);
    }

    virtual void OnChanged(int code, int data) { m_iSum += code + data; }
    void OnMessage(int, int, const std::shared_ptr<BSS::TSK::MsgObjectI>& message)
    {
        if (const auto* height = dynamic_cast<const std::string*>(message.get())) {
            m_strMessage += *height;
        }
    }

    int m_iSum = 0;
    std::string m_strMessage;

private:
    OBS::ObserverC m_plain;
    OBS::ObserverC m_withMessage;
};

class DerivedPageC : public PageC {
public:
    using PageC::PageC;
    void OnChanged(int code, int data) override { m_iSum += 10 * (code + data); }
};

}  // namespace

TEST(Subject, CallsMembersOfSecondBasesAndTheirOverrides)
{
    OBS::SubjectC subject;
    PageC page(subject);
    DerivedPageC derived(subject);
    // Both observers of each page are called: 3 + 4 adds 7 to page and 10 * 7 to derived, whose
    // override is reached through the pointer to PageC::OnChanged.
    subject.Notify(3, 4, std::make_shared<BSS::TSK::MsgObjectT<std::string>>("1.5"));
    // This message holds no string, so the cast in OnMessage gives null and the text stays "1.5".
    subject.Notify(0, 0, std::make_shared<BSS::TSK::MsgObjectI>());
    EXPECT_EQ(page.m_iSum, 7);
    EXPECT_EQ(derived.m_iSum, 70);
    EXPECT_EQ(page.m_strMessage, "1.5");

    // Without a method, execute does nothing; the 8 below is 7 plus 1 from the page's own
    // observer.
    OBS::ObserverC unbound({}, &page);
    unbound.Attach(&subject);
    subject.Notify(1);
    EXPECT_EQ(page.m_iSum, 8);
}

TEST(Subject, ObserversComeAndGoInsideANotification)
{
    OBS::SubjectC subject;
    std::string calls;
    ReceiverC late(calls, 'l');
    ReceiverC victim(calls, 'v');
    ReceiverC moved(calls, 'm');
    ReceiverC self(calls, 's', [&] { self.m_pObserver.reset(); });
    ReceiverC killer(calls, 'k', [&] {
        victim.m_pObserver.reset();
        late.m_pObserver->Attach(&subject);
        moved.m_pObserver->Detach();
        moved.m_pObserver->Attach(&subject);
    });
    ReceiverC last(calls, 'z');
    for (ReceiverC* receiver : {&self, &killer, &victim, &moved, &last}) {
        receiver->m_pObserver->Attach(&subject);
        // The second Attach is ignored, otherwise letters would come twice.
        receiver->m_pObserver->Attach(&subject);
    }
    late.m_pObserver->Attach(nullptr);

    // Five places are visited. self and killer run; victim and moved are null by the time their
    // turn comes; late and the new place of moved lie behind the end. That leaves s, k and z.
    subject.Notify(1);
    EXPECT_EQ(calls, "skz");
    calls.clear();
    killer.m_pObserver.reset();
    // With the gaps closed and killer gone, the list is last, late, moved: the one attached again
    // has lost its old place.
    subject.Notify(1);
    EXPECT_EQ(calls, "zlm");
}

TEST(Subject, DiesInsideNestedNotifications)
{
    auto subject = std::make_unique<OBS::SubjectC>();
    std::string calls;
    ReceiverC second(calls, 'b', [&] { subject.reset(); });
    ReceiverC first(calls, 'a', [&] {
        if (calls == "a") {
            subject->Notify(2);  // calls itself again, then the second, which ends it all
        }
    });
    ReceiverC never(calls, 'x');
    for (ReceiverC* receiver : {&first, &second, &never}) {
        receiver->m_pObserver->Attach(subject.get());
    }
    // The outer call writes a, the inner one a and b. Then the subject is gone, and both loops
    // must stop before they touch its list, so x is missing.
    subject->Notify(1);
    EXPECT_EQ(calls, "aab");
    // The dying subject has taken itself out of the observer's list, so there is nothing left to
    // reach for.
    first.m_pObserver->Detach();
}

TEST(Subject, AndItsObserversDieInAnyOrder)
{
    OBS::SubjectC stays;
    auto goes = std::make_unique<OBS::SubjectC>();
    auto page = std::make_unique<PageC>(stays);
    OBS::ObserverC outlivesItsCommand(OBS::methodToParam(&PageC::OnChanged), page.get());
    outlivesItsCommand.Attach(&stays);
    outlivesItsCommand.Attach(goes.get());
    goes.reset();
    // The page's own observer and the one outside each add 1.
    stays.Notify(1);
    EXPECT_EQ(page->m_iSum, 2);
    // The command's destructor detaches the outside observer and clears its pointer to the page;
    // attached again, that observer has neither command nor function and its call does nothing.
    page.reset();
    stays.Notify(1);
    outlivesItsCommand.Attach(&stays);
    stays.Notify(1);
}

TEST(Subject, AThrowingReceiverLeavesItUsable)
{
    OBS::SubjectC subject;
    std::string calls;
    ReceiverC thrower(calls, 't', [] { throw std::runtime_error("no job"); });
    ReceiverC other(calls, 'o');
    thrower.m_pObserver->Attach(&subject);
    other.m_pObserver->Attach(&subject);
    EXPECT_THROW(subject.Notify(1), std::runtime_error);
    // Unwinding has taken the call off the chain, so this closes the gap at once and the next
    // round starts from a sound list.
    thrower.m_pObserver->Detach();
    subject.Notify(1);
    EXPECT_EQ(calls, "to");
}

TEST(Subject, PostedNotificationsComeFromTheEventLoop)
{
    OS::EventLoopC& loop = OS::EventLoopC::Get();
    std::vector<std::pair<int, int>> calls;
    OBS::ObserverC observer([&](int code, int data) { calls.emplace_back(code, data); });
    OBS::SubjectC subject;
    auto dying = std::make_unique<OBS::SubjectC>();
    observer.Attach(&subject);
    observer.Attach(dying.get());

    subject.Post(1, 2);
    dying->Post(9);
    subject.Post(1, 2);
    subject.Post(3);
    EXPECT_TRUE(calls.empty());
    dying.reset();
    loop.ProcessPending();
    // Equal posts are not merged, the order is kept, and the post of the dead subject is dropped.
    EXPECT_EQ(calls, (std::vector<std::pair<int, int>>{{1, 2}, {1, 2}, {3, 0}}));

    subject.Post(4);
    // Who is called is settled when the event runs, not when it is posted, so the 4 reaches
    // nobody.
    observer.Detach();
    loop.ProcessPending();
    EXPECT_EQ(calls.size(), 3u);
}
