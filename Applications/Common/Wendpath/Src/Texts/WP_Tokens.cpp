/*
 * Registers the application's text names while at least one WpTextTokenTable exists.
 */
#include "WP_Tokens.h"

#include "API_Text.h"

#include <iterator>
#include <vector>

namespace WP {

namespace {

// A name's position in the included list is its index in the registered range, which starts at 0.
constexpr const char* s_names[] = {
#define WP_TOKEN(name) #name,
#include "WP_TokenNames.inc"
#undef WP_TOKEN
};

int s_iRegistrations = 0;

}  // namespace

WpTextTokenTable::WpTextTokenTable()
{
    // The count changes only while the text service is available. With two tables, the first
    // registers (0 to 1) and the second only counts (1 to 2); the names are withdrawn when the
    // count is back at 0.
    if (API::IsTextServiceAvailable() && s_iRegistrations++ == 0) {
        const std::vector<StringC> names(std::begin(s_names), std::end(s_names));
        API::RegisterTexts(TEXTS, 0, static_cast<int>(names.size()) - 1, names.data());
    }
}

WpTextTokenTable::~WpTextTokenTable()
{
    if (API::IsTextServiceAvailable() && --s_iRegistrations == 0) {
        API::WithdrawTexts(TEXTS);
    }
}

}  // namespace WP
