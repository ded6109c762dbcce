#pragma once

#include "API_Export.h"
#include "OBS_Subject.h"

namespace UTL {

/// The user's units and formats, one object for the process. The host program keeps the values.
class VELLOR_EXPORT UtilitySettingsC {
public:
    static UtilitySettingsC& Get();

    /// (0, 0) after any change; what is on the screen is then written anew.
    OBS::SubjectC* GetSubject() { return &m_subject; }

    /// 0 metre; 1 international foot; 2, 7 to 11, 17 the same in feet and inches; 3 US survey foot; 4, 12 to 16, 18 the
    /// same in feet and inches; 5 kilometre; 6 US mile.
    int GetDistanceUnit() const { return m_iDistanceUnit; }
    void SetDistanceUnit(int unit) { Set(m_iDistanceUnit, unit); }
    int GetDistanceDecimals() const { return m_iDistanceDecimals; }
    void SetDistanceDecimals(int decimals) { Set(m_iDistanceDecimals, decimals); }
    int GetFootInchFraction() const { return m_iFootInchFraction; }
    void SetFootInchFraction(int fraction) { Set(m_iFootInchFraction, fraction); }

    /// 0 gon, 1 degrees minutes seconds, 2 decimal degrees, 3 mil (6400 to the circle), 4 mil (6000).
    int GetAngleUnit() const { return m_iAngleUnit; }
    void SetAngleUnit(int unit) { Set(m_iAngleUnit, unit); }
    int GetAngleDecimals() const { return m_iAngleDecimals; }
    void SetAngleDecimals(int decimals) { Set(m_iAngleDecimals, decimals); }

    int GetCoordinateOrder() const { return m_iCoordinateOrder; }  ///< 0 easting first, 1 northing first
    void SetCoordinateOrder(int order) { Set(m_iCoordinateOrder, order); }
    int GetGeodeticOrder() const { return m_iGeodeticOrder; }  ///< 0 latitude first, 1 longitude first
    void SetGeodeticOrder(int order) { Set(m_iGeodeticOrder, order); }

    // The axis counts the other way in files and lists.
    bool GetEastingFlipped() const { return m_bEastingFlipped; }
    void SetEastingFlipped(bool flipped) { Set(m_bEastingFlipped, flipped); }
    bool GetNorthingFlipped() const { return m_bNorthingFlipped; }
    void SetNorthingFlipped(bool flipped) { Set(m_bNorthingFlipped, flipped); }

    int GetDirectionMode() const { return m_iDirectionMode; }  ///< with 4 a new orientation is labelled "azimuth"
    void SetDirectionMode(int mode) { Set(m_iDirectionMode, mode); }

    int GetDateFormat() const { return m_iDateFormat; }  ///< 0 d.m.y, 1 m/d/y, 2 y/m/d
    void SetDateFormat(int format) { Set(m_iDateFormat, format); }
    int GetTimeFormat() const { return m_iTimeFormat; }  ///< 0 24 hours, 1 12 hours with "am" and "pm"
    void SetTimeFormat(int format) { Set(m_iTimeFormat, format); }

private:
    UtilitySettingsC() = default;

    template <class T>
    void Set(T& member, T value)
    {
        if (member != value) {
            member = value;
            m_subject.Notify(0, 0);
        }
    }

    OBS::SubjectC m_subject;
    int m_iDistanceUnit = 0;
    int m_iDistanceDecimals = 3;
    int m_iFootInchFraction = 0;
    int m_iAngleUnit = 0;
    int m_iAngleDecimals = 4;
    int m_iCoordinateOrder = 0;
    int m_iGeodeticOrder = 0;
    bool m_bEastingFlipped = false;
    bool m_bNorthingFlipped = false;
    int m_iDirectionMode = 0;
    int m_iDateFormat = 0;
    int m_iTimeFormat = 0;
};

}  // namespace UTL
