/*
 * Converts between byte strings, JSON binary values and CBOR, so that packed records can be nested
 * as fields of one byte string.
 */
#pragma once

#include <string>
#include <vector>

#include <nlohmann/json.hpp>

namespace TPI {

inline nlohmann::json ToBinary(const std::string& bytes)
{
    return nlohmann::json::binary({bytes.begin(), bytes.end()});
}

inline std::string FromBinary(const nlohmann::json& binary)
{
    // Throws a JSON type error when the value is not binary.
    const auto& bytes = binary.get_binary();
    return {bytes.begin(), bytes.end()};
}

inline std::string ToBytes(const nlohmann::json& packed)
{
    const std::vector<std::uint8_t> bytes = nlohmann::json::to_cbor(packed);
    return {bytes.begin(), bytes.end()};
}

}  // namespace TPI
