/*
 * Runs the steps of a conversion on PROJ operations that are built from one coordinate system when
 * first needed and then kept. ToPlace brings coordinates to latitude, longitude and height in
 * their datum, ChangeDatum and ChangeHeightKind work on that place, and FromPlace is the reverse
 * of ToPlace for the target's kind. The correction model and the local transformation belong to
 * the local datum's grid alone and are undone in the opposite order to their application. Prepared
 * systems are shared through a small cache in Get, and one of them can be the active system.
 */
#include "CVT_PreparedSystem.h"

#include "API_File.h"
#include "CVT_Definition.h"
#include "CVT_Error.h"
#include "CVT_LocalTransformation.h"
#include "GMP_Undefined.h"

#include <algorithm>
#include <cmath>
#include <list>
#include <numeric>
#include <set>

namespace CVT {

namespace {

using SDI::CrsC;

constexpr double WGS84_AXIS = 6378137.0;
constexpr double WGS84_FLATTENING = 1.0 / 298.257223563;

/// Never destroyed: positions are still converted while libraries unload.
std::shared_ptr<const PreparedSystemC>& ActiveSystem()
{
    static auto& active = *new std::shared_ptr<const PreparedSystemC>;
    return active;
}

bool IsUsable(const TransformationC& datum)
{
    // One sum tests the parameters together: a NaN or an infinity in any of them leaves the sum
    // non-finite.
    double sum = datum.scale;
    for (const auto& parameters : {datum.rotation, datum.origin, datum.shift}) {
        sum = std::accumulate(parameters.begin(), parameters.end(), sum);
    }
    return datum.kind == TransformationC::TK_Helmert3D && datum.scale > 0.0 && std::isfinite(sum);
}

void CheckProjected(const ProjResultT& result)
{
    switch (result.m_iError) {
        case 0:
            return;
        // These two codes concern the position itself and have a message of their own in
        // ErrorC::GetMessageNumber, while the others point to the coordinate system.
        case PROJ_ERR_COORD_TRANSFM_INVALID_COORD:
        case PROJ_ERR_COORD_TRANSFM_OUTSIDE_PROJECTION_DOMAIN:
            throw ErrorC(ErrorC::OutsideProjection, "position outside the area of the projection");
        default:
            throw ErrorC(ErrorC::ProjectionFailed, "projection fails");
    }
}

void CheckDatum(const ProjResultT& result)
{
    if (result.m_iError != 0) {
        throw ErrorC(ErrorC::DatumFailed, "datum transformation fails");
    }
}

}  // namespace

std::shared_ptr<const PreparedSystemC> PreparedSystemC::Get(const CoordinateSystemC& system)
{
    constexpr size_t kept = 4;
    // Ordered by last use, newest first, so that the search from the back meets the longest unused
    // system first.
    static auto& latest = *new std::list<std::shared_ptr<const PreparedSystemC>>;

    const auto found =
        std::find_if(latest.begin(), latest.end(), [&](const auto& known) { return known->GetSystem() == system; });
    if (found != latest.end()) {
        latest.splice(latest.begin(), latest, found);
        return latest.front();
    }
    if (latest.size() >= kept) {
        // A count of 1 means that the list alone holds the system. If all are in use, none is
        // dropped and the list grows past four.
        const auto unused =
            std::find_if(latest.rbegin(), latest.rend(), [](const auto& known) { return known.use_count() == 1; });
        if (unused != latest.rend()) {
            // The base of a reverse iterator lies one element further on, so it is advanced once
            // to name the same element.
            latest.erase(std::next(unused).base());
        }
    }
    return latest.emplace_front(std::make_shared<const PreparedSystemC>(system));
}

const std::shared_ptr<const PreparedSystemC>& PreparedSystemC::GetActive()
{
    return ActiveSystem();
}

void PreparedSystemC::SetActive(std::shared_ptr<const PreparedSystemC> system)
{
    // Who changes the system for a while holds a pointer to the old one meanwhile.
    static auto& everActive = *new std::set<std::shared_ptr<const PreparedSystemC>>;
    // Inserted before the move below, which empties the argument. The extra owner also keeps Get
    // from dropping a system that was once active.
    everActive.insert(system);
    ActiveSystem() = std::move(system);
}

void PreparedSystemC::Require(int fromDatum, int fromSystem, int toDatum, int toSystem) const
{
    // Both ends are prepared here so that a defective system is reported before coordinates are
    // touched. The geoid and the correction model are prepared only when a position needs them.
    const auto requireEnd = [this](int datum, int system) {
        if (datum != CrsC::GD_WGS84 && datum != CrsC::GD_Local) {
            throw ErrorC(ErrorC::DatumFailed, "unknown datum");
        }
        switch (system) {
            case CrsC::CS_Cartesian:
                GetCartesian(datum);
                break;
            case CrsC::CS_Geodetic:
                break;
            case CrsC::CS_Grid:
                GetProjection(datum);
                if (datum == CrsC::GD_Local) {
                    // Called only for its exception when the local transformation cannot be
                    // applied.
                    LocalScale(m_system.GetLocalTransformation());
                }
                break;
            default:
                throw ErrorC(ErrorC::DatumFailed, "unknown kind of coordinates");
        }
    };
    requireEnd(fromDatum, fromSystem);
    requireEnd(toDatum, toSystem);
    // Without a transformation the datums count as equal and ChangeDatum merely relabels the
    // place, so no part is needed.
    if (fromDatum != toDatum && HasDatumTransformation()) {
        GetPart(PA_Datum);
    }
}

PlaceT PreparedSystemC::ToPlace(const CrsC& crs, const SDI::CoordinatePointC& coordinates) const
{
    PlaceT place{.m_iDatum = crs.GetDatumKind()};
    if (crs.GetHeightKind() != CrsC::HK_None && !GMP::IsNAN(coordinates.GetHeight())) {
        place.m_dHeight = coordinates.GetHeight();
        place.m_iHeightKind = crs.GetHeightKind();
    }
    double first = coordinates.GetNorthing();
    double second = coordinates.GetEasting();

    if (crs.GetSystemKind() == CrsC::CS_Geodetic) {
        place.m_dLatitude = first;
        place.m_dLongitude = second;
    } else if (crs.GetSystemKind() == CrsC::CS_Cartesian) {
        // For Cartesian coordinates the northing slot holds X and the easting slot Y. The height
        // that comes back is above the ellipsoid, whatever kind the reference named.
        const auto result = GetCartesian(place.m_iDatum).Run(PJ_INV, first, second, coordinates.GetHeight());
        CheckDatum(result);
        place.m_dLatitude = result.m_coordinates.lpz.phi;
        place.m_dLongitude = result.m_coordinates.lpz.lam;
        place.m_dHeight = result.m_coordinates.lpz.z;
        place.m_iHeightKind = CrsC::HK_Ellipsoidal;
    } else {
        if (place.m_iDatum == CrsC::GD_Local) {
            // The height plane is defined on the job's grid, so it is evaluated before
            // FromLocalGrid overwrites first and second.
            place.m_dHeight -= LocalHeightShift(m_system.GetLocalTransformation(), first, second);
            FromLocalGrid(m_system.GetLocalTransformation(), first, second);
        }
        // PROJ takes easting before northing and longitude before latitude, the reverse of the
        // order in CoordinatePointC.
        const auto result = GetProjection(place.m_iDatum).Run(PJ_INV, second, first);
        CheckProjected(result);
        place.m_dLatitude = result.m_coordinates.lp.phi;
        place.m_dLongitude = result.m_coordinates.lp.lam;
        // The correction is applied to latitude and longitude ahead of the projection, so on the
        // way back it comes off last.
        Correct(place, PJ_INV);
    }
    return place;
}

SDI::CoordinatePointC PreparedSystemC::FromPlace(int systemKind, const PlaceT& place) const
{
    const double height = place.m_iHeightKind == CrsC::HK_None ? GMP::UNDEFINED : place.m_dHeight;
    if (systemKind == CrsC::CS_Geodetic) {
        return {place.m_dLatitude, place.m_dLongitude, height};
    }
    if (systemKind == CrsC::CS_Cartesian) {
        // ChangeHeightKind leaves another kind here if there was no height or no geoid value.
        if (place.m_iHeightKind != CrsC::HK_Ellipsoidal) {
            throw ErrorC(ErrorC::DatumFailed, "no ellipsoidal height for Cartesian coordinates");
        }
        const auto result =
            GetCartesian(place.m_iDatum).Run(PJ_FWD, place.m_dLongitude, place.m_dLatitude, place.m_dHeight);
        CheckDatum(result);
        return {result.m_coordinates.xyz.x, result.m_coordinates.xyz.y, result.m_coordinates.xyz.z};
    }

    PlaceT corrected = place;
    Correct(corrected, PJ_FWD);
    const auto result = GetProjection(place.m_iDatum).Run(PJ_FWD, corrected.m_dLongitude, corrected.m_dLatitude);
    CheckProjected(result);
    double northing = result.m_coordinates.xy.y;
    double easting = result.m_coordinates.xy.x;
    if (place.m_iDatum != CrsC::GD_Local) {
        return {northing, easting, height};
    }
    ToLocalGrid(m_system.GetLocalTransformation(), northing, easting);
    return {northing, easting, height + LocalHeightShift(m_system.GetLocalTransformation(), northing, easting)};
}

void PreparedSystemC::ChangeDatum(PlaceT& place, int datum) const
{
    if (place.m_iDatum != datum && HasDatumTransformation()) {
        // An orthometric height is the same in every datum; the plan wants it above the ellipsoid.
        const double height = place.m_iHeightKind == CrsC::HK_Orthometric
                                  ? place.m_dHeight + GetSeparation(place).value_or(0.0)
                                  : place.m_dHeight;
        // The pipeline runs from WGS84 to the local datum, hence forward only for a local target.
        const auto result = GetPart(PA_Datum).Run(datum == CrsC::GD_Local ? PJ_FWD : PJ_INV, place.m_dLongitude,
                                                  place.m_dLatitude, height);
        CheckDatum(result);
        place.m_dLongitude = result.m_coordinates.lpz.lam;
        place.m_dLatitude = result.m_coordinates.lpz.phi;
        // An orthometric height keeps its value; the one above the ellipsoid served only to place
        // the point.
        if (place.m_iHeightKind == CrsC::HK_Ellipsoidal) {
            place.m_dHeight = result.m_coordinates.lpz.z;
        }
    }
    place.m_iDatum = datum;
}

void PreparedSystemC::ChangeHeightKind(PlaceT& place, int heightKind) const
{
    if (place.m_iHeightKind == heightKind || place.m_iHeightKind == CrsC::HK_None || heightKind == CrsC::HK_None) {
        return;
    }
    // With a separation of 45 m, 145 m above the ellipsoid become 100 m orthometric. Without a
    // geoid model both value and kind stay as they are, so callers must read m_iHeightKind
    // afterwards.
    if (const auto separation = GetSeparation(place)) {
        place.m_dHeight += heightKind == CrsC::HK_Ellipsoidal ? *separation : -*separation;
        place.m_iHeightKind = heightKind;
    } else if (heightKind == CrsC::HK_Orthometric && m_system.GetGeoidModel() != nullptr) {
        // Beyond the edge of the model: among heights from the geoid nobody would notice one that is 50 m off.
        place.m_iHeightKind = CrsC::HK_None;
    }
}

std::optional<double> PreparedSystemC::GetSeparation(const PlaceT& place) const
{
    if (m_system.GetGeoidModel() == nullptr) {
        return std::nullopt;
    }
    // The height is taken as ellipsoidal at first, which is right for heights of that kind and a
    // first approximation for orthometric ones.
    const auto separation = GetSeparation(place, place.m_dHeight);
    if (!separation || place.m_iHeightKind != CrsC::HK_Orthometric) {
        return separation;
    }
    // The first was for a place as far below as the ellipsoid is; a datum's scale makes that a millimetre.
    return GetSeparation(place, place.m_dHeight + *separation);
}

std::optional<double> PreparedSystemC::GetSeparation(const PlaceT& place, double ellipsoidalHeight) const
{
    PlaceT onGeoid = place;
    onGeoid.m_dHeight = ellipsoidalHeight;
    // ChangeDatum would call GetSeparation again for an orthometric height, so setting this kind
    // is what ends the recursion.
    onGeoid.m_iHeightKind = CrsC::HK_Ellipsoidal;
    ChangeDatum(onGeoid, m_system.GetGeoidModel()->m_iDatumKind == CrsC::GD_WGS84 ? CrsC::GD_WGS84 : CrsC::GD_Local);

    const auto result = GetPart(PA_Geoid).Run(PJ_FWD, onGeoid.m_dLongitude, onGeoid.m_dLatitude);
    if (result.m_iError != 0) {
        return std::nullopt;
    }
    // The model's value refers to the ellipsoid of its own datum, so the difference between the
    // two ellipsoidal heights is added. With 150 m here, 110 m in the model's datum and a model
    // value of 5 m the result is 45 m: both 150 - 45 and 110 - 5 give 105 m.
    return ellipsoidalHeight - onGeoid.m_dHeight + result.m_coordinates.lpz.z;
}

FactorsT PreparedSystemC::GetFactors(const PlaceT& place) const
{
    const PJ_FACTORS factors = GetProjection(place.m_iDatum).GetFactors(place.m_dLongitude, place.m_dLatitude);
    // Written as a negation so that NaN is refused too.
    if (!(factors.areal_scale > 0.0)) {
        throw ErrorC(ErrorC::ProjectionFailed, "projection has no scale here");
    }
    // The root of the areal scale is the linear scale of a conformal projection, and otherwise the
    // geometric mean of the largest and the smallest: 0.99920016 gives 0.9996.
    FactorsT result{std::sqrt(factors.areal_scale), factors.meridian_convergence};
    if (place.m_iDatum == CrsC::GD_Local) {
        result.m_dScale *= LocalScale(m_system.GetLocalTransformation());
        // ToLocalGrid adds its angle to every azimuth, so for a positive angle the job's north
        // axis lies that much anticlockwise of the projection's.
        result.m_dConvergence -= LocalAngle(m_system.GetLocalTransformation());
    }
    return result;
}

const ProjOperationC& PreparedSystemC::GetPart(PartT part) const
{
    auto& operation = m_parts[part];
    // If Define or Create fails, the slot stays empty and the next call tries again.
    if (!operation) {
        const auto [definition, failureCode] = Define(part);
        operation = ProjOperationC::Create(m_context, definition);
        if (!operation) {
            throw ErrorC(failureCode, "unusable part of the coordinate system: " + definition);
        }
    }
    return *operation;
}

const ProjOperationC& PreparedSystemC::GetCartesian(int datum) const
{
    return GetPart(datum == CrsC::GD_WGS84 ? PA_CartesianWgs84 : PA_Cartesian);
}

const ProjOperationC& PreparedSystemC::GetProjection(int datum) const
{
    // Positions on WGS84 use the same projection parameters, but on the WGS84 ellipsoid.
    return GetPart(datum == CrsC::GD_WGS84 ? PA_ProjectionWgs84 : PA_Projection);
}

std::pair<std::string, int> PreparedSystemC::Define(PartT part) const
{
    const CoordinateSystemC::EllipsoidT wgs84{{}, WGS84_AXIS, WGS84_FLATTENING};
    switch (part) {
        case PA_Datum:
            // The pointer is not tested here: Require and ChangeDatum ask HasDatumTransformation
            // first, just as GetSeparation and Correct look for their model before they ask for
            // its part.
            if (!IsUsable(*m_system.GetDatumTransformation())) {
                throw ErrorC(ErrorC::DatumParameters, "datum transformation without usable parameters");
            }
            return {DatumDefinition(*m_system.GetDatumTransformation(), GetEllipsoid()), ErrorC::DatumParameters};
        case PA_Cartesian:
            return {"+proj=cart" + EllipsoidDefinition(GetEllipsoid()), ErrorC::IncompleteSystem};
        case PA_CartesianWgs84:
            return {"+proj=cart" + EllipsoidDefinition(wgs84), ErrorC::IncompleteSystem};
        case PA_Projection:
            return {DefineProjection(GetEllipsoid()), ErrorC::ProjectionFailed};
        case PA_ProjectionWgs84:
            return {DefineProjection(wgs84), ErrorC::ProjectionFailed};
        case PA_Geoid: {
            const auto path = API::ToSystemPath(m_system.GetGeoidModel()->m_strPath);
            if (!std::filesystem::exists(path)) {
                throw ErrorC(ErrorC::GeoidFileMissing, "no geoid file " + path.string());
            }
            // The name given to SetFile must equal the one after +grids= below.
            m_context.SetFile("geoid", path);
            // PROJ's default multiplier is -1; with 1 the forward run adds the grid value instead
            // of taking it off.
            return {"+proj=vgridshift +multiplier=1 +grids=geoid", ErrorC::GeoidUnusable};
        }
        default:
            m_context.SetFile("correction", API::ToSystemPath(m_system.GetCscsModel()->m_strPath));
            return {"+proj=hgridshift +grids=correction", ErrorC::CorrectionUnusable};
    }
}

std::string PreparedSystemC::DefineProjection(const CoordinateSystemC::EllipsoidT& ellipsoid) const
{
    const ProjectionC* projection = m_system.GetProjection();
    if (projection == nullptr || projection->kind == ProjectionC::PK_None) {
        throw ErrorC(ErrorC::IncompleteSystem, "coordinate system without projection");
    }
    const auto definition = ProjectionDefinition(*projection, ellipsoid);
    if (!definition) {
        throw ErrorC(ErrorC::UnsupportedProjection, "projection of a kind that is not supported");
    }
    return *definition;
}

const CoordinateSystemC::EllipsoidT& PreparedSystemC::GetEllipsoid() const
{
    if (m_system.GetEllipsoid() == nullptr) {
        throw ErrorC(ErrorC::IncompleteSystem, "coordinate system without ellipsoid");
    }
    return *m_system.GetEllipsoid();
}

bool PreparedSystemC::HasDatumTransformation() const
{
    const TransformationC* transformation = m_system.GetDatumTransformation();
    return transformation != nullptr && transformation->kind != TransformationC::TK_None;
}

void PreparedSystemC::Correct(PlaceT& place, PJ_DIRECTION direction) const
{
    if (m_system.GetCscsModel() == nullptr || place.m_iDatum != CrsC::GD_Local) {
        return;
    }
    const auto result = GetPart(PA_Correction).Run(direction, place.m_dLongitude, place.m_dLatitude);
    // Going on would give uncorrected coordinates that look like corrected ones.
    if (result.m_iError != 0) {
        throw ErrorC(ErrorC::OutsideCorrection, "position outside the correction model");
    }
    place.m_dLongitude = result.m_coordinates.lp.lam;
    place.m_dLatitude = result.m_coordinates.lp.phi;
}

}  // namespace CVT
