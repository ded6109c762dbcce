/*
 * Manages the lines of an info page: the items on offer, the lines chosen and the defaults. Items
 * must be added first, because setting a line or default accepts only offered ones. LoadInfoMask
 * then takes the chosen lines from the archive of this setout type or falls back to the defaults,
 * and StoreInfoMask writes them back and notifies observers.
 */
#include "WP_InfoPageConfig.h"

#include "ABL_CreateCtrl.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "CPI_ConfigSetArchive.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "WP_SetoutItem.h"
#include "WP_ValueLines.h"

#include <algorithm>

namespace WP {

InfoPageConfigC::InfoPageConfigC(int setoutType, int setoutNameToken)
    : m_iSetoutType(setoutType), m_iSetoutNameToken(setoutNameToken)
{
}

bool InfoPageConfigC::GetInfoLineId(unsigned short index, int& lineId) const
{
    if (index >= LINE_COUNT) {
        return false;
    }
    lineId = m_lines[index];
    return true;
}

bool InfoPageConfigC::GetInfoLineId(unsigned short index, int& lineId, unsigned& applicationId) const
{
    if (!GetInfoLineId(index, lineId)) {
        return false;
    }
    // The same line id may be on offer under several application ids, and the search from the back
    // lets the one added last win. If none matches, the call returns false although lineId is
    // already set.
    const auto item = std::find_if(m_items.rbegin(), m_items.rend(),
                                   [lineId](const ItemT& offered) { return offered.m_iLineId == lineId; });
    if (item == m_items.rend()) {
        return false;
    }
    applicationId = item->m_uApplicationId;
    return true;
}

bool InfoPageConfigC::GetDfltInfoLineId(unsigned short index, int& lineId) const
{
    if (index >= LINE_COUNT) {
        return false;
    }
    lineId = m_defaults[index];
    return true;
}

// Shared by the chosen lines and the defaults, so both follow the same rule. A refused call leaves
// the line as it was.
bool InfoPageConfigC::SetLine(LinesT& lines, unsigned short index, int lineId) const
{
    if (index >= LINE_COUNT || std::ranges::find(m_items, lineId, &ItemT::m_iLineId) == m_items.end()) {
        return false;
    }
    lines[index] = lineId;
    return true;
}

bool InfoPageConfigC::SetInfoLineId(unsigned short index, int lineId)
{
    return SetLine(m_lines, index, lineId);
}

bool InfoPageConfigC::SetDfltInfoLineId(unsigned short index, int lineId)
{
    return SetLine(m_defaults, index, lineId);
}

bool InfoPageConfigC::AddInfoMaskItem(int lineId, unsigned applicationId, int token)
{
    // Only the pair of line id and application id must be unique; the same line id under another
    // application is a separate item.
    const bool isOffered = std::ranges::any_of(
        m_items, [&](const ItemT& item) { return item.m_iLineId == lineId && item.m_uApplicationId == applicationId; });
    if (isOffered) {
        return false;
    }
    if (applicationId == TEXTS && token == NO_TOKEN) {
        const ValueLineT* value = FindValueLine(lineId);
        // Without a value line the item is still added, with NO_TOKEN, and CreateInfoMaskCtrl
        // looks for a token later.
        if (VERIFY(value != nullptr)) {
            token = value->m_iNameToken;
        }
    }
    m_items.push_back({lineId, token, applicationId});
    return true;
}

void InfoPageConfigC::AddStakeOutInfoMaskItems()
{
    // Texts of the host.
    VERIFY(AddInfoMaskItem(MVI_StkOutGoInOut, 0, V_STK_INFO_GO_IN_OUT_TOK));
    VERIFY(AddInfoMaskItem(MVI_StkOutGoLftRgt, 0, V_STK_INFO_GO_LFT_RGT_TOK));
    VERIFY(AddInfoMaskItem(MVI_StkOutGoDist, 0, V_STK_INFO_GO_DIST_TOK));
    VERIFY(AddInfoMaskItem(MVI_StkOutTurnLftRgt, 0, V_STK_INFO_TURN_LFT_RGT_TOK));
}

bool InfoPageConfigC::LoadInfoMask()
{
    CPI::ConfigSetArchiveC archive(TEXTS, m_iSetoutType);
    LinesT stored{};
    // The steps run in this order and stop at the first failure. Reading into a local copy means
    // that an archive that breaks off halfway leaves no mix of stored and old lines; the defaults
    // then replace them all.
    const bool isStored = archive.Load() && IsConfigArchiveVersionValid(archive) &&
                          std::ranges::all_of(stored, [&](int& lineId) { return archive.Read(lineId); });
    m_lines = isStored ? stored : m_defaults;
    return true;
}

bool InfoPageConfigC::StoreInfoMask()
{
    CPI::ConfigSetArchiveC archive(TEXTS, m_iSetoutType);
    VERIFY(archive.SetVersionNumber(WP_CNF_VERSION_NR));
    // Must write the lines in the order in which LoadInfoMask reads them.
    for (const int lineId : m_lines) {
        archive.Write(lineId);
    }
    if (!archive.Store()) {
        return false;
    }
    // Observers hear of the change only once it is stored.
    m_subject.Notify(IP_Stored, m_iSetoutType);
    return true;
}

unsigned short InfoPageConfigC::GetLastUsedIndex() const
{
    unsigned short index = LINE_COUNT - 1;
    // Skips unused lines and separators from the end only: value, unused, value, separator gives
    // index 2, and the gap at 1 still counts. Index 0 is also the result when no line is used.
    while (index > 0 && (m_lines[index] == ABL::SMC_TYP_UnusedLine || m_lines[index] == ABL::SMC_TYP_Separator)) {
        --index;
    }
    return index;
}

GUI::ComboLineCtrlC* InfoPageConfigC::CreateInfoMaskCtrl(unsigned short line)
{
    static_assert(std::size(HT_Lines) == LINE_COUNT);

    auto* ctrl = new GUI::ComboLineCtrlC(GUI::IC_ComboBox);
    // Lines count from 1 here, while the other methods use an index from 0. A line out of range
    // still gets a control, but no label.
    if (VERIFY(line >= 1 && line <= LINE_COUNT)) {
        ctrl->SetLabel(StringC(0, HT_Lines[line - 1]));
    }
    // By reference, so that a token found here is kept for the next control.
    for (ItemT& item : m_items) {
        if (item.m_iToken == NO_TOKEN) {
            item.m_iToken = ABL::GetCtrlToken(item.m_iLineId, static_cast<int>(item.m_uApplicationId));
            VERIFY(item.m_iToken != NO_TOKEN);
        }
        // The line id goes along as the entry's value, which ties a selection back to its item.
        VERIFY(ctrl->GetComboBoxInputCtrl()->AddItem(StringC(TEXTS, item.m_iToken), item.m_iLineId) != -1);
    }
    return ctrl;
}

bool IsConfigArchiveVersionValid(const CPI::ArchiveC& archive)
{
    unsigned version = 0;
    // Only an exact match is valid, so raising the version number makes LoadInfoMask drop older
    // archives for the defaults.
    return archive.GetVersionNumber(&version) && version == InfoPageConfigC::WP_CNF_VERSION_NR;
}

}  // namespace WP
