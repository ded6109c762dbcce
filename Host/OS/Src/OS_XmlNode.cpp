/*
 * Reads and changes a single libxml2 node and searches from it with XPath. A node object is a bare
 * pointer into a tree that the document owns, so it is valid no longer than that tree. Without a
 * node the methods answer with empty values, false or an empty list. SelectNodes does the
 * searching for single nodes and for whole documents.
 */
#include "OS_XmlNode.h"

#include "OS_XmlSelect.h"

#include <libxml/chvalid.h>
#include <libxml/xpathInternals.h>

namespace OS {
namespace {

// Takes over a string that libxml2 allocated for the caller, which has to be given back with
// xmlFree after copying.
StringC TakeText(xmlChar* text)
{
    const StringC result(reinterpret_cast<const char*>(text));
    xmlFree(text);
    return result;
}

const xmlChar* ToXml(const char* text)
{
    return reinterpret_cast<const xmlChar*>(text);
}

/// Control characters cannot stand in a document, not even escaped.
bool IsXmlText(const StringC& text)
{
    const std::wstring_view characters(text.c_str(), text.GetLength());
    // On Linux a wchar_t holds a whole code point, so characters above 0xFFFF are tested as one.
    // Tab, line feed and carriage return are allowed.
    return std::ranges::all_of(characters,
                               [](wchar_t character) { return xmlIsCharQ(static_cast<unsigned>(character)); });
}

}  // namespace

bool XmlNodeC::IsElement() const
{
    return m_pNode != nullptr && m_pNode->type == XML_ELEMENT_NODE;
}

StringC XmlNodeC::GetName() const
{
    return m_pNode != nullptr ? StringC(reinterpret_cast<const char*>(m_pNode->name)) : StringC();
}

StringC XmlNodeC::GetText() const
{
    return m_pNode != nullptr ? TakeText(xmlNodeGetContent(m_pNode)) : StringC();
}

// On an element this removes all children, so nodes that were selected below it must not be used
// afterwards. Text that isn't allowed in XML is refused before anything changes.
bool XmlNodeC::SetText(const StringC& text)
{
    if (m_pNode == nullptr || !IsXmlText(text)) {
        return false;
    }
    const std::string bytes = text.ToUtf8();
    if (m_pNode->type == XML_ATTRIBUTE_NODE) {
        // An attribute is set through its element, which takes the text literally. The existing
        // attribute node is reused, so this object remains valid.
        return xmlSetNsProp(m_pNode->parent, m_pNode->ns, m_pNode->name, ToXml(bytes.c_str())) != nullptr;
    }
    // Setting the content would read "&" as the start of an entity, adding doesn't.
    xmlNodeSetContent(m_pNode, nullptr);
    xmlNodeAddContent(m_pNode, ToXml(bytes.c_str()));
    return true;
}

bool XmlNodeC::GetAttribute(const char* name, StringC& value) const
{
    xmlChar* text = IsElement() ? xmlGetProp(m_pNode, ToXml(name)) : nullptr;
    // Null means that the attribute is missing, and value stays as it was; an attribute that is
    // there but empty gives true and an empty text.
    if (text == nullptr) {
        return false;
    }
    value = TakeText(text);
    return true;
}

XmlNodeC XmlNodeC::SelectFirst(const char* xpath) const
{
    const auto nodes = Select(xpath);
    return nodes.empty() ? XmlNodeC() : nodes.front();
}

std::vector<XmlNodeC> XmlNodeC::Select(const char* xpath) const
{
    return m_pNode != nullptr ? SelectNodes(m_pNode, xpath) : std::vector<XmlNodeC>();
}

std::vector<XmlNodeC> SelectNodes(xmlNode* start, const char* xpath)
{
    std::vector<XmlNodeC> nodes;
    const std::unique_ptr<xmlXPathContext, void (*)(xmlXPathContext*)> context(xmlXPathNewContext(start->doc),
                                                                               xmlXPathFreeContext);
    if (context == nullptr) {
        return nodes;
    }
    context->error = [](void*, auto*) {};  // a wrong path selects nothing; no line on the console
    // Relative paths start at this node, while a path that begins with "/" still starts at the
    // document.
    context->node = start;
    // Prefixes that the document declares don't count for XPath. With this one a path can name
    // "xsl:template"; an unregistered prefix makes the path fail.
    xmlXPathRegisterNs(context.get(), ToXml("xsl"), ToXml("http://www.w3.org/1999/XSL/Transform"));

    const std::unique_ptr<xmlXPathObject, void (*)(xmlXPathObject*)> found(xmlXPathEval(ToXml(xpath), context.get()),
                                                                           xmlXPathFreeObject);
    // A path such as "count(a)" gives a number instead of nodes, and that selects nothing either.
    if (found == nullptr || found->type != XPATH_NODESET || found->nodesetval == nullptr) {
        return nodes;
    }
    // The set need not be in document order, and both SelectFirst methods rely on that order.
    xmlXPathNodeSetSort(found->nodesetval);
    for (int i = 0; i < found->nodesetval->nodeNr; ++i) {
        // XPath returns namespace declarations as structures of another kind that are freed
        // together with the result, so pointers to them must not get out.
        if (xmlNode* node = found->nodesetval->nodeTab[i]; node->type != XML_NAMESPACE_DECL) {
            nodes.emplace_back(node);
        }
    }
    return nodes;
}

}  // namespace OS
