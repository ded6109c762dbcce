#pragma once

#include "GUI_Ctrl.h"

#include <initializer_list>
#include <vector>

namespace GUI {

/// What both lists have. Columns are known by their ids; the order of adding is not that of showing.
class VELLOR_EXPORT ListCtrlBaseC : public CtrlC {
public:
    bool AddCol(const StringC& title, int columnId);
    /// A set of columns, -1 empty, between which the user switches; without one all are shown.
    bool AddColumnView(std::initializer_list<int> columnIds);
    bool SetColSelection(int view);
    int GetColSelection() const { return m_iView; }

    void Describe(nlohmann::json& state, int firstRow, int rows) const override;
    bool Operate(const std::string& call, const nlohmann::json& arguments, std::string& error) override;

protected:
    bool HasColumn(int columnId) const { return FindColumn(columnId) != nullptr; }
    int GetFirstColumn() const;  ///< the one added first; a list without columns has one all the same, 0
    std::vector<int> GetShownColumns() const;

private:
    struct ColumnT {
        int m_iId;
        StringC m_strTitle;
    };
    const ColumnT* FindColumn(int columnId) const;

    std::vector<ColumnT> m_columns;
    std::vector<std::vector<int>> m_views;
    int m_iView = 0;
};

}  // namespace GUI
