#pragma once

#include "ABL_SurveyControlSelector.h"
#include "GUI_Application.h"
#include "GUI_ModelHandler.h"
#include "TPI_Borrowed.h"

namespace QRT {

class QuarrantModelC;

/// The field end of an office program's link: that program draws, and measures with the instruments here.
class QuarrantApplicationC : public GUI::ApplicationC, public GUI::ModelHandlerC {
public:
    enum ControllerIdT { CTL_BeginPanel = 1, CTL_SurveyOpt = 2, CTL_SurveyGps = 3 };

    QuarrantApplicationC();

    QuarrantModelC& GetQuarrModel() const;

    void OnInitApplication() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnApplicationClosed(int exitCode) override;
    bool Close(int exitCode, bool ask = false) override;
    void OnSHF3Pressed() override;  ///< tracking on and off, on every screen
    void OnSHF4Pressed() override;

private:
    std::unique_ptr<GUI::ControllerC> CreateController(int id) override;
    void PutStationAside();
    void RunSurvey();

    ABL::SurveyControlSelectorC m_oCtrlSelector{this};
    TPI::BorrowedC m_configBefore{TPI::BorrowedC::BS_Configuration};
    TPI::BorrowedC m_stationBefore{TPI::BorrowedC::BS_Station};
    bool m_bQuitAsked = false;
};

}  // namespace QRT
