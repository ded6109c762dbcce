#pragma once

#include "IfcModel.h"
#include "IfcPlacement.h"

class BuildingModel;
class IfcProduct;

/// What the bodies need to know of the tree.
struct IfcTreeT {
    // Units of the file.
    double m_dMetres = 1.0;
    double m_dRadians = 1.0;
    IfcMatrixT m_toJob = IFC_IDENTITY;
    std::vector<std::shared_ptr<IfcProduct>> m_products;  ///< everything with a shape
};

/// Objects with their properties and profiles, from the project down; none when the file has no project.
IfcTreeT ReadIfcTree(const std::shared_ptr<BuildingModel>& file, IfcModelC& model);
