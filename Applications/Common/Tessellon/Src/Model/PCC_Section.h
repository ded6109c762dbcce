#pragma once

#include "GMAT_Transformation4.h"
#include "PCC_VectorPointCloud.h"

#include <memory>
#include <vector>

namespace PCC {

class ReferenceI;

/// A cross section of what was built: a plane across the axis, with the measured points near it and the design cut in
/// it.
struct Section {
    static constexpr unsigned NO_POINT = -1U;

    static std::shared_ptr<Section> Create() { return std::make_shared<Section>(); }

    void SetCenter(const Point& center) { m_Center = center; }
    void SetProfile(std::shared_ptr<ReferenceI> profile) { m_Profile = std::move(profile); }

    /// From job coordinates to those of the section: right and up are the first and the third. Of a point, and its
    /// place on the design, to where the drawing has them.
    GMAT::Transformation4C GetTransformation(unsigned pointIndex = NO_POINT) const;
    /// The points from the bottom to the top of a drawing: a scan's would hide those measured one by one.
    std::vector<unsigned> GetDrawingOrder() const;

    double m_Chainage = NOT_SET;                 ///< on the sections axis
    std::shared_ptr<ReferenceI> m_Profile;       ///< null where the plane misses the design
    VectorPointCloud m_Points;                   ///< first those measured one by one, with their ids
    std::vector<Point> m_Moves;                  ///< of these, along the design to the section
    std::vector<std::vector<unsigned>> m_Lines;  ///< of points that are neighbours; a closed one repeats its first
    Point m_Center{NOT_SET, NOT_SET, NOT_SET};   ///< where the plane meets the axis
    Point m_Normal{NOT_SET, NOT_SET, NOT_SET};   ///< of any length
};

using SectionListT = std::vector<std::shared_ptr<Section>>;

}  // namespace PCC
