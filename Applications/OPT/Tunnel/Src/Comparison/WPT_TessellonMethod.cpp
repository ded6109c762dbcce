/*
 * Compares a single point with the selected tunnel. CalculateAll projects the point on the
 * centreline, writes chainage, offsets and heights into the active setout model, cuts the profiles
 * there and works out the shifts. CalculateProfileResults then reads those values back from the
 * model and adds the distance to the profile and its foot. Projection, cut and shifts therefore
 * have to come first.
 */
#include "WPT_TessellonMethod.h"

#include "API_Assert.h"
#include "GMAT_Angle.h"
#include "GMAT_Constants.h"
#include "WPT_SelectedTunnel.h"
#include "WP_ConfigContainer.h"
#include "WP_RoadBusinessConfig.h"
#include "WP_RoadConfigModel.h"
#include "WP_SetoutItem.h"
#include "WP_TunnelCalc.h"

namespace WPT {

using namespace WP;

namespace {

/// Into the sections that the views show.
void CutProfiles(const SelectedTunnelT& tunnel, const RCL::ChainageC& chainage)
{
    auto& sections = *tunnel.m_model.GetSectionCollection();
    // Section i belongs to layer i. A missing section is added, an existing one is filled again in
    // place.
    const auto cut = [&](unsigned index, const GMP::RefCountPtrC<TunnelLayerC>& layer) {
        GMP::RefCountPtrC<CrossSectionC> section;
        if (!sections.GetItem(index, section)) {
            section = GMP::RefCountPtrC<CrossSectionC>(new CrossSectionC);
            sections.Add(section);
        }
        if (!layer.IsNull()) {
            layer->CutProfile(chainage, *section);
        }
    };
    if (ConfigContainerC::Instance()->GetActiveRoadConfigModel()->AreAllXSectionLayersVisible()) {
        for (unsigned i = 0; i < tunnel.m_wizard.GetLayerCount(); ++i) {
            cut(i, tunnel.m_wizard.GetLayer(i).Cast<TunnelLayerC>());
        }
        return;
    }
    // Sections left from showing all layers would otherwise stay beside the selected layer's,
    // which goes to index 0.
    if (sections.GetItemCount() > 1) {
        sections.Clear();
    }
    cut(0, tunnel.m_pLayer);
}

}  // namespace

TessellonMethodC::TessellonMethodC()
{
    IgnoreMessages(true);
}

void TessellonMethodC::CalculateAll()
{
    const auto tunnel = GetSelectedTunnel();
    if (!tunnel) {
        return;
    }
    SetoutModelC& model = tunnel->m_model;
    RoadStringlineC& centreline = *tunnel->m_pCentreline;
    const GMP::Point3DC point = model.GetPt3D(MVI_ActPnt);
    auto projection = ProjectOnLine(centreline, point, GetPolyline3DInfoCollection(), &GetMeantPlace());

    const RCL::DoubleC direction = projection->GetDirection(RCL::ALN_Horizontal);
    model.SetDouble(MVI_ActTngCtl,
                    direction.IsValid() ? RCL::DoubleC(GMAT::BearingFromDirection(direction.GetDbl())) : direction);
    // Directions count anticlockwise, so a quarter turn less points to the right: heading PI/2
    // gives 0. The line stays empty without a foot or a direction, and CalculateProfileResults
    // tests for that.
    GMP::LineC toTheRight;
    if (const GMP::Point3DC foot = projection->GetPoint(); !foot.IsEmpty() && direction.IsValid()) {
        constexpr double length = 10.0;
        VERIFY(toTheRight.Create(foot, direction.GetDbl() - GMAT::PI / 2, length) == S_OK);
    }
    model.SetLine(MVI_ActOffLineCtl, toTheRight);

    RCL::DoubleC distance = projection->GetDistance2D();
    RCL::ChainageC chainage;
    centreline.GetChainage(chainage, distance);
    // Takes chainage and distance by reference and may replace both with those of the
    // perpendicular projection, so the chainage must not be stored before this call.
    HandleChainageChange(chainage, distance, projection);
    centreline.HandleProjPtExtStatus(projection, IsIgnoreMessages());
    // Read only now, after both calls have worked on the projection. An empty foot voids the
    // chainage too.
    const GMP::Point3DC foot = projection->GetPoint();
    if (foot.IsEmpty()) {
        chainage.Reset();
    }
    model.SetPt3D(MVI_ActPrjPntCtl, foot);
    model.SetDouble(MVI_ActHgtCtl, foot.GetZ());
    model.SetDouble(MVI_ActHosPntCtl, projection->GetOffset(0));
    model.SetChainage(MVI_ActSta, chainage);
    model.SetDouble(MVI_ActVosPntCtl, point.GetZ() - foot.GetZ());
    model.SetDouble(MVI_ActSqrVosPntCtl, projection->GetOffset(1));
    HandleProjToCtlResult(projection);

    // Those of the point before.
    for (const int id : {MVI_ActProfileRot, MVI_ShiftHorz, MVI_ShiftVert}) {
        model.InitValue(id);
    }
    CutProfiles(*tunnel, chainage);
    if (!point.IsEmpty()) {
        HandleCutLayerResult();
        HandleShiftResult(CalcShifts(chainage));
    }
    CalculateSpecificResults();
}

void TessellonMethodC::CalculateSpecificResults()
{
    CalculateProfileResults();
}

int TessellonMethodC::CalculateProfileResults()
{
    const auto tunnel = GetSelectedTunnel();
    if (!tunnel) {
        return ST_Failed;
    }
    SetoutModelC& model = tunnel->m_model;
    for (const int id : {MVI_ActProfileOffset, MVI_ActProfilePntSec, MVI_ActProfilePnt}) {
        model.InitValue(id);
    }
    if (!tunnel->m_wizard.HasTunnelProfile()) {
        return ST_Done;
    }
    const bool isVertical = tunnel->m_iProfileType == RoadBusinessConfig::TP_Vertical;
    if (!VERIFY(isVertical || tunnel->m_iProfileType == RoadBusinessConfig::TP_Perpendicular)) {
        return ST_Failed;
    }
    const RCL::DoubleC x = model.GetDouble(MVI_ActHosPntCtl);
    // The height has to be measured in the plane of the profile: plumb for vertical profiles, at
    // right angles to the axis for perpendicular ones.
    const RCL::DoubleC y = model.GetDouble(isVertical ? MVI_ActVosPntCtl : MVI_ActSqrVosPntCtl);
    if (!x.IsValid() || !y.IsValid()) {
        return ST_NoOffsets;
    }
    const RCL::DoubleC shiftX = model.GetDouble(MVI_ShiftHorz);
    const RCL::DoubleC shiftY = model.GetDouble(MVI_ShiftVert);
    TunnelCalcC calculator(tunnel->GetProfile(), model.GetDouble(MVI_ActProfileRot));
    double offset = 0.0;
    GMP::Point3DC foot;
    const int status = calculator.CalcDistanceToProfile(shiftX, shiftY, x, y, offset, foot);
    if (status != ST_Done) {
        return status;
    }
    model.SetDouble(MVI_ActProfileOffset, offset);
    model.SetPt3D(MVI_ActProfilePntSec, foot);

    GMP::Point3DC inJob;
    // SectionPointToWorld applies the design's shifts itself, so they are taken off the foot first
    // or they would count twice. A vertical profile is set out directly along the line to the
    // right: a foot at (3, 2) with the axis at 100 gives a point 3 to the right at height 102.
    if (!isVertical) {
        SectionPointToWorld(model.GetChainage(MVI_ActSta), foot.GetX() - shiftX, foot.GetY() - shiftY, inJob);
    } else if (const GMP::LineC toTheRight = model.GetLine(MVI_ActOffLineCtl); !toTheRight.IsEmpty()) {
        GMP::Point3DC place;
        VERIFY(toTheRight.ComputePointAlongCurve(foot.GetX(), 0.0, place, GMP::LineC::eProjAlongCurve,
                                                 GMP::LineC::eExtendEmbedded) == S_OK);
        inJob = {place.GetX(), place.GetY(), foot.GetY() + model.GetDouble(MVI_ActHgtCtl).GetDbl()};
    }
    model.SetPt3D(MVI_ActProfilePnt, inJob);
    return ST_Done;
}

}  // namespace WPT
