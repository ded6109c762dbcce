/*
 * Keeps one revision number for all widgets, and functions that wait for its next change.
 */
#include "GUI_Widget.h"

#include "GUI_AfterChange.h"
#include "GUI_Screen.h"

#include <utility>
#include <vector>

namespace GUI {

namespace {

unsigned g_revision = 0;
std::vector<std::function<void()>> g_waiting;

}  // namespace

void CountRevision()
{
    ++g_revision;
    // The list is emptied first, so a function added meanwhile waits for the following change.
    for (auto& function : std::exchange(g_waiting, {})) {
        ScreenC::Instance()->PostRequest(std::move(function));
    }
}

unsigned GetRevision()
{
    return g_revision;
}

void CallAfterChange(std::function<void()> function)
{
    g_waiting.push_back(std::move(function));
}

void WidgetC::SetId(int id)
{
    m_iId = id;
    CountRevision();
}

}  // namespace GUI
