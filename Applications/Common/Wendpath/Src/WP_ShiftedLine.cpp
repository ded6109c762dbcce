/*
 * Computes the shift of a line at a chainage between a begin and an end, horizontally or
 * vertically, from the settings of the active task. Chainages become distances along the
 * centreline of the selected layer, and the shift then runs from its first to its last value by
 * the chosen kind of transition. A result of false means that there is no shift to use, and shift
 * is then left reset.
 */
#include "WP_ShiftedLine.h"

#include "API_Assert.h"
#include "WP_ConfigContainer.h"
#include "WP_ObjectWizardModel.h"

#include <cmath>

namespace WP {
namespace {

/// Two arcs of equal radius that leave both levels tangentially and meet in the middle.
double ShiftAlongArcs(double along, double length, double rise)
{
    // The chord of one arc spans half the way, and its slope gives the radius. Length 8 and rise 4
    // give a chord of 4.47 and a radius of 5; after 4 the rise is 5 - √(25 - 16) = 2, the middle.
    // Both length and rise must differ from zero, or the division fails.
    const double chord = 0.5 * std::hypot(length, rise);
    const double radius = 0.5 * chord / std::sin(std::atan(std::abs(rise) / length));
    const auto getRise = [=](double x) { return std::copysign(radius - std::sqrt(radius * radius - x * x), rise); };
    return along <= length / 2.0 ? getRise(along) : rise - getRise(length - along);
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
    // A shift that is switched off counts as a valid shift of zero, not as a failure.
    if (!(horizontal ? task->IsApplyShiftHoriz() : task->IsApplyShiftVert())) {
        shift = 0.0;
        return true;
    }
    const ShiftT kind = horizontal ? task->GetShiftHoriz() : task->GetShiftVert();
    const BeforeAfterT outside = horizontal ? task->GetBeforeAfterHoriz() : task->GetBeforeAfterVert();
    const double first = horizontal ? task->GetShiftBeginHoriz() : task->GetShiftBeginVert();
    const double last = horizontal ? task->GetShiftEndHoriz() : task->GetShiftEndVert();

    // Distances, since chainages may occur twice.
    const auto layer = task->GetSelectedLayer();
    const auto centreline = layer.IsNull() ? nullptr : layer->GetCentreline();
    RCL::DoubleC place;
    RCL::DoubleC from;
    RCL::DoubleC to;
    if (!VERIFY(!centreline.IsNull() && centreline->GetDistance(chainage, place) &&
                centreline->GetDistance(begin, from) && centreline->GetDistance(end, to))) {
        return false;
    }
    // Begin and end themselves count as inside.
    if (place < from || place > to) {
        switch (outside) {
            case BA_None:
                return false;
            case BA_Continue:
                // A constant shift has no use for the last value, so it goes on with the first on
                // both sides.
                shift = place < from || kind == SHF_Constant ? first : last;
                return true;
            case BA_Zero:
                shift = 0.0;
                return true;
        }
        VERIFY(outside <= BA_Zero);
        return false;
    }
    const double along = (place - from).GetDbl();
    const double length = (to - from).GetDbl();
    const double rise = last - first;
    if (!VERIFY(kind == SHF_Linear || kind == SHF_Constant || kind == SHF_Cubic || kind == SHF_ReverseArcs)) {
        return false;
    }
    // Keeps zero lengths and rises away from the divisions below.
    if (kind == SHF_Constant || length == 0.0 || rise == 0.0) {
        shift = first;
        return true;
    }
    const double share = along / length;
    // The cubic starts and ends level: a quarter of the way gives 0.0625 · 2.5 = 0.156 of the
    // rise, where the linear kind gives 0.25.
    shift = first + (kind == SHF_Linear  ? rise * share
                     : kind == SHF_Cubic ? rise * share * share * (3.0 - 2.0 * share)
                                         : ShiftAlongArcs(along, length, rise));
    return true;
}

}  // namespace WP
