/*
 * Paints many dots into one raster and writes it as a PNG. Start sizes and empties the raster for
 * a window with a margin of BEYOND on each side, Add puts in the dots with the topmost first, and
 * MakePng turns the colour numbers into real colours. The text it returns is a view into m_strPng,
 * so it holds only until the next MakePng or the end of the object.
 */
#include "GSV_DotPicture.h"

#include "GSV_Colour.h"
#include "GSV_Drawing.h"

#include <png.h>
#include <bit>

namespace GSV {
namespace {

/// Red, green, blue and opacity, one byte each in this order.
std::uint32_t ToPixel(const std::string& colour)
{
    const unsigned rgb = ToRgb(colour);
    const std::uint8_t bytes[] = {static_cast<std::uint8_t>(rgb >> 16), static_cast<std::uint8_t>(rgb >> 8),
                                  static_cast<std::uint8_t>(rgb), 255};
    // Casting the bytes as a whole keeps their order in memory on any processor, which is the
    // order PNG_FORMAT_RGBA stands for.
    return std::bit_cast<std::uint32_t>(bytes);
}

constexpr int DETAIL = 2;  ///< pixels of the picture for one of the map: screens of phones are finer
constexpr int MOST_PIXELS = 10;

struct DiscT {
    int m_iSize = 0;
    std::array<int, MOST_PIXELS * DETAIL> m_starts{};  ///< first pixel of each row
};

/// One for each size of a dot.
std::array<DiscT, MOST_PIXELS + 1> MakeDiscs()
{
    std::array<DiscT, MOST_PIXELS + 1> discs;
    for (int size = 1; size <= MOST_PIXELS; ++size) {
        DiscT& disc = discs[size];
        disc.m_iSize = size * DETAIL;
        const double radius = disc.m_iSize / 2.0;
        for (int row = 0; row < disc.m_iSize; ++row) {
            // From the middle of the row to the middle of the disc. Size 5 has 10 rows and radius
            // 5: row 0 is 4.5 away, half its width is 2.18, so it starts at pixel 3 and, cut alike
            // at the right, fills 4 pixels.
            const double away = row + 0.5 - radius;
            disc.m_starts[row] = static_cast<int>(std::lround(radius - std::sqrt(radius * radius - away * away)));
        }
    }
    return discs;
}

const auto discs = MakeDiscs();

}  // namespace

void DotPictureC::Start(const MapWindowC& window)
{
    m_iWidth = static_cast<int>(window.GetWidth() + 2.0 * BEYOND);
    m_iHeight = static_cast<int>(window.GetHeight() + 2.0 * BEYOND);
    const std::size_t size = std::size_t(m_iWidth) * m_iHeight;
    m_taken.assign(size, false);
    m_pixels.assign(size * DETAIL * DETAIL, 0);
}

void DotPictureC::Add(PlaneT place, int size, std::uint16_t colour)
{
    place = {place.h + BEYOND, place.v + BEYOND};
    // Written as a negated test so that NaN is turned away too; the casts below need numbers
    // within the picture.
    if (!(place.h >= 0.0 && place.h < m_iWidth && place.v >= 0.0 && place.v < m_iHeight)) {
        return;
    }
    const std::size_t middle = std::size_t(place.v) * m_iWidth + std::size_t(place.h);
    if (m_taken[middle]) {
        return;
    }
    m_taken[middle] = true;

    // 0 means empty, so colour 0 is stored as 1. The sum is an int, and 0xFFFF stays 0xFFFF where
    // it would otherwise wrap to 0.
    const auto number = static_cast<std::uint16_t>(std::min(colour + 1, 0xFFFF));
    const DiscT& disc = discs[std::clamp(size, 1, MOST_PIXELS)];
    const int width = m_iWidth * DETAIL;
    const int left = static_cast<int>(place.h * DETAIL) - disc.m_iSize / 2;
    const int top = static_cast<int>(place.v * DETAIL) - disc.m_iSize / 2;
    const int last = std::min(disc.m_iSize, m_iHeight * DETAIL - top);
    // Rows above the picture are skipped: with top at -3 the disc starts at its row 3.
    for (int row = std::max(0, -top); row < last; ++row) {
        const int from = std::max(0, left + disc.m_starts[row]);
        const int to = std::min(width, left + disc.m_iSize - disc.m_starts[row]);
        std::uint16_t* const pixels = m_pixels.data() + std::size_t(top + row) * width;
        for (int column = from; column < to; ++column) {
            // Dots come from the topmost down, so a pixel that is set belongs to a higher one and
            // stays.
            pixels[column] = pixels[column] != 0 ? pixels[column] : number;
        }
    }
}

std::string_view DotPictureC::MakePng(std::span<const std::string> colours)
{
    constexpr std::size_t mostColours = 256;

    std::vector<std::uint32_t> palette{0};  // the first is the empty ground
    // Leads from a number in m_pixels to its place in the palette, -1 until the number is met.
    // Only colours that can be seen take up an entry.
    std::vector<int> places(colours.size() + 1, -1);
    places[0] = 0;
    m_indices.resize(m_pixels.size());
    for (std::size_t i = 0; i < m_pixels.size(); ++i) {
        int& place = places[m_pixels[i]];
        if (place < 0) {
            place = static_cast<int>(palette.size());
            palette.push_back(ToPixel(colours[m_pixels[i] - 1]));
        }
        // Beyond 256 colours this cuts the place off, but then the indices are not used and the
        // full pixels below are written.
        m_indices[i] = static_cast<std::uint8_t>(place);
    }
    if (palette.size() <= mostColours) {
        return Write(PNG_FORMAT_RGBA_COLORMAP, m_indices.data(), palette);
    }
    std::vector<std::uint32_t> pixels(m_pixels.size());
    std::ranges::transform(m_pixels, pixels.begin(), [&](std::uint16_t pixel) { return palette[places[pixel]]; });
    return Write(PNG_FORMAT_RGBA, pixels.data(), {});
}

std::string_view DotPictureC::Write(unsigned format, const void* pixels, std::span<const std::uint32_t> palette)
{
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(m_iWidth * DETAIL);
    image.height = static_cast<png_uint_32>(m_iHeight * DETAIL);
    image.format = format;
    image.flags = PNG_IMAGE_FLAG_FAST;
    image.colormap_entries = static_cast<png_uint_32>(palette.size());
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    m_strPng.resize(std::max(m_strPng.size(), size));
    const bool isWritten = png_image_write_to_memory(&image, m_strPng.data(), &size, 0, pixels, 0, palette.data()) != 0;
    // The buffer never shrinks and may hold more than this picture, so the view ends at the size
    // libpng reported. A failure gives an empty text.
    return std::string_view(m_strPng).substr(0, isWritten ? size : 0);
}

}  // namespace GSV
