#pragma once

#include "GMP_Undefined.h"
#include "GUI_ComboBoxDynCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_ModelHandler.h"
#include "OBS_Observer.h"
#include "TBL_SurveyModel.h"
#include "TPI_RunningAngles.h"

namespace TBL {

/// Shows one value of a survey model and follows it.
class MeasLineC : public GUI::ComboLineCtrlC {
public:
    /// Undefined for what the model does not have at present.
    using GetterT = double (*)(SurveyModelC& model);

    MeasLineC(SurveyModelC* model, int kind, GetterT getValue);

    void Refresh() override;

private:
    void Follow();

    GUI::ModelHandlerC m_model;
    GetterT m_getValue;
    double m_dShown = GMP::UNDEFINED;
    OBS::ObserverC m_observer;
    TPI::RunningAnglesC m_angles;
};

/// Also takes the reflector height from the user.
class ReflectorHeightLineC : public GUI::ComboLineCtrlC {
public:
    explicit ReflectorHeightLineC(SurveyModelC* model);

    void Refresh() override;

private:
    void TakeOver();
    static void ChangeMeasurement(SurveyModelC& model, float height);

    GUI::ModelHandlerC m_model;
    OBS::ObserverC m_observer;
    OBS::ObserverC m_input{[this](int code, int) {
        if (code == GUI::EV_Entered) {
            TakeOver();
        }
    }};
};

/// Lists the reflectors by the names that users know. Choosing one changes the model's configuration.
class ReflectorBoxC : public GUI::ComboBoxDynCtrlC {
public:
    explicit ReflectorBoxC(SurveyModelC* model);

    GUI::ListIteratorC* CreateListIterator() override;
    void Refresh() override;
    void RaiseEvent(int code) override;
    void TakeOver(int type);  ///< into the model

private:
    SurveyModelC* m_pModel;
    OBS::ObserverC m_observer;
};

class ReflectorLineC : public GUI::ComboLineCtrlC, public GUI::ModelHandlerC {
public:
    explicit ReflectorLineC(SurveyModelC* model);
};

/// Single distances, their mean, or tracking for whoever follows a moving prism.
class DistanceModeLineC : public GUI::ComboLineCtrlC {
public:
    explicit DistanceModeLineC(SurveyModelC* model);

    void Refresh() override;

private:
    static constexpr int ENTRY_CHOSEN = 1;

    void TakeOver();

    GUI::ModelHandlerC m_model;
    OBS::ObserverC m_observer;
    OBS::ObserverC m_input{[this](int code, int) {
        if (code == ENTRY_CHOSEN) {
            TakeOver();
        }
    }};
};

}  // namespace TBL
