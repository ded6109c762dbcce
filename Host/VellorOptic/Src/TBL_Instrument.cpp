/*
 * Tells whether the total station can be used: IsAvailable asks for the instrument alone,
 * CheckInstrument also for a station setup.
 */
#include "TBL_Instrument.h"

#include "API_HostTexts.h"
#include "GUI_Message.h"
#include "SIM_World.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_Sensor.h"

namespace TBL {
namespace {

constexpr int HT_NoTotalStation = 20117;  // The total station is not connected.

}  // namespace

bool IsAvailable(int)
{
    return TPI::Sensor()->Activate();
}

bool CheckInstrument(bool tell)
{
    const bool isReady = IsAvailable() && !SIM::WorldC::Get().IsRefused("CheckInstrument");
    TPI::InstrumentSetupC setup;
    // Read only when the instrument is ready; the message below tells the two causes apart.
    const bool isSetUp = isReady && setup.Get();
    if (tell && !isSetUp) {
        GUI::ShowInfoText(StringC(0, isReady ? HT_NoStation : HT_NoTotalStation));
    }
    return isSetUp;
}

}  // namespace TBL
