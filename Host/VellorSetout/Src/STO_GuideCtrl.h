#pragma once

#include "GUI_DeclarativeCtrl.h"
#include "STO_StakeCalculator.h"

namespace STO {

class ConfigModelC;

/// Arrow, ring and the way to go, to be read at arm's length unless the settings want it small.
class GuideCtrlC : public GUI::DeclarativeCtrlC {
public:
    GuideCtrlC();

    /// @param ahead what the arrow's upward direction means
    void ShowWay(const StringC& id, const WayT& way, const ConfigModelC& config, const StringC& ahead);
    /// In place of the way.
    void ShowHint(const StringC& hint);

private:
    enum PropertyT {
        PR_Hint = 1,
        PR_Along,
        PR_AlongText,
        PR_Across,
        PR_AcrossText,
        PR_Distance,
        PR_DistanceText,
        PR_Height,
        PR_HeightText,
        PR_Tolerance,
        PR_Ahead,
        PR_Id,
        PR_Bearing,  ///< empty: the way is shown in steps ahead and to the side
        PR_Small,
        PR_ToleranceText,
    };
};

}  // namespace STO
