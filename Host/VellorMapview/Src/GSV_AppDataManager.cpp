/*
 * Adds, changes, removes and reads back the drawn items of one layer, m_iLayer, which live in the
 * store m_items. The Add methods return the store's number for the item, and that id with the
 * layer is how the later calls find it again. The UpdateAppData overloads can also turn an item
 * into another kind, and they return false when the layer has no such id. Segments and polycurves
 * are sampled into points first, so the store gets nothing but points.
 */
#include "GSV_AppDataManager.h"

#include "GMP_Polycurve.h"
#include "GMP_Segment.h"
#include "GMP_Undefined.h"
#include "GSV_GeospatialViewType.h"
#include "GSV_ItemStore.h"
#include "GSV_SampleCurve.h"

namespace GSV {
namespace {

std::span<const CoordPntC> AsSpan(const CoordPntVecT& points)
{
    // An empty vector has no element 0 to take the address of, so it gives an empty span.
    return points.size() == 0 ? std::span<const CoordPntC>() : std::span(&points[0], points.size());
}

/// An arrow that gets two points stays an arrow; everything else becomes a line.
void MakeLine(ItemT& item, std::size_t count)
{
    // The form holds the symbol, the size or the arrow style, depending on the kind. It is reset
    // together with the kind, or a point of size 5 that becomes a line would carry the 5 along.
    if (item.m_kind != ItemKindT::Arrow || count != 2) {
        item.m_kind = ItemKindT::Line;
        item.m_iForm = 0;
    }
}

}  // namespace

/// In the section views a curve lies in the plane of the drawing: x is across or along, the height counts when there is
/// one, else y.
template <class CurveT>
CoordPntVecT AppDataManagerC::Sample(const CurveT& curve) const
{
    CoordPntVecT points = SampleCurve(curve);
    if (m_iLayer == VT_CrossSection || m_iLayer == VT_Centreline) {
        for (std::size_t i = 0; i < points.size(); ++i) {
            CoordPntC& point = points[i];
            // A missing height is NaN. The northing has to be copied before it is zeroed: northing
            // 3 without a height ends as height 3 and northing 0.
            if (GMP::IsNAN(point.GetHeight())) {
                point.SetHeight(point.GetNorthing());
            }
            point.SetNorthing(0.0);
        }
    }
    return points;
}

int AppDataManagerC::AddSymbol(const CoordPntC& point, SymbolT symbol, const StringC& label, int flags)
{
    // The second value in the braces is the form. It carries the symbol here, the size in AddPoint
    // and the arrow style in AddArrow, and GetItem reads it back by kind.
    return m_items.Add(m_iLayer, {ItemKindT::Symbol, symbol, 0, "black", flags}, {&point, 1}, label);
}

int AppDataManagerC::AddPoint(const CoordPntC& point, int size, const char* colour, const StringC& label, int flags)
{
    return m_items.Add(m_iLayer, {ItemKindT::Point, size, 0, colour, flags}, {&point, 1}, label);
}

int AppDataManagerC::AddLine(const CoordPntVecT& points, int lineStyle, const char* colour, int flags)
{
    return m_items.Add(m_iLayer, {ItemKindT::Line, 0, lineStyle, colour, flags}, AsSpan(points), StringC());
}

int AppDataManagerC::AddSegment(const GMP::SegmentC& segment, int lineStyle, const char* colour, const StringC& label,
                                int flags)
{
    // The sampled points are a temporary that lasts until the end of this statement, so the span
    // is valid during the call and no longer.
    return m_items.Add(m_iLayer, {ItemKindT::Segment, 0, lineStyle, colour, flags}, AsSpan(Sample(segment)), label);
}

int AppDataManagerC::AddPolyline(const GMP::PolycurveC& curve, int lineStyle, const char* colour, const StringC& label,
                                 int flags)
{
    return m_items.Add(m_iLayer, {ItemKindT::Polyline, 0, lineStyle, colour, flags}, AsSpan(Sample(curve)), label);
}

int AppDataManagerC::AddArrow(const CoordPntVecT& points, int lineStyle, int arrowStyle, const char* colour, int flags)
{
    return m_items.Add(m_iLayer, {ItemKindT::Arrow, arrowStyle, lineStyle, colour, flags}, AsSpan(points), StringC());
}

int AppDataManagerC::AddDirectionArrow(int lineId, int arrowStyle, int lineStyle, double size)
{
    // This follower names its line by item id and leaves the database key empty; the overload with
    // a job does the reverse and passes 0 as the line id.
    return m_items.AddFollower(m_iLayer, {ItemKindT::DirectionArrow, arrowStyle, lineStyle, "black", ADF_NoFit},
                               {lineId, {}, size});
}

int AppDataManagerC::AddDirectionArrow(ODM::DbDatabaseC* job, unsigned objectId, int arrowStyle, int lineStyle,
                                       double size)
{
    return m_items.AddFollower(m_iLayer, {ItemKindT::DirectionArrow, arrowStyle, lineStyle, "black", ADF_NoFit},
                               {0, {job, OT_None, objectId}, size});
}

bool AppDataManagerC::UpdateAppData(int id, const CoordPntC& point)
{
    ItemT* item = m_items.Find(m_iLayer, id);
    if (item == nullptr) {
        return false;
    }
    // An item that passes IsPointItem keeps its kind and form and just moves. Any other becomes a
    // point of size 3.
    if (!IsPointItem(*item)) {
        item->m_kind = ItemKindT::Point;
        item->m_iForm = 3;
    }
    m_items.SetPoints(*item, {&point, 1});
    return true;
}

bool AppDataManagerC::UpdateAppData(int id, const CoordPntC& point, SymbolT symbol, const StringC& label)
{
    ItemT* item = m_items.Find(m_iLayer, id);
    if (item == nullptr) {
        return false;
    }
    item->m_kind = ItemKindT::Symbol;
    item->m_iForm = static_cast<std::int16_t>(symbol);
    m_items.SetPoints(*item, {&point, 1});
    m_items.SetLabel(id, label);
    return true;
}

bool AppDataManagerC::UpdateAppData(int id, const CoordPntC& point, int size, const char* colour, const StringC& label)
{
    ItemT* item = m_items.Find(m_iLayer, id);
    if (item == nullptr) {
        return false;
    }
    item->m_kind = ItemKindT::Point;
    item->m_iForm = static_cast<std::int16_t>(size);
    m_items.SetColour(*item, colour);
    m_items.SetPoints(*item, {&point, 1});
    m_items.SetLabel(id, label);
    return true;
}

bool AppDataManagerC::UpdateAppData(int id, const CoordPntVecT& points)
{
    ItemT* item = m_items.Find(m_iLayer, id);
    if (item == nullptr) {
        return false;
    }
    MakeLine(*item, points.size());
    m_items.SetPoints(*item, AsSpan(points));
    return true;
}

bool AppDataManagerC::UpdateAppData(int id, const CoordPntVecT& points, int lineStyle, const char* colour)
{
    // An unknown id fails in the first call, so the second one is not reached and nothing changes.
    return UpdateAppData(id, points) && UpdateAppData(id, lineStyle, colour);
}

// The caller names the kind that belongs to the curve type; nothing here checks that the two
// agree.
template <class CurveT>
bool AppDataManagerC::UpdateCurve(int id, ItemKindT kind, const CurveT& curve)
{
    ItemT* item = m_items.Find(m_iLayer, id);
    if (item == nullptr) {
        return false;
    }
    item->m_kind = kind;
    m_items.SetPoints(*item, AsSpan(Sample(curve)));
    return true;
}

bool AppDataManagerC::UpdateAppData(int id, const GMP::PolycurveC& curve, int lineStyle, const char* colour)
{
    return UpdateCurve(id, ItemKindT::Polyline, curve) && UpdateAppData(id, lineStyle, colour);
}

bool AppDataManagerC::UpdateAppData(int id, const GMP::PolycurveC& curve, const StringC& label)
{
    if (!UpdateCurve(id, ItemKindT::Polyline, curve)) {
        return false;
    }
    m_items.SetLabel(id, label);
    return true;
}

bool AppDataManagerC::UpdateAppData(int id, const GMP::SegmentC& segment, int lineStyle, const char* colour)
{
    return UpdateCurve(id, ItemKindT::Segment, segment) && UpdateAppData(id, lineStyle, colour);
}

bool AppDataManagerC::UpdateAppData(int id, const GMP::SegmentC& segment, const StringC& label)
{
    if (!UpdateCurve(id, ItemKindT::Segment, segment)) {
        return false;
    }
    m_items.SetLabel(id, label);
    return true;
}

bool AppDataManagerC::UpdateAppData(int id, int lineStyle, const char* colour)
{
    ItemT* item = m_items.Find(m_iLayer, id);
    if (item == nullptr) {
        return false;
    }
    item->m_uLineStyle = static_cast<std::uint8_t>(lineStyle);
    m_items.SetColour(*item, colour);
    // The line style is written straight into the item, past the store, so the store is told of
    // the change here.
    m_items.NoteChange();
    return true;
}

bool AppDataManagerC::RemoveAppData(int id)
{
    return m_items.Remove(m_iLayer, id);
}

void AppDataManagerC::Clear()
{
    m_items.Clear(m_iLayer);
}

std::vector<int> AppDataManagerC::GetItemIds() const
{
    std::vector<int> ids;
    for (const ItemT& item : m_items.GetItems()) {
        // The list covers the other layers too and can hold removed items, which are recognised by
        // their kind alone.
        if (item.m_kind != ItemKindT::Removed && item.m_uLayer == m_iLayer) {
            ids.push_back(item.m_iId);
        }
    }
    return ids;
}

bool AppDataManagerC::GetItem(int id, AppDataItemC& item) const
{
    const ItemT* found = m_items.Find(m_iLayer, id);
    if (found == nullptr) {
        return false;
    }
    // Only the fields that fit the kind are filled below, so values left from an earlier call have
    // to go first. When the id is not found, the caller's item stays as it was.
    item = {};
    item.kind = GetAppDataKind(*found);
    if (found->m_kind == ItemKindT::Symbol) {
        item.symbol = found->m_iForm;
    } else if (found->m_kind == ItemKindT::Point) {
        item.size = found->m_iForm;
    } else if (item.kind == ADK_Arrow) {
        item.arrowStyle = found->m_iForm;
    }
    for (const PlacedT& point : m_items.GetPoints(*found)) {
        item.points.emplace_back(point.north, point.east, point.height);
    }
    item.lineStyle = found->m_uLineStyle;
    item.colour = m_items.GetColour(*found);
    item.flags = found->m_uFlags;
    // An item without a label gives null here and keeps the empty label from the reset above.
    if (const StringC* label = m_items.GetLabel(id)) {
        item.label = *label;
    }
    return true;
}

}  // namespace GSV
