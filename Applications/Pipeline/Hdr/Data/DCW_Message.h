#pragma once

#include "DCW_Texts.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Format.h"
#include "GUI_Message.h"

namespace DCW {

/// With what belongs in its places.
template <class... InsertsT>
StringC Text(TextT text, const InsertsT&... inserts)
{
    return GUI::FormatText(APP_ID, text, inserts...);
}

/// Tells the user something and waits. The number tells the remote side which message it is.
template <class... InsertsT>
void Tell(unsigned number, TextT text, const InsertsT&... inserts)
{
    GUI::Tell(number, Text(text, inserts...));
}

/// True for yes.
template <class... InsertsT>
bool Ask(unsigned number, TextT text, const InsertsT&... inserts)
{
    return GUI::Ask(number, Text(text, inserts...));
}

/// A length in the user's unit, as it stands in messages.
inline StringC ToText(double metres)
{
    return GUI::FormatValue(metres, GUI::IC_Distance);
}

}  // namespace DCW
