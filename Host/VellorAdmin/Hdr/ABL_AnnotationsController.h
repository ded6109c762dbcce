#pragma once

#include "GUI_Controller.h"

#include <array>

namespace ABL {

using AnnotationsT = std::array<StringC, 4>;

/// The annotations of a point, which the caller reads and stores. It gets the texts when the screen is confirmed.
class VELLOR_EXPORT AnnotationsControllerC : public GUI::ControllerC {
public:
    /// @param annotations outlive this screen
    /// @param fixed bits of those that are only shown, 1 for the first
    explicit AnnotationsControllerC(AnnotationsT& annotations, unsigned fixed = 0);

    void OnInitController() override;
    bool ConfirmClose(bool leaving) override;
    void OnF1Pressed() override;

private:
    AnnotationsT& m_annotations;
    unsigned m_uFixed;
};

}  // namespace ABL
