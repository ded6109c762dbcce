/*
 * Copies the values of the setout model into database records: the common part of a point, the
 * second DTM, the second line and the application header. Derived models call the common methods
 * with their own accessor already attached, while the methods for the second DTM and line attach
 * one themselves. Undefined numbers and empty texts of a point are left out, so a reader of the
 * record can tell a missing value from 0.
 */
#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "ODM_DbPointResult.h"
#include "ODM_StoreWhole.h"
#include "RCL_ExtStatus.h"
#include "WP_ACS_2ndDTMPointsAccessor.h"
#include "WP_ACS_2ndLinePointsAccessor.h"
#include "WP_ACS_DbHeaderAccessor.h"
#include "WP_ACS_DbPointsAccessor.h"
#include "WP_ConfigContainer.h"
#include "WP_ScaleFactor.h"
#include "WP_SetoutModel.h"
#include "WP_Tokens.h"

#include <cmath>

namespace WP {

namespace {

using PointsT = ACS::DbPointsAccessorC;

// Pairs an item with the setter of its database field.
struct FieldT {
    int m_iItem;
    void (PointsT::*m_pSet)(double);
};
// Numbers that need no condition or conversion. A further one takes just a line here, but its item
// must be held by a block of the models that store points, as GetDouble() verifies that. The order
// of the lines has no effect on the result.
constexpr FieldT s_fields[] = {
    {MVI_ActRatXslCtl, &PointsT::SetCentreLineGrade},
    {MVI_ActHgtCtl, &PointsT::SetCentreLineHeight},
    {MVI_ActTngCtl, &PointsT::SetCentreLineTangent},
    {MVI_DefStaInc, &PointsT::SetChainageIncrement},
    {MVI_DelSta, &PointsT::SetDeltaChainage},
    {MVI_ActVosPntCtl, &PointsT::SetHeightDiffCentreLine},
    {MVI_DelStaNeaHzTng, &PointsT::SetNearestTangentPoint},
    {MVI_DelStaNeaVtTng, &PointsT::SetNearestVerticalTangentPoint},
    {MVI_ActHosPntCtl, &PointsT::SetOffsetCentreLine},
    {MVI_DelVosPntStk, &PointsT::SetDeltaHeight},
    {MVI_DelHosPntStk, &PointsT::SetDeltaOffset},
    {MVI_DefHgtDif, &PointsT::SetStakeHeightDiff},
    {MVI_DefOff, &PointsT::SetStakeOffset},
    {MVI_ActSqrVosPntCtl, &PointsT::SetActSqrVosPntCtl},
    {MVI_ActVtlLenPntCtl, &PointsT::SetActVtlLenPntCtl},
    {MVI_HgtNeaVtTng, &PointsT::SetActHgtEndVtlPnt},
    {MVI_DelHgtNeaVtTng, &PointsT::SetDelHgtEndVtlPnt},
    {MVI_DefEst, &PointsT::SetDesignPointEasting},
    {MVI_DefNor, &PointsT::SetDesignPointNorthing},
    {MVI_DefHgt, &PointsT::SetDesignPointOrthoHeight},
    {MVI_DesEst, &PointsT::SetCurrentDesignPointEasting},
    {MVI_DesNor, &PointsT::SetCurrentDesignPointNorthing},
    {MVI_DesHgt, &PointsT::SetCurrentDesignPointHeight},
    {MVI_ActDirPntDefPnt, &PointsT::SetDirToPoint},
    {MVI_ActDstPntDefPnt, &PointsT::SetDistToPoint},
};

/// What is undefined is never stored as a number.
template <class RecordT>
void Write(RecordT& record, void (RecordT::*set)(double), const RCL::DoubleC& value)
{
    if (value.IsValid()) {
        (record.*set)(value.GetDbl());
    }
}

// Stores nothing where there is no real element, which includes the gap that the centreline block
// starts with. Straights and multipoint elements get a type but no radius.
void WriteElement(PointsT& record, int type, const RCL::DoubleC& radius)
{
    if (type == RCL::ET_None || type == RCL::ET_Gap || type == RCL::ET_Unknown) {
        return;
    }
    record.SetCentreLineType(static_cast<unsigned char>(type));
    if (type != RCL::ET_Straight && type != RCL::ET_Multipoint) {
        Write(record, &PointsT::SetCentreLineRadius, radius);
    }
}

RCL::DoubleC Hypot(const RCL::DoubleC& a, const RCL::DoubleC& b)
{
    return std::hypot(a.GetDbl(), b.GetDbl());
}

}  // namespace

// Fills the fields that all setout models share. The accessor must already be attached by the
// caller. It has no failure of its own to report and returns true.
bool SetoutModelC::StoreCommonPointResult(ACS::DbPointsAccessorC& record) const
{
    for (const FieldT& field : s_fields) {
        Write(record, field.m_pSet, GetDouble(field.m_iItem));
    }
    WriteElement(record, GetLong(MVI_ActTypCtl), GetDouble(MVI_ActRadCtl));
    Write(record, &PointsT::SetCurrentChainage, GetChainage(MVI_ActSta).GetDbl());
    Write(record, &PointsT::SetDefinedChainage, GetChainage(MVI_DefSta).GetDbl());
    record.SetRoadScaleFactor(GetRoadScaleFactor().GetDbl());

    // Differences are actual minus defined: an easting of 1003 against 1000 gives +3, so a
    // positive value means that the point lies too far east.
    const RCL::DoubleC easting = GetDouble(MVI_ActEst) - GetDouble(MVI_DefEst);
    const RCL::DoubleC northing = GetDouble(MVI_ActNor) - GetDouble(MVI_DefNor);
    const RCL::DoubleC height = GetDouble(MVI_ActHgt) - GetDouble(MVI_DefHgt);
    Write(record, &PointsT::SetStakeDiff1D, height);
    Write(record, &PointsT::SetStakeDiff2D, Hypot(easting, northing));
    // Built from the plan distance and the height: differences of 3 and 4 give 5 in 2D, and with
    // 12 in height 13 in 3D.
    Write(record, &PointsT::SetStakeDiff3D, Hypot(Hypot(easting, northing), height));
    Write(record, &PointsT::SetStakeDiffEasting, easting);
    Write(record, &PointsT::SetStakeDiffNorthing, northing);
    Write(record, &PointsT::SetStakeDiffHeight, height);

    const RCL::DoubleC cutFill = GetDouble(MVI_BulVt);
    if (cutFill.IsValid()) {
        // Zero counts as fill; a negative value is cut.
        const int token = cutFill >= 0.0 ? V_WP_FORMAT_MANAGER_FILL_TOK : V_WP_FORMAT_MANAGER_CUT_TOK;
        // The word is stored as UTF-8, where a letter may take several bytes, and the buffer
        // limits it to 24 bytes.
        char word[24];
        StringC(TEXTS, token).ToUtf8(word, sizeof word);
        record.SetCutFill(word);
    }

    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    const int type = configs.GetActiveSetoutType();
    const auto isOneOf = [type](std::initializer_list<int> types) {
        return std::ranges::find(types, type) != types.end();
    };
    // The square distance has a meaning for slopes, so other setout types leave the field
    // unwritten.
    if (isOneOf({SO_StakeSlope, SO_StakeXSlope, SO_StakeManualSlope, SO_StakeIndividualSlope, SO_CheckSlope,
                 SO_CheckXSlope, SO_CheckManualSlope, SO_CheckIndividualSlope})) {
        Write(record, &PointsT::SetSquareSlopeDist, GetDouble(MVI_SquareSlopeDist));
    }
    // Manual slopes are in this list as well as in the one above and get both groups of fields.
    if (isOneOf({SO_StakeStringline, SO_StakeManualSlope, SO_StakeIndividualStringline, SO_CheckStringline,
                 SO_CheckManualSlope, SO_CheckIndividualStringline}) &&
        VERIFY(configs.GetActiveRoadConfigModel() != nullptr)) {
        const bool angled = IsOffsetSkew();
        // 1 stands for an offset at an angle, 0 for one without. The two angles are written for 1
        // alone, so the method tells a reader whether to expect them.
        record.SetOffsetDirectionMethod(angled ? 1 : 0);
        if (angled) {
            Write(record, &PointsT::SetDefinedOffsetAngleToAlignment, GetDouble(MVI_DefDirOffAng));
            Write(record, &PointsT::SetCurrentOffsetAngleToAlignment, GetDouble(MVI_ActDirPntDefTng));
        }
    }
    return true;
}

// Does nothing and succeeds if the model has no second DTM, so callers can join it to their own
// result without asking first. That test comes before the one for a null result. Called from a
// derived model's store, it opens a StoreWhole() within theirs.
bool SetoutModelC::Store2ndDtmPointResult(const ODM::DbPointResultRefC& result) const
{
    if (!m_b2ndDtm) {
        return true;
    }
    if (result.IsNull()) {
        return false;
    }
    return ODM::StoreWhole(result.GetDatabase(), "WP::SetoutModelC::Store2ndDtmPointResult", [&] {
        using RecordT = ACS::Db2ndDTMPointsAccessorC;
        RecordT record;
        record.Attach(result);
        Write(record, &RecordT::Set2ndDtmHeight, GetDouble(MVI_Hgt2ndDtm));
        Write(record, &RecordT::Set2ndDtmHeightDiff, GetDouble(MVI_DelHgt2ndDtm));
        if (const StringC name = GetStr(MVI_Nam2ndDtm); !name.IsEmpty()) {
            record.Set2ndDtmName(name.c_str());
        }
        Write(record, &RecordT::Set2ndDtmFlDir, GetDouble(MVI_ActDirFlw2ndDtm));
        Write(record, &RecordT::Set2ndDtmFlRat, GetDouble(MVI_ActRatFlw2ndDtm));
        return true;
    });
}

// Unlike the second DTM there is no flag to skip this, so it is up to the caller to know that a
// second line is in use.
bool SetoutModelC::Store2ndLinePointResult(const ODM::DbPointResultRefC& result) const
{
    if (result.IsNull()) {
        return false;
    }
    return ODM::StoreWhole(result.GetDatabase(), "WP::SetoutModelC::Store2ndLinePointResult", [&] {
        using RecordT = ACS::Db2ndLinePointsAccessorC;
        RecordT record;
        record.Attach(result);
        if (const StringC name = GetStr(MVI_Nam2ndLine); !name.IsEmpty()) {
            record.Set2ndLinName(name.c_str());
        }
        Write(record, &RecordT::Set2ndLinActCh, GetChainage(MVI_ActSta2ndLine).GetDbl());
        Write(record, &RecordT::Set2ndLinActHos, GetDouble(MVI_ActHosPnt2ndLine));
        Write(record, &RecordT::Set2ndLinActVos, GetDouble(MVI_ActVosPnt2ndLine));
        // If the offsets of the second line are switched off, this and the height difference below
        // are stored as 0.0 rather than left out, because the block then answers with a valid 0.0.
        Write(record, &RecordT::Set2ndLinDefHos, GetDouble(MVI_DefOff2ndLine));
        Write(record, &RecordT::Set2ndLinDefVos, GetDouble(MVI_DefHgtDif2ndLine));
        return true;
    });
}

// Fills the header fields that all setout models share: names of the jobs, name of the layer and
// the type of setout. The caller attaches the header and clears it beforehand if old names should
// not stay.
bool SetoutModelC::StoreCommonApplSettings(ACS::DbHeaderAccessorC& header) const
{
    using SystemT = ABL::AppSystemInfoC;
    SystemT* system = SystemT::Instance();
    // Gives an empty text for a job that is not available, so the name is not asked for then.
    const auto getName = [system](SystemT::JobModeT mode) {
        return system->IsJobAvailable(mode) ? system->GetJobName(mode) : StringC();
    };
    if (system->IsJobAvailable(SystemT::JM_DtmJob)) {
        header.SetDtmJobName(getName(SystemT::JM_DtmJob).c_str());
    }
    const ConfigContainerC& container = *ConfigContainerC::Instance();
    // Checking a DTM has no layer, so the name of the selected DTM takes the place of the layer
    // name.
    const StringC layer = GetStr(container.GetActiveSetoutType() == SO_CheckDtm ? MVI_NamSelDtm : MVI_NamLay);
    if (!layer.IsEmpty()) {
        header.SetLayerName(layer.c_str());
    }
    if (system->IsJobAvailable(SystemT::JM_DataJob)) {
        header.SetCtrlJobName(getName(SystemT::JM_DataJob).c_str());
    }
    // Ties a job to the application it belongs to and to the setter of its field.
    struct JobT {
        unsigned m_uApplicationId;
        SystemT::JobModeT m_eMode;
        void (ACS::DbHeaderAccessorC::*m_pSet)(const wchar_t*);
    };
    static constexpr JobT jobs[] = {
        {ODM::DbApplicationC::AT_Wendpath, SystemT::JM_RoadJob, &ACS::DbHeaderAccessorC::SetRoadJobName},
        {ODM::DbApplicationC::AT_Tunneling, SystemT::JM_TunnelJob, &ACS::DbHeaderAccessorC::SetTunnelJobName},
        {12050, SystemT::JM_RailJob, &ACS::DbHeaderAccessorC::SetRailJobName},
    };
    for (const JobT& job : jobs) {
        // What counts is whether the application has a configuration. If it does but its job is
        // not available, the name is written as an empty text.
        if (container.GetConfigByApplId(job.m_uApplicationId) != nullptr) {
            (header.*job.m_pSet)(getName(job.m_eMode).c_str());
        }
    }
    // The model supplies the type itself, such as "Check Layer" or "Stake Layer" from LayerModelC.
    StoreSetoutType(header);
    return true;
}

}  // namespace WP
