/*
 * Supplies what references do unless they override it: projecting many points, naming places on an
 * axis, and holding a drawer.
 */
#include "PCC_Reference.h"

#include "PCC_Extrudable.h"
#include "PCC_Parallel.h"
#include "PCC_ReferenceDrawer.h"

namespace PCC {

ReferenceI::ReferenceI() : m_pDrawer(std::make_shared<ReferenceDrawer>()) {}

std::vector<ProjectionData> ReferenceI::ProjectAll(const std::vector<Point>& points)
{
    // The result has its full size from the start, so parts running side by side each write to
    // their own positions and need no lock.
    std::vector<ProjectionData> projections(points.size());
    const auto project = [&](std::size_t begin, std::size_t end) {
        for (std::size_t i = begin; i < end; ++i) {
            projections[i] = Project(points[i]);
        }
    };
    if (IsThreadSafe()) {
        ForParts(points.size(), project);
    } else {
        // Other references get the whole range in a single call on this thread.
        project(0, points.size());
    }
    return projections;
}

std::vector<Point> ReferenceI::GetPlaces() const
{
    // A reference with an axis names its start, middle and end; one without gives an empty list.
    const ExtrudableI* const axis = GetAxis();
    return axis != nullptr ? std::vector{axis->m_origin, axis->GetPointAt(axis->m_length / 2.0), axis->GetEndPoint()}
                           : std::vector<Point>();
}

std::shared_ptr<ReferenceI> ReferenceI::CreateSection(const Point&, const Point&, double)
{
    return nullptr;
}

void ReferenceI::SetDrawer(std::shared_ptr<ReferenceDrawer> drawer)
{
    m_pDrawer = std::move(drawer);
    // The drawer must not be null, as it is told at once which reference it draws.
    m_pDrawer->SetReference(this);
}

}  // namespace PCC
