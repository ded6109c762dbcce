#pragma once

#include "ABL_AppConfigController.h"
#include "ABL_AppConfigModel.h"
#include "OBS_Observer.h"
#include "OBS_Subject.h"

namespace TLY {

/// Settings of a sensor. The inventory has none of its own yet: whoever adds some derives from model and controller.
class VELLOR_EXPORT ConfigModelC : public ABL::AppConfigModelC {
public:
    OBS::SubjectC* GetSubject() { return &m_subject; }  ///< of what was changed, by the code given to NotifyChange
    void NotifyChange(int code);                        ///< unless notification is off

    /// Off while the settings only get where they are shown.
    void EnableNotification(bool enabled) { m_bNotificationEnabled = enabled; }
    bool IsNotificationEnabled() const { return m_bNotificationEnabled; }

private:
    bool m_bNotificationEnabled = true;
    OBS::SubjectC m_subject;
};

/// Made by each sensor with a model that has the stored settings.
class VELLOR_EXPORT ConfigControllerC : public ABL::AppConfigControllerC {
public:
    /// @param sensorKind of ABL::SystemStateC
    explicit ConfigControllerC(int sensorKind);

    bool SetModel(GUI::ModelC* model) override;  ///< refuses all but a ConfigModelC
    ConfigModelC* GetModel() const;

    /// The settings of the other sensor have changed: those that hold whatever is measured with are taken and stored.
    virtual void TakeOver(const ConfigModelC& /*other*/) {}

    void UpdateModel(unsigned id, CPI::ArchiveC* archive) override;
    bool UpdateModelMigrated(unsigned id, CPI::ArchiveC* archive, unsigned stored, unsigned current) override;
    void OnControllerActivated() override;

protected:
    /// For settings of one's own. Whoever derives calls LoadConfigData.
    ConfigControllerC(ConfigModelC* model, int applicationId, int sensorKind, unsigned version, const StringC& title);

    virtual void SetFactoryDefaults() {}
    /// What an older version didn't store stays as it is.
    virtual void ReadConfigValues(CPI::ArchiveC& /*archive*/, unsigned /*version*/) {}
};

/// Tells the settings of one sensor what was changed in those of the other.
class VELLOR_EXPORT ConfigMergerC {
public:
    ConfigMergerC(ConfigModelC* source, std::unique_ptr<ConfigControllerC> target);

private:
    void Merge() const;

    GUI::ModelHandlerC m_source;
    std::unique_ptr<ConfigControllerC> m_pTarget;
    OBS::ObserverC m_observer;
};

}  // namespace TLY
