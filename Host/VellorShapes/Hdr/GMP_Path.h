/*
 * Holds segments in order through counted pointers, so that they can be moved, stored and cloned
 * as one geometry.
 */
#pragma once

#include "API_Export.h"
#include "GMP_Segment.h"

#include <vector>

namespace GMP {

/// Gap-free part of a polycurve; in an alignment one for each element.
class VELLOR_EXPORT PathC : public GeometryBaseC {
public:
    HRESULT AddSegment(const SegmentC& segment);  ///< a copy
    unsigned GetSegmentCount() const { return static_cast<unsigned>(m_segments.size()); }
    HRESULT GetSegment(unsigned index, RefCountPtrC<SegmentC>& segment) const;

    TypeT GetGeometryType() const override { return GT_None; }
    bool IsEmpty() const override { return m_segments.empty(); }
    // Drops this path's references only; a segment still held by another counted pointer lives on.
    void Clear() override { m_segments.clear(); }
    PathC* Clone() const override;
    bool Move(const MovementT& movement) override;
    void AddTo(ExtentC& extent) const override;
    void Write(GeometryRecordC& record) const override;
    bool Read(GeometryRecordC& record) override;

private:
    // Opens the private MoveAll to PolycurveC, whose own segment list has the same type.
    friend class PolycurveC;
    using SegmentsT = std::vector<RefCountPtrC<SegmentC>>;
    /// All or none.
    static bool MoveAll(const SegmentsT& segments, const MovementT& movement);

    // Copying this vector shares the segments, so an independent path needs each one cloned.
    SegmentsT m_segments;
};

}  // namespace GMP
