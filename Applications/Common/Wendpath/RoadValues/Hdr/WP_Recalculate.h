#pragma once

namespace WP {

/// Computes the setout anew for the point measured last, and tells everybody.
void Recalculate();
/// The same after a change of the height to stake.
void RecalculateHeights();

}  // namespace WP
