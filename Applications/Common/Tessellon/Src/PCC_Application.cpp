/*
 * Runs the application as a chain of screens: job choice, reference, points, colour scale,
 * calculation and survey, with settings and tools beside them. A screen closes with an exit code,
 * from which OnActiveControllerClosed decides what comes next, which screens are removed and
 * whether results are calculated again. They work on one shared AppModel. Screens of the chain are
 * mostly created when first needed and kept until removed, so removing one is what makes it start
 * afresh. The function keys depend on the active screen and on the results, and must be updated
 * after either changes.
 */
#include "PCC_Application.h"

#include "ABL_AppConfigModel.h"
#include "ABL_ApplicationCommandFactory.h"
#include "ABL_DefaultExecuteTester.h"
#include "ABL_JobSpaceController.h"
#include "ABL_RunApplication.h"
#include "ABL_SurveyModel.h"
#include "ABL_SystemState.h"
#include "ABL_Version.h"
#include "API_Assert.h"
#include "API_Export.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GUI_ExitCode.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "PCC_AppConfigController.h"
#include "PCC_AppConfigModel.h"
#include "PCC_AppModel.h"
#include "PCC_CalculationCommand.h"
#include "PCC_CalculationController.h"
#include "PCC_DesignSettings.h"
#include "PCC_MeasurementCheckController.h"
#include "PCC_PointCloud.h"
#include "PCC_PointCloudBuilderController.h"
#include "PCC_ReferenceSelectionController.h"
#include "PCC_ScanSelection.h"
#include "PCC_Surface.h"
#include "PCC_SurveyGpsController.h"
#include "PCC_SurveyOptController.h"
#include "PCC_Tokens.h"
#include "PCC_ToolsController.h"
#include "UTLEx_CheckFreeSpace.h"

extern "C" VELLOR_EXPORT int Start15035(int a, int b)
{
    return ABL::RunApplication(new PCC::Application, new ABL::DefaultExecuteTesterC, PCC::AT_AppId, a, b);
}

namespace PCC {
namespace {

constexpr const char* LOG = "PCC_Tessellon";
const ABL::ApplicationCommandFactoryC<Application, AT_AppId, 2, 0, 1, AT_AppId, ABL::DefaultExecuteTesterC> factory;

void LogVersion(int applicationId, const char* format)
{
    ABL::VersionC version;
    VERIFY(ABL::AppConfigModelC::ReadAppVersion(applicationId, version));
    API::Log(LOG, 4, format, version.GetText());
}

/// For the tools, and to be lost.
bool HasResultsOrMesh(const AppModel& model)
{
    // The triangle count serves as the sign of a mesh, so whoever discards the mesh must empty
    // this item too.
    return model.HasCompleteResults() || !model.IsItemEmpty(AppModel::MI_ReferenceTotalTriangles);
}

}  // namespace

Application::Application() : ApplicationC(AT_AppId) {}

AppModel* Application::GetAppModel() const
{
    // Null as long as there is no model of this type; the key handlers and ConfirmClose test for
    // that.
    return dynamic_cast<AppModel*>(GetModel());
}

SurveyController* Application::GetSurvey() const
{
    // Null until the survey screen has been created, and again after it was removed.
    return dynamic_cast<SurveyController*>(GetController(CTL_Survey));
}

void Application::OnInitApplication()
{
    constexpr int surfaces = 10312;
    API::Log(LOG, 4, "==============   OnInitApplication    ==============");
    LogVersion(AT_AppId, "Tessellon: %.50s");
    LogVersion(surfaces, "VellorTerrain: %.50s");
    UTLEx::LogMemoryDevices(LOG);
    UTLEx::CmdCheckFreeMemory(LOG).Execute();
    API::Log(LOG, 4, "----------------------------------------------------");

    VERIFY(AddGuardController(CTL_CheckMeasurement, new MeasurementCheckController));
    VERIFY(SetModel(new AppModel));
    // Has to come before the application mode is read below, which is one of these settings.
    AppConfigController(this).SetModel(GetAppModel()->GetConfigModel());  // never shown: loads the settings
    if (GetAppModel()->GetConfigModel()->GetApplicationMode() == AM_Debug) {
        GUI::ShowInfoText("Debug mode ON");
        AppModel::RunMeshTests();
    }

    // The question about the control job is put only when the job screen isn't needed anyway. If
    // that screen opens, Begin waits until it is closed.
    if (ABL::JobSpaceCheckC().IsJobSpaceNeeded() || !ABL::ConfirmControlJob()) {
        Open(CTL_JobSpace, std::make_unique<ABL::JobSpaceControllerC>(AT_AppId));
        UpdateFunctionKeys();
    } else {
        Begin();
    }
    ApplicationC::OnInitApplication();
}

/// The jobs are chosen.
void Application::Begin()
{
    // Filled only here, so an application that is closed before its jobs are chosen has no marks
    // to apply at the end.
    VERIFY(ReadScanSelection(m_markedScans.emplace()));
    SetActiveController(CTL_ReferenceSelection, IsActive());
    UpdateFunctionKeys();
}

std::unique_ptr<GUI::ControllerC> Application::CreateController(int id)
{
    switch (id) {
        case CTL_ReferenceSelection:
            return std::make_unique<ReferenceSelectionController>();
        case CTL_PointCloudBuilder:
            return std::make_unique<PointCloudBuilderController>();
        case CTL_Calculation:
            return std::make_unique<CalculationController>();
        case CTL_Survey:
            // Decided by the sensor that is active at this moment. The screen doesn't change its
            // kind later; ChangeSurvey replaces it.
            if (ABL_SystemState()->IsSensorActive(ABL::SystemStateC::SK_Gnss)) {
                return std::make_unique<SurveyGpsController>();
            }
            return std::make_unique<SurveyOptController>();
        default:
            return nullptr;
    }
}

void Application::AddScreen(int id)
{
    std::unique_ptr<GUI::ControllerC> screen = CreateController(id);
    if (VERIFY(screen != nullptr)) {
        // Application and model are set while the screen is still held here, since adding it gives
        // away its ownership.
        screen->SetApplication(this);
        VERIFY(screen->SetModel(GetModel()));
        AddController(id, std::move(screen));
    }
}

void Application::SetActiveController(int id, bool run)
{
    // A screen that exists already is shown again with the state it had; only a missing one is
    // created.
    if (GetController(id) == nullptr) {
        AddScreen(id);
    }
    VERIFY(ApplicationC::SetActiveController(id, run));
}

void Application::CreateConfigController(int id)
{
    auto settings = std::make_unique<AppConfigController>(this);
    settings->SetModel(GetAppModel()->GetConfigModel());
    // Opened from the colour scale, the settings leave out the page that is already in front.
    // While OpenColourScale is building that screen it is not yet active, so this doesn't apply
    // and the page is chosen there.
    if (GetActiveControllerID() == CTL_ColourScale) {
        using C = AppConfigController;
        settings->SetPages(C::PG_Map | C::PG_Filtering | C::PG_Meshing | C::PG_Design);
    }
    AddController(id, std::move(settings));
}

void Application::OpenColourScale()
{
    CreateConfigController(CTL_ColourScale);
    auto* settings = dynamic_cast<AppConfigController*>(GetController(CTL_ColourScale));
    if (VERIFY(settings != nullptr)) {
        settings->SetPages(AppConfigController::PG_ColorScale);
        settings->SetTitle(StringC(AT_AppId, T_PCC_DEFINE_COLOR_SCALE_TOK));
        VERIFY(ApplicationC::SetActiveController(CTL_ColourScale, true));
    }
}

void Application::OnSHF1Pressed()
{
    if (GetAppModel() != nullptr) {
        // Made anew for each opening, as the screen is removed when it closes.
        CreateConfigController(CTL_Config);
        VERIFY(ApplicationC::SetActiveController(CTL_Config, true));
        UpdateFunctionKeys();
    }
}

void Application::OnSHF6Pressed()
{
    if (GetAppModel() == nullptr) {
        return;
    }
    if (GetAppModel()->HasCompleteResults()) {
        CalculateAgain();  // another shift of the reference may have been entered since
    }
    // Tested after the calculation, which may have left nothing to work with although the key was
    // still offered.
    if (!HasResultsOrMesh(*GetAppModel())) {  // all points were deleted
        UpdateFunctionKeys();
        return;
    }
    auto tools = std::make_unique<ToolsController>();
    VERIFY(tools->SetModel(GetModel()));
    Open(CTL_Tools, std::move(tools));
    UpdateFunctionKeys();
}

/// The settings from the reference on, the tools as soon as there is something to work with; neither within the other.
void Application::UpdateFunctionKeys()
{
    const int active = GetActiveControllerID();
    // Relies on the order of the ids: all screens from the reference to the survey must be
    // numbered between these two.
    if (active >= CTL_ReferenceSelection && active <= CTL_Survey) {
        SetKey(SHIFT_F1, StringC(0, HT_Settings));
    } else {
        SetKey(SHIFT_F1, StringC(), false);
    }
    if (active != CTL_JobSpace && active != CTL_Config && active != CTL_Tools && HasResultsOrMesh(*GetAppModel())) {
        SetKey(SHIFT_F6, StringC(0, HT_Tools));
    } else {
        SetKey(SHIFT_F6, StringC(), false);
    }
    RefreshKeys();
}

void Application::OnActiveControllerClosed(int id, int exitCode)
{
    // Quitting leaves the whole application from whichever screen it comes, so no case below has
    // to deal with it.
    if (exitCode == EC_KEY_QUIT) {
        Close(EC_KEY_QUIT);
        return;
    }
    // Any other code than this one counts as going back.
    const bool goesOn = exitCode == EC_KEY_CONT;
    switch (id) {
        case CTL_Config:
            if (goesOn) {
                ApplyConfigurationChanges();
            }
            RemoveController(CTL_Config);
            break;
        case CTL_Tools:
            // Applied whatever the exit code, because settings may have been confirmed within the
            // tools before these were left.
            ApplyConfigurationChanges();
            if (GetAppModel()->HasCompleteResults()) {
                CalculateAgain();  // points may have been deleted or corrected on the map of an axis
            }
            RemoveController(CTL_Tools);
            break;
        case CTL_ReferenceSelection:
            OnReferenceClosed(goesOn);
            break;
        case CTL_PointCloudBuilder:
            OnPointsClosed(goesOn);
            break;
        case CTL_ColourScale:
            if (goesOn) {
                ApplyConfigurationChanges();
            }
            RemoveController(CTL_ColourScale);
            // Forward to the calculation, back to the points. The screen itself was removed, and
            // OpenColourScale builds a new one.
            SetActiveController(goesOn ? CTL_Calculation : CTL_PointCloudBuilder, true);
            break;
        case CTL_Calculation:
            // Removed in both directions, so each visit gets a new calculation screen.
            RemoveController(CTL_Calculation);
            if (goesOn) {
                OpenSurvey();
            } else {
                OpenColourScale();
            }
            break;
        case CTL_Survey:
            if (exitCode == EC_OTHER_INSTRUMENT) {
                ChangeSurvey();
            } else {
                // The survey screen is not removed here, so it can be continued from the
                // calculation.
                SetActiveController(CTL_Calculation, true);
            }
            break;
        case CTL_JobSpace:
            if (goesOn) {
                GetAppModel()->InitItems();  // in the job that was chosen
                // The reference screen is made active first, and only then is the job screen
                // removed.
                Begin();
                RemoveController(CTL_JobSpace);
            } else {
                Close(EC_KEY_QUIT);
            }
            break;
        default:
            VERIFY(!"one of the application's screens");
    }
    // Done once for all cases, since nearly each of them changes the active screen or the results.
    UpdateFunctionKeys();
}

void Application::OnReferenceClosed(bool isChosen)
{
    AppModel& model = *GetAppModel();
    // When the survey has opened the reference screen, the survey is still the active one, which
    // tells the two ways apart.
    if (GetActiveControllerID() == CTL_Survey) {  // opened from there
        if (isChosen) {
            CompareWithNewReference();
        }
        CalculateAgain();  // points may have been deleted or corrected on its maps
        TellMovedPoint(model);
    } else if (isChosen) {
        // With kept results the old comparison stays, so that OnPointsClosed can bring it back if
        // the user turns round at the points.
        if (!model.HasKeptResults()) {
            model.ForgetComparison();  // nobody wants to go back to a reference alone
        }
        if (!model.HasCompleteResults()) {
            model.SetAlignment(nullptr);  // chosen for another reference
        }
        SetActiveController(CTL_PointCloudBuilder, true);
    } else {
        Close(EC_KEY_ESC);
    }
}

void Application::OnPointsClosed(bool areChosen)
{
    AppModel& model = *GetAppModel();
    if (areChosen) {
        // From here on there is no way back to the old comparison. The survey screen goes as well,
        // and OpenSurvey will create a new one for these points.
        model.ForgetComparison();
        RemoveController(CTL_Survey);
        OpenColourScale();
        return;
    }
    if (model.HasKeptResults()) {
        // Going back from the points restores what was kept when another reference was chosen.
        model.BringBackComparison();
        CalculateAgain();  // the settings may have changed meanwhile
    }
    SetActiveController(CTL_ReferenceSelection, true);
}

/// Without results it begins with measuring, and one that was kept for the other instrument is of no use.
void Application::OpenSurvey()
{
    const SurveyController* const kept = GetSurvey();
    // With complete results the kept screen is shown even if the other instrument is chosen.
    // Without a kept one, the screen is created to fit the instrument.
    if (kept != nullptr && kept->IsOtherInstrumentChosen() && !GetAppModel()->HasCompleteResults()) {
        ChangeSurvey();
    } else {
        SetActiveController(CTL_Survey, true);
    }
}

/// The other instrument's screen goes on with what was typed for the next point, on the same page.
void Application::ChangeSurvey()
{
    ABL::SurveyModelC former;
    // Input and page must be copied before the screen is removed, because its model can't be asked
    // afterwards.
    former.GoOnFrom(*GetSurvey()->GetSurveyModel());
    const int page = GetSurvey()->GetActivePage();
    RemoveController(CTL_Survey);
    // Creates the kind that fits the sensor which is active now.
    AddScreen(CTL_Survey);
    GetSurvey()->GetSurveyModel()->GoOnFrom(former);
    SetActiveController(CTL_Survey, true);
    // Comes last, when the new screen has its input and is active.
    GetSurvey()->GoOnMeasuring(page);
}

/// Whatever the results lack since something has changed, so that all screens show the same. Those that are in front
/// draw themselves when they come up.
void Application::CalculateAgain()
{
    // The order matters: points first, then the results from them, then the figures from the
    // results. Statistics and histogram are renewed after a failed calculation too, so that they
    // don't show the former state.
    GetAppModel()->ReadPointsAgain();
    CalculationCommand calculation;
    calculation.SetModel(GetAppModel());
    const bool isDone = calculation.Execute();
    GetAppModel()->UpdateStatistics();
    GetAppModel()->UpdateHistogram();
    if (!isDone && GetActiveControllerID() == CTL_Survey) {
        GetSurvey()->Close(EC_KEY_ESC, false);  // to the screen that starts it anew
    }
}

/// The results with the old one stay when there are none with the new one.
void Application::CompareWithNewReference()
{
    AppModel& model = *GetAppModel();
    CalculationCommand calculation;
    calculation.SetModel(&model);
    // The old comparison is given up only after the new one has succeeded; until then it can be
    // restored.
    if (calculation.Execute()) {
        model.ForgetComparison();
        BeginResults(model);
    } else {
        model.BringBackComparison();
    }
}

void Application::ApplyConfigurationChanges()
{
    using C = AppConfigModel;
    AppModel& model = *GetAppModel();
    C& settings = *model.GetConfigModel();
    // The exchange empties the list of open changes, so a second call without new ones ends at the
    // test below. The changed items stay in the settings for those who are notified at the end.
    settings.m_ChangedItems = std::exchange(settings.m_Unapplied, {});  // tools open the configuration several times
    if (settings.m_ChangedItems.empty()) {
        return;
    }
    // Remembered now, since a discarded mesh clears the results below and they have to be
    // calculated again nevertheless.
    const bool hadResults = model.HasCompleteResults();
    model.ApplyProjectionSign();
    // What was imported as faces has no points to be meshed.
    auto* const surface = dynamic_cast<Surface*>(model.GetReference());
    // The question stands last, so the user is asked only if a meshing setting has changed and
    // there are both a mesh and points to make a new one from.
    if (settings.ContainsAnyId(AppConfigController::GetChoiceList(AppConfigController::PG_Meshing)) &&
        surface != nullptr && surface->GetMeshInfo().TrianglesCount > 0 && surface->GetPointCount() > 0 &&
        GUI::Ask(8000, StringC(AT_AppId, M_PCC_RECALC_MESH_TOK))) {
        // The mesh, its triangle count and the results that rest on it are discarded together;
        // leaving one would let HasResultsOrMesh or the screens show what is gone.
        surface->ResetMeshInfo();
        VERIFY(model.SetItemEmpty(AppModel::MI_ReferenceTotalTriangles));
        model.ClearResults();
    }
    // Before the calculation, so that the new results already follow the design settings.
    ApplyDesignSettings(model);
    if (hadResults || GetActiveControllerID() == CTL_Survey) {
        CalculateAgain();
    }
    constexpr int applied = 2000;
    // Told last, so that those who listen find model and results already renewed.
    settings.m_Subject.Notify(applied, 0);
}

bool Application::ConfirmClose(int exitCode)
{
    // The application's own question is put only when results or a mesh would be lost; otherwise
    // the base class decides.
    if (GetAppModel() == nullptr || !HasResultsOrMesh(*GetAppModel())) {
        return ApplicationC::ConfirmClose(exitCode);
    }
    return GUI::Ask(8001, StringC(AT_AppId, M_PCC_CONFIRM_EXIT_APP_TOK));
}

void Application::OnApplicationClosed(int exitCode)
{
    // Empty when Begin was never reached, as after leaving the job screen.
    if (m_markedScans) {
        ApplyScanSelection(*m_markedScans);
    }
    API::Log(LOG, 4, "----------------------------------------------------");
    API::Log(LOG, 4, "OnApplicationClosed(%d)", exitCode);
    UTLEx::CmdCheckFreeMemory(LOG).Execute();
    API::Log(LOG, 4, "====================================================");
    ApplicationC::OnApplicationClosed(exitCode);
}

}  // namespace PCC
