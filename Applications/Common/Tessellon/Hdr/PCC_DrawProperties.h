#pragma once

#include <string>

namespace PCC {

/// The pen of a canvas.
struct DrawProperties {
    int LineStyle = 0;  ///< GSV::LineStyleT
    std::string Color = "#000000";
};

}  // namespace PCC
