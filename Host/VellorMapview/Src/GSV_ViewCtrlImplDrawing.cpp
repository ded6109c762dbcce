/*
 * Turns jobs, items, selection and target into strokes, texts and pictures on a DrawingC.
 * Positions pass through Place and then m_drawn, so Update and PlaceWindow must have run for the
 * current view. What is added later lies on top, which is why the order inside the methods
 * matters. Crowds are held in check in two ways: many dots become one picture, and other items are
 * thinned out.
 */
#include "GSV_Drawing.h"
#include "GSV_TargetDataProvider.h"
#include "GSV_ViewCtrlImpl.h"

#include <cmath>
#include <ranges>

namespace GSV {
namespace {

// Bounds the items that are drawn one by one; points without a label are not thinned.
constexpr std::size_t MOST_MARKS = 50000;
constexpr std::size_t MOST_STROKED_DOTS = 3000;  ///< more become a picture

struct MiddleT {
    PlaneT m_place;      ///< empty for nothing of any length
    PlaneT m_direction;  ///< of length 1
};

/// Half-way along a line that may have gaps.
MiddleT FindMiddle(std::span<const PlaneT> places)
{
    const auto getLength = [&](std::size_t i) {
        // A stretch that touches a gap has no finite length and counts as 0, so gaps do not shift
        // the middle.
        const double length = std::hypot(places[i].h - places[i - 1].h, places[i].v - places[i - 1].v);
        return std::isfinite(length) ? length : 0.0;
    };
    double rest = 0.0;
    for (std::size_t i = 1; i < places.size(); ++i) {
        // Adds up half the total length, which the second loop then walks off. For stretches of 4
        // and 10 that is 7: the first leaves 3, and the middle lies 3 into the second.
        rest += getLength(i) / 2.0;
    }
    for (std::size_t i = 1; i < places.size(); ++i) {
        const double length = getLength(i);
        // The test for length skips gaps and keeps the division below from dividing by 0.
        if (length > 0.0 && rest <= length) {
            const PlaneT direction{(places[i].h - places[i - 1].h) / length, (places[i].v - places[i - 1].v) / length};
            return {{places[i - 1].h + direction.h * rest, places[i - 1].v + direction.v * rest}, direction};
        }
        rest -= length;
    }
    return {};
}

/// Of the box around them.
PlaneT FindCentre(std::span<const PlaneT> places)
{
    BoxT box;
    for (const PlaneT& place : places) {
        box.Add(place);
    }
    return {(box.h0 + box.h1) / 2.0, (box.v0 + box.v1) / 2.0};
}

}  // namespace

void GeospatialViewCtrlC::ImplT::DrawObjects(DrawingC& drawing, const std::unordered_set<ObjectKeyC>& selected) const
{
    constexpr std::size_t mostNames = 400;
    constexpr int size = 8;
    if (!ShowsJobs()) {
        return;
    }
    std::vector<PlaneT> places;
    // Points are gathered while lines are drawn at once. This puts lines beneath the points, and
    // the number in view is known before names and dots are chosen.
    std::vector<const MapObjectC*> points;
    m_objects.ForEachDrawn([&](const MapObjectC& object) {
        if (object.key.type == OT_Point) {
            // Points outside the drawing go here, so both limits below count only what is in view.
            if (object.points.size() > 0 && IsDrawn(m_drawn, m_drawn.ToPixel(Place(object.points[0])))) {
                points.push_back(&object);
            }
            return;
        }
        ToPixels(object.points, places);
        const char* colour = object.key.type == OT_RoadElement ? "#a05020"
                             : object.key.type == OT_Area      ? "#408040"
                             : object.key.type == OT_Ifc       ? "#708090"
                                                               : "#2060a0";
        // An active line is drawn 5 wide instead of 2.
        drawing.AddLine(places, {colour, m_objects.m_active.contains(object.key) ? 5 : 2, LS_Solid});
    });
    // In a crowd only what is chosen has its name.
    const bool hasNames = points.size() <= mostNames;
    for (const MapObjectC* const point : points) {
        if (hasNames || selected.contains(point->key)) {
            drawing.AddText(m_drawn.ToPixel(Place(point->points[0])), point->name.ToUtf8());
        }
    }
    const std::string colour = "#303030";
    if (points.size() > MOST_STROKED_DOTS) {
        m_dots.Start(m_drawn);
        for (const MapObjectC* const point : points) {
            m_dots.Add(m_drawn.ToPixel(Place(point->points[0])), size, 0);
        }
        // All dots have colour index 0, so the single string serves as the whole palette.
        drawing.AddPicture(m_dots.MakePng({&colour, 1}));
        return;
    }
    for (const MapObjectC* const point : points) {
        drawing.AddDot(m_drawn.ToPixel(Place(point->points[0])), size, colour);
    }
}

/// Where an arrow leads straight up or down, the plan would show nothing, or the direction of a rounding error.
bool GeospatialViewCtrlC::ImplT::LeadsToViewer(const ItemT& item, std::span<const PlaneT> places) const
{
    // The shift is compared in pixels: at 100 pixels for a metre, anything shorter than 0.001
    // pixels counts as straight up or down. The heights must differ too, so an arrow of no length
    // at all is not taken for a vertical one. Needs two points, which DrawItem checks first.
    constexpr double rounding = 1e-5;  // metres
    const auto points = m_items.GetPoints(item);
    return points[0].height != points[1].height &&
           std::hypot(places[1].h - places[0].h, places[1].v - places[0].v) < rounding * m_drawn.GetScale();
}

void GeospatialViewCtrlC::ImplT::DrawItem(DrawingC& drawing, const ItemT& item, std::vector<PlaneT>& places) const
{
    // The buffer comes from the caller and is refilled for each item, which saves an allocation
    // per item.
    ToPixels(m_items.GetPoints(item), places);
    const StrokeT stroke{m_items.GetColour(item), 2, item.m_uLineStyle};
    switch (item.m_kind) {
        case ItemKindT::Point:
            drawing.AddDot(places[0], item.m_iForm, stroke.m_colour);
            break;
        case ItemKindT::Symbol:
            drawing.AddSymbol(places[0], item.m_iForm);
            break;
        case ItemKindT::Arrow:
            if (places.size() >= 2 && LeadsToViewer(item, places)) {
                // Seen along its length, the arrow becomes a dot at its tip.
                drawing.AddDot(places[1], 9, stroke.m_colour);
            } else if (places.size() >= 2) {
                drawing.AddArrow(places[0], places[1], stroke, item.m_iForm == 6);
            }
            break;
        default:
            drawing.AddLine(places, stroke);
    }
    if (const StringC* label = m_items.GetLabel(item.m_iId)) {
        // The label of a line stands half-way along its length, so it lies on the line even where
        // that bends.
        drawing.AddText(IsPointItem(item) ? places[0] : FindMiddle(places).m_place, label->ToUtf8());
    }
}

void GeospatialViewCtrlC::ImplT::DrawDirection(DrawingC& drawing, const ItemT& item) const
{
    // Used without a test, so a DirectionArrow item must have an entry here; DrawDirections passes
    // no other kind.
    const FollowedT* followed = m_items.GetFollowed(item.m_iId);
    std::vector<PlaneT> places;
    // Without a job the arrow follows another item, found by its id. Otherwise it follows a job
    // object, matched by job and id.
    if (followed->m_object.job == nullptr) {
        if (const ItemT* line = m_items.Find(followed->m_iItem)) {
            ToPixels(m_items.GetPoints(*line), places);
        }
    } else if (ShowsJobs()) {
        // Also of a hidden line, which the application draws itself.
        m_objects.ForEach([&](const MapObjectC& object) {
            if (object.key.job == followed->m_object.job && object.key.id == followed->m_object.id) {
                ToPixels(object.points, places);
            }
        });
    }
    const MiddleT middle = FindMiddle(places);
    // If the line is gone, has no length or belongs to jobs this view does not show, there is no
    // arrow.
    if (!middle.m_place.IsEmpty()) {
        constexpr double pixelsOfSize = 6.0;
        // Measured in pixels, so the arrow keeps its length at each zoom: size 3 gives 18 pixels.
        const double length = followed->m_dSize * pixelsOfSize;
        const PlaneT tip{middle.m_place.h + middle.m_direction.h * length,
                         middle.m_place.v + middle.m_direction.v * length};
        drawing.AddArrow(middle.m_place, tip, {m_items.GetColour(item), 2, item.m_uLineStyle}, false);
    }
}

void GeospatialViewCtrlC::ImplT::DrawItems(DrawingC& drawing) const
{
    const int width = static_cast<int>(m_drawn.GetWidth());
    const int height = static_cast<int>(m_drawn.GetHeight());
    const std::vector<ItemT>& items = m_items.GetItems();

    // Both lists refer to items by index, which lets them be merged again in the order of the
    // store.
    std::vector<MarkT> marks;
    std::vector<std::uint32_t> dots;
    for (std::uint32_t index = 0; index < items.size(); ++index) {
        const ItemT& item = items[index];
        if (!IsShown(item)) {
            continue;
        }
        // Left to DrawDirections.
        if (item.m_kind == ItemKindT::DirectionArrow) {
            continue;
        }
        // A point with a label goes the other way, since a picture of dots could not carry its
        // text.
        if (item.m_kind == ItemKindT::Point && m_items.GetLabel(item.m_iId) == nullptr) {
            if (IsDrawn(m_drawn, GetDotPixel(item))) {
                dots.push_back(index);
            }
            continue;
        }
        BoxT box;
        for (const PlacedT& point : m_items.GetPoints(item)) {
            box.Add(m_drawn.ToPixel(Place(point)));
        }
        // Tests the box and not the points, so a long line that crosses the drawing is kept even
        // if all its points lie outside.
        if (!box.IsEmpty() && box.h1 >= -BEYOND && box.h0 <= width + BEYOND && box.v1 >= -BEYOND &&
            box.v0 <= height + BEYOND) {
            // The middle is held inside the drawing before it is cut to 16 bits, where a far value
            // would not fit. At a width of 800, a box from -5000 to 200 has its middle at -2400
            // and gets 0.
            marks.push_back({static_cast<std::int16_t>(std::clamp((box.h0 + box.h1) / 2.0, 0.0, double(width))),
                             static_cast<std::int16_t>(std::clamp((box.v0 + box.v1) / 2.0, 0.0, double(height))),
                             index});
        }
    }
    ThinOut(marks, width, height, MOST_MARKS);

    std::vector<PlaneT> places;
    auto mark = marks.begin();
    // Draws the marks that come before the index and remembers how far it got, so none is drawn
    // twice. With marks 1 and 4 and dots 2 and 3, the order is 1, 2, 3, 4. This relies on marks in
    // rising order of index.
    const auto drawMarksBelow = [&](std::uint32_t index) {
        for (; mark != marks.end() && mark->m_uIndex < index; ++mark) {
            DrawItem(drawing, items[mark->m_uIndex], places);
        }
    };
    if (dots.size() > MOST_STROKED_DOTS) {
        // The whole picture takes the place of its first dot. Marks that stood between the dots
        // therefore come to lie above it.
        drawMarksBelow(dots.front());
        DrawDots(drawing, dots);
    } else {
        for (const std::uint32_t dot : dots) {
            drawMarksBelow(dot);
            DrawItem(drawing, items[dot], places);
        }
    }
    // Draws what comes after the last dot, or all marks if there are no dots.
    drawMarksBelow(static_cast<std::uint32_t>(items.size()));
}

void GeospatialViewCtrlC::ImplT::DrawDirections(DrawingC& drawing) const
{
    for (const ItemT& item : m_items.GetItems()) {
        if (item.m_kind == ItemKindT::DirectionArrow && IsShown(item)) {
            DrawDirection(drawing, item);
        }
    }
}

PlaneT GeospatialViewCtrlC::ImplT::GetDotPixel(const ItemT& item) const
{
    // An item without points gives an empty place.
    return item.m_uCount > 0 ? m_drawn.ToPixel(Place(m_items.GetPoints(item)[0])) : PlaneT();
}

void GeospatialViewCtrlC::ImplT::DrawDots(DrawingC& drawing, std::span<const std::uint32_t> dots) const
{
    m_dots.Start(m_drawn);
    // Goes from the last dot to the first, against the order of the stroked dots in DrawItems. In
    // DrawObjects the order makes no difference, as the dots there are all alike.
    for (const std::uint32_t dot : std::views::reverse(dots)) {
        const ItemT& item = m_items.GetItems()[dot];
        m_dots.Add(GetDotPixel(item), item.m_iForm, item.m_uColour);
    }
    // The colour of an item is an index into this list, so both must come from the same store.
    drawing.AddPicture(m_dots.MakePng(m_items.GetColours()));
}

std::unordered_set<ObjectKeyC> GeospatialViewCtrlC::ImplT::GetSelectedObjects() const
{
    std::unordered_set<ObjectKeyC> selected;
    for (unsigned i = 0; i < m_selection.GetItemCount(); ++i) {
        if (const ObjectKeyC key = m_selection.GetItem(i).GetKey(); key.type != OT_AppData) {
            selected.insert(key);
        }
    }
    return selected;
}

void GeospatialViewCtrlC::ImplT::DrawSelection(DrawingC& drawing, const std::unordered_set<ObjectKeyC>& selected) const
{
    constexpr StrokeT highlight{"#ff9000", 6, LS_Solid};
    std::vector<PlaneT> places;
    // Works on what was last put into places: a point gets a frame, anything else a broad line
    // along its course.
    const auto mark = [&](bool isPoint) {
        if (isPoint && !places.empty()) {
            drawing.AddFrame(places[0], highlight.m_colour);
        } else {
            drawing.AddLine(places, highlight);
        }
    };
    for (unsigned i = 0; i < m_selection.GetItemCount(); ++i) {
        const ObjectKeyC key = m_selection.GetItem(i).GetKey();
        const ItemT* item = key.type == OT_AppData ? m_items.Find(static_cast<int>(key.id)) : nullptr;
        // A selected item of another layer is passed over but stays selected.
        if (item != nullptr && IsShown(*item)) {
            ToPixels(m_items.GetPoints(*item), places);
            mark(IsPointItem(*item));
        }
    }
    if (!selected.empty() && ShowsJobs()) {
        // Goes through all objects, not just the drawn ones, so a selected object is marked even
        // where DrawObjects leaves it out.
        m_objects.ForEach([&](const MapObjectC& object) {
            if (selected.contains(object.key)) {
                ToPixels(object.points, places);
                mark(object.key.type == OT_Point);
                // DrawObjects names points only, so an object of this type shows its name just
                // while it is selected.
                if (object.key.type == OT_Ifc) {
                    drawing.AddText(FindCentre(places), object.name.ToUtf8());
                }
            }
        });
    }
}

void GeospatialViewCtrlC::ImplT::DrawTarget(DrawingC& drawing)
{
    if (m_pTarget != nullptr) {
        SDI::PositionC target;
        // The provider is told the view before it is asked for the target.
        m_pTarget->SetRequest(m_view);
        if (m_pTarget->GetTargetData(target)) {
            const PlaneT place = m_drawn.ToPixel(Place(CoordPntC(target.GetCoordinates())));
            // A target that has no place in this view gets no symbol.
            if (!place.IsEmpty()) {
                drawing.AddSymbol(place, SYM_Reflector);
            }
        }
    }
}

}  // namespace GSV
