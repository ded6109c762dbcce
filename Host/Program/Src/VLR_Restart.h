#pragma once

#include "VLR_Options.h"

namespace VLR {

class ApplicationsC;

/// From now on an application that restarts the controller gets the same program again, in the same process: on this
/// port, in this data folder, with the application in front. Unsaved is nothing, for every commit is on disk.
void OfferRestart(const OptionsT& options, int port, const ApplicationsC& applications);

/// After such a restart the site is as it was. False after any other start.
bool TakeUpSite(const std::filesystem::path& data);

}  // namespace VLR
