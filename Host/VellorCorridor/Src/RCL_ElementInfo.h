/*
 * Ties an element in plan and one in profile to the geometry they are counted in, behind the
 * general interface for line information. Find leads back from that interface to this class, but
 * only for the same geometry.
 */
#pragma once

#include "RCL_LineGeometry.h"
#include "RCL_Polyline3DInfo.h"

namespace RCL {

/// Numbers of elements: -1 the extension before the line, the count of elements that beyond it.
class ElementInfoC : public Polyline3DInfoI {
public:
    ElementInfoC(const LineGeometryC* geometry, int element, ExtStatusT status, int profileElement,
                 ExtStatusT profileStatus);

    /// Null when the line has another geometry.
    static const ElementInfoC* Find(const GMP::RefCountPtrC<Polyline3DInfoI>* info, const LineGeometryC* geometry);
    int GetElement(AlignmentT alignment) const { return alignment == ALN_Vertical ? m_iProfileElement : m_iElement; }

    DoubleC GetElementStart(AlignmentT alignment) const override;
    DoubleC GetElementLength(AlignmentT alignment) const override;
    int GetElementNumber(AlignmentT alignment) const override;
    int GetPartNumber(AlignmentT alignment) const override;
    bool IsFirst(AlignmentT alignment) const override;
    bool IsLast(AlignmentT alignment) const override;
    ExtStatusT GetExtStatus(AlignmentT alignment) const override;
    GMP::RefCountPtrC<GMP::SegmentC> GetGeometry() const override;
    bool GetVerticalPoint(bool atEnd, GMP::Point3DC& point) const override;

private:
    // To be asked before any use of profile elements: with a count of 0 there is no index to clamp
    // to.
    bool HasElements(AlignmentT alignment) const;
    int GetCount(AlignmentT alignment) const;

    // Shared ownership keeps the elements available for as long as this object lives.
    GMP::RefCountPtrC<const LineGeometryC> m_pGeometry;
    int m_iElement;
    int m_iProfileElement;
    ExtStatusT m_status;
    ExtStatusT m_profileStatus;
};

}  // namespace RCL
