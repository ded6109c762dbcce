#pragma once

#include "API_String.h"

namespace FWT {

/// A message that goes by itself after a minute, because nobody may be there. Type and answers as in
/// GUI::MessageDialogC; gives the answer.
int ShowMessage(int type, unsigned number, const StringC& text, int answers = 0);

}  // namespace FWT
