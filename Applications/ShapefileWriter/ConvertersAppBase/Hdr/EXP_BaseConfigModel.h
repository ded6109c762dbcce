#pragma once

#include "ABL_AppConfigController.h"
#include "ABL_AppConfigModel.h"
#include "ABL_DMPointFilterSetting.h"

namespace EXP {

/// What the user chooses once for many exports; stored with the program's settings.
class BaseConfigModelC : public ABL::AppConfigModelC {
public:
    enum Export2DeviceDirectoryT { ED_Data = 0, ED_Job = 1 };

    unsigned GetExportFlag() const { return m_values.m_uExportFlags; }
    void SetExportFlag(unsigned flags) { m_values.m_uExportFlags = flags; }
    bool IsExportFlagOn(unsigned flag) const { return (GetExportFlag() & flag) == flag; }
    void ModifyExportFlag(unsigned flag, bool on)
    {
        SetExportFlag(on ? GetExportFlag() | flag : GetExportFlag() & ~flag);
    }
    ABL::DMPointFilterSettingC& GetPointFilterSetting() { return m_values.m_filter; }
    int GetOutputFolderType() const { return m_values.m_uFolderType; }
    void SetOutputFolderType(int type) { m_values.m_uFolderType = static_cast<unsigned short>(type); }
    int GetExportDevice() const { return static_cast<int>(m_values.m_uDevice); }
    void SetExportDevice(int device) { m_values.m_uDevice = static_cast<unsigned>(device); }

    /// False: the archive is of another kind, and the rest cannot be read.
    bool Read(CPI::ArchiveC& archive);
    void Write(CPI::ArchiveC& archive);

private:
    struct ValuesT {
        unsigned m_uExportFlags = 0x3FF;
        ABL::DMPointFilterSettingC m_filter;
        unsigned short m_uFolderType = ED_Data;
        unsigned m_uDevice = 1;

        /// In the order of the record.
        template <class VisitT>
        bool Visit(VisitT visit);
    };
    ValuesT m_values;
};

}  // namespace EXP
