#pragma once

#include "GUI_ModelHandler.h"

#include <array>

namespace GUI {
class ModelC;
}

namespace WP {

enum ModelIdT : unsigned {
    MODEL_Road = 1,
    MODEL_RoadConfig = 2,
    MODEL_ObjectWizard = 3,
    MODEL_TunnelConfiguration = 12,
    MODEL_TunnelObjectWizard = 13,
    MODEL_TunnelCheck = 15,
};

/// The models that screens and computations share, by number.
class ModelManagerC {
public:
    static ModelManagerC* Instance();
    /// Lets go of all of them.
    static void Cleanup();

    /// False, and the model stays the caller's, when the number is taken or not 1 to 30.
    bool AddModel(GUI::ModelC* model, unsigned id);
    bool RemoveModel(unsigned id);
    GUI::ModelC* GetModel(unsigned id) const;

private:
    static constexpr unsigned MODEL_COUNT = 30;

    std::array<GUI::ModelHandlerC, MODEL_COUNT> m_models;
};

}  // namespace WP
