/*
 * Gives the GRD code its application id and log name.
 */
#pragma once

namespace GRD {

inline constexpr int AT_AppId = 15041;
inline constexpr const char* LOG = "GRD_Girderon";

}  // namespace GRD
