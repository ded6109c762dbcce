#pragma once

#include "QKP_Zones.h"

namespace QKP {

/// Where an area and all that lies nearer to it than the buffer ends.
RingT FindBufferOutline(const RingT& ring, double buffer);

}  // namespace QKP
