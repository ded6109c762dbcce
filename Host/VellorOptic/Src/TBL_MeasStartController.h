#pragma once

#include "GUI_Controller.h"

namespace TBL {

/// Lies before a survey screen and mostly closes at once.
class MeasStartControllerC : public GUI::ControllerC {
public:
    explicit MeasStartControllerC(unsigned flags) : m_uFlags(flags) {}

    void OnControllerActivated() override;

private:
    /// Where nobody may be there to answer.
    static void TakeOwnScale();

    unsigned m_uFlags;
};

}  // namespace TBL
