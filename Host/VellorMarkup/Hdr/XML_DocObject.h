#pragma once

#include "API_String.h"
#include "OS_XmlNode.h"
#include "XML_Reference.h"

#include <cstddef>
#include <map>
#include <string>
#include <vector>

namespace XML {

class ParserC;
class WriterC;

/// Handler of an element.
class VELLOR_EXPORT DocObjectC : public RGCRefCntC {};
class VELLOR_EXPORT XMLDocObjectC : public DocObjectC {};

/// An element, read or to be written. Applications derive a class for each kind of element.
class VELLOR_EXPORT AnyXMLDocObjectC : public XMLDocObjectC {
public:
    void SetName(const StringC& name) { m_strName = name; }
    StringC GetName() const { return m_strName; }
    void SetAttribute(const char* name, const StringC& value) { m_attributes[name] = value; }
    StringC GetAttribute(const char* name) const;  ///< empty when absent
    void SetText(const StringC& text) { m_strText = text; }
    StringC GetText() const { return m_strText; }  ///< without that of its children and without white space around it

    ParserC* GetParser() const { return m_pParser; }  ///< that made this handler; null for an object made by hand

    /// The child elements in their order, each a new handler from the factory that its name has at that moment; null
    /// after the last. The parser must still be there.
    RGCRefC<DocObjectC> GetFirstChild();
    RGCRefC<DocObjectC> GetNextChild();

    virtual void AddChild(const RGCRefC<DocObjectC>& child) { m_children.push_back(child); }  ///< to be written
    void Write(WriterC& writer) const;  ///< this element, then its children

private:
    friend class ParserC;
    void Read(ParserC& parser, const OS::XmlNodeC& node);

    StringC m_strName;
    StringC m_strText;
    std::map<std::string, StringC> m_attributes;
    std::vector<RGCRefC<DocObjectC>> m_children;

    ParserC* m_pParser = nullptr;
    std::vector<OS::XmlNodeC> m_childNodes;
    std::size_t m_uNextChild = 0;
};

}  // namespace XML
