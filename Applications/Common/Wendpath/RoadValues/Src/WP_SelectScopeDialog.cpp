/*
 * Lets the user choose one of several scopes from a table. The constructor fills a row for each
 * scope, and the row id is the scope id, so the selected row directly gives the result of
 * GetSelectedScopeId. F1 closes the dialog only when a row is selected.
 */
#include "WP_SelectScopeDialog.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_ListMultiColCtrl.h"
#include "GUI_Message.h"
#include "RCL_Chainage.h"
#include "WP_PanelInfo.h"
#include "WP_SelectScopeBase.h"
#include "WP_Tokens.h"

namespace WP {

namespace {

StringC GetCell(const RCL::DoubleC& chainage)
{
    return chainage.IsValid() ? GUI::FormatValue(chainage.GetDbl(), GUI::IC_Chainage, 0) : StringC("----");
}

}  // namespace

SelectScopeDialogC::SelectScopeDialogC(const RCL::CollectionC<GMP::RefCountPtrC<RCL::ScopeC>>& scopes,
                                       unsigned short selectedId)
    : m_pList(new GUI::ListMultiColCtrlC), m_uCount(scopes.GetItemCount())
{
    SetTitle(GetDialogTitleStr(SelectScopeBaseC::DLG_SelectScope));
    m_pList->AddCol(StringC(TEXTS, MD_WP_NR_TOK), COL_Number);
    m_pList->AddCol(StringC(TEXTS, MD_WP_EQN_AHEAD_TOK), COL_Ahead);
    m_pList->AddCol(StringC(TEXTS, MD_WP_EQN_END_TOK), COL_End);
    m_pList->AddCol(StringC(TEXTS, MD_WP_EQN_BACK_TOK), COL_Back);

    GMP::RefCountPtrC<RCL::ScopeC> scope;
    for (unsigned i = 0; scopes.GetItem(i, scope); ++i) {
        // The id of the row differs from the number in the first column, which just counts the
        // rows: scopes 0 and 2 are displayed as 1 and 2, but selecting the second returns 2.
        const auto row = static_cast<short>(scope->GetId());
        VERIFY(m_pList->AddRow(row));
        StringC number;
        number.Format("%d", i + 1);
        m_pList->SetCellText(COL_Number, row, number);
        // The first run begins with the line, all others with an equation.
        const bool isFirst = scope->GetId() == 0;
        m_pList->SetCellText(COL_Ahead, row, GetCell(isFirst ? scope->GetBegin() : scope->GetEquationAhead()));
        m_pList->SetCellText(COL_End, row, GetCell(scope->GetEnd()));
        m_pList->SetCellText(COL_Back, row, GetCell(isFirst ? RCL::DoubleC() : scope->GetEquationBack()));
    }
    VERIFY(AddCtrl(m_pList));
    if (selectedId != RCL::ChainageC::NO_SCOPE) {
        VERIFY(m_pList->SetSelectedId(static_cast<short>(selectedId)));
    }
    for (int key = F1; key < KeyCount; ++key) {
        // The loop blanks F1 as well, so its text has to be set afterwards.
        SetKey(key, StringC());
        ShowKey(key, false);  // those of the screen behind wait for the choice
    }
    SetKey(F1, StringC(0, HT_Continue));
}

unsigned short SelectScopeDialogC::GetSelectedScopeId() const
{
    // Undoes the cast to short made for the row ids: scope 40000 has row id -25536 and comes back
    // as 40000.
    return static_cast<unsigned short>(m_pList->GetSelectedId());
}

void SelectScopeDialogC::OnF1Pressed()
{
    // Without a choice the chainage would count at the first of the places.
    if (GetSelectedScopeId() == RCL::ChainageC::NO_SCOPE) {
        // The dialog stays open, and the text repeats the number of places; only their count was
        // kept from the constructor.
        GUI::ShowInfoText(GUI::FormatText(TEXTS, M_WP_MULT_CHAIN_SCOPE_FOUND_NO_LAST_TOK, m_uCount));
        return;
    }
    VERIFY(Close(EC_KEY_CONT));
}

}  // namespace WP
