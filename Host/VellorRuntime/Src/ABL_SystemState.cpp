/*
 * Holds which sensor is in use and answers what the connected hardware allows, asking the
 * simulated world afresh each time. Only the chosen kind is remembered; a change of it is refused
 * while locks are held and is otherwise told to the observers.
 */
#include "ABL_SystemState.h"

#include "SDI_Position.h"
#include "SIM_World.h"

ABL::SystemStateC* ABL_SystemState()
{
    static auto& state = *new ABL::SystemStateC;
    return &state;
}

namespace ABL {

int SystemStateC::GetSensorKind(bool) const
{
    // Chosen at the first question and kept from then on, even if that sensor is disconnected
    // later.
    if (m_iSensorKind == 0) {
        m_iSensorKind = IsSensorPresent(SK_Opt) ? SK_Opt : SK_Gnss;
    }
    return m_iSensorKind;
}

bool SystemStateC::SetSensorKind(int kind)
{
    // Comes before the other checks: asking for the present kind succeeds even under a lock, and
    // nobody is notified.
    if (kind == GetSensorKind()) {
        return true;
    }
    if (m_iLocks > 0 || !IsSensorPresent(kind)) {
        return false;
    }
    m_iSensorKind = kind;
    m_subject.Notify(SystemChanged, kind);
    return true;
}

bool SystemStateC::IsSensorPresent(int kind) const
{
    return SIM::WorldC::Get().IsConnected(kind);
}

bool SystemStateC::IsPositionAvailable() const
{
    return IsSensorPresent(SK_Gnss) && SIM::WorldC::Get().GetRover().kind != 0;
}

bool SystemStateC::IsPositionValid(const SDI::PositionC& position) const
{
    return position.GetNumOfDimensions() >= 2;
}

bool SystemStateC::HasOption(int option) const
{
    return (option == OP_OverviewCamera || option == OP_TelescopeCamera) && IsSensorPresent(SK_Opt) &&
           SIM::WorldC::Get().HasFeature(option);
}

}  // namespace ABL
