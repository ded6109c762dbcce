#pragma once

#include "ABL_AppConfigController.h"
#include "ABL_AppConfigModel.h"
#include "ABL_DMPointFilterSetting.h"

namespace EXP {

/// What the user chooses once for many exports; stored with the program's settings.
class BaseConfigModelC : public ABL::AppConfigModelC {
public:
    enum Export2DeviceDirectoryT { ED_Data = 0, ED_Job = 1 };

    unsigned GetExportFlag() const { return m_uExportFlags; }
    void SetExportFlag(unsigned flags) { m_uExportFlags = flags; }
    bool IsExportFlagOn(unsigned flag) const { return (m_uExportFlags & flag) == flag; }
    void ModifyExportFlag(unsigned flag, bool on)
    {
        m_uExportFlags = on ? m_uExportFlags | flag : m_uExportFlags & ~flag;
    }
    ABL::DMPointFilterSettingC& GetPointFilterSetting() { return m_filter; }
    int GetOutputFolderType() const { return m_iFolderType; }
    void SetOutputFolderType(int type) { m_iFolderType = type; }
    int GetExportDevice() const { return m_iDevice; }
    void SetExportDevice(int device) { m_iDevice = device; }

    /// False: the archive is of another kind, and the rest cannot be read.
    bool Read(CPI::ArchiveC& archive);
    void Write(CPI::ArchiveC& archive) const;

private:
    unsigned m_uExportFlags = 0x3FF;
    ABL::DMPointFilterSettingC m_filter;
    int m_iFolderType = ED_Data;
    int m_iDevice = 1;
};

}  // namespace EXP
