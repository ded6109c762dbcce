#pragma once

#include "GUI_Controller.h"

namespace HRN {

class ModelC;
class PointListCtrlC;

/// The stored sights of the current line. Takes its last station back, and leads to the export.
class DataControllerC : public GUI::ControllerC {
public:
    explicit DataControllerC(ModelC* model);
    ~DataControllerC() override;

    void OnControllerActivated() override;
    void OnF1Pressed() override;
    void OnF4Pressed() override;
    void OnSHF4Pressed() override;

private:
    enum IdT { DID_Points = 1, CTL_Export = 3 };

    ModelC& GetLevelling() const;
    void RefreshList();

    PointListCtrlC* m_pListCtrl;  ///< the dialog's
};

}  // namespace HRN
