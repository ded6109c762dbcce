#pragma once

struct sqlite3;

namespace ODM {

/// Functions for SQL texts: coordinate(data, axis) of a packed position, and plan_distance(data, north, east, factor)
/// to a place, with the factor that makes differences of easting comparable.
void RegisterFunctions(sqlite3* connection);

}  // namespace ODM
