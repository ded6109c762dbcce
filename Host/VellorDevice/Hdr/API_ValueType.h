#pragma once

namespace API {

/// Types of values in item models and job records; the numbers are stored.
enum ValueTypeT {
    VT_None = 0,
    VT_Char = 1,  ///< signed
    VT_UChar = 2,
    VT_Short = 3,
    VT_UShort = 4,
    VT_Long = 5,   ///< int
    VT_ULong = 6,  ///< unsigned
    VT_Float = 7,
    VT_Real = 8,  ///< double
    VT_WString = 9,
    VT_String = 10,  ///< narrow
    VT_Boolean = 11,
    VT_Point = 12,        ///< reference, in job records only
    VT_Feature = 13,      ///< reference, in job records only
    VT_Application = 14,  ///< reference, in job records only
};

}  // namespace API
