/*
 * Finds the station of a total station from measurements to known targets, as a free station or by
 * a Helmert transformation, first in plan and then in height. StartPosition resets the shared
 * results and fills m_usedMeasurements and m_usedPositions, whose index also addresses the
 * residual arrays. StartHeight refills the same two lists with the height targets, so a height
 * pass must follow a position pass of its own kind. The solver status decides whether a solution
 * is taken over into the setups of the results. SelectSolutionOne or SelectSolutionTwo then copies
 * one of them to m_setupComputed.
 */
#include "PWZ_Resection.h"

#include "API_Assert.h"
#include "API_Log.h"
#include "GMAT_Angle.h"
#include "GMAT_Constants.h"
#include "MAT_Angle.h"
#include "MAT_Result.h"
#include "MAT_StationSolver.h"
#include "TPI_Correction.h"
#include "TPI_InstrumentSetup.h"

namespace PWZ {
namespace {

using SDI::CrsC;

/// The system in which a station is computed.
CrsC GetWorkingCrs(int heightKind)
{
    return CrsC(CrsC::CS_Grid, CrsC::GD_Local, heightKind);
}

/// Known where it is needed for: in plan, or in height.
bool IsKnownFor(const ResectionTarget& target, ResectionTarget::UsageT purpose)
{
    const int dimensions = target.GetSourcePosition().GetNumOfDimensions();
    // One dimension is a height alone, two are a plan position, three are both. So 3 passes both
    // tests, 2 only the first, 1 only the second, and 0 neither.
    return purpose == ResectionTarget::TU_Position ? dimensions >= 2 : dimensions % 2 == 1;
}

// Carries over the height with its quality and leaves easting and northing alone, so one height
// can be given to two stations that differ in plan.
void CopyHeight(const SDI::PositionC& from, SDI::PositionC& to)
{
    to.SetHeight(from.GetHeight(), CrsC::HK_Orthometric);
    SDI::QualityC& quality = to.GetQuality();
    // GetSigma(5) is read as the sigma of the height, while 0 and 2 serve northing and easting and
    // must keep what the position solver gave.
    for (const int i : {3, 4, 5}) {
        quality.SetVariance(i, from.GetQuality().GetVariance(i));
    }
    // StartPosition cleared this flag, so the copied height has to raise it again.
    quality.SetFlags(quality.GetFlags() | SDI::QualityC::QF_Height);
}

}  // namespace

// The position tolerance goes to the free station solver and also caps the limit in MarkMisfit.
// The height tolerance goes to the height transfer. The Helmert solver is called with neither.
void Resection::SetTolerances(double position, double height)
{
    m_dPositionTolerance = position;
    m_dHeightTolerance = height;
}

// Reads setup and correction from the instrument only while the members are still empty. Later
// calculations therefore keep the same starting point, and the orientation correction is counted
// from this setup.
void Resection::CheckSetup()
{
    if (m_setupOld.GetSetupStatus() == SDI::OPTSetupDataC::ISS_NullState) {
        TPI::InstrumentSetupC setup;
        VERIFY(setup.Get());
        m_setupOld = setup;
    }
    if (m_correction.IsEmpty()) {
        TPI::CorrectionC correction;
        VERIFY(correction.Get());
        m_correction = correction;
    }
    VERIFY(m_setupOld.GetSetupStatus() != SDI::OPTSetupDataC::ISS_NullState);
}

// Keeps the returned targets, the measurements and the positions in step: entry i of each belongs
// to the same target, and the solver's residual i does too. GetResiduals finds a target's values
// by that index.
Resection::TargetsT Resection::CollectTargets(ResectionTarget::UsageT purpose)
{
    m_usedMeasurements.clear();
    m_usedPositions.clear();
    TargetsT used;
    for (const auto& target : m_targets.GetAll()) {
        // Being chosen is not enough. A target with plan coordinates only is passed over for the
        // height, even if it is marked for it.
        if (!target->IsUsedFor(purpose) || !IsKnownFor(*target, purpose)) {
            continue;
        }
        // The residual arrays have a fixed length, and the solver gets bare pointers to them. One
        // target more would be written past their end. The loop goes on so that each surplus
        // target is logged.
        if (used.size() == ResectionResults::MAX_TARGETS) {
            API::Log(m_user.m_szLogChannel, 3, "Target %s is one too many.", target->GetPointId());
            continue;
        }
        used.push_back(target);
        m_usedMeasurements.push_back(target->GetMeasurement());
        m_usedPositions.push_back(target->GetSourcePosition());
    }
    return used;
}

// Prepares everything a position solver reads or writes. The setup must be there before the
// results are filled from it, and the targets must be collected before they can be counted or
// logged.
void Resection::StartPosition(bool isHelmert, int source)
{
    CheckSetup();
    m_results.Reset();
    m_results.m_bHelmert = isHelmert;
    // Both solutions begin as copies of the old setup, so whatever a solver leaves alone, such as
    // the instrument height, keeps its value.
    m_results.m_setup1 = m_results.m_setup2 = m_setupOld;

    SDI::PositionC station = m_setupOld.GetStationPosition();
    // There is no height yet, so the system names no height kind. CopyHeight sets one when a
    // height is found.
    station.SetCRS(GetWorkingCrs(CrsC::HK_None));
    station.SetCoordinateClass(SDI::PositionC::CC_Reference);
    station.SetCoordinateSubClass(SDI::PositionC::CSC_OPT);
    station.SetInstrumentGroup(SDI::PositionC::IG_OPT);
    station.SetCoordinateSourcePos(source);
    station.SetCoordinateSourceHgt(source);
    // The old station may carry a height. Without clearing the flag it would pass for a computed
    // one if the height pass fails.
    station.GetQuality().SetFlags(station.GetQuality().GetFlags() & ~unsigned{SDI::QualityC::QF_Height});
    m_results.m_station1 = m_results.m_station2 = station;

    m_results.m_positionTargets = CollectTargets(ResectionTarget::TU_Position);
    m_results.m_iTargetCount = m_results.GetPositionObservationCount();
    LogObservations();
}

// Solvers deliver station and setup separately, so the station has to be put into its setup here.
// Sigma 2 belongs to easting and sigma 0 to northing, which is why they are logged in this order.
void Resection::FinishPosition(SDI::OPTSetupDataC& setup, const SDI::PositionC& station, const char* logFormat)
{
    setup.SetStationPosition(station);
    API::Log(m_user.m_szLogChannel, 3, logFormat, station.GetEasting(), station.GetNorthing(),
             station.GetQuality().GetSigma(2), station.GetQuality().GetSigma(0));
}

// Depends on the observation count in the results, so it has an answer only after StartPosition.
// The count does not change during solving, so asking again afterwards tells whether the scale was
// solved for. With a least number of 3, two targets give no scale.
bool Resection::ComputesScale() const
{
    return m_bComputeScale && m_results.GetPositionObservationCount() >= m_user.m_iLeastForScale;
}

// Writes only to the results it is given. That lets SolveWithout try subsets of the targets
// without disturbing m_results. Both lists must have the same length, since only that of the
// positions is passed on.
int Resection::SolveFreeStation(ResectionResults& r, const std::vector<SDI::OPTMeasDataC>& measurements,
                                const std::vector<SDI::PositionC>& positions, bool withScale, int weighting) const
{
    // The orientation is always solved for; position and scale are added on demand. With
    // SF_Orientation alone the station is taken as known.
    const int flags =
        MAT::SF_Orientation | (m_bComputePosition ? MAT::SF_Position : 0) | (withScale ? MAT::SF_Scale : 0);
    return MAT::SolveFreeStation(
        r.m_station1, r.m_station2, r.m_setup1, r.m_setup2, r.m_direction.data(), r.m_distance.data(), r.m_east.data(),
        r.m_east2.data(), r.m_north.data(), r.m_north2.data(), r.m_dScale, measurements.data(), positions.data(),
        static_cast<int>(positions.size()), m_correction, m_setupOld, m_dPositionTolerance, flags, weighting);
}

// Works on the lists last collected, so it belongs after StartHeight. Station and residuals come
// from the caller, which lets MarkHeightMisfits repeat the solution on copies.
int Resection::SolveTransferHeight(SDI::PositionC& station, ResectionResults::ResidualsT& height, int weighting) const
{
    return MAT::SolveHeightTransfer(station, height.data(), m_usedMeasurements.data(), m_usedPositions.data(),
                                    static_cast<unsigned short>(m_usedPositions.size()), m_correction, m_setupOld,
                                    m_dHeightTolerance, weighting);
}

// Every early return leaves m_kind at RK_None, as Reset set it, and the reason in
// m_iPositionStatus. FinishSetup later goes by that kind.
void Resection::CalculateFreeStation()
{
    API::Log(m_user.m_szLogChannel, 3, "CalculateFreeStation...");
    StartPosition(false, SDI::PositionC::CSRC_FreeStation);

    ResectionResults& r = m_results;
    // One target is enough to orient an instrument on a known station; an unknown position needs
    // two.
    if (r.m_iTargetCount < (m_bComputePosition ? 2 : 1)) {
        API::Log(m_user.m_szLogChannel, 3, "Not enough observations...");
        r.m_iPositionStatus = ResectionResults::NOT_ENOUGH_OBSERVATIONS;
        return;
    }
    // Two targets leave too little surplus to tell a bad one from a good one, so the chosen
    // weighting counts only from three on.
    r.m_iPositionStatus = SolveFreeStation(r, m_usedMeasurements, m_usedPositions, ComputesScale(),
                                           r.m_iTargetCount < 3 ? 0 : m_iWeighting);
    if (r.m_iPositionStatus != MAT::MAT_OneSolution && r.m_iPositionStatus != MAT::MAT_TwoSolutions) {
        API::Log(m_user.m_szLogChannel, 3, "CalcFreeStation ERROR result: %d", r.m_iPositionStatus);
        return;
    }
    // Leaving one target out must still leave two to fix the position, hence at least three. With
    // orientation alone the solver's own marks stand.
    if (m_bComputePosition && r.m_iTargetCount >= 3) {
        MarkMisfits();
    }
    r.m_bScaleComputed = ComputesScale();
    r.m_kind = ResectionResults::RK_Position;
    LogResiduals(r.m_iTargetCount);
    FinishPosition(r.m_setup1, r.m_station1, "Free station solution ONE: (%f;%f) Sigmas (%f;%f)");
    // Two targets can be met from two different places. The second place is kept beside the first,
    // and SelectSolutionTwo can switch to it.
    if (r.m_iPositionStatus == MAT::MAT_TwoSolutions) {
        r.m_bSecondSolution = true;
        FinishPosition(r.m_setup2, r.m_station2, "Free station solution TWO: (%f;%f) Sigmas (%f;%f)");
    }
}

// Differs from the free station in that position and orientation are always solved for, at least
// two targets are needed, and only a single solution is accepted.
void Resection::CalculateHelmert()
{
    API::Log(m_user.m_szLogChannel, 3, "CalculateHelmert...");
    StartPosition(true, SDI::PositionC::CSRC_Helmert);

    ResectionResults& r = m_results;
    if (r.m_iTargetCount < 2) {
        API::Log(m_user.m_szLogChannel, 3, "Not enough observations...");
        r.m_iPositionStatus = ResectionResults::NOT_ENOUGH_OBSERVATIONS;
        return;
    }
    // The scale follows the same rule as in the free station, so the targets must have been
    // counted by now.
    const int flags = MAT::SF_Position | MAT::SF_Orientation | (ComputesScale() ? MAT::SF_Scale : 0);
    r.m_iPositionStatus =
        MAT::SolveHelmert(r.m_station1, r.m_setup1, r.m_direction.data(), r.m_distance.data(), r.m_height.data(),
                          r.m_east.data(), r.m_north.data(), r.m_dScale, m_usedMeasurements.data(),
                          m_usedPositions.data(), r.m_iTargetCount, m_setupOld, flags, m_iHeightWeighting);
    if (r.m_iPositionStatus != MAT::MAT_OneSolution) {
        API::Log(m_user.m_szLogChannel, 3, "CalcFreeStationHelmert ERROR result: %d", r.m_iPositionStatus);
        return;
    }
    if (r.m_iTargetCount >= 3) {
        MarkMisfits();
    }
    r.m_bScaleComputed = ComputesScale();
    r.m_kind = ResectionResults::RK_Position;
    FinishPosition(r.m_setup1, r.m_station1, "Helmert position: (%f;%f) Sigmas (%f;%f)");
}

// Returns false when there are too few targets, with the height status set. The position pass must
// have run before with the same method, for it loads the setup and resets the results that are
// added to here.
bool Resection::StartHeight(bool isHelmert, int source, int leastTargets)
{
    VERIFY(m_setupOld.GetSetupStatus() != SDI::OPTSetupDataC::ISS_NullState);
    VERIFY(m_results.m_bHelmert == isHelmert);
    for (SDI::PositionC* station : {&m_results.m_station1, &m_results.m_station2}) {
        station->SetCoordinateSourceHgt(source);
    }
    // This replaces the position targets in the used lists, and the count below is that of the
    // height targets. MarkMisfits therefore has to be done before.
    m_results.m_heightTargets = CollectTargets(ResectionTarget::TU_Height);
    m_results.m_iTargetCount = m_results.GetHeightObservationCount();
    if (m_results.m_iTargetCount < leastTargets) {
        API::Log(m_user.m_szLogChannel, 3, "Not enough observations...");
        m_results.m_iHeightStatus = ResectionResults::NOT_ENOUGH_OBSERVATIONS;
        return false;
    }
    return true;
}

// Expects the height to be in the stations already. It settles whether the results now hold
// position and height, or a height alone because the position failed.
void Resection::FinishHeight(const char* logFormat)
{
    ResectionResults& r = m_results;
    r.m_kind = r.IsPositionValid() ? ResectionResults::RK_PositionAndHeight : ResectionResults::RK_Height;
    // FinishPosition stored the stations before they had a height, so the setups need them once
    // more.
    r.m_setup1.SetStationPosition(r.m_station1);
    r.m_setup2.SetStationPosition(r.m_station2);
    API::Log(m_user.m_szLogChannel, 3, logFormat, r.m_station1.GetHeight(), r.m_station1.GetQuality().GetSigma(5));
    LogResiduals(r.m_iTargetCount);
}

// A single known height is enough here. It runs after a failed position too and may then leave a
// height without a position.
void Resection::CalculateTransferHeight()
{
    API::Log(m_user.m_szLogChannel, 3, "CalculateTransferHeight...");
    if (!StartHeight(false, SDI::PositionC::CSRC_FreeStation, 1)) {
        return;
    }
    ResectionResults& r = m_results;
    // The solver gets a copy, from which CopyHeight takes the height alone, so the plan
    // coordinates found before cannot be changed here.
    SDI::PositionC station = r.m_station1;
    r.m_iHeightStatus = SolveTransferHeight(station, r.m_height, r.m_iTargetCount < 3 ? 0 : m_iWeighting);
    if (r.m_iHeightStatus != MAT::MAT_OneSolution) {
        API::Log(m_user.m_szLogChannel, 3, "TransferHeight ERROR result: %d", r.m_iHeightStatus);
        return;
    }
    // With robust weights the solver's own marks already stand. Otherwise a suspected outlier
    // among three or more leads to a robust second run, which changes the marks but not the
    // height.
    if (m_iWeighting == 0 && r.m_iTargetCount >= 3 && r.HasHeightOutlier()) {
        MarkHeightMisfits(station);
    }
    CopyHeight(station, r.m_station1);
    // The two solutions differ in plan only, so both get the same height.
    CopyHeight(station, r.m_station2);
    FinishHeight("TransferHeight ONE solution: (%f) Sigma: (%f)");
}

// The least number of targets comes from the user settings, unlike the fixed 1 of the height
// transfer. Only the first station gets the height, because the Helmert position has no second
// solution.
void Resection::CalculateHelmertHeight()
{
    API::Log(m_user.m_szLogChannel, 3, "CalculateHelmertHeight...");
    if (!StartHeight(true, SDI::PositionC::CSRC_Helmert, m_user.m_iLeastHelmertHeights)) {
        return;
    }
    ResectionResults& r = m_results;
    SDI::PositionC station = r.m_station1;
    // In this mode it writes nothing but station and heights.
    ResectionResults others;
    r.m_iHeightStatus = MAT::SolveHelmert(station, others.m_setup1, others.m_direction.data(), others.m_distance.data(),
                                          r.m_height.data(), others.m_east.data(), others.m_north.data(),
                                          others.m_dScale, m_usedMeasurements.data(), m_usedPositions.data(),
                                          r.m_iTargetCount, m_setupOld, MAT::SF_HeightOnly, m_iHeightWeighting);
    if (r.m_iHeightStatus != MAT::MAT_OneSolution) {
        API::Log(m_user.m_szLogChannel, 3, " CalcFreeStationHelmert ERROR result: %d", r.m_iHeightStatus);
        return;
    }
    // The marks come from a robust height transfer over the same targets, without waiting for a
    // suspected outlier.
    if (r.m_iTargetCount >= 3) {
        MarkHeightMisfits(station);
    }
    CopyHeight(station, r.m_station1);
    FinishHeight("Helmert height: (%f) Sigma: (%f)");
}

// Repeats the method of the last run, which Reset keeps for this purpose. The height is tried even
// when the position failed, but only the position error is returned, and on an error the former
// selection stays.
int Resection::Calculate()
{
    if (m_results.IsHelmert()) {
        CalculateHelmert();
    } else {
        CalculateFreeStation();
    }
    if (m_bComputeHeight) {
        m_results.IsHelmert() ? CalculateHelmertHeight() : CalculateTransferHeight();
    }
    const int error = m_results.GetPositionError();
    if (error == ResectionResults::RE_None) {
        SelectSolutionOne();
    }
    return error;
}

// Copies the setup, so later changes to m_setupComputed do not reach the stored solution and
// either one can be selected again.
void Resection::SelectSolutionOne()
{
    m_results.m_bSecondSelected = false;
    m_setupComputed = m_results.m_setup1;
    FinishSetup();
}

// Without a second solution the present selection stays. With one, the flag also makes
// GetResiduals return the offsets that belong to it.
void Resection::SelectSolutionTwo()
{
    if (!VERIFY(m_results.HasSecondSolution())) {
        return;
    }
    m_results.m_bSecondSelected = true;
    m_setupComputed = m_results.m_setup2;
    FinishSetup();
}

void Resection::FinishSetup()
{
    // UpdateStatus takes the bits to set first and those to clear second. A setup without any
    // result must not keep a solution bit copied from the old setup.
    if (m_results.m_kind == ResectionResults::RK_None) {
        m_setupComputed.UpdateStatus(0, SDI::OPTSetupDataC::SF_Solution);
        LogSetup(m_setupComputed);
    } else {
        m_setupComputed.UpdateStatus(SDI::OPTSetupDataC::SF_Solution, 0);
    }
    m_setupComputed.SetMethod(m_results.IsHelmert() ? SDI::OPTSetupDataC::SM_Helmert
                                                    : SDI::OPTSetupDataC::SM_FreeStation);
}

double Resection::GetOrientationCorrection() const
{
    double correction = m_setupComputed.GetOrientation() - m_setupOld.GetOrientation();
    // The plain difference may go the long way round: from 10 to 350 degrees it is 340, which
    // becomes -20.
    VERIFY(MAT::AdjustAngle(correction, -GMAT::PI, GMAT::PI));
    return correction;
}

void Resection::LogSetup(const SDI::OPTSetupDataC& setup) const
{
    const SDI::PositionC& station = setup.GetStationPosition();
    const auto log = [this](const char* format, const auto&... values) {
        API::Log(m_user.m_szLogChannel, 4, format, values...);
    };
    log("StationId: %S (%f ; %f ; %f)", setup.GetStationId(), station.GetEasting(), station.GetNorthing(),
        station.GetHeight());
    log(" Position CQ status: %d", station.GetQuality().GetFlags());
    log(" Instrument height: %.3f", setup.GetInstrumentHeight());
    log(" Inst. Height source: %d", setup.GetInstrHeightSource());
    log(" Inst. Setup status: %d", setup.GetSetupStatus());
    log(" Centering Position Accuracy     : %f", setup.GetCentringPosAccuracy());
    log(" Centering Height Accuracy       : %f", setup.GetCentringHgtAccuracy());
    log(" Delta Azimuth Correction        : %.4f", GMAT::FromRadians(setup.GetDeltaAzimuthCorrection()));
    log(" Delta AngleRight Correction     : %.4f", GMAT::FromRadians(setup.GetDeltaAngleRightCorrection()));
    log(" Orientation Standard Dev. Corr. : %f", setup.GetOrientationSigma());
    log(" Sigma East   : %f", station.GetQuality().GetSigma(2));
    log(" Sigma North  : %f", station.GetQuality().GetSigma(0));
    log(" Sigma Height : %f", station.GetQuality().GetSigma(5));
}

void Resection::LogObservations() const
{
    const char* const channel = m_user.m_szLogChannel;
    API::Log(channel, 3, "Resection data:");
    API::Log(channel, 3, " Instrument height: %.3f", m_setupOld.GetInstrumentHeight());
    API::Log(channel, 3, " Target count     : %d", m_usedPositions.size());
    // Goes through both lists with one index and so relies on CollectTargets having filled them
    // together.
    for (std::size_t i = 0; i < m_usedPositions.size(); ++i) {
        const SDI::OPTMeasDataC& measurement = m_usedMeasurements[i];
        API::Log(channel, 4, "\tHz: %8.4f ; V: %8.4f ; SD: %.5f Rfl.Ht:%.3f HtDiff:%.5f Refl:%S Refl.Const:%f",
                 GMAT::FromRadians(measurement.GetHz()), GMAT::FromRadians(measurement.GetV()),
                 measurement.GetSlopeDistance(), measurement.GetReflectorHeight(), measurement.GetHeightDifference(),
                 measurement.GetReflectorName(), measurement.GetReflectorConstant());
        API::Log(channel, 4, "\t Target Point (%f;%f;%f)", m_usedPositions[i].GetEasting(),
                 m_usedPositions[i].GetNorthing(), m_usedPositions[i].GetHeight());
    }
}

// The count runs into arrays of fixed length and must not exceed MAX_TARGETS.
void Resection::LogResiduals(int count) const
{
    API::Log(m_user.m_szLogChannel, 3, "Residuals:");
    for (std::size_t i = 0; i < static_cast<std::size_t>(count); ++i) {
        const bool isOutlier = m_results.m_distance[i].outlier != 0;
        API::Log(m_user.m_szLogChannel, 3, "\t%2d residuals: E:%+f N:%+f H:%+f Dist:%+f (%s) Dir:%+f", i + 1,
                 m_results.m_east[i], m_results.m_north[i], m_results.m_height[i].value, m_results.m_distance[i].value,
                 isOutlier ? "OUTLIER" : "OK", GMAT::FromRadians(m_results.m_direction[i].value));
    }
}

}  // namespace PWZ
