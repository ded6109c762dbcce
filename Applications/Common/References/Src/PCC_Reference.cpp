#include "PCC_Reference.h"

#include "PCC_ReferenceDrawer.h"

#include <algorithm>
#include <iterator>

namespace PCC {

ReferenceI::ReferenceI() : m_pDrawer(std::make_shared<ReferenceDrawer>()) {}

std::vector<ProjectionData> ReferenceI::ProjectAll(const std::vector<Point>& points)
{
    std::vector<ProjectionData> projections;
    projections.reserve(points.size());
    std::ranges::transform(points, std::back_inserter(projections), [this](const Point& p) { return Project(p); });
    return projections;
}

std::shared_ptr<ReferenceI> ReferenceI::CreateSection(const Point&, const Point&, double)
{
    return nullptr;
}

void ReferenceI::SetDrawer(std::shared_ptr<ReferenceDrawer> drawer)
{
    m_pDrawer = std::move(drawer);
    m_pDrawer->SetReference(this);
}

}  // namespace PCC
