#include "PBR_ConfigModel.h"

#include "CPI_Archive.h"
#include "PBR_Tokens.h"

namespace PBR {

AppConfigModel::AppConfigModel()
{
    SetApplicationId(AT_AppId);
    SetConfigurationId(1);
    SetVersion(1);
}

bool AppConfigModel::Read(CPI::ArchiveC& archive)
{
    SettingsT read;
    const bool isWhole = read.Visit([&archive](auto& value) { return archive.Read(value); });
    m_settings = isWhole ? read : SettingsT();
    return isWhole;
}

void AppConfigModel::Write(CPI::ArchiveC& archive)
{
    m_settings.Visit([&archive](const auto& value) { return archive.Write(value); });
}

}  // namespace PBR
