/*
 * Makes point clouds for the sample jobs by computing where a scanner would have hit and adding
 * errors of known size. The front, the pipe and the pit come from formulas or a terrain model
 * built in the program; the road and the tunnel are measured against designs read from their own
 * jobs, which have to be filled before. Every cloud passes through one function that writes the
 * data file and then the record in the job. The noise comes from a fixed seed, so it is the same
 * in each run.
 */
#include "VLR_SampleScans.h"

#include "GMAT_Constants.h"
#include "GMAT_DateTime.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbScan.h"
#include "RCL_DesignCheck.h"
#include "RCL_Loader.h"
#include "SDI_Scan.h"
#include "SIO_SdbReader.h"
#include "VLR_SampleTerrain.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <random>

namespace VLR {
namespace {

using PointsT = std::vector<SIO::SdbPointC>;

// In metres; also the width at which ScanTunnel ends its search.
constexpr double NOISE = 0.001;

SIO::SdbPointC MakePoint(double east, double north, double height)
{
    return {east, north, height, 32768, {190, 185, 175}};
}

/// Height of a smooth hill with its top at 0.
double Hill(double distance, double width)
{
    return std::exp(-distance * distance / (width * width));
}

// The name serves the record, its data file entry and, with ".sdb", the file on disk. The record
// comes last, so a failed write leaves the job without a scan; a folder that cannot be made throws
// instead.
void AddScan(ODM::DbDatabaseC* job, const char* name, const PointsT& points)
{
    const auto folder = job->GetJobFolder() / "Scans";
    std::filesystem::create_directories(folder);
    SIO::SdbWriterC file;
    if (file.Create(StringC((folder / (std::string(name) + ".sdb")).string())) != 0 ||
        file.WritePoints(points.data(), static_cast<unsigned>(points.size())) != 0) {
        return;  // no room for samples
    }
    SDI::ScanC scan;
    scan.SetName(name);
    scan.SetScanDataFileName(name);
    scan.SetTimeStamp(GMAT::Now());
    scan.SetPointCount(static_cast<unsigned>(points.size()));
    scan.SetState(SDI::ScanC::SS_Measured);
    ODM::DbScanC::Create(job, scan);
}

/// 60 m of the road surface, up to 25 mm too high or too low.
PointsT ScanRoad(const RCL::LayerC& layer)
{
    constexpr double step = 0.25;
    PointsT points;
    const RCL::DesignCheckC check(layer);
    const auto centreline = layer.GetCentreline();
    // The step is a power of two, so the sums are exact and both ends are reached: 241 sections of
    // up to 27 points.
    for (double distance = 320.0; distance <= 380.0; distance += step) {
        for (double offset = -3.25; offset <= 3.25; offset += step) {
            const auto place = centreline->ComputePoint(distance, offset);
            const GMP::Point3DC point = place->GetPoint();
            // Only the plan position is taken from the centreline; the height is the design's plus
            // the error, and where the design has none the point is left out.
            const RCL::DoubleC design = check.Check(point).m_designPoint.GetZ();
            if (design.IsValid()) {
                const double error = 0.025 * std::sin(distance / 6.0) * std::cos(offset / 2.0);
                points.push_back(MakePoint(point.GetX(), point.GetY(), design.GetDbl() + error));
            }
        }
    }
    return points;
}

/// 20 m of the tunnel, blasted up to 15 cm too wide and, where the rock was hard, 5 cm too narrow.
PointsT ScanTunnel(const RCL::LayerC& layer)
{
    constexpr double inside = 2.0;  // above the axis
    PointsT points;
    const RCL::DesignCheckC check(layer);
    const auto centreline = layer.GetCentreline();
    for (double distance = 100.0; distance <= 120.0; distance += 0.5) {
        for (int degree = 0; degree < 360; degree += 3) {
            const double angle = degree * GMAT::PI / 180.0;
            // Between 0.05 - 0.1 = -0.05, too narrow, and 0.05 + 0.1 = 0.15, too wide.
            const double target = 0.05 + 0.1 * std::sin(distance / 3.0 + angle * 2.0);
            const auto getPoint = [&](double radius) {
                return centreline->ComputePoint(distance, radius * std::cos(angle), inside + radius * std::sin(angle))
                    ->GetPoint();
            };
            // The deviation has to grow outwards along the ray, with the wall between 0 and 20 m.
            // Halving 20 m 15 times leaves 0.6 mm, which is below the limit of 1 mm.
            double near = 0.0;
            double far = 20.0;
            while (far - near > NOISE) {
                const double middle = (near + far) / 2.0;
                (check.Check(getPoint(middle)).m_deviation < target ? near : far) = middle;
            }
            const GMP::Point3DC point = getPoint(near);
            points.push_back(MakePoint(point.GetX(), point.GetY(), point.GetZ()));
        }
    }
    return points;
}

/// A pipe of 0.8 m diameter from point T1 to S2, with a dent of 15 mm on top.
PointsT ScanPipe()
{
    constexpr double fromEast = 1040.0, fromNorth = 1012.0, fromHeight = 101.2;
    constexpr double toEast = 1055.25, toNorth = 990.12, toHeight = 100.84;
    constexpr double radius = 0.4;
    const double length = std::hypot(toEast - fromEast, toNorth - fromNorth, toHeight - fromHeight);
    const double plan = std::hypot(toEast - fromEast, toNorth - fromNorth);
    // Divided by the slope length, east and north fall short of a unit vector in plan, and length
    // / plan in the sums below makes up for it. The pipe must not be vertical, or plan would be 0.
    const double east = (toEast - fromEast) / length, north = (toNorth - fromNorth) / length;
    const double rise = (toHeight - fromHeight) / length;
    PointsT points;
    for (double along = 0.0; along <= length; along += 0.1) {
        for (int degree = 0; degree < 360; degree += 6) {
            const double angle = degree * GMAT::PI / 180.0;
            // Deepest at 12 m along, on top, where the radius is 0.4 - 0.015 = 0.385; the max
            // keeps the lower half round.
            const double dent = 0.015 * Hill(along - 12.0, 1.0) * std::max(0.0, std::sin(angle));
            const double aside = (radius - dent) * std::cos(angle), up = (radius - dent) * std::sin(angle);
            // Aside is level; up stands on the axis.
            points.push_back(
                MakePoint(fromEast + along * east + aside * north * length / plan - up * rise * east * length / plan,
                          fromNorth + along * north - aside * east * length / plan - up * rise * north * length / plan,
                          fromHeight + along * rise + up * plan / length));
        }
    }
    return points;
}

/// The south front of the building: flat as designed, or with a bulge, a dent and the noise of a scanner.
PointsT MakeFront(double step, bool isAsBuilt)
{
    constexpr double east = 1030.0, north = 1020.0, height = 100.5;  // corner B1
    // A unit vector, so x counts metres along the wall; turned by a right angle to (0.156, -0.988)
    // it gives the way out of the wall, roughly south.
    constexpr double alongEast = 0.98768834, alongNorth = 0.15643447;
    constexpr double length = 20.0, wallHeight = 6.0;
    std::mt19937 random(1);
    const auto noise = [&random] { return NOISE * (2.0 * random() / std::mt19937::max() - 1.0); };
    PointsT points;
    for (double x = 0.0; x <= length; x += step) {
        for (double y = 0.0; y <= wallHeight; y += step) {
            const double out = isAsBuilt ? 0.03 * Hill(std::hypot(x - 6.0, y - 3.0), 1.5) -
                                               0.02 * Hill(std::hypot(x - 14.0, y - 2.0), 1.0) + noise()
                                         : 0.0;
            points.push_back(MakePoint(east + x * alongEast + out * alongNorth,
                                       north + x * alongNorth - out * alongEast, height + y));
        }
    }
    return points;
}

}  // namespace

PointsT MakeFrontScan()
{
    return MakeFront(0.05, true);
}

void AddDesignedFront(ODM::DbDatabaseC* job)
{
    AddScan(job, "Front", MakeFront(0.1, false));
}

void AddExcavationScan(ODM::DbDatabaseC* job)
{
    constexpr double step = 0.2;
    const GMP::TerrainModelC design = MakeExcavation();
    PointsT points;
    // From rim to rim: 1077 + 130 * 0.2 = 1103 and 997 + 90 * 0.2 = 1015 are the outer corners of
    // the pit.
    for (int column = 0; column <= 130; ++column) {
        for (int row = 0; row <= 90; ++row) {
            const double east = 1077.0 + column * step, north = 997.0 + row * step;
            // On the floor at 97 this gives 97.03 at the first spot and 96.96 at the second.
            const double error = 0.03 * Hill(std::hypot(east - 1086.0, north - 1006.0), 1.5) -
                                 0.04 * Hill(std::hypot(east - 1095.0, north - 1005.0), 1.0);
            double height = 0.0;
            if (design.GetHeight(east, north, height)) {
                points.push_back(MakePoint(east, north, height + error));
            }
        }
    }
    AddScan(job, "Pit", points);
}

void AddSampleScans(ODM::DbDatabaseC* job, const std::filesystem::path& jobsFolder)
{
    AddScan(job, "Front", MakeFrontScan());
    AddScan(job, "Pipe", ScanPipe());
    // Opens the design's job and measures against the first layer in it; a job without a layer
    // gives no scan and no message.
    const auto addScan = [&](const char* design, const char* name, auto measure) {
        const auto source = ODM::DbDatabaseC::Open(StringC(jobsFolder.string()), ODM::DbDatabaseInfoC{StringC(design)});
        RCL::CollectionC<GMP::RefCountPtrC<RCL::LayerC>> layers;
        RCL::LoaderC().LoadLayers(source.get(), "", layers, true);
        GMP::RefCountPtrC<RCL::LayerC> layer;
        if (layers.GetItem(0, layer)) {
            AddScan(job, name, measure(*layer));
        }
    };
    addScan(ROAD_JOB, "Road", ScanRoad);
    addScan(TUNNEL_JOB, "Tunnel", ScanTunnel);
}

}  // namespace VLR
