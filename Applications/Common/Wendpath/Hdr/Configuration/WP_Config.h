#pragma once

namespace GUI {
class ControllerC;
}

namespace WP {

class PanelInfoC;
class PanelInfoViewEditC;
class RoadLoaderC;
class SetoutMethodContainerC;

constexpr unsigned RAIL_APPLICATION = 12050;

/// One application of the road library: its methods, its models, its loader.
class ConfigI {
public:
    enum ModelKindT { MK_RoadConfig = 0, MK_ObjectWizard = 1 };

    virtual ~ConfigI() = default;

    virtual RoadLoaderC* GetRoadLoader() = 0;
    virtual unsigned GetApplicationId() const = 0;
    /// Titles of the screens; null when the application has none of its own.
    virtual PanelInfoC* GetPanelInfo() { return nullptr; }
    /// Texts and pages of the screens for road data; null when the application has none of its own.
    virtual PanelInfoViewEditC* GetLayerTerms() { return nullptr; }
    virtual SetoutMethodContainerC* GetSetoutMethodContainer() = 0;
    /// Number in the model manager.
    virtual unsigned GetModelId(ModelKindT kind) const = 0;
    /// A new one for the caller, or null.
    /// @param options those of BaseConfigControllerC
    virtual GUI::ControllerC* CreateConfigurationController(int options) = 0;
    virtual bool HasSetoutType(int setoutType) const = 0;
    virtual GUI::ControllerC* CreateDefine2ndController() { return nullptr; }
    virtual GUI::ControllerC* CreateDefineController() { return nullptr; }
    virtual GUI::ControllerC* CreateDefineLineSegmentController(bool) { return nullptr; }
    virtual bool IsDefineWorkPanelAvailable() const { return true; }
};

}  // namespace WP
