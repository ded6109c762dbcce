/*
 * Collects edits to one layer in a list of items, each holding the old and the wanted state of a
 * line, and writes only the differences. Storing runs in two stages: first the link flags and
 * chainage shifts go to the job as one unit, then, only if that succeeded, the same changes are
 * made to the layers in memory. Both stages work out a new shift from the shift that the line in
 * memory has, so that one must stay untouched until the second stage.
 */
#include "WP_EditDataModel.h"

#include "GUI_Format.h"
#include "GUI_Message.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbLayerLink.h"
#include "ODM_StoreWhole.h"
#include "WP_RoadLayer.h"
#include "WP_Tokens.h"

#include <algorithm>

namespace WP {

namespace {

// Both values must be defined, so a line without chainages, or one whose start was cleared, counts
// as unshifted and keeps its shift.
bool IsShifted(const StringlineItemC& item)
{
    return item.m_start.IsValid() && item.m_oldStart.IsValid() && item.m_start != item.m_oldStart;
}

}  // namespace

EditDataModelC::EditDataModelC(ODM::DbDatabaseC* job, const LayersT& layers,
                               const GMP::RefCountPtrC<RCL::LayerC>& layer)
    : m_pJob(job), m_layers(layers), m_layer(layer), m_uCentreline(layer->GetCentrelineId()), m_uChainageLine(0)
{
    if (const auto roadLayer = layer.Cast<RoadLayerC>(); !roadLayer.IsNull()) {
        m_uChainageLine = roadLayer->GetChainageStringlineId().GetUniqueId();
    }
    for (unsigned i = 0; i < layer->GetStringlineCount(); ++i) {
        const auto line = layer->GetStringline(i);
        RCL::ChainageInfoC info;
        const RCL::DoubleC start = line->GetChainageInfo(info) ? RCL::DoubleC(info.start.GetDbl()) : RCL::DoubleC();
        // Old and wanted values begin equal, so an untouched line causes no write. The order is
        // that of the layer's lines, and the indexes taken by the setters are places in this list.
        m_items.push_back({line->GetUniqueId(), line->GetName(), line->IsIncluded(), line->IsIncluded(), start, start});
    }
}

StringlineItemC* EditDataModelC::FindItem(unsigned id)
{
    const auto item = std::ranges::find(m_items, id, &StringlineItemC::m_uId);
    return item == m_items.end() ? nullptr : &*item;
}

bool EditDataModelC::UpdateStringlineInEx(unsigned index, bool included)
{
    if (index >= m_items.size()) {
        return false;
    }
    m_items[index].m_bIncluded = included;
    return true;
}

bool EditDataModelC::SetIncludedById(unsigned id, bool included)
{
    StringlineItemC* const item = FindItem(id);
    if (item != nullptr) {
        item->m_bIncluded = included;
    }
    return item != nullptr;
}

void EditDataModelC::SetAllIncluded(bool included)
{
    for (StringlineItemC& item : m_items) {
        item.m_bIncluded = included;
    }
}

bool EditDataModelC::SetCentreline(unsigned index)
{
    if (index >= m_items.size()) {
        return false;
    }
    // The chainages move to the new axis as well. A start already edited on the former chainage
    // line stays in its item and is still stored.
    m_uCentreline = m_uChainageLine = m_items[index].m_uId;
    return true;
}

RCL::DoubleC EditDataModelC::GetStartChainage() const
{
    const auto item = std::ranges::find(m_items, m_uChainageLine, &StringlineItemC::m_uId);
    return item == m_items.end() ? RCL::DoubleC() : item->m_start;
}

void EditDataModelC::SetStartChainage(const RCL::DoubleC& start)
{
    if (StringlineItemC* const item = FindItem(m_uChainageLine)) {
        item->m_start = start;
    }
}

void EditDataModelC::ResetStartChainage()
{
    const auto line = GetChainageStringline();
    RCL::ChainageInfoC info;
    if (!line.IsNull() && line->GetChainageInfo(info)) {
        // The current start includes the shift: a line that starts at 1100 with a shift of 100
        // goes back to 1000. Storing then gives 100 + 1000 - 1100 = 0, which is no shift.
        SetStartChainage(RCL::DoubleC(info.start.GetDbl()) - line->GetChainageShift());
    }
}

bool EditDataModelC::Store()
{
    StringC failed;
    const bool isStored = ODM::StoreWhole(m_pJob, [&] {
        if (!StoreFlags(failed)) {
            return false;
        }
        for (const StringlineItemC& item : m_items) {
            const auto line = m_layer->GetStringlineById(item.m_uId);
            // The difference is added to the existing shift: with a shift of 100, moving the start
            // from 1100 to 1250 stores 100 + 1250 - 1100 = 250.
            if (IsShifted(item) &&
                !StoreShift(item, (line->GetChainageShift() + item.m_start - item.m_oldStart).GetDbl())) {
                failed = item.m_strName;
                return false;
            }
        }
        return true;
    });
    if (!failed.IsEmpty()) {
        GUI::Tell(0, GUI::FormatText(TEXTS, M_WP_ED_LINE_NOT_STORED_TOK, failed), GUI::MessageDialogC::MT_Error);
    }
    if (isStored) {
        ChangeLayer();
        m_pJob->NotifyChanged();
    }
    return isStored;
}

bool EditDataModelC::StoreFlags(StringC& failed) const
{
    using LinkT = ODM::DbLayerLinkC;
    const unsigned oldCentreline = m_layer->GetCentrelineId();
    const ODM::DbFeatureRefC record = ODM::DbFeatureExtentC(m_pJob).Find(m_layer->GetUniqueId());
    // Without a record there are no links, so the first line with a changed flag fails by name; if
    // no flag changed, the result is still true.
    const auto links = record.IsNull() ? std::vector<ODM::DbLayerLinkRefC>() : record->GetLayerLinks();
    for (const StringlineItemC& item : m_items) {
        // Only two lines can differ in the centreline flag, the new axis and the former one, and
        // neither does when the axis stayed the same.
        const bool becomesAxis = m_uCentreline != oldCentreline && item.m_uId == m_uCentreline;
        const bool wasAxis = m_uCentreline != oldCentreline && item.m_uId == oldCentreline;
        if (!becomesAxis && !wasAxis && item.m_bIncluded == item.m_bWasIncluded) {
            continue;
        }
        const auto link = std::ranges::find_if(
            links, [&item](const auto& known) { return known->GetLine()->GetUniqueId() == item.m_uId; });
        if (link == links.end()) {
            failed = item.m_strName;
            return false;
        }
        // SetFlags takes the flags to set first and those to clear second. Inclusion is kept
        // inverted, as an excluded flag, so including a line clears it.
        if (becomesAxis || wasAxis) {
            (*link)->SetFlags(becomesAxis ? LinkT::LLF_Centreline : 0, wasAxis ? LinkT::LLF_Centreline : 0);
        }
        if (item.m_bIncluded != item.m_bWasIncluded) {
            (*link)->SetFlags(item.m_bIncluded ? 0 : LinkT::LLF_Excluded, item.m_bIncluded ? LinkT::LLF_Excluded : 0);
        }
    }
    return true;
}

bool EditDataModelC::StoreShift(const StringlineItemC& item, double shift) const
{
    // The line stores the shift that it has.
    const auto line = m_layer->GetStringlineById(item.m_uId);
    // The old shift is put back whether or not storing worked. Otherwise ChangeLayer would add the
    // difference twice: 250 + 1250 - 1100 = 400 instead of 250.
    const RCL::DoubleC before = line->GetChainageShift();
    line->SetChainageShift(shift);
    const bool isStored = line->StoreChainageShift();
    line->SetChainageShift(before);
    return isStored;
}

// Inclusion and axis are changed on the edited layer alone, but a shift goes to every layer that
// has the line. Without a chainage line, the layer's own setting is left as it is.
void EditDataModelC::ChangeLayer()
{
    for (const StringlineItemC& item : m_items) {
        const auto line = m_layer->GetStringlineById(item.m_uId);
        line->SetIncluded(item.m_bIncluded);
        if (IsShifted(item)) {
            ShiftInMemory(item, line->GetChainageShift() + item.m_start - item.m_oldStart);
        }
    }
    m_layer->SetCentrelineId(m_uCentreline);
    if (const auto roadLayer = m_layer.Cast<RoadLayerC>(); !roadLayer.IsNull() && m_uChainageLine != 0) {
        roadLayer->SetChainageStringlineId({m_uChainageLine, SD_RoadJob, nullptr});
    }
}

void EditDataModelC::ShiftInMemory(const StringlineItemC& item, const RCL::DoubleC& shift)
{
    // Each layer has read the line for itself.
    GMP::RefCountPtrC<RCL::LayerC> layer;
    for (unsigned i = 0; m_layers.GetItem(i, layer); ++i) {
        if (const auto line = layer->GetStringlineById(item.m_uId); !line.IsNull()) {
            // The shift is the complete new value, not a difference, so all copies of the line end
            // up equal whatever they had before.
            line->SetChainageShift(shift);
        }
    }
}

}  // namespace WP
