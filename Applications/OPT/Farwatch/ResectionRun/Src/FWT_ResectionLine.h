#pragma once

#include "FWT_Message.h"

namespace FWT {

class ComAdapter;
class MeasurementEngineI;
struct PositionMeasData;
struct ResectionResultsData;
struct ResectionTargetData;

/// Tells the office of one station setup, and lets it steer the measuring.
class ResectionLine {
public:
    /// @param request with which the office started it; null without
    ResectionLine(ComAdapter& com, MeasurementEngineI& run, const Message* request);
    ~ResectionLine() { DetachRemoteCommands(); }
    ResectionLine(const ResectionLine&) = delete;
    ResectionLine& operator=(const ResectionLine&) = delete;

    // The office steers this run.
    void AttachRemoteCommands();
    void DetachRemoteCommands();
    void TellState(const StringC& setName, int state);
    void TellPosition(PositionMeasData data);  ///< a code of a measuring error: it could not be measured
    void TellResult(const ResectionResultsData& result, const std::vector<ResectionTargetData>& targets);

private:
    ComAdapter& m_com;
    MeasurementEngineI& m_run;
    Message m_request;  ///< everything goes out with its transaction
    std::string m_strSerialNumber;
};

}  // namespace FWT
