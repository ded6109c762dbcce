/*
 * Runs the screen from which a road job is viewed or edited: it opens the job, loads the layers
 * into its model and leads on to the edit, view and settings controllers. The keys for these first
 * have the page write typed values to the model, then check what the next step needs, and only
 * then open a child controller. The edit and view controllers are given the same model. Whenever
 * this controller becomes active again, it opens the job and loads the layers anew before the page
 * is refreshed.
 */
#include "WP_ViewEditDataController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_BusyIndicator.h"
#include "WP_ChainageRange.h"
#include "WP_Config.h"
#include "WP_ConfigContainer.h"
#include "WP_EditDataController.h"
#include "WP_Messages.h"
#include "WP_RoadLayer.h"
#include "WP_Tokens.h"
#include "WP_ViewDataModel.h"
#include "WP_ViewDataTabbedController.h"
#include "WP_ViewEditDataDialog.h"
#include "WP_ViewEditDataModel.h"

namespace WP {

namespace {

void TellWhyNot(int token)
{
    GenericMessageBox(6704, token, GUI::MessageDialogC::MBR_Ok, GUI::MessageDialogC::MT_Information);
}

}  // namespace

ViewEditDataControllerC::ViewEditDataControllerC(const wchar_t* jobName, ODM::DbJobC::SubKindT subKind,
                                                 ABL::AppSystemInfoC::eDevicesT device)
{
    auto* const model = new ViewEditDataModelC;
    VERIFY(SetModel(model));
    // Without a job name the model keeps its own job, kind and device. Otherwise they must be set
    // before OpenJob, which reads the name and the device.
    if (jobName != nullptr) {
        model->SetJobName(jobName);
        model->SetSubKind(subKind);
        model->SetDevice(device);
    }
    if (model->OpenJob()) {
        model->LoadLayers();
    }
    VERIFY(AddDialog(DLG_ViewEditData, new ViewEditDataDialogC(*model)));
    SetKey(F1, StringC(0, HT_Continue));
    SetKey(F3, StringC(0, HT_Edit));
    SetKey(F4, StringC(TEXTS, K_WP_VIEW_TOK));
    SetKey(SHIFT_F1, StringC(0, HT_Settings));
}

ViewEditDataModelC& ViewEditDataControllerC::GetData() const
{
    // The cast holds because the constructor sets a model of exactly this type.
    return static_cast<ViewEditDataModelC&>(*GetModel());
}

ViewEditDataDialogC& ViewEditDataControllerC::GetPage() const
{
    return static_cast<ViewEditDataDialogC&>(*GetDialog(DLG_ViewEditData));
}

void ViewEditDataControllerC::SetChainage(double chainage)
{
    GetData().SetChainage({chainage, 0});
}

bool ViewEditDataControllerC::SetLayer(const StringC& name)
{
    GMP::RefCountPtrC<RCL::LayerC> layer;
    // GetItem returns false past the last layer, which ends the loop. The first layer of that name
    // wins; if none has it, the selection stays as it was.
    for (unsigned i = 0; GetData().GetLayers().GetItem(i, layer); ++i) {
        if (layer->GetName() == name) {
            GetData().SetSelectedLayerIndex(i);
            return true;
        }
    }
    return false;
}

GMP::RefCountPtrC<RCL::StringlineC> ViewEditDataControllerC::GetChainageStringline() const
{
    return GetData().GetChainageStringline();
}

void ViewEditDataControllerC::OnControllerActivated()
{
    // The design may have been changed on the way.
    if (GetData().OpenJob()) {
        // Costs little when nothing has changed, as LoadLayers reads the job again only if its
        // revision differs.
        GetData().LoadLayers();
    }
    SetActiveDialog(DLG_ViewEditData);
    GetPage().Refresh();
    SelectScopeControllerC::OnControllerActivated();
}

bool ViewEditDataControllerC::HasLayers() const
{
    if (GetData().GetLayers().IsEmpty()) {
        TellWhyNot(M_WP_VED_NO_VALID_LAYER_TOK);
        return false;
    }
    return true;
}

bool ViewEditDataControllerC::HasLines() const
{
    const auto layer = GetData().GetSelectedLayer().Cast<RoadLayerC>();
    const auto line = GetChainageStringline();
    RCL::ChainageInfoC info;
    // The order matters: layer and line are tested for null before they are used. Both the
    // centreline and the line that carries the chainages must be there.
    if (layer.IsNull() || layer->GetCentreline().IsNull() || line.IsNull() || !line->GetChainageInfo(info)) {
        TellWhyNot(M_WP_VED_NO_CENTRE_LINE_TOK);
        return false;
    }
    return true;
}

void ViewEditDataControllerC::OnF1Pressed()
{
    VERIFY(Close(EC_KEY_CONT));
}

void ViewEditDataControllerC::OnF3Pressed()
{
    // The edit screen works on the model, so typed values have to be in it before it opens.
    GetPage().UpdateData();
    if (HasLayers() && !GetData().GetSelectedLayer().IsNull()) {
        // Stays until the end of the block and so covers both building and opening the controller.
        const GUI::BusyIndicatorC busy;
        Open(CTL_ID_EDIT_DATA, std::make_unique<EditDataControllerC>(GetData()));
    }
}

void ViewEditDataControllerC::OnF4Pressed()
{
    GetPage().UpdateData();
    if (!HasLayers() || !HasLines()) {
        return;
    }
    RCL::ChainageC chainage = GetData().GetChainage();
    // Without a chainage the user is shown the range he can choose from, and the view does not
    // open.
    if (!chainage.IsValid()) {
        ShowChainageRange(*GetChainageStringline());
        return;
    }
    // Without a scope the line has no such chainage, or the user has not said which one he means.
    if (CheckChainage(chainage) && chainage.GetScopeId() != RCL::ChainageC::NO_SCOPE) {
        GetData().SetChainage(chainage);
        ViewData();
    }
}

void ViewEditDataControllerC::OnChainageChecked(const RCL::ChainageC& chainage)
{
    // Stored first, because ViewData hands over the model and not a chainage.
    GetData().SetChainage(chainage);
    ViewData();
}

void ViewEditDataControllerC::ViewData()
{
    const GUI::BusyIndicatorC busy;
    Open(CTL_ID_VIEW_DATA, std::make_unique<ViewDataTabbedControllerC>(GetData()));
}

void ViewEditDataControllerC::OnSHF1Pressed()
{
    GetPage().UpdateData();
    ConfigI* const config = ConfigContainerC::Instance()->GetActiveConfig();
    // Only here: lines that are being staked keep their chainages.
    constexpr int withChordChainages = 1;
    // The pointer owns the new controller from the start and passes it on to Open. It is null
    // without an active configuration, and then nothing opens.
    std::unique_ptr<GUI::ControllerC> settings(
        VERIFY(config != nullptr) ? config->CreateConfigurationController(withChordChainages) : nullptr);
    if (settings != nullptr) {
        Open(CTL_ID_CONFIGURATION, std::move(settings));
    }
}

void ViewEditDataControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    // Only a view left with the continue key hands its chainage back; any other exit keeps the one
    // from before.
    if (id == CTL_ID_VIEW_DATA && exitCode == EC_KEY_CONT) {
        const auto* const viewed = static_cast<const ViewDataTabbedControllerC*>(GetController(id));
        GetData().SetChainage(viewed->GetData().GetChainage());
    } else if (id == CTL_ID_CONFIGURATION) {
        // LoadLayers compares nothing but the job's revision, which does not tell whether the
        // settings changed, so the layers are dropped here.
        GetData().ForgetLayers();
    }
    SelectScopeControllerC::OnActiveControllerClosed(id, exitCode);
}

}  // namespace WP
