#pragma once

#include "API_Export.h"

namespace GUI {
class BaseDialogC;
}

namespace ABL {

/// For ConfirmClose of a screen whose values go into the job: asks before what was typed is thrown away. A swipe from
/// the edge of a phone leaves, too.
/// @param hasMore something was changed elsewhere that is stored with the dialog
VELLOR_EXPORT bool ConfirmLeaving(const GUI::BaseDialogC& dialog, bool hasMore = false);

}  // namespace ABL
