/*
 * Shows the targets of a resection as a table, one row for each target in the order of the target
 * list, with the residuals spread over three column views. FillTargetList rebuilds all rows from
 * the resection and its results. GetSelectedTarget goes the other way and uses the row number as
 * an index into the target list. Row and index agree only while that list is unchanged, so a
 * refill must follow each addition or removal.
 */
#include "PWZ_TargetListCtrl.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Format.h"
#include "PWZ_Resection.h"

#include <algorithm>

namespace PWZ {

TargetListCtrl::TargetListCtrl(bool marksHeights) : m_bMarksHeights(marksHeights)
{
    // The unit goes into the heading because ShowValue formats the cells without it; a kind
    // without unit text gets the bare heading.
    const auto addValues = [this](int column, int token, int kind) {
        const StringC unit = GUI::UnitText(kind);
        AddCol(unit.IsEmpty() ? StringC(0, token) : StringC(0, token) + " [" + unit + "]", column);
    };
    AddCol(StringC(0, MD_POINT_ID_TOK), CH_PointId);
    AddCol(StringC(0, MD_OUT_OF_LIMIT_TOK), CH_ErrorFlag);
    AddCol(StringC(0, MD_STP_USE_TOK), CH_Use);
    addValues(CH_DeltaHz, MD_STP_DELTA_HZ_ANGLE_TOK, GUI::IC_Angle);
    addValues(CH_DeltaDist, MD_STP_DELTA_DIST_TOK, GUI::IC_Distance);
    addValues(CH_DeltaHeight, MD_STP_DELTA_HEIGHT_TOK, GUI::IC_Distance);
    addValues(CH_DeltaEast, MD_STP_DELTA_EAST_TOK, GUI::IC_Distance);
    addValues(CH_DeltaNorth, MD_STP_DELTA_NORTH_TOK, GUI::IC_Distance);
    AddColumnView({CH_PointId, CH_Use, CH_ErrorFlag, CH_DeltaHz, CH_DeltaDist});
    AddColumnView({CH_PointId, CH_Use, CH_ErrorFlag, CH_DeltaEast, CH_DeltaNorth});
    AddColumnView({CH_PointId, CH_Use, CH_ErrorFlag, CH_DeltaHeight});
}

void TargetListCtrl::FillTargetList(const Resection& resection)
{
    // Read before Clear, as the rows it refers to are gone afterwards.
    const short selected = GetSelectedId();
    Clear();
    short row = 0;
    for (const auto& target : resection.Targets()->GetAll()) {
        const TargetResidualsT fit = resection.Results()->GetResiduals(*target);
        const bool isOutlier =
            resection.Results()->IsTargetOutlier(*target) || (m_bMarksHeights && fit.m_height.outlier != 0);
        AddRow(row);
        SetCellText(CH_PointId, row, target->GetPointId());
        SetCellText(CH_ErrorFlag, row, isOutlier ? StringC("!") : StringC(0, HT_NoneShort));
        SetCellText(CH_Use, row, target->ReflectorUsageToString());
        ShowValue(CH_DeltaHz, row, fit.m_direction.value, GUI::IC_Angle);
        ShowValue(CH_DeltaDist, row, fit.m_distance.value, GUI::IC_Distance);
        ShowValue(CH_DeltaHeight, row, fit.m_height.value, GUI::IC_Distance);
        ShowValue(CH_DeltaEast, row, fit.m_dEasting, GUI::IC_Distance);
        ShowValue(CH_DeltaNorth, row, fit.m_dNorthing, GUI::IC_Distance);
        ++row;
    }
    // The one below takes the place of a removed one, behind the last the one above.
    SetSelectedId(std::min<short>(selected, static_cast<short>(row - 1)));
}

void TargetListCtrl::ShowValue(int column, short row, double value, int kind)
{
    constexpr int withoutUnit = 0;
    SetCellText(column, row,
                IsValueDefined(&value) ? GUI::FormatValue(value, kind, withoutUnit) : StringC(0, HT_NoneShort));
}

std::shared_ptr<ResectionTarget> TargetListCtrl::GetSelectedTarget(const ResectionTargetList& targets) const
{
    // With no rows FillTargetList selects -1, which becomes a huge unsigned number here, so the
    // one comparison covers both ends of the range.
    const auto row = static_cast<std::size_t>(GetSelectedId());
    return row < targets.GetAll().size() ? targets.GetAll()[row] : nullptr;
}

}  // namespace PWZ
