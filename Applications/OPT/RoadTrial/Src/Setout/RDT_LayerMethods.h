/*
 * Two layer methods that add nothing to WP::LayerSetoutMethodC but their constructors.
 */
#pragma once

#include "WP_LayerSetoutMethod.h"

namespace RDT {

class StakeLayerMethodC : public WP::LayerSetoutMethodC {
public:
    StakeLayerMethodC();
};

class CheckLayerMethodC : public WP::LayerSetoutMethodC {
public:
    CheckLayerMethodC();
};

}  // namespace RDT
