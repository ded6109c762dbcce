/*
 * Writes one line to the log for each start, pet and stop, and nothing else.
 */
#include "FWT_WatchDog.h"

#include "API_Log.h"
#include "FWT_Texts.h"

namespace FWT {

void WatchDog::Start(unsigned seconds)
{
    API::Log(LOG, 3, "Watchdog start %u seconds", seconds);
}

void WatchDog::Pet()
{
    API::Log(LOG, 3, "Watchdog pet");
}

void WatchDog::Stop()
{
    API::Log(LOG, 3, "Watchdog stop");
}

}  // namespace FWT
