/*
 * Describes one point of a section, which either was given by offset and height or comes from the
 * crossing of a stringline with the section. Plan and profile values are read from the crossing on
 * demand, and without one the getters return empty values. A stringline, where present, takes
 * precedence over the stored name and id.
 */
#include "RCL_SectionNode.h"

#include "RCL_Stringline.h"

namespace RCL {

SectionNodeC::SectionNodeC() = default;
SectionNodeC::SectionNodeC(const SectionNodeC& other) = default;
SectionNodeC& SectionNodeC::operator=(const SectionNodeC& other) = default;
SectionNodeC::~SectionNodeC() = default;

SectionNodeC::SectionNodeC(const DoubleC& offset, const DoubleC& height)
    : m_offset(offset), m_height(height), m_bGiven(true)
{
}

SectionNodeC::SectionNodeC(const GMP::RefCountPtrC<StringlineC>& line, const DoubleC& offset, const DoubleC& height)
    : m_offset(offset), m_height(height), m_bGiven(true), m_pLine(line)
{
}

// The third argument is accepted but not used.
SectionNodeC::SectionNodeC(const wchar_t* name, unsigned stringlineId, unsigned, const DoubleC& offset,
                           const DoubleC& height)
    : m_offset(offset), m_height(height), m_bGiven(true), m_uStringlineId(stringlineId), m_strName(name)
{
}

SectionNodeC::SectionNodeC(const GMP::RefCountPtrC<StringlineC>& line,
                           const GMP::RefCountPtrC<Intersect3DResultC>& crossing)
    : m_pLine(line), m_pCrossing(crossing)
{
    // With a null crossing, offset and height stay at their defaults and the node isn't marked as
    // given.
    if (crossing) {
        m_offset = crossing->GetDistance();
        m_height = crossing->GetPoint().GetZ();
    }
}

ExtStatusT SectionNodeC::GetExtStatus(AlignmentT alignment) const
{
    // The crossing knows best; a given node has no extension, and a node with neither is invalid.
    return m_pCrossing ? m_pCrossing->GetExtStatus(0, alignment) : m_bGiven ? EXT_None : EXT_Invalid;
}

GMP::Point3DC SectionNodeC::GetBasePt() const
{
    return m_pCrossing ? m_pCrossing->GetPoint() : GMP::Point3DC();
}

unsigned SectionNodeC::GetStringlineId() const
{
    return m_pLine ? m_pLine->GetUniqueId() : m_uStringlineId;
}

StringC SectionNodeC::GetName() const
{
    return m_pLine ? m_pLine->GetName() : m_strName;
}

DoubleC SectionNodeC::GetDistance(AlignmentT) const
{
    return m_pCrossing ? m_pCrossing->GetDistance2D() : DoubleC();
}

DoubleC SectionNodeC::GetDirection(AlignmentT alignment) const
{
    return m_pCrossing ? m_pCrossing->GetDirection(alignment) : DoubleC();
}

DoubleC SectionNodeC::GetRadius(AlignmentT alignment) const
{
    return m_pCrossing ? m_pCrossing->GetRadius(alignment) : DoubleC();
}

int SectionNodeC::GetElementType(AlignmentT alignment) const
{
    return m_pCrossing ? m_pCrossing->GetElementType(alignment) : ET_None;
}

bool SectionNodeC::IsIncluded() const
{
    // A node without a line can't be excluded through one, so it counts as included.
    return m_pLine.IsNull() || m_pLine->IsIncluded();
}

}  // namespace RCL
