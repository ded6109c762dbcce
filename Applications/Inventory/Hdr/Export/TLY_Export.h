#pragma once

#include "API_Export.h"
#include "GUI_Controller.h"
#include "GUI_StandardDialog.h"

namespace GUI {
class ComboLineCtrlC;
}

namespace TLY {

class InventoryModelC;
class PointRowDataC;

enum ExportFormatT { EF_InventoryData = 0, EF_NorthFirst = 1, EF_EastFirst = 2 };
enum ExportCoordinatesT { EC_Wgs84 = 0, EC_LocalGrid = 1 };

/// What goes into the file, and where that is.
class VELLOR_EXPORT ExportDialogC : public GUI::StandardDialogC {
public:
    enum CtrlIdT {
        CI_Format = 1,
        CI_Device = 2,
        CI_Folder = 3,
        CI_FileName = 4,
        CI_Company = 5,
        CI_Comment = 6,
        CI_ItemIdAsKey = 7,
        CI_Time = 8,
        CI_IncludePosition = 9,
        CI_Coordinates = 10,
    };

    explicit ExportDialogC(InventoryModelC& model);

    void OnInitDialog() override;
    void OnDialogActivated() override;
    void RefreshControls() override;
    void UpdateData() override;

    virtual void OnCtrlChanged(int ctrlId);  ///< enables what goes with the user's choice

protected:
    InventoryModelC& m_model;
};

/// Writes the items of the list of points into a file. Closes with EC_KEY_CONT once that is done.
class VELLOR_EXPORT ExportControllerC : public GUI::ControllerC {
public:
    explicit ExportControllerC(InventoryModelC* model);

    void OnControllerActivated() override;
    void OnUserEvent(int event, int ctrlId) override;
    void OnF1Pressed() override;

protected:
    enum DialogIdT { DLG_Export = 1 };

    InventoryModelC& GetInventoryModel() const;
    virtual ExportDialogC* CreateExportDialog();  ///< called once; the controller owns it

    // Columns of a derived application. Each text goes into the file as it is.
    virtual StringC GetAdditionalHeader();                            ///< begins with a comma
    virtual StringC GetAdditionalItemData(const PointRowDataC& row);  ///< begins with a comma
    virtual StringC GetAdditionalAttributeData(const PointRowDataC& row);
};

}  // namespace TLY
