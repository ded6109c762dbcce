/*
 * Loads a data file into memory and serves its lines in two ways. ReadNextLine walks through them
 * with m_uPosition, while GetCodeAndItemLine looks items up in an index that it builds at the
 * first call. The index keeps its own position and leaves the walk alone. Open must come first, as
 * it reads the header and sets m_uBegin, where both ways start.
 */
#include "TLY_InventoryDataFile.h"

#include "API_File.h"
#include "TLY_DataText.h"
#include "TLY_ItemId.h"

#include <algorithm>
#include <fstream>
#include <iterator>

namespace TLY {
namespace {

/// The part before the next comma, which goes with it.
std::string_view TakeField(std::string_view& text)
{
    const std::string_view field = text.substr(0, text.find(','));
    // Taking from "a,b" gives "a" and leaves "b". The last field has no comma behind it, and the
    // minimum keeps the removal within the text.
    text.remove_prefix(std::min(field.size() + 1, text.size()));
    return field;
}

}  // namespace

StringC DataLineC::GetKey() const
{
    return FromBytes(GetKeyText());
}

StringC DataLineC::GetText() const
{
    return FromBytes(m_text);
}

std::vector<StringC> DataLineC::GetFields() const
{
    std::vector<StringC> fields;
    std::string_view rest = GetBody();
    // What stands before the first comma is not a field. A body "x,a,,b" gives "a", an empty text
    // and "b"; a body without a comma gives nothing.
    for (std::size_t comma = 0; (comma = rest.find(',')) != rest.npos;) {
        rest.remove_prefix(comma + 1);
        fields.push_back(FromBytes(rest.substr(0, rest.find(','))));
    }
    return fields;
}

bool InventoryDataFileC::Open(const StringC& path)
{
    Close();
    // Set in advance, so that the early return below reports it.
    m_eStatus = IDF_OpenFailed;
    std::error_code error;
    const std::filesystem::path file = API::ToSystemPath(path);
    std::ifstream stream(file, std::ios::binary);
    // Some systems let a stream open a directory, hence the test for a regular file. The error
    // argument keeps that test from throwing.
    if (path.IsEmpty() || !std::filesystem::is_regular_file(file, error) || !stream) {
        return false;
    }
    m_strBytes.assign(std::istreambuf_iterator<char>(stream), {});
    // Stays set when the header is refused below, so success shows in the result and the status,
    // not here.
    m_bOpen = true;

    std::optional<DataLineC> header = ReadNextLine();
    // The first line behind the header, to which GetItemDataDescription returns.
    m_uBegin = m_uPosition;
    std::string_view fields = header ? header->GetBytes() : std::string_view();
    // The mark is accepted in any case, but a line that ends right after it has no version and is
    // a bad header.
    if (FromBytes(TakeField(fields)).CompareNoCase(L"--TLY") != 0 || fields.empty()) {
        m_eStatus = IDF_BadHeader;
        return false;
    }
    m_strVersion = FromBytes(TakeField(fields));
    m_eStatus = m_strVersion == StringC(VERSION) ? IDF_Ok : IDF_VersionNotCompatible;
    return m_eStatus == IDF_Ok;
}

void InventoryDataFileC::Close()
{
    // The index was built from the bytes cleared below and must go with them.
    m_items.reset();
    m_strBytes.clear();
    // Clearing alone would keep the memory of a large file reserved.
    m_strBytes.shrink_to_fit();
    m_uPosition = m_uBegin = 0;
    m_bOpen = false;
}

std::optional<DataLineC> InventoryDataFileC::ReadNextLine()
{
    return ReadLine(m_uPosition);
}

std::optional<DataLineC> InventoryDataFileC::ReadLine(std::size_t& position) const
{
    const std::string_view bytes = m_strBytes;
    while (position < bytes.size()) {
        const std::size_t end = std::min(bytes.find('\n', position), bytes.size());  // editors leave the last one out
        std::string_view line = bytes.substr(position, end - position);
        // Behind a last line without a line break this is one more than the size, which the loop
        // condition also takes as the end.
        position = end + 1;
        if (line.ends_with('\r')) {
            line.remove_suffix(1);
        }
        if (!line.empty()) {
            return DataLineC(line);
        }
    }
    return std::nullopt;
}

// Starts the walk anew, so the next ReadNextLine gives the second line behind the header. The
// first one is used up even if it is no description.
std::optional<DataLineC> InventoryDataFileC::GetItemDataDescription()
{
    m_uPosition = m_uBegin;
    const std::optional<DataLineC> line = ReadNextLine();
    return line && line->IsDescription() ? line : std::nullopt;
}

// An item belongs to the last description line above it. Items before the first description, below
// one with an empty key, or with an empty id are left out.
void InventoryDataFileC::IndexItems() const
{
    m_items.emplace();
    std::size_t position = m_uBegin;
    std::optional<DataLineC> code;
    while (const std::optional<DataLineC> line = ReadLine(position)) {
        if (line->IsDescription()) {
            code = line;
        } else if (const StringC id = TrimItemId(line->GetKey());
                   code && !code->GetKeyText().empty() && !id.IsEmpty()) {
            const ItemT item{*code, *line};
            // try_emplace keeps the entry that is there, so the first of several equal ids wins in
            // both maps.
            m_items->m_byId.try_emplace(id.c_str(), item);
            m_items->m_inAnyCase.try_emplace(FoldItemId(id), item);
        }
    }
}

StringC InventoryDataFileC::GetCodeAndItemLine(const StringC& itemId) const
{
    if (!m_items) {
        IndexItems();
    }
    // The id takes the same way as a written key, with its replaced characters, or it would not be
    // found: "A,1" is looked up as "A;1".
    const StringC key = TrimItemId(FromBytes(ToBytes(ToDataField(itemId))));
    const auto find = [](const auto& items, const std::wstring& id) {
        const auto found = items.find(id);
        return found != items.end() ? &found->second : nullptr;
    };
    // The exact spelling goes first. With "ab1" and "AB1" in the file each finds its own line,
    // while "Ab1" finds whichever comes first.
    const ItemT* item = find(m_items->m_byId, key.c_str());
    if (item == nullptr) {
        item = find(m_items->m_inAnyCase, FoldItemId(key));
    }
    return item != nullptr ? item->m_code.GetKey() + L"," + item->m_item.GetText() : StringC();
}

}  // namespace TLY
