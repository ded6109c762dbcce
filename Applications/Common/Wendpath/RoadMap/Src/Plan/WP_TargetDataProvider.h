#pragma once

#include "GSV_TargetDataProvider.h"

namespace WP {

class RoadMapHandlerC;

/// Tells the map of a stake screen where the target is. The map may keep it longer than the handler lives.
class TargetDataProviderC : public GSV::TargetDataProviderC {
public:
    explicit TargetDataProviderC(const RoadMapHandlerC* handler) : m_pMapHandler(handler) {}
    void ForgetHandler() { m_pMapHandler = nullptr; }

    /// In the coordinates of the view that asks.
    bool GetTargetData(SDI::PositionC& target) override;
    /// The same as the instrument would have it, moved to the point that the setout counts with.
    bool GetCorrectedTargetData(SDI::PositionC& target) override;

private:
    const RoadMapHandlerC* m_pMapHandler;
};

}  // namespace WP
