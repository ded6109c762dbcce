#pragma once

#include "API_String.h"

#include <nlohmann/json.hpp>

namespace GUI {

// Arguments of a user's call. What is missing or of another type is an empty text or the given number.

inline StringC GetText(const nlohmann::json& arguments, size_t index)
{
    if (!arguments.is_array() || index >= arguments.size()) {
        return StringC();
    }
    const nlohmann::json& argument = arguments[index];
    return argument.is_string() ? StringC(argument.get_ref<const std::string&>()) : StringC(argument.dump());
}

inline int GetNumber(const nlohmann::json& arguments, size_t index, int otherwise = -1)
{
    const bool isThere = arguments.is_array() && index < arguments.size() && arguments[index].is_number();
    return isThere ? arguments[index].get<int>() : otherwise;
}

}  // namespace GUI
