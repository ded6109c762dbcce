/*
 * Reads and writes the fields of one stored setout task by key, through GetValue and SetValue of
 * the base class. Getters go through Read, which returns a fallback for an absent field, so a task
 * that lacks some fields can still be read. The key strings are therefore part of the storage
 * format: under a changed key, values stored before read as absent. Enums are written as one byte
 * and lengths with a unit tag. The offsets exist twice, for staking and for checks;
 * m_bOffsetsOfCheck decides which set the shared methods reach, so UseOffsetsOfCheck has to be
 * called before them.
 */
#pragma once

#include "ODM_DbGenericResultAccessor.h"
#include "RCL_Chainage.h"
#include "RCL_Double.h"
#include "WP_ElementIdentity.h"
#include "WP_TaskTypes.h"

#include <optional>
#include <string>

namespace WP {

/// A setout task as a job keeps it: layer, lines, shifts, slopes and where the user stood. What is missing reads as in
/// a new task.
class DbRoadTaskAccessorC : public ODM::DbGenericResultAccessorC {
public:
    explicit DbRoadTaskAccessorC(ODM::DbGenericResultC* fields = nullptr);

    static const char* GetResultType() { return "RoadTask"; }
    void InitDefaults() override;

    // The caller's text is overwritten even when the field is absent, then with a
    // default-constructed StringC.
    void GetTaskName(StringC& text) const { text = Read<StringC>("_TaskName"); }
    void SetTaskName(const StringC& text) { SetValue("_TaskName", text); }
    void GetTaskDescription1(StringC& text) const { text = Read<StringC>("_TaskDescrip1"); }
    void SetTaskDescription1(const StringC& text) { SetValue("_TaskDescrip1", text); }
    void GetTaskDescription2(StringC& text) const { text = Read<StringC>("_TaskDescrip2"); }
    void SetTaskDescription2(const StringC& text) { SetValue("_TaskDescrip2", text); }
    void GetTaskCreator(StringC& text) const { text = Read<StringC>("_TaskCreator"); }
    void SetTaskCreator(const StringC& text) { SetValue("_TaskCreator", text); }
    // Names its fallback, because Read would otherwise return the value 0 for an absent field,
    // whichever enumerator that is.
    ShiftT GetShiftHoriz() const { return Read<ShiftT>("_ShiftHorz", SHF_Constant); }
    void SetShiftHoriz(ShiftT value) { WriteEnum("_ShiftHorz", value); }
    ShiftT GetShiftVert() const { return Read<ShiftT>("_ShiftVert", SHF_Constant); }
    void SetShiftVert(ShiftT value) { WriteEnum("_ShiftVert", value); }
    bool IsCalcProjToSecondLine() const { return Read<bool>("_Proj2ndLine"); }
    void SetCalcProjToSecondLine(bool value) { SetValue("_Proj2ndLine", value); }
    // No fallback is named here, so an absent field gives the enumerator with value 0; a
    // renumbering of the enum would change what such tasks mean.
    RefHingeLineT GetRefHingeLine() const { return Read<RefHingeLineT>("_RefHingeLine"); }
    void SetRefHingeLine(RefHingeLineT value) { WriteEnum("_RefHingeLine", value); }
    bool IsEndSlopeExpanded() const { return Read<bool>("_ExpandEndSlope"); }
    void SetExpandEndSlope(bool value) { SetValue("_ExpandEndSlope", value); }
    bool IsApplyAdvancedSlope() const { return Read<bool>("_ApplyAdvSlope"); }
    void SetApplyAdvancedSlope(bool value) { SetValue("_ApplyAdvSlope", value); }
    /// "None chosen" is one byte without sign in the job.
    SlopeMethodT GetSlopeMethod() const
    {
        // Has to be read as a number first, since 255 needs translating before the cast to the
        // enum. WriteEnum keeps only the low eight bits, so a value of -1 is stored as 255 and
        // would not come back as -1 by a plain cast. An absent field reads as 0 and gives the
        // method with that value, not the result of the 255 branch.
        const auto method = Read<unsigned char>("_SlopeMethod");
        return method == 255 ? SLM_None : static_cast<SlopeMethodT>(method);
    }
    void SetSlopeMethod(SlopeMethodT value) { WriteEnum("_SlopeMethod", value); }
    // An absent length reads as 0.0, which the caller can't tell from a stored zero; the same
    // holds for the other getters that return a plain double.
    double GetRailOverBatterCut() const { return Read<double>("_RailOvBattCut"); }
    void SetRailOverBatterCut(double value) { WriteLength("_RailOvBattCut", value); }
    double GetRailOverGroundCut() const { return Read<double>("_RailOvGrndCut"); }
    void SetRailOverGroundCut(double value) { WriteLength("_RailOvGrndCut", value); }
    double GetRailOverBatterFill() const { return Read<double>("_RailOvBattFill"); }
    void SetRailOverBatterFill(double value) { WriteLength("_RailOvBattFill", value); }
    double GetRailOverGroundFill() const { return Read<double>("_RailOvGrndFill"); }
    void SetRailOverGroundFill(double value) { WriteLength("_RailOvGrndFill", value); }
    double GetRefOffset() const { return Read<double>("_RefOffset"); }
    void SetRefOffset(double value) { WriteLength("_RefOffset", value); }
    double GetTravellerHeight() const { return Read<double>("_TravellerHeight"); }
    void SetTravellerHeight(double value) { WriteLength("_TravellerHeight", value); }
    unsigned GetShiftChainageCL() const { return Read<unsigned>("_ShiftChainClId"); }
    void SetShiftChainageCL(unsigned value) { SetValue("_ShiftChainClId", value); }
    bool IsApplyShiftHoriz() const { return Read<bool>("_ApplyShiftHoriz"); }
    void SetApplyShiftHoriz(bool value) { SetValue("_ApplyShiftHoriz", value); }
    bool IsApplyShiftVert() const { return Read<bool>("_ApplyShiftVert"); }
    void SetApplyShiftVert(bool value) { SetValue("_ApplyShiftVert", value); }
    BeforeAfterT GetBeforeAfterHoriz() const { return Read<BeforeAfterT>("_BeforeAfterHorz"); }
    void SetBeforeAfterHoriz(BeforeAfterT value) { WriteEnum("_BeforeAfterHorz", value); }
    BeforeAfterT GetBeforeAfterVert() const { return Read<BeforeAfterT>("_BeforeAfterVert"); }
    void SetBeforeAfterVert(BeforeAfterT value) { WriteEnum("_BeforeAfterVert", value); }
    void GetChainageBeginHoriz(RCL::ChainageC& chainage) const
    {
        // A chainage takes two fields, one for the value and one for its scope. Getter and setter
        // must name the same pair, or the value would be combined with the scope of another
        // chainage.
        ReadChainage("_ChainageBegHorz", "_ChngBegHzScope", chainage);
    }
    void SetChainageBeginHoriz(const RCL::ChainageC& chainage)
    {
        WriteChainage("_ChainageBegHorz", "_ChngBegHzScope", chainage);
    }
    void GetChainageBeginVert(RCL::ChainageC& chainage) const
    {
        ReadChainage("_ChainageBegVert", "_ChngBegVtScope", chainage);
    }
    void SetChainageBeginVert(const RCL::ChainageC& chainage)
    {
        WriteChainage("_ChainageBegVert", "_ChngBegVtScope", chainage);
    }
    void GetChainageEndHoriz(RCL::ChainageC& chainage) const
    {
        ReadChainage("_ChainageEndHorz", "_ChngEndHzScope", chainage);
    }
    void SetChainageEndHoriz(const RCL::ChainageC& chainage)
    {
        WriteChainage("_ChainageEndHorz", "_ChngEndHzScope", chainage);
    }
    void GetChainageEndVert(RCL::ChainageC& chainage) const
    {
        ReadChainage("_ChainageEndVert", "_ChngEndVtScope", chainage);
    }
    void SetChainageEndVert(const RCL::ChainageC& chainage)
    {
        WriteChainage("_ChainageEndVert", "_ChngEndVtScope", chainage);
    }
    double GetShiftBeginHoriz() const { return Read<double>("_ShiftBeginHorz"); }
    void SetShiftBeginHoriz(double value) { WriteLength("_ShiftBeginHorz", value); }
    double GetShiftBeginVert() const { return Read<double>("_ShiftBeginVert"); }
    void SetShiftBeginVert(double value) { WriteLength("_ShiftBeginVert", value); }
    double GetShiftEndHoriz() const { return Read<double>("_ShiftEndHorz"); }
    void SetShiftEndHoriz(double value) { WriteLength("_ShiftEndHorz", value); }
    double GetShiftEndVert() const { return Read<double>("_ShiftEndVert"); }
    void SetShiftEndVert(double value) { WriteLength("_ShiftEndVert", value); }
    // An absent field gives 0, the same as a stored layer 0.
    unsigned short GetSelectedLayer() const { return Read<unsigned short>("_SelectedLayer"); }
    void SetSelectedLayer(unsigned short value) { SetValue("_SelectedLayer", value); }
    RCL::ChainageC GetPlotChainage() const;
    void SetPlotChainage(const RCL::ChainageC& chainage);
    // Only the presence of the field counts, not its content: a stored false would make this true
    // as well.
    bool IsStaked() const { return HasValue("_DefStaValid"); }  ///< somebody has staked from the task
    RCL::ChainageC GetDefSta() const;
    void SetDefSta(const RCL::ChainageC& chainage);
    RCL::DoubleC GetDefStaInc() const { return Read<RCL::DoubleC>("_DefStaInc"); }
    void SetDefStaInc(const RCL::DoubleC& value) { WriteLength("_DefStaInc", value.GetDbl()); }
    /// Checks have offsets, switches and a typed height of their own, so that they change nothing that is staked. Tells
    /// whose the operations from here to GetOffsetSwitches read and write.
    void UseOffsetsOfCheck(bool areOfCheck) { m_bOffsetsOfCheck = areOfCheck; }
    // Builds the key directly instead of through OffsetKey, so the answer concerns the check's set
    // even while the staking set is selected. The switches stand for the whole set: offsets of a
    // check that were written without them are not noticed here.
    bool HasOffsetsOfCheck() const { return HasValue(GetKeyOfCheck("_OffsetSwitches")); }
    RCL::DoubleC GetDefHosStkRef() const { return Read<RCL::DoubleC>(OffsetKey("_DefHosStkRef")); }
    void SetDefHosStkRef(const RCL::DoubleC& value) { WriteLength(OffsetKey("_DefHosStkRef"), value.GetDbl()); }
    RCL::DoubleC GetDefVosStkRef() const { return Read<RCL::DoubleC>(OffsetKey("_DefVosStkRef")); }
    void SetDefVosStkRef(const RCL::DoubleC& value) { WriteLength(OffsetKey("_DefVosStkRef"), value.GetDbl()); }
    /// False for a task that doesn't tell, nor the next four.
    bool GetUseDefOff(bool& isUsed) const
    {
        // Gives false for an absent field; the return value below lets the caller tell that from a
        // stored false.
        isUsed = Read<bool>(OffsetKey("_UseDefOff"));
        return HasValue(OffsetKey("_UseDefOff"));
    }
    void SetUseDefOff(bool value) { SetValue(OffsetKey("_UseDefOff").c_str(), value); }
    // Unlike GetUseDefOff, this doesn't tell an absent field from a stored false.
    bool IsDefOffToggled() const { return Read<bool>(OffsetKey("_ToggleDefOff")); }
    void SetDefOffToggled(bool value) { SetValue(OffsetKey("_ToggleDefOff").c_str(), value); }
    RCL::DoubleC GetDefOffAngle() const { return Read<RCL::DoubleC>(OffsetKey("_DefOffAngle")); }
    // An angle, so it is written without the length tag that WriteLength would add. The temporary
    // string from OffsetKey lives until the end of the full expression, which keeps c_str() valid
    // during the call.
    void SetDefOffAngle(const RCL::DoubleC& value) { SetValue(OffsetKey("_DefOffAngle").c_str(), value.GetDbl()); }
    RCL::DoubleC GetDefHos2ndLine() const { return Read<RCL::DoubleC>(OffsetKey("_DefHos2ndLine")); }
    void SetDefHos2ndLine(const RCL::DoubleC& value) { WriteLength(OffsetKey("_DefHos2ndLine"), value.GetDbl()); }
    RCL::DoubleC GetDefVos2ndLine() const { return Read<RCL::DoubleC>(OffsetKey("_DefVos2ndLine")); }
    void SetDefVos2ndLine(const RCL::DoubleC& value) { WriteLength(OffsetKey("_DefVos2ndLine"), value.GetDbl()); }
    /// To stake in place of the design's.
    RCL::DoubleC GetManualHeight() const { return Read<RCL::DoubleC>(OffsetKey("_ManualHeight")); }
    void SetManualHeight(const RCL::DoubleC& value) { WriteLength(OffsetKey("_ManualHeight"), value.GetDbl()); }
    /// Bits of the switches of the offsets; none for a task that doesn't tell.
    std::optional<int> GetOffsetSwitches() const
    {
        // A stored 0 means that no bit is set, while nullopt means that the field is absent.
        // Callers that treat both alike lose that difference.
        return HasValue(OffsetKey("_OffsetSwitches")) ? std::optional(Read<int>(OffsetKey("_OffsetSwitches")))
                                                      : std::nullopt;
    }
    // With the check's set selected, this writes the very field that HasOffsetsOfCheck looks for.
    void SetOffsetSwitches(int bits) { SetValue(OffsetKey("_OffsetSwitches").c_str(), bits); }
    /// Of a task that is staked from; 0 without one.
    double GetLastCheck() const { return Read<double>("_LastCheck"); }
    void SetLastCheck(double time) { SetValue("_LastCheck", time); }
    SlopeDirectionT GetManualSlopeDirection() const { return Read<SlopeDirectionT>("_ManSlpDir"); }
    void SetManualSlopeDirection(SlopeDirectionT value) { WriteEnum("_ManSlpDir", value); }
    // The value is an angle in radians and not a quotient: the fallback for 2:1 is about 1.107, or
    // 63.4 degrees, and not 2.0. The setter therefore stores it without a length tag.
    RCL::DoubleC GetManualSlopeCutRatio() const { return Read<RCL::DoubleC>("_ManSlpCutRatio", TWO_TO_ONE); }
    void SetManualSlopeCutRatio(const RCL::DoubleC& value) { SetValue("_ManSlpCutRatio", value.GetDbl()); }
    RCL::DoubleC GetManualSlopeFillRatio() const { return Read<RCL::DoubleC>("_ManSlpFillRatio", TWO_TO_ONE); }
    void SetManualSlopeFillRatio(const RCL::DoubleC& value) { SetValue("_ManSlpFillRatio", value.GetDbl()); }
    bool IsApplyHingeOffsets() const { return Read<bool>("_ManSlpHngApply"); }
    void SetApplyHingeOffsets(bool value) { SetValue("_ManSlpHngApply", value); }
    SlopeHingeT GetManualSlopeHingeType() const { return Read<SlopeHingeT>("_ManSlpHngType"); }
    void SetManualSlopeHingeType(SlopeHingeT value) { WriteEnum("_ManSlpHngType", value); }
    // The explicit 0.0 makes an absent field a zero offset instead of a default-constructed
    // DoubleC; the hinge height and height difference do the same.
    RCL::DoubleC GetManualSlopeHingeOffset() const { return Read<RCL::DoubleC>("_ManSlpHngOff", 0.0); }
    void SetManualSlopeHingeOffset(const RCL::DoubleC& value) { WriteLength("_ManSlpHngOff", value.GetDbl()); }
    RCL::DoubleC GetManualSlopeHingeHeight() const { return Read<RCL::DoubleC>("_ManSlpHngHgt", 0.0); }
    void SetManualSlopeHingeHeight(const RCL::DoubleC& value) { WriteLength("_ManSlpHngHgt", value.GetDbl()); }
    RCL::DoubleC GetManualSlopeHingeHeightDiff() const { return Read<RCL::DoubleC>("_ManSlpHngHgtDif", 0.0); }
    void SetManualSlopeHingeHeightDiff(const RCL::DoubleC& value) { WriteLength("_ManSlpHngHgtDif", value.GetDbl()); }
    unsigned short GetManualSlopeHingeDtmLayer() const { return Read<unsigned short>("_ManSlpHngDtmLay"); }
    void SetManualSlopeHingeDtmLayer(unsigned short value) { SetValue("_ManSlpHngDtmLay", value); }
    /// Only the line's number is kept.
    ElementIdentityC GetSelectedLine(LineRoleT role) const;
    void SetSelectedLine(unsigned uniqueId, LineRoleT role);

protected:
    bool HasValue(const std::string& key) const
    {
        // Fetched only because GetValue needs a target; the content is dropped.
        ODM::DbVariantC value;
        return GetValue(key.c_str(), value);
    }
    // The type asked for selects the conversion, so a getter has to name the type that suits what
    // its setter stored. A fallback is returned as it is, without any conversion.
    template <class T>
    T Read(const std::string& key, T missing = T()) const
    {
        ODM::DbVariantC value;
        if (!GetValue(key.c_str(), value)) {
            return missing;
        }
        // The branches are chosen at compile time, as a StringC result could not be compiled
        // together with the numeric casts below.
        if constexpr (std::is_same_v<T, StringC>) {
            return value.GetWStringVal();
        } else if constexpr (std::is_same_v<T, bool>) {
            return value.GetBooleanVal();
        } else if constexpr (std::is_floating_point_v<T> || std::is_same_v<T, RCL::DoubleC>) {
            return value.GetDoubleVal();
        } else {
            // Takes enums and integers alike. The cast doesn't check the range, so a stored number
            // without an enumerator reaches the caller as an enum value without a name.
            return static_cast<T>(value.GetUIntVal());
        }
    }
    template <class T>
    void WriteEnum(const char* key, T value)
    {
        // Only values from 0 to 255 survive unchanged: 256 would be stored as 0. An enum that
        // grows beyond that needs another way of writing.
        SetValue(key, static_cast<unsigned char>(value));
    }
    void WriteLength(const std::string& key, double value)
    {
        // The braces build a variant from number and unit. Lengths written by a plain SetValue
        // would lack the tag.
        SetValue(key.c_str(), {value, ODM::DbVariantC::VU_Length});
    }

private:
    static constexpr double TWO_TO_ONE = 1.1071487177940904;  ///< atan(2)

    // Skips the first character of the key and puts "_C" in its place, so "_UseDefOff" becomes
    // "_CUseDefOff". The key must not be empty, and its first character is lost whatever it is.
    static std::string GetKeyOfCheck(const char* key) { return std::string("_C") + (key + 1); }
    // Each getter and setter of an offset must use this for its key; one that passed the bare key
    // would touch the staking value during a check.
    std::string OffsetKey(const char* key) const { return m_bOffsetsOfCheck ? GetKeyOfCheck(key) : key; }
    void ReadChainage(const char* key, const char* scopeKey, RCL::ChainageC& chainage) const;
    RCL::ChainageC ReadChainageIfValid(const char* key, const char* scopeKey, const char* validKey) const;
    void WriteChainage(const char* key, const char* scopeKey, const RCL::ChainageC& chainage);

    // Belongs to this accessor and is not written to the task. It stays as set until the next
    // UseOffsetsOfCheck, and a new accessor starts with the staking set.
    bool m_bOffsetsOfCheck = false;
};

}  // namespace WP
