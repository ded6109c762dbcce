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
    const bool isWhole = archive.Read(read.m_dInterval) && archive.Read(read.m_bToleranceCheck) &&
                         archive.Read(read.m_dTolerance) && archive.Read(read.m_bStoreToJob) &&
                         archive.Read(read.m_bTwoFaces) && archive.Read(read.m_bLog) &&
                         archive.Read(read.m_strLogFile) && archive.Read(read.m_bSendMessage) &&
                         archive.Read(read.m_uPort) && archive.Read(read.m_iAffixType) && archive.Read(read.m_strAffix);
    m_settings = isWhole ? read : SettingsT();
    return isWhole;
}

void AppConfigModel::Write(CPI::ArchiveC& archive) const
{
    archive.Write(m_settings.m_dInterval);
    archive.Write(m_settings.m_bToleranceCheck);
    archive.Write(m_settings.m_dTolerance);
    archive.Write(m_settings.m_bStoreToJob);
    archive.Write(m_settings.m_bTwoFaces);
    archive.Write(m_settings.m_bLog);
    archive.Write(m_settings.m_strLogFile);
    archive.Write(m_settings.m_bSendMessage);
    archive.Write(m_settings.m_uPort);
    archive.Write(m_settings.m_iAffixType);
    archive.Write(m_settings.m_strAffix);
}

}  // namespace PBR
