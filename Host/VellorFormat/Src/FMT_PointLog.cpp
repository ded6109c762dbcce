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

namespace FMT {
namespace {

// The log goes on when the user changes the units.
constexpr const char* PLAIN = "[Point]\n{Id},{Easting},{Northing},{Height},{Code},{Date},{Time},{Unit}\n";

/// The settings know its name alone.
StringC FindFormat(const StringC& name)
{
    StringC folder;
    std::error_code unreadable;
    for (const unsigned device : CPI::SensorC::Devices) {
        if (CPI::Sensor()->GetPath(device, CPI::SensorC::ftFormats, folder) == CPI::RC_OK &&
            std::filesystem::exists(API::ToSystemPath(folder + name), unreadable)) {
            return folder + name;
        }
    }
    return name;
}

StringC GetLogPath(const ABL::AppConfigModelC& settings)
{
    StringC path;
    CPI::Sensor()->GetPath(ABL::AppSystemInfoC::GetDefaultDevice(), CPI::SensorC::ftUserAscii, path);
    path += settings.GetLogFile().IsEmpty() ? StringC("Points") : settings.GetLogFile();
    return API::ToSystemPath(path).has_extension() ? path : path + ".txt";
}

bool Append(const StringC& path, const std::string& beginning, const std::string& line)
{
    FILE* const file = API::OpenFile(path, "ab");
    if (file == nullptr) {
        return false;
    }
    const long size = std::fseek(file, 0, SEEK_END) == 0 ? std::ftell(file) : -1;
    const std::string text = size == 0 ? beginning + line : line;
    const bool isTaken = std::fwrite(text.data(), 1, text.size(), file) == text.size();
    if (API::CloseWritten(file) && isTaken) {
        return true;
    }
    if (size >= 0) {
        // Half a line would run into the next one.
        std::error_code ignored;
        std::filesystem::resize_file(API::ToSystemPath(path), static_cast<std::uintmax_t>(size), ignored);
    }
    return false;
}

}  // namespace

bool AddToLog(const ABL::AppConfigModelC& settings, const ODM::DbTechnicalPointC& point, StringC& error)
{
    if (!settings.GetLogOn()) {
        return true;
    }
    LayoutC layout;
    const StringC format = settings.GetLogFormat();
    if (!(format.IsEmpty() ? layout.Read(PLAIN, format, error) : layout.Load(FindFormat(format), error))) {
        return false;
    }
    const StringC path = GetLogPath(settings);
    std::string line;
    const CVT::ConverterC toGrid;
    AppendPoint(line, layout, point, &toGrid);
    if (!Append(path, layout.GetBeginning(), line)) {
        error = GUI::FormatText(0, HT_ExportFailed, path);
        return false;
    }
    return true;
}

}  // namespace FMT
