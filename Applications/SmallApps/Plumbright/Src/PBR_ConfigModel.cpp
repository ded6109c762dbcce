/*
 * Keeps the settings as one record; Read and Write hand over the same structure, so both follow
 * one layout.
 */
#include "PBR_ConfigModel.h"

#include "CPI_Record.h"
#include "PBR_Tokens.h"

namespace PBR {

AppConfigModel::AppConfigModel()
{
    SetApplicationId(AT_AppId);
    // ConfigControllerC compares with this number.
    SetConfigurationId(1);
    SetVersion(1);
}

void AppConfigModel::Read(CPI::ArchiveC& archive)
{
    CPI::ReadRecord(archive, m_settings);
}

void AppConfigModel::Write(CPI::ArchiveC& archive) const
{
    CPI::WriteRecord(archive, m_settings);
}

}  // namespace PBR
