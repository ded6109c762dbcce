#pragma once

#include "API_Export.h"
#include "API_String.h"

#include <vector>

struct _xmlNode;

namespace OS {

/// An element, attribute or text of a document; valid as long as the document.
class VELLOR_EXPORT XmlNodeC {
public:
    XmlNodeC() = default;
    explicit XmlNodeC(_xmlNode* node) : m_pNode(node) {}

    bool IsNull() const { return m_pNode == nullptr; }
    bool IsElement() const;

    StringC GetName() const;  ///< without prefix
    StringC GetText() const;  ///< of the whole content, nothing trimmed
    bool SetText(const StringC& text);
    bool GetAttribute(const char* name, StringC& value) const;  ///< false when there is none

    // Relative to the node, in document order. The prefix xsl means the XSLT namespace whatever the file calls it.
    XmlNodeC SelectFirst(const char* xpath) const;
    std::vector<XmlNodeC> Select(const char* xpath) const;

private:
    _xmlNode* m_pNode = nullptr;
};

}  // namespace OS
