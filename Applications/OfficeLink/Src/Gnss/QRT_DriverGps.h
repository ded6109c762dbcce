#pragma once

#include "QRT_Driver.h"

namespace SDI {
class GpsMeasDataC;
class PositionC;
}  // namespace SDI

namespace QRT {

class QuarrantModelC;

enum GnssRecordT { GR_Position = 0, GR_PositionWhileMeasuring = 1, GR_Measurement = 2 };

/// One position as the office program reads it; empty when the receiver does not tell its satellites. Behind the word
/// UTC stands the receiver's own time, which is ahead of it: the office program counts on that.
StringC FormatGnssRecord(const SDI::GpsMeasDataC& measurement, const SDI::PositionC& position, GnssRecordT kind);

/// The receiver's channel.
class DriverGpsC : public InstrumentDriverC {
public:
    enum EventT { GE_PositionsOn = 2000, GE_Start, GE_Stop, GE_SkyPlot };

    explicit DriverGpsC(QuarrantModelC& model);

    void SendInstrumentInfo(const SDI::GpsMeasDataC& measurement);
    bool SendGnssRecord(const SDI::GpsMeasDataC& measurement, const SDI::PositionC& position, GnssRecordT kind);

protected:
    void HandleLine(const std::string& line) override;

private:
    void HandlePointInfo(const std::string& parameters);

    QuarrantModelC& m_model;
};

}  // namespace QRT
