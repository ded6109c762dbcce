/*
 * Turns a loaded model into a tree of objects, and lists the products that have a shape. The
 * constructor of BuilderC does it all: it takes the units, then the map conversion, then descends
 * from the project with Add and AddChildren calling each other, and at last counts the shapes that
 * the descent missed. The order matters: the conversion needs the length unit, Add needs both and
 * the scale, and the count compares with the finished tree. The objects in the model also serve as
 * the record of what has been visited.
 */
#include "IfcTree.h"

#include "IfcBodies.h"
#include "IfcProfiles.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <set>
#include <sstream>

#include <ifcpp/IFC4/include/IfcBeam.h>
#include <ifcpp/IFC4/include/IfcBuildingElementProxy.h>
#include <ifcpp/IFC4/include/IfcColumn.h>
#include <ifcpp/IFC4/include/IfcElement.h>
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
#include <ifcpp/IFC4/include/IfcMember.h>
#include <ifcpp/IFC4/include/IfcNamedUnit.h>
#include <ifcpp/IFC4/include/IfcProduct.h>
#include <ifcpp/IFC4/include/IfcProductDefinitionShape.h>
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

namespace {

// A missing text and an empty one look the same afterwards; where the difference matters, callers
// test the pointer first.
template <class MeasureT>
StringC GetText(const std::shared_ptr<MeasureT>& text)
{
    return text != nullptr ? StringC(text->m_value) : StringC();
}

// Works only while it is constructed. Model and tree belong to the caller and are filled through
// references.
class BuilderC {
public:
    BuilderC(std::shared_ptr<BuildingModel> file, IfcModelC& model, IfcTreeT& tree)
        : m_pFile(std::move(file)), m_model(model), m_tree(tree)
    {
        UnitConverter& units = *m_pFile->getUnitConverter();
        m_tree.m_dMetres = units.getLengthInMeterFactor();
        m_tree.m_dRadians = units.getAngleInRadiantFactor();
        m_tree.m_toJob = FindMapConversion();
        if (const std::shared_ptr<IfcProject> project = m_pFile->getIfcProject()) {
            m_model.m_root.m_children.push_back(&Add(project, 0));
        }
        m_model.m_iOutside = CountOutside();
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
        // A project made just for this, with the map's unit as its only one. Millimetres give
        // 0.001.
        project->m_UnitsInContext = std::make_shared<IfcUnitAssignment>();
        project->m_UnitsInContext->m_Units.push_back(map->m_MapUnit);
        UnitConverter units;
        units.setIfcProject(project);
        return units.getLengthInMeterFactor();
    }

    /// From the ground to the map, heights excepted. Some programs count the step from the building's unit to that of
    /// the map into it, or the way back, others don't.
    static double GetScale(double written, double mapUnits)
    {
        // The logarithm measures how far a factor is from 1, with 2 and 0.5 equally far. The
        // nearest of the three wins, as a true map scale is close to 1. With a building in
        // millimetres and a map in metres, mapUnits is 1000: a written 0.001 offers 0.001, 1 and
        // 0.000001, and gives 1. A written 0.9996 stays, since the others are far off.
        const auto getDistance = [](double scale) { return std::abs(std::log(scale)); };
        const double scale = std::ranges::min({written, written * mapUnits, written / mapUnits}, {}, getDistance);
        // A scale of zero has an infinite logarithm and a negative one has none; both count as 1.
        return std::isfinite(getDistance(scale)) ? scale : 1.0;
    }

    IfcMatrixT FindMapConversion()
    {
        // The first conversion in the map of entities decides; further ones are ignored.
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
            // The file gives a direction of any length, so it is divided by it: (3, 4) means a
            // cosine of 0.6 and a sine of 0.8. One of length zero means no turn.
            const double length = std::hypot(x, y);
            const double metres = GetMapUnit(*conversion);
            // Kept in a member, because Add asks for it later. The second argument is the map's
            // unit counted in units of the building, so m_dMetres must be set by now.
            m_dScale = GetScale(get(conversion->m_Scale, 1.0), metres / m_tree.m_dMetres);
            const double cosine = m_dScale * (length > 0.0 ? x / length : 1.0);
            const double sine = m_dScale * (length > 0.0 ? y / length : 0.0);
            // The scale is in the cosine and sine only, so heights keep theirs. The offsets are
            // written in the unit of the map and become metres here.
            return {{{cosine, -sine, 0, get(conversion->m_Eastings, 0.0) * metres},
                     {sine, cosine, 0, get(conversion->m_Northings, 0.0) * metres},
                     {0, 0, 1, get(conversion->m_OrthogonalHeight, 0.0) * metres},
                     {0, 0, 0, 1}}};
        }
        return IFC_IDENTITY;
    }

    // Call it only for an id that isn't in m_objects yet: the root is the first, and AddChildren
    // checks the others.
    IfcObjectC& Add(const std::shared_ptr<IfcObjectDefinition>& definition, int depth)
    {
        // The entry exists before the descent, so a child that names one of its ancestors is
        // recognised. The reference is used while AddChildren inserts more, and parents keep such
        // addresses: the container must not move its elements.
        IfcObjectC& object = m_model.m_objects[definition->m_entity_id];
        object.m_iId = definition->m_entity_id;
        object.m_strName = GetText(definition->m_Name);
        object.m_strClass = StringC(definition->className());
        object.m_strGlobalId = GetText(definition->m_GlobalId);
        object.m_iElementType = GetElementType(*definition);
        ReadProperties(*definition, object);
        if (const auto product = std::dynamic_pointer_cast<IfcProduct>(definition);
            product != nullptr && IfcBodiesC::HasShape(product->m_Representation)) {
            object.m_bShape = true;
            // A map's scale changes lengths, but no heights.
            if (m_dScale == 1.0) {
                object.m_profile =
                    FindIfcProfile(*product, GetPlaceInJob(*product), m_tree.m_dMetres, m_tree.m_dRadians);
            }
            // Before the children, so a product comes ahead of its parts in this list.
            m_tree.m_products.push_back(product);
        }
        AddChildren(*definition, object, depth);
        return object;
    }

    // Takes the definition and the object apart, since they differ for a room: what stands in it
    // is hung on the object above the room.
    void AddChildren(const IfcObjectDefinition& definition, IfcObjectC& object, int depth)
    {
        constexpr int deepest = 100;  // callers walk the tree by calling themselves
        const auto add = [&](const std::shared_ptr<IfcObjectDefinition>& child) {
            // A damaged file may name an object twice, or its own parent.
            if (child == nullptr || depth >= deepest || m_model.m_objects.contains(child->m_entity_id) ||
                Is<IfcFeatureElementSubtraction>(*child)) {
                return;
            }
            if (!Is<IfcSpace>(*child)) {
                object.m_children.push_back(&Add(child, depth + 1));
            } else if (m_rooms.insert(child->m_entity_id).second) {
                // No object, but basins, radiators and lamps stand in it.
                AddChildren(*child, object, depth + 1);
            }
        };
        // The inverse links are weak pointers, and one whose relation is gone is skipped.
        for (const auto& relation : definition.m_IsDecomposedBy_inverse) {
            if (const auto parts = relation.lock()) {
                std::ranges::for_each(parts->m_RelatedObjects, add);
            }
        }
        // Parts of an object hang on one relation, elements standing in a storey or room on
        // another. Only spatial elements have the latter.
        if (const auto* storey = dynamic_cast<const IfcSpatialStructureElement*>(&definition)) {
            for (const auto& relation : storey->m_ContainsElements_inverse) {
                if (const auto elements = relation.lock()) {
                    std::ranges::for_each(elements->m_RelatedElements, add);
                }
            }
        }
    }

    /// The foreign reader drops what it doesn't know, as pavements and bridges of the newer editions, and so loses the
    /// beams of a bridge from the tree. Shapes stay, those of pavements without an object.
    int CountOutside() const
    {
        int count = 0;
        for (const auto& [id, entity] : m_pFile->getMapIfcEntities()) {
            const auto shape = std::dynamic_pointer_cast<IfcProductDefinitionShape>(entity);
            // The same test as in Add, so that both mean the same by a shape.
            if (!IfcBodiesC::HasShape(shape)) {
                continue;
            }
            // A shape without an owner counts once, otherwise each element missing from the tree
            // counts: with two owners, one of them in the tree, that makes 1. Owners that are no
            // elements don't count, nor do subtractions, which AddChildren leaves out on purpose.
            const auto& owners = shape->m_ShapeOfProduct_inverse;
            count += owners.empty() ? 1 : 0;
            count += static_cast<int>(std::ranges::count_if(owners, [this](const auto& owner) {
                const auto element = std::dynamic_pointer_cast<IfcElement>(owner.lock());
                return element != nullptr && !Is<IfcFeatureElementSubtraction>(*element) &&
                       !m_model.m_objects.contains(element->m_entity_id);
            }));
        }
        return count;
    }

    // Also true for classes derived from ClassT.
    template <class ClassT>
    static bool Is(const IfcObjectDefinition& definition)
    {
        return dynamic_cast<const ClassT*>(&definition) != nullptr;
    }

    static int GetElementType(const IfcObjectDefinition& definition)
    {
        using TestT = bool (*)(const IfcObjectDefinition&);
        // The place in this table is the result, so inserting or moving an entry changes the
        // numbers of others. The first hit wins, so a derived class must come before its base: a
        // standard wall gives 0, any other wall 1, a grid 11.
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
        // One set of keys for texts, integers and reals together, so that a text and a number
        // can't get the same name either. Description, ObjectType and Tag come first and keep
        // their plain names; a property called Tag in a set Common becomes "Common Tag" if the
        // element has a tag.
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
        // A project, for one, is no IfcObject: it has a description, but none of what follows.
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
            // Other definitions than property sets, such as quantities, give null and so an empty
            // list.
            const auto set = defines != nullptr
                                 ? std::dynamic_pointer_cast<IfcPropertySet>(defines->m_RelatingPropertyDefinition)
                                 : nullptr;
            for (const auto& property :
                 set != nullptr ? set->m_HasProperties : std::vector<std::shared_ptr<IfcProperty>>()) {
                const auto single = std::dynamic_pointer_cast<IfcPropertySingleValue>(property);
                // Only single values with a name and a value are taken; lists, tables and the like
                // are passed over.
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
                // The number must fill the whole text: "12 mm" starts with one, but remains a
                // text.
                const auto isAll = [&text](const std::from_chars_result& result) {
                    return result.ec == std::errc() && result.ptr == text.data() + text.size();
                };
                // Integers are tried first, as each would pass for a real, too. "12" becomes an
                // integer, "12." a real. One too large for an int, such as 3000000000, fails here
                // and becomes a real as well.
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

    // Goes from the product outwards, and each outer placement is multiplied from the left, so
    // that it acts after the inner ones: without turns, 1 along x in a storey at 5 gives 6. The
    // conversion to the map comes last. The limit ends a chain that leads back to itself.
    IfcMatrixT GetPlaceInJob(const IfcProduct& product) const
    {
        constexpr int deepest = 1000;
        IfcMatrixT matrix = IFC_IDENTITY;
        auto place = std::dynamic_pointer_cast<IfcLocalPlacement>(product.m_ObjectPlacement);
        for (int depth = 0; place != nullptr && depth < deepest; ++depth) {
            matrix = GetPlacement(place->m_RelativePlacement, m_tree.m_dMetres) * matrix;
            place = std::dynamic_pointer_cast<IfcLocalPlacement>(place->m_PlacementRelTo);
        }
        return m_tree.m_toJob * matrix;
    }

    std::shared_ptr<BuildingModel> m_pFile;
    IfcModelC& m_model;
    IfcTreeT& m_tree;
    // Stays 1 without a map conversion; otherwise set by FindMapConversion before the descent.
    double m_dScale = 1.0;
    // Ids of the rooms already walked through.
    std::set<int> m_rooms;
};

}  // namespace

// Give it an empty model: an id that is already in m_objects counts as visited and would be left
// out of the tree.
IfcTreeT ReadIfcTree(const std::shared_ptr<BuildingModel>& file, IfcModelC& model)
{
    IfcTreeT tree;
    BuilderC(file, model, tree);
    return tree;
}
