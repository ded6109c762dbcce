#pragma once

#include "UTL_Command.h"

#include <vector>

namespace PCC {

/// Marks scans of the measurement job.
class ScanSelectionCommand : public UTL::CommandI {
public:
    bool Execute() override;

    std::vector<unsigned> m_scanIds;
    bool m_bSelect = true;  ///< exactly the listed scans get the mark; false: they lose it
};

}  // namespace PCC
