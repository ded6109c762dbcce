#include "DCW_ReferenceLine.h"

#include "RCL_Loader.h"
#include "TLY_AskJob.h"

namespace DCW {

ReferenceLineC::ReferenceLineC(const ODM::DbFeatureRefC& feature, double startChainage)
    : m_dStartChainage(startChainage)
{
    constexpr unsigned anyLine = 8;
    m_line = TLY::AskJob([&feature] {
        return feature.IsNull() ? GMP::RefCountPtrC<RCL::StringlineC>()
                                : RCL::LoaderC().LoadStringline(feature.GetDatabase(), "", feature, anyLine);
    });
}

std::optional<ReferenceLineC::PlaceT> ReferenceLineC::Locate(const GMP::Point3DC& point) const
{
    RCL::CollectionC<GMP::RefCountPtrC<RCL::Polyline3DInfoI>> infos;
    RCL::CollectionC<GMP::RefCountPtrC<RCL::Project3DResultC>> feet;
    GMP::RefCountPtrC<RCL::Project3DResultC> foot;
    if (IsEmpty() || m_line->Project(point, infos, feet) == 0 || !feet.GetItem(0, foot)) {
        return std::nullopt;
    }
    const RCL::ExtStatusT status = foot->GetExtStatus(0, RCL::ALN_Horizontal);
    return PlaceT{m_dStartChainage + foot->GetDistance2D().GetDbl(), foot->GetOffset(0).GetDbl(), foot->GetPoint(),
                  status == RCL::EXT_BeforeStart ? PlaceT::Before
                  : status == RCL::EXT_BeyondEnd ? PlaceT::Behind
                                                 : PlaceT::On};
}

double ReferenceLineC::GetStartHeight() const
{
    const GMP::Point3DC start = GetStartPoint();
    if (!GMP::IsNAN(start.GetZ())) {
        return start.GetZ();
    }
    const auto place = Locate(start);  // where a profile has the heights
    return place ? place->m_foot.GetZ() : GMP::UNDEFINED;
}

LineResultsT GetLineResults(const ReferenceLineC::PlaceT& place, double height, double designHeight)
{
    LineResultsT results;
    results.m_chainage = place.m_dChainage;
    results.m_offset = place.m_dOffset;
    if (!GMP::IsNAN(designHeight)) {
        results.m_designHeight = designHeight;
        if (!GMP::IsNAN(height)) {
            results.m_heightDifference = height - designHeight;
        }
    }
    return results;
}

}  // namespace DCW
