#pragma once

#include "API_String.h"
#include "ODM_DbGenericResultAccessor.h"
#include "SDI_CoordinatePoint.h"

namespace FWT {

// The records of monitoring in a job. Attach one to an entry, then read or write; a field that is missing reads as its
// default.

/// The settings that every set has, on the set's own entry.
class DbPositionSetAccessor : public ODM::DbGenericResultAccessorC {
public:
    const char* GetAccessorName() const override { return "FarwatchSet"; }
    void InitDefaults() override;

    StringC GetName() const;
    void SetName(const StringC& name);
    unsigned short GetPointsCount() const;
    void SetPointsCount(unsigned short count);
    bool GetUseTwoFaces() const;
    void SetUseTwoFaces(bool on);
    bool GetStoreMeasPoint() const;
    void SetStoreMeasPoint(bool on);
    bool GetPositToLast() const;
    void SetPositToLast(bool on);
    bool GetShowMeasErrors() const;
    void SetShowMeasErrors(bool on);
    short GetMeasErrorTimeout() const;
    void SetMeasErrorTimeout(short seconds);
    StringC GetDefaultReflector() const;
    void SetDefaultReflector(const StringC& name);
};

/// With those of a monitoring set.
class DbMonitoringSetAccessor : public DbPositionSetAccessor {
public:
    static constexpr int LONGEST_MASTERS = 254;

    void InitDefaults() override;

    bool GetAsSolid() const;
    void SetAsSolid(bool on);
    bool GetUseBlander() const;
    void SetUseBlander(bool on);
    float GetBlander() const;
    void SetBlander(float metres);
    int GetMeasureMode() const;
    void SetMeasureMode(int mode);
    int GetLowVisMode() const;
    void SetLowVisMode(int mode);
    /// Names with commas between them; a longer text is refused.
    StringC GetMasterReflects() const;
    void SetMasterReflects(const StringC& names);
    bool GetBackupOn() const;
    void SetBackupOn(bool on);
    bool GetSleepOn() const;
    void SetSleepOn(bool on);
    int GetSleepSeconds() const;
    void SetSleepSeconds(int seconds);
    double GetAlignmentAz() const;
    void SetAlignmentAz(double stored);
};

/// One position, on its point result below the set's entry.
class DbPositionAccessor : public ODM::DbGenericResultAccessorC {
public:
    const char* GetAccessorName() const override { return "FarwatchPoint"; }
    void InitDefaults() override;

    StringC GetName() const;
    void SetName(const StringC& name);
    StringC GetReflectorName() const;
    void SetReflectorName(const StringC& name);
    // Components that are not stored stay as they are.
    void GetCoordinates(SDI::CoordinatePointC& point) const;
    void SetCoordinates(const SDI::CoordinatePointC& point);
    void GetExpected(SDI::CoordinatePointC& point) const;
    void SetExpected(const SDI::CoordinatePointC& point);
    void GetLastMeasured(SDI::CoordinatePointC& point) const;
    void SetLastMeasured(const SDI::CoordinatePointC& point);
    double GetLastMeasTime() const;  ///< date-time, 0 for never
    void SetLastMeasTime(double dateTime);
    bool GetLastTryFailed() const;
    void SetLastTryFailed(bool failed);
    double GetAlignmentAz() const;
    void SetAlignmentAz(double stored);
};

/// On the entry that the points of a measuring run belong to: which set was measured.
class DbMonitoringMeasSettingAccessor : public ODM::DbGenericResultAccessorC {
public:
    const char* GetAccessorName() const override { return "TM_SetMeasuring"; }

    int GetSetUniqueId() const;  ///< -1 for none
    void SetSetUniqueId(int id);
};

/// On the set's entry: rounds with measurements so far. On that of a run: the last round in it.
class DbMonitoringMeasResultAccessor : public ODM::DbGenericResultAccessorC {
public:
    const char* GetAccessorName() const override { return "TM_SetMeasuring"; }

    int GetSetCount() const;  ///< -1 for none
    bool IsSetCountMissing() const;
    void SetSetCount(int count);
    double GetLastMeas() const;  ///< date-time, 0 for never
    void SetLastMeas(double dateTime);
};

}  // namespace FWT
