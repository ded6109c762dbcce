#pragma once

#include "GUIEx_ProgressManager.h"
#include "PCC_Progress.h"

namespace PCC {

/// The shared counter under the names of this namespace.
struct ProgressCounter : GUIEx::ProgressManager {
    explicit ProgressCounter(ProgressI* sink = nullptr) : ProgressManager(sink) {}

    void Init(CountT total) { SetMaximum(total); }
    void Report() const { Refresh(); }
    bool Advance(CountT count) { return Update(count); }
};

}  // namespace PCC
