#pragma once

#include "PCC_PlanePrimitive.h"

namespace PCC {

/// The vertical plane through two points. Its normal points to the right of the way from the first to the second, or to
/// the left when the first lies higher than 100 m.
class PlaneVt : public PlanePrimitive {
public:
    PlaneVt() : PlanePrimitive("PlaneVt") {}

    void AddPoint(const Point& point, const StringC& name) override;
    bool Calculate() override;
};

}  // namespace PCC
