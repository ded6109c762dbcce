#include "GUI_Life.h"

#include "OS_EventLoop.h"

#include <algorithm>

namespace GUI {

HoldC::HoldC(LivesT lives) : m_lives(std::move(lives))
{
    for (const auto& life : m_lives) {
        ++life->m_iHolds;
    }
}

HoldC::~HoldC()
{
    for (const auto& life : m_lives) {
        --life->m_iHolds;
    }
    for (const auto& life : m_lives) {
        if (life->m_iHolds == 0 && life->m_destroy) {
            std::exchange(life->m_destroy, nullptr)();
        }
    }
}

bool HoldC::IsNeeded() const
{
    return std::ranges::any_of(m_lives,
                               [](const auto& life) { return life->m_destroy != nullptr && life->m_iHolds == 1; });
}

void DestroyWhenFree(const std::shared_ptr<LifeT>& life, std::function<void()> destroy)
{
    if (life->m_iHolds == 0) {
        destroy();
    } else {
        life->m_destroy = std::move(destroy);
    }
}

namespace {

void RunAtDepth(int depth, std::function<void()> function)
{
    OS::EventLoopC& loop = OS::EventLoopC::Get();
    if (loop.GetDepth() <= depth) {
        function();
        return;
    }
    constexpr int retryMs = 200;
    loop.StartTimer(retryMs, 0, [depth, function = std::move(function)] { RunAtDepth(depth, function); });
}

}  // namespace

void RunAfterThisHandler(std::function<void()> function)
{
    // Code outside of the loop, such as main and tests, counts as the first handler.
    const int depth = std::max(1, OS::EventLoopC::Get().GetDepth());
    OS::EventLoopC::Get().Post([depth, function = std::move(function)] { RunAtDepth(depth, function); });
}

}  // namespace GUI
