#pragma once

#include "WPT_TunnelSetoutModel.h"

namespace WPT {

/// Values of the check of points against the profile.
class CheckModelC : public TunnelSetoutModelC {
public:
    CheckModelC();

    bool StorePointResult(const ODM::DbPointResultRefC& result) override;

protected:
    void StoreSetoutType(WP::ACS::DbHeaderAccessorC& header) const override;
};

}  // namespace WPT
