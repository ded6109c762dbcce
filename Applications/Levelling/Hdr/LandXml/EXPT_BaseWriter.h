#pragma once

#include "CVT_Converter.h"
#include "EXPT_LxmlModel.h"

namespace EXPT {

/// "2026-03-07T14:05:09"; a time that was never set is the first day of the computer's calendar.
std::string FormatDateTime(double dateTime);

/// What the writers of LandXML and of the maker's block have in common: values in the units of the file.
class BaseWriterC {
public:
    explicit BaseWriterC(LxmlModelC& model) : m_model(model), m_xml(model.GetXml()) {}

    enum ValueKindT {
        VK_Plain,
        VK_Angle,    ///< radians
        VK_LatLong,  ///< radians
        VK_Length,
        VK_Temperature,  ///< degrees Celsius
        VK_Pressure,     ///< millibar
        VK_Radius,       ///< a straight when undefined
        VK_Area,
        VK_Precise,
    };
    std::string FormatValue(double value, ValueKindT kind) const;

protected:
    const LxmlConfigModelC& GetConfig() const { return m_model.GetLxmlConfigModel(); }

    double ConvertValue(double value, ValueKindT kind) const;
    /// Whatever the locale says about the decimal point.
    static std::string FormatNumber(double value, int decimals);

    /// Northing, easting and height, as far as they are there. A height alone stands behind two zeros.
    std::string FormatCoordinates(const std::optional<SDI::PositionC>& position) const;
    /// Nothing when the job's coordinate system doesn't lead there, or only to a part of the coordinates.
    std::optional<SDI::PositionC> ConvertPosition(const SDI::PositionC& position, const SDI::CrsC& target) const;
    const CVT::ConverterC& GetConverter() const { return m_converter; }

    LxmlModelC& m_model;
    XmlTextC& m_xml;

private:
    double ConvertAngle(double radians, LxmlConfigModelC::AngularUnitT unit) const;
    double ConvertTemperature(double celsius) const;
    double ConvertPressure(double millibar) const;

    CVT::ConverterC m_converter;
};

}  // namespace EXPT
