#pragma once

#include "ABL_DMPointFilterSetting.h"
#include "ABL_RowList.h"
#include "API_Export.h"
#include "ODM_DbScan.h"
#include "ODM_DbTechnicalPoint.h"
#include "ODM_PointRows.h"

#include <optional>
#include <unordered_set>
#include <vector>

namespace ABL {

class VELLOR_EXPORT PointListIteratorI {
public:
    virtual ~PointListIteratorI() = default;
};

/// Points of a job. Text is the point id, unique text the record id as a decimal number. Only record ids are kept; a
/// row's values are read when it is shown.
class VELLOR_EXPORT PointListIteratorC : public RowListC, public PointListIteratorI {
public:
    explicit PointListIteratorC(ODM::DbDatabaseC* job, const DMPointFilterSettingC& filter = DMPointFilterSettingC());
    PointListIteratorC(ODM::DbDatabaseC* job, const FilterSettingC& filter);

    /// Of the current row; null in an empty list.
    ODM::DbTechnicalPointRefC GetPointRef() const;
    ODM::DbDatabaseC* GetDatabase() const { return m_pJob; }
    std::vector<unsigned> GetIds() const;
    /// False and no change when the list lacks it.
    bool Choose(const ODM::DbTechnicalPointRefC& point);
    /// A list of certain points has this one, too, from the next Reload on.
    void TakeIn(const ODM::DbTechnicalPointRefC& point);
    /// Reads the job again; marks and, where it still exists, the current row stay.
    bool Reload();

    bool Search(const StringC& text, bool nearest = false) override;
    bool SearchUnique(const StringC& text, bool nearest = false) override;
    bool SearchAnyCase(const StringC& text, bool onlyBeginning = false) override;
    const StringC& GetUniqueStr() override;
    bool IsDeletable() override;
    bool Delete() override;
    GUI::ListIteratorC* Clone() override;
    bool IsMarked() override;
    void SetMarked(bool marked) override;

protected:
    int CountRows() const override { return m_ids.GetCount(); }
    StringC GetRowText(int row) const override;

private:
    unsigned GetCurrentId() const { return GetRow() >= 0 ? m_ids[GetRow()] : 0; }
    bool MoveTo(unsigned id);

    ODM::DbDatabaseC* m_pJob;
    DMPointFilterSettingC m_filter;
    std::optional<std::vector<unsigned>> m_only;
    ODM::PointRowsC m_ids;
    std::unordered_set<unsigned> m_marked;
    StringC m_strUnique;
};

/// Scans of a job; text and unique text are the scan's name, the marks are those kept in the job.
class VELLOR_EXPORT ScanListIteratorC : public RowListC {
public:
    explicit ScanListIteratorC(ODM::DbDatabaseC* job);

    ODM::DbScanRefC GetScanRef() const;

    bool IsMarked() override;
    void SetMarked(bool marked) override;

protected:
    int CountRows() const override { return static_cast<int>(m_scans.size()); }
    StringC GetRowText(int row) const override;

private:
    std::vector<ODM::DbScanRefC> m_scans;
};

}  // namespace ABL
