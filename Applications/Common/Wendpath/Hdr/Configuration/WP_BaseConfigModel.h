#pragma once

#include "ABL_AppConfigModel.h"
#include "OBS_Command.h"
#include "OBS_Observer.h"

namespace CPI {
class ConfigSetArchiveC;
}

namespace WP {

/// Settings of the road library. They follow the configuration set that the user chooses.
class BaseConfigModelC : public OBS::CommandC, public ABL::AppConfigModelC {
public:
    BaseConfigModelC();

    /// What is stored, or the defaults when nothing is.
    virtual bool LoadConfigData();
    virtual void Init() {}  ///< the defaults

protected:
    virtual bool Load(CPI::ConfigSetArchiveC* archive) = 0;

private:
    void OnConfigSetChanged(int, int code);

    OBS::ObserverC m_configSetObserver;
};

}  // namespace WP
