#pragma once

namespace WP {

/// What a map is told about its use in the active application, on a screen of its own or among the stake pages; 0 for
/// none.
int GetMapKind(bool amongStakePages);

}  // namespace WP
