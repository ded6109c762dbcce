/*
 * Converts between wide characters and UTF-8. AppendUtf8 encodes a single character and EncodeUtf8
 * repeats it for a text; DecodeUtf8 goes the other way and throws through Refuse. Lengths are
 * given without the terminating zero, so both loops handle one unit more than the number says.
 */
#include "IO_Utf8.h"

#include "IO_IOException.h"

#include <algorithm>

namespace IO {
namespace {

bool IsTrail(unsigned char byte)
{
    // Trail bytes have the top bits 10.
    return byte >= 0x80 && byte <= 0xBF;
}

[[noreturn]] void Refuse(const char* message)
{
    throw IOException(message, "UTF-8 source");
}

}  // namespace

void AppendUtf8(std::string& bytes, wchar_t character)
{
    const auto code = static_cast<unsigned>(character);
    // Takes six bits and marks them as a trail byte. For U+20AC the lead is 0xE0 | 2 = E2, then
    // shift 6 gives 82 and shift 0 gives AC.
    const auto trail = [&bytes, code](int shift) { bytes += static_cast<char>(0x80 | (code >> shift & 0x3F)); };
    if (code < 0x80) {
        bytes += static_cast<char>(code);
    } else if (code < 0x800) {
        bytes += static_cast<char>(0xC0 | code >> 6);
        trail(0);
    } else if (code < 0x10000) {
        bytes += static_cast<char>(0xE0 | code >> 12);
        trail(6);
        trail(0);
    } else {
        bytes += static_cast<char>(0xF0 | (code >> 18 & 0x07));
        trail(12);
        trail(6);
        trail(0);
    }
}

int EncodeUtf8(const wchar_t* source, int length, char* target, int targetLength)
{
    int left = targetLength + 1;
    // Starts at -1 so that the zero isn't counted: "ab" converts three characters and gives 2.
    int converted = -1;
    std::string bytes;
    for (int i = 0; i <= length && left > 0; ++i) {
        bytes.clear();
        AppendUtf8(bytes, source[i]);
        // Tested before copying, so no part of a character is written; those before it are in the
        // target already.
        if (static_cast<int>(bytes.size()) > left) {
            return -1;
        }
        target = std::ranges::copy(bytes, target).out;
        left -= static_cast<int>(bytes.size());
        ++converted;
    }
    return converted;
}

void DecodeUtf8(const char* source, int length, wchar_t* target, int targetLength)
{
    const auto* byte = reinterpret_cast<const unsigned char*>(source);
    const unsigned char* const end = byte + length + 1;
    const wchar_t* const full = target + targetLength + 1;

    while (byte < end && target < full) {
        const unsigned lead = *byte;
        // From 0xF0 on, sequences have four bytes, whose value this decoder doesn't build.
        if (lead > 0xEF) {
            Refuse("Invalid lead-byte.");
        }
        if (lead <= 0x7F) {
            *target++ = static_cast<wchar_t>(lead);
            ++byte;
        } else if (lead <= 0xDF) {
            if (end - byte < 2) {
                return;
            }
            // 0x80 to 0xBF is a trail byte without a lead. A good pair such as C3 A9 gives 3 << 6
            // | 0x29 = 0xE9.
            if (lead <= 0xBF || !IsTrail(byte[1])) {
                Refuse("Missing trail-byte.");
            }
            *target++ = static_cast<wchar_t>((lead & 0x1F) << 6 | (byte[1] & 0x3F));
            byte += 2;
        } else {
            // The source ends inside the character: nothing is written for it, not even a
            // terminating zero.
            if (end - byte < 3) {
                return;
            }
            if (!IsTrail(byte[1]) || !IsTrail(byte[2])) {
                Refuse("Missing trail-byte(s).");
            }
            *target++ = static_cast<wchar_t>((lead & 0x0F) << 12 | (byte[1] & 0x3F) << 6 | (byte[2] & 0x3F));
            byte += 3;
        }
    }
}

}  // namespace IO
