/*
 * Builds the SVG text of one map from places in window pixels. Each shape is appended to the path
 * of a group, which GetPath finds or makes by the look of the stroke, so that shapes of one look
 * share an element. Lengths are written in whole tenths of a pixel, and Finish sets a viewBox of
 * ten times the size to match. Names and the areas they must avoid are collected in m_labels, the
 * scale and the north arrow in m_strScale; Finish writes both above the groups.
 */
#include "GSV_Drawing.h"

#include "GUI_ComboLineCtrl.h"
#include "GUI_Format.h"
#include "OS_EscapeXml.h"

#include <glib.h>
#include <charconv>
#include <iterator>
#include <numbers>

namespace GSV {
namespace {

void AppendTenths(std::string& path, double pixels)
{
    char text[24];
    // 12.34 pixels become 123. Whole numbers keep the text short, and 24 characters hold any
    // 64-bit number with its sign.
    const auto end = std::to_chars(text, std::end(text), std::lround(pixels * 10.0)).ptr;
    path.append(text, end);
}

void AppendPlace(std::string& path, char command, const PlaneT& place)
{
    path += command;
    AppendTenths(path, place.h);
    path += ' ';
    AppendTenths(path, place.v);
}

/// Cuts the stretch from a to b to what is drawn; false when nothing of it is inside.
bool Clip(PlaneT& a, PlaneT& b, double width, double height)
{
    // Positions on the stretch are shares, 0 at a and 1 at b. Each axis narrows the range to what
    // lies between its two borders. With borders at 0 and 100, a stretch from -50 to 150 enters at
    // 0.25 and leaves at 0.75.
    const double direction[2] = {b.h - a.h, b.v - a.v};
    const double start[2] = {a.h, a.v};
    const double last[2] = {width + BEYOND, height + BEYOND};
    double from = 0.0;
    double to = 1.0;
    for (int axis = 0; axis < 2; ++axis) {
        // A stretch along the other axis would divide by zero here. It lies between these two
        // borders as a whole or not at all.
        if (direction[axis] == 0.0) {
            if (start[axis] < -BEYOND || start[axis] > last[axis]) {
                return false;
            }
            continue;
        }
        double enter = (-BEYOND - start[axis]) / direction[axis];
        double leave = (last[axis] - start[axis]) / direction[axis];
        // A stretch that runs towards smaller values meets the far border first.
        if (enter > leave) {
            std::swap(enter, leave);
        }
        from = std::max(from, enter);
        to = std::min(to, leave);
    }
    if (from > to) {
        return false;
    }
    // The end has to be set first, because both lines count from the old a.
    b = {a.h + to * direction[0], a.v + to * direction[1]};
    a = {a.h + from * direction[0], a.v + from * direction[1]};
    return true;
}

/// How far a stretch goes on without passing a vertex further away than anybody sees. Alignments have thousands of
/// vertices, and most of them lie in a line.
class SightC {
public:
    void Start(const PlaneT& from)
    {
        m_from = from;
        // Zero stands for no limits yet: the next place further than half a pixel away sets both
        // directions anew.
        m_dReached = 0.0;
    }

    /// False when the line has to bend before.
    bool GoTo(const PlaneT& place)
    {
        constexpr double visible = 0.5;  // pixels
        const PlaneT way{place.h - m_from.h, place.v - m_from.v};
        const double distance = std::hypot(way.h, way.v);
        // m_left and m_right are the outermost directions that still pass every vertex so far
        // within half a pixel. A place outside them, or nearer than the furthest one reached,
        // where the line turns back, ends the stretch.
        if (distance < m_dReached || (m_dReached > 0.0 && (Cross(m_left, way) > 0.0 || Cross(m_right, way) < 0.0))) {
            return false;
        }
        // A place this close to the start is within sight in any direction, so it sets no limits.
        if (distance > visible) {
            // Half a pixel at right angles to the way. A vertex at (100, 0) allows directions from
            // (100, -0.5) to (100, 0.5), so (200, 0.8) can still be reached straight and (200,
            // 1.5) cannot.
            const PlaneT aside{-way.v * visible / distance, way.h * visible / distance};
            const PlaneT left{way.h + aside.h, way.v + aside.v};
            const PlaneT right{way.h - aside.h, way.v - aside.v};
            // The limits only close in: the old one stays when the new one lies outside it.
            m_left = m_dReached > 0.0 && Cross(m_left, left) > 0.0 ? m_left : left;
            m_right = m_dReached > 0.0 && Cross(m_right, right) < 0.0 ? m_right : right;
            m_dReached = distance;
        }
        return true;
    }

private:
    static double Cross(const PlaneT& a, const PlaneT& b) { return a.h * b.v - a.v * b.h; }

    PlaneT m_from, m_left, m_right;
    double m_dReached = 0.0;
};

struct SymbolShapeT {
    int m_iSymbol;
    std::string_view m_colour;
    bool m_bFilled;
    std::string_view m_path;  ///< relative to the place, tenths of a pixel
};

// The paths start with a relative command, because AddSymbol puts them right behind the move to
// the place.
constexpr SymbolShapeT shapes[] = {
    {0, "#b00020", true, "m0-90l78 135h-156z"},                                                // station
    {1, "#1060c0", false, "m-60 0a60 60 0 1 0 120 0a60 60 0 1 0-120 0m60-90v180m-90-90h180"},  // reflector
    {4, "#c03000", true, "l-45-110h90z"},                                                      // peg
    {5, "#c03000", false, "l-45-110h90z"},                                                     // peg in the camera view
    {6, "#1060c0", false, "m-60-60l120 120m0-120l-120 120"},                                   // nominal point
    {7, "#8020a0", false, "m0-70l70 70l-70 70l-70-70z"},                                       // hidden point
    {10, "#007030", false, "m-70 0h140m-70-70v140"},                                           // measured point
    {11, "#404040", false, "m-60-60h120v120h-120zm0 60h120m-60-60v120"},                       // column centre
    {12, "#c06000", true, "m-40-40h80v80h-80z"},                                               // node
    {13, "#808080", true, "m-40-40h80v80h-80z"},                                               // node of another line
    {14, "#1060c0", true, "m-45 0a45 45 0 1 0 90 0a45 45 0 1 0-90 0"},                         // centreline node
    {15, "#d00000", true, "m-60-60h120v120h-120z"},                                            // selected node
    {16, "#1060c0", true, "m-40-40h80v80h-80z"},  // node of the working line
    {17, "#d00000", false, "m-90 0a90 90 0 1 0 180 0a90 90 0 1 0-180 0m50 0a40 40 0 1 0 80 0a40 40 0 1 0-80 0"},
    {18, "#c000a0", false, "m-70 0h140m-70-70v140m-50-120l100 100m0-100l-100 100"},  // new or defining point
    {22, "#c06000", false, "m-40-40h80v80h-80z"},                                    // open node
    {23, "#404040", false, "m-130 0h260m-130-130v260"},                              // axis
    {24, "#1060c0", false, "m-45 0a45 45 0 1 0 90 0a45 45 0 1 0-90 0"},              // open centreline node
};

// Chosen by the lowest two bits of the line style, so there must be four; style 5 is drawn like
// style 1.
constexpr std::string_view dashes[] = {"", " stroke-dasharray=\"80 50\"", " stroke-dasharray=\"15 40\"",
                                       " stroke-dasharray=\"90 40 15 40\""};

}  // namespace

DrawingC::DrawingC(const MapWindowC& window) : m_window(window), m_labels(window) {}

std::string& DrawingC::GetPath(const StrokeT& stroke, bool dots, bool filled)
{
    m_strKey.assign(stroke.m_colour);
    // The key has to contain everything that goes into the attributes below. Whatever it left out
    // would be drawn with the look of the first shape of the group.
    m_strKey += {' ', static_cast<char>(stroke.m_iWidth), static_cast<char>(stroke.m_iLineStyle & 3), dots ? 'd' : 'l',
                 filled ? 'f' : 'n'};
    // The number is that of the group to be appended next, so a new key must be followed by
    // exactly one push_back.
    const auto [place, isNew] = m_index.try_emplace(m_strKey, m_groups.size());
    if (isNew) {
        std::string attributes = "stroke=\"";
        attributes += stroke.m_colour;
        attributes += "\" stroke-width=\"" + std::to_string(stroke.m_iWidth * 10) + "\"";
        attributes += dashes[stroke.m_iLineStyle & 3];
        if (dots) {
            attributes += " stroke-linecap=\"round\"";
        }
        if (filled) {
            attributes += " fill=\"" + std::string(stroke.m_colour) + "\"";
        }
        m_groups.push_back({std::move(attributes), {}, {}});
    }
    // Callers have to finish with this reference before anything adds another group.
    return m_groups[place->second].m_strPath;
}

void DrawingC::AddLine(std::span<const PlaneT> points, const StrokeT& stroke)
{
    std::string& path = GetPath(stroke, false);
    PlaneT reached;  // where the path stands; empty: it has to move first
    SightC sight;
    // start is the vertex where the present stretch begins, i the one it reaches; an empty place
    // is a gap in the line. Five vertices in a row end as one move and one line, written when i is
    // at the last.
    for (std::size_t start = 0, i = 1; i < points.size(); ++i) {
        const bool isLast = i + 1 == points.size() || points[i + 1].IsEmpty();
        const bool isGap = points[start].IsEmpty() || points[i].IsEmpty();
        if (i == start + 1) {
            sight.Start(points[start]);
            sight.GoTo(points[i]);
        }
        // Looks one vertex ahead. As long as that one can be reached straight, nothing is written.
        // GoTo narrows the sight, so it is asked only about a place that exists.
        if (!isLast && !isGap && sight.GoTo(points[i + 1])) {
            continue;
        }
        // The next stretch starts at i in any case, also when this one is a gap or lies outside.
        PlaneT from = points[std::exchange(start, i)];
        PlaneT to = points[i];
        if (from.IsEmpty() || to.IsEmpty() || !Clip(from, to, m_window.GetWidth(), m_window.GetHeight())) {
            reached = {};
            continue;
        }
        // A stretch that was cut at the border starts somewhere else than the last one ended, so
        // the path moves there first.
        if (!(reached.h == from.h && reached.v == from.v)) {
            AppendPlace(path, 'M', from);
        }
        AppendPlace(path, 'L', to);
        reached = to;
    }
}

void DrawingC::AddDot(const PlaneT& place, int size, std::string_view colour)
{
    std::string& path = GetPath({colour, std::clamp(size, 1, 10), 0}, true);
    AppendPlace(path, 'M', place);
    // A line without length shows its round ends only, which makes a disc as wide as the stroke.
    // That is why the group is asked for as dots.
    path += "h0";
}

void DrawingC::AddSymbol(const PlaneT& place, int symbol)
{
    // A number without a shape becomes a grey dot and leaves no mark for the labels.
    const auto* shape = std::ranges::find(shapes, symbol, &SymbolShapeT::m_iSymbol);
    if (shape == std::end(shapes)) {
        AddDot(place, 5, "#404040");
        return;
    }
    // In pixels from the place. The axis reaches 13, so names can come closer to it.
    constexpr double half = 9.0;  // of most
    if (IsDrawn(m_window, place)) {
        m_labels.AddMark(place, half);
    }
    std::string& path = GetPath({shape->m_colour, 2, 0}, false, shape->m_bFilled);
    AppendPlace(path, 'M', place);
    path += shape->m_path;
}

void DrawingC::AddHead(const PlaneT& tip, const PlaneT& from, const StrokeT& stroke)
{
    // The two places must differ, since the distance is a divisor. AddArrow returns before this
    // when its length is zero.
    const double distance = std::hypot(tip.h - from.h, tip.v - from.v);
    // A shaft of 12 pixels gets heads of 5.4, and two of them leave 1.2 between; from 20 pixels on
    // the head has its full 9.
    const double length = std::min(9.0, distance * 0.45);  // two heads have room
    const double h = (tip.h - from.h) / distance * length;
    const double v = (tip.v - from.v) / distance * length;
    // Both ends lie back along the shaft and 0.4 of that to the side. A tip at (100, 0) with the
    // shaft from the left has them at (91, 3.6) and (91, -3.6).
    const PlaneT head[] = {{tip.h - h - v * 0.4, tip.v - v + h * 0.4}, tip, {tip.h - h + v * 0.4, tip.v - v - h * 0.4}};
    // Line style 0 keeps the head solid when the shaft is dashed.
    AddLine(head, {stroke.m_colour, stroke.m_iWidth, 0});
}

void DrawingC::AddArrow(PlaneT from, PlaneT to, const StrokeT& stroke, bool headAtStart)
{
    // Displacements of millimetres must show.
    constexpr double shortest = 12.0;
    const double length = std::hypot(to.h - from.h, to.v - from.v);
    // Without a length there is no direction to stretch the arrow in.
    if (from.IsEmpty() || to.IsEmpty() || length == 0.0) {
        return;
    }
    if (length < shortest) {
        // The start stays and the tip moves out: 3 pixels to the right become 12 to the right.
        to = {from.h + (to.h - from.h) * shortest / length, from.v + (to.v - from.v) * shortest / length};
    }
    const PlaneT shaft[] = {from, to};
    AddLine(shaft, stroke);
    AddHead(to, from, stroke);
    if (headAtStart) {
        AddHead(from, to, stroke);
    }
}

void DrawingC::AddPicture(std::string_view png)
{
    // GLib allocates the text, so it has to go back through g_free.
    const std::unique_ptr<gchar, decltype(&g_free)> text(
        g_base64_encode(reinterpret_cast<const guchar*>(png.data()), png.size()), g_free);
    std::string picture = "<image x=\"";
    const auto addLength = [&](const char* name, double pixels) {
        picture += name;
        AppendTenths(picture, pixels);
    };
    // The same area that DotPictureC paints, the window and BEYOND around it, so its dots land on
    // their places. The name is empty because the x attribute is already open.
    addLength("", -BEYOND);
    addLength("\" y=\"", -BEYOND);
    addLength("\" width=\"", m_window.GetWidth() + 2.0 * BEYOND);
    addLength("\" height=\"", m_window.GetHeight() + 2.0 * BEYOND);
    picture += "\" href=\"data:image/png;base64,";
    picture += text.get();
    m_groups.push_back({{}, {}, picture + "\"/>"});
    m_index.clear();  // what comes now lies above it
}

void DrawingC::AddFrame(const PlaneT& place, std::string_view colour)
{
    constexpr double half = 16.0;  // the shortest arrow has room inside
    constexpr int width = 3;
    if (!IsDrawn(m_window, place)) {
        return;
    }
    const auto& [h, v] = place;
    // The first corner comes again at the end to close the frame.
    const PlaneT frame[] = {
        {h - half, v - half}, {h + half, v - half}, {h + half, v + half}, {h - half, v + half}, {h - half, v - half}};
    AddLine(frame, {colour, width, 0});
    // Half the stroke lies outside the corners, so the mark reaches 17.5 pixels.
    m_labels.AddMark(place, half + width / 2.0);
}

void DrawingC::AddText(const PlaneT& place, const std::string& text)
{
    // No name without its point. At the right the page shows what is beyond.
    const bool isVisible = place.h >= 0.0 && place.v >= 0.0 && place.v <= m_window.GetHeight();
    if (!text.empty() && isVisible && IsDrawn(m_window, place)) {
        m_labels.Add(place, text);
    }
}

void DrawingC::AddScale()
{
    constexpr double longest = 120.0;  // pixels
    // The longest bar in the user's unit is rounded down to 1, 2 or 5 times a power of ten. If 120
    // pixels are 37 units, the power is 10 and the bar stands for 20 units, about 65 pixels.
    const double most = GUI::ToUserDistance(longest / m_window.GetScale());
    const double power = std::pow(10.0, std::floor(std::log10(most)));
    const double length = power * (most >= 5.0 * power ? 5.0 : most >= 2.0 * power ? 2.0 : 1.0);
    const double pixels = GUI::FromUserDistance(length) * m_window.GetScale();
    char number[32];
    std::snprintf(number, sizeof number, "%.12g", length);
    const std::string unit = GUI::UnitText(GUI::IC_Distance).ToUtf8();  // feet and inches have none, but their marks

    constexpr double left = 12.0;
    const double bottom = m_window.GetHeight() - 12.0;
    std::string bar = "M";
    AppendTenths(bar, left);
    bar += ' ';
    AppendTenths(bar, bottom - 6.0);
    bar += "v60h";
    AppendTenths(bar, pixels);
    bar += "v-60";
    // The same bar twice, a broad white one below a narrow dark one, so that it shows on any
    // ground. Each text closes the colour and opens the width, whose last quote follows in the
    // line below.
    for (const char* const stroke : {"#ffffff\" stroke-width=\"60", "#202020\" stroke-width=\"20"}) {
        m_strScale += std::string("<path fill=\"none\" stroke=\"") + stroke + "\" d=\"" + bar + "\"/>";
    }
    m_labels.KeepClear(left, bottom - 24.0, longest, 28.0);
    m_strScale += "<text class=\"length\" x=\"";
    AppendTenths(m_strScale, left + 4.0);
    m_strScale += "\" y=\"";
    AppendTenths(m_strScale, bottom - 8.0);
    m_strScale += "\">" + ToSvgText(number + (unit.empty() ? "'" : " " + unit)) + "</text>";
}

void DrawingC::AddNorth(double bearing)
{
    char turn[48] = "";
    if (bearing != 0.0) {
        // The bearing is in radians, SVG wants degrees. Arrow and letter turn together around a
        // point 17.5 pixels below the tip.
        std::snprintf(turn, sizeof turn, " rotate(%.1f 0 175)", bearing * 180.0 / std::numbers::pi);
    }
    const double middle = m_window.GetWidth() - 24.0;
    // Has to be reserved before Finish places the names.
    m_labels.KeepClear(middle - 10.0, 10.0, 20.0, 44.0);
    m_strScale += "<g class=\"north\" transform=\"translate(";
    AppendTenths(m_strScale, middle);
    m_strScale += std::string(" 120)") + turn +
                  "\"><path fill=\"#202020\" stroke=\"#ffffff\" stroke-width=\"20\" "
                  "paint-order=\"stroke\" d=\"M0 0l80 230l-80-50l-80 50z\"/>"
                  "<text text-anchor=\"middle\" y=\"375\">N</text></g>";
}

std::string DrawingC::Finish(unsigned revision)
{
    char head[512];
    const int width = static_cast<int>(m_window.GetWidth());
    const int height = static_cast<int>(m_window.GetHeight());
    std::snprintf(head, sizeof head,
                  "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"%d\" height=\"%d\" viewBox=\"0 0 %d %d\" "
                  "data-left=\"%.12g\" data-top=\"%.12g\" data-scale=\"%.12g\" data-revision=\"%u\" fill=\"none\" "
                  "stroke-linejoin=\"round\">",
                  width, height, width * 10, height * 10, m_window.GetLeft(), m_window.GetTop(), m_window.GetScale(),
                  revision);
    std::string svg = head;
    // Groups lie in the order they were made. A shape added late can still end up low, in the
    // group that the first shape of its look opened.
    for (const GroupT& group : m_groups) {
        // AddLine asks for its path before it knows whether anything is inside the window, so
        // groups can be empty.
        if (!group.m_strPath.empty()) {
            svg += "<path " + group.m_strAttributes + " d=\"" + group.m_strPath + "\"/>";
        }
        svg += group.m_strPicture;
    }
    constexpr const char* letters =
        " fill=\"#202020\" font-size=\"160\" font-family=\"sans-serif\" stroke=\"#ffffff\" stroke-width=\"35\" "
        "paint-order=\"stroke\">";
    return svg + "<g" + letters + m_labels.WriteSvg() + "</g><g class=\"scale\"" + letters + m_strScale + "</g></svg>";
}

// Thins the marks until at most this many are left, one for each square cell, whose side doubles
// from round to round. The last mark in a cell wins, as the list is read from its end. Places must
// lie from 0 to the width and height, because they index the cells unchecked, and the limit must
// be at least 1, since one mark always remains.
void ThinOut(std::vector<MarkT>& marks, int width, int height, std::size_t most)
{
    for (int cell = 1; marks.size() > most; cell *= 2) {
        const int columns = width / cell + 1;
        std::vector<bool> taken(static_cast<std::size_t>(columns) * (height / cell + 1));
        std::vector<MarkT> kept;
        for (auto mark = marks.rbegin(); mark != marks.rend(); ++mark) {
            // Cells are counted row by row. At width 100 and cell 8 there are 13 columns, so x 48
            // and y 16 fall into cell 2 * 13 + 6 = 32.
            const auto place = static_cast<std::size_t>(mark->y / cell) * columns + mark->x / cell;
            if (!taken[place]) {
                taken[place] = true;
                kept.push_back(*mark);
            }
        }
        // The kept marks were gathered backwards; reading them backwards again restores their
        // order, on which the next round depends.
        marks.assign(kept.rbegin(), kept.rend());
    }
}

std::string ToSvgText(std::string text)
{
    // Drawings drop line ends, and the words on both sides would be one.
    std::ranges::replace(text, '\n', ' ');
    return OS::EscapeXmlText(text);
}

}  // namespace GSV
