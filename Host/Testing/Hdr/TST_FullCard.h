#pragma once

#include <sys/resource.h>
#include <csignal>

namespace TST {

/// While one lives no file of this program grows beyond a size, as on a card that is full.
class FullCardC {
public:
    explicit FullCardC(rlim_t longestFile);  ///< bytes
    ~FullCardC();
    FullCardC(const FullCardC&) = delete;
    FullCardC& operator=(const FullCardC&) = delete;

private:
    rlimit m_limit{};
    void (*m_handler)(int);
};

}  // namespace TST
