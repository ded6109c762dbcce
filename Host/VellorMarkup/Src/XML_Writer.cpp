#include "XML_Writer.h"

#include "API_File.h"

#include <stdexcept>

namespace XML {
namespace {

std::string Escape(const StringC& text, bool isAttribute)
{
    std::string escaped;
    for (const char character : text.ToUtf8()) {
        switch (character) {
            case '&':
                escaped += "&amp;";
                break;
            case '<':
                escaped += "&lt;";
                break;
            case '>':
                escaped += "&gt;";
                break;
            case '"':
                escaped += "&quot;";
                break;
            case '\r':
                escaped += "&#13;";
                break;
            case '\n':
            case '\t':
                // Readers turn them into blanks inside attributes.
                escaped += isAttribute ? "&#" + std::to_string(character) + ";" : std::string(1, character);
                break;
            default:
                // No document may hold other control characters.
                if (static_cast<unsigned char>(character) >= ' ') {
                    escaped += character;
                }
        }
    }
    return escaped;
}

}  // namespace

WriterC::WriterC(const StringC& path) : m_strPath(path), m_strDocument("<?xml version=\"1.0\" encoding=\"UTF-8\"?>") {}

void WriterC::BeginLine()
{
    m_strDocument += '\n' + std::string(static_cast<std::size_t>(m_iDepth) * 2, ' ');
}

void WriterC::BeginElement(const StringC& name, const std::map<std::string, StringC>& attributes, const StringC& text,
                           bool hasChildren)
{
    BeginLine();
    m_strDocument += '<' + name.ToUtf8();
    for (const auto& [key, value] : attributes) {
        m_strDocument += ' ' + key + "=\"" + Escape(value, true) + '"';
    }
    if (!hasChildren && text.IsEmpty()) {
        m_strDocument += "/>";
        return;
    }
    m_strDocument += '>' + Escape(text, false);
    if (hasChildren) {
        ++m_iDepth;
    } else {
        m_strDocument += "</" + name.ToUtf8() + '>';
    }
}

void WriterC::EndElement(const StringC& name)
{
    --m_iDepth;
    BeginLine();
    m_strDocument += "</" + name.ToUtf8() + '>';
}

void WriterC::Finish()
{
    if (!API::WriteWholeFile(m_strPath, m_strDocument + '\n')) {
        throw std::runtime_error('"' + m_strPath.ToUtf8() + "\" could not be written.");
    }
}

}  // namespace XML
