/*
 * Tests the arithmetic below the levelling pages without a job or a screen: the height and
 * distance of a sight, the mean of its two faces, and the ids that count on from a given one.
 * Tables carry most of the expected values, and a trace or the start id names the case that fails.
 */
#include "GMAT_Constants.h"
#include "HRN_ItemIdGenerator.h"
#include "HRN_LevelPoint.h"
#include "HRN_SightHeight.h"

#include <gtest/gtest.h>

namespace {

using GMAT::PI;

// In the first case 120 · cos 1.55 = 2.4953793 is the plain height; curvature less refraction adds
// (1 - 0.13) · 119.974² / (2 · 6378137) = 0.0009817, which makes 2.4963610.
TEST(SightHeight, FreesSightsFromCurvatureAndRefraction)
{
    struct CaseT {
        const char* m_szName;
        double m_dZenith, m_dSlope, m_dRefraction, m_dHeight, m_dHzDistance;
    };
    // Worked out with another program; the second by hand: 250² / (2 · 6378137).
    const CaseT cases[] = {
        {"uphill with refraction", 1.55, 120.0, 0.13, 2.4963610, 119.9740078},
        {"level sight, curvature alone", PI / 2.0, 250.0, 0.0, 0.0048995, 250.0},
        {"the same sight in face two", 2.0 * PI - 1.55, 120.0, 0.13, 2.4963610, 119.9740078},
        {"straight up", 0.0, 12.0, 0.0, 12.0, 0.0},
        {"downhill, refraction off", 1.6, 300.0, 0.0, -8.7528073, 299.8724928},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        const auto [height, distance] = HRN::ComputeSightHeight(c.m_dZenith, c.m_dSlope, c.m_dRefraction);
        EXPECT_NEAR(height, c.m_dHeight, 1e-7);
        EXPECT_NEAR(distance, c.m_dHzDistance, 1e-7);
    }
}

TPI::MeasDataC MakeMeasurement(int face, double zenith, double distance)
{
    TPI::MeasDataC measurement;
    measurement.SetFaceKind(face);
    measurement.SetHz(1.0);
    measurement.SetV(zenith);
    measurement.SetSlopeDistance(distance);
    measurement.SetValidity(15);
    return measurement;
}

TEST(LevelPoint, MeansFollowTheFacesAndTheReflectorHeight)
{
    HRN::LevelPointC sight;
    sight.SetReflectorHeight(1.5);
    EXPECT_TRUE(sight.TakeMeasurement(MakeMeasurement(1, 0.0, 2.0), 0.0));  // 2 m straight above the instrument
    EXPECT_TRUE(sight.TakeMeasurement(MakeMeasurement(2, 0.0, 2.2), 0.0));
    sight.Average();
    // The difference counts downwards from the instrument to the ground: rod less mean height, 1.5
    // - (2.0 + 2.2) / 2 = -0.6. A new rod height needs another Average, but no new measurement.
    EXPECT_NEAR(sight.m_dHeightDifference, 1.5 - 2.1, 1e-12);

    sight.SetReflectorHeight(1.6);
    sight.Average();
    EXPECT_NEAR(sight.m_dHeightDifference, 1.6 - 2.1, 1e-12);

    // A repeat without a length leaves only the other face.
    EXPECT_FALSE(sight.TakeMeasurement(MakeMeasurement(1, 0.0, 0.0), 0.0));
    sight.Average();
    EXPECT_NEAR(sight.m_dHeightDifference, 1.6 - 2.2, 1e-12);
}

TEST(LevelPoint, FaceTwoAloneCountsAsFaceOne)
{
    HRN::LevelPointC sight;
    sight.TakeMeasurement(MakeMeasurement(2, 2.0 * PI - 1.5, 50.0), 0.0);
    sight.MoveToFace1();
    EXPECT_TRUE(sight.m_faces[0].m_bValid);
    EXPECT_FALSE(sight.m_faces[1].m_bValid);
    EXPECT_EQ(sight.m_faces[0].m_measurement.GetFaceKind(), 1);
    // The zenith angle folds back to 2π - (2π - 1.5) = 1.5, and the direction turns by half a
    // circle.
    EXPECT_NEAR(sight.m_faces[0].m_measurement.GetV(), 1.5, 1e-12);
    EXPECT_NEAR(sight.m_faces[0].m_measurement.GetHz(), 1.0 + PI, 1e-12);
}

TEST(StationIds, CountOnInTheirOwnAlphabets)
{
    struct CaseT {
        const char *m_szStart, *m_szPrefix, *m_szExpected;
    };
    // Letters and digits count in their own alphabets and carry to the left: in a9z the z becomes
    // a, the 9 becomes 0 and the a becomes b. A carry out of the first place adds one, so Z9 gives
    // AA0. A lone blank stands for an empty id, as for P-, which has nothing to count.
    const CaseT cases[] = {
        {"STN0", "STN", "STN1 STN2"},
        {"ST-07", "", "ST-08 ST-09"},
        {"ST-99", "ST", "ST-100 ST-101"},
        {"A1", "STN", "STN1 STN2"},  // the prefix was changed
        {"STN", "STN", "STN1 STN2"},
        {"Z9", "", "AA0 AA1"},
        {"a9z", "", "b0a b0b"},
        {"zz", "", "aaa aab"},
        {"0", "", "1 2"},
        {"P-", "", " "},
        {"9999999999999999", "", " "},
    };
    for (const auto& c : cases) {
        HRN::ItemIdGeneratorC ids;
        ids.Init(c.m_szStart, c.m_szPrefix);
        const StringC first = ids.Next();
        if (first.IsEmpty()) {
            EXPECT_EQ(*c.m_szExpected, ' ') << c.m_szStart;
        } else {
            EXPECT_EQ(first + L" " + ids.Next(), StringC(c.m_szExpected)) << c.m_szStart;
        }
    }
}

}  // namespace
