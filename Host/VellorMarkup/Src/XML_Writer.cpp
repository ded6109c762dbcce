/*
 * Builds the whole document in memory and hands it over in one write at the end. Every
 * BeginElement with children needs its EndElement, since the depth between them sets the
 * indentation.
 */
#include "XML_Writer.h"

#include "API_File.h"
#include "OS_EscapeXml.h"

#include <stdexcept>

namespace XML {

WriterC::WriterC(const StringC& path) : m_strPath(path), m_strDocument("<?xml version=\"1.0\" encoding=\"UTF-8\"?>") {}

void WriterC::BeginLine()
{
    // The line break comes first, so Finish adds the last one. Depth 2 gives four blanks.
    m_strDocument += '\n' + std::string(static_cast<std::size_t>(m_iDepth) * 2, ' ');
}

void WriterC::BeginElement(const StringC& name, const std::map<std::string, StringC>& attributes, const StringC& text,
                           bool hasChildren)
{
    BeginLine();
    m_strDocument += '<' + name.ToUtf8();
    for (const auto& [key, value] : attributes) {
        // Values and text are escaped; names and keys go out as given and must be valid XML names.
        m_strDocument += ' ' + key + "=\"" + OS::EscapeXmlText(value.ToUtf8()) + '"';
    }
    if (!hasChildren && text.IsEmpty()) {
        m_strDocument += "/>";
        return;
    }
    m_strDocument += '>' + OS::EscapeXmlText(text.ToUtf8());
    if (hasChildren) {
        ++m_iDepth;
    } else {
        m_strDocument += "</" + name.ToUtf8() + '>';
    }
}

void WriterC::EndElement(const StringC& name)
{
    // Lowered before the line begins, so the end tag stands under its start tag.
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
