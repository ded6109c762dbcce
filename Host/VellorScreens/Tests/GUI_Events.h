/*
 * Collects the codes a control sends its observers as text like "5 6"; Take returns them and
 * empties the record for the next step.
 */
#pragma once

#include "GUI_Ctrl.h"
#include "OBS_Observer.h"

#include <string>

/// Writes down what a control tells its observers.
class EventsC {
public:
    explicit EventsC(GUI::CtrlC& ctrl)
        : m_observer([this](int code, int) { m_strCodes += (m_strCodes.empty() ? "" : " ") + std::to_string(code); })
    {
        m_observer.Attach(ctrl.GetSubject());
    }

    std::string Take() { return std::exchange(m_strCodes, ""); }

private:
    OBS::ObserverC m_observer;
    std::string m_strCodes;
};
