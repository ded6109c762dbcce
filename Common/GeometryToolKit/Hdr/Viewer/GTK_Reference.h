#pragma once

#include "GTK_MapView.h"
#include "GUI_StandardDialog.h"
#include "GUI_TabbedDialog.h"
#include "GUI_TableDialog.h"
#include "OBS_Observer.h"

#include <memory>
#include <vector>

namespace GUI {
class ComboLineCtrlC;
}

namespace GTK {

class GtkElementsPageDialogC;
class GtkReference2DC;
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
    GUI::ComboLineCtrlC* GetLine(int ctrlId) const;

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
    GUI::ModelHandlerC m_model;  ///< the page outlives its controller's hold on it
    std::unique_ptr<GtkSegmentListIteratorC> m_pList;
    GtkSegmentListCtrlC* m_pListCtrl;
    OBS::ObserverC m_listObserver;
};

/// Shows the line in use and stores its name, chainages and elements. An application may add children: CTL_Editor edits
/// an element and leaves its result in the model, CTL_LineEditor changes the line itself.
class GtkReferenceControllerC : public GtkMapViewControllerC {
public:
    enum DialogIdT { DLG_Reference = 1, DLG_Menu = 2 };
    enum ControllerIdT { CTL_LineEditor = 1, CTL_Editor = 2, CTL_Vertical = 3 };

    ~GtkReferenceControllerC() override;

    void RefreshElements();
    virtual void SetFunctionKeys(int pageId);
    /// The editor's next element comes behind the current one.
    void StartInsert();

    GSV::GeospatialViewDialogC* GetMapViewDialog() const override;
    void OnInitController() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    bool ConfirmClose(bool leaving) override;
    void OnF1Pressed() override;
    void OnF2Pressed() override;  ///< the application's own menu of elements
    void OnF3Pressed() override;  ///< the editor's next element takes the place of the current one
    void OnF4Pressed() override;  ///< deletes the current element

protected:
    /// @param editableTypes kinds of elements that the line takes
    GtkReferenceControllerC(GtkModelC* model, std::vector<int> editableTypes);
    virtual bool IsEdited() const;  ///< and not stored yet

private:
    enum class AnswerT { MoveAll, OnlyNext, Leave };

    GtkReferenceDialogC* GetReferenceDialog() const;
    AnswerT ConfirmMoveFollowing(bool compare) const;
    void ApplySegmentCopy();
    void Finish(int result);

    std::vector<int> m_editableTypes;
    OBS::ObserverC m_modelObserver;
};

/// The line in plan.
class GtkHzReferenceControllerC : public GtkReferenceControllerC {
public:
    explicit GtkHzReferenceControllerC(GtkModelC* model);
    void OnF5Pressed() override;  ///< the profile

private:
    bool IsEdited() const override;
};

/// The profile of a line. Only EC_KEY_CONT keeps its edits.
class GtkVertReferenceControllerC : public GtkReferenceControllerC {
public:
    explicit GtkVertReferenceControllerC(GtkModelC* model);
    ~GtkVertReferenceControllerC() override;
    void OnControllerClosed(int exitCode) override;

private:
    bool IsEdited() const override;

    // When the screen came up.
    std::unique_ptr<const GtkReference2DC> m_pBefore;
    bool m_bChangedBefore;
};

}  // namespace GTK
