#pragma once

#include "FWT_ResultsTable.h"

namespace FWT {

class DbPositionMeasureListIterator;

/// Each measurement of the position on which the list stands.
class PositionMeasuresTablePage : public ResultsTablePage {
public:
    explicit PositionMeasuresTablePage(DbPositionMeasureListIterator* measurements);

    /// The list has other rows, or stands on another one.
    void Refresh() { GetTable()->Refresh(true); }
    void OnControllerActivated() override;
};

}  // namespace FWT
