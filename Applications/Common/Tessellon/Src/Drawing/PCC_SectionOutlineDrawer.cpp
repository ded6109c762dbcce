/*
 * Draws references into the plane of a section in two ways. DrawReference collects outlines in job
 * coordinates with GetOutlines, takes them through ProjectPolyline and draws the results;
 * DrawWithDrawer leaves the work to the reference's own drawer and applies no transformation. Both
 * need m_canvas with a selected layer, and the first needs m_transformation as well.
 */
#include "PCC_SectionOutlineDrawer.h"

#include "GMATEx_Transformations.h"
#include "GMP_Line.h"
#include "GMP_MultipointCurve.h"
#include "GSV_AppDataManager.h"
#include "PCC_CanvasDrawer.h"
#include "PCC_Circle3D.h"
#include "PCC_HollowCylinder.h"
#include "PCC_IfcHollowProfile.h"
#include "PCC_IfcProfile.h"
#include "PCC_Profile.h"
#include "PCC_Profiles.h"
#include "PCC_ReferenceComposite.h"
#include "PCC_WendpathLayer.h"

namespace PCC {

// Tries the kinds in turn and returns at the first that fits. A null reference fails all casts and
// gives an empty list, as does a kind that isn't handled.
std::vector<OutlineT> GetOutlines(ReferenceI* reference)
{
    if (const auto* circle = dynamic_cast<Circle3D*>(reference)) {
        return {BuildCirclePolyline(circle->GetCentre(), circle->GetNormal(), circle->GetRadius())};
    }
    if (const auto* profiles = dynamic_cast<Profiles*>(reference)) {
        const auto polylines = profiles->BuildPolylines();
        return {polylines.begin(), polylines.end()};
    }
    if (const auto* profile = dynamic_cast<Profile*>(reference)) {
        return {profile->GetOutline().ToHostPolyline()};
    }
    if (const auto* profile = dynamic_cast<IfcProfile*>(reference)) {
        // For bodies with an axis, the outline at its start, distance 0, stands for the whole
        // length.
        return {profile->GetOutlinePolyline(0.0)};
    }
    if (const auto* profile = dynamic_cast<IfcHollowProfile*>(reference)) {
        return {profile->GetInnerOutlinePolyline(0.0), profile->GetOuterOutlinePolyline(0.0)};
    }
    if (auto* layer = dynamic_cast<WendpathLayerI*>(reference)) {
        const OutlineT section = layer->CalculateCrossSection();
        // No section gives an empty list rather than a null entry, because DrawReference
        // dereferences the outlines unchecked.
        return section.IsNull() ? std::vector<OutlineT>() : std::vector{section};
    }
    if (const auto* tube = dynamic_cast<HollowCylinder*>(reference)) {
        return {BuildCirclePolyline(tube->m_origin, tube->m_direction, tube->GetRadius()),
                BuildCirclePolyline(tube->m_origin, tube->m_direction, tube->GetInnerRadius())};
    }
    std::vector<OutlineT> outlines;
    if (const auto* composite = dynamic_cast<ReferenceComposite*>(reference)) {
        for (const auto& child : composite->GetChildren()) {
            // Nested composites are flattened into one list by the recursion.
            const auto more = GetOutlines(GetDrawnReference(child.get()));
            outlines.insert(outlines.end(), more.begin(), more.end());
        }
    }
    return outlines;
}

// Builds a new polyline from transformed points and leaves the input as it is. If all segments are
// empty, so is the result.
GMP::RefCountPtrC<GMP::Polyline3DC> SectionOutlineDrawer::ProjectPolyline(const GMP::PolycurveC& polycurve) const
{
    const auto transform = [this](const GMP::Point3DC& point) {
        return GMATEx::TransformPoint(m_transformation, Point::FromGmpPoint(point)).ToGmpPoint();
    };
    GMP::RefCountPtrC<GMP::Polyline3DC> projected(new GMP::Polyline3DC);
    for (unsigned i = 0; i < polycurve.GetSegmentCount(); ++i) {
        GMP::RefCountPtrC<GMP::SegmentC> segment;
        polycurve.GetSegment(i, segment);
        // Checked before the end points are dereferenced below.
        if (segment->IsEmpty()) {
            continue;
        }
        const GMP::Point3DC from = transform(*segment->GetFromPoint());
        const GMP::Point3DC to = transform(*segment->GetToPoint());
        if (segment->GetGeometryType() == GMP::GeometryBaseC::GT_LineSegment) {
            projected->AddSegment(GMP::LineC(from, to));
        } else if (const auto curve = segment.Cast<GMP::MultipointCurveC>(); VERIFY(curve && "To implement")) {
            // The ends come from the segment, and the loop adds the curve's own points in their
            // order. A segment that is neither a line nor such a curve fails the cast above and is
            // left out.
            GMP::MultipointCurveC projectedCurve;
            projectedCurve.Create(from, to);
            for (unsigned j = 0; j < curve->GetPointCount(); ++j) {
                GMP::Point3DC point;
                curve->GetPoint(j, point);
                projectedCurve.AddPoint(transform(point));
            }
            projected->AddSegment(projectedCurve);
        }
    }
    return projected;
}

void SectionOutlineDrawer::DrawReference(ReferenceI* reference)
{
    if (!VERIFY(m_canvas != nullptr) || !VERIFY(m_canvas->GetLayerSelected() != nullptr)) {
        return;
    }
    m_canvas->m_Prop = {GSV::LS_Solid, DESIGN_COLOUR};
    for (const OutlineT& outline : GetOutlines(reference)) {
        m_canvas->DrawPolyline(*ProjectPolyline(*outline));
    }
}

void SectionOutlineDrawer::DrawWithDrawer(ReferenceI* reference, const ProjectionData& projection,
                                          const Point& measured)
{
    if (!VERIFY(m_canvas != nullptr) || !VERIFY(m_canvas->GetLayerSelected() != nullptr)) {
        return;
    }
    // A composite is taken apart here, because its own drawer would draw just the one child that
    // the projection names.
    const auto* composite = dynamic_cast<ReferenceComposite*>(reference);
    if (composite == nullptr) {
        if (const auto drawer = BindDrawer(reference, m_canvas)) {
            drawer->Draw(projection, measured);
        }
        return;
    }
    for (const auto& child : composite->GetChildren()) {
        const auto drawer = BindDrawer(child.get(), m_canvas);
        if (drawer == nullptr) {
            return;
        }
        // The projection passed in can't fit all children, so the point is projected on each of
        // them anew. An undefined x means that there is no point to project, and the given
        // projection has to serve.
        drawer->Draw(IsUndefined(measured.x) ? projection : child->Project(measured), measured);
    }
}

}  // namespace PCC
