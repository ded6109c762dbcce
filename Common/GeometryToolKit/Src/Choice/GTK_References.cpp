/*
 * Lets the user choose a reference line or area through a combo box, which opens a tabbed screen
 * with a list page and a map page. The box creates the list iterator, which enters itself in the
 * model; list, map and screen work on that one iterator, so its current row is the shared choice.
 * F1 builds the reference geometry from this row and closes with EC_KEY_CONT, while another exit
 * code brings the earlier row back. From the list page, F3 edits the chosen line and F5 imports
 * lines with a separate model, whose results are carried over when the import closes.
 */
#include "GTK_References.h"

#include "ABL_ApplicationManager.h"
#include "ABL_ControlDataSource.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GTK_ControlDataList.h"
#include "GTK_ImportReference.h"
#include "GTK_Model.h"
#include "GTK_Reference.h"
#include "GTK_ReferencesList.h"
#include "GTK_ReferencesMap.h"
#include "GTK_Texts.h"
#include "GUI_Message.h"
#include "GUI_Screen.h"

namespace GTK {
namespace {

constexpr int CID_Selection = 0;
constexpr int DID_Map = 2;

enum PageT { PG_List = 0, PG_Map = 1 };

/// The job that takes imported lines: one whose lines are offered. Null when there is none.
ODM::DbDatabaseC* GetImportTarget(const GtkModelC& model)
{
    // The model's own job comes first; without one, the first of the control data jobs takes the
    // lines.
    const auto& controlJobs = ABL::AppSystemInfoC::Instance()->GetControlDataJobs();
    return model.GetDatabase() != nullptr ? model.GetDatabase() : controlJobs.empty() ? nullptr : controlJobs.front();
}

}  // namespace

// The box.

GtkReferenceComboBoxC::GtkReferenceComboBoxC(GtkModelC* model, bool browseOnly) : m_bBrowseOnly(browseOnly)
{
    ControllerC::SetModel(model);
    SetEmptyAllowed(model->IsReferenceNoneOptionEnabled());
}

GtkReferenceComboBoxC::~GtkReferenceComboBoxC() = default;

GtkModelC& GtkReferenceComboBoxC::GetGtkModel() const
{
    return static_cast<GtkModelC&>(*ControllerC::GetModel());
}

// Creates the iterator on first use, so this must run before code that reads
// m_poReferencesListIter from the model. An iterator that the model already has is used as it is,
// and m_pList then stays empty.
GUI::ListIteratorC* GtkReferenceComboBoxC::GetListIterator()
{
    ComboBoxDynCtrlC::GetListIterator();
    GtkModelC& model = GetGtkModel();
    if (model.m_poReferencesListIter == nullptr) {
        auto* source = ABL::ControlDataSourceC::Instance();
        // Control data may offer lines of several jobs; a box for browsing, or one without control
        // data, keeps to the model's job.
        if (m_bBrowseOnly || !source->HasControlData()) {
            m_pList = std::make_unique<GtkReferencesListIteratorC>(&model);
        } else {
            m_pList = std::make_unique<ControlDataListIteratorAdapterC>(&model, source);
        }
        // The constructor of the iterator has already set the model's pointer. The rows are read
        // here and not there, because a virtual call from a base constructor wouldn't reach the
        // adapter's own ReadRows.
        m_pList->Refresh(true);
    }
    return model.m_poReferencesListIter;
}

// Needs the iterator in the model, so GetListIterator must have run before. With no last name the
// list stays where it is.
void GtkReferenceComboBoxC::PositionList(int)
{
    const GtkModelC& model = GetGtkModel();
    if (!model.m_strLastReferenceName.IsEmpty()) {
        model.m_poReferencesListIter->Search(model.m_strLastReferenceName);
    }
}

GUI::TableDialogC* GtkReferenceComboBoxC::OpenSelection()
{
    // Going through GetListIterator makes sure that the iterator exists before the pages of the
    // selection screen are built on it. Refresh(false) reads the rows again only if the job or the
    // filters have changed.
    static_cast<GtkReferencesListIteratorC*>(GetListIterator())->Refresh(false);
    Open(CID_Selection, std::make_unique<GtkReferenceSelectionControllerC>(&GetGtkModel(), m_bBrowseOnly));
    // The choice is made in a controller of its own, so there is no table dialog to hand back.
    return nullptr;
}

void GtkReferenceComboBoxC::OnActiveControllerClosed(int id, int exitCode)
{
    // Done for every exit code, since lines may have been edited or imported before the screen was
    // left. It comes before the event, so that observers find the new text in the box.
    UpdateShownText();
    if (exitCode == EC_KEY_CONT) {
        RaiseEvent(GUI::EV_Chosen);
    }
    ControllerC::OnActiveControllerClosed(id, exitCode);
}

void GtkReferenceComboBoxC::RefreshList(bool reload)
{
    // While the selection screen isn't open the cast gives null and nothing is refreshed;
    // OpenSelection catches up on changes later.
    if (auto* selection = dynamic_cast<GtkReferenceSelectionControllerC*>(GetController(CID_Selection))) {
        selection->RefreshList(reload);
    }
}

GtkReferenceComboLineC::GtkReferenceComboLineC(GtkModelC* model, bool browseOnly) : ComboLineCtrlC(GUI::IC_ComboBoxDyn)
{
    SetInputCtrl(new GtkReferenceComboBoxC(model, browseOnly), GUI::IC_ComboBoxDyn);
}

GtkReferenceComboBoxC* GtkReferenceComboLineC::GetReferenceComboBox() const
{
    return static_cast<GtkReferenceComboBoxC*>(GetInputCtrl());
}

// The screen with both pages.

GtkReferenceSelectionControllerC::GtkReferenceSelectionControllerC(GtkModelC* model, bool browseOnly)
    : m_poReferencesController(new GtkReferencesControllerC(model, browseOnly)), m_jobObserver([this](int event, int) {
          // Changed job data forces a reload, without the comparison of revision and filters that
          // could skip it.
          if (event == ABL::ApplicationManagerC::AE_JobDataChanged) {
              RefreshList(true);
          }
      })
{
    SetModel(model);
    const bool isRoad = model->m_nImportDataSource == DSC_RoadJob;
    SetTitle(StringC(0, isRoad ? TX_ChooseAlignment : TX_ChooseReference));
    AddPage(m_poReferencesController, StringC(0, isRoad ? TX_Alignments : TX_References));
    m_jobObserver.Attach(ABL::ApplicationManagerC::Instance()->GetSubject());
    SetKey(F1, StringC(0, HT_Continue));
}

GtkModelC& GtkReferenceSelectionControllerC::GetGtkModel() const
{
    return static_cast<GtkModelC&>(*GetModel());
}

void GtkReferenceSelectionControllerC::SetF4Key(const StringC& text, void (*callback)())
{
    m_poReferencesController->SetF4Key(text, callback);
}

void GtkReferenceSelectionControllerC::RefreshList(bool reload)
{
    m_poReferencesController->RefreshList(reload);
    // The map page is first added in OnControllerActivated, so a refresh may come before it
    // exists.
    if (m_poMapViewController != nullptr) {
        m_poMapViewController->HighlightCurrentFeature();
    }
}

// Remembers the choice with which the screen was entered and adds the map page on the first
// activation.
void GtkReferenceSelectionControllerC::OnControllerActivated()
{
    // Coming back from a child screen must not replace the remembered choice, or leaving without
    // F1 would restore a later one.
    if (IsReturning()) {
        return;
    }
    GtkReferencesListIteratorC* list = GetGtkModel().m_poReferencesListIter;
    if (VERIFY(list != nullptr)) {
        m_strSavedUnique = list->GetUniqueStr();
        m_bNoneSaved = list->IsNoneSelected();
    }
    if (m_poMapViewController == nullptr) {
        m_poMapViewController = new GtkReferencesMapControllerC(DID_Map, &GetGtkModel());
        AddPage(m_poMapViewController, StringC(0, TT_MAP_TOK));
    }
}

void GtkReferenceSelectionControllerC::OnControllerClosed(int exitCode)
{
    GtkReferencesListIteratorC* list = GetGtkModel().m_poReferencesListIter;
    // The pages move the shared iterator while the user looks around, so without EC_KEY_CONT the
    // old row must be found again. It is sought by key, not by index, as a reload may have moved
    // the rows.
    if (exitCode != EC_KEY_CONT && list != nullptr) {
        list->SearchUnique(m_strSavedUnique);
        if (m_bNoneSaved) {
            list->SelectNone();
        }
    }
    TabbedControllerC::OnControllerClosed(exitCode);
}

void GtkReferenceSelectionControllerC::OnTabChange(int entered, int left)
{
    if (entered == PG_Map && m_poMapViewController != nullptr) {
        // The current row may have changed on the list page since the map was last seen.
        m_poMapViewController->HighlightCurrentFeature();
    } else if (entered == PG_List && left == PG_Map) {
        // A selection on the map moves the iterator without telling the list control, which has to
        // be redrawn to show the new row.
        m_poReferencesController->RefreshList(false);
    }
    TabbedControllerC::OnTabChange(entered, left);
}

// Accepts the current row. The screen stays open if nothing is chosen or the geometry can't be
// created.
void GtkReferenceSelectionControllerC::OnF1Pressed()
{
    GtkModelC& model = GetGtkModel();
    if (!VERIFY(model.m_poReferencesListIter != nullptr)) {
        return;
    }
    model.m_poReferencesListIter->Refresh(false);
    // A null feature means the row for none or an empty list, and passes only where the model
    // allows none.
    if (model.GetCurrentFeatureRef().IsNull() && !model.IsReferenceNoneOptionEnabled()) {
        GUI::ShowHostMessage(TX_ChooseFirst);
    } else if (model.CreateReferenceGeometry(true)) {
        Close(EC_KEY_CONT);
    }
}

// The page with the list.

GtkReferencesControllerC::GtkReferencesControllerC(GtkModelC* model, bool browseOnly)
    : m_importObserver([this](int event, int feature) { GetGtkModel().GetModelSubject()->Notify(event, feature); }),
      m_bBrowseOnly(browseOnly)
{
    SetModel(model);
    AddDialog(DLG_References, new GtkReferencesDialogC(model), true);
    UpdateKeys();
}

GtkModelC& GtkReferencesControllerC::GetGtkModel() const
{
    return static_cast<GtkModelC&>(*GetModel());
}

// Editing needs a list with rows, import needs a job to store into, and a box for browsing offers
// neither. Called again after a child closes, since that may have changed the list.
void GtkReferencesControllerC::UpdateKeys()
{
    const GtkModelC& model = GetGtkModel();
    const bool hasLine = model.m_poReferencesListIter != nullptr && !model.m_poReferencesListIter->IsEmpty();
    SetKey(F3, StringC(0, TX_KeyEdit));
    ShowKey(F3, !m_bBrowseOnly && model.IsEditReferenceEnabled() && hasLine);
    SetKey(F5, StringC(0, TX_KeyImport));
    ShowKey(F5, !m_bBrowseOnly && GetImportTarget(model) != nullptr);
}

void GtkReferencesControllerC::SetF4Key(const StringC& text, void (*callback)())
{
    // An empty text or a null callback leaves the key as it was, so F4 never shows without
    // something to call.
    if (!text.IsEmpty() && callback != nullptr) {
        SetKey(F4, text);
        m_pF4Callback = callback;
    }
}

void GtkReferencesControllerC::RefreshList(bool reload)
{
    static_cast<GtkReferencesDialogC*>(GetDialog(DLG_References))->GetListCtrl()->RefreshList(reload);
}

void GtkReferencesControllerC::OnF3Pressed()
{
    GtkModelC& model = GetGtkModel();
    if (!model.CreateReferenceGeometry(true)) {
        return;
    }
    if (model.GetReferenceGeometry() == nullptr) {
        // Creation can succeed and still leave no geometry, so this needs a check apart from the
        // one above.
        GUI::ShowHostMessage(TX_ChooseFirst);
        return;
    }
    // The state must be set before the editor opens; OnActiveControllerClosed sets it back to
    // DES_Selection.
    model.m_eDesignState = DES_Horizontal;
    Open(CTL_Edit, std::make_unique<GtkHzReferenceControllerC>(&model));
}

void GtkReferencesControllerC::OnF4Pressed()
{
    if (m_pF4Callback != nullptr && GetGtkModel().CreateReferenceGeometry(true)) {
        m_pF4Callback();
    }
}

void GtkReferencesControllerC::OnF5Pressed()
{
    const GtkModelC& model = GetGtkModel();
    // The import gets its own model, so its database, filters and design state don't disturb the
    // list behind it. Settings that should match, such as the limit to lines and arcs and the last
    // import parameters, are copied over.
    auto* import = new GtkModelC;
    import->SetPolylinesOnly(false);
    import->SetImportAreaAsPolyline(true);
    import->SetLinesAndArcsOnly(model.IsLinesAndArcsOnly());
    import->SetDisplayMapAlignmentTitle(model.IsDisplayMapAlignmentTitle());
    import->SetDatabase(GetImportTarget(model));
    import->SetImportToDatabase(GetImportTarget(model));
    import->m_eDesignState = DES_Import;
    import->m_lastImport = model.m_lastImport;
    // Observers of this page's model don't know the import's model, so its events are passed on to
    // them. Attached before the import opens, so that none is missed.
    m_importObserver.Attach(import->GetModelSubject());
    Open(CTL_Import, std::make_unique<GtkImportReferenceControllerC>(import));
}

void GtkReferencesControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    GtkModelC& model = GetGtkModel();
    if (id == CTL_Edit) {
        model.m_eDesignState = DES_Selection;
        RefreshList(false);
    } else if (const auto* import = dynamic_cast<GtkImportReferenceControllerC*>(GetController(id))) {
        // Taken over even when no line was stored, so that the next import starts with the latest
        // parameters.
        model.m_lastImport = static_cast<const GtkModelC&>(*import->GetModel()).m_lastImport;
        // The new line has to be in the rows before it can be searched by name. The control is
        // refreshed after that and shows the line as current.
        model.m_poReferencesListIter->Refresh(false);
        if (!import->GetStoredName().IsEmpty()) {
            model.m_poReferencesListIter->Search(import->GetStoredName());
        }
        RefreshList(false);
    }
    ControllerC::OnActiveControllerClosed(id, exitCode);
    if (id == CTL_Edit) {
        // The editor works on this geometry, so it goes only after the base class has dealt with
        // the closed controller.
        model.DeleteReferenceGeometry();
    }
    UpdateKeys();
}

GtkReferencesDialogC::GtkReferencesDialogC(GtkModelC* model)
    : m_pListCtrl(new GtkReferencesListCtrlC(model)), m_listObserver([](int event, int) {
          // A confirmed row counts as F1 on the selection screen. If another controller is active,
          // the cast gives null and the event is ignored.
          auto* active = GUI::ScreenC::Instance()->GetActiveController();
          auto* selection = dynamic_cast<GtkReferenceSelectionControllerC*>(active);
          if (event == GUI::EV_RowConfirmed && selection != nullptr) {
              selection->OnF1Pressed();
          }
      })
{
    constexpr int helpId = 437;
    SetHelpId(helpId);
    AddCtrl(m_pListCtrl);
    m_listObserver.Attach(m_pListCtrl->GetSubject());
}

}  // namespace GTK
