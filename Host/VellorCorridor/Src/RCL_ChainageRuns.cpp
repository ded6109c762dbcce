/*
 * Converts between distance along a line and chainage by way of a measure, which is the distance
 * itself or, with a chord length, the length along chords. The constructor builds the chord table
 * first, because the line's length and the runs between equations are all in that measure. A
 * distance becomes a measure and then finds its run; a chainage finds its run first, whose measure
 * then leads back to the distance.
 */
#include "RCL_ChainageRuns.h"

#include "API_Log.h"

#include <algorithm>
#include <cmath>

namespace RCL {
namespace {

constexpr double TOLERANCE = 1e-7;

/// Share of a chord in the arc over it.
double GetChordFactor(double curvature, double chord)
{
    // Half the chord over the radius is the sine of half the arc's angle: radius 100 and chord 20
    // give 0.1 / asin(0.1) = 0.9983. The cap keeps asin defined for chords longer than the
    // diameter.
    const double sine = std::min(std::abs(curvature) * chord / 2.0, 1.0);
    return sine < 1e-9 ? 1.0 : sine / std::asin(sine);
}

/// Between neighbours straight on, before and beyond the line one to one.
double Translate(const std::vector<LineGeometryC::MeasureT>& table, double value, double LineGeometryC::MeasureT::*from,
                 double LineGeometryC::MeasureT::*to)
{
    if (table.empty()) {
        return value;
    }
    if (value <= table.front().*from || value >= table.back().*from) {
        const auto& end = value <= table.front().*from ? table.front() : table.back();
        return end.*to + value - end.*from;
    }
    // Values at or past the ends have returned above, so the entry found has one before it and
    // lies strictly beyond the value, which keeps the divisor above zero.
    const auto high = std::ranges::upper_bound(table, value, {}, from);
    const auto low = high - 1;
    return (*low).*to + ((*high).*to - (*low).*to) * (value - (*low).*from) / ((*high).*from - (*low).*from);
}

}  // namespace

ChainageRunsC::ChainageRunsC(const LineGeometryC& line, const StringlineSourceC& source)
{
    if (source.chordLength > 0.0) {
        m_measures = line.Measure(GetChordFactor, source.chordLength.GetDbl());
    }
    const double length = GetMeasure(line.GetLength());
    m_runs.push_back({0.0, source.startChainage, source.startChainage + length, GMP::UNDEFINED});
    for (const StringlineSourceC::EquationC& equation : source.equations) {
        RunT& last = m_runs.back();
        // Counted from the latest run, hence the equations' order. Start 1000, length 500 and 1200
        // = 2000 give measure 200; the old run ends at 1200, the new one goes from 2000 to 2300.
        const double measure = last.measure + equation.back - last.begin;
        // Negated so that a NaN measure is turned down too.
        if (!(measure >= last.measure && measure < length) || GMP::IsNAN(equation.ahead)) {
            API::Log(nullptr, 4, "Chainage equation %f = %f lies outside line %u", equation.back, equation.ahead,
                     source.uniqueId);
            continue;
        }
        const double end = equation.ahead + length - measure;
        if (measure == last.measure) {
            // At the line's start, or a second one at the same place.
            last.begin = equation.ahead;
            last.end = end;
        } else {
            last.end = equation.back;
            m_runs.push_back({measure, equation.ahead, end, equation.back});
        }
    }
}

double ChainageRunsC::GetMeasure(double distance) const
{
    return Translate(m_measures, distance, &LineGeometryC::MeasureT::distance, &LineGeometryC::MeasureT::measure);
}

double ChainageRunsC::GetDistance(double measure) const
{
    return Translate(m_measures, measure, &LineGeometryC::MeasureT::measure, &LineGeometryC::MeasureT::distance);
}

ChainageC ChainageRunsC::GetChainage(double distance) const
{
    const double measure = GetMeasure(distance);
    std::size_t run = m_runs.size() - 1;
    // A chainage that became a distance must come back in its own run.
    while (run > 0 && measure < m_runs[run].measure - TOLERANCE) {
        --run;
    }
    // Within the tolerance the result can lie just below the run's begin, which Holds still
    // accepts.
    return {m_runs[run].begin + measure - m_runs[run].measure, static_cast<unsigned short>(run)};
}

bool ChainageRunsC::Holds(std::size_t run, double chainage) const
{
    return chainage >= m_runs[run].begin - TOLERANCE && chainage <= m_runs[run].end + TOLERANCE;
}

std::optional<double> ChainageRunsC::FindDistance(const ChainageC& chainage, bool outside) const
{
    const double value = chainage.GetDbl();
    const auto getDistance = [&](std::size_t run) {
        return GetDistance(m_runs[run].measure + value - m_runs[run].begin);
    };
    const std::size_t last = m_runs.size() - 1;
    const auto isOutside = [&](std::size_t run) {
        return outside && ((run == 0 && value < m_runs[0].begin) || (run == last && value > m_runs[last].end));
    };
    // After 1200 = 1100 the values from 1100 to 1200 occur in two runs, and only the scope tells
    // which is meant.
    const std::size_t own = chainage.GetScopeId();
    if (own <= last && (Holds(own, value) || isOutside(own))) {
        return getDistance(own);
    }
    for (std::size_t run = 0; run <= last; ++run) {
        if (Holds(run, value)) {
            return getDistance(run);
        }
    }
    for (const std::size_t run : {std::size_t{0}, last}) {
        if (isOutside(run)) {
            return getDistance(run);
        }
    }
    return std::nullopt;
}

double ChainageRunsC::FindPlace(const ChainageC& chainage) const
{
    if (const auto distance = FindDistance(chainage, true)) {
        return *distance;
    }
    // With 1200 = 2000 no run holds 1500; the first to begin above it starts at the equation.
    const auto next = std::ranges::find_if(m_runs, [&](const RunT& run) { return chainage.GetDbl() < run.begin; });
    return next != m_runs.end() ? GetDistance(next->measure) : GMP::UNDEFINED;
}

}  // namespace RCL
