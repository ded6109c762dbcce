#pragma once

#include "GTK_MapView.h"
#include "GUI_StandardDialog.h"
#include "GUI_TabbedDialog.h"
#include "GUI_TableDialog.h"
#include "OBS_Observer.h"
#include "OBS_Subject.h"

#include <memory>

namespace GTK {

class GtkElementsPageDialogC;
class GtkGeneralPageDialogC;
class GtkReferenceControllerC;
class GtkSegmentListCtrlC;
class GtkSegmentListIteratorC;

/// Name, chainages, elements and map of a line.
class GtkReferenceDialogC : public GUI::TabbedDialogC {
public:
    enum PageIdT { PID_General = 1, PID_Elements = 2, PID_Map = 3 };

    GtkReferenceDialogC(GtkModelC* model, GtkReferenceControllerC* controller);

    GtkElementsPageDialogC* GetElementsPage() const { return m_pElementsPage; }
    GtkMapViewDialogC* GetMapPage() const { return m_pMapPage; }

    void OnTabChange(int entered, int left) override;

private:
    void AddDialogPage(GUI::BaseDialogC* page, int id, int text);

    GtkReferenceControllerC* m_pReferenceController;
    GtkElementsPageDialogC* m_pElementsPage = nullptr;
    GtkMapViewDialogC* m_pMapPage = nullptr;
};

class GtkGeneralPageDialogC : public GUI::StandardDialogC {
public:
    enum CtrlIdT { CID_Name = 1, CID_StartChainage = 2, CID_Length = 3, CID_EndChainage = 4 };

    GtkGeneralPageDialogC(GtkModelC* model, GtkReferenceControllerC* controller);
    void RefreshControls() override;

private:
    void OnControlChanged(int ctrlId);
    void ChangeName();

    GtkModelC* m_pModel;
    GtkReferenceControllerC* m_pReferenceController;
    OBS::ObserverC m_ctrlObserver;
};

class GtkElementsPageDialogC : public GUI::TableDialogC {
public:
    GtkElementsPageDialogC(GtkModelC* model, GtkReferenceControllerC* controller);
    ~GtkElementsPageDialogC() override;
    GtkSegmentListCtrlC* GetListCtrl() const { return m_pListCtrl; }

private:
    GtkModelC* m_pModel;
    std::unique_ptr<GtkSegmentListIteratorC> m_pList;
    GtkSegmentListCtrlC* m_pListCtrl;
    OBS::ObserverC m_listObserver;
};

/// Shows the line in use and stores its name, chainages and elements. Elements are edited by a child of the
/// application's own, CTL_Editor, that leaves its result in the model.
class GtkReferenceControllerC : public GtkMapViewControllerC {
public:
    enum DialogIdT { DLG_Reference = 1, DLG_Menu = 2 };
    enum ControllerIdT { CTL_Editor = 2, CTL_Vertical = 3 };

    explicit GtkReferenceControllerC(GtkModelC* model);
    ~GtkReferenceControllerC() override;

    void RefreshElements();
    void SetFunctionKeys(int pageId);
    /// Makes room for an element that an editor is to build.
    virtual void StartInsert() = 0;

    GSV::GeospatialViewDialogC* GetMapViewDialog() const override;
    bool SetModel(GUI::ModelC* model) override;
    void OnInitController() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnF1Pressed() override;
    void OnF2Pressed() override;
    void OnF3Pressed() override;
    void OnF4Pressed() override;  ///< deletes the current element

protected:
    /// Whether an edited element is to be applied, and whether what follows moves along. The user decides, unless
    /// nothing follows or nothing has moved.
    bool ConfirmMoveFollowing(bool compare);
    bool IsMoveFollowing() const { return m_bMoveFollowing; }
    void SetElementsChanged() { m_bElementsChanged = true; }
    /// Puts the editor's element into the line. False for a kind that this line does not take.
    void ApplySegmentCopy(int exitCode, std::initializer_list<int> types);

private:
    GtkReferenceDialogC* GetReferenceDialog() const;

    OBS::ObserverC m_modelObserver;
    bool m_bMoveFollowing = false;
    bool m_bElementsChanged = false;
};

/// The line in plan.
class GtkHzReferenceControllerC : public GtkReferenceControllerC {
public:
    using GtkReferenceControllerC::GtkReferenceControllerC;
    void StartInsert() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnF5Pressed() override;  ///< the profile
};

/// The profile of a line.
class GtkVertReferenceControllerC : public GtkReferenceControllerC {
public:
    using GtkReferenceControllerC::GtkReferenceControllerC;
    void StartInsert() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
};

}  // namespace GTK
