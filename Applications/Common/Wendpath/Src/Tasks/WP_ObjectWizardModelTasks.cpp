/*
 * Stores the wizard's tasks as point results in a job, and lists, loads and deletes them. A
 * record's name is the abbreviation of its setout type followed by the time of its last use;
 * LoadAllTasks selects and sorts by it. StoreTask and LoadTask move the task through pairs of
 * write and read functions that must stay in step, while StoreSetoutData saves the typed offsets
 * to the record m_uTaskId points to. Staking and checking share a record, and a check must leave
 * alone what is staked. GetDbApplication has to run before m_application is used.
 */
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "GMAT_DateTime.h"
#include "GUI_BusyIndicator.h"
#include "ODM_DbApplicationTypeFilter.h"
#include "ODM_DbError.h"
#include "ODM_DbFeature.h"
#include "ODM_DbLayerLink.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTechnicalPoint.h"
#include "ODM_DbTransaction.h"
#include "ODM_StoreWhole.h"
#include "WP_ConfigContainer.h"
#include "WP_DbRoadTaskAccessor.h"
#include "WP_ObjectWizardModel.h"
#include "WP_RoadLayer.h"
#include "WP_RoadLoader.h"
#include "WP_SetoutItem.h"
#include "WP_SetoutMethod.h"
#include "WP_SetoutModel.h"
#include "WP_Tokens.h"

#include <charconv>
#include <memory>
#include <optional>

namespace WP {

namespace {

// Must equal the length of each abbreviation in s_types, since record names are split at this
// place.
constexpr std::size_t ABBREVIATION_LENGTH = 3;

// One row joins the staking and the checking type, so both get the same abbreviation and thus find
// the same tasks.
struct TypeNameT {
    int m_iStake;
    int m_iCheck;
    const char* m_pAbbreviation;
    int m_iToken;
};
// The abbreviations are part of stored record names: change one, and LoadAllTasks passes over the
// tasks stored with the old one. SO_CheckDtm has no staking partner and stands in both columns.
constexpr TypeNameT s_types[] = {
    {SO_StakeStringline, SO_CheckStringline, "Stl", V_WP_STRINGLINE_TOK},
    {SO_StakeSlope, SO_CheckSlope, "Slp", V_WP_SLOPE_TOK},
    {SO_StakeXSlope, SO_CheckXSlope, "XSl", V_WP_XSLOPE_TOK},
    {SO_StakeManualSlope, SO_CheckManualSlope, "MSl", V_WP_MANUALSLOPE_TOK},
    {SO_StakeCrown, SO_CheckCrown, "Cro", V_WP_CROWN_TOK},
    {SO_StakeLayer, SO_CheckLayer, "Lay", V_WP_LAYER_TOK},
    {SO_CheckDtm, SO_CheckDtm, "DTM", V_WP_DTM_TOK},
    {SO_StakeIndividualStringline, SO_CheckIndividualStringline, "ISt", V_WP_INDIV_STRINGLINE_TOK},
    {SO_StakeIndividualSlope, SO_CheckIndividualSlope, "LMS", V_WP_INDV_MANUALSLOPE_TOK},
};

// Either type of a row finds it. A type outside the table fails the check and gives null, which
// callers must handle.
const TypeNameT* FindType(int setoutType)
{
    const auto type = std::ranges::find_if(
        s_types, [setoutType](const TypeNameT& t) { return t.m_iStake == setoutType || t.m_iCheck == setoutType; });
    return VERIFY(type != std::end(s_types)) ? &*type : nullptr;
}

int GetActiveType()
{
    return ConfigContainerC::Instance()->GetActiveSetoutType();
}

bool HasManualSlope(int setoutType)
{
    return setoutType == SO_StakeManualSlope || setoutType == SO_CheckManualSlope ||
           setoutType == SO_StakeIndividualSlope || setoutType == SO_CheckIndividualSlope;
}

/// The last use is part of the name, so that one query gives the tasks in that order.
std::string MakeRecordName(const StringC& abbreviation)
{
    return abbreviation.ToUtf8() + std::to_string(GMAT::Now());
}

// Takes what follows the abbreviation as a number: Slp12.5 gives 12.5. If there is no number,
// from_chars leaves the 0.0, and the task counts as the one unused for longest. The name must have
// at least three characters, or substr throws; LoadAllTasks compares the abbreviation before it
// calls this.
double ReadLastUse(std::string_view recordName)
{
    double time = 0.0;
    const std::string_view number = recordName.substr(ABBREVIATION_LENGTH);
    std::from_chars(number.data(), number.data() + number.size(), time);
    return time;
}

void WriteManualSlope(DbRoadTaskAccessorC& record, const SetoutModelC& model, unsigned dtm)
{
    record.SetManualSlopeDirection(static_cast<SlopeDirectionT>(model.GetLong(MVI_ManSlpDir)));
    record.SetManualSlopeCutRatio(model.GetDouble(MVI_ManSlpCutRatio));
    record.SetManualSlopeFillRatio(model.GetDouble(MVI_ManSlpFillRatio));
    record.SetApplyHingeOffsets(model.GetBool(MVI_ManSlpHngApply));
    const int hinge = model.GetLong(MVI_ManSlpHngType);
    record.SetManualSlopeHingeType(static_cast<SlopeHingeT>(hinge));
    record.SetManualSlopeHingeOffset(model.GetDouble(MVI_ManSlpHngOff));
    // Just the height or the difference that the hinge type uses is written; the other keeps the
    // value the record had.
    if (hinge == SLH_Height) {
        record.SetManualSlopeHingeHeight(model.GetDouble(MVI_ManSlpHngHgt));
    } else if (hinge == SLH_HeightDifference || hinge == SLH_DtmLayer) {
        record.SetManualSlopeHingeHeightDiff(model.GetDouble(MVI_ManSlpHngHgtDif));
    }
    if (hinge == SLH_DtmLayer) {
        record.SetManualSlopeHingeDtmLayer(static_cast<unsigned short>(dtm));
    }
}

// Reads what WriteManualSlope stored. The hinge type goes into the model last, because it can
// still change: a hinge on a DTM layer turns into SLH_Height when no DTM job is available.
void ReadManualSlope(const DbRoadTaskAccessorC& record, SetoutModelC& model, ObjectWizardModelC& task)
{
    model.SetLong(MVI_ManSlpDir, record.GetManualSlopeDirection());
    model.SetDouble(MVI_ManSlpCutRatio, record.GetManualSlopeCutRatio());
    model.SetDouble(MVI_ManSlpFillRatio, record.GetManualSlopeFillRatio());
    model.SetBool(MVI_ManSlpHngApply, record.IsApplyHingeOffsets());
    int hinge = record.GetManualSlopeHingeType();
    model.SetDouble(MVI_ManSlpHngOff, record.GetManualSlopeHingeOffset());
    if (hinge == SLH_Height) {
        model.SetDouble(MVI_ManSlpHngHgt, record.GetManualSlopeHingeHeight());
    } else if (hinge == SLH_HeightDifference || hinge == SLH_DtmLayer) {
        model.SetDouble(MVI_ManSlpHngHgtDif, record.GetManualSlopeHingeHeightDiff());
    }
    if (hinge == SLH_DtmLayer) {
        if (ABL::AppSystemInfoC::Instance()->IsJobAvailable(ABL::AppSystemInfoC::JM_DtmJob)) {
            task.SetSelectedDTM(record.GetManualSlopeHingeDtmLayer());
        } else {
            hinge = SLH_Height;
        }
    }
    model.SetLong(MVI_ManSlpHngType, hinge);
}

/// In the order of their bits. Behind them comes whether the user looks back.
constexpr int s_switches[] = {MVI_ApplyDefOff, MVI_UseDefDirOff, MVI_ApplyDefOff2ndLine};
// The three switches take bits 0 to 2, so this is bit 3, or 8. Another switch would move it to 16
// and change the meaning of the numbers already stored.
constexpr int LOOKS_BACK = 1 << std::size(s_switches);

/// It begins with the design itself, and offers the offsets that are staked, until it has some of its own.
bool IsFirstCheck(const DbRoadTaskAccessorC& record, bool isCheck)
{
    // A task that was never staked has no staked offsets to offer, so a check of it isn't a first
    // one.
    return isCheck && record.IsStaked() && !record.HasOffsetsOfCheck();
}

// Fills the model in steps: InitSetoutData first, then the chainage when staking, then the offsets
// of staking or checking, then the switches. Which set of offsets the record's getters read
// depends on UseOffsetsOfCheck, so that call has to come before them.
void ReadSetoutData(DbRoadTaskAccessorC& record, SetoutModelC& model, const ConfigContainerC& configs)
{
    const auto orZero = [](const RCL::DoubleC& value) { return value.IsValid() ? value : RCL::DoubleC(0.0); };
    const bool isCheck = configs.IsCheckSetoutActive();
    model.InitSetoutData(0);
    if (!isCheck && !record.IsStaked()) {  // begins as a new task does: what old checks have typed isn't staked
        model.SetOrientationReverse(false);
        model.LoadCfgSetData();
        return;
    }
    // A check leaves the chainage as InitSetoutData made it, and StoreSetoutData in turn doesn't
    // write it for a check.
    if (!isCheck) {
        for (const int item : {MVI_DefSta, MVI_Sta47, MVI_Sta48}) {
            model.SetChainage(item, record.GetDefSta());
        }
        model.SetDouble(MVI_DefStaInc, record.GetDefStaInc());
    }
    // Asked before the set of offsets is chosen. A first check gets the offsets of staking, but
    // not its switches or manual height, so LoadCfgSetData runs in place of the switches.
    const bool isFirstCheck = IsFirstCheck(record, isCheck);
    record.UseOffsetsOfCheck(isCheck && record.HasOffsetsOfCheck());  // old checks keep theirs where staking does
    const std::optional<int> switches =
        isFirstCheck ? std::nullopt : record.GetOffsetSwitches();  // old tasks have none
    if (!isFirstCheck) {
        model.SetDouble(MVI_ManHgt, record.GetManualHeight());
    }
    // For a DTM the offset may stay invalid; for other types it and the increment become 0.0
    // instead.
    if (configs.GetActiveSetoutType() == SO_CheckDtm) {
        model.SetDouble(MVI_DefOff, record.GetDefHosStkRef());
    } else {
        model.SetDouble(MVI_DefStaInc, orZero(model.GetDouble(MVI_DefStaInc)));
        model.SetDouble(MVI_DefOff, orZero(record.GetDefHosStkRef()));
    }
    model.SetDouble(MVI_DefHgtDif, orZero(record.GetDefVosStkRef()));

    model.SetOrientationReverse((switches.value_or(0) & LOOKS_BACK) != 0);
    if (switches) {
        // Unpacks what GetSwitches packed: 5 is binary 101, so MVI_ApplyDefOff and
        // MVI_ApplyDefOff2ndLine are set and MVI_UseDefDirOff is cleared, with LOOKS_BACK off.
        for (int i = 0; const int item : s_switches) {
            model.SetBool(item, (*switches >> i++ & 1) != 0);
        }
    } else {
        model.LoadCfgSetData();
    }
    // The toggle, the angle and the second line are read just if the record tells whether the
    // offset is used; otherwise the model keeps what it has.
    if (bool isUsed = false; record.GetUseDefOff(isUsed)) {
        model.SetBool(MVI_UseDefOff, isUsed);
        model.SetBool(MVI_ApplyTogHos, record.IsDefOffToggled());
        if (const RCL::DoubleC angle = record.GetDefOffAngle(); angle.IsValid()) {
            model.SetDouble(MVI_DefDirOffAng, angle);
        }
        if (model.GetTypedDouble(MVI_DefOff2ndLine).IsValid()) {  // not in tunnels
            model.SetDouble(MVI_DefOff2ndLine, orZero(record.GetDefHos2ndLine()));
            model.SetDouble(MVI_DefHgtDif2ndLine, orZero(record.GetDefVos2ndLine()));
        }
    }
}

// Bit i belongs to item i of s_switches: MVI_UseDefDirOff alone gives 2, and 10 with the reversed
// orientation. A result of 0 means that all are off, on which StoreSetoutData relies.
int GetSwitches(const SetoutModelC& model)
{
    int switches = model.IsOrientationReverse() ? LOOKS_BACK : 0;
    for (int i = 0; const int item : s_switches) {
        switches |= (model.GetBool(item) ? 1 : 0) << i++;
    }
    return switches;
}

// Writes to the set of offsets chosen by UseOffsetsOfCheck, so the caller must choose it first. An
// item added here needs its reading in ReadSetoutData.
void WriteOffsets(DbRoadTaskAccessorC& record, const SetoutModelC& model)
{
    record.SetDefHosStkRef(model.GetTypedDouble(MVI_DefOff));
    record.SetDefVosStkRef(model.GetTypedDouble(MVI_DefHgtDif));
    record.SetManualHeight(model.GetDouble(MVI_ManHgt));
    record.SetOffsetSwitches(GetSwitches(model));
    record.SetUseDefOff(model.GetBool(MVI_UseDefOff));
    record.SetDefOffToggled(model.GetBool(MVI_ApplyTogHos));
    record.SetDefOffAngle(model.GetDouble(MVI_DefDirOffAng));
    record.SetDefHos2ndLine(model.GetTypedDouble(MVI_DefOff2ndLine));
    record.SetDefVos2ndLine(model.GetTypedDouble(MVI_DefHgtDif2ndLine));
}

}  // namespace

StringC ObjectWizardModelC::GetRoleNameAbbr(int setoutType) const
{
    const TypeNameT* type = FindType(setoutType);
    return type == nullptr ? StringC() : StringC(type->m_pAbbreviation);
}

StringC ObjectWizardModelC::GetTaskTypeStr() const
{
    const TypeNameT* type = FindType(GetActiveType());
    StringC text;
    VERIFY(text.LoadTxt(TEXTS, type == nullptr ? NO_TOKEN : type->m_iToken));
    return text;
}

// The caller owns the result; the methods here put it into a unique_ptr.
DbRoadTaskAccessorC* ObjectWizardModelC::CreateTaskAccessor() const
{
    return new DbRoadTaskAccessorC;
}

// Tasks of SO_CheckDtm live in the DTM job, all others in the active job, so access to a task's
// record has to ask here for the job. Null if the DTM job is needed but not available.
ODM::DbDatabaseC* ObjectWizardModelC::GetSetoutDataJob() const
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    if (configs.GetActiveSetoutType() != SO_CheckDtm) {
        return configs.GetActiveJob();
    }
    auto* system = ABL::AppSystemInfoC::Instance();
    constexpr auto mode = ABL::AppSystemInfoC::JM_DtmJob;
    return system->IsJobAvailable(mode) ? system->GetJobDatabase(mode) : nullptr;
}

// Finds the application that groups the road tasks of the job, or creates it on first use, and
// leaves it in m_application. It writes to the job even if the tasks are merely listed, since the
// time stamp is renewed as well.
bool ObjectWizardModelC::GetDbApplication()
{
    constexpr int ownResults = 1;
    ODM::DbDatabaseC* job = GetSetoutDataJob();
    if (!VERIFY(job != nullptr)) {
        return false;
    }
    return ODM::StoreWhole(job, "WP::ObjectWizardModelC::GetDbApplication", [&] {
        const ODM::DbApplicationTypeFilterC roads(ODM::DbApplicationC::AT_Wendpath);
        ODM::DbApplicationIteratorC found = ODM::DbApplicationExtentC(job).Query(&roads);
        m_application = found.IsAtEnd() ? ODM::DbApplicationC::Create(job, "ApplWendpath", ownResults,
                                                                      ODM::DbApplicationC::AT_Wendpath)
                                        : found.Get();
        m_application->SetTimeStamp(GMAT::Now());
        m_application->SetFlags(1);
        return true;
    });
}

// ReadShifts takes the same fields back, so a change to one needs the same change in the other.
void ObjectWizardModelC::WriteShifts(DbRoadTaskAccessorC& record) const
{
    record.SetShiftChainageCL(m_task.m_uShiftChainageLine);
    const ShiftsT& horizontal = m_task.m_horizontal;
    record.SetApplyShiftHoriz(horizontal.m_bApply);
    record.SetShiftHoriz(horizontal.m_eKind);
    record.SetChainageBeginHoriz(horizontal.m_begin);
    record.SetChainageEndHoriz(horizontal.m_end);
    record.SetShiftBeginHoriz(horizontal.m_dBegin);
    record.SetShiftEndHoriz(horizontal.m_dEnd);
    record.SetBeforeAfterHoriz(horizontal.m_eOutside);
    const ShiftsT& vertical = m_task.m_vertical;
    record.SetApplyShiftVert(vertical.m_bApply);
    record.SetShiftVert(vertical.m_eKind);
    record.SetChainageBeginVert(vertical.m_begin);
    record.SetChainageEndVert(vertical.m_end);
    record.SetShiftBeginVert(vertical.m_dBegin);
    record.SetShiftEndVert(vertical.m_dEnd);
    record.SetBeforeAfterVert(vertical.m_eOutside);
}

void ObjectWizardModelC::WriteSlopes(DbRoadTaskAccessorC& record) const
{
    const SlopesT& slopes = m_task.m_slopes;
    record.SetApplyAdvancedSlope(slopes.m_bApplyAdvanced);
    record.SetSlopeMethod(slopes.m_eMethod);
    record.SetRailOverBatterCut(slopes.m_dRailOverBatterCut);
    record.SetRailOverGroundCut(slopes.m_dRailOverGroundCut);
    record.SetRailOverBatterFill(slopes.m_dRailOverBatterFill);
    record.SetRailOverGroundFill(slopes.m_dRailOverGroundFill);
    record.SetRefOffset(slopes.m_dRefOffset);
    record.SetTravellerHeight(slopes.m_dTravellerHeight);
}

void ObjectWizardModelC::ReadShifts(const DbRoadTaskAccessorC& record)
{
    m_task.m_uShiftChainageLine = record.GetShiftChainageCL();
    ShiftsT& horizontal = m_task.m_horizontal;
    horizontal.m_bApply = record.IsApplyShiftHoriz();
    horizontal.m_eKind = record.GetShiftHoriz();
    record.GetChainageBeginHoriz(horizontal.m_begin);
    record.GetChainageEndHoriz(horizontal.m_end);
    horizontal.m_dBegin = record.GetShiftBeginHoriz();
    horizontal.m_dEnd = record.GetShiftEndHoriz();
    horizontal.m_eOutside = record.GetBeforeAfterHoriz();
    ShiftsT& vertical = m_task.m_vertical;
    vertical.m_bApply = record.IsApplyShiftVert();
    vertical.m_eKind = record.GetShiftVert();
    record.GetChainageBeginVert(vertical.m_begin);
    record.GetChainageEndVert(vertical.m_end);
    vertical.m_dBegin = record.GetShiftBeginVert();
    vertical.m_dEnd = record.GetShiftEndVert();
    vertical.m_eOutside = record.GetBeforeAfterVert();
}

// Replaces the slopes that came from the configuration. A later
// StoreSlopeStakeoutSettingsToConfigSet therefore writes those of the loaded task.
void ObjectWizardModelC::ReadSlopes(const DbRoadTaskAccessorC& record)
{
    SlopesT& slopes = m_task.m_slopes;
    slopes.m_bApplyAdvanced = record.IsApplyAdvancedSlope();
    slopes.m_eMethod = record.GetSlopeMethod();
    slopes.m_dRailOverBatterCut = record.GetRailOverBatterCut();
    slopes.m_dRailOverGroundCut = record.GetRailOverGroundCut();
    slopes.m_dRailOverBatterFill = record.GetRailOverBatterFill();
    slopes.m_dRailOverGroundFill = record.GetRailOverGroundFill();
    slopes.m_dRefOffset = record.GetRefOffset();
    slopes.m_dTravellerHeight = record.GetTravellerHeight();
}

void ObjectWizardModelC::WriteTask(DbRoadTaskAccessorC& record) const
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    const int type = configs.GetActiveSetoutType();
    record.SetTaskDescription1(m_task.m_strDescription1);
    record.SetTaskDescription2(m_task.m_strDescription2);
    record.SetTaskCreator(m_task.m_strCreator);
    // One field serves both lists: the terrain model for SO_CheckDtm, the layer otherwise. It
    // holds the place in the list, not an identity, so it fits only while the job gives the same
    // order.
    record.SetSelectedLayer(static_cast<unsigned short>(type == SO_CheckDtm ? m_task.m_uDtm : m_task.m_uLayer));
    record.SetPlotChainage(m_plotChainage);
    record.SetCalcProjToSecondLine(m_task.m_bProjectToSecondLine);
    WriteShifts(record);
    WriteSlopes(record);
    const SetoutModelC* model = configs.GetActiveSetoutModel();
    if (HasManualSlope(type) && model != nullptr) {
        WriteManualSlope(record, *model, m_task.m_uDtm);
    }
    record.SetRefHingeLine(m_task.m_eRefHingeLine);
    record.SetExpandEndSlope(m_task.m_bExpandEndSlope);
    for (int role = LINE_Mid; role < LINE_Centre; ++role) {
        // A line of another job would come back as that of the road with the same number.
        const ElementIdentityC line = GetSelectedLineId(static_cast<LineT>(role));
        record.SetSelectedLine(line.IsValid(SD_RoadJob) ? line.GetUniqueId() : 0, static_cast<LineT>(role));
    }
    // GetSelectedLineId(LINE_Centre) insists on a selected road layer, so it isn't asked when
    // there is no layer.
    const bool hasLayer = m_task.m_uLayer < GetLayerCount();
    record.SetSelectedLine(hasLayer ? GetSelectedLineId(LINE_Centre).GetUniqueId() : 0, LINE_Centre);
}

// The layer is chosen before the lines, because UseCentreline works on the selected layer. An
// index beyond the loaded list is refused, and the selection then stays as it was.
void ObjectWizardModelC::ReadTask(const DbRoadTaskAccessorC& record)
{
    record.GetTaskName(m_task.m_strName);
    record.GetTaskDescription1(m_task.m_strDescription1);
    record.GetTaskDescription2(m_task.m_strDescription2);
    record.GetTaskCreator(m_task.m_strCreator);
    if (GetActiveType() == SO_CheckDtm) {
        SetSelectedDTM(record.GetSelectedLayer());
    } else {
        SetSelectedLayer(record.GetSelectedLayer());
    }
    m_plotChainage = record.GetPlotChainage();
    m_task.m_bProjectToSecondLine = record.IsCalcProjToSecondLine();
    ReadShifts(record);
    ReadSlopes(record);
    m_task.m_eRefHingeLine = record.GetRefHingeLine();
    m_task.m_bExpandEndSlope = record.IsEndSlopeExpanded();
    for (int role = LINE_Mid; role < LINE_Centre; ++role) {
        m_task.m_lines[static_cast<std::size_t>(role)] = record.GetSelectedLine(static_cast<LineT>(role));
    }
    UseCentreline(record.GetSelectedLine(LINE_Centre));
}

/// While the task is worked on. The design in the job stays as it is, for all others who use it.
void ObjectWizardModelC::UseCentreline(const ElementIdentityC& id)
{
    const auto layer = id.IsValid() ? GetSelectedLayer().Cast<RoadLayerC>() : nullptr;
    if (layer.IsNull() || id.GetUniqueId() == layer->GetCentrelineId()) {
        return;
    }
    if (VERIFY(layer->SetCentrelineId(id.GetUniqueId()))) {
        layer->SetChainageStringlineId(id);
        // Tells LoadTask to load the layers anew, so that the next task starts from the centreline
        // of the job.
        m_bOwnCentreline = true;
    }
}

/// The task loads all the same: the user then chooses the line again.
void ObjectWizardModelC::ReportMissingLines() const
{
    const auto verify = [this](std::initializer_list<LineT> roles) {
        for (const LineT role : roles) {
            VERIFY(m_task.m_lines[role].IsValid());
        }
    };
    switch (GetActiveType()) {
        case SO_StakeSlope:
        case SO_CheckSlope:
            return verify({LINE_LftSlope, LINE_RgtSlope});
        case SO_StakeXSlope:
        case SO_CheckXSlope:
            return verify({LINE_LftXSlope, LINE_RgtXSlope});
        case SO_StakeCrown:
        case SO_CheckCrown:
            return verify({LINE_LftCrown, LINE_MidCrown, LINE_RgtCrown});
        default:
            return;  // a single line may have been one of another job, which the task doesn't keep
    }
}

// Creates a record, or with overwrite takes the one of m_uTaskId. An overwritten record is given a
// new name too, as its time of last use is in there.
bool ObjectWizardModelC::StoreTask(bool overwrite)
{
    const std::unique_ptr<DbRoadTaskAccessorC> fields(CreateTaskAccessor());
    // GetDbApplication also checks the job and sets m_application, and both are used below without
    // another test.
    if (!VERIFY(fields != nullptr) || !GetDbApplication()) {
        return false;
    }
    ODM::DbDatabaseC* job = GetSetoutDataJob();
    unsigned id = 0;
    const bool isStored = ODM::StoreWhole(job, "WP::ObjectWizardModelC::StoreTask", [&] {
        const std::string name = MakeRecordName(GetRoleNameAbbr(GetActiveType()));
        ODM::DbPointResultRefC record =
            overwrite ? ODM::DbPointResultExtentC(job).Find(m_uTaskId)
                      : ODM::DbPointResultC::Create(job, name.c_str(), *m_application, ODM::DbTechnicalPointC());
        if (!VERIFY(!record.IsNull())) {
            return false;
        }
        fields->Attach(record);
        fields->SetTaskName(m_task.m_strName);
        const bool isCheck = ConfigContainerC::Instance()->IsCheckSetoutActive();
        // What is staked stays, whatever is checked, and so does what was staked last.
        if (isCheck && fields->IsStaked()) {
            // The name keeps the time of the last staking, so the check has its own field, and
            // LoadAllTasks takes the later one when checking.
            fields->SetLastCheck(GMAT::Now());
        } else {
            record->SetRoleName(name.c_str());
            WriteTask(*fields);
            StoreTask(fields.get());
        }
        m_application->SetTimeStamp(record->GetTimeStamp());
        id = record->GetUniqueId();
        return true;
    });
    // Set after the store has succeeded: a failure must leave the former task selected, not a
    // record that was given up.
    m_uTaskId = isStored ? id : m_uTaskId;
    return isStored;
}

bool ObjectWizardModelC::LoadTask(unsigned id)
{
    const GUI::BusyIndicatorC busy;
    ODM::DbDatabaseC* job = GetSetoutDataJob();
    const std::unique_ptr<DbRoadTaskAccessorC> fields(CreateTaskAccessor());
    if (!VERIFY(job != nullptr) || !VERIFY(fields != nullptr)) {
        return false;
    }
    if (GetActiveType() != SO_CheckDtm) {
        // The task before gave the layer a centreline of its own. GetLayerFromDb keeps a filled
        // list, so it is emptied to get the centreline of the job back.
        if (m_bOwnCentreline) {
            m_layers.Clear();  // it was the task's before
        }
        GetLayerFromDb();  // the task chooses from them
    }
    ODM::DbTransactionC transaction(job);
    try {
        transaction.Begin();
        ODM::DbPointResultRefC record = ODM::DbPointResultExtentC(job).Find(id);
        if (!VERIFY(!record.IsNull())) {
            return false;
        }
        fields->Attach(record);
        ReadTask(*fields);
        ReportMissingLines();
        LoadTask(fields.get());
        InitTaskBackupData();
        const ConfigContainerC& configs = *ConfigContainerC::Instance();
        if (SetoutModelC* model = configs.GetActiveSetoutModel(); model != nullptr) {
            ReadSetoutData(*fields, *model, configs);
            // Comes after ReadSetoutData, whose InitSetoutData could otherwise reset what is read
            // here.
            if (HasManualSlope(configs.GetActiveSetoutType())) {
                ReadManualSlope(*fields, *model, *this);
            }
        }
        LoadSetoutData(fields.get());
        m_uTaskId = id;
        transaction.Commit();
    } catch (const ODM::DbErrorC& error) {
        transaction.HandleError(error, 1, "WP::ObjectWizardModelC::LoadTask", __LINE__);
        return false;
    }
    return true;
}

// Reads the tasks of the active type into two lists that share their items, one by use and one by
// name. Later calls return at once unless forced or Init has reset m_bTasksLoaded, so a change of
// the type or job needs one of the two. After an error the flag stays false, and the next call
// reads again.
bool ObjectWizardModelC::LoadAllTasks(bool force)
{
    if (!force && m_bTasksLoaded) {
        return true;
    }
    m_tasksByUse.clear();
    m_tasksByName.clear();
    m_bTasksLoaded = false;
    ODM::DbDatabaseC* job = GetSetoutDataJob();
    if (job == nullptr || !GetDbApplication()) {
        return false;
    }
    const std::string abbreviation = GetRoleNameAbbr(GetActiveType()).ToUtf8();
    const bool isCheck = ConfigContainerC::Instance()->IsCheckSetoutActive();
    try {
        const ODM::DbSortCriterionC byName(0, ODM::DbSortCriterionC::SC_Name);
        for (auto record = m_application->GetPointResults().Query(nullptr, byName); !record.IsAtEnd(); record.Next()) {
            const std::string name = record.Get()->GetRoleName();
            if (name.compare(0, ABBREVIATION_LENGTH, abbreviation) != 0) {
                continue;
            }
            DbRoadTaskAccessorC fields;
            fields.Attach(record.Get());
            GMP::RefCountPtrC<TaskItemC> item(new TaskItemC);
            StringC text;
            fields.GetTaskName(text);
            item->SetName(text);
            item->SetRecordId(record.Get()->GetUniqueId());
            item->SetRecordValue(record.Get()->GetTimeStamp());
            // With 5.0 in the name and a last check at 8.0, checking sorts by 8.0 and staking by
            // 5.0: a check doesn't move a task up in the staking list.
            item->SetLastUsed(isCheck ? std::max(ReadLastUse(name), fields.GetLastCheck()) : ReadLastUse(name));
            item->SetOnlyChecked(!fields.IsStaked());
            fields.GetTaskCreator(text);
            item->SetCreator(text);
            StringC second;
            fields.GetTaskDescription1(text);
            fields.GetTaskDescription2(second);
            item->SetDescription(text + " " + second);
            m_tasksByUse.push_back(item);
        }
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
        return false;
    }
    m_tasksByName = m_tasksByUse;
    std::ranges::stable_sort(m_tasksByUse, LastUsedItemLessC(SO_LastUsed));
    if (!isCheck) {
        // When staking, tasks that have merely been checked go to the end, and both groups keep
        // their order by use: 9 (checked), 7 and 4 become 7, 4 and 9.
        std::ranges::stable_partition(
            m_tasksByUse, [](const auto& item) { return !item.template Cast<TaskItemC>()->IsOnlyChecked(); });
    }
    std::ranges::stable_sort(m_tasksByName, LastUsedItemLessC(SO_Name));
    m_bTasksLoaded = true;
    return true;
}

// Deletes just a task that is in the loaded list. The lists change after the job has, so a failed
// store leaves them in agreement with it.
bool ObjectWizardModelC::DeleteTask(unsigned id)
{
    const auto hasId = [id](const GMP::RefCountPtrC<LastUsedItemC>& item) {
        return item.Cast<TaskItemC>()->GetRecordId() == id;
    };
    if (std::ranges::none_of(m_tasksByName, hasId)) {
        return false;
    }
    ODM::DbDatabaseC* job = GetSetoutDataJob();
    if (!VERIFY(job != nullptr)) {
        return false;
    }
    const bool isDeleted = ODM::StoreWhole(job, "WP::ObjectWizardModelC::DeleteTask", [&] {
        ODM::DbPointResultRefC record = ODM::DbPointResultExtentC(job).Find(id);
        if (record.IsNull()) {
            return false;
        }
        record->Delete();
        return true;
    });
    if (!isDeleted) {
        return false;
    }
    std::erase_if(m_tasksByName, hasId);
    std::erase_if(m_tasksByUse, hasId);
    return true;
}

// The lists hold the item, so the pointer can end with DeleteTask or the next LoadAllTasks that
// reads. The cast needs lists with nothing but TaskItemC in them, as LoadAllTasks fills them.
TaskItemC* ObjectWizardModelC::GetTask(unsigned short index, SortOrderT order) const
{
    if (index >= GetTaskCount() || !VERIFY(order == SO_Name || order == SO_LastUsed)) {
        return nullptr;
    }
    return static_cast<TaskItemC*>((order == SO_Name ? m_tasksByName : m_tasksByUse)[index].Get());
}

// Counts up from 1 to the first free name: with numbers 1 and 3 taken, the result ends in 2. The
// tasks must be loaded, or 1 is offered although it may be taken.
StringC ObjectWizardModelC::GetDefaultTaskName() const
{
    const StringC type = GetTaskTypeStr();
    StringC name;
    int number = 1;
    do {
        name.Format("%s%u", type, number++);
    } while (IsTaskNameExists(name));
    return name;
}

bool ObjectWizardModelC::IsTaskNameExists(const StringC& name) const
{
    VERIFY(!name.IsEmpty());
    return std::ranges::any_of(m_tasksByName, [&name](const auto& item) { return item->GetName() == name; });
}

// Only moves m_uTaskId; the fields of the task are read by LoadTask.
bool ObjectWizardModelC::SelectTaskByName(const StringC& name)
{
    const auto item = std::ranges::find_if(m_tasksByName, [&name](const auto& i) { return i->GetName() == name; });
    if (name.IsEmpty() || item == m_tasksByName.end()) {
        return false;
    }
    m_uTaskId = item->Cast<TaskItemC>()->GetRecordId();
    return true;
}

bool ObjectWizardModelC::StoreSetoutData() const
{
    if (const SetoutMethodI* const method = ConfigContainerC::Instance()->GetActiveSetoutMethod();
        method != nullptr && method->IsSinglePointStaked()) {
        return true;  // what counts for that point alone is not the task's
    }
    const SetoutModelC* model = ConfigContainerC::Instance()->GetActiveSetoutModel();
    ODM::DbDatabaseC* job = GetSetoutDataJob();
    if (!VERIFY(model != nullptr) || job == nullptr) {
        return false;
    }
    // A task that isn't stored yet has no record to write to, and this counts as success.
    if (m_uTaskId == 0) {
        return true;
    }
    const std::unique_ptr<DbRoadTaskAccessorC> fields(CreateTaskAccessor());
    if (!VERIFY(fields != nullptr)) {
        return false;
    }
    return ODM::StoreWhole(job, "WP::ObjectWizardModelC::StoreSetoutData", [&] {
        const ODM::DbPointResultRefC record = ODM::DbPointResultExtentC(job).Find(m_uTaskId);
        if (record.IsNull()) {
            return false;
        }
        fields->Attach(record);
        const bool isCheck = ConfigContainerC::Instance()->IsCheckSetoutActive();
        if (!isCheck) {
            fields->SetDefSta(model->GetChainage(MVI_DefSta));
            fields->SetDefStaInc(model->GetDouble(MVI_DefStaInc));
        }
        const bool isDesignItself = GetSwitches(*model) == 0 && !model->GetDouble(MVI_ManHgt).IsValid();
        // A first check that has typed nothing isn't written. Once the record holds offsets of a
        // check, IsFirstCheck is false, and the next check would no longer be offered the staked
        // ones.
        if (!isDesignItself || !IsFirstCheck(*fields, isCheck)) {
            fields->UseOffsetsOfCheck(isCheck);
            WriteOffsets(*fields, *model);
        }
        StoreSetoutData(fields.get());
        return true;
    });
}

bool ObjectWizardModelC::SaveCentreline2Db(unsigned newId) const
{
    const auto layer = GetSelectedLayer();
    ODM::DbDatabaseC* job = GetSetoutDataJob();
    if (!VERIFY(!layer.IsNull()) || !VERIFY(job != nullptr)) {
        return false;
    }
    StringC path;
    if (!GetJobFilePath(path, job) || path != m_strLayerJob) {
        return false;  // the layer is from another job
    }
    return ODM::StoreWhole(job, "WP::ObjectWizardModelC::SaveCentreline2Db", [&] {
        const ODM::DbFeatureRefC record = ODM::DbFeatureExtentC(job).Find(layer->GetUniqueId());
        if (record.IsNull()) {
            return false;
        }
        // 0 takes the centreline away, so no link has to match.
        bool isFound = newId == 0;
        for (const ODM::DbLayerLinkRefC& link : record->GetLayerLinks()) {
            const unsigned line = link->GetLine()->GetUniqueId();
            if (line == newId) {
                link->SetFlags(ODM::DbLayerLinkC::LLF_Centreline);
                isFound = true;
            } else if ((link->GetFlags() & ODM::DbLayerLinkC::LLF_Centreline) != 0) {
                // The second argument limits the change to the centreline bit; other flags of the
                // link stay.
                link->SetFlags(0, ODM::DbLayerLinkC::LLF_Centreline);
            }
        }
        // False if the line isn't linked to the layer, so that the store counts as failed and
        // SetSelectedLine leaves the layer alone.
        return isFound;
    });
}

}  // namespace WP
