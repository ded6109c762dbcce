#pragma once

#include "WP_SetoutItems.h"

namespace WP {

/// The point and the design layer.
class SetoutLayerDataC : public SetoutItemsC {
public:
    SetoutLayerDataC();
    bool GetStr(int id, StringC& value) const override;
};

}  // namespace WP
