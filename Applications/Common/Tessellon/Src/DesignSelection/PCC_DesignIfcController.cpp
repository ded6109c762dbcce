/*
 * Shows the building model on a map where the user selects objects, and makes them the reference.
 * Setting up the page points the engine to the job's folder, tells of a missing or incomplete
 * model, and selects again what was used last time. On continuing, a conversion command works on
 * the map's selection; its result goes to the application model together with the ids of the
 * selected objects, which the next page of this kind starts from.
 */
#include "PCC_DesignIfcController.h"

#include "ABLEx_GsvTool.h"
#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_GeospatialViewDialog.h"
#include "GUI_Format.h"
#include "IfcEngine.h"
#include "ODM_DbDatabase.h"
#include "PCC_AppConfigModel.h"
#include "PCC_AppModel.h"
#include "PCC_CmdCreateRefFromIfcs.h"
#include "PCC_LogIfcCommand.h"
#include "PCC_Tokens.h"

namespace PCC {
void DesignIfcController::OnInitController()
{
    SetTitle(StringC(AT_AppId, T_PCC_REF_SELECT_IFCS_TOK));
    SetKey(F1, StringC(0, HT_Continue));
    auto* dialog = new GSV::GeospatialViewDialogC;
    // Must be set before InitGsv and InitContextMenu, which both work on it.
    m_gsv = dialog->GetGsvCtrl();
    VERIFY(AddDialog(DLG_Main, dialog, true));
    InitGsv();
    InitContextMenu();
    GControllerC::OnInitController();
}

AppModel* DesignIfcController::GetAppModel() const
{
    auto* appModel = dynamic_cast<AppModel*>(GetModel());
    VERIFY(appModel != nullptr);
    return appModel;
}

void DesignIfcController::InitGsv()
{
    // Else it would be the model that lay in the job's folder when the application started.
    if (const ODM::DbDatabaseC* const job = ABL::GetMeasurementJob()) {
        SetIfcFolder(job->GetJobFolder());
    }
    // A map doesn't wait for the model; who chooses from it does.
    IfcEngineI* const engine = GetIfcEngine();
    StringC info;
    // Without an engine the known problem is shown, or a general text when there is none. With an
    // engine there is a text only if objects are missing; an empty one hides the line below.
    if (engine == nullptr) {
        info = GetIfcProblem();
        info = info.IsEmpty() ? StringC(AT_AppId, I_PCC_NO_MODEL_TOK) : info;
    } else if (const int missing = engine->GetMissingCount(); missing > 0) {
        info = GUI::FormatText(0, HT_ObjectsMissing, missing);
    }
    m_gsv->SetInfoText(info);
    m_gsv->ShowInfoText(!info.IsEmpty());
    m_gsv->OfferViewType(GSV::VT_Plan);
    m_gsv->OfferViewType(GSV::VT_Navigation);
    m_gsv->GetSelection()->SetMultiSelectionMode(true);
    m_gsv->GetSelection()->SetSelectableTypes({GSV::OT_Ifc});
    if (const AppModel* appModel = GetAppModel()) {
        m_gsv->SetJob(appModel->m_JobHelper);
        for (const unsigned id : appModel->m_TappedElements) {
            // The ids come from an earlier use of the page and the model may be another by now, so
            // an id that the engine doesn't find is passed over.
            if (engine != nullptr && engine->GetObject(static_cast<int>(id)) != nullptr) {
                m_gsv->GetSelection()->Select({nullptr, GSV::OT_Ifc, id});
            }
        }
    }
    m_gsv->Fit({nullptr});  // what belongs to no job is the model; known points lie far around it
}

void DesignIfcController::InitContextMenu()
{
    constexpr unsigned ifcCommands = 1;
    constexpr int logIfc = 770;

    ABLEx::GsvTool menu(m_gsv);
    menu.AddStandardItems(ifcCommands);
    menu.AddItem(1021, StringC(0, CM_CLEAR_SELECTED_OBJECT_TOK));
    menu.AddItem(1022, StringC(0, CM_CLEAR_SELECTED_OBJECTS_TOK));
    const AppModel* appModel = GetAppModel();
    if (appModel != nullptr && appModel->GetConfigModel()->GetApplicationMode() == AM_Debug) {
        auto* command = new LogIfcCommand;
        // The menu takes the command over only when it answers true; otherwise it must be deleted
        // here.
        if (!menu.AddPlainItem(command, "_Log ifc", logIfc)) {
            delete command;
        }
    }
}

void DesignIfcController::OnF1Pressed()
{
    if (CreateIfcReference()) {
        Close(EC_KEY_CONT);
    }
}

void DesignIfcController::OnF3Pressed()
{
    LogIfcCommand command;
    // The command finds the selection through the map, so the map must be set before Execute.
    command.SetGsvCtrl(m_gsv);
    command.Execute();
}

bool DesignIfcController::CreateIfcReference()
{
    AppModel* appModel = GetAppModel();
    if (appModel == nullptr) {
        return false;
    }
    CmdCreateRefFromIfcs conversion(m_gsv->GetSelection());
    // A refusal is explained here. Execute shows its own message when it makes nothing, so none
    // follows it below.
    if (!conversion.CanExecute()) {
        ShowIfcConversionMessage(conversion);
        return false;
    }
    if (!conversion.Execute()) {
        return false;
    }
    const GSV::SelectionC& selection = *m_gsv->GetSelection();
    // Replaced only after a successful conversion, so a failure keeps the earlier ids. With
    // nothing selected the list stays empty, and the next page starts without a selection too.
    appModel->m_TappedElements.clear();
    for (unsigned i = 0; i < selection.GetCount(GSV::OT_Ifc); ++i) {
        appModel->m_TappedElements.push_back(selection.GetItem(GSV::OT_Ifc, i).GetUniqueId());
    }
    const StringC name = conversion.GetReferenceName();
    appModel->SetReferenceSource(RS_Ifc);
    // The command gives up the composite and release leaves it to the application model, so
    // nothing here may delete it.
    appModel->SetReference(conversion.TakeResult().release(), name);
    return true;
}

}  // namespace PCC
