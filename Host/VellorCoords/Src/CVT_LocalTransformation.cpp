/*
 * Applies the job's plane similarity, undoes it, and evaluates its inclined height plane. GetParts
 * decides from the kind which of the two exist; where one is missing, the functions fall back to
 * unchanged coordinates, a shift of 0, a scale of 1 or an angle of 0.
 */
#include "CVT_LocalTransformation.h"

#include "CVT_Error.h"

#include <cmath>

namespace CVT {

namespace {

/// Whether the transformation has a plane part, a height part.
struct PartsT {
    bool m_bPlane = false;
    bool m_bHeight = false;
};

PartsT GetParts(const TransformationC* transformation)
{
    switch (transformation != nullptr ? transformation->kind : TransformationC::TK_None) {
        case TransformationC::TK_None:
            return {};
        case TransformationC::TK_Helmert2D:
            return {true, false};
        case TransformationC::TK_HeightPlane:
            return {false, true};
        case TransformationC::TK_Hybrid:
            return {true, true};
        default:
            // A kind such as TK_Helmert3D ends here rather than passing as no transformation.
            throw ErrorC(ErrorC::LocalFailed, "local transformation of a kind that cannot be applied");
    }
}

bool HasPlanePart(const TransformationC* transformation)
{
    const bool has = GetParts(transformation).m_bPlane;
    // FromLocalGrid divides by the scale, so zero, negative and non-finite values are refused
    // before use.
    if (has && !(std::isfinite(transformation->scale) && transformation->scale > 0.0)) {
        throw ErrorC(ErrorC::LocalFailed, "local transformation without a scale");
    }
    return has;
}

}  // namespace

void ToLocalGrid(const TransformationC* t, double& northing, double& easting)
{
    if (!HasPlanePart(t)) {
        return;
    }
    const double cosine = t->scale * std::cos(t->angle);
    const double sine = t->scale * std::sin(t->angle);
    const double n = northing - t->origin[0];
    const double e = easting - t->origin[1];
    // With origin (1000, 2000), shift (10, 20), scale 1 and an angle of 90 degrees, (1100, 2000)
    // becomes (1010, 2120).
    northing = t->origin[0] + t->shift[0] + cosine * n - sine * e;
    easting = t->origin[1] + t->shift[1] + sine * n + cosine * e;
}

void FromLocalGrid(const TransformationC* t, double& northing, double& easting)
{
    if (!HasPlanePart(t)) {
        return;
    }
    const double cosine = std::cos(t->angle) / t->scale;
    const double sine = std::sin(t->angle) / t->scale;
    // The shift comes off first, then the turn is undone with opposite signs: (1010, 2120) leaves
    // 0 and 100 and returns to (1100, 2000).
    const double n = northing - t->origin[0] - t->shift[0];
    const double e = easting - t->origin[1] - t->shift[1];
    northing = t->origin[0] + cosine * n + sine * e;
    easting = t->origin[1] - sine * n + cosine * e;
}

double LocalHeightShift(const TransformationC* t, double northing, double easting)
{
    // With a = 0.5, b = 0.00001 and c = 0, a place 1000 m north of x0 gets 0.51.
    return GetParts(t).m_bHeight ? t->a + t->b * (northing - t->x0) + t->c * (easting - t->y0) : 0.0;
}

double LocalScale(const TransformationC* t)
{
    return HasPlanePart(t) ? t->scale : 1.0;
}

double LocalAngle(const TransformationC* t)
{
    return HasPlanePart(t) ? t->angle : 0.0;
}

}  // namespace CVT
