#pragma once

#include "API_Export.h"
#include "API_String.h"

namespace GUI {

/// Shown while the GUI thread calculates. Made hidden; owned by its maker.
class VELLOR_EXPORT ProgressDialogC {
public:
    explicit ProgressDialogC(int = 1);
    ProgressDialogC(const ProgressDialogC&) = delete;
    ProgressDialogC& operator=(const ProgressDialogC&) = delete;
    ~ProgressDialogC();

    void SetTitle(const StringC& title);
    void SetText(const StringC& text);
    void Show();
    void Close(int = -1);  ///< may be shown again

    void SetProgress(int percent);  ///< above 100 counts as 100, -1 hides it
    bool IsCancelled() const;       ///< F6 was pressed since Show
    void ShowCancelKey(bool show);

private:
    friend class ScreenC;

    StringC m_strTitle;
    StringC m_strText;
    int m_iPercent = -1;
    bool m_bCancelKey = true;
    bool m_bCancelled = false;
};

}  // namespace GUI
