#pragma once

namespace CPI {

/// Compared for equality only.
enum ResultT {
    RC_OK = 0,
    RC_FAILED,
    RC_TIMEOUT,
    RC_NOT_CONNECTED,
    RC_NOT_READY,
    RC_BAD_ARGUMENT,
};

}  // namespace CPI
