/*
 * Info page configuration that CheckProfileMethodC installs when it is constructed.
 */
#pragma once

#include "WP_InfoPageConfig.h"

namespace WPT {

class CheckProfileInfoLineConfigC : public WP::InfoPageConfigC {
public:
    CheckProfileInfoLineConfigC();
};

}  // namespace WPT
