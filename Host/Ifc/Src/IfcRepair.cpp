/*
 * Rewrites entities of a loaded model in place. RepairIfcModel walks the entity map once and
 * chooses by class: curves become polylines, faces triangles, and some profiles and solids get a
 * substitute or a new position. What is made here isn't entered in the map, but lives through the
 * entities that point to it. Lengths stay in the unit of the file; metres serve only for dividing
 * faces. It must run once per model, since a second run would shift blocks and pyramids again.
 */
#include "IfcRepair.h"

#include "IfcCurves.h"
#include "IfcHoles.h"
#include "IfcPlacement.h"

#include <algorithm>
#include <numbers>

#include <ifcpp/IFC4/include/IfcArbitraryOpenProfileDef.h>
#include <ifcpp/IFC4/include/IfcArbitraryProfileDefWithVoids.h>
#include <ifcpp/IFC4/include/IfcAsymmetricIShapeProfileDef.h>
#include <ifcpp/IFC4/include/IfcAxis2Placement2D.h>
#include <ifcpp/IFC4/include/IfcAxis2Placement3D.h>
#include <ifcpp/IFC4/include/IfcBlock.h>
#include <ifcpp/IFC4/include/IfcCartesianPoint.h>
#include <ifcpp/IFC4/include/IfcCartesianTransformationOperator2D.h>
#include <ifcpp/IFC4/include/IfcConnectedFaceSet.h>
#include <ifcpp/IFC4/include/IfcDirection.h>
#include <ifcpp/IFC4/include/IfcFace.h>
#include <ifcpp/IFC4/include/IfcFaceOuterBound.h>
#include <ifcpp/IFC4/include/IfcFixedReferenceSweptAreaSolid.h>
#include <ifcpp/IFC4/include/IfcLengthMeasure.h>
#include <ifcpp/IFC4/include/IfcMirroredProfileDef.h>
#include <ifcpp/IFC4/include/IfcNonNegativeLengthMeasure.h>
#include <ifcpp/IFC4/include/IfcPolyLoop.h>
#include <ifcpp/IFC4/include/IfcPolygonalBoundedHalfSpace.h>
#include <ifcpp/IFC4/include/IfcPolyline.h>
#include <ifcpp/IFC4/include/IfcPositiveLengthMeasure.h>
#include <ifcpp/IFC4/include/IfcReal.h>
#include <ifcpp/IFC4/include/IfcRectangularPyramid.h>
#include <ifcpp/IFC4/include/IfcSurfaceCurveSweptAreaSolid.h>
#include <ifcpp/IFC4/include/IfcSweptAreaSolid.h>
#include <ifcpp/model/BuildingModel.h>
#include <ifcpp/model/UnitConverter.h>

namespace {

// New entities get the id -1, as they have none in the file.
std::shared_ptr<IfcCartesianPoint> MakePoint(const IfcPointT& place)
{
    const auto point = std::make_shared<IfcCartesianPoint>(-1);
    for (const double value : place) {
        point->m_Coordinates.push_back(std::make_shared<IfcLengthMeasure>(value));
    }
    return point;
}

std::shared_ptr<IfcPolyline> MakeLine(const IfcCurvesC::CornersT& corners)
{
    const auto line = std::make_shared<IfcPolyline>(-1);
    std::ranges::transform(corners, std::back_inserter(line->m_Points), &MakePoint);
    return line;
}

// Takes the pointer by reference, so that the owner of the curve gets the polyline. A curve for
// which GetCorners has no answer stays as it is.
template <class CurveT>
void Straighten(std::shared_ptr<CurveT>& curve, const IfcCurvesC& curves)
{
    if (const auto corners = curves.GetCorners(curve)) {
        curve = MakeLine(*corners);
    }
}

/// The foreign reader has the outline, and looks for it where it can't be.
std::shared_ptr<IfcProfileDef> MakeOutline(const IfcAsymmetricIShapeProfileDef& beam, const IfcCurvesC& curves)
{
    const auto get = [](const auto& length) { return length != nullptr ? length->m_value : 0.0; };
    const double height = get(beam.m_OverallDepth) / 2.0;
    const double web = get(beam.m_WebThickness) / 2.0;
    const double bottom = get(beam.m_BottomFlangeThickness);
    // Without a thickness of its own the top flange is as thick as the bottom one.
    const double top = beam.m_TopFlangeThickness != nullptr ? beam.m_TopFlangeThickness->m_value : bottom;

    // First comes the right half, from the bottom up; the left half is mirrored from it below.
    IfcCurvesC::CornersT corners;
    // The centre of the arc lies one radius to the right of the web, and the arc turns clockwise
    // by a quarter. At the bottom it goes from 270 to 180 degrees, so from the flange to the web;
    // at the top from 180 to 90, from the web to the flange. Without a radius a single sharp
    // corner takes its place.
    const auto addFillet = [&](double radius, double y, double from) {
        if (radius > 0.0) {
            curves.AddArc(corners, {web + radius, y, 0.0}, {radius, 0.0, 0.0}, {0.0, radius, 0.0}, from,
                          -std::numbers::pi / 2.0);
        } else {
            corners.push_back({web, y, 0.0});
        }
    };
    const double bottomRadius = get(beam.m_BottomFlangeFilletRadius);
    const double topRadius = get(beam.m_TopFlangeFilletRadius);
    corners.push_back({get(beam.m_BottomFlangeWidth) / 2.0, -height, 0.0});
    corners.push_back({get(beam.m_BottomFlangeWidth) / 2.0, -height + bottom, 0.0});
    addFillet(bottomRadius, -height + bottom + bottomRadius, 1.5 * std::numbers::pi);
    addFillet(topRadius, height - top - topRadius, std::numbers::pi);
    corners.push_back({get(beam.m_TopFlangeWidth) / 2.0, height - top, 0.0});
    corners.push_back({get(beam.m_TopFlangeWidth) / 2.0, height, 0.0});
    // Backwards, so that the outline goes on down the left side and doesn't cross itself. The
    // start is fixed before anything is added: without fillets 6 corners become 12.
    for (std::size_t i = corners.size(); i > 0; --i) {
        corners.push_back({-corners[i - 1][0], corners[i - 1][1], 0.0});
    }
    // The new profile has no position, so that of the beam goes into the corners. The factor 1.0
    // keeps them in the unit of the file.
    if (beam.m_Position != nullptr) {
        const IfcMatrixT place = GetPlacement(beam.m_Position, 1.0);
        std::ranges::transform(corners, corners.begin(), [&](const IfcPointT& corner) { return Apply(place, corner); });
    }
    // This one keeps the id of the profile that it stands for.
    const auto profile = std::make_shared<IfcArbitraryClosedProfileDef>(beam.m_entity_id);
    profile->m_OuterCurve = MakeLine(corners);
    return profile;
}

std::shared_ptr<IfcDirection> MakeDirection(double x, double y)
{
    const auto direction = std::make_shared<IfcDirection>(-1);
    direction->m_DirectionRatios = {std::make_shared<IfcReal>(x), std::make_shared<IfcReal>(y)};
    return direction;
}

/// No file says how such a profile is mirrored, since all are alike; the foreign reader leaves it as it was.
std::shared_ptr<IfcCartesianTransformationOperator2D> MakeMirror()
{
    // Turns x round and keeps y: (3, 2) becomes (-3, 2).
    const auto mirror = std::make_shared<IfcCartesianTransformationOperator2D>(-1);
    mirror->m_Axis1 = MakeDirection(-1.0, 0.0);
    mirror->m_Axis2 = MakeDirection(0.0, 1.0);
    mirror->m_LocalOrigin = MakePoint({});
    return mirror;
}

// A missing length counts as 0, which means no shift along that axis.
double GetHalf(const std::shared_ptr<IfcPositiveLengthMeasure>& length)
{
    return length != nullptr ? length->m_value / 2.0 : 0.0;
}

/// Blocks and pyramids have a corner at their place; the foreign reader puts the middle there.
void MoveToCorner(IfcCsgPrimitive3D& body, const IfcPointT& middle)
{
    // A new placement, since several bodies may share the old one, and a change there would move
    // the others, too.
    const auto place = std::make_shared<IfcAxis2Placement3D>(-1);
    // The middle is given along the body's own axes, so the old placement is applied to it. An
    // unturned block of 4 x 2 x 6 at (10, 0, 0) gets its place at (12, 1, 3).
    place->m_Location = MakePoint(Apply(GetPlacement(body.m_Position, 1.0), middle));
    if (body.m_Position != nullptr) {
        place->m_Axis = body.m_Position->m_Axis;
        place->m_RefDirection = body.m_Position->m_RefDirection;
    }
    body.m_Position = place;
}

using FacePtrT = std::shared_ptr<IfcFace>;

/// Around holes in rows the foreign reader loses a part of a face: it gets triangles.
std::vector<FacePtrT> Divide(const FacePtrT& face, double metres)
{
    if (face == nullptr) {
        return {face};
    }
    // A face lists its outline and its holes in any order; the foreign reader takes the first for the outline.
    std::ranges::stable_partition(face->m_Bounds, [](const auto& bound) {
        // This sorts the bounds of the face itself, and they stay sorted even if it isn't divided.
        // Without a marked outline the order of the file remains, and the first bound counts as
        // the outline.
        return std::dynamic_pointer_cast<IfcFaceOuterBound>(bound) != nullptr;
    });
    std::vector<std::vector<std::shared_ptr<IfcCartesianPoint>>> loops;
    for (const auto& bound : face->m_Bounds) {
        const auto loop = bound != nullptr ? std::dynamic_pointer_cast<IfcPolyLoop>(bound->m_Bound) : nullptr;
        // One bound that is no polygon is enough to leave the whole face undivided.
        if (loop == nullptr) {
            return {face};
        }
        loops.push_back(loop->m_Polygon);
    }
    std::vector<FacePtrT> triangles;
    // The callback gives places in metres for the dividing only; the triangles are made of point
    // entities, whose coordinates stay in the unit of the file.
    for (const auto& corners : DivideIfcFace(loops, [&](const auto& corner) { return GetPoint(corner, metres); })) {
        const auto loop = std::make_shared<IfcPolyLoop>(-1);
        loop->m_Polygon = corners;
        const auto bound = std::make_shared<IfcFaceOuterBound>(-1);
        bound->m_Bound = loop;
        // The outline is in front since the sorting, so each triangle takes over its orientation.
        bound->m_Orientation = face->m_Bounds.front()->m_Orientation;
        triangles.push_back(std::make_shared<IfcFace>(-1));
        triangles.back()->m_Bounds.push_back(bound);
    }
    // If the dividing yields nothing, the face stays rather than leaving a gap in the shell.
    return triangles.empty() ? std::vector{face} : triangles;
}

}  // namespace

void RepairIfcModel(BuildingModel& file, const IfcCurvesC& curves)
{
    const double metres = file.getUnitConverter()->getLengthInMeterFactor();
    // The loop changes entities but adds none to the map, so the iteration stays valid. The
    // branches exclude each other; a derived class that needs more, such as a profile with voids,
    // is asked for inside the branch of its base.
    for (const auto& [id, entity] : file.getMapIfcEntities()) {
        if (const auto shell = std::dynamic_pointer_cast<IfcConnectedFaceSet>(entity)) {
            std::vector<FacePtrT> faces;
            for (const FacePtrT& face : shell->m_CfsFaces) {
                std::ranges::move(Divide(face, metres), std::back_inserter(faces));
            }
            shell->m_CfsFaces = std::move(faces);
        } else if (const auto outline = std::dynamic_pointer_cast<IfcArbitraryClosedProfileDef>(entity)) {
            Straighten(outline->m_OuterCurve, curves);
            if (const auto holes = std::dynamic_pointer_cast<IfcArbitraryProfileDefWithVoids>(entity)) {
                for (auto& hole : holes->m_InnerCurves) {
                    Straighten(hole, curves);
                }
            }
        } else if (const auto open = std::dynamic_pointer_cast<IfcArbitraryOpenProfileDef>(entity)) {
            Straighten(open->m_Curve, curves);
        } else if (const auto mirrored = std::dynamic_pointer_cast<IfcMirroredProfileDef>(entity)) {
            mirrored->m_Operator = MakeMirror();
        } else if (const auto space = std::dynamic_pointer_cast<IfcPolygonalBoundedHalfSpace>(entity)) {
            Straighten(space->m_PolygonalBoundary, curves);
        } else if (const auto block = std::dynamic_pointer_cast<IfcBlock>(entity)) {
            MoveToCorner(*block, {GetHalf(block->m_XLength), GetHalf(block->m_YLength), GetHalf(block->m_ZLength)});
        } else if (const auto pyramid = std::dynamic_pointer_cast<IfcRectangularPyramid>(entity)) {
            // The base stays at its level, so nothing is shifted in z. A height of 3 goes in as 6,
            // four times its half.
            MoveToCorner(*pyramid, {GetHalf(pyramid->m_XLength), GetHalf(pyramid->m_YLength), 0.0});
            // It halves the height, too.
            pyramid->m_Height = std::make_shared<IfcPositiveLengthMeasure>(4.0 * GetHalf(pyramid->m_Height));
        } else if (const auto swept = std::dynamic_pointer_cast<IfcSweptAreaSolid>(entity)) {
            // An entity can't change its class, so the solid is pointed to a substitute. The
            // profile in the map stays untouched.
            if (const auto beam = std::dynamic_pointer_cast<IfcAsymmetricIShapeProfileDef>(swept->m_SweptArea)) {
                swept->m_SweptArea = MakeOutline(*beam, curves);
            }
            if (const auto fixed = std::dynamic_pointer_cast<IfcFixedReferenceSweptAreaSolid>(entity)) {
                Straighten(fixed->m_Directrix, curves);
            } else if (const auto onSurface = std::dynamic_pointer_cast<IfcSurfaceCurveSweptAreaSolid>(entity)) {
                Straighten(onSurface->m_Directrix, curves);
            }
        }
    }
}
