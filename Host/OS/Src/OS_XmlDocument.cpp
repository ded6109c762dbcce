/*
 * Holds one libxml2 document and loads, searches, saves and transforms it. Load and LoadText both
 * end in Parse, which replaces the tree and the error text. The nodes given out by GetRoot,
 * SelectFirst and Select point into that tree, so they must not be used after the next load or
 * after SetFile. SetFile only notes a path; the file is read when Transform asks for the document.
 */
#include "OS_XmlDocument.h"

#include "API_File.h"
#include "OS_Stream.h"
#include "OS_XmlParser.h"
#include "OS_XmlSelect.h"
#include "OS_XmlTransform.h"

#include <libxml/parser.h>
#include <libxml/uri.h>
#include <libxml/xmlsave.h>
#include <fstream>
#include <iterator>

namespace OS {

// The deleter is a function pointer, so it has to be given even while there is no document.
XmlDocumentC::XmlDocumentC() : m_pDocument(nullptr, xmlFreeDoc) {}

XmlDocumentC::~XmlDocumentC() = default;

bool XmlDocumentC::Load(const StringC& path, bool keepBlanks)
{
    // Dropped first, so that a failed load doesn't leave the old document behind.
    m_pDocument.reset();
    std::error_code ignored;
    // The address of the document is made from this path, and for a stylesheet it decides which
    // folder other files may be loaded from. So it must not depend on the current folder.
    const auto file = std::filesystem::absolute(API::ToSystemPath(path), ignored);
    std::ifstream stream(file, std::ios::binary);
    const std::string bytes{std::istreambuf_iterator<char>(stream), {}};
    if (!stream.is_open() || bytes.empty()) {
        m_strError.Format("\"%s\" cannot be read", path);
        return false;
    }
    // Characters such as blanks are escaped. The string belongs to the caller and can go after
    // parsing, since the document has its own copy.
    xmlChar* url = xmlPathToURI(reinterpret_cast<const xmlChar*>(file.c_str()));
    const bool loaded = Parse(bytes, reinterpret_cast<const char*>(url), keepBlanks);
    xmlFree(url);
    return loaded;
}

void XmlDocumentC::SetFile(const StringC& path)
{
    m_pDocument.reset();
    m_strFile = path;
}

bool XmlDocumentC::LoadText(const std::string& text)
{
    // Without an address, a stylesheet loaded this way has no folder, so it cannot load other
    // files.
    return Parse(text, nullptr, true);
}

bool XmlDocumentC::Parse(const std::string& bytes, const char* url, bool keepBlanks)
{
    std::string error;
    m_pDocument = ParseXml(bytes, url, keepBlanks ? 0 : XML_PARSE_NOBLANKS, nullptr, error);
    m_strError = StringC(error);
    // The parser's messages end with a line break.
    m_strError.Trim();
    return m_pDocument != nullptr;
}

XmlNodeC XmlDocumentC::GetRoot() const
{
    return XmlNodeC(m_pDocument != nullptr ? xmlDocGetRootElement(m_pDocument.get()) : nullptr);
}

XmlNodeC XmlDocumentC::SelectFirst(const char* xpath) const
{
    const auto nodes = Select(xpath);
    // SelectNodes sorts, so this is the first in document order.
    return nodes.empty() ? XmlNodeC() : nodes.front();
}

std::vector<XmlNodeC> XmlDocumentC::Select(const char* xpath) const
{
    // libxml2 lets a document stand in for a node. Relative paths then start above the root
    // element, so the root has to be named in them.
    return m_pDocument != nullptr ? SelectNodes(reinterpret_cast<xmlNode*>(m_pDocument.get()), xpath)
                                  : std::vector<XmlNodeC>();
}

bool XmlDocumentC::Save(const StringC& path) const
{
    if (m_pDocument == nullptr) {
        return false;
    }
    const auto* declared = reinterpret_cast<const char*>(m_pDocument->encoding);
    // The text is built in memory first, so a failure up to there leaves the file on disk
    // untouched.
    const std::unique_ptr<xmlBuffer, void (*)(xmlBuffer*)> buffer(xmlBufferCreate(), xmlBufferFree);
    xmlSaveCtxt* save = xmlSaveToBuffer(buffer.get(), declared != nullptr ? declared : "UTF-8", 0);
    if (save == nullptr) {
        return false;
    }
    const bool saved = xmlSaveDoc(save, m_pDocument.get()) >= 0;
    // Closing comes first in the chain: it frees the context even when saving has failed, and it
    // flushes the last bytes into the buffer that is read after it.
    return xmlSaveClose(save) >= 0 && saved &&
           API::WriteWholeFile(path, {reinterpret_cast<const char*>(xmlBufferContent(buffer.get())),
                                      static_cast<std::size_t>(xmlBufferLength(buffer.get()))});
}

bool XmlDocumentC::Transform(const XmlDocumentC& stylesheet, ISequentialStream& output,
                             std::chrono::milliseconds patience, const std::function<bool()>& isCancelled)
{
    std::string result;
    std::string error;
    // Loads the file from SetFile only if there is no document yet. On failure it returns null,
    // with the reason in its argument.
    const auto getDocument = [this](std::string& why) {
        if (m_pDocument == nullptr && !Load(m_strFile, false)) {
            why = m_strError.ToUtf8();
        }
        return m_pDocument.get();
    };
    if (stylesheet.m_pDocument == nullptr) {
        error = "no stylesheet";
    } else if (TransformXml(getDocument, stylesheet.m_pDocument.get(), patience, isCancelled, result, error)) {
        std::uint32_t written = 0;
        const auto size = static_cast<std::uint32_t>(result.size());
        // A stream may take fewer bytes than asked without reporting an error, so the count is
        // compared as well. An empty result isn't written at all.
        if (size > 0 && (output.Write(result.data(), size, &written) < 0 || written != size)) {
            error = "The result could not be written completely.";
        }
    }
    m_strError = StringC(error);
    m_strError.Trim();
    return error.empty();
}

}  // namespace OS
