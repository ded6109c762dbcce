#pragma once

#include "OS_Apart.h"

#include <atomic>
#include <string>

/// Seen by all processes that take part.
struct IfcProgressT {
    std::atomic<int> m_iPercent = 0;
    std::atomic<std::size_t> m_uBody = 0;  ///< being made
};

/// Sends the model without bodies, then each body; throws when the file is none.
void ReadIfcFile(const std::string& path, IfcProgressT& progress, const OS::ApartC::SendT& send);

/// Hands over each record that has come whole, and keeps the rest.
void TakeIfcRecords(std::string& bytes, const std::function<void(std::string_view record)>& take);
