#pragma once

#include "WP_RoadBaseMapController.h"

namespace WP {

class ViewDataModelC;

/// The design at one chainage on the map: plan, cross section, and the profile of the centreline. A line that is tapped
/// is the one that the other pages show.
class ViewDataMapControllerC : public RoadBaseMapControllerC {
public:
    ViewDataMapControllerC(ViewDataModelC& model, int mapDialogId, ODM::DbDatabaseC* roadJob);

    /// After the lines or the chainage have changed.
    void RefreshSelection();
    /// False, and nothing changed, for a line that the cross section doesn't meet.
    virtual bool SelectLine(unsigned id);

    RCL::ChainageC GetChainage() const override;
    ElementIdentityC GetSelectedLineId() const override;
    GMP::RefCountPtrC<RCL::LayerC> GetSelectedLayer() const override;
    unsigned GetSelectedLayerIndex() const override;
    unsigned GetLayerCount() const override;
    void UpdateMap() override;
    void OnInitController() override;

protected:
    void OnRoadConfigChanged(int code, int) override;
    void OnMapShown(int code, int view) override;
    void OnGsvSelectionEventArrived(int id, int type) override;
    void OnChainageChecked(const RCL::ChainageC& chainage) override;
    void InitGsv() override;
    void ConfigureGsv(GSV::GeospatialViewTypeT view) override;

private:
    void UpdateCentrelineView();

    ViewDataModelC& m_model;  ///< held by the screen whose page this is
};

}  // namespace WP
