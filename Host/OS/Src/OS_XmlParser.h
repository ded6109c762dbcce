#pragma once

#include <libxml/tree.h>
#include <memory>
#include <string>

namespace OS {

using XmlDocT = std::unique_ptr<xmlDoc, void (*)(xmlDoc*)>;

/// Parses without network and without anything from other files. Null when not well-formed; the error tells why.
XmlDocT ParseXml(const std::string& bytes, const char* url, int options, xmlDict* dictionary, std::string& error);

}  // namespace OS
