/*
 * Holds a line loaded from a feature of the job and places points along it by chainage, offset and
 * position relative to its ends. Locate copes with an empty line, whereas GetStartHeight follows
 * the line pointer directly and needs one that was loaded. CalcLineResults then combines such a
 * place with heights into the results to store.
 */
#include "DCW_ReferenceLine.h"

#include "DCW_Util.h"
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
    const auto foot = IsEmpty() ? GMP::RefCountPtrC<RCL::Project3DResultC>() : FindFoot(point, *m_line);
    if (foot.IsNull()) {
        return std::nullopt;
    }
    const RCL::ExtStatusT status = foot->GetExtStatus(0, RCL::ALN_Horizontal);
    // With a start chainage of 1000, a foot 25.5 along the line has chainage 1025.5.
    return PlaceT{m_dStartChainage + foot->GetDistance2D().GetDbl(), foot->GetOffset(0).GetDbl(), foot->GetPoint(),
                  status == RCL::EXT_BeforeStart ? PlaceT::Before
                  : status == RCL::EXT_BeyondEnd ? PlaceT::Behind
                                                 : PlaceT::On};
}

double ReferenceLineC::GetStartHeight() const
{
    return GetHeightOnLine(GetStartPoint(), *m_line);
}

LineResultsT CalcLineResults(const ReferenceLineC::PlaceT& place, double height, double designHeight)
{
    LineResultsT results;
    results.m_chainage = place.m_dChainage;
    results.m_offset = place.m_dOffset;
    if (!GMP::IsNAN(designHeight)) {
        // The design height is kept even if the measured height is unknown; only the difference is
        // then missing.
        results.m_designHeight = designHeight;
        if (!GMP::IsNAN(height)) {
            results.m_heightDifference = height - designHeight;
        }
    }
    return results;
}

}  // namespace DCW
