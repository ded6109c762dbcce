#pragma once

#include "IfcModel.h"

class BuildingModel;
class GeometryConverter;
class IfcCurvesC;
class IfcProduct;

/// Triangles of what the file describes by profiles, faces, cuts and openings.
class IfcBodiesC {
public:
    /// Changes the model where the foreign reader wouldn't understand it, so everything else has to be read before.
    IfcBodiesC(std::shared_ptr<BuildingModel> file, const IfcCurvesC& curves, const IfcMatrixT& toJob);
    ~IfcBodiesC();

    static bool HasShape(const IfcProduct& product);
    /// Nothing when it can't be made right.
    std::optional<IfcElementC> Make(const std::shared_ptr<IfcProduct>& product);
    /// Each opening in one way alone: every further one may crash the foreign reader.
    void CutOnce(bool once);

private:
    class ImplT;
    std::unique_ptr<ImplT> m_pImpl;
};
