#pragma once

#include "GRD_Column.h"

namespace GUI {
class ComboLineCtrlC;
class DialogC;
}  // namespace GUI

namespace GRD {

/// How well the estimates of a centre agree; undefined where there are too few points to tell.
struct DeviationsT {
    double m_dEasting;
    double m_dNorthing;
    double m_dHeight;
};

DeviationsT GetDeviations(const Column& column);

/// Read-only lines with the number of points and the deviations; only corners have those in plan.
std::vector<GUI::ComboLineCtrlC*> MakeStatisticLines(const Column& column);

}  // namespace GRD
