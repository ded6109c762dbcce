/*
 * Keeps the fields of a road task as keyed values in a generic result record and turns them into
 * the types the task uses. A chainage is split into a value and a scope, and for the plot chainage
 * and DefSta a flag beside them tells whether they count. Selected lines are stored as bare
 * numbers under a key found by their role, with 0 for no line.
 */
#include "WP_DbRoadTaskAccessor.h"

#include "API_Assert.h"

namespace WP {

namespace {

// The role is the index, so the order must follow LineRoleT from LINE_Mid to LINE_Centre. The keys
// name stored values: a changed key no longer finds what older records hold.
constexpr const char* s_lines[] = {
    "_SelectLineMid", "_SelectLine2nd", "_LineLftSlope", "_LineRgtSlope", "_LineLftXSlope",
    "_LineRgtXSlope", "_LineLftCrown",  "_LineMidCrown", "_LineRgtCrown", "_Centreline",
};

}  // namespace

DbRoadTaskAccessorC::DbRoadTaskAccessorC(ODM::DbGenericResultC* fields) : DbGenericResultAccessorC(fields)
{
    if (fields != nullptr) {
        Trace("DbRoadTaskAccessorC::DbRoadTaskAccessorC()\n");
    }
}

void DbRoadTaskAccessorC::InitDefaults()
{
    SetTaskName(StringC());
    SetShiftHoriz(SHF_Constant);
    SetShiftVert(SHF_Constant);
    SetCalcProjToSecondLine(false);
    SetRefHingeLine(RHL_Left);
    SetExpandEndSlope(false);
    SetApplyAdvancedSlope(false);
    SetSlopeMethod(SlopeMethodT(0));
    for (const char* key :
         {"_RailOvBattCut", "_RailOvGrndCut", "_RailOvBattFill", "_RailOvGrndFill", "_RefOffset", "_TravellerHeight"}) {
        WriteLength(key, 0.0);
    }
    SetBeforeAfterHoriz(BA_None);
    SetApplyShiftHoriz(false);
    SetApplyShiftVert(false);
    SetChainageBeginHoriz(0.0);
    SetChainageBeginVert(0.0);
    SetChainageEndHoriz(0.0);
    SetChainageEndVert(0.0);
    for (const char* key : {"_ShiftBeginHorz", "_ShiftBeginVert", "_ShiftEndHorz", "_ShiftEndVert"}) {
        WriteLength(key, 0.0);
    }
    SetBeforeAfterVert(BA_None);
    SetSelectedLayer(0);
    for (const char* key : s_lines) {
        // Unsigned, as GetSelectedLine reads it back.
        SetValue(key, 0U);
    }
    SetManualSlopeDirection(SlopeDirectionT(0));
    SetManualSlopeCutRatio(TWO_TO_ONE);
    SetManualSlopeFillRatio(TWO_TO_ONE);
    SetApplyHingeOffsets(false);
    SetManualSlopeHingeType(SLH_Height);
    SetManualSlopeHingeOffset(0.0);
    SetManualSlopeHingeHeight(0.0);
    SetManualSlopeHingeHeightDiff(0.0);
    SetManualSlopeHingeDtmLayer(0);
}

// A value that can't make a valid chainage is reset, so that no half-read scope is left with it.
void DbRoadTaskAccessorC::ReadChainage(const char* key, const char* scopeKey, RCL::ChainageC& chainage) const
{
    chainage =
        RCL::ChainageC(Read<double>(key, GMP::UNDEFINED), Read<unsigned short>(scopeKey, RCL::ChainageC::NO_SCOPE));
    if (!chainage.IsValid()) {
        chainage.Reset();
    }
}

void DbRoadTaskAccessorC::WriteChainage(const char* key, const char* scopeKey, const RCL::ChainageC& chainage)
{
    WriteLength(key, chainage.GetDbl());
    SetValue(scopeKey, chainage.GetScopeId());
}

RCL::ChainageC DbRoadTaskAccessorC::ReadChainageIfValid(const char* key, const char* scopeKey,
                                                        const char* validKey) const
{
    RCL::ChainageC chainage;
    if (Read<bool>(validKey)) {
        ReadChainage(key, scopeKey, chainage);
    }
    return chainage;
}

RCL::ChainageC DbRoadTaskAccessorC::GetPlotChainage() const
{
    return ReadChainageIfValid("_DefPlotSta", "_DefPlotStaSpeId", "_DefPlotStaValid");
}

void DbRoadTaskAccessorC::SetPlotChainage(const RCL::ChainageC& chainage)
{
    // The value and scope are written even if the chainage is invalid; the flag then keeps
    // ReadChainageIfValid from reading them.
    WriteChainage("_DefPlotSta", "_DefPlotStaSpeId", chainage);
    SetValue("_DefPlotStaValid", chainage.IsValid());
}

RCL::ChainageC DbRoadTaskAccessorC::GetDefSta() const
{
    return ReadChainageIfValid("_DefSta", "_DefStaScopeId", "_DefStaValid");
}

void DbRoadTaskAccessorC::SetDefSta(const RCL::ChainageC& chainage)
{
    WriteChainage("_DefSta", "_DefStaScopeId", chainage);
    SetValue("_DefStaValid", chainage.IsValid());
}

ElementIdentityC DbRoadTaskAccessorC::GetSelectedLine(LineRoleT role) const
{
    if (!VERIFY(role >= LINE_Mid && role <= LINE_Centre)) {
        return {};
    }
    // The number alone is stored, so the line is taken as one of the road job. A caller must write
    // 0 for a line from elsewhere, as WriteTask does.
    return {Read<unsigned>(s_lines[role]), SD_RoadJob, nullptr};
}

void DbRoadTaskAccessorC::SetSelectedLine(unsigned uniqueId, LineRoleT role)
{
    if (VERIFY(role >= LINE_Mid && role <= LINE_Centre)) {
        SetValue(s_lines[role], uniqueId);
    }
}

}  // namespace WP
