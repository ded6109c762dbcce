/*
 * Counts ids upwards. Init splits a start id into a fixed head and a counter of digits and
 * letters, and Next raises the counter like an odometer, where a place keeps its own alphabet:
 * A1b9 is followed by A1c0. An empty id from Next means that there is none left.
 */
#include "HRN_ItemIdGenerator.h"

#include "API_Assert.h"
#include "ODM_DbAbstractPoint.h"

#include <algorithm>

namespace HRN {
namespace {

constexpr int MAX_LENGTH = ODM::DbAbstractPointC::MAX_POINT_ID_SIZE;
constexpr std::wstring_view DIGITS = L"0123456789";
constexpr std::wstring_view ALPHABETS[] = {DIGITS, L"abcdefghijklmnopqrstuvwxyz", L"ABCDEFGHIJKLMNOPQRSTUVWXYZ"};

}  // namespace

void ItemIdGeneratorC::Init(const StringC& startId, const StringC& prefix)
{
    *this = ItemIdGeneratorC();
    StringC id = startId;
    if (!id.IsEmpty() && !prefix.IsEmpty()) {
        // An id that lacks the prefix, or is nothing but the prefix, starts the count at 0, so the
        // first id from Next ends in 1.
        const bool isBehindPrefix = id.BeginsWith(prefix) && id != prefix;
        id = isBehindPrefix ? id.Mid(prefix.GetLength()) : StringC(L"0");
        m_strHead = prefix;
    }
    if (!VERIFY(id.GetLength() <= MAX_LENGTH)) {
        return;
    }
    for (int i = 0; i < id.GetLength(); ++i) {
        const wchar_t character = id.c_str()[i];
        const auto* alphabet = std::ranges::find_if(
            ALPHABETS, [=](std::wstring_view letters) { return letters.find(character) != letters.npos; });
        if (alphabet != std::end(ALPHABETS)) {
            m_digits.push_back({*alphabet, alphabet->find(character)});
        } else {
            // Other characters can't be counted, so all up to here joins the head: with prefix P-,
            // the id P-A-7 gets the head P-A- and the counter 7.
            m_strHead = prefix + id.Left(i + 1);
            m_digits.clear();
        }
    }
    m_strCounter = id.Mid(id.GetLength() - static_cast<int>(m_digits.size()));
}

StringC ItemIdGeneratorC::Next()
{
    if (m_digits.empty()) {
        return {};
    }
    const auto digit = std::ranges::find_if(m_digits.rbegin(), m_digits.rend(), [](const DigitT& place) {
        return place.m_uIndex + 1 < place.m_alphabet.size();
    });
    // Places behind the one to be raised were at their last character and start again: 199 becomes
    // 200.
    std::for_each(m_digits.rbegin(), digit, [](DigitT& place) { place.m_uIndex = 0; });
    if (digit != m_digits.rend()) {
        ++digit->m_uIndex;
    } else {
        const std::wstring_view alphabet = m_digits.front().m_alphabet;
        // All places overflowed, so one is added in front: 99 becomes 100, but zz becomes aaa, as
        // a leading a counts while a leading 0 would not.
        m_digits.insert(m_digits.begin(), {alphabet, alphabet == DIGITS ? 1U : 0U});
    }
    // Returns before m_strCounter changes, so it still holds the last counter that fitted. The
    // places stay grown, and later calls return empty as well.
    if (m_strHead.GetLength() + static_cast<int>(m_digits.size()) > MAX_LENGTH) {
        return {};
    }
    std::wstring counter;
    std::ranges::transform(m_digits, std::back_inserter(counter),
                           [](const DigitT& place) { return place.m_alphabet[place.m_uIndex]; });
    m_strCounter = StringC(counter);
    return Current();
}

}  // namespace HRN
