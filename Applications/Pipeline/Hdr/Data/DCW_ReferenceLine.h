#pragma once

#include "DCW_Records.h"
#include "RCL_Stringline.h"

namespace DCW {

/// The line that the pipe has to follow.
class VELLOR_EXPORT ReferenceLineC {
public:
    ReferenceLineC() = default;  ///< none
    /// Without a line when it cannot be read. The chainage is that of its start.
    ReferenceLineC(const ODM::DbFeatureRefC& feature, double startChainage);

    bool IsEmpty() const { return m_line.IsNull(); }
    GMP::Point3DC GetStartPoint() const { return m_line->GetStartPoint(); }
    GMP::Point3DC GetEndPoint() const { return m_line->GetEndPoint(); }
    double GetStartHeight() const;  ///< undefined on a line without heights

    struct PlaceT {
        double m_dChainage;
        double m_dOffset;      ///< positive to the right
        GMP::Point3DC m_foot;  ///< with the height of the line, when it has one
        enum { On, Before, Behind } m_eWhere;
    };
    std::optional<PlaceT> Locate(const GMP::Point3DC& point) const;

private:
    GMP::RefCountPtrC<RCL::StringlineC> m_line;
    double m_dStartChainage = 0.0;
};

/// @param height of the measured point; undefined for none, as the design height
VELLOR_EXPORT LineResultsT CalcLineResults(const ReferenceLineC::PlaceT& place, double height, double designHeight);

}  // namespace DCW
