#include "DCW_WeldList.h"

#include "API_HostTexts.h"
#include "DCW_KnownItem.h"
#include "DCW_Message.h"
#include "DCW_Model.h"
#include "GUI_BusyIndicator.h"
#include "GUI_ListRow.h"
#include "SDI_Position.h"
#include "TLY_AskJob.h"

#include <algorithm>
#include <unordered_map>

namespace DCW {
namespace {

using SDI::PositionC;

StringC OrNone(const StringC& text)
{
    return text.IsEmpty() ? StringC(0, HT_None) : text;
}

StringC GetDisplayId(const WeldRowDataC& weld)
{
    return weld.HasItemId() ? weld.m_strItemId : weld.m_strPointId;
}

}  // namespace

WeldListIteratorC::WeldListIteratorC(PipelineModelC& model, bool showWarnings)
    : m_model(model), m_bShowWarningMessages(showWarnings)
{
    m_model.m_pWeldListIter = this;
    Refresh(true);
}

WeldListIteratorC::~WeldListIteratorC()
{
    if (m_model.m_pWeldListIter == this) {  // the other sensor's screen may have come up already
        m_model.m_pWeldListIter = nullptr;
    }
}

bool WeldListIteratorC::CheckRoles() const
{
    const bool hasWelds = m_model.HasRole(CMI_WELD);
    const bool hasJoints = m_model.HasRole(CMI_WELD_JOINT_BEHIND) && m_model.HasRole(CMI_WELD_JOINT_AHEAD);
    if (m_bShowWarningMessages && !hasWelds) {
        Tell(8509, M_NoWeldCode, StringC(L"Weld"));
    } else if (m_bShowWarningMessages && !hasJoints) {
        Tell(8510, M_NoJointAttributes, StringC(L"Weld joint behind"), StringC(L"Weld joint ahead"));
    }
    return hasWelds && hasJoints;
}

void WeldListIteratorC::Refresh(bool reload)
{
    if (reload) {
        m_stored.clear();
        const bool isOrdered = CheckRoles();
        if (isOrdered) {
            ReadWelds();
        }
        const WeldOrderT order = Order();
        if (m_bShowWarningMessages && isOrdered) {
            std::ranges::for_each(order.m_conflicts, [this](const auto& conflict) { TellConflict(conflict); });
            if (order.m_iSections == 0 && m_stored.size() > 1) {
                Tell(8513, M_NoSection);
            } else if (order.m_iSections > 1) {
                Tell(8514, M_Sections, order.m_iSections);
            }
        }
    }
}

void WeldListIteratorC::ReadWelds()
{
    const GUI::BusyIndicatorC busy;
    TLY::AskJob([this] {
        const StringC weld = m_model.GetRoleName(CMI_WELD);
        const StringC looseEnd = m_model.GetRoleName(CMI_LOOSE_END);
        struct CountingT {
            std::size_t m_uIndex;
            bool m_bMean;
        };
        std::vector<unsigned> points;
        std::unordered_map<std::wstring, CountingT> byId;  // of several measurements their mean counts, or the newest
        ODM::DbTechnicalPointC::ForEachListed(
            m_model.GetJob(), PositionC::CCF_Averaged | PositionC::CCF_Measured | PositionC::CCF_Navigated,
            [&](const ODM::DbTechnicalPointC::ListedT& point) {
                if (point.m_strCode.IsEmpty() || (point.m_strCode != weld && point.m_strCode != looseEnd)) {
                    return;
                }
                const bool isMean = point.m_iClass == PositionC::CC_Averaged;
                const auto [found, isNew] = byId.try_emplace(point.m_strPointId.c_str(), points.size(), isMean);
                if (isNew) {
                    points.push_back(point.m_uId);
                } else if (isMean || !found->second.m_bMean) {
                    points[found->second.m_uIndex] = point.m_uId;
                    found->second.m_bMean = isMean;
                }
            });
        for (const unsigned id : points) {
            if (auto row = ReadWeld({m_model.GetJob(), id})) {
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

WeldOrderT WeldListIteratorC::Order()
{
    std::vector<WeldT> welds;
    std::ranges::transform(m_stored, std::back_inserter(welds), [](const auto& row) { return row->m_weld; });
    WeldOrderT order = OrderWelds(welds);
    const WeldRowDataC* current = GetWeldRowData();
    const StringC selected = current != nullptr ? current->m_strPointId : StringC();
    ClearVector();
    for (const WeldOrderT::PlaceT& place : order.m_places) {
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
    return order;
}

void WeldListIteratorC::TellConflict(const WeldOrderT::ConflictT& conflict) const
{
    const WeldRowDataC& first = *m_stored[conflict.m_uFirst];
    const WeldRowDataC& second = *m_stored[conflict.m_uSecond];
    Tell(conflict.m_bAhead ? 8512 : 8511, conflict.m_bAhead ? M_SameJointAhead : M_SameJointBehind,
         conflict.m_bAhead ? second.m_weld.m_strJointAhead : second.m_weld.m_strJointBehind, GetDisplayId(first),
         GetDisplayId(second));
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
    const WeldOrderT order = Order();
    for (const WeldOrderT::ConflictT& conflict : order.m_conflicts) {
        if (m_stored[conflict.m_uFirst] == row || m_stored[conflict.m_uSecond] == row) {
            TellConflict(conflict);
        }
    }
}

void WeldListIteratorC::Remove(unsigned pointNumber)
{
    std::erase_if(m_stored,
                  [pointNumber](const auto& row) { return row->m_iUniquePointId == static_cast<int>(pointNumber); });
    Order();
}

WeldListIteratorC::OpenJointT WeldListIteratorC::FindOpenJoint() const
{
    const auto newest =
        std::find_if(m_stored.rbegin(), m_stored.rend(), [](const auto& row) { return !row->m_weld.m_bLooseEnd; });
    if (newest == m_stored.rend() || (*newest)->m_iSection == 0) {
        return {};
    }
    const auto place = std::ranges::find(m_vecRowData, *newest) - m_vecRowData.begin();
    const auto isInSection = [&](std::ptrdiff_t index) {
        const WeldRowDataC* row = index >= 0 ? GetWeldRowData(static_cast<int>(index)) : nullptr;
        return row != nullptr && row->m_iSection == (*newest)->m_iSection;
    };
    if (!isInSection(place - 1)) {
        return {(*newest)->m_weld.m_strJointBehind, true};
    }
    return isInSection(place + 1) ? OpenJointT() : OpenJointT{(*newest)->m_weld.m_strJointAhead, false};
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
