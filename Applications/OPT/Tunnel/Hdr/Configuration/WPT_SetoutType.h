#pragma once

namespace WPT {

/// Kinds of setout on the tunnel's screens, besides WP::SO_CheckProfile.
enum SetoutTypeT { SO_StakeFace = 51, SO_StakeProfile = 52, SO_ScanProfile = 552, SO_Tunnel554 = 554 };

}  // namespace WPT
