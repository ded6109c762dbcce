#pragma once

namespace GSV {

enum GeospatialViewTypeT {
    VT_Plan = 0,
    VT_Orbital = 1,     ///< the plan's data, seen obliquely from above
    VT_Navigation = 2,  ///< drawn as the plan
    VT_Camera = 3,
    VT_CrossSection = 4,  ///< drawn in its own plane: across and height
    VT_Centreline = 5,    ///< the same: along and height
    VT_Stake = 6,         ///< the plan's data around the user, turned to where the guidance says "ahead"
    VT_None = 10,
};

}  // namespace GSV
