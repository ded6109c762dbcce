#pragma once

#include "API_Export.h"
#include "GMP_Segment.h"

#include <vector>

namespace GMP {

/// Start, points between in their order, end; stands for an arc in space or a curve drawn through points. Straight from
/// point to point for lengths and feet.
class VELLOR_EXPORT MultipointCurveC : public SegmentC {
public:
    HRESULT Create(const Point3DC& from, const Point3DC& to);
    HRESULT AddPoint(const Point3DC& point);  ///< before the end
    // Without start and end.
    unsigned GetPointCount() const { return static_cast<unsigned>(m_between.size()); }
    HRESULT GetPoint(unsigned index, Point3DC& point) const;

    TypeT GetGeometryType() const override { return GT_MultipointCurve; }
    MultipointCurveC* Clone() const override { return new MultipointCurveC(*this); }
    void Clear() override;
    double GetLength() const override;
    PlaceT GetPlace(double along) const override;
    double FindFoot(double x, double y) const override;
    int GetChordCount() const override { return static_cast<int>(m_between.size()) + 1; }

    bool Move(const MovementT& movement) override;
    void AddTo(ExtentC& extent) const override;
    void Write(GeometryRecordC& record) const override;
    bool Read(GeometryRecordC& record) override;

    /// 0 the start, then those between, then the end.
    const Point3DC& GetVertex(std::size_t index) const;

private:
    std::vector<Point3DC> m_between;
};

/// Smooth curve through all points, heights too, as chords within the tolerance; `out` holds what follows the first
/// point. False for fewer than two points, or beyond `maximum`.
VELLOR_EXPORT bool InterpolateCurve(const std::vector<Point3DC>& in, double tolerance, unsigned maximum,
                                    std::vector<Point3DC>& out);

}  // namespace GMP
