#pragma once

#include "ABL_RangeletHelper.h"
#include "GUI_Controller.h"
#include "OBS_Observer.h"

namespace DCW {

/// The length of a joint, measured from end to end with the handheld distance meter. Closes with EC_KEY_CONT once it
/// has one.
class MeasureLengthControllerC : public GUI::ControllerC {
public:
    MeasureLengthControllerC();

    double GetLength() const { return m_dLength; }  ///< metres

    void OnInitController() override;
    void OnF2Pressed() override;

private:
    enum DialogIdT { DLG_Camera = 1 };

    void OnNewData(int error);

    ABL::RangeletHelperC m_meter;
    OBS::ObserverC m_observer;
    double m_dLength = 0.0;
};

}  // namespace DCW
