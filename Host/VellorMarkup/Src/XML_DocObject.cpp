/*
 * Fills an element from a parsed node, hands out its children on request and writes an element
 * tree. Reading and writing keep separate child lists: nodes read wait until a handler is asked
 * for, while Write uses what AddChild collected.
 */
#include "XML_DocObject.h"

#include "XML_Parser.h"
#include "XML_Writer.h"

namespace XML {

StringC AnyXMLDocObjectC::GetAttribute(const char* name) const
{
    const auto found = m_attributes.find(name);
    return found != m_attributes.end() ? found->second : StringC();
}

void AnyXMLDocObjectC::Read(ParserC& parser, const OS::XmlNodeC& node)
{
    m_pParser = &parser;
    m_strName = node.GetName();
    m_strText = StringC();
    for (const OS::XmlNodeC& text : node.Select("text()")) {
        m_strText += text.GetText();
    }
    // Text around child elements arrives in pieces; trimming after the joining keeps white space
    // between them.
    m_strText.Trim();
    for (const OS::XmlNodeC& attribute : node.Select("@*")) {
        SetAttribute(attribute.GetName().ToUtf8().c_str(), attribute.GetText());
    }
    m_childNodes = node.Select("*");
}

RGCRefC<DocObjectC> AnyXMLDocObjectC::GetFirstChild()
{
    m_uNextChild = 0;
    return GetNextChild();
}

RGCRefC<DocObjectC> AnyXMLDocObjectC::GetNextChild()
{
    // An object made by hand has no child nodes, so its null parser is not touched.
    return m_uNextChild < m_childNodes.size() ? m_pParser->MakeHandler(m_childNodes[m_uNextChild++])
                                              : RGCRefC<DocObjectC>();
}

void AnyXMLDocObjectC::Write(WriterC& writer) const
{
    writer.BeginElement(m_strName, m_attributes, m_strText, !m_children.empty());
    for (const RGCRefC<DocObjectC>& child : m_children) {
        // Null children and those of other classes are skipped.
        if (const auto* element = dynamic_cast<const AnyXMLDocObjectC*>(child.Get())) {
            element->Write(writer);
        }
    }
    if (!m_children.empty()) {
        writer.EndElement(m_strName);
    }
}

}  // namespace XML
