#pragma once

namespace GUI {

/// What a control tells its observers and its controller. Only the user causes it, never a setter.
enum EventT {
    EV_Chosen = 1,        ///< another entry, row or level
    EV_RowConfirmed = 2,  ///< the row that is chosen, once more
    EV_Editing = 5,       ///< typing begins
    EV_Entered = 6,       ///< a value was typed or cleared: once, on leaving the input
    EV_MenuChosen = 7,    ///< an item of a menu; its id is the second value
    EV_Ticked = 12,       ///< or unticked
    EV_Switched = 13,     ///< a radio button: first the one left, then the one chosen
    EV_Marked = 19,       ///< or unmarked: the chosen row
};

}  // namespace GUI
