/*
 * Plays the instrument's sensor on top of SIM::WorldC: it starts orders there, waits for them with
 * event loop timers and tells observers the results. One order is under way at a time: Begin
 * cancels the former, StartTimer schedules OnOrderDone, and that fetches the reading, keeps a
 * distance in a ring and passes its handle on. FollowWorld takes over a reset or a new station
 * from the world and has to run before the setup or the configuration is relied on. Raw readings
 * pass through ToShown, which applies the setup and corrections in force at that moment.
 */
#include "TPI_Sensor.h"

#include "API_File.h"
#include "CPI_Result.h"
#include "GMAT_Constants.h"
#include "GMAT_DateTime.h"
#include "MAT_Angle.h"
#include "MAT_Inverse.h"
#include "OS_Clock.h"
#include "OS_EventLoop.h"
#include "SIM_World.h"
#include "TPI_InstrumentInfo.h"
#include "TPI_MeasError.h"
#include "TPI_Reflectors.h"

#include <cmath>
#include <utility>

namespace TPI {
namespace {

constexpr int ANGLE_UPDATE_MS = 100;
constexpr double LONGEST_ORDER = 30.0;  ///< seconds
// Set in a handle whose reading has a distance; Keep leaves this bit out of its counter.
constexpr unsigned DISTANCE_BIT = 0x2000;
constexpr double SEARCH_RANGE = 0.2;

using DataT = SDI::OPTMeasDataC;

bool IsRepeating(int edmMode)
{
    // In these modes OnOrderDone starts the next measurement by itself.
    return edmMode == DataT::EM_Tracking || edmMode == DataT::EM_SynchroTrack || edmMode == DataT::EM_PulseTracking ||
           edmMode == DataT::EM_Averaging;
}

int GetDistanceMode(const DataT& config)
{
    const bool isReflectorless = config.GetEDMKind() == DataT::EK_RL || config.GetEDMKind() == DataT::EK_LongRange;
    return (config.GetATRMode() != DataT::AM_Off ? SIM::WorldC::DM_TargetRecognition : 0) |
           (isReflectorless ? SIM::WorldC::DM_Reflectorless : 0) |
           (IsRepeating(config.GetEDMMode()) ? SIM::WorldC::DM_Tracking : 0);
}

double Normalise(double angle)
{
    MAT::AdjustAngle(angle);
    return angle;
}

/// A grey picture of one pixel: the simulated camera sees nothing.
const std::string& GetPicture()
{
    static const std::string picture = [] {
        constexpr char head[] = "\xFF\xD8\xFF\xDB\x00\x43\x00";
        constexpr char rest[] =
            "\xFF\xC0\x00\x0B\x08\x00\x01\x00\x01\x01\x01\x11\x00"
            "\xFF\xC4\x00\x14\x00\x01\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00"
            "\xFF\xC4\x00\x14\x10\x01\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00"
            "\xFF\xDA\x00\x08\x01\x01\x00\x00\x3F\x00\x3F\xFF\xD9";
        // The size less one drops the terminating zero of each literal, and giving the length
        // keeps the zero bytes inside, where a plain C string would end.
        return std::string(head, sizeof head - 1) + std::string(64, '\x10') + std::string(rest, sizeof rest - 1);
    }();
    return picture;
}

}  // namespace

SensorC* SensorC::Instance()
{
    // Allocated and never deleted, so no destructor runs at exit and other static objects can
    // still use the sensor while they are destroyed.
    static auto& sensor = *new SensorC;
    return &sensor;
}

SensorC* Sensor()
{
    return SensorC::Instance();
}

SensorC::SensorC()
{
    SetDefaults();
}

// Runs at construction and again from FollowWorld after a reset. It writes the members directly,
// so it notifies no settings observer.
void SensorC::SetDefaults()
{
    const ReflectorT& round = *FindReflector(ReflectorConfigC::RT_Round);
    DataT config;
    config.SetEDMKind(DataT::EK_IR);
    config.SetEDMMode(DataT::EM_Standard);
    config.SetATRMode(DataT::AM_On);
    config.SetReflectorName(round.m_szName);
    config.SetReflectorType(round.m_iType);
    config.SetReflectorConstant(round.m_dConstant);
    m_config = config;
    m_setup = InstrumentSetupC();
    m_correction = SDI::OPTCorrectionC();
    m_correction.SetEmpty(false);
    m_correction.SetRefractionOn(true);
    m_correction.SetRefraction(0.13);
    m_dSearchRange = SEARCH_RANGE;
}

/// Takes over what was set up at the instrument itself.
void SensorC::FollowWorld()
{
    // The world counts its resets and setups; a count that differs from the one last seen means
    // that something happened since.
    const SIM::StationT station = SIM::WorldC::Get().GetStation();
    if (station.resets != m_uKnownResets) {
        m_uKnownResets = station.resets;
        // With zero here, a setup count other than zero is taken as new below, even if it equals
        // the one known before the reset.
        m_uKnownSetups = 0;
        Cancel();
        SetDefaults();
        // Handles from before the reset find nothing any more, and the zero in m_uLast makes
        // GetMeasHandleLast read afresh.
        m_readings = m_running = RingT();
        m_uLast = 0;
    }
    if (station.setups == m_uKnownSetups) {
        return;
    }
    // Noted before the setup is put in force, so that a nested FollowWorld, such as the one in
    // InstrumentSetupC::GiveBack, finds nothing new and returns.
    m_uKnownSetups = station.setups;
    InstrumentSetupC setup;
    // Without a station id the setup stays empty, and putting it in force takes the former station
    // away.
    if (!station.id.empty()) {
        SDI::PositionC position;
        position.SetCoordinates({station.n, station.e, station.h});
        position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric));
        position.SetCoordinateClass(SDI::PositionC::CC_Reference);
        setup.SetSetupStatus(SDI::OPTSetupDataC::ISS_Set);
        setup.SetStationId(StringC(station.id));
        setup.SetStationPosition(position);
        setup.SetInstrumentHeight(static_cast<float>(station.instrumentHeight));
        setup.SetInstrHeightSource(DataT::DS_UserSpecified);
        setup.SetOrientation(Normalise(station.circleZero));
        setup.SetMethod(SDI::OPTSetupDataC::SM_KnownAzimuth);
        setup.SetTime(GMAT::Now());
    }
    setup.PutInForce();
    m_setUpByHand = setup;
}

bool SensorC::Activate()
{
    SIM::WorldC& world = SIM::WorldC::Get();
    FollowWorld();
    return world.IsConnected(SIM::SE_Opt) && !world.IsRefused("Activate");
}

bool SensorC::IsDeviceAvailable(int device, int) const
{
    const SIM::WorldC& world = SIM::WorldC::Get();
    if (!world.IsConnected(SIM::SE_Opt)) {
        return false;
    }
    return device == CFA::CT_OVC || device == CFA::CT_OAC ? world.HasFeature(device)
                                                          : (world.GetCapabilities() & unsigned(device)) != 0;
}

bool SensorC::HasFeature(int feature) const
{
    const SIM::WorldC& world = SIM::WorldC::Get();
    return world.IsConnected(SIM::SE_Opt) && world.HasFeature(feature);
}

int SensorC::GetBatteryCapacity(int& percent)
{
    SIM::WorldC& world = SIM::WorldC::Get();
    if (!world.IsConnected(SIM::SE_Opt)) {
        return CPI::RC_NOT_CONNECTED;
    }
    if (world.IsRefused("Battery")) {
        return CPI::RC_FAILED;
    }
    percent = world.GetBattery();
    return CPI::RC_OK;
}

int SensorC::GetFace()
{
    return SIM::WorldC::Get().Read().v <= GMAT::PI ? 1 : 2;
}

/// What callers see: Hz in the orientation of the setup, the distance with its corrections.
SDI::OPTMeasDataC SensorC::ToShown(const SIM::ReadingT& reading) const
{
    // Starts from the configuration, so a stored reading also carries the EDM mode, reflector and
    // height it was taken with.
    DataT data = m_config;
    // Turn subtracts the same orientation, so a direction shown here can be passed back to it.
    // Readings marked asShown are left without orientation and corrections.
    data.SetHz(reading.asShown ? reading.hz : Normalise(reading.hz + m_setup.GetOrientation()));
    data.SetV(reading.v);
    data.SetValidity(reading.valid);
    data.SetCrossInclination(reading.cross);
    data.SetLengthInclination(reading.length);
    data.SetTimeStamp(reading.stamp);
    data.SetTime(GMAT::Now());
    data.SetFaceKind(reading.v <= GMAT::PI ? DataT::FK_Face1 : DataT::FK_Face2);
    data.SetInstrumentHeight(m_setup.GetInstrumentHeight());
    if (reading.distance > 0.0) {
        using CorrectionT = SDI::OPTCorrectionC;
        const double atmosphere = m_correction.GetPpm(CorrectionT::PPM_Atmosphere);
        data.SetSlopeDistance(reading.distance);
        data.SetPlanScale(1.0);
        if (!reading.asShown) {
            // The atmosphere acts on the distance itself, the other ppm on the plan alone. For 100
            // m with 20 ppm of atmosphere and 100 ppm of the rest, the slope distance becomes 100
            // * 1.00012 = 100.012 m. The plan scale is 1.00012 / 1.00002, about 1.0001, and keeps
            // the 100 ppm apart so that heights can do without them.
            const double measured = CorrectionT::ConvertPPMToScaleFactor(atmosphere);
            const double inGrid = CorrectionT::ConvertPPMToScaleFactor(m_correction.GetPpm() + atmosphere);
            data.SetSlopeDistance(reading.distance * inGrid);
            data.SetPlanScale(inGrid / measured);
        }
        // Comes after the slope distance and the plan scale have their final values, since the
        // rise depends on them.
        data.SetHeightDifference(data.GetRise() + m_setup.GetInstrumentHeight() - data.GetReflectorHeight());
    }
    return data;
}

SDI::PositionC SensorC::ComputePosition(const SDI::OPTMeasDataC& data) const
{
    SDI::PositionC position;
    // Without a distance or a setup the position stays empty, and GetPosition then returns false
    // for that handle.
    if ((data.GetValidity() & DataT::VF_SlopeDistance) == 0 ||
        m_setup.GetSetupStatus() == SDI::OPTSetupDataC::ISS_NullState) {
        return position;
    }
    DataT inFace1 = data;
    // Polar gets face 1 angles, so a face 2 reading is converted first, on a copy that leaves the
    // caller's data as read.
    if (data.GetV() > GMAT::PI) {
        double hz = data.GetHz();
        double v = data.GetV();
        MAT::ConvertFace(hz, v);
        inFace1.SetHz(hz);
        inFace1.SetV(v);
    }
    MAT::Polar(m_setup.GetStationPosition(), inFace1, position, m_setup.GetDeltaAzimuthCorrection(),
               static_cast<double>(m_setup.GetInstrumentHeight()));
    position.SetCoordinateClass(SDI::PositionC::CC_Measured);
    position.SetCoordinateSubClass(SDI::PositionC::CSC_OPT);
    position.SetInstrumentGroup(SDI::PositionC::IG_OPT);
    return position;
}

// Stores a reading with its position, worked out from the setup in force now; a later setup does
// not move it. One counter serves both rings. Slots are overwritten as it goes round, so a handle
// finds its reading for a limited time.
unsigned short SensorC::Keep(RingT& ring, const SDI::OPTMeasDataC& data)
{
    ++m_uCount;
    const bool hasDistance = (data.GetValidity() & DataT::VF_SlopeDistance) != 0;
    // Counts in all bits but the one that tells of a distance.
    unsigned handle = (m_uCount & 0x1FFF) | (m_uCount & 0x6000) << 1;
    // Zero stands for no handle, so a count that is a multiple of 0x8000 is passed over by
    // counting once more.
    if (handle == 0) {
        return Keep(ring, data);
    }
    // For example, count 0x2001 splits into 0x0001 and 0x2000 << 1, which gives 0x4001; with a
    // distance the handle is 0x6001.
    handle |= hasDistance ? DISTANCE_BIT : 0;
    const auto stored = static_cast<unsigned short>(handle);
    ring[m_uCount % ring.size()] = {stored, data, ComputePosition(data)};
    return stored;
}

const SensorC::StoredT* SensorC::Find(const RingT& ring, unsigned short handle)
{
    const auto found = std::ranges::find(ring, handle, &StoredT::m_uHandle);
    return handle == 0 || found == ring.end() ? nullptr : &*found;
}

unsigned short SensorC::GetMeasHandleLast()
{
    SIM::WorldC& world = SIM::WorldC::Get();
    if (!world.IsConnected(SIM::SE_Opt)) {
        return 0;
    }
    FollowWorld();
    // Also while the GUI thread sleeps and no timer runs.
    const unsigned now = OS::ClockC::Get().GetTickCount();
    // Within 100 ms callers share one handle. That can be the handle of a distance just measured,
    // because OnOrderDone sets the same tick.
    if (m_uLast == 0 || now - m_uLastTick >= ANGLE_UPDATE_MS) {
        m_uLast = Keep(m_readings, ToShown(world.Read()));
        m_uLastTick = now;
    }
    return m_uLast;
}

bool SensorC::GetMeasurement(unsigned short handle, SDI::OPTMeasDataC& out)
{
    const StoredT* stored = Find(m_readings, handle);
    if (SIM::WorldC::Get().IsRefused("GetMeasurement") || stored == nullptr) {
        return false;
    }
    out = stored->m_data;
    return true;
}

bool SensorC::GetPosition(unsigned short handle, SDI::PositionC& out)
{
    const StoredT* stored = Find(m_readings, handle);
    if (SIM::WorldC::Get().IsRefused("GetPosition") || stored == nullptr || stored->m_position.IsEmpty()) {
        return false;
    }
    out = stored->m_position;
    return true;
}

bool SensorC::GetAngles(SDI::OPTMeasDataC& out)
{
    SIM::WorldC& world = SIM::WorldC::Get();
    if (!world.IsConnected(SIM::SE_Opt)) {
        return false;
    }
    FollowWorld();
    out = ToShown(world.Read());
    double hz = out.GetHz();
    double v = out.GetV();
    // Callers get face 1 angles whichever face the telescope is in.
    if (v > GMAT::PI) {
        MAT::ConvertFace(hz, v);
    }
    if (v < 0.0) {  // what hangs right above is read beyond the zenith, by the index error
        // For example, v = -0.00005 becomes 0.00005 with hz turned by half a circle, which is the
        // same direction.
        v = -v;
        hz = Normalise(hz + GMAT::PI);
    }
    out.SetHz(hz);
    out.SetV(v);
    out.SetFaceKind(DataT::FK_Face1);
    return true;
}

bool SensorC::StartRunning()
{
    if (!SIM::WorldC::Get().IsConnected(SIM::SE_Opt)) {
        return false;
    }
    // Counts the users: the first one starts the timer, and the last StopRunning stops it.
    if (m_iRunning++ == 0) {
        m_iRunningTimer = OS::EventLoopC::Get().StartTimer(ANGLE_UPDATE_MS, ANGLE_UPDATE_MS, [this] {
            if (!SIM::WorldC::Get().IsConnected(SIM::SE_Opt)) {
                return;
            }
            FollowWorld();
            // A ring of its own keeps these ten readings a second from displacing the distances in
            // m_readings.
            const unsigned short handle = Keep(m_running, ToShown(SIM::WorldC::Get().Read()));
            m_measSubjects[1].Notify(handle);
        });
    }
    return true;
}

void SensorC::StopRunning()
{
    if (m_iRunning > 0 && --m_iRunning == 0) {
        OS::EventLoopC::Get().StopTimer(m_iRunningTimer);
    }
}

bool SensorC::GetMeasurementRunning(unsigned short handle, SDI::OPTMeasDataC& out)
{
    const StoredT* stored = Find(m_running, handle);
    if (SIM::WorldC::Get().IsRefused("GetMeasurementRunning") || stored == nullptr) {
        return false;
    }
    out = stored->m_data;
    return true;
}

void SensorC::ResetDist(int)
{
    // Other orders, such as a turn, go on.
    if (m_order == OR_Distance) {
        Cancel();
    }
    m_uLast = 0;
    ++m_uDistResets;
}

bool SensorC::Begin(OrderT order, const char* call, double hz, double v, int mode)
{
    SIM::WorldC& world = SIM::WorldC::Get();
    FollowWorld();
    if (!world.IsConnected(SIM::SE_Opt) || world.IsRefused(call)) {
        return false;
    }
    // Comes after the checks, so a refused order does not cancel the one under way.
    Cancel();
    m_order = order;
    StartTimer(world.Start(order, hz, v, mode));
    return true;
}

/// Every order ends by itself, or an unattended station stands still.
void SensorC::StartTimer(double seconds)
{
    // An order of 100 s, for example, is cut to a wait of 30000 ms, and OnOrderDone then reports
    // it as failed whatever the world says. Fractions of a millisecond are rounded up so that the
    // timer is not set too short.
    m_bTimeOver = seconds > LONGEST_ORDER;
    const double wait = std::ceil(std::min(seconds, LONGEST_ORDER) * 1000.0);
    m_iTimer = OS::EventLoopC::Get().StartTimer(static_cast<int>(wait), 0, [this] { OnOrderDone(); });
}

bool SensorC::StartDist()
{
    if (!Begin(OR_Distance, "StartDist", 0.0, 0.0, GetDistanceMode(m_config))) {
        return false;
    }
    // Set after Begin, because the Cancel in there clears the flag. The order ends later from the
    // event loop, so OnOrderDone sees this value.
    m_bRepeating = IsRepeating(m_config.GetEDMMode());
    return true;
}

bool SensorC::Turn(double hz, double v, int face)
{
    if ((SIM::WorldC::Get().GetCapabilities() & InstrumentInfoC::DC_Motorised) == 0) {
        return false;
    }
    // A v below zero points beyond the zenith and is not converted, so the telescope keeps its
    // face. If that is face 2, hz gets half a circle: 1.0 becomes 1.0 + PI.
    if (face != 0 && v < 0.0) {
        hz += GetFace() == 2 ? GMAT::PI : 0.0;
    } else if (face != 0) {
        // For example, v = 1.1 lies in face 1, so a request for face 2 converts both angles. Face
        // 0 takes the angles as given.
        const int given = Normalise(v) <= GMAT::PI ? 1 : 2;
        if (given != face) {
            MAT::ConvertFace(hz, v);
        }
    }
    // The orientation is used for an argument of Begin, before Begin itself follows the world, so
    // a new setup has to be taken over here.
    FollowWorld();
    return Begin(OR_Turn, "Turn", Normalise(hz - m_setup.GetOrientation()), v);
}

bool SensorC::Search(int kind)
{
    return Begin(OR_Search, "Search", m_dSearchRange, 0.0, kind);
}

bool SensorC::TakePicture(int device, const StringC& path)
{
    // OnOrderDone writes the file to this path once the order has succeeded.
    m_strPicture = path;
    return IsDeviceAvailable(device) && Begin(OR_Picture, "Picture");
}

// Ends the order under way without notifying the result observers.
void SensorC::Cancel()
{
    if (m_order == OR_None) {
        return;
    }
    OS::EventLoopC::Get().StopTimer(m_iTimer);
    m_order = OR_None;
    m_bRepeating = false;
    // The telescope stops where it is.
    SIM::ReadingT ignored;
    SIM::WorldC::Get().Interrupt();
    SIM::WorldC::Get().Finish(ignored);
}

void SensorC::OnOrderDone()
{
    // Copied because m_order is cleared before the observers are told, and one of them may start
    // another order.
    const OrderT order = m_order;
    SIM::ReadingT reading;
    int error = SIM::WorldC::Get().Finish(reading);
    if (m_bTimeOver) {
        error = order == OR_Turn     ? ME_MOTPositNotAchieved
                : order == OR_Search ? ME_ATRNoPrismFoundWideRange
                                     : ME_EDMMeasTimeExceeded;
    }
    // Checked last, so a lost connection outweighs a timeout, which in turn outweighs the world's
    // own result. It also ends the repeating.
    if (!SIM::WorldC::Get().IsConnected(SIM::SE_Opt)) {
        error = ME_Void;
        m_bRepeating = false;
    }
    if (order == OR_Picture && error == 0 && !API::WriteWholeFile(m_strPicture, GetPicture())) {
        error = ME_Void;
    }
    // A failed measurement does not end the tracking, but an abort does.
    if (m_bRepeating && error != ME_AbortedOrOccupied) {
        // The next one is under way before anybody hears of this one, who may then stop it.
        StartTimer(SIM::WorldC::Get().Start(OR_Distance, 0.0, 0.0, GetDistanceMode(m_config)));
    } else {
        m_order = OR_None;
        m_bRepeating = false;
    }
    // The reading is stored and announced before the result, so an observer of the result can
    // already fetch it.
    if (order == OR_Distance && error == 0) {
        const unsigned short handle = Keep(m_readings, ToShown(reading));
        m_uLast = handle;
        m_uLastTick = OS::ClockC::Get().GetTickCount();
        m_measSubjects[0].Notify(handle);
        m_measSubjects[2].Notify(handle);
    }
    m_resultSubject.Notify(order, error);
}

}  // namespace TPI
