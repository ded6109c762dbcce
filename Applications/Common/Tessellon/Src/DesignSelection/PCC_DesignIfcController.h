#pragma once

#include "GUI_GController.h"

namespace GSV {
class GeospatialViewCtrlC;
}

namespace PCC {

class AppModel;

/// Makes the objects that are selected on a map of the building model the reference, or the whole model.
class DesignIfcController : public GUI::GControllerC {
public:
    void OnInitController() override;
    void OnF1Pressed() override;
    void OnF3Pressed() override;  ///< writes the model into the log; a key without a label

private:
    enum { DLG_Main = 1 };

    AppModel* GetAppModel() const;
    void InitGsv();
    void InitContextMenu();
    bool CreateIfcReference();

    GSV::GeospatialViewCtrlC* m_gsv = nullptr;
};

}  // namespace PCC
