/*
 * Supplies the setout type and name token that InfoPageConfigC demands.
 */
#pragma once

#include "WP_InfoPageConfig.h"

namespace WP {

class CheckLayerInfoPageConfigC : public InfoPageConfigC {
public:
    CheckLayerInfoPageConfigC();
};

}  // namespace WP
