#pragma once

#include <libxml/tree.h>
#include <chrono>
#include <functional>
#include <string>

namespace OS {

/// The bytes of the result as xsl:output wants them. When false, the error is never empty.
bool TransformXml(xmlDoc* document, xmlDoc* stylesheet, std::chrono::milliseconds patience,
                  const std::function<bool()>& isCancelled, std::string& result, std::string& error);

}  // namespace OS
