#pragma once

#include "CVT_CoordinateSystem.h"

#include <optional>
#include <string>

/// Parts of a coordinate system as the projection library wants them written.
namespace CVT {

std::string EllipsoidDefinition(const CoordinateSystemC::EllipsoidT& ellipsoid);

/// Nothing for a kind that is not supported.
std::optional<std::string> ProjectionDefinition(const ProjectionC& projection,
                                                const CoordinateSystemC::EllipsoidT& ellipsoid);

/// Longitude, latitude and height on WGS84 to those of the local datum.
std::string DatumDefinition(const TransformationC& transformation, const CoordinateSystemC::EllipsoidT& ellipsoid);

}  // namespace CVT
