#pragma once

#include "WP_SetoutItems.h"

namespace WP {

/// The point on the terrain model that the user chose for heights.
class SetoutManDtmDataC : public SetoutItemsC {
public:
    SetoutManDtmDataC();
    /// Of the model's number only the low 16 bits are kept.
    bool SetLong(int id, int value) override { return SetoutItemsC::SetLong(id, value & 0xFFFF); }
};

}  // namespace WP
