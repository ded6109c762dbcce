#pragma once

#include "API_String.h"

#include <netinet/in.h>
#include <optional>
#include <utility>

namespace FDC {

/// Dotted address and port number; nothing for anything else.
std::optional<sockaddr_in> ParseAddress(const StringC& address, const StringC& port);

/// A file descriptor that closes itself.
class DescriptorC {
public:
    explicit DescriptorC(int descriptor = -1) : m_iDescriptor(descriptor) {}
    DescriptorC(DescriptorC&& other) noexcept : m_iDescriptor(std::exchange(other.m_iDescriptor, -1)) {}
    DescriptorC& operator=(DescriptorC&& other) noexcept
    {
        std::swap(m_iDescriptor, other.m_iDescriptor);
        return *this;
    }
    ~DescriptorC() { Close(); }

    void Close();
    bool IsOpen() const { return m_iDescriptor >= 0; }
    int Get() const { return m_iDescriptor; }

private:
    int m_iDescriptor;
};

}  // namespace FDC
