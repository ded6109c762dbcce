/*
 * Reads several inventory data files, gathers their items by code and counts the ids, then puts
 * everything together as one file in memory. Read has to succeed before Write, which changes
 * nothing and can be called again. Lines and keys refer to the contents of the opened files, so
 * m_files must live as long as they do.
 */
#include "TLY_Merge.h"

#include "TLY_DataText.h"
#include "TLY_ItemId.h"

namespace TLY {

std::optional<FaultT> MergeC::Read(const std::vector<SourceT>& sources)
{
    for (const SourceT& source : sources) {
        // A deque doesn't move its elements when it grows, so lines from earlier files stay valid.
        if (const auto fault = ReadFile(m_files.emplace_back(), source)) {
            return fault;
        }
    }
    return std::nullopt;
}

std::optional<FaultT> MergeC::ReadFile(InventoryDataFileC& file, const SourceT& source)
{
    if (!file.Open(source.m_strPath)) {
        return GetOpenFault(file, source.m_strName);
    }
    std::optional<DataLineC> line = file.GetItemDataDescription();
    if (!line) {
        return FaultT{8426, M_DataNotDescribed, {source.m_strName}};
    }
    for (CodeT* code = nullptr; line; line = file.ReadNextLine()) {
        if (line->IsDescription()) {
            if (line->GetKeyText().empty()) {
                return FaultT{8426, M_DataNotDescribed, {source.m_strName}};
            }
            code = AddItemDataDescription(*line);
            if (code == nullptr) {
                return FaultT{8447, M_MergeOtherAttributes, {line->GetKey(), source.m_strName}};
            }
            continue;
        }
        // The code is known here because the loop starts with the description that
        // GetItemDataDescription found. An item without an id is kept too, but not counted, so it
        // never passes for a duplicate.
        code->m_items.push_back({*line, source.m_bMaster});
        const std::wstring id = FoldItemId(line->GetKey());
        if (id.empty()) {
            continue;
        }
        CountT& count = m_countsById[id];
        ++(source.m_bMaster ? count.m_iMaster : count.m_iOthers);
        if (source.m_bMaster) {
            count.m_masterKey = line->GetKeyText();
        }
        // Two of the same id within one file count as well, not only those in different files.
        if (!m_duplicates.m_bAllowed && count.m_iMaster + count.m_iOthers > 1) {
            return FaultT{8448, M_MergeItemTwice, {line->GetKey()}};
        }
    }
    return std::nullopt;
}

MergeC::CodeT* MergeC::AddItemDataDescription(const DataLineC& description)
{
    const auto [found, isNew] = m_codesByName.try_emplace(description.GetKeyText());
    if (isNew) {
        found->second = &m_codes.emplace_back(CodeT{description, {}});
    }
    // The first file with a code sets its attributes. The whole line is compared, so even another
    // order of the same attributes is refused.
    return found->second->m_description.GetBytes() == description.GetBytes() ? found->second : nullptr;
}

MergeC::ResultT MergeC::Write(const StringC& company, const StringC& comment) const
{
    ResultT result{MakeDataHeader(company, comment)};
    const std::string prefix = ToBytes(ToDataKey(m_duplicates.m_strPrefix));
    const auto addLine = [&result](std::string_view beginning, std::string_view rest) {
        result.m_bytes.append(LINE_BREAK).append(beginning).append(rest);
    };
    for (const CodeT& code : m_codes) {
        bool isDescribed = false;
        for (const ItemT& item : code.m_items) {
            const auto counted = m_countsById.find(FoldItemId(item.m_line.GetKey()));
            // When updating, one in the master and one elsewhere leave a single line: the other
            // file's data under the master's spelling of the id. One in the master and two
            // elsewhere give three lines, each with the prefix.
            const CountT count = counted != m_countsById.end() ? counted->second : CountT();
            // Of three and more nobody can say which one is to stay.
            const bool isUpdate = m_duplicates.m_bUpdateMaster && count.m_iMaster == 1 && count.m_iOthers == 1;
            if (isUpdate && item.m_bMaster) {
                continue;
            }
            if (!isDescribed) {
                addLine({}, code.m_description.GetBytes());
                isDescribed = true;
            }
            const bool isMarked = !isUpdate && count.m_iMaster + count.m_iOthers > 1;
            const std::string_view id = item.m_line.GetKeyText();
            // Only the key is replaced; the rest of the line is copied byte for byte.
            addLine((isMarked ? prefix : "") + std::string(isUpdate ? count.m_masterKey : id),
                    item.m_line.GetBytes().substr(id.size()));
            ++result.m_iItems;
            result.m_iPrefixed += isMarked ? 1 : 0;
        }
    }
    if (result.m_iItems > 0) {
        result.m_bytes.append(LINE_BREAK);
    }
    return result;
}

}  // namespace TLY
