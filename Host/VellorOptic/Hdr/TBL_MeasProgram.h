#pragma once

#include "API_Export.h"

#include <vector>

namespace TBL {

/// Steps for one target; may go right after the program was started.
class VELLOR_EXPORT MeasProgramC {
public:
    enum StepT {
        MP_TurnFace1 = 1,
        MP_TurnFace2 = 2,
        MP_Measure = 3,
        MP_Store = 5,
        MP_ChangeFace = 6,
        MP_KeepFirst = 7,
        MP_KeepSecond = 8,
        MP_Average = 13,  ///< of the two kept measurements; nothing with fewer
        MP_OverviewPicture = 16,
        MP_TelescopePicture = 17,
    };
    struct EntryT {
        int m_iStep;
        bool m_bFollow;  ///< the telescope stays on the target that it is tracking
    };

    void Clear() { m_steps.clear(); }
    void Append(int step) { m_steps.push_back({step, false}); }
    void AppendFollow(int step) { m_steps.push_back({step, true}); }
    const std::vector<EntryT>& GetSteps() const { return m_steps; }

private:
    std::vector<EntryT> m_steps;
};

}  // namespace TBL
