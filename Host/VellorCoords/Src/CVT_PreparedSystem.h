#pragma once

#include "CVT_CoordinateSystem.h"
#include "CVT_ProjOperation.h"
#include "SDI_Position.h"

#include <array>
#include <memory>
#include <optional>

namespace CVT {

/// Place on the ellipsoid of a datum; radians. Without a height its kind is HK_None.
struct PlaceT {
    int m_iDatum = SDI::CrsC::GD_WGS84;
    double m_dLatitude = 0.0;
    double m_dLongitude = 0.0;
    double m_dHeight = 0.0;
    int m_iHeightKind = SDI::CrsC::HK_None;
};

struct FactorsT {
    double m_dScale;
    double m_dConvergence;  ///< azimuth of grid north
};

/// A coordinate system with its projection library objects, which are made when first needed: making one takes as
/// long as converting hundreds of points. Operations throw ErrorC.
class PreparedSystemC {
public:
    /// Shared with everybody who asked for an equal system lately.
    static std::shared_ptr<const PreparedSystemC> Get(const CoordinateSystemC& system);
    static const std::shared_ptr<const PreparedSystemC>& GetActive();
    static void SetActive(std::shared_ptr<const PreparedSystemC> system);

    explicit PreparedSystemC(const CoordinateSystemC& system) : m_system(system) {}

    const CoordinateSystemC& GetSystem() const { return m_system; }

    /// Throws when the system lacks what a conversion between these needs.
    void Require(int fromDatum, int fromSystem, int toDatum, int toSystem) const;

    /// Coordinates in the order of positions: northing, easting, height; latitude, longitude, height; or X, Y, Z.
    PlaceT ToPlace(const SDI::CrsC& crs, const SDI::CoordinatePointC& coordinates) const;
    SDI::CoordinatePointC FromPlace(int systemKind, const PlaceT& place) const;

    void ChangeDatum(PlaceT& place, int datum) const;
    /// Leaves the height as it is where the geoid is not known.
    void ChangeHeightKind(PlaceT& place, int heightKind) const;
    /// Ellipsoidal minus orthometric height; nothing without a geoid model or outside it.
    std::optional<double> GetSeparation(const PlaceT& place) const;

    /// Of the grid on the place's datum.
    FactorsT GetFactors(const PlaceT& place) const;

private:
    enum PartT {
        PA_Datum,
        PA_Cartesian,
        PA_CartesianWgs84,
        PA_Projection,
        PA_ProjectionWgs84,
        PA_Geoid,
        PA_Correction,
        PA_Count,
    };

    const ProjOperationC& GetPart(PartT part) const;
    const ProjOperationC& GetCartesian(int datum) const;
    const ProjOperationC& GetProjection(int datum) const;
    /// Text for the library, and what to throw when it refuses it.
    std::pair<std::string, int> Define(PartT part) const;
    std::string DefineProjection(const CoordinateSystemC::EllipsoidT& ellipsoid) const;
    const CoordinateSystemC::EllipsoidT& GetEllipsoid() const;
    bool HasDatumTransformation() const;

    std::optional<double> GetSeparation(const PlaceT& place, double ellipsoidalHeight) const;
    /// To the corrected latitude and longitude that are projected, or back.
    void Correct(PlaceT& place, PJ_DIRECTION direction) const;

    CoordinateSystemC m_system;
    mutable ProjContextC m_context;
    mutable std::array<std::optional<ProjOperationC>, PA_Count> m_parts;
};

}  // namespace CVT
