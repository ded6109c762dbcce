#pragma once

#include "GUI_Controller.h"

namespace GUI {
class ListDynCtrlC;
}

namespace PCC {

class SectionListIterator;

/// The list of the cross sections; some can be deleted.
class SectionsDMController : public GUI::ControllerC {
public:
    /// @param sections stays its owner's
    explicit SectionsDMController(SectionListIterator& sections) : m_sections(sections) {}

    void OnInitController() override;
    void OnF1Pressed() override;
    void OnF4Pressed() override;

private:
    enum { DLG_Table = 1 };

    void SetFunctionKeys();

    SectionListIterator& m_sections;
    GUI::ListDynCtrlC* m_pList = nullptr;  ///< held by the dialog
};

}  // namespace PCC
