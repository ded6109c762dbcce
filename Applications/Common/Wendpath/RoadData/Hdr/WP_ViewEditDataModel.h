#pragma once

#include "ABL_JobHelper.h"
#include "ABL_JobManagementController.h"
#include "RCL_Collection.h"
#include "RCL_Layer.h"

namespace WP {

/// A road job with its layers, and the place that the user wants to see. Grid values.
class ViewEditDataModelC : public ABL::RoadJobManagementModelC {
public:
    using LayersT = RCL::CollectionC<GMP::RefCountPtrC<RCL::LayerC>>;

    ViewEditDataModelC();

    /// False, and no job open, when it doesn't open.
    bool OpenJob();
    /// Reads the design when the job has changed; false without a layer.
    bool LoadLayers();
    /// They are read again: other settings give them other chainages.
    void ForgetLayers() { m_uRevision = 0; }

    ODM::DbDatabaseC* GetDatabase() const { return m_job.GetDatabase(); }  ///< null when no job is open
    const LayersT& GetLayers() const { return m_layers; }
    GMP::RefCountPtrC<RCL::LayerC> GetSelectedLayer() const;  ///< null when there is none
    unsigned GetSelectedLayerIndex() const { return m_uLayer; }
    void SetSelectedLayerIndex(unsigned index) { m_uLayer = index; }
    GMP::RefCountPtrC<RCL::StringlineC> GetChainageStringline() const;  ///< null when there is none
    /// Without a scope as it was typed: nobody has said yet which one is meant.
    const RCL::ChainageC& GetChainage() const { return m_chainage; }
    void SetChainage(const RCL::ChainageC& chainage) { m_chainage = chainage; }
    const RCL::DoubleC& GetChainageIncrement() const { return m_increment; }
    void SetChainageIncrement(const RCL::DoubleC& increment) { m_increment = increment; }

private:
    ABL::JobHelperC m_job;
    unsigned m_uRevision = 0;  ///< of the job when the layers were read; 0 for never
    LayersT m_layers;
    unsigned m_uLayer = 0;
    RCL::ChainageC m_chainage;
    RCL::DoubleC m_increment;
};

}  // namespace WP
