#pragma once

#include "IfcObject.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class IfcCurve;
class IfcIndexedPolyCurve;
class IfcTrimmedCurve;

/// Turns curves of the file into lines of corners, nowhere more than half a millimetre beside them.
class IfcCurvesC {
public:
    /// The text of the file: the foreign reader loses which points of an indexed curve are joined by arcs.
    explicit IfcCurvesC(const std::string& text);
    void SetUnits(double metres, double radians);

    using CornersT = std::vector<IfcPointT>;
    /// In the unit of the file; a closed curve ends where it begins. Nothing for a kind that is not known here.
    std::optional<CornersT> GetCorners(const std::shared_ptr<IfcCurve>& curve, int depth = 0) const;
    /// Of a full circle, the radius in metres.
    static int CountCorners(double radius);

    /// Goes on from the last corner. Axes span the plane, and have the length of the radii.
    void AddArc(CornersT& corners, const IfcPointT& centre, const IfcPointT& x, const IfcPointT& y, double from,
                double sweep) const;

private:
    struct RunT {
        bool m_bArc;
        std::vector<std::size_t> m_points;  ///< from 1
    };
    std::optional<CornersT> GetIndexed(const IfcIndexedPolyCurve& curve) const;
    std::optional<CornersT> GetTrimmed(const IfcTrimmedCurve& curve) const;
    void AddArcThrough(CornersT& corners, const IfcPointT& middle, const IfcPointT& end) const;

    std::map<int, std::vector<RunT>> m_runs;  ///< of indexed curves, by their number
    double m_dMetres = 1.0;
    double m_dRadians = 1.0;
};
