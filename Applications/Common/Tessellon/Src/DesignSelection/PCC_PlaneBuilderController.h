#pragma once

#include "PCC_ShapeBuilderController.h"

namespace PCC {

/// Builds a horizontal plane, an upright one or one through three points: the application model's reference source
/// tells which.
class PlaneBuilderController : public ShapeBuilderController {
public:
    void LoadSettings() override;
    void SaveSettings() override;

protected:
    TextsT GetTexts() const override;
    void AddInputs() override;
    std::unique_ptr<PrimitiveI> CreatePrimitive() const override;
    std::shared_ptr<CanvasDrawer> CreateDrawer() const override;
};

}  // namespace PCC
