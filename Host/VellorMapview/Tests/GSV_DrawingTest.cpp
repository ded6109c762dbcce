/*
 * Compares what a map draws with what was put on it. Some tests save the map as a PNG and read
 * colours at computed places; others search the SVG text from Draw for vertices, names and the
 * scale bar. Both convert coordinates with left, top and scale of the window in the map's state,
 * which they read after drawing so that it fits the result. SVG numbers are tenths of a pixel, and
 * the saved picture has two pixels for one of the drawing in each direction.
 */
#include "GSV_MapTest.h"
#include "SDI_ImgImage.h"

#include <png.h>
#include <numbers>
#include <regex>
#include <set>

namespace {

/// A picture that was written, as other programs read it.
class ReadPictureC {
public:
    // The order matters to libpng: the version must be set before reading begins, which fills in
    // the size and the format of the file. The format is then replaced by plain RGB, and the
    // buffer size follows from both. A row stride of 0 packs the rows without padding, on which
    // GetColour relies.
    explicit ReadPictureC(const std::filesystem::path& file)
    {
        m_image.version = PNG_IMAGE_VERSION;
        png_image_begin_read_from_file(&m_image, file.c_str());
        m_image.format = PNG_FORMAT_RGB;
        m_pixels.resize(PNG_IMAGE_SIZE(m_image));
        EXPECT_NE(png_image_finish_read(&m_image, nullptr, m_pixels.data(), 0, nullptr), 0) << m_image.message;
    }
    int GetWidth() const { return static_cast<int>(m_image.width); }
    int GetHeight() const { return static_cast<int>(m_image.height); }
    /// As "#rrggbb".
    std::string GetColour(double x, double y) const
    {
        // Fractions are cut off, and the place must lie inside the picture. In one 1600 wide,
        // (2.7, 1.2) is pixel 2 of row 1 and starts at byte (1600 + 2) * 3 = 4806.
        const png_byte* pixel = &m_pixels[(std::size_t(y) * m_image.width + std::size_t(x)) * 3];
        char text[8];
        std::snprintf(text, sizeof text, "#%02x%02x%02x", pixel[0], pixel[1], pixel[2]);
        return text;
    }

private:
    // libpng wants the structure zeroed before its first use.
    png_image m_image{};
    std::vector<png_byte> m_pixels;
};

class DrawingTest : public MapTestC {
protected:
    // Draws first, so that the picture and the window read afterwards belong together. The drawing
    // is 800 by 600, the picture twice that. Each call writes to the same path, but the pixels are
    // held in memory, so an earlier result stays valid.
    ReadPictureC TakePicture()
    {
        Draw();
        const auto file = m_folder.GetPath() / "Map.png";
        SDI::ImgImageC record;
        EXPECT_TRUE(m_pMap->SavePicture(file, record));
        EXPECT_EQ(record.GetWidth(), 1600);
        EXPECT_EQ(record.GetHeight(), 1200);
        return ReadPictureC(file);
    }
};

TEST_F(DrawingTest, ThousandsOfDotsStandWhereTheyWereMeasuredInTheirColours)
{
    // 4800 dots, so that 4000 colours are nearly one for each dot while 7 are shared by hundreds.
    constexpr int columns = 80, rows = 60;
    // A colour scale has few colours; a cloud that was photographed has thousands.
    for (const int colours : {7, 4000}) {
        SCOPED_TRACE(colours);
        m_pItems->Clear();
        const auto getColour = [colours](int row, int column) {
            char text[16];
            // The remainder is taken before the product, so the largest value is 3999 * 16 =
            // 63984, which still fits four hex digits. Row 12, column 3 is dot 963: with 7 colours
            // it has remainder 4 and becomes #800040, with 4000 it becomes #803c30.
            std::snprintf(text, sizeof text, "#80%04x", (row * columns + column) % colours * 16);
            return std::string(text);
        };
        for (int row = 0; row < rows; ++row) {
            for (int column = 0; column < columns; ++column) {
                const GSV::CoordPntC place(5'200'000 + row, 600'000 + column, 0);
                m_pItems->AddPoint(place, 5, getColour(row, column).c_str());
            }
        }
        // Lies exactly on the dot of row 30, column 40 and was added later, so its colour must win
        // there. The next one does the same in row 31 but has a label.
        m_pItems->AddPoint({5'200'030, 600'040, 0}, 5, "orange");
        m_pItems->AddPoint({5'200'031, 600'040, 0}, 5, "red", "drawn on its own");
        m_pMap->ZoomAll();
        const ReadPictureC picture = TakePicture();
        ASSERT_EQ(picture.GetWidth(), 1600);
        ASSERT_EQ(picture.GetHeight(), 1200);

        const auto window = GetState()["window"];
        const auto getShown = [&](int row, int column) {
            // The window's scale is in pixels of the drawing per metre, hence the factor 2 for the
            // picture. Rows count downwards while northings grow upwards, so the height is taken
            // from the top.
            const double scale = window["scale"].get<double>() * 2;
            return picture.GetColour((600'000 + column - window["left"].get<double>()) * scale,
                                     (window["top"].get<double>() - 5'200'000 - row) * scale);
        };
        // The first and the last dot are opposite corners of the grid, where a wrong scale or
        // offset shows most.
        for (const auto& [row, column] : {std::pair(0, 0), {59, 79}, {12, 3}, {45, 66}}) {
            EXPECT_EQ(getShown(row, column), getColour(row, column)) << row << " " << column;
        }
        EXPECT_EQ(getShown(30, 40), "#ffa500") << "the last one lies on top";
        EXPECT_EQ(getShown(31, 40), "#ff0000");
    }
}

TEST_F(DrawingTest, ALineOfThousandsOfVerticesIsDrawnWithTheFewWhereItBends)
{
    // A straight, a quarter of a circle, a way to and fro, and a stretch that is walked up and down in small steps.
    GSV::CoordPntVecT line;
    const auto add = [&](double east, double north) { line.push_back({5200000 + north, 600000 + east, 100}); };
    for (int i = 0; i < 2000; ++i) {
        add(i * 0.05, 0);
    }
    for (int i = 0; i < 2000; ++i) {
        // Runs from the end of the straight at (100, 0) to just short of (150, 50), around the
        // centre (100, 50).
        const double angle = i * std::numbers::pi / 4000;
        add(100 + 50 * std::sin(angle), 50 - 50 * std::cos(angle));
    }
    // A spike that comes back on itself. Leaving out its tip at 90 would put that vertex 30 m off
    // the drawn line.
    add(150, 90);
    add(150, 60);
    for (int i = 0; i < 200; ++i) {
        // Swings by 3 m every half metre. At 4.8 pixels per metre that is about 14 pixels, too
        // much to smooth away, so these 200 vertices have to stay.
        add(140 - i * 0.5, 60 + i % 2 * 3);
    }
    m_pItems->AddLine(line, 0, "#123456");
    m_pMap->ZoomAll();
    const std::string path = GetPath("#123456");
    const auto window = GetState()["window"];

    std::vector<std::pair<double, double>> drawn;
    const std::regex vertex("[ML](-?\\d+) (-?\\d+)");
    for (std::sregex_iterator found(path.begin(), path.end(), vertex), end; found != end; ++found) {
        drawn.emplace_back(std::stod((*found)[1]) / 10, std::stod((*found)[2]) / 10);
    }
    // Of the other 4002 vertices fewer than 50 may be left, the arc included.
    EXPECT_LT(drawn.size(), 250U) << "200 of them are the small steps";
    // Distance in pixels from a place to the nearest piece of the drawn line. The foot is clamped
    // to the piece: from (0, 0) to (10, 0), the place (12, 1) gives 1.2, is held at 1 and lies
    // 2.24 from the end.
    const auto getDistance = [&](double x, double y) {
        double nearest = 1e9;
        for (std::size_t i = 1; i < drawn.size(); ++i) {
            const auto [x0, y0] = drawn[i - 1];
            const double h = drawn[i].first - x0, v = drawn[i].second - y0;
            const double along = std::clamp(((x - x0) * h + (y - y0) * v) / (h * h + v * v), 0.0, 1.0);
            nearest = std::min(nearest, std::hypot(x0 + along * h - x, y0 + along * v - y));
        }
        return nearest;
    };
    // Measures the vertices that were put in, not those drawn, so a bend that was left out counts
    // with its full distance.
    double furthest = 0;
    for (const GSV::CoordPntC& point : line) {
        const double scale = window["scale"];
        furthest = std::max(furthest, getDistance((point.GetEasting() - window["left"].get<double>()) * scale,
                                                  (window["top"].get<double>() - point.GetNorthing()) * scale));
    }
    EXPECT_LT(furthest, 0.7) << "pixels";
}

TEST_F(DrawingTest, AnArrowStraightUpIsADotOnThePlan)
{
    // The two dots give the map its extent and put the arrow in the middle.
    m_pItems->AddPoint({0, 0, 100}, 5, "black");
    m_pItems->AddPoint({10, 10, 100}, 5, "black");
    // Computed from coordinates in a national grid, the foot lies a hair beside the point.
    m_pItems->AddArrow({{5, 5, 100}, {5 + 1e-9, 5, 100.02}}, 0, 3, "#ff0000");
    m_pMap->ZoomAll();
    const ReadPictureC picture = TakePicture();
    const auto window = GetState()["window"];
    const double scale = window["scale"].get<double>() * 2;
    const double x = (5 - window["left"].get<double>()) * scale, y = (window["top"].get<double>() - 5) * scale;
    EXPECT_EQ(picture.GetColour(x, y), "#ff0000");
    // The foot and the tip differ by a billionth of a metre to the north. An arrow given that
    // direction would have a shaft above the dot; the same colour above and to the right shows
    // that there is none.
    EXPECT_EQ(picture.GetColour(x, y - 16), picture.GetColour(x + 16, y)) << "leads nowhere";
}

TEST_F(DrawingTest, NamesAtOnePlaceStandBesideEachOther)
{
    StoreAt("SW", 0, 0);
    StoreAt("NE", 100, 100);
    const auto point = StoreAt("T1", 50, 50);
    ODM::DbTechnicalPointC::Create(GetJob(), point->GetAbstractPoint(), point->GetPosition());  // its peg
    for (const char* name : {"1", "102", "A"}) {
        StoreAt(name, 50, 50);
    }
    const std::string svg = Draw();
    std::set<std::string> places, names;
    // Catches the attributes, which hold the position, and the whole name. A second T1 for the peg
    // at a place of its own would make five places.
    const std::regex text("<text([^>]*)>(T1|1|102|A)<");
    for (std::sregex_iterator found(svg.begin(), svg.end(), text), end; found != end; ++found) {
        places.insert((*found)[1]);
        names.insert((*found)[2]);
    }
    EXPECT_EQ(places.size(), 4U) << svg;
    EXPECT_EQ(names.size(), 4U) << svg;
}

// A box in pixels of the drawing, with y growing downwards, so the top is the smaller number.
struct NameT {
    std::string m_strText;
    double m_dLeft, m_dTop, m_dRight, m_dBottom;
};

/// The names of a drawing. No letter is narrower or lower than this.
std::vector<NameT> ReadNames(const std::string& svg)
{
    constexpr double letter = 7.0, height = 9.0;
    std::vector<NameT> names;
    // With the anchor at the end, x is the right edge of the text. P150 at x 1000 and y 500 is
    // then 28 wide and reaches from 72 to 100 and from 41 to 50; without the anchor it would start
    // at 100.
    const std::regex text("<text( text-anchor=\"end\")? x=\"(-?\\d+)\" y=\"(-?\\d+)\">([^<]*)<");
    for (std::sregex_iterator found(svg.begin(), svg.end(), text), end; found != end; ++found) {
        const double x = std::stod((*found)[2]) / 10, y = std::stod((*found)[3]) / 10;
        const double width = letter * static_cast<double>((*found)[4].length());
        const double left = (*found)[1].matched ? x - width : x;
        names.push_back({(*found)[4], left, y - height, left + width, y});
    }
    return names;
}

TEST_F(DrawingTest, InACrowdNamesCoverNoPointAndTheChosenOneHasItsName)
{
    constexpr int columns = 20;
    GSV::ObjectKeyC chosen;
    // The second round keeps the 300 points of the first and adds 200. Point 150 exists by then,
    // so the key found in the first round stays in use.
    for (const int rows : {15, 25}) {  // more than 400 points have no names
        SCOPED_TRACE(rows);
        for (int i = 0; i < rows * columns; ++i) {
            if (const StringC name("P" + std::to_string(i)); ODM::DbAbstractPointC::Find(GetJob(), name).IsNull()) {
                const auto point = StoreAt(name, i / columns, i % columns * 1.5);
                chosen = i == 150 ? GetKey(point) : chosen;
            }
        }
        // The point chosen in the first round would keep its name in the second, where none is
        // expected before the choice.
        m_pMap->GetSelection()->Clear();
        const std::vector<NameT> others = ReadNames(Draw());
        EXPECT_EQ(others.empty(), rows == 25);
        const auto window = GetState()["window"];
        const double scale = window["scale"];
        const auto countCovered = [&](const NameT& name) {
            // Adds up one for each point strictly inside the box, the name's own point included.
            int covered = 0;
            for (int i = 0; i < rows * columns; ++i) {
                const double x = (i % columns * 1.5 - window["left"].get<double>()) * scale;
                const double y = (window["top"].get<double>() - i / columns) * scale;
                covered += x > name.m_dLeft && x < name.m_dRight && y > name.m_dTop && y < name.m_dBottom;
            }
            return covered;
        };
        for (const NameT& name : others) {
            EXPECT_EQ(countCovered(name), 0) << name.m_strText;
        }

        m_pMap->GetSelection()->Select(chosen);
        // Uses the window from before the choice, so it also relies on a selection leaving the map
        // where it is. Point 150 is in row 7, column 10, at north 7 and east 15.
        const double x = (150 % columns * 1.5 - window["left"].get<double>()) * scale;
        const double y = (window["top"].get<double>() - 150 / columns) * scale;
        bool hasName = false;
        for (const NameT& name : ReadNames(Draw())) {
            hasName = hasName || name.m_strText == "P150";
            // Applies to the chosen point's own name as well: it must stand 16 pixels clear on at
            // least one side.
            constexpr double frame = 16.0;
            EXPECT_TRUE(name.m_dRight < x - frame || name.m_dLeft > x + frame || name.m_dBottom < y - frame ||
                        name.m_dTop > y + frame)
                << name.m_strText << " covers the chosen point";
        }
        EXPECT_TRUE(hasName);
    }
}

TEST_F(DrawingTest, NoNameSpoilsTheMap)
{
    // XML 1.0 allows none of these characters, not even escaped, so one that got into the SVG
    // would make the whole drawing unreadable and not just the name.
    for (const wchar_t character : {L'\x01', L'\xFFFE', L'\xFFFF'}) {
        StoreAt(StringC(std::wstring(L"A") + character), 0, 0);
    }
    EXPECT_EQ(TakePicture().GetWidth(), 1600) << "readable for any reader of XML";
}

TEST_F(DrawingTest, TheScaleBarIsAsLongAsItSays)
{
    StoreAt("SW", 0, 0);
    StoreAt("NE", 300, 300);
    // Reads the length of the bar in tenths of a pixel and the text beside it. At 1.8 pixels per
    // metre, a bar that says 50 m is 90 pixels long and is written as h900.
    const std::regex scale("h(\\d+)v-60\"/><text class=\"length\"[^>]*>([0-9.]+) m<");
    // Zoom multiplies the scale it finds, so the rounds build on each other and the bar has to
    // change its length in metres.
    for (const double zoom : {1.0, 7.0, 900.0}) {
        m_pMap->Zoom(zoom, 50, 50);
        const std::string svg = Draw();
        std::smatch found;
        ASSERT_TRUE(std::regex_search(svg, found, scale)) << svg;
        EXPECT_NEAR(std::stod(found[1]) / 10, std::stod(found[2]) * GetScale(), 0.1) << found[0];
    }
    // Matches a text that is just N, so the point NE does not count.
    EXPECT_NE(Draw().find(">N<"), std::string::npos);
    m_pMap->ShowView(GSV::VT_CrossSection);
    EXPECT_EQ(Draw().find(">N<"), std::string::npos) << "a section has no north";
}

}  // namespace
