/*
 * Turns the statistics of a column's centre into deviations to show, and into the lines of a
 * dialog that show them.
 */
#include "GRD_ColumnStatistics.h"

#include "GRD_AppId.h"
#include "GRD_Texts.h"
#include "GUI_ComboLineCtrl.h"

namespace GRD {

DeviationsT GetDeviations(const Column& column)
{
    // Two corners give one estimate of the centre, which deviates from nothing.
    const auto corners = column.GetSubType();
    const bool hasSeveral = corners == Column::MST_Corners3 || corners == Column::MST_Corners4;
    const double height = column.GetCenterStatisticHt().StdDev;
    // A negative deviation marks missing heights. In plan the sign can't tell, because SectionT
    // starts m_statX and m_statY with a deviation of 0.0, so the subtype decides there.
    return {hasSeveral ? column.GetCenterStatisticX().StdDev : GMP::UNDEFINED,
            hasSeveral ? column.GetCenterStatisticY().StdDev : GMP::UNDEFINED, height >= 0.0 ? height : GMP::UNDEFINED};
}

std::vector<GUI::ComboLineCtrlC*> MakeStatisticLines(const Column& column)
{
    // The lines are created with new and not deleted here; the caller has to take them over.
    std::vector<GUI::ComboLineCtrlC*> lines;
    const auto add = [&lines](int label, int kind, double value) {
        auto* line = new GUI::ComboLineCtrlC(-1, StringC(AT_AppId, label), kind);
        line->SetCtrlState(GUI::CS_FocusUnable);
        // An undefined deviation leaves its line without a value.
        if (!GMP::IsNAN(value)) {
            line->SetValue(value);
        }
        lines.push_back(line);
    };
    const DeviationsT deviations = GetDeviations(column);
    add(P_GRD_CORNERS_COUNT, GUI::IC_Int, column.GetPointCount());
    if (column.GetType() == Column::MT_Corners) {
        add(P_GRD_STD_X, GUI::IC_Distance, deviations.m_dEasting);
        add(P_GRD_STD_Y, GUI::IC_Distance, deviations.m_dNorthing);
    }
    add(P_GRD_STD_Z, GUI::IC_Distance, deviations.m_dHeight);
    return lines;
}

}  // namespace GRD
