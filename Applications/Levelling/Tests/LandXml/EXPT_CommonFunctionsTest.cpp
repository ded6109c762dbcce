/*
 * Checks with a table of plane triangles how EXPT::ReduceOffsetObservation turns a sight to an
 * offset point into the sight to the reflector. Each row is loaded into an OPTMeasDataC, reduced,
 * and compared with the direction, distance and rise the row gives for the reflector. Offsets
 * count only when the validity flags name them, so a row is tried first without that flag and then
 * with it.
 */
#include "EXPT_CommonFunctions.h"
#include "GMAT_Constants.h"

#include <gtest/gtest.h>
#include <cmath>

namespace {

using SDI::OPTMeasDataC;

// m_hz is empty where no result is expected. In the first row, 13 away and 5 to the right leaves
// sqrt(169 - 25) = 12 along the sight; less the 2 along this gives 10, and the rise is 3.5 - 0.5 =
// 3.
struct OffsetCaseT {
    const char* m_szName;
    double m_dHz, m_dDistance, m_dRise;  ///< to the point
    double m_dAlong, m_dRight, m_dUp;
    std::optional<double> m_hz;  ///< to the reflector, as its distance and rise
    double m_dReflectorDistance = 0.0, m_dReflectorRise = 0.0;
    bool m_bFace2 = false;
};

TEST(OffsetObservation, LeadsBackToTheReflector)
{
    // The triangle 5-12-13 has 0.394791119699761 rad at the instrument.
    constexpr double corner = 0.394791119699761;
    const OffsetCaseT cases[] = {
        {"right, beyond and above", 1.0 + corner, 13, 3.5, 2, 5, 0.5, 1.0, 10, 3},
        {"the same in face II", 1.0 + corner, 13, 3.5, 2, 5, 0.5, 1.0, 10, 3, true},
        {"left, across north", 2 * GMAT::PI - 0.1, 13, -4, 0, -5, 0, corner - 0.1, 12, -4},
        {"right, across north", 0.1, 13, 0, 0, 5, 0, 2 * GMAT::PI + 0.1 - corner, 12, 0},
        {"in front of the reflector", 1.0, 13, 0, -2, 0, 0, 1.0, 15, 0},
        {"as far in front as the point is away", 1.0, 2, 0, -2, 0, 0, std::nullopt},
        {"the reflector would stand behind the instrument", 1.0, 13, 0, 14, 0, 0, std::nullopt},
        {"farther aside than away", 1.0, 4, 0, 0, 5, 0, std::nullopt},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        // Face II reads 2 pi minus the zenith angle, while the rows keep the same Hz in both
        // faces.
        const auto turn = [&](double zenith) { return c.m_bFace2 ? 2 * GMAT::PI - zenith : zenith; };
        OPTMeasDataC point;
        point.SetHz(c.m_dHz);
        point.SetV(turn(std::atan2(c.m_dDistance, c.m_dRise)));
        point.SetSlopeDistance(std::hypot(c.m_dDistance, c.m_dRise));
        point.SetOffsetLength(c.m_dAlong);
        point.SetOffsetRight(c.m_dRight);
        point.SetOffsetUp(c.m_dUp);
        point.SetReflectorHeight(1.5F, 3);
        constexpr unsigned measured = OPTMeasDataC::VF_Hz | OPTMeasDataC::VF_V | OPTMeasDataC::VF_SlopeDistance |
                                      OPTMeasDataC::VF_HorizontalDistance;
        point.SetValidity(measured);
        EXPECT_FALSE(EXPT::ReduceOffsetObservation(point)) << "without offsets";

        point.SetValidity(measured | OPTMeasDataC::VF_Offsets);
        const auto reflector = EXPT::ReduceOffsetObservation(point);
        // Guards the access to c.m_hz below. A failure ends the whole test, so later rows do not
        // run.
        ASSERT_EQ(reflector.has_value(), c.m_hz.has_value());
        if (reflector) {
            EXPECT_NEAR(reflector->GetHz(), *c.m_hz, 1e-12);
            EXPECT_NEAR(reflector->GetV(), turn(std::atan2(c.m_dReflectorDistance, c.m_dReflectorRise)), 1e-12);
            EXPECT_NEAR(reflector->GetSlopeDistance(), std::hypot(c.m_dReflectorDistance, c.m_dReflectorRise), 1e-12);
            EXPECT_NEAR(reflector->GetHorizontalDistance(), c.m_dReflectorDistance, 1e-12);
            EXPECT_EQ(reflector->GetReflectorHeight(), 1.5F);
            // The result must not carry the offsets on as valid, or a second pass would shift it
            // again.
            EXPECT_FALSE(EXPT::ReduceOffsetObservation(*reflector)) << "reduced twice";
        }
    }
}

}  // namespace
