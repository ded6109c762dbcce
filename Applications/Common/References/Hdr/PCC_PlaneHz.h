#pragma once

#include "PCC_PlanePrimitive.h"

namespace PCC {

/// The horizontal plane at the height of one point; distances are positive above it.
class PlaneHz : public PlanePrimitive {
public:
    PlaneHz() : PlanePrimitive("PlaneHz") {}

    /// In place of the one before.
    void AddPoint(const Point& point, const StringC& name) override;
    bool Calculate() override;
};

}  // namespace PCC
