#pragma once

#include <string>

namespace ODM {

/// The files in which SQLite keeps jobs, by the name that it opens them with: the system's, but they outlast a power
/// cut on a card without a journal, and a full card doesn't end the program.
const char* GetJobFiles();

/// Whether the log beside this job may have changes that its file lacks.
bool HasLog(const std::string& job);

}  // namespace ODM
