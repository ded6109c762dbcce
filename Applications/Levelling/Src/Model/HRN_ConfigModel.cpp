#include "HRN_ConfigModel.h"

#include "CPI_Archive.h"
#include "HRN_Texts.h"

namespace HRN {

ConfigModelC::ConfigModelC()
{
    SetApplicationId(APPLICATION_ID);
    SetConfigurationId(1);
    SetVersion(2);
    SetTitle(Text(1));
}

void ConfigModelC::Read(CPI::ArchiveC& archive)
{
    ConfigSettingsC read;
    const bool isWhole = archive.Read(read.m_bAutoTurningFace) && archive.Read(read.m_bDisplayPointIds) &&
                         archive.Read(read.m_bPromptForForesightCode) &&
                         archive.Read(read.m_bPromptForIntermediateSightCode) &&
                         archive.Read(read.m_strStationIdPrefix) && archive.Read(read.m_bCheckHeightDifference) &&
                         archive.Read(read.m_dHeightDifferenceLimit);
    m_settings = isWhole ? read : ConfigSettingsC();
}

void ConfigModelC::Write(CPI::ArchiveC& archive) const
{
    archive.Write(m_settings.m_bAutoTurningFace);
    archive.Write(m_settings.m_bDisplayPointIds);
    archive.Write(m_settings.m_bPromptForForesightCode);
    archive.Write(m_settings.m_bPromptForIntermediateSightCode);
    archive.Write(m_settings.m_strStationIdPrefix);
    archive.Write(m_settings.m_bCheckHeightDifference);
    archive.Write(m_settings.m_dHeightDifferenceLimit);
}

}  // namespace HRN
