/*
 * Finds where a line of the design lies across the road, at the measured point or at a defined
 * chainage, and writes the point to stake. Offsets count from the centreline and already hold the
 * shifts. For a defined chainage, FindDefinedStation comes first: it has the shifts worked out
 * that GetPlaceAt then adds. Derived classes choose the line through GetLineRole, turn the place
 * into an offset and height, and pass these to SetDefinedPoint or WriteStakeResults. Values are
 * exchanged through the setout model, and undefined numbers mark what could not be found.
 */
#include "RDT_SectionMethod.h"

#include "API_Assert.h"
#include "GMAT_Constants.h"
#include "MAT_Angle.h"
#include "RCL_PolarPoint.h"
#include "WP_ConfigContainer.h"
#include "WP_RoadLayer.h"
#include "WP_SetoutModel.h"

namespace RDT {

using namespace WP;

namespace {

// Length of the line that GetPlaceAt lays across the road from the centreline.
constexpr double ACROSS_LENGTH = 1000.0;

const ObjectWizardModelC& GetWizard()
{
    return *ConfigContainerC::Instance()->GetActiveObjectWizardModel();
}

}  // namespace

GMP::RefCountPtrC<RoadStringlineC> SectionMethodC::GetCentreline()
{
    const auto layer = GetWizard().GetSelectedLayer();
    return layer.IsNull() ? GMP::RefCountPtrC<RoadStringlineC>() : layer->GetCentreline().Cast<RoadStringlineC>();
}

// Falls back to the centreline when no line is selected for the role, so the result is null only
// if both are missing.
GMP::RefCountPtrC<RoadStringlineC> SectionMethodC::GetLine() const
{
    const auto line = GetWizard().GetSelectedLine(GetLineRole(GetWizard())).Cast<RoadStringlineC>();
    return line.IsNull() ? GetCentreline() : line;
}

GMP::RefCountPtrC<RCL::Project3DResultC> SectionMethodC::FindFoot(const GMP::Point3DC& point)
{
    const auto centreline = GetCentreline();
    InfosT infos;
    // Without a centreline an empty result is returned instead of null, as callers dereference it
    // at once.
    return centreline.IsNull() ? GMP::RefCountPtrC<RCL::Project3DResultC>(new RCL::Project3DResultC)
                               : ProjectOnLine(*centreline, point, infos);
}

// An undefined shift makes the sum undefined, so callers that find no offset must also look at the
// shift.
SectionMethodC::PlaceT SectionMethodC::Shift(const PlaceT& place) const
{
    const SetoutModelC& model = *GetSetoutModel();
    return {place.m_offset + model.GetDouble(MVI_ShiftHorz), place.m_height + model.GetDouble(MVI_ShiftVert)};
}

SectionMethodC::PlaceT SectionMethodC::GetMeasuredPlace() const
{
    const SetoutModelC& model = *GetSetoutModel();
    const auto line = GetLine();
    const auto centreline = GetCentreline();
    if (line.IsNull()) {
        return {};
    }
    // The centreline has offset 0 by definition and needs no cut; its height was already found for
    // the measured point.
    if (line == centreline) {
        // Its extensions count when the user has accepted them.
        return model.GetChainage(MVI_ActSta).IsValid() ? Shift({0.0, model.GetDouble(MVI_ActHgtCtl)}) : PlaceT();
    }
    GMP::RefCountPtrC<RCL::SectionNodeC> node;
    line->CutStringline(model.GetLine(MVI_ActOffLineCtl), node, true, centreline.Get());
    // Asked twice, without and with height: a line met in plan but lacking a height there still
    // yields its offset.
    const auto isMet = [&](bool withHeight) {
        return !HasStringlineCutFailedIncludingExtensions(node, line.Get(), withHeight);
    };
    if (!model.GetChainage(MVI_ActSta).IsValid() || node.IsNull() || !isMet(false)) {
        return {};
    }
    return Shift({node->GetOffset(), isMet(true) ? node->GetHeight() : RCL::DoubleC()});
}

void SectionMethodC::HandleCutLayerResult()
{
    SetoutModelC& model = *GetSetoutModel();
    const auto line = GetLine();
    // The line is named as missing only if the measured point has a chainage and the horizontal
    // shift is defined. Otherwise the offset is undefined for another reason, and the name is
    // cleared.
    const bool isMissing = model.GetChainage(MVI_ActSta).IsValid() && !line.IsNull() && line != GetCentreline() &&
                           !GetMeasuredPlace().m_offset.IsValid() && model.GetDouble(MVI_ShiftHorz).IsValid();
    model.SetStr(MVI_ErrNam, isMissing ? line->GetName() : StringC());
    model.InitValue(MVI_ErrNamLft);
    model.InitValue(MVI_ErrNamRht);
    RoadSetoutMethodI::HandleCutLayerResult();
}

std::optional<SectionMethodC::StationT> SectionMethodC::FindDefinedStation(int& answer)
{
    SetoutModelC& model = *GetSetoutModel();
    const auto centreline = GetCentreline();
    // The answer is set ahead of each test, so that an early return carries the reason for that
    // very step.
    answer = DP_Failed;
    if (!VERIFY(!centreline.IsNull())) {
        return std::nullopt;
    }
    const RCL::ChainageC chainage = model.GetChainage(MVI_DefSta);
    RCL::DoubleC distance;
    answer = DP_NoChainage;
    if (!centreline->GetDistance(chainage, distance)) {
        return std::nullopt;
    }
    const auto place = centreline->ComputePoint(distance);
    answer = DP_NoCentreline;
    // Extensions of the centreline do not count for a defined chainage, unlike for a measured one.
    if (place.IsNull() || place->GetExtStatus(0, RCL::ALN_Horizontal) != RCL::EXT_None) {
        return std::nullopt;
    }
    const double tangent = place->GetDirection(RCL::ALN_Horizontal).GetDbl();
    // An angle of the user's own counts from the line as it comes, so that a right one leads to the right.
    const double angle = model.IsOffsetSkew() ? model.GetDouble(MVI_DefDirOffAng).GetDbl() : GMAT::PI / 2.0;
    // In radians. Without a skew, a tangent of 90 degrees gives 90 - 180 + 90 = 0, a quarter turn
    // to the right; a skew of 60 degrees gives -30 before AdjustAngle.
    double toTheRight = tangent - GMAT::PI + angle;
    if (!MAT::AdjustAngle(toTheRight)) {
        return std::nullopt;
    }
    answer = DP_Done;
    const StationT station{place->GetPoint(), toTheRight};
    model.SetDouble(MVI_DefTngCtl, tangent);
    model.SetDouble(MVI_DefDirOff, toTheRight);
    // The shifts depend on the chainage and must be worked out before MVI_ShiftHorz is read below,
    // and before GetPlaceAt adds them.
    HandleShiftResult(CalcShifts(chainage));
    model.SetPt3D(MVI_DefPntCtl, GetPoint(station, model.GetDouble(MVI_ShiftHorz)));
    return station;
}

SectionMethodC::PlaceT SectionMethodC::GetPlaceAt(const StationT& station) const
{
    const auto line = GetLine();
    const auto centreline = GetCentreline();
    // As at the measured point, the centreline is not cut with itself; its height is that of the
    // station.
    if (line == centreline) {
        return Shift({0.0, station.m_base.GetZ()});
    }
    GMP::LineC across;
    GMP::RefCountPtrC<RCL::SectionNodeC> node;
    if (across.Create(station.m_base, station.m_toTheRight.GetDbl(), ACROSS_LENGTH) == S_OK) {
        line->CutStringline(across, node, false, centreline.Get());
    }
    // If the line across could not be created, node is still null and the place stays undefined.
    return node.IsNull() || HasStringlineCutFailed(node, false) ? PlaceT()
                                                                : Shift({node->GetOffset(), node->GetHeight()});
}

bool SectionMethodC::IsOnTheRight(const PlaceT& line) const
{
    const SetoutModelC& model = *GetSetoutModel();
    // The shift is taken out again to find the side in the design: a line at 3.5 shifted by -4.0
    // lies at -0.5, yet -0.5 + 4.0 = 3.5 keeps it on the right.
    const RCL::DoubleC side = line.m_offset - model.GetDouble(MVI_ShiftHorz);
    const RCL::DoubleC ownSide = model.GetDouble(MVI_ActHosPntCtl) - line.m_offset;
    // Closer to the middle than MIDDLE_OF_ROAD, the side of the measured point relative to the
    // line decides. Zero counts as right.
    return !((side.Abs() < MIDDLE_OF_ROAD ? ownSide : side) < 0.0);
}

GMP::Point3DC SectionMethodC::GetPoint(const StationT& station, const RCL::DoubleC& offset)
{
    // An undefined offset gives an empty point, which SetDefinedPoint passes on as undefined
    // coordinates.
    return offset.IsValid() ? RCL::PolarPoint(station.m_base, station.m_toTheRight, offset, 0.0) : GMP::Point3DC();
}

void SectionMethodC::SetDefinedPoint(const GMP::Point3DC& plan, const RCL::DoubleC& height) const
{
    SetoutModelC& model = *GetSetoutModel();
    model.SetDouble(MVI_DefEst, plan.GetX());
    model.SetDouble(MVI_DefNor, plan.GetY());
    model.SetDouble(MVI_DefHgt, height);
    // Notified after all three are written, so that no observer sees a new easting beside an old
    // northing.
    for (const int item : {MVI_DefEst, MVI_DefNor, MVI_DefHgt}) {
        model.GetSubject()->Notify(item, 0);
    }
}

void SectionMethodC::ClearDefinedPoint() const
{
    SetDefinedPoint({}, {});
}

void SectionMethodC::WriteStakeResults(const RCL::DoubleC& offset, const RCL::DoubleC& height,
                                       const RCL::DoubleC& heightDifference) const
{
    SetoutModelC& model = *GetSetoutModel();
    const GMP::LineC across = model.GetLine(MVI_ActOffLineCtl);
    // Positive where the point to stake is higher than the measured one: 101.0 + 0.2 - 100.5 =
    // 0.7. The heights written below leave the difference of 0.2 out.
    const RCL::DoubleC difference = height + heightDifference - model.GetDouble(MVI_ActHgt);
    model.SetDouble(MVI_StkOff, offset);
    // Positive where the point to stake lies further right: an offset of 4.0 measured at 3.2
    // leaves 0.8.
    model.SetDouble(MVI_DelHosPntStk, offset - model.GetDouble(MVI_ActHosPntCtl));
    model.SetDouble(MVI_DesHgt, height);
    model.SetDouble(MVI_DesHgtStk, height);
    model.SetDouble(MVI_DelVosPntStk, difference);
    model.SetDouble(MVI_BulVt, difference);
    GMP::Point3DC place;
    // The offset is laid off from the start of the measured line across, in its direction. If
    // either is missing, the design coordinates become undefined and no old ones remain.
    if (offset.IsValid() && !across.IsEmpty()) {
        double direction = 0.0;
        RCL::RectToPolar(*across.GetFromPoint(), *across.GetToPoint(), &direction, nullptr, 0.0);
        place = RCL::PolarPoint(*across.GetFromPoint(), direction, offset, 0.0);
    }
    model.SetDouble(MVI_DesEst, place.GetX());
    model.SetDouble(MVI_DesNor, place.GetY());
}

}  // namespace RDT
