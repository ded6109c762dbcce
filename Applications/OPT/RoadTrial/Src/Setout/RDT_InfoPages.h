#pragma once

namespace WP {
class InfoPageConfigC;
class MenuConfigC;
}  // namespace WP

namespace RDT {

// New ones, for the methods.

/// The values that the information page of a stakeout offers.
WP::InfoPageConfigC* MakeStakeInfoPage(int setoutType, int nameToken);
WP::InfoPageConfigC* MakeCheckLineInfoPage();
WP::InfoPageConfigC* MakeCheckLayerInfoPage();

/// The tools of a stakeout. Only beside a line does a point of a job have a chainage to stake.
WP::MenuConfigC* MakeStakeMenu(int setoutType);

}  // namespace RDT
