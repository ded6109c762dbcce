#include "GMP_CircularArc.h"
#include "GMP_Line.h"
#include "GMP_Polycurve.h"
#include "IO_XmlStreamWriter.h"
#include "IfcEngine.h"
#include "PCC_Circle3D.h"
#include "PCC_Cone.h"
#include "PCC_HollowCylinder.h"
#include "PCC_PlaneHz.h"
#include "PCC_PlaneVt.h"
#include "PCC_Polyline3D.h"
#include "PCC_ReferenceComposite.h"
#include "PCC_ReferenceSerializerXml.h"
#include "TST_TempFolder.h"

#include <gtest/gtest.h>
#include <filesystem>
#include <fstream>

namespace {

/// What the function writes, as one line without the mark at the beginning of the file.
std::string Write(const std::function<void(IO::XmlStreamWriterC&)>& write)
{
    const TST::TempFolderC folder;
    const auto path = folder.GetPath() / "reference.xml";
    IO::XmlStreamWriterC writer{StringC(path.string())};
    write(writer);
    writer.Close();
    std::string text, line;
    for (std::ifstream file(path); std::getline(file, line);) {
        text += line;
    }
    return text.substr(3);
}

std::string Write(PCC::ReferenceI& reference)
{
    return Write([&reference](IO::XmlStreamWriterC& writer) { reference.WriteXml(writer); });
}

int Count(const std::string& text, const std::string& part)
{
    int count = 0;
    for (auto at = text.find(part); at != std::string::npos; at = text.find(part, at + 1)) {
        ++count;
    }
    return count;
}

TEST(ReferenceXml, NamesWhatItWasBuiltFrom)
{
    PCC::ReferenceComposite both;
    auto floor = std::make_shared<PCC::PlaneHz>();
    floor->AddPoint({1, 2, 3.5}, "<1>");
    both.AddReference(floor, {0, 0, 0}, {1, 1, 1});
    auto cone = std::make_shared<PCC::Cone>();
    cone->AddPoint({0, 0, 0}, "");
    cone->AddPoint({0, 0, 4}, "B");
    cone->SetRadii(2, 1);
    ASSERT_TRUE(cone->Calculate());
    both.AddReference(cone, {0, 0, 0}, {1, 1, 1});

    EXPECT_EQ(Write(both),
              "<ReferenceComposite>"
              "<PlaneHz><Point name=\"&lt;1&gt;\" x=\"1.000000\" y=\"2.000000\" z=\"3.500000\"/></PlaneHz>"
              "<Cone radioA=\"2.000000\" radioB=\"1.000000\"><Axis>"
              "<Start x=\"0.000000\" y=\"0.000000\" z=\"0.000000\"/>"
              "<End name=\"B\" x=\"0.000000\" y=\"0.000000\" z=\"4.000000\"/></Axis></Cone>"
              "</ReferenceComposite>");
}

TEST(ReferenceXml, DrawsCirclesByTheirSize)
{
    struct CaseT {
        double m_dRadius;
        int m_iPoints;
    };
    for (const auto& c : {CaseT{1, 37}, CaseT{0.01, 4}, CaseT{0.004, 2}, CaseT{10, 181}, CaseT{0.002, 181}}) {
        PCC::Circle3D circle({0, 0, 0}, {0, 0, 1}, c.m_dRadius);
        EXPECT_EQ(Count(Write(circle), "<Pt "), c.m_iPoints) << c.m_dRadius;
    }
    PCC::HollowCylinder tube;
    tube.AddPoint({0, 0, 0}, "");
    tube.AddPoint({0, 0, 4}, "");
    tube.SetRadius(2);
    tube.SetInnerRadius(1);
    ASSERT_TRUE(tube.Calculate());
    const std::string section = Write(*tube.CreateSection({0, 0, 0}, {0, 0, 1}, 0));
    EXPECT_EQ(Count(section, "<Polyline3D>"), 2);
    EXPECT_EQ(Count(section, "HollowCylinder"), 0);
    EXPECT_EQ(Count(Write(tube), "<HollowCylinder radius=\"2.000000\" innerRadius=\"1.000000\"><Axis>"), 1);
}

TEST(ReferenceXml, KeepsTheBendsOfCurves)
{
    GMP::PolycurveC curve;
    curve.AddSegment(GMP::LineC({0, 0, 5}, {10, 0, 5}));
    curve.AddSegment(GMP::LineC({10, 0, 5}, {10, 7, 6}));
    const auto write = [&curve] {
        return Write([&](IO::XmlStreamWriterC& writer) { PCC::ReferenceSerializerXml::WritePolycurve(writer, curve); });
    };
    EXPECT_EQ(write(),
              "<Polyline3D><Pt x=\"0.000000\" y=\"0.000000\" z=\"5.000000\"/>"
              "<Pt x=\"10.000000\" y=\"0.000000\" z=\"5.000000\"/>"
              "<Pt x=\"10.000000\" y=\"7.000000\" z=\"6.000000\"/></Polyline3D>");

    GMP::CircularArcC arc;
    ASSERT_EQ(arc.Create({10, 7, 6}, {0, 7, 6}, 5.0, false), S_OK);
    curve.AddSegment(arc);
    EXPECT_GE(Count(write(), "<Pt "), 3 + 18);  // a half circle in steps of 10 degrees
}

TEST(ReferenceXml, DescribesBuildingElements)
{
    const std::filesystem::path file(TEST_DATA "/../../../../../Host/Ifc/Tests/Data/house.ifc");
    SetIfcFile(StringC(file.lexically_normal().string()));
    ASSERT_NE(GetIfcEngine(), nullptr);
    const std::string beam = Write([](IO::XmlStreamWriterC& writer) {
        PCC::ReferenceSerializerXml::WriteIfcObject(writer, 7, GetIfcEngine()->GetObject(30));
    });
    EXPECT_EQ(beam.find("<IfcObject id=\"7\" name="), 0u) << beam;
    for (const char* part :
         {"className=\"IfcBeam\" type=\"Beam\"><Attrs>", "<BBox><Max x=\"1009.000000\"", "<Min x=\"1005.000000\"",
          "<IfcProfileApi><Location x=\"1005.000000\" y=\"2000.000000\" z=\"403.000000\"/>",
          "<Extrusion length=\"4.000000\" x=\"1.000000\"", "<Transf d00=", "<ProfileDescription type=\"IShape\">",
          "<Prop name=\"WebThickness\" value=\"0.006500\"/>"}) {
        EXPECT_EQ(Count(beam, part), 1) << part << "\n" << beam;
    }
    SetIfcFile("");
}

}  // namespace
