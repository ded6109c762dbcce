#pragma once

#include "IfcModel.h"

class BuildingModel;
class GeometryConverter;
class IfcCurvesC;
class IfcProduct;
class IfcProductRepresentation;

/// Triangles of what the file describes by profiles, faces, cuts and openings.
class IfcBodiesC {
public:
    /// Changes the model where the foreign reader wouldn't understand it, so everything else has to be read before.
    IfcBodiesC(std::shared_ptr<BuildingModel> file, const IfcCurvesC& curves, const IfcMatrixT& toJob);
    ~IfcBodiesC();

    /// Whether there is more than lines and texts.
    static bool HasShape(const std::shared_ptr<IfcProductRepresentation>& shape);
    /// Nothing when it can't be made right.
    std::optional<IfcElementC> Make(const std::shared_ptr<IfcProduct>& product);

private:
    class ImplT;
    std::unique_ptr<ImplT> m_pImpl;
};
