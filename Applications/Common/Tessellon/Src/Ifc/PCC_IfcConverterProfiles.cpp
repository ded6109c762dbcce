/*
 * Looks up the kind of a profile and builds the matching body. Circles and hollow rectangles have
 * functions of their own; the other supported kinds go through a table of builders that turn the
 * values into corners and rounding radii. The corners are then closed to an outline, placed, and
 * extruded along the axis that the instance gives. A required value that is missing doesn't stop
 * the arithmetic: it counts as 0 and is noted, and the note is looked at before a body is handed
 * out. A failure ends in a null reference with a log entry or an assertion.
 */
#include "API_Assert.h"
#include "API_Log.h"
#include "IfcObject.h"
#include "PCC_HollowCylinder.h"
#include "PCC_IfcConverter.h"
#include "PCC_IfcHollowProfile.h"
#include "PCC_IfcNames.h"
#include "PCC_IfcProfile.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <string>

namespace PCC {

namespace {

using GMAT::Vector2C;
using DescriptionT = ProfileDescriptionApiI;

/// Corners of an outline in the profile's plane, anticlockwise, and those of them that are rounded.
struct OutlineT {
    std::vector<Vector2C> m_points;
    // Runs parallel to m_radii: m_radii[i] belongs to the corner m_points[m_nodes[i]], so both
    // must have the same length. They stay empty for a profile with sharp corners.
    std::vector<int> m_nodes;
    std::vector<double> m_radii;  ///< negative where the outline turns left

    int GetFilletCount() const { return static_cast<int>(m_nodes.size()); }
};

/// The values of a profile. One that it lacks counts as 0; IsComplete tells whether all that it must have were there.
class ParametersC {
public:
    explicit ParametersC(DescriptionT& description) : m_description(description) {}

    // Notes a missing value and goes on with 0, so a builder can do its sums without checks. The
    // flag never returns to true, thus a single gap is enough to reject the profile.
    double Require(int id)
    {
        const std::optional<double> value = Find(id);
        m_bComplete = m_bComplete && value.has_value();
        return value.value_or(0.0);
    }
    // Leaves the completeness untouched, which makes this, Get and Has the way to read optional
    // values.
    std::optional<double> Find(int id) const
    {
        double value = 0.0;
        return m_description.GetParameter(id, value) ? std::optional(value) : std::nullopt;
    }
    double Get(int id) const { return Find(id).value_or(0.0); }
    bool Has(int id) const { return Find(id).has_value(); }
    bool IsComplete() const { return m_bComplete; }

private:
    DescriptionT& m_description;
    bool m_bComplete = true;
};

// Each fills the outline of one kind of profile; false when its faces don't meet.

bool BuildRectangle(ParametersC& values, OutlineT& outline)
{
    const double halfX = values.Require(DescriptionT::ePP_XDim) / 2.0;
    const double halfY = values.Require(DescriptionT::ePP_YDim) / 2.0;
    outline.m_points = {{halfX, halfY}, {-halfX, halfY}, {-halfX, -halfY}, {halfX, -halfY}};
    return true;
}

bool BuildRectangleRounded(ParametersC& values, OutlineT& outline)
{
    const double radius = values.Require(DescriptionT::ePP_RoundingRadius);
    // Walked anticlockwise, a rectangle turns left at all four corners, hence the negative radii.
    // BuildRectangle sets only the points and leaves these lists alone.
    outline.m_nodes = {0, 1, 2, 3};
    outline.m_radii = {-radius, -radius, -radius, -radius};
    return BuildRectangle(values, outline);
}

bool BuildTrapezium(ParametersC& values, OutlineT& outline)
{
    const double halfBottom = values.Require(DescriptionT::ePP_BottomXDim) / 2.0;
    const double top = values.Require(DescriptionT::ePP_TopXDim);
    const double halfY = values.Require(DescriptionT::ePP_YDim) / 2.0;
    const double offset = values.Require(DescriptionT::ePP_TopXOffset);
    // The bottom is centred on x = 0 and the offset runs from its left end to that of the top.
    // With a bottom of 6, a top of 2 and an offset of 1, the bottom spans -3 to 3 and the top -2
    // to 0.
    outline.m_points = {
        {-halfBottom, -halfY}, {halfBottom, -halfY}, {offset + top - halfBottom, halfY}, {offset - halfBottom, halfY}};
    return true;
}

/// Open to the right, with lips.
bool BuildCShape(ParametersC& values, OutlineT& outline)
{
    const double hd = values.Require(DescriptionT::ePP_Depth) / 2.0;
    const double hw = values.Require(DescriptionT::ePP_Width) / 2.0;
    const double t = values.Require(DescriptionT::ePP_WallThickness);
    const double girth = values.Require(DescriptionT::ePP_Girth);
    // The walk starts at the end of the upper lip, goes round the outside to the lower lip and
    // comes back along the inside. Indices 2 to 5 are therefore the outer corners and 8 to 11 the
    // inner ones.
    outline.m_points = {{hw - t, hd - girth}, {hw, hd - girth}, {hw, hd},         {-hw, hd},
                        {-hw, -hd},           {hw, -hd},        {hw, girth - hd}, {hw - t, girth - hd},
                        {hw - t, t - hd},     {t - hw, t - hd}, {t - hw, hd - t}, {hw - t, hd - t}};
    if (values.Has(DescriptionT::ePP_InternalFilletRadius)) {
        const double inner = values.Get(DescriptionT::ePP_InternalFilletRadius);
        // Both arcs of a bend share their centre, so the wall keeps its thickness there: a wall of
        // 2 with an inner radius of 3 gives an outer radius of 5, negative because the outside
        // turns left.
        const double outer = -(t + inner);
        outline.m_nodes = {2, 3, 4, 5, 8, 9, 10, 11};
        outline.m_radii = {outer, outer, outer, outer, inner, inner, inner, inner};
    }
    return true;
}

/// The thickness of a flange holds halfway between its edge and the middle of the web.
bool BuildIShape(ParametersC& values, OutlineT& outline)
{
    const double hw = values.Require(DescriptionT::ePP_OverallWidth) / 2.0;
    const double hd = values.Require(DescriptionT::ePP_OverallDepth) / 2.0;
    const double web = values.Require(DescriptionT::ePP_WebThickness) / 2.0;
    const double bottom = values.Require(DescriptionT::ePP_FlangeThickness);
    // The slope is an angle in radians, and its tangent the change in thickness per unit of width.
    // Without one it is 0 and the faces of the flanges are level.
    const double slope = std::tan(values.Get(DescriptionT::ePP_FlangeSlope));
    const double edge = -values.Get(DescriptionT::ePP_FlangeEdgeRadius);
    const std::optional<double> bottomFillet = values.Find(DescriptionT::ePP_FilletRadius);

    // The top flange is like the bottom one where nothing else is said.
    double topWidth = hw;
    double top = bottom;
    std::optional<double> topFillet = bottomFillet;
    // The width decides whether the top flange has values of its own: without it, a separate
    // thickness or fillet for the top is not read. With it, each of these two still falls back to
    // the value of the bottom.
    if (const auto width = values.Find(DescriptionT::ePP_TopFlangeWidth)) {
        topWidth = *width / 2.0;
        top = values.Find(DescriptionT::ePP_TopFlangeThickness).value_or(bottom);
        if (const auto fillet = values.Find(DescriptionT::ePP_TopFlangeFilletRadius)) {
            topFillet = fillet;
        }
    }
    // The sloped face passes through the nominal thickness at x = hw / 2. For hw = 100, web = 5, a
    // thickness of 10 and a tangent of 0.1, the flange is 10 - 5 = 5 thick at its edge and 10 +
    // 4.5 = 14.5 at the web. Subtracting hd moves this to the bottom of the profile.
    const double bottomEdgeY = bottom - slope * hw / 2.0 - hd;
    const double bottomWebY = bottom + slope * (hw / 2.0 - web) - hd;
    const double topEdgeY = hd - top + slope * topWidth / 2.0;
    const double topWebY = hd - top - slope * (topWidth / 2.0 - web);
    outline.m_points = {{-hw, -hd},        {hw, -hd},          {hw, bottomEdgeY},
                        {web, bottomWebY}, {web, topWebY},     {topWidth, topEdgeY},
                        {topWidth, hd},    {-topWidth, hd},    {-topWidth, topEdgeY},
                        {-web, topWebY},   {-web, bottomWebY}, {-hw, bottomEdgeY}};
    if (bottomFillet || topFillet || edge != 0.0) {
        const double bottomRadius = bottomFillet.value_or(0.0);
        const double topRadius = topFillet.value_or(0.0);
        // The outer corners 0, 1, 6 and 7 stay sharp. Going up the right side and down the left
        // one, the radii mirror each other; a radius that is missing goes in as 0.
        outline.m_nodes = {2, 3, 4, 5, 8, 9, 10, 11};
        outline.m_radii = {edge, bottomRadius, topRadius, edge, edge, topRadius, bottomRadius, edge};
    }
    return true;
}

// Smaller products than this count as 0 where BuildLShape and BuildTShape test whether two sloped
// faces meet.
constexpr double PARALLEL = 1e-10;

/// One leg along the bottom, one along the left side.
bool BuildLShape(ParametersC& values, OutlineT& outline)
{
    const double depth = values.Require(DescriptionT::ePP_Depth);
    const double t = values.Require(DescriptionT::ePP_Thickness);
    const double width = values.Find(DescriptionT::ePP_Width).value_or(depth);
    const double slope = std::tan(values.Get(DescriptionT::ePP_LegSlope));
    const double hd = depth / 2.0;
    const double hw = width / 2.0;
    // The inner face of the upright leg is x = a - slope * y and that of the lying leg y = b -
    // slope * x, so each leg has the thickness t at its middle, where the other coordinate is 0.
    const double a = t - hw;
    const double b = t - hd;
    const double across = 1.0 - slope * slope;
    // The corner between the legs is found by dividing by across, which becomes 0 at a slope of 45
    // degrees, where the faces are parallel. Without slope across is 1 and the division needs no
    // test.
    if (slope != 0.0 && std::abs((width - t) * (depth - t) * across) < PARALLEL) {
        return false;
    }
    // The fourth point is where the two inner faces cross. With depth and width 100, t = 10 and a
    // tangent of 0.1, a and b are -40 and both its coordinates are (-40 + 4) / 0.99 = -36.36, so a
    // leg is 13.64 thick there and 5 at its end.
    outline.m_points = {{-hw, -hd},           {hw, -hd},
                        {hw, b - slope * hw}, {(a - slope * b) / across, (b - slope * a) / across},
                        {a - slope * hd, hd}, {-hw, hd}};
    if (values.Has(DescriptionT::ePP_EdgeRadius) || values.Has(DescriptionT::ePP_FilletRadius)) {
        const double edge = values.Get(DescriptionT::ePP_EdgeRadius);
        outline.m_nodes = {2, 3, 4};
        outline.m_radii = {-edge, values.Get(DescriptionT::ePP_FilletRadius), -edge};
    }
    return true;
}

/// The flange at the top. Its thickness holds halfway along each side, that of the web at half the depth.
bool BuildTShape(ParametersC& values, OutlineT& outline)
{
    const double depth = values.Require(DescriptionT::ePP_Depth);
    const double hf = values.Require(DescriptionT::ePP_FlangeWidth) / 2.0;
    const double flange = values.Require(DescriptionT::ePP_FlangeThickness);
    const double web = values.Require(DescriptionT::ePP_WebThickness) / 2.0;
    const double flangeSlope = std::tan(values.Get(DescriptionT::ePP_FlangeSlope));
    const double webSlope = std::tan(values.Get(DescriptionT::ePP_WebSlope));
    const double hd = depth / 2.0;
    const double across = 1.0 - flangeSlope * webSlope;
    const bool isSloped = flangeSlope != 0.0 || webSlope != 0.0;
    // Guards the division by across below, which is 0 when the flange's lower face and the side of
    // the web are parallel. Level and upright faces give 1, so they skip the test.
    if (isSloped && std::abs((depth - flange) * (hf - web) * across) < PARALLEL) {
        return false;
    }
    // Solves y = hd - flange + flangeSlope * (x - hf / 2) together with x = web + webSlope * y.
    // For hd = 50, a flange of 10, hf = 40, web = 4, a flange tangent of 0.1 and an upright web,
    // cornerY is 38.4: the flange is 11.6 thick at the web and, with edgeY at 42, 8 at its edge.
    const double cornerY = (hd - flange + flangeSlope * (web - hf / 2.0)) / across;
    const double cornerX = web + webSlope * cornerY;
    const double edgeY = hd - flange + flangeSlope * hf / 2.0;
    outline.m_points = {
        {web - webSlope * hd, -hd}, {cornerX, cornerY},        {hf, edgeY}, {hf, hd}, {-hf, hd}, {-hf, edgeY},
        {-cornerX, cornerY},        {webSlope * hd - web, -hd}};
    if (values.Has(DescriptionT::ePP_FilletRadius) || values.Has(DescriptionT::ePP_WebEdgeRadius) ||
        values.Has(DescriptionT::ePP_FlangeEdgeRadius)) {
        const double fillet = values.Get(DescriptionT::ePP_FilletRadius);
        const double webEdge = -values.Get(DescriptionT::ePP_WebEdgeRadius);
        const double flangeEdge = -values.Get(DescriptionT::ePP_FlangeEdgeRadius);
        // Indices 3 and 4, the upper corners of the flange, are left out and stay sharp.
        outline.m_nodes = {0, 1, 2, 5, 6, 7};
        outline.m_radii = {webEdge, fillet, flangeEdge, flangeEdge, fillet, webEdge};
    }
    return true;
}

/// Open to the right. The thickness of the flanges holds halfway along them.
bool BuildUShape(ParametersC& values, OutlineT& outline)
{
    const double hd = values.Require(DescriptionT::ePP_Depth) / 2.0;
    const double hw = values.Require(DescriptionT::ePP_FlangeWidth) / 2.0;
    const double web = values.Require(DescriptionT::ePP_WebThickness);
    const double flange = values.Require(DescriptionT::ePP_FlangeThickness);
    const double slope = std::tan(values.Get(DescriptionT::ePP_FlangeSlope));
    // The inner face of the top flange is y = hd - flange + slope * x, with the nominal thickness
    // at x = 0. For hd = 50, hw = 30, a web of 6, a flange of 8 and a tangent of 0.1, edgeY is 45
    // and webY 39.6. The bottom flange uses the same heights with the sign changed.
    const double edgeY = hd - flange + slope * hw;
    const double webY = hd - flange - slope * (hw - web);
    outline.m_points = {{-hw, -hd},       {hw, -hd},   {hw, -edgeY}, {web - hw, -webY},
                        {web - hw, webY}, {hw, edgeY}, {hw, hd},     {-hw, hd}};
    if (values.Has(DescriptionT::ePP_FilletRadius) || values.Has(DescriptionT::ePP_EdgeRadius)) {
        const double fillet = values.Get(DescriptionT::ePP_FilletRadius);
        const double edge = -values.Get(DescriptionT::ePP_EdgeRadius);
        outline.m_nodes = {2, 3, 4, 5};
        outline.m_radii = {edge, fillet, fillet, edge};
    }
    return true;
}

/// The bottom flange to the right, the top one to the left.
bool BuildZShape(ParametersC& values, OutlineT& outline)
{
    const double hd = values.Require(DescriptionT::ePP_Depth) / 2.0;
    const double width = values.Require(DescriptionT::ePP_FlangeWidth);
    const double web = values.Require(DescriptionT::ePP_WebThickness) / 2.0;
    const double flange = values.Require(DescriptionT::ePP_FlangeThickness);
    // Half a turn maps the profile onto itself: point i + 4 is point i with both signs changed.
    // The width of a flange includes the web, as it runs from -web to width - web.
    outline.m_points = {{-web, -hd}, {width - web, -hd}, {width - web, flange - hd}, {web, flange - hd},
                        {web, hd},   {web - width, hd},  {web - width, hd - flange}, {-web, hd - flange}};
    if (values.Has(DescriptionT::ePP_FilletRadius) || values.Has(DescriptionT::ePP_EdgeRadius)) {
        const double fillet = values.Get(DescriptionT::ePP_FilletRadius);
        const double edge = -values.Get(DescriptionT::ePP_EdgeRadius);
        outline.m_nodes = {2, 3, 6, 7};
        outline.m_radii = {edge, fillet, edge, fillet};
    }
    return true;
}

// Ties a kind to its builder and to the message that is logged when no body comes of it.
struct KindT {
    int m_iKind;
    bool (*m_pBuild)(ParametersC& values, OutlineT& outline);
    const char* m_szFailure;
};

constexpr KindT KINDS[] = {
    {DescriptionT::ePD_Rectangle, &BuildRectangle, "Can not create IfcRectangle"},
    {DescriptionT::ePD_RectangleRounded, &BuildRectangleRounded, "Can not create IfcRectangleRounded"},
    {DescriptionT::ePD_Trapezium, &BuildTrapezium, "Can not create Trapezium"},
    {DescriptionT::ePD_CShape, &BuildCShape, "Can not create CShape"},
    {DescriptionT::ePD_IShape, &BuildIShape, "Can not create AsymetricIShape"},
    {DescriptionT::ePD_AsymmetricIShape, &BuildIShape, "Can not create AsymetricIShape"},
    {DescriptionT::ePD_LShape, &BuildLShape, "Can not create LShape"},
    {DescriptionT::ePD_TShape, &BuildTShape, "Can not create TShape"},
    {DescriptionT::ePD_UShape, &BuildUShape, "Can not create UShape"},
    {DescriptionT::ePD_ZShape, &BuildZShape, "Can not create ZShape"},
};

// The direction is brought to length 1 so that stations along it are true distances; how far the
// body reaches comes from the separate extrusion length.
ExtrudableI GetExtrusionAxis(IfcProfileInstanceApiI& instance)
{
    const IfcPointT location = instance.GetLocation();
    const IfcPointT direction = instance.GetExtrusionDirection();
    ExtrudableI axis;
    axis.m_origin = {location[0], location[1], location[2]};
    axis.m_direction = {direction[0], direction[1], direction[2]};
    axis.m_direction.Normalize();
    axis.m_length = instance.GetExtrusionLength();
    return axis;
}

// Has to run before SetExtrusion, which inverts the placement and would otherwise keep the inverse
// of an older one.
void SetProfilePlacement(IfcExtrusion& profile, IfcProfileInstanceApiI& instance)
{
    const auto rows = instance.GetTransformation();
    profile.SetPlacement({rows[0].data(), rows[1].data(), rows[2].data(), rows[3].data()});
}

/// Hands the corners, the first again at the end, to one of the functions that make an outline.
template <class ProfileT>
bool SetOutline(ProfileT& profile,
                bool (ProfileT::*create)(const std::vector<Vector2C>&, int, const int*, const double*),
                OutlineT outline)
{
    // The outline is taken by value, so the repeated corner that closes it stays out of the
    // caller's copy. There must be at least one point.
    outline.m_points.push_back(outline.m_points.front());
    return (profile.*create)(outline.m_points, outline.GetFilletCount(), outline.m_nodes.data(),
                             outline.m_radii.data());
}

// Takes the values by value because Require changes them, while the caller's object is const.
std::unique_ptr<ReferenceI> CreateProfile(const KindT& kind, IfcProfileInstanceApiI& instance, ParametersC values)
{
    auto profile = std::make_unique<IfcProfile>();
    SetProfilePlacement(*profile, instance);
    OutlineT outline;
    // The order counts: the builder must run first, as its calls of Require decide what IsComplete
    // returns, and SetExtrusion refuses a profile that has no outline yet.
    const bool isMade = kind.m_pBuild(values, outline) && values.IsComplete() &&
                        SetOutline(*profile, &IfcProfile::Create, outline) &&
                        profile->SetExtrusion(GetExtrusionAxis(instance));
    if (!isMade) {
        return nullptr;
    }
    return profile;
}

// The two rounding radii are optional and independent of each other, so only the dimensions and
// the wall can make the values incomplete.
std::unique_ptr<ReferenceI> CreateRectangleHollow(IfcProfileInstanceApiI& instance, ParametersC values)
{
    const double halfX = values.Require(DescriptionT::ePP_XDim) / 2.0;
    const double halfY = values.Require(DescriptionT::ePP_YDim) / 2.0;
    const double wall = values.Require(DescriptionT::ePP_WallThickness);
    const auto makeOutline = [&values](double x, double y, int radiusId) {
        // Anticlockwise from the lower left, for the outer and the inner outline alike. The inner
        // one is smaller by the wall on each side: a width of 100 with a wall of 5 gives half
        // widths of 50 and 45.
        OutlineT outline{{{-x, -y}, {x, -y}, {x, y}, {-x, y}}, {}, {}};
        if (const auto radius = values.Find(radiusId)) {
            outline.m_nodes = {0, 1, 2, 3};
            outline.m_radii.assign(4, -*radius);
        }
        return outline;
    };
    auto profile = std::make_unique<IfcHollowProfile>();
    SetProfilePlacement(*profile, instance);
    const bool isMade = values.IsComplete() &&
                        SetOutline(*profile, &IfcHollowProfile::CreateOuter,
                                   makeOutline(halfX, halfY, DescriptionT::ePP_OuterFilletRadius)) &&
                        SetOutline(*profile, &IfcHollowProfile::CreateInner,
                                   makeOutline(halfX - wall, halfY - wall, DescriptionT::ePP_InnerFilletRadius)) &&
                        profile->SetExtrusion(GetExtrusionAxis(instance));
    if (!isMade) {
        return nullptr;
    }
    return profile;
}

// A circle needs only the axis and the radius, so the placement of the profile is not read.
std::unique_ptr<ReferenceI> CreateCircle(IfcProfileInstanceApiI& instance, ParametersC values)
{
    auto cylinder = std::make_unique<Cylinder>();
    const double radius = values.Require(DescriptionT::ePP_Radius);
    // Completeness is tested first, so a missing radius never reaches the cylinder as 0.
    if (!values.IsComplete() || !cylinder->SetAxisAndRadius(GetExtrusionAxis(instance), radius)) {
        return nullptr;
    }
    cylinder->SetSolid();
    return cylinder;
}

std::unique_ptr<ReferenceI> CreateCircleHollow(IfcProfileInstanceApiI& instance, ParametersC values)
{
    auto cylinder = std::make_unique<HollowCylinder>();
    const double radius = values.Require(DescriptionT::ePP_Radius);
    const double wall = values.Require(DescriptionT::ePP_WallThickness);
    if (!values.IsComplete() || !cylinder->SetAxisAndRadius(GetExtrusionAxis(instance), radius)) {
        return nullptr;
    }
    // The wall is measured inwards from the outer radius: 50 with a wall of 4 leaves a hole of
    // radius 46.
    cylinder->SetInnerRadius(radius - wall);
    return cylinder;
}

// Passes the reference through unchanged, which lets each case of CreateProfileReference log and
// return in one statement.
std::unique_ptr<ReferenceI> ReportFailure(std::unique_ptr<ReferenceI> reference, const char* message)
{
    if (reference == nullptr) {
        API::Log("PCC_Tessellon", 6, message);
    }
    return reference;
}

}  // namespace

// A null result isn't the end for IfcConverter::CreateReference, which then tries a mesh of the
// same element.
std::unique_ptr<ReferenceI> CreateProfileReference(IfcProfileInstanceApiI& instance,
                                                   ProfileDescriptionApiI& description)
{
    // Each function below gets its own copy, with nothing noted as missing yet.
    const ParametersC values(description);
    const int kind = description.GetKind();
    switch (kind) {
        case DescriptionT::ePD_Circle:
            return ReportFailure(CreateCircle(instance, values), "Can not create IfcCircle profile");
        case DescriptionT::ePD_CircleHollow:
            return ReportFailure(CreateCircleHollow(instance, values), "Can not create IfcCircleHollow profile");
        case DescriptionT::ePD_RectangleHollow:
            return ReportFailure(CreateRectangleHollow(instance, values), "Can not create IfcRectangleHollow");
        default:
            break;
    }
    const auto found = std::ranges::find(KINDS, kind, &KindT::m_iKind);
    if (found != std::end(KINDS)) {
        return ReportFailure(CreateProfile(*found, instance, values), found->m_szFailure);
    }
    // A kind with a name is known but has no builder; one without a name is reported as new.
    const char* const name = GetIfcProfileKindName(kind);
    const std::string report = name != nullptr ? "ePD_" + std::string(name) + " - Not implemented" : "New profile type";
    API::ReportAssertion(report.c_str(), __FILE_NAME__, __LINE__);
    return nullptr;
}

}  // namespace PCC
