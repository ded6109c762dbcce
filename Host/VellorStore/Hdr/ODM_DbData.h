#pragma once

#include "API_Export.h"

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

VELLOR_EXPORT std::string PackData(const SDI::PositionC& data);
VELLOR_EXPORT std::string PackData(const SDI::OPTMeasDataC& data);
VELLOR_EXPORT std::string PackData(const SDI::OPTSetupDataC& data);
VELLOR_EXPORT std::string PackData(const SDI::OPTCorrectionC& data);
VELLOR_EXPORT std::string PackData(const SDI::OPTCalibrationC& data);
VELLOR_EXPORT std::string PackData(const SDI::GpsMeasDataC& data);

template <class DataT>
VELLOR_EXPORT DataT UnpackData(const std::string& bytes);

/// One of the three coordinates of a packed position, undefined when there is none. Much faster than unpacking it all.
double UnpackCoordinate(const void* bytes, int size, int axis);

}  // namespace ODM
