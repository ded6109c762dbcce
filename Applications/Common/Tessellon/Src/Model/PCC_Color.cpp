/*
 * Converts colours between their three components, the packed number and the text of '#' and six
 * hex digits.
 */
#include "PCC_Color.h"

#include <charconv>

namespace PCC {

Color Color::FromNumber(unsigned number)
{
    return {static_cast<unsigned char>(number), static_cast<unsigned char>(number >> 8),
            static_cast<unsigned char>(number >> 16)};
}

std::string ColorToRgbText(const Color& color)
{
    constexpr char digits[] = "0123456789abcdef";
    std::string text = "#";
    for (const unsigned char component : {color.red, color.green, color.blue}) {
        text += digits[component >> 4];
        text += digits[component & 15];
    }
    return text;
}

Color ColorFromRgbText(const StringC& text)
{
    const std::string bytes = text.ToUtf8();
    unsigned number = 0;
    // Without '#' the number stays 0, which is black. "#ff0010" becomes 0xff0010, from which
    // FromNumber takes 0x10 as red and 0xff as blue; hence the swap below.
    if (bytes.starts_with('#')) {
        std::from_chars(bytes.data() + 1, bytes.data() + bytes.size(), number, 16);
    }
    // The text has red first, the number form has it last.
    const Color reversed = Color::FromNumber(number);
    return {reversed.blue, reversed.green, reversed.red};
}

}  // namespace PCC
