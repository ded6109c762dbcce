/*
 * Polls the simulated world on a timer and turns the rover's state into a position with its
 * quality and measurement data. Listeners are counted: the first starts the chain of timers, the
 * last to leave ends it. A tick plans its successor, reads, adds the fix to a short track, tells
 * the position observers and then hands out waiting events. Events come last because their place
 * is interpolated in the track, which needs the newest fix for that. Handlers may run the event
 * loop, so ticks can nest inside each other.
 */
#include "GBL_Receiver.h"

#include "API_Log.h"
#include "CVT_Converter.h"
#include "CVT_CoordinateSystem.h"
#include "CVT_Error.h"
#include "OS_Clock.h"
#include "OS_EventLoop.h"
#include "SIM_World.h"

#include <algorithm>
#include <utility>

namespace GBL {
namespace {

// Positions per second; at this rate the timer runs for 100 ms.
constexpr double HIGHEST_RATE = 10.0;
constexpr long long WEEK = 7LL * 86400 * 1000;  // milliseconds

const SDI::CrsC GRID(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric);
const SDI::CrsC WGS84(SDI::CrsC::CS_Geodetic, SDI::CrsC::GD_WGS84, SDI::CrsC::HK_Ellipsoidal);

/// GPS week and its milliseconds of the present moment.
void SetGpsTime(SDI::GpsMeasDataC& measurement)
{
    constexpr long long epoch = 315964800;  // 6 January 1980, seconds since 1970
    constexpr long long leapSeconds = 18;
    // The clock counts microseconds, so the quotient is in milliseconds like the offset beside it.
    // GPS time has no leap seconds and is therefore ahead of UTC by those inserted since its
    // epoch.
    const long long time = OS::ClockC::Get().GetUtc() / 1000 + (leapSeconds - epoch) * 1000;
    measurement.SetWeek(static_cast<int>(time / WEEK));
    measurement.SetMilliseconds(static_cast<unsigned>(time % WEEK));
}

/// Milliseconds since the first week.
double GetGpsTime(long long week, unsigned milliseconds, unsigned nanoseconds)
{
    // Near week 2400 the sum is about 1.45e12, where a double still resolves a quarter of a
    // microsecond.
    return static_cast<double>(week * WEEK + milliseconds) + nanoseconds * 1e-6;
}

}  // namespace

ReceiverC& ReceiverC::Get()
{
    // Never deleted, so static objects that call StopListening in their destructors still find it.
    static auto& receiver = *new ReceiverC;
    return receiver;
}

bool ReceiverC::IsConnected() const
{
    return SIM::WorldC::Get().IsConnected(SIM::SE_Gnss);
}

void ReceiverC::Listen()
{
    // Further listeners share the running timer. The track is cleared since fixes from before a
    // pause would be joined to new ones by a straight line. Reading at once gives the first
    // listener a position before the first tick, though without a notification.
    if (m_iListeners++ == 0) {
        m_track.clear();
        ReadPosition();
        Schedule();
    }
}

void ReceiverC::StopListening()
{
    // Needs exactly one earlier Listen. Update replaces the timer id at each tick, so the one
    // stopped here is the one that is pending.
    if (--m_iListeners == 0) {
        OS::EventLoopC::Get().StopTimer(m_iTimer);
    }
}

void ReceiverC::Schedule()
{
    // The lower bound keeps the division finite: a rate of 0 becomes 0.01, or one position in 100
    // seconds.
    const double rate = std::clamp(SIM::WorldC::Get().GetRover().perSecond, 0.01, HIGHEST_RATE);
    m_iTimer = OS::EventLoopC::Get().StartTimer(static_cast<int>(1000.0 / rate), 0, [this] { Update(); });
}

void ReceiverC::Update()
{
    // The next one is planned first: a handler may run the event loop for minutes.
    Schedule();
    ReadPosition();
    // Ticks without a solution leave no trace in the track, so an event in a gap is interpolated
    // across it.
    if (!m_position.IsEmpty()) {
        constexpr std::size_t longest = 100;  // events wait while a handler runs the event loop
        m_track.emplace_back(GetGpsTime(m_measurement.GetWeek(), m_measurement.GetMilliseconds(), 0), m_position);
        if (m_track.size() > longest) {
            m_track.pop_front();
        }
    }
    m_positionSubject.Notify(0);
    ReadEvents();
}

/// One after the other, also when a handler runs the event loop.
void ReceiverC::ReadEvents()
{
    // A nested call finds the flag set and leaves its events to the outer loop. So m_event stays
    // as it is until its handler has returned.
    if (std::exchange(m_bReadingEvents, true)) {
        return;
    }
    SIM::EventT event;
    // The count is tested again before each event, since a handler may have sent the last listener
    // away.
    while (m_iListeners > 0 && SIM::WorldC::Get().TakeEvent(event)) {
        m_event = {event.count, event.week, event.ms, event.ns,
                   GetPositionAt(GetGpsTime(event.week, event.ms, event.ns))};
        m_eventSubject.Notify(1, event.input);
    }
    m_bReadingEvents = false;
}

/// Between the positions before and after that moment; the newest one when they are not known.
SDI::PositionC ReceiverC::GetPositionAt(double gpsTime) const
{
    SDI::PositionC position = m_position;
    // The first fix later than the event. One at exactly that time counts as the fix before and
    // gets the share 0.
    const auto after = std::ranges::upper_bound(m_track, gpsTime, {}, [](const auto& fix) { return fix.first; });
    if (position.IsEmpty() || after == m_track.begin() || after == m_track.end()) {
        return position;
    }
    const auto& [timeBefore, before] = *std::prev(after);
    // With fixes at 1000 and 2000 ms an event at 1730 ms gets 0.73. The divisor is positive,
    // because the later fix is after the event and the earlier one is not.
    const double share = (gpsTime - timeBefore) / (after->first - timeBefore);
    position = after->second;
    // Quality and class are those of the later fix. Coordinates in different systems, as after a
    // change of the active one, can't be mixed, and then the later fix stands as it is.
    if (before.GetCRS() == position.GetCRS()) {
        const auto at = [share](double from, double to) { return from + share * (to - from); };
        position.SetCoordinates({at(before.GetNorthing(), position.GetNorthing()),
                                 at(before.GetEasting(), position.GetEasting()),
                                 at(before.GetHeight(), position.GetHeight())});
    }
    return position;
}

void ReceiverC::ReadPosition()
{
    SIM::WorldC& world = SIM::WorldC::Get();
    // Both are emptied first, so each early return below leaves no remains of the previous
    // reading.
    m_position = SDI::PositionC();
    m_measurement = SDI::GpsMeasDataC();
    const SIM::RoverT rover = world.GetRover();
    if (!IsConnected() || rover.kind == 0 || world.IsRefused("Position")) {
        return;
    }
    if (rover.wgs84) {
        m_position.SetCRS(WGS84);
        m_position.SetCoordinates({rover.latitude, rover.longitude, rover.height});
    } else {
        m_position.SetCRS(GRID);
        m_position.SetCoordinates({rover.n, rover.e, rover.h});
        try {
            if (CVT::GetActiveSystem() != nullptr) {
                CVT::ConverterC().Convert(m_position, WGS84);
            }
        } catch (const CVT::ErrorC& error) {
            API::Log(nullptr, 6, "CvtError: %d - %.240s", error.GetCode(), error.what());
            // Grid coordinates must not pass for a converted position, so a failed conversion
            // counts as no solution.
            m_position = SDI::PositionC();
            return;
        }
    }
    // The plan variance is shared equally by the two axes. Deviations of 0.03 in plan and 0.04 in
    // height give 0.00045 twice and 0.0016, which is 0.05 in space.
    const double plan = rover.sigmaPlan * rover.sigmaPlan / 2.0;
    const double covariance[6] = {plan, 0.0, plan, 0.0, 0.0, rover.sigmaHeight * rover.sigmaHeight};
    m_position.SetQuality(
        {covariance, 1.0, SDI::QualityC::QF_Plan | SDI::QualityC::QF_Mixed | SDI::QualityC::QF_Height});
    m_position.SetCoordinateClass(SDI::PositionC::CC_Measured);
    m_position.SetCoordinateSubClass(rover.kind);
    m_position.SetInstrumentGroup(SDI::PositionC::IG_GNSS);

    SetGpsTime(m_measurement);
    m_measurement.SetCount(1);
    m_measurement.SetPhaseProcessed(rover.kind == SDI::PositionC::CSC_GpsPhase ||
                                    rover.kind == SDI::PositionC::CSC_GpsXrtk);
    m_measurement.SetReferenceStationId(rover.referenceStation);
    m_measurement.SetDop(rover.dop[0], rover.dop[1], rover.dop[2], rover.dop[3], rover.dop[4]);
    if (!world.IsRefused("Satellites")) {
        // Spread evenly over the systems that are received.
        m_measurement.SetSatellites(0, rover.used, rover.available);
        int systems = 0;
        for (int system = 1; system <= 4; ++system) {
            // Bit 0 stands for system 1. The shift binds tighter than the mask.
            systems += static_cast<int>(rover.systems >> (system - 1) & 1U);
        }
        int used = rover.used, available = rover.available;
        for (int system = 1; system <= 4; ++system) {
            if ((rover.systems >> (system - 1) & 1U) != 0) {
                // What is left is divided by the systems that are left, so no remainder is lost:
                // 17 available in three systems become 5, 6 and 6. The divisor can't be 0 here, as
                // this system is still counted in it.
                const int ownUsed = used / systems;
                const int ownAvailable = available / systems;
                m_measurement.SetSatellites(system, ownUsed, ownAvailable);
                used -= ownUsed;
                available -= ownAvailable;
                --systems;
            } else {
                m_measurement.SetSatellites(system, 0, 0);
            }
        }
    }
}

}  // namespace GBL
