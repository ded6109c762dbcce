#pragma once

#include "GUI_ListMultiColCtrl.h"

#include <memory>

namespace PWZ {

class Resection;
class ResectionTarget;
class ResectionTargetList;

/// The targets of a resection, in their order: what each serves for, and how it fits.
class TargetListCtrl : public GUI::ListMultiColCtrlC {
public:
    /// @param marksHeights also a target of which only the height does not fit is marked
    explicit TargetListCtrl(bool marksHeights);

    void FillTargetList(const Resection& resection);  ///< the selected row stays selected
    /// Null without one.
    std::shared_ptr<ResectionTarget> GetSelectedTarget(const ResectionTargetList& targets) const;

private:
    enum ColumnT {
        CH_ErrorFlag,
        CH_PointId,
        CH_Use,
        CH_DeltaHz,
        CH_DeltaDist,
        CH_DeltaHeight,
        CH_DeltaEast,
        CH_DeltaNorth,
    };

    void ShowValue(int column, short row, double value, int kind);

    bool m_bMarksHeights;
};

}  // namespace PWZ
