/*
 * Calculates the ratio of ground to grid distances, and the shift that keeps one point's
 * coordinates unchanged. The scale is either typed, or derived from a point as the reciprocal of
 * projection scale times elevation factor. SetScale spreads it over four equivalent items and
 * m_dGroundScale, from which CalculateGroundShift works, so the scale has to be set first. Results
 * and converted coordinates go into the shared model; problems come back as ResultT, apart from
 * the two public conversions, which throw.
 */
#include "FSL_GroundScale.h"

#include "CVT_Error.h"
#include "GMP_Undefined.h"

#include <cmath>

namespace FSL {
namespace {

using M = FastsoilModelC;
using SDI::CrsC;

/// A negative one would turn the site upside down.
bool IsUsable(double scale)
{
    // NaN fails the comparison, so it is rejected together with zero, negative and infinite
    // values.
    return scale > 0.0 && std::isfinite(scale);
}

// The first coordinate is northing or latitude, the second easting or longitude, in step with
// GetNorthing and GetEasting on the results.
SDI::PositionC MakePosition(int systemKind, double first, double second, double height, int heightKind)
{
    SDI::PositionC position;
    position.SetCRS(CrsC(systemKind, CrsC::GD_Local, heightKind));
    position.SetCoordinates(SDI::CoordinatePointC(first, second, height));
    return position;
}

}  // namespace

double GetElevationFactor(double semiMajorAxis, double flattening, double latitude, double height)
{
    // The ellipsoid is replaced by a sphere of the mean radius at this latitude. With flattening 0
    // and a radius of 6371000 m, a height of 1000 m gives 6371000 / 6372000 = 0.999843.
    const double e2 = flattening * (2.0 - flattening);
    const double secondE2 = e2 / (1.0 - e2);
    const double c = semiMajorAxis / (1.0 - flattening);
    const double v2 = 1.0 + secondE2 * std::cos(latitude) * std::cos(latitude);
    const double meanRadius = c / v2;  // of meridian and cross section: √(c/V³ · c/V)
    return meanRadius / (meanRadius + height);
}

// The converter is built on m_system, which is declared before it and therefore initialised first.
// Both reflect the model's base at this moment; a later change of base is not picked up.
GroundScaleC::GroundScaleC(FastsoilModelC& model)
    : m_model(model), m_system(model.m_base.GetCoordinateSystem()), m_converter(m_system)
{
}

SDI::PositionC GroundScaleC::ToGrid(const SDI::PositionC& position) const
{
    SDI::PositionC grid = position;
    m_converter.Convert(grid, CrsC(CrsC::CS_Grid, CrsC::GD_Local, CrsC::HK_Orthometric));
    return grid;
}

SDI::PositionC GroundScaleC::ToGeodetic(const SDI::PositionC& position) const
{
    SDI::PositionC geodetic = position;
    m_converter.Convert(geodetic, CrsC(CrsC::CS_Geodetic, CrsC::GD_Local, CrsC::HK_Ellipsoidal));
    return geodetic;
}

GroundScaleC::ResultT GroundScaleC::CalculateScaleFactors()
{
    if (m_model.GetChoice(M::MI_SCALE_METHOD) != M::SM_Entered) {
        try {
            const ResultT result = CalculateFromPoint();
            return result.IsOk() ? CalculateGroundShift() : result;
        } catch (const CVT::ErrorC& error) {
            ClearFactors();
            return {.m_iConversionCode = error.GetCode()};
        }
    }
    // Where nobody has typed one, that of the other method stands there to be changed.
    const double scale =
        m_model.m_dTypedScale != 0.0 ? m_model.m_dTypedScale : m_model.GetReal(M::MI_GROUND_SCALE_FACTOR);
    if (!IsUsable(scale)) {
        return {.m_bUseless = true};
    }
    SetScale(scale);
    return CalculateGroundShift();
}

GroundScaleC::ResultT GroundScaleC::CalculateFromPoint()
{
    const bool isGrid = m_model.GetChoice(M::MI_COORD_TYPE) == M::CT_Grid;
    const M::ItemT first = isGrid ? M::MI_NORTHING : M::MI_LATITUDE;
    const M::ItemT second = isGrid ? M::MI_EASTING : M::MI_LONGITUDE;
    const M::ItemT height =
        m_model.GetChoice(M::MI_SCALE_METHOD) == M::SM_PointHeight ? M::MI_HEIGHT : M::MI_PROJECT_MEAN_HEIGHT;
    for (const M::ItemT item : {first, second, height}) {
        if (m_model.IsItemEmpty(item)) {
            ClearFactors();
            return {.m_iMissing = item};
        }
    }
    const SDI::PositionC point = MakePosition(
        isGrid ? CrsC::CS_Grid : CrsC::CS_Geodetic, m_model.GetReal(first), m_model.GetReal(second),
        m_model.GetReal(height), m_model.m_base.m_geoidModel.IsNull() ? CrsC::HK_Ellipsoidal : CrsC::HK_Orthometric);
    const SDI::PositionC grid = isGrid ? point : ToGrid(point);
    // Needed even for a geodetic point: with a geoid model its height is orthometric, and the
    // elevation factor wants the ellipsoidal one.
    const SDI::PositionC geodetic = ToGeodetic(point);
    // The pair that was not typed is filled in, so CalculateGroundShift finds grid coordinates
    // whichever kind was entered.
    m_model.SetReal(isGrid ? M::MI_LATITUDE : M::MI_NORTHING, (isGrid ? geodetic : grid).GetNorthing());
    m_model.SetReal(isGrid ? M::MI_LONGITUDE : M::MI_EASTING, (isGrid ? geodetic : grid).GetEasting());

    double projectionScale = 1.0;
    double convergence = 0.0;
    if (!m_converter.GetPointFactors(grid.GetNorthing(), grid.GetEasting(), projectionScale, convergence)) {
        throw CVT::ErrorC(CVT::ErrorC::ProjectionFailed, "no scale factor here");
    }
    const auto& ellipsoid = *m_system.GetEllipsoid();
    // For example, a projection scale of 0.9996 and an elevation factor of 0.999843 multiply to
    // 0.999443, whose reciprocal is a ground scale of 1.000557.
    const double scale =
        1.0 / (projectionScale * GetElevationFactor(ellipsoid.m_dSemiMajorAxis, ellipsoid.m_dFlattening,
                                                    geodetic.GetNorthing(), geodetic.GetHeight()));
    if (!IsUsable(scale)) {  // a height below the middle of the earth
        ClearFactors();
        return {.m_bUseless = true};
    }
    SetScale(scale);
    return {};
}

GroundScaleC::ResultT GroundScaleC::CalculateGroundShift()
{
    // Reset before the checks, so an early return does not leave the shift of an earlier
    // calculation behind.
    m_model.m_dEastingShift = m_model.m_dNorthingShift = 0.0;
    const double scale = m_model.m_dGroundScale;
    if (scale == 0.0) {
        return {.m_bUseless = true};
    }
    const bool isEntered = m_model.GetChoice(M::MI_SCALE_METHOD) == M::SM_Entered;
    if (!m_model.IsOn(isEntered ? M::MI_HOLD_LOCAL_SITE : M::MI_HOLD_SCALE_POINT)) {
        return {};
    }
    if (isEntered) {
        const bool isGrid = m_model.GetChoice(M::MI_SITE_COORD_TYPE) == M::CT_Grid;
        const M::ItemT first = isGrid ? M::MI_SITE_NORTHING : M::MI_SITE_LATITUDE;
        const M::ItemT second = isGrid ? M::MI_SITE_EASTING : M::MI_SITE_LONGITUDE;
        for (const M::ItemT item : {first, second}) {
            if (m_model.IsItemEmpty(item)) {
                return {.m_iMissing = item};
            }
        }
        try {
            // The shift is worked out in the plane, so the site is converted without a height.
            const SDI::PositionC site = MakePosition(isGrid ? CrsC::CS_Grid : CrsC::CS_Geodetic, m_model.GetReal(first),
                                                     m_model.GetReal(second), GMP::UNDEFINED, CrsC::HK_None);
            const SDI::PositionC other = isGrid ? ToGeodetic(site) : ToGrid(site);
            m_model.SetReal(isGrid ? M::MI_SITE_LATITUDE : M::MI_SITE_NORTHING, other.GetNorthing());
            m_model.SetReal(isGrid ? M::MI_SITE_LONGITUDE : M::MI_SITE_EASTING, other.GetEasting());
        } catch (const CVT::ErrorC& error) {
            return {.m_iConversionCode = error.GetCode()};
        }
    }
    const double easting = m_model.GetReal(isEntered ? M::MI_SITE_EASTING : M::MI_EASTING);
    const double northing = m_model.GetReal(isEntered ? M::MI_SITE_NORTHING : M::MI_NORTHING);
    // Solves scale · easting + shift = easting. At easting 500000 and scale 1.0005 the shift is
    // 500000 − 500250 = −250, and 500250 − 250 is 500000 again.
    m_model.m_dEastingShift = easting - scale * easting;
    m_model.m_dNorthingShift = northing - scale * northing;
    return {};
}

void GroundScaleC::SynchronizeFactors(int item)
{
    const double typed = m_model.GetReal(static_cast<M::ItemT>(item));
    if (GMP::IsNAN(typed)) {
        // ClearFactors empties only the items, so the stored scales are zeroed here;
        // CalculateGroundShift reports a scale of 0 as useless.
        m_model.m_dTypedScale = m_model.m_dGroundScale = 0.0;
        ClearFactors();
        return;
    }
    const double combined = item == M::MI_COMBINED_PPM_FACTOR ? typed + 1.0 : typed;
    switch (item) {
        case M::MI_GROUND_SCALE_FACTOR:
            SetScale(typed, item);
            break;
        case M::MI_GROUND_PPM_FACTOR:
            SetScale(typed + 1.0, item);
            break;
        default:
            // Combined values are the reciprocal: a typed combined ppm of −0.0005 means 0.9995 and
            // a scale of 1.0005003. A combined 0 gives scale 0 instead of a division by zero.
            SetScale(combined != 0.0 ? 1.0 / combined : 0.0, item);
    }
    m_model.m_dTypedScale = m_model.m_dGroundScale;
}

/// The typed item keeps what was typed.
void GroundScaleC::SetScale(double scale, int typedItem)
{
    m_model.m_dGroundScale = scale;
    // Zero has no reciprocal; the undefined number makes SetReal empty the combined scale item.
    const double combined = scale != 0.0 ? 1.0 / scale : GMP::UNDEFINED;
    for (const auto& [item, value] :
         {std::pair(M::MI_GROUND_PPM_FACTOR, scale - 1.0), std::pair(M::MI_GROUND_SCALE_FACTOR, scale),
          std::pair(M::MI_COMBINED_PPM_FACTOR, combined - 1.0), std::pair(M::MI_COMBINED_SCALE_FACTOR, combined)}) {
        if (item != typedItem) {
            m_model.SetReal(item, value);
        }
    }
}

void GroundScaleC::ClearFactors()
{
    for (const M::ItemT item :
         {M::MI_GROUND_SCALE_FACTOR, M::MI_GROUND_PPM_FACTOR, M::MI_COMBINED_SCALE_FACTOR, M::MI_COMBINED_PPM_FACTOR}) {
        m_model.SetItemEmpty(item);
    }
}

}  // namespace FSL
