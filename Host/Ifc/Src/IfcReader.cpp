#include "IfcModel.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <fstream>
#include <set>
#include <span>
#include <sstream>
#include <string_view>

#include <ifcpp/IFC4/include/IfcAxis2Placement2D.h>
#include <ifcpp/IFC4/include/IfcAxis2Placement3D.h>
#include <ifcpp/IFC4/include/IfcBeam.h>
#include <ifcpp/IFC4/include/IfcBuildingElementProxy.h>
#include <ifcpp/IFC4/include/IfcCartesianPoint.h>
#include <ifcpp/IFC4/include/IfcCartesianTransformationOperator3D.h>
#include <ifcpp/IFC4/include/IfcColumn.h>
#include <ifcpp/IFC4/include/IfcDirection.h>
#include <ifcpp/IFC4/include/IfcExtrudedAreaSolid.h>
#include <ifcpp/IFC4/include/IfcExtrudedAreaSolidTapered.h>
#include <ifcpp/IFC4/include/IfcFace.h>
#include <ifcpp/IFC4/include/IfcFaceOuterBound.h>
#include <ifcpp/IFC4/include/IfcFeatureElementSubtraction.h>
#include <ifcpp/IFC4/include/IfcFlowFitting.h>
#include <ifcpp/IFC4/include/IfcFlowSegment.h>
#include <ifcpp/IFC4/include/IfcGloballyUniqueId.h>
#include <ifcpp/IFC4/include/IfcGrid.h>
#include <ifcpp/IFC4/include/IfcIdentifier.h>
#include <ifcpp/IFC4/include/IfcLabel.h>
#include <ifcpp/IFC4/include/IfcLengthMeasure.h>
#include <ifcpp/IFC4/include/IfcMapConversion.h>
#include <ifcpp/IFC4/include/IfcMappedItem.h>
#include <ifcpp/IFC4/include/IfcMember.h>
#include <ifcpp/IFC4/include/IfcNamedUnit.h>
#include <ifcpp/IFC4/include/IfcPlaneAngleMeasure.h>
#include <ifcpp/IFC4/include/IfcPositiveLengthMeasure.h>
#include <ifcpp/IFC4/include/IfcProfileDef.h>
#include <ifcpp/IFC4/include/IfcProject.h>
#include <ifcpp/IFC4/include/IfcProjectedCRS.h>
#include <ifcpp/IFC4/include/IfcPropertySet.h>
#include <ifcpp/IFC4/include/IfcPropertySetDefinitionSelect.h>
#include <ifcpp/IFC4/include/IfcPropertySingleValue.h>
#include <ifcpp/IFC4/include/IfcReal.h>
#include <ifcpp/IFC4/include/IfcReinforcingBar.h>
#include <ifcpp/IFC4/include/IfcRelAggregates.h>
#include <ifcpp/IFC4/include/IfcRelContainedInSpatialStructure.h>
#include <ifcpp/IFC4/include/IfcRelDefinesByProperties.h>
#include <ifcpp/IFC4/include/IfcRepresentationMap.h>
#include <ifcpp/IFC4/include/IfcSlab.h>
#include <ifcpp/IFC4/include/IfcSpace.h>
#include <ifcpp/IFC4/include/IfcSpatialStructureElement.h>
#include <ifcpp/IFC4/include/IfcText.h>
#include <ifcpp/IFC4/include/IfcUnitAssignment.h>
#include <ifcpp/IFC4/include/IfcValue.h>
#include <ifcpp/IFC4/include/IfcWall.h>
#include <ifcpp/IFC4/include/IfcWallStandardCase.h>
#include <ifcpp/IFC4/include/IfcWindow.h>
#include <ifcpp/geometry/Carve/GeometryConverter.h>
#include <ifcpp/model/BuildingModel.h>
#include <ifcpp/model/UnitConverter.h>
#include <ifcpp/reader/ReaderSTEP.h>

namespace {

constexpr IfcMatrixT IDENTITY = {{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}}};

IfcMatrixT operator*(const IfcMatrixT& a, const IfcMatrixT& b)
{
    IfcMatrixT product{};
    for (std::size_t row = 0; row < 4; ++row) {
        for (std::size_t column = 0; column < 4; ++column) {
            for (std::size_t k = 0; k < 4; ++k) {
                product[row][column] += a[row][k] * b[k][column];
            }
        }
    }
    return product;
}

IfcPointT Apply(const IfcMatrixT& matrix, const IfcPointT& point)
{
    IfcPointT moved{};
    for (std::size_t row = 0; row < 3; ++row) {
        moved[row] = matrix[row][0] * point[0] + matrix[row][1] * point[1] + matrix[row][2] * point[2] + matrix[row][3];
    }
    return moved;
}

IfcMatrixT ToMatrix(const carve::math::Matrix& matrix)
{
    IfcMatrixT copy{};
    for (std::size_t row = 0; row < 4; ++row) {
        for (std::size_t column = 0; column < 4; ++column) {
            copy[row][column] = matrix.m[column][row];  // stored by columns
        }
    }
    return copy;
}

IfcPointT Cross(const IfcPointT& a, const IfcPointT& b)
{
    return {a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]};
}

IfcPointT Normalise(const IfcPointT& a)
{
    const double length = std::hypot(a[0], a[1], a[2]);
    return length > 0.0 ? IfcPointT{a[0] / length, a[1] / length, a[2] / length} : a;
}

template <class MeasureT>
StringC GetText(const std::shared_ptr<MeasureT>& text)
{
    return text != nullptr ? StringC(text->m_value) : StringC();
}

IfcPointT GetDirection(const std::shared_ptr<IfcDirection>& direction, const IfcPointT& otherwise)
{
    if (direction == nullptr) {
        return otherwise;
    }
    IfcPointT ratios{};
    for (std::size_t i = 0; i < std::min<std::size_t>(3, direction->m_DirectionRatios.size()); ++i) {
        ratios[i] = direction->m_DirectionRatios[i] != nullptr ? direction->m_DirectionRatios[i]->m_value : 0.0;
    }
    return Normalise(ratios);
}

using DescriptionT = ProfileDescriptionApiI;

constexpr std::pair<std::string_view, int> PROFILE_KINDS[] = {
    {"IfcArbitraryClosedProfileDef", DescriptionT::ePD_ArbitraryClosed},
    {"IfcArbitraryOpenProfileDef", DescriptionT::ePD_ArbitraryOpen},
    {"IfcCompositeProfileDef", DescriptionT::ePD_Composite},
    {"IfcDerivedProfileDef", DescriptionT::ePD_Derived_PD},
    {"IfcAsymmetricIShapeProfileDef", DescriptionT::ePD_AsymmetricIShape},
    {"IfcCircleProfileDef", DescriptionT::ePD_Circle},
    {"IfcCircleHollowProfileDef", DescriptionT::ePD_CircleHollow},
    {"IfcEllipseProfileDef", DescriptionT::ePD_Ellipse},
    {"IfcRectangleProfileDef", DescriptionT::ePD_Rectangle},
    {"IfcRectangleHollowProfileDef", DescriptionT::ePD_RectangleHollow},
    {"IfcRoundedRectangleProfileDef", DescriptionT::ePD_RectangleRounded},
    {"IfcTrapeziumProfileDef", DescriptionT::ePD_Trapezium},
    {"IfcCShapeProfileDef", DescriptionT::ePD_CShape},
    {"IfcIShapeProfileDef", DescriptionT::ePD_IShape},
    {"IfcLShapeProfileDef", DescriptionT::ePD_LShape},
    {"IfcTShapeProfileDef", DescriptionT::ePD_TShape},
    {"IfcUShapeProfileDef", DescriptionT::ePD_UShape},
    {"IfcZShapeProfileDef", DescriptionT::ePD_ZShape}};

constexpr std::pair<std::string_view, int> PROFILE_PARAMETERS[] = {
    {"Radius", DescriptionT::ePP_Radius},
    {"WallThickness", DescriptionT::ePP_WallThickness},
    {"SemiAxis1", DescriptionT::ePP_SemiAxis1},
    {"SemiAxis2", DescriptionT::ePP_SemiAxis2},
    {"XDim", DescriptionT::ePP_XDim},
    {"YDim", DescriptionT::ePP_YDim},
    {"InnerFilletRadius", DescriptionT::ePP_InnerFilletRadius},
    {"OuterFilletRadius", DescriptionT::ePP_OuterFilletRadius},
    {"RoundingRadius", DescriptionT::ePP_RoundingRadius},
    {"BottomXDim", DescriptionT::ePP_BottomXDim},
    {"TopXDim", DescriptionT::ePP_TopXDim},
    {"TopXOffset", DescriptionT::ePP_TopXOffset},
    {"Depth", DescriptionT::ePP_Depth},
    {"Width", DescriptionT::ePP_Width},
    {"Girth", DescriptionT::ePP_Girth},
    {"InternalFilletRadius", DescriptionT::ePP_InternalFilletRadius},
    {"OverallDepth", DescriptionT::ePP_OverallDepth},
    {"OverallWidth", DescriptionT::ePP_OverallWidth},
    {"BottomFlangeWidth", DescriptionT::ePP_OverallWidth},
    {"FlangeThickness", DescriptionT::ePP_FlangeThickness},
    {"BottomFlangeThickness", DescriptionT::ePP_FlangeThickness},
    {"FilletRadius", DescriptionT::ePP_FilletRadius},
    {"BottomFlangeFilletRadius", DescriptionT::ePP_FilletRadius},
    {"Thickness", DescriptionT::ePP_Thickness},
    {"EdgeRadius", DescriptionT::ePP_EdgeRadius},
    {"LegSlope", DescriptionT::ePP_LegSlope},
    {"FlangeWidth", DescriptionT::ePP_FlangeWidth},
    {"WebThickness", DescriptionT::ePP_WebThickness},
    {"FlangeEdgeRadius", DescriptionT::ePP_FlangeEdgeRadius},
    {"WebEdgeRadius", DescriptionT::ePP_WebEdgeRadius},
    {"WebSlope", DescriptionT::ePP_WebSlope},
    {"FlangeSlope", DescriptionT::ePP_FlangeSlope},
    {"TopFlangeWidth", DescriptionT::ePP_TopFlangeWidth},
    {"TopFlangeThickness", DescriptionT::ePP_TopFlangeThickness},
    {"TopFlangeFilletRadius", DescriptionT::ePP_TopFlangeFilletRadius}};

/// Unknown kinds and unknown parameters have the same number.
int FindNumber(std::span<const std::pair<std::string_view, int>> table, std::string_view name)
{
    const auto found = std::ranges::find(table, name, &std::pair<std::string_view, int>::first);
    return found != table.end() ? found->second : static_cast<int>(DescriptionT::ePD_Unknown);
}

class ReaderC {
public:
    explicit ReaderC(IfcModelC& model) : m_model(model) {}

    bool Read(std::string& content)
    {
        auto file = std::make_shared<BuildingModel>();
        ReaderSTEP().loadModelFromString(content, file);
        const std::shared_ptr<IfcProject> project = file->getIfcProject();
        if (project == nullptr) {
            return false;
        }
        if (const auto& units = file->getUnitConverter()) {
            m_dMetres = units->getLengthInMeterFactor();
            m_dRadians = units->getAngleInRadiantFactor();
        }
        m_toJob = FindMapConversion(*file);
        PutOuterBoundsFirst(*file);
        GeometryConverter converter(file);
        converter.convertGeometry();
        m_pShapes = &converter.getShapeInputData();
        m_model.m_root.m_children.push_back(&Add(*project));
        return true;
    }

private:
    /// Metres in the unit of the map, which need not be that of the building. One that names none has metres.
    static double GetMapUnit(const IfcMapConversion& conversion)
    {
        const auto map = std::dynamic_pointer_cast<IfcProjectedCRS>(conversion.m_TargetCRS);
        if (map == nullptr || map->m_MapUnit == nullptr) {
            return 1.0;
        }
        // The converter takes its units from a project.
        const auto project = std::make_shared<IfcProject>();
        project->m_UnitsInContext = std::make_shared<IfcUnitAssignment>();
        project->m_UnitsInContext->m_Units.push_back(map->m_MapUnit);
        UnitConverter units;
        units.setIfcProject(project);
        return units.getLengthInMeterFactor();
    }

    /// A face lists its outline and its holes in any order; the converter takes the first one for the outline.
    static void PutOuterBoundsFirst(const BuildingModel& file)
    {
        for (const auto& [id, entity] : file.getMapIfcEntities()) {
            if (const auto face = std::dynamic_pointer_cast<IfcFace>(entity)) {
                std::ranges::stable_partition(face->m_Bounds, [](const auto& bound) {
                    return std::dynamic_pointer_cast<IfcFaceOuterBound>(bound) != nullptr;
                });
            }
        }
    }

    static IfcMatrixT FindMapConversion(const BuildingModel& file)
    {
        for (const auto& [id, entity] : file.getMapIfcEntities()) {
            const auto conversion = std::dynamic_pointer_cast<IfcMapConversion>(entity);
            if (conversion == nullptr) {
                continue;
            }
            const auto get = [](const auto& value, double otherwise) {
                return value != nullptr ? value->m_value : otherwise;
            };
            const double x = get(conversion->m_XAxisAbscissa, 1.0);
            const double y = get(conversion->m_XAxisOrdinate, 0.0);
            const double length = std::hypot(x, y);
            const double cosine = length > 0.0 ? x / length : 1.0;
            const double sine = length > 0.0 ? y / length : 0.0;
            const double metres = GetMapUnit(*conversion);
            return {{{cosine, -sine, 0, get(conversion->m_Eastings, 0.0) * metres},
                     {sine, cosine, 0, get(conversion->m_Northings, 0.0) * metres},
                     {0, 0, 1, get(conversion->m_OrthogonalHeight, 0.0) * metres},
                     {0, 0, 0, 1}}};
        }
        return IDENTITY;
    }

    IfcObjectC& Add(const IfcObjectDefinition& definition)
    {
        IfcObjectC& object = m_model.m_objects[definition.m_entity_id];
        object.m_iId = definition.m_entity_id;
        object.m_strName = GetText(definition.m_Name);
        object.m_strClass = StringC(definition.className());
        object.m_strGlobalId = GetText(definition.m_GlobalId);
        object.m_iElementType = GetElementType(definition);
        ReadProperties(definition, object);
        if (const auto shape = m_pShapes->find(definition.m_entity_id); shape != m_pShapes->end()) {
            const IfcMatrixT placement = m_toJob * ToMatrix(shape->second->getTransform());
            ReadBody(*shape->second, placement, object);
            if (const auto* product = dynamic_cast<const IfcProduct*>(&definition);
                product != nullptr && object.m_element) {
                object.m_profile = FindProfile(*product, placement);
            }
        }
        AddChildren(definition, object);
        return object;
    }

    void AddChildren(const IfcObjectDefinition& definition, IfcObjectC& object)
    {
        const auto add = [&](const std::shared_ptr<IfcObjectDefinition>& child) {
            // A damaged file may name an object twice, or its own parent.
            if (child != nullptr && !m_model.m_objects.contains(child->m_entity_id) &&
                std::dynamic_pointer_cast<IfcFeatureElementSubtraction>(child) == nullptr &&
                std::dynamic_pointer_cast<IfcSpace>(child) == nullptr) {
                object.m_children.push_back(&Add(*child));
            }
        };
        for (const auto& relation : definition.m_IsDecomposedBy_inverse) {
            if (const auto parts = relation.lock()) {
                std::ranges::for_each(parts->m_RelatedObjects, add);
            }
        }
        if (const auto* storey = dynamic_cast<const IfcSpatialStructureElement*>(&definition)) {
            for (const auto& relation : storey->m_ContainsElements_inverse) {
                if (const auto elements = relation.lock()) {
                    std::ranges::for_each(elements->m_RelatedElements, add);
                }
            }
        }
    }

    template <class ClassT>
    static bool Is(const IfcObjectDefinition& definition)
    {
        return dynamic_cast<const ClassT*>(&definition) != nullptr;
    }

    static int GetElementType(const IfcObjectDefinition& definition)
    {
        using TestT = bool (*)(const IfcObjectDefinition&);
        static constexpr TestT tests[] = {
            Is<IfcWallStandardCase>, Is<IfcWall>,        Is<IfcWindow>, Is<IfcMember>, Is<IfcColumn>,
            Is<IfcFlowSegment>,      Is<IfcFlowFitting>, Is<IfcSlab>,   Is<IfcBeam>,   Is<IfcBuildingElementProxy>,
            Is<IfcReinforcingBar>,   Is<IfcGrid>};
        const auto* found =
            std::find_if(std::begin(tests), std::end(tests), [&](TestT test) { return test(definition); });
        constexpr int other = 65535;
        return found != std::end(tests) ? static_cast<int>(found - tests) : other;
    }

    /// Keys become names of attributes of one element, so a second one gets its set's name in front.
    void ReadProperties(const IfcObjectDefinition& definition, IfcObjectC& object)
    {
        std::set<StringC> keys;
        const auto add = [&](StringC key, const StringC& set, auto& values, const auto& value) {
            if (!keys.insert(key).second) {
                key = set + L" " + key;
                for (int number = 2; !keys.insert(key).second; ++number) {
                    key = set + L" " + key + StringC(std::to_string(number));
                }
            }
            values.Add(key, value);
        };
        const auto* described = dynamic_cast<const IfcObject*>(&definition);
        if (definition.m_Description != nullptr) {
            add(L"Description", StringC(), object.m_texts, GetText(definition.m_Description));
        }
        if (described == nullptr) {
            return;
        }
        if (described->m_ObjectType != nullptr) {
            add(L"ObjectType", StringC(), object.m_texts, GetText(described->m_ObjectType));
        }
        if (const auto* element = dynamic_cast<const IfcElement*>(described);
            element != nullptr && element->m_Tag != nullptr) {
            add(L"Tag", StringC(), object.m_texts, GetText(element->m_Tag));
        }
        for (const auto& relation : described->m_IsDefinedBy_inverse) {
            const auto defines = relation.lock();
            const auto set = defines != nullptr
                                 ? std::dynamic_pointer_cast<IfcPropertySet>(defines->m_RelatingPropertyDefinition)
                                 : nullptr;
            for (const auto& property :
                 set != nullptr ? set->m_HasProperties : std::vector<std::shared_ptr<IfcProperty>>()) {
                const auto single = std::dynamic_pointer_cast<IfcPropertySingleValue>(property);
                if (single == nullptr || single->m_NominalValue == nullptr || single->m_Name == nullptr) {
                    continue;
                }
                const StringC key = GetText(single->m_Name);
                const StringC setName = GetText(set->m_Name);
                std::stringstream written;
                single->m_NominalValue->getStepParameter(written, false);
                const std::string text = written.str();
                int integer = 0;
                double real = 0.0;
                const auto isAll = [&text](const std::from_chars_result& result) {
                    return result.ec == std::errc() && result.ptr == text.data() + text.size();
                };
                if (isAll(std::from_chars(text.data(), text.data() + text.size(), integer)) &&
                    text.find('.') == std::string::npos) {
                    add(key, setName, object.m_integers, integer);
                } else if (isAll(std::from_chars(text.data(), text.data() + text.size(), real))) {
                    add(key, setName, object.m_reals, real);
                } else {
                    add(key, setName, object.m_texts, StringC(std::wstring(single->m_NominalValue->toString())));
                }
            }
        }
    }

    static bool IsBody(const RepresentationData& representation)
    {
        const std::wstring& name = representation.m_representation_identifier;
        return name.empty() || name == L"Body" || name == L"Facetation" || name == L"Tessellation";
    }

    /// Copies all closed and open meshes into one list of triangles.
    static void ReadBody(ProductShapeData& shape, const IfcMatrixT& placement, IfcObjectC& object)
    {
        IfcElementC element;
        for (const auto& representation : shape.m_vec_representations) {
            if (!IsBody(*representation)) {
                continue;
            }
            for (const auto& item : representation->m_vec_item_data) {
                for (auto* meshes : {&item->m_meshsets, &item->m_meshsets_open}) {
                    for (auto& mesh : *meshes) {
                        try {
                            CSG_Adapter::retriangulateMeshSet(mesh);
                            AddMesh(*mesh, placement, element);
                        } catch (...) {
                            // A body that cannot be triangulated is none; the object stays in the tree.
                        }
                    }
                }
            }
        }
        if (!element.m_faces.empty()) {
            element.ComputeNormals();
            object.m_element = std::move(element);
        }
    }

    static void AddMesh(carve::mesh::MeshSet<3>& mesh, const IfcMatrixT& placement, IfcElementC& element)
    {
        const std::size_t first = element.m_vertices.size();
        const std::size_t firstFace = element.m_faces.size();
        for (const auto& vertex : mesh.vertex_storage) {
            element.m_vertices.push_back(Apply(placement, {vertex.v[0], vertex.v[1], vertex.v[2]}));
        }
        for (const auto* part : mesh.meshes) {
            for (const auto* face : part->faces) {
                if (face->nEdges() != 3) {
                    continue;
                }
                unsigned corners[3];
                const auto* edge = face->edge;
                for (unsigned& corner : corners) {
                    corner = static_cast<unsigned>(first +
                                                   static_cast<std::size_t>(edge->vert - mesh.vertex_storage.data()));
                    edge = edge->next;
                }
                if (std::ranges::all_of(corners, [&](unsigned corner) { return corner < element.m_vertices.size(); }) &&
                    HasArea(element, corners)) {
                    element.m_faces.insert(element.m_faces.end(), {corners[0], corners[2], corners[1]});
                }
            }
        }
        if (GetVolume(element, firstFace) < 0.0) {
            for (std::size_t i = firstFace; i < element.m_faces.size(); i += 3) {
                std::swap(element.m_faces[i + 1], element.m_faces[i + 2]);
            }
        }
    }

    static bool HasArea(const IfcElementC& element, const unsigned (&corners)[3])
    {
        const IfcPointT& a = element.m_vertices[corners[0]];
        const IfcPointT& b = element.m_vertices[corners[1]];
        const IfcPointT& c = element.m_vertices[corners[2]];
        const IfcPointT normal =
            Cross({b[0] - a[0], b[1] - a[1], b[2] - a[2]}, {c[0] - a[0], c[1] - a[1], c[2] - a[2]});
        constexpr double squareMillimetresHundredth = 1e-8;
        return std::hypot(normal[0], normal[1], normal[2]) > squareMillimetresHundredth;
    }

    /// Positive when the triangles run clockwise seen from outside.
    static double GetVolume(const IfcElementC& element, std::size_t firstFace)
    {
        double volume = 0.0;
        if (firstFace >= element.m_faces.size()) {
            return volume;
        }
        const IfcPointT origin = element.m_vertices[element.m_faces[firstFace]];
        for (std::size_t i = firstFace; i + 2 < element.m_faces.size(); i += 3) {
            IfcPointT corners[3];
            for (std::size_t k = 0; k < 3; ++k) {
                const IfcPointT& vertex = element.m_vertices[element.m_faces[i + k]];
                corners[k] = {vertex[0] - origin[0], vertex[1] - origin[1], vertex[2] - origin[2]};
            }
            const IfcPointT normal = Cross(corners[2], corners[1]);
            volume += corners[0][0] * normal[0] + corners[0][1] * normal[1] + corners[0][2] * normal[2];
        }
        return volume;
    }

    /// The only item of the body, also behind a mapping that neither scales nor mirrors.
    std::shared_ptr<IfcExtrudedAreaSolid> FindSolid(const IfcRepresentation& representation,
                                                    IfcMatrixT& placement) const
    {
        if (representation.m_Items.size() != 1) {
            return nullptr;
        }
        if (const auto mapped = std::dynamic_pointer_cast<IfcMappedItem>(representation.m_Items.front())) {
            const auto& target = mapped->m_MappingTarget;
            const auto& source = mapped->m_MappingSource;
            const auto origin =
                source != nullptr ? std::dynamic_pointer_cast<IfcAxis2Placement3D>(source->m_MappingOrigin) : nullptr;
            const bool isPlain = target != nullptr && target->m_Axis1 == nullptr && target->m_Axis2 == nullptr &&
                                 (target->m_Scale == nullptr || target->m_Scale->m_value == 1.0);
            if (!isPlain || origin == nullptr || source->m_MappedRepresentation == nullptr ||
                GetPlacement(origin) != IDENTITY) {
                return nullptr;
            }
            IfcMatrixT move = IDENTITY;
            SetLocation(target->m_LocalOrigin, move);
            placement = placement * move;
            return FindSolid(*source->m_MappedRepresentation, placement);
        }
        const auto solid = std::dynamic_pointer_cast<IfcExtrudedAreaSolid>(representation.m_Items.front());
        return std::dynamic_pointer_cast<IfcExtrudedAreaSolidTapered>(solid) == nullptr ? solid : nullptr;
    }

    void SetLocation(const std::shared_ptr<IfcCartesianPoint>& point, IfcMatrixT& matrix) const
    {
        for (std::size_t i = 0; point != nullptr && i < std::min<std::size_t>(3, point->m_Coordinates.size()); ++i) {
            matrix[i][3] = point->m_Coordinates[i] != nullptr ? point->m_Coordinates[i]->m_value * m_dMetres : 0.0;
        }
    }

    IfcMatrixT GetPlacement(const std::shared_ptr<IfcAxis2Placement3D>& place) const
    {
        IfcMatrixT matrix = IDENTITY;
        if (place != nullptr) {
            const IfcPointT z = GetDirection(place->m_Axis, {0, 0, 1});
            const IfcPointT y = Normalise(Cross(z, GetDirection(place->m_RefDirection, {1, 0, 0})));
            const IfcPointT x = Cross(y, z);
            for (std::size_t row = 0; row < 3; ++row) {
                matrix[row] = {x[row], y[row], z[row], 0.0};
            }
            SetLocation(place->m_Location, matrix);
        }
        return matrix;
    }

    std::optional<IfcProfileC> FindProfile(const IfcProduct& product, IfcMatrixT placement) const
    {
        const auto* element = dynamic_cast<const IfcElement*>(&product);
        if (element == nullptr || !element->m_HasOpenings_inverse.empty() ||
            !element->m_HasProjections_inverse.empty() || product.m_Representation == nullptr) {
            return std::nullopt;
        }
        std::shared_ptr<IfcExtrudedAreaSolid> solid;
        for (const auto& representation : product.m_Representation->m_Representations) {
            if (representation == nullptr || (representation->m_RepresentationIdentifier != nullptr &&
                                              representation->m_RepresentationIdentifier->m_value != L"Body")) {
                continue;
            }
            if (solid != nullptr || (solid = FindSolid(*representation, placement)) == nullptr) {
                return std::nullopt;
            }
        }
        if (solid == nullptr || solid->m_SweptArea == nullptr || solid->m_Depth == nullptr) {
            return std::nullopt;
        }
        const IfcPointT direction = GetDirection(solid->m_ExtrudedDirection, {0, 0, 1});
        constexpr double square = 1e-9;
        if (std::hypot(direction[0], direction[1]) > square) {
            return std::nullopt;
        }
        IfcProfileC profile;
        profile.m_dLength = solid->m_Depth->m_value * m_dMetres;
        ReadProfile(*solid->m_SweptArea, profile);
        profile.m_transformation = placement * GetPlacement(solid->m_Position) * profile.m_transformation;
        for (std::size_t row = 0; row < 3; ++row) {
            profile.m_transformation[row][2] *= direction[2];
        }
        return profile;
    }

    void ReadProfile(const IfcProfileDef& definition, IfcProfileC& profile) const
    {
        profile.m_iKind = FindNumber(PROFILE_KINDS, definition.className());
        profile.m_transformation = IDENTITY;

        std::vector<std::pair<std::string, std::shared_ptr<BuildingObject>>> attributes;
        definition.getAttributes(attributes);
        for (const auto& [name, value] : attributes) {
            if (const auto position = std::dynamic_pointer_cast<IfcAxis2Placement2D>(value)) {
                const IfcPointT x = GetDirection(position->m_RefDirection, {1, 0, 0});
                profile.m_transformation = {{{x[0], -x[1], 0, 0}, {x[1], x[0], 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}}};
                SetLocation(position->m_Location, profile.m_transformation);
            }
            const int parameter = FindNumber(PROFILE_PARAMETERS, name);
            if (parameter == DescriptionT::ePP_Unknown) {
                continue;
            }
            if (const auto length = std::dynamic_pointer_cast<IfcLengthMeasure>(value)) {
                profile.m_parameters[parameter] = length->m_value * m_dMetres;
            } else if (const auto angle = std::dynamic_pointer_cast<IfcPlaneAngleMeasure>(value)) {
                profile.m_parameters[parameter] = angle->m_value * m_dRadians;
            }
        }
    }

    IfcModelC& m_model;
    // Units of the file.
    double m_dMetres = 1.0;
    double m_dRadians = 1.0;
    IfcMatrixT m_toJob = IDENTITY;
    std::map<int, std::shared_ptr<ProductShapeData>>* m_pShapes = nullptr;
};

}  // namespace

std::unique_ptr<IfcModelC> ReadIfcFile(const std::string& path)
{
    std::ifstream file(path, std::ios::binary);
    std::stringstream content;
    content << file.rdbuf();
    std::string text = content.str();
    if (!file || text.find("ISO-10303-21") == std::string::npos) {
        return nullptr;
    }
    try {
        auto model = std::make_unique<IfcModelC>();
        return ReaderC(*model).Read(text) ? std::move(model) : nullptr;
    } catch (...) {
        return nullptr;  // the reader throws types of its own
    }
}
