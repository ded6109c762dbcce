#pragma once

#include "GUI_ComboBoxDynCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_TabbedController.h"
#include "GUI_TableDialog.h"
#include "OBS_Observer.h"

#include <memory>

namespace GTK {

class GtkModelC;
class GtkReferencesControllerC;
class GtkReferencesListCtrlC;
class GtkReferencesListIteratorC;
class GtkReferencesMapControllerC;

/// The box of a line's choice; its list is the selection screen.
class GtkReferenceComboBoxC : public GUI::ComboBoxDynCtrlC, public GUI::ControllerC {
public:
    GtkReferenceComboBoxC(GtkModelC* model, bool browseOnly);
    ~GtkReferenceComboBoxC() override;

    GtkModelC& GetGtkModel() const;
    void RefreshList(bool reload);  ///< of the screen, when it is open

    GUI::ListIteratorC* GetListIterator() override;
    void PositionList(int = 0) override;
    GUI::TableDialogC* OpenSelection() override;
    void OnActiveControllerClosed(int id, int exitCode) override;

private:
    std::unique_ptr<GtkReferencesListIteratorC> m_pList;  ///< the model's, unless another box has made that
    bool m_bBrowseOnly;
};

/// Choice of a reference line. Observers get EV_Chosen.
/// @param browseOnly lines can neither be edited nor imported, and the model's own job is listed
class GtkReferenceComboLineC : public GUI::ComboLineCtrlC {
public:
    explicit GtkReferenceComboLineC(GtkModelC* model, bool browseOnly = false);
    GtkReferenceComboBoxC* GetReferenceComboBox() const;
};

/// The lines as a list and on the map. Closes with EC_KEY_CONT when the model has built the chosen one; otherwise the
/// choice is what it was before.
class GtkReferenceSelectionControllerC : public GUI::TabbedControllerC {
public:
    GtkReferenceSelectionControllerC(GtkModelC* model, bool browseOnly);

    /// An action of the owner on the list page; it runs after the chosen line was built.
    void SetF4Key(const StringC& text, void (*callback)());
    void RefreshList(bool reload);

    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void OnTabChange(int entered, int left) override;
    void OnF1Pressed() override;

private:
    GtkModelC& GetGtkModel() const;

    GtkReferencesControllerC* m_poReferencesController;
    GtkReferencesMapControllerC* m_poMapViewController = nullptr;
    OBS::ObserverC m_jobObserver;
    StringC m_strSavedUnique;
    bool m_bNoneSaved = false;
};

/// The page with the list.
class GtkReferencesControllerC : public GUI::ControllerC {
public:
    enum DialogIdT { DLG_References = 1 };
    enum ControllerIdT { CTL_Edit = 3, CTL_Import = 4 };

    GtkReferencesControllerC(GtkModelC* model, bool browseOnly);

    void SetF4Key(const StringC& text, void (*callback)());
    void RefreshList(bool reload);

    void OnActiveControllerClosed(int id, int exitCode) override;
    bool CanRun(WhereToRunFlagT where) override { return where == WTR_TabbedDialog; }
    void OnF3Pressed() override;
    void OnF4Pressed() override;
    void OnF5Pressed() override;

private:
    GtkModelC& GetGtkModel() const;
    void UpdateKeys();

    OBS::ObserverC m_importObserver;
    void (*m_pF4Callback)() = nullptr;
    bool m_bBrowseOnly;
};

class GtkReferencesDialogC : public GUI::TableDialogC {
public:
    explicit GtkReferencesDialogC(GtkModelC* model);
    GtkReferencesListCtrlC* GetListCtrl() const { return m_pListCtrl; }

private:
    GtkReferencesListCtrlC* m_pListCtrl;
    OBS::ObserverC m_listObserver;
};

}  // namespace GTK
