#pragma once

namespace WP {

class PanelInfoViewEditC;

/// Words and pages of the screens for road data: the active application's own, else those of roads.
const PanelInfoViewEditC& GetRoadPages();

}  // namespace WP
