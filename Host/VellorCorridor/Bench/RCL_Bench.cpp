// Times on 900,000 scan points over a layer of 30 lines with 1,000 vertices each; run by hand, in a release build.

#include "ODM_DbDatabase.h"
#include "RCL_DesignCheck.h"
#include "RCL_Loader.h"
#include "RCL_SampleDesign.h"
#include "RCL_Section.h"
#include "RCL_TestDesign.h"
#include "TST_TempFolder.h"

#include <chrono>
#include <cmath>
#include <cstdio>
#include <ctime>

namespace {

using namespace RCL;

/// A winding road of 2 km as polylines.
GMP::RefCountPtrC<LayerC> MakeLayer()
{
    constexpr int lines = 30;
    constexpr int vertices = 1000;
    GMP::RefCountPtrC<LayerC> layer(new LayerC);
    for (int line = 0; line < lines; ++line) {
        // Runs from -15 to 14 in steps of 1 m, negative on the left, so the lines are added from
        // left to right.
        const double offset = line - lines / 2;
        std::vector<GMP::Point3DC> points;
        double x = 600000, y = 5200000;
        for (int i = 0; i < vertices; ++i) {
            // Swings between -0.8 and 0.8 radians, so the road bends both ways but never turns
            // back on itself.
            const double direction = 0.8 * std::sin(i / 150.0);
            // Moves the vertex to the right of travel: with direction 0 the road runs along x, and
            // an offset of 5 lowers y by 5. The height climbs 4 cm a vertex and falls 2 % to both
            // sides of the centreline.
            points.emplace_back(x + offset * std::sin(direction), y - offset * std::cos(direction),
                                400 + i * 0.04 - 0.02 * std::abs(offset));
            x += 2.0 * std::cos(direction);
            y += 2.0 * std::sin(direction);
        }
        // Numbered from 1, since 0 means no centreline to the layer.
        layer->AddStringline(MakeLine(points, static_cast<unsigned>(line) + 1));
    }
    layer->SetCentrelineId(lines / 2 + 1);
    return layer;
}

/// Sweeps from one side of the road to the other, as a scanner does.
std::vector<GMP::Point3DC> MakeCloud(const StringlineC& centreline)
{
    constexpr int sweeps = 3000;
    // Together with the start at 1.0 below, this keeps the sweeps at least 1 m away from both ends
    // of the centreline.
    const double step = (centreline.GetLength() - 2.0) / sweeps;
    constexpr int pointsInSweep = 300;
    std::vector<GMP::Point3DC> cloud;
    for (int sweep = 0; sweep < sweeps; ++sweep) {
        for (int i = 0; i < pointsInSweep; ++i) {
            // From -13.5 to 13.41 m, which on the winding road stays between the outermost lines
            // at -15 and 14.
            const double offset = (i - pointsInSweep / 2) * 0.09;
            cloud.push_back(centreline.ComputePoint(1.0 + sweep * step, offset, 0.01 * std::sin(i))->GetPoint());
        }
    }
    return cloud;
}

/// Elapsed time, and that of this thread's core alone: others may be at work on the machine.
template <class WorkT>
void Measure(const char* name, std::size_t count, WorkT&& work)
{
    // Processor time of the calling thread alone; work handed to other threads would be missing
    // from it.
    const auto getCoreTime = [] {
        timespec time{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
    };
    const auto start = std::chrono::steady_clock::now();
    // Read inside the span of the steady clock, so the elapsed time also covers the two readings
    // of the core's clock.
    const double coreStart = getCoreTime();
    const double result = work();
    const double core = getCoreTime() - coreStart;
    const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
    // Seconds to microseconds for one item: 0.9 s for 900,000 points is 1 us each.
    const double perPoint = 1e6 / static_cast<double>(count);
    // Printing the sum keeps the work's result in use and lets runs be compared: a changed sum
    // means changed results, not just other times.
    std::printf("%-48s %7.3f us a point, %7.3f us of this core (%.2f s; check sum %.3f)\n", name,
                time.count() * perPoint, core * perPoint, time.count(), result);
}

}  // namespace

void MeasureSamples()
{
    // Declared before the job, so that it is destroyed after it.
    const TST::TempFolderC folder;
    const auto job = ODM::DbDatabaseC::Create(StringC(folder.GetPath().string()), ODM::DbDatabaseInfoC("Samples"));
    const auto measure = [&job](const char* name, const ODM::DbFeatureRefC& feature) {
        const auto layer = LoaderC().LoadLayer(job.get(), feature, "", true);
        const auto cloud = MakeCloud(*layer->GetCentreline());
        // Made outside the measured work, as are the layer and the cloud; the time is that of the
        // checks alone.
        const DesignCheckC check(*layer);
        Measure(name, cloud.size(), [&] {
            double sum = 0.0;
            for (const GMP::Point3DC& point : cloud) {
                const DoubleC deviation = check.Check(point).m_deviation;
                // One undefined deviation would make the whole sum undefined, so points without a
                // design count as 0.
                sum += deviation.IsValid() ? deviation.GetDbl() : 0.0;
            }
            return sum;
        });
    };
    measure("sample road, one core", CreateSampleRoad(job.get()));
    measure("sample tunnel, one core", CreateSampleTunnel(job.get()));
}

/// One line of 100,000 straights.
void MeasureLongLine()
{
    // One more than the number of straights. Each step below has length 1, so a vertex's index is
    // also its plan distance from the start in metres.
    constexpr int vertices = 100001;
    constexpr std::size_t count = 100000;
    std::vector<GMP::Point3DC> points;
    double x = 600000, y = 5200000;
    for (int i = 0; i < vertices; ++i) {
        points.emplace_back(x, y, 400 + i * 0.001);
        x += std::cos(0.8 * std::sin(i / 2000.0));
        y += std::sin(0.8 * std::sin(i / 2000.0));
    }
    const auto polyline = MakeOutline(points);
    GMP::RefCountPtrC<StringlineC> line;
    // Has to run first: the measurements below all use the line that is made here.
    Measure("long line, made (for each vertex)", vertices, [&] {
        line = MakeLine(polyline);
        return line->GetLength();
    });
    const auto measure = [&](const char* name, auto&& look) {
        Measure(name, count, [&] {
            double sum = 0.0;
            for (std::size_t i = 0; i < count; ++i) {
                // Jumps about so that successive lookups lie far apart. 7919 shares no factor with
                // 100,000, so each of the first 100,000 vertices comes up exactly once; i = 13
                // gives 102,947 and thus index 2947.
                sum += look(points[i * 7919 % count]);
            }
            return sum;
        });
    };
    // Handed to the foot and the crossings alike and kept between lookups, while the results are
    // collected afresh for each one.
    CollectionC<GMP::RefCountPtrC<Polyline3DInfoI>> infos;
    measure("long line, foot", [&](const GMP::Point3DC& point) {
        CollectionC<GMP::RefCountPtrC<Project3DResultC>> feet;
        // 5 m away from the vertex in plan, so that the point to be projected is off the line.
        return line->Project({point.GetX() + 3, point.GetY() - 4, 0}, infos, feet);
    });
    measure("long line, crossings", [&](const GMP::Point3DC& point) {
        CollectionC<GMP::RefCountPtrC<Intersect3DResultC>> crossings;
        GMP::LineC cut;
        // The line's direction stays within 0.8 radians of the x axis, so a cut at 1.5 meets it at
        // 0.7 radians or more and never runs along it.
        cut.Create(point, 1.5, 10.0);
        return line->Intersect(cut, infos, crossings);
    });
    measure("long line, place of a chainage and next vertex", [&](const GMP::Point3DC& point) {
        DoubleC distance;
        // The height holds the vertex's index in millimetres above 400: 400.25 belongs to index
        // 250 and asks for chainage 1250.
        line->GetDistance(1000.0 + (point.GetZ() - 400) * 1000.0, distance);
        return line->ComputePoint(distance)->GetPoint().GetZ() +
               (line->GetNearestBreakPoint(distance, true).IsValid() ? 1.0 : 0.0);
    });
}

int main()
{
    const auto layer = MakeLayer();
    const auto centreline = layer->GetCentreline();
    const auto cloud = MakeCloud(*centreline);
    const DesignCheckC check(*layer);

    Measure("design check, one core", cloud.size(), [&] {
        double sum = 0.0;
        for (const GMP::Point3DC& point : cloud) {
            sum += check.Check(point).m_deviation.GetDbl();
        }
        return sum;
    });
    // Gets the same deviation step by step with the public objects: foot on the centreline, cut
    // through all lines, nodes, edges, then the height of the edge under or over the point. Its
    // check sum can be held against that of the design check above.
    Measure("foot, all crossings, nodes and edges as objects", cloud.size(), [&] {
        double sum = 0.0;
        // One collection for each line, and the last for the projection on the centreline, so that
        // no two uses share one.
        std::vector<CollectionC<GMP::RefCountPtrC<Polyline3DInfoI>>> infos(layer->GetStringlineCount() + 1);
        SectionC section;
        for (const GMP::Point3DC& point : cloud) {
            CollectionC<GMP::RefCountPtrC<Project3DResultC>> feet;
            centreline->Project(point, infos.back(), feet);
            GMP::RefCountPtrC<Project3DResultC> foot;
            feet.GetItem(0, foot);
            GMP::LineC cut;
            // A quarter turn clockwise from the direction of travel, so distances along the cut
            // are offsets, positive to the right.
            cut.Create(foot->GetPoint(), foot->GetDirection(ALN_Horizontal).GetDbl() - M_PI / 2, 10.0);
            // The section is reused for every point; without this the nodes of the point before
            // would remain.
            section.SetEmpty();
            for (unsigned i = 0; i < layer->GetStringlineCount(); ++i) {
                const auto line = layer->GetStringline(i);
                CollectionC<GMP::RefCountPtrC<Intersect3DResultC>> crossings;
                line->Intersect(cut, infos[i], crossings);
                GMP::RefCountPtrC<Intersect3DResultC> crossing;
                crossings.GetItem(0, crossing);
                section.AddNode(new SectionNodeC(line, crossing));
            }
            if (!section.IsSortedByOffset()) {
                section.SortByOffset();
            }
            GMP::RefCountPtrC<SectionNodeC> left, right;
            section.GetNode(0, left);
            // Ends when GetNode finds no further node. Each right node becomes the next left one,
            // so 30 nodes give 29 adjoining edges.
            for (unsigned i = 1; section.GetNode(i, right); ++i) {
                section.AddEdge(new SectionEdgeC(left, right));
                left = right;
            }
            GMP::RefCountPtrC<SectionEdgeC> edge;
            section.FindEdge(foot->GetOffset(0), point.GetZ(), false, edge);
            const double offset1 = edge->GetFirstNode()->GetOffset().GetDbl();
            const double height1 = edge->GetFirstNode()->GetHeight().GetDbl();
            const double offset2 = edge->GetSecondNode()->GetOffset().GetDbl();
            const double height2 = edge->GetSecondNode()->GetHeight().GetDbl();
            // Height above the straight between the two nodes. With nodes at offsets 2 and 3 and
            // heights 399.96 and 399.94, the design at offset 2.25 is 399.955, and a point at
            // 399.96 adds 0.005.
            sum += point.GetZ() - height1 -
                   (height2 - height1) * (foot->GetOffset(0).GetDbl() - offset1) / (offset2 - offset1);
        }
        return sum;
    });
    MeasureSamples();
    MeasureLongLine();
}
