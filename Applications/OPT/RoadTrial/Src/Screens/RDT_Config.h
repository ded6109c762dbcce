#pragma once

#include "WP_Config.h"
#include "WP_PanelInfo.h"
#include "WP_RoadLoader.h"
#include "WP_SetoutMethodContainer.h"

namespace RDT {

class MethodsC : public WP::SetoutMethodContainerC {
public:
    MethodsC();
};

/// The road library as this application uses it.
class ConfigC : public WP::ConfigI {
public:
    /// Makes it active, with all models that belong to it, and takes them away again.
    static void Open();
    static void Close();

    WP::RoadLoaderC* GetRoadLoader() override { return &m_loader; }
    unsigned GetApplicationId() const override;
    WP::PanelInfoC* GetPanelInfo() override { return &m_titles; }
    WP::SetoutMethodContainerC* GetSetoutMethodContainer() override { return &m_methods; }
    unsigned GetModelId(ModelKindT kind) const override;
    GUI::ControllerC* CreateConfigurationController(int options) override;
    bool HasSetoutType(int setoutType) const override;

private:
    WP::RoadLoaderC m_loader;
    WP::PanelInfoC m_titles;
    MethodsC m_methods;
};

}  // namespace RDT
