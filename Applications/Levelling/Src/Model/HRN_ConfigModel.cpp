/*
 * Gives the configuration its ids, version and title, and stores m_settings as one record, so Read
 * and Write must agree on its layout.
 */
#include "HRN_ConfigModel.h"

#include "CPI_Record.h"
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
    CPI::ReadRecord(archive, m_settings);
}

void ConfigModelC::Write(CPI::ArchiveC& archive) const
{
    CPI::WriteRecord(archive, m_settings);
}

}  // namespace HRN
