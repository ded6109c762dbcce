/*
 * Keeps an ordered row of segments and moves, copies, writes and reads them as one. AddSegment
 * stores clones, while GetSegment hands out the stored object itself, so changes made through it
 * show in the path.
 */
#include "GMP_Path.h"

#include "GMP_GeometryRecord.h"
#include "GMP_Movement.h"

namespace GMP {

HRESULT PathC::AddSegment(const SegmentC& segment)
{
    if (segment.IsEmpty()) {
        return E_UNEXPECTED;
    }
    m_segments.emplace_back(segment.Clone());
    return S_OK;
}

HRESULT PathC::GetSegment(unsigned index, RefCountPtrC<SegmentC>& segment) const
{
    if (index >= m_segments.size()) {
        return E_UNEXPECTED;
    }
    segment = m_segments[index];
    return S_OK;
}

PathC* PathC::Clone() const
{
    auto* const copy = new PathC;
    copy->SetSpatialReference(GetSpatialReference());
    for (const auto& segment : m_segments) {
        copy->m_segments.emplace_back(segment->Clone());
    }
    return copy;
}

// PolycurveC uses this too. The trial runs on clones, so a refusal by the last segment still
// leaves the first ones where they were.
bool PathC::MoveAll(const SegmentsT& segments, const MovementT& movement)
{
    // Only a movement that makes circles into ellipses is refused, by some: ask before anything has moved.
    if (!movement.KeepsShape()) {
        for (const auto& segment : segments) {
            const RefCountPtrC<SegmentC> trial(segment->Clone());
            if (!trial->Move(movement)) {
                return false;
            }
        }
    }
    for (const auto& segment : segments) {
        segment->Move(movement);
    }
    return true;
}

bool PathC::Move(const MovementT& movement)
{
    return MoveAll(m_segments, movement);
}

void PathC::AddTo(ExtentC& extent) const
{
    for (const auto& segment : m_segments) {
        segment->AddTo(extent);
    }
}

// The type goes before each segment because Read must create the right class before that class can
// read its own values.
void PathC::Write(GeometryRecordC& record) const
{
    record.WriteValue(static_cast<unsigned>(m_segments.size()));
    for (const auto& segment : m_segments) {
        record.WriteValue(static_cast<int>(segment->GetGeometryType()));
        segment->Write(record);
    }
}

// Replaces the content. A type that yields no segment ends the reading, and the segments read
// until then stay. A count of zero is accepted here; PolycurveC::Read refuses such a path.
bool PathC::Read(GeometryRecordC& record)
{
    m_segments.clear();
    unsigned count = 0;
    if (!record.ReadValue(count)) {
        return false;
    }
    for (unsigned i = 0; i < count; ++i) {
        int type = 0;
        if (!record.ReadValue(type)) {
            return false;
        }
        const auto segment = RefCountPtrC<GeometryBaseC>(Create(type)).Cast<SegmentC>();
        if (segment.IsNull() || !segment->Read(record)) {
            return false;
        }
        m_segments.push_back(segment);
    }
    return true;
}

}  // namespace GMP
