#pragma once

#include <string>
#include <string_view>

namespace GSV {

/// The colour as SVG writes it: "#rrggbb" or a lower-case name. Never passes on what it does not know.
std::string ToSvgColour(std::string_view colour);
/// 0xrrggbb of such a colour.
unsigned ToRgb(std::string_view svgColour);

}  // namespace GSV
