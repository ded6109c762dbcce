#include "GUI_ListDynCtrl.h"

#include "GUI_Arguments.h"
#include "GUI_ListPosition.h"
#include "GUI_ListRow.h"

namespace GUI {

/// What a filled row shows.
struct ListDynCtrlC::RowT {
    StringC m_strUnique;  ///< tells whether the same row still stands here
    bool m_bShown = false;
    ListRowC m_cells;
    StringC m_strIcon, m_strFirstStateIcon, m_strSecondStateIcon;
};

ListDynCtrlC::ListDynCtrlC() = default;

ListDynCtrlC::~ListDynCtrlC() = default;

void ListDynCtrlC::SetIterator(ListIteratorC* list, bool own)
{
    if (list != m_pOwnIterator.get()) {
        m_pOwnIterator.reset(own ? list : nullptr);
    }
    m_pIterator = list;
    m_bPositioned = false;
    m_rows.clear();
    CountRevision();
}

ListIteratorC* ListDynCtrlC::GetIterator()
{
    return GetListIterator();
}

ListIteratorC* ListDynCtrlC::GetListIterator()
{
    if (m_pIterator == nullptr && !m_bIteratorAsked) {
        m_bIteratorAsked = true;
        m_pOwnIterator.reset(CreateIterator());
        m_pIterator = m_pOwnIterator.get();
    }
    return m_pIterator;
}

ListIteratorC* ListDynCtrlC::GetReadyIterator() const
{
    // The list comes into being with the first question about it, and no question changes the control otherwise.
    auto* self = const_cast<ListDynCtrlC*>(this);
    ListIteratorC* list = self->GetListIterator();
    if (list != nullptr && !m_bPositioned) {
        self->PositionList(list);
    }
    return list;
}

void ListDynCtrlC::PositionList(ListIteratorC* list)
{
    m_bPositioned = true;
    InitIterator(list);
    RememberSelection();
}

void ListDynCtrlC::InitIterator(ListIteratorC* list)
{
    if (list == nullptr || !HasRows(*list)) {
        return;
    }
    const bool isNoneSelected = list->IsNoneSelected();
    const bool isFound = !m_strSelectedUnique.IsEmpty() && list->SearchUnique(m_strSelectedUnique);
    if (!isFound && !m_strSelected.IsEmpty()) {
        list->Search(m_strSelected);
    }
    if (isNoneSelected) {
        list->SelectNone();
    }
}

void ListDynCtrlC::RememberSelection()
{
    ListIteratorC* list = GetListIterator();
    if (list == nullptr || !HasRows(*list)) {
        return;  // the row may come back
    }
    m_strSelected = list->IsNoneSelected() ? StringC() : list->GetElementStr();
    m_strSelectedUnique = list->IsNoneSelected() ? StringC() : list->GetUniqueStr();
}

void ListDynCtrlC::Refresh(bool reload)
{
    if (ListIteratorC* list = reload ? GetListIterator() : GetReadyIterator()) {
        if (reload) {
            PositionList(list);
        } else {
            RememberSelection();
        }
    }
    m_rows.clear();
    CountRevision();
}

void ListDynCtrlC::OfferNone(bool offer)
{
    m_bOfferNone = offer;
    CountRevision();
}

StringC ListDynCtrlC::GetSelectedStr(bool unique) const
{
    ListIteratorC* list = GetReadyIterator();
    if (list == nullptr || !HasRows(*list) || list->IsNoneSelected()) {
        return StringC();
    }
    return unique ? list->GetUniqueStr() : list->GetElementStr();
}

bool ListDynCtrlC::SetSelectedStr(const StringC& text, bool unique)
{
    ListIteratorC* list = GetReadyIterator();
    if (list == nullptr || !HasRows(*list) || !(unique ? list->SearchUnique(text) : list->Search(text))) {
        return false;
    }
    list->EndNone();
    RememberSelection();
    CountRevision();
    return true;
}

bool ListDynCtrlC::DeleteSelectedItem()
{
    ListIteratorC* list = GetReadyIterator();
    if (list == nullptr || !list->IsDeletable() || !list->Delete()) {
        return false;
    }
    RememberSelection();
    m_rows.clear();
    CountRevision();
    return true;
}

void ListDynCtrlC::SetMarkingMode(bool on)
{
    m_bMarkingMode = on;
    CountRevision();
}

bool ListDynCtrlC::FillRow(ListIteratorC* list, ListRowC* row)
{
    return row->SetItemText(GetFirstColumn(), list->GetElementStr());
}

void ListDynCtrlC::InitCtrl()
{
    GetReadyIterator();
}

const ListDynCtrlC::RowT& ListDynCtrlC::GetRow(ListIteratorC& list, int position)
{
    const auto [place, isNew] = m_rows.try_emplace(position);
    RowT& row = place->second;
    if (const StringC unique = list.GetUniqueStr(); isNew || row.m_strUnique != unique) {
        row = RowT();
        row.m_strUnique = unique;
        row.m_bShown = FillRow(&list, &row.m_cells);
        list.GetIcon(row.m_strIcon);
        list.GetStateIcons(row.m_strFirstStateIcon, row.m_strSecondStateIcon);
    }
    return row;
}

void ListDynCtrlC::Describe(nlohmann::json& state, int firstRow, int rows) const
{
    ListCtrlBaseC::Describe(state, firstRow, rows);
    state["class"] = "ListDynCtrl";
    state["marking"] = m_bMarkingMode;
    state["offersNone"] = m_bOfferNone;
    state["rowCount"] = 0;
    state["selected"] = -1;
    auto& shown = state["rows"] = nlohmann::json::array();
    ListIteratorC* list = GetReadyIterator();
    if (list == nullptr || !HasRows(*list)) {
        return;
    }
    state["rowCount"] = list->GetItemCount();
    state["selected"] = list->IsNoneSelected() ? -1 : GetPosition(*list);
    const auto columns = GetShownColumns();
    VisitRows(*list, firstRow, [&](int position) {
        const RowT& row = const_cast<ListDynCtrlC*>(this)->GetRow(*list, position);
        if (row.m_bShown) {
            nlohmann::json cells = nlohmann::json::array();
            for (const int columnId : columns) {
                cells.push_back(row.m_cells.GetItemText(columnId).ToUtf8());
            }
            shown.push_back({{"row", position},
                             {"cells", cells},
                             {"icon", row.m_strIcon.ToUtf8()},
                             {"stateIcons", {row.m_strFirstStateIcon.ToUtf8(), row.m_strSecondStateIcon.ToUtf8()}},
                             {"marked", list->IsMarked()}});
        }
        return static_cast<int>(shown.size()) < rows;
    });
}

bool ListDynCtrlC::Operate(const std::string& call, const nlohmann::json& arguments, std::string& error)
{
    if (call != "Choose" && call != "Confirm" && call != "Mark") {
        return ListCtrlBaseC::Operate(call, arguments, error);
    }
    if (call == "Mark" && !m_bMarkingMode) {
        error = "Rows of this list can't be marked.";
        return false;
    }
    ListIteratorC* list = GetReadyIterator();
    const auto getSelected = [list] { return list->IsNoneSelected() ? -1 : GetPosition(*list); };
    const int before = list != nullptr ? getSelected() : -1;
    if (list == nullptr || !Choose(*list, arguments)) {
        error = "There is no such row.";
        return false;
    }
    RememberSelection();
    CountRevision();
    const auto lifeMark = GetLifeMark();
    if (getSelected() != before) {
        RaiseEvent(EV_Chosen);
    }
    if (call == "Choose" || lifeMark.expired()) {
        return true;
    }
    if (call == "Mark") {
        list = GetReadyIterator();  // the handler may have brought another one
        if (list == nullptr || !HasRows(*list)) {
            return true;
        }
        list->SetMarked(!list->IsMarked());
    }
    RaiseEvent(call == "Mark" ? EV_Marked : EV_RowConfirmed);
    return true;
}

bool ListDynCtrlC::Choose(ListIteratorC& list, const nlohmann::json& arguments)
{
    if (arguments.empty()) {
        return HasRows(list) || m_bOfferNone;
    }
    const bool isNumber = arguments[0].is_number();
    const int row = GetNumber(arguments, 0);
    if (m_bOfferNone && (isNumber ? row == -1 : GetText(arguments, 0) == GetNoneText())) {
        list.SelectNone();
        return true;
    }
    if (!isNumber) {
        const StringC text = GetText(arguments, 0);
        const auto find = [&](bool onlyBeginning) {
            return list.SearchAnyCase(text, onlyBeginning) && SetSelectedStr(list.GetUniqueStr(), true);
        };
        // In a long list the beginning of a name is enough, but nothing is marked on a guess.
        return SetSelectedStr(text) ||
               (HasRows(list) && (find(false) || (!text.IsEmpty() && !m_bMarkingMode && find(true))));
    }
    if (row < 0 || row >= list.GetItemCount()) {
        return false;
    }
    const int before = GetPosition(list);
    MoveTo(list, row);
    const auto shown = m_rows.find(row);
    if (shown != m_rows.end() && shown->second.m_strUnique != list.GetUniqueStr()) {
        // The rows have changed since the user saw them: he means another one.
        MoveTo(list, before);
        CountRevision();
        return false;
    }
    list.EndNone();
    return true;
}

}  // namespace GUI
