/*
 * Picks the message for a data file that did not open, from the status that Open left behind,
 * together with the texts for its places.
 */
#include "TLY_Fault.h"

#include "TLY_InventoryDataFile.h"

namespace TLY {

FaultT GetOpenFault(const InventoryDataFileC& file, const StringC& name)
{
    constexpr unsigned notOpened = 8424;
    // With an empty version there is nothing to show, so the first line is blamed instead.
    if (file.GetStatus() == InventoryDataFileC::IDF_VersionNotCompatible && !file.GetVersion().IsEmpty()) {
        return {notOpened, M_DataVersion, {name, file.GetVersion(), InventoryDataFileC::VERSION}};
    }
    if (file.GetStatus() != InventoryDataFileC::IDF_OpenFailed) {
        return {notOpened, M_DataFirstLine, {name, InventoryDataFileC::VERSION}};
    }
    return {notOpened, M_DataNotOpened, {name}};
}

}  // namespace TLY
