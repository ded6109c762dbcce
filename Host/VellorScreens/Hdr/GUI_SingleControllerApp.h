#pragma once

#include "GUI_Application.h"

namespace GUI {

/// An application of one screen, run over another one; it ends with its controller.
class VELLOR_EXPORT SingleControllerAppC : public ApplicationC {
public:
    using ApplicationC::ApplicationC;

    void SetController(ControllerC* controller);  ///< owned

    void OnActiveControllerClosed(int id, int exitCode) override;
};

}  // namespace GUI
