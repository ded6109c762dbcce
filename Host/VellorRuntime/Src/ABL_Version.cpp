/*
 * Gives the same version, 1.0.0, for each id from 1 up and leaves the caller's version untouched
 * otherwise.
 */
#include "ABL_Version.h"

namespace ABL {

bool GetInstalledVersion(int applicationId, VersionC& version)
{
    constexpr unsigned suite = 0x01000000;  // 1.0.0
    if (applicationId < 1) {
        return false;
    }
    version = VersionC(suite);
    return true;
}

}  // namespace ABL
