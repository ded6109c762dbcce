/*
 * Declares the XPath search that single nodes and whole documents have in common.
 */
#pragma once

#include "OS_XmlNode.h"

#include <libxml/tree.h>
#include <vector>

namespace OS {

// The start must not be null, as its document is needed for the search.
std::vector<XmlNodeC> SelectNodes(xmlNode* start, const char* xpath);

}  // namespace OS
