#pragma once

#include "GUI_Controller.h"

namespace OCL {

/// Asks for the lengths of the auxiliary rod. Closes with EC_KEY_CONT once the model has them.
class AuxiliaryRodControllerC : public GUI::ControllerC {
public:
    enum { CT_Length = 1, CT_ToPoint1 = 2 };

    void OnInitController() override;
    void OnF1Pressed() override;

private:
    double GetLength(int ctrlId) const;  ///< 0 for an empty one
    void Refuse(unsigned number, int token) const;
};

}  // namespace OCL
