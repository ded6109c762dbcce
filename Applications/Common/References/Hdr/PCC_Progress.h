#pragma once

namespace PCC {

/// Where a long operation reports to, and what tells it to stop.
class ProgressI {
public:
    virtual void SetProgress(float percentage) = 0;
    virtual bool IsCancelled() = 0;

protected:
    ~ProgressI() = default;
};

}  // namespace PCC
