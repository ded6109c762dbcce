#pragma once

#include "API_String.h"

namespace PBR {

class PrismCalcResult;

/// The log file, with one row for each stored measurement.
class ResultLog {
public:
    /// Into the same file until CloseLog, unless that was taken away. False when it can't be written.
    bool WriteLogRow(const StringC& fileName, const StringC& row);
    void CloseLog() { m_strPath = StringC(); }
    void DisableLog();  ///< for the rest of the run
    bool IsLogDisabled() const { return m_bDisabled; }

    static bool IsDeviceFull();  ///< less than 50 KiB are free

private:
    const StringC& FindFile(const StringC& fileName);

    StringC m_strPath;
    bool m_bDisabled = false;
};

/// A row without line end.
StringC FormatRow(const StringC& stationId, const StringC& pointId, const PrismCalcResult& result,
                  double tiltingAxisError);

}  // namespace PBR
