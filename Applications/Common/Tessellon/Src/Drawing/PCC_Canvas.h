#pragma once

#include "GMP_Polycurve.h"
#include "GMP_RefCountPtr.h"
#include "GSV_CoordPnt.h"
#include "PCC_CanvasLayer.h"
#include "PCC_CanvasOptions.h"
#include "PCC_DrawProperties.h"
#include "PCC_Point.h"

#include <cstdint>
#include <deque>
#include <string>
#include <utility>
#include <vector>

namespace GSV {
class GeospatialViewCtrlC;
}

namespace PCC {

/// Draws on a map, and remembers what its items stand for.
class Canvas {
public:
    static constexpr int NO_ITEM = -1;

    Canvas() = default;
    Canvas(const Canvas&) = delete;
    Canvas& operator=(const Canvas&) = delete;

    /// The map outlives the canvas, or the canvas isn't used any more.
    void Attach(GSV::GeospatialViewCtrlC* gsvCtrl);
    /// Takes all items off the map, also those of others, and the selection. Layers stay, without items.
    void Clear();

    // Items that answer taps. The key is the caller's, -1 for what has none. Colours are "#rrggbb".

    void AddPoint(const Point& point, const std::string& colour, std::int64_t key);
    void AddLine(const Point& from, const Point& to, const std::string& colour, std::int64_t key);
    void AddArrow(const Point& from, const Point& to, const std::string& colour, std::int64_t key);
    std::int64_t FindPointItemId(int itemId) const;      ///< of points and lines
    std::int64_t FindLineItemId(int itemId) const;       ///< of arrows
    int FindItem(std::int64_t key, bool isArrow) const;  ///< the other way round; NO_ITEM for none

    /// Shows the way from the point being looked at to the design, or moves it there.
    void ShowProposedArrow(const Point& from, const Point& to, const std::string& colour);
    /// Makes it an arrow with a key; false when none is shown.
    bool KeepProposedArrow(std::int64_t key);
    /// Takes it off the map where there is one.
    void RemoveProposedArrow();

    // Items with the pen that stay until Clear.

    void AddFreeLine(const GSV::CoordPntC& from, const GSV::CoordPntC& to);
    void AddFreeArrow(const GSV::CoordPntC& from, const GSV::CoordPntC& to);
    void AddFreePolyline(const GMP::PolycurveC& polyline);

    // Layers. An unknown name is reported and gives null.

    void AddLayer(const CanvasLayer& layer);
    CanvasLayer* SelectLayer(const StringC& name);
    CanvasLayer* GetLayerSelected() const { return m_pLayer; }
    void ClearLayer(const StringC& name);

    // Items with the pen in the selected layer.

    int DrawPoint(const GSV::CoordPntC& point);  ///< gives the item
    void DrawLine(const GSV::CoordPntC& from, const GSV::CoordPntC& to);
    /// Not in place of an item, so that it lies above the others.
    void DrawLineAnew(const GSV::CoordPntVecT& points);
    void DrawSegment(const GMP::SegmentC& segment, const StringC& label = StringC());
    void DrawPolyline(const GMP::PolycurveC& polyline);

    void SelectItem(int itemId);

    CanvasOptions m_Options;
    DrawProperties m_Prop;
    GSV::GeospatialViewCtrlC* m_gsvCtrl = nullptr;
    GSV::AppDataManagerC* m_pDM = nullptr;  ///< for all but the layers
    int m_ProposedArrowGsvId = NO_ITEM;

private:
    using RecordT = std::pair<int, std::int64_t>;  ///< map item and key

    CanvasLayer* FindLayer(const StringC& name);
    template <class UpdateT, class AddT>
    int DrawItem(UpdateT update, AddT add);

    std::vector<RecordT> m_pointItems;
    std::vector<RecordT> m_arrowItems;
    std::deque<CanvasLayer> m_layers;  ///< callers hold pointers to them
    CanvasLayer* m_pLayer = nullptr;
    int m_iProposedMarker = NO_ITEM;
};

/// 90 chords; empty for a normal without length.
GMP::RefCountPtrC<GMP::Polyline3DC> BuildCirclePolyline(const Point& centre, const Point& normal, double radius);

}  // namespace PCC
