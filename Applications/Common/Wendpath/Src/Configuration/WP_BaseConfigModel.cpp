/*
 * Base of the configuration models kept in config sets, which loads on request and again when the
 * observer reports another set. Without an archive for its ids a model falls back to its defaults,
 * and that counts as loaded.
 */
#include "WP_BaseConfigModel.h"

#include "CPI_ConfigSetArchive.h"
#include "WP_Tokens.h"

namespace WP {

BaseConfigModelC::BaseConfigModelC() : m_configSetObserver(methodToParam(&BaseConfigModelC::OnConfigSetChanged), this)
{
    constexpr unsigned version = 4;
    SetApplicationId(TEXTS);
    SetVersion(version);
    m_configSetObserver.Attach(GetConfigSetSubject());
}

bool BaseConfigModelC::LoadConfigData()
{
    CPI::ConfigSetArchiveC archive(GetApplicationId(), GetConfigurationId());
    if (archive.Load()) {
        SetLoaded(Load(&archive));
    } else {
        // The mask name and the log are no items, so an Init that only sets items would leave them
        // as they were.
        SetDisplayMaskName(StringC());
        ResetLog();
        Init();
        SetLoaded(true);
    }
    return IsLoaded();
}

void BaseConfigModelC::OnConfigSetChanged(int, int code)
{
    constexpr int anotherSet = 0xFFFE;
    if (code == anotherSet) {
        SetLoaded(LoadConfigData());
    }
}

}  // namespace WP
