#pragma once

#include "API_Export.h"
#include "UTL_ExecuteTester.h"

namespace UTL {

/// An action. Its maker runs it; maps and registries own those handed to them.
class VELLOR_EXPORT CommandI {
public:
    CommandI() = default;
    virtual ~CommandI() = default;

    virtual bool Execute() = 0;
    virtual bool CanExecute() const { return true; }                  ///< may be asked at any time and changes nothing
    virtual ExecuteTesterI* CreateTester() const { return nullptr; }  ///< the caller owns it
};

}  // namespace UTL
