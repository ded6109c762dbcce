#pragma once

#include "StringHelper.h"

#include <vector>

namespace HRN {

/// Counts ids up like an odometer: each place keeps to its digits, small or capital letters.
class ItemIdGeneratorC {
public:
    /// Goes on behind this id; one without the prefix begins at prefix and 1.
    void Init(const StringHelperC& startId, const StringHelperC& prefix);
    /// Empty when nothing can be counted or 16 characters don't suffice.
    StringHelperC Next();
    StringHelperC Current() const { return m_head + m_counter; }

private:
    struct DigitT {
        const wchar_t* m_szAlphabet;
        unsigned m_uIndex;
    };

    StringHelperC m_head;
    StringHelperC m_counter;
    std::vector<DigitT> m_digits;
};

}  // namespace HRN
