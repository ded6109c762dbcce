// Which lines the user picks on the map, and what they become.

#include "API_Assert.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "WP_ConfigContainer.h"
#include "WP_DefinedChainage.h"
#include "WP_ObjectWizardModel.h"
#include "WP_RoadLayer.h"
#include "WP_RoadMapHandlerData.h"
#include "WP_SetoutMethod.h"
#include "WP_SetoutModel.h"
#include "WP_SetoutType.h"
#include "WP_Tokens.h"

namespace WP {

namespace {

// Can return null: the assertion reports it, but the caller still has to test the result.
ObjectWizardModelC* GetWizard()
{
    ObjectWizardModelC* const wizard = ConfigContainerC::Instance()->GetActiveObjectWizardModel();
    VERIFY(wizard != nullptr);
    return wizard;
}

// Items drawn by the application belong to no job, so the key has no job pointer and the item
// number serves as its id.
GSV::ObjectKeyC GetItemKey(int item)
{
    return {nullptr, GSV::OT_AppData, static_cast<unsigned>(item)};
}

/// The one selected last.
ElementIdentityC GetLastLine(const GSV::SelectionC& selection, GSV::ObjectTypeT type)
{
    const unsigned count = selection.GetCount(type);
    if (count == 0) {
        return {};
    }
    // With three lines selected this reads index 2. A road line is known by its id alone, while a
    // line of a data job needs its database too.
    const GLL::SelectionItemC item = selection.GetItem(type, count - 1);
    return type == GSV::OT_RoadElement ? ElementIdentityC(item.GetUniqueId(), SD_RoadJob, nullptr)
                                       : ElementIdentityC(item.GetUniqueId(), SD_DataJob, item.GetDatabase());
}

}  // namespace

// Turns a tap into the remembered line, by the type of the object and the view. Pegs are taken
// first and leave the remembered line alone. Points replace it. Lines count only in line mode. At
// the end a job line that was only tapped before is dropped if another choice took its place.
void RoadMapHandlerC::OnGsvSelectionEventArrived(int id, int type)
{
    const auto layer = GetSelectedLayer().Cast<RoadLayerC>();
    if (!VERIFY(!layer.IsNull())) {
        return;
    }
    // A copy, because the branches below overwrite the remembered line and the end of the method
    // compares the two.
    const ElementIdentityC previous = m_pData->m_selectedLine;
    const DataT& data = *m_pData;
    if (type == GSV::OT_AppData && IsStakePeg(id)) {
        SelectPeg(id);
        return;
    }
    if (type == GSV::OT_AppData && GetGsvType() == GSV::VT_CrossSection) {
        OnRoadCrossSectionSelectionEventArrived(id);
    } else if (type == GSV::OT_Point) {
        // A point and a line are not chosen together. In plan this forgets the line but leaves the
        // point selected on the map.
        ResetSelection();
        UpdateCrossSection();
    } else if (!IsLineMode()) {
        return;
    } else if (type == GSV::OT_RoadElement) {
        RememberSelectedRoadLine({static_cast<unsigned>(id), SD_RoadJob, nullptr});
    } else if (type == GSV::OT_Line) {
        // The event brings only an id, and a job line also needs its database, so the line is read
        // from the selection instead.
        SelectJobLine(*layer);
    } else if (type == GSV::OT_AppData) {
        // The lines in use are covered by items of this handler, so a tap on one arrives with the
        // item number, which is turned back into the identity of the line.
        for (const RoadLineInfoT* const line : {&data.m_centreline, &data.m_workingLine, &data.m_additionalLine}) {
            if (line->m_iItem == id) {
                RememberSelectedRoadLine(line->m_id);
                break;
            }
        }
    }
    // A second tap on the same line changes nothing, so the line stays loaded in the layer.
    if (IsLineMode() && !(previous == m_pData->m_selectedLine)) {
        DropTappedJobLine(*layer, previous);
    }
}

// Points are deselected first, as the line takes their place. The line is loaded into the layer
// before it is remembered. DropTappedJobLine is the counterpart that takes it out again.
void RoadMapHandlerC::SelectJobLine(RoadLayerC& layer)
{
    GetSelection()->Clear(GSV::OT_Point);
    const ElementIdentityC line = GetLastLine(*GetSelection(), GSV::OT_Line);
    if (line.IsValid()) {
        layer.LoadStringlineFromJob(line);
        RememberSelectedRoadLine(line);
    }
}

// Only a line of a data job that is neither the working line nor the second line is taken out of
// the layer. The layer is then intersected again, so that its sections no longer hold the line.
void RoadMapHandlerC::DropTappedJobLine(RoadLayerC& layer, const ElementIdentityC& previous)
{
    ObjectWizardModelC* const wizard = GetWizard();
    if (wizard == nullptr || !previous.IsValid(SD_DataJob) || previous == wizard->GetSelectedLineId(LINE_Mid) ||
        previous == wizard->GetSelectedLineId(LINE_2nd)) {
        return;
    }
    VERIFY(layer.RemoveStringlineAdditional(previous));
    wizard->IntersectLayer(false);
}

void RoadMapHandlerC::SelectPeg(int id)
{
    // It is selected with whatever else is.
    GSV::SelectionC& selection = *GetSelection();
    // The mode is switched only for this one selection and put back afterwards, so the next tap of
    // the user behaves as before.
    const bool isSeveral = selection.GetMultiSelectionMode();
    selection.SetMultiSelectionMode(true);
    selection.Select(GetItemKey(id));
    selection.SetMultiSelectionMode(isSeveral);
}

// Writes to the parameter only if a line was found; otherwise the caller keeps what it had. In the
// plan-like views a road line goes before a job line, even if the job line was selected later. In
// the cross section the first selected node leads to its line.
bool RoadMapHandlerC::GetSelectedStringLineFromGsv(ElementIdentityC& line) const
{
    const GSV::SelectionC* const selection = GetSelection();
    if (!VERIFY(selection != nullptr)) {
        return false;
    }
    ElementIdentityC found;
    switch (GetGsvType()) {
        case GSV::VT_Plan:
        case GSV::VT_Navigation:
        case GSV::VT_Stake:
        case GSV::VT_Camera:
            found = GetLastLine(*selection, GSV::OT_RoadElement);
            if (!found.IsValid()) {
                found = GetLastLine(*selection, GSV::OT_Line);
            }
            break;
        case GSV::VT_CrossSection:
            if (selection->GetCount(GSV::ADK_Point) > 0) {
                GetStringLineOfNode(found, static_cast<int>(selection->GetItem(GSV::ADK_Point, 0).GetUniqueId()));
            }
            break;
        default:
            break;
    }
    if (found.IsValid()) {
        line = found;
    }
    return found.IsValid();
}

ElementIdentityC RoadMapHandlerC::GetSelectedRoadLine() const
{
    return m_pData->m_selectedLine;
}

// Changes only what is remembered, not the selection on the map; UpdateRoadSelectedLine carries it
// over to there.
void RoadMapHandlerC::RememberSelectedRoadLine(const ElementIdentityC& line)
{
    m_pData->m_selectedLine = line;
}

int RoadMapHandlerC::GetSelectedAdditionalLayer() const
{
    return m_pData->m_iSelectedLayer;
}

// In plan the answer depends on line mode and counts selected points, while in the cross section a
// selected layer counts as well. The camera view gives false, although a line can be read from its
// selection.
bool RoadMapHandlerC::CanClearSelection() const
{
    const bool hasLine = m_pData->m_selectedLine.IsValid();
    switch (GetGsvType()) {
        case GSV::VT_Plan:
        case GSV::VT_Navigation:
        case GSV::VT_Stake:
            return IsLineMode() && (hasLine || HasSelectedPointItem());
        case GSV::VT_CrossSection:
            return hasLine || m_pData->m_iSelectedLayer >= 0;
        default:
            return false;
    }
}

bool RoadMapHandlerC::ClearSelection()
{
    // A remembered line or layer counts as something to clear even when nothing is selected on the
    // map. The result tells whether there was anything at all.
    const bool isRemembered = m_pData->m_selectedLine.IsValid() || m_pData->m_iSelectedLayer >= 0;
    if (GetSelection() == nullptr || (GetSelection()->GetItemCount() == 0 && !isRemembered)) {
        return false;
    }
    GetSelection()->Clear();
    // The memory is emptied before the section is drawn, because the symbols of its nodes depend
    // on the remembered line.
    ResetSelection();
    UpdateCrossSection();
    return true;
}

// Only the cross section view also clears the selection on the map. There the section itself is
// deselected too, since its nodes carry their own selected state and the next drawing would select
// them again.
void RoadMapHandlerC::ResetSelection()
{
    if (GetGsvType() == GSV::VT_CrossSection) {
        if (const SectionT section = GetCrossSection(); !section.IsNull()) {
            section->DeselectAll();
        }
        GetSelection()->Clear();
    }
    m_pData->m_selectedLine.Init();
    // Layers count from 0, so -1 stands for none.
    m_pData->m_iSelectedLayer = -1;
}

bool RoadMapHandlerC::HasSelectedPointItem() const
{
    return GetSelection() != nullptr && GetSelection()->GetCount(GSV::OT_Point) > 0;
}

// Without a selection object the result is a default item. HasSelectedPointItem tells beforehand
// whether there is a point to read.
GLL::SelectionItemC RoadMapHandlerC::GetSelectedPointItem() const
{
    return GetSelection() == nullptr ? GLL::SelectionItemC() : GetSelection()->GetItem(GSV::OT_Point, 0);
}

void RoadMapHandlerC::ResetSelectedPointId()
{
    if (GetSelection() != nullptr) {
        GetSelection()->Clear(GSV::OT_Point);
    }
}

// A line in use is selected through the item drawn over it, because UpdateLineVisibility hides the
// job's own line. If one line has several roles, the first match counts: working line, centreline,
// additional line.
void RoadMapHandlerC::UpdateRoadSelectedLine()
{
    const ElementIdentityC& selected = m_pData->m_selectedLine;
    if (!selected.IsValid()) {
        return;
    }
    const DataT& data = *m_pData;
    for (const RoadLineInfoT* const line : {&data.m_workingLine, &data.m_centreline, &data.m_additionalLine}) {
        if (line->m_id == selected && line->m_iItem > 0) {
            GetSelection()->Select(GetItemKey(line->m_iItem));
            return;
        }
    }
    GetSelection()->Select(GetMapKey(selected));
}

// The job in the key can be null, so a caller that needs the job has to test it, as
// SelectLineInPlanAndOrbitalView does.
GSV::ObjectKeyC RoadMapHandlerC::GetMapKey(const ElementIdentityC& line) const
{
    return {GetDatabaseForStringLineSource(line),
            line.GetSourceData() == SD_RoadJob ? GSV::OT_RoadElement : GSV::OT_Line, line.GetUniqueId()};
}

// What a line becomes.

bool RoadMapHandlerC::SetNewWorkingLine(const ElementIdentityC& line)
{
    ObjectWizardModelC* const wizard = GetWizard();
    if (wizard == nullptr || !line.IsValid() || line == wizard->GetSelectedLineId(LINE_Mid)) {
        return false;
    }
    const auto layer = wizard->GetSelectedLayer().Cast<RoadLayerC>();
    if (!VERIFY(!layer.IsNull())) {
        return false;
    }
    const SectionT section = IsStakeCheckLine() ? wizard->GetCrossSection() : SectionT();
    // The section is asked before the wizard is changed, so a line that does not cross at this
    // chainage leaves the old working line in place.
    if (!section.IsNull() && !section->SelectNode(line)) {
        TellLineNotIntersected(*layer, line);
        return false;
    }
    VERIFY(wizard->SetSelectedLine(line, LINE_Mid));
    if (IsStakeCheckLocalLine()) {
        // Such a line is measured along itself.
        layer->SetChainageStringlineId(line);
        // Only a line of the road job can be the centreline of the layer here. For a job line the
        // id is set to 0, and the chainage line alone carries the identity.
        VERIFY(layer->SetCentrelineId(line.GetSourceData() == SD_RoadJob ? line.GetUniqueId() : 0));
    }
    return true;
}

void RoadMapHandlerC::TellLineNotIntersected(const RoadLayerC& layer, const ElementIdentityC& line)
{
    const auto stringline = layer.GetStringlineByIdentity(line);
    GUI::Tell(0, GUI::FormatText(TEXTS, M_WP_CTRL_LINE_NOT_INTERSECTED_TOK,
                                 stringline.IsNull() ? StringC() : stringline->GetName()));
}

bool RoadMapHandlerC::SetSelectedLineAsWorkingLine()
{
    // Copied first, because ClearSelection empties the remembered line.
    const ElementIdentityC line = m_pData->m_selectedLine;
    if (CanClearSelection()) {
        ClearSelection();
    }
    ObjectWizardModelC* const wizard = GetWizard();
    if (wizard == nullptr) {
        return false;
    }
    // The layer is intersected before SetNewWorkingLine, which may look for the node of the line
    // in the cross section.
    wizard->IntersectLayer(true);
    if (!SetNewWorkingLine(line)) {
        return false;
    }
    OnWorkinglineChanged();
    UpdateMap();
    return true;
}

// Unlike SetNewWorkingLine this gives true if the line has the role already, and then leaves
// setout and map as they are.
bool RoadMapHandlerC::SetSelectedLineAsCenterLine()
{
    const ElementIdentityC line = m_pData->m_selectedLine;
    if (CanClearSelection()) {
        ClearSelection();
    }
    ObjectWizardModelC* const wizard = GetWizard();
    const auto layer =
        wizard == nullptr ? GMP::RefCountPtrC<RoadLayerC>() : wizard->GetSelectedLayer().Cast<RoadLayerC>();
    if (!VERIFY(!layer.IsNull()) || !line.IsValid()) {
        return false;
    }
    if (line == wizard->GetSelectedLineId(LINE_Centre)) {
        return true;
    }
    // Fetched before the wizard sets the new line, as the layer would then name that one.
    const auto old = layer->GetCentreline();
    if (!wizard->SetSelectedLine(line, LINE_Centre)) {
        return false;  // the user has read why the job refused it
    }
    layer->SetChainageStringlineId(line);
    // An excluded line was in use only as long as it was the centreline, so its other roles pass
    // to the new line. An included one keeps them.
    if (!old.IsNull() && !old->IsIncluded()) {
        TakeOverRoles(old->GetUniqueId(), line);
    }
    OnCentrelineChanged();
    UpdateMap();
    return true;
}

// If the old centreline with id 7 was also the working line and the second line, the new line gets
// both roles. The second line counts only while the setout projects to it.
void RoadMapHandlerC::TakeOverRoles(unsigned oldId, const ElementIdentityC& line)
{
    ObjectWizardModelC* const wizard = GetWizard();
    if (wizard->GetSelectedLineId(LINE_Mid).GetUniqueId() == oldId) {
        SetNewWorkingLine(line);
    }
    if (wizard->IsCalcProjToSecondLine() && wizard->GetSelectedLineId(LINE_2nd).GetUniqueId() == oldId) {
        VERIFY(wizard->SetSelectedLine(line, LINE_2nd));
    }
}

// Another centreline changes the line that chainages are measured along, so the defined chainages
// are worked out again.
void RoadMapHandlerC::OnCentrelineChanged()
{
    RecalculateSetout(true);
}

void RoadMapHandlerC::OnWorkinglineChanged()
{
    // Only with a local line does the working line carry the chainages, as SetNewWorkingLine sets
    // it. Otherwise they stay as they are.
    RecalculateSetout(IsStakeCheckLocalLine());
}

/// Now: after "Stop" no other position comes.
void RoadMapHandlerC::RecalculateSetout(bool hasOtherChainages)
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    SetoutMethodI* const method = configs.GetActiveSetoutMethod();
    SetoutModelC* const model = configs.GetActiveSetoutModel();
    // Only the stake screen has a setout to bring up to date; on other screens this does nothing.
    if (GetMapStyle() != MS_Stake || !VERIFY(method != nullptr) || !VERIFY(model != nullptr)) {
        return;
    }
    // The chainages come before the point, which is calculated with them. A check has none to
    // recalculate.
    if (hasOtherChainages && !configs.IsCheckSetoutActive()) {
        DefinedChainageC(*model, *method).Recalculate();
    }
    method->CalculateDefinedPoint(true);  // before the way to it
    method->OnRoadModelChanged(SetoutMethodI::RM_Recalculate, 0);
}

void RoadMapHandlerC::OnLayerChanged()
{
    ResetCrossSectionData();
    UpdateCenterline();
}

// The lines in use, shown selected.

RoadMapHandlerC::RoleLinesT RoadMapHandlerC::CollectSelectedLines() const
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    const int type = configs.GetActiveSetoutType();
    RoleLinesT lines;
    // For whole layers and in a tunnel no single line is staked, so only the line that gives the
    // chainages is returned.
    if (type == SO_CheckLayer || type == SO_StakeLayer ||
        configs.GetActiveJobMode() == ABL::AppSystemInfoC::JM_TunnelJob) {
        if (const auto layer = GetSelectedLayer().Cast<RoadLayerC>(); VERIFY(!layer.IsNull())) {
            lines[LINE_Mid] = layer->GetChainageStringlineId();
        }
        return lines;
    }
    if (GetMapStyle() == MS_ViewData) {
        lines[LINE_Mid] = GetSelectedLineId();
        return lines;
    }
    // A check against a terrain model has no lines. The wizard is not asked for then, because
    // GetWizard would report its absence.
    const ObjectWizardModelC* const wizard = type == SO_CheckDtm ? nullptr : GetWizard();
    if (wizard == nullptr) {
        return lines;
    }
    const bool isXSlope = type == SO_StakeXSlope || type == SO_CheckXSlope;
    // The loop relies on the order of the roles and stops before LINE_Centre, as UpdateCenterline
    // draws that line. The two cross slope lines and the second line are returned only if the
    // setout uses them.
    for (int i = LINE_Mid; i < LINE_Centre; ++i) {
        const auto role = static_cast<LineRoleT>(i);
        const bool isUsed = role == LINE_LftXSlope || role == LINE_RgtXSlope ? isXSlope
                            : role == LINE_2nd                               ? wizard->IsCalcProjToSecondLine()
                                                                             : true;
        if (const ElementIdentityC line = wizard->GetSelectedLineId(role); isUsed && line.IsValid()) {
            lines[role] = line;
        }
    }
    return lines;
}

// Does nothing before the handler is configured, or while the roles are the same as last time.
// With force the lines are selected again even so, for the case that the selection on the map was
// lost.
void RoadMapHandlerC::UpdateLineSelection(bool force)
{
    if (!m_pData->m_bConfigured) {
        return;
    }
    RoleLinesT lines = CollectSelectedLines();
    if (!force && m_pData->m_lastRoles == lines) {
        return;
    }
    m_pData->m_lastRoles = lines;
    if (GetMapStyle() == MS_Stake &&
        ConfigContainerC::Instance()->GetActiveJobMode() != ABL::AppSystemInfoC::JM_TunnelJob && !lines.empty()) {
        ActivateSelectedLinesInGsv(lines);
    }
    for (const auto& [role, line] : lines) {
        SelectLineInPlanAndOrbitalView(line, role);
    }
}

void RoadMapHandlerC::ActivateSelectedLinesInGsv(const RoleLinesT& lines)
{
    GSV::ObjectVecT objects;
    for (const auto& [role, line] : lines) {
        objects.push_back(GetMapKey(line));
    }
    GetGsvCtrl()->SetActiveObjects(objects);
}

// Arrows go by the id of the line, so a line has one at most, whatever its roles. Without one this
// does nothing.
void RoadMapHandlerC::RemoveLineArrow(const ElementIdentityC& line)
{
    if (const auto arrow = m_pData->m_roleArrows.find(line.GetUniqueId()); arrow != m_pData->m_roleArrows.end()) {
        GetGsvCtrl()->GetAppDataManager()->RemoveAppData(arrow->second);
        m_pData->m_roleArrows.erase(arrow);
    }
}

// Keeps one marked line for each role. When the role passes to another line, the former one loses
// its selection and arrow, and the new one gets both.
void RoadMapHandlerC::SelectLineInPlanAndOrbitalView(const ElementIdentityC& line, LineRoleT role)
{
    if (!line.IsValid()) {
        return;
    }
    ElementIdentityC& shown = m_pData->m_roleLines[role];
    if (shown == line) {
        // Another view may have taken the selection away.
        GetSelection()->Select(GetMapKey(line));
        return;
    }
    if (shown.IsValid()) {
        GetSelection()->Deselect(GetMapKey(shown));
        RemoveLineArrow(shown);
    }
    const GSV::ObjectKeyC key = GetMapKey(line);
    if (key.job == nullptr) {
        return;
    }
    GetSelection()->Select(key);
    RemoveLineArrow(line);  // of another role
    // The entry for this line must be free by now: writing over it would lose the number of the
    // old arrow, which could then not be removed.
    m_pData->m_roleArrows[line.GetUniqueId()] =
        GetGsvCtrl()->GetAppDataManager()->AddDirectionArrow(key.job, key.id, 3, GSV::LS_Solid, 2.0);
    // Recorded only once the line is selected and has its arrow, since an equal entry makes the
    // next call skip the arrow.
    shown = line;
}

}  // namespace WP
