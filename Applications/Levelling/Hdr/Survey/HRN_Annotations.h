#pragma once

#include "GUI_Controller.h"

namespace HRN {

class ModelC;

/// The four annotations of the point that is being coded. The model gets them when the screen is confirmed.
class AnnotationsControllerC : public GUI::ControllerC {
public:
    explicit AnnotationsControllerC(ModelC* model);

    void OnInitController() override;
    void OnF1Pressed() override;

private:
    ModelC& m_model;
};

}  // namespace HRN
