/*
 * Compares points with a road layer without screens or an instrument, by driving the road
 * library's setout method. All business objects share one set of library containers, built by the
 * first object and torn down with the last. As the containers hold one layer and one group of
 * settings at a time, the shared part remembers whose are in, and an object puts its own back
 * before it computes. LoadLayer has to succeed before CalculateProjection gives results, and
 * CalculateCrossSection then returns the section of the point just computed.
 */
#include "WP_RoadBusiness.h"

#include "ABL_BusinessFactory.h"
#include "API_Assert.h"
#include "GMP_Line.h"
#include "GMP_Polycurve.h"
#include "ODM_DbDatabase.h"
#include "WP_Config.h"
#include "WP_ConfigContainer.h"
#include "WP_CrossSection.h"
#include "WP_LayerModel.h"
#include "WP_ModelManager.h"
#include "WP_ObjectWizardModel.h"
#include "WP_RoadConfigModel.h"
#include "WP_RoadLoader.h"
#include "WP_RoadModel.h"
#include "WP_SetoutMethodContainer.h"
#include "WP_TessellonSetoutMethod.h"

namespace WP {
namespace {

const ABL::BusinessFactoryC<RoadBusinessC, 5000> g_factory;

constexpr unsigned ROADS = ODM::DbApplicationC::AT_Wendpath;

// Registers the single setout method and makes it active at once, so the configuration is usable
// as soon as it is constructed.
class MethodsC : public SetoutMethodContainerC {
public:
    MethodsC()
    {
        VERIFY(AddSetoutMethod(new TessellonSetoutMethod));
        if (VERIFY(SetActiveSetoutMethod(SO_CheckLayer))) {
            GetActiveSetoutMethod()->IgnoreMessages(true);
        }
    }
};

/// Roads without screens: one method, which compares points with a layer.
class BusinessRoadConfigC : public ConfigI {
public:
    RoadLoaderC* GetRoadLoader() override { return &m_loader; }
    unsigned GetApplicationId() const override { return ROADS; }
    SetoutMethodContainerC* GetSetoutMethodContainer() override { return &m_methods; }
    // Any kind other than MK_RoadConfig is answered with the object wizard's id.
    unsigned GetModelId(ModelKindT kind) const override
    {
        return kind == MK_RoadConfig ? MODEL_RoadConfig : MODEL_ObjectWizard;
    }
    GUI::ControllerC* CreateConfigurationController(int) override
    {
        // Negating a string literal gives false, so this VERIFY fails whenever it is reached and
        // its text says what wasn't expected.
        VERIFY(!"a screen");
        return nullptr;
    }
    bool HasSetoutType(int setoutType) const override { return setoutType == SO_CheckLayer; }

private:
    RoadLoaderC m_loader;
    MethodsC m_methods;
};

/// No instrument measures: points come one after the other, as fast as they are computed.
class BusinessRoadModelC : public RoadModelC {
public:
    BusinessRoadModelC()
    {
        m_bContinuous = true;
        m_dPerformance = 0.0;
        m_bPerformanceActive = false;
    }
    void AttachMeasurementObserver() override { VERIFY(!"an instrument"); }
    bool GetStationPoint(GMP::Point3DC&) const override { return VERIFY(!"an instrument"); }
    // VERIFY returns the value of its condition, here false, so the result is 0.0. The same holds
    // for the vertical offset.
    double GetTargetHeight() const override { return VERIFY(!"an instrument") ? 1.0 : 0.0; }
    double GetVerticalOffset() const override { return VERIFY(!"an instrument") ? 1.0 : 0.0; }
};

void AddModel(GUI::ModelC* model, ModelIdT id)
{
    // The manager takes over the model only if it accepts it; otherwise it is deleted here.
    if (!VERIFY(ModelManagerC::Instance()->AddModel(model, id))) {
        delete model;
    }
}

}  // namespace

/// The road library's containers as long as a business object lives.
class RoadBusinessC::LibraryC {
public:
    static std::shared_ptr<LibraryC> Get()
    {
        // A weak pointer doesn't keep the library alive: it goes with the last business object,
        // and the next Get() builds a new one.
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
        auto config = std::make_unique<BusinessRoadConfigC>();
        // The container owns the configuration once it is accepted, so the unique_ptr lets go. If
        // it is refused, the unique_ptr still deletes it.
        if (VERIFY(configs.AddConfig(config.get()))) {
            config.release();
        }
        configs.SetCheckSetoutActive(true);

        auto* settings = new RoadConfigModelC;
        VERIFY(settings->SetItemVal(RoadConfigModelC::MI_nExtendSlopesType, static_cast<short>(SLOPEEXP_Yes)));
        AddModel(settings, MODEL_RoadConfig);
        AddModel(new ObjectWizardModelC, MODEL_ObjectWizard);
        AddModel(new BusinessRoadModelC, MODEL_Road);
        // Null if the active method is of another class. SetConfig, Use and CalculateProjection
        // check for that before they use it.
        m_pMethod = dynamic_cast<TessellonSetoutMethod*>(configs.GetActiveSetoutMethod());
        VERIFY(m_pMethod != nullptr && m_pMethod->GetSetoutModel() != nullptr);
    }
    ~LibraryC()
    {
        // These are the ids registered in the constructor; a model added there has to be removed
        // here too.
        for (const ModelIdT id : {MODEL_ObjectWizard, MODEL_RoadConfig, MODEL_Road}) {
            VERIFY(ModelManagerC::Instance()->RemoveModel(id));
        }
        VERIFY(ConfigContainerC::Instance()->DestroyConfig(ROADS));
        // A tunnel may be compared at the same time.
        if (ConfigContainerC::Instance()->GetConfigCount() == 0) {
            ModelManagerC::Cleanup();
            ConfigContainerC::Cleanup();
        }
    }
    LibraryC(const LibraryC&) = delete;
    LibraryC& operator=(const LibraryC&) = delete;

    TessellonSetoutMethod* m_pMethod = nullptr;  ///< the configuration's
    const RoadBusinessC* m_pUser = nullptr;      ///< whose layer and settings are in
    const RoadBusinessC* m_pLast = nullptr;      ///< whose point was computed last: its section stays
    StringC m_strJob;                            ///< path of the job whose layers are in
};

// The library must come first, because it registers the settings model read here. The working
// corridor starts with the value those shared settings hold at this moment.
RoadBusinessC::RoadBusinessC() : m_pLibrary(LibraryC::Get())
{
    const auto* settings = dynamic_cast<RoadConfigModelC*>(ModelManagerC::Instance()->GetModel(MODEL_RoadConfig));
    VERIFY(settings != nullptr &&
           settings->GetItemVal(RoadConfigModelC::MI_dWorkingCorridor, m_config.Road.WorkingCorridor));
}

RoadBusinessC::~RoadBusinessC()
{
    // The library may outlive this object. A pointer left behind could match a new object at the
    // same address, which would then be taken for the current user.
    for (const RoadBusinessC** user : {&m_pLibrary->m_pUser, &m_pLibrary->m_pLast}) {
        if (*user == this) {
            *user = nullptr;
        }
    }
}

bool RoadBusinessC::SetConfig(const RoadBusinessConfig& config)
{
    m_config = config;
    // Every value other than perpendicular is stored as vertical, so Use() has just two cases to
    // tell apart.
    if (config.Road.ProjectionType != RoadBusinessConfig::PT_Perpendicular) {
        m_config.Road.ProjectionType = RoadBusinessConfig::PT_Vertical;
    }
    // Makes the next Use() apply the settings again, even if this object's were already in.
    m_pLibrary->m_pUser = nullptr;
    return m_pLibrary->m_pMethod != nullptr;
}

/// False without a layer that can be used.
bool RoadBusinessC::Use()
{
    ConfigContainerC& configs = *ConfigContainerC::Instance();
    VERIFY(configs.SetActiveConfig(ROADS));
    configs.SetCheckSetoutActive(true);
    // SetConfig and LoadLayer clear the user, so a change of settings or layer gets past this
    // shortcut.
    if (m_pLibrary->m_pUser == this) {
        return true;
    }
    RoadConfigModelC* settings = configs.GetActiveRoadConfigModel();
    ObjectWizardModelC* wizard = configs.GetActiveObjectWizardModel();
    TessellonSetoutMethod* method = m_pLibrary->m_pMethod;
    // The order matters: the pointers are checked before use, and the selected layer is read only
    // after the selection succeeded. Comparing the paths refuses an object whose job is no longer
    // the one loaded, for example after another object has loaded a layer from a different job. A
    // layer without a centreline is refused too.
    if (!VERIFY(settings != nullptr && wizard != nullptr && method != nullptr) || m_strJob.IsEmpty() ||
        m_strJob != m_pLibrary->m_strJob || !wizard->SetSelectedLayerById(m_uLayerId) ||
        wizard->GetSelectedLayer()->GetCentreline().IsNull()) {
        return false;
    }
    VERIFY(settings->SetItemVal(RoadConfigModelC::MI_dWorkingCorridor, m_config.Road.WorkingCorridor));
    method->SetPerpendicular(m_config.Road.ProjectionType == RoadBusinessConfig::PT_Perpendicular);
    method->Init();  // what it knows belongs to another layer
    method->IgnoreMessages(true);
    m_pLibrary->m_pUser = this;
    return true;
}

GMP::RefCountPtrC<RCL::LayerC> RoadBusinessC::LoadLayer(unsigned layerId, ABL::AppSystemInfoC::JobModeT)
{
    ConfigContainerC& configs = *ConfigContainerC::Instance();
    VERIFY(configs.SetActiveConfig(ROADS));
    ObjectWizardModelC* wizard = configs.GetActiveObjectWizardModel();
    if (!VERIFY(wizard != nullptr)) {
        return {};
    }
    const ODM::DbDatabaseC* job = configs.GetActiveJob();
    m_uLayerId = layerId;
    // Without an active job the path stays empty, and Use() then refuses the layer.
    m_strJob = job != nullptr ? job->GetPath() : StringC();
    m_pLibrary->m_strJob = m_strJob;
    // Loading replaces the layers for all objects, so neither the current user nor the last
    // section holds any longer.
    m_pLibrary->m_pUser = m_pLibrary->m_pLast = nullptr;
    wizard->Init(ObjectWizardModelC::WD_Task);
    // Use() selects the layer by the id stored above, so it may run only after the layers have
    // been read. If either step fails, the caller gets a null pointer.
    return wizard->GetLayerFromDb() && Use() ? wizard->GetSelectedLayer() : GMP::RefCountPtrC<RCL::LayerC>();
}

// Returns the shared setout model, not a copy: the next calculation, by this or another object,
// overwrites it, so results must be read before that. Null is returned only if there is no method
// or model.
const SetoutModelC* RoadBusinessC::CalculateProjection(const GMP::Point3DC& point)
{
    SetoutModelC* model = m_pLibrary->m_pMethod != nullptr ? m_pLibrary->m_pMethod->GetSetoutModel() : nullptr;
    if (!VERIFY(model != nullptr)) {
        return nullptr;
    }
    if (Use()) {
        model->SetPt3D(MVI_ActPnt, point);
        m_pLibrary->m_pMethod->CalculateAll();
        m_pLibrary->m_pLast = this;
    } else {
        // Without a usable layer the data is reset, so the caller doesn't read the results of an
        // earlier point as if they were for this one.
        model->InitSetoutData(0);
    }
    return model;
}

// The chainage isn't used: the section is the one left by the last CalculateProjection. If another
// object has computed since, or none has, the result is an empty line, never null.
GMP::RefCountPtrC<GMP::PolycurveC> RoadBusinessC::CalculateCrossSection(const RCL::ChainageC&) const
{
    GMP::RefCountPtrC<GMP::Polyline3DC> line(new GMP::Polyline3DC);
    // m_pLast is set only after the method was found to exist, so it can be used here without
    // another check.
    const auto section = m_pLibrary->m_pLast == this ? m_pLibrary->m_pMethod->GetSetoutModel()->GetSection()
                                                     : GMP::RefCountPtrC<CrossSectionC>();
    GMP::RefCountPtrC<RCL::SectionEdgeC> edge;
    for (unsigned i = 0; section != nullptr && i < section->GetEdgeCount(); ++i) {
        // An edge that can't be fetched is left out and the loop goes on with the next one.
        if (section->GetEdge(i, edge)) {
            line->AddSegment(GMP::LineC(edge->GetFirstNode()->GetBasePt(), edge->GetSecondNode()->GetBasePt()));
        }
    }
    return line;
}

}  // namespace WP
