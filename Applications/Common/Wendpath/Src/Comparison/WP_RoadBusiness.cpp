/*
 * Applies the shared comparison to roads: the library supplies a loader, a set-out method and
 * three models, and RoadBusinessC sets the projection and reads the cross section back. Use calls
 * Prepare before points are computed. The section comes from the shared set-out model, so
 * CalculateCrossSection has to follow CalculateProjection on the same object.
 */
#include "WP_RoadBusiness.h"

#include "ABL_BusinessFactory.h"
#include "API_Assert.h"
#include "GMP_Line.h"
#include "ODM_DbApplication.h"
#include "WP_CrossSection.h"
#include "WP_ObjectWizardModel.h"
#include "WP_RoadConfigModel.h"
#include "WP_RoadLoader.h"
#include "WP_RoadModel.h"
#include "WP_SetoutModel.h"
#include "WP_TessellonSetoutMethod.h"

namespace WP {
namespace {

const ABL::BusinessFactoryC<RoadBusinessC, 5000> g_factory;

/// No instrument measures: points come one after the other, as fast as they are computed.
class BusinessRoadModelC : public RoadModelC {
public:
    BusinessRoadModelC()
    {
        m_bContinuous = true;
        m_dPerformance = 0.0;
        m_bPerformanceActive = false;
    }
    void AttachMeasurementObserver() override { VERIFY(!"an instrument"); }
    bool GetStationPoint(GMP::Point3DC&) const override { return VERIFY(!"an instrument"); }
    // The negated text is false, so a call here trips VERIFY and the height falls back to 0.0.
    double GetTargetHeight() const override { return VERIFY(!"an instrument") ? 1.0 : 0.0; }
    double GetVerticalOffset() const override { return VERIFY(!"an instrument") ? 1.0 : 0.0; }
};

class RoadLibraryC : public DesignLibraryC {
public:
    RoadLibraryC()
        : DesignLibraryC(ODM::DbApplicationC::AT_Wendpath, std::make_unique<RoadLoaderC>(),
                         std::make_unique<TessellonSetoutMethod>(), MODEL_RoadConfig, MODEL_ObjectWizard)
    {
        AddModel(new ObjectWizardModelC, MODEL_ObjectWizard);
        auto* settings = new RoadConfigModelC;
        // Set before AddModel, which deletes a model that is refused; afterwards the pointer may
        // no longer be valid.
        VERIFY(settings->SetItemVal(RoadConfigModelC::MI_nExtendSlopesType, static_cast<short>(SLOPEEXP_Yes)));
        AddModel(settings, MODEL_RoadConfig);
        AddModel(new BusinessRoadModelC, MODEL_Road);
    }
};

}  // namespace

RoadBusinessC::RoadBusinessC() : DesignBusinessC(DesignLibraryC::Share<RoadLibraryC>()) {}

void RoadBusinessC::Prepare(RoadConfigModelC&, RCL::LayerC&)
{
    if (auto* method = dynamic_cast<TessellonSetoutMethod*>(GetMethod()); VERIFY(method != nullptr)) {
        // The method is shared and still has the projection of its last user, so this is set at
        // each change of user.
        method->SetPerpendicular(m_config.Road.ProjectionType == RoadBusinessConfig::PT_Perpendicular);
    }
}

GMP::RefCountPtrC<GMP::PolycurveC> RoadBusinessC::CalculateCrossSection(const RCL::ChainageC&) const
{
    GMP::RefCountPtrC<GMP::Polyline3DC> line(new GMP::Polyline3DC);
    // If the last point was computed for another object, the section stays null, the loop does not
    // run and the result is an empty polyline, not a null pointer.
    const auto section = IsLastPointOwn() ? GetSetoutModel()->GetSection() : GMP::RefCountPtrC<CrossSectionC>();
    GMP::RefCountPtrC<RCL::SectionEdgeC> edge;
    for (unsigned i = 0; section != nullptr && i < section->GetEdgeCount(); ++i) {
        if (section->GetEdge(i, edge)) {
            line->AddSegment(GMP::LineC(edge->GetFirstNode()->GetBasePt(), edge->GetSecondNode()->GetBasePt()));
        }
    }
    return line;
}

}  // namespace WP
