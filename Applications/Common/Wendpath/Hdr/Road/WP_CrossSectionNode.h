#pragma once

#include "RCL_SectionNode.h"
#include "WP_ElementIdentity.h"

namespace WP {

/// Node of a road cross section, with the job that its line comes from and its look on the map.
class CrossSectionNodeC : public RCL::SectionNodeC {
public:
    /// The map draws by these numbers. Up to 3 nodes of lines, from 4 free ones.
    enum UsageTypeT : int {
        UT_None = 0,  ///< its line is not met on itself: shown only for the centreline
        UT_Normal = 1,
        UT_PartOfSelection = 2,
        UT_Selected = 3,
        UT_Free = 4,
        UT_StakePoint = 5,
        UT_FreeSelected = 6,
        UT_Drawing = 7,  ///< crossing of a drawn line, in its colour
    };
    using CrossingT = GMP::RefCountPtrC<RCL::Intersect3DResultC>;
    using StringlineT = GMP::RefCountPtrC<RCL::StringlineC>;

    CrossSectionNodeC() = default;
    CrossSectionNodeC(const RCL::DoubleC& offset, const RCL::DoubleC& height, UsageTypeT usage);
    CrossSectionNodeC(const StringlineT& line, const CrossingT& crossing, UsageTypeT usage);
    CrossSectionNodeC(const StringlineT& line, const RCL::DoubleC& offset, const RCL::DoubleC& height,
                      UsageTypeT usage);
    CrossSectionNodeC(const wchar_t* name, const unsigned& stringlineId, const unsigned& second,
                      const RCL::DoubleC& offset, const RCL::DoubleC& height, const CrossingT&, UsageTypeT usage);
    /// A copy is black again; an assigned node takes the colour.
    CrossSectionNodeC(const CrossSectionNodeC& other);
    CrossSectionNodeC& operator=(const CrossSectionNodeC&) = default;

    UsageTypeT GetUsageType() const { return m_eUsage; }
    void SetUsageType(UsageTypeT usage) { m_eUsage = usage; }
    StringlineSourceT GetSourceData() const { return m_eSource; }
    ODM::DbDatabaseC* GetSourceDatabase() const { return m_pJob; }
    void SetSourceData(StringlineSourceT source, ODM::DbDatabaseC* job)
    {
        m_eSource = source;
        m_pJob = job;
    }
    unsigned GetColor() const { return m_uColour; }
    void SetColor(const unsigned& colour) { m_uColour = colour; }
    /// Of its line.
    ElementIdentityC GetIdentity() const { return {GetStringlineId(), m_eSource, m_pJob}; }

private:
    void TakeSource(const StringlineT& line);

    UsageTypeT m_eUsage = UT_None;
    StringlineSourceT m_eSource = SD_RoadJob;
    ODM::DbDatabaseC* m_pJob = nullptr;
    unsigned m_uColour = 0xFF000000;
};

}  // namespace WP
