/*
 * Writes XML elements straight to a file and keeps just enough state to end them properly. m_state
 * says how far the current element has come, m_strElement holds its name, and m_parents holds the
 * enclosing ones, outermost first. A start tag stays open until a child, a text or EndElement
 * closes it, so attributes have to come directly after StartElement. Attribute values and texts go
 * through WriteEscaped, while Write puts out markup as it is.
 */
#include "IO_XmlStreamWriter.h"

#include "API_Assert.h"
#include "IO_IOException.h"
#include "OS_EscapeXml.h"

#include <charconv>

namespace IO {

XmlStreamWriterC::XmlStreamWriterC(const StringC& path) : StreamWriterC(path)
{
    Open();
}

XmlStreamWriterC::~XmlStreamWriterC()
{
    // An exception must not leave a destructor. The IsOpen check keeps a writer that was closed
    // before from writing end tags again.
    try {
        if (IsOpen()) {
            XmlStreamWriterC::Close();
        }
    } catch (const IOException&) {
        // Who wants to know calls Close.
    }
}

void XmlStreamWriterC::Close()
{
    // The end tags have to go out while the file is still open.
    EndAllElements();
    StreamWriterC::Close();
}

XmlStreamWriterC& XmlStreamWriterC::Write(const wchar_t* text)
{
    WriteWide(text);
    return *this;
}

XmlStreamWriterC& XmlStreamWriterC::Write(const char* text)
{
    StreamWriterC::Write(text);
    return *this;
}

XmlStreamWriterC& XmlStreamWriterC::WriteDeclaration()
{
    Write("<?xml version=\"1.0\" encoding=\"UTF-8\"?>");
    WriteLine();
    return *this;
}

XmlStreamWriterC& XmlStreamWriterC::StartElement(const char* name)
{
    if (m_state == ElementT::TagOpen) {
        Write(">\n");
    }
    // After EndElement the state is None and the parent is already in m_parents. Only an element
    // that is still open itself has to be pushed.
    if (m_state != ElementT::None) {
        m_parents.push_back(m_strElement);
    }
    m_strElement = name;
    m_state = ElementT::TagOpen;
    return Write("<").Write(name);
}

void XmlStreamWriterC::WriteEndTag(const std::string& name)
{
    Write("</").Write(name.c_str()).Write(">\n");
}

XmlStreamWriterC& XmlStreamWriterC::EndElement()
{
    // An element without content ends within its own tag. After a child has ended, the state is
    // None, so the end tag belongs to the last of m_parents.
    if (m_state == ElementT::TagOpen) {
        Write(m_bBlankBeforeEnd ? " />\n" : "/>\n");
    } else if (m_state == ElementT::Content) {
        WriteEndTag(m_strElement);
    } else if (VERIFY(!m_parents.empty())) {
        WriteEndTag(m_parents.back());
        m_parents.pop_back();
    } else {
        Flush();
    }
    m_state = ElementT::None;
    return *this;
}

void XmlStreamWriterC::EndAllElements()
{
    // Ends, as each round either sets the state to None or takes one parent away.
    while (m_state != ElementT::None || !m_parents.empty()) {
        EndElement();
    }
}

void XmlStreamWriterC::BeginAttribute(const char* name)
{
    VERIFY(m_state == ElementT::TagOpen);
    Write(" ").Write(name).Write("=\"");
}

// Counts from 2^31 on come out negative, and readers take them so.
XmlStreamWriterC& XmlStreamWriterC::WriteAttribute(const char* name, unsigned value)
{
    return WriteAttribute(name, static_cast<int>(value));
}

XmlStreamWriterC& XmlStreamWriterC::WriteAttribute(const char* name, int value)
{
    BeginAttribute(name);
    return Write(std::to_string(value).c_str()).Write("\"");
}

XmlStreamWriterC& XmlStreamWriterC::WriteAttribute(const char* name, double value, int decimals)
{
    // The largest double, which stands for "not set", has 309 digits.
    char digits[400];
    // One char is kept back for the final zero. Sign, 309 digits, point and at most 60 decimals
    // make 371, so the conversion fits.
    const auto end =
        std::to_chars(digits, digits + sizeof digits - 1, value, std::chars_format::fixed, std::clamp(decimals, 0, 60));
    *end.ptr = '\0';
    BeginAttribute(name);
    return Write(digits).Write("\"");
}

XmlStreamWriterC& XmlStreamWriterC::WriteAttribute(const char* name, bool value)
{
    return WriteAttribute(name, value ? "true" : "false");
}

XmlStreamWriterC& XmlStreamWriterC::WriteAttribute(const char* name, const char* value)
{
    BeginAttribute(name);
    WriteEscaped(value);
    return Write("\"");
}

XmlStreamWriterC& XmlStreamWriterC::WriteAttribute(const char* name, const wchar_t* value)
{
    BeginAttribute(name);
    WriteEscaped(value);
    return Write("\"");
}

XmlStreamWriterC& XmlStreamWriterC::WriteText(const wchar_t* text)
{
    // No line break after the bracket, since it would become part of the text. After a child the
    // state stays None, and the end tag then comes from m_parents.
    if (m_state == ElementT::TagOpen) {
        Write(">");
        m_state = ElementT::Content;
    }
    WriteEscaped(text);
    return *this;
}

template <class CharT>
void XmlStreamWriterC::WriteEscaped(const CharT* text)
{
    std::wstring wide;
    for (; *text != 0; ++text) {
        // Without the unsigned step a char above 0x7F could turn negative and widen to a wrong
        // character. Each byte counts as one character: 0xE9 becomes U+00E9.
        wide += static_cast<wchar_t>(static_cast<std::make_unsigned_t<CharT>>(*text));
    }
    Write(OS::EscapeXmlText(StringC(wide).ToUtf8()).c_str());
}

}  // namespace IO
