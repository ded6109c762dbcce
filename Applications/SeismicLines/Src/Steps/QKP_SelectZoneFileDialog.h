#pragma once

#include "ABL_JobHelperRef.h"
#include "GUI_StandardDialog.h"
#include "OBS_Observer.h"
#include "QKP_Texts.h"
#include "QKP_ZonesDataFile.h"

namespace ABL {
class JobComboLineC;
}
namespace GTK {
class GtkFileComboLineC;
}
namespace GUI {
class ComboLineCtrlC;
}

namespace QKP {

class QuakepinModelC;

/// Choice of a zone source, with what it holds.
class SelectZoneFileDialogC : public GUI::StandardDialogC {
public:
    enum CtrlT { CT_Type = 1, CT_Shapefile = 2, CT_ZoneFile = 3, CT_Job = 4, CT_Count = 5, CT_Description = 6 };

    /// @param keys of the screen; F4 is there while the source can be looked at
    SelectZoneFileDialogC(QuakepinModelC* model, GUI::FunctionKeyEventI& keys);

    ZoneSourceT::KindT GetZoneFileType() const;
    /// Full path of the file, or the job's name; empty when none is chosen.
    StringC GetFileName() const;
    /// The one that was chosen isn't there, and the user has chosen no other.
    bool IsFileMissing() const;
    int GetDevice() const;
    /// The chosen job, opened; null for another type and without one.
    ODM::DbDatabaseC* OpenJob();

    void OnInitDialog() override;
    /// Whose points are staked, and where files have to lie.
    void Explain();
    /// Looks into the chosen source and shows what it holds. Nothing when it holds no zones that can be read.
    std::optional<ZoneSourceT> ScanSource();

private:
    void ShowSourceCtrl();
    GTK::GtkFileComboLineC* AddFiles(int id, TextT title, const wchar_t* extension, const wchar_t* set);

    QuakepinModelC& m_model;
    GUI::FunctionKeyEventI& m_keys;
    ABL::JobHelperRefC m_job;
    // Held by the dialog.
    GUI::ComboLineCtrlC* m_pZoneFileType;
    GTK::GtkFileComboLineC* m_pShapefileCombo;
    GTK::GtkFileComboLineC* m_pZoneFileCombo;
    ABL::JobComboLineC* m_pJobCombo;
    GUI::ComboLineCtrlC* m_pZoneCountCtrl;
    GUI::ComboLineCtrlC* m_pDescriptionCtrl;

    OBS::ObserverC m_oTypeChangedCmd{[this](int, int) {
        ShowSourceCtrl();
        ScanSource();
    }};
    OBS::ObserverC m_oSourceChangedCmd{[this](int, int) { ScanSource(); }};
};

}  // namespace QKP
