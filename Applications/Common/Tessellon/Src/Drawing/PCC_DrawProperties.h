#pragma once

#include <string>

namespace PCC {

inline constexpr const char* DESIGN_COLOUR = "#f7931e";
inline constexpr const char* NORMAL_COLOUR = "#de4c8a";

/// The pen of a canvas.
struct DrawProperties {
    int LineStyle = 0;  ///< GSV::LineStyleT
    std::string Color = "#000000";
};

}  // namespace PCC
