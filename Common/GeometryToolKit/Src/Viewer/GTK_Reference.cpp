/*
 * Edits the elements of a line in plan or in profile, with the common steps in a base controller
 * and the two cases derived from it. They share the model: its segment iterator gives the place,
 * m_pSegmentCopy the element being edited, and two flags tell an insertion and a touched copy.
 * When the element editor closes, the copy passes through ApplySegmentCopy, ConfirmMoveFollowing
 * and Finish, which sets m_bElementsChanged and refreshes list and map. Nothing reaches the
 * database before F1 on the base controller stores elements, chainages and name together.
 */
#include "GTK_Reference.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "CTT_Compare.h"
#include "GMP_Segment.h"
#include "GTK_DataManager.h"
#include "GTK_FeatureAccessor.h"
#include "GTK_Model.h"
#include "GTK_Reference3D.h"
#include "GTK_ReferencesList.h"
#include "GTK_SegmentList.h"
#include "GTK_Texts.h"
#include "GUI_CheckInputs.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "ODM_StoreWhole.h"

#include <algorithm>
#include <cmath>
#include <ranges>

namespace GTK {

using GMP::GeometryBaseC;

// The editable types limit what ApplySegmentCopy accepts. The observer redraws the list and map
// when the model itself reports changed elements.
GtkReferenceControllerC::GtkReferenceControllerC(GtkModelC* model, std::vector<int> editableTypes)
    : m_editableTypes(std::move(editableTypes)), m_modelObserver([this](int event, int) {
          if (event == GtkModelC::EV_ElementsChanged) {
              RefreshElements();
          }
      })
{
    SetModel(model);
    m_modelObserver.Attach(model->GetModelSubject());
}

GtkReferenceControllerC::~GtkReferenceControllerC() = default;

GtkReferenceDialogC* GtkReferenceControllerC::GetReferenceDialog() const
{
    return static_cast<GtkReferenceDialogC*>(GetDialog(DLG_Reference));
}

GSV::GeospatialViewDialogC* GtkReferenceControllerC::GetMapViewDialog() const
{
    return GetReferenceDialog()->GetMapPage();
}

void GtkReferenceControllerC::OnInitController()
{
    // Added before the base class initialises, since GetMapViewDialog finds the map page through
    // this dialog.
    AddDialog(DLG_Reference, new GtkReferenceDialogC(GetGtkModel(), this), true);
    GtkMapViewControllerC::OnInitController();
}

// Called on each change of tab with the id of the page entered. Deleting belongs to the elements
// page and the profile key to the general page, where it works only for a line or area with
// heights. The profile's own dialog has no general page, so it cannot open a second profile.
void GtkReferenceControllerC::SetFunctionKeys(int pageId)
{
    const unsigned type = GetGtkModel()->GetReferenceGeometry()->GetGeometryType();
    SetKey(F1, StringC(0, HT_Continue));
    SetKey(F4, StringC(0, HT_Delete));
    ShowKey(F4, pageId == GtkReferenceDialogC::PID_Elements);
    SetKey(F5, StringC(0, TX_KeyProfile), type == RT_Line3D || type == RT_Area3D);
    ShowKey(F5, pageId == GtkReferenceDialogC::PID_General);
}

void GtkReferenceControllerC::RefreshElements()
{
    GetReferenceDialog()->GetElementsPage()->GetListCtrl()->RefreshList();
    GetReferenceDialog()->GetMapPage()->RefreshProfile();
}

// Writes the edited line back to its feature in one step and closes only if that succeeds. On
// failure the controller stays open with the changes still marked.
void GtkReferenceControllerC::OnF1Pressed()
{
    GtkModelC& model = *GetGtkModel();
    const GtkReferenceGeometryC* reference = model.GetReferenceGeometry();
    const ODM::DbFeatureRefC feature = model.GetCurrentFeatureRef();
    if (!VERIFY(reference != nullptr && !feature.IsNull())) {
        return;
    }
    GtkFeatureAccessorC record;
    record.Attach(*feature);
    // Taken before storing, while the record still has its old start: a line moved from 1000 to
    // 1250 gives 250.
    const double delta = reference->GetStartChainage() - record.GetStartChainage();
    // Tells elements that make no line from any other failure of StoreWhole. It starts as true, so
    // the message below appears only if StoreElements refused.
    bool isBuilt = true;
    const bool isStored = ODM::StoreWhole(feature.GetDatabase(), "GtkReferenceControllerC::OnF1Pressed", [&] {
        // Unchanged elements are not rebuilt; then only the chainages and the name are written.
        // Returning false makes StoreWhole report failure.
        isBuilt = !model.m_bElementsChanged || model.StoreElements(feature);
        if (isBuilt) {
            model.StoreChainages(feature);
            feature->SetName(reference->GetName());
        }
        return isBuilt;
    });
    if (!isBuilt) {
        GtkModelC::ProcessError("The elements make no line");
    }
    if (!isStored) {
        return;
    }
    // Flag, list row and delta follow the database, so they change only after it has been stored.
    model.m_bElementsChanged = false;
    model.m_poReferencesListIter->GetReferenceRowData()->m_strName = reference->GetName();
    model.SetDeltaStartChainage(delta);
    // Observers hear of the start only if it moved by at least TOLERANCE, not for rounding.
    if (CTT::IsGreaterEqual(std::abs(delta), GtkReferenceGeometryC::TOLERANCE)) {
        model.GetModelSubject()->Notify(GtkModelC::EV_StartChainageChanged);
    }
    Close(EC_KEY_CONT);
}

void GtkReferenceControllerC::OnF2Pressed()
{
    if (GetKey(F2) == nullptr) {
        return;  // only an application with an editor of elements has this key, and the next one
    }
    // The row at the end has no element behind it to work on.
    if (GetGtkModel()->m_poSegmentListIter->IsAtEnd()) {
        GUI::ShowHostMessage(TX_NothingBehindEnd);
    } else {
        SetActiveDialog(DLG_Menu, true);
    }
}

void GtkReferenceControllerC::OnF3Pressed()
{
    GtkModelC& model = *GetGtkModel();
    // Confirming a row in the list also leads here, so the key may be missing although the method
    // is called.
    if (GetKey(F3) == nullptr) {
        return;
    }
    if (model.m_poSegmentListIter->IsAtEnd()) {
        GUI::ShowHostMessage(TX_ChooseElement);
    } else if (!model.m_poSegmentListIter->IsAtBegin()) {
        // Begins with an untouched copy. ConfirmMoveFollowing relies on this flag to recognise an
        // element that was opened but not changed.
        model.m_bSegmentEdited = false;
    }
}

// The insert flag makes ApplySegmentCopy add an element instead of replacing one; it is reset when
// the editor closes.
void GtkReferenceControllerC::StartInsert()
{
    GtkModelC& model = *GetGtkModel();
    model.m_bInsertSegment = true;
    model.m_bSegmentEdited = false;
}

// Deletes the selected element after confirmation and asks what becomes of those behind it. The
// first and last rows are not elements and are refused.
void GtkReferenceControllerC::OnF4Pressed()
{
    GtkModelC& model = *GetGtkModel();
    GtkSegmentListIteratorC& elements = *model.m_poSegmentListIter;
    if (elements.IsAtBegin() || elements.IsAtEnd()) {
        GUI::ShowHostMessage(TX_NotDeletable);
        return;
    }
    const GtkSegmentRowDataC& row = *elements.GetSegmentRowData();
    if (!GUI::Ask(MSG_ConfirmDeleteElement,
                  GUI::FormatText(0, TX_ConfirmDeleteElement, row.m_strChainage, row.m_strType))) {
        return;
    }
    // There is no edited copy to compare with when deleting, hence false.
    const AnswerT answer = ConfirmMoveFollowing(false);
    if (answer == AnswerT::Leave) {
        return;
    }
    // Row 0 is the beginning, so row n shows segment n - 1. For row 3, GetSegment(3) is the
    // element after it and segment 2 is deleted. Whether one follows must be read before that, as
    // the deletion shifts the indices.
    const auto place = static_cast<unsigned>(elements.GetSelectedId());
    const bool isInside = model.GetEditedReference()->GetSegment(place) != nullptr;
    Finish(model.GetEditedReference()->DeleteSegment(place - 1U, answer == AnswerT::MoveAll));
    VERIFY(GtkDataManagerC::Instance()->CheckModel(&model));
    const bool hasHeights = dynamic_cast<const GtkReference3DC*>(model.GetReferenceGeometry()) != nullptr;
    // Asked in plan only, for a line with heights that had an element after the deleted one. A yes
    // opens the profile, so that the heights can be adapted.
    if (isInside && hasHeights && model.m_eDesignState != DES_Vertical &&
        GUI::Ask(MSG_HeightsStay, StringC(0, TX_HeightsStay))) {
        OnF5Pressed();
    }
}

// Common end of every edit. Any result but 0 is reported and leaves flag and display alone; 0
// updates the extensions before list and map are drawn from them.
void GtkReferenceControllerC::Finish(int result)
{
    if (result != 0) {
        GtkModelC::ProcessError(result, GtkModelC::c_szERR_ADJUSTMENT_FAILED);
        return;
    }
    GetGtkModel()->GetEditedReference()->UpdateExtensions();
    GetGtkModel()->m_bElementsChanged = true;
    RefreshElements();
}

/// Asks only when something follows the current element, and when that has another end than before.
GtkReferenceControllerC::AnswerT GtkReferenceControllerC::ConfirmMoveFollowing(bool compare) const
{
    const GtkModelC& model = *GetGtkModel();
    const GtkReference2DC& reference = *model.GetEditedReference();
    const unsigned place = model.m_poSegmentListIter->GetSelectedId();
    const GMP::SegmentC* next = reference.GetSegment(place);
    // At the last element there is nothing to move, so the edit goes on without a question.
    if (next == nullptr) {
        return AnswerT::OnlyNext;
    }
    // For an existing element not marked as edited, an end point and length within TOLERANCE give
    // Leave, and ApplySegmentCopy stops. The length counts too, as two arcs can share an end
    // point. Testing place > 0 keeps the unsigned place - 1 from wrapping.
    if (compare && !model.m_bInsertSegment && !model.m_bSegmentEdited && place > 0) {
        const auto isSame = [](double a, double b) { return std::abs(a - b) < GtkReferenceGeometryC::TOLERANCE; };
        const GMP::SegmentC& before = *reference.GetSegment(place - 1);
        const GMP::SegmentC& after = *model.m_pSegmentCopy;
        if (isSame(before.GetToPoint()->GetX(), after.GetToPoint()->GetX()) &&
            isSame(before.GetToPoint()->GetY(), after.GetToPoint()->GetY()) &&
            isSame(before.GetLength(), after.GetLength())) {
            return AnswerT::Leave;
        }
    }
    // A clothoid or cubic parabola as next element cannot be fitted alone, so F4 is disabled and
    // the user can only move everything or leave it.
    const bool isNextFixed = next->GetGeometryType() == GeometryBaseC::GT_Clothoid ||
                             next->GetGeometryType() == GeometryBaseC::GT_CubicParabola;
    auto* question =
        new GUI::MessageDialogC(GUI::MessageDialogC::MT_Question, MSG_MoveFollowing, StringC(0, TX_MoveFollowing));
    question->SetKey(F1, StringC(0, HT_MarkAll));
    question->SetKey(F4, StringC(0, TX_KeyOnlyNext), !isNextFixed);
    question->SetKey(F6, StringC(0, TX_KeyLeave));
    question->Show();
    // Any key other than F1 and F4 counts as Leave, so dismissing the question changes nothing.
    return question->GetKey() == F1 ? AnswerT::MoveAll : question->GetKey() == F4 ? AnswerT::OnlyNext : AnswerT::Leave;
}

// Puts the editor's copy into the edited reference. A type outside m_editableTypes is reported as
// an error before the user is asked anything.
void GtkReferenceControllerC::ApplySegmentCopy()
{
    GtkModelC& model = *GetGtkModel();
    const GMP::SegmentC& segment = *model.m_pSegmentCopy;
    if (std::ranges::find(m_editableTypes, int{segment.GetGeometryType()}) == m_editableTypes.end()) {
        Finish(1);
        return;
    }
    const AnswerT answer = ConfirmMoveFollowing(true);
    if (answer == AnswerT::Leave) {
        return;
    }
    GtkReference2DC& reference = *model.GetEditedReference();
    const unsigned place = model.m_poSegmentListIter->GetSelectedId();
    const bool moveFollowing = answer == AnswerT::MoveAll;
    int result = 1;
    // With row 2 selected, an update replaces segment 1, while an insertion goes to index 2, right
    // behind it. From the last element on, an insertion appends and nothing has to move. Row 0 has
    // no segment to update, so the result stays 1 and Finish reports it.
    if (!model.m_bInsertSegment) {
        result = place > 0 ? reference.UpdateSegment(place - 1, segment, moveFollowing) : 1;
    } else if (place >= reference.GetSegmentCount()) {
        result = reference.AddSegment(segment);
    } else {
        result = reference.InsertSegment(segment, place, moveFollowing);
    }
    Finish(result);
    if (result == 0 && model.m_bInsertSegment) {
        // Steps on to the new element. Finish has drawn the list with the old selection, so it is
        // refreshed once more.
        model.m_poSegmentListIter->Advance();
        RefreshElements();
    }
}

void GtkReferenceControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    GtkModelC& model = *GetGtkModel();
    if (id == CTL_Editor) {
        if (exitCode == EC_KEY_CONT && model.m_pSegmentCopy != nullptr) {
            ApplySegmentCopy();
        }
        // Reset after cancelling as well, so that the next edit does not inherit a copy or flags.
        model.m_pSegmentCopy.reset();
        model.m_bInsertSegment = false;
        model.m_bSegmentEdited = false;
        SetActiveDialog(DLG_Reference, true);
    } else if (id == CTL_LineEditor && exitCode == EC_KEY_CONT) {
        model.m_bElementsChanged = true;
        // The line editor may have replaced all elements, so the old place in the list no longer
        // means anything.
        model.m_poSegmentListIter->Reset();
        RefreshElements();
    } else if (id == CTL_Vertical && exitCode == EC_KEY_CONT) {
        // The flag for changed elements has been set by Finish inside the profile; only the
        // display has to follow.
        RefreshElements();
    }
    GtkMapViewControllerC::OnActiveControllerClosed(id, exitCode);
}

bool GtkReferenceControllerC::ConfirmClose(bool leaving)
{
    return !leaving || GUI::ConfirmLeaving(*GetReferenceDialog(), IsEdited());
}

bool GtkReferenceControllerC::IsEdited() const
{
    return GetGtkModel()->m_bElementsChanged;
}

GtkHzReferenceControllerC::GtkHzReferenceControllerC(GtkModelC* model)
    : GtkReferenceControllerC(model, {GeometryBaseC::GT_LineSegment, GeometryBaseC::GT_CircularArc,
                                      GeometryBaseC::GT_Clothoid, GeometryBaseC::GT_CubicParabola})
{
}

// The general page writes name and start chainage into the geometry without setting
// m_bElementsChanged, so both are compared with the stored feature here.
bool GtkHzReferenceControllerC::IsEdited() const
{
    const GtkReferenceGeometryC& line = *GetGtkModel()->GetReferenceGeometry();
    const ODM::DbFeatureRefC stored = GetGtkModel()->GetCurrentFeatureRef();
    GtkFeatureAccessorC record;
    record.Attach(*stored);
    return GtkReferenceControllerC::IsEdited() || line.GetName() != stored->GetName() ||
           std::abs(line.GetStartChainage() - record.GetStartChainage()) >= GtkReferenceGeometryC::TOLERANCE;
}

void GtkHzReferenceControllerC::OnF5Pressed()
{
    GtkModelC& model = *GetGtkModel();
    // State and iterator are set before the new controller is made, because its constructor
    // already copies the edited reference and its pages ask for the design state. The plan's
    // iterator is parked until the profile's elements page is destroyed and puts it back.
    model.m_eDesignState = DES_Vertical;
    model.m_poPlanSegmentListIter = std::exchange(model.m_poSegmentListIter, nullptr);
    Open(CTL_Vertical, std::make_unique<GtkVertReferenceControllerC>(&model));
}

// Keeps the profile and the change flag as they were on entry, so that OnControllerClosed can undo
// everything done here.
GtkVertReferenceControllerC::GtkVertReferenceControllerC(GtkModelC* model)
    : GtkReferenceControllerC(
          model, {GeometryBaseC::GT_LineSegment, GeometryBaseC::GT_CircularArc, GeometryBaseC::GT_Parabola2}),
      m_pBefore(std::make_unique<GtkReference2DC>(*model->GetEditedReference())),
      m_bChangedBefore(model->m_bElementsChanged)
{
}

GtkVertReferenceControllerC::~GtkVertReferenceControllerC() = default;

/// Changes of the plan wait on its own screen. An edit puts other elements in the place of those before.
bool GtkVertReferenceControllerC::IsEdited() const
{
    const GtkReference2DC& profile = *GetGtkModel()->GetEditedReference();
    // Compares addresses, not shapes: an element replaced by an equal one still counts as edited.
    const auto isReplaced = [&](unsigned i) { return profile.GetSegment(i) != m_pBefore->GetSegment(i); };
    return profile.GetSegmentCount() != m_pBefore->GetSegmentCount() ||
           std::ranges::any_of(std::views::iota(0U, profile.GetSegmentCount()), isReplaced);
}

void GtkVertReferenceControllerC::OnControllerClosed(int exitCode)
{
    // Leaving by any way but F1 brings back the old profile. The flag returns to its former value
    // rather than to false, as the plan may have changes of its own waiting.
    if (exitCode != EC_KEY_CONT) {
        *GetGtkModel()->GetEditedReference() = *m_pBefore;
        GetGtkModel()->m_bElementsChanged = m_bChangedBefore;
    }
    GtkReferenceControllerC::OnControllerClosed(exitCode);
}

}  // namespace GTK
