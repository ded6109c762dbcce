/*
 * Checks the colour scales that come with the system, their file format and the templates a user
 * keeps. Scales are written to a file whose bytes are compared, and read back through a callback
 * that gets one scale at a time. The fixture points the sensor root to a temporary folder, so that
 * stored templates of one test don't reach another.
 */
#include "PCC_ColorScaleTemplates.h"

#include "CPI_Sensor.h"
#include "IO_IOException.h"
#include "PCC_Tokens.h"
#include "TST_TempFolder.h"

#include <gtest/gtest.h>
#include <boost/property_tree/exceptions.hpp>
#include <fstream>

namespace {

class ColorScaleTemplatesTest : public testing::Test {
protected:
    ColorScaleTemplatesTest() { CPI::Sensor()->SetRoot(StringC(m_folder.GetPath().string())); }

    StringC GetFile() const { return StringC((m_folder.GetPath() / "scales.xml").string()); }

    // Binary mode keeps line ends as they are, so that the comparison covers the very bytes.
    std::string ReadFile() const
    {
        std::ifstream file(m_folder.GetPath() / "scales.xml", std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }

    /// Names and numbers of stops that come before the end or a fault.
    std::string Read(const std::string& xml, bool& failed) const
    {
        std::ofstream(m_folder.GetPath() / "scales.xml") << xml;
        std::string found;
        failed = false;
        try {
            PCC::ReadColorScaleFile(GetFile(), [&](const auto& scale) {
                // Collected in the callback, so that scales delivered before an exception remain
                // in the result.
                found += scale->m_strName.ToUtf8() + std::to_string(scale->StopCount()) + " ";
            });
        } catch (const boost::property_tree::ptree_error&) {
            failed = true;
        } catch (const IO::IOException&) {
            failed = true;
        }
        return found;
    }

    TST::TempFolderC m_folder;
};

// Stops alternate between black and red from -0.04 upwards in steps of 0.04: two stops give black
// at -0.04 and red at 0.
std::shared_ptr<PCC::ColorScale> MakeScale(const StringC& name, int stops = 2)
{
    auto scale = PCC::ColorScale::Create();
    scale->m_strName = name;
    for (int i = 0; i < stops; ++i) {
        scale->AddStop({{static_cast<unsigned char>(255 * (i % 2)), 0, 0}, -0.04 + 0.04 * i});
    }
    scale->CalculateScale();
    return scale;
}

TEST_F(ColorScaleTemplatesTest, HasSixOfTheSystem)
{
    for (int id = 1; id <= 6; ++id) {
        const auto scale = PCC::CreateSystemColorScale(id);
        EXPECT_EQ(PCC::FindSystemTemplateId(scale->m_strName), id);
        for (const auto& stop : scale->m_Stops) {
            // FindStopColor counts from 1, hence the - 1 for the array. Equality means that a stop
            // of the system has exactly one of the colours on offer, not just a similar one.
            EXPECT_EQ(PCC::STOP_COLORS[PCC::FindStopColor(stop.m_color) - 1], stop.m_color);
        }
    }
    EXPECT_EQ(PCC::FindSystemTemplateId("_B_G_R_"), 0);

    // Hard changes: blue below green, green below red.
    const auto banded = PCC::CreateSystemColorScale(6);
    ASSERT_EQ(banded->StopCount(), 6);
    EXPECT_EQ(banded->m_Stops[1].m_color, (PCC::Color{0, 0, 255}));
    EXPECT_EQ(banded->m_Stops[2].m_color, (PCC::Color{0, 255, 0}));
    EXPECT_EQ(banded->m_Stops[4].m_color, (PCC::Color{255, 0, 0}));
}

TEST_F(ColorScaleTemplatesTest, OffersTheseColorsForStops)
{
    // Ids count from 1, and the neighbours listed here differ by 32 in one channel: id 2 has 0x20
    // in green, and in id 10 red is down from 255 to 223, which is 0xdf.
    const std::pair<int, const char*> colors[] = {{1, "#ff0000"},  {2, "#ff2000"},  {9, "#ffff00"},  {10, "#dfff00"},
                                                  {17, "#00ff00"}, {18, "#00ff20"}, {25, "#00ffff"}, {26, "#00dfff"},
                                                  {33, "#0000ff"}, {34, "#2000ff"}, {40, "#e000ff"}, {41, "#000000"},
                                                  {48, "#e0e0e0"}, {49, "#ffffff"}};
    for (const auto& [id, text] : colors) {
        EXPECT_EQ(PCC::ColorToRgbText(PCC::STOP_COLORS[id - 1]), text);
    }
    // This colour isn't in the table, so the nearest entry counts, which is pure red.
    EXPECT_EQ(PCC::FindStopColor({250, 3, 2}), 1);
}

TEST_F(ColorScaleTemplatesTest, WritesFilesThatOthersRead)
{
    // The name tests escaping and encoding: the less-than sign is escaped, and the characters
    // beyond ASCII take two and four bytes of UTF-8. A colour is stored as a number with red in
    // the low byte, so red is 255.
    ASSERT_TRUE(PCC::WriteColorScaleFile(GetFile(), {MakeScale(L"a < b \x00e9 \x1f600")}));
    EXPECT_EQ(ReadFile(),
              "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n<ColorScales><ColorScale id=\"a &lt; b \xc3\xa9 "
              "\xf0\x9f\x98\x80\"><Stop value=\"-0.04\" color=\"0\"/><Stop value=\"0\" color=\"255\"/></ColorScale>"
              "</ColorScales>");
    bool failed = false;
    // The literal is split because the hex escape before it would otherwise swallow the digit 2.
    EXPECT_EQ(Read(ReadFile(), failed),
              "a < b \xc3\xa9 \xf0\x9f\x98\x80"
              "2 ");
    EXPECT_FALSE(failed);

    ASSERT_TRUE(PCC::WriteColorScaleFile(GetFile(), {}));
    EXPECT_EQ(ReadFile(), "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n<ColorScales/>");
    EXPECT_FALSE(PCC::WriteColorScaleFile("/nowhere/scales.xml", {}));
}

TEST_F(ColorScaleTemplatesTest, ReadsUpToAFault)
{
    const std::string good = "<ColorScale id='A'><Stop value=' 1.5 ' color=' 255 ' x='1'/><Note/></ColorScale>";
    std::string nested;
    // Opens 50000 elements and closes them all, so the text is well-formed and is refused for its
    // depth.
    for (const char* tag : {"<a>", "</a>"}) {
        for (int i = 0; i < 50000; ++i) {
            nested += tag;
        }
    }
    // A wrong encoding, excessive depth or a missing end gives no scale at all, while a scale
    // without a name is noticed after A was delivered. Unknown elements and attributes and spaces
    // around numbers are accepted.
    const struct {
        const char* m_szName;
        std::string m_xml;
        const char* m_szFound;
        bool m_bFailed;
    } cases[] = {
        {"more than we write", "<!-- x -->\n<ColorScales>\n <Other/>" + good + "\n</ColorScales>", "A1 ", false},
        {"no name", "<ColorScales>" + good + "<ColorScale/></ColorScales>", "A1 ", true},
        {"a word for a colour",
         "<ColorScales><ColorScale id='B'><Stop value='1' color='red'/></ColorScale></ColorScales>", "", true},
        {"no value", "<ColorScales><ColorScale id='B'><Stop color='1'/></ColorScale></ColorScales>", "", true},
        {"name in another code page", "<ColorScales>" + good + "<ColorScale id='\xe9'/></ColorScales>", "", true},
        {"nested without end", "<ColorScales>" + good + nested + "</ColorScales>", "", true},
        {"something else", "<Points/>", "", true},
        {"cut off", "<ColorScales>" + good, "", true},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        bool failed = false;
        EXPECT_EQ(Read(c.m_xml, failed), c.m_szFound);
        EXPECT_EQ(failed, c.m_bFailed);
    }
}

TEST_F(ColorScaleTemplatesTest, KeepsThoseOfTheUser)
{
    EXPECT_TRUE(PCC::LoadUserTemplates(PCC::AT_AppId).empty());
    // The scale without a name isn't kept; the other two come back in their order.
    ASSERT_TRUE(PCC::StoreUserTemplates(PCC::AT_AppId, {MakeScale("A", 32), MakeScale(""), MakeScale("B")}));
    const auto scales = PCC::LoadUserTemplates(PCC::AT_AppId);
    ASSERT_EQ(scales.size(), 2u);
    EXPECT_EQ(scales[0]->StopCount(), 32);
    EXPECT_EQ(scales[1]->m_strName, StringC("B"));
    EXPECT_TRUE(PCC::ColorScale::IsEqual(scales[1], MakeScale("B")));

    // Storing 51 scales succeeds, yet loading gives none of them, nor A and B from before.
    ASSERT_TRUE(PCC::StoreUserTemplates(PCC::AT_AppId, PCC::ColorScaleListT(51, MakeScale("C"))));
    EXPECT_TRUE(PCC::LoadUserTemplates(PCC::AT_AppId).empty());
}

TEST(Tokens, HaveTheirTexts)
{
    EXPECT_EQ(PCC::MT_PCC_TOOLS_CREATE_REPORT_TOK, 45);
    EXPECT_EQ(StringC(PCC::AT_AppId, PCC::MT_PCC_TOOLS_SECTIONS_TOK), StringC("Cross sections"));
    EXPECT_EQ(StringC(PCC::AT_AppId, PCC::P_PCC_POINT_COUNT_LIMIT_TOK), StringC("(up to %d points)"));
}

}  // namespace
