/*
 * Sends measurements out as records and takes requests in. WriteRecord checks the position, lets
 * OpenChannel follow the settings, builds the record and sends it, or hands the position to the
 * host's own output instead. Incoming bytes pass OnDataReceived and the reader; TakeRequest
 * refuses a request or passes it to DispatchRequest, which answers it or notifies the page.
 * Answers go back through SendResponse, which holds them against the peer that asked.
 */
#include "FDC_Interface.h"

#include "API_Assert.h"
#include "CVT_Converter.h"
#include "FDC_ConfigModel.h"
#include "FDC_DataWords.h"
#include "GMAT_Constants.h"
#include "TBL_Measurement.h"
#include "TBL_SurveyModel.h"

#include <cmath>
#include <cstdio>

namespace FDC {
namespace {

// The position comes by value because Convert changes it in place. A conversion that fails or
// throws gives none, while a missing geoid separation only becomes 0.
std::optional<GeodeticT> ToGeodetic(SDI::PositionC position)
{
    const CVT::ConverterC converter;
    try {
        if (!converter.Convert(position,
                               SDI::CrsC(SDI::CrsC::CS_Geodetic, SDI::CrsC::GD_WGS84, SDI::CrsC::HK_Ellipsoidal))) {
            return std::nullopt;
        }
    } catch (const CVT::ErrorC&) {
        return std::nullopt;
    }
    GeodeticT geodetic{position.GetNorthing(), position.GetEasting(), 0.0};
    if (!converter.GetGeoidSeparation(position, geodetic.m_dSeparation)) {
        geodetic.m_dSeparation = 0.0;
    }
    return geodetic;
}

/// Into [0, 2π).
double Normalise(double angle)
{
    constexpr double circle = 2.0 * GMAT::PI;
    // fmod keeps the sign of the angle: -π/2 stays negative here and becomes 3π/2 with the circle
    // added.
    const double rest = std::fmod(angle, circle);
    return rest < 0.0 ? rest + circle : rest;
}

}  // namespace

MeasResultsC::MeasResultsC(const FDCConfigC* config, TBL::MeasurementC* measurement, OBS::SubjectC* requests)
    : m_pConfig(config), m_pMeasurement(measurement), m_pRequests(requests)
{
}

MeasResultsC::~MeasResultsC() = default;

TBL::SurveyModelC* MeasResultsC::GetSurveyModel() const
{
    // Null when the model is of another type. WriteRecord checks this once for MakeRecord and
    // WriteToHostOutput, which dereference it unchecked.
    return dynamic_cast<TBL::SurveyModelC*>(GetModel());
}

void MeasResultsC::OpenChannel()
{
    const std::string channel = DescribeChannel(*m_pConfig);
    // The description begins with a number and is never empty, so the first call finds a
    // difference and opens.
    if (channel != m_strChannel) {
        m_strChannel = channel;
        // Half a request from the old channel must not be joined to the first bytes of the new
        // one.
        m_reader.Clear();
        m_pChannel.reset();  // before the next one takes the same port
        m_pChannel = MakeChannel(*m_pConfig, [this](std::string_view bytes) { OnDataReceived(bytes); });
    }
}

void MeasResultsC::CloseFile()
{
    if (m_pConfig->GetStreamingInterface() == SI_File) {
        m_pChannel.reset();
        // With the old description kept, the next OpenChannel would see no change and leave the
        // channel closed.
        m_strChannel.clear();
    }
}

RecordT MeasResultsC::MakeRecord(const SDI::OPTMeasDataC& measurement, const SDI::PositionC& position) const
{
    constexpr std::size_t longestId = 31;

    TBL::SurveyModelC& model = *GetSurveyModel();
    RecordT record;
    record.m_strPointId = model.GetPointId().ToCodePage().substr(0, longestId);
    record.m_measurement = measurement;
    record.m_position = position;
    if (m_pConfig->GetStreamingFormat() == RF_Gga) {
        record.m_geodetic = ToGeodetic(record.m_position);
    }
    const TPI::CorrectionC correction = model.GetCorrection();
    for (std::size_t part = 0; part < record.m_ppm.size(); ++part) {
        record.m_ppm[part] = correction.GetPpm(static_cast<int>(part));
    }
    record.m_uCounter = m_uCounter;
    record.m_units = UnitsT::OfUser();
    return record;
}

/// The host sends the survey model's position and no other.
bool MeasResultsC::WriteToHostOutput(const SDI::PositionC& position)
{
    TBL::SurveyModelC& model = *GetSurveyModel();
    const SDI::PositionC ofSurveyor = model.GetCurrentPosition();
    // WriteKvtOutput takes the position from the model, so it is lent there for the one call and
    // the surveyor's own is put back, whether or not the output worked.
    model.SetCurrentPosition(position);
    const bool isSent = WriteKvtOutput();
    model.SetCurrentPosition(ofSurveyor);
    return isSent;
}

bool MeasResultsC::NeedsPosition() const
{
    return m_pConfig->GetStreamingInterface() == SI_HostOutput || HasCoordinates(m_pConfig->GetStreamingFormat());
}

bool MeasResultsC::WriteRecord(const SDI::OPTMeasDataC& measurement, const SDI::PositionC& position)
{
    if (!VERIFY(GetSurveyModel() != nullptr)) {
        return false;
    }
    const bool isHostOutput = m_pConfig->GetStreamingInterface() == SI_HostOutput;
    const unsigned format = m_pConfig->GetStreamingFormat();
    m_bPositionMissing = NeedsPosition() && position.IsEmpty();
    // Only this sentence can say that there is no position; others would send the receiver to 0, 0.
    if (m_bPositionMissing && (isHostOutput || format != RF_Gga)) {
        return false;
    }
    if (isHostOutput) {
        return WriteToHostOutput(position);
    }
    OpenChannel();
    const RecordT record = MakeRecord(measurement, position);
    m_bPositionMissing |= format == RF_Gga && !record.m_geodetic;
    // A busy channel costs this record rather than delaying it. It takes no number then, whereas
    // one that is handed to Send does, even if it gets lost there.
    if (m_pChannel == nullptr || m_pChannel->IsBusy()) {
        return false;
    }
    ++m_uCounter;
    return m_pChannel->Send(FormatRecord(format, record));
}

void MeasResultsC::OnDataReceived(std::string_view bytes)
{
    if (bytes.empty()) {
        // Another peer is there: the new number lets SendResponse drop late answers to the old
        // one, and a request left open by it no longer blocks the newcomer.
        ++m_uPeer;
        m_reader.Clear();
        m_bPending = false;
        return;
    }
    // A request may open a message, and the page may be closed under it.
    const std::weak_ptr<const void> life = m_pLifeMark;
    for (RemoteMessageC& request : m_reader.Take(bytes)) {
        // Looked at before each request, because the one before may have destroyed this object;
        // the loop runs over its own vector and needs no member until then.
        if (life.expired()) {
            return;
        }
        request.m_uPeer = m_uPeer;
        TakeRequest(request);
    }
}

void MeasResultsC::TakeRequest(const RemoteMessageC& request)
{
    if (request.m_bTooLong) {
        SendReply(request, RC_COM_CANT_DECODE_REQ);
    } else if (request.m_iId == CMD_LastCommand) {
        SendReply(request, RC_COM_PROC_UNAVAIL);
    } else if (m_bPending) {
        SendReply(request, RC_COM_CONS_REQ);
    } else {
        m_bPending = true;
        m_request = request;
        DispatchRequest();
    }
}

void MeasResultsC::DispatchRequest()
{
    const RemoteMessageC request = m_request;
    int value = 0;
    switch (request.m_iId) {
        case CMD_DistanceRunning:
            SendReply(request, m_pMeasurement->IsMeasuring() ? RC_Ok : RC_DistMandatory);
            return;
        case CMD_ReflectorSearch:
            // 2 to 5 are the kinds 1 to 4, everything else searches right here.
            std::sscanf(request.m_strParameters.c_str(), "%d", &value);
            // The request "%R8Q,6,2:3" has the parameter 3 and gives kind 2. Without a number,
            // value is still 0, which stays 0.
            value = value >= 2 && value <= 5 ? value - 1 : 0;
            break;
        case CMD_Posit:
            if (!ReadTarget()) {
                SendReply(request, RC_COM_CANT_DECODE_REQ);
                return;
            }
            break;
        case CMD_Ntp: {
            long long clientTime = 0;
            if (std::sscanf(request.m_strParameters.c_str(), "%lld", &clientTime) != 1) {
                SendReply(request, RC_COM_CANT_DECODE_REQ);
            } else if (clientTime < 0) {
                // The callback carries its own copy of the request, since m_request may hold a
                // later one, from another peer, when the check ends.
                SendReply(request, RC_NtpClientTimestampNotValid);
            } else if (!m_pMeasurement->HasTimeStamps() || !m_clockCheck.Start([this, request, clientTime](auto times) {
                           if (times) {
                               SendResponse(request,
                                            FormatReply(request.m_uNumber, RC_Ok,
                                                        Print(",%lld,%u,%u", clientTime, times->first, times->second)));
                           } else {
                               SendReply(request, RC_NtpClocksDiffer);
                           }
                       })) {
                SendReply(request, RC_DistMandatory);
            } else {
                m_bPending = true;  // the answer to a check that it has ended counted as this one's
            }
            return;
        }
        default:
            break;
    }
    // The page may close during this call and take the object with it, so nothing follows that
    // touches a member.
    m_pRequests->Notify(request.m_iId, value);
}

/// Where the telescope is to turn: "0,hz,v", or "1,northing,easting,height" of a point on the ground.
bool MeasResultsC::ReadTarget()
{
    int isPoint = 0;
    double values[3]{};
    const int count =
        std::sscanf(m_request.m_strParameters.c_str(), "%d,%lf,%lf,%lf", &isPoint, &values[0], &values[1], &values[2]);
    // A direction needs the flag and two angles, a point the flag and three coordinates. sscanf
    // also accepts "nan" and "inf", hence the test for finite values.
    if (count < (isPoint != 0 ? 4 : 3) || !std::isfinite(values[0]) || !std::isfinite(values[1]) ||
        !std::isfinite(values[2])) {
        return false;
    }
    if (isPoint == 0) {
        m_dTargetHz = Normalise(values[0]);
        m_dTargetV = Normalise(values[1]);
        return true;
    }
    const TBL::SurveyModelC* const model = GetSurveyModel();
    const SDI::PositionC station = model->GetSetup().GetStationPosition();
    const double north = values[0] - station.GetNorthing();
    const double east = values[1] - station.GetEasting();
    // From the telescope's axis to the reflector: ground at 99 with a reflector height of 2
    // against a station at 100 with an instrument height of 1.5 gives -0.5.
    const double up = values[2] + static_cast<double>(model->GetMeasConfig().GetReflectorHeight()) -
                      station.GetHeight() - static_cast<double>(model->GetSetup().GetInstrumentHeight());
    const double distance = std::hypot(north, east);
    // Straight above or below the station there is no horizontal direction, and finite but huge
    // coordinates can still overflow.
    if (!std::isfinite(distance) || !std::isfinite(up) || distance == 0.0) {
        return false;
    }
    // East comes first, so the angle runs clockwise from north: due east is π/2, due west -π/2 and
    // so 3π/2.
    m_dTargetHz = Normalise(std::atan2(east, north));
    // Counted from the zenith: a distance of 10 and an up of -0.5 give about 1.621, just below the
    // horizon.
    m_dTargetV = std::atan2(distance, up);
    return true;
}

void MeasResultsC::GetTargetDirection(double& hz, double& v) const
{
    hz = m_dTargetHz;
    v = m_dTargetV;
}

bool MeasResultsC::SendReply(const RemoteMessageC& request, int code)
{
    return SendResponse(request, FormatReply(request.m_uNumber, code));
}

bool MeasResultsC::SendResponse(const RemoteMessageC& request, const std::string& reply)
{
    // Returns before m_bPending is touched, so a late answer to a former peer does not end the
    // wait of the present one.
    if (request.m_uPeer != m_uPeer) {
        return false;
    }
    // Cleared even if the reply gets lost, or the requests after it would be refused.
    m_bPending = false;
    return m_pChannel != nullptr && m_pChannel->Send(reply);
}

}  // namespace FDC
