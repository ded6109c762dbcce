/*
 * Measures the instrument height against the simulated instrument. StartAutoheightMeasurement
 * checks the connection and the capability, then answers at once; the height or an error follows
 * through m_subject when a timer of 2000 has run out.
 */
#include "TBL_MeasureAutoHeight.h"

#include "CPI_Result.h"
#include "OS_EventLoop.h"
#include "SIM_World.h"
#include "TPI_InstrumentInfo.h"

namespace ATH {

int AutoHeightMsgT::GetHeight(double& metres) const
{
    // On an error the caller's variable is left as it was, so the return code has to be looked at
    // first.
    if (m_nErrorCode != 0) {
        return CPI::RC_FAILED;
    }
    metres = m_dHeight;
    return CPI::RC_OK;
}

}  // namespace ATH

namespace TBL {

bool MeasureAutoHeightC::SetPlummetIntensity(unsigned short percent)
{
    return percent <= 100 && SIM::WorldC::Get().IsConnected(SIM::SE_Opt);
}

int MeasureAutoHeightC::StartAutoheightMeasurement()
{
    constexpr int duration = 2000;
    const SIM::WorldC& world = SIM::WorldC::Get();
    if (!world.IsConnected(SIM::SE_Opt)) {
        return CPI::RC_NOT_CONNECTED;
    }
    if ((world.GetCapabilities() & TPI::InstrumentInfoC::DC_AutoHeight) == 0) {
        return CPI::RC_FAILED;
    }
    // The weak pointer shows whether this object still exists when the timer fires; without it the
    // callback would use a destroyed one.
    OS::EventLoopC::Get().StartTimer(duration, 0, [this, alive = std::weak_ptr<bool>(m_pAlive)] {
        if (!alive.expired()) {
            double metres = 0.0;
            const int error = SIM::WorldC::Get().MeasureHeight(metres);
            m_subject.Notify(0, 0, std::make_shared<ATH::AutoHeightMsgT>(metres, static_cast<short>(error)));
        }
    });
    return CPI::RC_OK;
}

}  // namespace TBL
