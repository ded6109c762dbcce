/*
 * Carries out what the user picks for a tapped line, layer or point on the stake map. The menu
 * commands ask CanExecute whether to be offered, and Execute passes the work to the map handler,
 * the object wizard or StakePoint. A new centreline, working line or layer is then stored with the
 * current task, so that it comes back with it. Changing the layer takes the most steps, as the
 * staked line has to be found again in the new layer. Points may also come from the host's list,
 * under the same setout types as those from the map.
 */
#include "WP_MapCommands.h"

#include "API_Assert.h"
#include "WP_ConfigContainer.h"
#include "WP_CrossSectionNode.h"
#include "WP_ObjectWizardModel.h"
#include "WP_RoadLayer.h"
#include "WP_RoadMapHandler.h"
#include "WP_SelectElementModel.h"
#include "WP_SetoutMethod.h"
#include "WP_SetoutPointController.h"
#include "WP_SetoutType.h"

namespace WP {

namespace {

bool ShowsLines(const RoadMapHandlerC& map)
{
    const GSV::GeospatialViewTypeT view = map.GetGsvType();
    return view == GSV::VT_Plan || view == GSV::VT_Navigation || view == GSV::VT_Stake || view == GSV::VT_CrossSection;
}

bool CanStakePoints()
{
    constexpr int railStringline = 101;
    const int type = ConfigContainerC::Instance()->GetActiveSetoutType();
    return type == SO_StakeStringline || type == SO_StakeIndividualStringline || type == railStringline;
}

// An empty identity when no road layer is selected.
ElementIdentityC GetAxis(const ObjectWizardModelC& task)
{
    const auto layer = task.GetSelectedLayer().Cast<RoadLayerC>();
    return layer.IsNull() ? ElementIdentityC() : layer->GetChainageStringlineId();
}

/// Of a line, across the road.
RCL::DoubleC FindOffset(const ElementIdentityC& line, const RoadMapHandlerC& map)
{
    // Goes through the nodes of the map's cross section until GetNode finds no more. A line that
    // isn't cut there gives an empty offset, with which StakeLineNear leaves the selection alone.
    const auto section = map.GetCrossSection();
    GMP::RefCountPtrC<RCL::SectionNodeC> node;
    for (unsigned i = 0; !section.IsNull() && section->GetNode(i, node); ++i) {
        const auto cut = node.Cast<CrossSectionNodeC>();
        if (!cut.IsNull() && cut->GetIdentity() == line) {
            return cut->GetOffset();
        }
    }
    return {};
}

/// Who stakes an edge goes on with that of the next layer, which seldom lies right below. The centreline is in all
/// layers, at the height of the road surface: only a line along the middle takes its place.
void StakeLineNear(const RCL::DoubleC& offset, const ElementIdentityC& former, ObjectWizardModelC& task)
{
    // This is the section of the task, so the new layer must be selected and its lists updated
    // before.
    const auto section = task.GetCrossSection();
    GMP::RefCountPtrC<RCL::SectionNodeC> node;
    // If the former line is still the selected one, another must lie nearer to the old offset than
    // MIDDLE_OF_ROAD to replace it. Otherwise the limit starts empty and the first usable line is
    // taken.
    RCL::DoubleC smallest = task.GetSelectedLineId(LINE_Mid) == former ? RCL::DoubleC(MIDDLE_OF_ROAD) : RCL::DoubleC();
    for (unsigned i = 0; offset.IsValid() && !section.IsNull() && section->GetNode(i, node); ++i) {
        const auto cut = node.Cast<CrossSectionNodeC>();
        const RCL::DoubleC beside = (node->GetOffset() - offset).Abs();
        // With an offset of 5.20 and lines at 0.00, 4.90 and 5.60 the distances are 5.20, 0.30 and
        // 0.40: the first two are selected in turn, the third is not, and 4.90 stays. At equal
        // distance the earlier line stays. SetSelectedLine comes last, as it changes the task, and
        // a line that it refuses doesn't lower the limit.
        if (!cut.IsNull() && cut->IsInLayerSurface() && beside.IsValid() && !(beside >= smallest) &&
            task.SetSelectedLine(cut->GetIdentity(), LINE_Mid)) {
            smallest = beside;
        }
    }
}

/// The task comes back with what was staked last.
void KeepInTask()
{
    ObjectWizardModelC* const wizard = ConfigContainerC::Instance()->GetActiveObjectWizardModel();
    // Task id 0 means that there is no task to store to. The setout data follows only when the
    // task itself was stored.
    if (VERIFY(wizard != nullptr) && wizard->GetCurrentTaskId() != 0 && wizard->StoreTask(true)) {
        wizard->StoreSetoutData();  // a chainage counts on the line that it was computed for
    }
}

}  // namespace

bool SetAsCenterlineCommandC::CanExecute() const
{
    if (!VERIFY(m_poHandler != nullptr)) {
        return false;
    }
    const ElementIdentityC line = m_poHandler->GetSelectedRoadLine();
    // Lines from the data job can't become the centreline, and the present centreline isn't
    // offered again.
    if (!m_poHandler->IsStakeCheckLine() || !ShowsLines(*m_poHandler) || !line.IsValid() ||
        line.GetSourceData() == SD_DataJob) {
        return false;
    }
    const auto layer = m_poHandler->GetSelectedLayer();
    return VERIFY(!layer.IsNull()) && layer->GetCentrelineId() != line.GetUniqueId();
}

bool SetAsCenterlineCommandC::Execute()
{
    if (!VERIFY(m_poHandler != nullptr) || !m_poHandler->SetSelectedLineAsCenterLine()) {
        return false;
    }
    KeepInTask();
    return true;
}

bool SetAsWorkinglineCommandC::CanExecute() const
{
    if (!VERIFY(m_poHandler != nullptr)) {
        return false;
    }
    const ElementIdentityC id = m_poHandler->GetSelectedRoadLine();
    if (!m_poHandler->IsLineMode() || !ShowsLines(*m_poHandler) || !id.IsValid()) {
        return false;
    }
    const ObjectWizardModelC* const wizard = ConfigContainerC::Instance()->GetActiveObjectWizardModel();
    const auto layer =
        wizard == nullptr ? GMP::RefCountPtrC<RoadLayerC>() : wizard->GetSelectedLayer().Cast<RoadLayerC>();
    const auto line = layer.IsNull() ? GMP::RefCountPtrC<RCL::StringlineC>() : layer->GetStringlineByIdentity(id);
    if (!VERIFY(!line.IsNull())) {
        return false;
    }
    // A cross section offers just lines that are included or the layer's centreline; the other
    // views offer any line of the layer. The line that is staked already is left out in all of
    // them.
    const bool isOffered = m_poHandler->GetGsvType() != GSV::VT_CrossSection || line->IsIncluded() ||
                           layer->GetCentrelineId() == id.GetUniqueId();
    return isOffered && !(wizard->GetSelectedLineId(LINE_Mid) == id);
}

bool SetAsWorkinglineCommandC::Execute()
{
    if (!VERIFY(m_poHandler != nullptr) || !m_poHandler->SetSelectedLineAsWorkingLine()) {
        return false;
    }
    KeepInTask();
    return true;
}

bool SetAsActiveLayerCommandC::CanExecute() const
{
    // A negative index means that no additional layer is selected.
    return VERIFY(m_poHandler != nullptr) && m_poHandler->GetGsvType() == GSV::VT_CrossSection &&
           m_poHandler->GetSelectedAdditionalLayer() >= 0;
}

bool SetAsActiveLayerCommandC::Execute()
{
    // Asked again because the index is cast to unsigned below, where a negative one would turn
    // into a huge layer number.
    if (!CanExecute()) {
        return false;
    }
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    ObjectWizardModelC* const wizard = configs.GetActiveObjectWizardModel();
    SetoutMethodI* const method = configs.GetActiveSetoutMethod();
    SelectElementModelC* const elements = wizard == nullptr ? nullptr : wizard->GetSelectElementModel();
    if (!VERIFY(method != nullptr && elements != nullptr)) {
        return false;
    }
    // Axis, line and offset belong to the old layer and must be read before SetSelectedLayer
    // replaces it.
    const ElementIdentityC axis = GetAxis(*wizard);
    const ElementIdentityC line = wizard->GetSelectedLineId(LINE_Mid);
    const RCL::DoubleC offset = FindOffset(line, *m_poHandler);
    if (!wizard->SetSelectedLayer(static_cast<unsigned>(m_poHandler->GetSelectedAdditionalLayer()))) {
        return false;
    }
    m_poHandler->OnLayerChanged();
    RCL::ChainageC chainage;
    // The plot chainage is set before the lists are updated, and both before StakeLineNear looks
    // for a line in the new section.
    method->CalcDefaultDefChainage(chainage);
    elements->SetPlotChainage(chainage);
    elements->UpdateElementLists(true, true);
    StakeLineNear(offset, line, *wizard);
    if (GetAxis(*wizard) == axis) {
        m_poHandler->OnWorkinglineChanged();  // the chainage to stake is still the same place
    } else {
        // With another axis the old chainage would mean another place, so the handler treats this
        // as a change of centreline.
        m_poHandler->OnCentrelineChanged();
    }
    m_poHandler->ResetSelection();
    m_poHandler->UpdateMap();
    KeepInTask();
    return true;
}

bool StakeIndividualPointCommandC::CanExecute() const
{
    return CanStakePoints() && m_poHandler->GetGsvCtrl() != nullptr && m_poHandler->HasSelectedPointItem();
}

bool StakeIndividualPointCommandC::Execute()
{
    StakePoint(GetMapSelectedPoint(*m_poHandler));
    return true;
}

bool ClearSelectedLineCommandC::CanExecute() const
{
    return VERIFY(m_poHandler != nullptr) && m_poHandler->CanClearSelection();
}

bool ClearSelectedLineCommandC::Execute()
{
    return VERIFY(m_poHandler != nullptr) && m_poHandler->ClearSelection();
}

StakeIndividualPointCommandHandlerC::StakeIndividualPointCommandHandlerC(RoadMapHandlerC* handler)
    : ApplicationCommandHandlerC(1000000), m_poHandler(handler)
{
}

bool StakeIndividualPointCommandHandlerC::Test()
{
    // A point from the host's list goes before one selected on the map, and needs no map at all.
    return !GetPoint().IsNull() ? CanStakePoints() : StakeIndividualPointCommandC(m_poHandler).CanExecute();
}

bool StakeIndividualPointCommandHandlerC::Action()
{
    // Tests again by itself, so Action may be called without Test.
    if (!Test()) {
        return false;
    }
    StakePoint(GetPoint().IsNull() ? GetMapSelectedPoint(*m_poHandler) : GetPoint());
    return true;
}

}  // namespace WP
