#pragma once

#include "ODM_DbData.h"

#include <nlohmann/json.hpp>
#include <vector>

namespace ODM {

// Measurements and positions in a text, bit for bit: for what has to outlast a power cut before it is stored.

template <class DataT>
nlohmann::json PackJson(const DataT& data)
{
    const std::string bytes = PackData(data);
    return std::vector<unsigned char>(bytes.begin(), bytes.end());  // strings of JSON have letters only
}

/// Throws what nlohmann::json throws.
template <class DataT>
DataT UnpackJson(const nlohmann::json& packed)
{
    const auto bytes = packed.get<std::vector<unsigned char>>();
    return UnpackData<DataT>({bytes.begin(), bytes.end()});
}

}  // namespace ODM
