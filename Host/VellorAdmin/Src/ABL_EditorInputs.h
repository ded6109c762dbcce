#pragma once

#include <array>

namespace GUI {
class WidgetC;
}
namespace ODM {
class DbDatabaseC;
}
namespace SDI {
class PositionC;
}

namespace ABL {

/// The position as screens show it: in the job's grid, or without coordinates when it does not convert. Receivers
/// measure latitudes and longitudes. False for a position that had coordinates and lost them here.
bool ShowInGrid(SDI::PositionC& position);

/// Lines or columns of the two, as the user reads and types them.
std::array<int, 2> InUserOrder(int easting, int northing);

/// False after telling what is missing: half a place is none, and bench marks have a height alone.
bool CheckCoordinates(const SDI::PositionC& position, GUI::WidgetC& easting, GUI::WidgetC& northing);

/// False when the user takes back a place far from all others of the job: a digit too many, easting and northing
/// exchanged.
bool ConfirmPlace(ODM::DbDatabaseC* job, const SDI::PositionC& position);

}  // namespace ABL
