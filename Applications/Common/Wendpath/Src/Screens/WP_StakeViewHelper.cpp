/*
 * Links the setout model with the stake calculator of the navigation view, in both directions.
 * Configure hands tolerances, mode and orientation from the road settings to the calculator, and
 * Init then switches it on. When the setout model reports that everything has changed, Draw
 * supplies the reference, the differences and the two points. The calculator answers with
 * NC_Computed, after which its results are adapted to the chainage and walking direction, written
 * back to the model and shown. The setout model stays the same for the life of the helper, while
 * settings and calculator are looked up at each use.
 */
#include "WP_StakeViewHelper.h"

#include "API_Assert.h"
#include "GMAT_Angle.h"
#include "GMAT_Constants.h"
#include "GMP_Line.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_NavigationViewManager.h"
#include "GUI_ModelHandler.h"
#include "OBS_Observer.h"
#include "WP_ConfigContainer.h"
#include "WP_ModelManager.h"
#include "WP_ObjectWizardModel.h"
#include "WP_RoadConfigModel.h"
#include "WP_RoadModel.h"
#include "WP_ScaleFactor.h"
#include "WP_SetoutMethod.h"
#include "WP_SetoutModel.h"

#include <cmath>
#include <limits>

namespace WP {

namespace {

using C = RoadConfigModelC;
using CalculatorT = MAT::StakeCalculatorC;

// Passed on in place of a difference that is not known. Zero would read as standing exactly on the
// point.
constexpr double UNKNOWN_DIFFERENCE = 10000.0;

double OrUnknown(const RCL::DoubleC& value)
{
    return value.IsValid() ? value.GetDbl() : UNKNOWN_DIFFERENCE;
}

/// A limit that the user has cleared is out of reach.
double ReadLimit(const C& settings, int item, double cleared = std::numeric_limits<double>::infinity())
{
    // The result is not checked on purpose: an item without a value must leave the variable as it
    // is, so that the fallback is returned.
    settings.GetItemVal(item, cleared);
    return cleared;
}

short ReadQualityType(const C& settings)
{
    short type = 0;
    VERIFY(settings.GetItemVal(C::MI_nQualityCheckType, type));
    return type;
}

// QUAL_Other is handled like chainage and offset, both for the tolerance mode and for the
// differences that Draw supplies.
bool IsByChainage(short qualityType)
{
    return qualityType == QUAL_ChOffHt || qualityType == QUAL_ChOff || qualityType == QUAL_Other;
}

// Sets both tolerances on every path, so nothing remains from an earlier quality type.
// QUAL_ChOffHt gives mode 2 with chainage and offset limits plus a height tolerance, QUAL_Pos
// gives mode 1 with one position limit and no height, and QUAL_Ht checks the height alone.
void ConfigureTolerances(CalculatorT& calculator, const C& settings)
{
    bool checks = false;
    VERIFY(settings.GetItemVal(C::MI_bQualityCheck, checks));
    if (!checks) {
        calculator.SetVerticalTolerance(0, 0.0, 0.0);
        calculator.SetHorizontalTolerance(0, 0.0, 0.0);
        return;
    }
    const short type = ReadQualityType(settings);
    if (type == QUAL_PosHt || type == QUAL_Pos) {
        calculator.SetHorizontalTolerance(1, ReadLimit(settings, C::MI_dPositionLimit), 0.0);
    } else if (IsByChainage(type)) {
        calculator.SetHorizontalTolerance(2, ReadLimit(settings, C::MI_dChainageLimit),
                                          ReadLimit(settings, C::MI_dOffsetLimit));
    } else {
        calculator.SetHorizontalTolerance(0, 0.0, 0.0);
    }
    if (type == QUAL_ChOffHt || type == QUAL_PosHt || type == QUAL_Ht) {
        // The calculator counts up to the point to stake, the limits up from it.
        constexpr double lowest = -std::numeric_limits<double>::infinity();
        // Both limits change their sign, and the lower one comes first. Limits of -0.02 down and
        // 0.03 up are passed as 0.02 and -0.03. A cleared lower limit has to fall back to minus
        // infinity here, so that it becomes plus infinity once negated.
        calculator.SetVerticalTolerance(1, -ReadLimit(settings, C::MI_dHeightLimitDown, lowest),
                                        -ReadLimit(settings, C::MI_dHeightLimitUp));
    } else {
        calculator.SetVerticalTolerance(0, 0.0, 0.0);
    }
}

/// As an alignment reference the calculator takes the element of the centreline at the point.
bool SupplyAlignment(CalculatorT& calculator, const SetoutMethodI* method, const SetoutModelC& model)
{
    // The only way to return false, on which Draw gives up. A missing polyline still returns true
    // and leaves the reference segment as it was.
    if (!VERIFY(method != nullptr)) {
        return false;
    }
    // A negative station increment stands for walking against the chainage.
    if (model.GetDouble(MVI_DefStaInc) < 0.0) {
        // The user walks back: ahead is the other way.
        const GMP::LineC along = model.GetLine(MVI_ActOffLineCtl);
        const RCL::DoubleC ahead = model.GetDouble(MVI_ActTngCtl);
        GMP::LineC back;
        // Adding half a turn to the tangent reverses it: 0.5 rad becomes about 3.64 rad. If the
        // line is empty, the tangent invalid or the creation fails, the centreline element below
        // is used in its own direction.
        if (!along.IsEmpty() && ahead.IsValid() &&
            back.Create(*along.GetFromPoint(), GMAT::DirectionFromBearing(ahead.GetDbl() + GMAT::PI), 1.0) == S_OK) {
            calculator.SetReferenceSegment(back, true);
            return true;
        }
    }
    GMP::RefCountPtrC<RCL::Polyline3DInfoI> info;
    if (method->GetPolyline3DInfoCollection().GetItem(0, info) && !info.IsNull()) {
        const auto segment = info->GetGeometry();
        if (!segment.IsNull()) {
            calculator.SetReferenceSegment(*segment, true);
        }
    }
    return true;
}

void SupplyPoint(CalculatorT& calculator, const SetoutModelC& model)
{
    // Only the position in plan matters for orientation, so the height is left undefined.
    calculator.SetOrientationPoint(
        {model.GetDouble(MVI_KnwEst).GetDbl(), model.GetDouble(MVI_KnwNor).GetDbl(), GMP::UNDEFINED});
}

/// The same way as the arrows show: where the line bends, the straight one is another.
void GoAlongTheLine(CalculatorT::ResultC& result)
{
    // Without a result from the calculator, or with neither component known, its own arrows stay
    // as they are.
    if (!result.goInOut.valid || (!result.longitudinal.valid && !result.lateral.valid)) {
        return;
    }
    // One missing component counts as zero, so the other can still be shown.
    const double ahead = result.longitudinal.valid ? result.longitudinal.value : 0.0;
    const double right = result.lateral.valid ? result.lateral.value : 0.0;
    result.goInOut.value = ahead;
    result.goLeftRight.value = right;
    // For 3 ahead and 4 to the right the distance is 5 and the turn atan2(4, 3), about 0.93 rad to
    // the right. On the point itself there is no direction, so the turn is marked invalid.
    result.goDistance.value = std::hypot(ahead, right);
    result.turnLeftRight = {std::atan2(right, ahead), result.goDistance.value > 0.0};
}

/// The point to stake, at its height.
GMP::Point3DC GetStakePoint(const SetoutModelC& model, bool alongAlignment)
{
    // With a defined station its coordinates are taken. Without one, alignment mode falls back to
    // the design point if both of its coordinates are valid. Otherwise the plan position is
    // undefined and only the height is given.
    const bool isDefined = model.GetChainage(MVI_DefSta).IsValid();
    // Actual height plus vertical difference: 100.00 and -0.25 give a height to stake of 99.75.
    const double height = (model.GetDouble(MVI_ActHgt) + model.GetDouble(MVI_BulVt)).GetDbl();
    if (isDefined) {
        return {model.GetDouble(MVI_DefEst).GetDbl(), model.GetDouble(MVI_DefNor).GetDbl(), height};
    }
    const RCL::DoubleC easting = model.GetDouble(MVI_DesEst);
    const RCL::DoubleC northing = model.GetDouble(MVI_DesNor);
    if (alongAlignment && easting.IsValid() && northing.IsValid()) {
        return {easting.GetDbl(), northing.GetDbl(), height};
    }
    return {GMP::UNDEFINED, GMP::UNDEFINED, height};
}

}  // namespace

// Holds what the helper keeps between calls, out of sight of its header.
class StakeViewHelperDataC {
public:
    StakeViewHelperDataC(OBS::Param0T onModelChanged, OBS::Param0T onCalculatorChanged, OBS::CommandC* owner)
        : m_modelObserver(onModelChanged, owner, 0), m_calculatorObserver(onCalculatorChanged, owner, 0)
    {
    }

    OBS::ObserverC m_modelObserver;
    OBS::ObserverC m_calculatorObserver;
    GSV::GeospatialViewCtrlC* m_pView = nullptr;
    SetoutModelC* m_pSetoutModel = nullptr;  ///< that of construction time
    GUI::ModelHandlerC m_modelHandler;       ///< keeps it alive
};

StakeViewHelperC::StakeViewHelperC(GSV::GeospatialViewCtrlC* view)
    : m_pData(std::make_unique<StakeViewHelperDataC>(methodToParam(&StakeViewHelperC::OnSetoutModelChanged),
                                                     methodToParam(&StakeViewHelperC::OnStakeCalculatorChanged), this))
{
    m_pData->m_pView = view;
    // Taken once: if another setout model becomes active later, this helper goes on with the old
    // one and a new helper is needed.
    m_pData->m_pSetoutModel = ConfigContainerC::Instance()->GetActiveSetoutModel();
    VERIFY(m_pData->m_modelHandler.SetModel(m_pData->m_pSetoutModel));
    if (m_pData->m_pSetoutModel != nullptr) {
        m_pData->m_modelObserver.Attach(m_pData->m_pSetoutModel->GetSubject());
    }
    if (CalculatorT* calculator = GetStakeCalculator(); calculator != nullptr) {
        m_pData->m_calculatorObserver.Attach(calculator->GetSubject());
    }
}

// Defined here because unique_ptr needs the complete StakeViewHelperDataC to delete it.
StakeViewHelperC::~StakeViewHelperC() = default;

// Null without a view or without a navigation manager, so every caller has to check the result.
CalculatorT* StakeViewHelperC::GetStakeCalculator() const
{
    const GSV::NavigationViewManagerC* navigation =
        m_pData->m_pView == nullptr ? nullptr : m_pData->m_pView->GetNavigationViewManager();
    return VERIFY(navigation != nullptr) ? navigation->GetStakeCalculator() : nullptr;
}

SetoutModelC* StakeViewHelperC::GetSetoutModel() const
{
    return m_pData->m_pSetoutModel;
}

void StakeViewHelperC::Configure()
{
    CalculatorT* calculator = GetStakeCalculator();
    const C* settings = ConfigContainerC::Instance()->GetActiveRoadConfigModel();
    if (calculator == nullptr || !VERIFY(settings != nullptr)) {
        return;
    }
    ConfigureTolerances(*calculator, *settings);
    short mode = STAKE_Polar;
    VERIFY(settings->GetItemVal(C::MI_nStakeModeType, mode));
    // A mode out of range is reported and leaves the calculator's polar setting alone.
    if (VERIFY(mode >= 0 && mode <= 2)) {
        calculator->SetPolar(mode == STAKE_Polar);
    }
    // Indexed by the value of GetOrientation, so the order has to match the ORIENTATE_ constants.
    // The values 2, 3 and 4 all lead to OR_Point, and 5 leads to OR_Arrow.
    static constexpr int orientations[] = {
        CalculatorT::OR_North,     CalculatorT::OR_Sun,       CalculatorT::OR_Point,
        CalculatorT::OR_Point,     CalculatorT::OR_Point,     CalculatorT::OR_Arrow,
        CalculatorT::OR_AtStation, CalculatorT::OR_ToStation, CalculatorT::OR_Alignment,
    };
    const short kind = settings->GetOrientation();
    // Guards the table access. With a kind outside 0 to 8 the previous orientation stays in force,
    // and the settings further down are not applied.
    if (!VERIFY(kind >= 0 && kind < static_cast<int>(std::size(orientations)))) {
        return;
    }
    calculator->SetOrientation(orientations[kind]);
    calculator->Refresh(false);
    bool nearest = false;
    VERIFY(settings->GetItemVal(C::MI_bBullsEyeNearestHalfMeter, nearest));
    calculator->SetNearestHalfMetre(nearest);
}

// Configure has to come first, because SetReverse calls Draw, which chooses its reference by the
// orientation set there. The calculator is enabled last, when it has received its inputs.
void StakeViewHelperC::Init()
{
    Configure();
    CalculatorT* calculator = GetStakeCalculator();
    if (calculator != nullptr) {
        calculator->SetDifferences(UNKNOWN_DIFFERENCE, UNKNOWN_DIFFERENCE);
        SetReverse(IsReverse());
        calculator->Enable(true);
    }
}

// Feeds the calculator in a fixed order: first the reference that its orientation needs, then the
// differences, then the points. The results are not read here; they arrive through the
// calculator's notification.
void StakeViewHelperC::Draw()
{
    CalculatorT* calculator = GetStakeCalculator();
    const SetoutModelC* model = GetSetoutModel();
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    const C* settings = configs.GetActiveRoadConfigModel();
    const bool hasRoad = dynamic_cast<RoadModelC*>(ModelManagerC::Instance()->GetModel(MODEL_Road)) != nullptr;
    if (calculator == nullptr || !VERIFY(model != nullptr && settings != nullptr && hasRoad)) {
        return;
    }
    switch (calculator->GetOrientation()) {
        case CalculatorT::OR_Alignment:
            if (!SupplyAlignment(*calculator, configs.GetActiveSetoutMethod(), *model)) {
                return;
            }
            break;
        case CalculatorT::OR_Point:
            SupplyPoint(*calculator, *model);
            break;
        case CalculatorT::OR_AtStation:
        case CalculatorT::OR_ToStation:
        case CalculatorT::OR_Sun:
            SupplyOrientationData();
            break;
        case CalculatorT::OR_North:
        case CalculatorT::OR_Arrow:
            break;
        default:
            VERIFY(!"an orientation");
            return;
    }
    const GMP::Point3DC point(model->GetDouble(MVI_ActEst).GetDbl(), model->GetDouble(MVI_ActNor).GetDbl(),
                              model->GetDouble(MVI_ActHgt).GetDbl());
    // Without a current position both points are withdrawn, so that no arrows remain from the last
    // one.
    if (point.IsEmpty()) {
        calculator->SetStakePoint({}, false);
        calculator->SetCurrentPoint({}, false);
        calculator->SetDifferences(0.0, 0.0);
        return;
    }
    const bool alongAlignment = calculator->GetOrientation() == CalculatorT::OR_Alignment;
    // Without a defined station the differences have a meaning only along the alignment. In any
    // other orientation both are passed as UNKNOWN_DIFFERENCE, even if the model holds values.
    const bool known = model->GetChainage(MVI_DefSta).IsValid() || alongAlignment;
    if (IsByChainage(ReadQualityType(*settings))) {  // before the points, which compute
        calculator->SetDifferences(known ? OrUnknown(model->GetDouble(MVI_DelSta)) : UNKNOWN_DIFFERENCE,
                                   known ? OrUnknown(model->GetDouble(MVI_DelHosPntStk)) : UNKNOWN_DIFFERENCE);
    }
    calculator->SetCurrentPoint(point, true);
    calculator->SetStakePoint(GetStakePoint(*model, alongAlignment), true);
}

// The order matters: UpdateStoInfo copies the results that ModifyStakeCalculatorResults has just
// corrected, and the refresh at the end brings the corrected values to the display.
void StakeViewHelperC::HandleStakeCalcEvent(CalculatorT::NotifyCodeT code)
{
    if (code != CalculatorT::NC_Computed) {
        return;
    }
    ModifyStakeCalculatorResults();
    UpdateStoInfo();
    if (CalculatorT* calculator = GetStakeCalculator(); calculator != nullptr) {
        calculator->Refresh(false);
    }
}

void StakeViewHelperC::ModifyStakeCalculatorResults()
{
    CalculatorT* calculator = GetStakeCalculator();
    const SetoutModelC* model = GetSetoutModel();
    if (calculator == nullptr || !VERIFY(model != nullptr)) {
        return;
    }
    // An invalid number only clears the flag and leaves the old value standing, so readers must
    // look at the flag first.
    const auto set = [](CalculatorT::ValueT& value, const RCL::DoubleC& number) {
        value.valid = number.IsValid();
        if (value.valid) {
            value.value = number.GetDbl();
        }
    };
    CalculatorT::ResultC& result = calculator->GetResult();
    const bool isDefined = model->GetChainage(MVI_DefSta).IsValid();
    set(result.chainageDifference, isDefined ? GridDistToGround(model->GetDouble(MVI_DelSta)) : RCL::DoubleC());
    result.noDefinedStation = !isDefined;
    const bool alongAlignment = calculator->GetOrientation() == CalculatorT::OR_Alignment;
    const RCL::ChainageC chainage = model->GetChainage(MVI_ActSta);
    if (result.stationShown && chainage.IsValid()) {
        const ObjectWizardModelC* task = ConfigContainerC::Instance()->GetActiveObjectWizardModel();
        if (!VERIFY(task != nullptr)) {
            return;
        }
        // Chainage and differences are kept on the grid, while the user measures on the ground,
        // hence the conversion before display.
        result.station.value = GridChainToGround(chainage, task->GetChainageStringline().Get()).GetDbl();
        if (alongAlignment) {
            result.stationPending = false;
        }
    }
    set(result.offsetDifference, GridDistToGround(model->GetDouble(MVI_DelHosPntStk)));
    if (model->GetDouble(MVI_DefStaInc) < 0.0) {  // the user walks back
        // Walking back turns the user round, so ahead and right both change sign: 2.0 and 0.5
        // become -2.0 and -0.5. This must precede the arrows below, which are made from these
        // values.
        result.chainageDifference.value = -result.chainageDifference.value;
        result.offsetDifference.value = -result.offsetDifference.value;
    }
    // Chainage and an offset at an angle of the user's own are not at right angles, as arrows are.
    if (alongAlignment && !model->IsOffsetSkew()) {
        // As the user looks, like the map.
        const double view = calculator->IsReverse() ? -1.0 : 1.0;
        // A reversed view changes the sign once more. The -2.0 of someone walking back is shown as
        // 2.0 when the view is reversed too.
        result.longitudinal = {view * result.chainageDifference.value, result.chainageDifference.valid};
        result.lateral = {view * result.offsetDifference.value, result.offsetDifference.valid};
        GoAlongTheLine(result);
    }
}

// Copies the four guidance values into the setout model, for screens that read them there.
void StakeViewHelperC::UpdateStoInfo()
{
    CalculatorT* calculator = GetStakeCalculator();
    SetoutModelC* model = GetSetoutModel();
    if (calculator == nullptr || !VERIFY(model != nullptr)) {
        return;
    }
    const CalculatorT::ResultC& result = calculator->GetResult();
    const std::pair<int, const CalculatorT::ValueT&> values[] = {
        {MVI_StkOutGoInOut, result.goInOut},
        {MVI_StkOutGoLftRgt, result.goLeftRight},
        {MVI_StkOutGoDist, result.goDistance},
        {MVI_StkOutTurnLftRgt, result.turnLeftRight},
    };
    for (const auto& [item, value] : values) {
        // An invalid result overwrites the item with an invalid number, so no old value is left
        // behind. Each item is announced as soon as it is set, so an observer of the first may
        // still find the old value of the last.
        model->SetDouble(item, value.valid ? RCL::DoubleC(value.value) : RCL::DoubleC());
        model->GetSubject()->Notify(item, 0);
    }
}

void StakeViewHelperC::OnStakeCalculatorChanged(int code, int)
{
    HandleStakeCalcEvent(static_cast<CalculatorT::NotifyCodeT>(code));
}

void StakeViewHelperC::OnSetoutModelChanged(int code, int)
{
    // UpdateStoInfo notifies the same subject with item codes. These must differ from
    // SM_AllChanged, or each result would start another Draw.
    if (code == SetoutModelC::SM_AllChanged) {
        Draw();
    }
}

// The flag is held twice: the model's copy is what IsReverse reads, the calculator's is what turns
// the view. Both are set before Draw, so that it computes with the new direction. Without a
// calculator neither is changed.
void StakeViewHelperC::SetReverse(bool reverse)
{
    CalculatorT* calculator = GetStakeCalculator();
    SetoutModelC* model = GetSetoutModel();
    if (calculator != nullptr && VERIFY(model != nullptr)) {
        model->SetOrientationReverse(reverse);
        calculator->SetReverse(reverse);
        Draw();
    }
}

// False without a calculator, even if the model has the flag set.
bool StakeViewHelperC::IsReverse() const
{
    const SetoutModelC* model = GetSetoutModel();
    return GetStakeCalculator() != nullptr && VERIFY(model != nullptr) && model->IsOrientationReverse();
}

// Check tasks have no use for the key, nor have the arrow and at-station orientations; every other
// kind offers it.
bool StakeViewHelperC::IsReverseKeyNeeded() const
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    if (IsCheckType(configs.GetActiveSetoutType())) {
        return false;
    }
    const C* settings = configs.GetActiveRoadConfigModel();
    if (!VERIFY(settings != nullptr)) {
        return false;
    }
    const short kind = settings->GetOrientation();
    return kind != ORIENTATE_Arrow && kind != ORIENTATE_AtStation;
}

}  // namespace WP
