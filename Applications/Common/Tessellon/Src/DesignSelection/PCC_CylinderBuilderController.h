#pragma once

#include "PCC_ShapeBuilderController.h"

namespace PCC {

/// Builds a cylinder from two points of its axis and the radius.
class CylinderBuilderController : public ShapeBuilderController {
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
