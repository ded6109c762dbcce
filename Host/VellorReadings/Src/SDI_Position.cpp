/*
 * Works out what a position holds, how good it is and how far it lies from another. Undefined
 * values are NaN and pass through the arithmetic, so a distance to a missing point is undefined
 * and meets no tolerance. Equality and Compare look at the dimensions first and then only at the
 * coordinates both sides have.
 */
#include "SDI_Position.h"

#include <algorithm>
#include <cmath>

namespace SDI {
namespace {

bool IsSame(double a, double b)
{
    // NaN doesn't even equal itself, hence the second test.
    return a == b || (GMP::IsNAN(a) && GMP::IsNAN(b));
}

}  // namespace

bool CoordinatePointC::operator==(const CoordinatePointC& other) const
{
    return IsSame(m_dNorthing, other.m_dNorthing) && IsSame(m_dEasting, other.m_dEasting) &&
           IsSame(m_dHeight, other.m_dHeight);
}

QualityC::QualityC(const double covariance[6], double factor, unsigned flags) : m_dFactor(factor), m_uFlags(flags)
{
    std::copy_n(covariance, 6, m_variances.begin());
}

double QualityC::GetSigma(int index) const
{
    return std::sqrt(std::abs(GetVariance(index)));
}

void PositionC::SetHeight(double height)
{
    m_coordinates.SetHeight(height);
    // Without a kind GetNumOfDimensions would ignore the height just set.
    if (m_crs.GetHeightKind() == CrsC::HK_None) {
        m_crs.SetHeightKind(CrsC::HK_Orthometric);
    }
}

void PositionC::SetHeight(double height, int heightKind)
{
    // The value goes too, for code that reads the height without asking for its kind.
    m_coordinates.SetHeight(heightKind == CrsC::HK_None ? GMP::UNDEFINED : height);
    m_crs.SetHeightKind(heightKind);
}

int PositionC::GetNumOfDimensions() const
{
    const bool hasHeight = !GMP::IsNAN(GetHeight()) && m_crs.GetHeightKind() != CrsC::HK_None;
    // An odd sum means there is a height, 2 or more a plan; the comparisons below rely on this.
    return (m_coordinates.IsEmpty() ? 0 : 2) + (hasHeight ? 1 : 0);
}

bool PositionC::GetCoordinateQuality(int kind, double& metres) const
{
    const unsigned plan = kind != QK_Height ? unsigned(QualityC::QF_Plan) : 0U;
    const unsigned height = kind != QK_Plan ? unsigned(QualityC::QF_Height) : 0U;
    // Every needed flag must be set, so QK_Space fails when either plan or height is missing.
    if ((m_quality.GetFlags() & (plan | height)) != (plan | height)) {
        return false;
    }
    double sum = 0.0;
    if (kind != QK_Height) {
        // 0 and 2 are the plan variances in both axis orders, so the coordinate system doesn't
        // matter here.
        sum += m_quality.GetVariance(0) + m_quality.GetVariance(2);
    }
    if (kind != QK_Plan) {
        sum += m_quality.GetVariance(5);
    }
    metres = m_quality.GetFactor() * std::sqrt(std::abs(sum));
    return true;
}

bool PositionC::GetSigma(int axis, double& metres) const
{
    const unsigned needed = axis == AX_Height ? QualityC::QF_Height : QualityC::QF_Plan;
    if ((m_quality.GetFlags() & needed) == 0) {
        return false;
    }
    // A Cartesian position has the eastern value first.
    const bool isEastFirst = m_crs.GetSystemKind() == CrsC::CS_Cartesian;
    // Easting is at 0 in a Cartesian position and at 2 in others, northing the other way round.
    const int index = axis == AX_Height ? 5 : (axis == AX_Easting) == isEastFirst ? 0 : 2;
    metres = m_quality.GetFactor() * m_quality.GetSigma(index);
    return true;
}

bool PositionC::operator==(const PositionC& other) const
{
    const int dimensions = GetNumOfDimensions();
    return dimensions == other.GetNumOfDimensions() &&
           (dimensions < 2 || (GetNorthing() == other.GetNorthing() && GetEasting() == other.GetEasting())) &&
           (dimensions % 2 == 0 || GetHeight() == other.GetHeight());
}

int PositionC::Compare(const PositionC& other, double planTolerance, double heightTolerance) const
{
    constexpr int equal = 14;
    const int dimensions = GetNumOfDimensions();
    const bool isSame = dimensions == other.GetNumOfDimensions() &&
                        (dimensions < 2 || GetPlanDistance(*this, other) <= planTolerance) &&
                        (dimensions % 2 == 0 || std::abs(GetHeight() - other.GetHeight()) <= heightTolerance);
    return isSame ? equal : 0;
}

double GetPlanDistance(const PositionC& one, const PositionC& other)
{
    constexpr double earthRadius = 6371000.0;
    const bool isGeodetic = one.GetCRS().GetSystemKind() == CrsC::CS_Geodetic;
    const double toNorth = isGeodetic ? earthRadius : 1.0;
    // Latitude and longitude are in radians. Circles of latitude shrink with the cosine; that of
    // the first position serves for both, which suits short distances.
    const double toEast = isGeodetic ? earthRadius * std::cos(one.GetNorthing()) : 1.0;
    return std::hypot((other.GetNorthing() - one.GetNorthing()) * toNorth,
                      (other.GetEasting() - one.GetEasting()) * toEast);
}

double GetSeparation(const PositionC& one, const PositionC& other)
{
    // Heights of different kinds can't be subtracted, so the plan distance then decides alone.
    const bool isComparable = one.GetCRS().GetHeightKind() == other.GetCRS().GetHeightKind();
    // fmax leaves out the height that one of them lacks.
    return std::fmax(GetPlanDistance(one, other),
                     isComparable ? std::abs(one.GetHeight() - other.GetHeight()) : GMP::UNDEFINED);
}

}  // namespace SDI
