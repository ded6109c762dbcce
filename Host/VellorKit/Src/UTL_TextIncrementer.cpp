/*
 * Adds the step to the number at the end of a text and keeps its leading zeros: with step 1,
 * Dam_01 becomes Dam_02. Without digits at the end, below zero or beyond 16 characters, Inc
 * returns false and leaves the text as it was.
 */
#include "UTL_TextIncrementer.h"

namespace UTL {

TextIncrementerC::TextIncrementerC(const StringC& text, int step) : m_strText(text), m_iStep(step) {}

bool TextIncrementerC::Inc()
{
    constexpr int longest = 16;

    int first = m_strText.GetLength();
    while (first > 0 && m_strText.c_str()[first - 1] >= L'0' && m_strText.c_str()[first - 1] <= L'9') {
        --first;
    }
    const int width = m_strText.GetLength() - first;
    if (width == 0 || m_strText.GetLength() > longest) {
        return false;
    }
    // At most 16 digits get here, which a long long can hold.
    const long long number = std::wcstoll(m_strText.c_str() + first, nullptr, 10) + m_iStep;
    StringC digits;
    digits.Format("%lld", number);
    while (digits.GetLength() < width) {
        digits = "0" + digits;
    }
    if (number < 0 || first + digits.GetLength() > longest) {
        return false;
    }
    m_strText = m_strText.Left(first) + digits;
    return true;
}

}  // namespace UTL
