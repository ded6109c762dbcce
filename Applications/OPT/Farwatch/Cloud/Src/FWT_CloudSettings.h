#pragma once

#include "FWT_CloudLogin.h"

namespace FWT {

/// Where the service is, and who it is used as.
struct CloudSettings {
    StringC Server;
    StringC Path;
    UploadSettings Login;

    /// The login is the job's, or when that has none the controller's own.
    static CloudSettings Read();
    bool Write() const;  ///< to both
};

}  // namespace FWT
