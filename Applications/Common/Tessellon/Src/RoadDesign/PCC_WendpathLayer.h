#pragma once

#include "ABL_AppSystemInfo.h"
#include "API_String.h"
#include "GMP_Polycurve.h"
#include "PCC_Reference.h"
#include "RCL_DesignCheck.h"
#include "RCL_Layer.h"
#include "WP_RoadBusinessConfig.h"

#include <memory>
#include <vector>

namespace WP {
class DesignBusinessC;
}

namespace PCC {

/// A design layer of a road or tunnel job, for lists.
struct RoadLayerInfo {
    unsigned layerId = 0;
    StringC layerName;
    StringC centrelineName;
    unsigned centrelineId = 0;
    unsigned elementCount = 0;
};

/// Appends the roads or the tunnels of the job of this mode.
void LoadLayerList(ABL::AppSystemInfoC::JobModeT jobMode, std::vector<RoadLayerInfo>& layers);
/// The one that was chosen last in the job. False without one.
bool LoadSelectedLayer(StringC& name, unsigned& uniqueId, ABL::AppSystemInfoC::JobModeT jobMode);

/// What road and tunnel references have in common.
class WendpathLayerI {
public:
    virtual ~WendpathLayerI() = default;

    virtual bool SetConfig(const WP::RoadBusinessConfig& config) = 0;
    virtual WP::RoadBusinessConfig GetConfig() const = 0;
    virtual bool LoadLayer(unsigned layerId) = 0;
    /// The design where the last point was projected; null when there is none.
    virtual GMP::RefCountPtrC<GMP::PolycurveC> CalculateCrossSection() = 0;
    virtual StringC GetLayerName() const = 0;
    virtual unsigned GetLayerId() const = 0;
    virtual unsigned GetElementCount() const = 0;
    virtual GMP::RefCountPtrC<RCL::LayerC> GetLayer() const = 0;
    virtual StringC GetJobName() const = 0;
};

/// A layer of the design as reference. A business object of the road library loads it and knows its sections; without
/// one there is no layer. Points are compared by the design check, which serves all cores at once.
class WendpathLayer : public ReferenceI, public WendpathLayerI {
public:
    bool SetConfig(const WP::RoadBusinessConfig& config) override;
    WP::RoadBusinessConfig GetConfig() const override;
    bool LoadLayer(unsigned layerId) override;

    ProjectionData Project(const Point& point) override;
    std::vector<ProjectionData> ProjectAll(const std::vector<Point>& points) override;
    void Compare(PointCloudI* cloud, const ProjectionData& projection) override;
    ProjectionData GetProjection(const PointCloudI& cloud, unsigned pointIndex) override;
    bool CanBeCut() const override { return true; }

    StringC GetLayerName() const override { return m_layer.IsNull() ? StringC() : m_layer->GetName(); }
    unsigned GetLayerId() const override { return m_layer.IsNull() ? 0 : m_layer->GetUniqueId(); }
    unsigned GetElementCount() const override { return m_layer.IsNull() ? 0 : m_layer->GetStringlineCount(); }
    GMP::RefCountPtrC<RCL::LayerC> GetLayer() const override { return m_layer; }
    StringC GetJobName() const override { return m_strJob; }

protected:
    WendpathLayer(ABL::AppSystemInfoC::JobModeT jobMode, int business);

    /// The layer or the settings are others. Gives how points are compared now.
    virtual RCL::DesignCheckSettingsT OnDesignChanged() = 0;
    RCL::DesignCheckResultT Check(const Point& point) const;
    static ProjectionData ToProjection(const RCL::DesignCheckResultT& result);

    const ABL::AppSystemInfoC::JobModeT m_eJobMode;
    std::shared_ptr<WP::DesignBusinessC> m_pBusiness;
    GMP::RefCountPtrC<RCL::LayerC> m_layer;

private:
    void PrepareCheck();

    StringC m_strJob;                                   ///< that the layer came from; another one may be in use since
    std::shared_ptr<const RCL::DesignCheckC> m_pCheck;  ///< shared with sections; null without a layer
};

/// A section of the design for a report; bends as chords.
void WriteSection(IO::XmlStreamWriterC& writer, const GMP::PolycurveC& section);

/// What the road library leaves undefined is not set here.
double ToScalar(const RCL::DoubleC& value);

}  // namespace PCC
