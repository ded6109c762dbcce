#pragma once

namespace VLR {

enum SiteT {
    SI_Kept,    ///< as it stood before a restart
    SI_Sample,  ///< the total station stays where it was carried
    SI_Given,   ///< by the user, with the station that is set up there
};

/// What the instruments were set to at the end of the last run, however that ended: the station with its job, prism and
/// height, corrections, and which of them measures. At the first start they stay as they are.
void TakeUpSettings(SiteT site);

/// From now on each change is kept.
void WatchSettings();
void KeepSettings();

}  // namespace VLR
