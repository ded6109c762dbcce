#pragma once

#include <algorithm>
#include <functional>
#include <future>
#include <system_error>
#include <thread>
#include <vector>

namespace PCC {

/// Calls work(begin, end) for as many parts of 0 to count as there are cores, all at the same time.
template <class WorkT>
void ForParts(std::size_t count, const WorkT& work)
{
    const std::size_t size = count / std::max(1U, std::thread::hardware_concurrency()) + 1;
    std::vector<std::future<void>> others;
    for (std::size_t begin = size; begin < count; begin += size) {
        const std::size_t end = std::min(begin + size, count);
        try {
            others.push_back(std::async(std::launch::async, std::cref(work), begin, end));
        } catch (const std::system_error&) {
            work(begin, end);  // the system has no thread to spare
        }
    }
    work(std::size_t{0}, std::min(size, count));
    for (auto& other : others) {
        other.get();
    }
}

}  // namespace PCC
