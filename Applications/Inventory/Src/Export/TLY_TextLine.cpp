/*
 * Builds an input line for at most 64 characters from the file-name set, fills it with a given
 * text and adds it to the dialog.
 */
#include "TLY_TextLine.h"

#include "GUI_ComboLineCtrl.h"
#include "GUI_Dialog.h"
#include "GUI_EditStringCtrl.h"
#include "TLY_Texts.h"

namespace TLY {

GUI::ComboLineCtrlC* AddTextLine(GUI::DialogC& dialog, int label, const StringC& text)
{
    constexpr int longestText = 64;
    auto* line = new GUI::ComboLineCtrlC(-1, StringC(TEXTS, label), GUI::IC_String);
    line->GetStringInputCtrl()->SetAllowedCharsDef(GUI::AC_FileName);
    line->GetStringInputCtrl()->SetCharsCountMax(longestText);
    line->SetText(text);
    line->SetEmptyAllowed(true);
    // The dialog owns the line from here on, so callers must not delete the pointer.
    dialog.AddCtrl(line);
    return line;
}

}  // namespace TLY
