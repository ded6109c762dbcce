#pragma once

#include "API_String.h"

#include <string_view>
#include <vector>

namespace HRN {

/// Counts ids up like an odometer: each place keeps to its digits, small or capital letters.
class ItemIdGeneratorC {
public:
    /// Goes on behind this id; one without the prefix begins with the prefix and 1.
    void Init(const StringC& startId, const StringC& prefix);
    /// Empty when nothing can be counted or 16 characters don't suffice.
    StringC Next();
    StringC Current() const { return m_strHead + m_strCounter; }

private:
    struct DigitT {
        std::wstring_view m_alphabet;
        std::size_t m_uIndex;
    };

    StringC m_strHead;
    StringC m_strCounter;
    std::vector<DigitT> m_digits;
};

}  // namespace HRN
