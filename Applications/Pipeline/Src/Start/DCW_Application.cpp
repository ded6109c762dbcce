/*
 * Starts the application and leads from screen to screen: choice of jobs, pipeline data, tasks,
 * then the items, the weld mapping or the survey. A screen that closes reports to
 * OnActiveControllerClosed, which picks the next one by id and exit code. The model is made in
 * OnInitApplication, filled from the stored settings and handed to the pipeline's own screens. The
 * settings controllers, one for each sensor present, are added at the start and stay; the survey
 * takes its settings from the one for the sensor in use.
 */
#include "DCW_Application.h"

#include "ABL_RunApplication.h"
#include "ABL_SystemState.h"
#include "API_Assert.h"
#include "API_Export.h"
#include "API_HostTexts.h"
#include "CPI_ConfigSetArchive.h"
#include "DCW_Config.h"
#include "DCW_ConfigModel.h"
#include "DCW_ControllerFactory.h"
#include "DCW_ExecuteTester.h"
#include "DCW_Items.h"
#include "DCW_JobSystems.h"
#include "DCW_Message.h"
#include "DCW_Model.h"
#include "DCW_PipelineData.h"
#include "DCW_Tasks.h"
#include "DCW_Welds.h"
#include "GMP_Undefined.h"
#include "GTK_Model.h"
#include "GUI_TabbedDialog.h"
#include "TLY_Settings.h"
#include "TLY_TextList.h"

extern "C" VELLOR_EXPORT int Start16021(int a, int b)
{
    const DCW::ControllerFactoryContainerC& sensors = *DCW::ControllerFactoryContainerC::Instance();
    // One sensor is enough, but the rest relies on it: GetConfigController has something to return
    // only because at least one factory exists.
    if (sensors.GetOptFactory() == nullptr && sensors.GetGpsFactory() == nullptr) {
        return 0;  // nothing could be measured
    }
    return ABL::RunApplication(new DCW::PipelineApplC, new DCW::PipelineExecuteTesterC, DCW::APP_ID, a, b);
}

namespace DCW {
namespace {

constexpr int SETTINGS_ARCHIVE = 0;  // the sensors' are 1 and 2
// Has to be raised when the fields written by StoreApplConfigData change: an archive with another
// number is not read but replaced.
constexpr unsigned SETTINGS_VERSION = 5;
constexpr int DESIGN_HEIGHT_ARCHIVE = 3;

std::unique_ptr<GUI::ControllerC> CreateJobSpaceController()
{
    constexpr int pages = 2;  // those of the roads and tunnels are of no use here
    constexpr int applicationId = 10011;
    auto jobs = std::make_unique<ABL::JobSpaceControllerC>(applicationId);
    auto* tabs = static_cast<GUI::TabbedDialogC*>(jobs->GetDialog(ABL::JobSpaceControllerC::DLG_Tabs));
    // Later pages move up after each removal, so the index stays the same: of four pages, index 2
    // goes twice and the first two remain.
    while (tabs->GetPageCount() > pages) {
        tabs->RemovePage(pages);
    }
    return jobs;
}

}  // namespace

PipelineApplC::PipelineApplC() : ApplicationC(APP_ID)
{
    m_surveySelector.SetIds(CTL_SurveyGps, CTL_SurveyOpt);
}

PipelineModelC& PipelineApplC::GetPipelineModel() const
{
    return static_cast<PipelineModelC&>(*GetModel());
}

void PipelineApplC::OnInitApplication()
{
    // The model comes first, since both loads write into it.
    SetModel(new PipelineModelC);
    LoadApplConfigData();
    LoadDesignHeight();
    CreateConfig();
    SetKey(SHIFT_F1, StringC(0, HT_Settings));
    // A message that asks for other jobs leads to their choice, whatever the setting says.
    const bool isChoiceNeeded = m_jobSpaceCheck.IsJobSpaceNeeded() || !CheckCoordSystems();
    RunController(isChoiceNeeded ? CTL_DesignJobSelection : CTL_PipelineData);
}

// RunSurvey takes the lack of a settings controller for a missing sensor, so a controller is added
// here exactly where there is a factory.
void PipelineApplC::CreateConfig()
{
    const ControllerFactoryContainerC& sensors = *ControllerFactoryContainerC::Instance();
    if (sensors.GetGpsFactory() != nullptr) {
        VERIFY(AddController(CTL_ConfigGps,
                             std::unique_ptr<GUI::ControllerC>(sensors.GetGpsFactory()->CreateConfigController())));
    }
    if (sensors.GetOptFactory() != nullptr) {
        VERIFY(AddController(CTL_ConfigOpt,
                             std::unique_ptr<GUI::ControllerC>(sensors.GetOptFactory()->CreateConfigController())));
    }
}

void PipelineApplC::LoadApplConfigData()
{
    CPI::ConfigSetArchiveC archive(APP_ID, SETTINGS_ARCHIVE);
    unsigned version = 0;
    // Missing settings, or those of another version, are replaced by what the model holds now, and
    // none of their fields is read.
    if (!archive.Load() || !archive.GetVersionNumber(&version) || version != SETTINGS_VERSION) {
        StoreApplConfigData();  // there is always something to come back to
        return;
    }
    PipelineModelC& model = GetPipelineModel();
    // From here on the fields come in the order in which StoreApplConfigData writes them; both
    // must change together.
    if (!TLY::ReadSettings(archive, model, {&model.m_bExportChainage, &model.m_bExportJointAhead})) {
        return;
    }
    if (StringC roles; archive.Read(roles)) {
        // The position in the list is the role, as StoreApplConfigData joins the names in that
        // order.
        for (int role = 0; const StringC& name : TLY::SplitTexts(roles)) {
            model.GetCodeMapping()->SetCodelistName(role++, name);
        }
    }
    archive.Read(model.GetGtkModel().m_strLastReferenceName);
    // Read into a local first, so that a failed read leaves the model's value alone.
    if (short source = 0; archive.Read(source)) {
        model.m_eDesignHeightSource = source;
    }
    TLY::ReadFilterJob(archive, model);
    if (short unit = 0; archive.Read(unit)) {
        model.m_eDataFileUnit = unit;
    }
    archive.Read(model.m_bLineMissed);
}

void PipelineApplC::StoreApplConfigData() const
{
    CPI::ConfigSetArchiveC archive(APP_ID, SETTINGS_ARCHIVE);
    archive.SetVersionNumber(SETTINGS_VERSION);
    PipelineModelC& model = GetPipelineModel();
    TLY::WriteSettings(archive, model, {&model.m_bExportChainage, &model.m_bExportJointAhead});
    std::vector<StringC> roles;
    for (int role = 0; role < CMI_LAST_PLUS_ONE; ++role) {
        roles.push_back(model.GetCodeMapping()->GetCodelistName(role));
    }
    archive.Write(TLY::JoinTexts(roles));
    archive.Write(model.GetGtkModel().m_strLastReferenceName);
    archive.Write(static_cast<short>(model.m_eDesignHeightSource));
    TLY::WriteFilterJob(archive, model);
    archive.Write(static_cast<short>(model.m_eDataFileUnit));
    archive.Write(model.m_bLineMissed);
    archive.Store();
}

void PipelineApplC::LoadDesignHeight()
{
    PipelineModelC& model = GetPipelineModel();
    CPI::TemporaryArchiveC archive(APP_ID, DESIGN_HEIGHT_ARCHIVE);
    double height = GMP::UNDEFINED;
    // An undefined height stands for none, as OnApplicationClosed writes it when there is no typed
    // one; m_userDesignHeight then stays as it is.
    if (archive.Load() && archive.Read(model.m_strHeightUse) && archive.Read(height) && !GMP::IsNAN(height)) {
        model.m_userDesignHeight = height;
    }
}

/// A typed design height outlasts a look at another application, but not the day: the next stretch has another one.
void PipelineApplC::OnApplicationClosed(int exitCode)
{
    const PipelineModelC& model = GetPipelineModel();
    CPI::TemporaryArchiveC archive(APP_ID, DESIGN_HEIGHT_ARCHIVE);
    archive.Write(model.m_strHeightUse);
    archive.Write(model.m_userDesignHeight.value_or(GMP::UNDEFINED));
    archive.Store();
    ApplicationC::OnApplicationClosed(exitCode);
}

/// Of the first screen. The roles were confirmed on a screen of their own.
void PipelineApplC::DropChanges()
{
    TLY::CodeMappingC& roles = *GetPipelineModel().GetCodeMapping();
    // Loading brings back the stored roles as well, so the confirmed ones are copied first and put
    // back afterwards. The caller stores the settings next, which keeps them.
    const TLY::CodeMappingC confirmed = roles;
    TLY::DropChoices(GetPipelineModel(), [this] { LoadApplConfigData(); });
    roles = confirmed;
}

// The sensor in use decides; if it has no controller, that of the other one serves. The result is
// not null as long as CreateConfig has added one.
ConfigControllerC* PipelineApplC::GetConfigController() const
{
    const bool isGnss = ABL_SystemState()->IsSensorActive(ABL::SystemStateC::SK_Gnss);
    GUI::ControllerC* wanted = GetController(isGnss ? CTL_ConfigGps : CTL_ConfigOpt);
    GUI::ControllerC* other = GetController(isGnss ? CTL_ConfigOpt : CTL_ConfigGps);
    return static_cast<ConfigControllerC*>(wanted != nullptr ? wanted : other);
}

std::unique_ptr<GUI::ControllerC> PipelineApplC::CreateController(int id)
{
    PipelineModelC* model = &GetPipelineModel();
    const ControllerFactoryContainerC& sensors = *ControllerFactoryContainerC::Instance();
    switch (id) {
        case CTL_DesignJobSelection:
            return CreateJobSpaceController();
        case CTL_PipelineData:
            return std::make_unique<PipelineDataControllerC>(model);
        case CTL_Tasks:
            return std::make_unique<TasksControllerC>(model);
        case CTL_Items:
            return std::make_unique<ItemsControllerC>(model);
        case CTL_WeldMapping:
            return std::make_unique<WeldMappingControllerC>(model);
        default: {
            // An id not named above counts as a survey. The factory isn't tested for null:
            // RunSurvey comes here only after it has found the settings controller of that sensor,
            // which exists only together with the factory.
            ControllerFactoryI* sensor = id == CTL_SurveyGps ? sensors.GetGpsFactory() : sensors.GetOptFactory();
            return std::unique_ptr<GUI::ControllerC>(
                sensor->CreateSurveyController(model, GetConfigController()->GetModel()));
        }
    }
}

void PipelineApplC::RunSurvey()
{
    const int wanted = m_surveySelector.GetCtrlMeasSysNew();
    if (GetController(wanted == CTL_SurveyGps ? CTL_ConfigGps : CTL_ConfigOpt) == nullptr) {
        GUI::ShowInfoText(StringC(TLY::TEXTS, TLY::M_SensorMissing));
        RunController(CTL_Tasks);
        return;
    }
    // RunSurvey is also reached without RunTask, after a switch of the sensor, so the settings
    // must be set again here.
    GetPipelineModel().SetConfigModel(GetConfigController()->GetModel());
    RunController(wanted);
}

void PipelineApplC::RunTask()
{
    GetPipelineModel().m_bend.reset();
    GetPipelineModel().SetConfigModel(GetConfigController()->GetModel());
    if (GetPipelineModel().GetPipelineMainTask() != PMT_Survey) {
        RenewCovers(GetPipelineModel());  // the survey computes its own
    }
    switch (GetPipelineModel().GetPipelineMainTask()) {
        case PMT_Items:
            RunController(CTL_Items);
            break;
        case PMT_WeldMapping:
            RunController(CTL_WeldMapping);
            break;
        default:
            RunSurvey();
            break;
    }
}

void PipelineApplC::OnSHF1Pressed()
{
    VERIFY(SetActiveController(GetConfigController() == GetController(CTL_ConfigGps) ? CTL_ConfigGps : CTL_ConfigOpt,
                               true));
}

/// What was changed for one sensor holds for the other, where there is one.
void PipelineApplC::MergeConfigChange(int source, int target)
{
    if (auto* other = static_cast<ConfigControllerC*>(GetController(target))) {
        other->TakeOver(*static_cast<const ConfigControllerC*>(GetController(source))->GetModel());
    }
}

// What doesn't depend on the single screen comes first: quitting, the settings and a switch of the
// sensor. Only then does the id decide what follows.
void PipelineApplC::OnActiveControllerClosed(int id, int exitCode)
{
    const bool isConfirmed = exitCode == EC_KEY_CONT;
    if (exitCode == EC_KEY_QUIT) {
        Close(EC_KEY_QUIT);
        return;
    }
    // The settings controllers are not removed, as they are added only once and their models are
    // read later on.
    if (id == CTL_ConfigGps || id == CTL_ConfigOpt) {
        if (isConfirmed) {
            MergeConfigChange(id, id == CTL_ConfigGps ? CTL_ConfigOpt : CTL_ConfigGps);
        }
        return;
    }
    RemoveController(id);
    // A confirmed close with the sensor switched leads straight to the survey with the other one,
    // not back to the tasks.
    if (isConfirmed && m_surveySelector.IsMeasSysSwitched()) {
        RunSurvey();
        return;
    }
    switch (id) {
        case CTL_DesignJobSelection:
            if (!isConfirmed) {
                Close(EC_KEY_ESC);
            } else if (CheckCoordSystems()) {
                // The jobs may be others now, so the measuring job is opened anew and a reference
                // line from the former ones is dropped.
                GetPipelineModel().m_oMeasJobHelper.Open(ABL::JobHelperC::JUT_MeasJob);
                GetPipelineModel().m_refReferenceLine = {};
                LoadApplConfigData();  // the code filter belongs to one job
                RunController(CTL_PipelineData);
            } else {
                RunController(CTL_DesignJobSelection);
            }
            break;
        case CTL_PipelineData:
            if (isConfirmed) {
                GetPipelineModel().m_mergedFile.reset();  // the one that was confirmed counts
            } else {
                // Must come before the settings are stored, which would otherwise save the changes
                // the user has given up.
                DropChanges();
            }
            StoreApplConfigData();
            if (isConfirmed) {
                RunController(CTL_Tasks);
            } else if (m_jobSpaceCheck.IsJobSpaceNeeded()) {
                RunController(CTL_DesignJobSelection);
            } else {
                Close(EC_KEY_ESC);
            }
            break;
        case CTL_Tasks:
            if (isConfirmed) {
                RunTask();
            } else {
                GetPipelineModel().GetInventoryDataFile()->Close();
                RunController(CTL_PipelineData);
            }
            break;
        case CTL_Items:
            // The export under the list can change two choices that are stored with the settings.
            StoreApplConfigData();
            RunController(CTL_Tasks);
            break;
        default:
            // The survey and the weld mapping lead back to the tasks, confirmed or not.
            RunController(CTL_Tasks);
            break;
    }
}

}  // namespace DCW
