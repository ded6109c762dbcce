/*
 * Carries one run from the measured prisms to a computed station. The reflectors collect in
 * m_reflectors and, while measuring, also in the targets of m_resection. LocateReflectors lets the
 * searcher pair them with known points, and CalculateStation then swaps the resection's targets
 * for the paired ones. RestoreReflectorsFromTargets leads back to measuring. Changes to the
 * reflectors are written to disk through KeepReflectors, so a run can be taken up after a power
 * cut.
 */
#include "PWZ_AppModel.h"

#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "API_Log.h"
#include "GMAT_Angle.h"
#include "GMAT_Constants.h"
#include "GUI_Format.h"
#include "MAT_Angle.h"
#include "ODM_DbDatabase.h"
#include "PWZ_Texts.h"
#include "TBL_SurveyModel.h"
#include "TPI_InstrumentSetup.h"

#include <algorithm>
#include <cmath>

namespace PWZ {
namespace {

// The id format cuts the name to 13 characters and adds an underscore and a hexadecimal number;
// with 255, or ff, as the last try, that is 16 characters at most.
constexpr ResectionUserT PLACEWISE = {.m_iApplicationId = APP_ID,
                                      .m_szRecordName = "Placewise",
                                      .m_szLogChannel = CHANNEL,
                                      .m_szStationIdFormat = "%.13s_%x",
                                      .m_iLastStationIdTry = 255,
                                      .m_bKeepsHeightInForce = false,
                                      .m_iLeastHelmertHeights = 1,
                                      .m_bMarksHeightOutliers = true};

// Metres between two measured places below which they count as one prism.
constexpr double SAME_PRISM = 0.15;

double GetDistanceToReflector(const ResectionTarget& reflector, const SDI::OPTMeasDataC& measurement)
{
    return GetDistance(GetLocalPoint(reflector.GetMeasurement()), GetLocalPoint(measurement));
}

}  // namespace

// The configuration comes first because GetConfigModel casts whatever m_config holds. The survey
// model must be set before AssumeStation uses it. The record of an earlier run is looked at before
// a reflector can be added, since AddReflector overwrites it.
AppModel::AppModel() : m_resection(PLACEWISE)
{
    VERIFY(m_config.SetModel(new AppConfigModel));
    VERIFY(AddItem(MI_ControJob, VT_WString));
    VERIFY(AddItem(MI_UseSameReflectorDataForNextTarget, VT_Boolean));
    SetSurveyModel(new TBL::SurveyModelC);
    SetResection(&m_resection);
    SetWeightingRobust(false);
    ResetUseSameReflectorData();
    AssumeStation();
    FindReflectorsFromBefore();
}

/// Without a station nothing measured has a place.
void AppModel::AssumeStation()
{
    TPI::InstrumentSetupC setup;
    // Has to come before Activate replaces the station, or RestoreSetup would have nothing to give
    // back.
    m_setupBefore.Borrow();
    if (setup.Get() && !setup.GetStationId().IsEmpty()) {
        // Plan coordinates are enough; a height is not asked for.
        if (setup.GetStationPosition().GetNumOfDimensions() >= 2) {
            GetSurveyModel()->SetSetup(setup);
            m_resection.SetSetupOld(setup);
            return;
        }
    }
    SDI::PositionC position;
    position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric));
    position.SetCoordinates(SDI::CoordinatePointC(0.0, 0.0, 0.0));
    // Get may have filled in part of a station, such as an id without a position, so the makeshift
    // one starts from an empty setup.
    setup = SDI::OPTSetupDataC();
    setup.SetStationPosition(position);
    VERIFY(setup.Activate());
    GetSurveyModel()->SetSetup(setup);
    m_resection.SetSetupOld(setup);
    VERIFY(SetItemEmpty(MI_InstrumentHeight));  // nobody has measured it yet
}

bool AppModel::ActivateComputedSetup()
{
    // When this fails, the borrowed station and the kept reflectors stay as they are, so the user
    // can still go back or try again.
    if (!ResectionResultsModel::ActivateComputedSetup()) {
        return false;
    }
    m_setupBefore.Keep();
    ForgetReflectorsFromBefore();
    return true;
}

bool AppModel::GetUseSameReflectorData() const
{
    bool use = false;
    VERIFY(GetItemVal(MI_UseSameReflectorDataForNextTarget, use));
    return use;
}

void AppModel::ResetUseSameReflectorData()
{
    VERIFY(SetItemVal(MI_UseSameReflectorDataForNextTarget, false));
}

ResectionTargetList AppModel::GetMeasured() const
{
    // On the results the targets are copies of those reflectors that count.
    ResectionTargetList measured = ResectionResultsModel::GetMeasured();
    for (const ReflectorT& reflector : m_reflectors) {
        // Removing before adding keeps a reflector that is in both lists from standing there
        // twice.
        measured.Remove(reflector);
        measured.Add(reflector);
    }
    return measured;
}

void AppModel::AddReflector(const ReflectorT& reflector)
{
    StringC name;
    // Counted before the reflector is appended: the first is called 1, and one added to two others
    // is called 3.
    name.Format("%d", GetReflectorCount() + 1);
    reflector->SetPointId(name);
    m_reflectors.push_back(reflector);
    m_resection.Targets()->Add(reflector);
    KeepReflectors();
    API::Log(CHANNEL, 3, "Added reflector %S", name);
    LogReflector(*reflector);
}

void AppModel::ReplaceReflector(const ReflectorT& former, const ReflectorT& again)
{
    again->SetPointId(former->GetPointId());
    m_resection.Targets()->Remove(former);
    m_resection.Targets()->Add(again);
    // The results were computed with the former measurement and no longer hold.
    m_resection.Results()->Reset();
    former->GetImages().DeleteImages();
    // Keeps the place in the list. That matters for the first reflector, from which
    // IsNearFirstReflector and GetReflectorFarthestClockwise start.
    std::ranges::replace(m_reflectors, former, again);
    KeepReflectors();
    LogReflector(*again);
}

void AppModel::RemoveLastReflector()
{
    API::Log(CHANNEL, 3, "Removing last reflector.");
    if (!VERIFY(!m_reflectors.empty())) {
        return;
    }
    // A copy of the pointer, not a reference: the reflector is still needed after pop_back for its
    // pictures.
    const ReflectorT reflector = m_reflectors.back();
    m_reflectors.pop_back();
    m_resection.Targets()->Remove(reflector);
    m_resection.Results()->Reset();
    KeepReflectors();
    reflector->GetImages().DeleteImages();
}

// Goes from the reflector to its pair in the searcher, then checks that the paired target is still
// among the resection's targets. A pair alone is not enough, as the target may have been removed
// since. Pointers are compared, not names.
AppModel::ReflectorT AppModel::FindTarget(const ReflectorT& reflector) const
{
    const auto& found = m_searcher.GetTargets();
    const auto& targets = m_resection.Targets()->GetAll();
    const auto located = std::ranges::find(found, reflector, &TechnicalPointSearcher::FoundT::m_pReflector);
    const bool isUsed = located != found.end() && std::ranges::find(targets, located->m_pTarget) != targets.end();
    return isUsed ? located->m_pTarget : nullptr;
}

void AppModel::KeepImages()
{
    // Must run while the resection still holds the located targets. After
    // RestoreReflectorsFromTargets it holds the reflectors themselves, FindTarget finds nothing,
    // and the pictures of a stored station would be deleted.
    for (const ReflectorT& reflector : m_reflectors) {
        DbImageCollection& images = reflector->GetImages();
        FindTarget(reflector) != nullptr ? images.Clear() : images.DeleteImages();
    }
    KeepReflectors();  // or a run after a power cut would delete them
}

void AppModel::Discard()
{
    // Each round shortens the list by one and rewrites the record, which ends up empty, so the
    // next start finds no run to take up.
    while (!m_reflectors.empty()) {
        RemoveLastReflector();
    }
}

bool AppModel::IsNearFirstReflector(const SDI::OPTMeasDataC& measurement) const
{
    return !m_reflectors.empty() && GetDistanceToReflector(*m_reflectors.front(), measurement) < SAME_PRISM;
}

bool AppModel::IsReflectorAlreadyMeasured(const SDI::OPTMeasDataC& measurement) const
{
    // The first match in order of measuring is taken, which need not be the nearest.
    const auto found = std::ranges::find_if(m_reflectors, [&](const ReflectorT& reflector) {
        return GetDistanceToReflector(*reflector, measurement) < SAME_PRISM;
    });
    if (found == m_reflectors.end()) {
        return false;
    }
    const PointC place = GetLocalPoint(measurement);
    API::Log(CHANNEL, 4, "Reflector position (%.4f , %.4f , %.4f) already measured. Distance to %S = %f:", place.GetX(),
             place.GetY(), place.GetZ(), (*found)->GetPointId(), GetDistanceToReflector(**found, measurement));
    return true;
}

AppModel::ReflectorT AppModel::FindCorrected(const SDI::OPTMeasDataC& measurement) const
{
    constexpr double unmoved = 0.05;  // within the errors of an instrument that measures in one face
    constexpr double sameHeight = 0.0005;
    const auto found = std::ranges::find_if(m_reflectors, [&](const ReflectorT& reflector) {
        const SDI::OPTMeasDataC& former = reflector->GetMeasurement();
        // Plan and rise are tested separately, each to 5 cm. A prism 3 cm away counts as corrected
        // if its height went from 1.300 to 1.500 or its constant changed; with both the same it is
        // just a repeat and gives null. One 10 cm away is accepted only if the searcher found no
        // point for the former measurement.
        const bool isUnmoved = GetPlanDistance(GetLocalPoint(former), GetLocalPoint(measurement)) < unmoved &&
                               std::abs(former.GetRise() - measurement.GetRise()) < unmoved;
        const bool isOther = std::abs(former.GetReflectorHeight() - measurement.GetReflectorHeight()) > sameHeight ||
                             former.GetReflectorConstant() != measurement.GetReflectorConstant();
        // One that fits may have a neighbour.
        const bool isPutRight =
            m_searcher.IsStranger(reflector) && GetDistanceToReflector(*reflector, measurement) < SAME_PRISM;
        return isUnmoved ? isOther : isPutRight;
    });
    return found != m_reflectors.end() ? *found : nullptr;
}

AppModel::ReflectorT AppModel::GetReflectorFarthestClockwise() const
{
    const auto getTurn = [this](const ReflectorT& reflector) {
        // From a first prism at 350 degrees to one at 10 the plain difference is -340, though the
        // turn is 20; hence the adjustment.
        double turn = reflector->GetMeasurement().GetHz() - m_reflectors.front()->GetMeasurement().GetHz();
        MAT::AdjustAngle(turn);
        return turn;
    };
    const auto farthest = std::ranges::max_element(m_reflectors, {}, getTurn);
    // Without reflectors the search returns the end and never calls getTurn, so front() is not
    // touched on an empty list.
    return farthest != m_reflectors.end() ? *farthest : nullptr;
}

void AppModel::LogReflector(const ResectionTarget& reflector) const
{
    const SDI::OPTMeasDataC& measurement = reflector.GetMeasurement();
    const PointC place = GetLocalPoint(measurement);
    API::Log(CHANNEL, 3, "Reflector %s: (%f,%f,%f) Hz:%8.4f Vt:%8.4f Sd:%8.3f Refl:'%s' Refl.Ht:%.3f",
             reflector.GetPointId(), place.GetX(), place.GetY(), place.GetZ(), GMAT::FromRadians(measurement.GetHz()),
             GMAT::FromRadians(measurement.GetV()), measurement.GetSlopeDistance(), measurement.GetReflectorName(),
             measurement.GetReflectorHeight());
}

StringC AppModel::ExplainNoPoints(ODM::DbDatabaseC* job) const
{
    // Asks again without the filter. If points turn up then, the filter is what hides them, and
    // the message names that setting; otherwise the job has none at all.
    return TechnicalPointSearcher::HasControlPoints(job, false)
               ? GUI::FormatText(APP_ID, M_PWZ_MEASURED_POINTS_ONLY, job->GetJobName(),
                                 StringC(APP_ID, P_PWZ_FILTER_CONTROL_PTS))
               : GUI::FormatText(APP_ID, M_PWZ_NO_CONTROL_POINTS, job->GetJobName());
}

void AppModel::LocateReflectors(ODM::DbDatabaseC* job, GUIEx::ProgressDialog& progress)
{
    constexpr double unknownScale = 0.5;  // metres that it may add to a distance

    API::Log(CHANNEL, 3, "Locating reflectors in database '%s' ...", job->GetJobName());
    API::Log(CHANNEL, 3, " Reflectors measured %d", GetReflectorCount());
    for (const ReflectorT& reflector : m_reflectors) {
        LogReflector(*reflector);
    }
    // With a scale to be computed, distances may not fit the known points yet, so the tolerance in
    // plan is widened. Half a metre over 500 metres allows for a scale that is off by 0.1 percent.
    const bool withScale = GetConfigModel()->GetCalculateScaleFromObs();
    // The searcher remembers the filter of this search, against which IsFilterChanged compares the
    // setting later.
    m_searcher.SetFilterControlPoints(GetConfigModel()->GetFilterControlPoints());
    m_searcher.SetSearchingTolerances(withScale ? unknownScale : MatchingSearcherC::PLANIMETRIC_TOLERANCE,
                                      MatchingSearcherC::ALTIMETRIC_TOLERANCE, withScale);
    m_searcher.Search(m_reflectors, job, progress);
    // None when the known points are the measurement job's own.
    SetControlJob(ABL::AppSystemInfoC::Instance()->GetJobName(ABL::AppSystemInfoC::JM_DataJob));
}

bool AppModel::IsFilterChanged() const
{
    return m_searcher.GetFilterControlPoints() != GetConfigModel()->GetFilterControlPoints();
}

bool AppModel::HasEnoughKnownTargets() const
{
    constexpr double sameHeight = 0.001;

    const auto& found = m_searcher.GetTargets();
    if (found.size() >= 3) {
        return true;
    }
    // Two of the same height could as well be each other.
    const auto getHeight = [&](std::size_t i) { return found[i].m_pTarget->GetSourcePosition().GetHeight(); };
    // The size is tested first, so getHeight never reaches past the list. Heights of 102.0000 and
    // 102.0005 are too close, and a third target is needed.
    return found.size() == 2 && std::abs(getHeight(0) - getHeight(1)) > sameHeight;
}

std::span<const TechnicalPointSearcher::FoundT> AppModel::GetCountingTargets() const
{
    // A view into the searcher's own list, not a copy: it must not be used after a new search or
    // Forget.
    const std::span found(m_searcher.GetTargets());
    return found.first(std::min(found.size(), ResectionResults::MAX_TARGETS));
}

bool AppModel::IsCounting(const ReflectorT& reflector) const
{
    // Unlike FindTarget this asks only the searcher, so a reflector whose target was removed from
    // the resection still counts here.
    const auto counting = GetCountingTargets();
    return std::ranges::find(counting, reflector, &TechnicalPointSearcher::FoundT::m_pReflector) != counting.end();
}

void AppModel::CalculateStation()
{
    // Tolerances, scale and weighting must be in the resection before the results are calculated.
    ApplyConfigToResection();
    m_resection.Targets()->Clear();
    for (const auto& found : GetCountingTargets()) {
        m_resection.Targets()->Add(found.m_pTarget);
        // From here on the reflector bears the name of its known point instead of its number.
        found.m_pReflector->SetPointId(found.m_pTarget->GetPointId());
    }
    API::Log(CHANNEL, 3, "Targets count: %d", m_resection.Targets()->Count());
    CalculateResults();
}

bool AppModel::FollowKnownPoints()
{
    bool isChanged = false;
    // Runs over a copy, since Remove changes the list of targets inside the loop.
    for (const ReflectorT& target : std::vector(m_resection.Targets()->GetAll())) {
        const auto followed = m_searcher.FollowKnownPoint(*target);
        isChanged = isChanged || followed != TechnicalPointSearcher::FO_Same;
        if (followed == TechnicalPointSearcher::FO_Gone) {
            m_searcher.Forget(target);  // the prism still stands there, and its point may be typed again
            m_resection.Targets()->Remove(target);
        }
    }
    if (isChanged) {
        // Only the results are calculated anew. CalculateStation would fill the targets from the
        // searcher again and bring back those that were taken out.
        CalculateResults();
    }
    return isChanged;
}

void AppModel::ApplyConfigToResection()
{
    const AppConfigModel& config = *GetConfigModel();
    SetUseHelmert(config.GetUseHelmert());
    // The base class and the resection each keep tolerances of their own, so both have to be set;
    // the resection takes no orientation.
    SetTolerances(config.GetOrientationTolerance(), config.GetPositionTolerance(), config.GetHeightTolerance());
    m_resection.SetTolerances(config.GetPositionTolerance(), config.GetHeightTolerance());
    m_resection.SetComputeScale(config.GetCalculateScaleFromObs());
    // A silent instrument gives neither: what was measured still belongs to those before.
    if (const auto setup = GetSurveyModel()->GetSetup(); setup.GetSetupStatus() != SDI::OPTSetupDataC::ISS_NullState) {
        m_resection.SetSetupOld(setup);
    }
    if (const auto correction = GetSurveyModel()->GetCorrection(); !correction.IsEmpty()) {
        m_resection.SetCorrection(correction);
    }
    // 0 weights by the inverse distance, 1 by its square.
    m_resection.SetHeightWeighting(config.IsHeightWeightInverseDistance() ? 0 : 1);
}

void AppModel::RestoreReflectorsFromTargets()
{
    // Together by who they are: points of a job are often called 1, 2, 3, as the reflectors are.
    std::erase_if(m_reflectors, [this](const ReflectorT& reflector) {
        // Three cases. A reflector with a target takes over its usage and position. One that
        // counts but has lost its target was taken out, and goes with its pictures. One that does
        // not count, because it fitted no point or was forgotten by FollowKnownPoints, stays for
        // another search.
        if (const ReflectorT target = FindTarget(reflector)) {
            reflector->SetUsage(target->GetUsage());
            reflector->SetSourcePosition(target->GetSourcePosition());  // it may get the height that it lacks
            return false;
        }
        const bool isTakenOut = IsCounting(reflector);
        if (isTakenOut) {
            reflector->GetImages().DeleteImages();
        }
        return isTakenOut;
    });
    // Only after the loop, because FindTarget looks the targets up in this list.
    m_resection.Targets()->Clear();
    for (const ReflectorT& reflector : m_reflectors) {
        m_resection.Targets()->Add(reflector);
    }
    m_resection.Results()->Reset();
}

}  // namespace PWZ
