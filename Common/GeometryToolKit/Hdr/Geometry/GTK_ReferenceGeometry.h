#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "GMP_Line.h"
#include "GMP_RefCountPtr.h"
#include "GTK_DesignPoint.h"

namespace GMP {
class PolycurveC;
class SpatialReferenceC;
}  // namespace GMP

namespace ODM {
class DbDatabaseC;
}

namespace GTK {

enum TYPE_ReferenceT {
    RT_Line2D = 4,
    RT_Line3D = 5,  ///< with a profile
    RT_Area2D = 6,
    RT_Area3D = 7,  ///< closed, with a profile
};

enum TYPE_SpiralTypeT { ST_Clothoid = 1, ST_CubicParabola = 2 };

/// The line along which chainages, offsets and heights count. Metres; offsets are positive to the right of growing
/// chainages, directions are bearings. What is called a chainage contains that of the start.
class VELLOR_EXPORT GtkReferenceGeometryC {
public:
    /// Lengths, chainages and coordinates that differ by no more are equal.
    static constexpr double TOLERANCE = 0.0001;

    /// The job has the points through which lines run; it must outlive the reference.
    explicit GtkReferenceGeometryC(ODM::DbDatabaseC* job = nullptr) : m_poDatabase(job) {}
    GtkReferenceGeometryC(const GtkReferenceGeometryC& other);
    GtkReferenceGeometryC& operator=(const GtkReferenceGeometryC& other);
    virtual ~GtkReferenceGeometryC();

    void SetName(const StringC& name) { m_strName = name; }
    StringC GetName() const { return m_strName; }
    ODM::DbDatabaseC* GetDatabase() const { return m_poDatabase; }

    double GetStartChainage() const { return m_dStartChainage; }
    virtual void SetStartChainage(double chainage) { m_dStartChainage = chainage; }

    bool IsBuiltFromTechPoints() const { return m_bFromTechPoints; }
    bool Is3DPoints() const { return m_b3DPoints; }  ///< every vertex has a height
    // Beyond these the line's narrowest arcs have no offset point.
    double GetMinimumOffset() const { return m_dMinimumOffset; }
    double GetMaximumOffset() const { return m_dMaximumOffset; }
    TYPE_SpiralTypeT GetSpiralType() const { return m_eSpiralType; }  ///< of the transition curve added last

    const GtkDesignPointC& GetBasePoint() const { return m_oBasePoint; }      ///< result of the last ProjectPoint
    const GtkDesignPointC& GetDesignPoint() const { return m_oDesignPoint; }  ///< of the last CalculateDesignPoint
    // Straights of 1 m, one up to the start, one from the end on.
    const GMP::LineC& GetBeginExtension() const { return m_oBeginExtension; }
    const GMP::LineC& GetEndExtension() const { return m_oEndExtension; }

    // Operations that answer an int give 0 for success.

    virtual unsigned GetGeometryType() const = 0;            ///< TYPE_ReferenceT
    virtual const GMP::Point3DC* GetStartPoint() const = 0;  ///< null for an empty line, as the next one
    virtual const GMP::Point3DC* GetEndPoint() const = 0;
    virtual double GetLength() const = 0;
    virtual unsigned GetSegmentCount() const = 0;
    virtual const GMP::SegmentC* GetSegment(unsigned index) const = 0;  ///< null beyond the last
    /// At a joint the element behind it; null outside the line.
    virtual const GMP::SegmentC* FindSegmentAtChainage(double chainage, unsigned& index,
                                                       double& segmentStartChainage) const = 0;
    /// Fails for an offset that reaches the centre of an arc. GetDesignPoint tells more.
    virtual int CalculateDesignPoint(double chainage, double offset, GMP::Point3DC& point) = 0;
    /// The nearest foot, on the outer side of a corner the corner itself; on an extension when an end is nearer still.
    /// GetBasePoint tells more. The first foot whose offset is at most stopOffset is good enough.
    /// @param distance from the start of the line, without its chainage
    virtual int ProjectPoint(const GMP::Point3DC& point, GMP::Point3DC& foot, double& distance, double& offset,
                             double stopOffset = 0.0) = 0;
    /// 0 the same line, -1 only the first part of this one, 1 another.
    virtual int CompareWithGeometry(const GMP::PolycurveC& curve, ODM::DbDatabaseC* job) const = 0;
    /// Replaces what the curve holds.
    virtual int ExportGeometry(GMP::PolycurveC& curve) const = 0;
    virtual int ExportReversedGeometry(GMP::PolycurveC& curve) const = 0;  ///< for straights and arcs
    /// Turns the line into its parallel; then it has no name and begins at 0. 2 the offset reaches the centre of an
    /// arc, 4 the shifted elements do not meet, 8 an element is too short, 1 any other failure: nothing has changed.
    virtual int CreateOffsetLine(double offset) = 0;
    /// That of the first element; null for an empty line.
    virtual GMP::RefCountPtrC<GMP::SpatialReferenceC> GetSpatialReference() const = 0;
    virtual void UpdateExtensions() = 0;  ///< after the elements were changed

protected:
    static constexpr double OFFSET_LIMIT = 2000.0;

    GMP::LineC m_oBeginExtension;
    GMP::LineC m_oEndExtension;
    ODM::DbDatabaseC* m_poDatabase;
    double m_dStartChainage = 0.0;
    double m_dMinimumOffset = -OFFSET_LIMIT;
    double m_dMaximumOffset = OFFSET_LIMIT;
    bool m_b3DPoints = false;
    bool m_bNonZeroHeights = false;
    GtkDesignPointC m_oBasePoint;
    GtkDesignPointC m_oDesignPoint;
    bool m_bFromTechPoints = false;
    StringC m_strName;
    TYPE_SpiralTypeT m_eSpiralType = ST_Clothoid;
};

}  // namespace GTK
