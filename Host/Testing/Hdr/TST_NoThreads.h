#pragma once

#include <pthread.h>

namespace TST {

/// While one lives no thread can be made: none finds room for its stack, as where little memory is left.
class NoThreadsC {
public:
    NoThreadsC();
    ~NoThreadsC();
    NoThreadsC(const NoThreadsC&) = delete;
    NoThreadsC& operator=(const NoThreadsC&) = delete;

private:
    pthread_attr_t m_usual{};
};

}  // namespace TST
