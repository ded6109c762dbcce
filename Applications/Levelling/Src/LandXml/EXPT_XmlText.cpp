#include "EXPT_XmlText.h"

namespace EXPT {

XmlTextC& XmlTextC::Start(const char* element)
{
    if (m_bTagOpen) {
        m_strText += ">\n";
    }
    m_strText += '<';
    m_strText += element;
    m_open.emplace_back(element);
    m_bTagOpen = true;
    return *this;
}

XmlTextC& XmlTextC::Add(const char* attribute, const std::string& utf8)
{
    m_strText += ' ';
    m_strText += attribute;
    m_strText += "=\"" + Escape(utf8) + '"';
    return *this;
}

void XmlTextC::End(const std::string& text)
{
    m_strText += '>' + text;
    m_bTagOpen = false;
    End();
}

void XmlTextC::End()
{
    m_strText += m_bTagOpen ? "/>\n" : "</" + m_open.back() + ">\n";
    m_open.pop_back();
    m_bTagOpen = false;
}

std::string XmlTextC::Escape(const std::string& utf8)
{
    std::string escaped;
    for (const char character : utf8) {
        switch (character) {
            case '"':
                escaped += "&quot;";
                break;
            case '&':
                escaped += "&amp;";
                break;
            case '\'':
                escaped += "&apos;";
                break;
            case '<':
                escaped += "&lt;";
                break;
            case '>':
                escaped += "&gt;";
                break;
            default:
                // XML has no place for control characters, not even escaped.
                escaped += static_cast<unsigned char>(character) < ' ' ? ' ' : character;
        }
    }
    return escaped;
}

}  // namespace EXPT
