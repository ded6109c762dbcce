#pragma once

#include "API_Export.h"
#include "UTL_RefCounter.h"

namespace CPI {
class ArchiveC;
}

namespace ABL {

/// A settings object that stores itself.
class VELLOR_EXPORT AppConfigBaseC : public UTL::RefCounterC {
public:
    unsigned GetConfigurationId() const { return m_uConfigurationId; }
    void SetConfigurationId(unsigned id) { m_uConfigurationId = id; }
    unsigned GetApplicationId() const { return m_uApplicationId; }
    void SetApplicationId(unsigned id) { m_uApplicationId = id; }
    unsigned GetVersion() const { return m_uVersion; }
    void SetVersion(unsigned version) { m_uVersion = version; }

    /// True, also when nothing is stored.
    virtual bool Load();
    /// False: the old archive is still there.
    virtual bool Store();

    /// The archive may have any version; null when nothing is stored.
    virtual void LoadFromArchive(unsigned id, CPI::ArchiveC* archive) = 0;
    virtual void StoreToArchive(unsigned id, CPI::ArchiveC* archive) = 0;

private:
    unsigned m_uConfigurationId = 0;
    unsigned m_uApplicationId = 0;
    unsigned m_uVersion = 0;
};

}  // namespace ABL
