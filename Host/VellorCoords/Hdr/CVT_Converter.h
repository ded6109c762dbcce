#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "CVT_CoordinateSystem.h"
#include "CVT_Error.h"
#include "SDI_Position.h"

#include <memory>

namespace CVT {

class PreparedSystemC;

/// Converts positions between WGS84, the local datum and the job's grid. Cheap to make, also for one position.
class VELLOR_EXPORT ConverterC {
public:
    /// With the active system, as it is now.
    ConverterC();
    explicit ConverterC(const CoordinateSystemC& system);
    ~ConverterC();

    void SetCoordinateSystem(const CoordinateSystemC& system);

    /// Converts in place from what the position says of itself. Same system and datum: nothing changes. False for an
    /// empty position; a height alone passes when orthometric, to grid or vertical. Whatever else fails throws ErrorC.
    bool Convert(SDI::PositionC& position, const SDI::CrsC& target = SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local,
                                                                               SDI::CrsC::HK_Orthometric)) const;

    /// Heights of a position in place; false, unchanged, without a geoid model or outside it.
    bool ToOrthometric(SDI::PositionC& position) const;
    bool ToEllipsoidal(SDI::PositionC& position) const;

    /// Ellipsoidal minus orthometric height.
    bool GetGeoidSeparation(const SDI::PositionC& position, double& metres) const;

    /// Grid length / ellipsoid length, and the azimuth of grid north: grid bearing = azimuth − convergence.
    bool GetPointFactors(double northing, double easting, double& scale, double& convergence) const;

    /// Datum and system kinds as in SDI::CrsC.
    bool CanConvert(int fromDatum, int fromSystem, int toDatum, int toSystem) const;

    /// 0 the system, 1 datum transformation, 2 projection, 3 geoid model; empty when missing.
    StringC GetPartName(int part) const;

private:
    bool ChangeHeight(SDI::PositionC& position, int heightKind) const;

    std::shared_ptr<const PreparedSystemC> m_pSystem;  ///< null without a coordinate system
};

}  // namespace CVT
