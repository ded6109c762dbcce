/*
 * Answers the office program on the receiver's channel and formats positions as its text records.
 * A line that is understood is answered and, where it asks for more, changes the model or raises
 * an event for the survey screen; the screen in turn calls back to send the receiver's description
 * and its records. A request for positions is kept in the model besides the event, since the
 * screen may open only later.
 */
#include "QRT_DriverGps.h"

#include "ABL_SystemState.h"
#include "API_Log.h"
#include "CVT_Converter.h"
#include "CVT_Error.h"
#include "GBL_InstrumentInfo.h"
#include "GBL_SurveyModel.h"
#include "GMAT_Angle.h"
#include "QRT_Model.h"
#include "QRT_Utils.h"
#include "SDI_GpsMeasData.h"
#include "SDI_Position.h"

#include <map>

namespace QRT {
namespace {

// A processed phase adds P to code and phase solutions, giving DCP and DPP, while a float solution
// reads DPU in either case. Kinds not listed give ND.
StringC GetSolutionMode(const SDI::GpsMeasDataC& measurement, int solution)
{
    using SDI::PositionC;
    const StringC phase = measurement.IsPhaseProcessed() ? L"P" : L"";
    switch (solution) {
        case PositionC::CSC_GpsCode:
            return L"DC" + phase;
        case PositionC::CSC_GpsFloat:
            return L"DPU";
        case PositionC::CSC_GpsPhase:
        case PositionC::CSC_GpsXrtk:
            return L"DP" + phase;
        default:
            return L"ND";
    }
}

// The conversion works on the copy passed in, and the measured position is kept apart for asking
// the separation. The text stays empty when no orthometric height results or the conversion
// throws.
StringC FormatUndulation(SDI::PositionC position)
{
    const SDI::PositionC measured = position;
    const CVT::ConverterC converter;
    StringC text;
    double separation = 0.0;
    try {
        if (converter.Convert(position) && position.GetCRS().GetHeightKind() == SDI::CrsC::HK_Orthometric &&
            converter.GetGeoidSeparation(measured, separation)) {
            text.Format(L"UND %.4f;", separation);
        }
    } catch (const CVT::ErrorC&) {  // the record goes without it
    }
    return text;
}

StringC FormatQuality(const SDI::PositionC& position)
{
    using SDI::PositionC;
    double north = 0.0, east = 0.0, plan = 0.0, height = 0.0, space = 0.0;
    // With fewer than two dimensions both sigmas keep their 0, and the text still has all five
    // fields, beginning "QB 0.0000;QL 0.0000;".
    if (position.GetNumOfDimensions() >= 2) {
        position.GetSigma(PositionC::AX_Northing, north);
        position.GetSigma(PositionC::AX_Easting, east);
    }
    position.GetCoordinateQuality(PositionC::QK_Plan, plan);
    position.GetCoordinateQuality(PositionC::QK_Height, height);
    position.GetCoordinateQuality(PositionC::QK_Space, space);
    StringC text;
    text.Format(L"QB %.4f;QL %.4f;QP %.4f;QH %.4f;Q3D %.4f;", north, east, plan, height, space);
    return text;
}

}  // namespace

StringC FormatGnssRecord(const SDI::GpsMeasDataC& measurement, const SDI::PositionC& position, GnssRecordT kind)
{
    // Indexed by the record kind, so the order must follow the values 0 to 2 of GnssRecordT.
    constexpr const wchar_t* names[] = {L"POSITION", L"POSITIONVALUES", L"MEASUREVALUES"};
    int used = 0, available = 0;
    // In a job without a coordinate system the receiver has plane coordinates alone.
    if (!measurement.GetSatellites(used, available) || position.GetCRS().GetSystemKind() != SDI::CrsC::CS_Geodetic) {
        // SendGnssRecord takes an empty record as a failure and sends nothing.
        return {};
    }
    const double start = UtilsC::GpsTimeToMjd(measurement.GetWeek(), measurement.GetMilliseconds());
    StringC record;
    StringC part;
    record.Format(L"%s=UTC %s", names[kind], UtilsC::FormatIsoTime(start));
    // A single position has one time. The other two kinds add the end and the number of
    // measurements; the duration is added to the start and so must be in the same unit.
    if (kind != GR_Position) {
        part.Format(L",%s;MR 1.0;MC %d", UtilsC::FormatIsoTime(start + measurement.GetDuration()),
                    measurement.GetCount());
        record += part;
    }
    // In a geodetic position northing and easting are latitude and longitude, here in radians. The
    // antenna height is added to the height: 512.3 with an antenna at 1.8 goes out as H 514.1000.
    part.Format(L";FIX PH;SM %s;DYN S;SYS WGS84;B %.10f;L %.10f;H %.4f;",
                GetSolutionMode(measurement, position.GetCoordinateSubClass()),
                GMAT::FromRadians(position.GetNorthing(), GMAT::AU_Degrees),
                GMAT::FromRadians(position.GetEasting(), GMAT::AU_Degrees),
                position.GetHeight() + static_cast<double>(measurement.GetAntenna().GetHeight()));
    record += part + FormatUndulation(position) + FormatQuality(position);
    double h = 0.0, v = 0.0, t = 0.0, p = 0.0, g = 0.0;
    measurement.GetDop(h, v, t, p, g);
    part.Format(L"HDOP %.2f;VDOP %.2f;TDOP %.2f;PDOP %.2f;GDOP %.2f;", h, v, t, p, g);
    record += part;
    if (measurement.GetReferenceStationId() != 0) {
        constexpr unsigned sentBits = 0x1FFF;
        // The mask keeps the lower 13 bits: station 8195 goes out as RSID 3.
        part.Format(L"RSID %u;", measurement.GetReferenceStationId() & sentBits);
        record += part;
    }
    part.Format(L"SU %d;SA %d;SEM 10;", used, available);
    return record + part;
}

DriverGpsC::DriverGpsC(QuarrantModelC& model)
    : InstrumentDriverC("Gps", "DriverQuarrGpsC::ReciveMessageGps", GetPorts().m_iGnss), m_model(model)
{
}

void DriverGpsC::HandleLine(const std::string& line)
{
    constexpr std::string_view pointInfo = "POINTINFO=";
    static const std::map<std::string, const wchar_t*> answers{
        {"DRIVER", L"DRIVER=SOLVANE_GNSS"}, {"NAME", L"NAME="},        {"PROPERTIES", L"PROPERTIES=GPS;"},
        {"INSTRUMENT", L"NOTACTIVE"},       {"ANTENNA", L"NOTACTIVE"}, {"REALTIMEDATALINK", L"REALTIMEDATALINK=NO"},
        {"ACTIVE", L"ACTIVE=NO"},           {"MINIMIZE", L"OK"}};
    const std::string value = GetValue(line);
    // Whole lines are looked up before any prefix is tried. These answers are fixed and do not
    // follow the receiver's state, which SendInstrumentInfo reports on its own.
    if (const auto found = answers.find(line); found != answers.end()) {
        Reply(found->second);
    } else if (line == "CLOSE" || line == "BRINGTOTOP" || line == "SKYPLOT") {
        Reply(L"OK");
        Raise(EVENT_BRING_TO_FRONT);
        if (line == "BRINGTOTOP") {
            ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Gnss);
        } else if (line == "SKYPLOT") {
            Raise(GE_SkyPlot);
        }
    } else if (line.starts_with("PARAMETER=")) {
        Reply(L"OK");
    } else if (line.starts_with("POSITION=")) {
        Reply(L"OK");
        if (value == "YES") {
            // Set before the event, so a survey screen that opens later still finds the request
            // when it is activated.
            m_model.m_bPositionsWanted = true;
            Raise(GE_PositionsOn);
        } else if (value == "NO") {
            // No event is needed, as the survey screen reads the flag at each position.
            m_model.m_bPositionsWanted = false;
        }
    } else if (line.starts_with("MEASURE=") && (value == "YES" || value == "NO")) {
        // The reply goes out before the event, because the screen answers that with messages of
        // its own on this channel, such as MEASURE=NO and the record.
        Reply(L"OK");
        Raise(value == "YES" ? GE_Start : GE_Stop);
    } else if (line.starts_with(pointInfo)) {
        HandlePointInfo(line.substr(pointInfo.size()));
    } else {
        API::Log("QRT_Quarrant", 4, "No request of the receiver: %s", line);
    }
}

void DriverGpsC::HandlePointInfo(const std::string& parameters)
{
    const auto pairs = SplitPairs(parameters);
    if (pairs.size() < 3) {
        return;
    }
    GBL::SurveyModelC& survey = *m_model.GetGnssSurveyModel();
    // The pairs are read by place: NAME has to come first and AH second, or the value is passed
    // over.
    if (pairs[0].first == "NAME" && !pairs[0].second.empty()) {
        StoreRequestC{ABL::SystemStateC::SK_Gnss, StringC(pairs[0].second), {}}.SetPointId(survey);
    }
    if (const double height = ParseWholeNumber(pairs[1].second); pairs[1].first == "AH" && !GMP::IsNAN(height)) {
        // The antenna is taken from the model and only its height is changed, so its other
        // properties stay.
        SDI::AntennaC antenna = survey.GetAntenna();
        antenna.SetHeight(static_cast<float>(height));
        survey.SetAntenna(antenna);
    }
    Reply(L"OK");
}

void DriverGpsC::SendInstrumentInfo(const SDI::GpsMeasDataC& measurement)
{
    using DataT = SDI::GpsMeasDataC;
    constexpr std::pair<int, const wchar_t*> systems[] = {
        {DataT::GS_Gps, L"GPS;"}, {DataT::GS_Glonass, L"GLONASS;"}, {DataT::GS_BeiDou, L"BEIDOU;"}};
    StringC properties = L"PROPERTIES=";
    for (const auto& [system, name] : systems) {
        int used = 0, tracked = 0;
        // The condition covers both tests: a system is named when its satellites can be read and
        // at least one is used.
        properties += measurement.GetSatellites(system, used, tracked) && used > 0 ? name : L"";
    }
    SendMessage(properties);
    GBL::InstrumentInfoC receiver;
    receiver.Get();
    const StringC& number = receiver.GetSerialNumber();
    StringC instrument;
    // Without a number of its own the office program refuses it.
    instrument.Format(L"INSTRUMENT=PRODUCER \"Vornal Tesmark AG\";NAME \"%s\";SERIAL \"%s\";VERSION \"\";",
                      receiver.GetName(), number.IsEmpty() || number == L"1" ? StringC(L"123456") : number);
    SendMessage(instrument);
    SendMessage(StringC(L"ACTIVE=YES"));
}

bool DriverGpsC::SendGnssRecord(const SDI::GpsMeasDataC& measurement, const SDI::PositionC& position, GnssRecordT kind)
{
    const StringC record = FormatGnssRecord(measurement, position, kind);
    return !record.IsEmpty() && SendMessage(record);
}

}  // namespace QRT
