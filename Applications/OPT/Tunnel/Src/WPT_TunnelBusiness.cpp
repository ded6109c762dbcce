/*
 * Calculates projections and cross sections for tunnel layers without any screens. The business
 * objects share one LibraryC, which registers the configuration and models in the road library's
 * global containers and removes them again. Each object keeps its own layer id, job path and
 * settings, and Use() puts them into the shared models before a calculation. LoadLayer has to
 * succeed first, as Use() refuses an object without a job path. Results are left in the shared
 * setout model, so the next calculation by any of the objects replaces them.
 */
#include "WPT_TunnelBusiness.h"

#include "ABL_BusinessFactory.h"
#include "API_Assert.h"
#include "GMP_Polycurve.h"
#include "ODM_DbDatabase.h"
#include "WPT_CheckModel.h"
#include "WPT_TessellonMethod.h"
#include "WPT_TunnelConfigModel.h"
#include "WPT_TunnelLayer.h"
#include "WPT_TunnelLoader.h"
#include "WPT_TunnelObjectWizardModel.h"
#include "WP_Config.h"
#include "WP_ConfigContainer.h"
#include "WP_ModelManager.h"
#include "WP_SetoutMethodContainer.h"

namespace WPT {
namespace {

using namespace WP;

const ABL::BusinessFactoryC<TunnelBusinessC, 5001> g_factory;

constexpr unsigned TUNNELS = ODM::DbApplicationC::AT_Tunneling;

class MethodsC : public SetoutMethodContainerC {
public:
    MethodsC()
    {
        // The method is added before it is made active, as the container can only activate one it
        // holds.
        VERIFY(AddSetoutMethod(new TessellonMethodC));
        VERIFY(SetActiveSetoutMethod(SO_CheckProfile));
    }
};

/// Tunnels without screens: one method, which compares points with the profiles.
class BusinessTunnelConfigC : public ConfigI {
public:
    // The loader and the method container are members, so the pointers handed out are valid only
    // as long as this configuration lives and must not be deleted by the caller.
    RoadLoaderC* GetRoadLoader() override { return &m_loader; }
    unsigned GetApplicationId() const override { return TUNNELS; }
    SetoutMethodContainerC* GetSetoutMethodContainer() override { return &m_methods; }
    unsigned GetModelId(ModelKindT kind) const override
    {
        return kind == MK_RoadConfig ? MODEL_TunnelConfiguration : MODEL_TunnelObjectWizard;
    }
    GUI::ControllerC* CreateConfigurationController(int) override
    {
        // The negated text literal is false, so VERIFY reports each call: this configuration has
        // no screen to offer.
        VERIFY(!"a screen");
        return nullptr;
    }
    bool HasSetoutType(int setoutType) const override { return setoutType == SO_CheckProfile; }

private:
    TunnelLoaderC m_loader;
    MethodsC m_methods;
};

// Takes over the model: it goes to the manager, or is deleted here if the manager does not accept
// it.
void AddModel(GUI::ModelC* model, ModelIdT id)
{
    if (!VERIFY(ModelManagerC::Instance()->AddModel(model, id))) {
        delete model;
    }
}

}  // namespace

/// The road library's containers as long as a business object lives.
class TunnelBusinessC::LibraryC {
public:
    static std::shared_ptr<LibraryC> Get()
    {
        // A weak pointer lets the library end with its last business object. Two objects alive
        // together get the same library; once both are gone, lock() yields null and the next call
        // builds a new one.
        static std::weak_ptr<LibraryC> s_pShared;
        std::shared_ptr<LibraryC> library = s_pShared.lock();
        if (library == nullptr) {
            library = std::make_shared<LibraryC>();
            s_pShared = library;
        }
        return library;
    }

    LibraryC()
    {
        ConfigContainerC& configs = *ConfigContainerC::Instance();
        auto config = std::make_unique<BusinessTunnelConfigC>();
        // Ownership is given up only after the container has accepted the configuration; otherwise
        // the unique_ptr deletes it.
        if (VERIFY(configs.AddConfig(config.get()))) {
            config.release();
        }
        // While this is set, the tunnel model's LoadCfgSetData and StoreCfgSetData return false
        // without touching the saved definition.
        configs.SetCheckSetoutActive(true);
        AddModel(new TunnelConfigModelC, MODEL_TunnelConfiguration);
        AddModel(new TunnelObjectWizardModelC, MODEL_TunnelObjectWizard);
        AddModel(new CheckModelC, MODEL_TunnelCheck);
        m_pMethod = dynamic_cast<TessellonMethodC*>(configs.GetActiveSetoutMethod());
        VERIFY(m_pMethod != nullptr && m_pMethod->GetSetoutModel() != nullptr);
    }
    ~LibraryC()
    {
        for (const ModelIdT id : {MODEL_TunnelObjectWizard, MODEL_TunnelConfiguration, MODEL_TunnelCheck}) {
            VERIFY(ModelManagerC::Instance()->RemoveModel(id));
        }
        // Destroying the configuration also ends the method that m_pMethod points to, so the
        // pointer must not be used from here on.
        VERIFY(ConfigContainerC::Instance()->DestroyConfig(TUNNELS));
        // A road may be compared at the same time.
        if (ConfigContainerC::Instance()->GetConfigCount() == 0) {
            ModelManagerC::Cleanup();
            ConfigContainerC::Cleanup();
        }
    }
    LibraryC(const LibraryC&) = delete;
    LibraryC& operator=(const LibraryC&) = delete;

    TessellonMethodC* m_pMethod = nullptr;     ///< the configuration's
    // Only compared with this or reset, and not dereferenced, so it expresses no ownership.
    const TunnelBusinessC* m_pUser = nullptr;  ///< whose layer and settings are in
    StringC m_strJob;                          ///< path of the job whose layers are in
};

// Starts with the settings the shared model holds at this moment. If another object is already in
// use, these may be the ones its Use() wrote there.
TunnelBusinessC::TunnelBusinessC() : m_pLibrary(LibraryC::Get())
{
    const auto* settings =
        dynamic_cast<TunnelConfigModelC*>(ModelManagerC::Instance()->GetModel(MODEL_TunnelConfiguration));
    if (VERIFY(settings != nullptr)) {
        short profileType = 0;
        VERIFY(settings->GetItemVal(TunnelConfigModelC::MI_dWorkingCorridor, m_config.Road.WorkingCorridor));
        VERIFY(settings->GetItemVal(TunnelConfigModelC::MI_nTunnelProfileType, profileType));
        m_config.Tunnel.ProfileDefinition = static_cast<RoadBusinessConfig::TunnelCfg>(profileType);
    }
}

TunnelBusinessC::~TunnelBusinessC()
{
    // Without this, a new object created at the same address would pass for the current user, and
    // Use() would skip setting up its layer and settings.
    if (m_pLibrary->m_pUser == this) {
        m_pLibrary->m_pUser = nullptr;
    }
}

bool TunnelBusinessC::SetConfig(const RoadBusinessConfig& config)
{
    m_config = config;
    // Forces the next Use() to write the new settings into the shared model, even if this object
    // was the last user. The return value says only that a method exists; the settings themselves
    // are not checked.
    m_pLibrary->m_pUser = nullptr;
    return m_pLibrary->m_pMethod != nullptr;
}

WP::SetoutModelC* TunnelBusinessC::GetSetoutModel() const
{
    return m_pLibrary->m_pMethod != nullptr ? m_pLibrary->m_pMethod->GetSetoutModel() : nullptr;
}

/// False without a layer that can be used.
bool TunnelBusinessC::Use()
{
    ConfigContainerC& configs = *ConfigContainerC::Instance();
    VERIFY(configs.SetActiveConfig(TUNNELS));
    configs.SetCheckSetoutActive(true);
    if (m_pLibrary->m_pUser == this) {
        return true;
    }
    RoadConfigModelC* settings = configs.GetActiveRoadConfigModel();
    ObjectWizardModelC* wizard = configs.GetActiveObjectWizardModel();
    // The tests run from left to right, so the layer is selected only when this object's job is
    // still the one last loaded. Once another object has loaded a layer from a different job, this
    // one gets false until it calls LoadLayer again.
    if (!VERIFY(settings != nullptr && wizard != nullptr && GetSetoutModel() != nullptr) || m_strJob.IsEmpty() ||
        m_strJob != m_pLibrary->m_strJob || !wizard->SetSelectedLayerById(m_uLayerId)) {
        return false;
    }
    VERIFY(settings->SetItemVal(TunnelConfigModelC::MI_dWorkingCorridor, m_config.Road.WorkingCorridor));
    VERIFY(settings->SetItemVal(TunnelConfigModelC::MI_nTunnelProfileType,
                                static_cast<short>(m_config.Tunnel.ProfileDefinition)));
    // What is known from the last point belongs to another layer, or to other profiles.
    m_pLibrary->m_pMethod->Init();
    GetSetoutModel()->GetSectionCollection()->Clear();
    if (const auto layer = wizard->GetSelectedLayer().Cast<TunnelLayerC>(); !layer.IsNull()) {
        layer->InvalidateProfileCache();
    }
    // Set at the end, so that a call that returned early above is not taken for a finished setup.
    m_pLibrary->m_pUser = this;
    return true;
}

// Returns the selected layer, or null if the wizard cannot read the layers or Use() fails. With no
// active job the path stays empty, which Use() rejects. The job mode is not used.
GMP::RefCountPtrC<RCL::LayerC> TunnelBusinessC::LoadLayer(unsigned layerId, ABL::AppSystemInfoC::JobModeT)
{
    ConfigContainerC& configs = *ConfigContainerC::Instance();
    VERIFY(configs.SetActiveConfig(TUNNELS));
    ObjectWizardModelC* wizard = configs.GetActiveObjectWizardModel();
    if (!VERIFY(wizard != nullptr)) {
        return {};
    }
    const ODM::DbDatabaseC* job = configs.GetActiveJob();
    m_uLayerId = layerId;
    m_strJob = job != nullptr ? job->GetPath() : StringC();
    // Both are set before Use(): the paths must match for it to go on, and clearing the user makes
    // it select the new layer even if this object was already the user.
    m_pLibrary->m_strJob = m_strJob;
    m_pLibrary->m_pUser = nullptr;
    wizard->Init(ObjectWizardModelC::WD_Task);
    if (!wizard->GetLayerFromDb() || !Use()) {
        return {};
    }
    auto layer = wizard->GetSelectedLayer();
    // A direction of 0 is worked out and stored at once, so a tunnel that already has another
    // value is left alone.
    if (const auto tunnel = layer.Cast<TunnelLayerC>(); !tunnel.IsNull() && tunnel->GetProfileDirection() == 0) {
        tunnel->DetermineProfileDirection();
        tunnel->StoreProfileDirection();
    }
    return layer;
}

// Returns the shared model, not a copy, so read the values before the next calculation. A pointer
// that is not null does not prove success: if Use() fails, the setout data is initialized and the
// model is still returned.
const SetoutModelC* TunnelBusinessC::CalculateProjection(const GMP::Point3DC& point)
{
    SetoutModelC* model = GetSetoutModel();
    if (!VERIFY(model != nullptr)) {
        return nullptr;
    }
    if (Use()) {
        model->SetPt3D(MVI_ActPnt, point);
        m_pLibrary->m_pMethod->CalculateAll();
    } else {
        model->InitSetoutData(0);
    }
    return model;
}

GMP::RefCountPtrC<GMP::PolycurveC> TunnelBusinessC::CalculateCrossSection(const RCL::ChainageC& chainage)
{
    // Use() must come before the design profile is calculated, as it selects the layer and
    // settings for it. An invalid chainage ends the call before the shared state is touched.
    if (!chainage.IsValid() || !Use() || !m_pLibrary->m_pMethod->CalcDesignProfile3D(chainage)) {
        return {};
    }
    const auto profile = static_cast<TunnelSetoutModelC*>(GetSetoutModel())->GetProfilePolyline();
    // The caller gets a clone, so the curve does not depend on the shared model, which later
    // calculations work on.
    return GMP::RefCountPtrC<GMP::PolycurveC>(profile->Clone());
}

}  // namespace WPT
