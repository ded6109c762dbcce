/*
 * Builds XML in one string. Start leaves the tag open so that Add can append escaped attributes;
 * m_open holds the names for End, which must match each Start.
 */
#include "EXPT_XmlText.h"

#include "OS_EscapeXml.h"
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
    m_strText += "=\"" + OS::EscapeXmlText(utf8) + '"';
    return *this;
}

void XmlTextC::End(const std::string& text)
{
    m_strText += '>' + text;
    // With the flag cleared, End() writes a full closing tag instead of "/>".
    m_bTagOpen = false;
    End();
}

void XmlTextC::End()
{
    m_strText += m_bTagOpen ? "/>\n" : "</" + m_open.back() + ">\n";
    m_open.pop_back();
    m_bTagOpen = false;
}

}  // namespace EXPT
