#include "IfcReader.h"

#include "IfcBodies.h"
#include "IfcCurves.h"
#include "IfcPlacement.h"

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
#include <ifcpp/IFC4/include/IfcCartesianTransformationOperator3DnonUniform.h>
#include <ifcpp/IFC4/include/IfcColumn.h>
#include <ifcpp/IFC4/include/IfcDirection.h>
#include <ifcpp/IFC4/include/IfcExtrudedAreaSolid.h>
#include <ifcpp/IFC4/include/IfcExtrudedAreaSolidTapered.h>
#include <ifcpp/IFC4/include/IfcFeatureElementSubtraction.h>
#include <ifcpp/IFC4/include/IfcFlowFitting.h>
#include <ifcpp/IFC4/include/IfcFlowSegment.h>
#include <ifcpp/IFC4/include/IfcGloballyUniqueId.h>
#include <ifcpp/IFC4/include/IfcGrid.h>
#include <ifcpp/IFC4/include/IfcIdentifier.h>
#include <ifcpp/IFC4/include/IfcLabel.h>
#include <ifcpp/IFC4/include/IfcLengthMeasure.h>
#include <ifcpp/IFC4/include/IfcLocalPlacement.h>
#include <ifcpp/IFC4/include/IfcMapConversion.h>
#include <ifcpp/IFC4/include/IfcMappedItem.h>
#include <ifcpp/IFC4/include/IfcMember.h>
#include <ifcpp/IFC4/include/IfcNamedUnit.h>
#include <ifcpp/IFC4/include/IfcPlaneAngleMeasure.h>
#include <ifcpp/IFC4/include/IfcPositiveLengthMeasure.h>
#include <ifcpp/IFC4/include/IfcProductRepresentation.h>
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
#include <ifcpp/IFC4/include/IfcRepresentation.h>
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
#include <ifcpp/model/BuildingModel.h>
#include <ifcpp/model/UnitConverter.h>
#include <ifcpp/reader/ReaderSTEP.h>

namespace {

template <class MeasureT>
StringC GetText(const std::shared_ptr<MeasureT>& text)
{
    return text != nullptr ? StringC(text->m_value) : StringC();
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
    ReaderC(std::shared_ptr<BuildingModel> file, IfcModelC& model) : m_pFile(std::move(file)), m_model(model)
    {
        UnitConverter& units = *m_pFile->getUnitConverter();
        m_dMetres = units.getLengthInMeterFactor();
        m_dRadians = units.getAngleInRadiantFactor();
        m_toJob = FindMapConversion();
        if (const std::shared_ptr<IfcProject> project = m_pFile->getIfcProject()) {
            m_model.m_root.m_children.push_back(&Add(project, 0));
        }
    }

    double GetMetres() const { return m_dMetres; }
    double GetRadians() const { return m_dRadians; }
    const IfcMatrixT& GetMapPlace() const { return m_toJob; }
    /// Everything with a shape, in the order of the tree's numbers.
    const std::vector<std::shared_ptr<IfcProduct>>& GetProducts() const { return m_products; }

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

    /// From the ground to the map, heights excepted. Some programs count the step from the building's unit to that of
    /// the map into it, others don't.
    static double GetScale(double written, double mapUnits)
    {
        const auto getDistance = [](double scale) { return std::abs(std::log(scale)); };
        const double scale = getDistance(written) < getDistance(written * mapUnits) ? written : written * mapUnits;
        return std::isfinite(getDistance(scale)) ? scale : 1.0;
    }

    IfcMatrixT FindMapConversion()
    {
        for (const auto& [id, entity] : m_pFile->getMapIfcEntities()) {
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
            const double metres = GetMapUnit(*conversion);
            m_dScale = GetScale(get(conversion->m_Scale, 1.0), metres / m_dMetres);
            const double cosine = m_dScale * (length > 0.0 ? x / length : 1.0);
            const double sine = m_dScale * (length > 0.0 ? y / length : 0.0);
            return {{{cosine, -sine, 0, get(conversion->m_Eastings, 0.0) * metres},
                     {sine, cosine, 0, get(conversion->m_Northings, 0.0) * metres},
                     {0, 0, 1, get(conversion->m_OrthogonalHeight, 0.0) * metres},
                     {0, 0, 0, 1}}};
        }
        return IFC_IDENTITY;
    }

    IfcObjectC& Add(const std::shared_ptr<IfcObjectDefinition>& definition, int depth)
    {
        IfcObjectC& object = m_model.m_objects[definition->m_entity_id];
        object.m_iId = definition->m_entity_id;
        object.m_strName = GetText(definition->m_Name);
        object.m_strClass = StringC(definition->className());
        object.m_strGlobalId = GetText(definition->m_GlobalId);
        object.m_iElementType = GetElementType(*definition);
        ReadProperties(*definition, object);
        if (const auto product = std::dynamic_pointer_cast<IfcProduct>(definition);
            product != nullptr && IfcBodiesC::HasShape(*product)) {
            object.m_bShape = true;
            object.m_profile = FindProfile(*product);
            m_products.push_back(product);
        }
        AddChildren(*definition, object, depth);
        return object;
    }

    void AddChildren(const IfcObjectDefinition& definition, IfcObjectC& object, int depth)
    {
        constexpr int deepest = 100;  // callers walk the tree by calling themselves
        const auto add = [&](const std::shared_ptr<IfcObjectDefinition>& child) {
            // A damaged file may name an object twice, or its own parent.
            if (child != nullptr && depth < deepest && !m_model.m_objects.contains(child->m_entity_id) &&
                std::dynamic_pointer_cast<IfcFeatureElementSubtraction>(child) == nullptr &&
                std::dynamic_pointer_cast<IfcSpace>(child) == nullptr) {
                object.m_children.push_back(&Add(child, depth + 1));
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

    /// The only item of the body, also behind a mapping that neither scales nor mirrors.
    std::shared_ptr<IfcExtrudedAreaSolid> FindSolid(const IfcRepresentation& representation, IfcMatrixT& placement,
                                                    int depth = 0) const
    {
        constexpr int deepest = 20;
        if (representation.m_Items.size() != 1 || depth > deepest) {
            return nullptr;
        }
        if (const auto mapped = std::dynamic_pointer_cast<IfcMappedItem>(representation.m_Items.front())) {
            const auto& target = mapped->m_MappingTarget;
            const auto& source = mapped->m_MappingSource;
            const auto origin =
                source != nullptr ? std::dynamic_pointer_cast<IfcAxis2Placement3D>(source->m_MappingOrigin) : nullptr;
            const auto inSpace = std::dynamic_pointer_cast<IfcCartesianTransformationOperator3D>(target);
            const bool isPlain =
                inSpace != nullptr && inSpace->m_Axis1 == nullptr && inSpace->m_Axis2 == nullptr &&
                inSpace->m_Axis3 == nullptr && (inSpace->m_Scale == nullptr || inSpace->m_Scale->m_value == 1.0) &&
                std::dynamic_pointer_cast<IfcCartesianTransformationOperator3DnonUniform>(target) == nullptr;
            if (!isPlain || origin == nullptr || source->m_MappedRepresentation == nullptr ||
                GetPlacement(origin, m_dMetres) != IFC_IDENTITY) {
                return nullptr;
            }
            IfcMatrixT move = IFC_IDENTITY;
            SetLocation(target->m_LocalOrigin, move);
            placement = placement * move;
            return FindSolid(*source->m_MappedRepresentation, placement, depth + 1);
        }
        const auto solid = std::dynamic_pointer_cast<IfcExtrudedAreaSolid>(representation.m_Items.front());
        return std::dynamic_pointer_cast<IfcExtrudedAreaSolidTapered>(solid) == nullptr ? solid : nullptr;
    }

    void SetLocation(const std::shared_ptr<IfcCartesianPoint>& point, IfcMatrixT& matrix) const
    {
        const IfcPointT place = GetPoint(point, m_dMetres);
        for (std::size_t row = 0; row < place.size(); ++row) {
            matrix[row][3] = place[row];
        }
    }

    IfcMatrixT GetPlaceInJob(const IfcProduct& product) const
    {
        constexpr int deepest = 1000;
        IfcMatrixT matrix = IFC_IDENTITY;
        auto place = std::dynamic_pointer_cast<IfcLocalPlacement>(product.m_ObjectPlacement);
        for (int depth = 0; place != nullptr && depth < deepest; ++depth) {
            matrix = GetPlacement(place->m_RelativePlacement, m_dMetres) * matrix;
            place = std::dynamic_pointer_cast<IfcLocalPlacement>(place->m_PlacementRelTo);
        }
        return m_toJob * matrix;
    }

    std::optional<IfcProfileC> FindProfile(const IfcProduct& product) const
    {
        const auto* element = dynamic_cast<const IfcElement*>(&product);
        // A map's scale changes lengths, but no heights.
        if (element == nullptr || m_dScale != 1.0 || !element->m_HasOpenings_inverse.empty() ||
            !element->m_HasProjections_inverse.empty() || product.m_Representation == nullptr) {
            return std::nullopt;
        }
        IfcMatrixT placement = GetPlaceInJob(product);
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
        profile.m_transformation = placement * GetPlacement(solid->m_Position, m_dMetres) * profile.m_transformation;
        for (std::size_t row = 0; row < 3; ++row) {
            profile.m_transformation[row][2] *= direction[2];
        }
        return profile;
    }

    void ReadProfile(const IfcProfileDef& definition, IfcProfileC& profile) const
    {
        profile.m_iKind = FindNumber(PROFILE_KINDS, definition.className());
        profile.m_transformation = IFC_IDENTITY;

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

    std::shared_ptr<BuildingModel> m_pFile;
    IfcModelC& m_model;
    // Units of the file.
    double m_dMetres = 1.0;
    double m_dRadians = 1.0;
    double m_dScale = 1.0;
    IfcMatrixT m_toJob = IFC_IDENTITY;
    std::vector<std::shared_ptr<IfcProduct>> m_products;
};

constexpr int PERCENT_OF_TEXT = 40;

/// Bridges and roads of the newer editions have classes of their own; buildings are written as before.
void TakeForIfc4(std::string& text)
{
    const std::size_t header = text.find("FILE_SCHEMA");
    const std::size_t start = text.find("'IFC4", header);
    const std::size_t end = text.find('\'', start + 1);
    if (header != std::string::npos && end != std::string::npos && start < text.find(';', header)) {
        text.replace(start, end - start, "'IFC4");
    }
}

std::shared_ptr<BuildingModel> Load(std::string& text, IfcProgressT& progress)
{
    const auto onMessage = [](void* shown, std::shared_ptr<StatusCallback::Message> message) {
        if (message->m_message_type == StatusCallback::MESSAGE_TYPE_PROGRESS_VALUE) {
            static_cast<IfcProgressT*>(shown)->m_iPercent =
                static_cast<int>(message->m_progress_value * PERCENT_OF_TEXT);
        }
    };
    // Never destroyed, the process ends with it: that would take as long again, and a chain of 100,000 placements
    // crash.
    auto& file = *new std::shared_ptr<BuildingModel>(std::make_shared<BuildingModel>());
    ReaderSTEP reader;
    reader.setMessageCallBack(&progress, onMessage);
    reader.loadModelFromString(text, file);
    return file;
}

void SendRecord(const IfcWriterC& writer, const OS::ApartC::SendT& send)
{
    const std::size_t size = writer.GetBytes().size();
    send({reinterpret_cast<const char*>(&size), sizeof size});
    send(writer.GetBytes());
}

void SendBodies(IfcBodiesC& bodies, std::span<const std::shared_ptr<IfcProduct>> products, IfcProgressT& progress,
                const OS::ApartC::SendT& send)
{
    for (const auto& product : products) {
        if (auto body = bodies.Make(product)) {
            body->ComputeOutline();
            IfcWriterC writer;
            writer.Add(product->m_entity_id);
            writer.Add(body->m_vertices);
            writer.Add(body->m_faces);
            writer.Add(body->m_outline);
            SendRecord(writer, send);
        }
        ++progress.m_uBody;
    }
}

/// One that crashes the foreign reader, or never ends, is left out; the next process goes on behind it.
void SendBodiesApart(IfcBodiesC& bodies, const std::vector<std::shared_ptr<IfcProduct>>& products,
                     IfcProgressT& progress, const OS::ApartC::SendT& send)
{
    using ClockT = std::chrono::steady_clock;
    constexpr std::chrono::milliseconds pause(50);
    constexpr std::chrono::seconds patience(30);
    constexpr unsigned long long mostRoom = 2ULL << 30;

    bool isStarved = false;
    while (progress.m_uBody < products.size()) {
        const std::size_t first = progress.m_uBody;
        OS::ApartC process(
            [&](const auto& sendOn) { SendBodies(bodies, std::span(products).subspan(first), progress, sendOn); },
            std::min(OS::GetRoomApart(), mostRoom));
        std::size_t body = first;
        auto end = ClockT::now() + patience;
        auto state = OS::ApartC::AS_Running;
        while (state == OS::ApartC::AS_Running && ClockT::now() < end) {
            state = process.Update(pause);
            TakeIfcRecords(process.GetAnswer(), [&](std::string_view record) {
                const std::size_t size = record.size();
                send({reinterpret_cast<const char*>(&size), sizeof size});
                send(record);
            });
            if (body != progress.m_uBody) {
                body = progress.m_uBody;
                end = ClockT::now() + patience;
                progress.m_iPercent =
                    PERCENT_OF_TEXT + static_cast<int>((100 - PERCENT_OF_TEXT) * body / products.size());
            }
        }
        // One that takes all the memory is broken; after two in a row there is too little.
        const bool wasStarved = std::exchange(isStarved, state == OS::ApartC::AS_NoMemory && progress.m_uBody == first);
        if (wasStarved && isStarved) {
            throw std::bad_alloc();
        }
        if (state != OS::ApartC::AS_Done) {
            ++progress.m_uBody;
        }
    }
}

}  // namespace

void TakeIfcRecords(std::string& bytes, const std::function<void(std::string_view record)>& take)
{
    std::string_view left = bytes;
    std::size_t size = 0;
    while (left.size() >= sizeof size) {
        std::memcpy(&size, left.data(), sizeof size);
        if (left.size() - sizeof size < size) {
            break;
        }
        take(left.substr(sizeof size, size));
        left.remove_prefix(sizeof size + size);
    }
    bytes.erase(0, bytes.size() - left.size());
}

void ReadIfcFile(const std::string& path, IfcProgressT& progress, const OS::ApartC::SendT& send)
{
    std::ifstream stream(path, std::ios::binary);
    std::string text{std::istreambuf_iterator<char>(stream), {}};
    if (text.find("ISO-10303-21") == std::string::npos) {
        throw std::runtime_error("no building model");
    }
    TakeForIfc4(text);
    IfcCurvesC curves(text);
    const std::shared_ptr<BuildingModel> file = Load(text, progress);
    std::string().swap(text);
    IfcModelC model;
    const ReaderC reader(file, model);
    if (model.m_objects.empty()) {
        throw std::runtime_error("no project");
    }
    IfcWriterC writer;
    model.Write(writer);
    SendRecord(writer, send);
    curves.SetUnits(reader.GetMetres(), reader.GetRadians());
    IfcBodiesC bodies(file, curves, reader.GetMapPlace());
    SendBodiesApart(bodies, reader.GetProducts(), progress, send);
}
