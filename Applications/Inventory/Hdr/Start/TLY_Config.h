#pragma once

#include "ABL_AppConfigController.h"
#include "ABL_AppConfigModel.h"
#include "OBS_Subject.h"

namespace TLY {

/// Settings of a sensor; each sensor derives its own.
class VELLOR_EXPORT ConfigModelC : public ABL::AppConfigModelC {
public:
    /// Off while pages are filled.
    void EnableNotification(bool enable) { m_bNotificationEnabled = enable; }
    bool IsNotificationEnabled() const { return m_bNotificationEnabled; }
    OBS::SubjectC* GetSubject() { return &m_subject; }

private:
    bool m_bNotificationEnabled = true;
    OBS::SubjectC m_subject;
};

class VELLOR_EXPORT ConfigControllerC : public ABL::AppConfigControllerC {
public:
    ConfigControllerC();

    ConfigModelC* GetModel() const;

    void UpdateModel(unsigned id, CPI::ArchiveC* archive) override;
    bool UpdateModelMigrated(unsigned id, CPI::ArchiveC* archive, unsigned stored, unsigned current) override;
    void ReadModel(unsigned id, CPI::ArchiveC* archive) override;

    void OnControllerActivated() override;
};

}  // namespace TLY
