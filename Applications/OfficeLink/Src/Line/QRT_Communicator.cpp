/*
 * Two timers drive the link to the office program: one makes and checks the connections, the other
 * fetches and handles what has come. The channel of DriverTasC leads, and the two instrument
 * channels are offered and polled only while it is connected. Battery messages go straight to the
 * instrument channels, outside both timers.
 */
#include "QRT_Communicator.h"

#include "QRT_DriverGps.h"
#include "QRT_DriverOpt.h"
#include "QRT_DriverTas.h"
#include "TPI_Sensor.h"

namespace QRT {

CommunicatorC::CommunicatorC(QuarrantModelC& model)
    : m_pDriverOpt(std::make_unique<DriverOptC>(model)),
      m_pDriverGps(std::make_unique<DriverGpsC>(model)),
      m_pDriverTas(std::make_unique<DriverTasC>(model))
{
    // PollMessages takes a begun line for a whole one when a poll brings nothing new, so a shorter
    // period would cut lines that arrive in pieces.
    constexpr unsigned period = 500;  // milliseconds
    m_connectObserver.Attach(m_connectTimer.GetSubject());
    m_pollObserver.Attach(m_pollTimer.GetSubject());
    m_connectTimer.Start(period);
    m_pollTimer.Start(period);
}

// Stands here because the header only declares the driver classes, and unique_ptr needs them
// complete to delete them.
CommunicatorC::~CommunicatorC() = default;

void CommunicatorC::Stop()
{
    m_connectTimer.Stop();
    m_pollTimer.Stop();
}

/// The instruments are only offered to an office program that is connected itself.
void CommunicatorC::Connect()
{
    if (m_pDriverTas->IsWaiting()) {
        return;
    }
    m_pDriverTas->ConnectToServer();
    m_pDriverTas->TellConnection();
    if (m_pDriverTas->IsConnected()) {
        m_pDriverOpt->ConnectToServer();
        m_pDriverGps->ConnectToServer();
    }
}

void CommunicatorC::Poll()
{
    if (m_pDriverTas->IsWaiting() || !m_pDriverTas->IsConnected()) {
        return;
    }
    m_pDriverTas->PollMessages();
    for (InstrumentDriverC* driver : std::initializer_list<InstrumentDriverC*>{&*m_pDriverOpt, &*m_pDriverGps}) {
        if (driver->IsConnected()) {
            driver->PollMessages();
            driver->RefuseOthers();
        }
    }
}

bool CommunicatorC::SendCurrentBatteryStatus()
{
    int percent = 0;
    if (TPI::Sensor()->GetBatteryCapacity(percent) != CPI::RC_OK) {
        return false;
    }
    StringC line;
    line.Format(L"POWERSTATE=%d", percent);
    for (DriverCommonC* driver : std::initializer_list<DriverCommonC*>{&*m_pDriverOpt, &*m_pDriverGps}) {
        if (driver->IsConnected()) {
            driver->SendMessage(line);
        }
    }
    return true;
}

}  // namespace QRT
