#pragma once

#include "API_Export.h"

#include <cstddef>
#include <utility>

namespace C3D {

/// Bytes held by clouds, meshes and working memory.
VELLOR_EXPORT std::size_t GetAllocatedMemory();

/// The part of that which one object holds.
class VELLOR_EXPORT HeldMemoryC {
public:
    HeldMemoryC() = default;
    explicit HeldMemoryC(std::size_t bytes) { Set(bytes); }
    HeldMemoryC(const HeldMemoryC& other) : HeldMemoryC(other.m_uBytes) {}
    HeldMemoryC(HeldMemoryC&& other) noexcept : m_uBytes(std::exchange(other.m_uBytes, 0)) {}
    HeldMemoryC& operator=(HeldMemoryC other) noexcept
    {
        std::swap(m_uBytes, other.m_uBytes);
        return *this;
    }
    ~HeldMemoryC() { Set(0); }

    void Set(std::size_t bytes);

private:
    std::size_t m_uBytes = 0;
};

}  // namespace C3D
