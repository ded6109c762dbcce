/*
 * Turns a report into a file by writing it as XML to a work file and running the stylesheet over
 * that. Small sets, and stylesheets that need all measurements together, go through in one pass.
 * With "one by one" a longer set is cut into parts, whose results are joined in a new file that
 * replaces the target at the end. The extent set in the constructor decides between the two ways.
 */
#include "FWT_StyledReport.h"

#include "ABL_AppSystemInfo.h"
#include "API_File.h"
#include "API_Log.h"
#include "FWT_Texts.h"
#include "GUIEx_Progress.h"
#include "IO_File.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "OS_Apart.h"

#include <unistd.h>

#include <cstdio>
#include <fstream>
#include <iterator>

namespace FWT {
namespace {

constexpr unsigned long long PART = 50000;  // measurements, 200 MB as a document

/// Adds the file to the other one, and deletes it.
bool Append(const StringC& partPath, std::FILE* whole)
{
    std::ifstream part(IO::Path::ToFilesystemPath(partPath), std::ios::binary);
    const std::string bytes{std::istreambuf_iterator<char>(part), {}};
    part.close();
    IO::File::Delete(partPath);
    return std::fwrite(bytes.data(), 1, bytes.size(), whole) == bytes.size();
}

}  // namespace

StyledReport::StyledReport(Report& report, const StringC& stylesheetPath,
                           const IO::XslTransformer::StylesheetInfo& info)
    : m_report(report), m_strStylesheet(stylesheetPath)
{
    // Only the exact word "none" leaves the readings out. An empty entry keeps them.
    m_extent.m_bReadings = info.readings != StringC("none");
    if (info.measurements == StringC("one by one")) {
        m_extent.m_uEnd = PART;
    } else {
        // A negative number becomes 0.
        m_extent.m_iMost = std::max(0, static_cast<int>(API::ParseNumber(info.measurements.ToUtf8().c_str())));
    }
}

// The name is fixed, so there is one work file at a time: each pass writes it anew and deletes it
// after the transformation.
StringC StyledReport::GetWorkPath()
{
    return IO::Path::Combine(IO::Utils::ComposePath(ABL::AppSystemInfoC::eSystemMemory, IO::F_Data),
                             "_$_$_XML_$_$_.tmp");
}

unsigned long long StyledReport::GetMostAtATime() const
{
    constexpr unsigned long long perMeasurement = 4200;
    constexpr unsigned long long perReading = 3800;
    // A room of 400000000 gives 95238 measurements without readings, and 50000 with them, at 8000
    // each.
    return OS::GetRoomApart() / (perMeasurement + (m_extent.m_bReadings ? perReading : 0));
}

bool StyledReport::Write(const StringC& path, GUIEx::ProgressI& progress)
{
    // Exactly 50000 measurements still go in one pass; 50001 make two parts.
    if (m_report.CountMeasurements() > m_extent.m_uEnd) {
        return WriteParts(path, progress);
    }
    ReportExtentT whole = m_extent;
    // The end is opened because damaged measurements aren't counted and would otherwise be cut
    // off.
    whole.m_uEnd = ReportExtentT().m_uEnd;
    return WritePart(path, progress, whole);
}

bool StyledReport::WritePart(const StringC& path, GUIEx::ProgressI& progress, const ReportExtentT& extent)
{
    const StringC xmlPath = GetWorkPath();
    // Cleared first, so that an error left from an earlier part isn't taken for the reason when
    // writing the XML fails.
    m_strError = StringC();
    if (!m_report.Write(xmlPath, progress, extent)) {
        return false;
    }
    IO::XslTransformer transformer;
    transformer.Transform(xmlPath, m_strStylesheet, path, [&progress] { return progress.IsCanceled(); });
    // Deleted before the result is looked at, so it goes after a failed transformation as well.
    IO::File::Delete(xmlPath);
    m_strError = transformer.GetError();
    if (!m_strError.IsEmpty()) {
        API::Log(LOG, 6, "xslt error: %S", m_strError);
    }
    return m_strError.IsEmpty();
}

/// What the stylesheet makes of each part stands one behind the other.
bool StyledReport::WriteParts(const StringC& path, GUIEx::ProgressI& progress)
{
    const std::filesystem::path target = IO::Path::ToFilesystemPath(path);
    // What a killed program was writing goes at the next start, by this name.
    const StringC wholePath((target.parent_path() / (".new-" + std::to_string(getpid()) + "-parts")).string());
    const StringC partPath = GetWorkPath() + ".part";
    // Open until the end: another card that is put in meanwhile would get only the later parts.
    std::FILE* const whole = API::OpenFile(wholePath, "wb");
    const unsigned long long count = m_report.CountMeasurements();
    ReportExtentT extent = m_extent;
    bool isWritten = whole != nullptr;
    // With 120000 measurements the parts run from 0 to 50000, from 50000 to 100000, and from
    // 100000 to the open end. The end of one part is the first of the next, so none is written
    // twice.
    while (isWritten && extent.m_uFirst < count) {
        if (extent.m_uEnd >= count) {
            extent.m_uEnd = ReportExtentT().m_uEnd;  // with damaged ones, which aren't counted
        }
        isWritten = WritePart(partPath, progress, extent) && Append(partPath, whole);
        extent.m_uFirst = extent.m_uEnd;
        extent.m_uEnd += PART;
    }
    // Closing stands before isWritten so that the file is closed after a failed part too. The
    // target is replaced only when all parts were written and the closing succeeded.
    isWritten = whole != nullptr && API::CloseWritten(whole) && isWritten &&
                API::PutInPlace(IO::Path::ToFilesystemPath(wholePath), target);
    if (!isWritten) {
        IO::File::Delete(wholePath);
    }
    return isWritten;
}

}  // namespace FWT
