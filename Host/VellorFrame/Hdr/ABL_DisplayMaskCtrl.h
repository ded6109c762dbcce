#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_FunctionKey.h"
#include "GUI_ModelHandler.h"

#include <memory>

namespace ABL {

class AppConfigModelC;

/// Choice of a display mask of the active sensor; none is the empty text. While it has the focus, F3 opens a page to
/// choose the mask's lines.
class VELLOR_EXPORT DisplayMaskCtrlC : public GUI::ComboLineCtrlC, private GUI::FunctionKeyI {
public:
    explicit DisplayMaskCtrlC(AppConfigModelC* model);
    ~DisplayMaskCtrlC() override;

    StringC GetSelection() const;
    void SetSelection(const StringC& name);

    void OnFocusGot() override;
    void OnFocusLost() override;

private:
    void OnF3Pressed() override;

    GUI::ModelHandlerC m_model;
};

}  // namespace ABL
