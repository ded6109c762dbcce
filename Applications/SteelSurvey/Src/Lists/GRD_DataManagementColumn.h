#pragma once

#include "ABL_DMPointEditController.h"
#include "ABL_DMPointNewController.h"
#include "GRD_Column.h"
#include "GUIEx_AsyncCommand.h"
#include "GUI_ModelHandler.h"
#include "ODM_DbApplication.h"

namespace GUI {
class ComboLineCtrlC;
class StandardDialogC;
}  // namespace GUI

namespace GRD {

/// Stores the computed centre of a new column as a point, after which the column has name and measured centre.
class ColumnNewController : public ABL::DMPointNewControllerC {
public:
    /// @param application with it the column's own record is stored in the same transaction
    explicit ColumnNewController(ColumnPtrT column, const ODM::DbApplicationRefC& application = {});

    void OnInitController() override;
    void OnControllerActivated() override;

    int AskOverwrite(const StringC& pointId) override;
    void NoteOverwrittenPoint() override;
    void AddRecords(const ODM::DbTechnicalPointRefC& stored) override;
    void TakePointId() override;

private:
    void ProposePointId();

    ColumnPtrT m_spColumn;
    ODM::DbApplicationRefC m_application;
};

/// Adds the column's statistics to the host's page for a point, once that is filled.
class DataManagementPointModifier : public GUIEx::AsyncCommand {
public:
    void Configure(GUI::ControllerC* controller, GUI::StandardDialogC* dialog, ColumnPtrT column);
    void Execute(int, int) override;

private:
    GUI::ControllerC* m_pController = nullptr;  ///< that can measure the column again; null when none can
    GUI::StandardDialogC* m_dialog = nullptr;
    ColumnPtrT m_spColumn;
};

/// Edits a column's point. Of one that follows its corners or flanges only the name.
class ColumnEditController : public ABL::DMPointEditControllerC {
public:
    enum ControllerIdT { CTL_Measure = 1 };

    ColumnEditController(ABL::DataManagementModelC* model, ColumnPtrT column);

    /// With it the column can be measured again from here.
    void SetAppModel(GUI::ModelC* appModel);

    void OnInitController() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnF5Pressed() override;

private:
    ColumnPtrT m_spColumn;
    DataManagementPointModifier m_modifier;
    GUI::ModelHandlerC m_appModelHnd;
};

}  // namespace GRD
