/*
 * Runs work in an ApartC and checks the state and the bytes its owner gets when the work finishes,
 * crashes, throws or takes too much memory. Update waits up to the given time and returns the
 * state, so a test repeats it until it leaves AS_Running. Further tests end an owner while its
 * work still sleeps and tell computing from sleeping by the work time.
 */
#include "OS_Apart.h"

#include <gtest/gtest.h>
#include <atomic>
#include <csignal>
#include <stdexcept>
#include <thread>
#include <vector>

namespace {

using OS::ApartC;

constexpr unsigned long long ROOM = 64 << 20;

TEST(Apart, TellsHowTheWorkEnded)
{
    const std::string much(3 << 20, 'x');  // more than a pipe holds
    struct CaseT {
        const char* m_szName;
        ApartC::WorkT m_work;
        ApartC::StateT m_state;
    } const cases[] = {
        {"done", [](const auto&) {}, ApartC::AS_Done},
        {"crashed", [](const auto&) { std::raise(SIGSEGV); }, ApartC::AS_Broken},
        {"threw", [](const auto&) { throw std::runtime_error("damaged"); }, ApartC::AS_Broken},
#ifndef __SANITIZE_ADDRESS__  // which ends the process itself
        {"took more than its room", [](const auto&) { std::vector<char>(2 * ROOM).data()[ROOM] = 1; },
         ApartC::AS_NoMemory},
#endif
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        ApartC process(
            [&](const ApartC::SendT& send) {
                send(much);
                c.m_work(send);
            },
            ROOM);
        while (process.Update(std::chrono::seconds(10)) == ApartC::AS_Running) {
        }
        // A call with no patience after the end has to return the same final state again.
        EXPECT_EQ(process.Update({}), c.m_state);
        EXPECT_EQ(process.GetAnswer().size(), much.size()) << "what was sent has arrived";
    }
}

TEST(Apart, EndsWithItsOwner)
{
    const auto start = std::chrono::steady_clock::now();
    {
        ApartC endless([](const auto&) { std::this_thread::sleep_for(std::chrono::minutes(1)); }, ROOM);
        EXPECT_EQ(endless.Update(std::chrono::milliseconds(20)), ApartC::AS_Running);
    }
    // The work would sleep for a minute, so less than 20 seconds shows that the destructor ends it
    // instead of waiting for it.
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(20));
}

TEST(Apart, KnowsWorkFromWaiting)
{
    constexpr std::chrono::milliseconds some(100);
    ApartC waiting([](const auto&) { std::this_thread::sleep_for(std::chrono::minutes(1)); }, ROOM);
    ApartC busy(
        [](const auto&) {
            for (std::atomic<int> turns = 0;; ++turns) {
            }
        },
        ROOM);
    // The busy one has to collect 200 ms of work time. The sleeping one was started before it and
    // must still show less than 100 ms.
    while (busy.GetWorkTime() < 2 * some) {
        ASSERT_EQ(busy.Update(some), ApartC::AS_Running);
    }
    EXPECT_LT(waiting.GetWorkTime(), some);
}

}  // namespace
