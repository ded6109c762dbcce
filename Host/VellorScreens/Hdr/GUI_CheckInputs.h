#pragma once

#include "API_Export.h"
#include "API_String.h"

namespace GUI {

class BaseDialogC;
class WidgetC;

/// "Easting is missing.", by the line's label.
VELLOR_EXPORT StringC GetMissingText(const WidgetC& line);
/// Says it, with the cursor there.
VELLOR_EXPORT void TellMissing(WidgetC& line);
/// False after telling what is missing or refused, with the cursor there.
VELLOR_EXPORT bool CheckInputs(BaseDialogC& dialog);
/// Asks before what was typed is thrown away. A swipe from the edge of a phone leaves, too.
/// @param hasMore something was changed elsewhere that is stored with the dialog
VELLOR_EXPORT bool ConfirmLeaving(const BaseDialogC& dialog, bool hasMore = false);

}  // namespace GUI
