#pragma once

#include "WP_SetoutItems.h"

namespace WP {

/// The point and a second line.
class Setout2ndLineDataC : public SetoutItemsC {
public:
    Setout2ndLineDataC();
    bool GetDouble(int id, RCL::DoubleC& value) const override;
};

}  // namespace WP
