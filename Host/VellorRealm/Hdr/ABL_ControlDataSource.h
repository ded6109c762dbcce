#pragma once

#include "ABL_ControlDataIterator.h"

#include <memory>
#include <vector>

namespace ABL {

/// The lines and areas of all jobs that serve as control data, as one list.
class VELLOR_EXPORT ControlDataSourceC {
public:
    static ControlDataSourceC* Instance();

    bool HasControlData() const;  ///< at least one such job is open

    /// (0, 0, 0): every line. (2, 1, 0): one entry whose id is no line's but a count of changes: who has read the lines
    /// reads them again when it differs. Never null.
    std::shared_ptr<ControlDataIteratorC> Query(int a, int b, int c);

private:
    unsigned CountChanges();

    std::vector<unsigned> m_revisions;  ///< of the jobs when last asked
    unsigned m_uChanges = 1;
};

}  // namespace ABL
