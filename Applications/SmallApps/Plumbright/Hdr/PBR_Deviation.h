#pragma once

#include "API_String.h"
#include "SDI_OPTMeasData.h"
#include "SDI_Position.h"

#include <optional>

namespace SDI {
class OPTSetupDataC;
}

namespace PBR {

/// A measured place of the prism and how far it lies from the reference point: X east, Y north, Z up, metres.
class PrismCalcResult {
public:
    PrismCalcResult() { Reset(); }
    PrismCalcResult(const SDI::OPTMeasDataC& measurement, const SDI::PositionC& prism, const SDI::PositionC& reference);

    void Reset();
    bool IsPresent() const { return (m_angles.GetValidity() & SDI::OPTMeasDataC::VF_V) != 0; }
    double GetHorizontalDifference() const;

    SDI::OPTMeasDataC m_angles;
    SDI::PositionC m_position;
    double m_dX = 0.0;
    double m_dY = 0.0;
    double m_dZ = 0.0;
};

/// At the zenith the vertical angle does not tell the faces apart: two readings that the instrument gives the same face
/// but that lie half a turn apart are of both faces. True when the second was corrected.
bool CorrectSecondFace(const SDI::OPTMeasDataC& first, SDI::OPTMeasDataC& second);
bool AreBothFaces(const SDI::OPTMeasDataC& first, SDI::OPTMeasDataC second);

/// The next point id: the reference point's with the affix before or behind it, 16 characters in all.
/// @param affixType of AppConfigModel
StringC MakePointId(const StringC& referenceId, int affixType, const StringC& affix);

/// Radians; what is missing stays as it is.
struct DirectionT {
    std::optional<double> m_hz, m_v;
};
constexpr DirectionT ZENITH{std::nullopt, 0.0};
/// How to turn the telescope; nothing without a way to the target.
/// @param planScale between ground and grid
std::optional<DirectionT> FindDirection(const SDI::OPTSetupDataC& station, const SDI::PositionC& target,
                                        double planScale);

/// In the job's grid; undefined where it does not convert.
struct CoordinatesT {
    double x, y, z;
};
CoordinatesT ConvertPosition(const SDI::PositionC& position);

}  // namespace PBR
