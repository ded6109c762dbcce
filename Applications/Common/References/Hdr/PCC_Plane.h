#pragma once

#include "PCC_PlanePrimitive.h"

namespace PCC {

/// The plane through three points. Its normal points to where they are seen anticlockwise.
class Plane : public PlanePrimitive {
public:
    Plane() : Plane("Plane") {}

    void AddPoint(const Point& point, const StringC& name) override;
    bool Calculate() override;

protected:
    explicit Plane(const char* xmlElement) : PlanePrimitive(xmlElement) {}
};

}  // namespace PCC
