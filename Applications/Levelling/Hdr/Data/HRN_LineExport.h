#pragma once

#include "HRN_Sights.h"
#include "SDI_Version.h"

#include <optional>

namespace GUIEx {
class ProgressI;
}

namespace HRN {

/// The contents of a file.
struct ExportT {
    std::string m_bytes;
    int m_iCount = 0;  ///< rows, or points
};

// Nothing when cancelled, and when the job can't be read: the user is told then.

/// For spreadsheets: the figures of each line, then a row for each sight and each station.
std::optional<ExportT> ExportText(const std::vector<ODM::DbApplicationRefC>& lines,
                                  GUIEx::ProgressI* progress = nullptr);
std::optional<ExportT> ExportLandXml(const std::vector<ODM::DbApplicationRefC>& lines, const SDI::VersionC& version,
                                     GUIEx::ProgressI* progress = nullptr);

}  // namespace HRN
