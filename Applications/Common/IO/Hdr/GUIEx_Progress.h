#pragma once

namespace GUIEx {

/// Where a long operation reports to, and what tells it to stop. Here, below all screens, because computations use it.
class ProgressI {
public:
    virtual void SetProgress(float percentage) = 0;
    virtual bool IsCanceled() = 0;

protected:
    ~ProgressI() = default;
};

}  // namespace GUIEx
