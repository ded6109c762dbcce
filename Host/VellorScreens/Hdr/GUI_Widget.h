#pragma once

#include "API_Base.h"
#include "API_Export.h"
#include "GUI_ExitCode.h"
#include "GUI_Revision.h"

namespace GUI {

/// Base of dialogs and controls.
class VELLOR_EXPORT WidgetC : public API::BaseC {
public:
    virtual void SetId(int id);
    int GetId() const { return m_iId; }  ///< -1 until one is set

    virtual bool SetFocus() { return false; }  ///< false when hidden, disabled or not to be focused
    virtual bool HasFocus() const { return false; }
    virtual void OnFocusGot() {}
    virtual void OnFocusLost() {}  ///< still has the focus; pairs with the one above, also when the screen closes

private:
    int m_iId = -1;
};

}  // namespace GUI
