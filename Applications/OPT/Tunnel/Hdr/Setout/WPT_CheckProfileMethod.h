#pragma once

#include "WPT_TunnelSetoutMethod.h"

namespace WPT {

/// The check of points against the profile, setout type 551.
class CheckProfileMethodC : public TunnelSetoutMethodI {
public:
    CheckProfileMethodC();
};

}  // namespace WPT
