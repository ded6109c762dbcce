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
    std::string line;
    try {
        const CVT::ConverterC toGrid;
        AppendPoint(line, layout, point, &toGrid);
    } catch (const ODM::DbErrorC& failure) {
        error = StringC(failure.what());
        return false;
    }
    const StringC path = GetLogPath(settings);
    if (!API::AppendToFile(path, line, layout.GetBeginning())) {
        error = GUI::FormatText(0, HT_ExportFailed, path);
        return false;
    }
    return true;
}

}  // namespace FMT
