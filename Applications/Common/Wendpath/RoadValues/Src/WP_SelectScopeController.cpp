/*
 * Settles which place on a line is meant when the same chainage occurs there more than once.
 * CheckChainage returns true if the caller can go on with the chainage at once, and false if the
 * scope list was opened. In that case OnActiveDialogClosed puts the chosen scope into the pending
 * chainage and notifies the scope selection subject.
 */
#include "WP_SelectScopeController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "RCL_Stringline.h"
#include "WP_Messages.h"
#include "WP_ScaleFactor.h"
#include "WP_SelectScopeDialog.h"
#include "WP_Tokens.h"

namespace WP {

namespace {

constexpr unsigned MESSAGE_NoChainage = 6612;
constexpr unsigned MESSAGE_SeveralScopes = 6613;

/// One bit: 1 << F1 for the last one, 1 << F4 for a choice.
int AskAboutLastScope(unsigned count)
{
    auto* const question = new GUI::MessageDialogC(GUI::MessageDialogC::MT_Question, MESSAGE_SeveralScopes,
                                                   GUI::FormatText(TEXTS, M_WP_MULTIPLE_CHAINAGE_SCOPE_TOK, count));
    question->SetKey(GUI::F1, StringC(0, HT_Last));
    question->SetKey(GUI::F4, StringC(TEXTS, K_WP_SELECT_TOK));
    question->SetKey(GUI::F6, StringC(0, HT_AnswerCancel));
    return question->Show();
}

}  // namespace

bool SelectScopeControllerC::CheckChainage(RCL::ChainageC& chainage)
{
    const GMP::RefCountPtrC<RCL::StringlineC> line = GetChainageStringline();
    ScopesT scopes;
    // Scopes are sought by the ground value, hence the conversion. Without a line or a search
    // result the chainage is left untouched.
    if (line.IsNull() || !FindGroundScopes(GridChainToGround(chainage, line.Get()), *line, scopes)) {
        return true;
    }
    GMP::RefCountPtrC<RCL::ScopeC> first;
    if (!scopes.GetItem(0, first)) {
        GenericMessageBox(MESSAGE_NoChainage, M_WP_ERROR_6612_TOK, GUI::MessageDialogC::MBR_Ok,
                          GUI::MessageDialogC::MT_Error);
        // The chainage is on no scope of the line; after the message it goes on without one.
        chainage.SetScopeId(RCL::ChainageC::NO_SCOPE);
        return true;
    }
    if (scopes.GetItemCount() == 1) {
        MoveToScope(chainage, first->GetId());
        return true;
    }
    return AskForScope(chainage, scopes);
}

bool SelectScopeControllerC::AskForScope(RCL::ChainageC& chainage, const ScopesT& scopes)
{
    bool isNamed = false;
    GMP::RefCountPtrC<RCL::ScopeC> scope;
    for (unsigned i = 0; !isNamed && scopes.GetItem(i, scope); ++i) {
        // A chainage may already name one of the scopes found, which is then offered as the last
        // one. If it names none of them, there is nothing to offer and the list opens directly.
        isNamed = scope->GetId() == chainage.GetScopeId();
    }
    if (!isNamed) {
        GUI::Tell(MESSAGE_SeveralScopes,
                  GUI::FormatText(TEXTS, M_WP_MULT_CHAIN_SCOPE_FOUND_NO_LAST_TOK, scopes.GetItemCount()),
                  GUI::MessageDialogC::MT_Information);
        OpenScopeList(chainage, scopes, RCL::ChainageC::NO_SCOPE);
        return false;
    }
    switch (AskAboutLastScope(scopes.GetItemCount())) {
        case 1 << GUI::F1:
            return true;
        case 1 << GUI::F4:
            OpenScopeList(chainage, scopes, chainage.GetScopeId());
            return false;
        // Any other answer, such as F6, drops the scope but still lets the caller go on.
        default:
            chainage.SetScopeId(RCL::ChainageC::NO_SCOPE);
            return true;
    }
}

void SelectScopeControllerC::MoveToScope(RCL::ChainageC& chainage, unsigned short id) const
{
    const auto line = GetChainageStringline();
    // The scope is exchanged on the ground value and the result converted back, because the scopes
    // were found by ground chainage.
    chainage = GroundChainToGrid({GridChainToGround(chainage, line.Get()).GetDbl(), id}, line.Get());
}

void SelectScopeControllerC::OpenScopeList(const RCL::ChainageC& chainage, const ScopesT& scopes,
                                           unsigned short selectedId)
{
    // One that was left without a choice is still there, with the places of another chainage.
    RemoveDialog(DLG_SelectScope);
    // The dialog copies what it shows into its rows. It must not hold on to the scopes, as the
    // collection in CheckChainage is gone while the list is still open.
    VERIFY(AddDialog(DLG_SelectScope, new SelectScopeDialogC(scopes, selectedId)));
    VERIFY(SetActiveDialog(DLG_SelectScope, true));
    SetPendingChainage(chainage);
}

void SelectScopeControllerC::OnActiveDialogClosed(int id, int exitCode)
{
    ControllerC::OnActiveDialogClosed(id, exitCode);
    if (id != DLG_SelectScope || exitCode != EC_KEY_CONT) {
        return;
    }
    if (const auto* const dialog = dynamic_cast<const SelectScopeDialogC*>(GetDialog(id))) {
        RCL::ChainageC chainage = GetSelectedChainage();
        MoveToScope(chainage, dialog->GetSelectedScopeId());
        // The chainage must be pending before the subject is notified, as the listener takes it
        // from there. The selected scope is read before the dialog is removed.
        SetPendingChainage(chainage);
        // Whoever hears of the choice may ask for the next one.
        RemoveDialog(DLG_SelectScope);
        GetScopeSelectionSubject().Notify(0, DLG_SelectScope);
    }
}

}  // namespace WP
