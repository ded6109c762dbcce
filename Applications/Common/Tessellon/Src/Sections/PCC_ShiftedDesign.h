#pragma once

#include "PCC_Point.h"

#include <functional>
#include <vector>

namespace PCC {

class AppModel;
struct Section;

/// Moves an outline within the plane with this normal to where the deviation is 0. Parts of it whose deviation can't be
/// told stay.
std::vector<Point> ShiftOutline(const std::vector<Point>& outline, const Point& normal,
                                const std::function<double(const Point&)>& getDeviation);

/// The design that deviations of a section count from; empty while the reference isn't shifted.
std::vector<std::vector<Point>> GetShiftedDesign(AppModel& model, const Section& section);

}  // namespace PCC
