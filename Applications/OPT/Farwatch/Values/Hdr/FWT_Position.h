#pragma once

#include "API_String.h"
#include "FWT_AlignmentAzimuth.h"
#include "ODM_DbPointResult.h"
#include "SDI_CoordinatePoint.h"

#include <memory>

namespace FWT {

/// One target that is watched. Set, measuring and results share the object.
class Position {
public:
    virtual ~Position() = default;

    static std::shared_ptr<Position> Create() { return std::make_shared<Position>(); }
    /// Knows neither the record nor the time of the last measurement.
    virtual std::shared_ptr<Position> Clone() const;
    std::shared_ptr<Position> Copy() const { return Clone(); }

    const StringC& GetName() const { return m_strName; }  ///< the point id; unique in its set
    void SetName(const StringC& name) { m_strName = name; }
    const StringC& GetReflectorName() const { return m_strReflectorName; }
    void SetReflectorName(const StringC& name) { m_strReflectorName = name; }
    /// Where it is when nothing moves. The set's own: neither a measurement nor the job's point changes it.
    SDI::CoordinatePointC GetCoordinates() const { return m_coordinates; }
    void SetCoordinates(const SDI::CoordinatePointC& coordinates) { m_coordinates = coordinates; }
    /// Where the telescope looks for it: where it was accepted last.
    SDI::CoordinatePointC GetExpected() const { return m_expected; }
    void SetExpected(const SDI::CoordinatePointC& coordinates) { m_expected = coordinates; }
    /// Whatever the limits said to it. What is shown, sent and told.
    SDI::CoordinatePointC GetLastMeasured() const { return m_lastMeasured; }
    void SetLastMeasured(const SDI::CoordinatePointC& coordinates) { m_lastMeasured = coordinates; }

    ODM::DbPointResultRefC m_refPR;  ///< its record in the job; null until it is stored
    bool m_bLastMeasured = false;    ///< the last try of this run gave the last place
    double m_dLastMeasTime = 0.0;    ///< date-time; 0 until this run has measured it
    AlignmentAzimuth m_alignmentAzimuth;

private:
    StringC m_strName;
    StringC m_strReflectorName;
    SDI::CoordinatePointC m_coordinates;
    SDI::CoordinatePointC m_expected;
    SDI::CoordinatePointC m_lastMeasured;
};

}  // namespace FWT
