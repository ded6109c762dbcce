#include "TLY_TextLine.h"

#include "API_HostTexts.h"
#include "GUI_CheckInputs.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Dialog.h"
#include "GUI_EditStringCtrl.h"
#include "TLY_Texts.h"

namespace TLY {

GUI::ComboLineCtrlC* AddTextLine(GUI::DialogC& dialog, int label, const StringC& text, bool mayBeEmpty)
{
    constexpr int longestText = 64;
    auto* line = new GUI::ComboLineCtrlC(-1, StringC(TEXTS, label), GUI::IC_String);
    line->GetStringInputCtrl()->SetAllowedCharsDef(GUI::AC_FileName);
    line->GetStringInputCtrl()->SetCharsCountMax(longestText);
    line->SetText(text);
    line->SetEmptyAllowed(mayBeEmpty);
    dialog.AddCtrl(line);
    return line;
}

bool CheckInputs(GUI::DialogC& dialog)
{
    constexpr int isMissing = 1;
    GUI::WidgetC* invalid = nullptr;
    const int result = dialog.Validate(invalid);
    if (result == isMissing) {
        dialog.ShowInfoText(GUI::GetMissingText(*invalid));
    }
    if (result != 0 && invalid != nullptr) {
        invalid->SetFocus();
    }
    return result == 0;
}

}  // namespace TLY
