#pragma once

#include "FWT_ComCommand.h"
#include "FWT_Message.h"

namespace SDI {
class CoordinatePointC;
}

namespace FWT {

class ComAdapter;
class MonitoringMeasController;
class MonitoringSet;
struct PositionMeasData;

/// Tells the office of one monitoring run, and lets it steer that run.
class SurveyLine final : public ComMessageProcessorI {
public:
    /// @param request with which the office started it; null without
    SurveyLine(ComAdapter& com, MonitoringMeasController& run, const Message* request);
    ~SurveyLine() { UnregisterRemoteCommands(); }

    void SetupRemoteBackup(const MonitoringSet& set);  ///< once, before the first message
    // The office steers this run.
    void RegisterRemoteCommands();
    void UnregisterRemoteCommands();
    void TellState(const StringC& setName, int state);
    void TellPosition(PositionMeasData data);  ///< a code of a measuring error: it could not be measured
    void ProcessMsg(Message& message) override;

private:
    ComAdapter& m_com;
    MonitoringMeasController& m_run;
    Message m_request;  ///< everything goes out with its transaction
    const bool m_bStartedByOffice;
    bool m_bActive = false;
    std::string m_strSerialNumber;
};

}  // namespace FWT
