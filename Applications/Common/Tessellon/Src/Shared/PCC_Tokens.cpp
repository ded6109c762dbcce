/*
 * Registers the token names as this application's texts with the first TokenRegistration object
 * and withdraws them with the last, by a count that they share.
 */
#include "PCC_Tokens.h"

#include "API_Text.h"

#include <iterator>
#include <vector>

namespace PCC {

namespace {

// Expands the same list as TokenT, so a token's value is the index of its name here.
constexpr const char* s_names[] = {
#define PCC_TOKEN(name) #name,
#include "PCC_TokenNames.inc"
#undef PCC_TOKEN
};

int s_iRegistrations = 0;

}  // namespace

TokenRegistration::TokenRegistration()
{
    if (!API::IsTextServiceAvailable()) {
        return;
    }
    if (s_iRegistrations == 0) {
        const std::vector<StringC> names(std::begin(s_names), std::end(s_names));
        API::RegisterTexts(AT_AppId, 0, static_cast<int>(names.size()) - 1, names.data());
    }
    ++s_iRegistrations;
}

TokenRegistration::~TokenRegistration()
{
    if (API::IsTextServiceAvailable() && --s_iRegistrations == 0) {
        API::WithdrawTexts(AT_AppId);
    }
}

}  // namespace PCC
