#pragma once

namespace WP {

/// Application id that the texts of roads, tunnels and rails go by: StringC(WP::TEXTS, V_WP_ACT_STA_TOK).
inline constexpr int TEXTS = 10040;
inline constexpr int NO_TOKEN = 65535;

/// P_WP_ACT_STA_TOK and so on, one for each name in WP_TokenNames.inc.
enum TokenT : int {
#define WP_TOKEN(name) name##_TOK,
#include "WP_TokenNames.inc"
#undef WP_TOKEN
};

/// Keeps the names registered; one for each source file that includes this.
class WpTextTokenTable {
public:
    WpTextTokenTable();
    ~WpTextTokenTable();
    WpTextTokenTable(const WpTextTokenTable&) = delete;
    WpTextTokenTable& operator=(const WpTextTokenTable&) = delete;
};
static const WpTextTokenTable s_roadTexts;

}  // namespace WP
