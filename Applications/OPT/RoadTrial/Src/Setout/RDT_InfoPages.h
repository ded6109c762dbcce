#pragma once

namespace WP {
class InfoPageConfigC;
class MenuConfigC;
}  // namespace WP

namespace RDT {

// New ones, for the methods.

/// The values that the information page of a stakeout offers.
WP::InfoPageConfigC* MakeStakeInfoPage(int setoutType, int nameToken);
WP::MenuConfigC* MakeStakeMenu();

}  // namespace RDT
