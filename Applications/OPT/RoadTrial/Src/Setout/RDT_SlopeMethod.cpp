/*
 * Finds where a slope that rises or falls from a hinge line reaches the height of the measured
 * point, and writes how to get there. With each measurement, CalculateSpecificResults first makes
 * sure that a hinge is selected, then writes the results relative to hinge and slope. The defined
 * point depends on the measured height too, so it is computed anew. A catch point in the model
 * takes precedence over the computed slope as long as the defined chainage is its own.
 */
#include "RDT_SlopeMethod.h"

#include "API_Assert.h"
#include "GMAT_Constants.h"
#include "RDT_InfoPages.h"
#include "RDT_StakeModel.h"
#include "WP_ConfigContainer.h"
#include "WP_CrossSection.h"
#include "WP_Tokens.h"

#include <cmath>

namespace RDT {

using namespace WP;

SlopeMethodC::SlopeMethodC()
{
    SetInfoPageConfig(MakeStakeInfoPage(SO_StakeSlope, L_WP_LIST_INFO_STAKE_SLOPE_TOK));
    SetExtraMenuConfig(MakeStakeMenu(SO_StakeSlope));
    VERIFY(SetModel(new StakeModelC("Stake Slope")));
}

LineRoleT SlopeMethodC::GetLineRole(const ObjectWizardModelC& wizard) const
{
    // Any hinge setting other than left uses the right slope line.
    return wizard.GetRefHingeLine() == RHL_Left ? LINE_LftSlope : LINE_RgtSlope;
}

/// Away from the road.
double SlopeMethodC::GetSide(const PlaceT& hinge) const
{
    return IsOnTheRight(hinge) ? 1.0 : -1.0;
}

/// Metres out for one up or down.
double SlopeMethodC::GetRun(const RCL::DoubleC& hingeHeight) const
{
    const SetoutModelC& model = *GetSetoutModel();
    // Ground level with the hinge counts as fill; with no rise the run has no effect on the catch
    // offset.
    const bool isCut = model.GetDouble(MVI_ActHgt) > hingeHeight;
    // The ratios are angles from the vertical, so the tangent is metres out per metre of height:
    // about 56.3 degrees gives 1.5.
    return std::tan(model.GetDouble(isCut ? MVI_ManSlpCutRatio : MVI_ManSlpFillRatio).GetDbl());
}

// With the ground 2.0 above the hinge and a run of 1.5, a hinge at 5.0 on the right gives 5.0 +
// 2.0 * 1.5 = 8.0, and one at -5.0 on the left gives -8.0.
RCL::DoubleC SlopeMethodC::GetCatchOffset(const PlaceT& hinge) const
{
    const RCL::DoubleC rise = (GetSetoutModel()->GetDouble(MVI_ActHgt) - hinge.m_height).Abs();
    return hinge.m_offset + rise * (GetSide(hinge) * GetRun(hinge.m_height));
}

/// A peg beside the catch point is staked from that point on.
bool SlopeMethodC::IsCatchPointKept() const
{
    const SetoutModelC& model = *GetSetoutModel();
    const RCL::ChainageC chainage = model.GetChainage(MVI_DefSta);
    // Choosing another chainage is enough to return to the computed slope; the catch point itself
    // need not be cleared.
    return !model.GetPt3D(MVI_CatPnt).IsEmpty() && chainage.IsValid() &&
           chainage.GetDbl() == model.GetChainage(MVI_CatSta).GetDbl();
}

int SlopeMethodC::CalculateDefinedPoint(bool dropCaches)
{
    const auto line = GetLine();
    if (!VERIFY(!line.IsNull())) {
        return DP_Failed;
    }
    if (dropCaches) {
        line->InvalidatePolyline3DInfo();
        InvalidatePolyline3DInfo();
    }
    SetoutModelC& model = *GetSetoutModel();
    int answer = DP_Done;
    const auto station = FindDefinedStation(answer);
    if (!station) {
        ClearDefinedPoint();
        return answer;
    }
    // Checked before the hinge is looked up, so a kept catch point can be staked even where the
    // hinge line is not met.
    if (IsCatchPointKept()) {
        const GMP::Point3DC point = model.GetPt3D(MVI_CatPnt);
        // A catch point without a height leaves the defined height as it was.
        SetDefinedPoint(point, GMP::IsNAN(point.GetZ()) ? model.GetDouble(MVI_DefHgt) : RCL::DoubleC(point.GetZ()));
        return DP_Done;
    }
    const PlaceT hinge = GetPlaceAt(*station);
    if (!hinge.m_offset.IsValid()) {
        ClearDefinedPoint();
        model.SetStr(MVI_ErrNam, line->GetName());
        return DP_NoNode;
    }
    // Without a measured height the way leads to where the slope begins.
    const bool isMeasured = model.GetDouble(MVI_ActHgt).IsValid();
    const RCL::DoubleC offset = isMeasured ? GetCatchOffset(hinge) : hinge.m_offset;
    // MVI_DefOff is added with its own sign here, positive to the right on either side of the
    // road. The height is that of the ground, since the catch offset is where the slope reaches
    // it.
    SetDefinedPoint(GetPoint(*station, offset + model.GetDouble(MVI_DefOff)),
                    (isMeasured ? model.GetDouble(MVI_ActHgt) : hinge.m_height) + model.GetDouble(MVI_DefHgtDif));
    return DP_Done;
}

/// When the user changes to another layer, the slope begins at its edge on his side.
void SlopeMethodC::FollowLayer() const
{
    const SetoutModelC& model = *GetSetoutModel();
    ObjectWizardModelC& wizard = *ConfigContainerC::Instance()->GetActiveObjectWizardModel();
    const auto section = model.GetSection();
    // A line already selected is left alone; without a section there is no edge to choose from.
    if (section.IsNull() || !wizard.GetSelectedLine(GetLineRole(wizard)).IsNull()) {
        return;
    }
    // Nodes may also be lines that end before or don't belong to the surface.
    const bool isLeft = model.GetDouble(MVI_ActHosPntCtl) < 0.0;
    GMP::RefCountPtrC<RCL::SectionEdgeC> outermost;
    // Edges run from left to right, so the outermost node is the first of edge 0 or the second of
    // the last edge.
    if (section->GetEdge(isLeft ? 0 : section->GetEdgeCount() - 1, outermost)) {
        const auto node = isLeft ? outermost->GetFirstNode() : outermost->GetSecondNode();
        const ElementIdentityC line(node->GetStringlineId(), SD_RoadJob, nullptr);
        // Both roles get the same line, so GetLineRole finds it whichever hinge is set.
        VERIFY(wizard.SetSelectedLine(line, LINE_LftSlope) && wizard.SetSelectedLine(line, LINE_RgtSlope));
    }
}

// Take a hinge at 5.0 and height 100, ground at 102, a run of 1.5 and a measured offset of 6.5.
// Then out is 1.5 and grade 0.667, so the slope is at 101 there. The measured point lies 1.0 above
// it, and 1.5 short of the catch offset 8.0.
void SlopeMethodC::WriteSlopeResults(const PlaceT& hinge) const
{
    SetoutModelC& model = *GetSetoutModel();
    const double side = GetSide(hinge);
    const RCL::DoubleC beside = model.GetDouble(MVI_ActHosPntCtl) - hinge.m_offset;
    const RCL::DoubleC above = model.GetDouble(MVI_ActHgt) - hinge.m_height;
    // Up in cut, down in fill, by the same comparison as in GetRun, so sign and ratio belong
    // together.
    const double grade = (above > 0.0 ? 1.0 : -1.0) / GetRun(hinge.m_height);
    const RCL::DoubleC out = beside * side;
    // Over the road there is no slope.
    const RCL::DoubleC slopeHeight = out < 0.0 ? RCL::DoubleC() : hinge.m_height + out * grade;
    model.SetDouble(MVI_ActHosPntHng, beside);
    model.SetDouble(MVI_ActVosPntHng, above);
    model.SetDouble(MVI_ActSlpDstPntHng, std::hypot(beside.GetDbl(), above.GetDbl()));
    // Back to an angle from the vertical: a run of 1.5 gives about 56.3 degrees going up and 123.7
    // going down.
    model.SetDouble(MVI_ActRatSlp, above.IsValid() ? RCL::DoubleC(GMAT::PI / 2.0 - std::atan(grade)) : RCL::DoubleC());
    model.SetDouble(MVI_ActHosPntSlp, model.GetDouble(MVI_ActHosPntCtl) - GetCatchOffset(hinge));
    model.SetDouble(MVI_ActVosPntSlp, model.GetDouble(MVI_ActHgt) - slopeHeight);
    WriteStakeResults(GetCatchOffset(hinge) + model.GetDouble(MVI_DefOff), slopeHeight, model.GetDouble(MVI_DefHgtDif));
}

void SlopeMethodC::CalculateSpecificResults()
{
    SetoutModelC& model = *GetSetoutModel();
    // Must come before GetMeasuredPlace, which would otherwise fall back to the centreline when no
    // hinge is selected.
    FollowLayer();
    WriteSlopeResults(GetMeasuredPlace());
    if (IsCatchPointKept()) {
        const GMP::Point3DC point = model.GetPt3D(MVI_CatPnt);
        // Replaces the stake results that WriteSlopeResults has just written; the values relative
        // to hinge and slope remain.
        WriteStakeResults(FindFoot(point)->GetOffset(0), point.GetZ(), 0.0);
    } else if (model.GetChainage(MVI_DefSta).IsValid()) {
        CalculateDefinedPoint(false);  // it moves with the height of the ground
    }
}

}  // namespace RDT
