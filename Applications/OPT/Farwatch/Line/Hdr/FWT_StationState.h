#pragma once

#include "API_String.h"

#include <memory>

namespace FWT {

class ApplicationStateChangerI;
class MeasurementEngineI;
class MonitoringSet;
class ResectionSet;

/// What the office can ask and steer at any time. Each part of the application keeps its own lines true.
struct StationState {
    enum SetKindT { SK_None = 0, SK_Monitoring = 1, SK_Resection = 2 };

    int m_iAppState = 0;  ///< AppStateT
    ApplicationStateChangerI* m_pChanger = nullptr;

    StringC m_strSetName;
    int m_iMeasuringState = 0;  ///< 1 stopped, 2 measuring, 3 paused
    int m_iSetKind = SK_None;
    MeasurementEngineI* m_pEngine = nullptr;  ///< while a set is being measured

    std::shared_ptr<const MonitoringSet> m_spMonitoringSet;
    std::shared_ptr<const ResectionSet> m_spResectionSet;
};

}  // namespace FWT
