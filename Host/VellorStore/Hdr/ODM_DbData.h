#pragma once

#include <string>

namespace SDI {
class GpsMeasDataC;
class OPTCalibrationC;
class OPTCorrectionC;
class OPTMeasDataC;
class OPTSetupDataC;
class PositionC;
}  // namespace SDI

namespace ODM {

// Values of instruments as the records keep them: one after the other, bit for bit. New ones go to the end, and what a
// shorter record lacks is as in a new object.

std::string PackData(const SDI::PositionC& data);
std::string PackData(const SDI::OPTMeasDataC& data);
std::string PackData(const SDI::OPTSetupDataC& data);
std::string PackData(const SDI::OPTCorrectionC& data);
std::string PackData(const SDI::OPTCalibrationC& data);
std::string PackData(const SDI::GpsMeasDataC& data);

template <class DataT>
DataT UnpackData(const std::string& bytes);

/// One of the three coordinates of a packed position, undefined when there is none. Much faster than unpacking it all.
double UnpackCoordinate(const void* bytes, int size, int axis);

}  // namespace ODM
