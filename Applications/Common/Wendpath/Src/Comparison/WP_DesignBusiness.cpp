/*
 * Computes how points lie to a design, using the set-out method without its screens. A
 * DesignLibraryC registers one config, one method and the models in global containers, and several
 * DesignBusinessC objects share it. LoadLayer comes first; CalculateProjection then lets Use put
 * the object's own layer and settings in place, passes the point to the method and returns the
 * shared set-out model. As that model is shared, its content lasts only until the next calculation
 * or set-up. In the library, m_pUser tells whose layer and settings are in place, and m_pLast who
 * computed the last point.
 */
#include "WP_DesignBusiness.h"

#include "API_Assert.h"
#include "GUI_Model.h"
#include "ODM_DbDatabase.h"
#include "WP_Config.h"
#include "WP_ConfigContainer.h"
#include "WP_ObjectWizardModel.h"
#include "WP_RoadConfigModel.h"
#include "WP_RoadLoader.h"
#include "WP_SetoutMethod.h"
#include "WP_SetoutMethodContainer.h"
#include "WP_SetoutModel.h"

namespace WP {
namespace {

class OneMethodC : public SetoutMethodContainerC {
public:
    explicit OneMethodC(std::unique_ptr<SetoutMethodI> method)
    {
        // Read before release(), which leaves the pointer empty.
        const int type = method->GetSetoutType();
        VERIFY(AddSetoutMethod(method.release()) && SetActiveSetoutMethod(type));
    }
};

class BusinessConfigC : public ConfigI {
public:
    BusinessConfigC(unsigned applicationId, std::unique_ptr<RoadLoaderC> loader, std::unique_ptr<SetoutMethodI> method,
                    ModelIdT settings, ModelIdT wizard)
        : m_uApplicationId(applicationId),
          m_pLoader(std::move(loader)),
          m_methods(std::move(method)),
          m_eSettings(settings),
          m_eWizard(wizard)
    {
    }

    RoadLoaderC* GetRoadLoader() override { return m_pLoader.get(); }
    unsigned GetApplicationId() const override { return m_uApplicationId; }
    SetoutMethodContainerC* GetSetoutMethodContainer() override { return &m_methods; }
    // Just two models can be asked for: a kind other than MK_RoadConfig gives the id of the
    // wizard.
    unsigned GetModelId(ModelKindT kind) const override { return kind == MK_RoadConfig ? m_eSettings : m_eWizard; }
    GUI::ControllerC* CreateConfigurationController(int) override
    {
        VERIFY(!"a screen");
        return nullptr;
    }
    bool HasSetoutType(int setoutType) const override { return m_methods.GetSetoutMethodById(setoutType) != nullptr; }

private:
    unsigned m_uApplicationId;
    std::unique_ptr<RoadLoaderC> m_pLoader;
    OneMethodC m_methods;
    ModelIdT m_eSettings;
    ModelIdT m_eWizard;
};

}  // namespace

DesignLibraryC::DesignLibraryC(unsigned applicationId, std::unique_ptr<RoadLoaderC> loader,
                               std::unique_ptr<SetoutMethodI> method, ModelIdT settings, ModelIdT wizard)
    : m_uApplicationId(applicationId)
{
    // The unique_ptr keeps the config until the container has taken it. If AddConfig fails, the
    // config is deleted here together with its loader and method.
    auto config =
        std::make_unique<BusinessConfigC>(applicationId, std::move(loader), std::move(method), settings, wizard);
    ConfigContainerC& configs = *ConfigContainerC::Instance();
    if (VERIFY(configs.AddConfig(config.get()))) {
        config.release();
        m_pMethod = configs.GetActiveSetoutMethod();
    }
}

DesignLibraryC::~DesignLibraryC()
{
    // Only ids that AddModel registered are in m_models, so a model that somebody else holds under
    // a refused id is not removed.
    for (const ModelIdT id : m_models) {
        VERIFY(ModelManagerC::Instance()->RemoveModel(id));
    }
    ConfigContainerC& configs = *ConfigContainerC::Instance();
    VERIFY(configs.DestroyConfig(m_uApplicationId));
    // Another kind of design may be compared at the same time.
    if (configs.GetConfigCount() == 0) {
        ModelManagerC::Cleanup();
        ConfigContainerC::Cleanup();
    }
}

// Takes ownership in either case: a model that the manager refuses is deleted, so the caller must
// not use the pointer afterwards.
void DesignLibraryC::AddModel(GUI::ModelC* model, ModelIdT id)
{
    if (VERIFY(ModelManagerC::Instance()->AddModel(model, id))) {
        m_models.push_back(id);
    } else {
        delete model;
    }
}

// The active config is global, and another library may have switched it since the last call.
// GetSettings, Use and LoadLayer therefore go through here before they ask for anything active.
ConfigContainerC& DesignLibraryC::Activate() const
{
    ConfigContainerC& configs = *ConfigContainerC::Instance();
    VERIFY(configs.SetActiveConfig(m_uApplicationId));
    configs.SetCheckSetoutActive(true);
    return configs;
}

DesignBusinessC::DesignBusinessC(std::shared_ptr<DesignLibraryC> library) : m_pLibrary(std::move(library))
{
    // The corridor starts with the value from the settings, so that it is defined even if
    // SetConfig is not called.
    const RoadConfigModelC* settings = GetSettings();
    VERIFY(settings != nullptr &&
           settings->GetItemVal(RoadConfigModelC::MI_dWorkingCorridor, m_config.Road.WorkingCorridor));
}

DesignBusinessC::~DesignBusinessC()
{
    // The library can outlive this object. A pointer left behind could equal the address of a
    // later object, and Use would then skip the set-up for it.
    for (const DesignBusinessC** user : {&m_pLibrary->m_pUser, &m_pLibrary->m_pLast}) {
        if (*user == this) {
            *user = nullptr;
        }
    }
}

RoadConfigModelC* DesignBusinessC::GetSettings() const
{
    return m_pLibrary->Activate().GetActiveRoadConfigModel();
}

SetoutModelC* DesignBusinessC::GetSetoutModel() const
{
    return GetMethod() != nullptr ? GetMethod()->GetSetoutModel() : nullptr;
}

bool DesignBusinessC::SetConfig(const RoadBusinessConfig& config)
{
    m_config = config;
    // Perpendicular stays as it is; any other projection type is treated as vertical.
    if (config.Road.ProjectionType != RoadBusinessConfig::PT_Perpendicular) {
        m_config.Road.ProjectionType = RoadBusinessConfig::PT_Vertical;
    }
    // With no user noted, the next Use sets everything up again. The check goes too, because it
    // was built with the old corridor.
    m_pLibrary->m_pUser = nullptr;
    m_pCheck = nullptr;
    return GetSetoutModel() != nullptr;
}

// Puts this object's layer and settings in place and returns whether they are. It costs little
// while the same object keeps calling; the set-up runs when the user changes or after SetConfig.
bool DesignBusinessC::Use()
{
    const ConfigContainerC& configs = m_pLibrary->Activate();
    if (m_pLibrary->m_pUser == this) {
        return true;
    }
    // Cleared before the checks and set again at the very end, so that a set-up that stops halfway
    // is not taken for a finished one.
    m_pLibrary->m_pUser = nullptr;
    RoadConfigModelC* settings = configs.GetActiveRoadConfigModel();
    ObjectWizardModelC* wizard = configs.GetActiveObjectWizardModel();
    // The library remembers the job loaded last. If another object has since loaded from a
    // different job, the layer id would be looked up in the wrong one, so this object fails until
    // it loads again.
    if (!VERIFY(settings != nullptr && wizard != nullptr && GetSetoutModel() != nullptr) || m_strJob.IsEmpty() ||
        m_strJob != m_pLibrary->m_strJob || !wizard->SetSelectedLayerById(m_uLayerId) ||
        wizard->GetSelectedLayer()->GetCentreline().IsNull()) {
        return false;
    }
    // What is known from the last point belongs to another layer, or to other settings.
    GetMethod()->Init();
    GetMethod()->IgnoreMessages(true);
    GetSetoutModel()->InitSetoutData(0);
    VERIFY(settings->SetItemVal(RoadConfigModelC::MI_dWorkingCorridor, m_config.Road.WorkingCorridor));
    Prepare(*settings, *wizard->GetSelectedLayer());
    // Built once for a layer and its settings, and kept when objects take turns. LoadLayer and
    // SetConfig drop it.
    if (m_pCheck == nullptr) {
        m_pCheck = std::make_unique<RCL::DesignCheckC>(
            *wizard->GetSelectedLayer(), RCL::DesignCheckSettingsT{.m_dCorridor = m_config.Road.WorkingCorridor});
    }
    m_pLibrary->m_pUser = this;
    return true;
}

GMP::RefCountPtrC<RCL::LayerC> DesignBusinessC::LoadLayer(unsigned layerId, ABL::AppSystemInfoC::JobModeT)
{
    const ConfigContainerC& configs = m_pLibrary->Activate();
    ObjectWizardModelC* wizard = configs.GetActiveObjectWizardModel();
    if (!VERIFY(wizard != nullptr)) {
        return {};
    }
    const ODM::DbDatabaseC* job = configs.GetActiveJob();
    // Layer id and job are noted before loading, because Use, called at the end, selects the layer
    // by them.
    m_uLayerId = layerId;
    m_pCheck = nullptr;
    m_strJob = job != nullptr ? job->GetPath() : StringC();
    m_pLibrary->m_strJob = m_strJob;
    // The wizard is initialised again below, so nobody's layer is in place any more and no last
    // point counts.
    m_pLibrary->m_pUser = m_pLibrary->m_pLast = nullptr;
    wizard->Init(ObjectWizardModelC::WD_Task);
    // The order matters: the layers must be read from the job before Use can select one. If either
    // step fails, the result is a null pointer.
    return wizard->GetLayerFromDb() && Use() ? wizard->GetSelectedLayer() : GMP::RefCountPtrC<RCL::LayerC>();
}

/// Along the centreline, also far beyond its ends: that leads to its extensions.
RCL::DoubleC DesignBusinessC::FindPart(const GMP::Point3DC& point) const
{
    constexpr double farAway = 1e9;

    // m_pCheck exists only once Use has succeeded, so Use must come before this call.
    const RCL::DesignCheckResultT result = m_pCheck->Check(point);
    return result.m_state == RCL::DesignCheckResultT::DC_BeforeStart ? RCL::DoubleC(-farAway)
           : result.m_state == RCL::DesignCheckResultT::DC_BeyondEnd ? RCL::DoubleC(farAway)
                                                                     : result.m_distance;
}

const SetoutModelC* DesignBusinessC::CalculateProjection(const GMP::Point3DC& point)
{
    SetoutModelC* model = GetSetoutModel();
    if (!VERIFY(model != nullptr)) {
        return nullptr;
    }
    if (Use()) {
        // The point and the place along the centreline must both be set before CalculateAll works
        // with them.
        model->SetPt3D(MVI_ActPnt, point);
        GetMethod()->SetMeantPlace(FindPart(point));
        GetMethod()->CalculateAll();
        m_pLibrary->m_pLast = this;
    } else {
        // Clears the shared model, so that the caller does not take the results of an earlier
        // point, perhaps of another object, for its own. The model is returned all the same; null
        // is returned only if there is none.
        model->InitSetoutData(0);
    }
    return model;
}

}  // namespace WP
