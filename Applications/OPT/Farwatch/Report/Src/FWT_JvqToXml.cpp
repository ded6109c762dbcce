/*
 * Writes the records of a job database as XML elements and keeps lists of the ids that are
 * mentioned on the way, so that later sections can write those records too. Attributes for points
 * and applications put the ids into the lists. The applications section then adds setups and
 * points, and the points section gathers measurements, results and further setups before it writes
 * anything. The sections for results and measurements run over what was gathered there. An id that
 * is added after its section has been written gets no element. Begin has to come first, as it sets
 * the database and the writer and empties the lists.
 */
#include "FWT_JvqToXml.h"

#include "API_Assert.h"
#include "API_Log.h"
#include "CVT_Converter.h"
#include "FWT_Texts.h"
#include "GMAT_Length.h"
#include "GMP_Undefined.h"
#include "GUIEx_Text.h"
#include "IO_XmlStreamWriter.h"
#include "ODM_DbApplication.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbGenericResult.h"
#include "ODM_DbInstrument.h"
#include "ODM_DbJob.h"
#include "ODM_DbOPTCalibration.h"
#include "ODM_DbOPTCorrection.h"
#include "ODM_DbOPTInstrumentSetup.h"
#include "ODM_DbOPTMeasurement.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTechnicalPoint.h"
#include "SDI_OPTMeasData.h"
#include "SDI_Position.h"
#include "SDI_Version.h"
#include "UTL_UtilitySettings.h"

#include <algorithm>
#include <iterator>

namespace FWT {
namespace {

// Sorting has to come first, since std::unique drops only equal neighbours: {7, 3, 7} becomes {3,
// 7, 7} and then {3, 7}. CollectMeasurements relies on the order for its union and its binary
// search.
void SortAndCompact(std::vector<unsigned>& ids)
{
    std::ranges::sort(ids);
    ids.erase(std::unique(ids.begin(), ids.end()), ids.end());
    // A point is appended at each use, so the list can shrink a lot here; this asks for the spare
    // memory back.
    ids.shrink_to_fit();
}

// The size of the table is deduced from the array, so a longer table needs no change here. In a
// table of three words, code 2 gives the last one, while -1 and 3 give an empty text instead of a
// read outside the array.
template <std::size_t N>
const char* GetWord(const char* const (&words)[N], int code)
{
    return code >= 0 && code < static_cast<int>(N) ? words[code] : "";
}

}  // namespace

// Only addresses are kept, and the other methods use them without a check. The lists are emptied
// as well, so ids of an earlier document don't get into this one.
void JvqToXml::Begin(ODM::DbDatabaseC* job, IO::XmlStreamWriterC& writer)
{
    m_pDatabase = job;
    m_pWriter = &writer;
    m_points.clear();
    m_unlisted.clear();
    m_results.clear();
    m_measurements.clear();
    m_applications = {};
    m_setups = {};
    m_corrections = {};
}

// Attributes.

void JvqToXml::WriteReal(const char* name, double value, int decimals)
{
    // Undefined means NaN here, so a true 0.0 is still written.
    if (!GMP::IsNAN(value)) {
        m_pWriter->WriteAttribute(name, value, decimals);
    }
}

void JvqToXml::WriteTime(const char* name, double dateTime)
{
    if (!GMP::IsNAN(dateTime)) {
        m_pWriter->WriteAttribute(name, GUIEx::DateTimeToString_ISO8601(dateTime).c_str());
    }
}

// A null record leaves the attribute out. The id is only written and not put into a list, so a
// caller that wants an element for the record has to add it separately.
void JvqToXml::WriteReference(const char* name, const ODM::DbObjectC& record)
{
    if (!record.IsNull()) {
        m_pWriter->WriteAttribute(name, record.GetUniqueId());
    }
}

// Writing and noting go together, so that the ptId has a Pt element to refer to. This holds for
// calls made before WriteTechnicalPointsUsed.
void JvqToXml::WritePointIdAttribute(unsigned id)
{
    m_pWriter->WriteAttribute("ptId", id);
    AddUsedPoint(id);
}

// The result itself is not noted. Its point is, and CollectMeasurements later takes in the results
// that this point owns.
void JvqToXml::WritePointResultIdAttribute(const ODM::DbPointResultC& result)
{
    if (const auto point = result.GetTechnicalPoint(); !point.IsNull()) {
        AddUsedPoint(point.GetUniqueId());
    }
    m_pWriter->WriteAttribute("ptResId", result.GetUniqueId());
}

void JvqToXml::WriteApplicationIdAttribute(const ODM::DbApplicationC& application)
{
    m_pWriter->WriteAttribute("appId", application.GetUniqueId());
    AddUsedApplication(application);
}

// The list drops id 0 and ids it already knows, so this can be called once for each measurement of
// the same application.
void JvqToXml::AddUsedApplication(const ODM::DbApplicationC& application)
{
    m_applications.Add(application.GetUniqueId());
}

// The job.

void JvqToXml::WriteJobInfo()
{
    const ODM::DbJobRefC job = m_pDatabase->GetJob();
    StringC comment = job->GetComment();
    // XML parsers read a literal line break in an attribute as a space. With the slash the lines
    // of the comment stay apart: two lines a and b become a/b.
    comment.Replace(L'\n', L'/');
    m_pWriter->StartElement("Job").WriteAttribute("name", job->GetName().c_str());
    // Empty texts are left out, unlike the name, which is written in any case. The pairs must all
    // deduce to one type, so a further entry has to be a StringC like the comment.
    for (const auto& [name, text] :
         {std::pair("creator", job->GetCreator()), std::pair("comment", comment), std::pair("client", job->GetClient()),
          std::pair("fieldParty", job->GetFieldParty()), std::pair("street", job->GetStreet()),
          std::pair("mapRef", job->GetMapReference())}) {
        if (!text.IsEmpty()) {
            m_pWriter->WriteAttribute(name, text.c_str());
        }
    }
    WriteTime("created", job->GetCreationTime());
    WriteTime("modified", job->GetModificationTime());
    m_pWriter->WriteAttribute("size", job->GetSize());
    // These are bits of the validity: 3 writes both values, 2 only the leap seconds, 0 neither.
    constexpr unsigned hasTimeZone = 1;
    constexpr unsigned hasLeapSeconds = 2;
    if ((job->GetValidity() & hasLeapSeconds) != 0) {
        m_pWriter->WriteAttribute("leapSec", int{job->GetLeapSeconds()});
    }
    if ((job->GetValidity() & hasTimeZone) != 0) {
        WriteReal("timeZone", job->GetTimeZone(), 2);
    }
    m_pWriter->EndElement();
}

void JvqToXml::WriteUnitConfig()
{
    // The codes of the settings are the indices into these tables, so the order of the words must
    // follow the codes. The words themselves are part of the document format.
    static constexpr const char* angles[] = {"gon", "degreeMinSec", "degreeDecimal", "mil", "mil6000"};
    static constexpr const char* dates[] = {"DD.MM.YY", "MM/DD/AA", "YY/MM/DD"};
    static constexpr const char* times[] = {"HH:mm:ss", "hh:mm:ss a"};
    const UTL::UtilitySettingsC& units = UTL::UtilitySettingsC::Get();
    const GMAT::UserLengthUnitT length = GMAT::GetUserLengthUnit(units.GetDistanceUnit());
    VERIFY(*GetWord(angles, units.GetAngleUnit()) != '\0');
    m_pWriter->StartElement("Units")
        .WriteAttribute("dist", GMAT::GetLengthUnitInfo(length.m_eUnit).m_szReportName)
        .WriteAttribute("distDecimalPlaces", units.GetDistanceDecimals());
    // The fraction is given only for a unit in inches and when one is set; otherwise the decimal
    // places stand alone.
    if (length.m_bInches && units.GetFootInchFraction() > 0) {
        m_pWriter->WriteAttribute("distFootInchFraction", units.GetFootInchFraction());
    }
    m_pWriter->WriteAttribute("flipEasting", units.GetEastingFlipped())
        .WriteAttribute("flipNorthing", units.GetNorthingFlipped())
        .WriteAttribute("angle", GetWord(angles, units.GetAngleUnit()))
        .WriteAttribute("angleDecimalPlaces", units.GetAngleDecimals())
        .WriteAttribute("dateFormat", GetWord(dates, units.GetDateFormat()))
        .WriteAttribute("timeFormat", GetWord(times, units.GetTimeFormat()))
        .EndElement();
}

// Applications, with the fields of any record.

void JvqToXml::WriteApplicationsUsed()
{
    // A copy in ascending order. Applications that are named in the fields of these records appear
    // there as plain ids and do not extend it.
    std::vector<unsigned> ids = m_applications.Get();
    SortAndCompact(ids);
    m_pWriter->StartElement("Apps");
    for (const unsigned id : ids) {
        const ODM::DbApplicationRefC application = ODM::DbApplicationExtentC(m_pDatabase).Find(id);
        m_pWriter->StartElement("App");
        // An id without a record still leaves an empty App element.
        if (!application.IsNull()) {
            const ODM::DbOPTInstrumentSetupRefC setup = application->GetSetup();
            // The setups are noted here for two later users: CollectMeasurements, which adds their
            // station points, and the setups section, which writes them.
            m_setups.Add(setup.GetUniqueId());
            WriteReference("id", application);
            WriteReference("instId", application->GetInstrument());
            WriteReference("setupId", setup);
            m_pWriter->WriteAttribute("appType", application->GetApplType())
                .WriteAttribute("name", application->GetName().c_str());
            WriteTime("created", application->GetCreationTime());
            WriteTime("modified", application->GetTimeStamp());
            m_pWriter->WriteAttribute("version", SDI::VersionC(application->GetVersion()).GetText().c_str());
            // The job has settings and results in one record, and readers look for each value in either.
            WriteGenericGroup(application, "Settings");
            WriteGenericGroup(application, "Results");
        }
        m_pWriter->EndElement();
        // Asked only after the element has been closed, so that an early end still leaves
        // well-formed XML.
        if (!Advance()) {
            break;
        }
    }
    m_pWriter->EndElement();
}

// Writes one V element for each field that has a text, with its key in n and its value in v. A
// record without fields gets no group at all.
void JvqToXml::WriteGenericGroup(const ODM::DbObjectC& record, const char* name)
{
    const ODM::DbGenericResultC& fields = *record.GetGenericResult();
    if (fields.GetFieldCount() == 0) {
        return;
    }
    m_pWriter->StartElement(name);
    if (const std::string type = fields.GetTypeName(); !type.empty()) {
        m_pWriter->WriteAttribute("jvqType", type.c_str());
    }
    for (int i = 0; i < fields.GetFieldCount(); ++i) {
        std::string key;
        ODM::DbVariantC value;
        fields.GetField(i, key, value);
        // An undefined number or an empty reference formats to an empty text, and its field is
        // dropped. FormatValue may also note a point on the way.
        if (const StringC text = FormatValue(value); !text.IsEmpty()) {
            m_pWriter->StartElement("V")
                .WriteAttribute("n", key.c_str())
                .WriteAttribute("v", text.c_str())
                .EndElement();
        }
    }
    m_pWriter->EndElement();
}

// Gives the text of one field, empty when there is no value. It is not a pure conversion: a point
// that the field refers to is added to the points in use.
StringC JvqToXml::FormatValue(const ODM::DbVariantC& value)
{
    using ODM::DbVariantC;
    StringC text;
    switch (value.GetValueType()) {
        case DbVariantC::VT_Char:
            text.Format("%c", static_cast<char>(value.GetCharVal()));
            return text;
        case DbVariantC::VT_Float:
        case DbVariantC::VT_Real: {
            const int unit = value.GetUnit();
            if (GMP::IsNAN(value.GetDoubleVal())) {
                return text;
            }
            if (unit == DbVariantC::VU_Date || unit == DbVariantC::VU_Time) {
                return GUIEx::DateTimeToString_ISO8601(value.GetDoubleVal());
            }
            // The unit decides the decimals. A value of 0.5 becomes 0.50000000000 as an angle,
            // 0.50 in one of the coarse units and 0.500000 in the others.
            const bool isAngle = unit == DbVariantC::VU_Angle || unit == 10;
            const bool isCoarse = unit == 5 || unit == 8 || unit == 11 || unit == 12;
            text.Format(isAngle ? "%.11f" : isCoarse ? "%.2f" : "%.6f", value.GetDoubleVal());
            return text;
        }
        case DbVariantC::VT_Boolean:
            return value.GetBooleanVal() ? "true" : "false";
        case DbVariantC::VT_Point:
        case DbVariantC::VT_Feature:
        case DbVariantC::VT_Application:
            // Id 0 means that the field refers to nothing. Features and applications give just
            // their id, while a point is noted as well.
            if (const unsigned id = value.GetReferenceVal(); id != 0) {
                if (value.GetValueType() == DbVariantC::VT_Point) {
                    AddUsedPoint(id);
                }
                text.Format("%u", id);
            }
            return text;
        default:
            return value.GetWStringVal();
    }
}

// Points, and what belongs to them.

/// Before the first section that shows setups and stations: measurements name some that no application does.
void JvqToXml::CollectMeasurements()
{
    // Both lists have to be sorted for the union, and m_points also for the binary search in the
    // loop.
    SortAndCompact(m_points);
    SortAndCompact(m_unlisted);
    std::vector<unsigned> measuredPoints;
    // With points {3, 7} and unlisted {5, 7} this gives {3, 5, 7}. Point 7 is visited once and
    // counts as listed; point 5 contributes nothing but the setups of its measurements.
    std::ranges::set_union(m_points, m_unlisted, std::back_inserter(measuredPoints));
    for (const unsigned id : measuredPoints) {
        using ExtentT = ODM::DbExtentC;
        const bool isListed = std::ranges::binary_search(m_points, id);
        auto measured = ODM::DbOPTMeasurementExtentC(m_pDatabase, ExtentT::ES_Owner, id).Query();
        for (; !measured.IsAtEnd(); measured.Next()) {
            const ODM::DbOPTMeasurementRefC measurement = measured.Get();
            if (isListed) {
                m_measurements.push_back(measurement.GetUniqueId());
            }
            m_setups.Add(measurement->GetSetup().GetUniqueId());
        }
        if (isListed) {
            auto results = ODM::DbPointResultExtentC(m_pDatabase, ExtentT::ES_Owner, id).Query();
            for (; !results.IsAtEnd(); results.Next()) {
                m_results.push_back(results.Get().GetUniqueId());
            }
        }
        // On an early end the lists stay unsorted and the stations are not added. The caller goes
        // on to its own section, which asks again after its first point.
        if (!Advance()) {
            return;
        }
    }
    SortAndCompact(m_measurements);
    SortAndCompact(m_results);
    // The setups are complete only now, from the applications and from the measurements. Their
    // stations go to the unsorted end of m_points, so the caller has to sort again. Measurements
    // of a station are not gathered unless it was already listed.
    for (const unsigned id : m_setups.Get()) {
        const auto setup = ODM::DbOPTInstrumentSetupExtentC(m_pDatabase).Find(id);
        if (const auto station = setup->GetStationPoint(); !station.IsNull()) {
            AddUsedPoint(station.GetUniqueId());
        }
    }
}

void JvqToXml::WriteTechnicalPointsUsed()
{
    // Counted while the list still has its repeats, so the number after can be the smaller one:
    // {7, 7, 3} with one new station gives before 3 and after 3.
    const int before = static_cast<int>(m_points.size());
    CollectMeasurements();
    SortAndCompact(m_points);
    API::Log(LOG, 3, "WriteTechnicalPointsUsed: before:%d after:%d", before, static_cast<int>(m_points.size()));
    const CVT::ConverterC converter;
    m_pWriter->StartElement("Pnts");
    // Nothing called in this loop may add a point, because a push_back could move the vector while
    // it is being walked.
    for (const unsigned id : m_points) {
        const ODM::DbTechnicalPointRefC point = ODM::DbTechnicalPointExtentC(m_pDatabase).Find(id);
        m_pWriter->StartElement("Pt");
        if (!point.IsNull()) {
            WriteTechnicalPoint(point, converter);
        }
        m_pWriter->EndElement();
        if (!Advance()) {
            break;
        }
    }
    m_pWriter->EndElement();
}

// Id, time, application and name are written for each point. Coordinates and their qualities
// follow only if the position has three dimensions and can be converted.
void JvqToXml::WriteTechnicalPoint(const ODM::DbTechnicalPointC& point, const CVT::ConverterC& converter)
{
    constexpr int space = 3;
    WriteReference("id", point);
    WriteTime("timeStamp", point.GetTimeStamp());
    WriteReference("appId", point.GetApplication());
    m_pWriter->WriteAttribute("name", point.GetName().c_str());
    SDI::PositionC position = point.GetPosition();
    if (position.GetNumOfDimensions() != space) {
        return;
    }
    // A failed conversion costs this point its coordinates but does not end the document, so the
    // error is logged and goes no further.
    try {
        if (!converter.Convert(position)) {
            return;
        }
    } catch (const CVT::ErrorC& error) {
        API::Log(LOG, 6, "CvtError: %d - %.240s", error.GetCode(), error.what());
        API::Log(LOG, 6, " pointID %S", point.GetName());
        return;
    }
    WriteReal("e", position.GetEasting());
    WriteReal("n", position.GetNorthing());
    WriteReal("h", position.GetHeight());
    for (const auto& [name, axis] :
         {std::pair("cqE", SDI::PositionC::AX_Easting), std::pair("cqN", SDI::PositionC::AX_Northing),
          std::pair("cqH", SDI::PositionC::AX_Height)}) {
        double quality = 0.0;
        // The quality has a meaning only when GetSigma returns true; otherwise the attribute is
        // left out rather than written as 0.
        if (position.GetSigma(axis, quality)) {
            WriteReal(name, quality);
        }
    }
}

void JvqToXml::WritePointResultsUsed()
{
    m_pWriter->StartElement("PntsRes");
    // CollectMeasurements has filled and sorted this list, so the section stays empty unless the
    // points were written before it.
    for (const unsigned id : m_results) {
        const ODM::DbPointResultRefC result = ODM::DbPointResultExtentC(m_pDatabase).Find(id);
        m_pWriter->StartElement("PtRes");
        WriteReference("id", result);
        WriteReference("appId", result->GetApplication());
        WriteReference("ptId", result->GetTechnicalPoint());
        WriteTime("timeStamp", result->GetTimeStamp());
        m_pWriter->WriteAttribute("role", result->GetRoleName()).WriteAttribute("sec", result->GetSec());
        WriteGenericGroup(result, "Results");
        m_pWriter->EndElement();
        if (!Advance()) {
            break;
        }
    }
    m_pWriter->EndElement();
}

// Also runs over a list from CollectMeasurements. The corrections are noted while the measurements
// are written, so the section for corrections has to follow this one.
void JvqToXml::WriteOptMeasurementsUsed()
{
    m_pWriter->StartElement("Obs");
    for (const unsigned id : m_measurements) {
        m_pWriter->StartElement("Ob");
        WriteOptMeasurement(ODM::DbOPTMeasurementExtentC(m_pDatabase).Find(id));
        m_pWriter->EndElement();
        if (!Advance()) {
            break;
        }
    }
    m_pWriter->EndElement();
}

void JvqToXml::WriteOptMeasurement(const ODM::DbOPTMeasurementC& measurement)
{
    const SDI::OPTMeasDataC data = measurement.GetMeasData();
    const ODM::DbOPTCorrectionRefC correction = measurement.GetCorrection();
    m_corrections.Add(correction.GetUniqueId());
    WriteReference("id", measurement);
    WriteTime("timeStamp", data.GetTime());
    WriteReference("setupId", measurement.GetSetup());
    WriteReference("appId", measurement.GetApplication());
    WriteReference("ptId", measurement.GetTechnicalPoint());
    WriteReference("corId", correction);
    WriteReference("calId", measurement.GetCalibration());
    WriteReal("hz", data.GetHz(), ANGLE);
    WriteReal("vt", data.GetV(), ANGLE);
    WriteReal("reflHt", data.GetReflectorHeight(), 3);
    // Whether there is a distance is told by a validity bit. The other readings are left out only
    // when they are NaN.
    if ((data.GetValidity() & SDI::OPTMeasDataC::VF_SlopeDistance) != 0) {
        WriteReal("sd", data.GetSlopeDistance());
    }
    WriteReal("inclLength", data.GetLengthInclination());
    WriteReal("inclCross", data.GetCrossInclination());
}

}  // namespace FWT
