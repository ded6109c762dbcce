#pragma once

#include "GMAT_Transformation4.h"
#include "GMP_Polycurve.h"
#include "PCC_Canvas.h"
#include "PCC_ProjectionData.h"

#include <vector>

namespace PCC {

using OutlineT = GMP::RefCountPtrC<GMP::PolycurveC>;

/// In job coordinates; none for references that leave no outline in a section.
std::vector<OutlineT> GetOutlines(ReferenceI* reference);

/// Draws references in the plane of a section, into the selected layer of the canvas.
class SectionOutlineDrawer {
public:
    /// The outline, for references that have one.
    void DrawReference(ReferenceI* reference);
    /// What belongs to the projection of a point, by the reference's own drawer and so in job coordinates.
    void DrawWithDrawer(ReferenceI* reference, const ProjectionData& projection, const Point& point);
    /// Into the section's frame; never null. Lines and multipoint curves only.
    GMP::RefCountPtrC<GMP::Polyline3DC> ProjectPolyline(const GMP::PolycurveC& polycurve) const;

    Canvas* m_canvas = nullptr;
    GMAT::Transformation4C m_transformation;  ///< from the job into the section's frame
};

}  // namespace PCC
