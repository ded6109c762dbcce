/*
 * Checks the XML that references write, as whole text or by counting tags. A composite nests its
 * children in the order in which they were added. Circles are written as points, whose number
 * depends on the radius.
 */
#include "PCC_Circle3D.h"
#include "PCC_Cone.h"
#include "PCC_HollowCylinder.h"
#include "PCC_PlaneHz.h"
#include "PCC_ReferenceComposite.h"
#include "PCC_XmlTest.h"

#include <gtest/gtest.h>

namespace {

TEST(ReferenceXml, NamesWhatItWasBuiltFrom)
{
    PCC::ReferenceComposite both;
    auto floor = std::make_shared<PCC::PlaneHz>();
    floor->AddPoint({1, 2, 3.5}, "<1>");
    both.AddReference(floor, {0, 0, 0}, {1, 1, 1});
    auto cone = std::make_shared<PCC::Cone>();
    // An empty name leaves the attribute out, while "<1>" above is written with its brackets
    // escaped.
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
    // From 0.004 to 10 the number of points grows with the radius, from 3 to 181; at 0.002 it is
    // 181 again.
    for (const auto& c : {CaseT{1, 37}, CaseT{0.01, 4}, CaseT{0.004, 3}, CaseT{10, 181}, CaseT{0.002, 181}}) {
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
    // The cut through a tube has an outer and an inner circle, each written as a polyline, without
    // the element of the tube itself.
    EXPECT_EQ(Count(section, "<Polyline3D>"), 2);
    EXPECT_EQ(Count(section, "HollowCylinder"), 0);
    EXPECT_EQ(Count(Write(tube), "<HollowCylinder radius=\"2.000000\" innerRadius=\"1.000000\"><Axis>"), 1);
}

}  // namespace
