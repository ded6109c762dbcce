#pragma once

namespace GUI {

class CtrlC;

/// A number that no other control ever has: a call with it can't reach what has taken the control's place.
unsigned GetHandle(const CtrlC& ctrl);

/// How often code has put the cursor somewhere.
unsigned GetCursorRequests();

}  // namespace GUI
