/*
 * Holds what the geometry classes have in common. Translate, Rotate and Scale each build one
 * MovementT and leave the work to the virtual Move, GetExtent gathers through AddTo, and Store and
 * Load wrap Write and Read. A geometry without a reference of its own uses the active one. Store
 * puts the two kinds of the reference before the shape, and Load must read them in that order.
 */
#include "GMP_GeometryBase.h"

#include "GMP_CircularArc.h"
#include "GMP_Extent.h"
#include "GMP_GeometryRecord.h"
#include "GMP_Line.h"
#include "GMP_Movement.h"
#include "GMP_MultipointCurve.h"
#include "GMP_Parabola2.h"
#include "GMP_Polycurve.h"
#include "GMP_TerrainModel.h"
#include "GMP_TransitionCurve.h"
#include "GMP_Vector.h"

namespace GMP {
namespace {

// The new object has no holder yet; Load puts it into a counted pointer at once. A kind that is
// not listed becomes an unknown system.
SpatialReferenceC* MakeReference(int kind)
{
    switch (kind) {
        case SpatialReferenceC::SR_Projected:
            return new ProjectedCoordinateSystemC;
        case SpatialReferenceC::SR_Geographic:
            return new GeographicCoordinateSystemC;
        default:
            return new UnknownCoordinateSystemC;
    }
}

}  // namespace

// Gives a new, empty object for the caller to take over, or null for a type that is not listed, so
// the result has to be checked.
GeometryBaseC* GeometryBaseC::Create(int type)
{
    switch (type) {
        case GT_Point:
            return new Point3DC;
        case GT_Polyline2D:
            return new Polyline2DC;
        case GT_Polyline3D:
            return new Polyline3DC;
        case GT_Area2D:
            return new Area2DC;
        case GT_LineSegment:
            return new LineC;
        case GT_CircularArc:
            return new CircularArcC;
        case GT_Clothoid:
        case GT_CubicParabola:
        case GT_Bloss:
            return new TransitionCurveC(static_cast<TypeT>(type));
        case GT_Parabola2:
            return new Parabola2C;
        case GT_MultipointCurve:
            return new MultipointCurveC;
        case GT_TerrainModel:
            return new TerrainModelC;
        default:
            return nullptr;
    }
}

HRESULT GeometryBaseC::Translate(const VectorC& by)
{
    MovementT movement;
    movement.x0 = by.GetX();
    movement.y0 = by.GetY();
    // An undefined height means a movement in plan that leaves the heights alone.
    movement.z0 = IsNAN(by.GetZ()) ? 0.0 : by.GetZ();
    return !by.IsEmpty() && Move(movement) ? S_OK : E_UNEXPECTED;
}

HRESULT GeometryBaseC::Rotate(double angle, const Point3DC& pivot)
{
    // No turn succeeds at once, even with an empty pivot.
    if (angle == 0.0) {
        return S_OK;
    }
    if (IsNAN(angle) || pivot.IsEmpty()) {
        return E_UNEXPECTED;
    }
    const double cosine = std::cos(angle);
    const double sine = std::sin(angle);
    MovementT movement;
    movement.xx = movement.yy = cosine;
    // Clockwise positive: 90° about the origin brings (0,1) to (1,0).
    movement.xy = sine;
    movement.yx = -sine;
    // The shift brings the pivot back to its own place. For pivot (1,0) and 90° it is (1,1): the
    // turn alone takes the pivot to (0,-1), and the shift returns it to (1,0).
    movement.x0 = pivot.GetX() - cosine * pivot.GetX() - sine * pivot.GetY();
    movement.y0 = pivot.GetY() + sine * pivot.GetX() - cosine * pivot.GetY();
    return Move(movement) ? S_OK : E_UNEXPECTED;
}

HRESULT GeometryBaseC::Scale(const VectorC& factors)
{
    MovementT movement;
    movement.xx = factors.GetX();
    movement.yy = factors.GetY();
    movement.zz = IsNAN(factors.GetZ()) ? 1.0 : factors.GetZ();
    // Scaling is about the origin. A factor of 0 in plan would flatten the geometry and is
    // refused; a negative one mirrors it. Move may still refuse, as an arc does for unequal
    // factors.
    return !factors.IsEmpty() && movement.GetDeterminant() != 0.0 && Move(movement) ? S_OK : E_UNEXPECTED;
}

HRESULT GeometryBaseC::GetExtent(ExtentC& extent) const
{
    extent.Reset();
    AddTo(extent);
    return extent.IsEmpty() ? E_UNEXPECTED : S_OK;
}

RefCountPtrC<SpatialReferenceC> GeometryBaseC::GetSpatialReference() const
{
    // Looked up at each call, so a geometry without its own reference follows a change of the
    // active one.
    return m_pReference.IsNull() ? SpatialReferenceC::GetActive() : m_pReference;
}

HRESULT GeometryBaseC::BringInto(const SpatialReferenceC& reference)
{
    const auto own = GetSpatialReference();
    // No coordinates are converted; this only tells whether they can be used as they are. Grid and
    // geographic do not mix, and two geographic references pass only as the same object.
    const bool isFine = own.Get() == &reference || (own->IsGrid() && reference.IsGrid()) ||
                        own->GetKind() == SpatialReferenceC::SR_Unknown ||
                        reference.GetKind() == SpatialReferenceC::SR_Unknown;
    return isFine ? S_OK : E_UNEXPECTED;
}

HRESULT GeometryBaseC::Store(GeometryRecordC& record) const
{
    const auto reference = GetSpatialReference();
    record.WriteValue(reference->GetKind());
    record.WriteValue(reference->GetHeightKind());
    Write(record);
    return S_OK;
}

HRESULT GeometryBaseC::Load(GeometryRecordC& record)
{
    int kind = 0;
    int heightKind = 0;
    if (!record.ReadValue(kind) || !record.ReadValue(heightKind) || !Read(record)) {
        // Read may have filled some members before it failed, so nothing half loaded is left.
        Clear();
        return E_UNEXPECTED;
    }
    // A reference from before must not outlive the load. If the stored kinds equal those of the
    // active reference the pointer stays null; otherwise the geometry gets a mark of its own.
    m_pReference = nullptr;
    if (const auto active = SpatialReferenceC::GetActive();
        kind != active->GetKind() || heightKind != active->GetHeightKind()) {
        m_pReference = MakeReference(kind);
        m_pReference->SetHeightKind(heightKind);
    }
    return S_OK;
}

}  // namespace GMP
