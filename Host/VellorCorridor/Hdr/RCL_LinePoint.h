#pragma once

#include "API_Export.h"
#include "GMP_Point3D.h"
#include "RCL_Double.h"
#include "RCL_ExtStatus.h"
#include "RCL_Pooled.h"

namespace RCL {

/// A position on a line with all that the line knows there. Entry 0 is the position in plan, entry 1 the foot at right
/// angles to the inclined line; only a projection has a different entry 1.
class VELLOR_EXPORT LinePointC : public GMP::RefCountC, public PooledC {
public:
    /// Job coordinates, with the line's height there.
    GMP::Point3DC GetPoint(unsigned entry = 0) const { return GetEntry(entry).m_point; }
    void SetPoint(unsigned entry, const GMP::Point3DC& point) { GetEntry(entry).m_point = point; }
    /// Plan distance along the line from its start.
    DoubleC GetDistance2D(unsigned entry = 0) const { return GetEntry(entry).m_distance; }
    /// Vertical is EXT_Invalid on a line without heights.
    ExtStatusT GetExtStatus(unsigned entry, AlignmentT alignment) const
    {
        return GetEntry(entry).m_status[alignment == ALN_Vertical];
    }
    void SetExtStatus(unsigned entry, AlignmentT alignment, ExtStatusT status)
    {
        GetEntry(entry).m_status[alignment == ALN_Vertical] = status;
    }
    /// Of growing distance. Vertical: inclination in [0, 2π), of a rising line small, of a falling one just below 2π.
    DoubleC GetDirection(AlignmentT alignment) const { return GetShape(alignment).m_direction; }
    void SetDirection(AlignmentT alignment, const DoubleC& value) { GetShape(alignment).m_direction = value; }
    /// Positive to the right, in a profile positive in a sag; undefined where the line is straight.
    DoubleC GetRadius(AlignmentT alignment = ALN_Horizontal) const { return GetShape(alignment).m_radius; }
    void SetRadius(AlignmentT alignment, const DoubleC& value) { GetShape(alignment).m_radius = value; }
    int GetElementType(AlignmentT alignment = ALN_Horizontal) const { return GetShape(alignment).m_iType; }
    void SetElementType(AlignmentT alignment, int type) { GetShape(alignment).m_iType = type; }
    /// From the start of the profile's element.
    DoubleC GetDistVertical() const { return m_distVertical; }

protected:
    LinePointC() = default;

private:
    friend class Project3DResultC;
    friend class StringlineC;

    struct EntryT {
        GMP::Point3DC m_point;
        DoubleC m_distance;
        ExtStatusT m_status[2] = {EXT_Invalid, EXT_Invalid};
    };
    struct ShapeT {
        DoubleC m_direction;
        DoubleC m_radius;
        int m_iType = ET_None;
    };

    const EntryT& GetEntry(unsigned entry) const { return m_entries[entry != 0]; }
    EntryT& GetEntry(unsigned entry) { return m_entries[entry != 0]; }
    const ShapeT& GetShape(AlignmentT alignment) const { return m_shapes[alignment == ALN_Vertical]; }
    ShapeT& GetShape(AlignmentT alignment) { return m_shapes[alignment == ALN_Vertical]; }

    EntryT m_entries[2];
    ShapeT m_shapes[2];
    DoubleC m_distVertical;
};

}  // namespace RCL
