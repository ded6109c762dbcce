#pragma once

#include "GTK_DesignPoint.h"

#include <vector>

namespace GTK {

bool IsAt(double chainage, double other);  ///< within the tolerance
bool IsOneOf(const GtkDesignPointC& point, unsigned types);

/// By which a point is listed: where offset elements meet belongs to its corner, however far along it counts.
double GetListChainage(const GtkDesignPointC& point);
/// In a list that is sorted by it; the end when no point has this chainage.
std::vector<GtkDesignPointC>::iterator FindPointAt(std::vector<GtkDesignPointC>& points, double chainage);

}  // namespace GTK
