/*
 * Compares a measured point with the edge of the selected layer in a cross-section and writes the
 * differences and the design position into the setout model. CalculateSpecificResults gets the
 * edge from FindMeasuredEdge and stores the distance and the height difference. In perpendicular
 * mode ProjectPerpendicular then replaces that distance and puts the design point at the foot on
 * the edge; otherwise the design point keeps the measured east and north and takes the edge
 * height.
 */
#include "WP_TessellonSetoutMethod.h"

#include "API_Assert.h"
#include "WP_CheckLayerInfoPageConfig.h"
#include "WP_ConfigContainer.h"
#include "WP_CrossSection.h"
#include "WP_LayerEdgeGeometry.h"
#include "WP_ObjectWizardModel.h"
#include "WP_SetoutModel.h"

#include <algorithm>

namespace WP {
namespace {

// Edges whose ends differ by less than this in offset count as upright.
constexpr double SAME_OFFSET = 0.00001;

double GetDistance(const GMP::Point3DC& a, const GMP::Point3DC& b)
{
    double distance = GMP::UNDEFINED;
    VERIFY(a.GetClosestDistance(b, distance, GMP::GeometryC::e3D) == S_OK);
    return distance;
}

/// Whether the surface goes on beyond an end of the edge: only the outermost one has nothing behind it.
bool GoesOn(const CrossSectionC& section, const RCL::DoubleC& endOffset, bool right, double footOffset)
{
    constexpr double sameEnd = 0.01;  // a line that is there twice, rounded

    GMP::RefCountPtrC<RCL::SectionEdgeC> outermost;
    // A section without edges has no outermost one, so the surface ends and the caller falls back
    // to the node.
    if (!section.GetEdge(right ? section.GetEdgeCount() - 1 : 0, outermost)) {
        return false;
    }
    const auto end = right ? outermost->GetSecondNode() : outermost->GetFirstNode();
    // With the outermost node at 12.000, an edge ending at 12.004 goes on, while one ending at
    // 11.5 is a kink inside the layer. A missing line at the offset of the foot also ends the
    // surface.
    return (end->GetOffset() - endOffset).Abs() < sameEnd && section.GetMissingLine(footOffset).IsNull();
}

}  // namespace

// t is the place of the foot as a share of the way from a to b and is not limited to 0..1. For a =
// (0, 0, 0), b = (4, 0, 0) and the point (5, 2, 0) it is 20 / 16 = 1.25, and the foot is (5, 0,
// 0), beyond b.
GMP::Point3DC ProjectOnLine(const GMP::Point3DC& a, const GMP::Point3DC& b, const GMP::Point3DC& point, double& t)
{
    constexpr double noLength = 1e-8;  // squared
    const double dX = b.GetX() - a.GetX();
    const double dY = b.GetY() - a.GetY();
    const double dZ = b.GetZ() - a.GetZ();
    const double length = dX * dX + dY * dY + dZ * dZ;
    // Set before the early return, so that an edge without length gives t = 0 with a as the foot,
    // and nothing is divided by zero.
    t = 0.0;
    if (length < noLength) {
        return a;
    }
    t = ((point.GetX() - a.GetX()) * dX + (point.GetY() - a.GetY()) * dY + (point.GetZ() - a.GetZ()) * dZ) / length;
    return {a.GetX() + t * dX, a.GetY() + t * dY, a.GetZ() + t * dZ};
}

TessellonSetoutMethod::TessellonSetoutMethod()
{
    SetInfoPageConfig(new CheckLayerInfoPageConfigC);
}

void TessellonSetoutMethod::CalculateSpecificResults()
{
    SetoutModelC* const model = GetSetoutModel();
    ObjectWizardModelC* const wizard = ConfigContainerC::Instance()->GetActiveObjectWizardModel();
    // Without these nothing is written, and the values already in the model stay.
    if (!VERIFY(model != nullptr) || !VERIFY(wizard != nullptr) || !VERIFY(wizard->GetSelectedLayer() != nullptr)) {
        return;
    }
    const auto section = model->GetSection();
    if (!VERIFY(section != nullptr)) {
        return;
    }
    bool isUsable = false;
    const EdgeT edge = FindMeasuredEdge(*wizard, *section, m_bPerpendicular, isUsable);
    const LayerEdgeGeometryC geometry(edge.m_left.m_offset, edge.m_left.m_height, edge.m_right.m_offset,
                                      edge.m_right.m_height, model->GetDouble(MVI_ActHosPntCtl),
                                      model->GetDouble(MVI_ActHgt));
    // Here points above the layer are positive.
    model->SetDouble(MVI_ActSosPnt, -geometry.GetPerpendicularDistance());
    model->SetDouble(MVI_ActVosPntLay, -geometry.GetVerticalDifference());

    // In this mode MVI_ActSosPnt from above is overwritten or emptied; MVI_ActVosPntLay stays.
    if (m_bPerpendicular) {
        ProjectPerpendicular(*section, edge);
    } else {
        model->SetDouble(MVI_DesEst, model->GetDouble(MVI_ActEst));
        model->SetDouble(MVI_DesNor, model->GetDouble(MVI_ActNor));
        model->SetDouble(MVI_DesHgt, geometry.GetEdgeHeight());
    }
}

void TessellonSetoutMethod::ProjectPerpendicular(const CrossSectionC& section, const EdgeT& edge) const
{
    SetoutModelC& model = *GetSetoutModel();
    // One missing height leaves no line to project on. The distance written by the caller is
    // emptied too, so that no result stands without its design point.
    if (!edge.m_left.m_height.IsValid() || !edge.m_right.m_height.IsValid()) {
        for (const int id : {MVI_DesEst, MVI_DesNor, MVI_DesHgt, MVI_ActSosPnt}) {
            model.InitValue(id);
        }
        return;
    }
    const GMP::Point3DC point = model.GetPt3D(MVI_ActPnt);
    const double leftOffset = edge.m_left.m_offset.GetDbl();
    const double width = edge.m_right.m_offset.GetDbl() - leftOffset;

    double t = 0.0;
    GMP::Point3DC foot = WP::ProjectOnLine(edge.m_left.m_point, edge.m_right.m_point, point, t);
    // t carries over to offsets: from -2 to 6 with t = 1.25 the foot lies at -2 + 1.25 * 8 = 8.
    const double footOffset = leftOffset + t * width;
    const bool isRight = t > 1.0;
    const NodeT& end = isRight ? edge.m_right : edge.m_left;
    if ((t < 0.0 || t > 1.0) && !GoesOn(section, end.m_offset, isRight, footOffset)) {
        foot = end.m_point;  // at a kink of the layer the nearest place is the node
    }
    model.SetDouble(MVI_DesEst, foot.GetX());
    model.SetDouble(MVI_DesNor, foot.GetY());
    model.SetDouble(MVI_DesHgt, foot.GetZ());

    const bool isUpright = std::abs(width) < SAME_OFFSET;
    // The distance has no sign of its own. A point at height 101.2 with its foot at 101.5 is below
    // the layer and gets a minus; at an upright edge heights cannot tell the side, so the offsets
    // decide.
    const bool isNegative =
        isUpright ? footOffset < model.GetDouble(MVI_ActHosPntCtl).GetDbl() : point.GetZ() < foot.GetZ();
    model.SetDouble(MVI_ActSosPnt, (isNegative ? -1.0 : 1.0) * GetDistance(point, foot));
}

}  // namespace WP
