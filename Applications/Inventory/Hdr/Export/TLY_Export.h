#pragma once

#include "API_Export.h"
#include "GUI_Controller.h"
#include "GUI_StandardDialog.h"

#include <memory>
#include <optional>

namespace GUI {
class CheckBoxCtrlC;
class ProgressDialogC;
}  // namespace GUI

namespace TLY {

class InventoryModelC;
class NewFileLinesC;
class PointRowDataC;
struct ExportT;

enum ExportFormatT { EF_InventoryData = 0, EF_NorthFirst = 1, EF_EastFirst = 2 };
enum ExportCoordinatesT { EC_Wgs84 = 0, EC_LocalGrid = 1 };

/// What goes into the file, and where that is.
class VELLOR_EXPORT ExportDialogC : public GUI::StandardDialogC {
public:
    explicit ExportDialogC(InventoryModelC& model);
    ~ExportDialogC() override;

    void OnInitDialog() override;
    void UpdateData() override;  ///< all choices into the model

    virtual void OnCtrlChanged();  ///< enables what goes with the choices

    StringC GetPath() const;  ///< of the new file

protected:
    bool IsInventoryData() const;  ///< the format

    InventoryModelC& m_model;

private:
    // The dialog's.
    GUI::ComboLineCtrlC* AddChoice(int label, std::initializer_list<int> entries, int chosen);
    GUI::CheckBoxCtrlC* AddCheckBox(int label, bool checked);

    std::unique_ptr<NewFileLinesC> m_pFileLines;
    GUI::ComboLineCtrlC* m_pFormat = nullptr;
    GUI::ComboLineCtrlC* m_pCompanyName = nullptr;
    GUI::ComboLineCtrlC* m_pComment = nullptr;
    GUI::CheckBoxCtrlC* m_pItemIdAsKey = nullptr;
    GUI::CheckBoxCtrlC* m_pTime = nullptr;
    GUI::CheckBoxCtrlC* m_pIncludePosition = nullptr;
    GUI::ComboLineCtrlC* m_pCoordinatesType = nullptr;
};

/// Writes the items of the list of points into a file. Closes with EC_KEY_CONT once that is done.
class VELLOR_EXPORT ExportControllerC : public GUI::ControllerC {
public:
    explicit ExportControllerC(InventoryModelC* model);

    void OnInitController() override;
    void OnUserEvent(int event, int ctrlId) override;
    void OnF1Pressed() override;

protected:
    enum DialogIdT { DLG_Export = 1 };

    InventoryModelC& GetInventoryModel() const;
    ExportDialogC& GetExportDialog() const;
    virtual ExportDialogC* CreateExportDialog();  ///< called once; the controller owns it

    // Columns of a derived application. Each text goes into the file as it is.
    virtual StringC GetAdditionalHeader() { return {}; }                        ///< begins with a comma
    virtual StringC GetAdditionalItemData(const PointRowDataC&) { return {}; }  ///< begins with a comma
    virtual StringC GetAdditionalAttributeData(const PointRowDataC&) { return {}; }

private:
    std::optional<ExportT> MakeFile(GUI::ProgressDialogC& progress);  ///< nothing when cancelled, or when it fails
    StringC DescribeResult(const ExportT& file, const StringC& fileName) const;
};

}  // namespace TLY
