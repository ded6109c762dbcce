/*
 * Turns a chainage, or one point of a job, into the point to stake beside a line, and writes how
 * far a measured point lies from it. While m_singlePoint is set, its offset stands in for that of
 * the line. CalculateDefinedPoint and CalculateSpecificResults both drop a single point that no
 * longer fits before they compute. Both then take a place from SectionMethodC, pass it through
 * Replace and GetOffsetToStake, and write the outcome to the setout model.
 */
#include "RDT_LineMethod.h"

#include "API_Assert.h"
#include "RDT_InfoPages.h"
#include "RDT_StakeModel.h"
#include "WP_ConfigContainer.h"
#include "WP_DefinedChainage.h"
#include "WP_InfoPageConfig.h"

namespace RDT {

using namespace WP;

LineMethodC::LineMethodC(int setoutType)
{
    // A check type gets its own page and model name and returns early, so it has no extra menu.
    if (IsCheckType(setoutType)) {
        SetInfoPageConfig(MakeCheckLineInfoPage());
        VERIFY(SetModel(new StakeModelC("Check Stringline")));
        return;
    }
    SetInfoPageConfig(MakeStakeInfoPage(setoutType, L_WP_LIST_INFO_STAKE_CHO_TOK));
    SetExtraMenuConfig(MakeStakeMenu(setoutType));
    VERIFY(SetModel(new StakeModelC("Stake Stringline")));
}

void LineMethodC::Init()
{
    m_singlePoint.reset();
    SectionMethodC::Init();
}

void LineMethodC::Deactivate()
{
    // Must come before the base class deactivates: the chainage from before the single point is
    // handed back here.
    if (m_singlePoint) {
        EndSinglePoint();
    }
    SectionMethodC::Deactivate();
}

void LineMethodC::LeaveSinglePoint()
{
    const SetoutModelC& model = *GetSetoutModel();
    const RCL::ChainageC chainage = model.GetChainage(MVI_DefSta);
    // The single point lasts while line, chainage value and scope all match. The scope counts
    // because equal values may stand in different scopes.
    if (m_singlePoint && !(GetLine()->GetUniqueId() == m_singlePoint->m_uLine &&
                           chainage.GetDbl() == m_singlePoint->m_chainage.GetDbl() &&
                           chainage.GetScopeId() == m_singlePoint->m_chainage.GetScopeId())) {
        EndSinglePoint();
        RestoreSettingsExitStakePoint();
    }
}

/// Its chainage was never the task's: where no other one was chosen since, the one before counts again.
void LineMethodC::EndSinglePoint()
{
    // Needs m_singlePoint to be set. It is emptied first, so nothing called from here on still
    // finds a single point.
    const SinglePointT point = *std::exchange(m_singlePoint, std::nullopt);
    DefinedChainageC(*GetSetoutModel(), *this).Replace(point.m_chainage, point.m_before);
}

LineMethodC::PlaceT LineMethodC::Replace(const PlaceT& line) const
{
    // The height stays that of the line, even for a single point.
    return m_singlePoint ? PlaceT{m_singlePoint->m_offset, line.m_height} : line;
}

/// An offset to both sides counts away from the road.
RCL::DoubleC LineMethodC::GetOffsetToStake(const PlaceT& line) const
{
    SetoutModelC& model = *GetSetoutModel();
    const RCL::DoubleC offset = model.GetDouble(MVI_DefOff);
    if (!model.GetBool(MVI_ApplyDefOff) || !model.GetBool(MVI_ApplyTogHos)) {
        return line.m_offset + offset;
    }
    // With an offset of 0.5, a line at 3.5 gives 4.0 and one at -3.5 gives -4.0; without both
    // flags the latter would give -3.0. The side is kept in the model, where
    // CalculateSpecificResults notices a change.
    const bool isRight = IsOnTheRight(line);
    model.SetBool(MVI_RefSideRht, isRight);
    return isRight ? line.m_offset + offset : line.m_offset - offset;
}

int LineMethodC::CalculateDefinedPoint(bool dropCaches)
{
    SetoutModelC& model = *GetSetoutModel();
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    const auto line = GetLine();
    if (!VERIFY(!line.IsNull())) {
        return DP_Failed;
    }
    if (dropCaches) {
        line->InvalidatePolyline3DInfo();
        InvalidatePolyline3DInfo();
    }
    LeaveSinglePoint();
    int answer = DP_Done;
    const auto station = FindDefinedStation(answer);
    if (!station) {
        ClearDefinedPoint();
        return answer;
    }
    const PlaceT place = Replace(GetPlaceAt(*station));
    if (!place.m_offset.IsValid()) {
        ClearDefinedPoint();
        // An undefined shift also makes the offset undefined, so it is told apart here from a line
        // that is not met.
        if (!model.GetDouble(MVI_ShiftHorz).IsValid()) {
            return DP_Done;  // the user has been told
        }
        model.SetStr(MVI_ErrNam, line->GetName());
        return DP_NoNode;
    }
    const GMP::Point3DC point = GetPoint(*station, GetOffsetToStake(place));
    const RCL::DoubleC height = GetHeightInsteadOfDesign(point, configs).value_or(place.m_height);
    SetDefinedPoint(point, height + model.GetDouble(MVI_DefHgtDif));
    return DP_Done;
}

int LineMethodC::SetDefChainageToDefCoords()
{
    constexpr int notBeside = 12;
    SetoutModelC& model = *GetSetoutModel();
    const auto foot = FindFoot({model.GetDouble(MVI_DefEst).GetDbl(), model.GetDouble(MVI_DefNor).GetDbl(), 0.0});
    RCL::ChainageC chainage;
    if (foot->GetExtStatus(0, RCL::ALN_Horizontal) != RCL::EXT_None ||
        !GetCentreline()->GetChainage(chainage, foot->GetDistance2D())) {
        return notBeside;
    }
    // When one single point follows another, m_before is carried over. After chainage 100, points
    // at 120 and then 140 still lead back to 100, not to 120.
    m_singlePoint = {chainage, foot->GetOffset(0), GetLine()->GetUniqueId(),
                     m_singlePoint ? m_singlePoint->m_before : model.GetChainage(MVI_DefSta)};
    DefinedChainageC(model, *this).PutBeside(chainage);
    // The offsets belong to the line.
    if (model.GetBool(MVI_ApplyDefOff)) {
        model.SetBool(MVI_ApplyDefOff, false);
        model.GetSubject()->Notify(MVI_ApplyDefOff, 0);
    }
    return DP_Done;
}

void LineMethodC::CalculateSpecificResults()
{
    LeaveSinglePoint();
    SetoutModelC& model = *GetSetoutModel();
    const PlaceT line = GetMeasuredPlace();
    const RCL::DoubleC above = model.GetDouble(MVI_ActHgt) - line.m_height;
    model.SetDouble(MVI_DesOffShf, line.m_offset);
    model.SetDouble(MVI_StlActHosPntRef, model.GetDouble(MVI_ActHosPntCtl) - line.m_offset);
    model.SetDouble(MVI_StlActVosPntRef, above);
    model.SetDouble(MVI_StlActVosPntRefCF, above);
    const RCL::DoubleC typed = GetManualHeight(*ConfigContainerC::Instance());
    // Read before GetOffsetToStake, which may overwrite the flag.
    const bool wasRight = model.GetBool(MVI_RefSideRht);
    WriteStakeResults(GetOffsetToStake(Replace(line)), typed.IsValid() ? typed : line.m_height,
                      model.GetDouble(MVI_DefHgtDif));
    if (model.GetBool(MVI_RefSideRht) != wasRight && model.GetChainage(MVI_DefSta).IsValid()) {
        CalculateDefinedPoint(false);  // the peg changes the side with the user
    }
}

}  // namespace RDT
