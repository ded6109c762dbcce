/*
 * Turns plan lines and road axes into nested elements on the stream m_xml. A feature is opened,
 * its geometry is walked path by path, and each segment goes to the writer for its shape. An
 * optional station travels with the walk: it is set when an axis is given, and its presence alone
 * switches the segment writers to the alignment form, with staStart, radii and plane point lists.
 * Profile and station equations follow the plan geometry inside the same Alignment. Elements nest
 * purely by the order of Start and End, so an early return has to come before the Start or after
 * the matching End.
 */
#include "EXPT_LxmlLineWriter.h"

#include "GMP_CircularArc.h"
#include "GMP_MultipointCurve.h"
#include "GMP_Parabola2.h"
#include "GMP_Path.h"
#include "GMP_TransitionCurve.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbGenericResult.h"

namespace EXPT {
namespace {

// Stations are read as integers and scaled by this factor, so 1234567 becomes 123.4567 before the
// shift is added.
constexpr double STATION_UNIT = 0.0001;  // of the job

// The shift is a plain double that is added after scaling; it must not be multiplied by
// STATION_UNIT like the integer stations.
double GetStationShift(const ODM::DbFeatureC& axis)
{
    ODM::DbVariantC shift;
    axis.GetGenericResult()->GetField("_StaShift", shift);
    return shift.GetDoubleVal();
}

double GetStartStation(const ODM::DbFeatureC& axis)
{
    long long station = 0;
    axis.GetStartStation(station);
    return static_cast<double>(station) * STATION_UNIT + GetStationShift(axis);
}

// The visitor gets the path index and the segment index within that path. The second restarts at 0
// for each path, and callers use this to notice where a new path begins. The counted pointers last
// for one turn of the loop, so a visitor copies what it needs later.
template <class VisitT>
void ForEachSegment(const GMP::PolycurveC& line, VisitT visit)
{
    for (unsigned i = 0; i < line.GetPathCount(); ++i) {
        GMP::RefCountPtrC<GMP::PathC> path;
        line.GetPath(i, path);
        for (unsigned j = 0; j < path->GetSegmentCount(); ++j) {
            GMP::RefCountPtrC<GMP::SegmentC> segment;
            path->GetSegment(j, segment);
            visit(i, j, *segment);
        }
    }
}

}  // namespace

void LxmlLineWriterC::WriteTagPlanFeature(const ODM::DbFeatureRefC& line)
{
    const auto geometry = line->GetGeometry().Cast<GMP::PolycurveC>();
    // Leaves before anything is started, so a feature without geometry leaves no empty element.
    if (geometry.IsNull() || geometry->IsEmpty()) {
        return;
    }
    const bool isArea = line->IsClosed();
    m_xml.Start(isArea ? "Parcel" : "PlanFeature").Add("name", line->GetName());
    if (isArea) {
        m_xml.Add("area", FormatValue(geometry->GetArea(), VK_Area));
    }
    WriteTagCoordGeom(*geometry);
    if (GetConfig().codeFeatures) {
        WriteFeatureCodes(line->GetCodeInstances(), line->GetName(), line);
    }
    m_xml.End();
}

void LxmlLineWriterC::WriteTagAlignment(const ODM::DbFeatureRefC& axis)
{
    const auto geometry = axis->GetGeometry().Cast<GMP::PolycurveC>();
    if (geometry.IsNull() || geometry->IsEmpty()) {
        return;
    }
    // Serves both as staStart and as the origin of the profile, whose x values count from the
    // start of the axis.
    const double startStation = GetStartStation(*axis);
    m_xml.Start("Alignment")
        .Add("name", axis->GetName())
        .Add("staStart", FormatValue(startStation, VK_Length))
        .Add("length", FormatValue(geometry->GetLength(), VK_Length));
    WriteTagCoordGeom(*geometry, axis);
    // The cast gives null for an axis that is not a 3D polyline. That test has to stand before
    // GetProfile is called, and such an axis gets no Profile.
    const auto inSpace = geometry.Cast<GMP::Polyline3DC>();
    if (!inSpace.IsNull() && !inSpace->GetProfile()->IsEmpty()) {
        WriteTagProfile(*inSpace->GetProfile(), startStation);
    }
    WriteTagStaEquations(*axis, GetStationShift(*axis));
    m_xml.End();
}

// Keeps a running station when an axis is given. With element stations 1000000 and 1500000 and no
// shift, the first path starts at 100; a segment 20 long puts the next one at 120, and the second
// path restarts at 150 whatever length has been added up by then.
void LxmlLineWriterC::WriteTagCoordGeom(const GMP::PolycurveC& line, const ODM::DbFeatureRefC& axis)
{
    StationT station;
    std::vector<long long> elementStations;
    if (!axis.IsNull()) {
        station = GetStartStation(*axis);
        elementStations = axis->GetElementStations();
    }
    m_xml.Start("CoordGeom");
    ForEachSegment(line, [&](unsigned element, unsigned index, const GMP::SegmentC& segment) {
        // Paths beyond the end of the list simply carry on from the summed lengths. Without an
        // axis the list is empty, which also keeps the null axis from being dereferenced here.
        if (index == 0 && element < elementStations.size()) {
            station = static_cast<double>(elementStations[element]) * STATION_UNIT + GetStationShift(*axis);
        }
        const unsigned from = segment.GetFromPoint()->GetVertexId();
        // Id 0 is not taken as the identity of a point, so two ends with id 0 do not count as the
        // same. Along an axis the segment is kept, because its length still has to move the
        // station.
        if (!station && from != 0 && from == segment.GetToPoint()->GetVertexId()) {
            return;  // from a point to itself
        }
        WriteSegment(segment, station);
        // Added only after writing, since staStart is the station at the start of the segment.
        if (station) {
            *station += segment.GetLength();
        }
    });
    m_xml.End();
}

// Tests the special shapes first and treats the rest as a straight line between the end points. A
// clothoid becomes a Spiral only along an axis; without a station it falls through to Line.
void LxmlLineWriterC::WriteSegment(const GMP::SegmentC& segment, const StationT& station)
{
    if (const auto* arc = dynamic_cast<const GMP::CircularArcC*>(&segment)) {
        WriteTagCurve(*arc, station);
        return;
    }
    if (const auto* curve = dynamic_cast<const GMP::MultipointCurveC*>(&segment)) {
        WriteTagIrregularLine(*curve, station);
        return;
    }
    if (station && segment.GetGeometryType() == GMP::GeometryBaseC::GT_Clothoid) {
        WriteTagSpiral(static_cast<const GMP::TransitionCurveC&>(segment), station);
        return;
    }
    Start("Line", station);
    WriteTagPoint("Start", *segment.GetFromPoint());
    WriteTagPoint("End", *segment.GetToPoint());
    m_xml.End();
}

void LxmlLineWriterC::WriteTagCurve(const GMP::CircularArcC& arc, const StationT& station)
{
    Start("Curve", station);
    m_xml.Add("length", FormatValue(arc.GetLength(), VK_Length)).Add("rot", arc.IsClockwise() ? "cw" : "ccw");
    if (station) {
        // The sign of the radius is dropped because rot already tells the direction of turn.
        m_xml.Add("crvType", "arc").Add("radius", FormatValue(std::abs(arc.GetRadius()), VK_Radius));
    }
    WriteTagPoint("Start", *arc.GetFromPoint());
    m_xml.Start("Center").End(FormatPoint(arc.GetCenter(), false));
    WriteTagPoint("End", *arc.GetToPoint());
    // Start, centre and end do not tell which point defined the arc, so a middle point is kept as
    // a reference in a feature of its own, provided that it is found in the job database.
    if (HasFeatures() && arc.GetDefinition() == GMP::CircularArcC::AD_Middle) {
        const auto middle =
            ODM::DbTechnicalPointExtentC(m_model.GetJobDataBase()).Find(arc.GetDefinitionPoint().GetVertexId());
        if (!middle.IsNull()) {
            WriteFeature("mid");
            WritePropertyString("pntRef", m_model.GetPoint(middle).m_strReference);
            m_xml.End();
        }
    }
    m_xml.End();
}

void LxmlLineWriterC::WriteTagSpiral(const GMP::TransitionCurveC& spiral, const StationT& station)
{
    GMP::Point3DC intersection;
    // Tested before Start to keep the nesting whole. The caller still adds the length of the
    // spiral, so later stations are not affected.
    if (!spiral.GetIntersectionPoint(intersection)) {
        return;
    }
    Start("Spiral", station);
    m_xml.Add("desc", "")
        .Add("length", FormatValue(spiral.GetLength(), VK_Length))
        .Add("radiusStart", FormatValue(spiral.GetStartRadius(), VK_Radius))
        .Add("radiusEnd", FormatValue(spiral.GetEndRadius(), VK_Radius))
        .Add("rot", spiral.IsClockwise() ? "cw" : "ccw")
        .Add("spiType", "clothoid");
    WriteTagPoint("Start", *spiral.GetFromPoint());
    m_xml.Start("PI").End(FormatPoint(intersection, true));
    WriteTagPoint("End", *spiral.GetToPoint());
    m_xml.End();
}

void LxmlLineWriterC::WriteTagIrregularLine(const GMP::MultipointCurveC& curve, const StationT& station)
{
    const bool withHeights = !station && GetConfig().elevations;
    std::string points;
    // Takes two vertices more than GetPointCount returns: a count of 3 gives five entries, with
    // indices 0 to 4.
    for (unsigned i = 0; i < curve.GetPointCount() + 2; ++i) {
        GMP::Point3DC vertex = curve.GetVertex(i);
        // FormatPoint leaves out a NaN height, and a pair among the triples would shift the
        // meaning of all numbers after it.
        if (withHeights && GMP::IsNAN(vertex.GetZ())) {
            vertex.SetZ(0.0);  // the list knows no gaps
        }
        points += FormatPoint(vertex, withHeights) + ' ';
    }
    Start("IrregularLine", station);
    WriteTagPoint("Start", *curve.GetFromPoint());
    WriteTagPoint("End", *curve.GetToPoint());
    m_xml.Start(withHeights ? "PntList3D" : "PntList2D").End(points);
    m_xml.End();
}

// The coordinates are written in any case; pntRef is added only if the vertex id leads to a point
// in the job database.
void LxmlLineWriterC::WriteTagPoint(const char* element, const GMP::Point3DC& point)
{
    m_xml.Start(element);
    const auto record = ODM::DbTechnicalPointExtentC(m_model.GetJobDataBase()).Find(point.GetVertexId());
    if (!record.IsNull()) {
        m_xml.Add("pntRef", m_model.GetPoint(record).m_strReference);
    }
    m_xml.End(FormatPoint(point, true));
}

// Writes straights as PVIs without doubling shared ones. For straights from 0 to 100 and 100 to
// 200, each writes its start and the second overwrites the pending end, so the output is 0, 100
// and, at the close, 200.
void LxmlLineWriterC::WriteTagProfile(const GMP::PolycurveC& profile, double startStation)
{
    m_xml.Start("Profile");
    m_xml.Start("ProfAlign").Add("name", "");
    bool afterStraight = false;  // whose end is still to be written, unless another one shares it
    GMP::Point3DC straightEnd;
    const auto endStraight = [&] {
        if (std::exchange(afterStraight, false)) {
            WriteTagPVI(straightEnd, startStation);
        }
    };
    ForEachSegment(profile, [&](unsigned, unsigned index, const GMP::SegmentC& segment) {
        const auto* arc = dynamic_cast<const GMP::CircularArcC*>(&segment);
        const auto* curve = dynamic_cast<const GMP::MultipointCurveC*>(&segment);
        const bool isParabola = segment.GetGeometryType() == GMP::GeometryBaseC::GT_Parabola2;
        if (arc == nullptr && curve == nullptr && !isParabola) {
            // A new path need not begin where the last straight ended, so the pending end is
            // written first.
            if (index == 0) {
                endStraight();
            }
            WriteTagPVI(*segment.GetFromPoint(), startStation);
            straightEnd = *segment.GetToPoint();
            afterStraight = true;
            return;
        }
        endStraight();
        if (curve != nullptr) {
            for (unsigned i = 0; i < curve->GetPointCount() + 2; ++i) {
                WriteTagPVI(curve->GetVertex(i), startStation);
            }
            return;
        }
        GMP::Point3DC intersection;
        if (!segment.GetIntersectionPoint(intersection)) {
            return;
        }
        // Readers put the ends of a parabola half its length before and behind the intersection, along the road.
        const double length =
            isParabola ? segment.GetToPoint()->GetX() - segment.GetFromPoint()->GetX() : segment.GetLength();
        m_xml.Start(isParabola ? "ParaCurve" : "CircCurve").Add("length", FormatValue(length, VK_Length));
        if (isParabola) {
            m_xml.Add("desc", "");
        } else {
            // With neither a multipoint curve nor a parabola left, the early return above
            // guarantees that arc is not null here.
            m_xml.Add("radius", FormatValue(std::abs(arc->GetRadius()), VK_Radius));
        }
        m_xml.End(FormatValue(intersection.GetX() + startStation, VK_Length) + ' ' +
                  FormatValue(intersection.GetY(), VK_Length));
    });
    endStraight();
    m_xml.End();
    m_xml.End();
}

void LxmlLineWriterC::WriteTagPVI(const GMP::Point3DC& point, double startStation)
{
    m_xml.Start("PVI").End(FormatValue(point.GetX() + startStation, VK_Length) + ' ' +
                           FormatValue(point.GetY(), VK_Length));
}

// The internal station runs on through the jumps, so the equations must come in order along the
// axis. With back 100 and ahead 200 the sum is -100 and staInternal 100; a second one with back
// 300 and ahead 250 makes the sum -50 and staInternal 200. The shift cancels out in the sum but
// stays in ahead.
void LxmlLineWriterC::WriteTagStaEquations(const ODM::DbFeatureC& axis, double shift)
{
    double internalMinusAhead = 0.0;  // by all jumps so far
    for (const auto& equation : axis.GetStationEquations()) {
        const double ahead = static_cast<double>(equation.ahead) * STATION_UNIT + shift;
        const double back = static_cast<double>(equation.back) * STATION_UNIT + shift;
        internalMinusAhead += back - ahead;
        m_xml.Start("StaEquation")
            .Add("staAhead", FormatValue(ahead, VK_Length))
            .Add("staBack", FormatValue(back, VK_Length))
            .Add("staInternal", FormatValue(ahead + internalMinusAhead, VK_Length))
            .Add("desc", std::to_string(equation.number))
            .End();
    }
}

void LxmlLineWriterC::Start(const char* element, const StationT& station)
{
    m_xml.Start(element);
    if (station) {
        m_xml.Add("staStart", FormatValue(*station, VK_Length));
    }
}

// Writes y before x, as LandXML puts northing before easting: x 10, y 20 gives 20 first, then 10.
// The height is left out if it is not wanted, switched off or NaN, so callers may get two numbers
// or three.
std::string LxmlLineWriterC::FormatPoint(const GMP::Point3DC& point, bool withHeight) const
{
    std::string text = FormatValue(point.GetY(), VK_Length) + ' ' + FormatValue(point.GetX(), VK_Length);
    if (withHeight && GetConfig().elevations && !GMP::IsNAN(point.GetZ())) {
        text += ' ' + FormatValue(point.GetZ(), VK_Length);
    }
    return text;
}

}  // namespace EXPT
