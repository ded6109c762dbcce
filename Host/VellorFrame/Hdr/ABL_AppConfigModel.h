#pragma once

#include "ABL_Version.h"
#include "API_Export.h"
#include "API_String.h"
#include "GUI_GModel.h"
#include "OBS_Subject.h"

namespace ODM {
class DbApplicationRefC;
class DbDatabaseC;
}  // namespace ODM

namespace ABL {

class AppConfigBaseC;

/// An application's settings: items, and the identity under which they are stored. Applications derive from it.
class VELLOR_EXPORT AppConfigModelC : public GUI::GModelC {
public:
    /// @param settings an object that stores itself, for applications that keep their settings there
    explicit AppConfigModelC(AppConfigBaseC* settings = nullptr);
    ~AppConfigModelC() override;

    AppConfigModelC(const AppConfigModelC&) = delete;
    AppConfigModelC& operator=(const AppConfigModelC&) = delete;

    AppConfigBaseC* GetSettings() const { return m_pSettings; }

    // They name the archive. A derived model may change them after a load and load again.
    int GetApplicationId() const { return m_iApplicationId; }
    void SetApplicationId(int id) { m_iApplicationId = id; }
    int GetConfigurationId() const { return m_iConfigurationId; }
    void SetConfigurationId(int id) { m_iConfigurationId = id; }
    unsigned GetVersion() const { return m_uVersion; }
    void SetVersion(unsigned version) { m_uVersion = version; }
    StringC GetTitle() const { return m_strTitle; }
    void SetTitle(const StringC& title) { m_strTitle = title; }
    int GetSensorKind() const { return m_iSensorKind; }
    void SetSensorKind(int kind) { m_iSensorKind = kind; }

    /// False until the first load, true after it also when nothing was stored.
    bool IsLoaded() const { return m_bLoaded; }
    void SetLoaded(bool loaded) { m_bLoaded = loaded; }
    /// Set by pages, cleared by whoever stored.
    virtual bool IsChanged() const { return m_bChanged; }
    void SetChanged(bool changed) { m_bChanged = changed; }

    /// Up to 17 characters.
    StringC GetDisplayMaskName() const { return m_strDisplayMaskName; }
    virtual void SetDisplayMaskName(const StringC& name);
    bool GetLogOn() const { return m_bLogOn; }
    void SetLogOn(bool on) { m_bLogOn = on; }
    StringC GetLogFile() const { return m_strLogFile; }
    void SetLogFile(const StringC& file) { m_strLogFile = file; }
    StringC GetLogFormat() const { return m_strLogFormat; }
    void SetLogFormat(const StringC& format) { m_strLogFormat = format; }
    void ResetLog();

    // Between the settings object and the items.
    virtual void ReadFromConfig() {}
    virtual void WriteToConfig() {}

    /// Writes the items as a result of this application record. Nothing reads it back.
    bool Store(ODM::DbDatabaseC* job, const ODM::DbApplicationRefC& application) const;

    /// Of an installed application or component; false, and the version unchanged, when unknown.
    static bool ReadAppVersion(int applicationId, VersionC& version);

    /// Another set of stored settings; models load again on (0, 0xFFFE).
    static bool SelectConfigSet(const StringC& name);
    static OBS::SubjectC* GetConfigSetSubject();

private:
    AppConfigBaseC* m_pSettings;
    int m_iApplicationId = 0;
    int m_iConfigurationId = 0;
    unsigned m_uVersion = 0;
    StringC m_strTitle;
    int m_iSensorKind = 0;
    bool m_bLoaded = false;
    bool m_bChanged = false;
    StringC m_strDisplayMaskName;
    bool m_bLogOn = false;
    StringC m_strLogFile;
    StringC m_strLogFormat;
};

}  // namespace ABL
