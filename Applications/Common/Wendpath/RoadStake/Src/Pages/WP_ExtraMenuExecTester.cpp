/*
 * Decides whether a command of the extra menu can be run at this moment. CanExecute first asks the
 * base class and makes sure that a setout is active with all its models, then tests what the
 * single command needs: a valid value, a flag of the setout model or a line of the cross section.
 * Nothing is changed here, so the answer holds only for the values of the moment.
 */
#include "WP_ExtraMenuExecTester.h"

#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "WP_ConfigContainer.h"
#include "WP_ObjectWizardModel.h"
#include "WP_SetoutModel.h"
#include "WP_SetoutType.h"

namespace WP {

namespace {

bool HasDtmJob()
{
    // A job that counts as available may still have no database, so both are asked for.
    ABL::AppSystemInfoC& system = *ABL::AppSystemInfoC::Instance();
    return system.IsJobAvailable(ABL::AppSystemInfoC::JM_DtmJob) &&
           system.GetJobDatabase(ABL::AppSystemInfoC::JM_DtmJob) != nullptr;
}

/// Not while the reference point of an advanced slope is staked.
bool CanChangeSlope(const SetoutModelC& model, const ObjectWizardModelC& wizard)
{
    // Refuses only when all the conditions hold together. With an advanced slope and MVI_Slp158
    // set, method 3 gives false, while methods 1 and 2 still give true.
    const int method = wizard.GetSlopeMethod();
    return !(wizard.IsApplyAdvancedSlope() && method != 1 && method != 2 && model.GetBool(MVI_Slp158));
}

bool IsMetOnce(const CrossSectionC& section, const ElementIdentityC& line)
{
    RCL::CollectionC<GMP::RefCountPtrC<RCL::SectionNodeC>> nodes;
    // A line that is missing from the section and one that is met twice are both refused, because
    // neither gives one definite node.
    return section.GetNodeCollect(line, nodes) == 1;
}

/// Both lines of the slope have to be there.
bool CanShiftReferenceLine(const SetoutModelC& model, const ObjectWizardModelC& wizard, int setoutType)
{
    // Two different lines need at least two nodes, so a shorter section is turned down before any
    // search.
    const auto section = model.GetSection();
    if (section.IsNull() || section->GetNodeCount() < 2) {
        return false;
    }
    // Staking and checking are treated alike. What counts is whether the left and right lines of
    // the slope or those of the cross slope are looked up; any other setout type is asserted.
    const bool isSlope = setoutType == SO_StakeSlope || setoutType == SO_CheckSlope;
    if (!isSlope && !VERIFY(setoutType == SO_StakeXSlope || setoutType == SO_CheckXSlope)) {
        return false;
    }
    return IsMetOnce(*section, wizard.GetSelectedLineId(isSlope ? LINE_LftSlope : LINE_LftXSlope)) &&
           IsMetOnce(*section, wizard.GetSelectedLineId(isSlope ? LINE_RgtSlope : LINE_RgtXSlope));
}

}  // namespace

bool ExtraMenuExecTesterC::CanExecute() const
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    const int type = configs.GetActiveSetoutType();
    // Type 0 ends here, before the models are fetched, so it doesn't set off the assertion below.
    if (!DefaultExecuteTesterC::CanExecute() || type == 0) {
        return false;
    }
    const SetoutModelC* const model = configs.GetActiveSetoutModel();
    const ObjectWizardModelC* const wizard = configs.GetActiveObjectWizardModel();
    if (!VERIFY(model != nullptr && wizard != nullptr && configs.GetActiveRoadConfigModel() != nullptr &&
                configs.GetActiveConfig() != nullptr)) {
        return false;
    }
    const bool hasAngle = model->IsOffsetSkew();
    switch (GetId()) {
        case EXC_HeightFromDtm:
            return HasDtmJob();
        case EXC_ManualSlope:
            return CanChangeSlope(*model, *wizard);
        case EXC_CurrentSlope:
            // The current slope is taken from the measured position, so there has to be one.
            return !model->GetPt3D(MVI_ActPnt).IsEmpty() && CanChangeSlope(*model, *wizard);
        case EXC_ResetSlope:
            return model->GetBool(MVI_Slp170) && CanChangeSlope(*model, *wizard);
        case EXC_SurfaceReferencePeg:
            return !model->GetBool(MVI_Slp165) && model->GetDouble(MVI_ActVosPntHng).IsValid();
        case EXC_ReferencePeg:
            return model->GetDouble(MVI_ActHgt).IsValid() && model->GetDouble(MVI_Slp155).IsValid() &&
                   !model->GetBool(MVI_Slp158);
        case EXC_ApplyCurrentChainage:
            // The slope test applies only to a type that is both a stake type and a slope type.
            // For the others a valid chainage is enough.
            return model->GetChainage(MVI_ActSta).IsValid() &&
                   (!IsStakeType(type) || !IsSlopeType(type) || CanChangeSlope(*model, *wizard));
        case EXC_ShiftReferenceLine:
            return CanShiftReferenceLine(*model, *wizard, type);
        case EXC_LayerInformation:
            // The order matters: the section is tested for null before its nodes are counted.
            return model->GetChainage(MVI_ActSta).IsValid() && !model->GetSection().IsNull() &&
                   model->GetSection()->GetNodeCount() > 0;
        case EXC_CurrentAngle:
            // This command needs a skew offset, while staking an intersection needs there to be
            // none, so the two are never offered together.
            return !configs.IsCheckSetoutActive() && model->GetChainage(MVI_DefSta).IsValid() && hasAngle;
        case EXC_StakeIntersection:
            return wizard->IsCalcProjToSecondLine() && !hasAngle;
        case EXC_StakePoint:
        case EXC_RestartSearch:
        case EXC_BoxBase:
        case EXC_AlignmentInformation:
        case EXC_PositionOnly:
        case EXC_RailInformation:
            return true;
        case EXC_ResetBacksight:
            VERIFY(!"for the total station's own tester");
            return false;
        // A command not listed above is refused, so a new one needs its own case before it can
        // run.
        default:
            return false;
    }
}

}  // namespace WP
