/*
 * Caps the size of files the process writes; with SIGXFSZ ignored, longer writes fail instead of
 * ending the process.
 */
#include "TST_FullCard.h"

namespace TST {

FullCardC::FullCardC(rlim_t longestFile) : m_handler(std::signal(SIGXFSZ, SIG_IGN))
{
    getrlimit(RLIMIT_FSIZE, &m_limit);
    const rlimit full{longestFile, m_limit.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
}

FullCardC::~FullCardC()
{
    setrlimit(RLIMIT_FSIZE, &m_limit);
    std::signal(SIGXFSZ, m_handler);
}

}  // namespace TST
