/*
 * Offers the rows of a search for choice. Confirming a row and pressing F1 close with the same
 * exit code, after which the opener reads the current row of m_items.
 */
#include "TLY_ChooseItem.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_TableDialog.h"
#include "TLY_Texts.h"

namespace TLY {

ChooseItemControllerC::ChooseItemControllerC(const std::vector<MatchedItemRowDataC>& items) : m_items(items)
{
    SetTitle(StringC(TEXTS, TX_ChooseItem));
    SetKey(F1, StringC(0, HT_Ok));
    VERIFY(AddDialog(DLG_ChooseItem, new GUI::TableDialogC(new MatchedItemListCtrlC(&m_items)), true));
}

void ChooseItemControllerC::OnUserEvent(int event, int)
{
    if (event == EV_RowConfirmed) {
        Close(EC_KEY_CONT);
    }
}

}  // namespace TLY
