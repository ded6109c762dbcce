#pragma once

#include "OBS_Subject.h"
#include "SDI_GpsMeasData.h"
#include "SDI_Position.h"

#include <deque>
#include <utility>

namespace GBL {

/// The one receiver: reads each position once and tells everybody who listens.
class ReceiverC {
public:
    static ReceiverC& Get();

    bool IsConnected() const;
    /// WGS84 in latitude, longitude and ellipsoidal height; in a job without a coordinate system the grid position.
    /// Empty without a solution.
    const SDI::PositionC& GetPosition() const { return m_position; }
    const SDI::GpsMeasDataC& GetMeasurement() const { return m_measurement; }

    /// Reads positions as long as somebody listens.
    void Listen();
    void StopListening();

    /// (0, 0) for each position, also without a solution.
    OBS::SubjectC* GetPositionSubject() { return &m_positionSubject; }
    /// (1, input) for each event, in order; the event itself is the one below.
    OBS::SubjectC* GetEventSubject() { return &m_eventSubject; }
    struct EventDataT {
        unsigned m_uCount = 0, m_uWeek = 0, m_uMilliseconds = 0, m_uNanoseconds = 0;
        SDI::PositionC m_position;  ///< where the receiver was at that moment
    };
    const EventDataT& GetEvent() const { return m_event; }

private:
    ReceiverC() = default;
    void Schedule();
    void Update();
    void ReadPosition();
    void ReadEvents();
    SDI::PositionC GetPositionAt(double gpsTime) const;

    int m_iListeners = 0;
    int m_iTimer = 0;
    bool m_bReadingEvents = false;
    SDI::PositionC m_position;
    SDI::GpsMeasDataC m_measurement;
    std::deque<std::pair<double, SDI::PositionC>> m_track;  ///< the last positions by GPS time, for the events
    EventDataT m_event;
    OBS::SubjectC m_positionSubject;
    OBS::SubjectC m_eventSubject;
};

}  // namespace GBL
