#pragma once

namespace WP {

/// How a setout value is named and shown.
struct ValueLineT {
    int m_iItem;
    int m_iNameToken;   ///< in a choice of values
    int m_iLabelToken;  ///< beside the value
    int m_iKind;        ///< a GUI::InputControlT
};

/// Null for an item that no line shows.
const ValueLineT* FindValueLine(int item);

}  // namespace WP
