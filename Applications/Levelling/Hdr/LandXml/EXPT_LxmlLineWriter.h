#pragma once

#include "EXPT_LxmlWriter.h"
#include "GMP_Polycurve.h"

namespace GMP {
class CircularArcC;
class MultipointCurveC;
class TransitionCurveC;
}  // namespace GMP

namespace EXPT {

/// Writes lines and areas of a job, and the axes of roads with profile and station equations.
class LxmlLineWriterC : public LxmlWriterC {
public:
    using LxmlWriterC::LxmlWriterC;

    /// A Parcel when it is closed. Nothing for a line without geometry, as in the next.
    void WriteTagPlanFeature(const ODM::DbFeatureRefC& line);
    void WriteTagAlignment(const ODM::DbFeatureRefC& axis);

private:
    /// Where a segment begins on an axis; other lines have no stations.
    using StationT = std::optional<double>;

    void WriteTagCoordGeom(const GMP::PolycurveC& line, const ODM::DbFeatureRefC& axis = {});
    void WriteSegment(const GMP::SegmentC& segment, const StationT& station);
    void WriteTagCurve(const GMP::CircularArcC& arc, const StationT& station);
    void WriteTagSpiral(const GMP::TransitionCurveC& spiral, const StationT& station);
    void WriteTagIrregularLine(const GMP::MultipointCurveC& curve, const StationT& station);
    void WriteTagPoint(const char* element, const GMP::Point3DC& point);

    void WriteTagProfile(const GMP::PolycurveC& profile, double startStation);
    void WriteTagPVI(const GMP::Point3DC& point, double startStation);
    void WriteTagStaEquations(const ODM::DbFeatureC& axis, double shift);

    void Start(const char* element, const StationT& station);
    /// Northing and easting, and the height where the file has heights.
    std::string FormatPoint(const GMP::Point3DC& point, bool withHeight) const;
};

}  // namespace EXPT
