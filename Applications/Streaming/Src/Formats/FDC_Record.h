#pragma once

#include "SDI_OPTMeasData.h"
#include "SDI_Position.h"

#include <array>
#include <optional>
#include <string>

namespace FDC {

/// The settings of the user that show in a record, numbered as in UTL::UtilitySettingsC.
struct UnitsT {
    int m_iAngleUnit = 0;
    int m_iDistanceUnit = 0;
    int m_iDistanceDecimals = 3;
    int m_iTimeFormat = 0;
    int m_iDateFormat = 0;

    static UnitsT OfUser();
};

struct GeodeticT {
    double m_dLatitude;  ///< radians
    double m_dLongitude;
    double m_dSeparation;  ///< metres, 0 without a geoid
};

/// All that a record may tell.
struct RecordT {
    std::string m_strPointId;
    SDI::OPTMeasDataC m_measurement;  ///< with the time at which it was taken
    SDI::PositionC m_position;        ///< in the job's system
    std::optional<GeodeticT> m_geodetic;
    std::array<double, 4> m_ppm{};  ///< scale corrections
    unsigned m_uCounter = 1;
    UnitsT m_units;
};

/// Stored in the settings. A new one is also needed in HasCoordinates, IsNmea, FormatRecord and the list of the
/// settings (FDC_ConfigGui.cpp).
enum RecordFormatT : unsigned {
    RF_ReplyA = 1,
    RF_WordsAll = 2,
    RF_WordsMeasurementsLong = 3,
    RF_WordsCoordinatesLong = 4,
    RF_NorthEast = 5,
    RF_EastNorth = 6,
    RF_Gga = 7,
    RF_GgaGrid = 8,
    RF_WordsAngles = 9,
    RF_WordsAnglesLong = 10,
    RF_NorthEastStamp = 11,
    RF_EastNorthStamp = 12,
    RF_ReplyB = 13,
    RF_NorthEastAll = 14,
    RF_EastNorthAll = 15,
    RF_SimradNorthEast = 16,
    RF_SimradNorthEastCs = 17,
    RF_SimradXY = 18,
    RF_SimradXYCs = 19,
};

/// The format tells where the point lies.
bool HasCoordinates(unsigned format);

/// Other devices read more into these than the records keep.
bool IsNmea(unsigned format);

/// One line with CR LF at its end. A number without a format gives the point id and the reflector height.
std::string FormatRecord(unsigned format, const RecordT& record);

}  // namespace FDC
