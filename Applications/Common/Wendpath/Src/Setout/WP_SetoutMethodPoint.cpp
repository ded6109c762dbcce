/*
 * Computes what a measured point means on the road and writes it to the setout model. CalculateAll
 * projects the point on the centreline, lays an offset line through the foot, cuts the layers
 * along it, and then adds shifts, specific results, terrain heights and guidance values. Later
 * steps read from the model what earlier ones wrote, so their order matters. m_infos is kept
 * between points for these projections. CalculateBasicPointResults is a shorter way for a single
 * point and a model of the caller's, with its own projection data.
 */
#include "API_Assert.h"
#include "GMAT_Angle.h"
#include "GMAT_Constants.h"
#include "MAT_Angle.h"
#include "WP_ConfigContainer.h"
#include "WP_Polar.h"
#include "WP_Projections.h"
#include "WP_RoadConfigModel.h"
#include "WP_SelectedDesign.h"
#include "WP_SetoutMethod.h"
#include "WP_SetoutModel.h"
#include "WP_ShiftedLine.h"

namespace WP {
namespace {

using InfoT = GMP::RefCountPtrC<RCL::Polyline3DInfoI>;

/// Of lines of which only start and direction count.
constexpr double s_dLineLength = 10.0;

// Directions run anticlockwise, so a quarter turn less points to the right: going north (pi / 2)
// gives 0, east.
RCL::DoubleC ToTheRight(const RCL::DoubleC& direction)
{
    return direction - GMAT::PI / 2.0;
}

// Empty when the start or the direction is missing. Callers pass such a line on, and it empties
// the sections.
GMP::LineC MakeLine(const GMP::Point3DC& from, const RCL::DoubleC& direction)
{
    GMP::LineC line;
    if (!from.IsEmpty() && direction.IsValid()) {
        VERIFY(line.Create(from, direction.GetDbl(), s_dLineLength) == S_OK);
    }
    return line;
}

/// As a bearing, a direction in the profile as an angle from the vertical.
RCL::DoubleC ToSurveyAngle(const RCL::DoubleC& direction)
{
    // An invalid direction is passed through, as it has no number to convert. A level profile,
    // direction 0, becomes pi / 2 from the vertical.
    return direction.IsValid() ? RCL::DoubleC(GMAT::BearingFromDirection(direction.GetDbl())) : direction;
}

/// Positive ahead.
RCL::DoubleC GetNearestTangent(const RCL::Polyline3DInfoI& info, RCL::AlignmentT alignment,
                               const RCL::DoubleC& distance)
{
    const RCL::DoubleC start = info.GetElementStart(alignment);
    const RCL::DoubleC length = info.GetElementLength(alignment);
    // An element from 100 with length 40 has its middle at 120. At 125 the end is nearer and gives
    // 140 - 125 = 15 ahead; at 110 the start gives -10, behind. The middle itself still counts to
    // the start.
    return (distance > start + length * 0.5 ? start + length : start) - distance;
}

/// What all kinds of setout tell about the centreline beside a point.
void WriteCentreline(SetoutModelC& model, const RCL::StringlineC& centreline, const RCL::Project3DResultC& projection,
                     const InfoT& info, const RCL::DoubleC& distance)
{
    const GMP::Point3DC foot = projection.GetPoint(0);
    model.SetPt3D(MVI_ActPrjPntCtl, foot);
    model.SetDouble(MVI_ActHgtCtl, foot.GetZ());
    model.SetDouble(MVI_ActHosPntCtl, projection.GetOffset(0));
    model.SetDouble(MVI_ActSqrVosPntCtl, projection.GetOffset(1));
    const RCL::DoubleC grade = ToSurveyAngle(projection.GetDirection(RCL::ALN_Vertical));
    // A profile runs forward, so its angle from the vertical lies between 0, straight up, and pi,
    // straight down.
    VERIFY(!(grade > GMAT::PI));
    model.SetDouble(MVI_ActRatXslCtl, grade);
    model.SetDouble(MVI_ActRadCtl, projection.GetRadius());
    model.SetLong(MVI_ActTypCtl, projection.GetElementType());

    // Written below even when they stay invalid, so that a centreline without a profile does not
    // show the values of an earlier point.
    RCL::DoubleC horizontal, vertical, profileChainage;
    if (!info.IsNull()) {
        horizontal = GetNearestTangent(*info, RCL::ALN_Horizontal, distance);
    }
    if (!info.IsNull() && centreline.HasVerticalAlignment()) {
        vertical = GetNearestTangent(*info, RCL::ALN_Vertical, distance);
        RCL::ChainageInfoC chainages;
        GMP::Point3DC start;
        if (centreline.GetChainageInfo(chainages) && info->GetVerticalPoint(false, start)) {
            // Distance within the vertical element, plus where the element starts in the profile,
            // plus the chainage at the start of the line: 12 + 250 + 1000 = 1262.
            profileChainage = projection.GetDistVertical() + start.GetX() + chainages.start.GetDbl();
        }
    }
    model.SetDouble(MVI_DelStaNeaHzTng, horizontal);
    model.SetDouble(MVI_DelStaNeaVtTng, vertical);
    model.SetDouble(MVI_ActVtlLenPntCtl, profileChainage);
}

void WriteNearestTangentHeight(SetoutModelC& model, const RCL::StringlineC& centreline,
                               const RCL::Project3DResultC& projection, const InfoT& info, double measuredHeight)
{
    RCL::DoubleC height;
    if (!info.IsNull() && centreline.HasVerticalAlignment()) {
        const RCL::DoubleC along = projection.GetDistVertical();
        const RCL::DoubleC length = info->GetElementLength(RCL::ALN_Vertical);
        GMP::Point3DC tangentPoint;
        // True asks for the end of the element, false for its start. At 40 of a length of 60, 80 >
        // 60 picks the end. In the profile Y is the height.
        if (along.IsValid() && length.IsValid() && info->GetVerticalPoint(along * 2.0 > length, tangentPoint)) {
            height = tangentPoint.GetY();
        }
    }
    model.SetDouble(MVI_HgtNeaVtTng, height);
    model.SetDouble(MVI_DelHgtNeaVtTng, height - measuredHeight);
}

/// The sections stay from point to point, so that lines need not be searched anew.
GMP::RefCountPtrC<CrossSectionC> GetSection(RCL::CollectionC<GMP::RefCountPtrC<CrossSectionC>>& sections,
                                            unsigned index)
{
    GMP::RefCountPtrC<CrossSectionC> section;
    // A missing section is added at the end, so the index may be at most the present count.
    // CutDesign keeps to this by counting up from 0.
    if (!sections.GetItem(index, section)) {
        section = GMP::RefCountPtrC<CrossSectionC>(new CrossSectionC);
        sections.Add(section);
    }
    return section;
}

void AddCut(CrossSectionC& section, RoadStringlineC* line, const GMP::LineC& offsetLine,
            const RoadStringlineC& centreline)
{
    GMP::RefCountPtrC<RCL::SectionNodeC> node;
    if (line != nullptr) {
        line->CutStringline(offsetLine, node, true, &centreline);
    }
    if (!node.IsNull()) {
        VERIFY(section.AddNode(node));
    }
}

/// An empty line empties the sections.
void CutDesign(SetoutModelC& model, const SelectedDesignT& design, const ConfigContainerC& configs,
               const GMP::LineC& offsetLine, const RCL::ChainageC& chainage, RoadStringlineC* secondLine)
{
    auto& sections = *model.GetSectionCollection();
    const bool isIndividual = IsIndividualType(configs.GetActiveSetoutType());
    if (!isIndividual && configs.GetActiveRoadConfigModel()->AreAllXSectionLayersVisible()) {
        for (unsigned i = 0; i < design.m_wizard.GetLayerCount(); ++i) {
            // Fetched before the layer is tested, so that section i belongs to layer i even when
            // another layer is of a different kind.
            const auto section = GetSection(sections, i);
            if (const auto layer = design.m_wizard.GetLayer(i).Cast<RoadLayerC>(); !layer.IsNull()) {
                layer->CutLayer(offsetLine, chainage, *section);
            }
        }
        return;
    }
    // Several sections are left from a time when all layers were shown. A single one is kept for
    // reuse.
    if (sections.GetItemCount() > 1) {
        sections.Clear();
    }
    const auto section = GetSection(sections, 0);
    if (isIndividual) {
        // AddCut appends, so the nodes of the point before have to go first.
        section->SetEmpty();
        AddCut(*section, design.m_pCentreline.Get(), offsetLine, *design.m_pCentreline);
        AddCut(*section, secondLine, offsetLine, *design.m_pCentreline);
    } else {
        design.m_pLayer->CutLayer(offsetLine, chainage, *section);
    }
}

}  // namespace

// A line can yield several projections; GetClosestProjection puts the meant one first, near the
// reference if there is one. The result is not null: without a projection an empty one is
// returned, so callers can read it untested.
GMP::RefCountPtrC<RCL::Project3DResultC> SetoutMethodI::ProjectOnLine(const RCL::StringlineC& line,
                                                                      const GMP::Point3DC& point, InfosT& infos,
                                                                      const RCL::DoubleC* reference)
{
    ProjectionsT projections;
    line.Project(point, infos, projections);
    GetClosestProjection(infos, projections, reference);
    GMP::RefCountPtrC<RCL::Project3DResultC> projection;
    if (!projections.GetItem(0, projection)) {
        projection = GMP::RefCountPtrC<RCL::Project3DResultC>(new RCL::Project3DResultC);
    }
    return projection;
}

/// The offset is measured in that direction, all else at right angles to the centreline.
GMP::RefCountPtrC<RCL::Project3DResultC> SetoutMethodI::ProjectAlongDefinedDirection(const GMP::Point3DC& point,
                                                                                     const RCL::StringlineC& centreline,
                                                                                     const RCL::DoubleC& reference)
{
    RCL::CollectionC<GMP::RefCountPtrC<RCL::Intersect3DResultC>> crossings;
    centreline.Intersect(MakeLine(point, GetSetoutModel()->GetDouble(MVI_DefDirOff)), m_infos, crossings);
    ProjectionsT projections;
    GetProjectResultCollection(crossings, projections);
    GetClosestProjection(m_infos, projections, &reference);
    GMP::RefCountPtrC<RCL::Project3DResultC> crossing;
    if (!projections.GetItem(0, crossing)) {
        return GMP::RefCountPtrC<RCL::Project3DResultC>(new RCL::Project3DResultC);
    }
    const GMP::Point3DC foot = crossing->GetPoint(0);
    // The foot lies on the centreline, so this second projection has hardly any offset of its own;
    // the one measured along the direction is put in its place. A point 10.00 square to the line,
    // seen at 60 degrees to it, gets about 11.55. The measured height is kept for the vertical
    // results.
    auto projection = ProjectOnLine(centreline, {foot.GetX(), foot.GetY(), point.GetZ()}, m_infos, &reference);
    projection->SetOffset(0, crossing->GetOffset(0));
    return projection;
}

// Besides its result this writes or clears MVI_ActDirPntDefTng in the model. Without a reference
// or for a type without offset angle, the direction is square to the centreline.
RCL::DoubleC SetoutMethodI::GetOffsetDirection(const RCL::DoubleC& reference, int setoutType,
                                               const RCL::DoubleC& direction) const
{
    if (!reference.IsValid() || !HasOffsetAngle(setoutType)) {
        return ToTheRight(direction);
    }
    SetoutModelC& model = *GetSetoutModel();
    if (!model.IsOffsetSkew()) {
        if (direction.IsValid()) {
            model.InitValue(MVI_ActDirPntDefTng);
        }
        return ToTheRight(direction);
    }
    const RCL::DoubleC tangent = model.GetDouble(MVI_DefTngCtl);
    const GMP::Point3DC definedPoint = model.GetPt3D(MVI_DefPntCtl);
    if (!tangent.IsValid() || definedPoint.IsEmpty()) {
        // An invalid direction leads to an empty offset line, and so to empty sections.
        return {};
    }
    RCL::DoubleC toDefinedPoint;
    WP_RectToPolar(model.GetDouble(MVI_ActEst), model.GetDouble(MVI_ActNor), definedPoint.GetX(), definedPoint.GetY(),
                   &toDefinedPoint, nullptr);
    // The angle between the way from the measured to the defined point and the tangent there.
    model.SetDouble(MVI_ActDirPntDefTng, toDefinedPoint.IsValid() ? RCL::DoubleC(MAT::AngleDifference(
                                                                        toDefinedPoint.GetDbl(), tangent.GetDbl()))
                                                                  : toDefinedPoint);
    return model.GetDouble(MVI_DefDirOff);
}

void SetoutMethodI::CalculateAll()
{
    SetoutModelC* const model = GetSetoutModel();
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    if (!VERIFY(model != nullptr) || !VERIFY(configs.GetActiveRoadConfigModel() != nullptr)) {
        return;
    }
    const int setoutType = configs.GetActiveSetoutType();
    // Checking a terrain model needs no centreline. For the other types a missing design ends the
    // calculation here, and the later steps do not run.
    if (setoutType != SO_CheckDtm && !CalculateOnCentreline(*model, configs)) {
        return;
    }
    CalculateSpecificResults();
    // After the specific results, so that terrain heights replace those of the design, and before
    // the guidance values, which are to start from the final ones.
    CalcHeightOnManualDtm();
    CalcHeightOn2ndDtm();
    if (setoutType != SO_CheckDtm) {
        model->CalcGuidanceValues();
        if (IsCrossSectionViewActive()) {
            ModifyPlot();
        }
    }
}

/// Where the line comes by more than once, the reference distance tells which place is meant.
GMP::RefCountPtrC<RCL::Project3DResultC> SetoutMethodI::ProjectOnCentreline(const GMP::Point3DC& point,
                                                                            const RoadStringlineC& centreline,
                                                                            const RCL::DoubleC& reference)
{
    const SetoutModelC& model = *GetSetoutModel();
    // The skewed way needs a defined place and a valid direction; if one is missing, the point is
    // projected square to the centreline.
    const bool isSkew = reference.IsValid() && model.IsOffsetSkew() && model.GetDouble(MVI_DefDirOff).IsValid();
    return isSkew ? ProjectAlongDefinedDirection(point, centreline, reference)
                  : ProjectOnLine(centreline, point, m_infos, reference.IsValid() ? &reference : &m_meantPlace);
}

/// Cuts the design beside the point. Lines that have ended before are extended when the settings want it.
void SetoutMethodI::CutBesidePoint(const SelectedDesignT& design, const GMP::LineC& offsetLine,
                                   const RCL::ChainageC& chainage, GMP::RefCountPtrC<RCL::Project3DResultC>& projection)
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    // A role filled by the centreline counts as empty. Otherwise the same line would be cut twice
    // and named twice in the question.
    const auto getLine = [&design](ObjectWizardModelC::LineT role) {
        const auto line = design.m_wizard.GetSelectedLine(role).Cast<RoadStringlineC>();
        return line == design.m_pCentreline ? GMP::RefCountPtrC<RoadStringlineC>() : line;
    };
    const auto workingLine = getLine(ObjectWizardModelC::LINE_Mid);
    GMP::RefCountPtrC<RoadStringlineC> secondLine;
    if (design.m_wizard.IsCalcProjToSecondLine()) {
        secondLine = getLine(ObjectWizardModelC::LINE_2nd);
        if (secondLine == workingLine) {
            secondLine = {};
        }
    }
    // Comes before the question about extensions, which reads the statuses from the nodes made
    // here.
    CutDesign(*GetSetoutModel(), design, configs, offsetLine, chainage, secondLine.Get());

    bool isExtended = false;
    VERIFY(configs.GetActiveRoadConfigModel()->GetItemVal(RoadConfigModelC::MI_bExtendLine, isExtended));
    if (isExtended) {
        const bool isChecked = IsCheckLineExtensions();
        CheckLineExtensionResults(design.m_pCentreline.Get(), projection, isChecked ? secondLine.Get() : nullptr,
                                  isChecked ? workingLine.Get() : nullptr);
    }
    // After the question, as its answer may have extended the centreline.
    design.m_pCentreline->HandleProjPtExtStatus(projection, m_bIgnoreMessages);
}

/// False when there is no design to compute with.
bool SetoutMethodI::CalculateOnCentreline(SetoutModelC& model, const ConfigContainerC& configs)
{
    const int setoutType = configs.GetActiveSetoutType();
    const auto design = GetSelectedDesign(configs);
    if (!design) {
        return false;
    }
    const RoadStringlineC& centreline = *design->m_pCentreline;
    const GMP::Point3DC point = model.GetPt3D(MVI_ActPnt);
    // Distance along the centreline of the chainage to stake. It stays invalid when none is
    // defined or it cannot be placed on the centreline; there is then no difference to show and no
    // skewed offset.
    RCL::DoubleC reference;
    RCL::ChainageC definedChainage = model.GetChainage(MVI_DefSta);
    if (definedChainage.IsValid() && GetChainageAlongCentreline(definedChainage)) {
        centreline.GetDistance(definedChainage, reference);
    }
    auto projection = ProjectOnCentreline(point, centreline, reference);

    // Both also beyond an end and in a gap: they lead the user to the road.
    const RCL::DoubleC direction = projection->GetDirection(RCL::ALN_Horizontal);
    const GMP::LineC offsetLine =
        MakeLine(projection->GetPoint(0), GetOffsetDirection(reference, setoutType, direction));
    model.SetDouble(MVI_ActTngCtl, ToSurveyAngle(direction));
    model.SetLine(MVI_ActOffLineCtl, offsetLine);
    RCL::DoubleC distance = projection->GetDistance2D();
    RCL::ChainageC chainage;
    centreline.GetChainage(chainage, distance);
    HandleChainageChange(chainage, distance, projection);
    CutBesidePoint(*design, offsetLine, chainage, projection);
    if (projection->GetPoint(0).IsEmpty()) {
        // Beyond an end or in a gap there is no design.
        chainage.Reset();
        // Written as invalid below, and the empty line clears the sections. Tangent and offset
        // line are already in the model and stay there.
        distance.Reset();
        CutDesign(model, *design, configs, {}, chainage, nullptr);
    }

    InfoT info;
    m_infos.GetItem(0, info);
    model.SetChainage(MVI_ActSta, chainage);
    // Positive while the defined place is still ahead: 250.00 - 243.50 = 6.50.
    model.SetDouble(MVI_DelSta, reference - distance);
    WriteCentreline(model, centreline, *projection, info, distance);
    const RCL::DoubleC aboveCentreline = point.GetZ() - projection->GetPoint(0).GetZ();
    model.SetDouble(MVI_ActVosPntCtl, aboveCentreline);
    model.SetDouble(MVI_ActVosPntCtlCF, aboveCentreline);
    WriteNearestTangentHeight(model, centreline, *projection, info, point.GetZ());

    HandleProjToCtlResult(projection);
    if (design->m_wizard.IsCalcProjToSecondLine()) {
        ProjectPointToSecondLine(point);
    }
    // Without a point there is nothing to tell the user, so just the shifts are cleared.
    if (point.IsEmpty()) {
        model.InitValue(MVI_ShiftHorz);
        model.InitValue(MVI_ShiftVert);
    } else {
        HandleCutLayerResult();
        // The vertical shift stored here is read again when the point is dropped on the terrain
        // model.
        HandleShiftResult(CalcShifts(chainage));
    }
    return true;
}

// Writes both shifts to the model and returns whether both are valid; false makes
// HandleShiftResult warn. With no shift applied both are 0.0, a valid result and not a failure.
bool SetoutMethodI::CalcShifts(const RCL::ChainageC& measured) const
{
    SetoutModelC* const model = GetSetoutModel();
    const ObjectWizardModelC* const wizard = ConfigContainerC::Instance()->GetActiveObjectWizardModel();
    if (model == nullptr || wizard == nullptr) {
        return false;
    }
    RCL::DoubleC horizontal, vertical;
    RCL::ChainageC chainage = measured;
    if (!wizard->IsApplyShiftHoriz() && !wizard->IsApplyShiftVert()) {
        horizontal = vertical = 0.0;
    } else if (GetChainageAlongCentreline(chainage)) {
        const auto calculate = [&](bool apply, RCL::ChainageC begin, RCL::ChainageC end, bool isHorizontal) {
            RCL::DoubleC shift;
            // The ends of the range matter just for a shift that is applied. If one of them cannot
            // be placed on the centreline, the shift stays invalid.
            if (!apply || (GetChainageAlongCentreline(begin) && GetChainageAlongCentreline(end))) {
                CalcShiftedLine(chainage, begin, end, shift, isHorizontal);
            }
            return shift;
        };
        horizontal = calculate(wizard->IsApplyShiftHoriz(), wizard->GetChainageBeginHoriz(),
                               wizard->GetChainageEndHoriz(), true);
        vertical =
            calculate(wizard->IsApplyShiftVert(), wizard->GetChainageBeginVert(), wizard->GetChainageEndVert(), false);
    }
    model->SetDouble(MVI_ShiftHorz, horizontal);
    model->SetDouble(MVI_ShiftVert, vertical);
    return horizontal.IsValid() && vertical.IsValid();
}

// Takes settings and design from the running setout but writes to the given model. Without a
// design, the model still gets the coordinates of the point.
void SetoutMethodI::CalculateBasicPointResults(const GMP::Point3DC& point, SetoutModelC* model)
{
    if (!VERIFY(model != nullptr)) {
        return;
    }
    model->SetPt3D(MVI_BasPnt, point);
    model->SetDouble(MVI_ActEst, point.GetX());
    model->SetDouble(MVI_ActNor, point.GetY());
    model->SetDouble(MVI_ActHgt, point.GetZ());
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    const auto design = GetSelectedDesign(configs);
    if (!design) {
        return;
    }
    const RoadStringlineC& centreline = *design->m_pCentreline;

    // Its own collection, so that m_infos keeps what belongs to the last measured point.
    InfosT infos;
    const auto projection = ProjectOnLine(centreline, point, infos);
    InfoT info;
    infos.GetItem(0, info);
    RCL::ChainageC chainage;
    centreline.GetChainage(chainage, projection->GetDistance2D());
    model->SetChainage(MVI_ActSta, chainage);
    WriteCentreline(*model, centreline, *projection, info, projection->GetDistance2D());
    model->SetDouble(MVI_ActVosPntCtl, projection->GetOffset(1));
    model->SetDouble(MVI_ActVosPntCtlCF, projection->GetOffset(1));
    CalculateAdditionalCLResults(projection->GetPoint(0), model);

    const RCL::DoubleC direction = projection->GetDirection(RCL::ALN_Horizontal);
    const GMP::LineC offsetLine = MakeLine(projection->GetPoint(0), ToTheRight(direction));
    model->SetDouble(MVI_ActTngCtl, ToSurveyAngle(direction));
    model->SetLine(MVI_ActOffLineCtl, offsetLine);
    // This model shows one layer, so sections from an earlier use are dropped.
    model->GetSectionCollection()->Clear();
    design->m_pLayer->CutLayer(offsetLine, chainage, *GetSection(*model->GetSectionCollection(), 0));

    GMP::Point3DC designPoint = projection->GetPoint(0);
    if (const auto workingLine = design->m_wizard.GetSelectedLine(ObjectWizardModelC::LINE_Mid);
        !workingLine.IsNull()) {
        // When the working line is the centreline, its projection is reused. Otherwise infos is
        // filled anew, which does no harm as the centreline's entry has been used by now.
        const auto onLine = workingLine.Get() == &centreline ? projection : ProjectOnLine(*workingLine, point, infos);
        model->SetDouble(MVI_StlActHosPntRef, onLine->GetOffset(0));
        model->SetDouble(MVI_StlActVosPntRef, onLine->GetOffset(1));
        model->SetDouble(MVI_StlActVosPntRefCF, onLine->GetOffset(1));
        designPoint = onLine->GetPoint(0);
    }
    model->SetDouble(MVI_DesEst, designPoint.GetX());
    model->SetDouble(MVI_DesNor, designPoint.GetY());
    model->SetDouble(MVI_DesHgt, designPoint.GetZ());
    // Last, because a switched-on terrain model replaces the MVI_DesHgt written just before,
    // unless a height has been typed.
    CalculateBasicDtmHeights(point, *model, configs);
}

}  // namespace WP
