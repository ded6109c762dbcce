#pragma once

#include "GSV_GeospatialViewCtrl.h"
#include "SDI_Position.h"

#include <string>

namespace STO {

/// Draws the way to the target and comes nearer with the surveyor, until somebody zooms or moves it by hand.
class StakeMapC : public GSV::GeospatialViewCtrlC {
public:
    StakeMapC();

    /// Empty: none. From here on the map zooms by itself again.
    void ShowTarget(const SDI::PositionC& target, double tolerance);
    void ShowPosition(const SDI::PositionC& position, bool isWithinTolerance);
    void MarkStaked(const SDI::PositionC& target);
    void ZoomAllByHand();

    bool Act(const std::string& call, std::string& error) override;

private:
    void Zoom(const SDI::PositionC& position);

    SDI::PositionC m_target;
    double m_dTolerance = 0.0;
    double m_dRadius = 0.0;  ///< shown around the target; 0: not yet
    bool m_bByHand = false;

    // Items of the map; 0 until they are drawn.
    int m_iRing = 0;
    int m_iWay = 0;
    int m_iTarget = 0;
    int m_iPosition = 0;
};

}  // namespace STO
