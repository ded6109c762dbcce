#include "GUI_ComboBoxDynCtrl.h"

#include "GUI_Arguments.h"
#include "GUI_GModel.h"
#include "GUI_ItemValue.h"
#include "GUI_ListPosition.h"

namespace GUI {

ComboBoxDynCtrlC::ComboBoxDynCtrlC(int) {}

ComboBoxDynCtrlC::~ComboBoxDynCtrlC() = default;

void ComboBoxDynCtrlC::CreateList()
{
    if (m_bListAsked) {
        return;
    }
    m_bListAsked = true;
    m_pIterator.reset(CreateListIterator());
    if (ListIteratorC* list = GetListIterator()) {
        if (m_bNoneWaits) {
            list->SelectNone();
        }
        PositionList();
        UpdateShownText();
    }
}

ListIteratorC* ComboBoxDynCtrlC::GetListIterator()
{
    CreateList();
    return m_pIterator.get();
}

ListIteratorC* ComboBoxDynCtrlC::GetReadyList() const
{
    // The list comes into being with the first question about it, and no question changes the box otherwise.
    auto* self = const_cast<ComboBoxDynCtrlC*>(this);
    self->CreateList();
    return self->GetListIterator();
}

void ComboBoxDynCtrlC::PositionList(int)
{
    // A list that is lent stands where its owner wants it.
    if (m_pIterator != nullptr && !m_pIterator->IsNoneSelected()) {
        m_pIterator->Reset();
    }
}

void ComboBoxDynCtrlC::InitList(bool offerNone)
{
    m_bOfferNone = offerNone;
    SetEmptyAllowed(offerNone);
    if (offerNone) {
        ListIteratorC* list = GetListIterator();
        if (list != nullptr) {
            list->SelectNone();
        }
        m_bNoneWaits = list == nullptr;
        ShowRow(GetNoneText(), GetNoneText());
    }
}

bool ComboBoxDynCtrlC::SetSelectedStr(const StringC& text, bool unique)
{
    ListIteratorC* list = GetReadyList();
    if (text == GetNoneText()) {
        if (list != nullptr) {
            list->Search(text);  // some lists have a row for none, and their owners look at the row
            list->SelectNone();
        }
        ShowRow(text, text);
    } else if (text.IsEmpty() || list == nullptr || !HasRows(*list)) {
        ShowRow(text, text);
    } else {
        if (!(unique ? list->SearchUnique(text) : list->Search(text))) {
            return false;
        }
        list->EndNone();
        UpdateShownText();
    }
    return true;
}

StringC ComboBoxDynCtrlC::GetSelectedStr(bool unique) const
{
    GetReadyList();
    return unique ? m_strUnique : m_strShown;
}

void ComboBoxDynCtrlC::UpdateShownText()
{
    ListIteratorC* list = GetReadyList();
    if (list == nullptr || !HasRows(*list) || list->IsNoneSelected()) {
        const bool showNone = m_bOfferNone && list != nullptr && list->IsNoneSelected();
        const StringC text = showNone ? GetNoneText() : StringC();
        ShowRow(text, text);
        return;
    }
    const StringC text = list->GetElementStr();
    ShowRow(text, list->GetUniqueStr());
}

void ComboBoxDynCtrlC::ShowRow(const StringC& text, const StringC& unique)
{
    m_strShown = text;
    m_strUnique = unique;
    SetInputChanged(false);
    CountRevision();
}

bool ComboBoxDynCtrlC::IsEmpty() const
{
    const StringC text = GetSelectedStr();
    return text.IsEmpty() || text == GetNoneText();
}

TableDialogC* ComboBoxDynCtrlC::OpenSelection()
{
    m_bListOpen = true;
    CountRevision();
    return nullptr;
}

void ComboBoxDynCtrlC::OnFocusLost()
{
    m_bListOpen = false;
    BaseCtrlC::OnFocusLost();
}

void ComboBoxDynCtrlC::InitCtrl()
{
    CreateList();
}

void ComboBoxDynCtrlC::Describe(nlohmann::json& state, int firstRow, int rows) const
{
    BaseCtrlC::Describe(state, firstRow, rows);
    ListIteratorC* list = GetReadyList();
    state["class"] = "ComboBoxDynCtrl";
    state["text"] = GetSelectedStr().ToUtf8();
    state["empty"] = IsEmpty();
    state["rowCount"] = list != nullptr ? list->GetItemCount() : 0;
    state["offersNone"] = m_bOfferNone;
    state["open"] = m_bListOpen;
    if (m_bListOpen && list != nullptr) {
        state["selectedIndex"] = !HasRows(*list) || list->IsNoneSelected() ? -1 : GetPosition(*list);
        auto& texts = state["rows"] = nlohmann::json::array();
        VisitRows(*list, firstRow, [&](int position) {
            texts.push_back({{"row", position}, {"text", list->GetElementStr().ToUtf8()}});
            return static_cast<int>(texts.size()) < rows;
        });
    }
}

bool ComboBoxDynCtrlC::Operate(const std::string& call, const nlohmann::json& arguments, std::string& error)
{
    if (call == "Close") {
        m_bListOpen = false;
        CountRevision();
        return true;
    }
    if (call != "Open" && call != "Choose" && call != "Enter") {
        return BaseCtrlC::Operate(call, arguments, error);
    }
    if (!IsWritable(error)) {
        return false;
    }
    if (call == "Open") {
        OpenSelection();
        return true;
    }
    // Keyboards of phones write "t1" where the list has "T1". Nothing typed is none, where that is offered.
    const auto chooseTyped = [this](StringC text) {
        text.Trim();
        ListIteratorC* list = GetReadyList();
        if (text.IsEmpty()) {
            return m_bOfferNone && Choose({GetNoneText().ToUtf8()});
        }
        return Choose({text.ToUtf8()}) ||
               (list != nullptr && HasRows(*list) && list->SearchAnyCase(text) && Choose({GetPosition(*list)}));
    };
    const StringC before = GetSelectedStr(true);
    const bool wasChanged = IsInputChanged();
    if (call == "Enter" ? !chooseTyped(GetText(arguments, 0)) : !Choose(arguments)) {
        error =
            call == "Enter" ? "The list has no \"" + GetText(arguments, 0).ToUtf8() + "\"." : "There is no such row.";
        return false;
    }
    m_bListOpen = false;
    if (GetSelectedStr(true) != before) {
        SetInputChanged();
        RaiseEvent(EV_Chosen);
    } else {
        SetInputChanged(wasChanged);  // who chooses the same once more still wants it stored
    }
    return true;
}

bool ComboBoxDynCtrlC::Choose(const nlohmann::json& arguments)
{
    const int row = GetNumber(arguments, 0);
    if (row < 0) {
        const StringC text = GetText(arguments, 0);
        const bool isNone = text == GetNoneText();
        ListIteratorC* list = GetReadyList();
        return (isNone ? m_bOfferNone : list != nullptr && HasRows(*list) && !text.IsEmpty()) && SetSelectedStr(text);
    }
    ListIteratorC* list = GetReadyList();
    if (list == nullptr || row >= list->GetItemCount()) {
        return false;
    }
    MoveTo(*list, row);
    list->EndNone();
    UpdateShownText();
    return true;
}

void ComboBoxDynCtrlC::ShowItem(const GModelC& model, int itemId)
{
    // As in a plain choice: no value and the text of the present row, which others may share, leave it alone.
    const StringC text = model.GetItemText(itemId);
    if (!text.IsEmpty() && text != GetSelectedStr()) {
        SetSelectedStr(text);
    }
}

void ComboBoxDynCtrlC::StoreItem(GModelC& model, int itemId) const
{
    const StringC text = GetSelectedStr();
    if (text.IsEmpty()) {
        model.SetItemEmpty(itemId);
    } else {
        WriteText(model, itemId, text);
    }
}

void ComboBoxDynCtrlC::ShowNothing()
{
    ShowRow(StringC(), StringC());
}

}  // namespace GUI
