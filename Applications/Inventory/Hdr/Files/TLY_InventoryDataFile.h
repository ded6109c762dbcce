#pragma once

#include "API_Export.h"
#include "API_String.h"

#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace TLY {

/// A line of an inventory data file: "--" and a code with the names of its attributes, or an item with their values. It
/// shows a text that somebody else holds.
class VELLOR_EXPORT DataLineC {
public:
    explicit DataLineC(std::string_view text) : m_text(text) {}

    bool IsDescription() const { return m_text.starts_with("--"); }
    StringC GetKey() const;                  ///< the code, or the item's id
    std::vector<StringC> GetFields() const;  ///< all that follow the key
    StringC GetText() const;

    // As in the file, byte for byte.
    std::string_view GetBytes() const { return m_text; }
    std::string_view GetKeyText() const { return GetBody().substr(0, GetBody().find(',')); }

private:
    std::string_view GetBody() const { return m_text.substr(IsDescription() ? 2 : 0); }

    std::string_view m_text;
};

/// Items of the office or of another controller: a text file with one byte a character. It is read when it is opened,
/// so its card may be taken out.
class VELLOR_EXPORT InventoryDataFileC {
public:
    enum StatusT {
        IDF_Ok = 0,
        IDF_OpenFailed = 1,
        IDF_BadHeader = 2,
        IDF_VersionNotCompatible = 3,
    };

    static constexpr const char* VERSION = "1.0";

    InventoryDataFileC() = default;
    InventoryDataFileC(const InventoryDataFileC&) = delete;
    InventoryDataFileC& operator=(const InventoryDataFileC&) = delete;

    bool Open(const StringC& path);  ///< GetStatus tells why not
    void Close();
    bool IsOpen() const { return m_bOpen; }
    StatusT GetStatus() const { return m_eStatus; }
    StringC GetVersion() const { return m_strVersion; }

    /// The next line behind the header, nothing after the last. Blank lines are left out. The line lives until the
    /// file is closed.
    std::optional<DataLineC> ReadNextLine();
    /// Goes back to the first line, which has to describe the items that follow it; nothing when it doesn't.
    std::optional<DataLineC> GetItemDataDescription();
    void IndexItems() const;  ///< so that the first search takes no longer than the others
    /// The item's code, a comma and its line; empty when there is none. The id as it is written comes before the same
    /// in other letters. Leaves the place alone.
    StringC GetCodeAndItemLine(const StringC& itemId) const;

private:
    struct ItemT {
        DataLineC m_code;
        DataLineC m_item;
    };
    using ItemsT = std::unordered_map<std::wstring, ItemT>;
    struct IndexT {
        ItemsT m_byId;
        ItemsT m_inAnyCase;  ///< the first of each
    };
    std::optional<DataLineC> ReadLine(std::size_t& position) const;

    std::string m_strBytes;
    std::size_t m_uPosition = 0;  ///< of the next line
    std::size_t m_uBegin = 0;     ///< of the first line behind the header
    bool m_bOpen = false;
    StatusT m_eStatus = IDF_Ok;
    StringC m_strVersion;
    mutable std::optional<IndexT> m_items;  ///< made at the first question
};

}  // namespace TLY
