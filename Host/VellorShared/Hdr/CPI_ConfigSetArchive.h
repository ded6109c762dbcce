#pragma once

#include "CPI_Archive.h"

namespace CPI {

/// Found by application id and archive id.
class VELLOR_EXPORT FileArchiveC : public ArchiveC {
protected:
    FileArchiveC(const StringC& folder, int applicationId, int archiveId);
    bool LoadBytes(std::string& bytes) override;
    bool StoreBytes(const std::string& bytes) override;

private:
    StringC m_strPath;
};

/// Belongs to the configuration set in use.
class VELLOR_EXPORT ConfigSetArchiveC : public FileArchiveC {
public:
    ConfigSetArchiveC(int applicationId, int archiveId);

    static StringC GetSet();
    /// A new name starts without records. ABL::AppConfigModelC::SelectConfigSet also tells the models.
    static bool SelectSet(const StringC& name);
};

/// One for the controller, whatever the set.
class VELLOR_EXPORT SystemArchiveC : public FileArchiveC {
public:
    SystemArchiveC(int applicationId, int archiveId);
};

/// As long as the host program runs.
class VELLOR_EXPORT TemporaryArchiveC : public ArchiveC {
public:
    TemporaryArchiveC(int applicationId, int archiveId) : m_iApplicationId(applicationId), m_iArchiveId(archiveId) {}

protected:
    bool LoadBytes(std::string& bytes) override;
    bool StoreBytes(const std::string& bytes) override;

private:
    int m_iApplicationId;
    int m_iArchiveId;
};

}  // namespace CPI
