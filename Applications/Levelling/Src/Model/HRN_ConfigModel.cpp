#include "HRN_ConfigModel.h"

#include "CPI_Archive.h"
#include "HRN_Texts.h"

namespace HRN {

ConfigModelC::ConfigModelC()
{
    SetApplicationId(APPLICATION_ID);
    SetConfigurationId(1);
    SetVersion(2);
    SetTitle(Text(TX_Name));
}

void ConfigModelC::Read(CPI::ArchiveC& archive)
{
    ConfigSettingsC read;
    const bool isWhole = read.Visit([&archive](auto& value) { return archive.Read(value); });
    m_settings = isWhole ? read : ConfigSettingsC();
}

void ConfigModelC::Write(CPI::ArchiveC& archive) const
{
    ConfigSettingsC(m_settings).Visit([&archive](const auto& value) { return archive.Write(value); });
}

}  // namespace HRN
