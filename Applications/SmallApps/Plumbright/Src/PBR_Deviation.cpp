#include "PBR_Deviation.h"

#include "API_Assert.h"
#include "API_Log.h"
#include "CVT_Converter.h"
#include "CVT_Error.h"
#include "GMAT_Angle.h"
#include "GMAT_DateTime.h"
#include "GMP_Undefined.h"
#include "MAT_Angle.h"
#include "PBR_ConfigModel.h"

#include <cmath>
#include <numbers>

namespace PBR {

PrismCalcResult::PrismCalcResult(const SDI::OPTMeasDataC& measurement, const SDI::PositionC& prism,
                                 const SDI::PositionC& reference)
    : m_angles(measurement),
      m_position(prism),
      m_dX(prism.GetEasting() - reference.GetEasting()),
      m_dY(prism.GetNorthing() - reference.GetNorthing()),
      m_dZ(prism.GetHeight() - reference.GetHeight())
{
    m_angles.SetTime(GMAT::Now());
}

void PrismCalcResult::Reset()
{
    m_angles.SetValidity(m_angles.GetValidity() & ~static_cast<unsigned>(SDI::OPTMeasDataC::VF_V));
    m_dX = m_dY = m_dZ = 0.0;
}

double PrismCalcResult::GetHorizontalDifference() const
{
    return std::hypot(m_dX, m_dY);
}

bool CorrectSecondFace(const SDI::OPTMeasDataC& first, SDI::OPTMeasDataC& second)
{
    using MeasT = SDI::OPTMeasDataC;
    const bool isOtherFace = first.GetFaceKind() != MeasT::FK_None && first.GetFaceKind() == second.GetFaceKind() &&
                             std::abs(MAT::AngleDifference(first.GetHz(), second.GetHz())) > std::numbers::pi / 2.0;
    if (isOtherFace) {
        second.SetFaceKind(first.GetFaceKind() == MeasT::FK_Face1 ? MeasT::FK_Face2 : MeasT::FK_Face1);
    }
    return isOtherFace;
}

bool AreBothFaces(const SDI::OPTMeasDataC& first, SDI::OPTMeasDataC second)
{
    return first.GetFaceKind() != second.GetFaceKind() || CorrectSecondFace(first, second);
}

StringC MakePointId(const StringC& referenceId, int affixType, const StringC& affix)
{
    constexpr int longest = 16;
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

const char* const ROW_HEADER =
    "StationID,PointID,DeltaX,DeltaY,DeltaZ,Face,Hz Angle,Vt Angle,Slope Distance,Compensator Cross,"
    "Compensator Length,Tilting Axis Error,Date,Time";

namespace {

const char* GetFaceText(int face)
{
    switch (face) {
        case SDI::OPTMeasDataC::FK_Face1:
            return "Face1";
        case SDI::OPTMeasDataC::FK_Face2:
            return "Face2";
        case SDI::OPTMeasDataC::FK_Mean:
            return "Mean";
        default:
            VERIFY(!"a face");
            return "";
    }
}

StringC FormatTime(double time)
{
    long year = 0, month = 0, day = 0, hour = 0, minute = 0;
    double second = 0.0;
    GMAT::SplitDateTime(time, year, month, day, hour, minute, second);
    const int tenths = static_cast<int>(second * 10.0);
    StringC text;
    text.Format(L"%02d/%02d/%04d,%02d:%02d:%02d.%01d", day, month, year, hour, minute, tenths / 10, tenths % 10);
    return text;
}

}  // namespace

StringC FormatRow(const StringC& stationId, const StringC& pointId, const PrismCalcResult& result,
                  double tiltingAxisError)
{
    constexpr int longestId = 16;
    const SDI::OPTMeasDataC& angles = result.m_angles;
    const auto gon = [](double radians) { return GMAT::FromRadians(radians, GMAT::AU_Gon); };
    StringC height;  // empty when the reference point has none
    if (!GMP::IsNAN(result.m_dZ)) {
        height.Format(L"%f", result.m_dZ);
    }
    StringC row;
    row.Format(L"%s,%s,%f,%f,%s,%s,%.5f,%.5f,%.4f,%.5f,%.5f,%.5f,%s", stationId.Left(longestId),
               pointId.Left(longestId), result.m_dX, result.m_dY, height, GetFaceText(angles.GetFaceKind()),
               gon(angles.GetHz()), gon(angles.GetV()), angles.GetSlopeDistance(), gon(angles.GetCrossInclination()),
               gon(angles.GetLengthInclination()), gon(tiltingAxisError), FormatTime(angles.GetTime()));
    return row;
}

CoordinatesT ConvertPosition(const SDI::PositionC& position)
{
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
