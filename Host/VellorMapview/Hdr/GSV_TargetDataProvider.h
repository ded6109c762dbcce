#pragma once

#include "API_Export.h"
#include "GSV_GeospatialViewType.h"
#include "SDI_OPTSetupData.h"
#include "SDI_Position.h"

#include <memory>

namespace GSV {

/// Tells the map where the target is. At each drawing the map sets the view, asks GetTargetData and draws the target
/// from the record; false draws none.
class VELLOR_EXPORT TargetDataProviderC {
public:
    virtual ~TargetDataProviderC() = default;

    virtual bool GetTargetData(SDI::PositionC& /*target*/) { return false; }
    virtual bool GetCorrectedTargetData(SDI::PositionC& /*target*/) { return false; }

    void SetRequest(GeospatialViewTypeT view, std::shared_ptr<SDI::OPTSetupDataC> station = {})
    {
        m_view = view;
        m_pStation = std::move(station);
    }
    GeospatialViewTypeT GetViewType() const { return m_view; }
    std::shared_ptr<SDI::OPTSetupDataC> GetStation() const { return m_pStation; }

private:
    GeospatialViewTypeT m_view = VT_Plan;
    std::shared_ptr<SDI::OPTSetupDataC> m_pStation;
};

}  // namespace GSV
