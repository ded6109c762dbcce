/*
 * Runs a screen with two pages, a list of inputs and a map, that both work on one builder model. A
 * choice on either page changes an item of the model, and the observer here answers by drawing the
 * primitive again or by moving the focus. F1 checks the points, lets the derived class build the
 * reference and closes only when that succeeds. The input page has to exist before inputs are
 * added, and the inputs before the map page.
 */
#include "PCC_PrimitiveBuilderController.h"

#include "ABL_DataManagementPointCtrl.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "CPI_SystemArchive.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GUI_CheckInputs.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_StandardDialog.h"
#include "PCC_Canvas.h"
#include "PCC_PrimitiveBuilderGsvPage.h"
#include "PCC_PrimitiveBuilderInputPage.h"
#include "PCC_Tokens.h"

namespace PCC {
namespace {

using M = PrimitiveBuilderModel;

constexpr int LAST_PAGE_ARCHIVE = 104;
constexpr unsigned LAST_PAGE_VERSION = 1;

}  // namespace

PrimitiveBuilderController::PrimitiveBuilderController() : m_pCanvas(std::make_unique<Canvas>())
{
    m_builderModel.SetModel(new M);
}

PrimitiveBuilderController::~PrimitiveBuilderController() = default;

M* PrimitiveBuilderController::GetBuilderModel() const
{
    return static_cast<M*>(m_builderModel.GetModel());
}

void PrimitiveBuilderController::OnInitController()
{
    SetFunctionKeys();
    LoadSettings();
    if (!VERIFY(m_InputPage != nullptr) || !VERIFY(m_GsvPage != nullptr)) {
        return;
    }
    // Observing starts after the settings are loaded, so restored inputs don't each cause a
    // drawing; the one call of DrawPrimitive below covers them all.
    GetBuilderModel()->ObserveItems(m_itemObserver);
    DrawPrimitive();
    // Drawing takes all marks off the map, so the page hears of each change after this screen.
    m_GsvPage->FollowSelectedItem();
    GetBuilderModel()->SetSelectedItemId(M::MI_Points);
    TabbedControllerC::OnInitController();
}

void PrimitiveBuilderController::SetFunctionKeys()
{
    SetKey(F1, StringC(0, HT_Continue));
    if (GetActiveDialogID() != -1) {
        RefreshKeys();
    }
}

void PrimitiveBuilderController::OnControllerActivated()
{
    TabbedControllerC::OnControllerActivated();
    if (IsReturning()) {
        GSV::SelectionC& selection = *GetGsvCtrl()->GetSelection();
        // Copied before the drawing, which takes the marks off the map. OT_None means that nothing
        // was marked, and then nothing is marked again.
        const GSV::ObjectKeyC marked = selection.GetItem(0).GetKey();
        DrawPrimitive();  // the settings may have turned the sign, and with it the arrow
        if (marked.type != GSV::OT_None) {
            selection.Select(marked);
        }
    }
}

void PrimitiveBuilderController::OnF1Pressed()
{
    // Reading comes before the check, because it empties the input of a deleted point and
    // HasAllPoints then stops there. Settings are saved only after a successful build, so a failed
    // try leaves the kept ones alone.
    GetBuilderModel()->ReadPointsAgain();
    if (HasAllPoints() && BuildReference()) {
        SaveSettings();
        Close(EC_KEY_CONT);
    }
}

bool PrimitiveBuilderController::HasAllPoints() const
{
    for (int itemId = M::MI_Points; GetBuilderModel()->ItemPointExist(itemId); ++itemId) {
        if (!GetBuilderModel()->GetItemPoint(itemId).point) {
            GUI::TellMissing(*GetInputDialog()->GetCtrl(itemId));
            return false;
        }
    }
    return true;
}

void PrimitiveBuilderController::OnModelItemChanged(int, int itemId)
{
    if (itemId != M::MI_SelectedItemId) {
        DrawPrimitive();
        return;
    }
    GUI::StandardDialogC* inputDialog = GetInputDialog();
    GUI::CtrlC* uxControl =
        inputDialog != nullptr ? inputDialog->GetCtrl(GetBuilderModel()->GetSelectedItemId()) : nullptr;
    // Focus and selection drive each other: focusing a line makes the input dialog select its
    // item, which leads back here. Asking for the focus first ends that circle.
    if (uxControl != nullptr && !uxControl->HasFocus()) {
        VERIFY(uxControl->SetFocus());
    }
}

void PrimitiveBuilderController::LoadSettings()
{
    CPI::SystemArchiveC archive(AT_AppId, LAST_PAGE_ARCHIVE);
    unsigned version = 0;
    int page = 0;
    if (archive.Load() && archive.GetVersionNumber(&version) && version == LAST_PAGE_VERSION && archive.Read(page)) {
        SetActivePage(page);
    }
}

void PrimitiveBuilderController::SaveSettings()
{
    CPI::SystemArchiveC archive(AT_AppId, LAST_PAGE_ARCHIVE);
    archive.SetVersionNumber(LAST_PAGE_VERSION);
    archive.Write(GetActivePage());
    VERIFY(archive.Store());
}

GUI::StandardDialogC* PrimitiveBuilderController::GetInputDialog() const
{
    return VERIFY(m_InputPage != nullptr) ? m_InputPage->GetInputDialog() : nullptr;
}

GSV::GeospatialViewCtrlC* PrimitiveBuilderController::GetGsvCtrl() const
{
    return VERIFY(m_GsvPage != nullptr) ? m_GsvPage->GetGsv() : nullptr;
}

void PrimitiveBuilderController::AddInputPage()
{
    if (!VERIFY(m_InputPage == nullptr)) {
        return;
    }
    auto page = std::make_unique<PrimitiveBuilderInputPage>();
    page->SetModel(GetBuilderModel());
    page->CreateInputDialog();
    if (VERIFY(AddPage(page.get(), StringC(AT_AppId, TT_PCC_REF_PRIM_INPUT_TOK)))) {
        // Until AddPage has accepted the page, the unique_ptr owns it and deletes it on failure.
        // Afterwards the member only refers to it.
        m_InputPage = page.release();
    }
}

void PrimitiveBuilderController::AddGsvPage()
{
    if (!VERIFY(m_GsvPage == nullptr)) {
        return;
    }
    auto page = std::make_unique<PrimitiveBuilderGsvPage>(GetBuilderModel()->GetJob());
    page->SetModel(GetBuilderModel());
    // The map looks in the model for distance items to decide whether it offers lines and arc
    // commands, so items added after this call would be missed.
    page->CreateMapDialog();
    if (VERIFY(AddPage(page.get(), StringC(0, TT_MAP_TOK)))) {
        m_GsvPage = page.release();
        m_pCanvas->Attach(m_GsvPage->GetGsv());
    }
}

GUI::BaseCtrlC* PrimitiveBuilderController::AddPointInput(const StringC& label)
{
    constexpr unsigned allButNavigated = 190;

    GUI::StandardDialogC* inputDialog = GetInputDialog();
    if (inputDialog == nullptr) {
        return nullptr;
    }
    const int itemId = GetBuilderModel()->AddPointItem(label);
    auto* uxPoint = new ABL::DataManagementPointCtrlC(
        GetBuilderModel()->GetJob().GetDatabase(),
        ABL::DMSettingsC(ABL::DMSettingsC::DK_Points, ABL::DMPointFilterSettingC(allButNavigated)));
    if (!VERIFY(inputDialog->AddCtrl(uxPoint, itemId))) {
        delete uxPoint;
        return nullptr;
    }
    // Lets each input start on another point: the first has id 2 and takes no step, the third has
    // id 4 and takes two. When the list is too short, it stays on the last point reached.
    for (int steps = itemId - M::MI_Points; steps > 0 && uxPoint->Next(); --steps) {
    }
    // OnPointChanged puts the shown point into the model and refuses one without height, so the
    // list moves on until a point is taken or the list ends. A null point isn't refused; it ends
    // the loop with the slot in the model still empty.
    while (!m_InputPage->OnPointChanged(itemId) && uxPoint->Next()) {
    }
    return uxPoint;
}

GUI::ComboLineCtrlC* PrimitiveBuilderController::AddDistanceInput()
{
    constexpr double shortest = 0.001;
    constexpr double longest = 500.0;

    GUI::StandardDialogC* inputDialog = GetInputDialog();
    if (inputDialog == nullptr) {
        return nullptr;
    }
    auto* uxDistance = new GUI::ComboLineCtrlC(GUI::IC_Distance);
    uxDistance->GetDistanceInputCtrl()->SetRangeStd(shortest, longest);
    if (!VERIFY(inputDialog->AddCtrl(uxDistance, GetBuilderModel()->AddDistanceItem()))) {
        delete uxDistance;
        return nullptr;
    }
    return uxDistance;
}

}  // namespace PCC
