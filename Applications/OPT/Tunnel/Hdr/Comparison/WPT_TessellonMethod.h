#pragma once

#include "WPT_CheckProfileMethod.h"

namespace WPT {

/// Compares points with a tunnel for the surface inspection: only what that needs, and never a question to the user.
class TessellonMethodC : public CheckProfileMethodC {
public:
    TessellonMethodC();

    void CalculateAll() override;
    void CalculateSpecificResults() override;
    int CalculateProfileResults() override;
};

}  // namespace WPT
