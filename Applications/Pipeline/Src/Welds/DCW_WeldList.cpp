#include "DCW_WeldList.h"

#include "API_HostTexts.h"
#include "DCW_KnownItem.h"
#include "DCW_Message.h"
#include "DCW_Model.h"
#include "GUI_BusyIndicator.h"
#include "GUI_ListRow.h"
#include "ODM_DbDatabase.h"
#include "TLY_AskJob.h"

#include <algorithm>

namespace DCW {
namespace {

StringC OrNone(const StringC& text)
{
    return text.IsEmpty() ? StringC(0, HT_None) : text;
}

StringC GetDisplayId(const WeldRowDataC& weld)
{
    return weld.HasItemId() ? weld.m_strItemId : weld.m_strPointId;
}

bool HasJoints(const PipelineModelC& model)
{
    return model.HasRole(CMI_WELD_JOINT_BEHIND) && model.HasRole(CMI_WELD_JOINT_AHEAD);
}

}  // namespace

WeldListIteratorC::WeldListIteratorC(PipelineModelC& model) : m_model(model)
{
    m_model.m_pWeldListIter = this;
    if (m_model.m_knownWelds.m_uRevision == m_model.GetJob()->GetRevision()) {
        m_stored = m_model.m_knownWelds.m_stored;
        Order();
    } else {
        Refresh(true);
    }
}

WeldListIteratorC::~WeldListIteratorC()
{
    if (m_model.m_pWeldListIter == this) {  // the other sensor's screen may have come up already
        m_model.m_pWeldListIter = nullptr;
        m_model.m_knownWelds = {m_model.GetJob()->GetRevision(), m_stored};
    }
}

void WeldListIteratorC::Refresh(bool reload)
{
    if (reload) {
        m_stored.clear();
        if (m_model.HasRole(CMI_WELD) && HasJoints(m_model)) {
            ReadWelds();
        }
        Order();
    }
}

void WeldListIteratorC::TellFaults() const
{
    if (!m_model.HasRole(CMI_WELD)) {
        Tell(8509, M_NoWeldCode, StringC(L"Weld"));
    } else if (!HasJoints(m_model)) {
        Tell(8510, M_NoJointAttributes, StringC(L"Weld joint behind"), StringC(L"Weld joint ahead"));
    } else {
        TellConflicts();
        TellSections();
    }
}

void WeldListIteratorC::TellSections() const
{
    if (GetSectionCount() == 0 && m_stored.size() > 1) {
        Tell(8513, M_NoSection);
    } else if (GetSectionCount() > 1) {
        Tell(8514, M_Sections, GetSectionCount());
    }
}

void WeldListIteratorC::ReadWelds()
{
    const GUI::BusyIndicatorC busy;
    TLY::AskJob([this] {
        const std::vector<StringC> codes = {m_model.GetRoleName(CMI_WELD), m_model.GetRoleName(CMI_LOOSE_END)};
        for (const auto& point : FindPointsOfCodes(m_model.GetJob(), codes)) {
            if (auto row = ReadWeld({m_model.GetJob(), point.m_uId})) {
                m_stored.push_back(std::move(row));
            }
        }
        return true;
    });
}

std::shared_ptr<WeldRowDataC> WeldListIteratorC::ReadWeld(const ODM::DbTechnicalPointRefC& point) const
{
    const KnownItemT item = ReadItemOfPoint(point);
    const bool isLooseEnd = m_model.IsRole(item.m_strCode, CMI_LOOSE_END);
    if (!isLooseEnd && !m_model.IsRole(item.m_strCode, CMI_WELD)) {
        return nullptr;
    }
    const auto getValue = [&](RoleT role) { return item.GetValue(m_model.GetRoleName(role)); };
    auto row = std::make_shared<WeldRowDataC>();
    row->m_weld = isLooseEnd ? WeldT{getValue(CMI_LOOSE_END_JOINT_ID), getValue(CMI_LOOSE_END_JOINT_ID),
                                     getValue(CMI_LOOSE_END_LOCATION), true}
                             : WeldT{getValue(CMI_WELD_JOINT_BEHIND), getValue(CMI_WELD_JOINT_AHEAD),
                                     getValue(CMI_WELD_LOCATION), false};
    row->m_strPointId = point->GetName();
    row->m_strCode = item.m_strCode;
    row->m_strItemId = OrNone(TLY::InventoryModelC::GetItemId(*point));
    row->m_dTimeStamp = point->GetTimeStamp();
    row->m_refTP = point;
    row->m_iUniquePointId = static_cast<int>(point.GetUniqueId());
    return row;
}

void WeldListIteratorC::Order()
{
    std::vector<WeldT> welds;
    std::ranges::transform(m_stored, std::back_inserter(welds), [](const auto& row) { return row->m_weld; });
    m_order = OrderWelds(welds);
    const WeldRowDataC* current = GetWeldRowData();
    const StringC selected = current != nullptr ? current->m_strPointId : StringC();
    ClearVector();
    for (const WeldOrderT::PlaceT& place : m_order.m_places) {
        const auto& row = m_stored[place.m_uWeld];
        row->m_iSection = place.m_iSection;
        row->m_bValid = place.m_bValid;
        row->m_strJointBehind = OrNone(place.m_strJointBehind);
        row->m_strJointAhead = OrNone(place.m_strJointAhead);
        m_vecRowData.push_back(row);
    }
    if (!Search(selected)) {
        Reset();
    }
}

void WeldListIteratorC::TellConflicts(const WeldRowDataC* weld) const
{
    // The list may be read again under a message.
    const auto stored = m_stored;
    for (const WeldOrderT::ConflictT& conflict : std::vector(m_order.m_conflicts)) {
        const WeldRowDataC& first = *stored[conflict.m_uFirst];
        const WeldRowDataC& second = *stored[conflict.m_uSecond];
        if (weld == nullptr || weld == &first || weld == &second) {
            Tell(conflict.m_bAhead ? 8512 : 8511, conflict.m_bAhead ? M_SameJointAhead : M_SameJointBehind,
                 conflict.m_bAhead ? second.m_weld.m_strJointAhead : second.m_weld.m_strJointBehind,
                 GetDisplayId(first), GetDisplayId(second));
        }
    }
}

void WeldListIteratorC::Update(const ODM::DbTechnicalPointRefC& point)
{
    const auto row = TLY::AskJob([&] { return ReadWeld(point); });
    const StringC name = TLY::AskJob([&] { return point->GetName(); });
    const StringC itemId = TLY::AskJob([&] { return OrNone(TLY::InventoryModelC::GetItemId(*point)); });
    const auto known = std::ranges::find(m_stored, name, [](const auto& other) { return other->m_strPointId; });
    if (row != nullptr && known != m_stored.end()) {
        *known = row;  // its turn is that of its point
    } else if (row != nullptr) {
        m_stored.push_back(row);
    }
    std::erase_if(m_stored, [&](const auto& other) {
        return other != row &&
               (other->m_strPointId == name || (other->m_strItemId == itemId && itemId != StringC(0, HT_None)));
    });
    Order();
    if (row != nullptr) {
        TellConflicts(row.get());
    }
}

void WeldListIteratorC::Move(const ODM::DbTechnicalPointRefC& counting)
{
    const StringC name = counting->GetName();
    const auto row = std::ranges::find(m_stored, name, [](const auto& weld) { return weld->m_strPointId; });
    if (row != m_stored.end()) {
        (*row)->m_refTP = counting;
        (*row)->m_iUniquePointId = static_cast<int>(counting.GetUniqueId());
    }
}

void WeldListIteratorC::Remove(unsigned pointNumber)
{
    std::erase_if(m_stored,
                  [pointNumber](const auto& row) { return row->m_iUniquePointId == static_cast<int>(pointNumber); });
    Order();
}

WeldListIteratorC::OpenJointT WeldListIteratorC::FindOpenJointOfLastWeld() const
{
    const auto newest =
        std::find_if(m_stored.rbegin(), m_stored.rend(), [](const auto& row) { return !row->m_weld.m_bLooseEnd; });
    if (newest == m_stored.rend()) {
        return {};
    }
    const WeldT& weld = (*newest)->m_weld;
    if ((*newest)->m_iSection == 0) {
        return {weld.m_strLocation, StringC()};
    }
    const auto place = std::ranges::find(m_vecRowData, *newest) - m_vecRowData.begin();
    const auto isInSection = [&](std::ptrdiff_t index) {
        const WeldRowDataC* row = index >= 0 ? GetWeldRowData(static_cast<int>(index)) : nullptr;
        return row != nullptr && row->m_iSection == (*newest)->m_iSection;
    };
    if (!isInSection(place - 1)) {
        return {weld.m_strLocation, weld.m_strJointBehind, true};
    }
    return {weld.m_strLocation, isInSection(place + 1) ? StringC() : weld.m_strJointAhead};
}

WeldListCtrlC::WeldListCtrlC(WeldListIteratorC* welds, bool showItemId)
{
    AddCol(StringC(0, MD_POINT_ID_TOK), colPointId);
    AddCol(StringC(0, MD_POINT_CODE_TOK), colCode);
    AddCol(StringC(APP_ID, 64), colItemId);
    AddCol(StringC(APP_ID, TX_Section), colSection);
    AddCol(StringC(APP_ID, TX_JointBehind), colJointBehind);
    AddCol(StringC(APP_ID, TX_JointAhead), colJointAhead);
    AddCol(StringC(0, MD_DATE_TOK), colDate);
    AddCol(StringC(0, MD_TIME_TOK), colTime);
    if (showItemId) {
        AddColumnView({colPointId, colCode, colItemId, colSection});
    } else {
        AddColumnView({colPointId, colCode, colSection});
    }
    AddColumnView({colPointId, colCode, colJointBehind, colJointAhead});
    AddColumnView({colPointId, colCode, colDate, colTime});
    SetIterator(welds);
}

bool WeldListCtrlC::FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row)
{
    const WeldRowDataC* weld = static_cast<const WeldListIteratorC*>(list)->GetWeldRowData();
    if (weld == nullptr) {
        return false;
    }
    row->SetItemText(colPointId, weld->m_strPointId);
    row->SetItemText(colCode, weld->m_strCode);
    row->SetItemText(colItemId, weld->m_strItemId);
    row->SetItemText(colSection,
                     weld->m_iSection > 0 ? StringC(std::to_string(weld->m_iSection)) : StringC(0, HT_None));
    row->SetItemText(colJointBehind, weld->m_strJointBehind);
    row->SetItemText(colJointAhead, weld->m_strJointAhead);
    row->SetItemText(colDate, GUI::Date2String(weld->m_dTimeStamp));
    row->SetItemText(colTime, GUI::Time2String(weld->m_dTimeStamp));
    return true;
}

}  // namespace DCW
