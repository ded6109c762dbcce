/*
 * Turns results into rows of comma-separated text and appends them to a log file in the data
 * folder of the default device. FormatRow builds a row without touching the file, which lets the
 * same text go to the interface as well. ResultLog finds the file, remembers its path and stops
 * writing once it has been disabled.
 */
#include "PBR_ResultLog.h"

#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "API_File.h"
#include "CPI_Sensor.h"
#include "GMAT_Angle.h"
#include "GMAT_DateTime.h"
#include "GMP_Undefined.h"
#include "IO_File.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "PBR_Deviation.h"

namespace PBR {
namespace {

// The fourteen columns must match FormatRow in number and order. Its format has thirteen fields,
// the last of which is the text from FormatTime that holds both date and time.
constexpr const char* ROW_HEADER =
    "StationID,PointID,DeltaX,DeltaY,DeltaZ,Face,Hz Angle,Vt Angle,Slope Distance,Compensator Cross,"
    "Compensator Length,Tilting Axis Error,Date,Time";

const char* GetFaceText(int face)
{
    switch (face) {
        case SDI::OPTMeasDataC::FK_Face1:
            return "Face1";
        case SDI::OPTMeasDataC::FK_Face2:
            return "Face2";
        case SDI::OPTMeasDataC::FK_Mean:
            return "Mean";
        default:
            VERIFY(!"a face");
            return "";
    }
}

StringC FormatTime(double time)
{
    long year = 0, month = 0, day = 0, hour = 0, minute = 0;
    double second = 0.0;
    GMAT::SplitDateTime(time, year, month, day, hour, minute, second);
    // Tenths are cut and not rounded: 59.97 seconds give 599 and print as 59.9, where rounding
    // would give 60.0 without carrying into the minute.
    const int tenths = static_cast<int>(second * 10.0);
    StringC text;
    text.Format(L"%02d/%02d/%04d,%02d:%02d:%02d.%01d", day, month, year, hour, minute, tenths / 10, tenths % 10);
    return text;
}

}  // namespace

StringC FormatRow(const StringC& stationId, const StringC& pointId, const PrismCalcResult& result,
                  double tiltingAxisError)
{
    constexpr int longestId = 16;
    const SDI::OPTMeasDataC& angles = result.m_angles;
    // The angles, the inclinations and the tilting axis error are held in radians; the row shows
    // them in gon.
    const auto gon = [](double radians) { return GMAT::FromRadians(radians, GMAT::AU_Gon); };
    StringC height;  // empty when the reference point has none
    if (!GMP::IsNAN(result.m_dZ)) {
        height.Format(L"%f", result.m_dZ);
    }
    StringC row;
    row.Format(L"%s,%s,%f,%f,%s,%s,%.5f,%.5f,%.4f,%.5f,%.5f,%.5f,%s", stationId.Left(longestId),
               pointId.Left(longestId), result.m_dX, result.m_dY, height, GetFaceText(angles.GetFaceKind()),
               gon(angles.GetHz()), gon(angles.GetV()), angles.GetSlopeDistance(), gon(angles.GetCrossInclination()),
               gon(angles.GetLengthInclination()), gon(tiltingAxisError), FormatTime(angles.GetTime()));
    return row;
}

const StringC& ResultLog::FindFile(const StringC& fileName)
{
    // As long as the remembered file exists, fileName is not looked at. If the file is gone, the
    // folder and path are made anew.
    if (m_strPath.IsEmpty() || !IO::File::Exists(m_strPath)) {
        const StringC folder = IO::Utils::ComposePath(ABL::AppSystemInfoC::GetDefaultDevice(), IO::F_Data);
        IO::Directory::CreateDirectory(folder);
        m_strPath = IO::Path::Combine(folder, fileName);
        // A name without an extension gets one: plumb becomes plumb.log, while plumb.txt stays as
        // it is.
        if (IO::Path::GetExtension(m_strPath).IsEmpty()) {
            m_strPath += L".log";
        }
    }
    return m_strPath;
}

bool ResultLog::WriteLogRow(const StringC& fileName, const StringC& row)
{
    const std::string lineEnd = "\r\n";
    // A disabled log returns true though nothing is written, so that the caller does not report a
    // row that was left out on purpose.
    if (m_bDisabled || API::AppendToFile(FindFile(fileName), row.ToCodePage() + lineEnd, ROW_HEADER + lineEnd)) {
        return true;
    }
    CloseLog();
    return false;
}

void ResultLog::DisableLog()
{
    m_bDisabled = true;
    CloseLog();
}

bool ResultLog::IsDeviceFull()
{
    constexpr unsigned long long enough = 50 * 1024;
    // Starts at the limit, so that a query which leaves it untouched does not make the device look
    // full. Exactly 51200 free bytes are still enough.
    unsigned long long bytes = enough;
    CPI::Sensor()->GetFreeSpaceOnDevice(ABL::AppSystemInfoC::GetDefaultDevice(), &bytes);
    return bytes < enough;
}

}  // namespace PBR
