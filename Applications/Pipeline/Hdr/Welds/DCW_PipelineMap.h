#pragma once

#include "DCW_Bends.h"
#include "DCW_ReferenceLine.h"
#include "OBS_Observer.h"

#include <map>

namespace GSV {
class GeospatialViewCtrlC;
}
namespace GUI {
class ControllerC;
}

namespace DCW {

class PipelineModelC;

/// The pipe on a map: welds joined along it, bends through their points. What is tapped has its details in the map's
/// menu. A member of the screen with the map.
class VELLOR_EXPORT PipelineMapC {
public:
    static constexpr int CTL_ItemDetails = 50;  ///< of the screen

    PipelineMapC(PipelineModelC& model, GUI::ControllerC& screen);

    void SetMap(GSV::GeospatialViewCtrlC& map);  ///< before all else
    /// Shows the welds as they are now, and the bends as they were read last.
    void Draw();
    void ReadBends();  ///< they have changed
    void DrawReferenceLine();
    /// The way from a measured position to the line; nothing for none.
    void RefreshTrackPos(const ReferenceLineC& line, const GMP::Point3DC& position,
                         const std::optional<ReferenceLineC::PlaceT>& place);
    void SelectWeld();  ///< the list's current one
    void ShowItemDetails();

private:
    void DrawWelds();
    void DrawBends();
    void AddLine(const std::vector<GMP::Point3DC>& points, int style, const StringC& itemId);
    void TakeSelection();
    void Offer(const StringC& itemId);

    PipelineModelC& m_model;
    GUI::ControllerC& m_screen;
    GSV::GeospatialViewCtrlC* m_pMap = nullptr;  ///< its page's
    std::map<int, StringC> m_itemsByLine;        ///< joints and bends by the line that stands for them
    std::vector<int> m_track;
    std::vector<BendT> m_bends;
    StringC m_strInfoItemID;
    OBS::ObserverC m_selectionObserver;
};

}  // namespace DCW
