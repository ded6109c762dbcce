#pragma once

#include <functional>
#include <random>
#include <string>

namespace TST {

/// A file's content with one to four faults: cut off, bytes changed, pieces lost, doubled or moved, and numbers that
/// nobody expects.
std::string Damage(std::string content, std::mt19937& random);

/// Hands damaged copies of a file to a reader: the same 500 each time, or new ones for SECONDS of the environment. Each
/// copy lies at the path while it is read, so that after a crash the one that caused it is there.
void ReadDamagedCopies(const std::string& content, const std::string& path, const std::function<void()>& read);

}  // namespace TST
