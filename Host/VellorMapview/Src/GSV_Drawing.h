#pragma once

#include "GSV_Labels.h"
#include "GSV_MapWindow.h"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace GSV {

/// Pixels that are drawn beyond each side of the map: what a finger pulls in is there already.
constexpr double BEYOND = 64.0;

/// In the map or close beside it.
inline bool IsDrawn(const MapWindowC& window, const PlaneT& place)
{
    return place.h >= -BEYOND && place.h <= window.GetWidth() + BEYOND && place.v >= -BEYOND &&
           place.v <= window.GetHeight() + BEYOND;
}

struct StrokeT {
    std::string_view m_colour;
    int m_iWidth = 1;      ///< pixels
    int m_iLineStyle = 0;  ///< LineStyleT
};

/// Writes a drawing as SVG: one path for all strokes that look alike, cut to the window, in tenths of a pixel. All
/// places are pixels.
class DrawingC {
public:
    explicit DrawingC(const MapWindowC& window);

    /// An empty place makes a gap.
    void AddLine(std::span<const PlaneT> points, const StrokeT& stroke);
    void AddDot(const PlaneT& place, int size, std::string_view colour);
    void AddSymbol(const PlaneT& place, int symbol);
    void AddArrow(PlaneT from, PlaneT to, const StrokeT& stroke, bool headAtStart);
    /// Of all that is drawn, over what was added before.
    void AddPicture(std::string_view png);
    /// Around what the user has chosen.
    void AddFrame(const PlaneT& place, std::string_view colour);
    /// Beside the place, where it has room.
    void AddText(const PlaneT& place, const std::string& text);
    /// The length of a distance that is round in the user's unit.
    void AddScale();
    void AddNorth(double bearing);  ///< on the screen

    std::string Finish(unsigned revision);

private:
    std::string& GetPath(const StrokeT& stroke, bool dots, bool filled = false);
    void AddHead(const PlaneT& tip, const PlaneT& from, const StrokeT& stroke);

    struct GroupT {
        std::string m_strAttributes;
        std::string m_strPath;
        std::string m_strPicture;
    };
    const MapWindowC& m_window;
    std::vector<GroupT> m_groups;  ///< in the order of their first stroke
    std::unordered_map<std::string, std::size_t> m_index;
    std::string m_strKey;
    LabelsC m_labels;
    std::string m_strScale;
};

/// Keeps the topmost mark in each cell of 1, 2, 4 ... pixels until no more than the given number remain, and their
/// order.
struct MarkT {
    std::int16_t x, y;
    std::uint32_t m_uIndex;
};
void ThinOut(std::vector<MarkT>& marks, int width, int height, std::size_t most);

std::string ToSvgText(std::string text);

}  // namespace GSV
