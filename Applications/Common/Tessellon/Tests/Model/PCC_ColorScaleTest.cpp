/*
 * Checks how a colour converts to text and number, and how a scale turns a deviation into a colour
 * and a position. Stops can be added in any order; CalculateScale refuses a scale without a span
 * and has to succeed before colours are asked for.
 */
#include "PCC_ColorScale.h"
#include "TST_ExpectedReport.h"

#include <gtest/gtest.h>

namespace {

constexpr PCC::Color BLUE{0, 0, 255};
constexpr PCC::Color GREEN{0, 255, 0};
constexpr PCC::Color RED{255, 0, 0};

std::shared_ptr<PCC::ColorScale> MakeScale(const std::vector<PCC::ColorStop>& stops)
{
    auto scale = PCC::ColorScale::Create();
    for (const auto& stop : stops) {
        scale->AddStop(stop);
    }
    return scale;
}

TEST(Color, HasThreeForms)
{
    const PCC::Color color{255, 0, 16};
    EXPECT_EQ(PCC::ColorToRgbText(color), "#ff0010");
    EXPECT_EQ(PCC::ColorFromRgbText("#ff0010"), color);
    // Red is the low byte and blue the third, hence 16 * 65536. The top byte is ignored on the way
    // back.
    EXPECT_EQ(color.ToNumber(), 255u + 16u * 65536u);
    EXPECT_EQ(PCC::Color::FromNumber(0xab000000u + color.ToNumber()), color);
}

TEST(ColorScale, ColorsDeviations)
{
    const auto scale = MakeScale({{RED, 0.05}, {BLUE, -0.05}, {GREEN, 0.0}});
    ASSERT_TRUE(scale->CalculateScale());

    // Positions run from 1 at the lowest stop to 0 at the highest: -0.025 is a quarter of the way
    // from -0.05 to 0.05, hence 0.75, and half way from blue to green. Values beyond the ends take
    // the end colour.
    const struct {
        double m_dValue;
        PCC::Color m_color;
        double m_dPosition;
    } cases[] = {
        {-1.0, BLUE, 1.0}, {-0.05, BLUE, 1.0}, {-0.025, {0, 127, 128}, 0.75},
        {0.0, GREEN, 0.5}, {0.05, RED, 0.0},   {7.0, RED, 0.0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_dValue);
        EXPECT_EQ(PCC::ColorToRgbText(scale->GetColor(c.m_dValue)), PCC::ColorToRgbText(c.m_color));
        EXPECT_NEAR(scale->GetScalePosition(c.m_dValue), c.m_dPosition, 1e-12);
    }
}

TEST(ColorScale, ChangesHardWhereTwoStopsMeet)
{
    // Two stops at 0.0 keep the order they were added in, and 0.0 itself takes the upper colour.
    const auto scale = MakeScale({{BLUE, -0.1}, {BLUE, 0.0}, {RED, 0.0}, {RED, 0.1}});
    ASSERT_TRUE(scale->CalculateScale());
    EXPECT_EQ(scale->GetColor(-1e-9), BLUE);
    EXPECT_EQ(scale->GetColor(0.0), RED);
}

TEST(ColorScale, RefusesWhatIsNoScale)
{
    EXPECT_FALSE(MakeScale({{RED, 0.01}, {BLUE, 0.01}})->CalculateScale());

    const TST::ExpectedReportC report("m_Stops.size() > 1");
    const auto single = MakeScale({{RED, 0.01}});
    EXPECT_FALSE(single->CalculateScale());
    EXPECT_EQ(single->StopCount(), 1);
}

TEST(ColorScale, ComparesStopsWhateverTheirOrder)
{
    const auto scale = MakeScale({{RED, 0.1}, {BLUE, 0.0}});
    const auto turned = PCC::ColorScale::Clone(scale);
    turned->m_strName = "another name";
    // The copy has its stops in ascending order, while the original keeps blue at index 1, where
    // it was added. Both still count as equal.
    EXPECT_EQ(turned->m_Stops.front().m_color, BLUE);
    EXPECT_TRUE(PCC::ColorScale::IsEqual(scale, turned));
    turned->m_Stops.front().m_dValue += 1e-6;
    EXPECT_FALSE(PCC::ColorScale::IsEqual(scale, turned));
    EXPECT_FALSE(PCC::ColorScale::IsEqual(scale, nullptr));
    EXPECT_EQ(scale->FindStop({BLUE, 5e-13}), 1);
    EXPECT_EQ(scale->FindStop({GREEN, 0.0}), -1);
}

}  // namespace
