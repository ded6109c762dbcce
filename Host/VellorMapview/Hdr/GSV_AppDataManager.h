#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "GSV_CoordPnt.h"

#include <cstdint>
#include <string>
#include <vector>

namespace GMP {
class PolycurveC;
class SegmentC;
}  // namespace GMP
namespace ODM {
class DbDatabaseC;
}

namespace GSV {

class ItemStoreC;
enum class ItemKindT : std::uint8_t;

enum AppDataFlagT {
    ADF_Selectable = 1,  ///< answers taps
    ADF_NoFit = 2,       ///< does not count when the view is fitted
    ADF_CrossSection = 4,
    ADF_SelectedLayer = 8,
};

enum AppDataKindT {
    ADK_Point,  ///< points and symbols
    ADK_Line,   ///< lines and segments
    ADK_Polyline,
    ADK_Arrow,
};

enum LineStyleT { LS_Solid = 0, LS_Dashed = 1, LS_Dotted = 2, LS_DashDotted = 3 };

/// Any number without a name here is drawn as a dot.
enum SymbolT : int {
    SYM_Station = 0,
    SYM_Reflector = 1,
    SYM_Peg = 4,
    SYM_CameraPeg = 5,
    SYM_NominalPoint = 6,
    SYM_HiddenPoint = 7,
    SYM_MeasuredPoint = 10,
    SYM_ColumnCentre = 11,
    SYM_Node = 12,
    SYM_OtherNode = 13,
    SYM_CentrelineNode = 14,
    SYM_SelectedNode = 15,
    SYM_WorkingNode = 16,
    SYM_Target = 17,
    SYM_NewPoint = 18,
    SYM_OpenNode = 22,
    SYM_Axis = 23,
    SYM_OpenCentrelineNode = 24,
};

/// An item as it was given, for tests.
struct AppDataItemC {
    AppDataKindT kind = ADK_Point;
    std::vector<CoordPntC> points;
    int symbol = -1;  ///< -1 for what is no symbol
    int size = 0;     ///< of a point, in pixels
    int lineStyle = LS_Solid;
    int arrowStyle = 0;
    std::string colour;  ///< as SVG writes it
    StringC label;
    int flags = 0;
};

/// The application's drawing layer of one or several views, owned by the map. Geometry is copied.
///
/// Each add gives an id: 1 for the map's first item, then one more each time, over all layers of the map, never used
/// again. An item without usable coordinates has its id too and is not drawn. Colours are #rrggbb, #aarrggbb (drawn
/// opaque) or SVG's names; an unknown one is black.
class VELLOR_EXPORT AppDataManagerC {
public:
    AppDataManagerC(ItemStoreC& items, int layer) : m_items(items), m_iLayer(layer) {}
    AppDataManagerC(const AppDataManagerC&) = delete;
    AppDataManagerC& operator=(const AppDataManagerC&) = delete;

    int AddSymbol(const CoordPntC& point, SymbolT symbol, const StringC& label = StringC(), int flags = 0);
    /// A filled dot of 1 to 10 pixels.
    int AddPoint(const CoordPntC& point, int size, const char* colour, const StringC& label = StringC(), int flags = 0);
    int AddLine(const CoordPntVecT& points, int lineStyle, const char* colour, int flags = 0);
    int AddSegment(const GMP::SegmentC& segment, int lineStyle, const char* colour, const StringC& label = StringC(),
                   int flags = 0);
    int AddPolyline(const GMP::PolycurveC& curve, int lineStyle, const char* colour, const StringC& label = StringC(),
                    int flags = 0);
    /// From the first point to the second; arrow style 3 has its head at the second, 6 at both.
    int AddArrow(const CoordPntVecT& points, int lineStyle, int arrowStyle, const char* colour, int flags = 0);
    /// Shows the direction of a line item. It follows the line and outlives it unseen.
    int AddDirectionArrow(int lineId, int arrowStyle, int lineStyle, double size);
    /// The same for a line of a job.
    int AddDirectionArrow(ODM::DbDatabaseC* job, unsigned objectId, int arrowStyle, int lineStyle, double size);

    // Change an item in place, whatever kind it was before; id, flags and all that is not given stay. False for an
    // unknown id.
    bool UpdateAppData(int id, const CoordPntC& point);
    bool UpdateAppData(int id, const CoordPntC& point, SymbolT symbol, const StringC& label);
    bool UpdateAppData(int id, const CoordPntC& point, int size, const char* colour, const StringC& label);
    bool UpdateAppData(int id, const CoordPntVecT& points);
    bool UpdateAppData(int id, const CoordPntVecT& points, int lineStyle, const char* colour);
    bool UpdateAppData(int id, const GMP::PolycurveC& curve, int lineStyle, const char* colour);
    bool UpdateAppData(int id, const GMP::PolycurveC& curve, const StringC& label);
    bool UpdateAppData(int id, const GMP::SegmentC& segment, int lineStyle, const char* colour);
    bool UpdateAppData(int id, const GMP::SegmentC& segment, const StringC& label);
    bool UpdateAppData(int id, int lineStyle, const char* colour);

    bool RemoveAppData(int id);
    void Clear();

    std::vector<int> GetItemIds() const;
    bool GetItem(int id, AppDataItemC& item) const;

private:
    template <class CurveT>
    CoordPntVecT Sample(const CurveT& curve) const;
    template <class CurveT>
    bool UpdateCurve(int id, ItemKindT kind, const CurveT& curve);

    ItemStoreC& m_items;
    int m_iLayer;
};

}  // namespace GSV
