/*
 * Raises the default stack size of new threads to 2^46 bytes, 64 TiB, and puts the former default
 * back at the end.
 */
#include "TST_NoThreads.h"

#include <cstddef>

namespace TST {

NoThreadsC::NoThreadsC()
{
    constexpr std::size_t tooLarge = std::size_t{1} << 46;
    pthread_getattr_default_np(&m_usual);
    pthread_attr_t huge;
    pthread_attr_init(&huge);
    pthread_attr_setstacksize(&huge, tooLarge);
    pthread_setattr_default_np(&huge);
    pthread_attr_destroy(&huge);
}

NoThreadsC::~NoThreadsC()
{
    pthread_setattr_default_np(&m_usual);
}

}  // namespace TST
