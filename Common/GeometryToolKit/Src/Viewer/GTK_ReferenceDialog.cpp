// The pages about a line.

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GTK_Model.h"
#include "GTK_Reference.h"
#include "GTK_Reference2D.h"
#include "GTK_SegmentList.h"
#include "GTK_Texts.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_Format.h"
#include "GUI_Message.h"

namespace GTK {

// Builds the tabs for plan or profile according to the design state. The profile has no general
// page, as name and chainages belong to the whole line.
GtkReferenceDialogC::GtkReferenceDialogC(GtkModelC* model, GtkReferenceControllerC* controller)
    : m_pReferenceController(controller),
      m_pElementsPage(new GtkElementsPageDialogC(model, controller)),
      m_pMapPage(new GtkMapViewDialogC(model))
{
    const bool isProfile = model->m_eDesignState == DES_Vertical;
    SetTitle(StringC(0, isProfile ? TX_VerticalTitle : TX_HorizontalTitle));
    if (!isProfile) {
        AddDialogPage(new GtkGeneralPageDialogC(model, controller), PID_General, TX_General);
    }
    AddDialogPage(m_pElementsPage, PID_Elements, isProfile ? TX_ProfileElements : TX_Elements);
    AddDialogPage(m_pMapPage, PID_Map, isProfile ? TX_ProfileMap : TX_MapPage);
}

void GtkReferenceDialogC::AddDialogPage(GUI::BaseDialogC* page, int id, int text)
{
    // Pages are known by id because their position differs: the elements are the second tab in
    // plan and the first in profile. OnTabChange hands this id to SetFunctionKeys.
    page->SetId(id);
    VERIFY(AddPage(page, StringC(0, text)));
}

void GtkReferenceDialogC::OnTabChange(int entered, int left)
{
    TabbedDialogC::OnTabChange(entered, left);
    m_pReferenceController->SetFunctionKeys(GetPage(entered)->GetId());
}

// Shows name, start, length and end of the line. One observer serves all four lines and tells them
// apart by control id. The length is read-only, since it follows from the elements.
GtkGeneralPageDialogC::GtkGeneralPageDialogC(GtkModelC* model, GtkReferenceControllerC* controller)
    : m_pModel(model), m_pReferenceController(controller), m_ctrlObserver([this](int event, int ctrlId) {
          if (event == GUI::EV_Entered) {
              OnControlChanged(ctrlId);
          }
      })
{
    constexpr int nameLengthMax = 16;
    const std::tuple<int, int, int> lines[] = {{CID_Name, TX_Name, GUI::IC_String},
                                               {CID_StartChainage, TX_StartChainage, GUI::IC_Chainage},
                                               {CID_Length, TX_Length, GUI::IC_Distance},
                                               {CID_EndChainage, TX_EndChainage, GUI::IC_Chainage}};
    for (const auto& [id, text, kind] : lines) {
        auto* line = new GUI::ComboLineCtrlC(id, StringC(0, text), kind);
        AddCtrl(line);
        m_ctrlObserver.Attach(line->GetSubject());
    }
    GetLine(CID_Name)->GetStringInputCtrl()->SetCharsCountMax(nameLengthMax);
    GetLine(CID_Length)->SetCtrlState(GUI::CS_ReadOnly);
}

GUI::ComboLineCtrlC* GtkGeneralPageDialogC::GetLine(int ctrlId) const
{
    return static_cast<GUI::ComboLineCtrlC*>(GetCtrl(ctrlId));
}

// The end is not stored but calculated: a start of 1000 and a length of 250 show 1250.
void GtkGeneralPageDialogC::RefreshControls()
{
    const GtkReferenceGeometryC* reference = m_pModel->GetReferenceGeometry();
    if (VERIFY(reference != nullptr)) {
        GetLine(CID_Name)->SetText(reference->GetName());
        GetLine(CID_StartChainage)->SetValue(reference->GetStartChainage());
        GetLine(CID_Length)->SetValue(reference->GetLength());
        GetLine(CID_EndChainage)->SetValue(reference->GetStartChainage() + reference->GetLength());
    }
    StandardDialogC::RefreshControls();
}

// Takes over an entry into the geometry in the model; the database sees it only on F1. Start and
// end both move the line along its chainage and never change its length.
void GtkGeneralPageDialogC::OnControlChanged(int ctrlId)
{
    GtkReferenceGeometryC* reference = m_pModel->GetReferenceGeometry();
    if (!VERIFY(reference != nullptr)) {
        return;
    }
    if (ctrlId == CID_Name) {
        ChangeName();
        return;
    }
    const double entered = GetLine(ctrlId)->GetChainageInputCtrl()->GetValueStd();
    // An end of 1300 with a length of 250 gives a start of 1050. An entry that is no number keeps
    // the old start, which RefreshControls then writes back into the line.
    if (!GMP::IsNAN(entered)) {
        reference->SetStartChainage(ctrlId == CID_EndChainage ? entered - reference->GetLength() : entered);
    }
    RefreshControls();
    // The list shows chainages too, and these shift with the start.
    m_pReferenceController->RefreshElements();
}

// Accepts a name that is not empty and not used by another line in the same database. Finding the
// line itself is allowed, so the user can return to its stored name.
void GtkGeneralPageDialogC::ChangeName()
{
    GtkReferenceGeometryC& reference = *m_pModel->GetReferenceGeometry();
    const StringC name = GetLine(CID_Name)->GetStringInputCtrl()->GetString();
    const ODM::DbFeatureRefC line = m_pModel->GetCurrentFeatureRef();
    const auto other = name.IsEmpty() ? ODM::DbFeatureRefC() : ODM::DbFeatureC::Find(line.GetDatabase(), name);
    if (!name.IsEmpty() && (other.IsNull() || other == line)) {
        reference.SetName(name);
        return;
    }
    // A refused name gives way to the old one. An empty entry is put back silently; only a
    // duplicate gets a message.
    GetLine(CID_Name)->SetText(reference.GetName());
    if (!name.IsEmpty()) {
        GUI::Tell(HT_AlreadyExists, GUI::FormatText(0, HT_AlreadyExists, name), GUI::MessageDialogC::MT_Error);
    }
}

// The control works on the list held by m_pList, so that member must be initialised first.
// Confirming a row does the same as pressing F3.
GtkElementsPageDialogC::GtkElementsPageDialogC(GtkModelC* model, GtkReferenceControllerC* controller)
    : m_pList(std::make_unique<GtkSegmentListIteratorC>(model->GetEditedReference(), model)),
      m_pListCtrl(new GtkSegmentListCtrlC(m_pList.get())),
      m_listObserver([controller](int event, int) {
          if (event == GUI::EV_RowConfirmed) {
              controller->OnF3Pressed();
          }
      })
{
    m_model.SetModel(model);
    // The model only borrows the iterator; the page owns it, and its destructor has to take it out
    // again.
    model->m_poSegmentListIter = m_pList.get();
    AddCtrl(m_pListCtrl);
    m_listObserver.Attach(m_pListCtrl->GetSubject());
}

GtkElementsPageDialogC::~GtkElementsPageDialogC()
{
    // The plan's list has waited while this one showed the profile.
    auto& model = static_cast<GtkModelC&>(*m_model.GetModel());
    // A parked list exists only while the profile is open, so this marks the end of the profile
    // and returns the model to the plan.
    if (model.m_poPlanSegmentListIter != nullptr) {
        model.m_eDesignState = DES_Horizontal;
    }
    // For the profile this puts the plan's list back. For the plan itself it leaves null, so the
    // model does not point to a list that is about to go.
    model.m_poSegmentListIter = std::exchange(model.m_poPlanSegmentListIter, nullptr);
    // Taken out of the dialog before deletion, so that the page does not keep a control that no
    // longer exists.
    RemoveCtrl(m_pListCtrl);
    delete m_pListCtrl;  // before its list
}

}  // namespace GTK
