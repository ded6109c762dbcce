/*
 * Builds geometry by hand, stores it as features of a test job and compares the LandXML text that
 * the line writers append to a model. An area, a coded line, an axis with profile and station
 * equations, and a transition curve are covered. Points are given as east, north, height but
 * written as north, east, height. The text of the model grows with each write, so an expected
 * string holds the results of a test's calls in their order.
 */
#include "EXPT_LxmlLineWriter.h"
#include "EXPT_PmtLxmlWriter.h"
#include "GMP_CircularArc.h"
#include "GMP_Line.h"
#include "GMP_Parabola2.h"
#include "GMP_Path.h"
#include "GMP_TransitionCurve.h"
#include "ODM_DbCodeGroup.h"
#include "ODM_DbGenericResult.h"
#include "TST_Job.h"

namespace {

class LineWriter : public TST::JobTestC {
protected:
    // Has to be declared before m_writer, which is constructed from it.
    EXPT::LxmlModelC m_model{GetJob(), SDI::VersionC()};
    EXPT::LxmlLineWriterC m_writer{m_model};
};

TEST_F(LineWriter, AnAreaWithAPointOfTheJob)
{
    const auto peg = StorePoint("P<1>");
    GMP::Point3DC corner(600000.0, 5200000.0, 412.0);
    // The vertex id ties the corner to the stored peg, so both places that use the corner get a
    // pntRef with the escaped name.
    corner.SetVertexId(peg.GetUniqueId());
    // A point without a height is written with two coordinates instead of a made-up third.
    const GMP::Point3DC east(600050.0, 5200000.0, GMP::UNDEFINED);
    const GMP::Point3DC north(600050.0, 5200050.0, 413.0);
    GMP::CircularArcC arc;
    // A quarter circle of radius 50, from north of the centre to west of it and so
    // counter-clockwise. Its length is 50 * pi / 2 = 78.539816, and the area is 2500 * pi / 4 =
    // 1963.495408.
    ASSERT_EQ(arc.Create(north, corner, GMP::Point3DC(600050.0, 5200000.0, 0.0), false), S_OK);
    auto* area = new GMP::Area2DC;
    area->AddSegment(GMP::LineC(corner, east));
    area->AddSegment(GMP::LineC(east, north));
    area->AddSegment(arc);

    m_writer.WriteTagPlanFeature(ODM::DbFeatureC::Create(GetJob(), "Pond & bank", area));
    EXPECT_EQ(m_model.GetXml().GetText(),
              "<Parcel name=\"Pond &amp; bank\" area=\"1963.495408\">\n"  // a quarter of the circle
              "<CoordGeom>\n"
              "<Line>\n"
              "<Start pntRef=\"P&lt;1&gt;\">5200000.000000 600000.000000 412.000000</Start>\n"
              "<End>5200000.000000 600050.000000</End>\n"
              "</Line>\n"
              "<Line>\n"
              "<Start>5200000.000000 600050.000000</Start>\n"
              "<End>5200050.000000 600050.000000 413.000000</End>\n"
              "</Line>\n"
              "<Curve length=\"78.539816\" rot=\"ccw\">\n"
              "<Start>5200050.000000 600050.000000 413.000000</Start>\n"
              "<Center>5200000.000000 600050.000000</Center>\n"
              "<End pntRef=\"P&lt;1&gt;\">5200000.000000 600000.000000 412.000000</End>\n"
              "</Curve>\n"
              "</CoordGeom>\n"
              "</Parcel>\n");
}

TEST_F(LineWriter, CodesOfALineInTheMakersFormat)
{
    auto* fence = new GMP::Polyline2DC;
    fence->AddSegment(GMP::LineC({0, 0, 0}, {10, 0, 0}));
    const auto line = ODM::DbFeatureC::Create(GetJob(), "North & west", fence);
    line->SetColour(0x00FF00);
    EXPT::PmtLxmlWriterC writer(m_model);
    // A line without a code still gets a LineCode, with an empty code but with its colour and
    // style.
    writer.WriteTagPlanFeatureWithCodes(line);

    const auto group = ODM::DbCodeGroupC::Create(GetJob(), L"Plot");
    const auto code = ODM::DbCodeDescriptorC::FindOrCreate(GetJob(), L"FENCE", ODM::DbCodeDescriptorC::CK_Line, false);
    code->SetGroup(group);
    const auto material = ODM::DbCodeAttributeDescriptorC::Create(code, L"Material", ODM::DbVariantC::VT_WString);
    ODM::DbCodeInstanceC::Create(code, line)->CreateAttributeInstance(material, L"wood, painted twice");
    // The same feature again: the code stored since the first call now appears, with its group and
    // attribute.
    writer.WriteTagPlanFeatureWithCodes(line);
    EXPECT_EQ(m_model.GetXml().GetText(),
              "<PlanFeature name=\"North &amp; west\">\n"
              "<LineCode code=\"\" color=\"0x00FF00\" style=\"Solid\"/>\n"
              "</PlanFeature>\n"
              "<PlanFeature name=\"North &amp; west\">\n"
              "<LineCode code=\"FENCE\" codeDesc=\"\" color=\"0x00FF00\" style=\"Solid\" codeGroup=\"Plot\">\n"
              "<Attribute name=\"Material\" value=\"wood, painted twice\"/>\n"
              "</LineCode>\n"
              "</PlanFeature>\n");
}

TEST_F(LineWriter, AnAxisWithProfileAndEquations)
{
    const GMP::Point3DC points[] = {{0, 0, 0}, {0, 100, 0}, {0, 250, 0}};
    auto* axis = new GMP::Polyline3DC;
    for (int i = 0; i < 2; ++i) {
        GMP::PathC element;
        element.AddSegment(GMP::LineC(points[i], points[i + 1]));
        axis->AddPath(element);
    }
    GMP::Parabola2C sag;
    // Over 100 m with a radius of 2500 the slope goes from -0.02 to +0.02. The tangents meet in
    // the middle, 50 * 0.02 = 1 m below 99, so the ParaCurve stands at 98.
    ASSERT_EQ(sag.Create({100, 99, 0}, {200, 99, 0}, 2500), S_OK);
    axis->GetProfile()->AddSegment(GMP::LineC({0, 103, 0}, {50, 101, 0}));
    axis->GetProfile()->AddSegment(GMP::LineC({50, 101, 0}, {100, 99, 0}));
    axis->GetProfile()->AddSegment(sag);
    const auto line = ODM::DbFeatureC::Create(GetJob(), "Axis", axis);
    // Stations are stored in tenths of a millimetre: 1'000'000 is 100 m, and with the shift below
    // the second element starts at 1100.
    line->SetElementStations({0, 1'000'000});
    // Ahead, back and number: 12'000'000 is 1200 m and becomes 2200. The internal station runs on
    // without the jumps: the first equation skips 2200 - 2199.5 = 0.5, so the second stands at
    // 2301 - 0.5 = 2300.5.
    line->SetStationEquations({{12'000'000, 11'995'000, 65535}, {13'000'000, 13'010'000, 2}});
    // In metres, unlike the stations above. It moves the elements, the profile and the equations
    // alike.
    line->GetGenericResult()->SetField("_StaShift", 1000.0);

    m_writer.WriteTagAlignment(line);
    EXPECT_EQ(
        m_model.GetXml().GetText(),
        "<Alignment name=\"Axis\" staStart=\"1000.000000\" length=\"250.000000\">\n"
        "<CoordGeom>\n"
        "<Line staStart=\"1000.000000\">\n"
        "<Start>0.000000 0.000000 0.000000</Start>\n"
        "<End>100.000000 0.000000 0.000000</End>\n"
        "</Line>\n"
        "<Line staStart=\"1100.000000\">\n"
        "<Start>100.000000 0.000000 0.000000</Start>\n"
        "<End>250.000000 0.000000 0.000000</End>\n"
        "</Line>\n"
        "</CoordGeom>\n"
        "<Profile>\n"
        "<ProfAlign name=\"\">\n"
        "<PVI>1000.000000 103.000000</PVI>\n"
        "<PVI>1050.000000 101.000000</PVI>\n"
        "<PVI>1100.000000 99.000000</PVI>\n"
        "<ParaCurve length=\"100.000000\" desc=\"\">1150.000000 98.000000</ParaCurve>\n"
        "</ProfAlign>\n"
        "</Profile>\n"
        "<StaEquation staAhead=\"2200.000000\" staBack=\"2199.500000\" staInternal=\"2199.500000\" desc=\"65535\"/>\n"
        "<StaEquation staAhead=\"2300.000000\" staBack=\"2301.000000\" staInternal=\"2300.500000\" desc=\"2\"/>\n"
        "</Alignment>\n");
}

TEST_F(LineWriter, ASpiralBehindAStraight)
{
    GMP::TransitionCurveC spiral;
    // The curve starts straight, so its first radius is UNDEFINED and is written as INF. It leaves
    // eastwards and bends to the left.
    ASSERT_EQ(spiral.Create({0, 0, 0}, {99.900046, 3.330953, 0}, GMP::UNDEFINED, 500.0, 100.0, false), S_OK);
    auto* axis = new GMP::Polyline3DC;
    axis->AddSegment(spiral);
    m_writer.WriteTagAlignment(ODM::DbFeatureC::Create(GetJob(), "Ramp", axis));
    const std::string text = m_model.GetXml().GetText();
    EXPECT_NE(text.find("<Spiral staStart=\"0.000000\" desc=\"\" length=\"100.000000\" radiusStart=\"INF\" "
                        "radiusEnd=\"500.000000\" rot=\"ccw\" spiType=\"clothoid\">"),
              text.npos)
        << text;
    // The end tangent is turned by 100 / (2 * 500) = 0.1 rad, so it cuts the start tangent at
    // 99.900046 - 3.330953 / tan(0.1) = 66.7016 east. Further decimals are not compared.
    EXPECT_NE(text.find("<PI>0.000000 66.7016"), text.npos) << text;
}

}  // namespace
