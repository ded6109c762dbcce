/*
 * Turns the texts of an IPv4 address and a port into a socket address, and closes descriptors
 * once.
 */
#include "FDC_Socket.h"

#include <arpa/inet.h>
#include <unistd.h>
#include <charconv>

namespace FDC {

std::optional<sockaddr_in> ParseAddress(const StringC& address, const StringC& port)
{
    sockaddr_in parsed{};
    parsed.sin_family = AF_INET;
    const std::string digits = port.ToUtf8();
    std::uint16_t number = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    // Refused are an empty port, "80x" (end stops at the x), "70000" (beyond 16 bits) and 0.
    if (error != std::errc() || end != digits.data() + digits.size() || number == 0 ||
        inet_pton(AF_INET, address.ToUtf8().c_str(), &parsed.sin_addr) != 1) {
        return std::nullopt;
    }
    parsed.sin_port = htons(number);
    return parsed;
}

void DescriptorC::Close()
{
    if (m_iDescriptor >= 0) {
        // Set to -1 first, so that a second Close does nothing.
        close(std::exchange(m_iDescriptor, -1));
    }
}

}  // namespace FDC
