#pragma once

#include "GSV_MapWindow.h"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace GSV {

/// Dots as one picture. A browser shows it at once, and needs a second for as many strokes. Keeps its memory for the
/// next drawing: fetching some megabytes anew takes longer than filling them.
class DotPictureC {
public:
    void Start(const MapWindowC& window);

    /// From the topmost dot to the lowest. Places and sizes are pixels of the map.
    void Add(PlaneT place, int size, std::uint16_t colour);

    /// @param colours what the numbers mean, as SVG writes it
    std::string_view MakePng(std::span<const std::string> colours);

private:
    std::string_view Write(unsigned format, const void* pixels, std::span<const std::uint32_t> palette);

    int m_iWidth = 0, m_iHeight = 0;
    std::vector<std::uint16_t> m_pixels;  ///< number of the colour and 1; 0 where nothing is
    std::vector<bool> m_taken;            ///< pixels of the map with the middle of a dot: the next one there is hidden
    std::vector<std::uint8_t> m_indices;
    std::string m_strPng;
};

}  // namespace GSV
