#pragma once

#include "TLY_Fault.h"
#include "TLY_InventoryDataFile.h"

#include <deque>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

namespace TLY {

/// Several inventory data files as one. They are read once, so the result may take the place of one of them.
class MergeC {
public:
    struct SourceT {
        StringC m_strPath;
        StringC m_strName;  ///< as users know it
        bool m_bMaster = false;
    };
    /// An item id that is there more than once.
    struct DuplicatesT {
        bool m_bAllowed = false;
        StringC m_strPrefix;           ///< for their ids
        bool m_bUpdateMaster = false;  ///< one in the master gives way to that in another file
    };

    explicit MergeC(DuplicatesT duplicates) : m_duplicates(std::move(duplicates)) {}

    /// The first thing that stands against a merge; nothing when there is none.
    std::optional<FaultT> Read(const std::vector<SourceT>& sources);

    struct ResultT {
        std::string m_bytes;
        int m_iItems = 0;
        int m_iPrefixed = 0;
    };
    ResultT Write(const StringC& company, const StringC& comment) const;

private:
    struct ItemT {
        DataLineC m_line;
        bool m_bMaster;
    };
    struct CodeT {
        DataLineC m_description;
        std::vector<ItemT> m_items;
    };
    /// How often an id is there, in any letter case.
    struct CountT {
        int m_iMaster = 0;
        int m_iOthers = 0;
        std::string_view m_masterKey;  ///< its spelling stays
    };

    std::optional<FaultT> ReadFile(InventoryDataFileC& file, const SourceT& source);
    /// Null when the code has other attributes there than in the files before.
    CodeT* AddItemDataDescription(const DataLineC& description);

    DuplicatesT m_duplicates;
    std::deque<InventoryDataFileC> m_files;  ///< hold the lines
    std::deque<CodeT> m_codes;               ///< in the order of their first appearance
    std::unordered_map<std::string_view, CodeT*> m_codesByName;
    std::unordered_map<std::wstring, CountT> m_countsById;  ///< by the folded id
};

}  // namespace TLY
