#pragma once

#include "FDC_Channel.h"
#include "FDC_ClockCheck.h"
#include "FDC_Record.h"
#include "FDC_RemoteMessage.h"
#include "OBS_Subject.h"
#include "TBL_MeasResults.h"

namespace TBL {
class MeasurementC;
class SurveyModelC;
}  // namespace TBL

namespace FDC {

/// The outside world of the stream: records go out on the configured channel, and requests come in. What needs a screen
/// is told to the page, as (command, value); the page answers with SendReply.
class MeasResultsC : public TBL::MeasResultsC {
public:
    MeasResultsC(const FDCConfigC* config, TBL::MeasurementC* measurement, OBS::SubjectC* requests);
    ~MeasResultsC() override;

    /// False when it got lost. What the surveyor has measured, maybe a mean, stays what his next point is stored with.
    bool WriteRecord(const SDI::OPTMeasDataC& measurement, const SDI::PositionC& position);
    /// Where the records go, or their format, wants to know where the point lies.
    bool NeedsPosition() const;
    /// The last record could not tell where the point lies.
    bool IsPositionMissing() const { return m_bPositionMissing; }
    /// Follows the settings; what stays the same stays open.
    void OpenChannel();
    void CloseFile();
    bool IsOpen() const { return m_pChannel == nullptr || m_pChannel->IsOpen(); }

    /// The request that the page is being told of.
    const RemoteMessageC& GetRequest() const { return m_request; }
    void GetTargetDirection(double& hz, double& v) const;
    bool SendReply(const RemoteMessageC& request, int code);

private:
    TBL::SurveyModelC* GetSurveyModel() const;
    RecordT MakeRecord(const SDI::OPTMeasDataC& measurement, const SDI::PositionC& position) const;
    bool WriteToHostOutput(const SDI::PositionC& position);
    void OnDataReceived(std::string_view bytes);
    void TakeRequest(const RemoteMessageC& request);
    void DispatchRequest();
    bool ReadTarget();
    bool SendResponse(const RemoteMessageC& request, const std::string& reply);

    const FDCConfigC* m_pConfig;
    TBL::MeasurementC* m_pMeasurement;
    OBS::SubjectC* m_pRequests;
    std::string m_strChannel;  ///< as DescribeChannel
    std::unique_ptr<ChannelI> m_pChannel;
    unsigned m_uCounter = 1;
    bool m_bPositionMissing = false;
    RequestReaderC m_reader;
    RemoteMessageC m_request;
    unsigned m_uPeer = 0;
    bool m_bPending = false;  ///< a request waits for its answer
    double m_dTargetHz = 0.0;
    double m_dTargetV = 0.0;
    ClockCheckC m_clockCheck;
    std::shared_ptr<const void> m_pLifeMark = std::make_shared<int>();
};

}  // namespace FDC
