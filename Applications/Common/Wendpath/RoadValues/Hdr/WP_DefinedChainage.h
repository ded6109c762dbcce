#pragma once

#include "OBS_Subject.h"

namespace WP {

constexpr int DEFINED_CHAINAGE_ENTERED = 5003;

/// (DEFINED_CHAINAGE_ENTERED, 1) when the stake screen has accepted a chainage and stored it as MVI_DefSta, with 0 when
/// it has refused one. The lines that show it listen.
OBS::SubjectC& GetDefinedChainageSubject();

}  // namespace WP
