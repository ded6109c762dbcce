#pragma once

#include "PCC_ShapeBuilderController.h"

namespace PCC {

/// Builds a cone from two points of its axis and the radius at each.
class ConeBuilderController : public ShapeBuilderController {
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
