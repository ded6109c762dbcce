#pragma once

#include "GUI_StandardDialog.h"

#include <functional>

namespace GUI {
class ComboLineCtrlC;
}

namespace FSL {

class FastsoilModelC;

/// All lines of the scale and its points; which of them are shown follows from what is chosen.
class TransformationDialogC : public GUI::StandardDialogC {
public:
    /// @param onFocus told the line that got the focus
    TransformationDialogC(const FastsoilModelC& model, std::function<void(int)> onFocus);

    void ShowLines(bool showCombinedScale);
    void OnFocusedCtrlChanged(int ctrlId) override;

private:
    void AddPoint(int easting, int northing, int longitude, int latitude);
    void AddChoice(int item, int label, std::initializer_list<std::pair<int, int>> texts);
    GUI::ComboLineCtrlC* AddNumber(int item, const StringC& label, int kind);
    void AddFactor(int item, int label, bool isPpm);
    void AddBox(int item, int label);

    const FastsoilModelC& m_model;
    std::function<void(int)> m_onFocus;
};

}  // namespace FSL
