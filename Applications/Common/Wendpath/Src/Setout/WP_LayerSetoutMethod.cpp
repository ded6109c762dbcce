/*
 * Calculates what to stake on a road layer, both for the measured position and for a point defined
 * by chainage and offset. For a measurement, CalculateSpecificResults finds the layer edge at the
 * measured offset, writes the differences to its two nodes into the setout model and derives the
 * height to stake from them. ModifyPlot later regains the edge from those differences, so it
 * depends on that calculation. CalculateDefinedPoint cuts the layer itself at the defined chainage
 * and needs no measured section. Both ways share FindLayerEdgeNodes and GetNode, and missing
 * values travel on as invalid numbers instead of stopping the calculation.
 */
#include "WP_LayerSetoutMethod.h"

#include "API_Assert.h"
#include "GMAT_Constants.h"
#include "GMP_Line.h"
#include "GMP_Undefined.h"
#include "GUI_Message.h"
#include "MAT_Angle.h"
#include "RCL_PolarPoint.h"
#include "WP_ConfigContainer.h"
#include "WP_CrossSection.h"
#include "WP_CrossSectionEdge.h"
#include "WP_CrossSectionNode.h"
#include "WP_LayerEdgeGeometry.h"
#include "WP_LayerModel.h"
#include "WP_ObjectWizardModel.h"
#include "WP_RoadConfigModel.h"
#include "WP_RoadLayer.h"
#include "WP_RoadStringline.h"
#include "WP_SlopeSigns.h"
#include "WP_Tokens.h"

#include <algorithm>
#include <utility>

namespace WP {

namespace {

/// Whether the outermost slopes of the layer go on beside it.
SlopeExtensionT GetSlopeExtension(const ConfigContainerC& configs)
{
    const ObjectWizardModelC* const wizard = configs.GetActiveObjectWizardModel();
    const RoadConfigModelC* const settings = configs.GetActiveRoadConfigModel();
    short extension = SLOPEEXP_No;
    // The configured type counts only while the wizard has its end slopes expanded; otherwise the
    // answer stays SLOPEEXP_No.
    if (VERIFY(wizard != nullptr) && VERIFY(settings != nullptr) && wizard->IsEndSlopeExpanded()) {
        VERIFY(settings->GetItemVal(RoadConfigModelC::MI_nExtendSlopesType, extension));
    }
    return static_cast<SlopeExtensionT>(extension);
}

// Plan position only: the height is what the callers are about to find, so it is left undefined.
GMP::Point3DC GetDefinedPlace(const SetoutModelC& model)
{
    return {model.GetDouble(MVI_DefEst).GetDbl(), model.GetDouble(MVI_DefNor).GetDbl(), GMP::UNDEFINED};
}

}  // namespace

LayerSetoutMethodC::LayerSetoutMethodC()
{
    VERIFY(SetModel(new LayerModelC));
}

void LayerSetoutMethodC::Init()
{
    m_oIdLft.Init();
    m_oIdRgt.Init();
    m_nEdgeStatus = ES_OnEdge;
    // Lets the warning about extended slopes appear once more after each Init.
    m_bSlopeMessageShown = false;
    RoadSetoutMethodI::Init();
}

void LayerSetoutMethodC::HandleCutLayerResult()
{
    // Names left from an earlier cut are emptied before the base class handles the new result, so
    // they cannot be taken for names of this cut.
    if (SetoutModelC* model = GetSetoutModel()) {
        for (const int id : {MVI_ErrNam, MVI_ErrNamLft, MVI_ErrNamRht}) {
            model->InitValue(id);
        }
    }
    RoadSetoutMethodI::HandleCutLayerResult();
}

int LayerSetoutMethodC::FindLayerEdgeNodes(const CrossSectionC* section, const RCL::DoubleC& offset,
                                           const RCL::DoubleC& height, ElementIdentityC& left, ElementIdentityC& right,
                                           bool perpendicular) const
{
    // Emptied first, so that each early return leaves the caller without identities from a
    // previous search.
    left.Init();
    right.Init();
    if (!VERIFY(section != nullptr)) {
        return ES_Failed;
    }
    GMP::RefCountPtrC<RCL::SectionEdgeC> edge;
    if (!section->FindEdge(offset, height, perpendicular, edge) || edge == nullptr) {
        return ES_NoEdge;
    }
    GMP::RefCountPtrC<RCL::SectionNodeC> first = edge->GetFirstNode();
    GMP::RefCountPtrC<RCL::SectionNodeC> second = edge->GetSecondNode();
    if (first == nullptr || second == nullptr) {
        return ES_NoEdge;
    }
    // The nodes of an edge may come in either order. The smaller offset is the left one: nodes at
    // 5.0 and 2.0 are swapped, so that left is 2.0.
    if (second->GetOffset() < first->GetOffset()) {
        std::swap(first, second);
    }
    const auto* leftNode = dynamic_cast<const CrossSectionNodeC*>(first.Get());
    const auto* rightNode = dynamic_cast<const CrossSectionNodeC*>(second.Get());
    if (!VERIFY(leftNode != nullptr && rightNode != nullptr)) {
        return ES_Failed;
    }
    left = leftNode->GetIdentity();
    right = rightNode->GetIdentity();
    // The edge found need not reach the offset. With nodes at 2.0 and 5.0, an offset of 1.0 gives
    // ES_LeftOfEdge, 6.0 gives ES_RightOfEdge, and 2.0, 3.0 or 5.0 give ES_OnEdge. The identities
    // are filled in all three cases, so callers can extend the slope.
    if (leftNode->GetOffset() > offset) {
        return ES_LeftOfEdge;
    }
    return rightNode->GetOffset() < offset ? ES_RightOfEdge : ES_OnEdge;
}

LayerSetoutMethodC::NodeT LayerSetoutMethodC::GetNode(const CrossSectionC& section, const ElementIdentityC& line,
                                                      RoadStringlineC* centreline)
{
    NodeT found;
    RCL::CollectionC<GMP::RefCountPtrC<RCL::SectionNodeC>> nodes;
    GMP::RefCountPtrC<RCL::SectionNodeC> node;
    // The line must have exactly one node in the section. With none or several the result stays
    // without values, and callers see that from its invalid offset and height.
    if (!line.IsValid() || section.GetNodeCollect(line, nodes) != 1 || !nodes.GetItem(0, node) || node == nullptr) {
        return found;
    }
    // A node counts when either check passes; the one that includes extensions is asked only when
    // the plain one has failed.
    const auto isMet = [&](bool withHeight) {
        return !HasStringlineCutFailed(node, withHeight) ||
               !HasStringlineCutFailedIncludingExtensions(node, centreline, withHeight);
    };
    // Plan and height are tested apart. A node that is met in plan but has no height keeps its
    // offset and point, so horizontal results remain possible.
    if (isMet(false)) {
        found.m_offset = node->GetOffset();
        found.m_point = node->GetBasePt();
        if (isMet(true)) {
            found.m_height = node->GetHeight();
        }
    }
    return found;
}

LayerSetoutMethodC::EdgeT LayerSetoutMethodC::FindMeasuredEdge(ObjectWizardModelC& wizard, const CrossSectionC& section,
                                                               bool perpendicular, bool& isUsable)
{
    const SetoutModelC& model = *GetSetoutModel();
    const RCL::DoubleC offset = model.GetDouble(MVI_ActHosPntCtl);
    const RCL::DoubleC shift = model.GetDouble(MVI_ShiftHorz);
    // The section holds the design without shift, so the shift is taken off the measured offset:
    // 3.5 measured with a shift of 0.5 is looked up at 3.0. Without a valid shift the measured
    // offset is used as it is.
    m_nEdgeStatus = FindLayerEdgeNodes(&section, shift.IsValid() ? offset - shift : offset, model.GetDouble(MVI_ActHgt),
                                       m_oIdLft, m_oIdRgt, perpendicular);

    // Expanded slopes go on beyond the layer.
    isUsable = m_nEdgeStatus == ES_OnEdge || GetSlopeExtension(*ConfigContainerC::Instance()) != SLOPEEXP_No;
    const ElementIdentityC none;
    // Both selections are set in either case, so an unusable edge clears the lines that were
    // selected for the previous measurement.
    VERIFY(wizard.SetSelectedLine(isUsable ? m_oIdLft : none, ObjectWizardModelC::LINE_LftSlope));
    VERIFY(wizard.SetSelectedLine(isUsable ? m_oIdRgt : none, ObjectWizardModelC::LINE_RgtSlope));
    if (!isUsable) {
        // The empty edge still goes through WriteLayerResults, where it replaces the numbers of
        // the previous measurement with invalid ones.
        return {};
    }
    const auto centreline = wizard.GetSelectedLayer()->GetCentreline().Cast<RoadStringlineC>();
    return {GetNode(section, m_oIdLft, centreline.Get()), GetNode(section, m_oIdRgt, centreline.Get())};
}

void LayerSetoutMethodC::CalculateSpecificResults()
{
    SetoutModelC* const model = GetSetoutModel();
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    ObjectWizardModelC* const wizard = configs.GetActiveObjectWizardModel();
    if (!VERIFY(model != nullptr) || !VERIFY(wizard != nullptr)) {
        return;
    }
    const auto selected = wizard->GetSelectedLayer();
    const auto* layer = dynamic_cast<const RoadLayerC*>(selected.Get());
    const auto section = model->GetSection();
    if (!VERIFY(layer != nullptr) || !VERIFY(section != nullptr)) {
        return;
    }

    if (const auto centreline = layer->GetCentreline().Cast<RoadStringlineC>();
        !centreline.IsNull() && centreline->GetHorizExtStatus() != RCL::EXT_None) {
        // This has to precede FindMeasuredEdge, which searches the same section and would
        // otherwise miss the extended edges.
        section->ExtendEdges(*centreline);
    }
    bool isUsable = false;
    const EdgeT edge = FindMeasuredEdge(*wizard, *section, false, isUsable);
    // The height returned here already contains the vertical shift; FollowMeasuredOffset and
    // GetHeightToStake must not add it again.
    const RCL::DoubleC edgeHeight = WriteLayerResults(edge);

    const RCL::DoubleC offset = model->GetDouble(MVI_ActHosPntCtl);
    const bool isDefinedOffset = model->GetBool(MVI_ApplyDefOff) && model->GetBool(MVI_UseDefOff);
    // The defined point has moved with the design.
    model->SetDouble(MVI_StkOff,
                     isDefinedOffset ? model->GetDouble(MVI_DefOff) + model->GetDouble(MVI_ShiftHorz) : offset);
    if (isDefinedOffset) {
        // Positive when the point to stake lies to the right of the measured one. A defined offset
        // of 3.0 with a shift of 0.5 gives 3.5 to stake, and 3.2 measured leaves 0.3.
        model->SetDouble(MVI_DelHosPntStk, model->GetDouble(MVI_StkOff) - offset);
    } else {
        // Without a defined offset the user stakes at the offset he stands at, so there is no
        // sideways difference; the item is emptied, not set to zero.
        model->InitValue(MVI_DelHosPntStk);
    }
    // With a defined offset the point comes from PlaceDefinedPoint and must not be overwritten by
    // the measured offset.
    if (!configs.IsCheckSetoutActive() && model->GetChainage(MVI_DefSta).IsValid() && !isDefinedOffset) {
        FollowMeasuredOffset(*layer, isUsable, edgeHeight, configs);
    }
    // WriteStakeResults reads this item, so it has to be written before that call.
    model->SetDouble(MVI_DesHgtStk, GetHeightToStake(*section, edgeHeight, configs));
    model->SetDouble(MVI_BulHz, 0.0);
    WriteStakeResults(configs);
    WarnOfExtendedSlope(configs);
}

/// Once for each task: at an edge the rod is now inside, now outside.
void LayerSetoutMethodC::WarnOfExtendedSlope(const ConfigContainerC& configs)
{
    const bool isBeside = m_nEdgeStatus == ES_LeftOfEdge || m_nEdgeStatus == ES_RightOfEdge;
    // The exchange stands last in the condition, so the flag is set only when the message is
    // really shown. While messages are ignored, the one warning is not used up.
    if (isBeside && !IsIgnoreMessages() && GetSlopeExtension(configs) == SLOPEEXP_Yes_Warning &&
        !std::exchange(m_bSlopeMessageShown, true)) {
        GUI::Tell(0, StringC(TEXTS, I_WP_SLOPE_EXTENDED_TOK), GUI::MessageDialogC::MT_Information);
    }
}

/// Gives the height of the layer, with its shift, at the measured offset.
RCL::DoubleC LayerSetoutMethodC::WriteLayerResults(const EdgeT& edge) const
{
    SetoutModelC& model = *GetSetoutModel();
    const RCL::DoubleC offset = model.GetDouble(MVI_ActHosPntCtl);
    const RCL::DoubleC height = model.GetDouble(MVI_ActHgt);
    const RCL::DoubleC aside = model.GetDouble(MVI_ShiftHorz);
    const RCL::DoubleC up = model.GetDouble(MVI_ShiftVert);
    // Here the shift is added to the nodes, whereas the search took it off the measured offset.
    // Both compare the same places, but the results need the shifted positions.
    const RCL::DoubleC leftOffset = edge.m_left.m_offset + aside;
    const RCL::DoubleC leftHeight = edge.m_left.m_height + up;
    const RCL::DoubleC rightOffset = edge.m_right.m_offset + aside;
    const RCL::DoubleC rightHeight = edge.m_right.m_height + up;
    const LayerEdgeGeometryC geometry(leftOffset, leftHeight, rightOffset, rightHeight, offset, height);

    // Known also where the shift is not.
    const LayerEdgeGeometryC unshifted(edge.m_left.m_offset, edge.m_left.m_height, edge.m_right.m_offset,
                                       edge.m_right.m_height, offset, height);
    // A horizontal or vertical shift moves both nodes alike, so the slope of the unshifted edge is
    // also that of the shifted one.
    const RCL::DoubleC slope = GetSignedSlope(unshifted.GetEdgeAngle(), offset, true);
    model.SetDouble(MVI_ActRatXsl, slope);
    model.SetDouble(MVI_ActRatSlp, slope);
    model.SetDouble(MVI_HgtStlLftCtl, edge.m_left.m_height - model.GetDouble(MVI_ActHgtCtl));
    model.SetDouble(MVI_WidXsl, (edge.m_left.m_offset - edge.m_right.m_offset).Abs());
    // ModifyPlot subtracts these four differences from the measured values to regain the shifted
    // nodes. Their sign, measured minus node, must stay in step with it.
    model.SetDouble(MVI_ActHosPntStlLft, offset - leftOffset);
    model.SetDouble(MVI_ActVosPntStlLft, height - leftHeight);
    model.SetDouble(MVI_ActHosPntStlRht, offset - rightOffset);
    model.SetDouble(MVI_ActVosPntStlRht, height - rightHeight);

    model.SetDouble(MVI_ActSosPnt, geometry.GetPerpendicularDistance());
    model.SetDouble(MVI_ActHosPntXsl, geometry.GetHorizontalDifference());
    model.SetDouble(MVI_ActHosPntLay, geometry.GetHorizontalDifference());
    model.SetDouble(MVI_ActVosPntXsl, geometry.GetVerticalDifference());
    // The two vertical items carry the same amount with opposite signs, while the two horizontal
    // items above are equal.
    model.SetDouble(MVI_ActVosPntLay, -geometry.GetVerticalDifference());

    // The design point has the plan position of the measured one, so the edge height below is the
    // layer height at that very place.
    model.SetDouble(MVI_DesEst, model.GetDouble(MVI_ActEst));
    model.SetDouble(MVI_DesNor, model.GetDouble(MVI_ActNor));
    model.SetDouble(MVI_DesHgt, geometry.GetEdgeHeight());
    return geometry.GetEdgeHeight();
}

/// Without an offset of his own the user stakes at the defined chainage what he stands at.
void LayerSetoutMethodC::FollowMeasuredOffset(const RoadLayerC& layer, bool isUsable, const RCL::DoubleC& edgeHeight,
                                              const ConfigContainerC& configs) const
{
    SetoutModelC& model = *GetSetoutModel();
    // Emptied first, so an unusable edge or a chainage off the line leaves no point from the
    // previous measurement. The items are announced in either case.
    for (const int id : {MVI_DefEst, MVI_DefNor, MVI_DefHgt}) {
        model.InitValue(id);
    }
    if (isUsable) {
        const auto centreline = layer.GetCentreline();
        RCL::DoubleC distance;
        // The measured offset is carried over to the defined chainage. If that chainage has no
        // distance on the line, the coordinates stay empty.
        if (centreline != nullptr && centreline->GetDistance(model.GetChainage(MVI_DefSta), distance)) {
            const auto place = centreline->ComputePoint(distance, model.GetDouble(MVI_ActHosPntCtl).GetDbl());
            if (place != nullptr) {
                model.SetDouble(MVI_DefEst, place->GetPoint().GetX());
                model.SetDouble(MVI_DefNor, place->GetPoint().GetY());
            }
        }
        // Comes after the coordinates, which GetDefinedPlace reads from the model. A height used
        // instead of the design goes before the edge height, which belongs to the measured
        // chainage. The height difference is added to either: 100.00 with 0.05 gives 100.05.
        model.SetDouble(MVI_DefHgt, GetHeightInsteadOfDesign(GetDefinedPlace(model), configs).value_or(edgeHeight) +
                                        model.GetDouble(MVI_DefHgtDif));
    }
    AnnounceDefinedPoint();
}

RCL::DoubleC LayerSetoutMethodC::GetHeightToStake(const CrossSectionC& section, const RCL::DoubleC& edgeHeight,
                                                  const ConfigContainerC& configs) const
{
    const SetoutModelC& model = *GetSetoutModel();
    // The order of the cases is the order of precedence: a manual height, then the edge at the
    // measured offset, and only with an applied defined offset a search of its own.
    if (const RCL::DoubleC typed = GetManualHeight(configs); typed.IsValid()) {
        return typed;
    }
    if (!model.GetBool(MVI_ApplyDefOff) || !model.GetBool(MVI_UseDefOff)) {
        return edgeHeight;
    }
    const RCL::DoubleC offset = model.GetDouble(MVI_DefOff);
    ElementIdentityC leftLine, rightLine;
    // The defined offset refers to the design without shift, as the section does, so nothing is
    // subtracted here, unlike in FindMeasuredEdge.
    const int status = FindLayerEdgeNodes(&section, offset, 0.0, leftLine, rightLine);
    if (status != ES_OnEdge && GetSlopeExtension(configs) == SLOPEEXP_No) {
        // An invalid height makes the differences in WriteStakeResults invalid too, so no number
        // is shown for a place beside the layer.
        return {};
    }
    const auto centreline =
        configs.GetActiveObjectWizardModel()->GetSelectedLayer()->GetCentreline().Cast<RoadStringlineC>();
    const NodeT left = GetNode(section, leftLine, centreline.Get());
    const NodeT right = GetNode(section, rightLine, centreline.Get());
    const RCL::DoubleC shift = model.GetDouble(MVI_ShiftVert);
    // Only the vertical shift is added. The offset and the nodes are all unshifted, so a
    // horizontal shift on the nodes alone would read the height at the wrong place.
    return LayerEdgeGeometryC(left.m_offset, left.m_height + shift, right.m_offset, right.m_height + shift, offset, 0.0)
        .GetEdgeHeight();
}

void LayerSetoutMethodC::WriteStakeResults(const ConfigContainerC& configs) const
{
    SetoutModelC& model = *GetSetoutModel();
    const RCL::DoubleC design = model.GetDouble(MVI_DesHgtStk);
    if (IsManualHeightUsed(configs)) {
        // Replaces the layer height that WriteLayerResults has stored, so this must run after it.
        model.SetDouble(MVI_DesHgt, design);
    }
    // Positive when the height to stake is above the measured one: a design of 100.00 with a
    // height difference of 0.05 and 99.80 measured gives 0.25.
    const RCL::DoubleC difference = design + model.GetDouble(MVI_DefHgtDif) - model.GetDouble(MVI_ActHgt);
    model.SetDouble(MVI_DelVosPntStk, difference);
    model.SetDouble(MVI_BulVt, difference);
}

void LayerSetoutMethodC::ModifyPlot()
{
    RoadSetoutMethodI::ModifyPlot();
    const SetoutModelC* const model = GetSetoutModel();
    if (!VERIFY(model != nullptr)) {
        return;
    }
    const auto section = model->GetSection();
    if (section == nullptr) {  // nothing is measured yet
        return;
    }
    const RCL::DoubleC offset = model->GetDouble(MVI_ActHosPntCtl);
    const RCL::DoubleC height = model->GetDouble(MVI_ActHgt);
    // Undoes the subtraction in WriteLayerResults: 3.2 measured with a difference of 1.2 puts the
    // left node at 2.0. The nodes regained this way include the shift.
    const RCL::DoubleC leftOffset = offset - model->GetDouble(MVI_ActHosPntStlLft);
    const RCL::DoubleC leftHeight = height - model->GetDouble(MVI_ActVosPntStlLft);
    const RCL::DoubleC rightOffset = offset - model->GetDouble(MVI_ActHosPntStlRht);
    const RCL::DoubleC rightHeight = height - model->GetDouble(MVI_ActVosPntStlRht);
    // After a measurement without a usable edge these values are invalid, and no edge is drawn.
    if (!leftOffset.IsValid() || !leftHeight.IsValid() || !rightOffset.IsValid() || !rightHeight.IsValid()) {
        return;
    }

    const auto add = [&section](const RCL::DoubleC& offset1, const RCL::DoubleC& height1, const RCL::DoubleC& offset2,
                                const RCL::DoubleC& height2, CrossSectionEdgeC::UsageTypeT usage) {
        section->AddAdditionalEdge(GMP::RefCountPtrC<RCL::SectionEdgeC>(
            new CrossSectionEdgeC(offset1, height1, offset2, height2, usage, GMP::UNDEFINED)));
    };
    add(leftOffset, leftHeight, rightOffset, rightHeight, CrossSectionEdgeC::UT_Design);
    // The status is that of the last measured edge. The extension runs from the nearer node to the
    // measured offset at design height, so the plot shows how the slope was continued.
    if (m_nEdgeStatus == ES_LeftOfEdge) {
        add(leftOffset, leftHeight, offset, model->GetDouble(MVI_DesHgt), CrossSectionEdgeC::UT_Extension);
    } else if (m_nEdgeStatus == ES_RightOfEdge) {
        add(rightOffset, rightHeight, offset, model->GetDouble(MVI_DesHgt), CrossSectionEdgeC::UT_Extension);
    }
}

// The defined point.

bool LayerSetoutMethodC::IsDefinedOffsetApplied() const
{
    const SetoutModelC& model = *GetSetoutModel();
    return model.GetChainage(MVI_DefSta).IsValid() && model.GetBool(MVI_ApplyDefOff) && model.GetBool(MVI_UseDefOff);
}

void LayerSetoutMethodC::AnnounceDefinedPoint() const
{
    for (const int id : {MVI_DefEst, MVI_DefNor, MVI_DefHgt}) {
        GetSetoutModel()->GetSubject()->Notify(id, 0);
    }
}

int LayerSetoutMethodC::CalculateDefinedPoint(bool dropCaches)
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    const ObjectWizardModelC* const wizard = configs.GetActiveObjectWizardModel();
    if (!VERIFY(wizard != nullptr) || !VERIFY(GetSetoutModel() != nullptr) ||
        !VERIFY(configs.GetActiveRoadConfigModel() != nullptr)) {
        return DP_Failed;
    }
    const auto selected = wizard->GetSelectedLayer();
    auto* layer = dynamic_cast<RoadLayerC*>(selected.Get());
    if (!VERIFY(layer != nullptr) || !VERIFY(layer->GetCentreline() != nullptr)) {
        return DP_Failed;
    }
    // The layer and this method each hold such information, and both are dropped together.
    // DefinedChainageC asks for this when it accepts, resumes or brings back a chainage, but not
    // in Update.
    if (dropCaches) {
        layer->InvalidatePolyline3DInfo();
        InvalidatePolyline3DInfo();
    }
    // Without an applied offset there is no point to place; the chainage is then only checked
    // against the centreline.
    return IsDefinedOffsetApplied() ? PlaceDefinedPoint(*layer, configs) : DropDefinedPoint(*layer);
}

int LayerSetoutMethodC::DropDefinedPoint(const RoadLayerC& layer) const
{
    SetoutModelC& model = *GetSetoutModel();
    // Emptied and announced before the check, so a chainage that is refused leaves no old point on
    // display either.
    for (const int id : {MVI_DefEst, MVI_DefNor, MVI_DefHgt}) {
        model.InitValue(id);
    }
    AnnounceDefinedPoint();

    const auto centreline = layer.GetCentreline();
    RCL::DoubleC distance;
    // The codes tell two cases apart: the chainage has no distance on the line at all, or it has
    // one but no proper position there.
    if (!centreline->GetDistance(model.GetChainage(MVI_DefSta), distance)) {
        return DP_NoChainage;
    }
    const auto place = centreline->ComputePoint(distance);
    // A position on an extension does not count as being on the line.
    const bool isOnLine = place != nullptr && place->GetExtStatus(0, RCL::ALN_Horizontal) == RCL::EXT_None &&
                          !place->GetPoint().IsEmpty();
    return isOnLine ? DP_Done : DP_NoCentreline;
}

int LayerSetoutMethodC::PlaceDefinedPoint(RoadLayerC& layer, const ConfigContainerC& configs)
{
    constexpr double cuttingLength = 1000.0;
    SetoutModelC& model = *GetSetoutModel();
    const auto centreline = layer.GetCentreline();
    RCL::DoubleC distance;
    if (!centreline->GetDistance(model.GetChainage(MVI_DefSta), distance)) {
        return DP_NoCentreline;
    }
    const auto place = centreline->ComputePoint(distance);
    if (place == nullptr || place->GetExtStatus(0, RCL::ALN_Horizontal) != RCL::EXT_None) {
        return DP_NoCentreline;
    }
    const RCL::DoubleC direction = place->GetDirection(RCL::ALN_Horizontal);
    model.SetDouble(MVI_DefTngCtl, direction);
    // A quarter turn is subtracted because angles grow anticlockwise here: a line with the
    // direction PI / 2 has its right side at 0.
    double toTheRight = direction.GetDbl() - GMAT::PI / 2.0;
    if (!MAT::AdjustAngle(toTheRight)) {
        return DP_NoCentreline;
    }
    model.SetDouble(MVI_DefDirOff, toTheRight);
    const GMP::Point3DC base = place->GetPoint();
    GMP::LineC cuttingLine;
    if (cuttingLine.Create(base, toTheRight, cuttingLength) != S_OK) {
        return DP_NoCentreline;
    }

    // The shifts depend on the chainage, so they are calculated for the defined one before the
    // shift is read from the model.
    const bool isShifted = CalcShifts(model.GetChainage(MVI_DefSta));
    HandleShiftResult(isShifted);
    const RCL::DoubleC shift = model.GetDouble(MVI_ShiftHorz);
    // This is the shifted centreline point; without shifts an empty point takes the place of the
    // previous one.
    model.SetPt3D(MVI_DefPntCtl, isShifted ? RCL::PolarPoint(base, toTheRight, shift, 0.0) : GMP::Point3DC());
    // The defined offset counts from the shifted line: a shift of 0.5 and an offset of 3.0 place
    // the point 3.5 to the right of the centreline.
    const GMP::Point3DC defined = RCL::PolarPoint(base, toTheRight, shift + model.GetDouble(MVI_DefOff), 0.0);
    model.SetDouble(MVI_DefEst, defined.GetX());
    model.SetDouble(MVI_DefNor, defined.GetY());

    // The coordinates must already be in the model, since the height that may replace the design
    // is looked up at that place.
    const int result = CalculateDefinedHeight(layer, cuttingLine, configs);
    if (result == DP_Done) {
        AnnounceDefinedPoint();
    }
    return result;
}

int LayerSetoutMethodC::CalculateDefinedHeight(RoadLayerC& layer, const GMP::LineC& cuttingLine,
                                               const ConfigContainerC& configs) const
{
    SetoutModelC& model = *GetSetoutModel();
    // Asked first, because such a height makes the cut needless. The vertical shift belongs to the
    // design and is not added to it.
    if (const auto height = GetHeightInsteadOfDesign(GetDefinedPlace(model), configs)) {
        model.SetDouble(MVI_DefHgt, *height + model.GetDouble(MVI_DefHgtDif));
        return DP_Done;
    }
    const RCL::DoubleC offset = model.GetDouble(MVI_DefOff);
    model.InitValue(MVI_DefHgt);  // of the place before; there may be no layer here
    CrossSectionC section;
    // Cuts into a section of its own, so the section of the current measurement stays untouched.
    layer.CutLayer(cuttingLine, model.GetChainage(MVI_DefSta), section);
    ElementIdentityC leftLine, rightLine;
    const int status = FindLayerEdgeNodes(&section, offset, 0.0, leftLine, rightLine);
    if (status == ES_NoEdge) {
        // No edge is an error only when a line is missing at this offset. Otherwise the place
        // simply lies off the layer, and the point is valid without a height.
        const auto missing = section.GetMissingLine(offset);
        if (missing.IsNull()) {
            return DP_Done;
        }
        // Negative offsets are left of the centreline: -2.0 fills the left name, while 0.0 and
        // more fill the right one.
        model.SetStr(offset < 0.0 ? MVI_ErrNamLft : MVI_ErrNamRht, missing->GetName());
        return DP_NoNode;
    }
    if (status != ES_OnEdge && GetSlopeExtension(configs) == SLOPEEXP_No) {
        return DP_Done;  // beside the layer there is no height to stake
    }

    // Gives the node of a line, or stores the line's name for the message that Refuse shows.
    // Offset and height are both required here, although GetNode may deliver the offset alone.
    const auto getNode = [&](const ElementIdentityC& id, int errorItem, NodeT& node) {
        const auto line = layer.GetStringlineByIdentity(id);
        if (!VERIFY(line != nullptr)) {
            return int(DP_Failed);
        }
        node = GetNode(section, id);
        if (node.m_offset.IsValid() && node.m_height.IsValid()) {
            return int(DP_Done);
        }
        model.SetStr(errorItem, line->GetName());
        return int(DP_NoNode);
    };
    NodeT left, right;
    // The left side is tried first, so when both nodes are missing only the left line is named.
    if (const int failure = getNode(leftLine, MVI_ErrNamLft, left); failure != DP_Done) {
        return failure;
    }
    if (const int failure = getNode(rightLine, MVI_ErrNamRht, right); failure != DP_Done) {
        return failure;
    }
    const LayerEdgeGeometryC geometry(left.m_offset, left.m_height, right.m_offset, right.m_height, offset, 0.0);
    // Nodes and offset are unshifted, so the vertical shift is added only now, together with the
    // height difference.
    model.SetDouble(MVI_DefHgt,
                    geometry.GetEdgeHeight() + model.GetDouble(MVI_ShiftVert) + model.GetDouble(MVI_DefHgtDif));
    return DP_Done;
}

}  // namespace WP
