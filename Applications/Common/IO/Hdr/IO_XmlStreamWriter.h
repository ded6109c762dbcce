#pragma once

#include "IO_StreamWriter.h"

#include <string>
#include <vector>

namespace IO {

/// Writes an XML document in one forward pass: UTF-8 with a byte-order mark, no indentation. Elements that are still
/// open end by themselves with Close. Attributes belong right behind StartElement.
class XmlStreamWriterC : public StreamWriterC {
public:
    /// Creates the file.
    explicit XmlStreamWriterC(const StringC& path);
    ~XmlStreamWriterC() override;

    void Close() override;

    XmlStreamWriterC& WriteDeclaration();
    XmlStreamWriterC& StartElement(const char* name);
    XmlStreamWriterC& WriteAttribute(const char* name, unsigned value);
    XmlStreamWriterC& WriteAttribute(const char* name, int value);
    XmlStreamWriterC& WriteAttribute(const char* name, double value, int decimals = 6);
    XmlStreamWriterC& WriteAttribute(const char* name, bool value);
    XmlStreamWriterC& WriteAttribute(const char* name, const char* value);  ///< ISO 8859-1
    XmlStreamWriterC& WriteAttribute(const char* name, const wchar_t* value);
    XmlStreamWriterC& WriteText(const wchar_t* text);
    XmlStreamWriterC& EndElement();
    void EndAllElements();

    virtual XmlStreamWriterC& Write(const wchar_t* text);
    virtual XmlStreamWriterC& Write(const char* text);

    /// Ends an element without content with " />", as old browsers want it of HTML pages; at first with "/>".
    void SetBlankBeforeEnd(bool on) { m_bBlankBeforeEnd = on; }

private:
    enum class ElementT {
        None,     ///< the present one has ended
        TagOpen,  ///< attributes may follow
        Content,  ///< text was written
    };
    void BeginAttribute(const char* name);
    void WriteEndTag(const std::string& name);
    template <class CharT>
    void WriteEscaped(const CharT* text);

    std::vector<std::string> m_parents;  ///< elements around the present one
    std::string m_strElement;
    ElementT m_state = ElementT::None;
    bool m_bBlankBeforeEnd = false;
};

}  // namespace IO
