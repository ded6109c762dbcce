#pragma once

#include "GUI_ModelHandler.h"
#include "OBS_Observer.h"

namespace GSV {
class GeospatialViewCtrlC;
}

namespace WP {

class SetoutModelC;

/// What a stake view helper observes and works on.
class StakeViewHelperDataC {
public:
    StakeViewHelperDataC(OBS::Param0T onModelChanged, OBS::Param0T onCalculatorChanged, OBS::CommandC* owner)
        : m_modelObserver(onModelChanged, owner, 0), m_calculatorObserver(onCalculatorChanged, owner, 0)
    {
    }

    OBS::ObserverC m_modelObserver;
    OBS::ObserverC m_calculatorObserver;
    GSV::GeospatialViewCtrlC* m_pView = nullptr;
    SetoutModelC* m_pSetoutModel = nullptr;  ///< that of construction time
    GUI::ModelHandlerC m_modelHandler;       ///< keeps it alive
};

}  // namespace WP
