/*
 * Calculates what measuring needs without touching the instrument or the screen: offsets from the
 * reference point, the telescope's face, point IDs, directions and converted coordinates. The
 * functions share no state. What can't be determined comes back as an empty optional or as
 * GMP::UNDEFINED.
 */
#include "PBR_Deviation.h"

#include "API_Assert.h"
#include "API_Log.h"
#include "CVT_Converter.h"
#include "CVT_Error.h"
#include "GMP_Undefined.h"
#include "MAT_Angle.h"
#include "MAT_Inverse.h"
#include "PBR_ConfigModel.h"
#include "SDI_OPTSetupData.h"

#include <cmath>
#include <numbers>

namespace PBR {

// Offsets are prism minus reference: easting 100.012 against 100.000 gives +0.012, so a positive
// m_dX lies to the east.
PrismCalcResult::PrismCalcResult(const SDI::OPTMeasDataC& measurement, const SDI::PositionC& prism,
                                 const SDI::PositionC& reference)
    : m_angles(measurement),
      m_position(prism),
      m_dX(prism.GetEasting() - reference.GetEasting()),
      m_dY(prism.GetNorthing() - reference.GetNorthing()),
      m_dZ(prism.GetHeight() - reference.GetHeight())
{
}

void PrismCalcResult::Reset()
{
    // Clears the VF_V bit alone; the other validity bits stay, and so does m_position.
    m_angles.SetValidity(m_angles.GetValidity() & ~static_cast<unsigned>(SDI::OPTMeasDataC::VF_V));
    m_dX = m_dY = m_dZ = 0.0;
}

double PrismCalcResult::GetHorizontalDifference() const
{
    // Height is left out: 0.003 and 0.004 give 0.005 whatever m_dZ is.
    return std::hypot(m_dX, m_dY);
}

bool CorrectSecondFace(const SDI::OPTMeasDataC& first, SDI::OPTMeasDataC& second)
{
    using MeasT = SDI::OPTMeasDataC;
    // The same face twice, but more than a quarter turn apart, can't be right: at 10° and 190°,
    // both FK_Face1, the second becomes FK_Face2. At 10° and 12° it stays. With FK_None there is
    // nothing to compare, so nothing is changed.
    const bool isOtherFace = first.GetFaceKind() != MeasT::FK_None && first.GetFaceKind() == second.GetFaceKind() &&
                             std::abs(MAT::AngleDifference(first.GetHz(), second.GetHz())) > std::numbers::pi / 2.0;
    if (isOtherFace) {
        second.SetFaceKind(first.GetFaceKind() == MeasT::FK_Face1 ? MeasT::FK_Face2 : MeasT::FK_Face1);
    }
    return isOtherFace;
}

// The second measurement comes by value, so the correction made for this test doesn't reach the
// caller's.
bool AreBothFaces(const SDI::OPTMeasDataC& first, SDI::OPTMeasDataC second)
{
    return first.GetFaceKind() != second.GetFaceKind() || CorrectSecondFace(first, second);
}

StringC MakePointId(const StringC& referenceId, int affixType, const StringC& affix)
{
    constexpr int longest = 16;
    // The reference ID gives way, not the affix: 15 characters with an affix of 4 are cut to 12,
    // which makes 16. The lower bound of 0 prevents a negative length for an affix above 16.
    // AT_None returns the ID uncut.
    const StringC cut = referenceId.Left(std::max(longest - affix.GetLength(), 0));
    switch (affixType) {
        case AppConfigModel::AT_None:
            return referenceId;
        case AppConfigModel::AT_Prefix:
            return affix + cut;
        case AppConfigModel::AT_Suffix:
            return cut + affix;
        default:
            VERIFY(!"affix type");
            return referenceId;
    }
}

std::optional<DirectionT> FindDirection(const SDI::OPTSetupDataC& station, const SDI::PositionC& target,
                                        double planScale)
{
    MAT::InverseC direction;
    switch (MAT::Inverse(direction, station.GetStationPosition(), target, station.GetDeltaAzimuthCorrection(),
                         station.GetInstrumentHeight(), 0.0, planScale)) {
        case MAT::MAT_3DSolution:
            return DirectionT{direction.hz, direction.v};
        case MAT::MAT_2DSolution:
            // Without a vertical solution only the horizontal angle is given, and the caller has
            // to cope with that.
            return DirectionT{direction.hz, std::nullopt};
        case MAT::MAT_SamePlace:  // right above the station every bearing leads there
            // On the same spot only a higher target has a direction; one level with the instrument
            // or below it gives none.
            return direction.heightDifference > 0.0 ? std::optional(ZENITH) : std::nullopt;
        default:
            return std::nullopt;
    }
}

CoordinatesT ConvertPosition(const SDI::PositionC& position)
{
    // Undefined from the start, so an early end leaves undefined what wasn't reached: all three
    // when the conversion fails, only z when the position has no height or its height throws.
    CoordinatesT out{GMP::UNDEFINED, GMP::UNDEFINED, GMP::UNDEFINED};
    SDI::PositionC converted = position;
    try {
        const CVT::ConverterC converter;
        if (!converter.Convert(converted)) {
            return out;
        }
        out.x = converted.GetEasting();
        out.y = converted.GetNorthing();
        if (converted.GetCRS().GetHeightKind() != SDI::CrsC::HK_None) {
            // The ellipsoidal height is tried only when the orthometric one can't be had.
            if (!converter.ToOrthometric(converted) && !converter.ToEllipsoidal(converted)) {
                API::Log("Bolk_Lib", 6, "Can not transform Hgt");
            }
            out.z = converted.GetHeight();
        }
    } catch (const CVT::ErrorC& error) {
        API::Log("Bolk_Lib", 6, "CvtError: %d - %.240s", error.GetCode(), error.what());
    }
    return out;
}

}  // namespace PBR
