#pragma once

#include "API_Export.h"

#include <initializer_list>

namespace GSV {

/// Kind of a map object, in selection events, filters and keys. 5 to 10 are accepted and nothing has them.
enum ObjectTypeT {
    OT_Point = 0,
    OT_Line = 1,
    OT_Area = 2,
    OT_DesignEdge = 3,   ///< free edges of a design; a display setting only
    OT_RoadElement = 4,  ///< stringline of a road, rail or tunnel design
    OT_AppData = 12,     ///< drawn by the application
    OT_Ifc = 13,
    OT_None = 15,
};

class VELLOR_EXPORT ObjectTypeSetC {
public:
    /// OT_None adds nothing.
    ObjectTypeSetC(std::initializer_list<int> types);

    bool Contains(ObjectTypeT type) const { return (m_uTypes >> type & 1U) != 0; }
    bool IsEmpty() const { return m_uTypes == 0; }

private:
    unsigned m_uTypes = 0;
};

}  // namespace GSV
