#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "GUI_ComboLineCtrl.h"

#include <memory>

namespace ABL {

class AppConfigModelC;

/// Choice of a display mask of the active sensor; none is the empty text. While it has the focus, F3 of the settings
/// screen opens a page to choose the mask's lines.
class VELLOR_EXPORT DisplayMaskCtrlC : public GUI::ComboLineCtrlC {
public:
    explicit DisplayMaskCtrlC(AppConfigModelC* model);
    ~DisplayMaskCtrlC() override;

    StringC GetSelection() const;
    void SetSelection(const StringC& name);

    void EditMask();

    void OnFocusGot() override;
    void OnFocusLost() override;

private:
    class EditorHostC;

    void FillChoice();

    std::unique_ptr<EditorHostC> m_pEditorHost;
    bool m_bKeySet = false;
};

}  // namespace ABL
