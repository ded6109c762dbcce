/*
 * Calculates the hidden tip of a rod from the places of two or three reflectors on it and from the
 * known lengths between them. CalcHiddenPoint extends the line through a pair of reflectors to the
 * tip and, with three, takes the mean over three such pairs; how far they disagree becomes the
 * quality. CheckRodLength and MayBeReversed judge that result, so m_tip has to be filled before
 * they can find anything. The lengths count along the rod from the first reflector.
 */
#include "OCL_Rod.h"

#include "GMAT_Constants.h"
#include "GMP_Undefined.h"
#include "MAT_Angle.h"
#include "MAT_Inverse.h"
#include "SDI_OPTSetupData.h"

#include <array>
#include <cmath>

namespace OCL {
namespace {

using PointT = SDI::CoordinatePointC;

PointT Add(const PointT& a, const PointT& b, double factor = 1.0)
{
    return {a.GetNorthing() + factor * b.GetNorthing(), a.GetEasting() + factor * b.GetEasting(),
            a.GetHeight() + factor * b.GetHeight()};
}

double GetLength(const PointT& vector)
{
    return std::hypot(vector.GetNorthing(), vector.GetEasting(), vector.GetHeight());
}

/// What two reflectors alone say about the tip.
struct PairC {
    PointT m_tip;
    PointT m_quality;
    double m_dError;
    double m_dScale;
};

// Goes from first through second by toTip, so the measured distance only gives the direction. From
// height 2.0 to 1.0 straight down with toTip 1.5 the tip is at 0.5; with a nominal 0.998 the error
// is 0.002 and the scale about 1.002. The quality is the error laid along the rod, hence its
// length is the size of the error.
std::optional<PairC> CalcPointFromRodPoints(const RodPointC& first, const RodPointC& second, double toTip,
                                            double nominal)
{
    constexpr double samePlace = 1e-6;
    const PointT along = Add(second.m_place, first.m_place, -1.0);
    const double distance = GetLength(along);
    // Written with negations so that NaN is refused too; both values are divisors further down.
    if (!(distance > samePlace) || !(nominal > samePlace)) {
        return std::nullopt;
    }
    const double error = distance - nominal;
    return PairC{Add(first.m_place, along, toTip / distance), Add({0.0, 0.0, 0.0}, along, error / distance), error,
                 distance / nominal};
}

/// Of three values.
double GetDeviation(double a, double b, double c)
{
    // The sample deviation, with 3 - 1 = 2 as divisor: 0.000, 0.003 and 0.006 have the mean 0.003
    // and give 0.003.
    const double mean = (a + b + c) / 3.0;
    return std::hypot(a - mean, b - mean, c - mean) / std::sqrt(2.0);
}

}  // namespace

bool RodPointC::HasCoordinates() const
{
    return !m_place.IsEmpty() && !GMP::IsNAN(m_place.GetHeight());
}

double TipC::GetQuality() const
{
    return GetLength(m_quality);
}

double ComputeAzimuth(const PointT& from, const PointT& to)
{
    double azimuth = std::atan2(to.GetNorthing() - from.GetNorthing(), to.GetEasting() - from.GetEasting());
    MAT::AdjustAngle(azimuth);
    return azimuth;
}

std::optional<TipC> CalcHiddenPoint(const RodC& rod)
{
    const auto& points = rod.m_points;
    const auto& [toTip, toR2, toR3] = rod.m_lengths;
    if (points.size() < 2 || !points[0].HasCoordinates() || !points[1].HasCoordinates()) {
        return std::nullopt;
    }
    const auto pair = CalcPointFromRodPoints(points[0], points[1], toTip, toR2);
    if (!pair) {
        return std::nullopt;
    }
    TipC tip;
    tip.m_dAzimuth = ComputeAzimuth(points[0].m_place, points[1].m_place);
    tip.m_dErrorR1R2 = pair->m_dError;
    if (points.size() < 3 || !points[2].HasCoordinates() || !(toR3 > 0.0)) {
        tip.m_point.m_place = pair->m_tip;
        tip.m_quality = pair->m_quality;
        tip.m_dError = pair->m_dError;
        tip.m_dScale = pair->m_dScale;
        return tip;
    }
    const auto upper = CalcPointFromRodPoints(points[0], points[2], toTip, toR3);
    // The third reflector lies between the others, so the lower pair counts its lengths from
    // there: tip 2.0, second 1.5 and third 0.7 make 1.3 to the tip and 0.8 between the reflectors.
    const auto lower = CalcPointFromRodPoints(points[2], points[1], toTip - toR3, toR2 - toR3);
    if (!upper || !lower) {
        return std::nullopt;
    }
    const std::array tips{pair->m_tip, upper->m_tip, lower->m_tip};
    tip.m_point.m_place = Add({0.0, 0.0, 0.0}, Add(Add(tips[0], tips[1]), tips[2]), 1.0 / 3.0);
    const auto spread = [&tips](double (PointT::*coordinate)() const) {
        return GetDeviation((tips[0].*coordinate)(), (tips[1].*coordinate)(), (tips[2].*coordinate)());
    };
    tip.m_quality = {spread(&PointT::GetNorthing), spread(&PointT::GetEasting), spread(&PointT::GetHeight)};
    tip.m_dErrorR1R3 = upper->m_dError;
    tip.m_dErrorR2R3 = lower->m_dError;
    // Here the error is how much the three errors scatter and is never negative, while with two
    // reflectors it keeps its sign.
    tip.m_dError = GetDeviation(pair->m_dError, upper->m_dError, lower->m_dError);
    tip.m_dScale = (pair->m_dScale + upper->m_dScale + lower->m_dScale) / 3.0;
    return tip;
}

void CalcPolarValues(RodPointC& point, const SDI::OPTSetupDataC& station, double planScale)
{
    SDI::PositionC from = station.GetStationPosition();
    if (from.GetNumOfDimensions() == 2) {
        from.SetHeight(0.0, SDI::CrsC::HK_Orthometric);  // heights begin at its foot
    }
    SDI::PositionC position = from;
    position.SetCoordinates(point.m_place);
    const double instrumentHeight = station.GetInstrumentHeight();
    MAT::InverseC polar;
    const int result =
        MAT::Inverse(polar, from, position, station.GetDeltaAzimuthCorrection(), instrumentHeight, 0.0, planScale);
    point.m_dSlopeDistance = polar.slopeDistance;
    point.m_dHeightDifference = polar.heightDifference;
    // The height difference counts from the ground: with an instrument height of 1.6 a point at
    // 0.2 is below the telescope, and V becomes PI.
    if (result == MAT::MAT_SamePlace) {  // right below the instrument, or above it: any bearing leads there
        point.m_dHz = 0.0;
        point.m_dV = polar.heightDifference < instrumentHeight ? GMAT::PI : 0.0;
    } else {
        point.m_dHz = polar.hz;
        point.m_dV = polar.v;
    }
}

// Divides the measured line by the ratio of the lengths: 0.7 of 1.4 is halfway. The rod needs two
// measured reflectors and an m_dR2 other than zero.
SDI::CoordinatePointC CalcThirdReflector(const RodC& rod)
{
    const PointT& first = rod.m_points.at(0).m_place;
    return Add(first, Add(rod.m_points.at(1).m_place, first, -1.0), rod.m_lengths.m_dR3 / rod.m_lengths.m_dR2);
}

std::optional<LengthFaultT> CheckRodLength(const RodC& rod, double tolerance)
{
    if (!rod.m_tip) {
        return std::nullopt;
    }
    const TipC& tip = *rod.m_tip;
    // With three reflectors the pair of 1 and 2 is not looked at again: it was judged when there
    // were only two. The first pair out of tolerance is returned, with the size of its error.
    const auto faults = rod.m_points.size() < 3
                            ? std::vector<LengthFaultT>{{RP_R1R2, tip.m_dErrorR1R2}}
                            : std::vector<LengthFaultT>{{RP_R1R3, tip.m_dErrorR1R3}, {RP_R2R3, tip.m_dErrorR2R3}};
    for (const auto& [pair, error] : faults) {
        if (std::abs(error) > tolerance) {
            return LengthFaultT{pair, std::abs(error)};
        }
    }
    return std::nullopt;
}

bool MayBeReversed(const RodC& rod, double tolerance)
{
    const auto& [toTip, toR2, toR3] = rod.m_lengths;
    // With the middle reflector off centre, swapped ends show up as length errors: at 1.5 and 0.7
    // it would be found 0.8 from the wrong end. Only a symmetric rod needs the look at the
    // heights.
    const bool isSymmetric = rod.m_points.size() < 3 || std::abs(toR2 - 2.0 * toR3) <= tolerance;
    return rod.m_tip && isSymmetric &&
           rod.m_tip->m_point.m_place.GetHeight() >
               std::max(rod.m_points[0].m_place.GetHeight(), rod.m_points[1].m_place.GetHeight());
}

}  // namespace OCL
