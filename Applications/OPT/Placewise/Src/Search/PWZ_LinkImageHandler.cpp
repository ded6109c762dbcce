/*
 * Stamps a picture's record with the present time and the application's name, and sets the link
 * state to captured.
 */
#include "PWZ_LinkImageHandler.h"

#include "API_Log.h"
#include "GMAT_DateTime.h"
#include "PWZ_Texts.h"

namespace PWZ {

int AutoCaptureLinkImageHandler::PrepareImageRecord(ABL::ImageRecordT& record)
{
    constexpr int captured = 4;

    record.time = GMAT::Now();
    record.flag = 1;
    record.application = "AutoResection";
    m_nLinkState = captured;
    API::Log(CHANNEL, 3, "Autocaptured image.");
    return 0;
}

}  // namespace PWZ
