/*
 * Declares the application class, which overrides the steps at start-up and after a controller has
 * closed.
 */
#pragma once

#include "GUI_Application.h"

namespace SHP {

class ApplicationC : public GUI::ApplicationC {
public:
    ApplicationC();

    void OnInitApplication() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
};

}  // namespace SHP
