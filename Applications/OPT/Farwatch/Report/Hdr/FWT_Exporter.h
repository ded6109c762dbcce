#pragma once

#include "API_String.h"

#include <memory>
#include <optional>
#include <string>

namespace ABL {
class DMPointFilterSettingC;
}
namespace GUIEx {
class ProgressI;
}

namespace FWT {

class PositionSet;

/// Files that leave the instrument. What fails gives false and a line in the log, except where a user is told.
class Exporter {
public:
    /// Of a new file: time and job.
    static StringC MakeFileName();
    /// What the folder of the users' formats lacks of the application's own. Those that nobody has changed are renewed
    /// when the application starts.
    static bool CopyFormatFile();

    /// The station, and what the last cycle measured, as a table.
    static std::string MakeSetText(const std::shared_ptr<PositionSet>& set);
    /// All monitoring sets of the job, as the office's monitoring software reads them.
    static bool ExportSetXml(const StringC& path, GUIEx::ProgressI& progress);
    /// The job's points, laid out by a format file: how many. Nothing when it failed, which the user is told.
    static std::optional<int> Export(const StringC& formatPath, const StringC& path,
                                     const ABL::DMPointFilterSettingC& filter);
};

}  // namespace FWT
