#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "GUI_StandardDialog.h"

namespace ABL {

class SurveyModelC;

/// Page that shows a display mask. Its lines, title and icon are there from construction on.
class VELLOR_EXPORT DisplayMaskDialogC : public GUI::StandardDialogC {
public:
    DisplayMaskDialogC(int mask, int, SurveyModelC* model, int key, bool = false);

    /// For its tab.
    StringC GetIcon() const;
};

}  // namespace ABL
