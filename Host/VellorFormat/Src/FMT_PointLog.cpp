/*
 * Appends points to a log file when the settings ask for one. AddToLog collects the names of the
 * points and calls Write, which reads the layout, lays out all points in memory and appends them
 * in a single call. A failure travels back as a sentence, and an empty one means success. AddToLog
 * joins that reason with the names into the message for the user.
 */
#include "FMT_PointLog.h"

#include "ABL_AppConfigModel.h"
#include "ABL_AppSystemInfo.h"
#include "API_File.h"
#include "API_HostTexts.h"
#include "CPI_Sensor.h"
#include "CVT_Converter.h"
#include "FMT_Layout.h"
#include "FMT_PointText.h"
#include "GUI_Format.h"
#include "ODM_DbError.h"
#include "ODM_DbTechnicalPoint.h"

namespace FMT {
namespace {

// The log goes on when the user changes the units.
constexpr const char* PLAIN = "[Point]\n{Id},{Easting},{Northing},{Height},{Code},{Date},{Time},{Unit}\n";

/// The settings know its name alone.
StringC FindFormat(const StringC& name)
{
    StringC folder;
    std::error_code unreadable;
    // The first device that has the format file wins, so the order of Devices decides between two
    // files of the same name. A folder that cannot be read counts as one without the file.
    for (const unsigned device : CPI::SensorC::Devices) {
        if (CPI::Sensor()->GetPath(device, CPI::SensorC::ftFormats, folder) == CPI::RC_OK &&
            std::filesystem::exists(API::ToSystemPath(folder + name), unreadable)) {
            return folder + name;
        }
    }
    // With the bare name, the message from Load can still say which format was not opened.
    return name;
}

StringC GetLogPath(const ABL::AppConfigModelC& settings)
{
    StringC path;
    CPI::Sensor()->GetPath(ABL::AppSystemInfoC::GetDefaultDevice(), CPI::SensorC::ftUserAscii, path);
    path += settings.GetLogFile().IsEmpty() ? StringC("Points") : settings.GetLogFile();
    // "Day 24.12" has a point, but no ending.
    const std::wstring ending = API::ToSystemPath(path).extension().wstring();
    // The ending includes its point, so its first letter is at 1. "Pegs.csv" stays as it is; "Day
    // 24.12" has the ending ".12", which starts with a digit, and becomes "Day 24.12.txt".
    return ending.size() > 1 && std::iswalpha(ending[1]) ? path : path + ".txt";
}

/// Empty when all is written, else the reason.
StringC Write(const ABL::AppConfigModelC& settings, const std::vector<ODM::DbTechnicalPointRefC>& points)
{
    LayoutC layout;
    StringC error;
    const StringC format = settings.GetLogFormat();
    if (!(format.IsEmpty() ? layout.Read(PLAIN, format, error) : layout.Load(FindFormat(format), error))) {
        return error;
    }
    std::string lines;
    const CVT::ConverterC toGrid;
    for (const ODM::DbTechnicalPointRefC& point : points) {
        AppendPoint(lines, layout, *point, &toGrid);
    }
    const StringC path = GetLogPath(settings);
    // The beginning is passed apart from the lines, because it belongs at the head of the file and
    // not before each batch of points.
    if (!API::AppendToFile(path, lines, layout.GetBeginning())) {
        return GUI::FormatText(0, HT_NotWritten, StringC(API::ToSystemPath(path).filename().wstring()));
    }
    return {};
}

StringC GetNames(const std::vector<ODM::DbTechnicalPointRefC>& points)
{
    StringC names;
    for (const ODM::DbTechnicalPointRefC& point : points) {
        names += (names.IsEmpty() ? L"" : L", ") + point->GetName();
    }
    return names;
}

}  // namespace

bool AddToLog(const ABL::AppConfigModelC& settings, const std::vector<ODM::DbTechnicalPointRefC>& points,
              StringC& error)
{
    if (!settings.GetLogOn()) {
        return true;
    }
    StringC names, reason;
    try {
        // Collected before writing, so that an error raised in Write still finds the names for the
        // message.
        names = GetNames(points);
        reason = Write(settings, points);
    } catch (const ODM::DbErrorC& failure) {
        reason = StringC(failure.what());
    }
    if (!reason.IsEmpty()) {
        error = GUI::FormatText(0, HT_NotLogged, names, reason);
    }
    return reason.IsEmpty();
}

}  // namespace FMT
