/*
 * Keeps the account of how much of the horizon has been searched, and decides how to get past a
 * prism that stops the telescope at once. Initialize comes first; then each run goes through
 * StartSearch, FollowTelescope for each new direction, and EndSearch, which adds the run's angle
 * to the total and records a prism if one was found. A prism at or behind the start of a run is
 * handled apart, since the instrument met it while gathering speed. The skip methods leave their
 * answer in the state and the required angles, which the caller reads and acts on.
 */
#include "PWZ_PrismSearchProcedure.h"

#include "API_Assert.h"
#include "API_Log.h"
#include "GMAT_Angle.h"
#include "GMAT_Constants.h"
#include "MAT_Angle.h"
#include "PWZ_Texts.h"
#include "SDI_OPTMeasData.h"

#include <algorithm>
#include <cmath>

namespace PWZ {
namespace {

// A half turn has 200 gon, so the angles below can be given in gon and used in radians.
constexpr double GON = GMAT::PI / 200.0;
constexpr double PRECISION = 0.001 * GON;
constexpr double SKIP_ANGLE = 10.5 * GON;  ///< passes a prism, and is as wide as the zone where speed is gathered
constexpr double SECOND_SKIP_ANGLE = 11.0 * GON;

/// Clockwise positive, a half turn either way.
double GetTurn(double from, double to)
{
    return MAT::AngleDifference(to, from);
}

}  // namespace

TelescopeAngles GetFaceOneAngles(const SDI::OPTMeasDataC& measurement)
{
    TelescopeAngles angles{measurement.GetHz(), measurement.GetV()};
    // A vertical angle beyond a half turn occurs in face II alone.
    if (angles.m_dV > GMAT::PI) {
        MAT::ConvertFace(angles.m_dHz, angles.m_dV);
    }
    return angles;
}

void PrismSearchProcedure::Initialize(const TelescopeAngles& angles)
{
    API::Log(CHANNEL, 3, "Initialize search Hz:%8.4f Vt:%8.4f", GMAT::FromRadians(angles.m_dHz),
             GMAT::FromRadians(angles.m_dV));
    *this = {};
    // Set after the reset above, which has emptied it.
    m_initial = angles;
}

double PrismSearchProcedure::RemainingToSearch() const
{
    VERIFY(IsSearchInitialized());
    // The small surplus makes the runs overlap slightly where the circle closes: with 150 gon
    // covered, 250.002 gon remain.
    return 2.0 * GMAT::PI + 2.0 * PRECISION - m_dTotalCovered;
}

bool PrismSearchProcedure::IsNearlyRound() const
{
    // True when less than 21 gon remain, that is after about 379 gon.
    return RemainingToSearch() < 2.0 * SKIP_ANGLE;
}

void PrismSearchProcedure::StartSearch(const TelescopeAngles& angles)
{
    if (m_prisms.empty()) {
        m_initial = angles;  // a stopped search goes on from here, and its first prism may be just behind
    }
    // The value at the beginning stays untouched during the run; EndSearch gets the covered angle
    // from the difference.
    m_dRemainingAtBegin = m_dRemaining = RemainingToSearch();
    m_dLastHz = angles.m_dHz;
    m_state = Searching;
    API::Log(CHANNEL, 4, "Remaining angle to search: %8.4f", GMAT::FromRadians(m_dRemaining));
}

bool PrismSearchProcedure::FollowTelescope(double hz)
{
    // Turns have a sign, so swinging back gives angle back. With 5 gon remaining, a move from 398
    // to 4 gon is a turn of 6 and completes the circle.
    m_dRemaining -= GetTurn(m_dLastHz, hz);
    m_dLastHz = hz;
    if (m_dRemaining > 0.0) {
        return false;
    }
    API::Log(CHANNEL, 3, "ScanCompleted! Initial Hz: %8.4f Current Hz:%8.4f", GMAT::FromRadians(m_initial->m_dHz),
             GMAT::FromRadians(hz));
    return true;
}

void PrismSearchProcedure::AddCoveredAngle(double angle)
{
    m_dTotalCovered += angle;
    API::Log(CHANNEL, 3, "Total covered angle: %8.4f Remaining: %8.4f", GMAT::FromRadians(m_dTotalCovered),
             GMAT::FromRadians(RemainingToSearch()));
}

void PrismSearchProcedure::EndSearch(const TelescopeAngles& angles)
{
    constexpr double nothing = 1e-12;

    API::Log(CHANNEL, 3, "End P.S. Hz:%8.4f Vt:%8.4f", GMAT::FromRadians(angles.m_dHz), GMAT::FromRadians(angles.m_dV));
    double covered = m_dRemainingAtBegin - m_dRemaining;
    double last = GetTurn(m_dLastHz, angles.m_dHz);
    API::Log(CHANNEL, 3, "Diff: %8.4f", GMAT::FromRadians(last));
    // If no reading came during the run, the turn is known from its two ends alone. From 0 to 250
    // gon the difference reads -150 and is brought to 250, whereas -5 stays, as a prism just
    // behind the start.
    if (std::abs(covered) < nothing && !(last < 0.0 && -last < SKIP_ANGLE)) {
        MAT::AdjustAngle(last);  // not seen on its way, it may have turned further than half the circle
    }
    covered += last;
    m_dRemaining -= last;
    m_dLastHz = angles.m_dHz;
    API::Log(CHANNEL, 4, "Angle covered %8.4f", GMAT::FromRadians(covered));
    if (m_state == PrismFound) {
        if (m_iSkipAttempt == 1 && m_skippingPosition) {
            API::Log(CHANNEL, 4, "Add last covered angle when skipping the position.");
            // The telescope was turned over this stretch between two runs, so no run has counted
            // it.
            AddCoveredAngle(SKIP_ANGLE);
        }
        // No way forward means that the prism lay at or behind the start.
        if (covered <= 0.0) {
            OnPrismFoundWhenGatheringSpeed(angles);
        } else {
            m_prisms.push_back(angles);
            ResetSkip();
        }
    }
    if (covered > 0.0) {
        AddCoveredAngle(covered);
    }
}

void PrismSearchProcedure::OnPrismFoundWhenGatheringSpeed(const TelescopeAngles& angles)
{
    API::Log(CHANNEL, 4, "Prism found when gathering speed.");
    const double turn = GetTurn(m_initial->m_dHz, angles.m_dHz);
    const bool isLeftOfOrigin = turn <= 0.0 && -turn < SKIP_ANGLE;
    if (m_prisms.empty()) {
        VERIFY(isLeftOfOrigin);
        if (m_dTotalCovered == 0.0) {  // otherwise an earlier run has seen this stretch
            // The first prism lies a little behind the origin: with the origin at 100 gon and the
            // prism at 97, the 3 gon between them count as seen.
            AddCoveredAngle(std::abs(turn));
        }
    } else if (isLeftOfOrigin) {
        API::Log(CHANNEL, 4, "Too much prisms found when gathering speed.");
        API::Log(CHANNEL, 3, "SkipLastSkipOrFarthestPrism.");
        // Further prisms behind the origin are not recorded here. The next skip goes on from the
        // last one, or begins at the farthest prism.
        m_skippingPosition ? SkipLastSkip() : SkipFarthestPrism();
        return;
    }
    m_prisms.push_back(angles);
    m_bGatheringSpeedPrism = true;
}

void PrismSearchProcedure::RemoveLastPrism()
{
    if (VERIFY(!m_prisms.empty())) {
        m_prisms.pop_back();
        ResetSkip();
    }
}

void PrismSearchProcedure::ResetSkip()
{
    m_iSkipAttempt = 0;
    m_skippingPosition.reset();
    m_bGatheringSpeedPrism = false;
}

void PrismSearchProcedure::SkipPosition(const TelescopeAngles& angles)
{
    API::Log(CHANNEL, 3, "Skip position %8.4f", GMAT::FromRadians(angles.m_dHz));
    API::Log(CHANNEL, 3, "Skip attempt %d", m_iSkipAttempt);
    m_required = angles;
    // Starting at 395 gon, the first attempt requires 5.5 gon. If SkipLastSkip asks again, the
    // second adds 11 and requires 16.5; the third gives up and leads back to 395.
    switch (++m_iSkipAttempt) {
        case 1:
            m_skippingPosition = angles;
            m_required.m_dHz += SKIP_ANGLE;
            m_state = SkipRequested;
            break;
        case 2:
            m_required.m_dHz += SECOND_SKIP_ANGLE;
            m_state = SkipRequested;
            break;
        default:
            m_required = m_skippingPosition.value_or(angles);
            m_iSkipAttempt = 0;
            m_state = SkipAbandoned;
    }
    VERIFY(MAT::AdjustAngle(m_required.m_dHz));
}

void PrismSearchProcedure::SkipOrigin()
{
    API::Log(CHANNEL, 4, "Skip origin");
    VERIFY(m_prisms.size() == 1);
    SkipPosition(*m_initial);
}

void PrismSearchProcedure::SkipLastSkip()
{
    API::Log(CHANNEL, 3, "SkipLastSkip.");
    if (VERIFY(m_skippingPosition.has_value())) {
        // Starts from the direction last required, not from the first skipped position, so that
        // the attempts add up.
        SkipPosition(m_required);
    }
}

/// The one that lies farthest clockwise from the first.
void PrismSearchProcedure::SkipFarthestPrism()
{
    API::Log(CHANNEL, 3, "SkipFarthestPrism.");
    // Measured from the first prism and brought into one full turn, so that passing zero does no
    // harm: with the first at 390 gon, prisms at 20 and 150 give 30 and 160. The list must not be
    // empty.
    const auto getTurn = [this](const TelescopeAngles& prism) {
        double turn = prism.m_dHz - m_prisms.front().m_dHz;
        MAT::AdjustAngle(turn);
        return turn;
    };
    const TelescopeAngles farthest = *std::ranges::max_element(m_prisms, {}, getTurn);
    API::Log(CHANNEL, 3, "FarthestPrism %8.4f", GMAT::FromRadians(farthest.m_dHz));
    SkipPosition(farthest);
}

}  // namespace PWZ
