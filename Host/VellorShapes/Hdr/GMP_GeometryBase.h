#pragma once

#include "API_Export.h"
#include "GMP_RefCountPtr.h"
#include "GMP_SpatialReference.h"
#include "OS_Stream.h"

namespace GMP {

class ExtentC;
class GeometryRecordC;
class Point3DC;
class VectorC;
struct MovementT;

/// Base of everything that a job's line or the map can hold. Metres; x easting, y northing, z height. Directions are
/// mathematical: radians in [0, 2π), anticlockwise from +x, in the direction of travel.
class VELLOR_EXPORT GeometryBaseC : public RefCountC {
public:
    enum TypeT {
        GT_None = 0,
        GT_Point = 1,
        GT_Polyline2D = 4,
        GT_Polyline3D = 5,
        GT_Area2D = 6,
        GT_LineSegment = 8,
        GT_CircularArc = 9,
        GT_Clothoid = 10,
        GT_Parabola2 = 11,
        GT_CubicParabola = 12,
        GT_MultipointCurve = 13,
        GT_Bloss = 19,
        GT_TerrainModel = 20,
    };
    enum DistanceModeT { e2D = 0, e3D = 1 };

    /// An empty geometry to load a record into; null for an unknown type.
    static GeometryBaseC* Create(int type);

    virtual TypeT GetGeometryType() const = 0;
    virtual bool IsEmpty() const = 0;
    virtual void Clear() = 0;
    virtual GeometryBaseC* Clone() const = 0;

    // In place. A positive angle turns clockwise; scaling by (-1, 1, 1) mirrors, and an arc then turns the other way.
    HRESULT Translate(const VectorC& by);
    HRESULT Rotate(double angle, const Point3DC& pivot);
    HRESULT Scale(const VectorC& factors);

    HRESULT GetExtent(ExtentC& extent) const;

    /// Never null; a new object means that of the current job.
    RefCountPtrC<SpatialReferenceC> GetSpatialReference() const;
    void SetSpatialReference(const RefCountPtrC<SpatialReferenceC>& reference) { m_pReference = reference; }
    /// 0 and nothing changed when both are grids, the same or one unknown; everything else fails.
    HRESULT BringInto(const SpatialReferenceC& reference);

    /// The whole object, doubles bit for bit. The caller's own fields may follow in the same record.
    HRESULT Store(GeometryRecordC& record) const;
    HRESULT Load(GeometryRecordC& record);

    // What these are made of, for the classes below.
    virtual bool Move(const MovementT& movement) = 0;
    virtual void AddTo(ExtentC& extent) const = 0;
    virtual void Write(GeometryRecordC& record) const = 0;
    virtual bool Read(GeometryRecordC& record) = 0;

private:
    RefCountPtrC<SpatialReferenceC> m_pReference;
};

using GeometryC = GeometryBaseC;

}  // namespace GMP
