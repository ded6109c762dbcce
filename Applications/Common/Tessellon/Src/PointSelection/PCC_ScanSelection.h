#pragma once

#include "API_String.h"
#include "ODM_DbScan.h"
#include "SDI_Scan.h"
#include "UTL_Command.h"

#include <memory>
#include <vector>

namespace PCC {

/// Scans of a job, chosen or just measured.
struct ScanSelection {
    unsigned TotalPointCount = 0;
    StringC Name;                                    ///< of all scans, with commas between them
    std::vector<unsigned> UniqueIds;                 ///< record ids, in the order of Scans
    std::vector<std::shared_ptr<SDI::ScanC>> Scans;  ///< with folder and file name

    void Add(const ODM::DbScanRefC& scan);
    /// Leaves out the scans whose files are missing or damaged; gives their names.
    StringC RemoveUnreadable();
};

// The marks of the measurement job's scans, which lists and maps share.
bool ReadScanSelection(std::vector<unsigned>& scanIds);
/// Marks exactly these.
void ApplyScanSelection(const std::vector<unsigned>& scanIds);

/// Marks scans of the measurement job.
class ScanSelectionCommand : public UTL::CommandI {
public:
    bool Execute() override;

    std::vector<unsigned> m_scanIds;
    bool m_bSelect = true;  ///< exactly the listed scans get the mark; false: they lose it
};

/// Writes the points of a scan file as text, one a line. False when that failed: the file before is still there.
bool ExportToText(const StringC& scanPath, const StringC& textPath);

}  // namespace PCC
