/*
 * Writes the general parts of a LandXML document through m_xml: root, units, application, single
 * points, and the survey and equipment elements. Tags are built by Start, then Add for the
 * attributes, then End, so attributes have to be complete before a child element starts.
 * WriteLandXmlRoot and WriteTagSurvey leave their element open for the caller to fill and close;
 * the other tag methods close what they open. The configuration decides the version, the units and
 * whether features are added.
 */
#include "EXPT_LxmlWriter.h"

#include "ODM_DbCodeInstance.h"
#include "ODM_DbInstrument.h"
#include "ODM_DbOPTCorrection.h"
#include "OS_EscapeXml.h"
#include "SDI_OPTCalibration.h"
#include "SDI_OPTCorrection.h"

#include <array>

namespace EXPT {
namespace {

constexpr char MAKER_ADDRESS[] = "https://www.tesmark.example";

// The config numbers index these three tables through at(), so their order has to follow the
// config's values; a number past the end throws std::out_of_range.
constexpr std::array ANGLE_UNITS = {"grads", "decimal dd.mm.ss", "decimal degrees", "radians"};
constexpr std::array TEMPERATURE_UNITS = {"celsius", "fahrenheit", "kelvin"};
constexpr std::array PRESSURE_UNITS = {"HPA", "milliBars", "mmHG", "millimeterHG", "inchHG"};

/// Null when the standard has no word for it.
const char* GetRole(int coordinateClass)
{
    switch (coordinateClass) {
        case SDI::PositionC::CC_Control:
            return "control point";
        case SDI::PositionC::CC_Adjusted:
            return "calculated";
        case SDI::PositionC::CC_Measured:
        case SDI::PositionC::CC_None:
            return "measured";
        default:
            return nullptr;
    }
}

/// Readers expect digits.
StringC GetSerialNumber(const ODM::DbInstrumentC& instrument)
{
    const std::string number = instrument.GetSerialNumber();
    // A number with even one other character, such as "A1234", is replaced as a whole by 123456.
    // An empty number holds no wrong character and passes through empty.
    return number.find_first_not_of("0123456789") == number.npos ? StringC(number) : StringC("123456");
}

}  // namespace

void LxmlWriterC::WriteLandXmlRoot(double now)
{
    // Index 0 gives 1.0, 1 gives 1.1 and 2 gives 1.2; at() throws for any other value.
    constexpr std::array versions = {"1.0", "1.1", "1.2"};
    const std::string version = versions.at(GetConfig().version);
    const std::string schema = "http://www.landxml.org/schema/LandXML-" + version;
    const std::string time = FormatDateTime(now);

    m_xml.AddLine("<?xml version=\"1.0\" encoding=\"utf-8\"?>");
    if (!GetConfig().stylesheet.IsEmpty()) {
        m_xml.AddLine("<?xml-stylesheet type=\"text/xsl\" href=\"" +
                      OS::EscapeXmlText(GetConfig().stylesheet.ToUtf8()) + "\"?>");
    }
    // The time text is cut at fixed places: the first ten characters are the date, the eleventh is
    // a separator that is dropped, the rest is the time. If FormatDateTime moves these places,
    // both attributes break, and a text shorter than eleven characters makes substr throw.
    m_xml.Start("LandXML")
        .Add("xmlns", schema)
        .Add("xmlns:xsi", "http://www.w3.org/2001/XMLSchema-instance")
        .Add("xsi:schemaLocation", schema + ' ' + schema + "/LandXML-" + version + ".xsd")
        .Add("version", version)
        .Add("date", time.substr(0, 10))
        .Add("time", time.substr(11))
        .Add("readOnly", "false")
        .Add("language", "English");
}

void LxmlWriterC::WriteTagUnits()
{
    const LxmlConfigModelC& config = GetConfig();
    // Only metre counts as metric. Miles give square miles and every other unit square feet, while
    // volumes are cubic feet for both.
    const bool isMetric = config.linearUnit == GMAT::LU_Metre;
    const char* const imperialArea = config.linearUnit == GMAT::LU_Mile ? "squareMiles" : "squareFoot";
    m_xml.Start("Units");
    m_xml.Start(isMetric ? "Metric" : "Imperial")
        .Add("linearUnit", GMAT::GetLengthUnitInfo(config.linearUnit).m_szLandXmlName)
        .Add("areaUnit", isMetric ? "squareMeter" : imperialArea)
        .Add("volumeUnit", isMetric ? "cubicMeter" : "cubicFeet")
        .Add("angularUnit", ANGLE_UNITS.at(config.angularUnit));
    if (config.version != LxmlConfigModelC::LandXml10) {
        m_xml.Add("latLongAngularUnit", ANGLE_UNITS.at(config.latLongUnit));
    }
    m_xml.Add("temperatureUnit", TEMPERATURE_UNITS.at(config.temperatureUnit))
        .Add("pressureUnit", PRESSURE_UNITS.at(config.pressureUnit))
        .End();
    m_xml.End();
}

void LxmlWriterC::WriteTagApplication(double now)
{
    m_xml.Start("Application")
        .Add("name", "Heightrun")
        .Add("manufacturer", MAKER)
        .Add("version", m_model.GetVersion().GetText())
        .Add("manufacturerURL", MAKER_ADDRESS);
    m_xml.Start("Author")
        .Add("company", MAKER)
        .Add("companyURL", MAKER_ADDRESS)
        .Add("timeStamp", FormatDateTime(now))
        .End();
    m_xml.End();
}

void LxmlWriterC::WriteTagCgPoint(const ODM::DbTechnicalPointRefC& record)
{
    const LxmlConfigModelC& config = GetConfig();
    const PointDataC& point = m_model.GetPoint(record);

    // With point groups each point brings its own CgPoints element, which also takes its features.
    // Without them the caller must have opened one CgPoints around all points.
    if (config.HasPointGroups()) {
        m_xml.Start("CgPoints");
    }
    m_xml.Start("CgPoint").Add("name", point.m_strReference).Add("oID", point.m_strPointId);
    if (!point.m_code.IsNull()) {
        const ODM::DbCodeDescriptorRefC code = point.m_code->GetCode();
        m_xml.Add("code", code->GetName());
        if (const StringC description = code->GetDescription(); !description.IsEmpty()) {
            m_xml.Add("desc", description);
        }
    }
    if (const char* role = GetRole(point.m_iCoordinateClass)) {
        m_xml.Add("role", role);
    }
    if (config.version != LxmlConfigModelC::LandXml10 && !point.m_bSchematic) {
        AddGeodetic(point.m_stored);
    }
    // End with a text puts the coordinates in as element content, so this must follow the last
    // attribute.
    m_xml.Add("timeStamp", FormatDateTime(point.m_dTimeStamp)).End(FormatCoordinates(point.m_grid));

    if (config.HasPointGroups()) {
        // Codes and annotations go out only where the reference equals the point ID; a record
        // whose reference differs from its ID gets line work alone.
        if (point.m_strReference == point.m_strPointId) {
            WriteFeatureCodes(record->GetCodeInstances(), point.m_strReference);
            WriteFeatureAnnotations(record, point.m_strReference);
        }
        WriteFeatureLineWork(record, point.m_strReference);
        m_xml.End();
    }
}

// Adds to the CgPoint tag that the caller still holds open. Where the stored position can't be
// converted to WGS84, the point goes out without these attributes.
void LxmlWriterC::AddGeodetic(const SDI::PositionC& stored)
{
    using SDI::CrsC;
    const auto position = ConvertPosition(stored, {CrsC::CS_Geodetic, CrsC::GD_WGS84, CrsC::HK_Ellipsoidal});
    if (!position) {
        return;
    }
    m_xml.Add("latitude", FormatValue(position->GetNorthing(), VK_LatLong))
        .Add("longitude", FormatValue(position->GetEasting(), VK_LatLong));
    // The height is checked again after the conversion, since a 2D position, or one whose height
    // is not ellipsoidal, would give a false value here.
    if (GetConfig().elevations && position->GetNumOfDimensions() == 3 &&
        position->GetCRS().GetHeightKind() == CrsC::HK_Ellipsoidal) {
        // 1.1 has its own name for the attribute. 1.0 doesn't get here, as WriteTagCgPoint skips
        // the call.
        m_xml.Add(GetConfig().version == LxmlConfigModelC::LandXml11 ? "ellipsoidElev" : "ellipsoidHeight",
                  FormatValue(position->GetHeight(), VK_Length));
    }
}

void LxmlWriterC::WriteTagSurvey(const StringC& name)
{
    m_xml.Start("Survey");
    m_xml.Start("SurveyHeader").Add("name", name).End();
}

// The ID comes from the calibration, not the instrument, so two calibrations of one instrument get
// separate IDs, such as OPT_7 and OPT_8.
void LxmlWriterC::WriteTagEquipmentOpt(const ODM::DbOPTCalibrationRefC& calibration)
{
    const ODM::DbInstrumentRefC instrument = calibration->GetInstrument();
    const SDI::OPTCalibrationC errors = calibration->GetCalibration();
    m_xml.Start("Equipment");
    m_xml.Start("InstrumentDetails")
        .Add("id", "OPT_" + std::to_string(calibration->GetUniqueId()))
        .Add("manufacturer", MAKER)
        .Add("model", instrument->GetName())
        .Add("serialNumber", GetSerialNumber(instrument))
        .Add("horizCollimation", FormatValue(errors.GetHzCollimation(), VK_Angle))
        .Add("vertCollimation", FormatValue(errors.GetVerticalIndex(), VK_Angle));
    WriteTagCorrections();
    m_xml.End();
    m_xml.End();
}

void LxmlWriterC::WriteTagCorrections()
{
    m_xml.Start("Corrections");
    if (HasFeatures()) {
        // The query runs over the whole job, not over one instrument, so each Equipment element
        // lists the same corrections.
        for (auto record = ODM::DbOPTCorrectionExtentC(m_model.GetJobDataBase()).Query(); !record.IsAtEnd();
             record.Next()) {
            const SDI::OPTCorrectionC correction = record.Get()->GetCorrection();
            WriteFeature("OPTCorrection");
            WritePropertyLong("oID", record.Get()->GetUniqueId());
            // Converts to the configured unit before writing; scales, PPM and other values given
            // without a kind go through as VK_Plain.
            const auto write = [&](const char* label, double value, ValueKindT kind = VK_Plain) {
                WritePropertyDouble(label, ConvertValue(value, kind), 6);
            };
            write("referenceRadius", correction.GetReferenceRadius());
            write("offsetCentralMeridian", correction.GetCentralMeridianOffset());
            write("scaleFactorCentralMeridian", correction.GetCentralMeridianScale());
            write("dryTemperature", correction.GetDryTemperature(), VK_Temperature);
            write("wetTemperature", correction.GetWetTemperature(), VK_Temperature);
            write("pressure", correction.GetPressure(), VK_Pressure);
            write("refractionCoefficient", correction.GetRefraction());
            write("atmosphericPPM", correction.GetPpm(SDI::OPTCorrectionC::PPM_Atmosphere));
            write("projectionPPM", correction.GetPpm(SDI::OPTCorrectionC::PPM_Projection));
            write("heightReductionPPM", correction.GetPpm(SDI::OPTCorrectionC::PPM_HeightReduction));
            write("individualPPM", correction.GetPpm(SDI::OPTCorrectionC::PPM_Individual));
            m_xml.End();
        }
    }
    m_xml.End();
}

}  // namespace EXPT
