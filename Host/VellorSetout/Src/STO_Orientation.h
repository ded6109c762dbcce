#pragma once

#include "API_String.h"
#include "GMP_Line.h"
#include "GMP_Undefined.h"
#include "SDI_Position.h"

namespace ODM {
class DbDatabaseC;
}

namespace STO {

class ConfigModelC;

/// What counts as ahead where no line says so: what the settings name, else what the sensor knows, else the direction
/// in which the surveyor walks, else north.
class OrientationC {
public:
    /// Reads the point that the settings name.
    void Prepare(const ConfigModelC& config, ODM::DbDatabaseC* stakeoutJob);
    void ForgetWalk();
    void FollowWalk(const SDI::PositionC& position, const SDI::PositionC& target);

    /// As a bearing, and in words. Computed for this place; sensorAhead may be undefined.
    void Update(const SDI::PositionC& position, const SDI::PositionC& lastStaked, double sensorAhead);
    double GetBearing() const { return m_dBearing; }
    const StringC& GetText() const { return m_strText; }

private:
    int m_iKind = 0;
    StringC m_strReference;
    SDI::PositionC m_reference;
    SDI::PositionC m_walkStart;
    double m_dWalk = GMP::UNDEFINED;
    double m_dBearing = GMP::UNDEFINED;
    StringC m_strText;
};

/// The line that the settings name, as a straight one with its direction beside this place; empty without one.
GMP::LineC FindOrientationLine(const ConfigModelC& config, ODM::DbDatabaseC* stakeoutJob, const SDI::PositionC& place);

}  // namespace STO
