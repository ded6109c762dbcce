#pragma once

#include "ODM_DbApplication.h"

namespace FWT {

// A measuring run has an entry of its own in the measurement job, to which its points belong. Null when the job can't
// take it.

ODM::DbApplicationRefC CreateRunEntry();
/// That of a monitoring run also names its set, by the id of the set's entry, and its last round.
ODM::DbApplicationRefC CreateRunEntry(unsigned set, int round);

/// On the run's entry and on the set's own.
/// @param uncounted rounds with measurements that the set does not count yet
bool NoteRounds(const ODM::DbApplicationRefC& run, const ODM::DbApplicationRefC& set, int round, int uncounted);

}  // namespace FWT
