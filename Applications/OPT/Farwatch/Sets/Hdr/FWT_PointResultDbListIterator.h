#pragma once

#include "ABL_CommonDbListIterator.h"
#include "ODM_DbApplication.h"
#include "ODM_DbPointResult.h"

namespace FWT {

/// Takes it out of its set, inside the caller's transaction. A copy that the set made of its point goes along, unless
/// another set has it, too; where stations stand on it, it is hidden.
void DeletePosition(const ODM::DbPointResultRefC& position);

/// The stored positions of a set. Text is the point id, unique text the record's own as a decimal number.
class PointResultDbListIterator : public ABL::CommonDbListIteratorC {
public:
    /// Empty before.
    void Init(const StringC& role, const ODM::DbApplicationRefC& set);
    ODM::DbPointResultRefC GetCurrentRecord() { return m_records.Get(); }  ///< null in an empty list

    bool LoadList() override;
    int GetItemCount() override;
    bool IsEmpty() override { return GetItemCount() == 0; }
    const StringC& GetElementStr() override;
    const StringC& GetUniqueStr() override;
    // Exact ones only.
    bool Search(const StringC& text, bool nearest = false) override;
    bool SearchUnique(const StringC& text, bool nearest = false) override;
    bool IsDeletable() override { return !IsEmpty(); }
    bool Delete() override;

private:
    template <class MatchT>
    bool MoveTo(MatchT matches);

    ODM::DbApplicationRefC m_refApp;
    std::string m_strRole;
    ODM::DbPointResultIteratorC m_records;
    StringC m_strElement;
    StringC m_strUnique;
};

}  // namespace FWT
