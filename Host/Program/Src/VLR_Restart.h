#pragma once

#include "VLR_Options.h"

namespace VLR {

class ApplicationsC;

/// From now on an application that restarts the controller gets the same program again, in the same process: on this
/// port, in this data folder, with the application in front. Unsaved is nothing, for every commit is on disk.
void OfferRestart(const OptionsT& options, int port, const ApplicationsC& applications);

/// After a restart the site is as it was, and the total station has kept its setup, corrections and measuring
/// configuration. False after any other start.
bool TakeUpInstruments(const std::filesystem::path& data);

}  // namespace VLR
