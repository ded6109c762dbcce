#pragma once

#include <algorithm>
#include <atomic>
#include <exception>
#include <mutex>
#include <system_error>
#include <thread>
#include <vector>

namespace C3D {

/// Calls work(begin, end) for blocks of 0..count on all cores. An exception ends the rest and is passed on.
template <class WorkT>
void ForBlocks(std::size_t count, std::size_t blockSize, const WorkT& work)
{
    std::atomic<std::size_t> next = 0;
    std::atomic<bool> stopped = false;
    std::exception_ptr failure;
    std::mutex failureMutex;

    const auto takeBlock = [&] {
        const std::size_t begin = next.fetch_add(blockSize);
        if (begin >= count || stopped) {
            return false;
        }
        try {
            work(begin, std::min(begin + blockSize, count));
        } catch (...) {
            const std::lock_guard lock(failureMutex);
            failure = std::current_exception();
            stopped = true;
        }
        return true;
    };

    std::vector<std::jthread> threads;
    const std::size_t blocks = (count + blockSize - 1) / blockSize;
    const std::size_t wanted = std::min<std::size_t>(std::max(1U, std::thread::hardware_concurrency()), blocks);
    threads.reserve(wanted);
    try {
        for (std::size_t i = 1; i < wanted; ++i) {
            threads.emplace_back([&takeBlock] {
                while (takeBlock()) {
                }
            });
        }
    } catch (const std::system_error&) {  // little memory is left: those that run do it all
    }
    while (takeBlock()) {
    }
    threads.clear();  // waits for them
    if (failure) {
        std::rethrow_exception(failure);
    }
}

}  // namespace C3D
