#pragma once

#include "GRD_Column.h"
#include "GUIEx_GsvDataManagementBinding.h"
#include "GUIEx_VectorListIterator.h"

namespace GRD {

class ColumnName {
public:
    explicit ColumnName(const ColumnPtrT& column) : m_strName(column ? column->GetName() : StringC()) {}
    operator StringC() const { return m_strName; }

private:
    StringC m_strName;
};

/// Columns behind lists, fields and the map. The unique text of a row is "job#point": job 0 for measured points, 1 for
/// those of the design, always 0 when one job serves for both; then the record id of the column's point.
class ColumnListIterator : public GUIEx::VectorListIterator<ColumnPtrT, ColumnName>,
                           public GUIEx::TechnicalPointRefCtrlI {
public:
    ColumnListIterator();
    ColumnListIterator(const ColumnListIterator& other);  ///< the same columns, on the first of them

    void SetVector(ColumnVecT* columns);  ///< stay the caller's; the first becomes current
    void FormatColumnKey(StringC& key, const Column& column) const;

    /// Makes the row current; false and no change when there is none.
    bool FindItem(const StringC& key);
    /// Also true when it fell back to the first row.
    bool SearchUnique(const StringC& key, bool reset = false) override;
    /// Who types a point of the design writes its id as it is.
    bool SearchAnyCase(const StringC& text, bool onlyBeginning = false) override;
    const StringC& GetUniqueStr() override;
    GUI::ListIteratorC* Clone() override { return new ColumnListIterator(*this); }
    bool Delete() override;  ///< with its points in the job
    /// Those that go with the current row: its own, and what its centre was computed from.
    std::vector<ODM::DbTechnicalPointRefC> GetPoints() const;
    bool GetStateIcons(StringC& first, StringC& second) override;
    bool GetIcon(StringC& icon) override;

    ODM::DbTechnicalPointRefC GetTechnicalPointRef() override;
    ODM::DbDatabaseC* GetTechnicalPointJvq() override;
    void FormatObjectKey(StringC& key, const GLL::SelectionItemC& object) override;

private:
    ColumnVecT* m_pColumns = nullptr;
    bool m_bSameJob;
    StringC m_strKey;
};

}  // namespace GRD
