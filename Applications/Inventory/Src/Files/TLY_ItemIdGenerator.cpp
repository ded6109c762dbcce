/*
 * Counts an item id up or down from m_strLastItemId. Only the unbroken run of plain letters and
 * digits at its end takes part, each place within its own alphabet and with a carry to the left. A
 * result is stored as the new last id, so calls continue from each other; an empty result means
 * there is no further id and leaves the last one unchanged.
 */
#include "TLY_ItemIdGenerator.h"

#include <algorithm>
#include <string_view>

namespace TLY {
namespace {

/// The first and the last character of an alphabet.
struct AlphabetT {
    wchar_t m_first;
    wchar_t m_last;
};

constexpr AlphabetT DIGITS{L'0', L'9'};

AlphabetT GetAlphabet(wchar_t character)
{
    // Characters between the alphabets land in one of them as well, so IsCounted still has to
    // check both ends.
    return character <= L'9' ? DIGITS : character <= L'Z' ? AlphabetT{L'A', L'Z'} : AlphabetT{L'a', L'z'};
}

bool IsCounted(wchar_t character)
{
    const auto [first, last] = GetAlphabet(character);
    return first <= character && character <= last;
}

/// Of the characters that count, all of them at the end.
std::size_t GetTailBegin(std::wstring_view id)
{
    const auto prefixEnd = std::find_if_not(id.rbegin(), id.rend(), IsCounted);
    // The distance from the reverse end is the length of the part before the tail: 3 for "AB-09".
    return static_cast<std::size_t>(id.rend() - prefixEnd);
}

}  // namespace

StringC ItemIdGeneratorC::GetNextItemId()
{
    std::wstring id = m_strLastItemId.c_str();
    const std::size_t begin = GetTailBegin(id);
    if (begin == id.size()) {
        return {};
    }
    std::size_t position = id.size();
    while (position > begin) {
        wchar_t& character = id[--position];
        if (const auto [first, last] = GetAlphabet(character); character != last) {
            ++character;
            return m_strLastItemId = StringC(id);
        }
        // A place at its last character starts over and carries to the left: "Az9" becomes "Ba0".
        character = GetAlphabet(character).m_first;
    }
    // Every place has started over, so the tail grows by one. "99" is "00" here and becomes "100",
    // "ZZ" is "AA" and becomes "AAA".
    const wchar_t first = id[begin];
    id.insert(begin, 1, first == DIGITS.m_first ? L'1' : first);
    return m_strLastItemId = StringC(id);
}

StringC ItemIdGeneratorC::GetPreviousItemId()
{
    std::wstring id = m_strLastItemId.c_str();
    const std::size_t begin = GetTailBegin(id);
    const auto isLetter = [&id](std::size_t position) { return id[position] > DIGITS.m_last; };
    const auto isFirst = [](wchar_t character) { return character == GetAlphabet(character).m_first; };

    const auto tail = id.begin() + static_cast<std::ptrdiff_t>(begin);
    if (std::all_of(tail, id.end(), isFirst)) {
        // The tail can only shrink if two letters lead it, the reverse of growing: "AAA" becomes
        // "ZZ". "A0" has no predecessor, as counting up from "9" gives "10". An empty tail ends
        // here too.
        if (id.size() < begin + 2 || !isLetter(begin) || !isLetter(begin + 1)) {
            return {};
        }
        id.erase(begin, 1);
        std::transform(id.begin() + static_cast<std::ptrdiff_t>(begin), id.end(),
                       id.begin() + static_cast<std::ptrdiff_t>(begin),
                       [](wchar_t character) { return GetAlphabet(character).m_last; });
        return m_strLastItemId = StringC(id);
    }
    std::size_t position = id.size() - 1;
    // Borrows from the left: "B00" becomes "A99". The loop stops within the tail because at least
    // one place is not at its first character.
    for (; isFirst(id[position]); --position) {
        id[position] = GetAlphabet(id[position]).m_last;
    }
    --id[position];
    // An id of digits alone loses its leading zeros, so "100" becomes "99" and not "099"; the
    // minimum leaves the last digit of "0". Behind a prefix the zeros stay: "P-100" becomes
    // "P-099".
    if (begin == 0 && std::ranges::none_of(id, [](wchar_t character) { return character > DIGITS.m_last; })) {
        id.erase(0, std::min(id.find_first_not_of(L'0'), id.size() - 1));
    }
    return m_strLastItemId = StringC(id);
}

}  // namespace TLY
