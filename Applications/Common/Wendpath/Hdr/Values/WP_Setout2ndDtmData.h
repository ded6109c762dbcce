#pragma once

#include "WP_SetoutItems.h"

namespace WP {

/// The point on a second terrain model.
class Setout2ndDtmDataC : public SetoutItemsC {
public:
    Setout2ndDtmDataC();
    /// Of the model's number only the low 16 bits are kept.
    bool SetLong(int id, int value) override { return SetoutItemsC::SetLong(id, value & 0xFFFF); }
};

}  // namespace WP
