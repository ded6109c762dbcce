/*
 * Checks how picture names become addresses and paths, and, on a clock moved by hand, how single
 * and repeated sounds are played and recorded.
 */
#include "GUI_PlayRepeating.h"
#include "GUI_Resource.h"
#include "OS_System.h"
#include "TST_ManualClock.h"

#include <gtest/gtest.h>

using namespace GUI;

TEST(Resource, AddressAndFileOfOnePicture)
{
    const StringC name = "TabIcons\\Map_$SCALEFACTOR$.png";
    // The backslash becomes a slash and $SCALEFACTOR$ becomes 100.
    EXPECT_EQ(GetAppResourceUrl(15035, name), StringC("/resources/15035/TabIcons/Map_100.png"));
    const std::string path = GetAppResourcePath(15035, name).ToUtf8();
    EXPECT_EQ(path[0], '/');
    EXPECT_NE(path.find("/15035/TabIcons/Map_100.png"), std::string::npos);
}

TEST(ShowSound, TellsOfTheSameSoundTwiceAndLeavesOutTheRepeatedOne)
{
    const int before = GetPlayedSound().m_iNumber;
    ShowSound("POINT_STORED");
    ShowSound("POINT_STORED");
    PlayRepeating("near", 300);
    ShowSound("near");
    EXPECT_EQ(GetPlayedSound().m_strName, "POINT_STORED");
    // Only the two POINT_STORED calls count: "near" is being repeated at that moment, so ShowSound
    // leaves it out.
    EXPECT_EQ(GetPlayedSound().m_iNumber, before + 2);
    PlayRepeating("near", -1);
}

TEST(PlayRepeating, TakesThePlaceOfTheOneBefore)
{
    TST::ManualClockC time;
    std::string played;
    OS::SetSoundPlayer([&played](const StringC& name) { played += name.ToUtf8() + " "; });
    PlayRepeating("near", 300);
    time.Pass(700);
    // Played at 0, 300 and 600 ms.
    EXPECT_EQ(played, "near near near ");
    PlayRepeating("far", 1000);
    time.Pass(900);
    // "far" sounds at once and is next due after 1000 ms; "near", due again 200 ms on, is gone.
    EXPECT_EQ(played, "near near near far ");
    PlayRepeating("far", -1);
    time.Pass(5000);
    EXPECT_EQ(played, "near near near far ");
    EXPECT_EQ(GetRepeatedSound().m_strName, "far");
    // The player holds a reference to the local string and must go before it does.
    OS::SetSoundPlayer({});
}
