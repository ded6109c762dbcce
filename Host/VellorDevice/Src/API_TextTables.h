#pragma once

#include <optional>
#include <string>

namespace API {

inline constexpr int noToken = 65535;  ///< callers pass it where there is no text

/// The wording of a token, from the application's own table or else from the host's.
std::optional<std::wstring> FindText(int applicationId, int token);

}  // namespace API
