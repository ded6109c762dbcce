/*
 * Checks how points are sorted into a track and its two neighbours by their names, and the
 * arithmetic of azimuths, offsets and slope distances. The track cases are rows of a table,
 * written as text and compared as text, so that one string shows the grouping and the order
 * together. The line cases use figures that can be checked by hand.
 */
#include "QKP_LineTools.h"
#include "QKP_OffsetPage.h"
#include "QKP_Tracks.h"

#include <gtest/gtest.h>
#include <cmath>
#include <sstream>

using namespace QKP;

namespace {

TEST(Tracks, StandBetweenTheirNeighbours)
{
    // Names sort by number, so A-10 follows A-2. Descending order swaps the neighbours and turns
    // the points within each track. A track without points has no neighbours either. The last two
    // rows show that measured points are left out beside others of their track, but stand in where
    // the track has nothing else.
    const struct {
        const char* m_szPoints;  ///< with a star: only measured
        const char* m_szTrack;
        bool m_bDescending;
        const char* m_szFound;  ///< previous: points, track: points, next: points
    } cases[] = {
        {"1101 1201 1202 1301 1302 1401", "12", false, "11: 1101, 12: 1201 1202, 13: 1301 1302"},
        {"1101 1201 1202 1301 1302 1401", "12", true, "13: 1302 1301, 12: 1202 1201, 11: 1101"},
        {"1001 1101 1201", "12", false, "11: 1101, 12: 1201, :"},
        {"1201 1202 1301", "12", false, ":, 12: 1201 1202, 13: 1301"},
        {"1 12 1201 13", "12", false, "1: 1, 12: 12 1201, 13: 13"},
        {"1101 1301", "12", false, ":, 12:, :"},
        {"A-1 A-10 A-2 B-1", "A", false, ":, A: A-1 A-2 A-10, B: B-1"},
        {"12* 1201 1202 13* 1401", "12", false, ":, 12: 1201 1202, 14: 1401"},
        {"1101 1201* 1202* 1301*", "12", false, "11: 1101, 12: 1201 1202, 13: 1301"},
    };
    for (const auto& c : cases) {
        TrackPointsT points;
        std::istringstream names(c.m_szPoints);
        for (std::string name; names >> name;) {
            // Without a star, find gives npos and the whole name is kept; id == name below then
            // marks the point as more than measured.
            const std::string id = name.substr(0, name.find('*'));
            points.push_back({static_cast<unsigned>(points.size()) + 1, StringC(id), {}, id == name});
        }
        const auto write = [](const StringC& track, const TrackPointsT& trackPoints) {
            std::string text = track.ToUtf8() + ":";
            for (const TrackPointT& point : trackPoints) {
                text += " " + point.m_strName.ToUtf8();
            }
            return text;
        };
        const TracksT tracks = FindTracks(points, StringC(c.m_szTrack), c.m_bDescending);
        EXPECT_EQ(write(tracks.m_strPrevious, tracks.m_previous) + ", " + write(tracks.m_strName, tracks.m_points) +
                      ", " + write(tracks.m_strNext, tracks.m_next),
                  c.m_szFound);
    }
}

TEST(LineTools, AzimuthsStayWithinTheCircle)
{
    const auto correct = [](double azimuth, double correction) {
        // Rounding to whole degrees hides the error of the way through radians.
        return std::lround(CorrectAzimuth(azimuth * M_PI / 180, correction * M_PI / 180) * 180 / M_PI);
    };
    // 350 + 20 = 370, which has to come back as 10.
    EXPECT_EQ(correct(350, 20), 10);
    EXPECT_EQ(correct(10, -20), 350);
    EXPECT_EQ(correct(100, 20), 120);
}

TEST(LineTools, OffsetsCountFromTheTargetAlongTheLine)
{
    const auto makePosition = [](double east, double north, double height) {
        SDI::PositionC position;
        position.SetCRS({SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric});
        // The northing goes first here, though the lambda takes the easting first.
        position.SetCoordinates({north, east, height});
        return position;
    };
    const SDI::PositionC target = makePosition(600000, 5200000, 400);
    // 3 m beyond the target, 4 m to the right, on a line to the north and on one to the east.
    const auto north = ComputeOffsets(makePosition(600004, 5200003, 400), target, 0);
    // Looking east, right is south: 3 m more easting is along, 4 m less northing is across.
    const auto east = ComputeOffsets(makePosition(600003, 5199996, 400), target, M_PI / 2);
    for (const auto& offsets : {north, east}) {
        ASSERT_TRUE(offsets);
        EXPECT_NEAR(offsets->m_dAlong, 3, 1e-8);
        EXPECT_NEAR(offsets->m_dAcross, 4, 1e-8);
    }
    EXPECT_FALSE(ComputeOffsets(SDI::PositionC(), target, 0));
    // The differences are 3, 4 and 12 m, and the root of 9 + 16 + 144 is 13.
    EXPECT_NEAR(*ComputeSlopeDistance(makePosition(600003, 5200004, 412), target), 13, 1e-9);
    EXPECT_FALSE(ComputeSlopeDistance(makePosition(600003, 5200004, GMP::UNDEFINED), target));
}

}  // namespace
