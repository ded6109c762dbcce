/*
 * Implements a text field that is set by the program or filled by the user. SetString takes the
 * text as it is and clears the mark for changed input. Enter, handled in Operate, first checks
 * that the field is writable and the text allowed, then raises Editing, stores the text and raises
 * Entered. ShowItem and StoreItem carry the text from and to a model.
 */
#include "GUI_EditStringCtrl.h"

#include "API_File.h"
#include "GUI_Arguments.h"
#include "GUI_GModel.h"
#include "GUI_ItemValue.h"

#include <algorithm>
#include <string_view>

namespace GUI {

bool EditStringCtrlC::SetString(const StringC& text)
{
    // Neither length nor characters are checked here; that happens only for typed text.
    m_strText = text;
    SetInputChanged(false);
    CountRevision();
    return true;
}

void EditStringCtrlC::SetEmpty()
{
    SetString(StringC());
}

bool EditStringCtrlC::SetCharsCountMax(int characters)
{
    // Zero is refused, so a maximum can't be lifted through this call.
    if (characters < 1) {
        return false;
    }
    m_iCharsMax = characters;
    CountRevision();
    return true;
}

bool EditStringCtrlC::SetAllowedCharsDef(int set)
{
    m_iAllowedChars = set;
    CountRevision();
    return true;
}

void EditStringCtrlC::SetMasked(bool masked)
{
    m_bMasked = masked;
    CountRevision();
}

void EditStringCtrlC::Describe(nlohmann::json& state, int firstRow, int rows) const
{
    BaseCtrlC::Describe(state, firstRow, rows);
    state["class"] = "EditStringCtrl";
    state["masked"] = m_bMasked;
    // Masked text must not appear in the description; "empty" and the limits still do.
    if (!m_bMasked) {
        state["text"] = m_strText.ToUtf8();
    }
    state["empty"] = IsEmpty();
    state["maxLength"] = m_iCharsMax;
    state["allowedChars"] = m_iAllowedChars;
}

bool EditStringCtrlC::Operate(const std::string& call, const nlohmann::json& arguments, std::string& error)
{
    if (call != "Enter") {
        return BaseCtrlC::Operate(call, arguments, error);
    }
    const StringC text = GetText(arguments, 0);
    if (!IsWritable(error) || !IsAllowed(text, error)) {
        return false;
    }
    const auto lifeMark = GetLifeMark();
    RaiseEvent(EV_Editing);
    // A handler of Editing may delete the control, and then no member may be touched. The call
    // still counts as done.
    if (!lifeMark.expired()) {
        m_strText = text;
        SetInputChanged();
        RaiseEvent(EV_Entered);
    }
    return true;
}

void EditStringCtrlC::ShowItem(const GModelC& model, int itemId)
{
    SetString(model.GetItemText(itemId));
}

void EditStringCtrlC::StoreItem(GModelC& model, int itemId) const
{
    // An empty field empties the item instead of writing a text of no length.
    if (IsEmpty()) {
        model.SetItemEmpty(itemId);
    } else {
        WriteText(model, itemId, m_strText);
    }
}

bool EditStringCtrlC::IsAllowed(const StringC& text, std::string& error) const
{
    // A maximum of zero or less means no limit.
    if (m_iCharsMax > 0 && text.GetLength() > m_iCharsMax) {
        error = "At most " + std::to_string(m_iCharsMax) + " characters fit in.";
        return false;
    }
    constexpr size_t longestFileName = 200;  // bytes; disks take 255, with ending and number
    // Counted in UTF-8, where a letter may take several bytes: 100 letters "ä" make 200 bytes and
    // pass, 101 make 202 and are refused.
    if (m_iAllowedChars == AC_FileName && text.ToUtf8().size() > longestFileName) {
        error = "This is too long for the name of a file.";
        return false;
    }
    // The view points into text, so the iterators and the forbidden character are valid only while
    // text lives.
    const std::wstring_view characters(text.c_str(), text.GetLength());
    const auto isForbidden = [this](wchar_t character) {
        switch (m_iAllowedChars) {
            case AC_PointId:  // ids are listed with separators
                return character < L' ' || character == L',' || character == L'|';
            case AC_FileName:
                return !API::IsFileNameCharacter(character);
            default:
                return false;
        }
    };
    const auto forbidden = std::find_if(characters.begin(), characters.end(), isForbidden);
    if (forbidden != characters.end()) {
        // For masked input the message doesn't reveal the character.
        const std::string character = m_bMasked ? "" : ": " + StringC(std::wstring(1, *forbidden)).ToUtf8();
        error = "A character is not allowed here" + character;
        return false;
    }
    return true;
}

}  // namespace GUI
