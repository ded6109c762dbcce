/*
 * Extends a section node by its usage and by the source of the line it was cut from. The source is
 * part of the node's identity: CrossSectionC finds nodes by it, and RoadLayerC uses it to tell
 * nodes of the road job from added ones.
 */
#include "WP_CrossSectionNode.h"

#include "WP_RoadStringline.h"

namespace WP {

CrossSectionNodeC::CrossSectionNodeC(const RCL::DoubleC& offset, const RCL::DoubleC& height, UsageTypeT usage)
    : SectionNodeC(offset, height), m_eUsage(usage)
{
}

CrossSectionNodeC::CrossSectionNodeC(const StringlineT& line, const CrossingT& crossing, UsageTypeT usage)
    : SectionNodeC(line, crossing), m_eUsage(usage)
{
    TakeSource(line);
}

CrossSectionNodeC::CrossSectionNodeC(const StringlineT& line, const RCL::DoubleC& offset, const RCL::DoubleC& height,
                                     UsageTypeT usage)
    : SectionNodeC(line, offset, height), m_eUsage(usage)
{
    TakeSource(line);
}

// Without a line there is nothing to take a source from, so it keeps its initial value; the
// crossing is not used.
CrossSectionNodeC::CrossSectionNodeC(const wchar_t* name, const unsigned& stringlineId, const unsigned& second,
                                     const RCL::DoubleC& offset, const RCL::DoubleC& height, const CrossingT&,
                                     UsageTypeT usage)
    : SectionNodeC(name, stringlineId, second, offset, height), m_eUsage(usage)
{
}

CrossSectionNodeC::CrossSectionNodeC(const CrossSectionNodeC& other)
    : SectionNodeC(other), m_eUsage(other.m_eUsage), m_eSource(other.m_eSource), m_pJob(other.m_pJob)
{
}

// Other kinds of stringline carry no source, and for them, as for a null line, the node's source
// stays as it was.
void CrossSectionNodeC::TakeSource(const StringlineT& line)
{
    if (const auto* road = dynamic_cast<const RoadStringlineC*>(line.Get()); road != nullptr) {
        SetSourceData(road->GetSourceData(), road->GetSourceDatabase());
    }
}

}  // namespace WP
