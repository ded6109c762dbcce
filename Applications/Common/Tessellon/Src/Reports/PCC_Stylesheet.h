#pragma once

#include "API_String.h"

#include <functional>

namespace PCC {

/// What a stylesheet says of itself.
struct XslVariables {
    StringC m_strFileDesc;
    StringC m_strFileExt;     ///< of the files that it makes
    StringC m_strXmlVersion;  ///< of the reports that it reads
    StringC m_strPoints;      ///< "named": those of scans are not listed one by one
};

/// Of the reports that this application writes.
inline constexpr const char* REPORT_NAMESPACE = "urn:Tessellon-3.00";
inline constexpr const char* REPORT_VERSION = "3.00";

// An error leaves its text; without one the text is empty.

XslVariables ReadStylesheetVariables(StringC& error, const StringC& path);
/// The output is complete or not there at all. Meanwhile it asks whether the user has cancelled.
void TransformReportWithXsl(StringC& error, const StringC& xmlPath, const StringC& stylesheetPath,
                            const StringC& outputPath, const std::function<bool()>& isCancelled = {});

/// By its namespace. Throws IO::IOException for a file that can't be read.
bool IsReportStylesheet(const StringC& path);

}  // namespace PCC
