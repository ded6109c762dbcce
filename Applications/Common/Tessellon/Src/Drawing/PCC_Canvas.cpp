/*
 * Puts points, lines, arrows and polylines on a map. Keyed and free items go through m_pDM, which
 * Attach sets, so Attach comes before all drawing; keyed ones are also recorded, so that a tapped
 * item leads back to the caller's key. The Draw methods use the selected layer's own manager
 * instead, where DrawItem changes an item left from the previous drawing or adds a new one. Free
 * and layer items take style and colour from m_Prop at the moment of the call.
 */
#include "PCC_Canvas.h"

#include "API_Assert.h"
#include "GMATEx_Transformations.h"
#include "GMP_Segment.h"
#include "GSV_GeospatialViewCtrl.h"
#include "PCC_Polyline3D.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace PCC {

namespace {

constexpr int HEAD_AT_END = 3;

GSV::CoordPntVecT MakeVector(const Point& from, const Point& to)
{
    return {from.ToSensorPoint(), to.ToSensorPoint()};
}

// Linear search by map item. The result -1 means an unknown item as well as one recorded with the
// key -1.
template <class RecordsT>
std::int64_t FindKey(const RecordsT& records, int itemId)
{
    const auto found = std::ranges::find(records, itemId, &RecordsT::value_type::first);
    return found == records.end() ? -1 : found->second;
}

}  // namespace

void Canvas::Attach(GSV::GeospatialViewCtrlC* gsvCtrl)
{
    if (VERIFY(gsvCtrl != nullptr)) {
        m_gsvCtrl = gsvCtrl;
        m_pDM = gsvCtrl->GetAppDataManager(GSV::VT_Navigation);
    }
}

void Canvas::Clear()
{
    if (!VERIFY(m_gsvCtrl != nullptr)) {
        return;
    }
    m_gsvCtrl->ClearAppData();
    m_gsvCtrl->GetSelection()->Clear();
    m_ProposedArrowGsvId = NO_ITEM;
    m_pointItems.clear();
    m_arrowItems.clear();
    // ClearAppData has already taken the layers' items off the map, so the layers only drop their
    // ids; a later redraw would otherwise try to update items that are gone. The selected layer
    // stays selected.
    for (CanvasLayer& layer : m_layers) {
        layer.ForgetItems();
    }
}

void Canvas::AddPoint(const Point& point, const std::string& colour, std::int64_t key)
{
    const int id =
        m_pDM->AddPoint(point.ToSensorPoint(), m_Options.PointSize, colour.c_str(), StringC(), GSV::ADF_Selectable);
    m_pointItems.emplace_back(id, key);
}

void Canvas::AddLine(const Point& from, const Point& to, const std::string& colour, std::int64_t key)
{
    const int id = m_pDM->AddLine(MakeVector(from, to), GSV::LS_Solid, colour.c_str(), GSV::ADF_Selectable);
    // Lines share the list with points, so FindPointItemId, and FindItem with isArrow false, cover
    // both.
    m_pointItems.emplace_back(id, key);
}

void Canvas::AddArrow(const Point& from, const Point& to, const std::string& colour, std::int64_t key)
{
    const int id =
        m_pDM->AddArrow(MakeVector(from, to), GSV::LS_Solid, HEAD_AT_END, colour.c_str(), GSV::ADF_Selectable);
    m_arrowItems.emplace_back(id, key);
}

std::int64_t Canvas::FindPointItemId(int itemId) const
{
    return FindKey(m_pointItems, itemId);
}

std::int64_t Canvas::FindLineItemId(int itemId) const
{
    return FindKey(m_arrowItems, itemId);
}

// Where several items carry the same key, the one added first is found.
int Canvas::FindItem(std::int64_t key, bool isArrow) const
{
    const std::vector<RecordT>& items = isArrow ? m_arrowItems : m_pointItems;
    const auto found = std::ranges::find(items, key, &RecordT::second);
    return found == items.end() ? NO_ITEM : found->first;
}

void Canvas::ShowProposedArrow(const Point& from, const Point& to, const std::string& colour)
{
    const GSV::CoordPntVecT arrow = MakeVector(from, to);
    // The first call adds arrow and marker, later calls move both. The marker sits at arrow[1],
    // the point where the arrow ends.
    if (m_ProposedArrowGsvId == NO_ITEM) {
        m_ProposedArrowGsvId = m_pDM->AddArrow(arrow, GSV::LS_Solid, HEAD_AT_END, colour.c_str(), GSV::ADF_Selectable);
        m_iProposedMarker = m_pDM->AddSymbol(arrow[1], GSV::SYM_OpenNode);
    } else {
        m_pDM->UpdateAppData(m_ProposedArrowGsvId, arrow, GSV::LS_Solid, colour.c_str());
        m_pDM->UpdateAppData(m_iProposedMarker, arrow[1]);
    }
}

bool Canvas::KeepProposedArrow(std::int64_t key)
{
    if (!VERIFY(m_ProposedArrowGsvId != NO_ITEM)) {
        return false;
    }
    // The item stays on the map and only changes hands: recorded here, it is found by
    // FindLineItemId, and with the id reset the next ShowProposedArrow adds a new arrow instead of
    // moving this one.
    m_arrowItems.emplace_back(m_ProposedArrowGsvId, key);
    m_ProposedArrowGsvId = NO_ITEM;
    return true;
}

void Canvas::RemoveProposedArrow()
{
    if (m_ProposedArrowGsvId != NO_ITEM) {
        m_pDM->RemoveAppData(m_ProposedArrowGsvId);
        m_pDM->RemoveAppData(m_iProposedMarker);
        m_ProposedArrowGsvId = NO_ITEM;
    }
}

void Canvas::AddFreeLine(const GSV::CoordPntC& from, const GSV::CoordPntC& to)
{
    m_pDM->AddLine({from, to}, m_Prop.LineStyle, m_Prop.Color.c_str());
}

void Canvas::AddFreeArrow(const GSV::CoordPntC& from, const GSV::CoordPntC& to)
{
    m_pDM->AddArrow({from, to}, m_Prop.LineStyle, HEAD_AT_END, m_Prop.Color.c_str());
}

void Canvas::AddFreePolyline(const GMP::PolycurveC& polyline)
{
    m_pDM->AddPolyline(polyline, m_Prop.LineStyle, m_Prop.Color.c_str());
}

CanvasLayer* Canvas::FindLayer(const StringC& name)
{
    const auto found = std::ranges::find(m_layers, name, &CanvasLayer::GetName);
    return found == m_layers.end() ? nullptr : &*found;
}

void Canvas::AddLayer(const CanvasLayer& layer)
{
    if (VERIFY(FindLayer(layer.GetName()) == nullptr)) {
        // push_back on a deque leaves its elements where they are, so m_pLayer and the pointers
        // given out by SelectLayer stay valid.
        m_layers.push_back(layer);
    }
}

CanvasLayer* Canvas::SelectLayer(const StringC& name)
{
    CanvasLayer* layer = FindLayer(name);
    if (VERIFY(layer != nullptr)) {
        // An unknown name leaves the former layer selected, and drawing goes on there unless the
        // caller heeds the null.
        m_pLayer = layer;
    }
    return layer;
}

void Canvas::ClearLayer(const StringC& name)
{
    CanvasLayer* layer = FindLayer(name);
    if (VERIFY(layer != nullptr)) {
        layer->Clear();
    }
}

/// Changes the layer's next item, or adds one when the layer has no more.
template <class UpdateT, class AddT>
int Canvas::DrawItem(UpdateT update, AddT add)
{
    if (!VERIFY(m_pLayer != nullptr) || !VERIFY(m_pLayer->GetDM() != nullptr)) {
        return NO_ITEM;
    }
    GSV::AppDataManagerC& items = *m_pLayer->GetDM();
    // NextItemId also moves the layer's index on, so it is called just once per drawn item. With
    // ids 7 and 8 and m_Index 0, the first two draws update 7 and 8; the third gets -1, adds an
    // item, and SetCurrentItemId appends its id.
    const int reused = m_pLayer->NextItemId();
    if (reused != NO_ITEM) {
        VERIFY(update(items, reused));
        return reused;
    }
    const int id = add(items, m_pLayer->IsPickable() ? GSV::ADF_Selectable : 0);
    m_pLayer->SetCurrentItemId(id);
    return id;
}

int Canvas::DrawPoint(const GSV::CoordPntC& point)
{
    const char* colour = m_Prop.Color.c_str();
    return DrawItem(
        [&](auto& items, int id) { return items.UpdateAppData(id, point, m_Options.PointSize, colour, StringC()); },
        [&](auto& items, int flags) { return items.AddPoint(point, m_Options.PointSize, colour, StringC(), flags); });
}

void Canvas::DrawLine(const GSV::CoordPntC& from, const GSV::CoordPntC& to)
{
    const GSV::CoordPntVecT points(from, to);
    const char* colour = m_Prop.Color.c_str();
    DrawItem([&](auto& items, int id) { return items.UpdateAppData(id, points, m_Prop.LineStyle, colour); },
             [&](auto& items, int flags) { return items.AddLine(points, m_Prop.LineStyle, colour, flags); });
}

void Canvas::DrawLineAnew(const GSV::CoordPntVecT& points)
{
    const auto add = [&](auto& items, int flags) {
        return items.AddLine(points, m_Prop.LineStyle, m_Prop.Color.c_str(), flags);
    };
    DrawItem(
        [&](auto& items, int id) {
            // DrawItem has already moved m_Index to this item, so SetCurrentItemId puts the new id
            // into the slot of the removed one and the number of ids stays the same.
            const bool isRemoved = items.RemoveAppData(id);
            m_pLayer->SetCurrentItemId(add(items, 0));
            return isRemoved;
        },
        add);
}

void Canvas::DrawSegment(const GMP::SegmentC& segment, const StringC& label)
{
    const char* colour = m_Prop.Color.c_str();
    DrawItem(
        [&](auto& items, int id) {
            // Geometry with label and the pen take two updates; the second is skipped when the
            // first fails, and DrawItem reports it.
            return items.UpdateAppData(id, segment, label) && items.UpdateAppData(id, m_Prop.LineStyle, colour);
        },
        [&](auto& items, int flags) { return items.AddSegment(segment, m_Prop.LineStyle, colour, label, flags); });
}

void Canvas::DrawPolyline(const GMP::PolycurveC& polyline)
{
    const char* colour = m_Prop.Color.c_str();
    DrawItem([&](auto& items, int id) { return items.UpdateAppData(id, polyline, m_Prop.LineStyle, colour); },
             [&](auto& items, int flags) {
                 return items.AddPolyline(polyline, m_Prop.LineStyle, colour, StringC(), flags);
             });
}

void Canvas::SelectItem(int itemId)
{
    // NO_ITEM must not get through: cast to a 32-bit unsigned, -1 would become 4294967295.
    if (VERIFY(itemId > 0)) {
        m_gsvCtrl->GetSelection()->Select({nullptr, GSV::OT_AppData, static_cast<unsigned>(itemId)});
    }
}

GMP::RefCountPtrC<GMP::Polyline3DC> BuildCirclePolyline(const Point& centre, const Point& normal, double radius)
{
    constexpr int chords = 90;

    std::vector<Point> basis{normal};
    // basis starts with the normal, and the call adds two directions across it, basis[1] and
    // basis[2], which span the circle's plane. A result near zero means that the normal has no
    // usable length.
    if (GMATEx::ComputeOrthogonalComplement(basis) <= 1e-10) {
        return new GMP::Polyline3DC;
    }
    std::vector<Point> points;
    // 91 points, 4 degrees apart: i = 90 gives the full turn and repeats the first point, which
    // closes the outline. Circles with the same normal start in the same direction, so their
    // corners of equal index can be joined.
    for (int i = 0; i <= chords; ++i) {
        const double angle = 2.0 * std::numbers::pi * i / chords;
        points.push_back(
            centre.MoveAlong(basis[1], radius * std::cos(angle)).MoveAlong(basis[2], radius * std::sin(angle)));
    }
    return Polyline3D(std::move(points)).ToHostPolyline();
}

}  // namespace PCC
