#pragma once

#include "PCC_PrimitiveBuilderController.h"

#include <initializer_list>

namespace PCC {

class AppModel;
class CanvasDrawer;
class PrimitiveI;

/// What the builders of planes, cylinders and cones have in common: a preview on the map, and a shape that becomes the
/// application's reference.
class ShapeBuilderController : public PrimitiveBuilderController {
public:
    void OnInitController() override;
    bool DrawPrimitive() override;
    bool BuildReference() override;

protected:
    /// Text tokens.
    struct TextsT {
        int m_iTitle;
        int m_iExplanation;
        int m_iFailure;
        int m_iReferenceName;
    };

    virtual TextsT GetTexts() const = 0;
    virtual void AddInputs() = 0;
    virtual std::unique_ptr<PrimitiveI> CreatePrimitive() const = 0;  ///< not calculated yet
    virtual std::shared_ptr<CanvasDrawer> CreateDrawer() const = 0;

    AppModel* GetAppModel() const;
    GUI::BaseCtrlC* AddPoint(int captionToken, int labelToken);
    GUI::BaseCtrlC* AddRadius();  ///< starts with 1 m
    /// The chosen points in the order of their inputs.
    void FeedPoints(PrimitiveI& primitive) const;
    // Record ids of the points, in the order of their inputs; 0 while none is chosen.
    void RestorePoints(std::initializer_list<unsigned> uniqueIds);
    unsigned GetPointId(int index) const;
};

}  // namespace PCC
