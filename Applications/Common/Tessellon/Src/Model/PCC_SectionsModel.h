#pragma once

#include "GUI_GModel.h"
#include "PCC_ProjectionData.h"
#include "PCC_Section.h"
#include "PCC_Surface.h"

namespace GSV {
class SelectionC;
}

namespace PCC {

/// What the screens for cross sections share: range and axis, the sections themselves, and the point that is selected
/// in one of them. Items of points have the ids that they have in AppModel.
class SectionsModel : public GUI::GModelC {
public:
    enum ItemT {
        MI_SecCenterline = 81,
        MI_SecLayer = 82,
        MI_SecStartDist = 83,  ///< along the axis, as the next
        MI_SecEndDist = 84,
        MI_SecInterval = 85,
        MI_SecRemoveEmpty = 86,  ///< drops sections without measured points
    };

    SectionsModel();

    void SetDefaults();
    void GetRange(double& start, double& end, double& interval) const;
    /// Up to this distance before and behind a section, points belong to it that were measured one by one.
    double GetReach() const;

    void SetPointValues(const ProjectionData& projection, const Point& point);
    void ClearPointValues();

    void SetAxis(const Point& a, const Point& b) { m_AxisPtA = a, m_AxisPtB = b; }
    void GetAxis(Point& a, Point& b) const { a = m_AxisPtA, b = m_AxisPtB; }

    Point m_AxisPtA{NOT_SET, NOT_SET, NOT_SET};
    Point m_AxisPtB{NOT_SET, NOT_SET, NOT_SET};
    Surface m_Surface;  ///< to work with
    SectionListT m_Sections;
    std::vector<Point> m_Deleted;  ///< centres of those that the user has deleted: other settings don't bring them back
    int m_SelectedPoint = -1;      ///< in the cloud of the present section
    ProjectionData m_SelectedProjection;
    GSV::SelectionC* m_pSelectionSource = nullptr;  ///< the map on which it was picked
};

}  // namespace PCC
