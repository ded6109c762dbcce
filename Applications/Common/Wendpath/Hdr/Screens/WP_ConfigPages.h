/*
 * Defines the road settings pages as thin dialogs: each hands a list of setting ids, its page id
 * and a help id to one shared base constructor. RoadConfigControllerC::CreateDlg picks a page by
 * these ids.
 */
#pragma once

#include "GUI_StandardDialog.h"
#include "WP_ConfiguratorControls.h"

namespace WP {

/// Ids of the configuration pages.
enum ConfigDialogT {
    // The values have gaps (7, then 9 to 72), so they can't serve as indexes or a loop range.
    DLG_RC_Graphics = 2,
    DLG_RC_Design = 3,
    DLG_RC_Heights = 4,
    DLG_RC_QualityControl = 5,
    DLG_RC_OPT = 6,
    DLG_RC_Info = 8,
    DLG_RC_General = 73,
};

/// Page of settings, all in one block; the configuration screen fills and stores them.
class BaseConfigDialogC : public GUI::StandardDialogC {
protected:
    // Pages pass a temporary list that dies once this constructor returns, so keep a copy, never
    // the reference.
    BaseConfigDialogC(const ConfiguratorControlsC& controls, int id, int helpId);
};

class GeneralPageDialogC : public BaseConfigDialogC {
public:
    GeneralPageDialogC() : BaseConfigDialogC(RoadConfigGeneralControlsC(), DLG_RC_General, 484) {}
};

class GraphicsPageDialogC : public BaseConfigDialogC {
public:
    GraphicsPageDialogC() : BaseConfigDialogC(RoadConfigGraphicsControlsC(), DLG_RC_Graphics, 478) {}
};

class QualityPageDialogC : public BaseConfigDialogC {
public:
    QualityPageDialogC() : BaseConfigDialogC(RoadConfigQualityControlsC(), DLG_RC_QualityControl, 482) {}
};

class HeightsPageDialogC : public BaseConfigDialogC {
public:
    HeightsPageDialogC() : BaseConfigDialogC(RoadConfigHeightsControlsC(), DLG_RC_Heights, -1) {}
};

// Its list depends on an argument: options 1 adds the chainage along chords, 0 leaves it out.
class DesignPageDialogC : public BaseConfigDialogC {
public:
    /// @param options as of RoadConfigDesignControlsC
    explicit DesignPageDialogC(unsigned options);
};

class OptPageDialogC : public BaseConfigDialogC {
public:
    OptPageDialogC() : BaseConfigDialogC(RoadConfigOptControlsC(), DLG_RC_OPT, 484) {}
};

}  // namespace WP
