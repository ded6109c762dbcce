/*
 * Checks what a map feed delivers for a job and how curves are turned into points. The JobFeed
 * cases build a small job in a temporary folder, read it through the first registered feed and
 * compare the objects with what was stored; one of them also changes the job step by step and
 * compares the updated list with a fresh reading. The SampleCurve cases need no job: they sample
 * geometry built in memory and check where a line breaks or how far the chords stray from the
 * curve.
 */
#include "GMP_CircularArc.h"
#include "GMP_Line.h"
#include "GMP_Polycurve.h"
#include "GMP_TransitionCurve.h"
#include "GSV_MapFeed.h"
#include "GSV_SampleCurve.h"
#include "ODM_DbAbstractPoint.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbDatabaseInfo.h"
#include "ODM_DbFeature.h"
#include "ODM_DbLayerLink.h"
#include "ODM_DbTechnicalPoint.h"
#include "SDI_Position.h"
#include "TST_TempFolder.h"

#include <gtest/gtest.h>

#include <cmath>

#include <sqlite3.h>

namespace {

TEST(JobFeed, DeliversPointsLinesAndRoadElementsOfAJob)
{
    // Declared before the job, so that the job reference is released first and the folder object
    // ends last.
    const TST::TempFolderC folder;
    const auto job = ODM::DbDatabaseC::Create(StringC(folder.GetPath().string()), ODM::DbDatabaseInfoC(L"Site"));
    SDI::PositionC position;
    position.SetCRS(SDI::CrsC(3, 1, 2));
    position.SetCoordinateClass(SDI::PositionC::CC_Control);
    // Northing comes first: 2000 is north and 1000 east, hence the easting of 1000 expected below.
    position.SetCoordinates({2000.0, 1000.0, 50.0});
    const auto point =
        ODM::DbTechnicalPointC::Create(job.get(), ODM::DbAbstractPointC::Create(job.get(), L"P1"), position);
    // Nothing to draw without plan coordinates.
    SDI::PositionC heightOnly;
    heightOnly.SetHeight(12.0, SDI::CrsC::HK_Orthometric);
    ODM::DbTechnicalPointC::Create(job.get(), ODM::DbAbstractPointC::Create(job.get(), L"H1"), heightOnly);

    // A levelled station stands at northing 0 whatever the job's coordinates are.
    position.SetCoordinateClass(SDI::PositionC::CC_Adjusted);
    position.SetCoordinates({0.0, 35.0, 50.0});
    ODM::DbTechnicalPointC::Create(job.get(), ODM::DbAbstractPointC::Create(job.get(), L"S1"), position)
        ->SetStatus(2, 0);

    // Stores a feature with a single straight segment, hence the two points expected of the kerb.
    // The RefCountPtrC takes over the raw pointer, so nothing here deletes it.
    const auto makeLine = [&job](const wchar_t* name) {
        GMP::LineC segment;
        segment.Create(GMP::Point3DC(0, 0, 0), GMP::Point3DC(10, 0, 1));
        auto* line = new GMP::Polyline2DC;
        line->AddSegment(segment);
        return ODM::DbFeatureC::Create(job.get(), name, GMP::RefCountPtrC<GMP::GeometryBaseC>(line));
    };
    const auto line = makeLine(L"Kerb");
    const auto edge = makeLine(L"Edge");
    const auto layer = ODM::DbFeatureC::Create(job.get(), L"Surface", {});
    // Edge and kerb have the same geometry; only this link makes the edge a road element that
    // carries the layer's id. The layer has no geometry and is not delivered itself.
    ODM::DbLayerLinkC::Create(layer, edge);
    // The same geometry again, but with a chainage it is not expected in the list.
    makeLine(L"Profile of a tunnel")->SetChainage(100.0);

    std::vector<GSV::MapObjectC> objects;
    GSV::MapFeedI* feed = GSV::MapFeedI::GetFeeds().front();
    feed->GetObjects(job.get(), objects);
    // Of three points and four features only P1, the kerb and the edge remain. The test stops here
    // on any other count, because the indexes below need three objects.
    ASSERT_EQ(objects.size(), 3U);
    EXPECT_EQ(objects[0].key, (GSV::ObjectKeyC{job.get(), GSV::OT_Point, point->GetUniqueId()}));
    EXPECT_EQ(objects[0].name, StringC(L"P1"));
    EXPECT_EQ(objects[0].points[0].GetEasting(), 1000.0);
    EXPECT_EQ(objects[1].key, (GSV::ObjectKeyC{job.get(), GSV::OT_Line, line->GetUniqueId()}));
    EXPECT_EQ(objects[1].points.size(), 2U);
    EXPECT_EQ(objects[2].key.type, GSV::OT_RoadElement);
    EXPECT_EQ(objects[2].layers, std::vector<unsigned>{layer->GetUniqueId()});

    // Only a difference is checked, so a change may count the revision up by more than one.
    const unsigned revision = feed->GetRevision(job.get());
    makeLine(L"Next");
    EXPECT_NE(feed->GetRevision(job.get()), revision);
}

/// What a map has read and kept up to date is what it would read anew.
TEST(JobFeed, FollowsEveryChangeOfAJob)
{
    const TST::TempFolderC folder;
    const auto job = ODM::DbDatabaseC::Create(StringC(folder.GetPath().string()), ODM::DbDatabaseInfoC(L"Site"));
    const auto makePosition = [](double north, double east) {
        SDI::PositionC position;
        position.SetCRS(SDI::CrsC(3, 1, 2));
        position.SetCoordinates({north, east, 50.0});
        return position;
    };
    const auto store = [&](const char* id, double north) {
        return ODM::DbTechnicalPointC::Create(job.get(), ODM::DbAbstractPointC::Create(job.get(), id),
                                              makePosition(north, 1000.0));
    };
    const auto makeLine = [&](const char* name, double length) {
        auto* line = new GMP::Polyline2DC;
        line->AddSegment(GMP::LineC({0, 0, 0}, {length, 0, 0}));
        return ODM::DbFeatureC::Create(job.get(), name, GMP::RefCountPtrC<GMP::GeometryBaseC>(line));
    };
    GSV::MapFeedI* feed = GSV::MapFeedI::GetFeeds().front();
    // Turns objects into texts that can be compared, in the order delivered. Layers count only by
    // their number, and heights are left out. The stream writes six significant digits: 2000.001
    // would read 2000, so a step has to move a point by more than that to be noticed.
    const auto describe = [](const std::vector<GSV::MapObjectC>& objects) {
        std::vector<std::string> texts;  // the order decides about names without room, and about taps
        for (const auto& object : objects) {
            std::ostringstream text;
            text << object.key.type << ' ' << object.key.id << ' ' << object.name << ' ' << object.layers.size();
            for (const GSV::CoordPntC& point : object.points) {
                text << ' ' << point.GetEasting() << ' ' << point.GetNorthing();
            }
            texts.push_back(text.str());
        }
        return texts;
    };
    const auto first = store("A", 2000.0);
    const auto second = store("B", 2010.0);
    const auto kerb = makeLine("Kerb", 10.0);
    const auto layer = ODM::DbFeatureC::Create(job.get(), "Surface", {});
    std::vector<GSV::MapObjectC> kept;
    feed->GetObjects(job.get(), kept);

    // Lives outside the steps because one step sets it and the next one deletes the link through
    // it.
    ODM::DbLayerLinkRefC link;
    // The order matters: the steps run on the same job and build on each other, as when a point is
    // hidden and then shown again.
    const std::pair<const char*, std::function<void()>> steps[] = {
        {"nothing", [] {}},
        {"a new point", [&] { store("C", 2020.0); }},
        {"moved", [&] { first->SetPosition(makePosition(2001.0, 999.0)); }},
        {"another name", [&] { second->GetAbstractPoint()->SetName("B2"); }},
        {"hidden", [&] { first->SetStatus(ODM::DbTechnicalPointC::TS_LogDeleted, 0); }},
        {"shown again", [&] { first->SetStatus(0, ODM::DbTechnicalPointC::TS_LogDeleted); }},
        {"deleted", [&] { second->Delete(); }},
        {"a new line", [&] { makeLine("Edge", 5.0); }},
        {"a line becomes an edge", [&] { link = ODM::DbLayerLinkC::Create(layer, kerb); }},
        {"and a line again", [&] { link->Delete(); }},
    };
    for (const auto& [name, change] : steps) {
        SCOPED_TRACE(name);
        // Has to be read before the change, since Update is told from which revision the kept list
        // must catch up.
        const unsigned revision = feed->GetRevision(job.get());
        change();
        // True is expected even for the step that changes nothing, so it does not mean that
        // something changed. The kept list is never read anew between steps; an error in one step
        // can therefore show up in later ones too.
        EXPECT_TRUE(feed->Update(job.get(), revision, kept));
        std::vector<GSV::MapObjectC> anew;
        feed->GetObjects(job.get(), anew);
        EXPECT_EQ(describe(kept), describe(anew));
    }
}

TEST(JobFeed, ADamagedLineHidesNothingElse)
{
    const TST::TempFolderC folder;
    const auto job = ODM::DbDatabaseC::Create(StringC(folder.GetPath().string()), ODM::DbDatabaseInfoC(L"Site"));
    // Both lines get the same geometry, so only the damage can make a difference between them.
    for (const char* name : {"Damaged", "Sound"}) {
        auto* line = new GMP::Polyline2DC;
        line->AddSegment(GMP::LineC({0, 0, 0}, {10, 0, 0}));
        ODM::DbFeatureC::Create(job.get(), name, GMP::RefCountPtrC<GMP::GeometryBaseC>(line));
    }
    sqlite3* file = nullptr;
    ASSERT_EQ(sqlite3_open(job->GetPath().ToUtf8().c_str(), &file), SQLITE_OK);
    // Writes past the job object, through a connection of its own. SQLite also reports success
    // when no row matches; the count of one object below would then fail, as both lines would
    // still be readable.
    ASSERT_EQ(sqlite3_exec(file, "UPDATE object SET data = x'0102' WHERE name = 'Damaged'", nullptr, nullptr, nullptr),
              SQLITE_OK);
    sqlite3_close(file);

    std::vector<GSV::MapObjectC> objects;
    GSV::MapFeedI::GetFeeds().front()->GetObjects(job.get(), objects);
    ASSERT_EQ(objects.size(), 1U);
    EXPECT_EQ(objects[0].name, StringC("Sound"));
}

TEST(SampleCurve, LeavesAGapBetweenPartsThatDontTouch)
{
    GMP::Polyline3DC line;
    line.AddSegment(GMP::LineC({0, 0, 0}, {10, 0, 0}));
    line.AddSegment(GMP::LineC({10.0004, 0, 0}, {20, 0, 0}));
    line.AddSegment(GMP::LineC({25, 0, 0}, {30, 0, 0}));
    std::string places;
    for (const GSV::CoordPntC& point : GSV::SampleCurve(line)) {
        // An empty point marks a gap. The second part starts 0.4 mm after the first ends, so both
        // ends are listed as 10 without a gap; the 5 m from 20 to 25 give the dash.
        places += point.IsEmpty() ? "- " : std::to_string(std::lround(point.GetEasting())) + " ";
    }
    EXPECT_EQ(places, "0 10 10 20 - 25 30 ");
}

TEST(SampleCurve, StaysWithinACentimetreOfAnArc)
{
    constexpr double radius = 300.0;
    GMP::CircularArcC arc;
    ASSERT_EQ(arc.Create(GMP::Point3DC(radius, 0, 0), GMP::Point3DC(0, radius, 30), GMP::Point3DC(0, 0, 0), false), 0);
    const GSV::CoordPntVecT points = GSV::SampleCurve(arc);
    // The middle of a chord is where it lies furthest inside the arc, so checking the middles is
    // enough.
    for (std::size_t i = 1; i < points.size(); ++i) {
        const double east = (points[i].GetEasting() + points[i - 1].GetEasting()) / 2.0;
        const double north = (points[i].GetNorthing() + points[i - 1].GetNorthing()) / 2.0;
        EXPECT_NEAR(std::hypot(east, north), radius, 0.01);
    }
    // Keeps the sampling from being needlessly fine. With points on the arc, a chord of about 4.9
    // m strays by 0.01 m at this radius, so the quarter circle of 471 m needs 97 chords, or 98
    // points.
    EXPECT_LT(points.size(), 100U);
    // The height climbs evenly from 0 to 30. With an even number of points none lies exactly
    // halfway, hence the wide tolerance.
    EXPECT_NEAR(points[points.size() / 2].GetHeight(), 15.0, 1.0);
}

TEST(SampleCurve, FollowsAClothoidWhereItIsSharpest)
{
    GMP::TransitionCurveC clothoid;
    // The end point fits a curve that starts straight and reaches a radius of 20 after a length of
    // 60, turning by 60 / (2 * 20) = 1.5 rad. At that end a chord may be only about 1.26 long to
    // stay within 0.01.
    ASSERT_EQ(clothoid.Create({0, 0, 0}, {47.835431840274, 25.510510577249, 0}, GMP::UNDEFINED, 20, 60, false), 0);
    const GSV::CoordPntVecT points = GSV::SampleCurve(clothoid);
    for (std::size_t i = 1; i < points.size(); ++i) {
        const GMP::Point3DC middle((points[i].GetEasting() + points[i - 1].GetEasting()) / 2.0,
                                   (points[i].GetNorthing() + points[i - 1].GetNorthing()) / 2.0, 0.0);
        GMP::Point3DC foot;
        double along = 0.0;
        // Starts outside the tolerance, so that a projection which leaves it unset fails the
        // check.
        double offset = 1.0;
        clothoid.ProjectPoint(middle, GMP::CurveC::eProjAlongCurve, foot, GMP::CurveC::eExtendNone, along, offset);
        EXPECT_NEAR(offset, 0.0, 0.01);
    }
    EXPECT_LT(points.size(), 100U);
}

}  // namespace
