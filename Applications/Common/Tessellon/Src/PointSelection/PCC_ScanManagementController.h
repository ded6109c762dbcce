#pragma once

#include "PCC_DataSelectionController.h"
#include "PCC_ScanSelection.h"

namespace PCC {

/// The choice of scans by their marks.
class ScanManagementController : public DataSelectionController {
public:
    explicit ScanManagementController(int jobKind);

    const ScanSelection& GetScanSelection() const { return m_selection; }

protected:
    bool TakeSelection() override;

private:
    ScanSelection m_selection;
};

}  // namespace PCC
