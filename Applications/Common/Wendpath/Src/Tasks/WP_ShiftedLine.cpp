/*
 * Works out the horizontal or vertical shift that the active task applies at a chainage.
 * CalcShiftedLine first settles the cases that need no position, then turns the chainages into
 * distances along the selected centreline and passes the place to ShiftInside or ShiftOutside.
 * When either of them returns nothing, the call returns false and the shift stays reset.
 */
#include "WP_ShiftedLine.h"

#include "API_Assert.h"
#include "WP_ConfigContainer.h"
#include "WP_ObjectWizardModel.h"

#include <cmath>
#include <optional>

namespace WP {
namespace {

/// Two arcs of equal radius that leave both levels tangentially and meet in the middle.
double ShiftAlongArcs(double along, double length, double rise)
{
    // Each arc covers half the length and half the rise, and its chord leaves the tangent at half
    // the arc's angle, which yields the radius. Length 8 and rise 4 give a chord of 4.47 and a
    // radius of 5, so at 3 along the rise is 5 - 4 = 1.
    const double chord = 0.5 * std::hypot(length, rise);
    const double radius = 0.5 * chord / std::sin(std::atan(std::abs(rise) / length));
    const auto getRise = [=](double x) { return std::copysign(radius - std::sqrt(radius * radius - x * x), rise); };
    // The second arc is the first one seen from the far end: with the same numbers, 5 along gives
    // 4 - 1 = 3.
    return along <= length / 2.0 ? getRise(along) : rise - getRise(length - along);
}

struct RangeT {
    ShiftT m_eKind;
    BeforeAfterT m_eOutside;
    double m_dFirst;
    double m_dLast;
};

/// Nothing where the task has no shift before and after the range.
std::optional<double> ShiftOutside(const RangeT& range, bool isBefore)
{
    switch (range.m_eOutside) {
        case BA_None:
            return std::nullopt;
        case BA_Continue:
            // A constant shift has a single value, m_dFirst, so m_dLast must not show up after the
            // range.
            return isBefore || range.m_eKind == SHF_Constant ? range.m_dFirst : range.m_dLast;
        case BA_Zero:
            return 0.0;
    }
    VERIFY(!"a way to go on");
    return std::nullopt;
}

std::optional<double> ShiftInside(const RangeT& range, double along, double length)
{
    const double rise = range.m_dLast - range.m_dFirst;
    // A range without length would divide by zero; share 0 gives its first value instead.
    const double share = length == 0.0 ? 0.0 : along / length;
    switch (range.m_eKind) {
        case SHF_Constant:
            return range.m_dFirst;
        case SHF_Linear:
            return range.m_dFirst + rise * share;
        case SHF_Cubic:
            // Level at both ends: from 1 to 3, a quarter of the way gives 1 + 2 * 0.0625 * 2.5 =
            // 1.3125, where the linear kind gives 1.5.
            return range.m_dFirst + rise * share * share * (3.0 - 2.0 * share);
        case SHF_ReverseArcs:
            // ShiftAlongArcs divides by the length and by a sine that is zero without a rise.
            return length == 0.0 || rise == 0.0 ? range.m_dFirst : range.m_dFirst + ShiftAlongArcs(along, length, rise);
        case SHF_Unused:
            break;
    }
    VERIFY(!"a kind of shift");
    return std::nullopt;
}

}  // namespace

bool CalcShiftedLine(const RCL::ChainageC& chainage, const RCL::ChainageC& begin, const RCL::ChainageC& end,
                     RCL::DoubleC& shift, bool horizontal)
{
    shift.Reset();
    const ObjectWizardModelC* task = ConfigContainerC::Instance()->GetActiveObjectWizardModel();
    if (!VERIFY(task != nullptr)) {
        return false;
    }
    // A shift that is switched off counts as a valid result of zero, not as a failure.
    if (!(horizontal ? task->IsApplyShiftHoriz() : task->IsApplyShiftVert())) {
        shift = 0.0;
        return true;
    }
    const RangeT range = horizontal ? RangeT{task->GetShiftHoriz(), task->GetBeforeAfterHoriz(),
                                             task->GetShiftBeginHoriz(), task->GetShiftEndHoriz()}
                                    : RangeT{task->GetShiftVert(), task->GetBeforeAfterVert(),
                                             task->GetShiftBeginVert(), task->GetShiftEndVert()};
    if (range.m_eKind == SHF_Constant && range.m_eOutside == BA_Continue) {
        shift = range.m_dFirst;  // also on another axis, which may lack the chainages of the range
        return true;
    }

    // Distances, since chainages may occur twice.
    const auto layer = task->GetSelectedLayer();
    // A missing layer becomes a null centreline, so that one check below covers both.
    const auto centreline = layer.IsNull() ? nullptr : layer->GetCentreline();
    RCL::DoubleC place;
    RCL::DoubleC from;
    RCL::DoubleC to;
    if (!VERIFY(!centreline.IsNull() && centreline->GetDistance(chainage, place) &&
                centreline->GetDistance(begin, from) && centreline->GetDistance(end, to))) {
        return false;
    }
    // Both ends count as inside, so BA_None still yields a value exactly at begin or end, and
    // ShiftInside gets a place from 0 to the length.
    const auto found = place < from || place > to ? ShiftOutside(range, place < from)
                                                  : ShiftInside(range, (place - from).GetDbl(), (to - from).GetDbl());
    if (found) {
        shift = *found;
    }
    return found.has_value();
}

}  // namespace WP
