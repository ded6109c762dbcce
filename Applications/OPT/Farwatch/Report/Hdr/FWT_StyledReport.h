#pragma once

#include "FWT_Report.h"
#include "IO_XslTransformer.h"

namespace FWT {

/// What a stylesheet makes of a report, which may be far longer than the memory is large: a stylesheet says what it
/// needs at a time.
class StyledReport {
public:
    /// Info is what the stylesheet says of itself.
    StyledReport(Report& report, const StringC& stylesheetPath, const IO::XslTransformer::StylesheetInfo& info);

    /// What it needs at a time; of a long report in parts, the first one.
    const ReportExtentT& GetExtent() const { return m_extent; }
    unsigned long long GetMostAtATime() const;  ///< measurements that fit into the memory
    static StringC GetWorkPath();               ///< of a file that is there while it is made

    /// An existing file is replaced by the whole new one or stays. False when cancelled, too.
    bool Write(const StringC& path, GUIEx::ProgressI& progress);
    /// Of the stylesheet, for the user. Empty when job or medium failed.
    const StringC& GetError() const { return m_strError; }

private:
    bool WritePart(const StringC& path, GUIEx::ProgressI& progress, const ReportExtentT& extent);
    bool WriteParts(const StringC& path, GUIEx::ProgressI& progress);

    Report& m_report;
    StringC m_strStylesheet;
    StringC m_strError;
    ReportExtentT m_extent;
};

}  // namespace FWT
