#include "GUI_Widget.h"

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <mutex>

namespace GUI {

namespace {

std::atomic<unsigned> g_revision = 0;
std::atomic<int> g_waiting = 0;
std::mutex g_waitMutex;
std::condition_variable g_changed;

}  // namespace

void CountRevision()
{
    ++g_revision;
    if (g_waiting > 0) {
        {
            const std::scoped_lock lock(g_waitMutex);
        }  // or it might be between its look and its sleep
        g_changed.notify_all();
    }
}

unsigned GetRevision()
{
    return g_revision;
}

void WaitForRevision(unsigned known, int milliseconds)
{
    ++g_waiting;
    std::unique_lock lock(g_waitMutex);
    g_changed.wait_for(lock, std::chrono::milliseconds(milliseconds), [known] { return g_revision != known; });
    --g_waiting;
}

void WidgetC::SetId(int id)
{
    m_iId = id;
    CountRevision();
}

}  // namespace GUI
