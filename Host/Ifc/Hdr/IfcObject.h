#pragma once

#include "API_Export.h"
#include "API_String.h"

#include <array>
#include <vector>

// Everything in the job's coordinates: x east, y north, z up, metres.

using IfcPointT = std::array<double, 3>;

/// Outline that a body is extruded from.
class ProfileDescriptionApiI {
public:
    enum KindT {
        ePD_ArbitraryClosed = 0,
        ePD_ArbitraryOpen = 1,
        ePD_Composite = 2,
        ePD_Derived_PD = 3,
        ePD_AsymmetricIShape = 4,
        ePD_Circle = 5,
        ePD_CircleHollow = 6,
        ePD_Ellipse = 7,
        ePD_Rectangle = 8,
        ePD_RectangleHollow = 9,
        ePD_RectangleRounded = 10,
        ePD_Trapezium = 11,
        ePD_CShape = 12,
        ePD_IShape = 13,
        ePD_LShape = 14,
        ePD_TShape = 15,
        ePD_UShape = 16,
        ePD_ZShape = 17,
        ePD_ClosedShell = 18,
        ePD_Unknown = 65535,
    };
    /// The IFC attributes of these names; of an asymmetric I the three of its bottom flange stand for width, thickness
    /// and fillet radius.
    enum ParameterT {
        ePP_Radius = 0,
        ePP_WallThickness = 1,
        ePP_SemiAxis1 = 2,
        ePP_SemiAxis2 = 3,
        ePP_XDim = 4,
        ePP_YDim = 5,
        ePP_InnerFilletRadius = 6,
        ePP_OuterFilletRadius = 7,
        ePP_RoundingRadius = 8,
        ePP_BottomXDim = 9,
        ePP_TopXDim = 10,
        ePP_TopXOffset = 11,
        ePP_Depth = 12,
        ePP_Width = 13,
        ePP_Girth = 14,
        ePP_InternalFilletRadius = 15,
        ePP_OverallDepth = 16,
        ePP_OverallWidth = 17,
        ePP_FlangeThickness = 18,
        ePP_FilletRadius = 19,
        ePP_Thickness = 20,
        ePP_EdgeRadius = 21,
        ePP_LegSlope = 22,
        ePP_CentreOfGravityInX = 23,
        ePP_CentreOfGravityInY = 24,
        ePP_FlangeWidth = 25,
        ePP_WebThickness = 26,
        ePP_FlangeEdgeRadius = 27,
        ePP_WebEdgeRadius = 28,
        ePP_WebSlope = 29,
        ePP_FlangeSlope = 30,
        ePP_TopFlangeWidth = 31,
        ePP_TopFlangeThickness = 32,
        ePP_TopFlangeFilletRadius = 33,
        ePP_Unknown = 65535,
    };

    virtual ~ProfileDescriptionApiI() = default;
    virtual int GetKind() = 0;
    /// Metres; slopes in radians. False, and the value unchanged, when the profile has none.
    virtual bool GetParameter(int id, double& value) = 0;
};

/// Where and how a profile is extruded.
class IfcProfileInstanceApiI {
public:
    virtual ~IfcProfileInstanceApiI() = default;
    virtual double GetExtrusionLength() = 0;
    virtual IfcPointT GetExtrusionDirection() = 0;  ///< unit length
    virtual IfcPointT GetLocation() = 0;            ///< of the profile's own origin at the start
    /// Row by row, takes (x, y, 0) of the profile to the job. The third column is the direction.
    virtual std::array<std::array<double, 4>, 4> GetTransformation() = 0;
    virtual ProfileDescriptionApiI* GetProfileDescription() = 0;
};

/// Triangulated body.
class IfcElementApiI {
public:
    virtual ~IfcElementApiI() = default;
    virtual const std::vector<IfcPointT>& GetVertices() = 0;  ///< never empty
    virtual const std::vector<IfcPointT>& GetNormals() = 0;   ///< one for each vertex
    /// Three vertices for each triangle, clockwise seen from outside.
    virtual const std::vector<unsigned>& GetFaces() = 0;
    virtual void GetBoundingBox(IfcPointT& min, IfcPointT& max) = 0;
};

/// One object of the building model.
class IfcObjectApi {
public:
    virtual ~IfcObjectApi() = default;

    virtual StringC GetName() = 0;
    virtual StringC GetClassName() = 0;  ///< as "IfcBeam"
    virtual StringC GetGlobalId() = 0;
    virtual int GetUniqueId() = 0;  ///< number of the entity in the file
    virtual int GetHandle() = 0;    ///< the same

    // Properties, each key once in an object. False after the last.
    virtual bool GetFirstText(StringC& key, StringC& value) = 0;
    virtual bool GetNextText(StringC& key, StringC& value) = 0;
    virtual bool GetFirstReal(StringC& key, double& value) = 0;
    virtual bool GetNextReal(StringC& key, double& value) = 0;
    virtual bool GetFirstInteger(StringC& key, int& value) = 0;
    virtual bool GetNextInteger(StringC& key, int& value) = 0;

    virtual IfcElementApiI* GetElement() = 0;                  ///< null without shape
    virtual IfcProfileInstanceApiI* GetProfileInstance() = 0;  ///< null without profile data
};
