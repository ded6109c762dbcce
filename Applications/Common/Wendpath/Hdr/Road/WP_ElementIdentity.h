#pragma once

namespace ODM {
class DbDatabaseC;
}

namespace WP {

/// Which job an element comes from.
enum StringlineSourceT {
    SD_RoadJob = 0,
    SD_DataJob = 1,  ///< a second job as a further source of lines
    SD_MeasJob = 2,
};

/// Names an element of a design whatever is loaded. Ids are unique in their job only.
class ElementIdentityC {
public:
    ElementIdentityC() = default;
    /// The job stays its owner's. Elements of the data job need it.
    ElementIdentityC(unsigned uniqueId, StringlineSourceT source, ODM::DbDatabaseC* job)
        : m_uId(uniqueId), m_eSource(source), m_pJob(job)
    {
    }
    ElementIdentityC(const ElementIdentityC&) = default;
    ElementIdentityC& operator=(const ElementIdentityC&) = default;
    virtual ~ElementIdentityC() = default;

    void Init() { *this = ElementIdentityC(); }
    void SetUniqueId(unsigned id) { m_uId = id; }
    void SetSourceData(StringlineSourceT source, ODM::DbDatabaseC* job)
    {
        m_eSource = source;
        m_pJob = job;
    }
    unsigned GetUniqueId() const { return m_uId; }
    StringlineSourceT GetSourceData() const { return m_eSource; }
    ODM::DbDatabaseC* GetSourceDatabase() const { return m_pJob; }

    /// Also the jobs must be the same.
    bool operator==(const ElementIdentityC& other) const
    {
        return m_uId == other.m_uId && m_eSource == other.m_eSource && m_pJob == other.m_pJob;
    }
    bool IsValid() const { return m_uId != 0 && (m_eSource != SD_DataJob || m_pJob != nullptr); }
    bool IsValid(StringlineSourceT source) const { return m_eSource == source && IsValid(); }

private:
    unsigned m_uId = 0;
    StringlineSourceT m_eSource = SD_RoadJob;
    ODM::DbDatabaseC* m_pJob = nullptr;
};

}  // namespace WP
