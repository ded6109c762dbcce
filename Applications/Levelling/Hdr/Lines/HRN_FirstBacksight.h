#pragma once

#include "GUI_Controller.h"
#include "ODM_DbTechnicalPoint.h"

namespace HRN {

class ModelC;

/// Asks for the point of known height at which a new line starts: typed, or taken from the control job.
class FirstBacksightControllerC : public GUI::ControllerC {
public:
    explicit FirstBacksightControllerC(ModelC* model);

    void OnInitController() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnUserEvent(int event, int ctrlId) override;
    void OnF1Pressed() override;
    void OnF4Pressed() override;
    bool ConfirmClose(bool leaving) override;

private:
    enum { CTL_ControlDataMng = 1, DLG_FirstBacksight = 1 };

    StringC GetTypedId() const;
    ODM::DbTechnicalPointRefC FindTypedPoint() const;
    void TakeTypedId();
    void TakeTypedHeight();
    void ShowPoint(const ODM::DbTechnicalPointRefC& point);

    ModelC& m_model;
    StringC m_strTakenId;  ///< to which the height belongs
};

}  // namespace HRN
