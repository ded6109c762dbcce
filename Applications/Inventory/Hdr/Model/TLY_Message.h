#pragma once

#include "GUI_Format.h"
#include "GUI_Message.h"
#include "TLY_Texts.h"

namespace TLY {

/// Tells the user something, with what belongs in its places, and waits. The number tells the remote side which message
/// it is. For questions there is GUI::Ask.
template <class... InsertsT>
void Tell(unsigned number, TextT text, const InsertsT&... inserts)
{
    GUI::Tell(number, GUI::FormatText(TEXTS, text, inserts...));
}

}  // namespace TLY
