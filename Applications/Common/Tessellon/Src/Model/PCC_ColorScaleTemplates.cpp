/*
 * Supplies the built-in colour scales, the palette for stops, and the archive that holds the
 * users' own scales. Built-in scales come from a fixed table in which position plus one is the id,
 * and their names lead back to it. StoreUserTemplates writes version, count and scales;
 * LoadUserTemplates reads them in the same order. Scales without a name are not stored, and on
 * reading an empty name marks a record that gave no usable scale.
 */
#include "PCC_ColorScaleTemplates.h"

#include "API_Assert.h"
#include "CPI_ConfigSetArchive.h"
#include "PCC_Tokens.h"

#include <algorithm>

namespace PCC {

namespace {

constexpr Color BLUE{0, 0, 255};
constexpr Color GREEN{0, 255, 0};
constexpr Color YELLOW{255, 255, 0};
constexpr Color RED{255, 0, 0};
constexpr Color WHITE{255, 255, 255};
constexpr Color BLACK{0, 0, 0};
constexpr Color LIGHT_GREY{224, 224, 224};

struct SystemTemplateT {
    const char* m_szName;
    int m_iToken;
    std::vector<ColorStop> m_stops;
};

/// In the order of their ids.
const SystemTemplateT COLOR_SCALE_SYSTEM_TEMPLATES[COLOR_SCALE_SYSTEM_TEMPLATES_COUNT] = {
    {"_B>G>Y>R_", V_PCC_CFG_TEMPLATE_1_TOK, {{BLUE, -0.04}, {GREEN, -0.01}, {YELLOW, 0.01}, {RED, 0.04}}},
    {"_B>W>R_", V_PCC_CFG_TEMPLATE_2_TOK, {{BLUE, -0.02}, {WHITE, 0.0}, {RED, 0.02}}},
    {"_R>Y_", V_PCC_CFG_TEMPLATE_3_TOK, {{RED, -0.02}, {YELLOW, 0.02}}},
    {"_R>W_", V_PCC_CFG_TEMPLATE_4_TOK, {{RED, -0.02}, {WHITE, 0.02}}},
    {"_B>W_", V_PCC_CFG_TEMPLATE_5_TOK, {{BLACK, -0.02}, {LIGHT_GREY, 0.02}}},
    {"_B_G_R",
     V_PCC_CFG_TEMPLATE_6_TOK,
     {{BLUE, -0.05}, {BLUE, -0.02}, {GREEN, -0.02}, {GREEN, 0.02}, {RED, 0.02}, {RED, 0.05}}},
};

// The runs add 9 + 8 + 8 + 8 + 7 + 9 = 49 colours, which has to match the array size. Runs that
// start at step 1 leave out the corner colour with which the run before ended.
constexpr std::array<Color, 49> MakeStopColors()
{
    std::array<Color, 49> colors;
    std::size_t count = 0;
    const auto add = [&](int red, int green, int blue) {
        colors[count++] = {static_cast<unsigned char>(red), static_cast<unsigned char>(green),
                           static_cast<unsigned char>(blue)};
    };
    // Eight steps of 32 make 256, one too many for a byte: rise(8) is capped at 255, and fall(8),
    // which would be -1, at 0.
    const auto rise = [](int step) { return std::min(32 * step, 255); };
    const auto fall = [](int step) { return std::max(255 - 32 * step, 0); };

    for (int step = 0; step <= 8; ++step) {
        add(255, rise(step), 0);  // red to yellow
    }
    for (int step = 1; step <= 8; ++step) {
        add(fall(step), 255, 0);  // to green
    }
    for (int step = 1; step <= 8; ++step) {
        add(0, 255, rise(step));  // to cyan
    }
    for (int step = 1; step <= 8; ++step) {
        add(0, fall(step), 255);  // to blue
    }
    for (int step = 1; step <= 7; ++step) {
        add(rise(step), 0, 255);  // to violet
    }
    for (int step = 0; step <= 8; ++step) {
        add(rise(step), rise(step), rise(step));  // black to white
    }
    return colors;
}

// The application's records of the controller: 100 and above belong to its menus.
constexpr int TEMPLATES_ARCHIVE = 1;
// To be changed with the record layout: LoadUserTemplates gives an empty list for another version.
constexpr unsigned TEMPLATES_VERSION = 1;

}  // namespace

constexpr std::array<Color, 49> STOP_COLORS = MakeStopColors();

// Compares squared distances in red, green and blue; the first of equally near colours wins.
// Numbers start at 1: (250, 10, 0) is 25 + 100 = 125 away from red at index 0, nearer than to any
// other, and gives 1.
int FindStopColor(const Color& color)
{
    const auto distance = [&](const Color& other) {
        const int red = color.red - other.red;
        const int green = color.green - other.green;
        const int blue = color.blue - other.blue;
        return red * red + green * green + blue * blue;
    };
    return static_cast<int>(std::ranges::min_element(STOP_COLORS, {}, distance) - STOP_COLORS.begin()) + 1;
}

// Each call builds a scale of its own, so changes to it don't reach the table. Null for an id
// outside the table.
std::shared_ptr<ColorScale> CreateSystemColorScale(int templateId)
{
    const int idx = templateId - 1;
    if (!VERIFY(idx >= 0) || !VERIFY(idx < COLOR_SCALE_SYSTEM_TEMPLATES_COUNT)) {
        return nullptr;
    }
    auto scale = ColorScale::Create();
    scale->m_strName = COLOR_SCALE_SYSTEM_TEMPLATES[idx].m_szName;
    scale->m_Stops = COLOR_SCALE_SYSTEM_TEMPLATES[idx].m_stops;
    VERIFY(scale->CalculateScale());
    return scale;
}

int FindSystemTemplateId(const StringC& name)
{
    for (int idx = 0; idx < COLOR_SCALE_SYSTEM_TEMPLATES_COUNT; ++idx) {
        if (name == COLOR_SCALE_SYSTEM_TEMPLATES[idx].m_szName) {
            return idx + 1;
        }
    }
    return 0;
}

// Needs an id of the table, from 1 on; the 0 that FindSystemTemplateId gives for other names has
// to be caught before.
int GetSystemTemplateToken(int templateId)
{
    return COLOR_SCALE_SYSTEM_TEMPLATES[templateId - 1].m_iToken;
}

// ReadColorScale takes the fields in this same order, so both have to change together.
void WriteColorScale(CPI::ArchiveC* archive, const std::shared_ptr<ColorScale>& scale)
{
    archive->Write(scale->m_strName);
    archive->Write(scale->StopCount());
    for (const ColorStop& stop : scale->m_Stops) {
        archive->Write(stop.m_dValue);
        archive->Write(stop.m_color.ToNumber());
    }
}

void ReadColorScale(CPI::ArchiveC* archive, const std::shared_ptr<ColorScale>& scale)
{
    scale->m_Stops.clear();
    StringC name;
    int count = 0;
    if (!archive->Read(name) || !archive->Read(count) || count > MAX_STOPS) {
        return;
    }
    // Collected apart from the scale, so that a record that breaks off leaves it without stops
    // rather than with some of them.
    std::vector<ColorStop> stops;
    for (int i = 0; i < count; ++i) {
        double value = 0.0;
        unsigned color = 0;
        if (!archive->Read(value) || !archive->Read(color)) {
            return;
        }
        stops.push_back({Color::FromNumber(color), value});
    }
    scale->m_Stops = std::move(stops);
    // The name is set only with two stops or more, as CalculateScale needs them; LoadUserTemplates
    // drops a scale whose name stayed empty.
    if (scale->StopCount() > 1) {
        scale->m_strName = name;
        VERIFY(scale->CalculateScale());
    }
}

ColorScaleListT LoadUserTemplates(int applicationId)
{
    ColorScaleListT scales;
    CPI::SystemArchiveC archive(applicationId, TEMPLATES_ARCHIVE);
    unsigned version = 0;
    int count = 0;
    if (!archive.Load() || !archive.GetVersionNumber(&version) || version != TEMPLATES_VERSION ||
        !archive.Read(count) || count > MAX_USER_TEMPLATES) {
        return scales;
    }
    for (int i = 0; i < count; ++i) {
        const auto scale = ColorScale::Create();
        ReadColorScale(&archive, scale);
        if (!scale->m_strName.IsEmpty()) {
            scales.push_back(scale);
        }
    }
    return scales;
}

bool StoreUserTemplates(int applicationId, const ColorScaleListT& scales)
{
    const auto hasName = [](const std::shared_ptr<ColorScale>& scale) { return !scale->m_strName.IsEmpty(); };

    CPI::SystemArchiveC archive(applicationId, TEMPLATES_ARCHIVE);
    archive.SetVersionNumber(TEMPLATES_VERSION);
    // Counts only the scales that the loop below writes, as LoadUserTemplates reads that many
    // records.
    archive.Write(static_cast<int>(std::ranges::count_if(scales, hasName)));
    for (const auto& scale : scales) {
        if (hasName(scale)) {
            WriteColorScale(&archive, scale);
        }
    }
    return VERIFY(archive.Store());
}

}  // namespace PCC
