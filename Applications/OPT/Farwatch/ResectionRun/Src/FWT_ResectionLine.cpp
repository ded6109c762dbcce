/*
 * Reports one station setup to the office and offers it the measuring run to steer. One message,
 * begun as a copy of the office's request, is packed anew and sent for each report, so the calls
 * must not overlap. The station state of the ComAdapter is shared with others: it holds the
 * pointer to the steered run and the measuring state last told.
 */
#include "FWT_ResectionLine.h"

#include "CPI_Sensor.h"
#include "FWT_ComAdapter.h"
#include "FWT_MeasurementEngine.h"
#include "FWT_PositionMeasData.h"
#include "FWT_ResectionData.h"
#include "FWT_StationState.h"
#include "GMAT_DateTime.h"

namespace FWT {

ResectionLine::ResectionLine(ComAdapter& com, MeasurementEngineI& run, const Message* request)
    : m_com(com), m_run(run), m_request(request != nullptr ? *request : Message())
{
    StringC serialNumber;
    CPI::Sensor()->GetSerialNumber(serialNumber);
    m_strSerialNumber = serialNumber.ToUtf8();
}

void ResectionLine::AttachRemoteCommands()
{
    m_com.GetState().m_pEngine = &m_run;
}

void ResectionLine::DetachRemoteCommands()
{
    // Only the own run is taken out, so another one attached since then stays steerable. That also
    // makes a second call harmless, as when the destructor follows a closed screen.
    if (m_com.GetState().m_pEngine == &m_run) {
        m_com.GetState().m_pEngine = nullptr;
    }
}

void ResectionLine::TellState(const StringC& setName, int state)
{
    using EngineT = MeasurementEngineI;
    // The office knows three states here: whatever is neither measuring nor paused is told as
    // stopped.
    const int told = state == EngineT::S_Measuring || state == EngineT::S_Paused ? state : int(EngineT::S_Stopped);
    StationState& station = m_com.GetState();
    station.m_strSetName = setName;
    station.m_iMeasuringState = told;
    station.m_iSetKind = StationState::SK_Resection;
    Message::PackMeasuringState(m_request, setName, told, StationState::SK_Resection);
    m_com.Send(m_request);
}

// The data comes by value, so kind, time and serial number are filled into a copy.
void ResectionLine::TellPosition(PositionMeasData data)
{
    data.m_iKind = PositionMeasData::PK_Resection;
    data.m_dTime = GMAT::Now();
    data.m_strSerialNumber = m_strSerialNumber;
    (data.m_uCode == 0 ? Message::PackPositionMeasured : Message::PackPositionMeasError)(m_request, data);
    m_com.Send(m_request);
}

void ResectionLine::TellResult(const ResectionResultsData& result, const std::vector<ResectionTargetData>& targets)
{
    Message::PackResectionResult(m_request, result);
    m_com.Send(m_request);
    for (const ResectionTargetData& target : targets) {
        Message::PackResectionTarget(m_request, target);
        m_com.Send(m_request);
    }
}

}  // namespace FWT
