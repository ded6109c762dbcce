#include "TBL_Instrument.h"

#include "GUI_Message.h"
#include "SIM_World.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_Sensor.h"

namespace TBL {

bool IsAvailable(int)
{
    return TPI::Sensor()->Activate();
}

bool CheckInstrument(bool tell)
{
    constexpr int notAvailable = 470;
    constexpr int noStation = 20113;

    const bool isReady = IsAvailable() && !SIM::WorldC::Get().IsRefused("CheckInstrument");
    TPI::InstrumentSetupC setup;
    const bool isSetUp = isReady && setup.Get();
    if (tell && !isSetUp) {
        GUI::ShowInfoText(StringC(0, isReady ? noStation : notAvailable));
    }
    return isSetUp;
}

}  // namespace TBL
