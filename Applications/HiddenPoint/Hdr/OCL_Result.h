#pragma once

#include "ABL_CodeControllerConfig.h"
#include "ABL_IdGenerator.h"
#include "GUI_TabbedController.h"
#include "OCL_Measurement.h"

namespace OCL {

/// Shows the hidden point and stores it. Closes with EC_KEY_CONT for the next one, with EC_KEY_QUIT after the last.
class ResultControllerC : public GUI::TabbedControllerC, public HiddenPtMeasurementC {
public:
    enum ControllerIdT { CTL_Average = 4 };
    enum PageT { PG_Result = 0, PG_Code = 1, PG_Map = 2 };

    explicit ResultControllerC(OCLModelC* model);

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnTabChange(int entered, int left) override;

    void OnF1Pressed() override;
    void OnF5Pressed() override;
    void OnSHF5Pressed() override;

private:
    void SetKeys();
    void StoreCodeAndPoint(int exitCode);
    bool StoreHiddenPoint();
    bool WriteResults(const ODM::DbTechnicalPointRefC& point);
    void ShowMeasurement() const;
    /// True when the user has to look at the mean.
    bool ReportAveraging();
    void Finish();

    ABL::CodeControllerConfigC m_code;
    bool m_bCodeSeen = false;
    ABL::IdGeneratorC m_idGenerator;
    int m_iExitCode = 0;
    StringC m_strNotice;  ///< once it has closed
};

/// What is said about several measurements of one point.
struct SurveyPointAveraging {
    int m_iText = 0;       ///< host text; 0 for none
    bool m_bEdit = false;  ///< they differ too much
};
SurveyPointAveraging CheckAveraging(int mode, bool isWanted, int measurements, int inMean);

}  // namespace OCL
