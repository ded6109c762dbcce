/*
 * Gives the names used in files to the numbers of element types, profile kinds and profile
 * parameters. Types and kinds are looked up by position through FindName, while parameters are
 * handed out as a list of ids and names for the caller to go through. Tables and texts are
 * constants, so what is returned stays valid and nobody has to free it.
 */
#include "PCC_IfcNames.h"

#include "IfcObject.h"

#include <cstddef>

namespace PCC {

namespace {

// The position is the type's number, from 0 for WallStandardCase to 14 for RightCircularCylinder.
// An entry put in between would rename those after it.
constexpr const char* ELEMENT_TYPES[] = {
    "WallStandardCase",
    "Wall",
    "Window",
    "Member",
    "Column",
    "FlowSegment",
    "FlowFitting",
    "Slab",
    "Beam",
    "BuildingElementProxy",
    "ReinforcementBar",
    "Grid",
    "Sphere",
    "RightCircularCone",
    "RightCircularCylinder",
};

// Found by position as well: 5 is Circle, 18 is ClosedShell.
constexpr const char* PROFILE_KINDS[] = {
    "ArbitraryClosed",  "ArbitraryOpen", "Composite", "Derived_PD",  "AsymmetricIShape",
    "Circle",           "CircleHollow",  "Ellipse",   "Rectangle",   "RectangleHollow",
    "RectangleRounded", "Trapezium",     "CShape",    "IShape",      "LShape",
    "TShape",           "UShape",        "ZShape",    "ClosedShell",
};

using DescriptionT = ProfileDescriptionApiI;
// Each entry carries its own id, so the order here need not follow the ids and only decides the
// order in files.
constexpr IfcParameterT PROFILE_PARAMETERS[] = {
    {DescriptionT::ePP_Radius, "Radius"},
    {DescriptionT::ePP_WallThickness, "WallThickness"},
    {DescriptionT::ePP_SemiAxis1, "SemiAxis1"},
    {DescriptionT::ePP_SemiAxis2, "SemiAxis2"},
    {DescriptionT::ePP_XDim, "XDim"},
    {DescriptionT::ePP_YDim, "YDim"},
    {DescriptionT::ePP_InnerFilletRadius, "InnerFilletRadius"},
    {DescriptionT::ePP_OuterFilletRadius, "OuterFilletRadius"},
    {DescriptionT::ePP_RoundingRadius, "RoundingRadius"},
    {DescriptionT::ePP_BottomXDim, "BottomXDim"},
    {DescriptionT::ePP_TopXDim, "TopXDim"},
    {DescriptionT::ePP_TopXOffset, "TopXOffset"},
    {DescriptionT::ePP_Depth, "Depth"},
    {DescriptionT::ePP_Width, "Width"},
    {DescriptionT::ePP_Girth, "Girth"},
    {DescriptionT::ePP_InternalFilletRadius, "InternalFilletRadius"},
    {DescriptionT::ePP_OverallDepth, "OverallDepth"},
    {DescriptionT::ePP_OverallWidth, "OverallWidth"},
    {DescriptionT::ePP_FlangeEdgeRadius, "FlangeEdgeRadius"},
    {DescriptionT::ePP_FlangeSlope, "FlangeSlope"},
    {DescriptionT::ePP_FlangeThickness, "FlangeThickness"},
    {DescriptionT::ePP_FlangeWidth, "FlangeWidth"},
    {DescriptionT::ePP_FilletRadius, "FilletRadius"},
    {DescriptionT::ePP_Thickness, "Thickness"},
    {DescriptionT::ePP_EdgeRadius, "EdgeRadius"},
    {DescriptionT::ePP_LegSlope, "LegSlope"},
    {DescriptionT::ePP_CentreOfGravityInX, "CentreOfGravityInX"},
    {DescriptionT::ePP_CentreOfGravityInY, "CentreOfGravityInY"},
    {DescriptionT::ePP_WebThickness, "WebThickness"},
    {DescriptionT::ePP_WebEdgeRadius, "WebEdgeRadius"},
    {DescriptionT::ePP_WebSlope, "WebSlope"},
    {DescriptionT::ePP_TopFlangeWidth, "TopFlangeWidth"},
    {DescriptionT::ePP_TopFlangeThickness, "TopFlangeThickness"},
    {DescriptionT::ePP_TopFlangeFilletRadius, "TopFlangeFilletRadius"},
    {DescriptionT::ePP_Unknown, "Unknown"},
};

// COUNT comes from the array, so the range check follows when a table grows. Of the element types,
// 14 gives a name, 15 and -1 give null, and 65535 gives "Unknown" although it lies beyond the
// table.
template <std::size_t COUNT>
const char* FindName(int number, const char* const (&names)[COUNT])
{
    constexpr int unknown = 65535;
    if (number >= 0 && number < static_cast<int>(COUNT)) {
        return names[number];
    }
    return number == unknown ? "Unknown" : nullptr;
}

}  // namespace

const char* GetIfcElementTypeName(int type)
{
    return FindName(type, ELEMENT_TYPES);
}

const char* GetIfcProfileKindName(int kind)
{
    return FindName(kind, PROFILE_KINDS);
}

std::span<const IfcParameterT> GetIfcParameters()
{
    return PROFILE_PARAMETERS;
}

}  // namespace PCC
