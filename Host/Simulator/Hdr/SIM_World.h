#pragma once

#include "API_Export.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace SIM {

enum SensorT { SE_Gnss = 1, SE_Opt = 2 };

struct ScanPointT {
    double x, y, z;
    std::uint16_t intensity;
    std::uint8_t red, green, blue;
};

/// What the instrument was set up as, and where it stood then; the two counts tell when something was set anew.
struct StationT {
    std::string id;  ///< empty: no setup
    double e, n, h;
    double instrumentHeight;
    double circleZero;  ///< bearing at which the circle reads 0
    unsigned resets, setups;
};

struct ReadingT {
    double hz = 0.0;  ///< circle
    double v = 0.0;
    double cross = 0.0, length = 0.0;  ///< tilt
    std::uint32_t stamp = 0;           ///< the instrument's clock, ms
    // After a distance.
    double distance = 0.0;  ///< without ppm
    int type = 0;           ///< of the prism
    unsigned valid = 0;
    bool asShown = false;  ///< to be passed on as it is
};

struct RoverT {
    bool wgs84;
    double e, n, h;
    double latitude, longitude, height;
    int kind;
    double sigmaPlan, sigmaHeight;
    double perSecond;
    int used, available;
    unsigned systems;
    double dop[5];  ///< h, v, t, p, g
    unsigned referenceStation;
};

struct EventT {
    int input;
    unsigned count, week, ms, ns;
};

/// The simulated site: a total station, a GNSS receiver, a scanner and a distance meter, the prisms and the room around
/// them, and what goes wrong. Passive: each answer follows from the world and the clock at the moment of asking.
///
/// Coordinates are easting, northing, height in the job's grid, metres; angles are radians, directions bearings. The
/// world is flat.
class VELLOR_EXPORT WorldC {
public:
    static WorldC& Get();
    ~WorldC();

    void Reset();
    /// A list of calls, each a list of name and arguments: [["PlacePrism", "T1", 1050, 2080, 110], ["Fail", 3]]. Ends
    /// at the first call that is unknown or has wrong arguments, which changes nothing and says why.
    bool Run(const std::string& json, std::string& error);
    std::string Describe() const;
    /// The calls that bring about the present site in a world that was reset: what `Run` takes.
    std::string ToCalls() const;
    /// The orders since the last call.
    std::vector<std::string> TakeLog();

    // Station and telescope.
    void PlaceStation(double e, double n, double h, double instrumentHeight, double circleZero = 0.0);
    /// A setup that agrees with PlaceStation; an empty id takes it away.
    void SetUpStation(const std::string& id);
    void Aim(double bearing, double v);
    void AimAt(const std::string& prism, int face = 1);
    /// From where it looks now, in the same face.
    void TurnBy(double bearing, double v);
    void SetTilt(double cross, double length);

    /// Moves it by this much: "station", "rover" with whatever its pole carries, a prism, or with the name of a frame
    /// all its prisms, which are called "frame/prism". What drifts goes on drifting.
    void Carry(const std::string& thing, double e, double n, double h);

    // What can be measured.
    /// The same name again moves it. Type 1 is a spot that only reflectorless distances hit.
    void PlacePrism(const std::string& name, double e, double n, double h, int type = 2);
    void MovePrism(const std::string& name, double e, double n, double h, double seconds);
    void HidePrism(const std::string& name, bool hidden = true);
    void RemovePrisms();
    /// A closed box from this lowest corner on.
    void SetRoom(double e, double n, double h, double width, double depth, double height);
    /// A search round the horizon finds a prism no further than this behind its start at once, and turns back to it.
    void SetSpinUp(double angle);

    // How well and how fast.
    void SetNoise(double angle, double distance, unsigned seed = 1);
    void SetAxisErrors(double collimation, double index, double tiltingAxis);
    /// The next distance gives exactly these values.
    void AddReading(double hz, double v, double distance, unsigned stamp = 0, unsigned valid = 15);
    /// Seconds; 0 = done at the next turn of the event loop.
    void SetTimes(double distance, double tracking, double halfTurn);
    void SetInstrumentClock(unsigned ms, double driftPpm = 0.0);

    // What the instrument is.
    void Connect(int sensor, bool connected = true);
    void SetCapabilities(unsigned bits);
    void SetFeature(int feature, bool on);
    void SetClockDrift(bool has);
    void SetIdentity(const std::string& name, const std::string& serialNumber);
    void SetBattery(int percent);
    /// What it measures as its own height until it is placed again; then it is that one.
    void SetAutoHeight(double metres, int error = 0);

    // Receiver.
    void PlaceRover(double e, double n, double h);
    void PlaceRoverWgs84(double latitude, double longitude, double height);
    void MoveRover(double e, double n, double h, double seconds);
    void SetSolution(int kind, double sigmaPlan, double sigmaHeight);
    void SetPositionRate(double perSecond);
    void SetSky(int used, int available, unsigned systems);
    void SetDop(double h, double v, double t, double p, double g);
    void SetReferenceStation(unsigned id);
    void SetReceiverIdentity(const std::string& name, const std::string& serialNumber);
    void RaiseEvent(int input, unsigned count, unsigned week, unsigned ms, unsigned ns);

    // Scanner and distance meter.
    void SetScan(const std::vector<ScanPointT>& points);  ///< reflectorless distances hit them, too
    void SetScanSize(unsigned points);
    void SetMeter(double distance, double offset = 0.0, int error = 0);

    // Errors on request.
    /// The next distances, or those to this prism, end with this code. Times -1 = until Fail(0).
    void Fail(int code, int times = 1, const std::string& prism = "");
    void Refuse(const std::string& call, int times = 1);
    /// The order under way ends as if the surveyor had stopped it at the instrument.
    void Interrupt();

    // What the sensor libraries ask.
    bool IsConnected(int sensor) const;
    unsigned GetCapabilities() const;
    bool HasFeature(int feature) const;
    bool HasClockDrift() const;
    std::string GetName() const;
    std::string GetSerialNumber() const;
    std::string GetReceiverName() const;
    std::string GetReceiverSerialNumber() const;
    int GetBattery() const;
    void GetAxisErrors(double& collimation, double& index, double& tiltingAxis) const;
    /// Uses up one refusal.
    bool IsRefused(const char* call);
    StationT GetStation() const;
    /// In the present face, also while the telescope moves.
    ReadingT Read();

    enum OrderT { OR_Distance = 1, OR_Turn = 2, OR_Search = 3, OR_Picture = 4 };
    enum DistanceModeT { DM_TargetRecognition = 1, DM_Reflectorless = 2, DM_Tracking = 4 };
    /// Begins an order in place of the one under way; gives the seconds that it takes.
    /// @param hz, v of a turn: what the circles are to read; v below 0 = horizontally only. Of a search around the
    /// present direction: hz is how far it looks.
    /// @param mode DistanceModeT, or the kind of a search
    double Start(int order, double hz = 0.0, double v = 0.0, int mode = 0);
    /// Asked once that time is over: 0, or the error code.
    int Finish(ReadingT& reading);

    RoverT GetRover() const;
    bool TakeEvent(EventT& event);
    std::vector<ScanPointT> Scan();
    int MeasureHeight(double& metres);
    int MeasureMeter(double& distance, double& offset);

private:
    WorldC();

    struct StateT;
    std::unique_ptr<StateT> m_pState;
    unsigned m_uResets = 0;
};

}  // namespace SIM
