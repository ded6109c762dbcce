/*
 * Shows road data at one chainage in plan, cross section and centreline views, and lets the user
 * pick a line there. Chainage, layer, section and selected line live in the ViewDataModelC; the
 * controller reads them through its getters and writes the user's choice back. When the chainage
 * or the visible layers change, the model has to cut the layer again before its list is rebuilt
 * and the map drawn. UpdateMap then draws what the current view needs.
 */
#include "WP_ViewDataMapController.h"

#include "GMP_Polycurve.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_GeospatialViewDialog.h"
#include "GSV_SampleCurve.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "WP_Config.h"
#include "WP_ConfigContainer.h"
#include "WP_RoadConfigModel.h"
#include "WP_RoadLayer.h"
#include "WP_Tokens.h"
#include "WP_ViewDataModel.h"

#include <cmath>

namespace WP {

namespace {

/// Heights over the distance along the line, from its profile or else from its vertices.
GSV::CoordPntVecT GetProfile(const RCL::StringlineC& line)
{
    constexpr double tolerance = 0.01;

    GSV::CoordPntVecT profile;
    if (const GMP::PolycurveC* const own = line.GetVerticalGeometry()) {
        for (const GSV::CoordPntC& point : GSV::SampleCurve(*own)) {
            // A profile point holds the distance along the line in its second place and the height
            // in its third; the first stays 0.
            profile.push_back({0.0, point.GetEasting(), point.GetNorthing()});
        }
        return profile;
    }
    std::vector<std::vector<double>> parts;
    line.GetSampledGeometry(tolerance, tolerance, parts);
    for (const std::vector<double>& part : parts) {
        if (profile.size() > 0) {
            profile.push_back({});  // a gap
        }
        // The numbers come in threes, x, y and z. Adding 2 to i, instead of taking it from the
        // size, also copes with an empty part, and an incomplete rest is ignored: 7 numbers give
        // two points.
        for (std::size_t i = 0; i + 2 < part.size(); i += 3) {
            RCL::CollectionC<GMP::RefCountPtrC<RCL::Polyline3DInfoI>> infos;
            RCL::CollectionC<GMP::RefCountPtrC<RCL::Project3DResultC>> feet;
            GMP::RefCountPtrC<RCL::Project3DResultC> foot;
            line.Project({part[i], part[i + 1], part[i + 2]}, infos, feet);
            // The distance comes from the first foot on the line, the height from the vertex
            // itself. A vertex without a foot is left out.
            if (feet.GetItem(0, foot)) {
                profile.push_back({0.0, foot->GetDistance2D().GetDbl(), part[i + 2]});
            }
        }
    }
    return profile;
}

}  // namespace

ViewDataMapControllerC::ViewDataMapControllerC(ViewDataModelC& model, int mapDialogId, ODM::DbDatabaseC* roadJob)
    : RoadBaseMapControllerC(MS_ViewData, mapDialogId, roadJob, true), m_model(model)
{
    SetCrossSectionCollection(model.GetCrossSectionCollection());
    const ConfigI* const config = ConfigContainerC::Instance()->GetActiveConfig();
    SetShowLinesExcludedInPlanView(config != nullptr && config->GetApplicationId() == RAIL_APPLICATION);
}

RCL::ChainageC ViewDataMapControllerC::GetChainage() const
{
    return m_model.GetChainage();
}

ElementIdentityC ViewDataMapControllerC::GetSelectedLineId() const
{
    return {m_model.GetSelectedLineId(), SD_RoadJob, nullptr};
}

GMP::RefCountPtrC<RCL::LayerC> ViewDataMapControllerC::GetSelectedLayer() const
{
    return m_model.GetSelectedLayer();
}

unsigned ViewDataMapControllerC::GetSelectedLayerIndex() const
{
    return m_model.GetSelectedLayerIndex();
}

unsigned ViewDataMapControllerC::GetLayerCount() const
{
    return m_model.GetLayerCount();
}

void ViewDataMapControllerC::OnInitController()
{
    RoadBaseMapControllerC::OnInitController();
    // Comes after the base class, which may set a help id of its own.
    GetGsvDialog()->SetHelpId(550);
}

void ViewDataMapControllerC::InitGsv()
{
    GetGsvCtrl()->SetJobs({GetRoadJob()});
    for (const auto view : {GSV::VT_Navigation, GSV::VT_CrossSection, GSV::VT_Centreline}) {
        GetGsvCtrl()->OfferViewType(view);
    }
}

void ViewDataMapControllerC::ConfigureGsv(GSV::GeospatialViewTypeT view)
{
    RoadBaseMapControllerC::ConfigureGsv(view);
    // The model holds a single selected line, so the map must not offer more than one.
    GetSelection()->SetMultiSelectionMode(false);
    if (view == GSV::VT_Plan || view == GSV::VT_Navigation) {
        if (const auto layer = GetSelectedLayer(); !layer.IsNull()) {
            GetGsvCtrl()->SetLayerIds({layer->GetUniqueId()});
            UpdateLineVisibility();
        }
    } else if (view == GSV::VT_Centreline) {
        // The profile is drawn as application data by UpdateCentrelineView, so there are no road
        // elements to tap here.
        GetSelection()->SetSelectableTypes({GSV::OT_AppData});
    }
}

void ViewDataMapControllerC::OnMapShown(int code, int view)
{
    RoadConfigModelC* const settings = ConfigContainerC::Instance()->GetActiveRoadConfigModel();
    const bool isAllLayers = GetGsvCtrl()->AreAllXSectionLayersVisible();
    // The map has its own switch for showing all layers. The setting follows it, and the section
    // is cut again only if the two differ.
    if (settings != nullptr && settings->AreAllXSectionLayersVisible() != isAllLayers) {
        settings->SetAllXSectionLayersVisible(isAllLayers);
        m_model.IntersectLayer();
    }
    RoadBaseMapControllerC::OnMapShown(code, view);
}

bool ViewDataMapControllerC::SelectLine(unsigned id)
{
    const auto section = m_model.GetCrossSection();
    // An id of 0 stands for no line.
    if (section.IsNull() || section->IsEmpty() || id == 0) {
        return false;
    }
    const ElementIdentityC line(id, SD_RoadJob, nullptr);
    const bool isMet = !m_model.GetNode(id).IsNull();
    // If the section does not meet the line, the old one is marked again in the map, so that map
    // and model still agree. The result tells the caller which case it was.
    SelectLineInPlanAndOrbitalView(isMet ? line : GetSelectedLineId(), LINE_Mid);
    if (isMet) {
        m_model.SetSelectedLineId(id);
    }
    return isMet;
}

void ViewDataMapControllerC::RefreshSelection()
{
    m_model.RebuildListItems();
    // The line selected so far may be missing from the new section, so the model settles on a
    // valid one before it is marked in the map.
    m_model.SelectValidLine();
    SelectLine(m_model.GetSelectedLineId());
    UpdateMap();
}

void ViewDataMapControllerC::OnGsvSelectionEventArrived(int, int type)
{
    ElementIdentityC line;
    if ((type != GSV::OT_AppData && type != GSV::OT_RoadElement) || !GetSelectedStringLineFromGsv(line)) {
        return;
    }
    // A tap on a line that is not met brings the old selection back. The map is updated in either
    // case, and the user is told afterwards.
    const bool isMet = SelectLine(line.GetUniqueId());
    m_model.RebuildListItems();
    UpdateMap();
    const auto layer = m_model.GetSelectedRoadLayer();
    const auto tapped = layer.IsNull() ? GMP::RefCountPtrC<RCL::StringlineC>() : layer->GetStringlineByIdentity(line);
    // The message needs the line's name, so a tapped line that the selected layer does not know is
    // passed over.
    if (!isMet && !tapped.IsNull()) {
        GUI::Tell(0, GUI::FormatText(TEXTS, M_WP_CTRL_LINE_NOT_INTERSECTED_TOK, tapped->GetName()));
    }
}

void ViewDataMapControllerC::OnRoadConfigChanged(int code, int)
{
    constexpr int RC_XSectionLayers = 5023;
    if (code == RC_XSectionLayers) {
        // The setting decides which layers the section takes in, so a new cut has to come before
        // the selection is refreshed.
        m_model.IntersectLayer();
        RefreshSelection();
    }
}

void ViewDataMapControllerC::OnChainageChecked(const RCL::ChainageC& chainage)
{
    // The order is fixed: the cut uses the new chainage, and the list is built from the cut.
    m_model.SetChainage(chainage);
    m_model.IntersectLayer();
    m_model.RebuildListItems();
}

void ViewDataMapControllerC::UpdateMap()
{
    // Who goes backwards has the right side of the road on his left.
    SetDrawReversedXSec(m_model.GetChainageIncrement() < 0.0);
    // The direction is set beforehand so that it already counts for this drawing: a step of -5
    // reverses the section, a step of 0 or 5 does not.
    RoadBaseMapControllerC::UpdateMap();
    switch (GetGsvType()) {
        case GSV::VT_Plan:
        case GSV::VT_Navigation:
            UpdateWorkingCorridorLine(GetChainage());
            break;
        case GSV::VT_CrossSection:
            // Another page may have chosen the line.
            if (const auto section = m_model.GetCrossSection(); !section.IsNull()) {
                section->SelectNode(GetSelectedLineId());
            }
            UpdateCrossSection(true, false, false);
            break;
        case GSV::VT_Centreline:
            UpdateCentrelineView();
            break;
        default:
            break;
    }
}

void ViewDataMapControllerC::UpdateCentrelineView()
{
    GSV::AppDataManagerC& manager = *GetGsvCtrl()->GetAppDataManager(GSV::VT_Centreline);
    // Cleared before the test below, or the profile of the last layer would stay when the new one
    // has no centreline.
    manager.Clear();
    const auto layer = GetSelectedLayer();
    const auto centreline = layer.IsNull() ? GMP::RefCountPtrC<RCL::StringlineC>() : layer->GetCentreline();
    if (centreline.IsNull()) {
        return;
    }
    manager.AddLine(GetProfile(*centreline), GSV::LS_Solid, "black");
    RCL::DoubleC distance;
    // Stays null if the centreline has no distance for this chainage; the profile is then drawn
    // without a mark.
    const auto place = centreline->GetDistance(GetChainage(), distance) ? centreline->ComputePoint(distance) : nullptr;
    // The mark is drawn only where the height comes from the line itself and not from extending it
    // past its vertical geometry.
    if (!place.IsNull() && place->GetExtStatus(0, RCL::ALN_Vertical) == RCL::EXT_None) {
        manager.AddSymbol({0.0, distance.GetDbl(), place->GetPoint().GetZ()}, GSV::SYM_Node);
    }
}

}  // namespace WP
