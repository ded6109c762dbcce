#pragma once

#include "GRD_Point.h"

#include <vector>

namespace GRD {

/// Mean and its standard deviation, which is negative when there are no statistics.
struct MeanValue {
    double Mean = -1.0;
    double StdDev = -1.0;
};

/// Mean and standard deviation of at least two values.
/// @param name what they are, for the log
bool CalculateStatistics(MeanValue& out, const std::vector<double>& values, const char* name);

/// What was measured of a section's corners.
enum MeasureSubType {
    MST_None = 0,
    MST_Corners4 = 1,
    MST_Corners3 = 2,
    MST_Corners2D = 3,  ///< two opposite ones
    MST_Corners2F = 4,  ///< two of one face
    MST_CornersIncomplete = 5,
};

/// Horizontal section of a column with a square outline.
struct SectionT {
    Point m_center;  ///< empty when the points don't give one
    Line m_axisA;    ///< each joins the middles of two opposite sides
    Line m_axisB;
    std::vector<Point> m_corners;
    MeasureSubType m_eSubType = MST_None;
    MeanValue m_statX{-1.0, 0.0};  ///< of the estimates of the centre
    MeanValue m_statY{-1.0, 0.0};
    MeanValue m_statHt;  ///< of the measured heights
    bool m_bComplete = false;
    bool m_bAssumed = false;  ///< of two corners, which ones they are, and that the column is square
};

/// Where the centre of a column can be of which two corners are measured, until its design decides: between them, or
/// behind their face on either side. None for any other number of corners.
std::vector<Point> GetPossibleCenters(const std::vector<Point>& points);
/// Of the column itself, and not of a bolt beside it.
bool IsOwnDesign(const Point& design, const Point& center);

/// From one to four corners, in any order: the section is the same. A corner that was measured twice counts once. The
/// design centre tells on which side of a measured face the column stands; it may be empty.
SectionT ComputeFromCorners(std::vector<Point> points, const Point& designCenter);

/// From the middles of two opposite sides. One alone is shown as the centre, and the section is not complete.
SectionT ComputeFromFlanges(const Point& first, const Point& second);

}  // namespace GRD
