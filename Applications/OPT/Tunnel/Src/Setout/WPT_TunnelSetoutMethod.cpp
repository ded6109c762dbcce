/*
 * Turns the projection of a measured point on the tunnel axis into distances to the design and to
 * the point to stake, a place on the profile, and a plot. HandleChainageChange decides between the
 * vertical and the perpendicular projection. CalculateSpecificResults derives offsets and height
 * differences from it and ends with CalculateProfileResults, which hands over to
 * FindPlaceOnProfile. ModifyPlot draws from those results and so has to run after them. Values
 * pass through the selected tunnel's model; the object itself keeps only whether to report and
 * which element is highlighted.
 */
#include "WPT_TunnelSetoutMethod.h"

#include "API_Assert.h"
#include "WPT_SelectedTunnel.h"
#include "WP_CrossSectionEdge.h"
#include "WP_RoadBusinessConfig.h"
#include "WP_SetoutItem.h"
#include "WP_TunnelCalc.h"

#include <utility>

namespace WPT {
namespace {

using namespace WP;

constexpr int VERTICAL = RoadBusinessConfig::TP_Vertical;
constexpr int PERPENDICULAR = RoadBusinessConfig::TP_Perpendicular;

/// Where a point lies on the profile.
constexpr int PLACE_ON_PROFILE[] = {MVI_ActProfileOffset,       MVI_ActDistAlongProfile, MVI_ActDistFromTop,
                                    MVI_ActPercentAlongElement, MVI_ActTunnelElement,    MVI_ActProfilePntSec,
                                    MVI_ActProfilePnt,          MVI_ActHosRotPntCtl,     MVI_ActVosRotPntCtl};

}  // namespace

void TunnelSetoutMethodI::Init()
{
    SetoutMethodI::Init();
    m_bReport = true;
    m_iHighlightedElement = 0;
}

void TunnelSetoutMethodI::ReportOnce(int status, const SectionT& section)
{
    // Without a measured point the right side of && is not evaluated, so the flag survives and the
    // report is still due for the first point.
    const bool isMeasured = !GetSetoutModel()->GetPt3D(MVI_ActPnt).IsEmpty();
    if (isMeasured && std::exchange(m_bReport, false)) {
        ReportDefinitionStatus(status, section);
    }
}

void TunnelSetoutMethodI::HandleChainageChange(RCL::ChainageC& chainage, RCL::DoubleC& distance,
                                               const GMP::RefCountPtrC<RCL::Project3DResultC>& projection)
{
    const auto tunnel = GetSelectedTunnel();
    if (!tunnel) {
        return;
    }
    SetoutModelC& model = tunnel->m_model;
    const RoadStringlineC& centreline = *tunnel->m_pCentreline;
    // Kept because distance may be overwritten below, while MVI_DelDistVtl still needs the
    // vertical value.
    const RCL::DoubleC vertical = distance;
    const RCL::DoubleC perpendicular = projection->GetDistance2D(1);
    RCL::ChainageC verticalChainage, perpendicularChainage;
    centreline.GetChainage(verticalChainage, vertical);
    const bool isPerpendicularKnown = centreline.GetChainage(perpendicularChainage, perpendicular);
    model.SetChainage(MVI_ActStaVtl, verticalChainage);
    model.SetChainage(MVI_ActStaPrp, perpendicularChainage);
    if (tunnel->m_iProfileType == PERPENDICULAR && perpendicular.IsValid()) {
        // Chainage and distance belong to the caller and change together. When the perpendicular
        // distance has no chainage, both keep their vertical values.
        if (isPerpendicularKnown) {
            chainage = perpendicularChainage;
            distance = perpendicular;
        }
        // At a portal or a gap a point may lie beyond the axis in plan and yet in the tunnel, or the other way round.
        for (const auto alignment : {RCL::ALN_Horizontal, RCL::ALN_Vertical}) {
            projection->SetExtStatus(0, alignment, projection->GetExtStatus(1, alignment));
        }
    }
    model.SetDouble(MVI_ActHgtCtlPrp, projection->GetPoint(1).GetZ());

    RCL::DoubleC defined;
    RCL::ChainageC definedChainage = model.GetChainage(MVI_DefSta);
    if (definedChainage.IsValid() && GetChainageAlongCentreline(definedChainage)) {
        VERIFY(centreline.GetDistance(definedChainage, defined));
    }
    // Defined minus measured, as distances along the centreline: 120 against 115 leaves 5 to go
    // forward.
    model.SetDouble(MVI_DelDistVtl, defined - vertical);
    model.SetDouble(MVI_DelDistPrp, defined - perpendicular);
}

void TunnelSetoutMethodI::CalculateSpecificResults()
{
    const auto tunnel = GetSelectedTunnel();
    if (!tunnel) {
        return;
    }
    SetoutModelC& model = tunnel->m_model;
    const SectionT section = model.GetSection();
    if (!VERIFY(!section.IsNull())) {
        return;
    }
    // Where the axis has a gap, or an end that nobody extends, the projection of the point is undefined.
    const RCL::DoubleC axisHeight = model.GetDouble(MVI_ActHgtCtl);
    const RCL::DoubleC pointOffset = model.GetDouble(MVI_ActHosPntCtl);
    RCL::DoubleC offset, height;
    RCL::CollectionC<GMP::RefCountPtrC<RCL::SectionNodeC>> nodes;
    // Only a unique node of the centreline will do; with none or several, offset and height stay
    // unset. Each also stays unset when the projection gave no value for it.
    if (section->FindNodesOfLine(tunnel->m_pCentreline->GetUniqueId(), nodes) == 1) {
        GMP::RefCountPtrC<RCL::SectionNodeC> node;
        nodes.GetItem(0, node);
        offset = pointOffset.IsValid() ? node->GetOffset() : offset;
        height = axisHeight.IsValid() ? node->GetHeight() : height;
    }
    // The node's height only shows here that the axis is in the section; the value comes from the
    // perpendicular foot.
    if (tunnel->m_iProfileType == PERPENDICULAR && height.IsValid()) {
        height = model.GetDouble(MVI_ActHgtCtlPrp);
    }
    const RCL::DoubleC designOffset = offset + model.GetDouble(MVI_ShiftHorz);
    const RCL::DoubleC designHeight = height + model.GetDouble(MVI_ShiftVert);
    model.SetDouble(MVI_DesOffShf, designOffset);
    model.SetDouble(MVI_DesHgtStk, designHeight);
    model.SetDouble(MVI_DesHgt, designHeight);

    const bool isDefined = model.GetChainage(MVI_DefSta).IsValid();
    // The rig's offset is measured from the axis, the shift is in it.
    const RCL::DoubleC rigOffset = model.GetDouble(MVI_JumboHosPntCtl);
    // A shift of 0.2 and a defined offset of 3 stake at 3.2 from the axis, whereas a rig offset of
    // 3.2 is taken as it is.
    const RCL::DoubleC toStake = tunnel->IsJumboGuided() && isDefined && rigOffset.IsValid()
                                     ? rigOffset
                                     : designOffset + model.GetDouble(MVI_DefOff);
    const RCL::DoubleC definedHeight = model.GetDouble(MVI_DefHgtDif);
    const RCL::DoubleC pointHeight = model.GetDouble(MVI_ActHgt);
    model.SetDouble(MVI_StkOff, toStake);
    // Example for the values below: design at 100.5, defined height 2, axis at 100, point at 101.
    // The point to stake is 2.5 above the axis and the design 0.5; the measured point lies at -1.5
    // from the target, so 1.5 remains to go up.
    model.SetDouble(MVI_StkHgtDif, designHeight + definedHeight - axisHeight);
    model.SetDouble(MVI_HgtStlLftCtl, designHeight - axisHeight);
    model.SetDouble(MVI_DelHosPntStk, toStake - pointOffset);
    model.SetDouble(MVI_StlActHosPntRef, pointOffset - toStake);
    model.SetDouble(MVI_StlActVosPntRef, pointHeight - designHeight - definedHeight);
    // A defined absolute height counts only together with a defined chainage, and then replaces
    // the sum of design height and defined difference.
    const RCL::DoubleC target = model.GetDouble(MVI_DefHgt);
    const RCL::DoubleC toGoUp = (isDefined && target.IsValid() ? target : designHeight + definedHeight) - pointHeight;
    model.SetDouble(MVI_DelVosPntStk, toGoUp);
    model.SetDouble(MVI_BulVt, toGoUp);

    GMP::Point3DC designPoint;
    if (const GMP::LineC offsetLine = model.GetLine(MVI_ActOffLineCtl);
        designOffset.IsValid() && !offsetLine.IsEmpty()) {
        VERIFY(offsetLine.ComputePointAlongCurve(designOffset.GetDbl(), 0.0, designPoint, GMP::LineC::eProjAlongCurve,
                                                 GMP::LineC::eExtendEmbedded) == S_OK);
    }
    model.SetDouble(MVI_DesEst, designPoint.GetX());
    model.SetDouble(MVI_DesNor, designPoint.GetY());
    CalculateProfileResults();
}

int TunnelSetoutMethodI::CalculateProfileResults()
{
    const auto tunnel = GetSelectedTunnel();
    if (!tunnel) {
        return ST_Failed;
    }
    TunnelSetoutModelC& model = tunnel->m_model;
    // Nothing of the point before may stay: it would be stored with this one.
    for (const int id : PLACE_ON_PROFILE) {
        model.InitValue(id);
    }
    if (!tunnel->m_wizard.HasTunnelProfile()) {
        return ST_Done;
    }
    const SectionT profile = tunnel->GetProfile();
    if (!VERIFY(!profile.IsNull())) {
        return ST_Failed;
    }
    // A failed cut reaches the user through ReportOnce, while the caller gets ST_Done with the
    // place on the profile cleared. The rotation is an input of FindPlaceOnProfile and not among
    // the values cleared above, so it is cleared here.
    if (const int cutError = tunnel->m_pLayer->GetLastCutError(); cutError != 0) {
        model.InitValue(MVI_ActProfileRot);
        ReportOnce(cutError, profile);
        return ST_Done;
    }
    if (!VERIFY(tunnel->m_iProfileType == VERTICAL || tunnel->m_iProfileType == PERPENDICULAR)) {
        return ST_Failed;
    }
    const bool isVertical = tunnel->m_iProfileType == VERTICAL;
    const RCL::DoubleC x = model.GetDouble(MVI_ActHosPntCtl);
    // This height and the axis height below must belong to the same projection, because
    // FindPlaceOnProfile combines them.
    const RCL::DoubleC y = model.GetDouble(isVertical ? MVI_ActVosPntCtl : MVI_ActSqrVosPntCtl);
    const RCL::DoubleC axisHeight = model.GetDouble(isVertical ? MVI_ActHgtCtl : MVI_ActHgtCtlPrp);
    if (!x.IsValid() || !y.IsValid()) {
        model.InitValue(MVI_ActProfileRot);
        // The profile fetched above is one of these two sections, so it is empty as well when
        // ReportOnce gets it.
        for (const SectionT& section : {model.GetSection(), model.GetScaledSection()}) {
            if (!section.IsNull()) {
                section->SetEmpty();
            }
        }
        ReportOnce(ST_NoOffsets, profile);
        return ST_NoOffsets;
    }

    return FindPlaceOnProfile(*tunnel, x, y, axisHeight);
}

int TunnelSetoutMethodI::FindPlaceOnProfile(const SelectedTunnelT& tunnel, const RCL::DoubleC& x, const RCL::DoubleC& y,
                                            const RCL::DoubleC& axisHeight)
{
    TunnelSetoutModelC& model = tunnel.m_model;
    const SectionT profile = tunnel.GetProfile();
    const int setoutType = tunnel.m_iSetoutType;
    const bool isStaked = setoutType == SO_StakeFace || setoutType == SO_StakeProfile || setoutType == SO_ScanProfile;
    // Only the staking setouts with an offset defined on an element hold on to that element.
    // Otherwise the nearest one is looked for, and CalcActualValues returns its number, counted
    // from 1.
    const bool isElementGiven =
        isStaked && model.GetBool(MVI_ApplyDefOff) && model.GetLong(MVI_DefProfilePntType) == DEF_OnElement;
    auto element = static_cast<unsigned>(isElementGiven ? model.GetLong(MVI_DefTunnelElement) : 0);
    const RCL::DoubleC shiftX = model.GetDouble(MVI_ShiftHorz);
    const RCL::DoubleC shiftY = model.GetDouble(MVI_ShiftVert);
    TunnelCalcC calculator(profile, model.GetDouble(MVI_ActProfileRot));
    double percentage = 0.0, offset = 0.0, along = 0.0;
    RCL::DoubleC fromTop;
    GMP::Point3DC foot;
    const int status = calculator.CalcActualValues(shiftX, shiftY, x, y, !isElementGiven, element, percentage, offset,
                                                   along, fromTop, foot);
    if (status == TunnelCalcC::TR_Ok) {
        m_bReport = true;
        // The prism's centre is measured, its back touches the lining.
        const RCL::DoubleC radius = setoutType == SO_CheckProfile && tunnel.m_wizard.GetApplyReflectorRadius()
                                        ? tunnel.m_wizard.GetReflectorRadius()
                                        : RCL::DoubleC(0.0);
        // Inside is negative: a prism of radius 0.05 that touches the lining is measured at -0.05,
        // and adding the radius gives 0.
        model.SetDouble(MVI_ActProfileOffset, offset + radius);
        model.SetDouble(MVI_ActDistAlongProfile, along);
        model.SetDouble(MVI_ActDistFromTop, fromTop);
        model.SetDouble(MVI_ActPercentAlongElement, percentage / 100.0);
        model.SetLong(MVI_ActTunnelElement, static_cast<int>(element));
        model.SetPt3D(MVI_ActProfilePntSec, foot);
        GMP::Point3DC inJob;
        // The foot has the outline's height and includes the shift, while SectionPointToWorld
        // takes a height from the axis and applies the shifts itself. A foot at 103.5 with a shift
        // of 0.5 and the axis at 100 goes in as 3.
        SectionPointToWorld(model.GetChainage(MVI_ActSta), foot.GetX() - shiftX, foot.GetY() - shiftY - axisHeight,
                            inJob);
        model.SetPt3D(MVI_ActProfilePnt, inJob);
    } else {
        ReportDefinitionStatus(status, profile);
    }

    RCL::DoubleC across, alongAxis;
    calculator.CalcRotatedOffsets(shiftX, shiftY, x, y, across, alongAxis);
    model.SetDouble(MVI_ActHosRotPntCtl, across);
    model.SetDouble(MVI_ActVosRotPntCtl, alongAxis);
    return status;
}

// Moves the highlight: the former element gets the usage of the profile back, the new one that of
// the design. Elements count from 1 and edges from 0, so element 3 is edge 2. Zero means no
// element and just removes the highlight.
void TunnelSetoutMethodI::MarkElement(CrossSectionC& section, int element, bool additional)
{
    const auto setUsage = [&](int number, CrossSectionEdgeC::UsageTypeT usage) {
        const auto index = static_cast<unsigned>(number - 1);
        GMP::RefCountPtrC<RCL::SectionEdgeC> edge;
        const bool isThere = additional ? section.GetAdditionalEdge(index, edge) : section.GetEdge(index, edge);
        if (const auto profileEdge = edge.Cast<CrossSectionEdgeC>(); !profileEdge.IsNull()) {
            profileEdge->SetUsageType(usage);
        }
        return isThere;
    };
    if (m_iHighlightedElement > 0 && m_iHighlightedElement != element) {
        // The result is ignored, as the former element need not exist in this section, for example
        // when the new cut has fewer edges.
        setUsage(m_iHighlightedElement, CrossSectionEdgeC::UT_Profile);
    }
    if (element > 0) {
        VERIFY(setUsage(element, CrossSectionEdgeC::UT_Design));
    }
    m_iHighlightedElement = element;
}

void TunnelSetoutMethodI::ModifyPlot()
{
    const auto tunnel = GetSelectedTunnel();
    const SectionT section = tunnel ? tunnel->m_model.GetSection() : SectionT();
    if (section.IsNull() || !tunnel->m_wizard.HasTunnelProfile()) {
        return;
    }
    const SetoutModelC& model = tunnel->m_model;
    const auto& wizard = tunnel->m_wizard;
    // Edges added for the point before would otherwise pile up.
    section->RemoveAdditionalEdges();

    const bool isShifted = wizard.IsApplyShiftHoriz() || wizard.IsApplyShiftVert() || wizard.GetApplyShiftTunnel();
    const SectionT design = tunnel->GetProfile();
    // Adds a copy of the profile, moved by the shift, beside the section's own edges. Edges
    // without geometry are left out, and without a shift the loop does not run.
    for (unsigned i = 0; isShifted && i < design->GetEdgeCount(); ++i) {
        GMP::RefCountPtrC<RCL::SectionEdgeC> any;
        design->GetEdge(i, any);
        const auto edge = any.Cast<CrossSectionEdgeC>();
        if (edge.IsNull()) {
            continue;
        }
        edge->SetUsageType(CrossSectionEdgeC::UT_Profile);
        if (edge->GetGeometry().IsNull()) {
            continue;
        }
        const RCL::DoubleC shiftX = model.GetDouble(MVI_ShiftHorz);
        const RCL::DoubleC shiftY = model.GetDouble(MVI_ShiftVert);
        const auto first = edge->GetFirstNode();
        const auto second = edge->GetSecondNode();
        section->AddAdditionalEdge(GMP::RefCountPtrC<RCL::SectionEdgeC>(new CrossSectionEdgeC(
            first->GetOffset() + shiftX, first->GetHeight() + shiftY, second->GetOffset() + shiftX,
            second->GetHeight() + shiftY, CrossSectionEdgeC::UT_Profile, edge->GetRadius(), edge->IsLongArc())));
    }
    // Has to follow the loop, because with a shift the highlight goes on the additional edges made
    // there.
    MarkElement(*section, model.GetLong(MVI_ActTunnelElement), isShifted);

    RCL::DoubleC height;
    if (tunnel->m_iProfileType == VERTICAL) {
        height = model.GetDouble(MVI_ActHgt);
    } else if (VERIFY(tunnel->m_iProfileType == PERPENDICULAR)) {
        // Height of the point in the plane of the section, not its true height: a perpendicular
        // foot at 100 and 2.5 at right angles to the axis give 102.5.
        height = model.GetDouble(MVI_ActHgtCtlPrp) + model.GetDouble(MVI_ActSqrVosPntCtl);
    }
    const RCL::DoubleC offset = model.GetDouble(MVI_ActHosPntCtl);
    const GMP::Point3DC foot = model.GetPt3D(MVI_ActProfilePntSec);
    // Joins the measured point with its foot. The foot is empty when no place on the profile was
    // found, since CalculateProfileResults clears it beforehand.
    if (offset.IsValid() && height.IsValid() && !foot.IsEmpty()) {
        section->AddAdditionalEdge(GMP::RefCountPtrC<RCL::SectionEdgeC>(new CrossSectionEdgeC(
            offset, height, foot.GetX(), foot.GetY(), CrossSectionEdgeC::UT_Extension, GMP::UNDEFINED)));
    }
}

}  // namespace WPT
