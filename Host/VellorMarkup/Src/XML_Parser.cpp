/*
 * Loads a document and turns its nodes into handlers, choosing a factory by element name each time
 * a node is reached. A change of the registered names thus affects the handlers made after it.
 */
#include "XML_Parser.h"

#include "API_HostTexts.h"
#include "API_Log.h"

namespace XML {

void ParserC::SetFactory(const char* elementName, FactoryT factory)
{
    if (factory) {
        m_factories[elementName] = std::move(factory);
    } else {
        m_factories.erase(elementName);
    }
}

RGCRefC<DocObjectC> ParserC::Parse()
{
    // Handlers process their children by recursion, so depth is stack.
    const bool isLoaded = m_document.Load(m_strPath);
    // Matches an element with 100 ancestors, so 100 levels pass and the 101st is refused.
    if (!isLoaded || !m_document.SelectFirst("//*[count(ancestor::*) = 100]").IsNull()) {
        API::Log(nullptr, 6, "%s: %s", m_strPath, isLoaded ? StringC(L"nested too deep") : m_document.GetError());
        m_strError.Format(StringC(0, HT_FileDamaged), m_strPath);
        return {};
    }
    return MakeHandler(m_document.GetRoot());
}

RGCRefC<DocObjectC> ParserC::MakeHandler(const OS::XmlNodeC& node)
{
    const auto registered = m_factories.find(node.GetName().ToUtf8());
    const FactoryT& factory = registered != m_factories.end() ? registered->second : m_defaultFactory;
    const RGCRefC<AnyXMLDocObjectC> handler = factory ? factory() : new AnyXMLDocObjectC;
    // A factory may return null. The node is then not read, and a loop over GetNextChild takes the
    // null for the end.
    if (!handler.IsNull()) {
        handler->Read(*this, node);
    }
    return handler;
}

}  // namespace XML
