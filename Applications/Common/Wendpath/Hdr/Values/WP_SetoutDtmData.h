#pragma once

#include "WP_SetoutItems.h"

namespace WP {

/// Height and fall of the terrain model under check.
class SetoutDtmDataC : public SetoutItemsC {
public:
    SetoutDtmDataC();
    bool GetStr(int id, StringC& value) const override;
};

}  // namespace WP
