/*
 * Holds a text and an optional icon for display; both setters, and ShowItem by way of SetText,
 * count a revision.
 */
#include "GUI_TextCtrl.h"

#include "GUI_GModel.h"

#include <nlohmann/json.hpp>

namespace GUI {

TextCtrlC::TextCtrlC(const StringC& text) : m_strText(text) {}

void TextCtrlC::SetText(const StringC& text)
{
    m_strText = text;
    CountRevision();
}

void TextCtrlC::SetIcon(const StringC& address)
{
    m_strIcon = address;
    CountRevision();
}

void TextCtrlC::Describe(nlohmann::json& state, int firstRow, int rows) const
{
    BaseCtrlC::Describe(state, firstRow, rows);
    state["class"] = "TextCtrl";
    state["text"] = m_strText.ToUtf8();
    // Without an icon the key is left out, rather than written as an empty text.
    if (!m_strIcon.IsEmpty()) {
        state["icon"] = m_strIcon.ToUtf8();
    }
}

void TextCtrlC::ShowItem(const GModelC& model, int itemId)
{
    SetText(model.GetItemText(itemId));
}

}  // namespace GUI
