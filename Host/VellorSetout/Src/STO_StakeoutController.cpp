/*
 * Runs the staking out: it leads the surveyor to the target, takes part in storing the peg and
 * moves on to the next point. A new position goes through Recalculate, which first checks the
 * target against the job, then works out direction and way and passes them to map, sound and page.
 * A new target comes in through ShowTarget, which proposes an id, aligns the calculator and ends
 * in Recalculate, too. A store measures its deviation in WriteDifferences, marks the target in
 * MarkTarget and ends in FinishStore; these share values in StateT, so their order matters.
 */
#include "STO_StakeoutController.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_JobHelperRef.h"
#include "ABL_PegTarget.h"
#include "ABL_PointIdModel.h"
#include "ABL_PointPlace.h"
#include "ABL_ReportDbError.h"
#include "ABL_SurveyModelPosition.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GLL_SelectionItem.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "OBS_Observer.h"
#include "ODM_DbAbstractPoint.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbTechPointFlagFilter.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "STO_Beep.h"
#include "STO_ConfigModel.h"
#include "STO_Grid.h"
#include "STO_NextPoint.h"
#include "STO_Orientation.h"
#include "STO_StakeCalculator.h"
#include "STO_StakeMap.h"
#include "STO_StakePageDialog.h"
#include "STO_StakeoutDialog.h"
#include "STO_StakeoutModel.h"
#include "STO_Texts.h"

#include <cmath>

namespace STO {
namespace {

StringC AddAffix(const StringC& target, const ConfigModelC& config)
{
    const StringC& text = config.GetPrefixorSuffixStr();
    switch (config.GetStorePtIDMethod()) {
        case ConfigModelC::SPM_Prefix:
            return text + target;
        case ConfigModelC::SPM_Suffix:
            return target + text;
        default:
            return target;
    }
}

}  // namespace

// Members are initialised in the order of their declaration, so m_pOwnModel has to stay above
// m_pModel, which points to it when the caller brings no model of its own.
struct StakeoutControllerC::StateT {
    StateT(StakeoutControllerC* owner, ConfigModelC* config, StakeoutModelC* model)
        : m_pOwnModel(model == nullptr ? std::make_unique<StakeoutModelC>(config) : nullptr),
          m_pModel(model == nullptr ? m_pOwnModel.get() : model),
          m_positions(methodToParam(&StakeoutControllerC::OnPosition), owner),
          m_settings(methodToParam(&StakeoutControllerC::OnSettingsEvent), owner)
    {
        m_holder.SetModel(dynamic_cast<GUI::ModelC*>(m_pModel));
        m_job.Open(ABL::JobHelperC::JUT_DataJob);
    }
    const ConfigModelC& GetConfig() const { return *m_pModel->GetConfigModel(); }

    std::unique_ptr<StakeoutModelC> m_pOwnModel;  ///< one without a sensor
    GUI::ModelHandlerC m_holder;
    StakeoutModelC* m_pModel;
    StakeCalculatorC m_calculator;
    ABL::JobHelperRefC m_job;
    OBS::ObserverC m_positions;
    OBS::ObserverC m_settings;

    OrientationC m_orientation;
    SDI::PositionC m_shownTarget;  ///< by the last ShowTarget
    StringC m_strProposedId;       ///< for its peg
    unsigned m_uRevision = 0;      ///< of the job when the target was read
    bool m_bStarted = false;       ///< has had a position since the activation
    // Of the present store.
    SDI::PositionC m_place;
    // Kept after the store as well: IsStillAtStored asks whether the peg before was within the
    // limit.
    double m_dDeviation = 0.0;
    StringC m_strLimit;      ///< what the user reads when the point is stored beyond a limit
    bool m_bHadPeg = false;  ///< the target, before it
    // Of the one before, until the surveyor chooses a point himself.
    SDI::PositionC m_storedAt;
    StringC m_strStoredId;
};

StakeoutControllerC::StakeoutControllerC(GUI::ApplicationC* application, ConfigModelC* config, StakeoutModelC* model,
                                         int ownDialog, int)
    : m_pState(std::make_unique<StateT>(this, config, model))
{
    if (application != nullptr) {
        SetApplication(application);
    }
    SetModel(m_pState->m_holder.GetModel());
    GetGsvCtrl()->SetJob(m_pState->m_job);
    if (ownDialog != 0) {
        AddDialog(DLG_Stakeout, new StakeoutDialogC(this, GetStakeoutModel(), 1), true);
    }
}

StakeoutControllerC::~StakeoutControllerC()
{
    DestroyMap();  // before the dialog that shows it, which would delete it too
}

StakeoutModelC* StakeoutControllerC::GetStakeoutModel() const
{
    return m_pState->m_pModel;
}

StakeCalculatorC* StakeoutControllerC::GetStakeCalculator() const
{
    return &m_pState->m_calculator;
}

StakePageDialogC* StakeoutControllerC::GetPointSelection() const
{
    const auto* const dialog = dynamic_cast<StakeoutDialogC*>(GetDialog(DLG_Stakeout));
    // Null when the dialog was not added or its page is of another type; whoever calls this has to
    // reckon with that.
    return dialog != nullptr ? dynamic_cast<StakePageDialogC*>(dialog->GetPage(dialog->FindPage(dialog->PG_Stake)))
                             : nullptr;
}

ODM::DbDatabaseC* StakeoutControllerC::GetStakeoutJob() const
{
    return m_pState->m_job.GetDatabase();
}

void StakeoutControllerC::OnInitController()
{
    SetKey(F2, GetText(K_STK_NEAREST));
    SetKey(F5, GetText(K_STK_NEXT));
    SetKey(SHIFT_F2, StringC(0, HT_View));
    // Marks from earlier work are drawn here; FinishStore adds those of the pegs stored from now
    // on.
    if (GetStakeoutJob() != nullptr) {
        const ODM::DbTechPointFlagFilterC staked(ODM::DbTechnicalPointC::FL_Staked, 0);
        for (auto point = ODM::DbTechnicalPointExtentC(GetStakeoutJob()).Query(&staked); !point.IsAtEnd();
             point.Next()) {
            GetMap().MarkStaked(ToGrid(point.Get()->GetPosition()));
        }
    }
    ControllerC::OnInitController();
}

void StakeoutControllerC::OnControllerActivated()
{
    if (IsReturning()) {
        Align();  // the settings may be others now
        // An id that still equals the proposal follows the new affix; one that the surveyor typed
        // himself stays.
        if (const auto* const ids = dynamic_cast<ABL::PointIdModelC*>(m_pState->m_pModel);
            ids != nullptr && ids->GetPointId() == m_pState->m_strProposedId) {
            ProposeId();
        }
        Recalculate();
        return;
    }
    m_pState->m_bStarted = false;
    // With an empty one the ShowTarget below takes the model's target for another one, so the map
    // and the alignment are set up even for the same point as last time.
    m_pState->m_shownTarget = {};
    m_pState->m_orientation.ForgetWalk();
    m_pState->m_settings.Attach(GetStakeoutModel()->GetConfigModel()->GetNotifier());
    if (ABL::SurveyModelPositionI* const source = GetStakeoutModel()->GetPositionSource()) {
        m_pState->m_positions.Attach(source->GetPositionSubject());
    }
    ShowTarget();
}

void StakeoutControllerC::OnControllerClosed(int exitCode)
{
    // Detached before the sound stops, since a further position would run Recalculate and beep
    // again.
    m_pState->m_positions.Detach();
    m_pState->m_settings.Detach();
    StopBeep();
    ControllerC::OnControllerClosed(exitCode);
}

void StakeoutControllerC::OnPosition(int, int)
{
    Recalculate();
}

void StakeoutControllerC::OnSettingsEvent(int event, int payload)
{
    OnAppEvent(event, payload);
}

/// The list of points and the map edit and delete it while the surveyor goes there. True when another one is shown now.
bool StakeoutControllerC::RenewTarget()
{
    StateT& state = *m_pState;
    const ODM::DbDatabaseC* const job = GetStakeoutJob();
    const ODM::DbTechnicalPointRefC target = state.m_pModel->GetTarget();
    // Without a change of the job's revision there is nothing to read again, which keeps this
    // cheap enough to run with each position. A target from another database isn't followed.
    if (job == nullptr || target.IsNull() || target.GetDatabase() != job || job->GetRevision() == state.m_uRevision) {
        return false;
    }
    // Noted before the target is shown: ShowTarget comes back here through Recalculate, and the
    // equal revision is what ends that circle.
    state.m_uRevision = job->GetRevision();
    StakePageDialogC* const page = GetPointSelection();
    if (!target->IsInDB() && page != nullptr) {
        page->SetNoPoint();
        return true;
    }
    const StringC id = state.m_pModel->GetTargetId();
    state.m_pModel->SetTarget(target);
    // The change in the job was about something else. SetTarget has read the point again, and the
    // guidance can go on as it is.
    if (state.m_pModel->GetTargetPosition() == state.m_shownTarget && state.m_pModel->GetTargetId() == id) {
        return false;
    }
    if (page != nullptr && page->IsInitialised()) {
        page->OnTargetChanged(1, 0);  // it may lie somewhere else now, which applications look at
    } else {
        ShowTarget();
    }
    return true;
}

void StakeoutControllerC::Recalculate()
{
    // The new target has already been calculated and shown on the way through ShowTarget.
    if (RenewTarget()) {
        return;
    }
    StateT& state = *m_pState;
    const SDI::PositionC position = state.m_pModel->GetStandpoint();
    SDI::PositionC target = state.m_pModel->GetTargetPosition();
    // Staking in plan alone takes the height from a copy of the target, so no height difference
    // comes out while the model keeps its own.
    if (!state.GetConfig().UsesHeights()) {
        target.SetHeight(GMP::UNDEFINED);
    }
    // The order counts: the walk feeds the orientation, its bearing feeds the calculator, and
    // Calculate turns the way by the value it was given last.
    state.m_orientation.FollowWalk(position, target);
    state.m_orientation.Update(position, state.m_pModel->GetLastPeg(), GetSensorAhead(position));
    state.m_calculator.SetAhead(state.m_orientation.GetBearing());
    state.m_calculator.Calculate(position, target);
    ShowAndSound(position);
    // The exchange runs only once there is a position, so OnStakeoutStarted is called at the first
    // one after an activation and not again.
    if (state.m_calculator.HasPosition() && !std::exchange(state.m_bStarted, true)) {
        OnStakeoutStarted(0, 0);
    }
    OnStakeCalculated();
    RefreshDialog();
}

void StakeoutControllerC::ShowAndSound(const SDI::PositionC& position)
{
    const auto& way = m_pState->m_calculator.GetWay();
    const ConfigModelC& config = m_pState->GetConfig();
    GetMap().ShowPosition(position, way && way->m_dDistance <= config.GetPosCheckLimit());
    Beep(way, config);
}

void StakeoutControllerC::RefreshDialog()
{
    StakePageDialogC* const page = GetPointSelection();
    if (page != nullptr && page->IsInitialised()) {
        page->RefreshControls();
    }
}

void StakeoutControllerC::ShowTarget()
{
    StateT& state = *m_pState;
    // A target shown anew lifts the guard against a double store. FinishStore therefore sets the
    // place after it has moved on.
    state.m_storedAt = {};
    const SDI::PositionC target = state.m_pModel->GetTargetPosition();
    // The map starts over with its zoom and the line is looked up again only for another place;
    // the same point chosen twice leaves a zoom by hand alone.
    const bool isOther = !(target == state.m_shownTarget);
    state.m_shownTarget = target;
    ProposeId();
    if (isOther) {
        GetMap().ShowTarget(target, state.GetConfig().GetPosCheckLimit());
        Align();
        OnTargetShown();
    }
    Recalculate();
}

void StakeoutControllerC::ProposeId()
{
    auto* const ids = dynamic_cast<ABL::PointIdModelC*>(m_pState->m_pModel);
    // Without a target id the proposal would be the bare affix, so the id in the model stays.
    if (ids != nullptr && !m_pState->m_pModel->GetTargetId().IsEmpty()) {
        m_pState->m_strProposedId = MakePointId();
        ids->SetPointId(m_pState->m_strProposedId);
    }
}

/// Offices have ids that don't fit. Ids of one design begin alike, so a second one of these keeps its end, too.
StringC StakeoutControllerC::MakePointId() const
{
    constexpr int longest = ODM::DbAbstractPointC::MAX_POINT_ID_SIZE;

    const StringC whole = AddAffix(GetStakeoutModel()->GetTargetId(), m_pState->GetConfig());
    StringC id = whole.Left(longest);
    // An id that fits is taken without a look at the job. With room for 16, a longer one is first
    // cut to 16; if that is taken, the first 7 signs, ~ and the last 8 follow, then 6, ~2~ and the
    // last 7, and so on until one is free.
    for (int number = 1; whole.GetLength() > longest && IsTaken(id); ++number) {
        const StringC gap = number == 1 ? StringC(L"~") : StringC("~" + std::to_string(number) + "~");
        const int kept = longest - gap.GetLength();
        id = whole.Left(kept / 2) + gap + whole.Mid(whole.GetLength() - kept + kept / 2);
    }
    return id;
}

/// By something else than an earlier peg for the target.
bool StakeoutControllerC::IsTaken(const StringC& id) const
{
    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    // FindReplaced gives what a new peg under this id would replace. If there is something, the id
    // may be used again; if not, it belongs to another point.
    return job != nullptr && !ODM::DbAbstractPointC::Find(job, id).IsNull() && FindReplaced(id).m_points.empty();
}

void StakeoutControllerC::Align()
{
    m_pState->m_orientation.Prepare(m_pState->GetConfig(), GetStakeoutJob());
    if (BuildOrientationLine()) {
        m_pState->m_calculator.SetAlignment(GetStakeoutModel()->GetOriLine());
    } else {
        // An empty line takes the alignment away, and the calculator goes by the bearing of the
        // orientation.
        m_pState->m_calculator.SetAlignment({});
    }
}

bool StakeoutControllerC::BuildOrientationLine()
{
    const GMP::LineC line = FindOrientationLine(m_pState->GetConfig(), GetStakeoutJob(), m_pState->m_shownTarget);
    GetStakeoutModel()->SetOriLine(line);
    return !line.IsEmpty();
}

double StakeoutControllerC::GetSensorAhead(const SDI::PositionC&) const
{
    return GMP::UNDEFINED;
}

StringC StakeoutControllerC::GetAheadText() const
{
    return m_pState->m_calculator.HasAlignment() ? GetText(L_STK_AHEAD_LINE) : m_pState->m_orientation.GetText();
}

// The next point.

bool StakeoutControllerC::FindNextPoint(const SDI::PositionC& position, bool onlyUnstaked,
                                        ODM::DbTechnicalPointRefC& point)
{
    const NextPointsC points(GetStakeoutJob(), GetStakeoutModel()->GetTarget(), onlyUnstaked);
    const auto nearest = points.FindNearest(position);
    point = nearest.IsNull() ? point : nearest;
    return !nearest.IsNull();
}

bool StakeoutControllerC::StepOn()
{
    StakePageDialogC& page = *GetPointSelection();
    // Whoever stakes a point that had a peg already is going through staked points again, so the
    // next one may be staked, too. Otherwise these are passed over.
    return m_pState->m_bHadPeg ? page.StepToNextPoint() : page.StepToUnstakedPoint();
}

/// In the order of the list, those that were passed by come at its end.
bool StakeoutControllerC::SelectNextPoint()
{
    StakePageDialogC* const page = GetPointSelection();
    if (page == nullptr) {
        return false;
    }
    // The list goes first if the settings want it. When it has nothing behind the row, or isn't to
    // be used, the unstaked point nearest to the surveyor is taken, and without one the target is
    // emptied.
    bool isFound = m_pState->GetConfig().GetNextPointUse() != 0 && StepOn();
    if (!isFound) {
        SDI::PositionC place = GetStakeoutModel()->GetStandpoint();
        if (place.GetCoordinates().IsEmpty()) {
            place = GetStakeoutModel()->GetTargetPosition();  // the peg that was staked before the position got lost
        }
        ODM::DbTechnicalPointRefC point;
        isFound = FindNextPoint(place, true, point) && page->SetPoint(point);
        if (!isFound) {
            page->SetNoPoint();
        }
    }
    ShowTarget();
    return isFound;
}

/// The dots of a point lie on each other: meant is the point, not the measurement or the peg that was hit, also where
/// that one was set for another point.
bool StakeoutControllerC::OnMapSelection(int, int type)
{
    const GSV::SelectionC& selection = *GetGsvCtrl()->GetSelection();
    StakePageDialogC* const page = GetPointSelection();
    if (type != GSV::OT_Point || page == nullptr || selection.GetItemCount() == 0) {
        return false;
    }
    auto point = ABL::FindPlaceOfTap(selection.GetItem(selection.GetItemCount() - 1).GetPointRef());
    if (!point.IsNull() && !ABL::IsGiven(point)) {
        const SDI::PositionC place = ToGrid(point->GetPosition());
        const auto isThere = [&place](const ODM::DbTechnicalPointRefC& given) {
            return !given.IsNull() && GetPlanDistance(place, ToGrid(given->GetPosition())) <= ABL::FAR_FROM_MEAN;
        };
        const auto own = ABL::FindPointOfPeg(point);
        const auto given = NextPointsC(GetStakeoutJob(), {}, false).FindNearest(place);
        const bool isOwnThere = !(own == point) && isThere(own);  // another one may lie above or below it
        // A peg set for A but standing at B selects B; one standing at A selects A even if another
        // given point lies nearer. Where no given point is close enough, it is A again. A
        // measurement with none close by stays itself.
        point = !isOwnThere && isThere(given) ? given : own;
    }
    return page->SetPoint(point);
}

void StakeoutControllerC::OnF2Pressed()
{
    StakePageDialogC* const page = GetPointSelection();
    const SDI::PositionC position = GetStakeoutModel()->GetStandpoint();
    ODM::DbTechnicalPointRefC point;
    if (page != nullptr && FindNextPoint(position, true, point)) {
        page->SetPoint(point);
    } else {
        GUI::ShowInfoText(GetText(position.GetCoordinates().IsEmpty() ? L_STK_WAITING : L_STK_NO_POINT));
    }
}

void StakeoutControllerC::OnF5Pressed()
{
    StakePageDialogC* const page = GetPointSelection();
    if (page != nullptr && !page->StepToNextPoint()) {
        const StringC id = GetStakeoutModel()->GetTargetId();
        GUI::ShowInfoText(id.IsEmpty() ? GetText(L_STK_NO_POINT) : GUI::FormatText(RESOURCES, M_STK_NONE_BEHIND, id));
    }
}

void StakeoutControllerC::OnSHF2Pressed()
{
    GetMap().ZoomAllByHand();
}

// A store.

bool StakeoutControllerC::IsReadyToStore() const
{
    const bool hasTarget = !GetStakeoutModel()->GetTargetPosition().GetCoordinates().IsEmpty();
    const bool hasPosition = !GetStakeoutModel()->GetStandpoint().GetCoordinates().IsEmpty();
    if (!hasTarget || !hasPosition) {
        GUI::ShowInfoText(GetText(hasTarget ? M_STK_NO_POSITION : M_STK_NO_TARGET));
    }
    // The last test shows a text of its own, so it comes after the others and doesn't run when one
    // of these has failed.
    return hasTarget && hasPosition && !IsStillAtStored();
}

/// The second half of a double tap would store the next peg where the one before stands.
bool StakeoutControllerC::IsStillAtStored() const
{
    constexpr double atRest = 0.05;
    const StateT& state = *m_pState;
    const SDI::PositionC place = state.m_pModel->GetStandpoint();
    // Whoever stands on the next point, too, may store it at once, unless that was the one he meant before.
    const double limit = state.GetConfig().GetPosCheckLimit();
    // With a limit of 0.03, a next point 0.02 away may be stored at once if the peg before was
    // 0.01 off. If that was 0.40 off, it may have been meant for this very point, so the surveyor
    // has to move first.
    const bool isMeant =
        GetPlanDistance(place, state.m_pModel->GetTargetPosition()) <= limit && state.m_dDeviation <= limit;
    // Without a place the distance is no number: nothing was measured since.
    const bool hasMoved = GetPlanDistance(place, state.m_storedAt) >= atRest;
    // An empty m_storedAt means that no store is guarded; that has to be asked apart, as hasMoved
    // is false without a place, too.
    const bool isStill = !state.m_storedAt.GetCoordinates().IsEmpty() && !hasMoved && !isMeant;
    if (isStill) {
        GUI::ShowInfoText(
            GUI::FormatText(RESOURCES, M_STK_STORED_HERE, state.m_strStoredId, state.m_pModel->GetTargetId()));
    }
    return isStill;
}

void StakeoutControllerC::CheckStakeDeviation(int)
{
    const ConfigModelC& config = m_pState->GetConfig();
    const SDI::PositionC target = GetStakeoutModel()->GetTargetPosition();
    const SDI::PositionC position = GetStakeoutModel()->GetStandpoint();
    const double inPlan = GetPlanDistance(position, target);
    const double inHeight = std::abs(position.GetHeight() - target.GetHeight());
    // A use of 0 is the one that checks.
    const bool isPlanOff = config.GetPosCheckUse() == 0 && inPlan > config.GetPosCheckLimit();
    const bool isHeightOff = config.GetHgtCheckUse() == 0 && inHeight > config.GetHgtCheckLimit();
    // Told when the point is stored. A box that waits for an answer would let the position move on before.
    StringC& text = m_pState->m_strLimit;
    text = StringC();
    if (isPlanOff || isHeightOff) {
        // One text for both: 0.08 off in plan at a limit of 0.05 is told, and a height that is off
        // as well isn't mentioned.
        const double deviation = isPlanOff ? inPlan : inHeight;
        const double limit = isPlanOff ? config.GetPosCheckLimit() : config.GetHgtCheckLimit();
        text.Format(GetText(isPlanOff ? M_STK_PLAN_LIMIT : M_STK_HEIGHT_LIMIT), GetStakeoutModel()->GetTargetId(),
                    GUI::FormatDeviation(deviation, limit), GUI::FormatLimit(limit, deviation));
    }
}

ABL::PegTargetT StakeoutControllerC::GetPegTarget() const
{
    const StakeoutModelC& model = *GetStakeoutModel();
    return {model.GetTarget(), model.GetTargetId(), model.GetTargetPosition()};
}

void StakeoutControllerC::WriteDifferences(ODM::DbGenericResultC& result) const
{
    // Place and deviation are taken once here and serve the rest of the store, so a position that
    // arrives meanwhile can't change what FindReplaced and FinishStore go by.
    m_pState->m_place = GetStakeoutModel()->GetStandpoint();
    m_pState->m_dDeviation = GetPlanDistance(m_pState->m_place, GetStakeoutModel()->GetTargetPosition());
    ABL::WritePegTarget(result, GetPegTarget(), m_pState->m_place);
}

/// A peg that is set anew stands at its new place alone. One that stands where it should gives way to none that
/// doesn't, as when the crew has gone to another point than the one that is shown: the store asks first.
StakeoutControllerC::ReplacedT StakeoutControllerC::FindReplaced(const StringC& id) const
{
    ReplacedT replaced;
    const ODM::DbTechnicalPointRefC target = GetStakeoutModel()->GetTarget();
    const double limit = m_pState->GetConfig().GetPosCheckLimit();
    const auto isOfTarget = [own = GetPegTarget()](const ODM::DbTechnicalPointRefC& peg) {
        const auto its = ABL::FindPegTarget(peg);
        return its && its->IsSamePoint(own);
    };
    try {
        const auto pointId = ODM::DbAbstractPointC::Find(ABL::GetMeasurementJob(), id);
        if (pointId.IsNull()) {
            return replaced;
        }
        const ODM::DbTechPointStatusFilterC notDeleted(0, ODM::DbTechnicalPointC::TS_LogDeleted);
        for (auto point = pointId->GetTechnicalPoints().Query(&notDeleted); !point.IsAtEnd(); point.Next()) {
            const auto purpose = point.Get()->GetPurpose();
            // The target itself may carry this id in the job of the measurements. It counts as
            // replaced only if it is a known point.
            if (point.Get() == target) {
                if (purpose == ODM::DbTechnicalPointC::PU_Known) {
                    replaced.m_points.push_back(point.Get());
                }
            } else if (purpose == ODM::DbTechnicalPointC::PU_Peg && isOfTarget(point.Get())) {
                const SDI::PositionC position = ToGrid(point.Get()->GetPosition());
                // With a limit of 0.03, a new peg 0.25 off finds an old one 0.01 off better, and
                // the caller can ask. A new one 0.02 off has no better one. The deviation must be
                // that of the present store, so WriteDifferences comes first.
                if (m_pState->m_dDeviation > limit &&
                    GetPlanDistance(position, GetStakeoutModel()->GetTargetPosition()) <= limit) {
                    replaced.m_better = point.Get();
                }
                replaced.m_points.push_back(point.Get());
            }
        }
    } catch (const ODM::DbErrorC& error) {
        API::Log(nullptr, 6, "Looking for earlier stakes: %s", error.what());  // the store itself will tell
    }
    return replaced;
}

bool StakeoutControllerC::MarkTarget(const ODM::DbTechnicalPointRefC& peg)
{
    const ODM::DbTechnicalPointRefC target = GetStakeoutModel()->GetTarget();
    try {
        // Read before the flag is set below, or each target in the job would seem to have had a
        // peg and StepOn would go through staked points.
        m_pState->m_bHadPeg = target.IsInDB() && (target->GetFlags() & ODM::DbTechnicalPointC::FL_Staked) != 0;
        if (target.IsInDB()) {  // it may have been deleted since it was chosen
            target->SetFlags(ODM::DbTechnicalPointC::FL_Staked);
        }
        // The peg has the code of the point that the job knows, not that of a lamp with the same number.
        const auto known = ABL::FindTyped(peg->GetAbstractPoint());
        const auto design = target.GetDatabase() == peg.GetDatabase() || known.empty() ? target : known.front();
        // Only the first code is copied, and only within one database; codes that the peg has
        // already stay as they are.
        if (design.GetDatabase() == peg.GetDatabase() && design.IsInDB() && peg->GetCodeInstances().IsEmpty()) {
            if (const auto code = design->GetCodeInstances().Query(); !code.IsAtEnd()) {
                code.Get()->CopyTo(peg);
            }
        }
        return true;
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
        return false;
    }
}

void StakeoutControllerC::FinishStore(const StringC& id)
{
    StateT& state = *m_pState;
    const SDI::PositionC target = state.m_pModel->GetTargetPosition();
    StringC text;
    text.Format(GetText(M_STK_STORED), id, GUI::FormatValue(state.m_dDeviation));
    GetMap().MarkStaked(target);
    // Set before SelectNextPoint, whose steps pass over points that the model knows as just
    // staked.
    state.m_pModel->SetJustStaked(state.m_place);
    GUI::ShowInfoText(state.m_strLimit.IsEmpty() ? text : state.m_strLimit);
    SelectNextPoint();
    // SelectNextPoint has cleared the guard through ShowTarget, so it is set only now. If the
    // target is still the same, it stays off and the point can be stored again at once.
    if (!(state.m_pModel->GetTargetPosition() == target)) {
        state.m_storedAt = state.m_place;
        state.m_strStoredId = id;
    }
}

}  // namespace STO
