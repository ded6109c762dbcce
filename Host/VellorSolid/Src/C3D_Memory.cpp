/*
 * Keeps one atomic total of held bytes, to which each holder adds only its change.
 */
#include "C3D_Memory.h"

#include <atomic>

namespace C3D {
namespace {
std::atomic<std::size_t> g_uAllocated = 0;
}

std::size_t GetAllocatedMemory()
{
    return g_uAllocated;
}

void HeldMemoryC::Set(std::size_t bytes)
{
    // When the size shrinks, the unsigned difference wraps and the sum wraps back: from 100 to 40
    // takes 60 off.
    g_uAllocated += bytes - m_uBytes;
    m_uBytes = bytes;
}

}  // namespace C3D
