#pragma once

#include "API_Export.h"

#include <cstddef>

namespace RCL {

/// Base of what is made and dropped with every point of a scan: memory comes from a free list of the thread.
class VELLOR_EXPORT PooledC {
public:
    static void* operator new(std::size_t size);
    static void operator delete(void* memory, std::size_t size);
};

}  // namespace RCL
