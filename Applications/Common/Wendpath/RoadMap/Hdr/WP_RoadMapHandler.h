#pragma once

#include "GLL_SelectionItem.h"
#include "GSV_AppDataManager.h"
#include "GSV_GeospatialViewType.h"
#include "GSV_ObjectKey.h"
#include "GSV_ObjectType.h"
#include "OBS_Command.h"
#include "RCL_Chainage.h"
#include "RCL_Collection.h"
#include "WP_CrossSection.h"
#include "WP_CrossSectionEdge.h"
#include "WP_CrossSectionNode.h"
#include "WP_ElementIdentity.h"
#include "WP_TaskTypes.h"

#include <map>
#include <memory>
#include <string>

namespace GSV {
class GeospatialViewCtrlC;
class SelectionC;
}  // namespace GSV
namespace OBS {
class SubjectC;
}
namespace RCL {
class LayerC;
class StringlineC;
}  // namespace RCL

namespace WP {

class RoadLayerC;
struct RoadLineInfoT;
struct BasicLineInfoT;

/// Shows a road design on a map, in plan and in cross section, and lets the user choose its lines there. Owns neither
/// the map nor the job, and may go before or after them.
class RoadMapHandlerC : public OBS::CommandC {
public:
    enum MapStyleT {
        MS_ViewData = 0,  ///< the design alone
        MS_Stake = 1,     ///< with the lines in use, the point to stake and the way there
    };
    using SectionsT = RCL::CollectionC<GMP::RefCountPtrC<CrossSectionC>>;
    using SectionT = GMP::RefCountPtrC<CrossSectionC>;
    using RoleLinesT = std::map<LineRoleT, ElementIdentityC>;

    explicit RoadMapHandlerC(MapStyleT style);
    RoadMapHandlerC(const RoadMapHandlerC&) = delete;
    RoadMapHandlerC& operator=(const RoadMapHandlerC&) = delete;
    ~RoadMapHandlerC() override;

    // First these, then SetupMap.
    void SetGsvCtrl(GSV::GeospatialViewCtrlC* ctrl);
    void SetRoadJobDatabase(ODM::DbDatabaseC* job);
    void SetCrossSectionCollection(SectionsT* sections);  ///< one for each layer; a stake map takes the setout's
    virtual void SetupMap();

    GSV::GeospatialViewCtrlC* GetGsvCtrl() const;
    MapStyleT GetMapStyle() const;
    GSV::GeospatialViewTypeT GetGsvType() const;
    /// (0, 0) after each change of the view.
    OBS::SubjectC* GetMapTypeSubject();

    virtual void UpdateMap();
    void Fit();

    // What the setout is about, of a stake map only.
    bool IsStakeLine() const;
    bool IsStakeLocalLine() const;
    bool IsStakeCheckLine() const;
    bool IsStakeCheckLocalLine() const;
    bool IsLineMode() const { return IsStakeCheckLine() || IsStakeCheckLocalLine(); }

    virtual RCL::ChainageC GetChainage() const;
    virtual ElementIdentityC GetSelectedLineId() const;
    virtual GMP::RefCountPtrC<RCL::LayerC> GetSelectedLayer() const;
    virtual unsigned GetSelectedLayerIndex() const;
    virtual unsigned GetLayerCount() const;
    virtual bool GetChainageAlongCentreline(RCL::ChainageC& chainage) const { return chainage.IsValid(); }
    virtual GMP::RefCountPtrC<RCL::StringlineC> GetChainageStringline() const;

    // The line that the user has tapped, and what can be made of it. False when nothing has changed.
    ElementIdentityC GetSelectedRoadLine() const;
    void RememberSelectedRoadLine(const ElementIdentityC& line);
    bool SetSelectedLineAsWorkingLine();
    bool SetSelectedLineAsCenterLine();
    bool SetNewWorkingLine(const ElementIdentityC& line);
    void OnCentrelineChanged();
    void OnWorkinglineChanged();

    // Layer chosen in the cross section; -1 for none.
    int GetSelectedAdditionalLayer() const;
    /// After another layer came into use: cross section and centreline are drawn anew.
    void OnLayerChanged();

    // What is selected: a line, a layer, a job point.
    bool CanClearSelection() const;
    bool ClearSelection();  ///< false when nothing was selected on the map
    void ResetSelection();
    bool HasSelectedPointItem() const;
    GLL::SelectionItemC GetSelectedPointItem() const;
    void ResetSelectedPointId();

    // The cross section on the map.
    SectionT GetCrossSection() const;  ///< of the selected layer, or null
    virtual void UpdateCrossSection();
    void ResetCrossSectionData();
    bool IsDrawReversedXSec() const;  ///< drawn against the chainages now: right is left
    /// Added to all heights there: the centreline stands at 0.
    RCL::DoubleC GetCrossSectionHeightOffset() const;

    // What its map items stand for.
    using EdgeT = GMP::RefCountPtrC<RCL::SectionEdgeC>;
    bool IsRoadNode(int item) const;
    bool IsRoadEdge(int item) const;
    /// Id of the line through the node, or through the left end of the edge; -1 for any other item.
    int GetNodeId(int item) const;
    bool GetStringLineOfNode(ElementIdentityC& line, int item) const;  ///< false, and no change, without a node
    /// Of the layers that share the edge's item the one drawn over the others.
    bool GetSelectedAdditionalLayerIndex(int item, unsigned& layer) const;
    /// In the selected layer, which may lack the edge that was tapped.
    bool GetEdge(EdgeT& edge, int item) const;
    EdgeT GetEdgeToTheRightOfNode(int lineId) const;  ///< null when there is none
    EdgeT GetEdgeToTheLeftOfNode(int lineId) const;

    /// Where the point to stake is in the present view. False without one.
    virtual bool GetPegCoordinates(GSV::CoordPntC& point) const;

protected:
    // Events.
    virtual void OnRoadConfigChanged(int code, int data);
    virtual void OnSetoutModelChanged(int item, int data);
    virtual void OnMapShown(int code, int view);
    virtual void OnGsvSelectionEventArrived(int id, int type);
    virtual void OnValueChanged(int, int) {}
    virtual void OnChainageChecked(const RCL::ChainageC&) {}
    void AddSubject(OBS::SubjectC* subject);  ///< OnValueChanged hears it
    void RemoveSubject(OBS::SubjectC* subject);

    // Of the map.
    virtual void InitGsv();
    virtual void ConfigureGsv(GSV::GeospatialViewTypeT view);
    virtual void UpdateTrackedObjects();
    virtual void UpdateLineSelection(bool force);
    virtual bool IsShowNormalLines() const { return true; }
    virtual bool IsStoreViewParamsEnabled() const { return true; }
    ODM::DbDatabaseC* GetRoadJob() const;
    ODM::DbDatabaseC* GetDatabaseForStringLineSource(const ElementIdentityC& line) const;
    GSV::SelectionC* GetSelection() const;  ///< null without a map

    // What is shown of lines that are excluded from the layer.
    void SetShowLinesExcludedInXSecView(bool show);
    void SetShowLinesExcludedInPlanView(bool show);
    void SetShowExcludedCentreline(bool show);
    bool SetDrawReversedXSec(bool reversed);  ///< false when it was so before

    // Lines in plan.
    bool GetSelectedStringLineFromGsv(ElementIdentityC& line) const;
    void SelectLineInPlanAndOrbitalView(const ElementIdentityC& line, LineRoleT role);
    void UpdateLineVisibility();
    /// A short line across the road that shows how far points still count.
    void UpdateWorkingCorridorLine(const RCL::ChainageC& chainage);

    // Cross section. The flags tell what answers taps: nodes; edges, of the selected layer or of the others.
    void UpdateCrossSection(bool nodes, bool edges, bool selectedLayer);
    virtual GMP::RefCountPtrC<RCL::SectionNodeC> GetCenterLineNode(const SectionT& section) const;
    struct NodeLookT {
        GSV::SymbolT m_eSymbol = GSV::SYM_Node;
        unsigned m_uColour = 0xFF000000;
        StringC m_strLabel;
        bool m_bSelected = false;
    };
    /// False for a node that is not shown.
    virtual bool DefineNodeSymbology(const CrossSectionNodeC& node, NodeLookT& look) const;

private:
    struct DataT;

    bool IsRoadStake() const;
    SectionsT* GetSections() const;
    GSV::ObjectKeyC GetMapKey(const ElementIdentityC& line) const;
    void ConfigureStakeView(GSV::GeospatialViewTypeT view);
    void ShowSelectedLayerOnly();
    void SetSelectableTypes(const GSV::ObjectTypeSetC& types, bool several);

    bool IsUserLookingBack() const;
    void OnRoadCrossSectionSelectionEventArrived(int id);
    /// In the selected layer, with this line at one end.
    EdgeT FindEdge(int lineId, bool atLeftEnd) const;
    void SelectJobLine(RoadLayerC& layer);
    void DropTappedJobLine(RoadLayerC& layer, const ElementIdentityC& previous);
    void SelectPeg(int id);
    void TellLineNotIntersected(const RoadLayerC& layer, const ElementIdentityC& line);
    void TakeOverRoles(unsigned oldId, const ElementIdentityC& line);
    void RecalculateSetout(bool hasOtherChainages);
    void UpdateRoadSelectedLine();
    RoleLinesT CollectSelectedLines() const;
    void ActivateSelectedLinesInGsv(const RoleLinesT& lines);
    void RemoveLineArrow(const ElementIdentityC& line);

    void UpdateCenterline();
    void UpdateWorkingline();
    void UpdateAdditionalLine();
    bool DetermineLineVisibilityByDisplaySetting(const ElementIdentityC& line) const;
    void DrawLine(RoadLineInfoT& drawn, const ElementIdentityC& id, const char* colour, bool arrow);
    void RemoveLine(RoadLineInfoT& drawn);

    void UpdateGuidanceLines();
    void UpdateLine(const GSV::CoordPntVecT& points, BasicLineInfoT& line);
    void ExtendLine(const GMP::RefCountPtrC<RCL::StringlineC>& stringline, const GMP::Point3DC& foot,
                    BasicLineInfoT& line);
    void UpdatePeg();
    void FollowPoint();
    double CalcPegHeight() const;  ///< undefined when the design has none there
    bool IsStakePeg(int id) const;

    void DrawNodes(const CrossSectionC& section, const RCL::DoubleC& heightOffset, bool selectable);
    void DrawEdges(const CrossSectionC& section, const RCL::DoubleC& heightOffset, unsigned layer, bool isSelectedLayer,
                   bool selectable);
    void UpdateNode(const RCL::SectionNodeC& node, const RCL::DoubleC& heightOffset, int flags);
    /// Gives the map item; 0 when there is none.
    int UpdateEdge(const RCL::SectionEdgeC& edge, const RCL::DoubleC& heightOffset, const std::string& colour,
                   int flags, bool additional);
    void RemoveUndrawnItems();
    void ShowSelected(int item, bool selected);
    void UpdateXSectionSelectedLayer();

    std::unique_ptr<DataT> m_pData;
};

}  // namespace WP
