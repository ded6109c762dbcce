#pragma once

namespace PCC {

class AppModel;

/// After the settings were changed: the road or tunnel that points are compared with, or that gives them their
/// chainages, takes what concerns it, and the results drop what no longer holds. False when nothing concerns it.
bool ApplyDesignSettings(AppModel& model);

/// Before sections are cut: who measures a wall beside the road has been proposed its chainages, and would get sections
/// across the road.
void LeaveOutUntriedDesign(AppModel& model);

}  // namespace PCC
