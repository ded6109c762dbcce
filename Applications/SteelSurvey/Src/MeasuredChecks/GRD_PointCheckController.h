#pragma once

#include "GRD_MeasController.h"
#include "GRD_ResultRows.h"

namespace GRD {

/// The results of a task that measures, as the page in front.
class MeasuredResultsPage : public TabPage {
public:
    enum DialogIdT { DLG_Dialog = 1 };

    explicit MeasuredResultsPage(ResultRowVecT rows) : m_rows(std::move(rows)) {}

    void BuildPage() override;
    /// Made, built and added to the screen; null when that fails.
    static MeasuredResultsPage* AddTo(GUI::TabbedControllerC& screen, ResultRowVecT rows);

private:
    ResultRowVecT m_rows;
};

/// Checks points that are measured or tapped on the map, one after the other.
class PointCheckController : public MeasController {
public:
    /// @param record name under which the points are stored
    PointCheckController(int titleToken, const char* record, ResultRowVecT rows);

protected:
    void AddPages() override;
    void SetResultsApplication() override { NameResults(m_szRecord); }

private:
    const char* m_szRecord;
    ResultRowVecT m_rows;
};

}  // namespace GRD
