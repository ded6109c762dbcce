#pragma once

#include "GUI_StandardDialog.h"
#include "WP_ConfiguratorControls.h"

namespace GUI {
class BaseCtrlC;
}

namespace WP {

/// Ids of the configuration pages.
enum ConfigDialogT {
    DLG_RC_Graphics = 2,
    DLG_RC_Design = 3,
    DLG_RC_Heights = 4,
    DLG_RC_QualityControl = 5,
    DLG_RC_OPT = 6,
    DLG_RC_Info = 8,
    DLG_RC_General = 73,
};

/// Page of settings; the configuration screen fills and stores them.
class BaseConfigDialogC : public GUI::StandardDialogC {
protected:
    BaseConfigDialogC(const ConfiguratorControlsC& controls, int id, int helpId);

    /// @param oneGroup all controls as one block, in place of the declared ones
    void AddControls(bool oneGroup);
    /// Null for a setting without control.
    virtual GUI::BaseCtrlC* CreateCtrl(int id);

private:
    ConfiguratorControlsC m_oConfiguratorControls;
};

class GeneralPageDialogC : public BaseConfigDialogC {
public:
    GeneralPageDialogC(const ConfiguratorControlsC& controls, bool addControls);
};

class GraphicsPageDialogC : public BaseConfigDialogC {
public:
    GraphicsPageDialogC(const ConfiguratorControlsC& controls, bool addControls);
};

class QualityPageDialogC : public BaseConfigDialogC {
public:
    QualityPageDialogC(const ConfiguratorControlsC& controls, bool addControls);
};

class HeightsPageDialogC : public BaseConfigDialogC {
public:
    HeightsPageDialogC(const ConfiguratorControlsC& controls, bool addControls);
};

class DesignPageDialogC : public BaseConfigDialogC {
public:
    DesignPageDialogC(const ConfiguratorControlsC& controls, bool addControls);
};

class OptPageDialogC : public BaseConfigDialogC {
public:
    OptPageDialogC(const ConfiguratorControlsC& controls, bool addControls);
};

}  // namespace WP
