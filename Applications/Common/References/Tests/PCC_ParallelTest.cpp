#include "PCC_Parallel.h"

#include <gtest/gtest.h>
#include <pthread.h>

namespace {

/// With so large a stack no thread can be made.
class NoThreadsC {
public:
    NoThreadsC()
    {
        pthread_getattr_default_np(&m_before);
        pthread_attr_t attributes = m_before;
        constexpr std::size_t moreThanThereIs = std::size_t{1} << 50;
        pthread_attr_setstacksize(&attributes, moreThanThereIs);
        pthread_setattr_default_np(&attributes);
    }
    ~NoThreadsC() { pthread_setattr_default_np(&m_before); }
    NoThreadsC(const NoThreadsC&) = delete;
    NoThreadsC& operator=(const NoThreadsC&) = delete;

private:
    pthread_attr_t m_before;
};

TEST(Parallel, AllIsDoneWithoutThreadsToo)
{
    const NoThreadsC noThreads;
    EXPECT_THROW(std::thread([] {}).join(), std::system_error);
    std::vector<int> visits(1000);
    PCC::ForParts(visits.size(), [&](std::size_t begin, std::size_t end) {
        for (std::size_t i = begin; i < end; ++i) {
            ++visits[i];
        }
    });
    EXPECT_EQ(std::ranges::count(visits, 1), 1000);
}

}  // namespace
