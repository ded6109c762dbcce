/*
 * Builds the menu of tasks from one table and hands the choice on through the AppModel. On
 * opening, the stored task goes into the model and is preselected; the dialog is tied to the model
 * item MI_Task, and F1 stores that item and closes with EC_KEY_CONT. The application then reads
 * the task from the model, so the exit code does not say which one was chosen. The model must be
 * an AppModel and must be set before the controller is initialised.
 */
#include "GRD_AppMenuController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GRD_AppId.h"
#include "GRD_AppModel.h"
#include "GRD_Controllers.h"
#include "GRD_Texts.h"
#include "GUIEx_GModelPersistence.h"
#include "GUI_BitmapTextSelectDialog.h"
#include "GUI_ExitCode.h"
#include "GUI_Resource.h"

namespace GRD {
namespace {

struct EntryT {
    AppModel::TaskT m_eTask;
    const char* m_szPicture;
    int m_iText;
    int m_iDescription;
};

// The order here is the order in the menu. A row whose task has no controller is passed over when
// the menu is built, so it stays unseen.
constexpr EntryT ENTRIES[] = {
    {AppModel::CM_MeasureColumns, "MeasColumn", V_GRD_MEAS_MENU, L_GRD_MEAS_MENU},
    {AppModel::CM_ColumnPositionAtBase, "ColPositionAtBase", V_GRD_COL_POS_AT_BASE, L_GRD_COL_POS_AT_BASE},
    {AppModel::CM_ColumnSpacing, "ColSpacing", V_GRD_COL_SPACING, L_GRD_COL_SPACING},
    {AppModel::CM_ColumnBuildingLength, "BuildingOverallLength", V_GRD_BUILD_LENGTH, L_GRD_BUILD_LENGTH},
    {AppModel::CM_ColumnAlignmentGenerally, "ColAlignmentGenerally", V_GRD_COL_ALG_GENERALLY, L_GRD_COL_ALG_GENERALLY},
    {AppModel::CM_ColumnAlignmentPerimeter, "ColAlignmentPerimeter", V_GRD_COL_ALG_PERIMETER, L_GRD_COL_ALG_PERIMETER},
    {AppModel::CM_ColumnLevelAtBase, "ColLevelAtBase", V_GRD_COL_LEVEL_AT_BASE, L_GRD_COL_LEVEL_AT_BASE},
    {AppModel::CM_ColumnInclinationGenerallyE, "ColInclinationGenE", V_GRD_COL_INC_GENERALLY_E,
     L_GRD_COL_INC_GENERALLY_E},
    {AppModel::CM_ColumnInclinationPortalFrame, "ColInclinationPortalFrame", V_GRD_COL_INC_PORTAL_FRAME,
     L_GRD_COL_INC_PORTAL_FRAME},
    {AppModel::CM_StakeBolts, "StakeBolts", V_GRD_STAKE_BOLTS, L_GRD_STAKE_BOLTS},
    {AppModel::CM_DistToPlane, "DistToPlane", V_GRD_DIST_TO_PLANE, L_GRD_DIST_TO_PLANE},
};

constexpr int TASK_ARCHIVE = 100;
constexpr int TASK_VERSION = 1;

// Loading and saving both take their storage from here, so they agree on the archive and on the
// list of items.
GUIEx::GModelPersistence MakeStorage()
{
    GUIEx::GModelPersistence storage(AT_AppId, TASK_ARCHIVE, GUIEx::GModelPersistence::AK_System);
    storage.AddItems({AppModel::MI_Task});
    return storage;
}

}  // namespace

void AppMenuController::LoadTask()
{
    MakeStorage().Load(static_cast<AppModel*>(GetModel()), TASK_VERSION);
}

void AppMenuController::SaveTask()
{
    VERIFY(MakeStorage().Save(static_cast<AppModel*>(GetModel()), TASK_VERSION));
}

void AppMenuController::OnInitController()
{
    API::Log(LOG, 3, "AppMenuController.OnInitController");
    SetTitle(StringC(AT_AppId, T_GRD_MAIN_MENU));
    LoadTask();
    auto* const menu = new GUI::BitmapTextSelectDialogC(AppModel::MI_Task, StringC(AT_AppId, P_GRD_METHOD));
    for (const EntryT& entry : ENTRIES) {
        if (HasTaskController(GetControllerId(entry.m_eTask))) {
            // MeasColumn, for example, becomes MenuIcons/MeasColumn_$SCALEFACTOR$.png; the
            // placeholder is handed on as it stands.
            const StringC picture = StringC("MenuIcons/") + entry.m_szPicture + "_$SCALEFACTOR$.png";
            VERIFY(menu->AddItem(entry.m_eTask, StringC(AT_AppId, entry.m_iText),
                                 StringC(AT_AppId, entry.m_iDescription), GUI::GetAppResourceUrl(AT_AppId, picture)));
        }
    }
    // Needs LoadTask before it, or the mark would stand on the task that the model had until then.
    menu->SetSelectedId(static_cast<int>(static_cast<AppModel*>(GetModel())->GetTask()));
    VERIFY(AddDialog(DLG_Menu, menu, true));
    SetKey(F1, StringC(0, HT_Continue));
    SetUserEventHandler(new GUI::UserEventHandlerC);
    GControllerC::OnInitController();
}

void AppMenuController::OnF1Pressed()
{
    SaveTask();
    Close(EC_KEY_CONT);
}

}  // namespace GRD
