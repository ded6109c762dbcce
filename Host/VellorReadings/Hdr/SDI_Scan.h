/*
 * Plain holder of what is known about one scan: name, point count, time, state, and the folder and
 * file of its data. The fields don't depend on each other, and nothing here opens a file or checks
 * a value.
 */
#pragma once

#include "API_Export.h"
#include "API_String.h"

namespace SDI {

/// A scan of a job, in memory.
class VELLOR_EXPORT ScanC {
public:
    enum StateT { SS_None = 0, SS_Prepared = 1, SS_Measured = 2 };

    const StringC& GetName() const { return m_strName; }
    void SetName(const StringC& name) { m_strName = name; }
    unsigned GetPointCount() const { return m_uPointCount; }
    void SetPointCount(unsigned pointCount) { m_uPointCount = pointCount; }
    /// Date-time.
    double GetTimeStamp() const { return m_dTimeStamp; }
    void SetTimeStamp(double timeStamp) { m_dTimeStamp = timeStamp; }
    int GetState() const { return m_iState; }
    // Any number is kept, also one outside StateT; point count and time stay as they are.
    void SetState(int state) { m_iState = state; }

    /// Empty means the job's scan folder.
    const StringC& GetScanDataFilePath() const { return m_strFilePath; }
    // Returns true for every text, so the result doesn't tell whether the folder exists.
    bool SetScanDataFilePath(const StringC& folder)
    {
        m_strFilePath = folder;
        return true;
    }
    const StringC& GetScanDataFileName() const { return m_strFileName; }
    bool SetScanDataFileName(const StringC& name)
    {
        m_strFileName = name;
        return true;
    }

private:
    StringC m_strName;
    unsigned m_uPointCount = 0;
    double m_dTimeStamp = 0.0;
    int m_iState = SS_None;
    StringC m_strFilePath;
    StringC m_strFileName;
};

}  // namespace SDI
