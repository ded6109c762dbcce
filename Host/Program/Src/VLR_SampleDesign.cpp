/*
 * Fills two sample jobs; MakeJob calls FillDesign and FillUtm between the beginning and the commit
 * of a transaction. FillDesign writes the planned state of the sample site: points from a table,
 * columns and tracks by arithmetic, lines and arcs as features, then a valve with attributes. Its
 * pictures come last, for they are attached to a point and a feature found by name. FillUtm stands
 * apart and builds a coordinate system in UTM zone 32 with three points.
 */
#include "VLR_SampleDesign.h"

#include "API_File.h"
#include "CVT_Projection.h"
#include "GMAT_Constants.h"
#include "GMAT_DateTime.h"
#include "GMP_CircularArc.h"
#include "GMP_Line.h"
#include "GMP_Polycurve.h"
#include "ODM_DbCodeAttributeDescriptor.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbEllipsoid.h"
#include "ODM_DbFeature.h"
#include "ODM_DbImgImage.h"
#include "ODM_DbImgImageInstance.h"
#include "ODM_DbJob.h"
#include "ODM_DbProjection.h"
#include "ODM_DbTransformationSet.h"
#include "SDI_ImgImage.h"
#include "VLR_SampleScans.h"
#include "VLR_SampleSite.h"

#include <filesystem>
#include <string>
#include <vector>

namespace VLR {
namespace {

using LineT = GMP::RefCountPtrC<GMP::Polyline3DC>;

// The control points and the building are those of the sample job, and the prisms of the simulated site stand on them.
constexpr SitePointT points[] = {
    {"S1", 1000.000, 1000.000, 100.000, "STATION"},
    {"S2", 1055.250, 990.120, 100.840, "TARGET"},
    {"T1", 1040.000, 1012.000, 101.200, "TARGET"},
    {"T2", 985.000, 1051.000, 103.400, "TARGET"},
    {"T3", 962.000, 974.000, 99.100, "TARGET"},
    {"B1", 1030.000, 1020.000, 100.500, "CORNER"},
    {"B2", 1049.754, 1023.129, 100.500, "CORNER"},
    {"B3", 1047.407, 1037.944, 100.500, "CORNER"},
    {"B4", 1027.653, 1034.815, 100.500, "CORNER"},
    // Between the columns.
    {"D1", 1015.150, 1019.150, 99.950, "DRAIN"},
    {"D2", 1021.150, 1019.150, 99.930, "DRAIN"},
    // The underside of the roof, over the columns.
    {"P1", 1012.000, 1016.000, 104.000, "ROOF"},
    {"P2", 1024.300, 1016.000, 104.000, "ROOF"},
    {"P3", 1018.000, 1022.300, 104.000, "ROOF"},
    {"HP1", 1020.000, 1010.000, 100.200, "HIDDEN"},
    {"HP2", 1024.500, 1007.250, 99.850, "HIDDEN"},
    {"BM1", 1000.000, 1040.000, 101.250, "BENCH MARK"},
    {"BM2", 1000.000, 1290.000, 104.492, "BENCH MARK"},
};

/// Six centres in a grid of 6 m; each column is 0.3 m wide and 4 m high.
void AddColumns(ODM::DbDatabaseC* job)
{
    for (int i = 0; i < 6; ++i) {
        const std::string id = "C" + std::to_string(i + 1);
        // i % 3 counts eastwards and i / 3 northwards: for C5 i is 4, which gives 1018.15 /
        // 1022.15. The 0.15 is half a column, so the outer corner of C1 is at 1012 / 1016, where
        // P1 lies.
        const SitePointT column[] = {{id.c_str(), 1012.15 + 6.0 * (i % 3), 1016.15 + 6.0 * (i / 3), 100.0, "COLUMN"}};
        AddPoints(job, column);
    }
}

/// Three tracks of 100 m, a point every 5 m: 1101 to 1121, 1201 and 1301 on.
void AddTracks(ODM::DbDatabaseC* job)
{
    for (int track = 0; track < 3; ++track) {
        // Both ends count, hence 21 points for 20 gaps. The last point of the third track is 1101
        // + 200 + 20 = 1321, at 1050 / 960.
        for (int i = 0; i <= 20; ++i) {
            const std::string id = std::to_string(1101 + 100 * track + i);
            const SitePointT point[] = {{id.c_str(), 950.0 + 5.0 * i, 940.0 + 10.0 * track, 98.5, "TRACK"}};
            AddPoints(job, point);
        }
    }
}

// Joins n vertices by n - 1 straight segments; fewer than two give a line without segments. To
// close a line, the caller repeats the first vertex at the end, as for the pond.
LineT MakeLine(const std::vector<GMP::Point3DC>& vertices)
{
    LineT line(new GMP::Polyline3DC);
    for (std::size_t i = 1; i < vertices.size(); ++i) {
        line->AddSegment(GMP::LineC(vertices[i - 1], vertices[i]));
    }
    return line;
}

/// 80 m straight on, a quarter turn to the left with 25 m radius, and 57 m north past the building.
LineT MakePipeline()
{
    const GMP::Point3DC start(960.0, 978.0, 98.6), bend(1040.0, 978.0, 98.4), straight(1065.0, 1003.0, 98.3);
    GMP::CircularArcC arc;
    // The arc is centred on 1040 / 1003, 25 m from both ends, so it meets both straights without a
    // kink. The radius and the end points have to change together.
    arc.Create(bend, straight, 25.0, false);
    LineT line = MakeLine({start, bend});
    line->AddSegment(arc);
    line->AddSegment(GMP::LineC(straight, {1065.0, 1060.0, 98.2}));
    return line;
}

void AddLine(ODM::DbDatabaseC* job, const StringC& name, const LineT& line, const wchar_t* code = nullptr)
{
    const auto feature = ODM::DbFeatureC::Create(job, name, line);
    if (code != nullptr) {
        // The kind follows the geometry: the pond ends where it began and gets an area code, the
        // open fence and kerb get line codes.
        const int kind = feature->IsClosed() ? ODM::DbCodeDescriptorC::CK_Area : ODM::DbCodeDescriptorC::CK_Line;
        ODM::DbCodeInstanceC::Create(ODM::DbCodeDescriptorC::FindOrCreate(job, code, kind, false), feature);
    }
}

void AddLines(ODM::DbDatabaseC* job)
{
    AddLine(job, L"Pipeline", MakePipeline());
    // Runs through the centres of C1, C2 and C3 at their feet.
    AddLine(job, L"Outer columns", MakeLine({{1012.15, 1016.15, 100.0}, {1024.15, 1016.15, 100.0}}));
    // From BM1 to BM2 in plan: 250 m north with a rise of 3.2 m, below the bench marks themselves.
    AddLine(job, L"Street axis", MakeLine({{1000.0, 1040.0, 99.7}, {1000.0, 1290.0, 102.9}}));

    AddLine(job, L"Fence", MakeLine({{950.0, 1060.0, 100.2}, {990.0, 1064.0, 100.3}, {1020.0, 1062.0, 100.4}}),
            L"FENCE");
    GMP::CircularArcC round;
    round.Create({1010.0, 990.0, 99.9}, {1016.0, 996.0, 99.9}, 6.0, false);
    LineT kerb = MakeLine({{1004.0, 990.0, 99.9}, {1010.0, 990.0, 99.9}});
    kerb->AddSegment(round);
    AddLine(job, L"Kerb", kerb, L"KERB");
    AddLine(job, L"Pond",
            MakeLine({{970.0, 1010.0, 98.9},
                      {982.0, 1010.0, 98.9},
                      {982.0, 1018.0, 98.9},
                      {970.0, 1018.0, 98.9},
                      {970.0, 1010.0, 98.9}}),
            L"POND");
}

/// A point whose attributes have umlauts and more digits than a whole number holds, and one without a code.
void AddValve(ODM::DbDatabaseC* job)
{
    const auto valve = GetCode(job, L"VALVE");
    const auto maker = ODM::DbCodeAttributeDescriptorC::Create(valve, L"Maker", API::VT_WString);
    // Kept as text, for 123456789012345 is beyond the 2147483647 of a 32-bit integer.
    const auto number = ODM::DbCodeAttributeDescriptorC::Create(valve, L"Serial number", API::VT_WString);
    // V1 gets no code here, as its code instance is created below to carry the attribute values;
    // X1 stays without one.
    const SitePointT place[] = {{"V1", 1063.0, 1010.0, 99.9, nullptr}, {"X1", 1003.0, 985.0, 99.8, nullptr}};
    AddPoints(job, place);
    const auto code = ODM::DbCodeInstanceC::Create(valve, ODM::DbTechnicalPointC::Find(job, L"V1"));
    code->CreateAttributeInstance(maker, L"M\u00fcller & S\u00f6hne");
    code->CreateAttributeInstance(number, L"123456789012345");
}

// Copies a picture from the resources into the job's folder and links it with its owner. If the
// copy fails, for instance because the source is missing, no picture record is made and the rest
// of the job is filled as usual.
void AddPicture(ODM::DbDatabaseC* job, const char* name, const ODM::DbObjectC& owner)
{
    const std::string file = std::string(name) + ".jpg";
    const auto folder = job->GetJobFolder() / "Images";
    std::filesystem::create_directories(folder);
    std::error_code missing;
    if (!std::filesystem::copy_file(API::GetResourceFolder() / "resources/program/sample-pictures" / file,
                                    folder / file, missing)) {
        return;
    }
    SDI::ImgImageC picture;
    picture.SetName(name);
    picture.SetExtension("jpg");
    // The size is stated, not read from the file, so a sample picture of another size needs other
    // numbers here.
    picture.SetWidth(320);
    picture.SetHeight(240);
    picture.SetTimeStamp(GMAT::Now());
    ODM::DbImgImageInstanceC::Create(ODM::DbImgImageC::Create(job, picture), owner);
}

}  // namespace

void FillDesign(ODM::DbDatabaseC* job)
{
    job->GetJob()->SetComment(L"What is to stand on the sample site");
    AddSiteGrid(job);
    AddPoints(job, points);
    AddColumns(job);
    AddTracks(job);
    AddLines(job);
    AddValve(job);
    AddDesignedFront(job);
    AddPicture(job, "Valve", ODM::DbTechnicalPointC::Find(job, L"V1"));
    AddPicture(job, "Fence", ODM::DbFeatureC::Find(job, L"Fence"));
}

void FillUtm(ODM::DbDatabaseC* job)
{
    job->GetJob()->SetComment(L"Points with coordinates of a national grid");
    const auto ellipsoid = ODM::DbEllipsoidC::Create(job, L"WGS84");
    ellipsoid->SetSemiMajorAxis(6378137.0);
    ellipsoid->SetFlattening(1.0 / 298.257223563);
    CVT::ProjectionC grid;
    grid.name = L"UTM 32";
    grid.kind = CVT::ProjectionC::PK_Utm;
    grid.falseE = 500000.0;
    // Angles are in radians. Zone 32 has its central meridian at 32 * 6 - 183 = 9 degrees east.
    // The meridian has the false easting of 500000 m, so U1 with 537740 lies 37740 m east of it on
    // the grid.
    grid.lambda0 = 9.0 * GMAT::PI / 180.0;
    grid.scale0 = 0.9996;
    grid.zoneWidth = 6.0 * GMAT::PI / 180.0;
    grid.zoneNumber = 32;
    const auto projection = ODM::DbProjectionC::Create(job, grid.name);
    projection->SetProjection(grid);
    // The system refers to the ellipsoid and the projection, so both are stored first.
    const auto system = ODM::DbTransformationSetC::Create(job, grid.name);
    system->SetKind(1);
    system->SetEllipsoid(ellipsoid);
    system->SetProjection(projection);
    job->GetJob()->SetCoordinateSystem(system);

    constexpr SitePointT known[] = {{"U1", 537740.0, 5249850.0, 412.0, "TARGET"},
                                    {"U2", 537790.0, 5249870.0, 413.5, "TARGET"},
                                    {"U3", 537760.0, 5249910.0, 415.2, "TARGET"}};
    AddPoints(job, known);
}

}  // namespace VLR
