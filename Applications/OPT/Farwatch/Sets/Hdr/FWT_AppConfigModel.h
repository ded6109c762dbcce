#pragma once

#include "FWT_AlignmentAzimuth.h"
#include "FWT_ResectionSet.h"
#include "GUI_Model.h"

namespace FWT {

/// What a new monitoring set starts with.
struct MonitoringDefaults {
    bool StoreMeasPoint = PositionSet::DEFAULT_STORE_MEAS_POINT;
    bool UseTwoFaces = PositionSet::DEFAULT_USE_TWO_FACES;
    bool PositToLast = PositionSet::DEFAULT_POSIT_TO_LAST;
    bool AsSolid = false;
    bool ShowMeasErrors = PositionSet::DEFAULT_SHOW_MEAS_ERRORS;
    bool UseBlander = false;
    bool BackupOn = true;
    short MeasErrTimeout = PositionSet::DEFAULT_MEAS_ERROR_TIMEOUT;
    unsigned short MeasMode = 1;
    unsigned short LowVisMode = 0;
    float Blander = 0.5F;  ///< metres
    bool SleepOn = false;
    int SleepSeconds = 60;
    double AlignmentAz = AlignmentAzimuth::NONE;
};

/// The same for the set of the station setup, and where that was measured last.
struct ResectionDefaults {
    unsigned short Method = ResectionSet::RM_PositionHeightOrientation;
    bool UseTwoFaces = true;
    bool IsAutomatic = true;
    int Interval = ResectionSet::DEFAULT_INTERVAL;
    bool ShowResults = true;
    short MinReflectors = ResectionSet::DEFAULT_MIN_REFLECTORS;
    bool CQ_On = true;
    double TolOri = ResectionSet::DEFAULT_TOL_ORI;
    float TolPos = ResectionSet::DEFAULT_TOL_POS;
    float TolHeight = ResectionSet::DEFAULT_TOL_HEIGHT;
    bool CalcScale = false;
    unsigned short JobDevice = 0;  ///< 0 without a job
    StringC JobName;
};

/// The application's settings. Whoever needs them makes a model, loads it, and stores it when something changed.
class AppConfigModel : public GUI::ModelC {
public:
    static constexpr int DEFAULT_REBOOT_HOURS = 12;

    void Load();   ///< the defaults when nothing of this version is stored
    bool Store();  ///< false: the old settings are still there

    bool GetRemoteControl() const { return m_values.m_bRemoteControl; }
    void SetRemoteControl(bool on) { m_values.m_bRemoteControl = on; }
    int GetRebootEveryHours() const { return m_values.m_iRebootHours; }  ///< 0 for never
    void SetRebootEveryHours(int hours) { m_values.m_iRebootHours = hours; }
    const MonitoringDefaults& GetMonitoringDefaults() const { return m_values.m_monitoring; }
    void SetMonitoringDefaults(const MonitoringDefaults& defaults) { m_values.m_monitoring = defaults; }
    const ResectionDefaults& GetResectionDefaults() const { return m_values.m_resection; }
    void SetResectionDefaults(const ResectionDefaults& defaults) { m_values.m_resection = defaults; }

private:
    struct ValuesT {
        bool m_bRemoteControl = false;
        int m_iRebootHours = DEFAULT_REBOOT_HOURS;
        MonitoringDefaults m_monitoring;
        ResectionDefaults m_resection;

        template <class VisitT>
        bool Visit(VisitT visit);
    };
    ValuesT m_values;
};

}  // namespace FWT
