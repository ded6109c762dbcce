#pragma once

#include "GRD_Column.h"
#include "GSV_ObjectKey.h"
#include "OBS_Observer.h"

#include <unordered_map>

namespace GMP {
class GeometryBaseC;
}
namespace GSV {
class AppDataManagerC;
class GeospatialViewCtrlC;
}  // namespace GSV

namespace GRD {

/// Draws columns and the results of a task on a map, and makes columns selectable there. Results are drawn over one
/// another until ClearResults.
class GsvCanvas {
public:
    enum ActivationT { GA_None = 0, GA_Columns = 1, GA_Lines = 2 };
    /// Colours of what the tasks draw.
    static constexpr const char* IN_TOLERANCE = "green";
    static constexpr const char* OUT_OF_TOLERANCE = "red";
    static constexpr const char* REFERENCE = "#f7931e";
    static constexpr const char* CONSTRUCTION = "#A0A0A0";
    static constexpr const char* ColumnSide = "gray";

    GsvCanvas() = default;
    virtual ~GsvCanvas() = default;
    GsvCanvas(const GsvCanvas&) = delete;
    GsvCanvas& operator=(const GsvCanvas&) = delete;

    /// Once, before anything is drawn. The map outlives the canvas or the drawing.
    void SetGsvCtrl(GSV::GeospatialViewCtrlC* gsv);
    GSV::GeospatialViewCtrlC* GetGsv() const { return m_gsv; }
    ActivationT GetActivation() const { return m_ActiveKind; }

    // Outlines and axes; a column without four corners is not drawn.
    void DrawColumns(const ColumnVecT& columns);
    void DrawColumn(const ColumnPtrT& column, const char* colour);
    void RemoveColumn(const ColumnPtrT& column);
    void ClearColumns();
    void ZoomToColumn(const ColumnPtrT& column);
    void ZoomToColumns(const ColumnVecT& columns);

    void DrawResultDiff(const Point& from, const Point& to, const char* colour);      ///< arrow to the second
    void DrawResultDistance(const Point& from, const Point& to, const char* colour);  ///< arrows at both ends
    void AddResultLine(const Line& line, const char* colour, const StringC& label = StringC());
    /// A segment or a polycurve.
    void DrawResultLine(const GMP::GeometryBaseC& geometry, const char* colour, const StringC& label = StringC());
    void DrawResultCenter(const ColumnPtrT& column, const StringC& label);
    /// A dot, as large on the map of a whole building, where outlines and millimetres are too small for a colour.
    void DrawResultPlace(const Point& place, const char* colour);
    void DrawResultColumn(const ColumnPtrT& column, const char* colour);  ///< its place, and its outline when drawn
    void ClearResults();

    /// The map shows these columns' points, and taps choose among them; a tap on an outline takes the column's point.
    void ActivateColumns(const ColumnVecT& columns);
    /// Base and top of a column and its design stand at one place on the map. The first tap there takes the lowest that
    /// was measured, each further one the next. With `avoidDesign` only where nothing was measured it takes the design.
    GSV::ObjectKeyC ChooseAtPlace(const GSV::ObjectKeyC& tapped, bool avoidDesign = false);
    /// Whether a tap there can mean any of them.
    bool AreAtPlace(const GSV::ObjectKeyC& tapped, const ColumnVecT& columns) const;
    /// The map shows these jobs, and taps choose lines and areas as well.
    void ActivateLines(const GSV::JobVecT& jobs);
    /// The outlines of the columns whose points are selected.
    void HighlightSelectedColumns();

    virtual void OnGsvSelectionEvent(int id, int type);

private:
    struct GsvColumn {
        ColumnPtrT Drawn;
        GSV::ObjectKeyC PointKey;  ///< as it was drawn; null for a column that is not stored yet
        std::vector<int> Axes;
    };

    std::unordered_map<int, GsvColumn>::iterator FindOutline(const ColumnPtrT& column);
    void RemoveOutline(int id);
    void AddResult(int id, const char* what);  ///< drawn, and named in the log
    void ShowBox(const ColumnVecT& columns);
    void TapOutline(const GSV::ObjectKeyC& point, int outline);

    GSV::GeospatialViewCtrlC* m_gsv = nullptr;
    GSV::AppDataManagerC* m_appDM = nullptr;  ///< the map's
    OBS::ObserverC m_selectionObserver{[this](int id, int type) { OnGsvSelectionEvent(id, type); }};
    std::unordered_map<int, GsvColumn> m_Columns;  ///< by the map's id of the outline
    std::unordered_map<GSV::ObjectKeyC, int> m_outlines;
    std::vector<int> m_ResultIds;
    int m_iResultsColumn = 0;  ///< outline drawn in a colour of its own
    ActivationT m_ActiveKind = GA_None;
    struct PlaceT {
        GSV::ObjectKeyC m_key;
        Point m_center;
        bool m_bDesign;
    };
    std::vector<PlaceT> m_places;  ///< of the active columns
    GSV::ObjectKeyC m_chosen;      ///< by the last tap
};

}  // namespace GRD
