/*
 * Shows the current line on a map page, in plan as the selected object of its job, in profile as a
 * curve drawn from the edited reference. The design state at construction decides which. Only the
 * profile sets m_pProfile, so RefreshProfile may be called after a change of elements in either
 * case.
 */
#include "GTK_MapView.h"

#include "API_Assert.h"
#include "GMP_Polycurve.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_GeospatialViewCtrlSetupHelper.h"
#include "GTK_Model.h"
#include "GTK_Reference2D.h"
#include "ODM_DbDatabase.h"

namespace GTK {

void SelectOnMap(GSV::GeospatialViewCtrlC& map, const ODM::DbFeatureRefC& feature)
{
    GSV::SelectionC& selection = *map.GetSelection();
    // Cleared first, so a null feature leaves nothing selected.
    selection.Clear();
    if (!feature.IsNull()) {
        ODM::DbDatabaseC* job = feature.GetDatabase();
        // The kind of the job goes before the shape: a closed line in a job of nonzero kind is
        // still a road element.
        const GSV::ObjectTypeT type = job->GetInfo().GetKind() != 0 ? GSV::OT_RoadElement
                                      : feature.IsClosed()          ? GSV::OT_Area
                                                                    : GSV::OT_Line;
        selection.Select({job, type, feature.GetUniqueId()});
    }
}

GtkModelC* GtkMapViewControllerC::GetGtkModel() const
{
    auto* model = dynamic_cast<GtkModelC*>(GetModel());
    VERIFY(model != nullptr);
    return model;
}

void GtkMapViewDialogC::RefreshProfile()
{
    if (m_pProfile != nullptr) {
        GMP::Polyline2DC curve;
        m_pProfile->ExportToPolyline(curve);
        GSV::AppDataManagerC& drawing = *GetGsvCtrl()->GetAppDataManager(GSV::VT_Centreline);
        // Without this the former curve would stay beneath the new one.
        drawing.Clear();
        drawing.AddPolyline(curve, GSV::LS_Solid, "#f7931e");
    }
}

GtkMapViewDialogC::GtkMapViewDialogC(GtkModelC* model)
{
    if (model->m_eDesignState == DES_Vertical) {
        m_pProfile = model->GetEditedReference();
        GetGsvCtrl()->OfferViewType(GSV::VT_Centreline);
        GetGsvCtrl()->ShowView(GSV::VT_Centreline);
        RefreshProfile();
        return;
    }
    const ODM::DbFeatureRefC feature = model->GetCurrentFeatureRef();
    GSV::JobVecT further;
    if (!feature.IsNull()) {
        // The line may lie in another job than the viewing job, so its own job is shown too.
        further.push_back(feature.GetDatabase());
    }
    if (ABL::JobHelperC* job = model->GetViewingVolumeJob()) {
        GSV::GeospatialViewCtrlSetupHelperC::SetupTemplate4(GetGsvCtrl(), job->GetRef(), further);
    }
    SelectOnMap(*GetGsvCtrl(), feature);
}

}  // namespace GTK
