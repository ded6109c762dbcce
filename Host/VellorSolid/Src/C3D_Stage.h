#pragma once

#include "C3D_Parallel.h"
#include "C3D_ProgressState.h"

namespace C3D {

/// Thrown out of an operation that the user interrupted.
struct InterruptedT {};

/// One stage of a long operation: reports its part of the progress and ends the operation when the user wants that.
class StageC {
public:
    StageC(ProgressStateC* progress, float start, float end) : m_pProgress(progress), m_fStart(start), m_fEnd(end)
    {
        Report(0.0F);
    }

    void Report(float done) const
    {
        if (!GoesOn(done)) {
            throw InterruptedT();
        }
    }

    /// work(begin, end) on all cores.
    template <class WorkT>
    void ForBlocks(std::size_t count, const WorkT& work) const
    {
        constexpr std::size_t blockSize = 1000;
        if (!C3D::ForBlocks(count, blockSize, work, [this](float done) { return GoesOn(done); })) {
            throw InterruptedT();
        }
    }

private:
    bool GoesOn(float done) const
    {
        if (m_pProgress == nullptr) {
            return true;
        }
        m_pProgress->Report(m_fStart + (m_fEnd - m_fStart) * done);
        return !m_pProgress->IsInterrupted();
    }

    ProgressStateC* m_pProgress;
    float m_fStart;
    float m_fEnd;
};

}  // namespace C3D
