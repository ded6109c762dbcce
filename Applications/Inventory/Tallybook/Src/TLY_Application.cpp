/*
 * Starts the application and decides which controller runs next. Initialisation creates the model,
 * loads the stored settings, prepares the sensors' configurations and runs the code data
 * controller. From then on OnActiveControllerClosed drives everything: it removes the closed
 * controller and, by its id and exit code, runs the next one, from code data to tasks and from
 * there to items or a survey and back. The settings are stored whenever code data or items close
 * without EC_KEY_QUIT and without a switch of sensor.
 */
#include "TLY_Application.h"

#include "ABL_RunApplication.h"
#include "API_Export.h"
#include "API_HostTexts.h"
#include "CPI_ConfigSetArchive.h"
#include "GUI_Message.h"
#include "TLY_CodeData.h"
#include "TLY_ControllerFactory.h"
#include "TLY_ExecuteTester.h"
#include "TLY_Items.h"
#include "TLY_Model.h"
#include "TLY_Settings.h"
#include "TLY_Tasks.h"

extern "C" VELLOR_EXPORT int Start10111(int a, int b)
{
    const TLY::ControllerFactoryContainerC& sensors = *TLY::ControllerFactoryContainerC::Instance();
    if (sensors.GetOptFactory() == nullptr && sensors.GetGpsFactory() == nullptr) {
        return 0;  // nothing could be measured
    }
    return ABL::RunApplication(new TLY::InventoryApplC, new TLY::InventoryExecuteTesterC, TLY::TEXTS, a, b);
}

namespace TLY {
namespace {

constexpr int SETTINGS_ARCHIVE = 0;  // the sensors' have the others
// Settings stored with another number aren't read. It has to change whenever VisitSettings gets
// another order or other types, since the values carry no names by which a mismatch could be
// noticed.
constexpr unsigned SETTINGS_VERSION = 4;

/// Takes the exports of Ductwork, too: both may measure into one job.
class ModelC : public InventoryModelC {
public:
    std::vector<StringC> GetOwnColumns() const override
    {
        return {StringC(0, MD_GTK_CHAINAGE_TOK), StringC(0, HT_Offset), StringC(0, HT_HeightDifference)};
    }
};

/// Of a sensor that is there, with its model held by this handler.
std::unique_ptr<ConfigControllerC> CreateConfigController(ControllerFactoryI* sensor, GUI::ModelHandlerC& config)
{
    // A missing sensor gives a null controller and a handler without a model, which callers have
    // to expect.
    std::unique_ptr<ConfigControllerC> controller(sensor != nullptr ? sensor->CreateConfigController() : nullptr);
    config.SetModel(controller ? controller->GetModel() : nullptr);
    return controller;
}

}  // namespace

InventoryApplC::InventoryApplC() : ApplicationC(TEXTS)
{
    m_surveySelector.SetIds(CTL_SurveyGps, CTL_SurveyOpt);
}

InventoryModelC& InventoryApplC::GetInventoryModel() const
{
    return static_cast<InventoryModelC&>(*GetModel());
}

void InventoryApplC::OnInitApplication()
{
    // The order matters: loading writes into the model, and the survey controllers later get the
    // configuration models made here.
    SetModel(new ModelC);
    LoadApplConfigData();
    CreateConfigModels();
    RunController(CTL_CodeData);
}

void InventoryApplC::CreateConfigModels()
{
    const ControllerFactoryContainerC& sensors = *ControllerFactoryContainerC::Instance();
    auto opt = CreateConfigController(sensors.GetOptFactory(), m_optConfig);
    auto gps = CreateConfigController(sensors.GetGpsFactory(), m_gpsConfig);
    // Merging needs both sensors. With only one, its controller is destroyed at the end of this
    // function, and the handler goes on holding the model.
    if (opt && gps) {
        // Fetched before opt is moved into the first merger, because opt is null afterwards. Each
        // merger observes one sensor's model and owns the controller of the other, so changes
        // travel both ways.
        ConfigModelC* optModel = opt->GetModel();
        m_gpsMerger.emplace(gps->GetModel(), std::move(opt));
        m_optMerger.emplace(optModel, std::move(gps));
    }
}

void InventoryApplC::LoadApplConfigData()
{
    CPI::ConfigSetArchiveC archive(TEXTS, SETTINGS_ARCHIVE);
    unsigned version = 0;
    // If stored settings are absent or carry another version, say 3 instead of 4, the model keeps
    // its present values, and these are written under the current version.
    if (archive.Load() && archive.GetVersionNumber(&version) && version == SETTINGS_VERSION) {
        ReadSettings(archive, GetInventoryModel());
        ReadFilterJob(archive, GetInventoryModel());
    } else {
        StoreApplConfigData();  // there is always something to come back to
    }
}

void InventoryApplC::StoreApplConfigData() const
{
    CPI::ConfigSetArchiveC archive(TEXTS, SETTINGS_ARCHIVE);
    archive.SetVersionNumber(SETTINGS_VERSION);
    // Both calls must keep this order, the same as in LoadApplConfigData.
    WriteSettings(archive, GetInventoryModel());
    WriteFilterJob(archive, GetInventoryModel());
    archive.Store();
}

std::unique_ptr<GUI::ControllerC> InventoryApplC::CreateController(int id)
{
    InventoryModelC* model = &GetInventoryModel();
    // The sensor is used without a test for null, so its factory must be known to exist before a
    // survey is run; RunSurvey sees to that.
    const auto createSurvey = [model](ControllerFactoryI* sensor, const GUI::ModelHandlerC& config) {
        return std::unique_ptr<GUI::ControllerC>(
            sensor->CreateSurveyController(model, static_cast<ConfigModelC*>(config.GetModel())));
    };
    switch (id) {
        case CTL_CodeData:
            return std::make_unique<CodeDataControllerC>(model);
        case CTL_Tasks:
            return std::make_unique<TasksControllerC>(model);
        case CTL_Items:
            return std::make_unique<ItemsControllerC>(model);
        case CTL_SurveyGps:
            return createSurvey(ControllerFactoryContainerC::Instance()->GetGpsFactory(), m_gpsConfig);
        // Takes CTL_SurveyOpt and any id not listed above.
        default:
            return createSurvey(ControllerFactoryContainerC::Instance()->GetOptFactory(), m_optConfig);
    }
}

/// With the sensor in use. When its plug-in is missing, the user can choose the other one.
void InventoryApplC::RunSurvey()
{
    const ControllerFactoryContainerC& sensors = *ControllerFactoryContainerC::Instance();
    const int wanted = m_surveySelector.GetCtrlMeasSysNew();
    const bool isThere = (wanted == CTL_SurveyGps ? sensors.GetGpsFactory() : sensors.GetOptFactory()) != nullptr;
    if (isThere) {
        RunController(wanted);
    } else {
        GUI::ShowInfoText(StringC(TEXTS, M_SensorMissing));
        RunController(CTL_Tasks);
    }
}

void InventoryApplC::OnActiveControllerClosed(int id, int exitCode)
{
    // Quitting ends the application at once, without storing settings or running another
    // controller.
    if (exitCode == EC_KEY_QUIT) {
        Close(EC_KEY_QUIT);
        return;
    }
    RemoveController(id);
    // Tested before the id: after a switch of sensor, a survey that closes with EC_KEY_CONT is
    // followed by one with the other sensor instead of the tasks.
    if (exitCode == EC_KEY_CONT && m_surveySelector.IsMeasSysSwitched()) {
        RunSurvey();
        return;
    }
    InventoryModelC& model = GetInventoryModel();
    switch (id) {
        case CTL_CodeData:
            if (exitCode == EC_KEY_CONT) {
                model.m_mergedFile.reset();  // the one that was confirmed counts
            } else {
                // Choices that weren't confirmed are replaced by the stored ones. Storing
                // afterwards is still needed, because DropChoices keeps the merge choices, the
                // company name and a newly merged file.
                DropChoices(model, [this] { LoadApplConfigData(); });
            }
            StoreApplConfigData();
            if (exitCode == EC_KEY_CONT) {
                RunController(CTL_Tasks);
            } else {
                Close(EC_KEY_ESC);
            }
            break;
        case CTL_Tasks:
            if (exitCode != EC_KEY_CONT) {
                // Closed before going back, as another inventory data file can be chosen there.
                model.GetInventoryDataFile()->Close();
                RunController(CTL_CodeData);
            } else if (model.m_eTask == TK_Items) {
                RunController(CTL_Items);
            } else {
                RunSurvey();
            }
            break;
        case CTL_Items:
            StoreApplConfigData();
            RunController(CTL_Tasks);
            break;
        // A survey with either sensor ends here and leads back to the tasks.
        default:
            RunController(CTL_Tasks);
            break;
    }
}

}  // namespace TLY
