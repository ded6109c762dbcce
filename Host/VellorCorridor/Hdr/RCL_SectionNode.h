#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "RCL_Intersect3DResult.h"

namespace RCL {

class StringlineC;

/// Where a line meets a section, or a free node.
class VELLOR_EXPORT SectionNodeC : public GMP::RefCountC, public PooledC {
public:
    SectionNodeC();
    // Given offsets and heights count as on the line.
    SectionNodeC(const DoubleC& offset, const DoubleC& height);
    SectionNodeC(const GMP::RefCountPtrC<StringlineC>& line, const DoubleC& offset, const DoubleC& height);
    SectionNodeC(const wchar_t* name, unsigned stringlineId, unsigned, const DoubleC& offset, const DoubleC& height);
    /// A null crossing leaves offset and height undefined. The node keeps the crossing, not a copy.
    SectionNodeC(const GMP::RefCountPtrC<StringlineC>& line, const GMP::RefCountPtrC<Intersect3DResultC>& crossing);
    SectionNodeC(const SectionNodeC& other);
    SectionNodeC& operator=(const SectionNodeC& other);
    ~SectionNodeC() override;

    const DoubleC& GetOffset() const { return m_offset; }
    const DoubleC& GetHeight() const { return m_height; }  ///< absolute
    ExtStatusT GetExtStatus(AlignmentT alignment) const;
    GMP::Point3DC GetBasePt() const;  ///< in job coordinates, empty for a free node
    GMP::Point3DC GetSectionPoint() const { return {m_offset.GetDbl(), m_height.GetDbl(), GMP::UNDEFINED}; }
    unsigned GetStringlineId() const;  ///< 0 for a free node
    StringC GetName() const;

    // Of its own line at the crossing.
    DoubleC GetDistance(AlignmentT alignment) const;
    DoubleC GetDirection(AlignmentT alignment) const;
    DoubleC GetRadius(AlignmentT alignment) const;
    int GetElementType(AlignmentT alignment) const;

    /// Only such nodes are joined by edges. False until the layer's cut sets it.
    bool IsInLayerSurface() const { return m_bInLayerSurface; }
    void SetInLayerSurface(bool inSurface) { m_bInLayerSurface = inSurface; }
    /// That of its line, true without one.
    bool IsIncluded() const;
    /// It comes from a line.
    bool IsSelectable() const { return GetStringlineId() != 0; }

private:
    DoubleC m_offset;
    DoubleC m_height;
    bool m_bGiven = false;
    bool m_bInLayerSurface = false;
    GMP::RefCountPtrC<StringlineC> m_pLine;
    GMP::RefCountPtrC<Intersect3DResultC> m_pCrossing;
    unsigned m_uStringlineId = 0;  ///< these two only without a line
    StringC m_strName;
};

}  // namespace RCL
