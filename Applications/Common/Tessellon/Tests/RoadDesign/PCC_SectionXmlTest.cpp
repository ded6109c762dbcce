/*
 * Checks that a curve of lines and an arc is written as one Polyline3D, with the arc broken into
 * enough points to keep its bend.
 */
#include "GMP_CircularArc.h"
#include "GMP_Line.h"
#include "PCC_WendpathLayer.h"
#include "PCC_XmlTest.h"

#include <gtest/gtest.h>

namespace {

TEST(SectionXml, KeepsTheBendsOfCurves)
{
    GMP::PolycurveC curve;
    curve.AddSegment(GMP::LineC({0, 0, 5}, {10, 0, 5}));
    curve.AddSegment(GMP::LineC({10, 0, 5}, {10, 7, 6}));
    const auto write = [&curve] {
        return Write([&](IO::XmlStreamWriterC& writer) { PCC::WriteSection(writer, curve); });
    };
    EXPECT_EQ(write(),
              "<Polyline3D><Pt x=\"0.000000\" y=\"0.000000\" z=\"5.000000\"/>"
              "<Pt x=\"10.000000\" y=\"0.000000\" z=\"5.000000\"/>"
              "<Pt x=\"10.000000\" y=\"7.000000\" z=\"6.000000\"/></Polyline3D>");

    GMP::CircularArcC arc;
    // The ends lie 10 apart, twice the radius of 5, so the arc is a half circle and 180 / 10 gives
    // 18 further points.
    ASSERT_EQ(arc.Create({10, 7, 6}, {0, 7, 6}, 5.0, false), S_OK);
    curve.AddSegment(arc);
    EXPECT_GE(Count(write(), "<Pt "), 3 + 18);  // a half circle in steps of 10 degrees
}

}  // namespace
