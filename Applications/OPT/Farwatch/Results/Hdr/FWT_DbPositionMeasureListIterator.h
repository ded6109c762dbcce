#pragma once

#include "FWT_PositionSet.h"
#include "GUIEx_VectorListIterator.h"
#include "ODM_DbTechnicalPoint.h"

#include <map>
#include <memory>
#include <vector>

namespace GUIEx {
class ProgressI;
}

namespace FWT {

/// What lists show of a stored measurement: when it was measured.
class DbTechnicalPointName {
public:
    explicit DbTechnicalPointName(const ODM::DbTechnicalPointRefC& point);
    operator StringC() const { return m_strTime; }

private:
    StringC m_strTime;
};

/// What was measured of one position of a set within a time, the oldest first. Each position is read once.
/// Functions that read from the job let ODM::DbErrorC pass, and list nothing then; those of the list don't throw.
class DbPositionMeasureListIterator
    : public GUIEx::VectorListIterator<ODM::DbTechnicalPointRefC, DbTechnicalPointName> {
public:
    using RunsT = std::vector<ODM::DbApplicationRefC>;

    DbPositionMeasureListIterator();
    ~DbPositionMeasureListIterator() override;

    /// Asked during long queries; cancelled, a query gives nothing. Null for none.
    void SetProgress(GUIEx::ProgressI* progress) { m_pProgress = progress; }

    /// All its runs, and no position. A run is what one opening of the measuring screen stored.
    const RunsT& SetSet(const std::shared_ptr<PositionSet>& set);
    /// Those of its runs that have something of this time, both ends included. Before the first position.
    const RunsT& ApplyFilter(double from, double to);
    /// Stands on the oldest measurement.
    void SetPosition(const PositionPtrT& position);

    std::shared_ptr<PositionSet> GetSet() const { return m_spSet; }
    PositionPtrT GetPosition() const { return m_spPosition; }  ///< null for none
    int GetCurrentIndex() { return IsEmpty() ? -1 : m_nIndex; }

    /// As the user types a date, and perhaps a time behind it; else the text of a row.
    bool Search(const StringC& text, bool nearest = false) override;
    /// The measurement that is nearest in time, of two the earlier.
    bool SearchUnique(const StringC& text, bool nearest = false) override;
    const StringC& GetUniqueStr() override;
    /// Has the set, and no position yet.
    GUI::ListIteratorC* Clone() override;
    bool IsDeletable() override { return false; }
    bool Delete() override { return false; }

private:
    using RowsT = std::vector<ODM::DbTechnicalPointRefC>;

    void LoadRuns();
    void LoadPosition(const StringC& name, RowsT& rows) const;
    void MoveTo(int index);
    int FindNotBefore(double dateTime) const;  ///< the number of rows when all are older

    std::shared_ptr<PositionSet> m_spSet;
    PositionPtrT m_spPosition;
    RunsT m_runs;
    std::map<StringC, RowsT> m_cache;
    RowsT* m_pRows = nullptr;  ///< of the position, in the cache
    double m_dFrom = 0.0;
    double m_dTo = 0.0;
    GUIEx::ProgressI* m_pProgress = nullptr;
    StringC m_strUnique;
};

}  // namespace FWT
