#pragma once

#include "API_Export.h"
#include "API_String.h"

namespace GUI {

/// A length in a file: a plain number in the user's unit, to the millimetre at least, however many decimals the screen
/// shows. Who reads feet and inches gets decimal feet.
VELLOR_EXPORT StringC FormatFileLength(double metres, bool withUnit = false);
/// The unit of these numbers; never empty, since the two kinds of feet are told apart by their names alone.
VELLOR_EXPORT StringC GetFileLengthUnit();

}  // namespace GUI
