/*
 * Lets the user choose a layer of a road or tunnel design and makes it the reference. The kind of
 * design was fixed before and is read from the application model; its value picks the layer class,
 * decides whether the projection line is seen, and becomes the reference source. The layer is
 * loaded and configured under a progress dialog before it replaces the earlier reference. The
 * choice is stored when the page is left by either key, and loaded again when the page is set up.
 */
#include "PCC_DesignLayerController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GUIEx_GModelPersistence.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "GUI_UserEventHandler.h"
#include "PCC_AlignmentDesignCtrl.h"
#include "PCC_AppConfigModel.h"
#include "PCC_AppModel.h"
#include "PCC_JobSpaceController.h"
#include "PCC_ProgressDialog.h"
#include "PCC_RoadLayer.h"
#include "PCC_RoadLayerDrawer.h"
#include "PCC_Tokens.h"
#include "PCC_TunnelLayer.h"

namespace PCC {
namespace {

using M = AppModel;

constexpr const char* CHANNEL = "PCC_Tessellon";
constexpr unsigned STORED_VERSION = 3;

// Load and Save both get their items here, so that they agree on the archive and on what lies in
// it.
GUIEx::GModelPersistence GetStoredItems()
{
    constexpr int archive = 106;
    GUIEx::GModelPersistence items(AT_AppId, archive, GUIEx::GModelPersistence::AK_ConfigSet);
    items.AddItems({M::MI_DesignLayerName, M::MI_DesignProjectionType});
    return items;
}

// Null for a design that is neither road nor tunnel; the caller then gives up without changing the
// reference.
std::unique_ptr<WendpathLayer> CreateLayer(unsigned design)
{
    switch (design) {
        case RS_RoadLayer:
            return std::make_unique<RoadLayer>();
        case RS_TunnelLayer:
            return std::make_unique<TunnelLayer>();
        default:
            VERIFY(!"a design with layers");
            return nullptr;
    }
}

}  // namespace

void DesignLayerController::OnInitController()
{
    auto* appModel = dynamic_cast<AppModel*>(GetModel());
    if (!VERIFY(appModel != nullptr)) {
        return;
    }
    SetTitle(StringC(AT_AppId, T_PCC_REF_DESIGN_DATA_TOK));
    SetKey(F1, StringC(0, HT_Continue));
    SetKey(F6, StringC(0, HT_Job));
    SetUserEventHandler(new GUI::UserEventHandlerC);
    GetStoredItems().Load(appModel, STORED_VERSION);

    auto* design = new AlignmentDesignCtrl;
    design->SetId(M::MI_DesignType);
    design->SetModel(appModel);
    design->SetCtrlState(GUI::CS_FocusUnable);  // it was chosen in the menu
    auto* layers = design->CreateLayersCtrl();
    layers->SetId(M::MI_DesignLayerName);
    auto* centreline = design->CreateCenterlineCtrl();
    auto* projection = new GUI::ComboLineCtrlC(M::MI_DesignProjectionType,
                                               StringC(AT_AppId, P_PCC_REF_DESIGN_LAYER_PRJ_TOK), GUI::IC_ComboBox);
    GUI::ComboBoxCtrlC* kinds = projection->GetComboBoxInputCtrl();
    kinds->AddItem(StringC(AT_AppId, V_PCC_REF_DESIGN_LAYER_PRJ_NORMAL_TOK), WP::RoadBusinessConfig::PT_Perpendicular);
    kinds->AddItem(StringC(AT_AppId, V_PCC_REF_DESIGN_LAYER_PRJ_VERTICAL_TOK), WP::RoadBusinessConfig::PT_Vertical);
    unsigned type = 0;
    VERIFY(appModel->GetItemVal(M::MI_DesignType, type));
    // For a tunnel the line is hidden but still added to the dialog, because
    // CreateSurfaceFromDesign reads its choice for both kinds.
    projection->Show(type == RS_RoadLayer);

    auto* dialog = new GUI::StandardDialogC;
    for (GUI::ComboLineCtrlC* line : {static_cast<GUI::ComboLineCtrlC*>(design), layers, centreline, projection}) {
        dialog->AddCtrl(line);
    }
    dialog->Group(design, centreline);
    VERIFY(AddDialog(DLG_Main, dialog, true));
    GControllerC::OnInitController();
}

void DesignLayerController::OnF1Pressed()
{
    auto* appModel = dynamic_cast<AppModel*>(GetModel());
    // On failure the page stays open and nothing is stored, so another layer can be tried.
    if (VERIFY(appModel != nullptr) && CreateSurfaceFromDesign(*appModel)) {
        StoreChoice();
        Close(EC_KEY_CONT);
    }
}

void DesignLayerController::OnF6Pressed()
{
    StoreChoice();
    Close(EC_CHOOSE_JOB);
}

/// For the next page of this kind, which begins with it.
void DesignLayerController::StoreChoice()
{
    auto* appModel = dynamic_cast<AppModel*>(GetModel());
    const auto* design = dynamic_cast<AlignmentDesignCtrl*>(GetCtrl(M::MI_DesignType));
    // Without layers there is no choice worth keeping: the model and the stored items stay as they
    // were.
    const bool hasLayers = GetComboLine(M::MI_DesignLayerName)->GetComboBoxInputCtrl()->GetItemCount() > 0;
    if (VERIFY(appModel != nullptr) && VERIFY(design != nullptr) && hasLayers) {
        // Save takes its values from the model, so the choice in the controls has to get there
        // first.
        design->UpdateModel(appModel);
        GetStoredItems().Save(appModel, STORED_VERSION);
    }
}

bool DesignLayerController::CreateSurfaceFromDesign(AppModel& appModel)
{
    API::Log(CHANNEL, 4, "CreateSurfaceFromDesign...");
    const auto getChoice = [this](int id) { return GetComboLine(id)->GetComboBoxInputCtrl()->GetSelectedId(); };
    // The ids in the list of designs are RS_ values, so the same number serves CreateLayer and
    // later SetReferenceSource.
    const auto design = static_cast<unsigned>(getChoice(M::MI_DesignType));
    const int layerId = getChoice(M::MI_DesignLayerName);
    // Ids of layers begin at 1 here; anything lower ends the attempt without a message.
    if (layerId <= 0) {
        return false;
    }
    // Declared outside the block below, since both must outlive the progress dialog.
    std::unique_ptr<WendpathLayer> layer;
    bool isReady = false;
    {
        // The block ends the dialog's life before the message of a failure is shown or the new
        // reference is announced.
        ProgressDialog progress;
        progress.Show();
        layer = CreateLayer(design);
        if (layer == nullptr) {
            return false;
        }
        WP::RoadBusinessConfig config;
        appModel.GetConfigModel()->GetRoadParameters(config);
        // The other road parameters come from the application's settings; only the projection is
        // replaced by the choice on this page.
        config.Road.ProjectionType =
            static_cast<WP::RoadBusinessConfig::ProjectionTypeT>(getChoice(M::MI_DesignProjectionType));
        // The configuration is applied only to a layer that was loaded; a failure of either step
        // leaves isReady false.
        isReady = layer->LoadLayer(static_cast<unsigned>(layerId)) && layer->SetConfig(config);
    }
    if (isReady) {
        layer->SetDrawer(std::make_shared<RoadLayerDrawer>());
        appModel.SetReferenceSource(static_cast<unsigned char>(design));
        // Name and id are fetched now, because the pointer is null after release.
        const StringC name = layer->GetLayerName();
        const unsigned id = layer->GetLayerId();
        // The old reference goes first, so that it never stands beside the id of the new layer.
        appModel.SetReference(nullptr, StringC());
        appModel.SetAlignment(nullptr);        // it brings its own chainages
        appModel.SetReferenceRoadLayerId(id);  // first: maps look for it when they hear of the new reference
        // The application model takes the layer over; release keeps it from being deleted at the
        // end of this method.
        appModel.SetReference(layer.release(), name);
    } else {
        // Nothing was handed over by now, so the earlier reference is still in place.
        GUI::ShowInfoText(StringC(AT_AppId, M_PCC_DESIGN_LAYER_FAILED_TOK));
    }
    API::Log(CHANNEL, 4, "CreateSurfaceFromDesign end");
    return isReady;
}

}  // namespace PCC
