#pragma once

#include "WP_SetoutItems.h"

namespace WP {

/// The point and the crown of the road.
class SetoutCrownDataC : public SetoutItemsC {
public:
    SetoutCrownDataC();
    bool GetStr(int id, StringC& value) const override;
};

}  // namespace WP
