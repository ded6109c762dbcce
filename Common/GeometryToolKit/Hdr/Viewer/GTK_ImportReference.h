#pragma once

#include "GUI_Controller.h"
#include "GUI_StandardDialog.h"
#include "OBS_Observer.h"

namespace ABL {
class FileComboLineCtrlC;
class JobComboBoxC;
class MemoryDeviceCtrlC;
}  // namespace ABL

namespace GUI {
class ComboLineCtrlC;
}

namespace GTK {

class GtkModelC;
class GtkReferenceComboLineC;

/// Choice of a line of another job, or of road-design files.
class GtkImportReferenceDialogC : public GUI::StandardDialogC {
public:
    enum CtrlIdT {
        CID_DataSource = 1,
        CID_Job = 2,
        CID_CoordinateSystem = 3,
        CID_Reference = 4,
        CID_Device = 5,
        CID_AlignmentFile = 6,
        CID_ProfileFile = 7,
        CID_WhereFilesLie = 8,
    };

    explicit GtkImportReferenceDialogC(GtkModelC* model);

    bool IsReferenceSelected() const;
    void SaveLastImportParameters();  ///< the next import begins with them
    void UpdateData() override;

private:
    void ShowSource(bool isFirst);
    void ShowJobLines(bool isFirst);
    void CreateKvtRoadFileCombolines();
    void OnImportDataSourceChange();
    void OnImportJobChange(bool isFirst);
    void InitKvtFileBrowserPath();
    void ShowCoordinateSystem();

    GtkModelC* m_pModel;
    // Of the present source, on the page; the others are null.
    ABL::JobComboBoxC* m_pJobBox = nullptr;
    GtkReferenceComboLineC* m_pReferenceLine = nullptr;
    ABL::MemoryDeviceCtrlC* m_pDevice = nullptr;
    ABL::FileComboLineCtrlC* m_pAlignmentFile = nullptr;
    ABL::FileComboLineCtrlC* m_pProfileFile = nullptr;
    OBS::ObserverC m_sourceObserver;
    OBS::ObserverC m_jobObserver;
    OBS::ObserverC m_deviceObserver;
};

/// Brings reference lines into the model's job. Closes with EC_KEY_CONT after the last one.
class GtkImportReferenceControllerC : public GUI::ControllerC {
public:
    explicit GtkImportReferenceControllerC(GtkModelC* model);

    StringC GetStoredName() const { return m_strStoredName; }  ///< of the line stored last
    void OnF1Pressed() override;

private:
    GtkModelC& GetGtkModel() const;
    bool BuildReference();

    StringC m_strStoredName;
    GtkImportReferenceDialogC* m_pDialog;
};

}  // namespace GTK
