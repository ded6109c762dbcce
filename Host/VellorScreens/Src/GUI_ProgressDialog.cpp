#include "GUI_ProgressDialog.h"

#include "GUI_BusyIndicator.h"
#include "GUI_Progress.h"
#include "GUI_Revision.h"
#include "GUI_Screen.h"
#include "OS_EventLoop.h"

#include <malloc.h>
#include <algorithm>
#include <vector>

namespace GUI {

namespace {

std::vector<ProgressDialogC*> g_shown;
int g_busy = 0;

/// What takes long takes much memory, and the library keeps it for the program. Given back once the handler has ended.
void GiveMemoryBack()
{
    static bool s_isPosted = false;
    if (!std::exchange(s_isPosted, true)) {
        OS::EventLoopC::Get().Post([] {
            s_isPosted = false;
            malloc_trim(0);
        });
    }
}

}  // namespace

ProgressDialogC* GetShownProgress()
{
    return g_shown.empty() ? nullptr : g_shown.back();
}

ProgressDialogC::ProgressDialogC(int) {}

ProgressDialogC::~ProgressDialogC()
{
    Close();
}

void ProgressDialogC::SetTitle(const StringC& title)
{
    m_strTitle = title;
    CountRevision();
}

void ProgressDialogC::SetText(const StringC& text)
{
    m_strText = text;
    CountRevision();
}

void ProgressDialogC::Show()
{
    Close();
    m_bCancelled = false;
    g_shown.push_back(this);
    CountRevision();
}

void ProgressDialogC::Close(int)
{
    if (std::erase(g_shown, this) > 0) {
        CountRevision();
        GiveMemoryBack();
    }
}

void ProgressDialogC::SetProgress(int percent)
{
    const int shown = std::clamp(percent, -1, 100);
    if (shown != m_iPercent) {
        m_iPercent = shown;
        CountRevision();
    }
    ScreenC::Instance()->UpdateNow();
}

bool ProgressDialogC::IsCancelled() const
{
    ScreenC::Instance()->UpdateNow();
    return m_bCancelled;
}

void ProgressDialogC::ShowCancelKey(bool show)
{
    m_bCancelKey = show;
    CountRevision();
}

BusyIndicatorC::BusyIndicatorC(int)
{
    Show();
}

BusyIndicatorC::~BusyIndicatorC()
{
    Hide();
}

void BusyIndicatorC::Hide()
{
    g_busy -= std::exchange(m_bShown, false) ? 1 : 0;
    CountRevision();
}

void BusyIndicatorC::Show()
{
    g_busy += std::exchange(m_bShown, true) ? 0 : 1;
    CountRevision();
}

bool BusyIndicatorC::IsBusy()
{
    return g_busy > 0;
}

}  // namespace GUI
