/*
 * Starts, stores and loads a road task, and gives its shifts, slope and terrains a simple form.
 * Shifts are kept by the task itself, while slope angles and terrain names live in the active
 * setout model, which must exist before these methods are called. Terrains are found by name in
 * the list that GetDTMFromDb loads, so that call comes before UseTerrain and UseSecondTerrain.
 * LoadTask loads the list and LoadSetoutData then applies the stored values.
 */
#include "RDT_TaskModel.h"

#include "API_Assert.h"
#include "WP_ConfigContainer.h"
#include "WP_DbRoadTaskAccessor.h"
#include "WP_RoadLayer.h"
#include "WP_SetoutModel.h"

#include <cmath>

namespace RDT {

using namespace WP;

namespace {

// Stored tasks are read by these keys; under a changed key the name would come back empty and the
// terrain would be off.
constexpr const char* KEY_Terrain = "_TrialTerrain";
constexpr const char* KEY_SecondTerrain = "_Trial2ndTerr";

SetoutModelC& GetSetout()
{
    return *ConfigContainerC::Instance()->GetActiveSetoutModel();
}

// A key that the record lacks gives an empty text, which the Use methods take as no terrain.
StringC ReadText(const DbRoadTaskAccessorC& record, const char* key)
{
    ODM::DbVariantC value;
    return record.GetValue(key, value) ? value.GetWStringVal() : StringC();
}

}  // namespace

bool TaskModelC::Start()
{
    Init(WD_All);
    GetSetout().InitSetoutData(0);
    GetSetout().LoadCfgSetData();
    GetSetout().SetOrientationReverse(false);
    GetDTMFromDb();
    // An empty name switches the terrain off, so a new task starts without either.
    UseTerrain({});
    UseSecondTerrain({});
    constexpr double usualSlope = 1.5;
    SetSlope(usualSlope);
    if (!GetLayerFromDb()) {
        // Without a layer the start fails, and the settings for a slope below are not made.
        return false;
    }
    if (ConfigContainerC::Instance()->GetActiveSetoutType() == SO_StakeSlope) {
        SetApplyAdvancedSlope(true);
        SetSlopeMethod(SLM_None);
    }
    return true;
}

double TaskModelC::GetShift(bool horizontal) const
{
    // The value at the beginning stands for the whole road, as SetShift writes the same one at
    // both ends. A shift that is not applied reads as 0.0.
    return horizontal ? (IsApplyShiftHoriz() ? GetShiftBeginHoriz() : 0.0)
                      : (IsApplyShiftVert() ? GetShiftBeginVert() : 0.0);
}

/// The same all along the road, and before and behind it.
void TaskModelC::SetShift(bool horizontal, double shift)
{
    RCL::ChainageC begin, end;
    const auto layer = GetSelectedLayer();
    const auto centreline = layer.IsNull() ? nullptr : layer->GetCentreline();
    // A shift of 0.0 counts as none. The tests also fill begin and end, which is why the
    // centreline is checked for null first; where a test fails early, the chainages after it stay
    // unset.
    const bool isApplied = shift != 0.0 && !centreline.IsNull() && centreline->GetChainage(begin, 0.0) &&
                           centreline->GetChainage(end, centreline->GetLength());
    if (horizontal) {
        SetApplyShiftHoriz(isApplied);
        SetShiftHoriz(SHF_Constant);
        SetBeforeAfterHoriz(BA_Continue);
        SetChainageBeginHoriz(begin);
        SetChainageEndHoriz(end);
        SetShiftBeginHoriz(shift);
        SetShiftEndHoriz(shift);
    } else {
        SetApplyShiftVert(isApplied);
        SetShiftVert(SHF_Constant);
        SetBeforeAfterVert(BA_Continue);
        SetChainageBeginVert(begin);
        SetChainageEndVert(end);
        SetShiftBeginVert(shift);
        SetShiftEndVert(shift);
    }
}

double TaskModelC::GetSlope() const
{
    // Reads the cut angle alone: SetSlope gives both the same value, but a loaded task may hold a
    // different one for fill.
    return std::tan(GetSetout().GetDouble(MVI_ManSlpCutRatio).GetDbl());
}

// Takes metres out for one up or down and keeps the angle from the vertical: 1.5 becomes about
// 0.983 radians.
void TaskModelC::SetSlope(double run)
{
    GetSetout().SetDouble(MVI_ManSlpCutRatio, std::atan(run));
    GetSetout().SetDouble(MVI_ManSlpFillRatio, std::atan(run));
}

bool TaskModelC::TakesHeightsOfTerrain()
{
    return ConfigContainerC::Instance()->GetActiveSetoutType() != SO_StakeSlope;
}

// Returns the index of the first terrain of that name, or -1 for an empty or unknown one. The list
// ends where GetDTMName returns false.
int TaskModelC::FindTerrain(const StringC& name) const
{
    StringC found;
    for (unsigned i = 0; !name.IsEmpty() && GetDTMName(found, i); ++i) {
        if (found == name) {
            return static_cast<int>(i);
        }
    }
    return -1;
}

StringC TaskModelC::GetTerrain() const
{
    return GetSetout().GetStr(MVI_NamDtm);
}

void TaskModelC::UseTerrain(const StringC& name)
{
    const int index = FindTerrain(name);
    GetSetout().SetDtmActive(index >= 0);
    // The name is kept even when it is not in the list; the terrain is then inactive, and the
    // former selection and id stay untouched.
    GetSetout().SetStr(MVI_NamDtm, name);
    if (index >= 0) {
        SetSelectedDTM(static_cast<unsigned>(index));
        GetSetout().SetLong(MVI_DtmId, index);
    }
}

StringC TaskModelC::GetSecondTerrain() const
{
    return GetSetout().GetStr(MVI_Nam2ndDtm);
}

// Unlike UseTerrain it leaves SetSelectedDTM alone, so the selection stays with the first terrain.
void TaskModelC::UseSecondTerrain(const StringC& name)
{
    const int index = FindTerrain(name);
    GetSetout().Set2ndDtmActive(index >= 0);
    GetSetout().SetStr(MVI_Nam2ndDtm, name);
    if (index >= 0) {
        GetSetout().SetLong(MVI_2ndDtmId, index);
    }
}

void TaskModelC::StoreTask(DbRoadTaskAccessorC* record)
{
    // Stored as the angles of the model, not as the run that GetSlope returns; LoadSetoutData
    // reads them back unconverted.
    record->SetManualSlopeCutRatio(GetSetout().GetDouble(MVI_ManSlpCutRatio));
    record->SetManualSlopeFillRatio(GetSetout().GetDouble(MVI_ManSlpFillRatio));
    record->SetValue(KEY_Terrain, GetTerrain());
    record->SetValue(KEY_SecondTerrain, GetSecondTerrain());
}

void TaskModelC::LoadTask(DbRoadTaskAccessorC*)
{
    GetDTMFromDb();
}

/// Behind the other values of the setout, which start anew.
void TaskModelC::LoadSetoutData(DbRoadTaskAccessorC* record) const
{
    GetSetout().SetDouble(MVI_ManSlpCutRatio, record->GetManualSlopeCutRatio());
    GetSetout().SetDouble(MVI_ManSlpFillRatio, record->GetManualSlopeFillRatio());
    // Applying a terrain also changes the task's own selection, which this const method could not
    // do otherwise.
    auto& task = const_cast<TaskModelC&>(*this);
    // For a slope the stored name is passed over and the first terrain switched off; the second is
    // restored in either case.
    task.UseTerrain(TakesHeightsOfTerrain() ? ReadText(*record, KEY_Terrain) : StringC());
    task.UseSecondTerrain(ReadText(*record, KEY_SecondTerrain));
}

}  // namespace RDT
