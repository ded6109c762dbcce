/*
 * Makes UTF-8 text fit for XML content and attribute values by replacing markup characters and
 * leaving out characters that XML 1.0 does not allow.
 */
#include "OS_EscapeXml.h"

namespace OS {

std::string EscapeXmlText(std::string_view utf8)
{
    std::string escaped;
    escaped.reserve(utf8.size());
    for (std::size_t i = 0; i < utf8.size(); ++i) {
        switch (const char character = utf8[i]) {
            case '&':
                escaped += "&amp;";
                break;
            case '<':
                escaped += "&lt;";
                break;
            case '>':
                escaped += "&gt;";
                break;
            case '"':
                escaped += "&quot;";
                break;
            case '\'':
                escaped += "&apos;";
                break;
            case '\t':
            case '\n':
            case '\r':
                // Readers turn them into blanks inside attributes.
                escaped += "&#" + std::to_string(character) + ';';
                break;
            case '\xEF':
                // The last two of the first 65,536 characters are none.
                if (const auto rest = utf8.substr(i);
                    rest.starts_with("\xEF\xBF\xBE") || rest.starts_with("\xEF\xBF\xBF")) {
                    // Together with the step of the loop this skips all three bytes. Other
                    // characters that begin with this byte fall through and are kept.
                    i += 2;
                    break;
                }
                [[fallthrough]];
            default:
                // Drops the remaining control characters. Without the cast, bytes from 0x80 on
                // could count as negative and be lost.
                if (static_cast<unsigned char>(character) >= ' ') {
                    escaped += character;
                }
        }
    }
    return escaped;
}

}  // namespace OS
