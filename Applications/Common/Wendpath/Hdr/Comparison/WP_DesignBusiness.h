#pragma once

#include "ABL_AppSystemInfo.h"
#include "ABL_Business.h"
#include "API_String.h"
#include "GMP_Point3D.h"
#include "RCL_DesignCheck.h"
#include "RCL_Layer.h"
#include "WP_ModelManager.h"
#include "WP_RoadBusinessConfig.h"

#include <memory>
#include <vector>

namespace WP {

class ConfigContainerC;
class DesignBusinessC;
class RoadConfigModelC;
class RoadLoaderC;
class SetoutMethodI;
class SetoutModelC;

/// The road library with one kind of design in it, as long as a business object of this kind lives.
class DesignLibraryC {
public:
    /// The one that all business objects of the kind use.
    template <class LibraryT>
    static std::shared_ptr<DesignLibraryC> Share()
    {
        static std::weak_ptr<DesignLibraryC> s_pShared;
        std::shared_ptr<DesignLibraryC> library = s_pShared.lock();
        if (library == nullptr) {
            library = std::make_shared<LibraryT>();
            s_pShared = library;
        }
        return library;
    }

    virtual ~DesignLibraryC();
    DesignLibraryC(const DesignLibraryC&) = delete;
    DesignLibraryC& operator=(const DesignLibraryC&) = delete;

protected:
    /// Derived classes add the models.
    DesignLibraryC(unsigned applicationId, std::unique_ptr<RoadLoaderC> loader, std::unique_ptr<SetoutMethodI> method,
                   ModelIdT settings, ModelIdT wizard);
    void AddModel(GUI::ModelC* model, ModelIdT id);  ///< takes it

private:
    friend DesignBusinessC;

    ConfigContainerC& Activate() const;

    unsigned m_uApplicationId;
    std::vector<ModelIdT> m_models;
    SetoutMethodI* m_pMethod = nullptr;        ///< the configuration's
    const DesignBusinessC* m_pUser = nullptr;  ///< whose layer and settings are in
    const DesignBusinessC* m_pLast = nullptr;  ///< whose point was computed last: its section stays
    StringC m_strJob;                          ///< path of the job whose layers are in
};

/// Compares points with a design, without any screen. Several may live at once: those of one kind share the road
/// library's models, and each puts its own layer and settings in before it computes.
class DesignBusinessC : public ABL::BusinessI {
public:
    ~DesignBusinessC() override;
    DesignBusinessC(const DesignBusinessC&) = delete;
    DesignBusinessC& operator=(const DesignBusinessC&) = delete;

    bool SetConfig(const RoadBusinessConfig& config);
    RoadBusinessConfig GetConfig() const { return m_config; }

    /// Of the job as it is now; null when it has no such layer, or one without a centreline, on which no point has a
    /// place. Layers of other jobs can't be compared with any more.
    GMP::RefCountPtrC<RCL::LayerC> LoadLayer(unsigned layerId, ABL::AppSystemInfoC::JobModeT);
    /// The values of the point, until the next one.
    const SetoutModelC* CalculateProjection(const GMP::Point3DC& point);
    SetoutModelC* GetSetoutModel() const;

protected:
    explicit DesignBusinessC(std::shared_ptr<DesignLibraryC> library);

    /// Puts in what only this kind of design has.
    virtual void Prepare(RoadConfigModelC& settings, RCL::LayerC& layer) = 0;

    bool Use();  ///< false without a layer that can be used
    bool IsLastPointOwn() const { return m_pLibrary->m_pLast == this; }
    RoadConfigModelC* GetSettings() const;
    SetoutMethodI* GetMethod() const { return m_pLibrary->m_pMethod; }

    RoadBusinessConfig m_config;

private:
    RCL::DoubleC FindPart(const GMP::Point3DC& point) const;

    std::shared_ptr<DesignLibraryC> m_pLibrary;
    std::unique_ptr<RCL::DesignCheckC> m_pCheck;  ///< knows which part of the road a point belongs to
    unsigned m_uLayerId = 0;
    StringC m_strJob;  ///< path of the layer's job; empty without a layer
};

}  // namespace WP
