/*
 * Keeps a set of combo fields and the selection on a map in step, in both directions.
 * UpdateGsvFromCtrls empties the map's selection and selects again what the fields hold.
 * OnGsvEvent puts the last selected object into the active field, raises EV_Chosen on it, moves
 * the focus on and then runs the same update, so the fields have the last word. The map has to be
 * set before UpdateGsvFromCtrl or a map event can work, while UpdateGsvFromCtrls returns quietly
 * without one. The dialog class adds the focus events from which the binding learns whose turn it
 * is.
 */
#include "GUIEx_GsvDataManagementBinding.h"

#include "ABL_DataManagementPointCtrl.h"
#include "ABL_PointListIterator.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "API_Log.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GUI_ComboBoxDynCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Message.h"
#include "ODM_DbError.h"

#include <algorithm>

namespace GUIEx {
namespace {

constexpr const char* LOG = "Bolk_Lib";

// Null for a field without a dynamic combo box. A dynamic_cast of null gives null, so callers that
// only cast the result need no check of their own.
GUI::ListIteratorC* GetRows(const GUI::ComboLineCtrlC& ctrl)
{
    GUI::ComboBoxDynCtrlC* const box = ctrl.GetComboBoxDynInputCtrl();
    return box != nullptr ? box->GetListIterator() : nullptr;
}

bool IsPointList(const GUI::ComboLineCtrlC& ctrl)
{
    GUI::ListIteratorC* const rows = GetRows(ctrl);
    return dynamic_cast<TechnicalPointRefCtrlI*>(rows) != nullptr ||
           dynamic_cast<ABL::PointListIteratorC*>(rows) != nullptr;
}

/// What the field holds; without a job when it holds nothing that maps show.
GSV::ObjectKeyC GetObjectKey(const GUI::ComboLineCtrlC& ctrl)
{
    GUI::ListIteratorC* const rows = GetRows(ctrl);
    // Asked before the rows are looked at: a field for lines and areas is known by its own type,
    // not by that of its rows.
    if (const auto* feature = dynamic_cast<const ABL::DataManagementFeatureCtrlC*>(&ctrl)) {
        const auto chosen = feature->GetFeature();
        return {chosen.GetDatabase(), feature->IsArea(chosen) ? GSV::OT_Area : GSV::OT_Line, chosen.GetUniqueId()};
    }
    ODM::DbTechnicalPointRefC point;
    if (rows == nullptr || rows->IsNoneSelected()) {
        return {};
    }
    if (auto* const points = dynamic_cast<TechnicalPointRefCtrlI*>(rows)) {
        point = points->GetTechnicalPointRef();
    } else if (auto* const jobPoints = dynamic_cast<ABL::PointListIteratorC*>(rows)) {
        point = jobPoints->GetPointRef();
    }
    return {point.GetDatabase(), GSV::OT_Point, point.GetUniqueId()};
}

// Decides both where a tap may go and whether MoveOn may pass the focus on.
bool CanTakeFocus(const GUI::ComboLineCtrlC& ctrl)
{
    return !ctrl.IsHidden() && ctrl.GetCtrlState() != GUI::CS_Disabled && ctrl.AcceptsFocus();
}

}  // namespace

void StandardDialog::OnCtrlFocusGot(int ctrlId)
{
    StandardDialogC::OnCtrlFocusGot(ctrlId);
    if (GUI::CtrlC* const ctrl = GetCtrl(ctrlId)) {
        ctrl->GetSubject()->Notify(EV_FocusGot, ctrlId);
    }
}

void StandardDialog::OnCtrlFocusLost(int ctrlId)
{
    StandardDialogC::OnCtrlFocusLost(ctrlId);
    if (GUI::CtrlC* const ctrl = GetCtrl(ctrlId)) {
        // The binding does not act on this event, so m_pCurrent outlasts the loss of the focus.
        ctrl->GetSubject()->Notify(EV_FocusLost, ctrlId);
    }
}

void GsvDataManagementBinding::SetGsv(GSV::GeospatialViewCtrlC* gsv)
{
    if (!VERIFY(gsv != nullptr) || !VERIFY(m_gsv == nullptr)) {
        return;
    }
    // Each field has its own object selected at the same time, which takes a map that allows
    // several.
    VERIFY(gsv->GetSelection()->GetMultiSelectionMode());
    m_gsv = gsv;
    m_showObserver.Attach(gsv->GetShownSubject());
    m_selectionObserver.Attach(gsv->GetSelection()->GetSubject());
}

// The order of the calls counts: MoveOn goes through the fields in it, and BO_FirstVisible
// searches in it.
void GsvDataManagementBinding::AddControl(GUI::ComboLineCtrlC* ctrl, const StringC& prompt)
{
    m_ctrls.push_back({ctrl, prompt});
    m_ctrlObserver.Attach(ctrl->GetSubject());
}

// From the fields to the map.

void GsvDataManagementBinding::UpdateGsvFromCtrl(GUI::ComboLineCtrlC* ctrl)
{
    ctrl = ctrl != nullptr ? ctrl : GetActiveCtrl();
    if (!VERIFY(ctrl != nullptr)) {
        return;
    }
    API::Log(LOG, 3, "Binding.UpdateGsvFromCtrlId: %d", ctrl->GetId());
    if (ctrl->GetCtrlState() == GUI::CS_Disabled || ctrl->IsHidden()) {
        return;
    }
    // Errors are caught for each field, so one that cannot be read does not keep
    // UpdateGsvFromCtrls from the others.
    try {
        if (const GSV::ObjectKeyC object = GetObjectKey(*ctrl); object.job != nullptr) {
            m_gsv->GetSelection()->Select(object);
            API::Log(
                LOG, 3,
                object.type == GSV::OT_Point ? "Binding.SelectGsvJvqPtId: %d" : "Binding.SelectGsvJvqFeatureId: %d",
                object.id);
        }
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error, 0);
    }
}

void GsvDataManagementBinding::UpdateGsvFromCtrls()
{
    if (m_gsv == nullptr) {
        return;
    }
    // Cleared before any field selects, which also drops a tapped object that no field took.
    for (const GSV::ObjectTypeT type : {GSV::OT_Point, GSV::OT_Line, GSV::OT_Area}) {
        m_gsv->GetSelection()->Clear(type);
    }
    std::ranges::for_each(m_ctrls, [this](const BoundT& bound) { UpdateGsvFromCtrl(bound.m_pCtrl); });
}

// From the map into a field.

/// The one that the user works on. A map on a page of its own takes the focus from the fields, but not their turn.
GUI::ComboLineCtrlC* GsvDataManagementBinding::GetActiveCtrl() const
{
    const auto focused = std::ranges::find_if(m_ctrls, [](const BoundT& bound) { return bound.m_pCtrl->HasFocus(); });
    if (focused != m_ctrls.end()) {
        return focused->m_pCtrl;
    }
    if ((m_uOptions & BO_FirstVisible) == 0) {
        return nullptr;
    }
    // The field whose turn it was may have been hidden or disabled since; then the first one that
    // can take the focus stands in.
    if (m_pCurrent != nullptr && CanTakeFocus(*m_pCurrent)) {
        return m_pCurrent;
    }
    const auto first = std::ranges::find_if(m_ctrls, [](const BoundT& bound) { return CanTakeFocus(*bound.m_pCtrl); });
    return first != m_ctrls.end() ? first->m_pCtrl : nullptr;
}

bool GsvDataManagementBinding::TakePoint(GUI::ComboLineCtrlC& ctrl) const
{
    const unsigned count = m_gsv->GetSelection()->GetCount(GSV::OT_Point);
    if (count == 0 || !IsPointList(ctrl)) {
        return false;
    }
    GLL::SelectionItemC tapped = m_gsv->GetSelection()->GetItem(GSV::OT_Point, count - 1);
    if (m_choosePoint) {
        tapped = GLL::SelectionItemC(m_choosePoint(tapped.GetKey()));
    }
    // Rows of job points are found by their id as text, "57" for id 57. A list with texts of its
    // own formats the key instead; if it leaves the key empty, the point is refused.
    StringC key(std::to_string(tapped.GetUniqueId()));
    if (auto* const rows = dynamic_cast<TechnicalPointRefCtrlI*>(GetRows(ctrl))) {
        key = {};
        rows->FormatObjectKey(key, tapped);
    }
    return !key.IsEmpty() && ctrl.GetComboBoxDynInputCtrl()->SetSelectedStr(key, true);
}

bool GsvDataManagementBinding::TakeFeature(GUI::ComboLineCtrlC& ctrl, GSV::ObjectTypeT type) const
{
    auto* const feature = dynamic_cast<ABL::DataManagementFeatureCtrlC*>(&ctrl);
    const unsigned count = m_gsv->GetSelection()->GetCount(type);
    return feature != nullptr && count > 0 && feature->TakeMapItem(m_gsv->GetSelection()->GetItem(type, count - 1));
}

// Only the direct neighbour is tried: of the fields A, B and C with B disabled, the focus stays on
// A. The last field and one that is not bound give an empty prompt too.
StringC GsvDataManagementBinding::MoveOn(const GUI::ComboLineCtrlC& from)
{
    auto next = std::ranges::find(m_ctrls, &from, &BoundT::m_pCtrl);
    if (next == m_ctrls.end() || ++next == m_ctrls.end() || !CanTakeFocus(*next->m_pCtrl)) {
        return {};
    }
    // Set before the focus moves, so the turn is right also in a dialog that does not send
    // EV_FocusGot.
    m_pCurrent = next->m_pCtrl;
    m_pCurrent->SetFocus();
    return next->m_strPrompt;
}

void GsvDataManagementBinding::OnGsvEvent(int id, int type)
{
    API::Log(LOG, 3, "Binding.OnGsvEvent(%d,%d)", id, type);
    if (type != GSV::OT_Point && type != GSV::OT_Line && type != GSV::OT_Area) {
        return;
    }
    GUI::ComboLineCtrlC* const ctrl = GetActiveCtrl();
    if (type == GSV::OT_Point) {
        // A tap on what a field holds takes it out of the selection: it is what was tapped.
        const auto missing = std::ranges::find_if(m_ctrls, [this](const BoundT& bound) {
            const GSV::ObjectKeyC object = GetObjectKey(*bound.m_pCtrl);
            return object.job != nullptr && object.type == GSV::OT_Point && !bound.m_pCtrl->IsHidden() &&
                   !m_gsv->GetSelection()->IsSelected(object);
        });
        // TakePoint reads the last item of the selection. With points 5 and 9 in two fields, a tap
        // on 5 leaves only 9 selected; without selecting 5 again, 9 would be taken for the tapped
        // one.
        if (missing != m_ctrls.end()) {
            m_gsv->GetSelection()->Select(GetObjectKey(*missing->m_pCtrl));
        }
    }
    const bool isTaken =
        ctrl != nullptr &&
        (type == GSV::OT_Point ? TakePoint(*ctrl) : TakeFeature(*ctrl, static_cast<GSV::ObjectTypeT>(type)));
    if (isTaken) {
        // Raised while this field still has its turn; MoveOn changes m_pCurrent afterwards.
        ctrl->RaiseEvent(GUI::EV_Chosen);
        if (const StringC prompt = MoveOn(*ctrl); !prompt.IsEmpty()) {
            GUI::ShowInfoText(prompt);
        }
    }
    // Also when nothing was taken: the tapped object then leaves the selection again.
    UpdateGsvFromCtrls();
}

void GsvDataManagementBinding::OnGsvShowEvent(int a, int view)
{
    API::Log(LOG, 3, "Binding.OnGsvShowEvent(%d,%d)", a, view);
    UpdateGsvFromCtrls();
}

void GsvDataManagementBinding::OnCtrlEvent(int event, int ctrlId)
{
    API::Log(LOG, 3, "Binding.OnCtrlEvent(%d,%d)", event, ctrlId);
    if (event == GUI::EV_Chosen) {
        UpdateGsvFromCtrls();
    } else if (event == StandardDialog::EV_FocusGot) {
        const auto focused =
            std::ranges::find_if(m_ctrls, [ctrlId](const BoundT& bound) { return bound.m_pCtrl->GetId() == ctrlId; });
        // An id that belongs to none of the fields leaves the turn where it was.
        m_pCurrent = focused != m_ctrls.end() ? focused->m_pCtrl : m_pCurrent;
    }
}

}  // namespace GUIEx
