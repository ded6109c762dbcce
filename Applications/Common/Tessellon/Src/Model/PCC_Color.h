#pragma once

#include "API_String.h"

#include <string>

namespace PCC {

struct Color {
    unsigned char red = 0;
    unsigned char green = 0;
    unsigned char blue = 0;

    friend bool operator==(const Color&, const Color&) = default;

    /// As archives and files hold it: red in the lowest byte, then green and blue.
    unsigned ToNumber() const { return red | green << 8 | blue << 16; }
    static Color FromNumber(unsigned number);
};

/// "#ff0010", as the map and the controls take it.
std::string ColorToRgbText(const Color& color);
/// Black for a text of another form.
Color ColorFromRgbText(const StringC& text);

}  // namespace PCC
