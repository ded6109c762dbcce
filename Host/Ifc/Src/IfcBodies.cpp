/*
 * Turns one product of the IFC model at a time into a triangulated body in the job's coordinates.
 * The foreign reader, IfcPlusPlus with Carve, supplies placements and most solids, while kinds it
 * would get wrong are made here or refused. Items are built in the product's own coordinates,
 * openings are cut out of them there, and only the finished meshes are moved to the job and
 * appended to one list of vertices and faces. A step that cannot be done throws, and the public
 * Make turns this into an empty result, so that no half body gets out. The converter, its profile
 * cache and its circle settings are shared by all products and change between calls.
 */
#include "IfcBodies.h"

#include "IfcCurves.h"
#include "IfcCuts.h"
#include "IfcHoles.h"
#include "IfcPlacement.h"
#include "IfcRepair.h"

#include <algorithm>
#include <cmath>

#include <ifcpp/IFC4/include/IfcAdvancedBrep.h>
#include <ifcpp/IFC4/include/IfcArbitraryClosedProfileDef.h>
#include <ifcpp/IFC4/include/IfcArbitraryProfileDefWithVoids.h>
#include <ifcpp/IFC4/include/IfcCompositeProfileDef.h>
#include <ifcpp/IFC4/include/IfcExtrudedAreaSolidTapered.h>
#include <ifcpp/IFC4/include/IfcRevolvedAreaSolidTapered.h>
#include <ifcpp/geometry/Carve/GeometryConverter.h>
#include <ifcpp/model/BuildingModel.h>

namespace {

/// A part of a body that would come out wrong, or not at all.
struct UnknownShapeT {};

using ItemPtrT = std::shared_ptr<ItemShapeData>;
using ItemsT = std::vector<ItemPtrT>;
using MeshPtrT = std::shared_ptr<IfcMeshT>;

// True for derived classes too, false for null, so callers needn't test the pointer first.
template <class ClassT, class PointerT>
bool Is(const PointerT& object)
{
    return std::dynamic_pointer_cast<ClassT>(object) != nullptr;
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

// The factor is metres for each unit of the point: m_dMetres for values straight from the file,
// 1.0 for those already converted.
vec3 ToCarve(const IfcPointT& point, double metres)
{
    return carve::geom::VECTOR(point[0] * metres, point[1] * metres, point[2] * metres);
}

// A representation without an identifier counts as a body, because otherwise its product would
// have no shape at all. Named ones beside the three, such as "Axis", are left out.
bool IsBody(const IfcRepresentation& representation)
{
    if (representation.m_RepresentationIdentifier == nullptr) {
        return true;
    }
    const std::wstring& name = representation.m_RepresentationIdentifier->m_value;
    return name.empty() || name == L"Body" || name == L"Facetation" || name == L"Tessellation";
}

/// Lines, points and texts beside the body.
bool IsDrawing(const std::shared_ptr<IfcRepresentationItem>& item)
{
    return Is<IfcCurve>(item) || Is<IfcPoint>(item) || Is<IfcGeometricSet>(item) || Is<IfcTextLiteral>(item) ||
           Is<IfcBoundingBox>(item) || Is<IfcAnnotationFillArea>(item) || Is<IfcStyledItem>(item);
}

// Refuses slivers, which have no usable normal. The length of the cross product is twice the area:
// edges of 1 mm at a right angle give 1e-6 and stay, edges of 0.05 mm give 2.5e-9 and go.
bool HasArea(const IfcElementC& element, const unsigned (&corners)[3])
{
    const IfcPointT& a = element.m_vertices[corners[0]];
    const IfcPointT normal =
        Cross(Subtract(element.m_vertices[corners[1]], a), Subtract(element.m_vertices[corners[2]], a));
    constexpr double squareMillimetresHundredth = 1e-8;
    return std::hypot(normal[0], normal[1], normal[2]) > squareMillimetresHundredth;
}

/// Positive when the triangles run clockwise seen from outside.
double GetVolume(const IfcElementC& element, std::size_t firstFace)
{
    double volume = 0.0;
    if (firstFace >= element.m_faces.size()) {
        return volume;
    }
    // Measured from a corner of the mesh itself: job coordinates can be very large, and their
    // products would swallow the digits that decide the sign.
    const IfcPointT origin = element.m_vertices[element.m_faces[firstFace]];
    for (std::size_t i = firstFace; i + 2 < element.m_faces.size(); i += 3) {
        const auto corner = [&](std::size_t k) { return Subtract(element.m_vertices[element.m_faces[i + k]], origin); };
        // Adds six times the volume of a tetrahedron for each triangle. The factor is left in, as
        // only the sign is used. Corners 2 and 1 are exchanged to make clockwise triangles count
        // as positive.
        volume += Dot(corner(0), Cross(corner(2), corner(1)));
    }
    return volume;
}

// Appends one mesh behind what the element already holds. Its direction is judged from its own
// faces alone, from firstFace on, so that a mesh turned inside out can't hide behind a larger one
// that is right.
void AddMesh(IfcMeshT& mesh, const IfcMatrixT& placement, IfcElementC& element)
{
    const std::size_t first = element.m_vertices.size();
    const std::size_t firstFace = element.m_faces.size();
    for (const auto& vertex : mesh.vertex_storage) {
        element.m_vertices.push_back(Apply(placement, {vertex.v[0], vertex.v[1], vertex.v[2]}));
    }
    for (const auto* part : mesh.meshes) {
        for (const auto* face : part->faces) {
            // Other faces can't be stored as three corners; Make has the mesh triangulated before
            // it comes here.
            if (face->nEdges() != 3) {
                continue;
            }
            unsigned corners[3];
            const auto* edge = face->edge;
            for (unsigned& corner : corners) {
                // Carve's edges point at vertices, not numbers. The distance from the start of the
                // storage is the number within this mesh, and first shifts it behind the vertices
                // of earlier meshes.
                corner =
                    static_cast<unsigned>(first + static_cast<std::size_t>(edge->vert - mesh.vertex_storage.data()));
                edge = edge->next;
            }
            // Also keeps out a corner whose vertex doesn't lie in this mesh's storage; HasArea
            // would read beyond the list, so the order of the two tests matters.
            if (std::ranges::all_of(corners, [&](unsigned corner) { return corner < element.m_vertices.size(); }) &&
                HasArea(element, corners)) {
                // Carve runs counterclockwise seen from outside, the element clockwise, hence 0,
                // 2, 1.
                element.m_faces.insert(element.m_faces.end(), {corners[0], corners[2], corners[1]});
            }
        }
    }
    // Negative when the mesh came inside out or the placement mirrors it. Exchanging two corners
    // turns each triangle round.
    if (GetVolume(element, firstFace) < 0.0) {
        for (std::size_t i = firstFace; i < element.m_faces.size(); i += 3) {
            std::swap(element.m_faces[i + 1], element.m_faces[i + 2]);
        }
    }
}

}  // namespace

class IfcBodiesC::ImplT {
public:
    // The curves are kept by reference and must outlive this object. The model's length unit has
    // to be known by now, since the factor is read just once.
    ImplT(std::shared_ptr<BuildingModel>& file, const IfcCurvesC& curves, const IfcMatrixT& toJob)
        : m_curves(curves),
          m_toJob(toJob),
          m_geometry(file),
          m_converter(*m_geometry.getRepresentationConverter()),
          m_dMetres(file->getUnitConverter()->getLengthInMeterFactor())
    {
        GeometrySettings& settings = *m_geometry.getGeomSettings();
        // Lets the number of corners follow the radius, by the same rule as for pipes and turns
        // made here.
        settings.setNumVerticesPerCircleGivenRadius(&IfcCurvesC::CountCorners);
        settings.setHandleStyledItems(false);
        settings.setHandleLayerAssignments(false);
        constexpr double samePlace = 1.5e-5;
        // Carve has one tolerance for the whole process, so the last object made sets it for all.
        // It shrinks with the unit: 1.5e-5 for a file in metres, 1.5e-8 for one in millimetres.
        carve::setEpsilon(samePlace * m_dMetres);
    }

    // Needs a product with a representation, which HasShape tells. Throws when any part of the
    // body can't be made.
    IfcElementC Make(const std::shared_ptr<IfcProduct>& product)
    {
        const auto shape = Place(*product);
        const auto all = std::make_shared<RepresentationData>();
        all->m_vec_item_data = MakeItems(*product);
        // Has to come before the cutting, which takes its items from the first representation of
        // the shape.
        shape->m_vec_representations.push_back(all);
        CutOpenings(std::dynamic_pointer_cast<IfcElement>(product), *shape);
        // What is cut out of a whole is cut out of its parts.
        for (const auto& relation : product->m_Decomposes_inverse) {
            if (const auto parts = relation.lock()) {
                // The openings of the whole are brought into the coordinates of this part, since
                // shape is still the part's own. Only the direct whole is asked, not the whole's
                // whole.
                CutOpenings(std::dynamic_pointer_cast<IfcElement>(parts->m_RelatingObject), *shape);
            }
        }
        // Applied last: the cutting has been done near the product's own origin, where numbers are
        // small, and the tolerance fits.
        const IfcMatrixT placement = m_toJob * ToMatrix(shape->getTransform());
        IfcElementC element;
        for (const auto& item : all->m_vec_item_data) {
            // Open meshes are taken too, as a surface without an inside can still be shown.
            for (auto* meshes : {&item->m_meshsets, &item->m_meshsets_open}) {
                for (auto& mesh : *meshes) {
                    if (mesh == nullptr) {
                        throw UnknownShapeT();
                    }
                    CSG_Adapter::retriangulateMeshSet(mesh);
                    AddMesh(*mesh, placement, element);
                }
            }
        }
        return element;
    }

private:
    // Gives a shape with a transform but no items; CutOpenings uses it to learn where an opening
    // stands.
    std::shared_ptr<ProductShapeData> Place(const IfcProduct& product)
    {
        auto shape = std::make_shared<ProductShapeData>(product.m_entity_id);
        std::unordered_set<IfcObjectPlacement*> applied;
        m_converter.getPlacementConverter()->convertIfcObjectPlacement(product.m_ObjectPlacement, shape, applied,
                                                                       false);
        return shape;
    }

    // Several body representations of one product are put together, not chosen from.
    ItemsT MakeItems(const IfcProduct& product)
    {
        ItemsT items;
        for (const auto& representation : product.m_Representation->m_Representations) {
            if (representation != nullptr && IsBody(*representation)) {
                const ItemsT parts = MakeItems(*representation, 0);
                items.insert(items.end(), parts.begin(), parts.end());
            }
        }
        return items;
    }

    /// Representations map others, and a damaged file maps one into itself.
    ItemsT MakeItems(const IfcRepresentation& representation, int depth)
    {
        constexpr int deepest = 20;
        // A map within a map counts one more each time. Without the limit, one that contains
        // itself would exhaust the stack, which no catch could turn into an empty result.
        if (depth > deepest) {
            throw UnknownShapeT();
        }
        ItemsT items;
        for (const auto& item : representation.m_Items) {
            if (item == nullptr || IsDrawing(item)) {
                continue;
            }
            if (const auto mapped = std::dynamic_pointer_cast<IfcMappedItem>(item)) {
                const ItemsT parts = MakeMapped(*mapped, depth);
                items.insert(items.end(), parts.begin(), parts.end());
                continue;
            }
            const auto made = std::make_shared<ItemShapeData>();
            MakeItem(item, made);
            // An item that leaves nothing behind is a kind nobody here knows. Passing over it
            // would give a body with a piece missing.
            if (made->m_meshsets.empty() && made->m_meshsets_open.empty()) {
                throw UnknownShapeT();
            }
            items.push_back(made);
        }
        return items;
    }

    // The items are made anew for each use of the map, so moving them here doesn't shift other
    // uses of the same source.
    ItemsT MakeMapped(const IfcMappedItem& mapped, int depth)
    {
        const auto& source = mapped.m_MappingSource;
        if (source == nullptr || source->m_MappedRepresentation == nullptr) {
            throw UnknownShapeT();
        }
        std::shared_ptr<TransformData> target;
        std::shared_ptr<TransformData> origin;
        PlacementConverter& placements = *m_converter.getPlacementConverter();
        if (mapped.m_MappingTarget != nullptr) {
            placements.convertTransformationOperator(mapped.m_MappingTarget, target);
        }
        if (const auto place = std::dynamic_pointer_cast<IfcPlacement>(source->m_MappingOrigin)) {
            placements.convertIfcPlacement(place, origin);
        }
        const ItemsT items = MakeItems(*source->m_MappedRepresentation, depth + 1);
        for (const auto& item : items) {
            // The origin goes first, then the target. With an origin at x = 1 and a target that
            // doubles, a corner at 3 comes to (3 + 1) * 2 = 8; the other way round it would be 7.
            item->applyTransformToItem(origin);
            item->applyTransformToItem(target);
        }
        return items;
    }

    // The order of the tests matters: a tapered solid is a swept one as well, and nearly all are
    // geometric items, so the special kinds come before the general. An unknown kind leaves made
    // empty, and the caller throws.
    void MakeItem(const std::shared_ptr<IfcRepresentationItem>& item, const ItemPtrT& made)
    {
        if (const auto set = std::dynamic_pointer_cast<IfcTessellatedFaceSet>(item)) {
            MakeFaceSet(set, made);
        } else if (const auto disk = std::dynamic_pointer_cast<IfcSweptDiskSolid>(item)) {
            MakePipe(*disk, made);
        } else if (const auto tapered = std::dynamic_pointer_cast<IfcExtrudedAreaSolidTapered>(item)) {
            MakeTapered(*tapered, made);
        } else if (const auto swept = std::dynamic_pointer_cast<IfcSweptAreaSolid>(item)) {
            MakeSwept(swept, made);
        } else if (const auto primitive = std::dynamic_pointer_cast<IfcCsgPrimitive3D>(item)) {
            m_converter.getSolidConverter()->convertIfcBooleanOperand(primitive, made, nullptr);
        } else if (const auto solid = std::dynamic_pointer_cast<IfcGeometricRepresentationItem>(item)) {
            // Tests the whole tree of operands first, because the foreign reader gets it in one
            // piece and wouldn't tell which part went wrong.
            CheckPart(solid, 0);
            // Unions and intersections stay with the foreign reader.
            if (const auto result = std::dynamic_pointer_cast<IfcBooleanResult>(item); IsDifference(result)) {
                made->addItemData(MakeDifference(*result));
                return;
            }
            m_converter.convertIfcGeometricRepresentationItem(solid, made);
        } else if (const auto faces = std::dynamic_pointer_cast<IfcTopologicalRepresentationItem>(item)) {
            m_converter.convertTopologicalRepresentationItem(faces, made);
        }
    }

    static bool IsDifference(const std::shared_ptr<IfcBooleanResult>& result)
    {
        return result != nullptr && result->m_Operator != nullptr &&
               result->m_Operator->m_enum == IfcBooleanOperator::ENUM_DIFFERENCE && result->m_FirstOperand != nullptr &&
               result->m_SecondOperand != nullptr;
    }

    /// As a wall under a roof.
    ItemPtrT MakeDifference(const IfcBooleanResult& result)
    {
        const auto body = std::make_shared<ItemShapeData>();
        // Goes back through MakeItem, so a chain of cuts is worked off from the innermost body
        // outwards.
        MakeItem(std::dynamic_pointer_cast<IfcRepresentationItem>(result.m_FirstOperand), body);
        // Cutting needs to know inside from outside, which an open mesh can't tell.
        CloseAll(*body);
        // The foreign reader makes a bounded half space as high as the body is wide. A roof may end far below its foot.
        const auto larger = std::make_shared<ItemShapeData>();
        for (const MeshPtrT& mesh : body->m_meshsets) {
            constexpr double times = 10.0;
            // A copy, as the body itself must keep its size. The enlarged one serves only as the
            // measure for the half space: a wall 4 m long lends it 40 m.
            larger->m_meshsets.push_back(MeshPtrT(mesh->clone()));
            larger->m_meshsets.back()->transform([&](const vec3& corner) { return corner * times; });
        }
        const auto rest = std::make_shared<ItemShapeData>();
        m_converter.getSolidConverter()->convertIfcBooleanOperand(result.m_SecondOperand, rest, larger);
        CloseAll(*rest);
        std::ranges::for_each(body->m_meshsets, [&](MeshPtrT& mesh) { Cut(mesh, rest->m_meshsets); });
        return body;
    }

    /// A profile of several gives a body for each. So do the holes of one: among many in a row the foreign reader loses
    /// a part of the floor around them.
    void MakeSwept(const std::shared_ptr<IfcSweptAreaSolid>& solid, const ItemPtrT& made)
    {
        if (const auto composite = std::dynamic_pointer_cast<IfcCompositeProfileDef>(solid->m_SweptArea)) {
            for (const auto& part : composite->m_Profiles) {
                // One level of composite is allowed; this also ends the recursion of a profile
                // that contains itself.
                if (Is<IfcCompositeProfileDef>(part)) {
                    throw UnknownShapeT();
                }
                // MakePart comes back into MakeSwept with the single profile, so a part with holes
                // takes the branch below.
                made->addItemData(MakePart(solid, part));
            }
        } else if (const auto hollow = std::dynamic_pointer_cast<IfcArbitraryProfileDefWithVoids>(solid->m_SweptArea)) {
            made->addItemData(MakePart(solid, MakeOutline(hollow->m_OuterCurve)));
            std::vector<MeshPtrT> holes;
            for (const auto& curve : hollow->m_InnerCurves) {
                // There is a front, because MakePart throws when no closed mesh came out.
                holes.push_back(MakePart(solid, MakeOutline(curve))->m_meshsets.front());
            }
            Cut(made->m_meshsets.front(), holes);
        } else {
            CheckPart(solid, 0);
            // Called for solids that don't turn, too: the null then sets the count back from what
            // an earlier turn left in the shared settings.
            SetTurn(std::dynamic_pointer_cast<IfcRevolvedAreaSolid>(solid));
            m_converter.convertIfcGeometricRepresentationItem(solid, made);
        }
    }

    /// With another profile.
    ItemPtrT MakePart(const std::shared_ptr<IfcSweptAreaSolid>& solid, const std::shared_ptr<IfcProfileDef>& profile)
    {
        // Other objects may be mapped from the same solid, also when this one can't be made.
        const std::shared_ptr<void> restore(
            nullptr, [&solid, whole = solid->m_SweptArea](void*) { solid->m_SweptArea = whole; });
        // Stands after restore has remembered the whole profile. A shared_ptr calls its deleter
        // even for null, which a unique_ptr wouldn't, and it does so on a throw as well.
        solid->m_SweptArea = profile;
        const auto made = std::make_shared<ItemShapeData>();
        MakeSwept(solid, made);
        // Open meshes don't count here: the parts are cut with each other afterwards.
        if (made->m_meshsets.empty()) {
            throw UnknownShapeT();
        }
        return made;
    }

    std::shared_ptr<IfcProfileDef> MakeOutline(const std::shared_ptr<IfcCurve>& curve)
    {
        m_converter.getProfileCache()->clearProfileCache();  // knows profiles by their numbers, and this one has none
        const auto outline = std::make_shared<IfcArbitraryClosedProfileDef>(0);
        outline->m_OuterCurve = curve;
        return outline;
    }

    /// The foreign reader divides all turns alike; what lies far from the axis needs more.
    void SetTurn(const std::shared_ptr<IfcRevolvedAreaSolid>& solid)
    {
        // One metre is the least radius counted with, also when there is no axis.
        double radius = 1.0;
        if (solid != nullptr && solid->m_Axis != nullptr) {
            const IfcPointT origin = GetPoint(solid->m_Axis->m_Location, m_dMetres);
            const IfcPointT axis = GetDirection(solid->m_Axis->m_Axis, {0, 0, 1});
            for (const auto& loop : GetLoops(solid->m_SweptArea)) {
                for (const vec2& point : loop) {
                    // With an axis of length one, the length of this product is the distance from
                    // it. For an axis along y through the origin, the point (3, 4) gives (0, 0,
                    // 3), thus a radius of 3.
                    const IfcPointT away = Cross(Subtract({point.x, point.y, 0.0}, origin), axis);
                    radius = std::max(radius, std::hypot(away[0], away[1], away[2]));
                }
            }
        }
        m_geometry.getGeomSettings()->setNumVerticesPerCircle(IfcCurvesC::CountCorners(radius));
    }

    // The result belongs to the profile cache. MakeOutline clears that, so it must not be called
    // while the loops are still being read.
    const std::vector<std::vector<vec2>>& GetLoops(std::shared_ptr<IfcProfileDef> profile)
    {
        const auto loops = m_converter.getProfileCache()->getProfileConverter(profile);
        if (loops == nullptr) {
            throw UnknownShapeT();
        }
        return loops->getCoordinates();
    }

    void MakePipe(const IfcSweptDiskSolid& pipe, const ItemPtrT& made)
    {
        const auto corners = m_curves.GetCorners(pipe.m_Directrix);
        // Two corners are the least that give a direction; axis[1] is read below without another
        // test.
        if (!corners || corners->size() < 2 || pipe.m_Radius == nullptr) {
            throw UnknownShapeT();
        }
        std::vector<vec3> axis;
        for (const IfcPointT& corner : *corners) {
            axis.push_back(ToCarve(corner, m_dMetres));
        }
        // The foreign reader knows no circle around a way that begins upright: such a pipe is made lying.
        const vec3 way = axis[1] - axis[0];
        // Upright means within about 26 degrees of the vertical, and the first stretch alone
        // decides. A way of (0.3, 0, 1) is, as 1 > 0.94; (0.5, 0, 1) isn't, as 1 < 1.006.
        const bool isUpright = std::abs(way.z) > 0.9 * way.length();
        if (isUpright) {
            // Moves the coordinates round by one place, which is a turn and not a mirroring, so
            // the faces keep their direction.
            std::ranges::for_each(axis,
                                  [](vec3& corner) { corner = carve::geom::VECTOR(corner.z, corner.x, corner.y); });
        }
        const double radius = pipe.m_Radius->m_value * m_dMetres;
        const double inner = pipe.m_InnerRadius != nullptr ? pipe.m_InnerRadius->m_value * m_dMetres : -1.0;
        ItemPtrT item = made;
        m_converter.getSweeper()->sweepDisk(axis, nullptr, item,
                                            static_cast<std::size_t>(IfcCurvesC::CountCorners(radius)), radius, inner);
        if (isUpright) {
            // The way back: (1, 2, 3) was laid down as (3, 1, 2), and the rows take y, z and x of
            // that, giving (1, 2, 3) again.
            made->applyTransformToItem(carve::math::Matrix(0, 1, 0, 0, 0, 0, 1, 0, 1, 0, 0, 0, 0, 0, 0, 1));
        }
    }

    /// Between two outlines with the same number of corners.
    void MakeTapered(const IfcExtrudedAreaSolidTapered& solid, const ItemPtrT& made)
    {
        const auto& bottom = GetLoops(solid.m_SweptArea);
        const auto& top = GetLoops(solid.m_EndSweptArea);
        // Corner i below is joined with corner i above, which needs equal counts. Outlines with
        // holes are refused.
        if (bottom.size() != 1 || top.size() != 1 || bottom[0].size() != top[0].size() || solid.m_Depth == nullptr) {
            throw UnknownShapeT();
        }
        const IfcMatrixT place = GetPlacement(solid.m_Position, m_dMetres);
        const IfcPointT direction = GetDirection(solid.m_ExtrudedDirection, {0, 0, 1});
        const auto body = std::make_shared<carve::input::PolyhedronData>();
        const int count = static_cast<int>(bottom[0].size());
        for (const auto& [loop, height] : {std::pair(&bottom[0], 0.0), std::pair(&top[0], solid.m_Depth->m_value)}) {
            const double along = height * m_dMetres;
            for (const vec2& point : *loop) {
                // The bottom gets the numbers from 0 to count - 1, the top those from count on;
                // the faces below rely on this order. The points are in metres already, hence the
                // factor 1.0.
                body->addVertex(ToCarve(Apply(place, {point.x + direction[0] * along, point.y + direction[1] * along,
                                                      direction[2] * along}),
                                        1.0));
            }
        }
        std::vector<int> below;
        std::vector<int> above;
        for (int i = 0; i < count; ++i) {
            const int next = (i + 1) % count;
            // Two triangles for each side, as four corners of a tapering side needn't lie in one
            // plane. With four corners, the last side has i = 3 and next = 0: (3, 0, 4) and (4, 7,
            // 3).
            body->addFace(i, next, next + count);
            body->addFace(next + count, i + count, i);
            // Backwards, 3, 2, 1, 0 for four corners: each edge must be run through once in either
            // direction by its two faces, or the body isn't closed.
            below.push_back(count - 1 - i);
            above.push_back(count + i);
        }
        body->addFace(below.begin(), below.end());
        body->addFace(above.begin(), above.end());
        made->addOpenOrClosedPolyhedron(body);
    }

    /// The foreign reader takes a second for the first 100,000 faces and twenty for 400,000.
    void MakeFaceSet(const std::shared_ptr<IfcTessellatedFaceSet>& set, const ItemPtrT& made)
    {
        const auto triangles = std::dynamic_pointer_cast<IfcTriangulatedFaceSet>(set);
        const auto polygons = std::dynamic_pointer_cast<IfcPolygonalFaceSet>(set);
        if (set->m_Coordinates == nullptr || (triangles == nullptr && polygons == nullptr)) {
            throw UnknownShapeT();
        }
        const auto body = std::make_shared<carve::input::PolyhedronData>();
        for (const auto& coordinates : set->m_Coordinates->m_CoordList) {
            IfcPointT point{};
            // A missing coordinate is zero, and more than three are ignored.
            for (std::size_t i = 0; i < std::min(point.size(), coordinates.size()); ++i) {
                point[i] = coordinates[i] != nullptr ? coordinates[i]->m_value : 0.0;
            }
            body->addVertex(ToCarve(point, m_dMetres));
        }
        const auto& numbers = triangles != nullptr ? triangles->m_PnIndex : polygons->m_PnIndex;
        using CornersT = std::vector<int>;
        // Numbers in the file begin at 1 and may lead through a second list. With that list as {5,
        // 9}, corner 2 means point 9, stored at 8; without a list it is stored at 1. A missing
        // corner becomes 0 and is refused.
        const auto getCorners = [&](const auto& face) {
            CornersT corners;
            for (const auto& corner : face) {
                int index = corner != nullptr ? corner->m_value : 0;
                if (!numbers.empty() && index >= 1 && index <= static_cast<int>(numbers.size())) {
                    index = numbers[static_cast<std::size_t>(index) - 1]->m_value;
                }
                if (index < 1 || index > static_cast<int>(body->points.size())) {
                    throw UnknownShapeT();
                }
                corners.push_back(index - 1);
            }
            return corners;
        };
        // The list is flat: the count of corners, then the corners, as 4, 0, 1, 2, 3 for a
        // quadrilateral. faceCount has to grow along with it. Fewer than three corners make no
        // face and are dropped.
        const auto addFace = [&](const CornersT& corners) {
            if (corners.size() >= 3) {
                body->faceIndices.push_back(static_cast<int>(corners.size()));
                body->faceIndices.insert(body->faceIndices.end(), corners.begin(), corners.end());
                ++body->faceCount;
            }
        };
        if (triangles != nullptr) {
            // getCorners is the projection: it runs on each triple first, and addFace receives its
            // result.
            std::ranges::for_each(triangles->m_CoordIndex, addFace, getCorners);
        } else {
            for (const auto& face : polygons->m_Faces) {
                // The outer loop comes first, the holes behind it.
                std::vector<CornersT> loops = {getCorners(face->m_CoordIndex)};
                if (const auto hollow = std::dynamic_pointer_cast<IfcIndexedPolygonalFaceWithVoids>(face)) {
                    std::ranges::transform(hollow->m_InnerCoordIndices, std::back_inserter(loops), getCorners);
                }
                const auto parts = DivideIfcFace(loops, [&](int corner) {
                    const vec3& place = body->points[static_cast<std::size_t>(corner)];
                    return IfcPointT{place.x, place.y, place.z};
                });
                // Without parts, a face with no holes can still be used as it is. One with holes
                // can't: each hole would be added as a face of its own and close the opening.
                if (parts.empty() && loops.size() > 1) {
                    throw UnknownShapeT();
                }
                std::ranges::for_each(parts.empty() ? loops : parts, addFace);
            }
        }
        made->addOpenOrClosedPolyhedron(body);
    }

    /// For the foreign reader a body is open, too, whose faces touch without sharing their corners.
    static void Close(ItemShapeData& item)
    {
        // What remains open after joining stays in its list unchanged, for the caller to accept or
        // refuse.
        std::erase_if(item.m_meshsets_open, [&item](const MeshPtrT& mesh) {
            const MeshPtrT joined = JoinIfcFaces(GetIfcFaces(*mesh));
            if (joined->isClosed()) {
                item.m_meshsets.push_back(joined);
            }
            return joined->isClosed();
        });
    }

    static void CloseAll(ItemShapeData& item)
    {
        Close(item);
        if (!item.m_meshsets_open.empty()) {
            throw UnknownShapeT();
        }
    }

    void CutOpenings(const std::shared_ptr<IfcElement>& element, ProductShapeData& shape)
    {
        if (element == nullptr || element->m_HasOpenings_inverse.empty()) {
            return;
        }
        constexpr double rounding = 0.01;
        carve::math::Matrix toShape;
        // Takes coordinates outside the shape into its own, where its items still are.
        GeomUtils::computeInverse(shape.getTransform(), toShape, rounding);
        std::vector<MeshPtrT> holes;
        for (const auto& relation : element->m_HasOpenings_inverse) {
            const auto voids = relation.lock();
            const auto opening = voids != nullptr ? voids->m_RelatedOpeningElement : nullptr;
            // An opening without a body cuts nothing and is no failure, unlike one whose body
            // can't be made: that throws and gives up the product.
            if (opening == nullptr || !HasShape(opening->m_Representation)) {
                continue;
            }
            for (const auto& hole : MakeItems(*opening)) {
                // Read from the right: from the opening's coordinates outwards, then into the
                // shape's. An opening at x = 12 in a wall at x = 10 comes to lie at 2.
                hole->applyTransformToItem(toShape * Place(*opening)->getTransform());
                CloseAll(*hole);
                holes.insert(holes.end(), hole->m_meshsets.begin(), hole->m_meshsets.end());
            }
        }
        for (const auto& item : shape.m_vec_representations.front()->m_vec_item_data) {
            // Not CloseAll: holes must be closed bodies, but what they are cut out of may remain a
            // surface.
            Close(*item);
            for (auto* meshes : {&item->m_meshsets, &item->m_meshsets_open}) {
                std::ranges::for_each(*meshes, [&](MeshPtrT& mesh) { Cut(mesh, holes); });
            }
        }
    }

    // Replaces the mesh in the caller's list. Null from the cutting means that it failed, and the
    // uncut body isn't kept in its stead.
    void Cut(MeshPtrT& mesh, const std::vector<MeshPtrT>& holes) const
    {
        mesh = CutIfcBody(mesh, holes);
        if (mesh == nullptr) {
            throw UnknownShapeT();
        }
    }

    /// Whether the foreign reader makes this right by itself.
    void CheckPart(const std::shared_ptr<BuildingObject>& part, int depth)
    {
        constexpr int deepest = 100;
        // The limit ends trees of operands that contain themselves. The three kinds are refused
        // wherever they stand in the tree; a tapered extrusion gets through only as an item of its
        // own, since MakeItem catches it earlier.
        if (depth > deepest || Is<IfcAdvancedBrep>(part) || Is<IfcExtrudedAreaSolidTapered>(part) ||
            Is<IfcRevolvedAreaSolidTapered>(part)) {
            throw UnknownShapeT();
        }
        if (const auto result = std::dynamic_pointer_cast<IfcBooleanResult>(part)) {
            CheckPart(result->m_FirstOperand, depth + 1);
            CheckPart(result->m_SecondOperand, depth + 1);
        } else if (const auto tree = std::dynamic_pointer_cast<IfcCsgSolid>(part)) {
            CheckPart(tree->m_TreeRootExpression, depth + 1);
        } else if (const auto swept = std::dynamic_pointer_cast<IfcSweptAreaSolid>(part)) {
            CheckProfile(swept->m_SweptArea);
        }
    }

    // Profiles given by measures, such as rectangles, pass. Free outlines must be polylines or
    // B-splines, and so must their holes; a missing curve is neither and is refused.
    static void CheckProfile(const std::shared_ptr<IfcProfileDef>& profile)
    {
        const auto isKnown = [](const std::shared_ptr<IfcCurve>& curve) {
            return Is<IfcPolyline>(curve) || Is<IfcBSplineCurve>(curve);
        };
        const auto outline = std::dynamic_pointer_cast<IfcArbitraryClosedProfileDef>(profile);
        const auto holes = std::dynamic_pointer_cast<IfcArbitraryProfileDefWithVoids>(profile);
        if (profile == nullptr || Is<IfcCompositeProfileDef>(profile) ||
            (outline != nullptr && !isKnown(outline->m_OuterCurve)) ||
            (holes != nullptr && !std::ranges::all_of(holes->m_InnerCurves, isKnown))) {
            throw UnknownShapeT();
        }
    }

    const IfcCurvesC& m_curves;
    IfcMatrixT m_toJob;
    GeometryConverter m_geometry;
    // Refers into m_geometry, so it has to be declared, and thereby initialised, after it.
    RepresentationConverter& m_converter;
    double m_dMetres;
};

// The repair works on the shared model itself and comes first, so that the converter is set up on
// the repaired one.
IfcBodiesC::IfcBodiesC(std::shared_ptr<BuildingModel> file, const IfcCurvesC& curves, const IfcMatrixT& toJob)
{
    RepairIfcModel(*file, curves);
    m_pImpl = std::make_unique<ImplT>(file, curves, toJob);
}

// Defined here because ImplT is complete only in this place, and the pointer needs that to delete
// it.
IfcBodiesC::~IfcBodiesC() = default;

// Cheap, as nothing is converted. A representation without items gives false, because all of none
// are drawings.
bool IfcBodiesC::HasShape(const std::shared_ptr<IfcProductRepresentation>& shape)
{
    return shape != nullptr && std::ranges::any_of(shape->m_Representations, [](const auto& representation) {
               return representation != nullptr && IsBody(*representation) &&
                      !std::ranges::all_of(representation->m_Items, &IsDrawing);
           });
}

// Empty when a part failed or no triangle was left, which may happen though HasShape is true. One
// failed product doesn't keep the next from being made.
std::optional<IfcElementC> IfcBodiesC::Make(const std::shared_ptr<IfcProduct>& product)
{
    try {
        IfcElementC element = m_pImpl->Make(product);
        return element.m_faces.empty() ? std::nullopt : std::optional(std::move(element));
    } catch (...) {
        return std::nullopt;  // the foreign reader throws types of its own
    }
}
