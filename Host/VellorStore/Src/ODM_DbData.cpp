/*
 * Turns measurement and position objects into byte strings for storage and back again. A Transfer
 * overload for each class walks its values in a fixed order; PackData runs it with a packer,
 * UnpackData with an unpacker on a fresh object. The bytes carry no names, so the order of the
 * calls is the format: a value moved, added or removed makes stored data unreadable.
 * UnpackCoordinate takes a shortcut into the bytes of a position and depends on that same order.
 */
#include "ODM_DbData.h"

#include "GMP_Undefined.h"
#include "ODM_DbPacker.h"
#include "SDI_GpsMeasData.h"
#include "SDI_OPTCalibration.h"
#include "SDI_OPTCorrection.h"
#include "SDI_OPTMeasData.h"
#include "SDI_OPTSetupData.h"
#include "SDI_Position.h"

#include <cstring>

namespace ODM {
namespace {

// Used by the quality transfer and by the offset in UnpackCoordinate, which have to agree.
constexpr int VARIANCES = 6;

// One list of values for each class serves both ways: a packer writes what the getter gives, an unpacker puts another
// value in its place before the setter takes it.

#define VALUE(NAME)                    \
    {                                  \
        auto value = data.Get##NAME(); \
        packer.Exchange(value);        \
        data.Set##NAME(value);         \
    }

template <class PackerT>
void Transfer(PackerT& packer, SDI::CrsC& data)
{
    VALUE(SystemKind)
    VALUE(DatumKind)
    VALUE(HeightKind)
}

template <class PackerT>
void Transfer(PackerT& packer, SDI::QualityC& data)
{
    for (int i = 0; i < VARIANCES; ++i) {
        double variance = data.GetVariance(i);
        packer.Exchange(variance);
        data.SetVariance(i, variance);
    }
    VALUE(Factor)
    VALUE(Flags)
}

template <class PackerT>
void Transfer(PackerT& packer, SDI::AntennaC& data)
{
    VALUE(Kind)
    // The height shifts the offset, so that comes last.
    VALUE(Height)
    VALUE(Offset)
}

// The coordinates must stay directly behind the five codes, the three kinds of the reference
// system and the quality, because UnpackCoordinate computes their place from these.
template <class PackerT>
void Transfer(PackerT& packer, SDI::PositionC& data)
{
    VALUE(CoordinateClass)
    VALUE(CoordinateSubClass)
    VALUE(InstrumentGroup)
    VALUE(CoordinateSourcePos)
    VALUE(CoordinateSourceHgt)
    Transfer(packer, data.GetCRS());
    // Works on the object inside the position, so nothing has to be set back afterwards.
    Transfer(packer, data.GetQuality());

    double north = data.GetNorthing();
    double east = data.GetEasting();
    double height = data.GetHeight();
    packer.Exchange(north);
    packer.Exchange(east);
    packer.Exchange(height);
    // One setter takes the three coordinates together, so they are exchanged as locals first.
    data.SetCoordinates(SDI::CoordinatePointC(north, east, height));
}

template <class PackerT>
void Transfer(PackerT& packer, SDI::OPTMeasDataC& data)
{
    VALUE(Hz)
    VALUE(V)
    double slope = data.GetSlopeDistance();
    // The two distances and the flag are restored by one call, after all three have been
    // exchanged. VALUE would need a setter for each.
    double horizontal = data.GetHorizontalDistance();
    bool hasHorizontal = data.HasHorizontalDistance();
    packer.Exchange(slope);
    packer.Exchange(horizontal);
    packer.Exchange(hasHorizontal);
    data.RestoreDistances(slope, horizontal, hasHorizontal);
    VALUE(HeightDifference)
    VALUE(InstrumentHeight)
    VALUE(Validity)
    VALUE(Status)
    float reflectorHeight = data.GetReflectorHeight();
    int reflectorHeightSource = data.GetReflectorHeightSource();
    packer.Exchange(reflectorHeight);
    packer.Exchange(reflectorHeightSource);
    // Height and source are set together for the same reason.
    data.SetReflectorHeight(reflectorHeight, reflectorHeightSource);
    VALUE(ReflectorName)
    VALUE(ReflectorType)
    VALUE(ReflectorConstant)
    VALUE(FaceKind)
    VALUE(EDMKind)
    VALUE(EDMMode)
    VALUE(ATRMode)
    VALUE(LowVisibilityMode)
    VALUE(CrossInclination)
    VALUE(LengthInclination)
    VALUE(Time)
    VALUE(TimeStamp)
    VALUE(OffsetLength)
    VALUE(OffsetRight)
    VALUE(OffsetUp)
    VALUE(RodReflector)
    VALUE(RodHeight)
    VALUE(PlanScale)
}

template <class PackerT>
void Transfer(PackerT& packer, SDI::OPTSetupDataC& data)
{
    VALUE(SetupStatus)
    VALUE(StationId)
    SDI::PositionC station = data.GetStationPosition();
    Transfer(packer, station);
    // The station was transferred as a local copy, so it has to be put back; without this an
    // unpacked setup would lose its position.
    data.SetStationPosition(station);
    VALUE(Time)
    VALUE(InstrumentHeight)
    VALUE(InstrHeightSource)
    VALUE(Orientation)
    VALUE(OrientationSigma)
    VALUE(DeltaAzimuthCorrection)
    VALUE(DeltaAngleRightCorrection)
    VALUE(DeltaCode)
    VALUE(Method)
    VALUE(Flags)
    VALUE(CentringPosAccuracy)
    VALUE(CentringHgtAccuracy)
}

template <class PackerT>
void Transfer(PackerT& packer, SDI::OPTCorrectionC& data)
{
    // Exchanged first but set last, so that the stored flag has the final word over whatever the
    // setters in between do to it.
    bool empty = data.IsEmpty();
    packer.Exchange(empty);
    // The number of parts isn't stored. A part added to this range would shift everything behind
    // it.
    for (int part = SDI::OPTCorrectionC::PPM_Individual; part <= SDI::OPTCorrectionC::PPM_Atmosphere; ++part) {
        double ppm = data.GetPpm(part);
        packer.Exchange(ppm);
        data.SetPpm(part, ppm);
    }
    VALUE(Flags)
    bool refractionOn = data.IsRefractionOn();
    packer.Exchange(refractionOn);
    data.SetRefractionOn(refractionOn);
    VALUE(Refraction)
    VALUE(ReferenceRadius)
    VALUE(CentralMeridianOffset)
    VALUE(CentralMeridianScale)
    VALUE(DryTemperature)
    VALUE(WetTemperature)
    VALUE(Pressure)
    VALUE(Time)
    data.SetEmpty(empty);
}

template <class PackerT>
void Transfer(PackerT& packer, SDI::OPTCalibrationC& data)
{
    VALUE(CompensatorLengthIndex)
    VALUE(CompensatorCrossIndex)
    VALUE(VerticalIndex)
    VALUE(HzCollimation)
    VALUE(TiltingAxis)
    VALUE(ATRHz)
    VALUE(ATRV)
    VALUE(CameraHz)
    VALUE(CameraV)
    VALUE(Time)
}

template <class PackerT>
void Transfer(PackerT& packer, SDI::GpsMeasDataC& data)
{
    VALUE(Week)
    VALUE(Milliseconds)
    VALUE(Duration)
    VALUE(Count)
    bool phaseProcessed = data.IsPhaseProcessed();
    packer.Exchange(phaseProcessed);
    data.SetPhaseProcessed(phaseProcessed);

    // The five values are written even without DOP, which keeps the length of the data the same.
    // SetDop is called just when the flag is set, so an object without DOP remains without it.
    std::array<double, 5> dop{};
    bool hasDop = data.GetDop(dop[0], dop[1], dop[2], dop[3], dop[4]);
    packer.Exchange(hasDop);
    std::ranges::for_each(dop, [&packer](double& value) { packer.Exchange(value); });
    if (hasDop) {
        data.SetDop(dop[0], dop[1], dop[2], dop[3], dop[4]);
    }
    VALUE(ReferenceStationId)
    for (int system = 0; system <= SDI::GpsMeasDataC::GS_BeiDou; ++system) {
        // These stay at -1 if GetSatellites doesn't fill them, and are stored that way.
        int used = -1;
        int tracked = -1;
        data.GetSatellites(system, used, tracked);
        packer.Exchange(used);
        packer.Exchange(tracked);
        data.SetSatellites(system, used, tracked);
    }
    Transfer(packer, data.GetAntenna());
}

#undef VALUE

// Takes the object by value: Transfer calls the setters while packing, too, and needs something it
// may change.
template <class DataT>
std::string Pack(DataT data)
{
    DbPackerC packer;
    Transfer(packer, data);
    return packer.GetBytes();
}

}  // namespace

std::string PackData(const SDI::PositionC& data)
{
    return Pack(data);
}

std::string PackData(const SDI::OPTMeasDataC& data)
{
    return Pack(data);
}

std::string PackData(const SDI::OPTSetupDataC& data)
{
    return Pack(data);
}

std::string PackData(const SDI::OPTCorrectionC& data)
{
    return Pack(data);
}

std::string PackData(const SDI::OPTCalibrationC& data)
{
    return Pack(data);
}

std::string PackData(const SDI::GpsMeasDataC& data)
{
    return Pack(data);
}

// Starts from a default object and lets the unpacker replace one value after the other, in the
// order in which Pack wrote them.
template <class DataT>
DataT UnpackData(const std::string& bytes)
{
    DataT data;
    DbUnpackerC unpacker(bytes);
    Transfer(unpacker, data);
    return data;
}
// The template is defined in this source file, so each class that callers unpack needs its
// instantiation here. A new class also needs a Transfer and a PackData overload.
template SDI::PositionC UnpackData(const std::string&);
template SDI::OPTMeasDataC UnpackData(const std::string&);
template SDI::OPTSetupDataC UnpackData(const std::string&);
template SDI::OPTCorrectionC UnpackData(const std::string&);
template SDI::OPTCalibrationC UnpackData(const std::string&);
template SDI::GpsMeasDataC UnpackData(const std::string&);

double UnpackCoordinate(const void* bytes, int size, int axis)
{
    // Behind the codes, the reference system and the quality.
    constexpr int codes = 8;
    // With 4-byte integers and 8-byte doubles this is 8 * 4 + 7 * 8 + 4 = 92, the seventh double
    // being the factor and the last 4 bytes the flags. Axis 0, the northing, starts at 92, axis 1
    // at 100 and axis 2 at 108.
    constexpr int first = codes * sizeof(int) + (VARIANCES + 1) * sizeof(double) + sizeof(unsigned);

    double value = GMP::UNDEFINED;
    const int offset = first + axis * static_cast<int>(sizeof value);
    // Data too short for the axis gives UNDEFINED; the height, for example, needs 116 bytes.
    if (offset + static_cast<int>(sizeof value) <= size) {
        // Copied instead of read through a pointer, as an offset like 92 isn't aligned for a
        // double.
        std::memcpy(&value, static_cast<const char*>(bytes) + offset, sizeof value);
    }
    return value;
}

}  // namespace ODM
