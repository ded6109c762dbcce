/*
 * Loads the configuration through the controller's model; without a model, or with one that is no
 * BaseConfigModelC, loading fails.
 */
#include "WP_BaseConfigController.h"

#include "WP_BaseConfigModel.h"
#include "WP_Tokens.h"

namespace WP {

BaseConfigControllerC::BaseConfigControllerC(unsigned options) : AppConfigControllerC(TEXTS), m_uOptions(options) {}

bool BaseConfigControllerC::LoadConfigData()
{
    auto* settings = dynamic_cast<BaseConfigModelC*>(GetModel());
    return settings != nullptr && settings->LoadConfigData();
}

}  // namespace WP
