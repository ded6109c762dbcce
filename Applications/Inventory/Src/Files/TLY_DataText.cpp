/*
 * Converts texts to the bytes and fields of comma-separated files and back. ToDataField and
 * ToDataKey fit a text into the unquoted format that InventoryDataFileC reads, at the price of
 * replaced characters, while ToQuotedField keeps every character by quoting. MakeDataHeader writes
 * the first line that InventoryDataFileC::Open checks. ReadDataValues brings fields that were read
 * in line with a code's attributes.
 */
#include "TLY_DataText.h"

#include "StringHelper.h"
#include "TLY_Codelist.h"
#include "TLY_InventoryDataFile.h"

#include <charconv>

namespace TLY {
namespace {

/// Nothing for a text that is more than a number.
std::optional<double> ReadNumber(const StringC& text)
{
    const std::string bytes = ToBytes(text);
    double number = 0.0;
    const char* const end = bytes.data() + bytes.size();
    // The number must reach to the end of the text: "12.5" is read, "12 m" and " 12" are not. An
    // empty text would also stop at its end, hence the second check.
    return std::from_chars(bytes.data(), end, number).ptr == end && !bytes.empty() ? std::optional(number)
                                                                                   : std::nullopt;
}

StringC WithoutLineBreaks(StringC text)
{
    text.Replace(L'\r', L' ');
    text.Replace(L'\n', L' ');
    return text;
}

}  // namespace

std::string ToBytes(const StringC& text)
{
    return StringHelperC(text.c_str(), '?').GetAnsiString();
}

int CountUnwritable(const StringC& text)
{
    // For example é (233) is not counted, but € (8364) is.
    constexpr wchar_t last = 255;
    return static_cast<int>(
        std::ranges::count_if(std::wstring_view(text.c_str()), [](wchar_t character) { return character > last; }));
}

StringC FromBytes(std::string_view bytes)
{
    return StringHelperC(std::string(bytes).c_str()).GetUnicodeString();
}

StringC ToDataField(StringC text)
{
    // The data format has no quoting, and a comma inside a value would split it in two. "A,B"
    // becomes "A;B", which is not turned back on reading.
    text.Replace(L',', L';');
    return WithoutLineBreaks(text);
}

StringC ToDataKey(const StringC& id)
{
    const StringC key = ToDataField(id);
    // A leading "--" is how the header line begins, so a blank is put in front of such a key.
    // TrimItemId removes it again when the file is indexed.
    return key.BeginsWith(L"--") ? StringC(L" ") + key : key;
}

std::vector<StringC> ReadDataValues(std::vector<StringC> fields, const CodeC& code)
{
    // Afterwards there is exactly one field for each attribute: missing ones are empty, surplus
    // ones are gone.
    fields.resize(code.GetAttributes().size());
    for (std::size_t i = 0; i < fields.size(); ++i) {
        const auto& choices = code.GetAttributes()[i].GetChoiceListFilters();
        if (fields[i].IsEmpty() || choices.empty()) {
            continue;
        }
        // Only the first filter supplies the choices.
        const std::vector<StringC>& values = choices.front().GetValues();
        auto choice = FindWritten(values, fields[i]);
        // Text attributes are left out because 007 and 7 are different texts.
        if (choice == values.end() && code.GetAttributes()[i].GetValueType() != AVT_Text) {
            // Spreadsheets write 100 for 100.0.
            choice = std::ranges::find_if(values, [number = ReadNumber(fields[i])](const StringC& value) {
                // Without the check of number, a field that is no number would equal the first
                // choice that is none either, as two empty optionals compare equal.
                return number && ReadNumber(value) == number;
            });
        }
        // A match takes over the spelling of the list; a field without one stays as it was read.
        if (choice != values.end()) {
            fields[i] = *choice;
        }
    }
    return fields;
}

StringC ToQuotedField(const StringC& text)
{
    const std::wstring_view characters = text.c_str();
    const std::size_t begin = characters.find_first_not_of(L' ');  // some readers look for quotes behind blanks
    // Quotes are needed for a comma, a line break or a quote as the first character behind blanks.
    // A quote further inside, as in 5" pipe, needs none.
    if (characters.find_first_of(L",\r\n") == characters.npos &&
        (begin == characters.npos || characters[begin] != L'"')) {
        return text;
    }
    std::wstring quoted = L"\"";
    for (const wchar_t character : characters) {
        // Quotes inside are doubled: "a becomes """a".
        quoted.append(character == L'"' ? 2 : 1, character);
    }
    return StringC(quoted + L'"');
}

std::string MakeDataHeader(StringC company, const StringC& comment)
{
    // A comma here would move the comment into a later field. The comment comes last and keeps its
    // commas.
    company.Remove(L',');
    std::string header = std::string("--TLY,") + InventoryDataFileC::VERSION;
    // An empty company still gets its field when a comment follows, so the comment stays in fourth
    // place.
    if (!company.IsEmpty() || !comment.IsEmpty()) {
        header += "," + ToBytes(WithoutLineBreaks(company));
    }
    if (!comment.IsEmpty()) {
        header += "," + ToBytes(WithoutLineBreaks(comment));
    }
    return header;
}

}  // namespace TLY
