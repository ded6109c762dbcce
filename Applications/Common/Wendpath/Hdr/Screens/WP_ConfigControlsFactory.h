#pragma once

namespace GUI {
class BaseCtrlC;
}

namespace WP {

class ConfigControlsFactoryC {
public:
    /// Explains MI_bForceInitialIntersection; no item.
    static constexpr int INTERSECTION_TEXT = 20;

    /// The control that edits a road setting, with its label, choices and limits. The caller's; null, and reported, for
    /// a setting that has none.
    static GUI::BaseCtrlC* CreateCtrl(int id);
};

}  // namespace WP
