#pragma once

#include "GUI_Controller.h"
#include "ODM_DbTechnicalPoint.h"

namespace ABL {
class CdatPointSelectionListC;
class DataManagementControllerC;
}  // namespace ABL

namespace WP {

class RoadMapHandlerC;

/// Null without one.
ODM::DbTechnicalPointRefC GetMapSelectedPoint(const RoadMapHandlerC& map);
/// Guides to this point of a job, whatever chainage and offset were staked. False, and those stay, when it does not lie
/// beside the road.
bool StakePoint(const ODM::DbTechnicalPointRefC& point);

/// Lets the user choose the point to stake from a list.
class SetoutPointControllerC : public GUI::ControllerC {
public:
    /// A point that is selected on the map goes first. Null for no map.
    explicit SetoutPointControllerC(const RoadMapHandlerC* map);

    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnControllerClosed(int exitCode) override;

private:
    static constexpr int CTL_Points = 1;

    void AddPointsController();
    void ReopenPointsController();
    ODM::DbTechnicalPointRefC GetSelectedPoint() const;

    const RoadMapHandlerC* m_pRoadMapHandler;
    // One of them, a child.
    ABL::DataManagementControllerC* m_poPointList = nullptr;
    ABL::CdatPointSelectionListC* m_poSelectionList = nullptr;
    ODM::DbTechnicalPointRefC m_point;
};

}  // namespace WP
