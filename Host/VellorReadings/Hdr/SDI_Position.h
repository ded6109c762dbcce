#pragma once

#include "API_Export.h"
#include "GMP_Undefined.h"

#include <array>

namespace SDI {

/// Three coordinates and nothing else: northing, easting, height; latitude, longitude, height; or X, Y, Z.
class VELLOR_EXPORT CoordinatePointC {
public:
    CoordinatePointC() = default;
    CoordinatePointC(double northing, double easting, double height)
        : m_dNorthing(northing), m_dEasting(easting), m_dHeight(height)
    {
    }

    double GetNorthing() const { return m_dNorthing; }
    void SetNorthing(double northing) { m_dNorthing = northing; }
    double GetEasting() const { return m_dEasting; }
    void SetEasting(double easting) { m_dEasting = easting; }
    double GetHeight() const { return m_dHeight; }
    void SetHeight(double height) { m_dHeight = height; }

    /// No plan coordinates.
    bool IsEmpty() const { return GMP::IsNAN(m_dNorthing) || GMP::IsNAN(m_dEasting); }
    /// Exact; undefined equals undefined.
    bool operator==(const CoordinatePointC& other) const;

private:
    double m_dNorthing = GMP::UNDEFINED;
    double m_dEasting = GMP::UNDEFINED;
    double m_dHeight = GMP::UNDEFINED;
};

/// Coordinate reference of a position. A job's grid position is (3, 1, 2), a height alone (4, 1, 2).
class VELLOR_EXPORT CrsC {
public:
    enum SystemKindT { CS_None = 0, CS_Cartesian = 1, CS_Geodetic = 2, CS_Grid = 3, CS_Vertical = 4 };
    enum DatumKindT { GD_WGS84 = 0, GD_Local = 1, GD_Local2 = 2 };
    enum HeightKindT { HK_None = 0, HK_Ellipsoidal = 1, HK_Orthometric = 2 };

    CrsC(int systemKind = CS_None, int datumKind = GD_WGS84, int heightKind = HK_None)
        : m_iSystemKind(systemKind), m_iDatumKind(datumKind), m_iHeightKind(heightKind)
    {
    }
    bool operator==(const CrsC&) const = default;

    int GetSystemKind() const { return m_iSystemKind; }
    void SetSystemKind(int kind) { m_iSystemKind = kind; }
    int GetDatumKind() const { return m_iDatumKind; }
    void SetDatumKind(int kind) { m_iDatumKind = kind; }
    int GetHeightKind() const { return m_iHeightKind; }
    void SetHeightKind(int kind) { m_iHeightKind = kind; }

private:
    int m_iSystemKind;
    int m_iDatumKind;
    int m_iHeightKind;
};

/// Covariance of a position, square metres, in the order NN, NE, EE, NH, EH, HH; of a Cartesian one EE, EN, NN, EH, NH,
/// HH. A value counts only with its flag. Standard deviation = factor × √variance.
class VELLOR_EXPORT QualityC {
public:
    enum FlagT { QF_Plan = 1, QF_Mixed = 2, QF_Height = 4 };

    QualityC() = default;
    QualityC(const double covariance[6], double factor, unsigned flags);

    double GetVariance(int index) const { return m_variances[static_cast<std::size_t>(index)]; }
    void SetVariance(int index, double variance) { m_variances[static_cast<std::size_t>(index)] = variance; }
    unsigned GetFlags() const { return m_uFlags; }
    void SetFlags(unsigned flags) { m_uFlags = flags; }
    double GetFactor() const { return m_dFactor; }
    void SetFactor(double factor) { m_dFactor = factor; }

    /// √|variance| and its square, without the factor.
    double GetSigma(int index) const;
    void SetSigma(int index, double sigma) { SetVariance(index, sigma * sigma); }

private:
    std::array<double, 6> m_variances{};
    double m_dFactor = 1.0;
    unsigned m_uFlags = 0;
};

/// A position as a job stores it: coordinates, what they mean, where they come from, how good they are. A new one is
/// empty.
class VELLOR_EXPORT PositionC {
public:
    enum CoordinateClassT {
        CC_Unset = 0,
        CC_Control = 15,
        CC_Adjusted = 20,
        CC_Reference = 25,
        CC_Averaged = 30,
        CC_Measured = 35,
        CC_Navigated = 40,
        CC_Estimated = 45,
        CC_None = 50,  ///< no coordinates of its own
    };
    /// Bits of the classes, for queries.
    enum CoordinateClassFlagT {
        CCF_Control = 2,
        CCF_Adjusted = 4,
        CCF_Reference = 8,
        CCF_Averaged = 16,
        CCF_Measured = 32,
        CCF_Navigated = 64,
        CCF_Estimated = 128,
        CCF_None = 256,
    };
    /// Also the solution kind of a GNSS position.
    enum CoordinateSubClassT {
        CSC_None = 0,
        CSC_OPT = 1,
        CSC_GpsCode = 2,
        CSC_GpsFloat = 3,
        CSC_GpsPhase = 4,
        CSC_Level = 5,
        CSC_GpsHiddenPoint = 6,
        CSC_CoordGeom = 7,
        CSC_HeightOnly = 8,
        CSC_PositionOnly = 9,
        CSC_PositionAndHeight = 10,
        CSC_GpsXrtk = 11,
        CSC_PppConverging = 12,
        CSC_PppConverged = 13,
        CSC_OptHiddenPoint = 14,
    };
    enum InstrumentGroupT { IG_None = 0, IG_OPT = 1, IG_Level = 2, IG_GNSS = 3, IG_Office = 4 };
    /// Where coordinates come from, plan and height each for itself. The numbers are stored.
    enum CoordinateSourceT {
        CSRC_Null = 0,
        CSRC_StakedOut = 10,     ///< as staked out, by all stakeout screens
        CSRC_GnssCode = 50,      ///< receiver, by Quarrant
        CSRC_GnssPhase = 51,     ///< receiver, by Quarrant
        CSRC_Gnss = 52,          ///< receiver, by Tessellon
        CSRC_TotalStation = 80,  ///< by Farwatch, Girderon, Plumbright, Quarrant and Tessellon
        CSRC_FirstOfSetups = 90,
        CSRC_FreeStation = 91,  ///< by the resection
        CSRC_Helmert = 96,      ///< by the resection
        CSRC_LastOfSetups = 98,
        CSRC_PointSurvey = 100,  ///< total station, by the host's point survey and Occlusio
        /// Measured by Pulse, Tallybook and Ductwork; worked out by Farwatch (means), Girderon (centres), Heightrun
        /// (levelled) and Tessellon; sent to Quarrant by the office.
        CSRC_Application = 130,
        CSRC_Typed = 140,  ///< by Farwatch and Heightrun
    };

    int GetCoordinateClass() const { return m_iClass; }
    void SetCoordinateClass(int coordinateClass) { m_iClass = coordinateClass; }
    int GetCoordinateSubClass() const { return m_iSubClass; }
    void SetCoordinateSubClass(int subClass) { m_iSubClass = subClass; }
    int GetInstrumentGroup() const { return m_iInstrumentGroup; }
    void SetInstrumentGroup(int group) { m_iInstrumentGroup = group; }
    int GetCoordinateSourcePos() const { return m_iSourcePos; }
    void SetCoordinateSourcePos(int source) { m_iSourcePos = source; }
    int GetCoordinateSourceHgt() const { return m_iSourceHgt; }
    void SetCoordinateSourceHgt(int source) { m_iSourceHgt = source; }

    CrsC& GetCRS() { return m_crs; }
    const CrsC& GetCRS() const { return m_crs; }
    void SetCRS(const CrsC& crs) { m_crs = crs; }
    QualityC& GetQuality() { return m_quality; }
    const QualityC& GetQuality() const { return m_quality; }
    void SetQuality(const QualityC& quality) { m_quality = quality; }

    CoordinatePointC GetCoordinates() const { return m_coordinates; }
    void SetCoordinates(const CoordinatePointC& coordinates) { m_coordinates = coordinates; }
    double GetNorthing() const { return m_coordinates.GetNorthing(); }
    void SetNorthing(double northing) { m_coordinates.SetNorthing(northing); }
    double GetEasting() const { return m_coordinates.GetEasting(); }
    void SetEasting(double easting) { m_coordinates.SetEasting(easting); }
    double GetHeight() const { return m_coordinates.GetHeight(); }
    /// The height kind stays; a missing one becomes orthometric.
    void SetHeight(double height);
    /// Kind 0 = no height.
    void SetHeight(double height, int heightKind);

    /// 0 no coordinates, 1 height only, 2 plan, 3 both. A height without a kind does not count.
    int GetNumOfDimensions() const;
    bool IsEmpty() const { return GetNumOfDimensions() == 0; }

    enum QualityKindT { QK_Height = 1, QK_Plan = 2, QK_Space = 3 };
    enum AxisT { AX_Easting = 1, AX_Northing = 2, AX_Height = 3 };
    /// Root of the summed variances, with the factor. False without the flags.
    bool GetCoordinateQuality(int kind, double& metres) const;
    bool GetSigma(int axis, double& metres) const;

    /// Coordinates and dimensions only, exact: class, time and quality do not matter.
    bool operator==(const PositionC& other) const;
    /// 14 when equal within the tolerances, else 0.
    int Compare(const PositionC& other, double planTolerance, double heightTolerance) const;

private:
    int m_iClass = CC_Unset;
    int m_iSubClass = CSC_None;
    int m_iInstrumentGroup = IG_None;
    int m_iSourcePos = CSRC_Null;
    int m_iSourceHgt = CSRC_Null;
    CrsC m_crs;
    QualityC m_quality;
    CoordinatePointC m_coordinates;
};

/// Between two positions of one coordinate system, in metres also for latitudes and longitudes; undefined when one has
/// no plan coordinates.
VELLOR_EXPORT double GetPlanDistance(const PositionC& one, const PositionC& other);
/// The same or the difference in height, whichever is more: two points above each other aren't one.
VELLOR_EXPORT double GetSeparation(const PositionC& one, const PositionC& other);

}  // namespace SDI
