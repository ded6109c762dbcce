#pragma once

#include <libxml/tree.h>
#include <chrono>
#include <functional>
#include <string>

namespace OS {

/// The bytes of the result as xsl:output wants them. When false, the error is never empty. The document is asked for in
/// a process of its own, where a large one does no harm.
bool TransformXml(const std::function<xmlDoc*(std::string& error)>& getDocument, xmlDoc* stylesheet,
                  std::chrono::milliseconds patience, const std::function<bool()>& isCancelled, std::string& result,
                  std::string& error);

}  // namespace OS
