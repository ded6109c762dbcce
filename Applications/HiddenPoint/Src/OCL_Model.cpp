/*
 * Holds the state of a measurement: the rods with their reflectors, the calculated tips and the
 * auxiliary rod. The last point of the last rod is the current one, which TakeOverMeasurement
 * fills, SetStored ties to the job and GoToNextReflector follows with an empty one. Calculate
 * derives the tips from the points and the rod lengths in the settings and then notifies the
 * observers. StepBack and ResetRods undo one reflector or all of them.
 */
#include "OCL_Model.h"

#include "API_Assert.h"
#include "CPI_Record.h"
#include "GMP_Undefined.h"
#include "ODM_StoreWhole.h"
#include "TPI_InstrumentSetup.h"

#include <algorithm>
#include <cmath>

namespace OCL {
namespace {

constexpr int ROD_ARCHIVE = 101;
constexpr unsigned ROD_VERSION = 1;

}  // namespace

void AuxiliaryRodC::Load()
{
    CPI::LoadRecord(APP_ID, ROD_ARCHIVE, ROD_VERSION, *this);
}

bool AuxiliaryRodC::Store() const
{
    return CPI::StoreRecord(APP_ID, ROD_ARCHIVE, ROD_VERSION, *this);
}

OCLModelC::OCLModelC(ConfigModelC* config)
{
    VERIFY(config != nullptr);
    m_config.SetModel(config);
    SetTarget(TG_Prism);  // the rod ends below them
    FixReflectorHeight();
    m_auxiliaryRod.Load();
    ResetRods();
}

OCLModelC::~OCLModelC() = default;

void OCLModelC::UpdateMode()
{
    const auto& points = m_rods.front().m_points;
    // The mode may change only while the very first reflector is still to be stored. Later the
    // rods already measured depend on it.
    if (points.size() == 1 && points.front().m_stored.IsNull()) {
        m_iMode = GetSettings().m_bAuxiliaryRod ? m_iChosenMode : MD_HiddenPoint;
    }
}

void OCLModelC::ResetRods(const StringC& firstId)
{
    // There is at least one rod with one point at all times; the other methods use back() without
    // a check and rely on this.
    m_rods.assign(1, RodC());
    m_rods.back().m_points.emplace_back().m_strId = firstId;
    m_firstLength.reset();
    m_auxRod = RodC();
    m_bCodeTyped = false;
    m_subject.Notify(NF_Reset);
}

void OCLModelC::TakeOverCode()
{
    if (!GetCodeName().IsEmpty()) {
        m_strPresetCode = GetCodeName();
        m_bCodeTyped = true;
        SetCode({});
    }
}

void OCLModelC::TakeOverMeasurement()
{
    RodPointC& point = m_rods.back().m_points.back();
    const SDI::OPTMeasDataC& measurement = GetCurrentMeasurement();
    point.m_place = GetCurrentPosition().GetCoordinates();
    point.m_dHz = measurement.GetHz();
    point.m_dV = measurement.GetV();
    point.m_dSlopeDistance = measurement.GetSlopeDistance();
    point.m_dHeightDifference = measurement.GetHeightDifference();
    m_bHasHeights = !GMP::IsNAN(point.m_place.GetHeight());
    // Without a height the height difference stands in, so that the lean of the rod can still be
    // calculated. The flag makes GetPlaceInJob give out undefined heights, so the substitute does
    // not reach the job as a real one.
    if (!m_bHasHeights) {
        point.m_place.SetHeight(point.m_dHeightDifference);  // a rod leans the same at any height
    }
}

SDI::CoordinatePointC OCLModelC::GetPlaceInJob(const RodPointC& point) const
{
    const SDI::CoordinatePointC& place = point.m_place;
    return {place.GetNorthing(), place.GetEasting(), m_bHasHeights ? place.GetHeight() : GMP::UNDEFINED};
}

void OCLModelC::SetStored(const ODM::DbTechnicalPointRefC& point)
{
    RodPointC& reflector = m_rods.back().m_points.back();
    reflector.m_stored = point;
    // The name is taken from the stored point, so that FindReflectors compares with what is in the
    // job.
    reflector.m_strId = point->GetName();
}

bool OCLModelC::GoToNextReflector()
{
    // With two reflectors a plain hidden point ends after two points. With the auxiliary rod the
    // third call starts a second rod instead of ending the first, and the measurement is complete
    // after four.
    if (m_rods.back().m_points.size() >= GetSettings().m_uReflectors) {
        if (m_iMode != MD_AuxiliaryRod || m_rods.size() == 2) {
            return false;
        }
        m_rods.emplace_back();
    }
    m_rods.back().m_points.emplace_back();
    return true;
}

// Handles a change of the settings from three reflectors to two while the third is awaited. Three
// points are more than two and the last is not stored, so it is dropped, and the rod can be
// calculated at once. A stored third point is kept.
bool OCLModelC::DropSurplusReflector()
{
    auto& points = m_rods.back().m_points;
    if (points.size() <= GetSettings().m_uReflectors || !points.back().m_stored.IsNull()) {
        return false;
    }
    points.pop_back();
    Calculate();
    return true;
}

// Makes the reflector stored last the current one again, to be measured anew. If the current one
// is still empty, it is dropped first; a second rod that becomes empty goes with it, along with
// the answer about the first rod's length. Returns false if there is nothing to go back to.
bool OCLModelC::StepBack()
{
    if (m_rods.back().m_points.back().m_stored.IsNull()) {
        if (m_rods.size() == 1 && m_rods.back().m_points.size() == 1) {
            return false;
        }
        m_rods.back().m_points.pop_back();
        if (m_rods.back().m_points.empty()) {
            m_rods.pop_back();
            m_firstLength.reset();
        }
    }
    RodPointC& reflector = m_rods.back().m_points.back();
    // One that can't be deleted stays in the job as a point like any other.
    ODM::StoreWhole(reflector.m_stored.GetDatabase(), [&reflector] { reflector.m_stored->Delete(); });
    // The id outlives the reset, so that the repeated measurement is offered the same one.
    const StringC id = reflector.m_strId;
    reflector = RodPointC();
    reflector.m_strId = id;
    // Both results depended on the deleted reflector.
    m_rods.back().m_tip.reset();
    m_auxRod = RodC();
    return true;
}

std::vector<ODM::DbTechnicalPointRefC> OCLModelC::FindReflectors(const StringC& id) const
{
    std::vector<ODM::DbTechnicalPointRefC> found;
    for (const RodC& rod : m_rods) {
        for (const RodPointC& reflector : rod.m_points) {
            if (!reflector.m_stored.IsNull() && reflector.m_strId == id) {
                found.push_back(reflector.m_stored);
            }
        }
    }
    return found;
}

void OCLModelC::DelAuxPointsFromDatabase() const
{
    for (const RodC& rod : m_rods) {
        for (const RodPointC& reflector : rod.m_points) {
            if (!reflector.m_stored.IsNull()) {
                reflector.m_stored->Delete();
            }
        }
    }
}

// Tells whether a changed rod length still needs the user's answer: does it hold for both rods, or
// from the second on? If both were calculated with 2.000 and the settings now say 2.300, the
// question is open. A difference of 0.0005 is taken as rounding.
bool OCLModelC::IsLengthOpen() const
{
    constexpr double rounding = 0.001;  // of a length typed as it was shown
    const auto isTyped = [this](const RodC& rod) {
        return std::abs(GetSettings().m_rod.m_dTip - rod.m_lengths.m_dTip) > rounding;
    };
    return m_rods.size() == 2 && isTyped(m_rods.front()) && isTyped(m_rods.back());
}

void OCLModelC::SetLengthAnswer(bool isCorrection)
{
    // A correction applies to both rods. Otherwise the first rod keeps its old length, say 2.000,
    // and the second takes 2.300. Either way the last rod then agrees with the settings, so
    // IsLengthOpen returns false.
    m_firstLength = isCorrection ? std::nullopt : std::optional(m_rods.front().m_lengths.m_dTip);
    TakeLengths();
}

void OCLModelC::TakeLengths()
{
    for (RodC& rod : m_rods) {
        rod.m_lengths = GetSettings().m_rod;
        // The last rod takes the length from the settings; a kept length can apply only to the one
        // before it. The distances between the reflectors are the same for both.
        if (&rod != &m_rods.back()) {
            rod.m_lengths.m_dTip = m_firstLength.value_or(rod.m_lengths.m_dTip);
        }
    }
}

void OCLModelC::Calculate()
{
    TPI::InstrumentSetupC station;
    station.Get();
    const auto calculate = [&station](RodC& rod) {
        rod.m_tip = CalcHiddenPoint(rod);
        if (rod.m_tip) {
            CalcPolarValues(rod.m_tip->m_point, station);
        }
    };
    // While the question is open, the rods are calculated with their former lengths. Taking the
    // new ones would make the difference vanish, and the question with it.
    if (!IsLengthOpen()) {  // an instrument that tracks measures on while the question is up
        TakeLengths();
    }
    std::ranges::for_each(m_rods, calculate);

    m_auxRod = RodC();
    if (m_rods.size() == 2 && m_rods[0].m_tip && m_rods[1].m_tip) {
        // The tips of the measured rods serve as the two reflectors. A length of 2.0 with 0.5 to
        // the first tip puts R2 at 1.5 from R1 and the hidden point at 2.0.
        m_auxRod.m_lengths = {m_auxiliaryRod.m_dLength, m_auxiliaryRod.m_dLength - m_auxiliaryRod.m_dToPoint1, 0.0};
        // The second rod's tip comes first, as R1 is the point farther from the hidden point.
        m_auxRod.m_points = {m_rods[1].m_tip->m_point, m_rods[0].m_tip->m_point};
        calculate(m_auxRod);
    }
    if (m_auxRod.m_tip) {
        auto& quality = m_auxRod.m_tip->m_quality;
        const auto& first = m_rods[0].m_tip->m_quality;
        const auto& second = m_rods[1].m_tip->m_quality;
        // The errors of both tips and of the auxiliary rod itself add up as squares, for each axis
        // on its own: 3, 4 and 12 mm give 13 mm.
        quality = {std::hypot(first.GetNorthing(), second.GetNorthing(), quality.GetNorthing()),
                   std::hypot(first.GetEasting(), second.GetEasting(), quality.GetEasting()),
                   std::hypot(first.GetHeight(), second.GetHeight(), quality.GetHeight())};
    }
    // Comes last, so that observers find the tips and the quality complete.
    NotifyPoints();
}

}  // namespace OCL
