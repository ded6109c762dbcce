#include "API_Assert.h"
#include "GMAT_Constants.h"
#include "GUI_Format.h"
#include "RCL_PolarPoint.h"
#include "WPT_MsgDef.h"
#include "WPT_SelectedTunnel.h"
#include "WPT_TunnelSetoutMethod.h"
#include "WP_RoadBusinessConfig.h"
#include "WP_SetoutItem.h"
#include "WP_Tokens.h"
#include "WP_TunnelCalc.h"

#include <cmath>

// The point that the user wants to find on the profile.

namespace WPT {

using namespace WP;

int TunnelSetoutMethodI::CalculateDefinedPoint(bool dropCaches)
{
    const auto tunnel = GetSelectedTunnel();
    if (!tunnel) {
        return ST_NoPoint;
    }
    TunnelSetoutModelC& model = tunnel->m_model;
    if (dropCaches) {
        tunnel->m_pLayer->InvalidatePolyline3DInfo();
        InvalidatePolyline3DInfo();
    }
    const RCL::ChainageC chainage = model.GetChainage(MVI_DefSta);
    RCL::DoubleC distance;
    if (!tunnel->m_pCentreline->GetDistance(chainage, distance)) {
        return ST_NoPoint;
    }
    auto axis = GetAxisPoint(*tunnel->m_pCentreline, distance);
    if (axis.IsNull()) {
        return ST_NoPoint;
    }
    RCL::DoubleC direction = axis->GetDirection(RCL::ALN_Horizontal);
    model.SetDouble(MVI_DefTngCtl, direction);

    GMP::LineC toTheRight;
    constexpr double length = 1000.0;
    if (toTheRight.Create(axis->GetPoint(), direction.GetDbl() - GMAT::PI / 2, length) != S_OK) {
        return ST_Failed;
    }
    const SectionT section = model.GetDefinedSection();
    const SectionT scaled = model.GetDefinedScaledSection();
    if (VERIFY(!section.IsNull() && !scaled.IsNull())) {
        tunnel->m_pLayer->CutDefinedProfile(toTheRight, chainage, *section, *scaled);
    }
    const int setoutType = tunnel->m_iSetoutType;
    const bool isScan = setoutType == SO_ScanProfile;
    if (isScan || setoutType == SO_Tunnel554) {
        model.SetBool(MVI_ApplyDefOff, true);
    }
    const bool isOnProfile = setoutType == SO_StakeFace || setoutType == SO_StakeProfile ||
                             (isScan && model.GetLong(MVI_DefProfilePntType) == DEF_OnElement);
    if (isOnProfile && CalcDefinedOffsets(chainage, tunnel->GetDefinedProfile(), isScan) != ST_Done) {
        model.SetDouble(MVI_DefOff, 0.0);
        model.SetDouble(MVI_DefHgtDif, 0.0);
    }

    const bool isPerpendicular = tunnel->m_iProfileType == RoadBusinessConfig::TP_Perpendicular;
    RCL::DoubleC correction;
    if (isPerpendicular && ConvertHgtDiffPerpToDistAlong(chainage, model.GetDouble(MVI_DefHgtDif), correction)) {
        axis = tunnel->m_pCentreline->ComputePoint(distance + correction);  // at a portal also beyond it
        if (axis.IsNull()) {
            return ST_NoPoint;
        }
        direction = axis->GetDirection(RCL::ALN_Horizontal);
        model.SetDouble(MVI_DefTngCtl, direction);
    }
    if (!CalcShifts(chainage)) {
        HandleShiftResult(false);
        return ST_NoPoint;
    }
    const GMP::Point3DC onAxis = axis->GetPoint();
    const GMP::Point3DC place =
        RCL::OffsetPoint(onAxis, direction, 0.0, model.GetDouble(MVI_ShiftHorz) + model.GetDouble(MVI_DefOff));
    RCL::DoubleC height = model.GetDouble(MVI_ShiftVert) + model.GetDouble(MVI_DefHgtDif);
    if (isPerpendicular) {
        const RCL::DoubleC inSection = height;
        VERIFY(ConvertHgtDiffPerpToHgtDiffVertical(chainage, inSection, height));
    }
    model.SetDouble(MVI_DefEst, place.GetX());
    model.SetDouble(MVI_DefNor, place.GetY());
    model.SetDouble(MVI_DefHgt, height + onAxis.GetZ());
    if (tunnel->IsJumboGuided()) {
        GuideJumbo(*tunnel);
    }
    for (const int id : {MVI_DefEst, MVI_DefNor, MVI_DefHgt}) {
        model.GetSubject()->Notify(id, 0);
    }
    return ST_Done;
}

void TunnelSetoutMethodI::GuideJumbo(const SelectedTunnelT& tunnel)
{
    SetoutModelC& model = tunnel.m_model;
    model.InitValue(MVI_JumboHosPntCtl);
    GMP::Point3DC point;
    if (!CalcJumboGuidancePoint(point)) {
        return;
    }
    model.SetDouble(MVI_DefEst, point.GetX());
    model.SetDouble(MVI_DefNor, point.GetY());
    model.SetDouble(MVI_DefHgt, point.GetZ());
    InfosT infos;
    model.SetDouble(MVI_JumboHosPntCtl, ProjectOnLine(*tunnel.m_pCentreline, point, infos)->GetOffset(0));
}

bool TunnelSetoutMethodI::CalcJumboGuidancePoint(GMP::Point3DC& point) const
{
    const auto tunnel = GetSelectedTunnel();
    if (!tunnel) {
        return false;
    }
    const SetoutModelC& model = tunnel->m_model;
    RCL::DoubleC jumbo, measured;
    if (!tunnel->m_pCentreline->GetDistance(model.GetChainage(MVI_JumboSta), jumbo) ||
        !tunnel->m_pCentreline->GetDistance(model.GetChainage(MVI_ActSta), measured)) {
        return false;
    }
    const GMP::Point3DC rig = model.GetPt3D(MVI_ActPnt);
    const GMP::Point3DC defined(model.GetDouble(MVI_DefEst).GetDbl(), model.GetDouble(MVI_DefNor).GetDbl(),
                                model.GetDouble(MVI_DefHgt).GetDbl());
    const bool isKnown = !rig.IsEmpty() && !GMP::IsNAN(rig.GetZ()) && !defined.IsEmpty() && !GMP::IsNAN(defined.GetZ());
    RCL::DoubleC direction = model.GetDouble(MVI_DefTngCtl);
    if (!isKnown || !VERIFY(direction.IsValid())) {
        return false;
    }
    if (measured < jumbo) {
        direction += GMAT::PI;
    }
    const RCL::DoubleC reach = GMP::PlanDistance(defined, rig);
    double rise = 0.0;
    if (model.GetBool(MVI_ApplyDefOff)) {
        direction -= model.GetDouble(MVI_JumboHzAngCorr);
        const RCL::DoubleC steepness = model.GetDouble(MVI_JumboVtAngCorr);
        if (steepness.Abs() < GMAT::PI / 2) {
            rise = std::tan(steepness.GetDbl()) * reach.GetDbl();
        }
    }
    point = RCL::PolarPoint(defined, direction, reach, rise);
    return !point.IsEmpty();
}

int TunnelSetoutMethodI::CalcDefinedOffsets(RCL::ChainageC chainage, const SectionT& section, bool silent)
{
    const auto tunnel = GetSelectedTunnel();
    if (!tunnel || !VERIFY(!section.IsNull() && !section->IsEmpty() && chainage.IsValid())) {
        return ST_Failed;
    }
    SetoutModelC& model = tunnel->m_model;
    const RCL::DoubleC offset = model.GetDouble(MVI_DefProfileOffset);
    const RCL::DoubleC beside = offset.IsValid() ? offset : 0.0;
    TunnelCalcC calculator(section, model.GetDouble(MVI_DefProfileRot));
    double x = 0.0, y = 0.0;
    int status = ST_Done;
    switch (model.GetLong(MVI_DefProfilePntType)) {
        case DEF_AlongProfile:
            status = calculator.CalcPointAtDistance(model.GetDouble(MVI_DefDistAlongProfile), beside, x, y);
            break;
        case DEF_OnElement:
            status = calculator.CalcPointAtElement(static_cast<unsigned>(model.GetLong(MVI_DefTunnelElement) - 1),
                                                   model.GetDouble(MVI_DefPercentAlongElement).GetDbl() * 100.0,
                                                   beside.GetDbl(), x, y);
            break;
        case DEF_FromTop:
            status = calculator.CalcPointAtDistanceFromTop(model.GetDouble(MVI_DefDistFromTop), beside, x, y);
            break;
        default:
            return ST_Done;
    }
    if (status == ST_Done) {
        model.SetDouble(MVI_DefOff, x);
        model.SetDouble(MVI_DefHgtDif, y);
    }
    if (!silent) {
        m_bReport = true;
        ReportDefinitionStatus(status, section);
    }
    return status;
}

bool TunnelSetoutMethodI::ReportDefinitionStatus(int status, const SectionT& section)
{
    if (status == ST_Done || IsIgnoreMessages()) {
        return status == ST_Done;
    }
    SetoutModelC* const model = GetSetoutModel();
    if (!VERIFY(model != nullptr)) {
        return false;
    }
    const auto outline = section.IsNull() ? GMP::RefCountPtrC<GMP::PolycurveC>() : section->GetOutline();
    const auto show = [](int message, const StringC& first = {}, const StringC& second = {}) {
        MsgDefC::Show(MsgDefC(message, TEXTS, first, second));
    };
    const auto correct = [model](int id, const RCL::DoubleC& value) {
        model->SetDouble(id, value);
        model->GetSubject()->Notify(id, 0);
    };
    StringC text;
    switch (status) {
        case TunnelLayerC::CE_NoProfile:
        case TunnelLayerC::CE_NoChainage:
        case TunnelLayerC::CE_NoReferenceHeight:
        case TunnelCalcC::TR_NoElement:
        case TunnelCalcC::TR_NoProfile:
            show(7010);
            break;
        case TunnelCalcC::TR_BeyondProfile: {
            const bool isBeyondEnd = !outline.IsNull() && model->GetDouble(MVI_DefDistAlongProfile) > 0.0;
            const double nearest = isBeyondEnd ? outline->GetLength() : 0.0;
            show(7012, GUI::FormatValue(nearest));
            correct(MVI_DefDistAlongProfile, nearest);
            break;
        }
        case TunnelCalcC::TR_ElementOutOfRange: {
            const int count = outline.IsNull() ? 0 : static_cast<int>(outline->GetSegmentCount());
            text.Format("%d", count);
            show(7009, "1", text);
            model->SetLong(MVI_DefTunnelElement, count);
            model->GetSubject()->Notify(MVI_DefTunnelElement, 0);
            break;
        }
        case TunnelLayerC::CE_DifferentElements:
            show(7011);
            break;
        case TunnelCalcC::TR_NoTop:
            show(7017);
            break;
        case TunnelCalcC::TR_BeyondBottom: {
            double limit = 0.0;
            if (!outline.IsNull()) {
                TunnelCalcC calculator(section, model->GetDouble(MVI_DefProfileRot));
                VERIFY(calculator.IsDistanceFromTopOutOfRange(model->GetDouble(MVI_DefDistFromTop).GetDbl(), limit));
            }
            show(7018);
            correct(MVI_DefDistFromTop, limit);
            break;
        }
        default:
            break;
    }
    return false;
}

}  // namespace WPT
