#pragma once

#include "GUIEx_VectorListIterator.h"
#include "ODM_DbApplication.h"

#include <vector>

namespace FWT {

/// Name of the set that an entry of the job holds.
class DbApplicationName {
public:
    explicit DbApplicationName(const ODM::DbApplicationRefC& entry);
    operator StringC() const { return m_strName; }

private:
    StringC m_strName;
};

/// The sets of one family in a job, as stored.
class PositionSetDbListIterator : public GUIEx::VectorListIterator<ODM::DbApplicationRefC, DbApplicationName> {
public:
    PositionSetDbListIterator() { SetVector(&m_entries); }
    PositionSetDbListIterator(const PositionSetDbListIterator&) = delete;
    PositionSetDbListIterator& operator=(const PositionSetDbListIterator&) = delete;

    /// Without a job the measurement job.
    void Load(const StringC& appId, const StringC& role, ODM::DbDatabaseC* job = nullptr);
    const std::vector<ODM::DbApplicationRefC>& GetEntries() const { return m_entries; }
    unsigned GetPositionsCount();  ///< of the present set
    bool Delete() override;        ///< the set with its positions; their points stay

private:
    StringC m_sRole;
    StringC m_strAppId;
    std::vector<ODM::DbApplicationRefC> m_entries;
};

}  // namespace FWT
