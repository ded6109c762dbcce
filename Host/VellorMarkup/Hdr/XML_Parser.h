#pragma once

#include "OS_XmlDocument.h"
#include "XML_DocObject.h"

#include <functional>

namespace XML {

/// Reads a file through handlers. They are made one by one while the tree is walked, so a handler can register what the
/// names of its children mean, and withdraw it at its end.
class VELLOR_EXPORT ParserC {
public:
    using FactoryT = std::function<AnyXMLDocObjectC*()>;

    explicit ParserC(const StringC& path) : m_strPath(path) {}

    void SetFactory(const char* elementName, FactoryT factory);  ///< an empty one withdraws the name
    void SetDefaultFactory(FactoryT factory) { m_defaultFactory = std::move(factory); }

    /// The root's handler; null when the file is missing, malformed or nested deeper than 100 elements.
    RGCRefC<DocObjectC> Parse();
    StringC GetError() const { return m_strError; }  ///< a sentence for the user, after a Parse that gave null

private:
    friend class AnyXMLDocObjectC;
    RGCRefC<DocObjectC> MakeHandler(const OS::XmlNodeC& node);

    StringC m_strPath;
    StringC m_strError;
    OS::XmlDocumentC m_document;
    std::map<std::string, FactoryT> m_factories;
    FactoryT m_defaultFactory;
};

}  // namespace XML
