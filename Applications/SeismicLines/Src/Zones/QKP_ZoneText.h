#pragma once

#include "API_String.h"

namespace QKP {

/// As much as an annotation or a notice holds.
inline StringC ShortenZoneText(const StringC& text)
{
    constexpr int longest = 23, kept = 20;
    return text.GetLength() > longest ? text.Left(kept) + L"..." : text;
}

}  // namespace QKP
