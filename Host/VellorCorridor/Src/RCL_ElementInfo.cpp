/*
 * Answers questions about one element of a line, in plan or in profile: where it starts, how long
 * it is and where it stands among the others. The numbers kept in the object are looked up in the
 * geometry at each call. They may mean an extension, so they are clamped to a real element before
 * use as an index, and vertical questions first ask whether there is a profile.
 */
#include "RCL_ElementInfo.h"

#include <algorithm>

namespace RCL {
namespace {

// Stands in for an endless length, so that extensions have a finite start and length.
constexpr double EXTENSION_LENGTH = 1e6;

}  // namespace

ElementInfoC::ElementInfoC(const LineGeometryC* geometry, int element, ExtStatusT status, int profileElement,
                           ExtStatusT profileStatus)
    : m_pGeometry(geometry),
      m_iElement(element),
      m_iProfileElement(profileElement),
      m_status(status),
      m_profileStatus(profileStatus)
{
}

const ElementInfoC* ElementInfoC::Find(const GMP::RefCountPtrC<Polyline3DInfoI>* info, const LineGeometryC* geometry)
{
    const auto* own = info != nullptr ? dynamic_cast<const ElementInfoC*>(info->Get()) : nullptr;
    // Numbers of elements mean something only in the geometry they were made for, so the very same
    // object is required.
    return own != nullptr && own->m_pGeometry.Get() == geometry ? own : nullptr;
}

bool ElementInfoC::HasElements(AlignmentT alignment) const
{
    return alignment != ALN_Vertical || !m_pGeometry->GetProfile().IsEmpty();
}

int ElementInfoC::GetCount(AlignmentT alignment) const
{
    return static_cast<int>(alignment == ALN_Vertical ? m_pGeometry->GetProfile().GetElements().size()
                                                      : m_pGeometry->GetElements().size());
}

DoubleC ElementInfoC::GetElementStart(AlignmentT alignment) const
{
    if (!HasElements(alignment)) {
        return {};
    }
    const int element = GetElement(alignment);
    // An extension borrows the nearest element, whose start or end is where it begins or stops.
    const auto index = static_cast<std::size_t>(std::clamp(element, 0, GetCount(alignment) - 1));
    double start = 0.0;
    double end = 0.0;
    if (alignment == ALN_Vertical) {
        start = m_pGeometry->GetProfile().GetElements()[index].start;
        end = m_pGeometry->GetProfile().GetElements()[index].end;
    } else {
        start = m_pGeometry->GetElements()[index].start;
        end = m_pGeometry->GetLength();
    }
    // On a line from 0 to 300 with 5 elements, -1 starts at -1000000, 4 at its own start, and 5 at
    // 300.
    return element < 0 ? start - EXTENSION_LENGTH : element < GetCount(alignment) ? start : end;
}

DoubleC ElementInfoC::GetElementLength(AlignmentT alignment) const
{
    if (!HasElements(alignment)) {
        return {};
    }
    const int element = GetElement(alignment);
    if (element < 0 || element >= GetCount(alignment)) {
        return EXTENSION_LENGTH;
    }
    const auto index = static_cast<std::size_t>(element);
    if (alignment == ALN_Vertical) {
        const auto& own = m_pGeometry->GetProfile().GetElements()[index];
        return own.end - own.start;
    }
    return m_pGeometry->GetElements()[index].length;
}

// With 3 elements, -1 to 3 become 1 to 5.
int ElementInfoC::GetElementNumber(AlignmentT alignment) const
{
    // The extension before the line is 1, so that 0 is left for "no profile".
    return HasElements(alignment) ? GetElement(alignment) + 2 : 0;
}

int ElementInfoC::GetPartNumber(AlignmentT alignment) const
{
    if (!HasElements(alignment)) {
        return 0;
    }
    // An extension belongs to the part of the element next to it.
    const auto index = static_cast<std::size_t>(std::clamp(GetElement(alignment), 0, GetCount(alignment) - 1));
    return alignment == ALN_Vertical ? m_pGeometry->GetProfile().GetElements()[index].part
                                     : m_pGeometry->GetElements()[index].part;
}

bool ElementInfoC::IsFirst(AlignmentT alignment) const
{
    // Without a profile the answer is true here and in IsLast, so a walk in either direction stops
    // at once.
    return !HasElements(alignment) || GetElement(alignment) <= 0;
}

bool ElementInfoC::IsLast(AlignmentT alignment) const
{
    return !HasElements(alignment) || GetElement(alignment) >= GetCount(alignment) - 1;
}

ExtStatusT ElementInfoC::GetExtStatus(AlignmentT alignment) const
{
    return alignment == ALN_Vertical ? m_profileStatus : m_status;
}

GMP::RefCountPtrC<GMP::SegmentC> ElementInfoC::GetGeometry() const
{
    // Extensions have no segment of their own and give that of the nearest element.
    return m_pGeometry->GetElements()[static_cast<std::size_t>(std::clamp(m_iElement, 0, GetCount(ALN_Horizontal) - 1))]
        .segment;
}

bool ElementInfoC::GetVerticalPoint(bool atEnd, GMP::Point3DC& point) const
{
    if (!HasElements(ALN_Vertical)) {
        return false;
    }
    double distance = GetElementStart(ALN_Vertical).GetDbl();
    if (atEnd) {
        distance += GetElementLength(ALN_Vertical).GetDbl();
    }
    // Asked by element as well as distance, because two elements share the distance where they
    // meet.
    const double height = m_pGeometry->GetProfile().GetHeightOn(m_iProfileElement, distance).height;
    // A point in the plane of the profile: x is the distance along the line and y the height.
    point = GMP::Point3DC(distance, height, GMP::UNDEFINED);
    return true;
}

}  // namespace RCL
