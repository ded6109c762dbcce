/*
 * Lists the results of the measured positions and leads from a row to the screen of that point.
 * The list and the model share one iterator: the list draws the iterator's current item, the page
 * moves it to the selected position on activation, and F3 takes the current item from it as the
 * new selection. The base class stores the column view under the archive id 110.
 */
#include "FWT_SetResultsPointsTablePage.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "FWT_Calcs.h"
#include "FWT_PointResultsTabbedController.h"
#include "FWT_PositionResultsListIterator.h"
#include "FWT_ResultsModel.h"
#include "FWT_Texts.h"
#include "GUI_BusyIndicator.h"
#include "GUI_Format.h"
#include "GUI_ListRow.h"

namespace FWT {
namespace {

// The ids in each E, N, Ht group must stay consecutive and in this order, because FillPoint counts
// up from the first one. The same holds for C_DeltaDistAlong and C_DeltaOffset, which
// FillDisplacements fills as a pair.
enum ColumnT {
    C_PointId = 1,
    C_SetCount,
    C_AvgE,
    C_AvgN,
    C_AvgHt,
    C_StdE,
    C_StdN,
    C_StdHt,
    C_DeltaE,
    C_DeltaN,
    C_DeltaHt,
    C_DeltaDistAlong,
    C_DeltaOffset,
};

class SetResultsPointListDynCtrl : public ResultsTable {
public:
    explicit SetResultsPointListDynCtrl(PositionResultsListIterator* results) : m_pResults(results)
    {
        const auto text = [](int token) { return StringC(AT_AppId, token); };
        const auto mean = [&text](int token) { return GUI::FormatText(AT_AppId, V_FWT_MEAN, text(token)); };
        AddColumns({{C_PointId, StringC(0, MD_POINT_ID_TOK)},
                    {C_SetCount, text(MD_FWT_SET_COUNT)},
                    {C_AvgE, text(MD_FWT_AVG_E)},
                    {C_AvgN, text(MD_FWT_AVG_N)},
                    {C_AvgHt, text(MD_FWT_AVG_H)},
                    {C_StdE, text(MD_FWT_SIGMA_E)},
                    {C_StdN, text(MD_FWT_SIGMA_N)},
                    {C_StdHt, text(MD_FWT_SIGMA_H)},
                    {C_DeltaE, mean(MD_FWT_DISP_E)},
                    {C_DeltaN, mean(MD_FWT_DISP_N)},
                    {C_DeltaHt, mean(MD_FWT_DISP_H)},
                    {C_DeltaDistAlong, mean(MD_FWT_DISPL_LONG)},
                    {C_DeltaOffset, mean(MD_FWT_DISPL_TRANS)}});
        // Thirteen columns are spread over four views, each with the point id first and the set
        // count last. The first three follow the user's coordinate order; the one along the set's
        // direction has no such choice.
        AddCoordinateView(C_PointId, C_AvgE, C_AvgN, C_AvgHt, C_SetCount);
        AddCoordinateView(C_PointId, C_StdE, C_StdN, C_StdHt, C_SetCount);
        AddCoordinateView(C_PointId, C_DeltaE, C_DeltaN, C_DeltaHt, C_SetCount);
        VERIFY(AddColumnView({C_PointId, C_DeltaDistAlong, C_DeltaOffset, C_DeltaHt, C_SetCount}));
        SetMarkingMode(true);
        SetIterator(results);
    }

    // Both arguments for the iterator are the same object, so the row is filled from m_pResults,
    // whose typed access gives the whole result. Without a displacement along the set's direction,
    // the two cells show the short text for none.
    bool FillRow(GUI::ListIteratorC*, GUI::ListRowC* row) override
    {
        const PositionResults& result = m_pResults->GetCurrentItem();
        StringC count;
        count.Format("%d", result.SetsCount);
        row->SetItemText(C_PointId, m_pResults->GetElementStr());
        row->SetItemText(C_SetCount, count);
        FillPoint(*row, C_AvgE, result.AvgCoords);
        FillPoint(*row, C_StdE, result.StdCoords);
        FillPoint(*row, C_DeltaE, Calcs::CoordsDeltas(result));
        FillDisplacements(*row, C_DeltaDistAlong, result.DisplaceAlg, StringC(0, HT_NoneShort));
        return true;
    }

private:
    PositionResultsListIterator* m_pResults;  ///< the model's
};

}  // namespace

// The base is built before m_model is bound, so the iterator has to come from the parameter.
SetResultsPointsTablePage::SetResultsPointsTablePage(ResultsModel& model)
    : ResultsTablePage(new SetResultsPointListDynCtrl(model.GetResultsListIterator()), 110), m_model(model)
{
    SetModel(&model);
}

void SetResultsPointsTablePage::OnInitController()
{
    SetKey(F3, StringC(AT_AppId, K_FWT_VIEW));
    ResultsTablePage::OnInitController();
}

void SetResultsPointsTablePage::OnControllerActivated()
{
    // A model without a selection gives a result whose DesignPos is null, and then the iterator
    // stays where it is.
    const PositionResults selected = m_model.GetPositionSelected();
    if (selected.DesignPos != nullptr) {
        m_model.GetResultsListIterator()->Search(selected.DesignPos->GetName());
    }
    // The refresh comes after the search, so that the list is drawn with the iterator on its new
    // row.
    GetTable()->Refresh(true);
    ResultsTablePage::OnControllerActivated();
}

void SetResultsPointsTablePage::OnF3Pressed()
{
    constexpr int pointResults = 1;
    PositionResultsListIterator& results = *m_model.GetResultsListIterator();
    // Without results the iterator has no current item to mark or to open.
    if (m_model.Results().empty()) {
        return;
    }
    results.SetMarked(true);  // who taps a row to look at the point does not want the report without it
    const GUI::BusyIndicatorC busy;
    // The selection has to be in the model before the new screen opens on that same model.
    m_model.SelectPosition(results.GetCurrentItem().DesignPos);
    auto controller = std::make_unique<PointResultsTabbedController>();
    VERIFY(controller->SetModel(&m_model));
    Open(pointResults, std::move(controller));
}

}  // namespace FWT
