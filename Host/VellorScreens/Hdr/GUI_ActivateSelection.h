#pragma once

#include "API_Export.h"

namespace GUI {

class TableDialogC;

/// What happens when the user opens a line.
class VELLOR_EXPORT ActivateSelectionI {
public:
    virtual ~ActivateSelectionI() = default;

    /// Overrides activate a child of their own controller and give back its dialog.
    virtual TableDialogC* OpenSelection() { return nullptr; }
};

}  // namespace GUI
