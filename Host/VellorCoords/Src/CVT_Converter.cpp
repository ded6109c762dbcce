/*
 * Converts positions between grid, geodetic and Cartesian coordinates, between datums and between
 * height kinds, leaving the geodesy to a shared PreparedSystemC. Convert takes the source
 * coordinates to a geographic place, changes the datum and then the height kind of that place, and
 * writes it out as the target's kind, while the quality is turned to the new axes alongside.
 * Convert lets ErrorC through; the other methods that return bool turn it into false. The system
 * may be null, and then only conversions that need none succeed.
 */
#include "CVT_Converter.h"

#include "CVT_PreparedSystem.h"
#include "GMP_Undefined.h"

#include <cmath>
#include <utility>

namespace CVT {

namespace {

using SDI::CrsC;

bool HasHeight(const SDI::PositionC& position)
{
    return position.GetNumOfDimensions() % 2 == 1;
}

/// A position that says nothing of itself is in the job's grid.
CrsC GetReference(const SDI::PositionC& position)
{
    CrsC crs = position.GetCRS();
    if (crs.GetSystemKind() == CrsC::CS_None) {
        crs.SetSystemKind(CrsC::CS_Grid);
        crs.SetDatumKind(CrsC::GD_Local);
    }
    return crs;
}

/// Azimuth of the axis that northings count along.
double GetAxisAzimuth(const PreparedSystemC& system, int systemKind, const PlaceT& place)
{
    // Only a grid has a northern axis that leaves the meridian, so the other kinds add no angle.
    return systemKind == CrsC::CS_Grid ? system.GetFactors(place).m_dConvergence : 0.0;
}

/// Cartesian positions have the eastern values before the northern ones.
void SwapAxes(SDI::QualityC& quality)
{
    // Index 0 is the northern variance, 2 the eastern, 3 and 4 are their covariances with height;
    // index 1, between north and east, is the same either way round.
    for (const auto& [one, other] : {std::pair(0, 2), std::pair(3, 4)}) {
        const double variance = quality.GetVariance(one);
        quality.SetVariance(one, quality.GetVariance(other));
        quality.SetVariance(other, variance);
    }
}

/// To axes that lie clockwise of the old ones by the angle.
void Turn(SDI::QualityC& quality, double angle)
{
    // The old values are read before the first is written, because each result mixes several of
    // them. At 90 degrees c is 0 and s is 1: the variances at 0 and 2 change places, index 1
    // changes sign, 3 takes the old eh and 4 the old -nh.
    const double c = std::cos(angle);
    const double s = std::sin(angle);
    const double nn = quality.GetVariance(0);
    const double ne = quality.GetVariance(1);
    const double ee = quality.GetVariance(2);
    const double nh = quality.GetVariance(3);
    const double eh = quality.GetVariance(4);
    quality.SetVariance(0, c * c * nn + 2.0 * s * c * ne + s * s * ee);
    quality.SetVariance(1, s * c * (ee - nn) + (c * c - s * s) * ne);
    quality.SetVariance(2, s * s * nn - 2.0 * s * c * ne + c * c * ee);
    quality.SetVariance(3, c * nh + s * eh);
    quality.SetVariance(4, c * eh - s * nh);
}

}  // namespace

ConverterC::ConverterC() : m_pSystem(PreparedSystemC::GetActive()) {}

ConverterC::ConverterC(const CoordinateSystemC& system) : m_pSystem(PreparedSystemC::Get(system)) {}

ConverterC::~ConverterC() = default;

void ConverterC::SetCoordinateSystem(const CoordinateSystemC& system)
{
    m_pSystem = PreparedSystemC::Get(system);
}

bool ConverterC::Convert(SDI::PositionC& position, const CrsC& target) const
{
    const CrsC source = GetReference(position);
    if (position.GetNumOfDimensions() < 2) {
        // Without a place there is no latitude and no cartesian coordinate.
        const bool isHeightEnough =
            target.GetSystemKind() == CrsC::CS_Grid || target.GetSystemKind() == CrsC::CS_Vertical;
        // A lone height is not altered here: it passes only if it is orthometric already and the
        // target can hold it.
        return isHeightEnough && HasHeight(position) && source.GetHeightKind() == CrsC::HK_Orthometric;
    }
    // Height kinds are not compared, so an orthometric height stays orthometric even if the target
    // names the ellipsoidal kind; ChangeHeight is for that.
    if (source.GetSystemKind() == target.GetSystemKind() && source.GetDatumKind() == target.GetDatumKind()) {
        return true;
    }
    if (!m_pSystem) {
        throw ErrorC(ErrorC::NoSystem, "no coordinate system");
    }
    // The position is written only in the last steps, so an ErrorC from here on leaves it as it
    // was.
    m_pSystem->Require(source.GetDatumKind(), source.GetSystemKind(), target.GetDatumKind(), target.GetSystemKind());

    SDI::QualityC quality = position.GetQuality();
    const bool hasPlanQuality = (quality.GetFlags() & SDI::QualityC::QF_Plan) != 0;

    PlaceT place = m_pSystem->ToPlace(source, position.GetCoordinates());
    double turn = 0.0;
    if (hasPlanQuality) {
        // Each azimuth must be taken while the place is in the datum of its own grid, hence one
        // before ChangeDatum and one after. From a grid with convergence 0.02 rad to one with 0.03
        // the turn is 0.01; to geodetic coordinates it is -0.02.
        turn -= GetAxisAzimuth(*m_pSystem, source.GetSystemKind(), place);
    }
    m_pSystem->ChangeDatum(place, target.GetDatumKind());
    if (hasPlanQuality) {
        turn += GetAxisAzimuth(*m_pSystem, target.GetSystemKind(), place);
    }
    m_pSystem->ChangeHeightKind(
        place, target.GetSystemKind() == CrsC::CS_Cartesian ? CrsC::HK_Ellipsoidal : target.GetHeightKind());
    const SDI::CoordinatePointC coordinates = m_pSystem->FromPlace(target.GetSystemKind(), place);

    // Turn works in the order north, east, so Cartesian quality is swapped before it and swapped
    // back after it.
    if (source.GetSystemKind() == CrsC::CS_Cartesian) {
        SwapAxes(quality);
    }
    Turn(quality, turn);
    if (target.GetSystemKind() == CrsC::CS_Cartesian) {
        SwapAxes(quality);
    }
    // The height kind is the one that was reached, which may differ from the one asked for when
    // there is no geoid value.
    position.SetCRS(CrsC(target.GetSystemKind(), target.GetDatumKind(), place.m_iHeightKind));
    position.SetCoordinates(coordinates);
    position.SetQuality(quality);
    return true;
}

bool ConverterC::ChangeHeight(SDI::PositionC& position, int heightKind) const
{
    if (!HasHeight(position)) {
        return false;
    }
    if (position.GetCRS().GetHeightKind() == heightKind) {
        return true;
    }
    double separation = 0.0;
    // The third Cartesian coordinate is no height above a surface, so a separation cannot be added
    // to it.
    if (position.GetCRS().GetSystemKind() == CrsC::CS_Cartesian || !GetGeoidSeparation(position, separation)) {
        return false;
    }
    // With a separation of 45 m, 100 m orthometric become 145 m ellipsoidal.
    position.SetHeight(position.GetHeight() + (heightKind == CrsC::HK_Ellipsoidal ? separation : -separation),
                       heightKind);
    return true;
}

bool ConverterC::ToOrthometric(SDI::PositionC& position) const
{
    return ChangeHeight(position, CrsC::HK_Orthometric);
}

bool ConverterC::ToEllipsoidal(SDI::PositionC& position) const
{
    return ChangeHeight(position, CrsC::HK_Ellipsoidal);
}

bool ConverterC::GetGeoidSeparation(const SDI::PositionC& position, double& metres) const
{
    if (!m_pSystem || position.GetNumOfDimensions() < 2) {
        return false;
    }
    try {
        const auto separation =
            m_pSystem->GetSeparation(m_pSystem->ToPlace(GetReference(position), position.GetCoordinates()));
        metres = separation.value_or(metres);
        return separation.has_value();
    } catch (const ErrorC&) {
        return false;
    }
}

bool ConverterC::GetPointFactors(double northing, double easting, double& scale, double& convergence) const
{
    if (!m_pSystem) {
        return false;
    }
    try {
        const CrsC grid(CrsC::CS_Grid, CrsC::GD_Local, CrsC::HK_None);
        const FactorsT factors =
            m_pSystem->GetFactors(m_pSystem->ToPlace(grid, SDI::CoordinatePointC(northing, easting, GMP::UNDEFINED)));
        // Written after the calls that can throw, so on false the outputs are untouched.
        scale = factors.m_dScale;
        convergence = factors.m_dConvergence;
        return true;
    } catch (const ErrorC&) {
        return false;
    }
}

bool ConverterC::CanConvert(int fromDatum, int fromSystem, int toDatum, int toSystem) const
{
    if (fromDatum == toDatum && fromSystem == toSystem) {
        return true;
    }
    if (!m_pSystem) {
        return false;
    }
    try {
        // True speaks for the system only: a single position can still lie outside the projection
        // or a model.
        m_pSystem->Require(fromDatum, fromSystem, toDatum, toSystem);
        return true;
    } catch (const ErrorC&) {
        return false;
    }
}

StringC ConverterC::GetPartName(int part) const
{
    if (!m_pSystem) {
        return {};
    }
    const CoordinateSystemC& system = m_pSystem->GetSystem();
    const auto name = [](const auto* what, auto member) { return what != nullptr ? what->*member : StringC(); };
    switch (part) {
        case 0:
            return system.GetName();
        case 1:
            return name(system.GetDatumTransformation(), &TransformationC::name);
        case 2:
            return name(system.GetProjection(), &ProjectionC::name);
        case 3:
            return name(system.GetGeoidModel(), &CoordinateSystemC::GridModelT::m_strName);
        default:
            return {};
    }
}

}  // namespace CVT
