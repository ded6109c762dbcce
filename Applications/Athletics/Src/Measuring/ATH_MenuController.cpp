/*
 * Runs an event as a menu whose last item, the attempts, appears only when a set-up exists and has
 * been accepted. A stored set-up is offered by a question and by F4; a new one is accepted when a
 * derived class selects the last item. Both ways end in Select(), which sets m_bGoesOn and brings
 * the F4 key, the items and the selection in line with it.
 */
#include "ATH_MenuController.h"

#include "API_Assert.h"
#include "ATH_MeasurePoints.h"
#include "GUI_Message.h"
#include "GUI_Resource.h"

namespace ATH {

void SetupResultDialogC::OnInitDialog()
{
    SetKey(F3, Text(K_ATH_STORE));
    SetKey(F5, Text(K_ATH_REMEA));
    SetKey(F4, StringC());  // or the menu behind it would go on with the set-up from before
    ShowKey(F4, false);
    StandardDialogC::OnInitDialog();
}

void MenuControllerC::OnInitController()
{
    m_pMenu = new GUI::GraphMenuDialogC(Text(GetEventInfo(GetEventNumber()).m_eTitle));
    m_menuObserver.Attach(m_pMenu->GetSubject());
    RefreshItems();
    VERIFY(AddDialog(DID_MenuDlg, m_pMenu, true));
    SetConfigKey();
    BaseCONFControllerC::OnInitController();
}

void MenuControllerC::OnControllerActivated()
{
    constexpr unsigned question = 8603;
    BaseCONFControllerC::OnControllerActivated();
    // m_bAsked is set at the first activation even when nothing is set up, so a set-up made later
    // in this controller does not raise the question.
    if (std::exchange(m_bAsked, true) || !IsSetUp()) {
        return;
    }
    // Shown before the question, so that F4 stays available after a no.
    ShowResumeKey(true);
    if (GUI::Ask(question, Text(GetResumeQuestion()))) {
        OnF4Pressed();
    }
}

void MenuControllerC::ShowResumeKey(bool show)
{
    if (show) {
        SetKey(F4, Text(K_ATH_RESUME));
    } else {
        RemoveKey(F4);
    }
    RefreshKeys();
}

void MenuControllerC::OnF4Pressed()
{
    if (!m_bGoesOn && IsSetUp()) {
        Select(GetItems().back().m_iId);
    }
}

void MenuControllerC::RefreshItems()
{
    const std::vector<ItemT> items = GetItems();
    for (const ItemT& item : items) {
        // Derived classes must list the attempts last, as only the position marks that item.
        if (item.m_iId == items.back().m_iId && !(m_bGoesOn && IsSetUp())) {
            m_pMenu->RemoveItem(item.m_iId);
            continue;
        }
        const StringC picture = StringC("MenuIcons/") + item.m_szPicture;
        m_pMenu->AddItem(GUI::GetAppResourceUrl(APP_ID, picture + "_$SCALEFACTOR$.png"),
                         GUI::GetAppResourceUrl(APP_ID, picture + "Focus_$SCALEFACTOR$.png"), Text(item.m_iText),
                         StringC(), 0, item.m_iId);
    }
}

void MenuControllerC::Select(int item)
{
    if (item == GetItems().back().m_iId && IsSetUp()) {
        m_bGoesOn = true;
    }
    ShowResumeKey(IsSetUp() && !m_bGoesOn);
    RefreshItems();
    m_pMenu->SetSelection(item);
}

void MenuControllerC::MeasurePoints(int id, std::size_t points, int titleToken, int infoToken)
{
    Open<MeasurePointsControllerC>(id, &GetAppModel(), points, titleToken, infoToken);
}

bool MenuControllerC::CheckEnds() const
{
    constexpr unsigned sameEnd = 8610;
    const PointsT& points = GetAppModel().m_points;
    // The size is tested first, so the two elements are read only when they exist; a wrong count
    // is told like a repeated end.
    const bool areTwo = VERIFY(points.size() == 2) && AreTwoEnds(points[0], points[1]);
    if (!areTwo) {
        GUI::Tell(sameEnd, Text(M_ATH_SAME_END), GUI::MessageDialogC::MT_Error);
    }
    return areTwo;
}

void MenuControllerC::ShowResult(SetupResultDialogC* result)
{
    // The id is used again for each result, so the dialog of an earlier round has to go first.
    RemoveDialog(DID_Result);
    VERIFY(AddDialog(DID_Result, result));
    VERIFY(SetActiveDialog(DID_Result, true));
}

}  // namespace ATH
