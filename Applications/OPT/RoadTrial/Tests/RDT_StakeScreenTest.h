/*
 * Puts a sample road job, a station and a rover into a simulated world, starts the application on
 * it, and gives tests of the staking screens the steps they share. Places are given as distance
 * and offset along the road; m_road turns them into coordinates, and StandAt moves the rover there
 * and lets the clock run. Tests act through scripted input and read the outcome from the JSON of
 * the map. FollowArrows closes the circle: it reads the guidance, moves the rover and looks again.
 */
#pragma once

#include "ABL_ApplicationCommandHandler.h"
#include "ABL_SystemState.h"
#include "GMP_MultipointCurve.h"
#include "GMP_TerrainModel.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_NavigationViewManager.h"
#include "ODM_DbApplication.h"
#include "ODM_DbLayerLink.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTransaction.h"
#include "RDT_Application.h"
#include "RDT_RandomRoad.h"
#include "WP_ACS_DbPointsAccessor.h"
#include "WP_ConfigContainer.h"
#include "WP_DbRoadTaskAccessor.h"
#include "WP_SetoutModel.h"

namespace RDT {

using SystemT = ABL::AppSystemInfoC;

class StakeScreenTest : public TST::ScreenTestC {
protected:
    enum PageT { PG_General, PG_Offsets, PG_Info };

    StakeScreenTest()
    {
        MakeJob("Road");
        EXPECT_TRUE(Activate("Road", SystemT::JM_RoadJob));
        RCL::CreateSampleRoad(GetJob(SystemT::JM_RoadJob), 900.0, 800.0);
        m_world.PlaceStation(1000.0, 1000.0, 430.0, 1.5);
        m_world.SetUpStation("S1");
        EXPECT_TRUE(ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Gnss));
        StandAt(250.0, 0.0);
        // Job, station, sensor and first position are in place before the application starts, so
        // it finds them all at its start.
        ScreenTestC::Start(new ApplicationC);
        GUI::ScreenC::Instance()->SetAnswerAll(true);
    }

    void StandAt(const GMP::Point3DC& point)
    {
        // Kept because FollowArrows walks on from here and ExpectStandsAt checks it; a rover
        // placed without StandAt would leave both with an old place.
        m_user = point;
        m_world.PlaceRover(point.GetX(), point.GetY(), point.GetZ());
        m_clock.Pass(1100);
    }
    void StandAt(double distance, double offset, double above = 0.0)
    {
        StandAt(m_road.GetPoint(distance, offset, above));
    }

    /// With the total station, which goes on with it.
    void MeasureRod(double distance)
    {
        const GMP::Point3DC rod = m_road.GetPoint(distance, 0.0);
        m_world.PlacePrism("Rod", rod.GetX(), rod.GetY(), rod.GetZ());
        m_world.AimAt("Rod");
        Act(R"([["Key", 0]])");
        m_clock.Pass(5000);
    }

    static GSV::GeospatialViewCtrlC& GetMap()
    {
        // The cast is to a reference, so a control of another type under "#0" throws
        // std::bad_cast.
        return dynamic_cast<GSV::GeospatialViewCtrlC&>(*GUI::ScreenC::Instance()->GetMap("#0"));
    }
    /// What the panel on the map says; 0 for what it leaves out.
    static double GetArrow(const char* name)
    {
        // The default covers a missing entry only: without a "navigation" object, value() is
        // called on null and throws.
        return nlohmann::json::parse(GetMap().GetJson())["navigation"].value(name, 0.0);
    }
    /// In metres.
    static double GetMapWidth()
    {
        constexpr int pixels = 400;
        // Drawn first, so that the scale read next belongs to this size. A scale of 2 pixels per
        // metre would give 400 / 2 = 200 m.
        GetMap().GetSvg(pixels, pixels);
        return pixels / nlohmann::json::parse(GetMap().GetJson())["window"].value("scale", 0.0);
    }
    /// All of them, in the cross section.
    static void ShowLayers()
    {
        GetMap().ShowAllXSectionLayers(true);
        GetMap().ShowView(GSV::VT_CrossSection);
    }
    /// "Use this layer", with a tap half way to its edge.
    void UseBaseCourse()
    {
        GetMap().GetSvg(800, 600);
        // 2.5 is half the default offset of AddLayer. A failed assertion leaves only this helper;
        // the caller goes on.
        ASSERT_TRUE(GetMap().Tap(2.5, -0.3125));
        Act(R"([["OpenContextMenu", "#0", 0, 0], ["ChooseMenuEntry", "#0", 2]])");
    }
    /// Whoever stands there and chooses it while he stakes goes on with this line. Ends where the task was begun.
    void ExpectLineOfBaseCourse(double offset, const std::string& line)
    {
        Act(R"([["Enter", 5, "1250"]])");
        ShowLayers();
        StandAt(250.0, offset);
        StandAt(250.0, offset);
        UseBaseCourse();
        Act(R"([["Escape"]])");
        EXPECT_EQ(GetText(3), "Base course");
        EXPECT_EQ(GetText(4), line);
        Act(R"([["Escape"]])");
    }
    static std::string GetCutFill() { return nlohmann::json::parse(GetMap().GetJson()).value("info", ""); }

    static unsigned FindLine(const char* name)
    {
        return ODM::DbFeatureC::Find(GetJob(SystemT::JM_RoadJob), name)->GetUniqueId();
    }
    /// Taps the line, and an entry of its menu.
    static void ChooseOnMap(unsigned line, int entry)
    {
        // The key goes into the script unquoted, as a JSON object and not as a string.
        const auto key = nlohmann::json{{"type", GSV::OT_RoadElement}, {"id", line}, {"job", 0}}.dump();
        Act(R"([["Tap", "#0", )" + key + R"(], ["OpenContextMenu", "#0", 0, 0], ["ChooseMenuEntry", "#0", )" +
            std::to_string(entry) + "]]");
    }

    static ODM::DbTechnicalPointRefC StoreKnownPoint(const char* name, const GMP::Point3DC& place)
    {
        SDI::PositionC position;
        position.SetCoordinateClass(SDI::PositionC::CC_Control);
        position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, 1, 2));
        // Northing comes first here, so Y goes before X.
        position.SetCoordinates({place.GetY(), place.GetX(), place.GetZ()});
        return ODM::DbTechnicalPointC::Create(GetJob(), ODM::DbAbstractPointC::Create(GetJob(), name), position);
    }
    /// "Stake this point" in the list of points, and whether its height counts, too.
    static void StakePoint(const ODM::DbTechnicalPointRefC& point, bool withHeight)
    {
        ABL::ApplicationCommandHandlerC* const command = ABL::ApplicationCommandHandlerC::Find(1000000);
        ASSERT_NE(command, nullptr);
        command->SetPoint(point);
        constexpr int yes = GUI::MessageDialogC::MBR_Yes;
        constexpr int no = GUI::MessageDialogC::MBR_No;
        // The answer has to be waiting before Action() runs, as the question comes up within it.
        GUI::ScreenC::Instance()->AnswerNext(withHeight ? yes : no);
        EXPECT_TRUE(command->Action());
    }

    /// Goes where the arrows point, seen as the map is turned, at most 20 m between two looks. Gives the looks.
    int FollowArrows(const std::function<double(const GMP::Point3DC&)>& getGround)
    {
        // Sends the same place again, so that the first look has fresh guidance.
        StandAt(m_user);  // the next position
        constexpr double stride = 20.0;
        constexpr double there = 0.0005;
        int looks = 0;
        for (; looks < 300; ++looks) {
            const double ahead = GetArrow("forward"), right = GetArrow("right");
            const double way = std::hypot(ahead, right);
            // Arrows left out count as 0, so a panel without both also ends the walk. The result
            // is the number of moves made: 0 if already there, 300 if the point was never reached.
            if (way < there) {
                break;
            }
            // Shortens both parts alike, which keeps the direction. With 30 ahead and 40 to the
            // right, way is 50 and share 0.4, so the step is 12 and 16, or 20 m.
            const double share = std::min(1.0, stride / way);
            const double bearing = GetMap().GetNavigationViewManager()->GetStakeCalculator()->GetGuidanceBearing();
            // Turns the step from the map's directions into X (east) and Y (north). At bearing 0,
            // ahead adds to Y and right adds to X; at a quarter turn, ahead adds to X and right
            // takes from Y.
            GMP::Point3DC next(m_user.GetX() + share * (ahead * std::sin(bearing) + right * std::cos(bearing)),
                               m_user.GetY() + share * (ahead * std::cos(bearing) - right * std::sin(bearing)), 0.0);
            next.SetZ(getGround(next));
            StandAt(next);
        }
        return looks;
    }
    int FollowArrows()
    {
        // Level ground at 425.0, whatever the height of the road.
        return FollowArrows([](const GMP::Point3DC&) { return 425.0; });
    }

    void ExpectStandsAt(double distance, double offset) const
    {
        // Plan position only; the height isn't compared. The tolerance is wider than the 0.0005 at
        // which FollowArrows stops.
        const GMP::Point3DC point = m_road.GetPoint(distance, offset);
        EXPECT_NEAR(m_user.GetX(), point.GetX(), 0.001);
        EXPECT_NEAR(m_user.GetY(), point.GetY(), 0.001);
    }

    /// A layer with the centreline of the sample road and one edge, which runs straight on, so far beside it.
    void AddLayer(const char* name, double begin, double end, double above, double offset = 5.0)
    {
        ODM::DbDatabaseC* const job = GetJob(SystemT::JM_RoadJob);
        auto centreline = ODM::DbFeatureExtentC(job).Query();
        // The name is the only way out of this loop, so the job must already hold a line called
        // "Centreline".
        while (centreline.Get()->GetName() != "Centreline") {
            centreline.Next();
        }
        GMP::MultipointCurveC curve;
        curve.Create(m_road.GetPoint(begin, offset, above), m_road.GetPoint(end, offset, above));
        auto* const line = new GMP::Polyline3DC;
        // Shares ownership of the line; the plain pointer only serves to add the segment.
        const GMP::RefCountPtrC<GMP::GeometryBaseC> geometry(line);
        line->AddSegment(curve);
        ODM::DbTransactionC transaction(job);
        transaction.Begin();
        const ODM::DbFeatureRefC layer = ODM::DbFeatureC::Create(job, name, {});
        // This flag is what GetStoredCentreline looks for; the link to the edge gets none here.
        ODM::DbLayerLinkC::Create(layer, centreline.Get()).SetFlags(ODM::DbLayerLinkC::LLF_Centreline);
        ODM::DbLayerLinkC::Create(layer, ODM::DbFeatureC::Create(job, "Edge", geometry));
        transaction.Commit();
    }

    /// Of the layer in the job, whatever a task uses.
    static std::string GetStoredCentreline(unsigned layer)
    {
        for (const ODM::DbLayerLinkRefC& link :
             ODM::DbFeatureExtentC(GetJob(SystemT::JM_RoadJob)).Find(layer)->GetLayerLinks()) {
            // The first flagged link wins; without one the result is an empty string.
            if ((link->GetFlags() & ODM::DbLayerLinkC::LLF_Centreline) != 0) {
                return link->GetLine()->GetName().ToUtf8();
            }
        }
        return {};
    }

    /// Of the points stored so far, in their order.
    static std::vector<ODM::DbPointResultRefC> GetResults(ODM::DbDatabaseC* job)
    {
        std::vector<ODM::DbPointResultRefC> results;
        for (auto result = ODM::DbPointResultExtentC(job).Query(); !result.IsAtEnd(); result.Next()) {
            results.push_back(result.Get());
        }
        return results;
    }

    // Must have the same two numbers as CreateSampleRoad in the constructor, or the computed
    // places would no longer lie on the stored road.
    const KnownRoadC m_road = MakeSampleRoad(900.0, 800.0);
    GMP::Point3DC m_user;
};

}  // namespace RDT
