#include "ODM_DbFunctions.h"

#include "ODM_DbData.h"

#include <sqlite3.h>

#include <cmath>

namespace ODM {
namespace {

double GetCoordinate(sqlite3_value* data, int axis)
{
    return UnpackCoordinate(sqlite3_value_blob(data), sqlite3_value_bytes(data), axis);
}

void Coordinate(sqlite3_context* context, int, sqlite3_value** values)
{
    sqlite3_result_double(context, GetCoordinate(values[0], sqlite3_value_int(values[1])));
}

void PlanDistance(sqlite3_context* context, int, sqlite3_value** values)
{
    const double north = GetCoordinate(values[0], 0) - sqlite3_value_double(values[1]);
    const double east = GetCoordinate(values[0], 1) - sqlite3_value_double(values[2]);
    sqlite3_result_double(context, std::hypot(north, east * sqlite3_value_double(values[3])));
}

}  // namespace

void RegisterFunctions(sqlite3* connection)
{
    constexpr int flags = SQLITE_UTF8 | SQLITE_DETERMINISTIC;

    sqlite3_create_function(connection, "coordinate", 2, flags, nullptr, Coordinate, nullptr, nullptr);
    sqlite3_create_function(connection, "plan_distance", 4, flags, nullptr, PlanDistance, nullptr, nullptr);
}

}  // namespace ODM
