#pragma once

#include "GUI_ListCtrlBase.h"

#include <map>
#include <vector>

namespace GUI {

/// A table of texts. Rows have ids given by the caller, which stay when other rows go; ids above 32767 are negative.
class VELLOR_EXPORT ListMultiColCtrlC : public ListCtrlBaseC {
public:
    bool AddRow(short rowId);
    bool RemoveRow(short rowId);
    void Clear();
    bool SetCellText(int columnId, short rowId, const StringC& text);
    bool GetCellText(int columnId, short rowId, StringC& text) const;

    bool SetSelectedId(short rowId);
    short GetSelectedId() const;  ///< -1 when no row is selected
    void SetRowMark(short rowId, bool marked);
    bool IsRowMarked(short rowId) const;

    void Describe(nlohmann::json& state, int firstRow, int rows) const override;
    bool Operate(const std::string& call, const nlohmann::json& arguments, std::string& error) override;

private:
    struct RowT {
        StringC GetText(int columnId) const;

        short m_nId;
        bool m_bMarked = false;
        std::map<int, StringC> m_cells = {};
    };
    const RowT* FindRow(short rowId) const;
    RowT* FindRow(short rowId);
    bool Choose(const nlohmann::json& arguments);

    std::vector<RowT> m_rows;
    int m_iSelected = -1;  ///< index
};

}  // namespace GUI
