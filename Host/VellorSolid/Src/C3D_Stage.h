#pragma once

#include "C3D_Parallel.h"

#include <atomic>

namespace C3D {

/// Thrown out of an operation that the user interrupted.
struct InterruptedT {};

/// Between the threads that work and the one that shows how far they are.
struct StageStateT {
    std::atomic<float> m_fDone = 0.0F;
    std::atomic<bool> m_bStopped = false;
};

/// One stage of a long operation. From any thread of it: reports its part of the progress, and ends the operation when
/// the user wants that. On a controller a step between two questions must not take longer than a moment.
class StageC {
public:
    StageC(StageStateT& state, float start, float end) : m_state(state), m_fStart(start), m_fEnd(end) { Report(0.0F); }

    void Report(float done) const
    {
        m_state.m_fDone = m_fStart + (m_fEnd - m_fStart) * done;
        Check();
    }
    void Check() const
    {
        if (m_state.m_bStopped) {
            throw InterruptedT();
        }
    }

    /// work(begin, end) on all cores.
    template <class WorkT>
    void ForBlocks(std::size_t count, const WorkT& work) const
    {
        constexpr std::size_t blockSize = 1000;
        std::atomic<std::size_t> done = 0;
        C3D::ForBlocks(count, blockSize, [&](std::size_t begin, std::size_t end) {
            work(begin, end);
            done += end - begin;
            Report(static_cast<float>(done) / static_cast<float>(count));
        });
    }

private:
    StageStateT& m_state;
    float m_fStart;
    float m_fEnd;
};

}  // namespace C3D
