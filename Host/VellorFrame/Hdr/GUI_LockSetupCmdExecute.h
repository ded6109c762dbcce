#pragma once

namespace GUI {

/// While one lives, no command of the host sets a station. There is none yet, so it has nothing to do.
class LockSetupCmdExecuteC {};

}  // namespace GUI
