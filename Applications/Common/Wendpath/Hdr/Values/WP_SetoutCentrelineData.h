#pragma once

#include "WP_SetoutItems.h"

namespace WP {

/// The point and the centreline, and the defined chainage.
class SetoutCentrelineDataC : public SetoutItemsC {
public:
    SetoutCentrelineDataC();
    bool GetDouble(int id, RCL::DoubleC& value) const override;
    bool GetStr(int id, StringC& value) const override;
};

}  // namespace WP
