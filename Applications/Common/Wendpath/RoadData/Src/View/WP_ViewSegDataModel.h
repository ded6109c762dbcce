#pragma once

#include "GUI_Model.h"
#include "RCL_Chainage.h"
#include "RCL_Polyline3DInfo.h"
#include "RCL_Stringline.h"

#include <array>

namespace WP {

class ViewDataModelC;

/// The element of plan and profile on which a line stands, with a step from one element to the next. A gap between two
/// elements counts as one.
class ViewSegDataModelC : public GUI::ModelC {
public:
    /// What a line has at an end of the element. Undefined beyond the line's ends; in gaps only place and chainage.
    struct EndT {
        GMP::Point3DC m_point;
        RCL::ChainageC m_chainage;
        RCL::DoubleC m_direction;  ///< mathematical; of a profile its inclination in [0, 2π)
        RCL::DoubleC m_radius;
        int m_iType = RCL::ET_Gap;
    };

    /// Where the selected line is met.
    explicit ViewSegDataModelC(const ViewDataModelC& data);

    StringC GetStringlineName() const;  ///< empty without a line
    const RCL::StringlineC* GetChainageStringline() const { return m_chainageLine.Get(); }  ///< null without one
    RCL::ExtStatusT GetExtStatus(RCL::AlignmentT alignment) const { return m_elements[alignment].m_status; }
    const EndT& GetEnd(RCL::AlignmentT alignment, bool start) const
    {
        return start ? m_elements[alignment].m_start : m_elements[alignment].m_end;
    }

    RCL::DoubleC GetLength(RCL::AlignmentT alignment) const;  ///< in plan; undefined beyond the line's ends

    // False, and nothing changed, behind the last one.
    bool NextSegment(RCL::AlignmentT alignment) { return Step(alignment, true); }
    bool PreviousSegment(RCL::AlignmentT alignment) { return Step(alignment, false); }

private:
    using InfoT = GMP::RefCountPtrC<RCL::Polyline3DInfoI>;
    struct ElementT {
        RCL::ExtStatusT m_status = RCL::EXT_Invalid;
        InfoT m_info;                     ///< in a gap that of the element behind it
        double m_dFrom = GMP::UNDEFINED;  ///< along the line
        double m_dTo = GMP::UNDEFINED;
        EndT m_start;
        EndT m_end;
    };

    void Show(RCL::AlignmentT alignment, const InfoT& info);
    void ShowGap(RCL::AlignmentT alignment, const InfoT& behind);
    bool Step(RCL::AlignmentT alignment, bool forward);
    EndT MakeEnd(RCL::AlignmentT alignment, const InfoT& info, double distance, bool start) const;
    RCL::ChainageC GetChainage(const GMP::Point3DC& point, double distance) const;

    GMP::RefCountPtrC<RCL::StringlineC> m_line;
    GMP::RefCountPtrC<RCL::StringlineC> m_centreline;
    GMP::RefCountPtrC<RCL::StringlineC> m_chainageLine;
    std::array<ElementT, 2> m_elements;
};

}  // namespace WP
