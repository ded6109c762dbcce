/*
 * Lists a job's GNSS points and writes the GNSS part of a LandXML survey: receivers, reference
 * station and rover setups, and the vectors between them. Elements refer to each other by ids made
 * of a prefix and a database id, so an id and its references must be formed alike. Positions and
 * vectors are converted to WGS84 before their element is opened, and a failed conversion returns
 * at that point, which keeps Start and End paired.
 */
#include "EXPT_LxmlSurveyWriter.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbInstrument.h"
#include "SDI_GpsMeasData.h"

namespace EXPT {
namespace {

using SDI::CrsC;

// Shared by the id of a reference station's GPSSetup and by setupID_A of a vector; changing one
// use alone would break the link.
constexpr char STATION_PREFIX[] = "RefStationId-";
constexpr char SETUP_PREFIX[] = "GPSSetupID_";

}  // namespace

// The status is a set of flags, so the deleted bit is tested with a mask; a point with other flags
// set is still returned.
std::vector<ODM::DbTechnicalPointRefC> FindGnssPoints(ODM::DbDatabaseC* job)
{
    std::vector<ODM::DbTechnicalPointRefC> points;
    for (auto record = ODM::DbTechnicalPointExtentC(job).Query(); !record.IsAtEnd(); record.Next()) {
        const ODM::DbTechnicalPointRefC point = record.Get();
        if (point->HasGnssData() && (point->GetStatus() & ODM::DbTechnicalPointC::TS_LogDeleted) == 0) {
            points.push_back(point);
        }
    }
    return points;
}

void LxmlSurveyWriterC::WriteTagEquipmentGps(const ODM::DbInstrumentRefC& receiver)
{
    m_xml.Start("Equipment");
    m_xml.Start("GPSReceiverDetails")
        .Add("id", "GPS_" + std::to_string(receiver->GetUniqueId()))
        .Add("manufacturer", MAKER)
        .Add("model", receiver->GetName())
        .Add("serialNumber", receiver->GetSerialNumber())
        .End();
    m_xml.End();
}

// The id is written as given. For a rover setup to refer to it, it must read GPS_ followed by the
// number passed as receiverId.
void LxmlSurveyWriterC::WriteTagEquipmentGpsUnknown(const char* id)
{
    m_xml.Start("Equipment");
    m_xml.Start("GPSReceiverDetails").Add("id", id).Add("manufacturer", MAKER).End();
    m_xml.End();
}

void LxmlSurveyWriterC::WriteTagGPSSetup(const ODM::DbGpsReferenceStationRefC& station)
{
    const ODM::DbTechnicalPointRefC point = station->GetTechnicalPoint();
    m_xml.Start("GPSSetup")
        .Add("id", STATION_PREFIX + std::to_string(station->GetUniqueId()))
        .Add("antennaHeight", FormatValue(station->GetAntennaHeight(), VK_Length))
        .Add("stationName", point->GetName());
    WriteTagGPSPosition(point, false);
    m_xml.End();
}

// Expects a point with GNSS data, as FindGnssPoints returns, and a receiverId for which an
// Equipment element carries GPS_ plus that number.
void LxmlSurveyWriterC::WriteTagGPSRoverSetup(const ODM::DbTechnicalPointRefC& point, unsigned receiverId)
{
    SDI::GpsMeasDataC data;
    point->GetGnssData(data);
    m_xml.Start("GPSSetup")
        .Add("id", SETUP_PREFIX + std::to_string(point->GetUniqueId()))
        .Add("GPSReceiverDetailsID", "GPS_" + std::to_string(receiverId))
        .Add("antennaHeight", FormatValue(data.GetAntenna().GetHeight(), VK_Length))
        .Add("stationName", point->GetName());
    WriteTagGPSPosition(point, true);
    m_xml.End();
}

void LxmlSurveyWriterC::WriteTagGPSPosition(const ODM::DbTechnicalPointRefC& record, bool withQuality)
{
    const PointDataC& point = m_model.GetPoint(record);
    const auto position = ConvertPosition(point.m_stored, {CrsC::CS_Geodetic, CrsC::GD_WGS84, CrsC::HK_Ellipsoidal});
    // A setup whose point cannot be converted is still written, but without a GPSPosition.
    if (!position) {
        return;
    }
    // In a geodetic position the northing holds the latitude and the easting the longitude.
    m_xml.Start("GPSPosition")
        .Add("pntRef", point.m_strReference)
        .Add("wgsLatitude", FormatValue(position->GetNorthing(), VK_LatLong))
        .Add("wgsLongitude", FormatValue(position->GetEasting(), VK_LatLong))
        .Add("wgsHeight", FormatValue(position->GetHeight(), VK_Length));
    WriteTagPoint("TargetPoint", record);
    if (withQuality) {
        WriteQuality(record);
    }
    m_xml.End();
}

// The covariances need just a cartesian position, while the DOP and satellite features need
// HasFeatures and GNSS data, so either part can appear without the other.
void LxmlSurveyWriterC::WriteQuality(const ODM::DbTechnicalPointRefC& record)
{
    const auto cartesian =
        ConvertPosition(m_model.GetPoint(record).m_stored, {CrsC::CS_Cartesian, CrsC::GD_WGS84, CrsC::HK_Ellipsoidal});
    if (cartesian) {
        // The variances are indexed column by column through the upper triangle: XX, XY, YY, XZ,
        // YZ, ZZ. So XZ is at 3 and YY at 2, although the attributes are written row by row.
        constexpr std::pair<const char*, int> covariances[] = {{"covarianceXX", 0}, {"covarianceXY", 1},
                                                               {"covarianceXZ", 3}, {"covarianceYY", 2},
                                                               {"covarianceYZ", 4}, {"covarianceZZ", 5}};
        m_xml.Start("GPSQCInfoLevel2");
        for (const auto& [name, index] : covariances) {
            m_xml.Add(name, FormatNumber(cartesian->GetQuality().GetVariance(index), 10));
        }
        double rms = 0.0;
        cartesian->GetCoordinateQuality(SDI::PositionC::QK_Space, rms);
        m_xml.Add("RMS", FormatValue(rms, VK_Length)).End();
    }

    SDI::GpsMeasDataC data;
    if (!HasFeatures() || !record->GetGnssData(data)) {
        return;
    }
    // GetDop fills its arguments in the order h, v, t, p, g; the list below pairs each value with
    // its name, so the output may follow another order.
    if (double h = 0, v = 0, t = 0, p = 0, g = 0; data.GetDop(h, v, t, p, g)) {
        WriteFeature("GPSQuality");
        for (const auto& [name, dop] : {std::pair("HDOP", h), {"GDOP", g}, {"PDOP", p}, {"VDOP", v}, {"TDOP", t}}) {
            WritePropertyDouble(name, dop, 1);
        }
        m_xml.End();
    }
    WriteFeature("satelliteInfo");
    for (const auto& [name, system] : {std::pair("GPS", SDI::GpsMeasDataC::GS_Gps),
                                       {"GALILEO", SDI::GpsMeasDataC::GS_Galileo},
                                       {"GLONASS", SDI::GpsMeasDataC::GS_Glonass}}) {
        int used = 0;
        int tracked = 0;
        // A system without satellite data is left out, so satelliteInfo may stay empty.
        if (data.GetSatellites(system, used, tracked)) {
            WritePropertyLong((std::string(name) + "SatTracked").c_str(), tracked);
            WritePropertyLong((std::string(name) + "SatUsed").c_str(), used);
        }
    }
    m_xml.End();
}

void LxmlSurveyWriterC::WriteTagGPSVector(const ODM::DbTechnicalPointRefC& point)
{
    SDI::GpsMeasDataC data;
    point->GetGnssData(data);
    const ODM::DbGpsReferenceStationRefC station =
        ODM::DbGpsReferenceStationExtentC(m_model.GetJobDataBase()).Find(data.GetReferenceStationId());
    if (station.IsNull()) {
        return;
    }
    const CrsC cartesian(CrsC::CS_Cartesian, CrsC::GD_WGS84, CrsC::HK_Ellipsoidal);
    const auto from = ConvertPosition(m_model.GetPoint(station->GetTechnicalPoint()).m_stored, cartesian);
    const auto to = ConvertPosition(m_model.GetPoint(point).m_stored, cartesian);
    if (!from || !to) {
        return;
    }
    m_xml.Start("GPSVector")
        .Add("setupID_A", STATION_PREFIX + std::to_string(station->GetUniqueId()))
        .Add("setupID_B", SETUP_PREFIX + std::to_string(point->GetUniqueId()))
        .Add("dX", FormatValue(to->GetNorthing() - from->GetNorthing(), VK_Length))
        .Add("dY", FormatValue(to->GetEasting() - from->GetEasting(), VK_Length))
        .Add("dZ", FormatValue(to->GetHeight() - from->GetHeight(), VK_Length));
    WriteTagPoint("TargetPoint", point);
    m_xml.End();
}

}  // namespace EXPT
