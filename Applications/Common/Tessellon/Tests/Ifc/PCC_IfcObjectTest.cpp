/*
 * Loads a sample building and checks the XML written for one of its beams, comparing selected
 * fragments and not the whole text.
 */
#include "IfcEngine.h"
#include "PCC_IfcObject.h"
#include "PCC_XmlTest.h"

#include <gtest/gtest.h>
#include <filesystem>

namespace {

TEST(IfcObject, DescribesBuildingElements)
{
    const std::filesystem::path file(TEST_DATA "/../../../../../Host/Ifc/Tests/Data/house.ifc");
    SetIfcFile(StringC(file.lexically_normal().string()));
    ASSERT_NE(GetIfcEngine(), nullptr);
    PCC::IfcObject element(GetIfcEngine()->GetObject(30));
    element.SetId(7);
    const std::string beam = Write(element);
    EXPECT_EQ(beam.find("<IfcObject id=\"7\" name="), 0u) << beam;
    // The fragments agree with each other: the beam starts at x = 1005 and runs 4 along x, which
    // gives the box maximum of 1009. Each must occur exactly once, so a part written twice fails
    // too.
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
