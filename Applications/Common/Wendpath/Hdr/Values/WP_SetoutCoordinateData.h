#pragma once

#include "WP_SetoutItems.h"

namespace WP {

/// Coordinates of measured, design and defined point.
class SetoutCoordinateDataC : public SetoutItemsC {
public:
    SetoutCoordinateDataC();
    bool GetDouble(int id, RCL::DoubleC& value) const override;
    bool SetDouble(int id, const RCL::DoubleC& value) override;
    bool InitValue(int id) override;
};

}  // namespace WP
