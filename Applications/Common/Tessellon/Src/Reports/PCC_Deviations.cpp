/*
 * Picks the largest separate deviations out of a cloud and draws all of them as a PNG picture,
 * with helpers that name directions and encode bytes. FindPeaks and DeviationPicture rely on the
 * order that SortLargestFirst makes: the search lets the first one in a neighbourhood win, and the
 * drawing runs backwards. The picture is finished in the constructor: ChooseView sets origin, axes
 * and edges in metres, and Draw and GetPlace turn points into places with them.
 */
#include "PCC_Deviations.h"

#include "API_Assert.h"
#include "PCC_ColorScale.h"

#include <png.h>
#include <algorithm>
#include <cmath>
#include <numbers>
#include <unordered_set>

namespace PCC {
namespace {

/// The cubes of space in which a deviation was seen already, by its sign.
class CubesC {
public:
    CubesC(const Point& origin, double size) : m_origin(origin), m_dSize(size) {}

    /// False when this cube or one beside it was entered before.
    bool Enter(const DeviationT& deviation)
    {
        const Point place = deviation.m_point.Subtract(m_origin);
        const std::int64_t cube[] = {GetNumber(place.x), GetNumber(place.y), GetNumber(place.z)};
        const bool isPositive = deviation.m_dDistance > 0.0;
        // The cube stays entered even when a neighbour denies the peak below. So a bulge whose
        // sizes fall off from its top blocks the cubes around it step by step and yields one peak.
        if (!m_entered.insert(GetKey(cube[0], cube[1], cube[2], isPositive)).second) {
            return false;
        }
        int neighbours = 0;
        // The three base-3 digits of i are the offsets: 0 is (-1, -1, -1), 13 is the cube itself
        // and 26 is (1, 1, 1). The cube itself was just entered, so a count of 1 means that no
        // neighbour was.
        for (int i = 0; i < 27; ++i) {
            neighbours += static_cast<int>(
                m_entered.count(GetKey(cube[0] + i % 3 - 1, cube[1] + i / 3 % 3 - 1, cube[2] + i / 9 - 1, isPositive)));
        }
        return neighbours == 1;
    }

private:
    // Rounds down, not towards zero: at a size of 2, -0.5 belongs to cube -1. A plain cast would
    // make cube 0 twice as wide.
    std::int64_t GetNumber(double metres) const { return static_cast<std::int64_t>(std::floor(metres / m_dSize)); }

    static std::uint64_t GetKey(std::int64_t x, std::int64_t y, std::int64_t z, bool isPositive)
    {
        // Three numbers of 21 bits and one bit for the sign fill the 64 bits. Negative numbers
        // wrap, -1 to 2097151, so cubes 2097152 apart on an axis share a key.
        constexpr int bits = 21;
        constexpr std::uint64_t mask = (1U << bits) - 1;
        const auto cut = [](std::int64_t number) { return static_cast<std::uint64_t>(number) & mask; };
        return ((cut(x) << bits | cut(y)) << bits | cut(z)) << 1 | (isPositive ? 1 : 0);
    }

    Point m_origin;
    double m_dSize;
    std::unordered_set<std::uint64_t> m_entered;
};

struct RangeT {
    double m_dFrom = NOT_SET;
    double m_dTo = -NOT_SET;

    void Add(double value)
    {
        m_dFrom = std::min(m_dFrom, value);
        m_dTo = std::max(m_dTo, value);
    }
    double GetLength() const { return m_dTo - m_dFrom; }
};

/// In which the points spread most, seen from above; to the east.
Point FindMainDirection(const std::vector<DeviationT>& deviations, const Point& origin)
{
    double x = 0.0, y = 0.0, xx = 0.0, yy = 0.0, xy = 0.0;
    for (const DeviationT& deviation : deviations) {
        const Point place = deviation.m_point.Subtract(origin);
        x += place.x;
        y += place.y;
        xx += place.x * place.x;
        yy += place.y * place.y;
        xy += place.x * place.y;
    }
    const auto count = static_cast<double>(deviations.size());
    // The direction of greatest variance, from the sums about the mean. For points on a line to
    // the north-east the variances are equal and the angle is 45 degrees. Halving keeps it within
    // 90 degrees of east on either side, so the result never points west.
    const double angle = std::atan2(2.0 * (xy - x * y / count), (xx - x * x / count) - (yy - y * y / count)) / 2.0;
    return {std::cos(angle), std::sin(angle), 0.0};
}

const char* GetCompassPoint(const Point& direction)
{
    constexpr const char* names[] = {"north", "north-east", "east", "south-east",
                                     "south", "south-west", "west", "north-west"};
    // With x before y the angle counts clockwise from north: east gives 2, west gives -2, which
    // the next line turns into 6.
    const double eighths = std::atan2(direction.x, direction.y) / (std::numbers::pi / 4.0);
    return names[(static_cast<int>(std::lround(eighths)) + 8) % 8];
}

}  // namespace

void SortLargestFirst(std::vector<DeviationT>& deviations)
{
    std::ranges::sort(deviations, std::greater(),
                      [](const DeviationT& deviation) { return std::abs(deviation.m_dDistance); });
}

std::vector<std::size_t> FindPeaks(const std::vector<DeviationT>& largestFirst, double distance, std::size_t most)
{
    std::vector<std::size_t> peaks;
    if (largestFirst.empty() || !VERIFY(distance > 0.0)) {
        return peaks;
    }
    // The edge equals the distance, so two points closer than that lie in the same cube or in
    // touching ones. Counting from the largest deviation keeps the cube numbers small.
    CubesC cubes(largestFirst.front().m_point, distance);
    for (std::size_t i = 0; i < largestFirst.size() && peaks.size() < most; ++i) {
        if (cubes.Enter(largestFirst[i])) {
            peaks.push_back(i);
        }
    }
    return peaks;
}

DeviationPicture::DeviationPicture(const std::vector<DeviationT>& largestFirst, const ColorScale& scale)
{
    if (VERIFY(!largestFirst.empty())) {
        ChooseView(largestFirst);
        Draw(largestFirst, scale);
    }
}

void DeviationPicture::ChooseView(const std::vector<DeviationT>& deviations)
{
    constexpr double marginShare = 0.02;
    constexpr double leastMargin = 0.05;

    m_origin = deviations.front().m_point;
    const Point along = FindMainDirection(deviations, m_origin);
    const Point across{-along.y, along.x, 0.0};
    RangeT depth, height;
    for (const DeviationT& deviation : deviations) {
        const Point place = deviation.m_point.Subtract(m_origin);
        depth.Add(DotProduct(place, across));
        height.Add(place.z);
    }
    // A wall is higher than it is deep: 20 m long, 0.3 m deep and 4 m high is seen from the front.
    // Otherwise the members keep their initial values, the view from above with east to the right.
    if (depth.GetLength() < height.GetLength()) {
        m_right = along;
        m_up = {0.0, 0.0, 1.0};
        // The viewer stands to the right of the main direction: when that leads east, this gives
        // south, from where east is on the right.
        m_strViewpoint = GetCompassPoint({along.y, -along.x, 0.0});
    }
    RangeT right, up;
    for (const DeviationT& deviation : deviations) {
        const Point place = deviation.m_point.Subtract(m_origin);
        right.Add(DotProduct(place, m_right));
        up.Add(DotProduct(place, m_up));
    }
    // A longest side of 100 m gets 2 m on each edge, one of 1 m gets the least margin of 0.05 m.
    // That minimum also keeps width and height above zero when the points coincide, as Draw
    // divides by them.
    const double margin = std::max(leastMargin, marginShare * std::max(right.GetLength(), up.GetLength()));
    m_dLeft = right.m_dFrom - margin;
    m_dTop = up.m_dTo + margin;
    m_dWidth = right.GetLength() + 2.0 * margin;
    m_dHeight = up.GetLength() + 2.0 * margin;
}

DeviationPicture::PlaceT DeviationPicture::GetPlace(const Point& point) const
{
    const Point place = point.Subtract(m_origin);
    // Down is counted from the upper edge, so the upward share is subtracted.
    return {DotProduct(place, m_right) - m_dLeft, m_dTop - DotProduct(place, m_up)};
}

void DeviationPicture::Draw(const std::vector<DeviationT>& largestFirst, const ColorScale& scale)
{
    constexpr double longestSide = 1400.0;
    constexpr int leastDot = 3, largestDot = 14;
    constexpr int colours = 250;

    // The longer side gets 1400 pixels: 70 m by 35 m makes 20 pixels per metre and a picture of
    // 1400 by 700.
    const double pixelsPerMetre = longestSide / std::max(m_dWidth, m_dHeight);
    const int width = std::max(1, static_cast<int>(m_dWidth * pixelsPerMetre));
    const int height = std::max(1, static_cast<int>(m_dHeight * pixelsPerMetre));
    // As large as the points lie apart, so that they cover what was measured and nothing else.
    const double spacing = std::sqrt(static_cast<double>(width) * height / static_cast<double>(largestFirst.size()));
    // The factor lets neighbouring dots overlap: 39200 points on 1400 by 700 pixels lie 5 apart
    // and get dots of 7.
    const int dot = std::clamp(static_cast<int>(std::lround(1.4 * spacing)), leastDot, largestDot);

    std::vector<std::uint8_t> pixels(static_cast<std::size_t>(width) * static_cast<std::size_t>(height));
    const auto paint = [&](int centreColumn, int centreRow, std::uint8_t colour) {
        const double radius = dot / 2.0;
        for (int row = 0; row < dot; ++row) {
            const double away = row + 0.5 - radius;
            const int half = static_cast<int>(std::lround(std::sqrt(radius * radius - away * away)));
            const int y = centreRow + row - dot / 2;
            for (int x = std::max(0, centreColumn - half); x < std::min(width, centreColumn + half + dot % 2); ++x) {
                if (y >= 0 && y < height) {
                    pixels[static_cast<std::size_t>(y) * static_cast<std::size_t>(width) +
                           static_cast<std::size_t>(x)] = colour;
                }
            }
        }
    };
    // The largest last: what matters is never covered.
    for (auto deviation = largestFirst.rbegin(); deviation != largestFirst.rend(); ++deviation) {
        const PlaceT place = GetPlace(deviation->m_point);
        const double share = (deviation->m_dDistance - scale.m_dMinimum) / scale.m_dRange;
        // Indices run from 1 to 250, as 0 is the ground; the middle of the scale gives 126. Values
        // beyond the scale take the colour at its end.
        const int colour = 1 + static_cast<int>(std::lround(std::clamp(share, 0.0, 1.0) * (colours - 1)));
        paint(static_cast<int>(place.m_dRight * pixelsPerMetre), static_cast<int>(place.m_dDown * pixelsPerMetre),
              static_cast<std::uint8_t>(colour));
    }

    std::vector<std::uint8_t> palette(4);  // the first is the empty ground
    for (int i = 0; i < colours; ++i) {
        // Entry i + 1 gets the colour at i / 249 of the scale, which mirrors the index chosen in
        // the loop above. Both must change together.
        const Color colour = scale.GetColor(scale.m_dMinimum + scale.m_dRange * i / (colours - 1));
        palette.insert(palette.end(), {colour.red, colour.green, colour.blue, 255});
    }
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(width);
    image.height = static_cast<png_uint_32>(height);
    image.format = PNG_FORMAT_RGBA_COLORMAP;
    image.colormap_entries = colours + 1;
    // First an upper limit for the buffer; the writing call replaces it with the true size, to
    // which the string is cut. After a failure the string is empty.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    m_strPng.resize(size);
    const bool isMade =
        png_image_write_to_memory(&image, m_strPng.data(), &size, 0, pixels.data(), 0, palette.data()) != 0;
    m_strPng.resize(VERIFY(isMade) ? size : 0);
}

std::string GetDirectionName(const Point& direction)
{
    // Steeper than 45 degrees counts as vertical.
    if (std::abs(direction.z) > std::hypot(direction.x, direction.y)) {
        return direction.z > 0.0 ? "above" : "below";
    }
    return GetCompassPoint(direction);
}

std::string ToBase64(const std::string& bytes)
{
    constexpr char digits[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::string text;
    text.reserve(bytes.size() / 3 * 4 + 4);
    for (std::size_t i = 0; i < bytes.size(); i += 3) {
        unsigned group = 0;
        for (std::size_t j = i; j < i + 3; ++j) {
            group = group << 8 | (j < bytes.size() ? static_cast<unsigned char>(bytes[j]) : 0U);
        }
        for (std::size_t j = 0; j < 4; ++j) {
            // Missing bytes went into the group as zeros and show here as padding: the single byte
            // "M" gives "TQ==".
            text += i + j <= bytes.size() ? digits[group >> (18 - 6 * j) & 63] : '=';
        }
    }
    return text;
}

}  // namespace PCC
