#include "TLY_DataText.h"

#include "StringHelper.h"
#include "TLY_InventoryDataFile.h"

namespace TLY {
namespace {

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

StringC FromBytes(std::string_view bytes)
{
    return StringHelperC(std::string(bytes).c_str()).GetUnicodeString();
}

StringC ToDataField(StringC text)
{
    text.Replace(L',', L';');
    return WithoutLineBreaks(text);
}

StringC ToDataKey(const StringC& id)
{
    const StringC key = ToDataField(id);
    return key.BeginsWith(L"--") ? StringC(L" ") + key : key;
}

StringC ToQuotedField(const StringC& text)
{
    const std::wstring_view characters = text.c_str();
    if (characters.find_first_of(L",\r\n") == characters.npos && !characters.starts_with(L'"')) {
        return text;
    }
    std::wstring quoted = L"\"";
    for (const wchar_t character : characters) {
        quoted.append(character == L'"' ? 2 : 1, character);
    }
    return StringC(quoted + L'"');
}

std::string MakeDataHeader(StringC company, const StringC& comment)
{
    company.Remove(L',');
    std::string header = std::string("--TLY,") + InventoryDataFileC::VERSION;
    if (!company.IsEmpty() || !comment.IsEmpty()) {
        header += "," + ToBytes(WithoutLineBreaks(company));
    }
    if (!comment.IsEmpty()) {
        header += "," + ToBytes(WithoutLineBreaks(comment));
    }
    return header;
}

}  // namespace TLY
