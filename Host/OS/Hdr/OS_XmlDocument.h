#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "OS_XmlNode.h"

#include <chrono>
#include <functional>
#include <memory>
#include <string>
#include <vector>

class ISequentialStream;
struct _xmlDoc;

namespace OS {

/// A parsed document. No network, no entities from outside, bounded depth.
class VELLOR_EXPORT XmlDocumentC {
public:
    XmlDocumentC();
    ~XmlDocumentC();

    XmlDocumentC(const XmlDocumentC&) = delete;
    XmlDocumentC& operator=(const XmlDocumentC&) = delete;

    /// False: not there or not well-formed. Without keepBlanks, texts of white space alone are dropped.
    bool Load(const StringC& path, bool keepBlanks = true);
    /// Only Transform reads it, in a process of its own: the document of a large report takes more memory than there is.
    void SetFile(const StringC& path);
    bool LoadText(const std::string& text);  ///< UTF-8 unless the text declares another encoding
    StringC GetError() const { return m_strError; }

    XmlNodeC GetRoot() const;
    XmlNodeC SelectFirst(const char* xpath) const;
    std::vector<XmlNodeC> Select(const char* xpath) const;

    /// What was not changed stays as it was read, encoding and blanks included; the file is written whole or not at
    /// all.
    bool Save(const StringC& path) const;

    /// XSLT 1.0; bytes and encoding as xsl:output says. The stylesheet may read files beside it, but write none.
    /// False as well when it takes longer than that, or fills the memory. Who waits can be asked several times a second
    /// whether it shall go on.
    bool Transform(const XmlDocumentC& stylesheet, ISequentialStream& output,
                   std::chrono::milliseconds patience = std::chrono::minutes(2),
                   const std::function<bool()>& isCancelled = {});

private:
    bool Parse(const std::string& bytes, const char* url, bool keepBlanks);

    std::unique_ptr<_xmlDoc, void (*)(_xmlDoc*)> m_pDocument;
    StringC m_strFile;  ///< not read yet
    StringC m_strError;
};

}  // namespace OS
