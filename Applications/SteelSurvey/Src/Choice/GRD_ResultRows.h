#pragma once

#include <vector>

namespace GUI {
class StandardDialogC;
}

namespace GRD {

class AppModel;

/// A line of a results page, for the item of the model that gives the control its id.
struct ResultRowT {
    enum KindT {
        RK_Break,   ///< between two blocks
        RK_Answer,  ///< a length that the task is for: one, or two that belong together
        RK_Tolerance,
        RK_Result,  ///< another length that the task computes
        RK_Length,  ///< a length that the user may change
        RK_Text,
        RK_Column,  ///< choice of a column
        RK_Note,    ///< text without a label
    };
    KindT m_eKind;
    int m_iItem = 0;
    int m_iLabel = 0;
    int m_iTolerance = 0;  ///< item with that of an answer; stays empty where there is none
};
using ResultRowVecT = std::vector<ResultRowT>;

/// The caller's.
GUI::StandardDialogC* MakeResultsDialog(const ResultRowVecT& rows, AppModel& model);

}  // namespace GRD
