#pragma once

#include "WP_SetoutModel.h"

namespace WP {

/// Values of a setout that stakes or checks a design layer.
class LayerModelC : public SetoutModelC {
public:
    LayerModelC();

    bool StorePointResult(const ODM::DbPointResultRefC& result) override;
    bool StoreApplSettings() override;

protected:
    void StoreSetoutType(ACS::DbHeaderAccessorC& header) const override;
};

}  // namespace WP
