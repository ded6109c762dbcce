/*
 * Parses XML from memory with libxml2 under the same rules for documents, stylesheets and the
 * files that stylesheets load. Each call makes its own parser context and replaces its entity
 * handler before reading starts, so the rule about external entities holds from the first byte.
 * The caller owns the resulting tree.
 */
#include "OS_XmlParser.h"

#include <libxml/SAX2.h>
#include <libxml/parser.h>
#include <limits>

namespace OS {
namespace {

/// Entities whose text lies in another file stay unknown.
void DeclareEntity(void* parser, const xmlChar* name, int type, const xmlChar* publicId, const xmlChar* systemId,
                   xmlChar* content)
{
    // Other entities go on to the library's usual handler. An external one is never declared, so a
    // reference to it has no file to load.
    if (type != XML_EXTERNAL_GENERAL_PARSED_ENTITY && type != XML_EXTERNAL_PARAMETER_ENTITY) {
        xmlSAX2EntityDecl(parser, name, type, publicId, systemId, content);
    }
}

}  // namespace

XmlDocT ParseXml(const std::string& bytes, const char* url, int options, xmlDict* dictionary, std::string& error)
{
    XmlDocT document(nullptr, xmlFreeDoc);
    const std::unique_ptr<xmlParserCtxt, void (*)(xmlParserCtxt*)> parser(xmlNewParserCtxt(), xmlFreeParserCtxt);
    // The parser takes the length as an int, which a larger size would overflow.
    if (parser == nullptr || bytes.size() > static_cast<std::size_t>(std::numeric_limits<int>::max())) {
        error = "too large";
        return document;
    }
    parser->sax->entityDecl = DeclareEntity;
    // The context holds one reference to its dictionary and releases it at its end. So its own is
    // given back, and the caller's is counted once more. XSLT compares names by pointer, which
    // needs trees with a common dictionary.
    if (dictionary != nullptr) {
        xmlDictFree(parser->dict);
        parser->dict = dictionary;
        xmlDictReference(dictionary);
    }
    // Entities are replaced while parsing, because only the parser watches how much they grow.
    document.reset(
        xmlCtxtReadMemory(parser.get(), bytes.data(), static_cast<int>(bytes.size()), url, nullptr,
                          options | XML_PARSE_NOENT | XML_PARSE_NONET | XML_PARSE_NOERROR | XML_PARSE_NOWARNING));
    // Only a failure touches the error text; after success it is as the caller left it.
    if (document == nullptr) {
        const xmlError* last = xmlCtxtGetLastError(parser.get());
        error = last != nullptr && last->message != nullptr
                    ? "line " + std::to_string(last->line) + ": " + last->message
                    : "not well-formed";
    }
    return document;
}

}  // namespace OS
