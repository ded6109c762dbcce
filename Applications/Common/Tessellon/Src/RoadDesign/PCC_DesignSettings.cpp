/*
 * Brings changed settings to the road design in use, and drops a proposed alignment that the
 * measured points don't lie beside. Both functions work on the model and find out by casting which
 * kind of design it holds.
 */
#include "PCC_DesignSettings.h"

#include "GUI_Format.h"
#include "GUI_Message.h"
#include "PCC_Alignment.h"
#include "PCC_AppConfigController.h"
#include "PCC_AppConfigModel.h"
#include "PCC_AppModel.h"
#include "PCC_PointCloud.h"
#include "PCC_Tokens.h"
#include "PCC_WendpathLayer.h"

namespace PCC {

bool ApplyDesignSettings(AppModel& model)
{
    const AppConfigModel& settings = *model.GetConfigModel();
    if (!settings.ContainsAnyId(AppConfigController::GetChoiceList(AppConfigController::PG_Design))) {
        return false;
    }
    // The reference goes first: when it is a road layer, an alignment beside it is not given the
    // new reach here. Distances depend on this layer, so all results go, whereas an alignment
    // gives only chainages and only those are cleared.
    if (auto* const layer = dynamic_cast<WendpathLayerI*>(model.GetReference())) {
        WP::RoadBusinessConfig config = layer->GetConfig();  // the projection type is no setting
        layer->SetConfig(settings.GetRoadParameters(config));
        model.ClearResults();
        return true;
    }
    if (auto* const alignment = dynamic_cast<Alignment*>(model.GetAlignment())) {
        alignment->SetReach(settings.GetReach());
        model.ClearChainages();
        return true;
    }
    return false;
}

void LeaveOutUntriedDesign(AppModel& model)
{
    auto* const alignment = dynamic_cast<Alignment*>(model.GetAlignment());
    const PointCloudI* const measured = model.GetSurveyCloud();
    // Without a survey cloud there is nothing to judge by, and the alignment stays. One that is
    // not marked as untried is kept however far away the points are.
    if (alignment != nullptr && alignment->IsUntried() && measured != nullptr && !alignment->RunsBeside(*measured)) {
        model.SetAlignment(nullptr);
        GUI::ShowInfoText(
            GUI::FormatText(AT_AppId, I_PCC_DESIGN_BESIDE_TOK, model.GetItemWStr(AppModel::MI_DesignLayerName)));
    }
}

}  // namespace PCC
