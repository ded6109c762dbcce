#pragma once

#include "GUIEx_Progress.h"

namespace PCC {

/// The shared sink under the name of this namespace.
class ProgressI : public GUIEx::ProgressI {
public:
    virtual bool IsCancelled() = 0;
    bool IsCanceled() final { return IsCancelled(); }

protected:
    ~ProgressI() = default;
};

}  // namespace PCC
