#pragma once

#include "WP_SetoutItems.h"

namespace WP {

/// The point and the line to stake, with the user's offsets.
class SetoutStringlineDataC : public SetoutItemsC {
public:
    SetoutStringlineDataC();
    bool GetDouble(int id, RCL::DoubleC& value) const override;
    bool InitValue(int id) override;
    void Init() override;
};

}  // namespace WP
