#pragma once

#include "QRT_Driver.h"

namespace SDI {
class OPTMeasDataC;
}

namespace QRT {

class QuarrantModelC;

/// The total station's channel: answers at once, and tells the measuring screen what it has to do.
class DriverOptC : public InstrumentDriverC {
public:
    enum EventT {
        OE_Hz = 1000,
        OE_V,
        OE_VAndDistance,
        OE_Angles,
        OE_Distance,
        OE_TrackingOn,
        OE_TrackingOff,
        OE_ChangeFace,
        OE_Face1,
        OE_Face2,
        OE_OverviewPicture,
        OE_TelescopePicture,
        OE_Joystick,
        OE_Level,
        OE_LaserPointer,
        OE_GuideLight,
        OE_SearchRight,
        OE_SearchLeft,
        OE_SearchParameters,
        OE_Position,
        OE_TargetFollow,
        OE_TargetAdjust,
    };

    explicit DriverOptC(QuarrantModelC& model);

    /// @param event the one that asked for it decides which values are sent
    bool SendMeasurementValues(const SDI::OPTMeasDataC& measurement, int event);
    bool SendMeasurementOptError(unsigned code);
    /// The office program waits for what this event should have brought.
    void Refuse(int event);
    /// Copies the picture to where the office program wants it.
    bool SendPicture(const StringC& fileName, int event);
    bool SendCurrentStatusOpt();
    bool SendReflectorType(int type);
    /// As if the office program had asked for it.
    void SetTracking(bool on);

protected:
    void HandleLine(const std::string& line) override;

private:
    bool HandleExact(const std::string& line);
    void HandleReflector(bool isWanted);
    void HandleReflectorType(const std::string& name);
    void HandlePicture(const std::string& parameters);
    void HandleAction(const std::string& action);
    void HandlePosition(const std::string& parameters);
    void Accept(std::initializer_list<int> events);

    QuarrantModelC& m_model;
};

}  // namespace QRT
