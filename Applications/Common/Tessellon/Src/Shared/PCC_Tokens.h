#pragma once

namespace PCC {

/// Id of this application, which its texts go by: StringC(AT_AppId, MT_PCC_TOOLS_SECTIONS_TOK).
inline constexpr int AT_AppId = 15035;

/// T_PCC_REF_TOK and so on, one for each name in PCC_TokenNames.inc.
enum TokenT : int {
#define PCC_TOKEN(name) name##_TOK,
#include "PCC_TokenNames.inc"
#undef PCC_TOKEN
};

/// Holds the registration of the token names. Every source file that includes this has one, so the texts are there
/// before any of its own static objects and go after the last of them.
class TokenRegistration {
public:
    TokenRegistration();
    ~TokenRegistration();
    TokenRegistration(const TokenRegistration&) = delete;
    TokenRegistration& operator=(const TokenRegistration&) = delete;
};

static const TokenRegistration s_tokenRegistration;

}  // namespace PCC
