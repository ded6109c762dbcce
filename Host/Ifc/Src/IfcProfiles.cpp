/*
 * Recognises products whose body is one straight extrusion, and describes them by length, section
 * and position. The finder first rules out elements with openings or projections, then follows the
 * body through mappings to its solid, and last reads the section's attributes by name. Along the
 * way the placement gathers the moves of the mappings. Whatever doesn't fit ends in an empty
 * result rather than an approximate profile. Lengths and angles are converted by the two factors
 * given at the start.
 */
#include "IfcProfiles.h"

#include "IfcPlacement.h"

#include <algorithm>
#include <cmath>
#include <span>
#include <string_view>

#include <ifcpp/IFC4/include/IfcAxis2Placement2D.h>
#include <ifcpp/IFC4/include/IfcAxis2Placement3D.h>
#include <ifcpp/IFC4/include/IfcCartesianPoint.h>
#include <ifcpp/IFC4/include/IfcCartesianTransformationOperator3DnonUniform.h>
#include <ifcpp/IFC4/include/IfcDirection.h>
#include <ifcpp/IFC4/include/IfcElement.h>
#include <ifcpp/IFC4/include/IfcExtrudedAreaSolid.h>
#include <ifcpp/IFC4/include/IfcExtrudedAreaSolidTapered.h>
#include <ifcpp/IFC4/include/IfcLabel.h>
#include <ifcpp/IFC4/include/IfcLengthMeasure.h>
#include <ifcpp/IFC4/include/IfcMappedItem.h>
#include <ifcpp/IFC4/include/IfcPlaneAngleMeasure.h>
#include <ifcpp/IFC4/include/IfcPositiveLengthMeasure.h>
#include <ifcpp/IFC4/include/IfcProductRepresentation.h>
#include <ifcpp/IFC4/include/IfcProfileDef.h>
#include <ifcpp/IFC4/include/IfcReal.h>
#include <ifcpp/IFC4/include/IfcRepresentation.h>
#include <ifcpp/IFC4/include/IfcRepresentationMap.h>

namespace {

using DescriptionT = ProfileDescriptionApiI;

// Compared with the exact class name, so a derived class needs its own entry. A section that isn't
// listed still gives a profile, with the unknown kind.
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

// Some names share a number: BottomFlangeWidth is reported as OverallWidth, and the thickness and
// fillet of the bottom flange as the plain ones. The top flange has numbers of its own. If one
// section had two names with the same number, the later attribute would win.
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
    // Searches by the first member of the pairs; the match is exact and case counts.
    const auto found = std::ranges::find(table, name, &std::pair<std::string_view, int>::first);
    return found != table.end() ? found->second : static_cast<int>(DescriptionT::ePD_Unknown);
}

// Keeps nothing but the two factors, so one finder can serve many products.
class FinderC {
public:
    FinderC(double metres, double radians) : m_dMetres(metres), m_dRadians(radians) {}

    // The placement is a copy on purpose, as FindSolid multiplies the moves of mappings into it.
    std::optional<IfcProfileC> Find(const IfcProduct& product, IfcMatrixT placement) const
    {
        const auto* element = dynamic_cast<const IfcElement*>(&product);
        // Openings and projections change the body, so the bare extrusion would no longer describe
        // it.
        if (element == nullptr || !element->m_HasOpenings_inverse.empty() ||
            !element->m_HasProjections_inverse.empty() || product.m_Representation == nullptr) {
            return std::nullopt;
        }
        std::shared_ptr<IfcExtrudedAreaSolid> solid;
        for (const auto& representation : product.m_Representation->m_Representations) {
            // Other representations, such as an axis, are passed over. One without an identifier
            // is taken for the body.
            if (representation == nullptr || (representation->m_RepresentationIdentifier != nullptr &&
                                              representation->m_RepresentationIdentifier->m_value != L"Body")) {
                continue;
            }
            // Gives up on a second body, and also when the first isn't a plain extrusion. The
            // first test keeps FindSolid from running again and changing the placement twice.
            if (solid != nullptr || (solid = FindSolid(*representation, placement)) == nullptr) {
                return std::nullopt;
            }
        }
        // Also reached without a solid, when no representation was a body.
        if (solid == nullptr || solid->m_SweptArea == nullptr || solid->m_Depth == nullptr) {
            return std::nullopt;
        }
        // Without a direction the extrusion goes up the z axis of the solid.
        const IfcPointT direction = GetDirection(solid->m_ExtrudedDirection, {0, 0, 1});
        constexpr double square = 1e-9;
        // The direction has been normalised, so this is the sine of its tilt against z. (0, 0.6,
        // 0.8) gives 0.6 and is refused; straight up and straight down pass.
        if (std::hypot(direction[0], direction[1]) > square) {
            return std::nullopt;
        }
        IfcProfileC profile;
        profile.m_dLength = solid->m_Depth->m_value * m_dMetres;
        // Has to come before the product below, since it sets the matrix to the section's position
        // in its own plane.
        ReadProfile(*solid->m_SweptArea, profile);
        // Read from the right: section to solid, solid to product, product to its final place.
        profile.m_transformation = placement * GetPlacement(solid->m_Position, m_dMetres) * profile.m_transformation;
        for (std::size_t row = 0; row < 3; ++row) {
            // Makes column 2 point along the extrusion. For a direction of (0, 0, -5), normalised
            // to (0, 0, -1), it is reversed while the x and y axes of the section stay.
            profile.m_transformation[row][2] *= direction[2];
        }
        return profile;
    }

private:
    /// The only item of the body, also behind a mapping that neither scales nor mirrors.
    std::shared_ptr<IfcExtrudedAreaSolid> FindSolid(const IfcRepresentation& representation, IfcMatrixT& placement,
                                                    int depth = 0) const
    {
        // Ends the recursion when mappings lead back to themselves. Up to 20 mappings in a row are
        // followed.
        constexpr int deepest = 20;
        if (representation.m_Items.size() != 1 || depth > deepest) {
            return nullptr;
        }
        if (const auto mapped = std::dynamic_pointer_cast<IfcMappedItem>(representation.m_Items.front())) {
            const auto& target = mapped->m_MappingTarget;
            const auto& source = mapped->m_MappingSource;
            const auto mapOrigin =
                source != nullptr ? std::dynamic_pointer_cast<IfcAxis2Placement3D>(source->m_MappingOrigin) : nullptr;
            const auto inSpace = std::dynamic_pointer_cast<IfcCartesianTransformationOperator3D>(target);
            // Accepts a mere move. Axes that are given are refused even if they equal the
            // defaults. The non-uniform operator is a subtype that passes the first cast, so it
            // needs a test of its own for its further scales.
            const bool isPlain =
                inSpace != nullptr && inSpace->m_Axis1 == nullptr && inSpace->m_Axis2 == nullptr &&
                inSpace->m_Axis3 == nullptr && (inSpace->m_Scale == nullptr || inSpace->m_Scale->m_value == 1.0) &&
                std::dynamic_pointer_cast<IfcCartesianTransformationOperator3DnonUniform>(target) == nullptr;
            // A null source leaves mapOrigin null, and that is tested before source is used. The
            // origin of the mapping has to match the identity exactly, otherwise its inverse would
            // be needed too.
            if (!isPlain || mapOrigin == nullptr || source->m_MappedRepresentation == nullptr ||
                GetPlacement(mapOrigin, m_dMetres) != IFC_IDENTITY) {
                return nullptr;
            }
            IfcMatrixT move = IFC_IDENTITY;
            // A missing origin gives zeros and so no move.
            const IfcPointT origin = GetPoint(inSpace->m_LocalOrigin, m_dMetres);
            for (std::size_t row = 0; row < origin.size(); ++row) {
                move[row][3] = origin[row];
            }
            // Multiplied from the right, so the move happens before the placement of the product.
            // Nested mappings add up: moves of 1 and then 2 along x make 3.
            placement = placement * move;
            return FindSolid(*source->m_MappedRepresentation, placement, depth + 1);
        }
        const auto solid = std::dynamic_pointer_cast<IfcExtrudedAreaSolid>(representation.m_Items.front());
        // A tapered solid is a subtype and passes the cast above, but its section changes along
        // the way, so it is turned down. Other items are null by now and stay so.
        return std::dynamic_pointer_cast<IfcExtrudedAreaSolidTapered>(solid) == nullptr ? solid : nullptr;
    }

    // Goes through the attributes by name and not by class, so one loop serves the different
    // sections. Attributes without a value fail the casts and leave no parameter.
    void ReadProfile(const IfcProfileDef& definition, IfcProfileC& profile) const
    {
        profile.m_iKind = FindNumber(PROFILE_KINDS, definition.className());
        // Stays in force for sections that have no position of their own.
        profile.m_transformation = IFC_IDENTITY;

        std::vector<std::pair<std::string, std::shared_ptr<BuildingObject>>> attributes;
        definition.getAttributes(attributes);
        for (const auto& [name, value] : attributes) {
            if (const auto position = std::dynamic_pointer_cast<IfcAxis2Placement2D>(value)) {
                // Chosen by the type of the value, whatever the attribute is called.
                profile.m_transformation = GetPlacement(position, m_dMetres);
            }
            const int parameter = FindNumber(PROFILE_PARAMETERS, name);
            if (parameter == DescriptionT::ePP_Unknown) {
                continue;
            }
            // The type decides on the factor. A Depth of 200 with 0.001 metres per unit is stored
            // as 0.2, while a slope in degrees is multiplied by the radians per degree. Values of
            // other types are left out.
            if (const auto length = std::dynamic_pointer_cast<IfcLengthMeasure>(value)) {
                profile.m_parameters[parameter] = length->m_value * m_dMetres;
            } else if (const auto angle = std::dynamic_pointer_cast<IfcPlaneAngleMeasure>(value)) {
                profile.m_parameters[parameter] = angle->m_value * m_dRadians;
            }
        }
    }

    // Metres per length unit of the file, and below it radians per angle unit.
    double m_dMetres;
    double m_dRadians;
};

}  // namespace

// The placement should already be in metres, because just the lengths read here are converted.
std::optional<IfcProfileC> FindIfcProfile(const IfcProduct& product, const IfcMatrixT& placement, double metres,
                                          double radians)
{
    return FinderC(metres, radians).Find(product, placement);
}
