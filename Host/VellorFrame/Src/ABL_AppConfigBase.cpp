/*
 * Loads and stores settings through an archive found by application and configuration id. When no
 * archive can be loaded, LoadFromArchive gets null and Load still returns true.
 */
#include "ABL_AppConfigBase.h"

#include "CPI_ConfigSetArchive.h"

namespace ABL {

bool AppConfigBaseC::Load()
{
    CPI::ConfigSetArchiveC archive(static_cast<int>(m_uApplicationId), static_cast<int>(m_uConfigurationId));
    LoadFromArchive(m_uConfigurationId, archive.Load() ? &archive : nullptr);
    return true;
}

bool AppConfigBaseC::Store()
{
    CPI::ConfigSetArchiveC archive(static_cast<int>(m_uApplicationId), static_cast<int>(m_uConfigurationId));
    if (!archive.SetVersionNumber(m_uVersion)) {
        return false;
    }
    StoreToArchive(m_uConfigurationId, &archive);
    return archive.Store();
}

}  // namespace ABL
