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

/// Slopes of the road are angles from the vertical, those of terrain models are tangents, as the host shows them.
bool IsSlopeAngle(int item);
double GetSlopeTangent(double angleFromVertical);  ///< undefined for an undefined angle; level is exactly 0

}  // namespace WP
